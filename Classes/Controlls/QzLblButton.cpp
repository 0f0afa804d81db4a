/*
 * Makes a label tappable: the button takes its size from the label and draws the underline itself.
 */
#include "Controlls/QzLblButton.h"

#include "AudioResource.h"
#include "Controlls/QzLinkLabel.h"

QzLblButton::QzLblButton() {
    // Puts the text's lower left corner at the button's origin, where the touch area and the
    // underline also start.
    label->anchor = Anchor::bottomLeft;
    addChild(label, 0, labelTag);
}

QzLblButton* QzLblButton::create(const std::string& text, const std::string& font, float size, int priority) {
    auto* const button = new QzLblButton;
    button->setString(text);
    button->setFontName(font);
    button->setFontSize(size);
    button->setTouchPriority(priority);
    return button;
}

// A text of 80 × 20 takes touches from (-10, -10) over 100 × 40.
Rect QzLblButton::getTouchRect() const {
    constexpr float reach = 10;
    const Size size = getContentSize();
    return {-reach, -reach, size.width + 2 * reach, size.height + 2 * reach};
}

void QzLblButton::clickAndCall(const Callback<Node*>& callback) {
    if (callback) AudioResource::shareAudioResource()->playClickSound();
    // Comes last, since the handler may remove the button.
    callback(this);
}

void QzLblButton::draw(Canvas& canvas) { drawUnderline(canvas, *label, lineWidth); }
