/*
 * The calls only write the outline and shadow fields of the label, so the last call for each wins.
 */
#include "Controlls/HRichLabelTTF.h"

#include "Controlls/LayoutPanel.h"

CCB_KIND(HRichLabelTTF)

HRichLabelTTF*
HRichLabelTTF::create(const std::string& text, const std::string& font, float size, Color color) {
    HRichLabelTTF* const label = create();
    label->text = text;
    label->font = font;
    label->fontSize = size;
    label->color = color;
    return label;
}

void HRichLabelTTF::setStroke(Color strokeColor, float width, std::uint8_t strokeOpacity) {
    // The automatic width is worked out at once, so the font size must be set before: size 40
    // gives an outline of 2.
    outline = {width == strokeByFontSize ? fontSize / 20 : width, Rgba::of(strokeColor, strokeOpacity)};
}

void HRichLabelTTF::setShadow(Color shadowColor, Point offset, std::uint8_t shadowOpacity) {
    shadow = {offset, Rgba::of(shadowColor, shadowOpacity)};
}

void HRichLabelTTF::setShadow(float distance, Color shadowColor, std::uint8_t shadowOpacity) {
    // A negative y moves the shadow down.
    setShadow(shadowColor, {distance, -distance}, shadowOpacity);
}
