/*
 * Lists the ways to come by some kind of goods and takes the player to the one he picks.
 * showGetGuideLayer puts the popup on the top layer and calls setType, which gets the way numbers
 * from waysTo and builds the rows. A way number is an index into ways. It travels as the tag of
 * the row's button to goToLayer, which reads from the table what must be open and which panel to
 * show. The farm, the worship and the purchase of energy are told apart by their numbers.
 */
#include "Community/Control/CCBGetGuideLayer.h"

#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/CCBUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "HelpUtility.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MapConf.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBGetGuideLayer);

namespace {

// goToLayer skips its check for alwaysOpen alone; withoutStep is put to isFuncEnabled like any
// other function.
constexpr u32 alwaysOpen = 0, withoutStep = 0xFFFFFFFF;

struct Way {
    int text;     // the number of its "CCBGetGuideLayer_tip_"
    u32 function; // that must be open
    kUIMenuTag panel;
    bool recommended = false;
};

// The position in this table is the way's number, which waysTo and the constants below rely on.
// New rows belong at the end, since one in the middle would shift those after it. The text has a
// number of its own: way 11 shows text 23. Ways 9 and 10 differ only in the recommendation.
constexpr Way ways[] = {
    {1, alwaysOpen, MenuTag::recharge},                          // 0
    {2, Function::friends, MenuTag::friends},                    // 1
    {3, alwaysOpen, MenuTag::loginStreak},                       // 2
    {4, alwaysOpen, MenuTag::onlineBonus},                       // 3
    {5, Function::farm, MenuTag::farm},                          // 4
    {6, Function::arena, MenuTag::arena},                        // 5
    {7, Function::moneyTree, MenuTag::moneyTree, true},          // 6
    {8, Function::escort, MenuTag::escort},                      // 7
    {9, Function::worldMap, MenuTag::worldMap},                  // 8
    {10, Function::hardMissions, MenuTag::worldMap},             // 9
    {10, Function::hardMissions, MenuTag::worldMap, true},       // 10
    {23, Function::treasureMissions, MenuTag::treasureMissions}, // 11
    {11, Function::eliteBosses, MenuTag::eliteBosses},           // 12
    {12, Function::activities, MenuTag::activities},             // 13
    {13, Function::tower, MenuTag::tower},                       // 14
    {14, alwaysOpen, MenuTag::mallItems, true},                  // 15
    {15, Function::starStones, MenuTag::starStones},             // 16
    {16, Function::worldMap, MenuTag::worldMap},                 // 17
    {17, alwaysOpen, MenuTag::mainTasks},                        // 18
    {18, Function::arena, MenuTag::arena, true},                 // 19
    {19, Function::wantedTasks, MenuTag::wantedTasks},           // 20
    {20, alwaysOpen, MenuTag::none},                             // 21
    {21, Function::activities, MenuTag::activities},             // 22
    {24, Function::followerDraws, MenuTag::followerDraws},       // 23
    {25, Function::temple, MenuTag::temple},                     // 24
    {26, Function::teamMissions, MenuTag::teamMissions},         // 25
    {27, withoutStep, MenuTag::eventBoard},                      // 26
    {28, Function::arena, MenuTag::prestigeShop},                // 27
    {29, Function::escort, MenuTag::escort},                     // 28
    {30, Function::worldMap, MenuTag::worldMap},                 // 29
    {31, withoutStep, MenuTag::activityWindow},                  // 30
};
constexpr int farmWay = 4, worshipWay = 19, buyEnergyWay = 21;

std::vector<int> waysTo(GuideType type) {
    using enum GuideType;
    // Built at the first call and deliberately not deleted, so no destructor runs at the end of
    // the program. The order of the numbers is the order of the rows.
    static const auto& waysByGuide = *new std::map<GuideType, std::vector<int>>{
        {gold, {0, 14, 2, 24}},
        {silver, {8, 24}},
        {power, {17, 26}},
        {nerve, {8, farmWay}},
        {prestige, {5, worshipWay}},
        {gems, {14, 15}},
        {strengthenStones, {8}},
        {keys, {26}},
        {boxes, {15}},
        {starStones, {16}},
        {starExp, {16}},
        {patterns, {12, 14, 26}},
        {swordStones, {10, 27, 26}},
        {fragments, {9}},
        {runes, {14, 15}},
        {energy, {buyEnergyWay}},
        {materials, {15, 8, 24}},
        {kungFuMaterial, {24, 27}},
        {templeGoods, {24}},
        {prestigeGoods, {27}},
    };
    // A type without an entry gives an empty list, and the popup then shows its title and no rows.
    const auto found = waysByGuide.find(type);
    return found == waysByGuide.end() ? std::vector<int>() : found->second;
}

// The furthest that is open to him, for each pays its three stars but once.
int nextHardMission() {
    const UserDataEx& ex = *UserDataEx::shareInstance();
    const MissionConf_t* const next = GameData::getNextHardMission(ex.getMaxHardMission());
    // A hard mission has the ID of its main mission plus hardMissionOffset. With main mission 40
    // as the furthest, the next hard one may be at most 40 + hardMissionOffset. If it lies beyond
    // that, or there is none, he is sent to the furthest hard one he has.
    const bool isOpen = next && next->ID <= u32(ex.getMaxMission()) + hardMissionOffset;
    return isOpen ? int(next->ID) : ex.getMaxHardMission();
}

} // namespace

void CCBGetGuideLayer::showGetGuideLayer(GuideType type, const std::string& title) {
    if (auto* guide = QzTopLayer::getInstance()->addChild(create())) guide->setType(type, title);
}

void CCBGetGuideLayer::loadLayer() {
    touch(Priority::routedPanel, Priority::routedPanel - 5);
    // Two steps before the popup, which leaves the step between them for the buttons of the rows.
    wayList = CCBUtils::createListView(Priority::routedPanel - 2, listPlace);
}

void CCBGetGuideLayer::setType(GuideType type, const std::string& title) {
    lblTitle->text = title;
    if (!wayList) return;

    QzListView::Items rows;
    for (const int way : waysTo(type)) {
        // A locked farm is left out of the list. Other ways are listed even if they are closed,
        // and goToLayer checks them at the tap. Rows are numbered by how many are already there,
        // so a way that is left out makes no gap.
        if (way != farmWay || !SubLayerManager::isLocked(MenuTag::farm))
            rows.push_back(createNode(way, rows.size()));
    }
    wayList->distence = 4;
    wayList->resetarr(rows);
}

Node* CCBGetGuideLayer::createNode(int way, int rowIndex) {
    using LocalLanguage::getLocalString;
    const Size size{wayList->getContentSize().width, 81};
    const float middle = size.height / 2;

    NinePatch* const row = NinePatch::create("public/row.png");
    row->setContentSize(size);
    place(row,
          DigitLabel::create(std::to_string(rowIndex + 1), "BattleUI/monster_harm_num.png", {24, 31}),
          {32, middle});

    const std::string& words = getLocalString(formatText("CCBGetGuideLayer_tip_%d", ways[way].text));
    Label* const label = addLabel(row, words, 24, {62, middle}, Colors::white, Anchor::left);
    label->align = Align::left;
    // The 260 kept free on the right hold the recommendation, centred 164 from the edge, and the
    // button, centred 72 from it.
    label->box = {size.width - 260, 0};
    label->shrinksToFit = true;

    if (ways[way].recommended)
        place(row, Sprite::create("public/public_recommend.png"), {size.width - 164, middle});

    // Behind the list, which must hear a drag that begins on it, and before the popup.
    auto* const go = QzButton::create("public/public_btn_red_small.png", getPrority() - 1);
    // The tag is the way and not the row: for silver the first row is way 8.
    place(row, go, {size.width - 72, middle})->tag = way;
    go->setLbl(getLocalString("CCBGetGuideLayer_tip_22"), Fonts::bold, 22);
    go->onTouchEnd = {this, &CCBGetGuideLayer::goToLayer};
    return row;
}

void CCBGetGuideLayer::goToLayer(Node* button) {
    using enum ShowSubLayerType;
    const Way& way = ways[button->tag];
    // If the function is still closed the popup stays, so that he can choose another way.
    if (way.function != alwaysOpen && !UserDataEx::shareInstance()->isFuncEnabled(way.function, true)) return;

    SubLayerManager* const router = SubLayerManager::getInstance();
    // Shares its panel with way 5, so the number of the way decides that the page for worship is
    // turned up.
    if (button->tag == worshipWay) {
        RoutedPanel::turnTo(router->showSubLayerByTag(way.panel, fresh), RoutedPanel::Page::worship);
    } else if (button->tag == buyEnergyWay) {
        // This way has no panel of its own; it sends a request instead.
        OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::energyPurchases, true);
    } else if (way.panel == MenuTag::worldMap) {
        // Way 10 leads to a hard mission, while ways 8, 17 and 29 lead to the next main one,
        // though the panel is the same.
        const bool isHard = way.function == Function::hardMissions;
        router->showMission(isHard ? nextHardMission() : CommonUtility::getNextMainMissionID(), fresh);
    } else {
        // mallItems replaces what is open; the others are pushed on top of it.
        router->showSubLayerByTag(way.panel, way.panel == MenuTag::mallItems ? fresh : push);
    }
    // Comes last, because removal may destroy the popup together with the button whose tag was
    // read above.
    removeFromParent();
}
