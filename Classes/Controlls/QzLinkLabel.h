// Underlined texts.
#pragma once

#include "engine/label.h"
#include "engine/menu.h"

// Along the lower edge of the node that is being drawn, as long as the label and in its colour.
void drawUnderline(Canvas& canvas, const Label& label, float width);

class QzLinkLabel : public Label {
public:
    static QzLinkLabel* create(const std::string& text, const std::string& font, float size);

protected:
    void draw(Canvas& canvas) override;
};

class QzMenuItemLabel : public MenuItem {
public:
    static QzMenuItemLabel* create(Label* label, Callback<Node*> handler);

    void setLine(bool on) { underlined = on; }

protected:
    void draw(Canvas& canvas) override;

private:
    bool underlined = false;
};
