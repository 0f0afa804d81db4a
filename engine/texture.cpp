#include "engine/texture.h"

#include "engine/log_file.h"

#include <SDL_render.h>

#include <algorithm>
#include <unordered_set>

namespace {

struct InRenderer {
    std::unordered_set<Texture*> textures;
    std::size_t bytes = 0;
    std::uint64_t drawings = 0; // the clock of `lastDrawn`
};

InRenderer& inRenderer() {
    static auto& all = *new InRenderer;
    return all;
}

std::size_t bytesOf(Size size) { return std::size_t(size.width) * std::size_t(size.height) * sizeof(Rgba); }

void turnGrey(Image& image) {
    for (Rgba& pixel : image.pixels)
        pixel.r = pixel.g = pixel.b = std::uint8_t((77 * pixel.r + 150 * pixel.g + 29 * pixel.b) >> 8);
}

void premultiply(Image& image) {
    for (Rgba& pixel : image.pixels) pixel = premultiplied(pixel);
}

// Smooth scaling mixes in the colour of clear pixels, which would show as a fringe. So those beside a shape
// take the colour of their most opaque neighbour.
void bleedIntoClear(Image& image) {
    const int width = image.width, height = image.height;
    Rgba* const pixels = image.pixels.data();
    for (int y = 0; y < height; ++y) {
        Rgba* const row = pixels + y * width;
        const Rgba* const rows[] = {y > 0 ? row - width : row, row, y + 1 < height ? row + width : row};
        const auto hasInk = [&](int x) { return rows[0][x].a | rows[1][x].a | rows[2][x].a; };
        for (int x = 0; x < width; ++x) {
            if (row[x].a) continue;
            const int left = x > 0 ? x - 1 : x, right = x + 1 < width ? x + 1 : x;
            if (!(hasInk(left) | hasInk(x) | hasInk(right))) continue;
            Rgba strongest;
            for (const Rgba* near : rows) {
                for (int column = left; column <= right; ++column) {
                    if (near[column].a > strongest.a) strongest = near[column];
                }
            }
            row[x] = Rgba::of(strongest.color(), 0);
        }
    }
}

// Each pixel is the mean of four, whose colours count as much as they are opaque.
Image halved(const Image& image) {
    Image half = Image::filled((image.width + 1) / 2, (image.height + 1) / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            const int right = std::min(2 * x + 1, image.width - 1),
                      below = std::min(2 * y + 1, image.height - 1);
            int red = 0, green = 0, blue = 0, alpha = 0;
            for (const Rgba pixel : {image.at(2 * x, 2 * y),
                                     image.at(right, 2 * y),
                                     image.at(2 * x, below),
                                     image.at(right, below)}) {
                red += pixel.r * pixel.a;
                green += pixel.g * pixel.a;
                blue += pixel.b * pixel.a;
                alpha += pixel.a;
            }
            if (alpha == 0) continue;
            const auto mean = [](int sum, int weight) { return std::uint8_t((sum + weight / 2) / weight); };
            half.at(x, y) = {mean(red, alpha), mean(green, alpha), mean(blue, alpha), mean(alpha, 4)};
        }
    }
    return half;
}

SDL_Texture* upload(SDL_Renderer* renderer, const Image& image) {
    SDL_Texture* const texture = SDL_CreateTexture(
        renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, image.width, image.height);
    if (texture) SDL_UpdateTexture(texture, nullptr, image.pixels.data(), image.width * int(sizeof(Rgba)));
    else logFault("A texture of %d x %d cannot be drawn: %s", image.width, image.height, SDL_GetError());
    return texture;
}

} // namespace

Texture::Texture(Size size, Source source) : size(size), source(std::move(source)) {}

Texture::~Texture() { withdraw(); }

Texture* Texture::create(Image image) {
    const Size size = image.size();
    return create(size, [image = std::move(image)] { return image; });
}

Texture* Texture::create(Size size, Source source) { return new Texture(size, std::move(source)); }

Image Texture::getImage() const {
    Image image = source();
    if (image.size() != size) return image.part(Rect::of(size));
    return image;
}

SDL_Texture* Texture::uploaded(SDL_Renderer* renderer, bool grey, bool multiplies) {
    std::optional<SDL_Texture*>& slot = uploads[grey][multiplies];
    if (!slot) {
        Image image = getImage();
        if (grey) turnGrey(image);
        if (multiplies) premultiply(image);
        else bleedIntoClear(image);
        slot = upload(renderer, image);
        inRenderer().textures.insert(this);
        if (*slot) inRenderer().bytes += bytesOf(size);
    }
    lastDrawn = inRenderer().drawings;
    if (!*slot) return nullptr;

    const SDL_ScaleMode wanted = smooth ? SDL_ScaleModeLinear : SDL_ScaleModeNearest;
    SDL_ScaleMode current = wanted;
    SDL_GetTextureScaleMode(*slot, &current);
    if (current != wanted) {
        SDL_RenderFlush(renderer); // the change binds the texture behind the back of what is queued
        SDL_SetTextureScaleMode(*slot, wanted);
    }
    return *slot;
}

void Texture::withdraw() {
    for (auto& slots : uploads) {
        for (std::optional<SDL_Texture*>& slot : slots) {
            if (SDL_Texture* const texture = std::exchange(slot, {}).value_or(nullptr)) {
                SDL_DestroyTexture(texture);
                inRenderer().bytes -= bytesOf(size);
            }
        }
    }
    inRenderer().textures.erase(this);
}

void Texture::withdrawAll() {
    for (Texture* texture : std::exchange(inRenderer().textures, {})) texture->withdraw();
}

void Texture::endDrawing() {
    const std::uint64_t now = inRenderer().drawings++;
    if (bytesInRenderer() <= renderersShare) return;

    std::vector<Texture*> byAge(inRenderer().textures.begin(), inRenderer().textures.end());
    std::ranges::sort(byAge, {}, &Texture::lastDrawn);
    for (Texture* texture : byAge) {
        if (texture->lastDrawn == now || bytesInRenderer() <= renderersShare) break;
        texture->withdraw();
    }
}

std::size_t Texture::bytesInRenderer() { return inRenderer().bytes; }

SpriteFrame* SpriteFrame::create(Texture* texture) {
    return texture ? create(texture, Rect::of(texture->getSize())) : nullptr;
}

SpriteFrame* SpriteFrame::create(Texture* texture, Rect rect) {
    if (!texture) return nullptr;
    auto* const frame = new SpriteFrame;
    frame->texture = texture;
    frame->rect = rect;
    frame->fullSize = rect.size();
    return frame;
}

Image SpriteFrame::getImage() const {
    if (!texture) return {};
    Image image = texture->getImage();
    if (rect != Rect::of(image.size())) image = image.part(rect);
    if (fullSize != image.size())
        image = image.part({-trimmed.x, -trimmed.y, fullSize.width, fullSize.height});
    return image;
}

SpriteFrame* SpriteFrame::part(Rect wanted) const {
    const Rect kept = wanted.intersection(untrimmed());
    const Point corner = rect.origin() + kept.origin() - trimmed;
    SpriteFrame* const cut = create(texture, {corner.x, corner.y, kept.width, kept.height});
    if (!cut) return nullptr;
    cut->fullSize = wanted.size();
    cut->trimmed = kept.origin() - wanted.origin();
    return cut;
}

const SpriteFrame& SpriteFrame::forScale(float scale) const {
    constexpr float aboutHalf = 0.51f, shortestSide = 4;
    if (scale > aboutHalf || !texture || !texture->smooth) return *this;
    if (std::min(fullSize.width, fullSize.height) < shortestSide) return *this;
    if (!half) half = create(Texture::create(halved(getImage())), Rect::of(fullSize * 0.5f));
    return half->forScale(2 * scale);
}
