// A question with a tick for "don't ask again". Once it was confirmed with the tick on, every later box with
// its key confirms itself unseen.
#pragma once

#include "Controlls/BaseMessageBox.h"

class QzToggleButton;

class RemindMessageBox : public BaseMessageBox {
public:
    // The key names the kind of question, in UserData::noWarningFlags.
    static RemindMessageBox* create(int key, const std::string& message, Answer ok = {}, Answer cancel = {});

    bool showMessageBox() override;
    void setTipOff(bool tickVisible);     // the tick starts off instead of on
    using BaseMessageBox::addCloseButton; // where the second answer does something too

    void onFunc1(Node* button) override;
    void onOK(Node* button) { onFunc1(button); }
    void onCancel(Node* button) { onFunc2(button); }

private:
    RemindMessageBox(int key, const std::string& message, Answer ok, Answer cancel);

    const int key;
    QzToggleButton* toggle = nullptr;
};
