/*
 * Sets coloured parts from left to right in a menu, moves a part as a whole to the next line, and
 * finally lifts the menu so that the text stands on the layer's lower edge.
 */
#include "Controlls/ZQTextLink.h"

#include "Controlls/Placement.h"
#include "Controlls/QzLinkLabel.h"

ZQTextLink* ZQTextLink::create(const std::vector<Part>& parts, float width, float fontSize, int priority) {
    auto* const text = new ZQTextLink;
    Menu* const lines = text->addChild(Menu::create());
    lines->setTouchPriority(priority);

    Point pen; // the upper left of the next part; the lines hang below their menu
    float height = 0;
    for (const Part& part : parts) {
        Label* const label = Label::create(part.text, Fonts::bold, fontSize);
        label->color = part.color;
        const Size size = label->getContentSize();
        // The first part of a line stays there even if it is too wide. With a width of 200, a part
        // of 120 followed by one of 90 would end at 210, so the second begins a new line below the
        // lowest part so far.
        if (pen.x > 0 && pen.x + size.width > width) pen = {0, -height};

        Node* shown = label;
        if (part.onTap) {
            QzMenuItemLabel* const link = QzMenuItemLabel::create(label, part.onTap);
            link->setLine(true);
            shown = link;
        }
        place(lines, shown, pen, Anchor::topLeft);
        pen.x += size.width;
        // pen.y is zero or negative, so this is how far down the part reaches: one 24 high on a
        // line at -24 gives 48.
        height = std::max(height, size.height - pen.y);
    }
    lines->position = {0, height};
    text->setContentSize({width, height});
    return text;
}
