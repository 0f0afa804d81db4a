// The game's text field: one line of white letters. Without a background it draws no frame, which is then the
// layout's.
#pragma once

#include "engine/edit_box.h"

class QzEditBox : public EditBox {
public:
    static QzEditBox* create(Size size,
                             NinePatch* normal = nullptr,
                             NinePatch* pressed = nullptr,
                             NinePatch* disabled = nullptr);
};
