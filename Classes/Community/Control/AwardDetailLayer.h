// A window with the first eight kinds of a reward. Its button lets all of them fly to the player.
#pragma once

#include "Controlls/TouchLayer.h"
#include "Utility/Records.h"
#include "engine/label.h"

class AwardDetailLayer : public GrayLayer {
public:
    static AwardDetailLayer* createAward(const std::vector<item_unit_t>& items);

    void setTitle(const std::string& text, const std::string& font = Fonts::bold, float size = 20);

private:
    explicit AwardDetailLayer(const std::vector<item_unit_t>& items);

    void addSlot(const item_unit_t& reward, int index);
    void onItemDetail(Node* icon);
    void onClose();

    const std::vector<item_unit_t> items;
    Node* window = nullptr;
    Label* titleLabel = nullptr;
};
