/*
 * Lets the player pick a friend and takes him into the fight. The list needs two replies in turn:
 * first who has been invited already, then the friends, from whom those are removed. Starting
 * needs two as well: the friend's fighter is fetched, then sent along with the request for the
 * battle. Once that is granted, idle turns false, and the list, the buttons and the choice stay
 * frozen until the fight is entered or fails to open.
 */
#include "Community/Mission/CCBInviteFriendLayer.h"

#include "BattleScene/BattleEntry.h"
#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/GoldGuideMessageBox.h"
#include "Controlls/Placement.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzSelectButton.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Network/Messages/Arena.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/pictures.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

CCB_PANEL(CCBInviteFriendLayer)

void offerRedHearts() {
    constexpr int reminder = 30;
    constexpr u32 price = MissionRules::redHeartsPrice;
    // Looked at first, so that a player short of gold is shown how to get some instead of a
    // purchase he cannot make.
    if (!canPay({ItemId::gold, price}))
        return GoldGuideMessageBox::showGetGuideLayer(formatLocalString("teammission_tip_1", price));

    // The answer goes straight to the manager and not to a panel, so this works from any caller,
    // and the box does not depend on one staying open.
    RemindMessageBox* const box =
        RemindMessageBox::create(reminder,
                                 formatLocalString("teammission_tip_2", price),
                                 {OnlineManager::sharedManager(), &OnlineManager::userBuyRedHeart});
    box->setTipOff(true);
    box->showMessageBox();
}

// One friend.
class CCBInviteFriendLayer::Row : public LayoutPanel<Row, Node> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/InviteFriendRow.ccbi";

    // These three are public because the panel groups the buttons, copies the name and hides the
    // heart.
    CCB_NODES(QzSelectButton, Choice)
    CCB_NODES(Label, LblNick)
    CCB_NODES(Sprite, Heart)

    friend_info_t shown;

    void show(const friend_info_t& entry) {
        // A copy, so the row still knows its friend when the panel's list is replaced or
        // reordered.
        shown = entry;
        // There are pictures and names for kinds 1 to 3 only: 0 is shown as 1, and 7 as 3.
        const int kind = std::clamp<int>(entry.unit_id, 1, 3);
        Face->setPicture(formatText("CCBCommunityResource/role_sprite_%d.png", kind));
        LblKind->text = getLocalString(formatText("role_%d_name", kind));
        LblLevel->text = formatText("Lv.%d", entry.level);
        LblNick->text = fitToShow(entry.nick.str());
        LblPower->text = formatText("%d", entry.fight_points);
    }

private:
    CCB_NODES(Sprite, Face)
    CCB_NODES(Label, LblKind, LblLevel, LblPower)
    CCB_OBSERVE("GET_QQFRIEND_ICON_NOTE", onIcon)

    // His picture at the platform has been fetched.
    void onIcon(const int* key) {
        // Every row hears of every picture, so each has to pick out its own by the account.
        if (!key || u32(*key) != shown.account_id) return;
        // Measured before the new frame is set, since that may have another size. The picture is
        // then shrunk into the old space.
        const Size room = Face->getBoundingBox().size();
        Face->setFrame(Pictures::findKept(std::to_string(*key)));
        shrinkInto(Face, room);
    }
};

void CCBInviteFriendLayer::loadLayer() {
    touch(-40, -45);
    showHearts();
}

// Starts the whole chain again, and so also serves to refresh the list after a refusal.
void CCBInviteFriendLayer::ask() { OnlineManager::sharedManager()->getInviteTeamFriendList(); }

void CCBInviteFriendLayer::showHearts() {
    lblHeart->text = formatText("%d", UserData::sharedInstance()->getredHearts());
}

// The list

void CCBInviteFriendLayer::onInvitedList(const cli_get_invite_team_friend_list_out* reply) {
    if (!reply) return;
    // Has to be stored before the friends are asked for, because onFriendList() filters against
    // it.
    invited = *reply;
    OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::team);
}

void CCBInviteFriendLayer::onFriendList(const cli_user_get_friend_list_out* reply) {
    // Lists of other kinds arrive under the same note and are not meant for this panel. After the
    // grant a new list would take away the row whose heart is about to fly.
    if (!reply || reply->list_kind != FriendList::team || !idle) return;

    constexpr u32 befriended = 1;
    friends = reply->friends;
    // Leaves out those who are not confirmed friends, the player himself and accounts already
    // invited.
    std::erase_if(friends, [&](const friend_info_t& entry) {
        return entry.relation != befriended || entry.user_id == UserData::sharedInstance()->userId ||
               std::ranges::count(invited.account_ids, entry.account_id) > 0;
    });
    if (friends.empty()) {
        QzMessageBox::create(QzMessageBox::okAndCancel,
                             "",
                             getLocalString("have_nofriend_fight"),
                             {this, &Self::onFindFriends})
            ->showMessageBox();
    }

    // The strongest come first, and equals keep the server's order: 900, 1200, 900 becomes 1200
    // and then the two 900s as they came.
    std::ranges::stable_sort(friends, std::greater{}, &friend_info_t::fight_points);
    std::erase_if(friends, [](const friend_info_t& entry) { return entry.unit_id == 0; });
    showFriends();
}

// Somebody asks for the friends' strongest roles, one after the other. After the last, the list is out of
// date.
void CCBInviteFriendLayer::onStrongestRole(const cli_get_max_fight_role_out* reply) {
    // Replies are matched by their order and not by an id: the third one fills friends[2]. The
    // bound also turns away replies beyond the end, and any at all for an empty list.
    if (!reply || renewed >= friends.size() || !idle) return;

    friend_info_t& entry = friends[renewed];
    entry.user_id = reply->user_id;
    entry.account_id = reply->account_id;
    entry.fight_points = reply->fight_point;
    entry.unit_id = reply->unit_id;
    entry.level = reply->level;
    entry.nick = reply->nick;
    entry.own_greet_time = reply->own_greet_time;
    entry.greeted_time = reply->greeted_time;
    // With three friends the first two replies stop here. Nothing may be erased before the last,
    // or the later ones would land in the wrong places.
    if (++renewed < friends.size()) return;

    // The replies may have brought other user ids, so the invited are taken out once more, this
    // time by user and not by account.
    std::erase_if(friends, [&](const auto& helper) {
        return std::ranges::count(invited.user_ids, helper.user_id) > 0;
    });
    showFriends();
    OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::team);
}

void CCBInviteFriendLayer::showFriends() {
    // Read before the group is replaced, since chosenRow() looks through it. The row with the same
    // id is touched again below, so a refresh keeps the choice if that friend is still listed.
    const u32 chosenId = chosenRow() ? chosenRow()->shown.user_id : 0;
    // The places in the list have changed, so the count of replies starts over.
    renewed = 0;
    lblName->text.clear();
    choices = QzGroup::create();
    choices->onSelect = {this, &Self::onSelect};

    const auto rowOf = [&](const friend_info_t& entry) {
        Row* const row = Row::create();
        if (row) {
            row->show(entry);
            choices->addBtn(row->Choice);
            if (entry.user_id == chosenId) choices->btnTouch(row->Choice);
        }
        return row;
    };
    Friends->fill(friends, rowOf);
}

void CCBInviteFriendLayer::onFindFriends() {
    Node* const window =
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::friends, ShowSubLayerType::push);
    RoutedPanel::turnTo(window, RoutedPanel::Page::nearPlayers);
}

CCBInviteFriendLayer::Row* CCBInviteFriendLayer::chosenRow() const {
    const Node* const button = choices ? choices->getSelectBtn() : nullptr;
    // The button has to stay a direct child of its row in the layout; otherwise the cast gives
    // null and the panel acts as if nobody were chosen.
    return button ? dynamic_cast<Row*>(button->getParent()) : nullptr;
}

void CCBInviteFriendLayer::onSelect() {
    if (const Row* chosen = chosenRow()) lblName->text = chosen->LblNick->text;
}

// The way into the fight

void CCBInviteFriendLayer::onStartFight() {
    // A second tap does nothing while the battle is being asked for or has been granted.
    if (!idle || fight.isWaiting()) return;
    const Row* const chosen = chosenRow();
    if (!chosen) return showLocalTip("msg_team_select_friend");
    if (!mayFight(FightNeeds::of(missionId))) return;

    // Hides the method ask() within this function: this one requests the fighter, not the list.
    const auto ask = [&] {
        return OnlineManager::sharedManager()->userGetPlayerFightInfo(chosen->shown.user_id);
    };
    fetchingFighter.send(ask, {this, &Self::onFighter});
}

void CCBInviteFriendLayer::onFighter(const Payload& news) {
    // The friend's fighter comes in the message used for arena battles. With any other payload no
    // battle is asked for.
    if (const auto* reply = news.as<cli_user_start_arena_battle_out>())
        fight.send(missionId,
                   {.type = BattleType::withFriend, .companion = fighterOf(*reply)},
                   {this, &Self::onGranted});
}

// The heart that was spent flies from the friend to the button.
void CCBInviteFriendLayer::onGranted() {
    // Set before the flight, so that the panel can be neither closed nor refilled while the heart
    // moves and onFight() is still to come.
    idle = false;
    const Row* const chosen = chosenRow();
    Sprite* const heart = chosen ? addChild(Sprite::create("public/heart.png"), 1) : nullptr;
    // Without a row or a picture there is nothing to animate, but the granted fight must still
    // begin.
    if (!heart) return onFight();

    chosen->Heart->visible = false;
    // The row and the button have different parents, so both ends of the path are taken through
    // world coordinates.
    heart->position = fromWorld(chosen->Heart->getWorldBox().centre());
    heart->runAction(Act::sequence({Act::moveTo(0.3, fromWorld(btnStart->getWorldBox().centre())),
                                    Act::call(this, &Self::onFight),
                                    Act::removeSelf()}));
}

// If the fight does not open, the panel becomes usable again; otherwise it stays frozen.
void CCBInviteFriendLayer::onFight() { idle = !fight.enter(); }

// He may be a friend no longer, or have helped already.
void CCBInviteFriendLayer::onRefused(const Refusal* refusal) {
    // Only refusals of the two requests made on the way into the fight matter here. The new list
    // then shows who can still be chosen.
    if (refusal && (refusal->denies(Cmd::getFightInfo) || refusal->denies(Cmd::battleStart))) ask();
}

void CCBInviteFriendLayer::onHeart() {
    if (idle) offerRedHearts();
}

void CCBInviteFriendLayer::onClose() {
    // Ignored after the grant, because the flying heart still has to call back into this panel.
    if (idle) removeFromParent();
}
