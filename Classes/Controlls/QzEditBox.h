// A text field for one line of white letters. Without a background it draws no frame, which is then the
// layout's. Only ChatLayer uses it: layouts have an EditBox.
#pragma once

#include "engine/edit_box.h"

class QzEditBox : public EditBox {
public:
    static QzEditBox* create(Size size,
                             NinePatch* normal = nullptr,
                             NinePatch* pressed = nullptr,
                             NinePatch* disabled = nullptr);
};
