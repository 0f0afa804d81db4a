// What can be done with another player. The five popups differ only in which of these deeds they offer.
#include "Community/Friend/RelatePopups.h"

#include "Community/Control/RelateTips.h"
#include "Community/Friend/FriendInfoLayer.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ButtonHolder.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/FormatText.h"

namespace {

// The common part of the popups below: it shows the name and level, and offers adding and the
// profile. It has no layout of its own; each popup names one, which must contain the nodes and
// selectors bound here. setTip has to come before a tap, because the deeds act on the player it
// stores.
class RelatePopup : public LayoutPanel<RelatePopup, Node>, public RelatePanel {
public:
    void setTip(const TouchedPlayer& touched) override {
        player = touched;
        LblName->text = fitToShow(player.name);
        LblLv->text = player.level > 0 ? formatText("Lv.%d", player.level) : "";
        // Without a level the name moves to the middle of the two lines: at 80, with the level at
        // 50, it goes to 65. The shift starts from where the name stands now, so it is meant for
        // one setTip per popup.
        if (LblLv->text.empty()) LblName->position.y = (LblName->position.y + LblLv->position.y) / 2;
        BtnAdd->visible = !player.isFriend;
        if (!player.isFriend) pointAt(BtnAdd);
    }

protected:
    // The hint and the deeds must agree on this lesson and on step 2: pointAt puts the hint on the
    // button for adding or removing, and either deed finishes that same step.
    static constexpr int lesson = 19;

    CCB_NODES(Label, LblName, LblLv)
    CCB_NODES(ControlButton, BtnAdd)
    CCB_SELECTORS(onAdd, onInfo)

    void loadLayer() override { setButtonPriorities(this, Priority::messageBox + 1); }

    static void pointAt(Node* button) {
        TutorialManager::getInstance()->addControlTipIfIs(button, lesson, 2, true, true, {.scale = 0.7f});
    }

    void onAdd() {
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, 2, true);
        // false means the list of friends, true the black list; the same holds for
        // userDelFriendToOnline. The popup does not wait for the reply.
        online().userAddFriendToOnline(zoneId(), player.userId, false);
        if (!staysOpen) close();
    }

    void onInfo() {
        close();
        showProfile(player.userId);
    }

    // The popup sits inside a QzTips, and it is that frame which closes. Under any other parent,
    // or none, nothing happens. Several deeds read player after this call, so the popup has to
    // outlive it.
    void close() {
        if (auto* const tip = dynamic_cast<QzTips*>(getParent())) tip->close();
    }

    static OnlineManager& online() { return *OnlineManager::sharedManager(); }
    static u32 zoneId() { return UserData::sharedInstance()->zoneId; }

    TouchedPlayer player;
    // Heeded by onAdd and onRemove; the other deeds close the popup regardless.
    bool staysOpen = false; // after adding or removing him
};

// For somebody who may be a friend, and is not on the black list.
class AcquaintancePopup : public LayoutPanel<AcquaintancePopup, RelatePopup> {
public:
    void setTip(const TouchedPlayer& touched) override {
        // Goes first, as it stores the player that the next lines read. It offers adding to a
        // stranger, and these lines offer removal to a friend, so one of the two buttons shows at
        // a time.
        RelatePopup::setTip(touched);
        BtnRemove->visible = player.isFriend;
        if (player.isFriend) pointAt(BtnRemove);
    }

private:
    CCB_NODES(ControlButton, BtnRemove)
    CCB_SELECTORS(onRemove, onBlackList)
    CCB_SELECTOR_AS("onWine", sayNotOpen)
    CCB_SELECTOR_AS("onPk", sayNotOpen)

    void onRemove() {
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, 2, true);
        online().userDelFriendToOnline(zoneId(), player.userId, false);
        if (!staysOpen) close();
    }

    void onBlackList() {
        online().userAddFriendToOnline(zoneId(), player.userId, true);
        // Posted right after the request, without waiting for the server's answer, so a listener
        // may drop him from its list at once.
        post("ADD_TO_BLACKLIST_NOTE", int(player.userId));
        close();
    }

    void sayNotOpen() { showLocalTip("str_function_not_open"); }
};

class CCBFriendTip : public LayoutPanel<CCBFriendTip, AcquaintancePopup> {
public:
    static constexpr auto layoutFile = "Friend/FriendTip.ccbi";

private:
    CCB_SELECTORS(onChat)

    void onChat() {
        close();
        // If he was tapped in the chat, that window is already there. Otherwise it is pushed
        // first, since the request posted below needs a listener.
        if (!player.fromChat)
            SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::chat, ShowSubLayerType::push);
        post(ChatRequest::withFriend, player);
    }
};

class CCBWorldTip : public LayoutPanel<CCBWorldTip, AcquaintancePopup> {
public:
    static constexpr auto layoutFile = "Friend/WorldTip.ccbi";

private:
    void onExit() override {
        post("TIPS_REMOVE_NOTE"); // a ranking lets go of its row
        // The override replaces the node's own handling of leaving, so that has to be called here.
        Node::onExit();
    }
};

// Nothing in the game opens it.
class CCBFriendTip1 : public LayoutPanel<CCBFriendTip1, AcquaintancePopup> {
public:
    // The same layout as CCBWorldTip, but without the note on leaving.
    static constexpr auto layoutFile = "Friend/WorldTip.ccbi";

    CCBFriendTip1() { staysOpen = true; }
};

class CCBBlackListTip : public LayoutPanel<CCBBlackListTip, RelatePopup> {
public:
    static constexpr auto layoutFile = "Friend/BlackListTip.ccbi";

private:
    CCB_SELECTOR_AS("onCancel", takeOffBlackList)

    void takeOffBlackList() {
        // true takes him off the black list; false would end a friendship.
        online().userDelFriendToOnline(zoneId(), player.userId, true);
        close();
    }
};

class CmtFriendRelateTips : public LayoutPanel<CmtFriendRelateTips, RelatePopup> {
public:
    static constexpr auto layoutFile = "Friend/CmtFriendInfo.ccbi";

private:
    // The layout's "onCancel" leads to talking here, while in CCBBlackListTip the same name takes
    // the player off the list. What the button does is decided by this binding, not by its name.
    CCB_SELECTOR_AS("onCancel", talkToHim)

    void talkToHim() {
        close();
        // Unlike onChat, this opens the chat without asking where the tap came from, and then
        // passes on just the name.
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::chat, ShowSubLayerType::fresh);
        post(ChatRequest::mention, player.name);
    }
};

} // namespace

CCB_PANEL(CCBFriendTip)
CCB_PANEL(CCBFriendTip1)
CCB_PANEL(CCBWorldTip)
CCB_PANEL(CCBBlackListTip)
CCB_PANEL(CmtFriendRelateTips)
