// A label with an outline, a shadow or a gradient, set by calls. Layouts can contain it, with the properties
// of a Label.
#pragma once

#include "engine/label.h"

class HRichLabelTTF : public Label {
public:
    static constexpr float strokeByFontSize = -1; // a twentieth of it

    static HRichLabelTTF* create() { return new HRichLabelTTF; }
    static HRichLabelTTF*
    create(const std::string& text, const std::string& font, float size, Color color = Colors::white);

    void setStroke(Color strokeColor, float width, std::uint8_t strokeOpacity = 255);
    void setShadow(Color shadowColor, Point offset, std::uint8_t shadowOpacity = 255);
    void setShadow(float distance, Color shadowColor, std::uint8_t shadowOpacity = 255); // down and right
    void setGradientColor(Color top, Color bottom) { gradient = {top, bottom}; }
};
