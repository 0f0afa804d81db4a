// The usual box: OK, Cancel, or both.
//
//     QzMessageBox::create(QzMessageBox::okAndCancel, title, question, {this, &Bag::sell})->showMessageBox();
#pragma once

#include "Controlls/BaseMessageBox.h"

class QzMessageBox : public BaseMessageBox {
public:
    enum Kind { okOnly = 1, cancelOnly = 2, okAndCancel = 3 };

    // A single button calls the first answer, whatever it says.
    static QzMessageBox* create(Kind kind,
                                const std::string& title,
                                const std::string& message,
                                Answer first = {},
                                Answer second = {});

    void setOKBtnText(const std::string& text) { setBtnText(1, text); }
    void setCancelBtnText(const std::string& text);

    void onOK(Node* button) { onFunc1(button); }
    void onCancel(Node* button);

private:
    QzMessageBox(
        Kind kind, const std::string& title, const std::string& message, Answer first, Answer second);

    const Kind kind;
};
