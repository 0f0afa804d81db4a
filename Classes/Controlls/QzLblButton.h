// A text that can be tapped, also a little beside its letters.
#pragma once

#include "Controlls/QzBaseTouchSprite.h"
#include "engine/label.h"

// The label child holds the text, font and colour, and the setters write straight to it. The
// button keeps no copy, so its size and touch area follow each change.
class QzLblButton : public QzBaseTouchSprite {
public:
    static constexpr int labelTag = 100;

    QzLblButton();
    static QzLblButton* create(const std::string& text, const std::string& font, float size, int priority);

    void setString(const std::string& text) { label->text = text; }
    void setColor(Color textColor) { label->color = textColor; }
    void setFontName(const std::string& font) { label->font = font; }
    void setFontSize(float size) { label->fontSize = size; }
    // Width 0 stands for no line, so switching it off also forgets the width.
    void setLine(bool underlined, float width = 1) { lineWidth = underlined ? width : 0; }

    Size getContentSize() const override { return label->getContentSize(); }
    Rect getTouchRect() const override;
    void touchBegin() override { clickAndCall(onTouchBegin); }
    void touchEnd() override { clickAndCall(onTouchEnd); }

protected:
    void draw(Canvas& canvas) override;

private:
    void clickAndCall(const Callback<Node*>& callback);

    // Made before the constructor's body runs, which adds it as a child; being const, it is the
    // same label for the button's whole life.
    const Ref<Label> label = Label::create();
    float lineWidth = 0;
};
