// Nodes that show a text. Change a member, and the size is right at once; the picture follows when it is next
// drawn.
#pragma once

#include "engine/fonts.h"
#include "engine/node.h"
#include "engine/texture.h"

#include <optional>

enum class Align { left, centre, right };
enum class VerticalAlign { top, centre, bottom };

// In its colour; drawn at the screen's resolution, on whole pixels.
class Label : public Node {
public:
    struct Outline {
        float width = 0;
        Rgba color{0, 0, 0, 255};
        bool operator==(const Outline&) const = default;
    };
    struct Shadow {
        Point offset; // none at {0, 0}
        Rgba color{0, 0, 0, 255};
        bool operator==(const Shadow&) const = default;
    };
    struct Gradient {
        Color top, bottom;
        bool operator==(const Gradient&) const = default;
    };

    Label();
    ~Label() override;
    static Label*
    create(const std::string& text = {}, const std::string& font = Fonts::bold, float size = 20);

    std::string text;
    std::string font = Fonts::bold;
    float fontSize = 20;
    Size box;                  // a side of 0 is free; a set width wraps
    bool shrinksToFit = false; // into the box, down to 60 %; with a free height on one line
    Align align = Align::centre;
    VerticalAlign verticalAlign = VerticalAlign::top;
    Outline outline;
    Shadow shadow;
    std::optional<Gradient> gradient; // in place of the colour

    Size getContentSize() const override; // the outline included
    void setContentSize(Size size) override { box = size; }
    std::string shownText() const override { return text; }

protected:
    void draw(Canvas& canvas) override;

private:
    // Each remembers what it was made from, and is made anew when that has changed.
    struct Layout;
    struct Picture;

    const Layout& currentLayout() const;
    float resolutionFor(const Canvas& canvas);

    mutable std::shared_ptr<const Layout> layout; // with the texture, which is lettered from it
    mutable std::unique_ptr<Picture> picture;
    float lastResolution = 0;
};

// Shows each character as a cell of a strip picture, the cells in the order of the characters' codes.
class DigitLabel : public Node {
public:
    DigitLabel() { anchor = Anchor::centre; }
    static DigitLabel* create(const std::string& text, const std::string& strip, Size cell, char first = '0');

    bool setStrip(const std::string& strip, Size cell, char first = '0');

    std::string text; // a character that the strip lacks leaves a gap

    Size getContentSize() const override;
    std::string shownText() const override { return text; }

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<SpriteFrame> strip;
    Size cell;
    char first = '0';
};
