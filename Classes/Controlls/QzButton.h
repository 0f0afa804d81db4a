// The usual button: it lights up under the finger. Layouts can contain it.
//
//     place(this, QzButton::createRed("word_ok", -130, {this, &Box::onOk}), {260, 55});
#pragma once

#include "Controlls/QzBaseButton.h"

class QzButton : public QzBaseButton {
public:
    static QzButton* create(const std::string& picture, int priority);
    static QzButton* createWithFileAndPriority(const std::string& normal,
                                               const std::string& light,
                                               const std::string& grey,
                                               int priority);

    // The red one, 144 × 56, with the text of that key. Never null.
    static QzButton* createRed(const std::string& textKey, int priority, Callback<Node*> onTap = {});

    void makeSecondChoice(); // jade instead of red

    void touchBegin() override;

protected:
    void endPress() override;

private:
    bool pressed = false;
};
