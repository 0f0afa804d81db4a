// The guild's hall: how the guild stands, its notice, and the ways to its other windows.
#include "Community/Control/PendingRequest.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/TableSlot.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/progress.h"

using LocalLanguage::getLocalString;

namespace {

// Renewing draws the kept details at once and asks for new ones, whose arrival runs showDetail()
// again. showDetail() fills in the figures and ends in showRights(), which fits the controls to
// the player's post. A mere change of post needs only the latter.
class CCBUnionMainUILayer : public LayoutPanel<CCBUnionMainUILayer, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionMainUI.ccbi";

private:
    CCB_NODES(Label, lblUnionName, lblUnionLv, lblUnionerCount, lblUnionDonation, lblNotice)
    CCB_NODES(Progress, barUnionExp)
    CCB_NODES(GuildEditBox, editNotice)
    CCB_NODES(Node, activitySpr)
    CCB_NODES(ControlButton, btnJoin, btnQuit, btnPublish)
    CCB_SELECTORS(onOpen, onPublish, onQuit) // the tags of onOpen's buttons are menu tags
    CCB_OBSERVE("GET_UNION_DETAIL_OK", showDetail)
    CCB_OBSERVE_ON_STAGE("UNION_QUIT_OK", removeFromParent)
    CCB_RENEW(showDetail(); online.userGetUnionDetailInfoWithUnionId())

    void loadLayer() override {
        GuildWindow::loadLayer();
        // One picture is marked from the start, so the fire has a place before anything has been
        // opened.
        markEntry(activitySpr);
    }
    void onGuildEvent(const cli_guild_event_noti_out& event) override;

    // Read anew at each use, as his post can change while the window is open.
    bool leads() const { return user.guildPost == GuildPost::leader; }
    void showDetail();
    void showRights();

    void onOpen(Node* button);
    void markEntry(Node* entry);
    void onPublish();
    void onQuit();

    const UserData& user = *UserData::sharedInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    Node* markedEntry = nullptr;
    // Empty until the first showDetail(), so that the first comparison always differs and the
    // field is filled, even with an empty notice.
    std::optional<std::string> shownNotice;
    PendingRequest publishing{Cmd::setGuildBulletin, "UNION_NOTICE_SET_SUCC"};
};

// The handler of the event asks for the details where somebody has come, gone or taken over.
void CCBUnionMainUILayer::onGuildEvent(const cli_guild_event_noti_out& event) {
    if (event.kind == GuildEvent::expelled) online.userGetUnionDetailInfoWithUnionId();
    // Done for each event, since it may have changed the player's own post.
    showRights();
}

void CCBUnionMainUILayer::showDetail() {
    // Until the details have come, those that are kept may be of the guild before.
    const bool known = user.ex->guild.guild_id == user.guildId;
    // The stand-by has one member, the player himself, and default values otherwise, so the window
    // never shows figures of another guild.
    const guild_simpl_t guild = known ? user.ex->guild : guild_simpl_t{.member_count = 1};
    const int level = UserDataEx::getUnionLevelByUnionExp(guild.exp);
    const GuildLevelConf_t* const row = GameData::pGuildLevelConf->getGuildLevelConfData(level);
    // A level without a row in the table gives 0, which the bar below has to cope with.
    const u32 levelEnd = row ? row->totalExp : 0;

    lblUnionName->text = fitToShow(user.guildName);
    lblUnionLv->text = std::to_string(level);
    lblUnionerCount->text = GuildViews::membersText(guild.member_count, guild.exp);
    lblUnionDonation->text = formatText("%d/%d", guild.exp, levelEnd);
    // 300 of 400 gives 75. Without a row the divisor becomes 1 instead of 0, and the upper bound
    // turns the resulting 30000 into 100. Starting with 100.f keeps the division from being one of
    // integers.
    barUnionExp->percentage = std::min(100.f * guild.exp / std::max(levelEnd, 1u), 100.f);

    // What the leader is typing stays, unless the notice itself has changed.
    const std::string notice = known ? user.ex->guildNotice : "";
    // The exchange stores the new notice and returns the last one. If that was A and the leader
    // has typed B, a renewal that brings A again leaves B alone, while one that brings C replaces
    // it. The field gets the notice unshortened, because onPublish() sends what stands in it.
    if (std::exchange(shownNotice, notice) != notice) editNotice->text = notice;
    lblNotice->text = notice.empty() ? getLocalString("union_no_notice") : fitToShow(notice);
    showRights();
}

void CCBUnionMainUILayer::showRights() {
    btnJoin->visible = leads() || user.guildPost == GuildPost::viceLeader;
    // The field and the label exclude each other: the leader edits the notice, all others read it.
    btnPublish->visible = editNotice->visible = leads();
    lblNotice->visible = !leads();
    btnQuit->setTitle(getLocalString(leads() ? "unionapplylist_9" : "union_quit"));
}

void CCBUnionMainUILayer::onOpen(Node* button) {
    if (dynamic_cast<QzButton*>(button)) markEntry(button); // it is one of the pictures
    // The menu is taken from the button's tag, so a further entry needs a tag in the layout and no
    // code here.
    GuildViews::open(kUIMenuTag(button->tag));
}

// The fire runs around the picture that was opened last.
void CCBUnionMainUILayer::markEntry(Node* entry) {
    // The old fire goes out first. This holds for a second press on the same picture as well,
    // which would otherwise get two.
    if (markedEntry) CommonUtility::removeButtonEffect(markedEntry);
    markedEntry = entry;
    CommonUtility::createButtonEffect(entry, entry->getBounds());
}

void CCBUnionMainUILayer::onPublish() {
    const std::string notice = editNotice->text;
    if (notice.empty()) return GuildViews::inform("union_empty_notice");
    // Compared with the notice as it is kept, not with the label, which may show it altered or
    // show a text of its own.
    if (notice == user.ex->guildNotice) return GuildViews::inform("union_same_notice");
    publishing.send([&] { return online.userSetNewBulletinForOwnUnion(notice); },
                    {this, [](CCBUnionMainUILayer* self) {
                         // Draws from the kept details again, so that the label and shownNotice
                         // follow.
                         self->showDetail();
                         GuildViews::inform("union_publish_notice_succ");
                     }});
}

void CCBUnionMainUILayer::onQuit() {
    // The question and the call are both chosen now, by the same post, so the player confirms what
    // he has read even if his post changes while the box is open. For the leader, leaving means
    // dismissing the guild. The window itself goes when UNION_QUIT_OK arrives.
    QzMessageBox::create(
        QzMessageBox::okAndCancel,
        getLocalString("union_quit_confirm_title"),
        getLocalString(leads() ? "master_union_quit_confirm" : "normal_union_quit_confirm"),
        {&online, leads() ? &OnlineManager::userDismissOwnUnion : &OnlineManager::userQuitUnion})
        ->showMessageBox();
}

} // namespace

CCB_PANEL(CCBUnionMainUILayer)
