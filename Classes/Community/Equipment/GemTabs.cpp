/*
 * Shows the gems a player holds and the sockets they go into, and sends the requests that set,
 * take out and fuse them. In the inset tab, setItem copies the piece and redraws its sockets and
 * the gems that fit; a tap on a gem opens a tip whose button sends the request. The bag panel
 * lists what can be fused and reports its selection by callback, with 0 for none. The fusing tab
 * remembers the item it was given and looks the recipe up again when the player fuses.
 */
#include "Community/Equipment/GemTabs.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/StuffTips.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Forging.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

#include <set>

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

bool isGemId(u32 itemId) { return itemId >= 20701 && itemId <= 20805; }
bool isWhetstone(u32 itemId) { return itemId >= firstWhetstone && itemId <= lastWhetstone; }

// Each id once, ascending.
std::vector<u32> heldStuff(auto isWanted) {
    std::set<u32> ids;
    for (const auto& [key, stack] : UserData::sharedInstance()->bagStuff)
        if (stack.count > 0 && isWanted(stack.item_id)) ids.insert(stack.item_id);
    return {ids.begin(), ids.end()};
}

SlotButton* stackButton(u32 itemId, Callback<Node*> onTap) {
    SlotButton* const button = SlotButton::create();
    button->tag = int(itemId);
    button->onTap = std::move(onTap);
    button->showItem(itemId, int(UserData::sharedInstance()->getItemCount(itemId)));
    return button;
}

void showGemTip(Node* icon, u32 gemId, const char* actionKey, Callback<Node*> action) {
    StuffTips* const tip = StuffTips::create();
    tip->actionLabel = getLocalString(actionKey);
    tip->openerAction = std::move(action);
    tip->setStuffInfo(icon, gemId, 0, true, false, true);
    showTip(tip);
}

// Which gems an empty socket takes, by the slot in which its piece is worn.
std::string socketDescription(const package_equipment_t& piece) {
    // The last digit of the key is the slot. A key ending in 4 gives entry 6 and so the text
    // tip_6, which slot 6 shares.
    static constexpr int textBySlot[] = {0, 3, 4, 5, 6, 7, 6, 8, 9, 0};
    return getLocalString(formatText("CCBInsetDiamondPartLayer_tip_%d", textBySlot[piece.key % 10]));
}

} // namespace

// Setting gems

CCBInsetDiamondPartLayer::CCBInsetDiamondPartLayer() : inlaying(Cmd::inlayGem, "INLAY_GEM_SUCC_NOTE") {}

std::vector<u32> CCBInsetDiamondPartLayer::heldGemsFor(const package_equipment_t& piece) {
    return heldStuff([&](u32 itemId) { return isGemId(itemId) && is_gem_for(itemId, piece.item_id); });
}

void CCBInsetDiamondPartLayer::setItem(const package_equipment_t& piece) {
    // The same piece comes here again after a change, and then the list keeps its cells until
    // showGems fills it anew. Another piece starts from an empty list.
    if (piece.key != shown.key) list_node->setCells({});
    // showSocket and showGems read this copy, so it has to be replaced before they run.
    shown = piece;
    Item->setPiece(piece);
    for (u32 index = 0; index < piece.gem_slots.size(); ++index) showSocket(index);
    showGems();
}

// A socket's value is the id of its gem, or a mark for empty or locked. Sockets count from 0 and
// the layout's buttons from 1, so socket 0 is drawn on diamond_Item[1].
void CCBInsetDiamondPartLayer::showSocket(u32 index) {
    SlotButton* const button = diamond_Item[int(index) + 1];
    const u32 socket = shown.gem_slots[index];
    const Point middle = button->getContentSize().centre();
    button->tag = int(index);
    button->onTap = {this, &CCBInsetDiamondPartLayer::onSocket};
    if (GemSocket::holdsGem(socket)) return button->showItem(socket);

    button->clear();
    if (GemSocket::isEmpty(socket)) {
        Label* const description = addLabel(button, socketDescription(shown), 15, middle, Colors::grey);
        description->box = {70, 70};
        description->shrinksToFit = true;
        description->verticalAlign = VerticalAlign::centre;
    } else if (auto* lock = place(
                   button, QzButton::create("public/public_lock.png", button->getTouchPriority()), middle)) {
        // The lock lies over the button, so it gets the same tag and handler; onSocket then finds
        // the index whichever of the two is touched.
        lock->tag = int(index);
        lock->onTouchEnd = button->onTap;
    }
}

void CCBInsetDiamondPartLayer::showGems() {
    firstGem = nullptr;
    list_node->fill(heldGemsFor(shown), [this](u32 gemId) {
        SlotButton* const button = stackButton(gemId, {this, &CCBInsetDiamondPartLayer::onGem});
        if (!firstGem) firstGem = button;
        return button->inCell();
    });
    // The hand left with the buttons of the list before.
    if (firstGem && isOnStage())
        TutorialManager::getInstance()->addControlTipIfIs(firstGem, step, chooseGem, false, false, {tipLeft});
}

// The tip's action copies the gem's id and not the button, which a refill of the list can remove
// while the tip is open.
void CCBInsetDiamondPartLayer::onGem(Node* button) {
    const u32 gemId = u32(button->tag);
    showGemTip(button, gemId, "tip_inset_btn", {this, [gemId](auto* self) { self->inlay(gemId); }});
    TutorialManager::getInstance()->trySkipShowStepAndFinish(step, chooseGem, true);
}

void CCBInsetDiamondPartLayer::inlay(u32 gemId) {
    TutorialManager::getInstance()->trySkipShowStepAndFinish(step, setGem, true);
    // The first empty socket takes the gem: with a gem, an empty and a locked socket in that
    // order, index 1 is sent. Without an empty one a tip appears and nothing goes out.
    const auto empty = std::ranges::find_if(shown.gem_slots, GemSocket::isEmpty);
    if (empty == shown.gem_slots.end()) showLocalTip("tip_not_has_slot");
    else send(InlayMode::inlay, u32(empty - shown.gem_slots.begin()), gemId);
}

void CCBInsetDiamondPartLayer::onSocket(Node* button) {
    const u32 index = u32(button->tag), gemId = shown.gem_slots[index];
    if (GemSocket::isLocked(gemId))
        return QzTopLayer::getInstance()->ShowTip(
            formatLocalString("CCBInsetDiamondPartLayer_tip_1", index == 1 ? 30 : 50));
    showGemTip(button, gemId, "tip_unload_btn", {this, [=](auto* self) {
                                                     self->send(InlayMode::takeOut, index, gemId);
                                                 }});
}

void CCBInsetDiamondPartLayer::onOnceUnset() {
    if (std::ranges::none_of(shown.gem_slots, GemSocket::holdsGem))
        return showLocalTip("tip_not_has_diamond");
    QzMessageBox* const box =
        QzMessageBox::create(QzMessageBox::okAndCancel,
                             "",
                             getLocalString("dialog_once_uninset_confirm"),
                             {this, [](auto* self) { self->send(InlayMode::takeAllOut); }});
    box->setMsgAlignment(Align::centre);
    box->showMessageBox();
}

void CCBInsetDiamondPartLayer::send(u32 mode, u32 socket, u32 gemId) {
    inlaying.send(
        [&] {
            return OnlineManager::sharedManager()->userInlayGem(
                mode, shown.key, shown.item_id, socket, gemId);
        },
        {this, &CCBInsetDiamondPartLayer::insetDiamondCbk});
}

void CCBInsetDiamondPartLayer::insetDiamondCbk(const Payload& news) {
    const auto* const reply = news.as<cli_user_inlay_gem_in>();
    // The player may have left or chosen another piece before the reply came, and the burst would
    // then land on the wrong socket. Taking gems out has no burst.
    if (isOnStage() && reply && reply->mode == InlayMode::inlay && reply->key == shown.key)
        PanelEffects::playBurst(diamond_Item[int(reply->slot) + 1], PanelEffects::landing);
}

void CCBInsetDiamondPartLayer::openSlotCbk() {
    // Looks the piece up again by its key and compares it with the old copy. Each socket whose
    // value differs gets a burst, so setItem, which overwrites that copy, has to come last.
    const package_equipment_t* const piece = UserData::sharedInstance()->findWornPiece(shown.key);
    if (!piece) return;
    for (u32 index = 0; index < piece->gem_slots.size(); ++index) {
        if (isOnStage() && piece->gem_slots[index] != shown.gem_slots[index])
            PanelEffects::playBurst(diamond_Item[int(index) + 1], PanelEffects::kindling);
    }
    setItem(*piece);
}

// The gem bag

void DiamondBagPanel::loadData() {
    std::vector<u32> ids = heldStuff(isWhetstone);
    for (const u32 gemId : heldStuff(isGemId)) ids.push_back(gemId);

    // Searches the old buttons, so it has to come before they are cleared.
    const auto formerPlace = std::ranges::find(
        buttons, selectedId, [](SlotButton* button) { return button ? button->getItemId() : 0; });
    const std::size_t formerIndex =
        formerPlace == buttons.end() ? 0 : std::size_t(formerPlace - buttons.begin());
    // If the selected item is used up, whatever now stands in its place is chosen. Of A, B and C
    // with B gone, index 1 gives C; with C gone, index 2 is cut to 1 and gives B. An empty list
    // gives 0.
    if (std::ranges::count(ids, selectedId) == 0)
        selectedId = ids.empty() ? 0 : ids[std::min(formerIndex, ids.size() - 1)];

    std::vector<Node*> cells;
    buttons.clear();
    for (const u32 itemId : ids) {
        SlotButton* const button =
            stackButton(itemId, {this, [itemId](auto* self) { self->select(itemId); }});
        buttons.emplace_back(button);
        cells.push_back(button->inCell());
    }
    // The runes are not entered in buttons, so they cannot be selected and do not count in
    // formerIndex.
    if (canPay({fusingRune, 1}))
        cells.push_back(stackButton(fusingRune, {})->inCell()); // it only shows its tip

    // Has to be read before the cells are moved into the list.
    NoGems->visible = cells.empty();
    Gems->setCells(std::move(cells));
    // Reports even an unchanged selection, since its count may be another by now.
    select(selectedId);
}

void DiamondBagPanel::select(u32 itemId) {
    selectedId = itemId;
    for (SlotButton* const button : buttons)
        if (button) button->setSelected(button->getItemId() == itemId);
    onDiamondItemSelect(itemId);
}

void DiamondBagPanel::onMall() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::mallItems, ShowSubLayerType::fresh);
}

// Fusing

CCBSynthesisDiamondLayer::CCBSynthesisDiamondLayer()
    : composing(Cmd::composeGem, "COMPOSE_GEM_SUCC_NOTE"),
      composingAll(Cmd::composeAllGems, "COMPOSE_GEM_ALL_SUCC_NOTE") {}

// A recipe shows its needs and its result. An item without one counts as top grade and shows only
// its stock, and 0 empties the material's place. In both of these cases the runes show their stock
// and the result is cleared.
void CCBSynthesisDiamondLayer::setItemUnit(u32 itemId) {
    materialId = itemId;
    const std::optional<Fusing> fusing = get_fusing(itemId);
    TopGrade->visible = itemId != 0 && !fusing;
    lbl_usage->visible = !TopGrade->visible;
    lbl_usage->text =
        getLocalString(isWhetstone(itemId) ? "str_synthesis_diamond_tip1" : "str_synthesis_diamond_tip2");

    if (fusing) {
        spr_item1->setNeed(fusing->material);
        spr_item0->setNeed(fusing->runes);
        spr_item2->showItem(fusing->result);
    } else {
        const UserData& user = *UserData::sharedInstance();
        if (itemId != 0) spr_item1->showItem(itemId, int(user.getItemCount(itemId)));
        else spr_item1->clear();
        spr_item0->showItem(fusingRune, int(user.getItemCount(fusingRune)));
        spr_item2->clear();
    }
}

// The recipe is looked up by the remembered id. Material is checked before runes, and a lack of it
// opens the guide to stones or gems. Fusing all asks only for enough to fuse once. As for
// isSwitch: with 2 gems to a fusing, 4 held cover another one and 3 do not.
void CCBSynthesisDiamondLayer::compose(bool all) {
    const std::optional<Fusing> fusing = get_fusing(materialId);
    if (!fusing) return showLocalTip("str_select_diamond_first");
    if (!canPay(fusing->material)) {
        const item& result = *GameData::getItem(fusing->result);
        std::string name = result.item_name;
        if (isGemId(materialId)) name = formatLocalString("d_grade_s", result.level, name);
        return CCBGetGuideLayer::showGetGuideLayer(isWhetstone(materialId) ? GuideType::strengthenStones
                                                                           : GuideType::gems,
                                                   formatLocalString("tip_now_has_gem", name));
    }
    if (!checkPrice(fusing->runes, "tip_now_has_synthesis")) return;

    // After the last of a kind, a second quick tap would fuse what takes its place.
    btn_synthesis->isSwitch = !canPay({materialId, 2 * fusing->material.count});

    OnlineManager& online = *OnlineManager::sharedManager();
    const Callback<const Payload&> done = {this, &CCBSynthesisDiamondLayer::playAction};
    // Both requests name what is to be made, not the material. They have separate commands and
    // success notes, hence two pending requests, but they play the same effect.
    if (all) composingAll.send([&] { return online.userComposeGemAll(fusing->result); }, done);
    else composing.send([&] { return online.userComposeGem(fusing->result); }, done);
}

void CCBSynthesisDiamondLayer::playAction() {
    if (isOnStage()) PanelEffects::playFusing(spr_item1, spr_item0, spr_item2);
}
