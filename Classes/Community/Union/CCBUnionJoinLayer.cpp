// Who asks to join the guild. Its leader and its officers let each of them in, or not.
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/QzButton.h"
#include "Network/OnlineManager.h"
#include "Utility/LocalLanguage.h"
#include "engine/label.h"

namespace {

// Renewing asks for the applicants, takeApplicants() keeps them, and showApplicants() draws the
// count and the rows. A decision goes through decide() and, once it is confirmed, changes the kept
// list and draws again, without a new request.
class CCBUnionJoinLayer : public LayoutPanel<CCBUnionJoinLayer, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionJoinLayer.ccbi";

private:
    CCB_NODES(Node, Headers)
    CCB_NODES(ListBox, Rows)
    CCB_NODES(Label, memberNumT)
    CCB_SELECTOR_AS("onShowTime", renew)
    CCB_OBSERVE("GET_APPLY_REQUEST_OK", takeApplicants)
    CCB_OBSERVE_ON_STAGE("ADD_FRIEND_NOTE", onFriendResult)
    CCB_RENEW(online.userGetApplyRequestList())

    void takeApplicants(const cli_guild_get_requests_out* list) {
        if (!list) return;
        // A copy is kept, because the reply does not outlast the call and decide() has to strike
        // out single applicants later.
        applicants.assign(list->applicants.begin(), list->applicants.end());
        showApplicants();
    }

    void showApplicants() {
        // With 12 applicants and a limit of 50, say, this reads 12/50.
        memberNumT->text = formatText("%d/%d", applicants.size(), mostGuildApplicants);
        Rows->fill(applicants, [this](const guild_member_t& applicant) { return createRow(applicant); });
    }

    Node* createRow(const guild_member_t& applicant) {
        // The applicant is copied: the row's callback may run after the list that the reference
        // points into has changed.
        const auto showPopup = [applicant](Self*) {
            WorldRelateTips* const tip = WorldRelateTips::create();
            if (tip->setTip(applicant.user_id, applicant.nick.str(), false)) showTip(tip);
        };
        Node* const row = GuildViews::createRow(
            Headers,
            {applicant.nick.str(),
             LocalLanguage::getLocalString(formatText("role_%d_name", int(applicant.role_type))),
             std::to_string(applicant.level),
             std::to_string(applicant.fight_points)},
            {this, showPopup});
        const u32 id = applicant.user_id;
        // The flag says whether to refuse, so false lets the applicant in.
        GuildViews::addRowButton(
            row, "unionapplylist_7", 1, {this, [id](Self* self) { self->decide(id, false); }});
        GuildViews::addRowButton(row, "txt_refush", 0, {this, [id](Self* self) { self->decide(id, true); }})
            ->makeSecondChoice();
        return row;
    }

    void decide(u32 userId, bool refuse) {
        deciding.send([&] { return online.userDealApplyRequestForOtherUser(userId, refuse); },
                      {this, [=](Self* self) {
                           // The applicant is struck out once the server has confirmed, and is
                           // found by id and not by place, since a new list may have arrived
                           // meanwhile. If he is no longer in it, nothing is removed.
                           std::erase_if(self->applicants,
                                         [=](const guild_member_t& one) { return one.user_id == userId; });
                           self->showApplicants();
                       }});
    }

    void onFriendResult(const bool* blackListed) { GuildViews::showFriendResult(blackListed); }

    OnlineManager& online = *OnlineManager::sharedManager();
    std::vector<guild_member_t> applicants;
    // Serves both answers, letting in and refusing. They differ only in the flag that is sent.
    PendingRequest deciding{Cmd::answerGuildApplicant, "UNION_DEAL_REQUEST_OK"};
};

} // namespace

CCB_PANEL(CCBUnionJoinLayer)
