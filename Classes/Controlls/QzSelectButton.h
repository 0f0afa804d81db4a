// A tab or one of several choices: a tap selects it, and only code or its QzGroup unselects it. Layouts can
// contain it, with "selectedPicture", "swaps" and "selected".
#pragma once

#include "Controlls/QzBaseButton.h"

class QzSelectButton : public QzBaseButton {
public:
    // With `swaps` the selected picture takes the normal one's place; else it is a mark on top.
    static QzSelectButton*
    create(const std::string& normal, const std::string& selected, int priority, bool swaps);
    static QzSelectButton* create(const std::string& normal,
                                  const std::string& selected,
                                  const std::string& grey,
                                  int priority,
                                  bool swaps);

    bool swaps = false;
    std::optional<Point> markPosition; // else the centre

    // Neither calls anybody.
    void selet();
    void unselet();
    bool getTurnOn() const { return turnedOn; }

    bool getAnimate() const { return animate; }
    void setAnimate(bool pulses) { animate = pulses; }
    int getPicZorder() const { return markZ; }
    void setPicZorder(int z) { markZ = z; }

    void setEnable(bool enable) override;
    void touchEnd() override; // calls onTouchEnd only if it was not selected yet

private:
    bool turnedOn = false;
    bool animate = false;
    int markZ = 1;
};

// Calls onTouchEnd at every tap, selected or not.
class QzSpecialSelectButton : public QzSelectButton {
public:
    static QzSpecialSelectButton*
    create(const std::string& normal, const std::string& selected, int priority, bool swaps);

    void touchEnd() override;
};
