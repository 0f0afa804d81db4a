// Texts as pages side by side, with a dot for each and an arrow on either side. Its letters are black: it is
// for a light background. Nothing in the game opens it.
#pragma once

#include "Controlls/QzListScrollView.h"
#include "engine/sprite.h"

class PressedButton;

class ImproveTipPanel : public Sprite, public QzScrollDelegate {
public:
    static ImproveTipPanel* create(const std::vector<std::string>& texts) {
        return new ImproveTipPanel(texts);
    }

    int getSelectedOptionIndex() const { return selected; } // -1 without texts

private:
    explicit ImproveTipPanel(const std::vector<std::string>& texts);

    void addArrow(const std::string& side, float x, int pages);
    void turnTo(int page);
    void scrollViewIndex(int page) override;

    QzListScrollView* view = nullptr;
    std::vector<PressedButton*> dots;
    int selected = -1;
};
