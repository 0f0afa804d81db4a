// A tab: a tap selects it, and only its panel deselects it again. Nothing in the game uses it: windows have a
// TabColumn.
#pragma once

#include "Controlls/QzBaseTouchSprite.h"

class PressedButton : public QzBaseTouchSprite {
public:
    // With `useTexture` the selected picture takes the normal one's place; else it lies on top of it.
    static PressedButton*
    create(const std::string& normalImage, const std::string& selectedImage, int priority, bool useTexture);

    bool animate = false; // it pulses while it is selected
    bool getAnimate() const { return animate; }
    void setAnimate(bool pulses) { animate = pulses; }

    bool getSelected() const { return selected; }
    void setSelected(bool on); // calls nobody
    void setBg(const std::string& picture);

    void touchEnd() override { touchEnd(true); }
    void touchEnd(bool withSound); // nothing while it is selected

private:
    Sprite* addSelectedPicture(int z, int childTag);

    std::string selectedImage;
    bool selected = false;
    bool useTexture = false;
};
