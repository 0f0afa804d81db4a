/*
 * Chooses the buttons by kind and leads OK and Cancel to the two answers of the base box. A lone
 * Cancel takes over the first button and the first answer.
 */
#include "Controlls/QzMessageBox.h"

#include "Utility/LocalLanguage.h"

QzMessageBox* QzMessageBox::create(
    Kind kind, const std::string& title, const std::string& message, Answer first, Answer second) {
    return new QzMessageBox(kind, title, message, first, second);
}

QzMessageBox::QzMessageBox(
    Kind kind, const std::string& title, const std::string& message, Answer first, Answer second)
    : BaseMessageBox(title, message, kind == okAndCancel, first, second), kind(kind) {
    // The order matters: with cancelOnly both calls write to button 1, and Cancel must win.
    setOKBtnText(LocalLanguage::getLocalString("word_ok"));
    setCancelBtnText(LocalLanguage::getLocalString("word_cancel"));
}

void QzMessageBox::setCancelBtnText(const std::string& text) { setBtnText(kind == cancelOnly ? 1 : 2, text); }

void QzMessageBox::onCancel(Node* button) {
    if (kind == cancelOnly) onFunc1(button);
    else if (kind == okAndCancel) onFunc2(button);
}
