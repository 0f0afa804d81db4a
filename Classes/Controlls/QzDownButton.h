// Calls onTouchBegin when it is pressed, and again and ever faster while it is held. It makes no sound, and
// the next press goes on at the pace that the last one reached.
#pragma once

#include "Controlls/QzBaseButton.h"

class QzDownButton : public QzBaseButton {
public:
    static QzDownButton* create(const std::string& normal, const std::string& light, int priority);

    void touchBegin() override;
    void touchEnd() override {}

protected:
    void endPress() override;

private:
    void touchDown();

    double interval = 0.5;
};
