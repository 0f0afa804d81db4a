#include "engine/canvas.h"

#include "engine/texture.h"

#include <SDL_render.h>

#include <algorithm>
#include <cmath>

namespace {

// Halves go up also where arithmetic has left them a hair short, so that neighbours round alike.
float wholePixel(float pixels) { return std::floor(pixels + 0.51f); }

// SDL refuses a whole call for one source that lies outside the texture.
float fraction(float pixels, float side) { return std::clamp(pixels / side, 0.f, 1.f); }

bool isUpright(const Transform& transform) { return transform.b == 0 && transform.c == 0; }

// One side of a picture: from where to where it lies in the texture, and where that goes.
struct Span {
    float from, to;

    float length() const { return std::abs(to - from); }

    // Smooth scaling reads half a pixel further, which on a sheet belongs to the neighbour.
    void keepOffEdges() {
        const float inset = std::min(0.5f, length() / 2);
        from += inset;
        to -= inset;
    }
};

// Where the picture has one pixel for each of the screen's, it is moved onto them and stays sharp.
bool snapsToPixels(const Span& source, const Span& place, float scale, float& shift) {
    if (std::abs(place.length() * std::abs(scale) - source.length()) > 0.01f) return false;
    const float edge = place.from * scale + shift;
    shift += wholePixel(edge) - edge;
    return true;
}

bool isSoftware(SDL_Renderer* renderer) {
    SDL_RendererInfo info;
    return renderer && SDL_GetRendererInfo(renderer, &info) == 0 && (info.flags & SDL_RENDERER_SOFTWARE);
}

SDL_BlendMode blendMode(Blend blend) {
    return blend == Blend::additive   ? SDL_BLENDMODE_ADD
           : blend == Blend::multiply ? SDL_BLENDMODE_MUL
                                      : SDL_BLENDMODE_BLEND;
}

} // namespace

Canvas::Canvas(SDL_Renderer* renderer, Rect viewport, float pixelsPerPoint)
    : renderer(renderer), readsBeyondEdges(!isSoftware(renderer)),
      worldToPixels{pixelsPerPoint, 0, 0, -pixelsPerPoint, viewport.x, viewport.y + viewport.height},
      clip(viewport) {}

Canvas::~Canvas() {
    flush();
    if (!renderer) return;
    SDL_RenderSetClipRect(renderer, nullptr);
    Texture::endDrawing();
}

// Pictures

void Canvas::picture(const SpriteFrame& frame, Rect place, const Paint& paint) {
    picture(frame, Rect::of(frame.fullSize), place, paint);
}

void Canvas::picture(const SpriteFrame& frame, Rect part, Rect place, const Paint& paint) {
    const Rect kept = part.intersection(frame.untrimmed());
    if (!frame.texture || kept.isEmpty()) return;

    const float scaleX = place.width / part.width, scaleY = place.height / part.height;
    const float left = paint.flipX ? part.right() - kept.right() : kept.x - part.x;
    const float below = paint.flipY ? kept.y - part.y : part.top() - kept.top();
    const Point corner = frame.rect.origin() + kept.origin() - frame.trimmed;
    picture(*frame.texture,
            {corner.x, corner.y, kept.width, kept.height},
            {place.x + left * scaleX, place.y + below * scaleY, kept.width * scaleX, kept.height * scaleY},
            paint);
}

void Canvas::picture(Texture& texture, Rect source, Rect place, const Paint& paint) {
    if (paint.tint.a == 0 || source.isEmpty() || place.isEmpty()) return;
    Transform pixels = toPixels();
    if (!showsPixels(pixels(place))) return;

    const Span across{place.x, place.right()}, down{place.top(), place.y};
    Span u{source.x, source.x + source.width}, v{source.y, source.y + source.height};
    const bool sharpAcross = isUpright(pixels) && snapsToPixels(u, across, pixels.a, pixels.tx);
    const bool sharpDown = isUpright(pixels) && snapsToPixels(v, down, pixels.d, pixels.ty);
    if (readsBeyondEdges && texture.smooth && !sharpAcross) u.keepOffEdges();
    if (readsBeyondEdges && texture.smooth && !sharpDown) v.keepOffEdges();

    const Size size = texture.getSize();
    u = {fraction(u.from, size.width), fraction(u.to, size.width)};
    v = {fraction(v.from, size.height), fraction(v.to, size.height)};
    if (paint.flipX) std::swap(u.from, u.to);
    if (paint.flipY) std::swap(v.from, v.to);

    const int first = extendBatch({&texture, paint.blend, paint.grey});
    vertices.insert(vertices.end(),
                    {{pixels(Point{across.from, down.from}), {u.from, v.from}, paint.tint},
                     {pixels(Point{across.to, down.from}), {u.to, v.from}, paint.tint},
                     {pixels(Point{across.to, down.to}), {u.to, v.to}, paint.tint},
                     {pixels(Point{across.from, down.to}), {u.from, v.to}, paint.tint}});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Canvas::triangles(Texture* texture, std::span<const Vertex> corners, Blend blend) {
    const Transform pixels = toPixels();
    const Size size = texture ? texture->getSize() : Size{1, 1};
    for (; corners.size() >= 3; corners = corners.subspan(3)) {
        const Point places[] = {pixels(corners[0].place), pixels(corners[1].place), pixels(corners[2].place)};
        const auto [left, right] = std::minmax({places[0].x, places[1].x, places[2].x});
        const auto [top, bottom] = std::minmax({places[0].y, places[1].y, places[2].y});
        if (!showsPixels({left, top, right - left, bottom - top})) continue;

        const int first = extendBatch({texture, blend});
        for (int i = 0; i < 3; ++i) {
            const Point source = corners[i].source;
            vertices.push_back({places[i],
                                {fraction(source.x, size.width), fraction(source.y, size.height)},
                                corners[i].color});
            indices.push_back(first + i);
        }
    }
}

// Shapes

void Canvas::fill(Rect rect, Rgba color) {
    const Point corners[] = {
        rect.origin(), {rect.right(), rect.y}, {rect.right(), rect.top()}, {rect.x, rect.top()}};
    if (!rect.isEmpty()) fill(corners, color);
}

void Canvas::fill(std::span<const Point> shape, Rgba color) {
    if (color.a == 0) return;
    for (std::size_t i = 2; i < shape.size(); ++i) {
        const Vertex corners[] = {{shape[0], {}, color}, {shape[i - 1], {}, color}, {shape[i], {}, color}};
        triangles(nullptr, corners);
    }
}

void Canvas::line(Point from, Point to, float width, Rgba color) {
    const Point along = to - from;
    if (along == Point{}) return;
    const Point aside = Point{-along.y, along.x} * (width / 2 / along.length());
    const Point corners[] = {from - aside, to - aside, to + aside, from + aside};
    fill(corners, color);
}

// Pixels

bool Canvas::shows(Rect rect) const { return showsPixels(toPixels()(rect)); }

bool Canvas::showsPixels(Rect box) const {
    return box.x < clip.right() && box.right() > clip.x && box.y < clip.top() && box.top() > clip.y &&
           !box.isEmpty() && !clip.isEmpty();
}

Point Canvas::onWholePixel(Point point) const {
    const Transform pixels = toPixels();
    if (!isUpright(pixels) || pixels.a == 0 || pixels.d == 0) return point;
    const Point exact = pixels(point);
    return point +
           Point{(wholePixel(exact.x) - exact.x) / pixels.a, (wholePixel(exact.y) - exact.y) / pixels.d};
}

float Canvas::pixelsPerPoint() const {
    const float stretch =
        std::max(Point{transform.a, transform.b}.length(), Point{transform.c, transform.d}.length());
    return stretch * worldPixelsPerPoint();
}

Canvas::Clip::Clip(Canvas& canvas, Rect rect) : canvas(canvas), outer(canvas.clip) {
    canvas.flush();
    const Rect box = canvas.toPixels()(rect);
    const float left = wholePixel(box.x), top = wholePixel(box.y);
    canvas.clip =
        outer.intersection({left, top, wholePixel(box.right()) - left, wholePixel(box.top()) - top});
}

Canvas::Clip::~Clip() {
    canvas.flush();
    canvas.clip = outer;
}

// Batches

int Canvas::extendBatch(const Material& wanted) {
    if (wanted != material) flush();
    material = wanted;
    calls += vertices.empty();
    return int(vertices.size());
}

void Canvas::flush() {
    if (vertices.empty()) return;
    const bool multiplies = material.blend == Blend::multiply;
    SDL_Texture* const texture = renderer && material.texture
                                     ? material.texture->uploaded(renderer, material.grey, multiplies)
                                     : nullptr;

    if (renderer && (texture || !material.texture)) {
        if (multiplies) {
            for (Vertex& vertex : vertices) vertex.color = premultiplied(vertex.color);
        }
        if (texture) SDL_SetTextureBlendMode(texture, blendMode(material.blend));
        else SDL_SetRenderDrawBlendMode(renderer, blendMode(material.blend));

        const SDL_Rect scissors{int(clip.x), int(clip.y), int(clip.width), int(clip.height)};
        SDL_RenderSetClipRect(renderer, &scissors);

        static_assert(sizeof(Rgba) == sizeof(SDL_Color));
        const Vertex& first = vertices.front();
        // clang-format off
        SDL_RenderGeometryRaw(renderer, texture,
                              &first.place.x, sizeof(Vertex),
                              reinterpret_cast<const SDL_Color*>(&first.color), sizeof(Vertex),
                              &first.source.x, sizeof(Vertex),
                              int(vertices.size()), indices.data(), int(indices.size()), sizeof(int));
        // clang-format on
    }
    vertices.clear();
    indices.clear();
}
