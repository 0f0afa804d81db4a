#include "engine/texture.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/screen.h"

#include <SDL_render.h>

#include <algorithm>
#include <unordered_set>

namespace {

std::unordered_set<Texture*>& uploadedTextures() {
    static auto& all = *new std::unordered_set<Texture*>;
    return all;
}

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
    else logLine("A texture of %d x %d cannot be drawn: %s", image.width, image.height, SDL_GetError());
    return texture;
}

} // namespace

Texture::Texture(Size size, std::string file, Image image)
    : size(size), file(std::move(file)), image(std::move(image)) {}

Texture::~Texture() {
    withdraw();
    uploadedTextures().erase(this);
}

Texture* Texture::create(Image image) {
    const Size size{float(image.width), float(image.height)};
    return new Texture(size, {}, std::move(image));
}

Texture* Texture::load(const std::string& file) {
    const std::optional<Size> size = Image::measure(file);
    return size ? new Texture(*size, Files::fullPath(file), {}) : nullptr;
}

// The file may be damaged behind its head, or have been replaced since. The size holds, for the frames' sake.
Image Texture::decoded() const {
    Image read = Image::load(file).value_or(Image{});
    if (size != Size{float(read.width), float(read.height)}) return read.part(Rect::of(size));
    return read;
}

const Image& Texture::getImage() const {
    if (image.pixels.empty() && !file.empty()) image = decoded();
    return image;
}

void Texture::prepare() {
    if (SDL_Renderer* const renderer = Screen::renderer()) uploaded(renderer, false, false);
}

SDL_Texture* Texture::uploaded(SDL_Renderer* renderer, bool grey, bool multiplies) {
    std::optional<SDL_Texture*>& slot = uploads[grey][multiplies];
    if (!slot) {
        Image copy = image.pixels.empty() && !file.empty() ? decoded() : image;
        if (grey) turnGrey(copy);
        if (multiplies) premultiply(copy);
        else bleedIntoClear(copy);
        slot = upload(renderer, copy);
        uploadedTextures().insert(this);
    }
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
            if (slot && *slot) SDL_DestroyTexture(*slot);
            slot.reset();
        }
    }
}

void Texture::withdrawAll() {
    for (Texture* texture : std::exchange(uploadedTextures(), {})) texture->withdraw();
}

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
    return texture->getImage().part(rect).part({-trimmed.x, -trimmed.y, fullSize.width, fullSize.height});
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
