/*
 * Builds an edit box in one call, centred on its position, with a background for each of three
 * states.
 */
#include "Controlls/QzEditBox.h"

QzEditBox* QzEditBox::create(Size size, NinePatch* normal, NinePatch* pressed, NinePatch* disabled) {
    auto* const box = new QzEditBox;
    box->setContentSize(size);
    box->anchor = Anchor::centre;
    box->fontSize = 24;
    box->setBackground(normal);
    box->setBackground(pressed, State::highlighted);
    box->setBackground(disabled, State::disabled);
    return box;
}
