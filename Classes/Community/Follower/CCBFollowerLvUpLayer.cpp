/*
 * Lets the player pick foods for one follower and sends them to the server as an upgrade. Taps on
 * store cells and slots, and the automatic fill, all change the one list selection, and
 * reSetAlreadySelectCard then redraws slots, cells and experience bars from it. setManCard names
 * the follower and rebuilds the whole panel; it runs again after a successful feeding. While
 * lightsFly is true, the handlers that choose, feed or close do nothing.
 */
#include "Community/Follower/CCBFollowerLvUpLayer.h"

#include "AudioResource.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Follower/CCBFollowerLayer.h"
#include "Community/Follower/FollowerViews.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Follower.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Saturating.h"
#include "engine/actions.h"

using namespace LIB_FORMULA;
using LocalLanguage::getLocalString;

CCB_PANEL(CCBFollowerLvUpLayer)

static bool isTea(const follower_info_t& food) { return food.follower_id == 0; }

static u32 totalFeed(const std::vector<follower_info_t>& foods) {
    u32 total = 0;
    for (const follower_info_t& food : foods) total = saturatingSum(total, get_follower_feed_exp(food));
    return total;
}

CCBFollowerLvUpLayer::CCBFollowerLvUpLayer() : feeding(Cmd::upgradeFollower, "USER_FOLLOWER_UPGRADE_NOTE") {}

void CCBFollowerLvUpLayer::loadLayer() {
    touch(FollowerPriority::window, FollowerPriority::buttons);
    // Slots count from 1 and the selection from 0, so slot 1 takes back selection[0] and slot 6
    // selection[5].
    for (int number = 1; number <= Slot.size(); ++number)
        Slot[number]->onTap = {this,
                               [number](Self* self) { self->alreadySelectCardCb(std::size_t(number - 1)); }};
}

// Looks him up anew at each call, so level and experience come from the current user data. The
// panel itself keeps only his id and mainExp.
follower_info_t CCBFollowerLvUpLayer::mainCard() const {
    return UserDataEx::shareInstance()->getFollowerInfo(mainId);
}

// Drops the former selection before showStore, which redraws slots and bars from it; after a
// feeding the old entries have been eaten. mainExp keeps the experience shown here, so that
// askForStore can notice a change.
void CCBFollowerLvUpLayer::setManCard(u32 followerId) {
    mainId = followerId;
    const follower_info_t main = mainCard();
    mainExp = main.exp;
    const PartnerConf_t* const partner = partnerOfCard(main.item_id);
    LblName->text = partner ? partner->name.c_str() : "";
    showCard(CardPlace, main.item_id, get_follower_level(main), main.skill_level);
    selection.clear();
    showStore();
}

// The store

void CCBFollowerLvUpLayer::askForStore() {
    if (mainCard().exp != mainExp) setManCard(mainId); // he has eaten, and that reply was lost
    OnlineManager::sharedManager()->userGetFollowerList();
}

// The cells must be made first, because the redraw walks store and storeCells with one index.
void CCBFollowerLvUpLayer::showStore() {
    createCardStoreList();
    reSetAlreadySelectCard();
}

void CCBFollowerLvUpLayer::createCardStoreList() {
    const UserDataEx& ex = *UserDataEx::shareInstance();
    store.clear();
    std::ranges::copy_if(ex.followers, std::back_inserter(store), [this](const follower_info_t& follower) {
        return follower.position == followerIdle && follower.follower_id != mainId;
    });
    // Ascending, and the first difference decides: item level 1, quality 3 comes before item level
    // 2, quality 1. Equal followers keep their order from the user data.
    std::ranges::stable_sort(store, {}, [](const Food& follower) {
        const FollowerFullInfo info = fullInfoOf(follower);
        return std::tuple(info.itemLevel, info.quality, info.level);
    });
    // The test comes before the decrement, so the unsigned counter ends after kind 0 without
    // wrapping. Inserting at the front turns the order round: kinds 2, 1, 0 end up as 0, 1, 2,
    // ahead of the followers. One entry stands for a whole kind, however many pieces there are.
    for (u32 kind = u32(ex.expCards.size()); kind-- > 0;)
        if (ex.expCards[kind] > 0)
            store.insert(store.begin(), Food{.item_id = UserDataEx::firstExpCard + kind});
    LblCount->text = LocalLanguage::formatLocalString("follower_store", store.size());

    storeCells.clear();
    Store->fill(store, [this](const Food& food) {
        SlotButton* const cell = SlotButton::create();
        // The size before the cell is appended is the index it is about to get, which must also be
        // the index of its food in store.
        cell->onTap = {this, [index = storeCells.size()](Self* self) { self->selectCardCb(index); }};
        cell->isSwitch = !isTea(food);
        cell->showFollower(food);
        storeCells.emplace_back(cell);
        return cell->inCell();
    });
}

// A follower counts as one piece, tea as many as the user data holds of its kind: 5 held and 2
// chosen leave 3. The minimum keeps the unsigned subtraction from wrapping if more are chosen than
// are still held.
u32 CCBFollowerLvUpLayer::remaining(const Food& food) const {
    const u32 held =
        isTea(food) ? UserDataEx::shareInstance()->expCards[food.item_id - UserDataEx::firstExpCard] : 1;
    return held - std::min(held, u32(std::ranges::count(selection, food)));
}

// Choosing

// Adds it for as long as there is more of it; after that, a tap takes one back.
void CCBFollowerLvUpLayer::selectCardCb(std::size_t storeIndex) {
    if (lightsFly) return;
    const Food& food = store[storeIndex];
    // With 2 pieces of a tea, the third tap takes the first of them out again. If the food is not
    // in the selection at all, the search yields an index equal to its size, which
    // alreadySelectCardCb ignores.
    if (remaining(food) == 0)
        return alreadySelectCardCb(std::size_t(std::ranges::find(selection, food) - selection.begin()));
    // Tested only after the branch above, so a tap in the store can still take something back when
    // all slots are full.
    if (selection.size() == mostFed) return;

    selection.push_back(food);
    reSetAlreadySelectCard();
    // After the push, the size is the number of the slot just filled, which is where the icon
    // flies to.
    QzTopLayer::getInstance()->flySpritToPortrait(Sprite::create(CommonUtility::getItemIcon(food.item_id)),
                                                  storeCells[storeIndex]->getWorldBox().origin(),
                                                  Slot[int(selection.size())]->getWorldBox().origin());
}

void CCBFollowerLvUpLayer::alreadySelectCardCb(std::size_t slotIndex) {
    // The second test catches taps on empty slots. Erasing closes the gap, so later foods move
    // down by one slot.
    if (lightsFly || slotIndex >= selection.size()) return;
    selection.erase(selection.begin() + std::ptrdiff_t(slotIndex));
    reSetAlreadySelectCard();
}

// Only with what he can eat.
void CCBFollowerLvUpLayer::onOneAdd() {
    if (lightsFly) return;
    // Keeps what is already chosen and goes through the store in order, so tea is used before
    // followers and lesser followers before finer ones. A food that does not fit is passed over,
    // and the next one is tried.
    for (const Food& food : store)
        while (selection.size() < mostFed && remaining(food) > 0 && canAlsoEat(food))
            selection.push_back(food);
    reSetAlreadySelectCard();
    if (selection.empty() && !store.empty()) tellHisLimit();
}

// Puts the food behind the selection and asks whether all of it would be eaten. With two chosen,
// eaten must come to 3; a result of 2 means that he has no need of the new one.
bool CCBFollowerLvUpLayer::canAlsoEat(const Food& food) const {
    std::vector<Food> foods = selection;
    foods.push_back(food);
    const std::optional<Feeding> feeding =
        get_feeding(mainCard(), foods, UserData::sharedInstance()->hero->getLV());
    return feeding && feeding->eaten == foods.size();
}

void CCBFollowerLvUpLayer::reSetAlreadySelectCard() {
    for (int number = 1; number <= Slot.size(); ++number) {
        if (number <= std::ssize(selection)) Slot[number]->showFollower(selection[number - 1]);
        else Slot[number]->clear();
    }
    for (std::size_t index = 0; index < store.size(); ++index) {
        const Food& food = store[index];
        storeCells[index]->setSelected(std::ranges::count(selection, food) > 0);
        if (isTea(food)) storeCells[index]->setCornerText(formatText("X%d", remaining(food)), Colors::white);
    }
    refreshExpBar();
}

// Previews the whole selection; the cut to what he really needs comes only in judegePartnerGrade.
void CCBFollowerLvUpLayer::refreshExpBar() {
    const FollowerFullInfo main = fullInfoOf(mainCard());
    const u32 feed = totalFeed(selection), expThen = saturatingSum(u32(main.exp), feed);
    const int levels = int(GameData::getFollowerLevelByExp(expThen, main.quality)) - main.level;

    ExpNow->percentage = float(GameData::pFollowerConfig->getFollowerExpPrecent(u32(main.exp), main.quality));
    // With a level gained the bar is simply full, because the share within a later level can be
    // smaller than the present one, say 10 after 80.
    ExpThen->percentage =
        levels > 0 ? 100 : float(GameData::pFollowerConfig->getFollowerExpPrecent(expThen, main.quality));
    LblFeed->text = gainText(feed);
    LblGain->text = levels > 0 ? formatText("Lv.%d → %d", main.level, main.level + levels)
                               : formatText("Lv.%d", main.level);
}

// Feeding

void CCBFollowerLvUpLayer::onLvUpBtn() {
    if (lightsFly) return;
    if (selection.empty()) return showLocalTip("str_select_card");
    if (isAtTop()) return tellHisLimit();
    // Tea goes at once. A single follower among the food is enough to ask first, since he is used
    // up.
    if (std::ranges::all_of(selection, isTea)) return isdoLVup();
    QzTopLayer::getInstance()->showOKCancelMsgBox(
        getLocalString("follower_feed_confirm"), Align::centre, {}, {}, {}, {this, &Self::isdoLVup});
}

bool CCBFollowerLvUpLayer::isAtTop() const {
    const FollowerFullInfo main = fullInfoOf(mainCard());
    return u32(main.level) >= GameData::getFollowerMaxLv(main.quality);
}

void CCBFollowerLvUpLayer::tellHisLimit() {
    // Callers come here when he cannot be fed, so if his quality's top level is not the reason,
    // the hero's level is.
    if (isAtTop()) showLocalTip("str_to_max_card_lv");
    else QzTopLayer::getInstance()->showOKMsgBox(getLocalString("follower_above_hero"));
}

// A follower never passes the hero's level. What he does not need goes back to the store.
bool CCBFollowerLvUpLayer::judegePartnerGrade() {
    // Keeps only the first entries that are eaten: with five chosen and eaten at 3, the last two
    // drop out. Without a result the selection stays as it is.
    const std::optional<Feeding> feeding =
        get_feeding(mainCard(), selection, UserData::sharedInstance()->hero->getLV());
    if (!feeding) return false;
    selection.resize(feeding->eaten);
    reSetAlreadySelectCard();
    return true;
}

void CCBFollowerLvUpLayer::isdoLVup() {
    // The confirmation box may have been open for a while, and setManCard can have emptied the
    // selection meanwhile.
    if (selection.empty()) return;
    if (!judegePartnerGrade()) return tellHisLimit();
    List<follower_id_t> materials;
    for (const Food& food : selection) materials.push_back({food.follower_id, food.item_id});
    feeding.send(
        [&] {
            return OnlineManager::sharedManager()->userFollowerUpgrade(mainId, mainCard().item_id, materials);
        },
        {this, &Self::onUseUngradeFollowCb});
}

void CCBFollowerLvUpLayer::onUseUngradeFollowCb() {
    std::vector<Node*> filled;
    // The slots have to be gathered before setManCard below clears the selection.
    for (int number = 1; number <= std::ssize(selection); ++number) filled.push_back(Slot[number]);
    AudioResource::shareAudioResource()->playEffect("music/lvUp.mp3");
    // Set before the lights start, so that their callback has the last word whenever it comes.
    lightsFly = true;
    PanelEffects::playLights(filled, CardPlace, {this, [](Self* self) { self->lightsFly = false; }});
    Bar->runAction(Act::blink(1, 3));
    setManCard(mainId);
}

void CCBFollowerLvUpLayer::onClose() {
    if (lightsFly) return;
    removeFromParent();
    Node* const hub =
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::followers, ShowSubLayerType::fresh);
    if (auto* const followers = dynamic_cast<CCBFollowerLayer*>(hub)) followers->showFollower(mainId);
}
