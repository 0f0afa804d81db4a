/*
 * Builds three popups over a window: applications to accept or refuse, a picker of a friend, and
 * the card of a player found by search. The show functions at the end add them as children of the
 * owner. The applications and the card get a tag, by which a later call finds the popup again to
 * refill or remove it, and their content is handed to them. The picker instead asks the server for
 * the friends and fills itself when the list note arrives; a pick goes back to the caller through
 * a callback.
 */
#include "Community/Friend/FriendPopups.h"

#include "Community/Control/PendingRequest.h"
#include "Community/Friend/PlayerGrid.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/FeatureHooks.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

using LocalLanguage::getLocalString;

namespace {

// The show functions search the owner's children by these numbers, so no other child of that owner
// may carry either of them.
constexpr int applicationsTag = 1010, searchResultTag = 999;

// Applications

class CCBFriendApplyItem : public LayoutPanel<CCBFriendApplyItem, Node> {
public:
    static constexpr auto layoutFile = "Chat/FriendApplyItem.ccbi";

    Callback<bool /*accept*/> onDeal;

    void setContent(const friend_info_t& applicant) {
        // The name of a role is looked up for 1 to 3 alone: unit_id 2 asks for "role_2_name",
        // while 0 or 4 leaves the profession blank.
        const bool isKnownRole = applicant.unit_id >= 1 && applicant.unit_id <= 3;
        Head->setPicture(headOfRole(applicant.unit_id));
        LblName->text = fitToShow(applicant.nick);
        LblLv->text = formatText("Lv.%d", applicant.level);
        LblProfession->text =
            isKnownRole ? getLocalString(formatText("role_%d_name", applicant.unit_id)) : "";
    }

private:
    CCB_NODES(Sprite, Head)
    CCB_NODES(Label, LblName, LblLv, LblProfession)
    CCB_SELECTORS(onAccept, onRefuse)

    void onAccept() { onDeal(true); }
    void onRefuse() { onDeal(false); }
};

class CCBFriendApply : public LayoutPanel<CCBFriendApply, GrayLayer> {
public:
    static constexpr auto layoutFile = "Chat/FriendApply.ccbi";

    void setContent(const std::vector<friend_info_t>& applications) {
        // A renewed list comes into the same popup, so the old ids must go first; otherwise
        // closing would also refuse people who are no longer listed.
        applicants.clear();
        Rows->fill(applications, [&](const friend_info_t& applicant) -> Node* {
            // The id is kept before the row is made, so an applicant whose row could not be
            // created is still refused on closing.
            applicants.push_back(applicant.user_id);
            CCBFriendApplyItem* const row = CCBFriendApplyItem::create();
            if (!row) return nullptr;
            row->setContent(applicant);
            // The id is copied into the callback, because applicant refers into the caller's list,
            // which need not exist any more when a button is tapped.
            row->onDeal = {this,
                           [id = applicant.user_id](Self* self, bool accept) { self->deal(id, accept); }};
            return row;
        });
    }

private:
    CCB_NODES(ListBox, Rows)
    CCB_SELECTORS(onClose)

    void loadLayer() override { touch(-50, -54); }

    // The row stays until the owner's new list has come.
    void deal(u32 userId, bool accept) {
        // The tip and the refresh note wait for the reply. Both decisions show the same tip, but
        // the hook for a new friend runs on acceptance alone.
        dealing.send(
            [=] { return OnlineManager::sharedManager()->userDealFriendRequestToOnline(userId, accept); },
            {this, [accept](Self*) {
                 if (accept) featureHooks().friendAdd();
                 showLocalTip("CCBFriendApply_tip_1");
                 post("REFRESH_FRIEND_LIST_NOTE");
             }});
    }

    // Whoever is still listed is refused.
    void onClose() {
        // All the ids go out in one request, and the popup leaves when that is answered, not at
        // the tap.
        dealing.send([&] { return OnlineManager::sharedManager()->userRefuseFriendRequest(applicants); },
                     {this, &Self::removeFromParent});
    }

    // The ids of the latest list given to setContent. Someone already dealt with stays among them
    // until a new list comes.
    List<u32> applicants;
    PendingRequest dealing{Cmd::answerFriendRequests, "DEAL_FRIEND_REQUEST_NOTE"};
};

// The picker

class CCBFriendSelect : public LayoutPanel<CCBFriendSelect, GrayLayer> {
public:
    static constexpr auto layoutFile = "Friend/FriendSelect.ccbi";

    Callback<const friend_info_t&> onPick;
    Callback<> onFindFriends;

private:
    CCB_NODES(PlayerGrid, Players)
    CCB_NODES(Node, Offer)
    CCB_NODES(Label, LblCount)
    CCB_SELECTORS(onAdd)
    CCB_OBSERVE("GET_FRIEND_LIST_NOTE", getFriendList)
    CCB_RENEW(OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::friends))

    void loadLayer() override {
        touch(-90, -95);
        Players->onPick = {this, &Self::onFriendItemClick};
    }

    void getFriendList(const cli_user_get_friend_list_out* list) {
        // The same note can bring another kind of list, which must not replace the friends shown
        // here.
        if (!list || list->list_kind != FriendList::friends) return;
        Players->show(playersIn(*list), true);
        // The grid is counted rather than the reply, because playersIn drops applications and
        // show() drops entries with user_id 0. A list with nothing else in it counts as empty and
        // brings up the offer.
        Offer->visible = Players->size() == 0;
        LblCount->visible = !Offer->visible;
        LblCount->text = LocalLanguage::formatLocalString("str_friend_num", Players->size(), Players->size());
    }

    void onFriendItemClick(const friend_info_t& player) {
        // player refers to the copy held by the tapped row's callback, so it is handed on while
        // the row is still in place.
        onPick(player);
        removeFromParent();
    }

    void onAdd() {
        removeFromParent();
        onFindFriends();
    }
};

// A search's result

class CCBSearchResult : public LayoutPanel<CCBSearchResult, GrayLayer> {
public:
    static constexpr auto layoutFile = "Chat/SearchResult.ccbi";

    void setContent(const cli_user_find_user_from_nick_out& found) {
        userId = found.user_id;
        Circle->setPicture(headOfRole(found.unit_id));
        LblName->text = fitToShow(found.nick);
        LblLv->text = formatText("Lv.%d", found.level);
    }

private:
    CCB_NODES(Sprite, Circle)
    CCB_NODES(Label, LblName, LblLv)
    CCB_SELECTORS(onAdd, onCancel)
    CCB_OBSERVE("ADD_FRIEND_NOTE", onCancel)

    void loadLayer() override { touch(-94, -95); }
    void onAdd() {
        // The last argument false asks for a friend; true would put him on the black list. The
        // card stays up after the tap and goes when "ADD_FRIEND_NOTE" arrives, which is bound to
        // onCancel just as the button is.
        OnlineManager::sharedManager()->userAddFriendToOnline(
            UserData::sharedInstance()->zoneId, userId, false);
    }
    void onCancel() { removeFromParent(); }

    u32 userId = 0;
};

template <class Popup> Popup* addFriendPopup(Node* owner, int tag) {
    Popup* const popup = owner->addChild(Popup::create());
    if (popup) popup->tag = tag;
    return popup;
}

std::vector<friend_info_t> partOf(const cli_user_get_friend_list_out& list, bool applications) {
    std::vector<friend_info_t> entries = list.friends;
    std::erase_if(entries, [=](const friend_info_t& entry) {
        // An entry stays if its being an application matches what is asked for. Every relation
        // other than applies counts as a player, so each entry falls into exactly one of the two
        // parts.
        return (entry.relation == FriendList::applies) != applications;
    });
    return entries;
}

} // namespace

CCB_PANEL(CCBFriendApply)
CCB_PANEL(CCBFriendSelect)
CCB_PANEL(CCBSearchResult)

void showFriendApply(Node* owner, const std::vector<friend_info_t>& applications) {
    if (applications.empty()) return owner->removeChildByTag(applicationsTag);
    // A popup that is already open is refilled, so a new list after each decision does not stack a
    // second one on top.
    auto* popup = owner->getChildByTag<CCBFriendApply>(applicationsTag);
    if (!popup) popup = addFriendPopup<CCBFriendApply>(owner, applicationsTag);
    if (popup) popup->setContent(applications);
}

void showFriendSelect(Node* owner, Callback<const friend_info_t&> onPick, Callback<> onFindFriends) {
    // The picker carries no tag, so nothing here replaces an earlier one: a second call adds a
    // second picker.
    CCBFriendSelect* const picker = owner->addChild(CCBFriendSelect::create());
    if (!picker) return;
    picker->onPick = std::move(onPick);
    picker->onFindFriends = std::move(onFindFriends);
}

void showSearchResult(Node* owner, const cli_user_find_user_from_nick_out& found) {
    // The earlier card goes before the check, so a search that finds nobody, with user_id 0, does
    // not leave the last result standing.
    owner->removeChildByTag(searchResultTag);
    if (found.user_id == 0) return showLocalTip("CCBChatLayer1_tip_15");
    if (auto* const card = addFriendPopup<CCBSearchResult>(owner, searchResultTag)) card->setContent(found);
}

std::vector<friend_info_t> applicationsIn(const cli_user_get_friend_list_out& list) {
    return partOf(list, true);
}
std::vector<friend_info_t> playersIn(const cli_user_get_friend_list_out& list) { return partOf(list, false); }
