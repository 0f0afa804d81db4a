/*
 * Draws underlines for plain labels and menu items through one shared function, which takes length
 * and colour from the label at each drawing, so the line follows changes of text.
 */
#include "Controlls/QzLinkLabel.h"

#include "engine/canvas.h"

void drawUnderline(Canvas& canvas, const Label& label, float width) {
    // Callers may pass width 0 for no line.
    if (width > 0 && !label.text.empty())
        canvas.line({}, {label.getContentSize().width, 0}, width, Rgba::of(label.color, label.opacity));
}

QzLinkLabel* QzLinkLabel::create(const std::string& text, const std::string& font, float size) {
    auto* const label = new QzLinkLabel;
    label->text = text;
    label->font = font;
    label->fontSize = size;
    return label;
}

void QzLinkLabel::draw(Canvas& canvas) {
    Label::draw(canvas);
    drawUnderline(canvas, *this, 1);
}

QzMenuItemLabel* QzMenuItemLabel::create(Label* label, Callback<Node*> handler) {
    auto* const item = new QzMenuItemLabel;
    item->setFace(label);
    item->addHandler(std::move(handler));
    return item;
}

void QzMenuItemLabel::draw(Canvas& canvas) {
    // The face may be missing or be something other than a label; then no line is drawn.
    const auto* const label = dynamic_cast<Label*>(getFace());
    if (label && underlined) drawUnderline(canvas, *label, 3);
}
