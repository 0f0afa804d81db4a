#include "engine/progress.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

using Shape = std::vector<Point>;

// What lies of a convex shape to the right of the line from `pivot` along `direction`.
Shape rightOf(const Shape& shape, Point pivot, Point direction) {
    const auto side = [&](Point point) {
        return direction.y * (point.x - pivot.x) - direction.x * (point.y - pivot.y);
    };
    Shape kept;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const Point from = shape[i], to = shape[(i + 1) % shape.size()];
        if (side(from) >= 0) kept.push_back(from);
        if (side(from) * side(to) < 0)
            kept.push_back(from + (to - from) * (side(from) / (side(from) - side(to))));
    }
    return kept;
}

// Where a clock's hand points after so many turns.
Point hand(float turns) {
    const float angle = turns * 2 * std::numbers::pi_v<float>;
    return {std::sin(angle), std::cos(angle)};
}

// From a frame's node space into its own: from the upper left, and flipped as it is shown. Its own inverse.
Transform toPicture(Size size, const Paint& paint) {
    return {.a = paint.flipX ? -1.f : 1.f,
            .d = paint.flipY ? 1.f : -1.f,
            .tx = paint.flipX ? size.width : 0,
            .ty = paint.flipY ? 0 : size.height};
}

// Draws what a hand sweeps over between two times, at most half a turn apart.
void drawSector(
    Canvas& canvas, const SpriteFrame& frame, const Paint& paint, Point pivot, float from, float to) {
    if (from >= to) return;
    const Transform flip = toPicture(frame.fullSize, paint);
    const Rect box = flip(frame.untrimmed());
    const Shape whole{
        box.origin(), box.at(Anchor::bottomRight), box.at(Anchor::topRight), box.at(Anchor::topLeft)};
    const Shape sector = rightOf(rightOf(whole, pivot, hand(from)), pivot, -hand(to));

    const auto corner = [&](Point place) {
        return Vertex{place, flip(place) - frame.trimmed + frame.rect.origin(), paint.tint};
    };
    for (std::size_t i = 2; i < sector.size(); ++i) {
        const Vertex triangle[] = {corner(sector[0]), corner(sector[i - 1]), corner(sector[i])};
        canvas.triangles(frame.texture, triangle);
    }
}

} // namespace

Progress* Progress::create(const Sprite* sprite, Kind kind) {
    auto* const progress = new Progress;
    progress->kind = kind;
    progress->setSprite(sprite);
    return progress;
}

void Progress::setSprite(const Sprite* sprite) {
    if (!sprite) return;
    frame = sprite->getFrame();
    setContentSize(sprite->getContentSize());
    flipX = sprite->flipX;
    flipY = sprite->flipY;
    color = sprite->color;
    opacity = sprite->opacity;
}

void Progress::draw(Canvas& canvas) {
    if (!frame || !(percentage > 0)) return;
    const float share = std::min(percentage / 100, 1.f);
    const Size size = frame->fullSize;
    const Paint paint{.tint = Rgba::of(color, opacity), .flipX = flipX, .flipY = flipY};

    if (kind == Kind::radial && share < 1) {
        const float from = reversed ? 1 - share : 0, to = from + share;
        drawSector(canvas, *frame, paint, size.at(midpoint), from, std::min(to, 0.5f));
        drawSector(canvas, *frame, paint, size.at(midpoint), std::max(from, 0.5f), to);
        return;
    }

    // It grows to both sides of the midpoint, and is pushed back where it would leave the picture.
    const Size shown{size.width * std::lerp(1.f, share, changeRate.x),
                     size.height * std::lerp(1.f, share, changeRate.y)};
    const Point corner = size.at(midpoint) - shown.centre();
    const Rect place{std::max(std::min(corner.x, size.width - shown.width), 0.f),
                     std::max(std::min(corner.y, size.height - shown.height), 0.f),
                     shown.width,
                     shown.height};
    canvas.picture(*frame, toPicture(size, paint)(place), place, paint);
}
