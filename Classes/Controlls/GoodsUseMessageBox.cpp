/*
 * It only supplies the question, with the item's name filled in, and the two button captions; the
 * counting, the limit and the answer are handled by CountMessageBox.
 */
#include "Controlls/GoodsUseMessageBox.h"

#include "Utility/LocalLanguage.h"

GoodsUseMessageBox* GoodsUseMessageBox::create(
    const std::string& title, const std::string& itemName, int limit, Answer use, Answer cancel) {
    return new GoodsUseMessageBox(title, itemName, limit, use, cancel);
}

GoodsUseMessageBox::GoodsUseMessageBox(
    const std::string& title, const std::string& itemName, int limit, Answer use, Answer cancel)
    : CountMessageBox(
          title, LocalLanguage::formatLocalString("you_use_s_number", itemName), limit, use, cancel) {
    setBtnKeys("word_ok", "word_cancel");
}
