#include "engine/sprite.h"

#include "engine/pictures.h"

#include <array>
#include <cmath>

// Sprite

Sprite* Sprite::create(const std::string& picture) { return create(Pictures::find(picture)); }

Sprite* Sprite::create(const std::string& picture, Rect part) {
    const SpriteFrame* const whole = Pictures::find(picture);
    return whole ? create(whole->part(part)) : nullptr;
}

Sprite* Sprite::create(SpriteFrame* frame) {
    if (!frame) return nullptr;
    Sprite* const sprite = create();
    sprite->setFrame(frame);
    return sprite;
}

Sprite* Sprite::create(Texture* texture, Rect rect) { return create(SpriteFrame::create(texture, rect)); }

bool Sprite::setPicture(const std::string& picture) {
    SpriteFrame* const found = Pictures::find(picture);
    setFrame(found);
    return found != nullptr;
}

void Sprite::setFrame(SpriteFrame* shown) {
    if (!shown) return;
    frame = shown;
    setContentSize(frame->fullSize);
}

Texture* Sprite::getTexture() const { return frame ? frame->texture : nullptr; }

void Sprite::draw(Canvas& canvas) {
    if (!frame || opacity == 0) return;
    const float scale = canvas.pixelsPerPoint();
    if (!(scale > 0)) return;
    canvas.picture(frame->forScale(scale),
                   Rect::of(frame->fullSize),
                   {Rgba::of(color, opacity), blend, grey, flipX, flipY});
}

// NinePatch

using Cuts = std::array<float, 4>;

// Where the three pieces of one side begin and end. If there is no room for both ends, they shrink alike.
static Cuts cutsOf(float length, float firstEnd, float lastEnd) {
    const float shrink = firstEnd + lastEnd > length ? length / (firstEnd + lastEnd) : 1;
    return {0, firstEnd * shrink, length - lastEnd * shrink, length};
}

NinePatch* NinePatch::create(const std::string& picture, Rect source, Rect middle) {
    return create(Pictures::find(picture), source, middle);
}

NinePatch* NinePatch::create(SpriteFrame* frame, Rect source, Rect middle) {
    if (!frame) return nullptr;
    NinePatch* const patch = create();
    patch->setFrame(frame, source, middle);
    return patch;
}

bool NinePatch::setPicture(const std::string& picture, Rect newSource, Rect newMiddle) {
    SpriteFrame* const found = Pictures::find(picture);
    setFrame(found, newSource, newMiddle);
    return found != nullptr;
}

void NinePatch::setFrame(SpriteFrame* shown, Rect newSource, Rect newMiddle) {
    if (!shown) return;
    frame = shown;
    source = newSource.isEmpty() ? Rect::of(frame->fullSize) : newSource;
    middle = newMiddle.intersection(Rect::of(source.size()));
    if (middle.isEmpty()) {
        const float endWidth = std::floor(source.width / 3), endHeight = std::floor(source.height / 3);
        middle = {endWidth, endHeight, source.width - 2 * endWidth, source.height - 2 * endHeight};
    }
    if (getContentSize() == Size{}) setContentSize(source.size());
}

void NinePatch::draw(Canvas& canvas) {
    if (!frame || !canvas.shows(getBounds())) return;
    const Size size = getContentSize();
    const Cuts sourceX{0, middle.x, middle.right(), source.width},
        sourceY{0, middle.y, middle.top(), source.height};
    Cuts x = cutsOf(size.width, middle.x, source.width - middle.right());
    Cuts y = cutsOf(size.height, middle.y, source.height - middle.top());

    // The pieces meet on whole pixels, or seams would show between them.
    for (std::size_t i = 0; i < x.size(); ++i) {
        const Point cut = canvas.onWholePixel({x[i], size.height - y[i]});
        x[i] = cut.x;
        y[i] = cut.y;
    }

    const Paint paint{.tint = Rgba::of(color, opacity), .grey = grey};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect part{source.x + sourceX[column],
                            source.y + sourceY[row],
                            sourceX[column + 1] - sourceX[column],
                            sourceY[row + 1] - sourceY[row]};
            canvas.picture(
                *frame, part, {x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]}, paint);
        }
    }
}
