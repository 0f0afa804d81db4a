// Where to get what the player lacks: a numbered list of ways, each with a button that leads there.
#pragma once

#include "Controlls/LayoutPanel.h"

class QzListView;

// What is lacking.
enum class GuideType {
    gold = 0,
    silver = 1,
    power = 2,
    nerve = 3,
    prestige = 4,
    gems = 5,
    strengthenStones = 6,
    keys = 7,
    boxes = 8,
    starStones = 9,
    starExp = 10,
    patterns = 11,
    swordStones = 12,
    fragments = 13,
    runes = 14,
    energy = 15,
    materials = 16,
    kungFuMaterial = 17,
    templeGoods = 18,
    prestigeGoods = 19,
};

class CCBGetGuideLayer : public LayoutPanel<CCBGetGuideLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/CCBGetGuideLayer.ccbi";

    // On the top overlay. The title is a text, not a key.
    static void showGetGuideLayer(GuideType type, const std::string& title);

private:
    CCB_NODES(Node, bgnode)
    CCB_NODES(ControlButton, btnClose)
    CCB_NODES(Label, lblTitle)
    CCB_AT(Node, listPlace, "1/501")

    void loadLayer() override;
    void setType(GuideType type, const std::string& title);
    Node* createNode(int way, int rowIndex);
    void goToLayer(Node* button);

    QzListView* wayList = nullptr;
};
