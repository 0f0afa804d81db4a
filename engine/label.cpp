#include "engine/label.h"

#include "engine/canvas.h"
#include "engine/pictures.h"
#include "engine/utf8.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float smallestShrink = 0.6f;
constexpr float longestPicture = 4096; // pixels: beyond that, a text is drawn smaller and stretched

int rounded(float pixels) { return int(std::lround(pixels)); }

// Both alignments as the share of the spare room that lies before the text.
template <class Alignment> float shareBefore(Alignment alignment) { return float(alignment) / 2; }

Color mix(Color from, Color to, float share) {
    const auto channel = [&](int a, int b) {
        return std::uint8_t(rounded(std::lerp(float(a), float(b), share)));
    };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b)};
}

Rgba over(Rgba above, Rgba below) {
    if (above.a == 255 || below.a == 0) return above;
    if (above.a == 0) return below;
    const int alpha = above.a + below.a * (255 - above.a) / 255;
    return Rgba::of(mix(below.color(), above.color(), float(above.a) / float(alpha)), std::uint8_t(alpha));
}

// Lays the shape of one picture over another, moved by so many pixels, in the colour that each row is given.
template <class ColorOfRow>
void stamp(Image& paper, const Image& shape, int left, int top, ColorOfRow colorOfRow) {
    for (int y = std::max(0, -top); y < std::min(shape.height, paper.height - top); ++y) {
        const Rgba ink = colorOfRow(y);
        for (int x = std::max(0, -left), end = std::min(shape.width, paper.width - left); x < end; ++x) {
            const int alpha = shape.at(x, y).a * ink.a / 255;
            if (alpha == 0) continue;
            Rgba& pixel = paper.at(left + x, top + y);
            pixel = over(Rgba::of(ink.color(), std::uint8_t(alpha)), pixel);
        }
    }
}

// The shape, grown by a round brush. How much of a pixel is covered says where within it the edge lies.
Image grown(const Image& shape, float radius) {
    struct Bristle {
        int offset, strength;
    };
    const int reach = int(std::ceil(radius));
    std::vector<Bristle> brush;
    for (int y = -reach; y <= reach; ++y) {
        for (int x = -reach; x <= reach; ++x) {
            const int strength = rounded(255 * (radius - Point{float(x), float(y)}.length()));
            if (strength > -255) brush.push_back({y * shape.width + x, strength});
        }
    }

    Image result = Image::filled(shape.width, shape.height);
    for (int y = reach; y < shape.height - reach; ++y) {
        for (int x = reach; x < shape.width - reach; ++x) {
            const int covered = shape.at(x, y).a;
            if (covered == 0) continue;
            Rgba* const centre = &result.at(x, y);
            for (const auto& [offset, strength] : brush)
                centre[offset].a = std::uint8_t(std::clamp<int>(covered + strength, centre[offset].a, 255));
        }
    }
    return result;
}

void layUnder(Image& image, const Image& shape, Rgba ink, int right, int down) {
    Image below = Image::filled(image.width, image.height);
    stamp(below, shape, right, down, [&](int) { return ink; });
    std::ranges::transform(image.pixels, below.pixels, image.pixels.begin(), over);
}

} // namespace

// Label

struct Label::Layout {
    std::string text, font;
    float askedSize;
    Size box;
    bool shrinksToFit;
    float outlineWidth;

    float fontSize = askedSize;
    std::vector<Fonts::Line> lines;
    Size block; // what the lines take, without the outline

    explicit Layout(const Label& label)
        : text(label.text), font(label.font), askedSize(label.fontSize), box(label.box),
          shrinksToFit(label.shrinksToFit), outlineWidth(label.outline.width) {
        const Size room{box.width > 0 ? std::max(box.width - 2 * outlineWidth, 1.f) : 0, box.height};
        const auto overflows = [&] {
            return (room.width > 0 && block.width > std::ceil(room.width)) ||
                   (room.height > 0 && block.height > room.height) || cutsWord();
        };
        const float wrapAt = shrinksToFit && room.height <= 0 ? 0 : room.width;
        const float smallest = askedSize * smallestShrink;

        breakLines(wrapAt);
        while (shrinksToFit && overflows() && fontSize > smallest) {
            fontSize = std::max(fontSize - askedSize / 40, smallest);
            breakLines(wrapAt);
        }

        // Lines below the box are left out; one whose letters just fit stays, and so does the first.
        if (room.height > 0 && lines.size() > 1 && block.height > room.height) {
            const float lineHeight = Fonts::lineHeight(fontSize);
            lines.resize(std::size_t(std::max(room.height / lineHeight + 0.25f, 1.f)));
            block.height = lineHeight * float(lines.size());
        }
    }

    void breakLines(float width) {
        lines = Fonts::breakLines(text, font, fontSize, width);
        block = {0, Fonts::lineHeight(fontSize) * float(lines.size())};
        for (const Fonts::Line& line : lines) block.width = std::max(block.width, std::ceil(line.width));
    }

    // Whether a word was too long for its line. Between words there is a space, which belongs to neither
    // line.
    bool cutsWord() const {
        const auto isLatin = [](char letter) { return letter > ' ' && letter <= '~'; };
        for (std::size_t next = 1; next < lines.size(); ++next) {
            const std::string_view line = lines[next - 1].text, after = lines[next].text;
            if (!line.empty() && !after.empty() && line.data() + line.size() == after.data() &&
                isLatin(line.back()) && isLatin(after.front()))
                return true;
        }
        return false;
    }

    bool isFor(const Label& label) const {
        return askedSize == label.fontSize && box == label.box && shrinksToFit == label.shrinksToFit &&
               outlineWidth == label.outline.width && text == label.text && font == label.font;
    }

    Size size() const {
        const float border = lines.empty() ? 0 : 2 * outlineWidth;
        return {box.width > 0 ? box.width : block.width + border,
                box.height > 0 ? box.height : block.height + border};
    }
};

struct Label::Picture {
    struct Look {
        Gradient fill;
        Outline outline;
        Shadow shadow;
        Align align;
        float resolution; // pixels a point
        bool operator==(const Look&) const = default;
    };

    Look look;
    int margin; // pixels around the block of lines
    Ref<Texture> texture;

    Picture(const std::shared_ptr<const Layout>& layout, const Look& look, float reach)
        : look(look), margin(int(std::ceil(reach * look.resolution))),
          texture(Texture::create(sizeOf(*layout, look, margin), [layout, look, margin = margin] {
              return painted(*layout, look, margin);
          })) {}

    static Size sizeOf(const Layout& layout, const Look& look, int margin) {
        const Size block = layout.block * look.resolution;
        return {float(rounded(block.width) + 2 * margin), float(rounded(block.height) + 2 * margin)};
    }

    static Image painted(const Layout& layout, const Look& look, int margin) {
        Image image = letters(layout, look, margin);
        if (look.outline.width > 0)
            layUnder(image, grown(image, look.outline.width * look.resolution), look.outline.color, 0, 0);
        if (const Point offset = look.shadow.offset * look.resolution; offset != Point{})
            layUnder(image, image, look.shadow.color, rounded(offset.x), -rounded(offset.y));
        return image;
    }

    static Image letters(const Layout& layout, const Look& look, int margin) {
        const Size block = layout.block * look.resolution, size = sizeOf(layout, look, margin);
        const float pixelSize = layout.fontSize * look.resolution;
        const float lineHeight = Fonts::lineHeight(layout.fontSize) * look.resolution;

        Image image = Image::filled(int(size.width), int(size.height));
        float middle = float(margin) + lineHeight / 2;
        for (const Fonts::Line& line : layout.lines) {
            const Fonts::Lettering lettering = Fonts::draw(line.text, layout.font, pixelSize);
            const int left =
                margin + rounded((block.width - float(lettering.image.width)) * shareBefore(look.align));
            stamp(image, lettering.image, left, rounded(middle - lettering.middle), [&](int row) {
                const float share = (float(row) + 0.5f - lettering.middle) / (0.8f * pixelSize) + 0.5f;
                return Rgba::of(mix(look.fill.top, look.fill.bottom, std::clamp(share, 0.f, 1.f)));
            });
            middle += lineHeight;
        }
        return image;
    }
};

Label::Label() { anchor = Anchor::centre; }
Label::~Label() = default;

Label* Label::create(const std::string& text, const std::string& font, float size) {
    auto* const label = new Label;
    label->text = text;
    label->font = font;
    label->fontSize = size;
    return label;
}

Size Label::getContentSize() const { return currentLayout().size(); }

const Label::Layout& Label::currentLayout() const {
    if (!layout || !layout->isFor(*this)) {
        layout = std::make_shared<Layout>(*this);
        picture.reset();
    }
    return *layout;
}

// While an action scales the label, a picture that is sharp enough is stretched; it is drawn anew at rest.
float Label::resolutionFor(const Canvas& canvas) {
    constexpr float steps = 1024; // so that a turning label is not taken for a growing one
    const float now = std::round(canvas.pixelsPerPoint() * steps) / steps;
    const float before = std::exchange(lastResolution, now);
    if (before == 0 || before == now) return now;
    return std::max(picture ? picture->look.resolution : now, canvas.worldPixelsPerPoint());
}

void Label::draw(Canvas& canvas) {
    const Layout& lines = currentLayout();
    if (lines.block.width <= 0 || opacity == 0) return;

    const Size size = lines.size(), block = lines.block;
    const Point topLeft{outline.width + (size.width - 2 * outline.width - block.width) * shareBefore(align),
                        size.height - outline.width -
                            (size.height - 2 * outline.width - block.height) * shareBefore(verticalAlign)};
    // Accents and tails stand out of their line, and outline and shadow out of those.
    const float reach = lines.fontSize / 4 + std::max(outline.width, 0.f) + shadow.offset.length() + 1;
    const Rect inked{topLeft.x - reach,
                     topLeft.y - block.height - reach,
                     block.width + 2 * reach,
                     block.height + 2 * reach};
    if (!canvas.shows(inked)) return;

    // Plain letters are white and tinted, so that a change of colour costs nothing.
    const bool tinted = !gradient && outline.width <= 0 && shadow.offset == Point{};
    const Picture::Look look{
        tinted ? Gradient{} : gradient.value_or(Gradient{color, color}),
        outline,
        shadow,
        align,
        std::min(resolutionFor(canvas), (longestPicture - 4) / std::max(inked.width, inked.height))};
    if (!(look.resolution > 0)) return;
    if (!picture || picture->look != look) picture = std::make_unique<Picture>(layout, look, reach);

    // At rest each pixel of the picture is one of the screen's, whatever was rounded away from its
    // resolution.
    const bool atRest = look.resolution == lastResolution;
    const float pointsPerPixel = 1 / (atRest ? canvas.pixelsPerPoint() : look.resolution);
    const Size pixels = picture->texture->getSize(), points = pixels * pointsPerPixel;
    const float margin = float(picture->margin) * pointsPerPixel;
    canvas.picture(*picture->texture,
                   Rect::of(pixels),
                   {topLeft.x - margin, topLeft.y + margin - points.height, points.width, points.height},
                   {.tint = Rgba::of(tinted ? color : Colors::white, opacity)});
}

// DigitLabel

DigitLabel* DigitLabel::create(const std::string& text, const std::string& strip, Size cell, char first) {
    auto* const label = new DigitLabel;
    label->text = text;
    return label->setStrip(strip, cell, first) ? label : nullptr;
}

bool DigitLabel::setStrip(const std::string& picture, Size cellSize, char firstCharacter) {
    SpriteFrame* const found = Pictures::find(picture);
    if (!found) return false;
    strip = found;
    cell = cellSize;
    first = firstCharacter;
    return true;
}

Size DigitLabel::getContentSize() const { return {cell.width * float(Utf8::length(text)), cell.height}; }

void DigitLabel::draw(Canvas& canvas) {
    if (!strip || cell.width < 1) return;
    const int columns = std::max(int(strip->fullSize.width / cell.width), 1);
    Rect place = Rect::of(cell);
    for (std::string_view rest = text; !rest.empty(); place.x += cell.width) {
        const int index = int(Utf8::take(rest)) - std::uint8_t(first);
        if (index < 0) continue;
        const Rect part{float(index % columns) * cell.width,
                        float(index / columns) * cell.height,
                        cell.width,
                        cell.height};
        canvas.picture(*strip, part, place, {.tint = Rgba::of(color, opacity)});
    }
}
