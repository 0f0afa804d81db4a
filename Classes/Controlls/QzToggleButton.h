// A tick box: each tap turns it on or off, and then calls onTouchEnd. Layouts can contain it, with "mark" and
// "selected".
#pragma once

#include "Controlls/QzBaseButton.h"

class QzToggleButton : public QzBaseButton {
public:
    QzToggleButton() { isSwitch = true; }
    static QzToggleButton* create(const std::string& normal, const std::string& mark, int priority);

    std::optional<Point> markPosition; // else the centre

    void setselect(bool on); // calls nobody
    bool getTurnOn() const { return turnedOn; }

    void touchEnd() override;

private:
    bool turnedOn = false;
};
