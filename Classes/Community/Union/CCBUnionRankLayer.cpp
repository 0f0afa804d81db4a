// The guilds' ranking, in the server's order, and the place of the player's own.
#include "Community/Control/ListBox.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "engine/label.h"

namespace {

// Draws the guild ranking from the shared user data and marks the player's own guild in it. A
// renewal asks the server for the list; its event runs showRanking, which works out the own place
// and lets showRows fill the list. The search button uses showRows too, but with a name, so it
// filters the list already held and sends nothing. The second panel stands apart: it tests a typed
// name and shows a tip if the name does not pass.
class CCBUnionRankLayer : public LayoutPanel<CCBUnionRankLayer, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionRankLayer.ccbi";

private:
    CCB_NODES(Node, Headers)
    CCB_NODES(ListBox, Rows)
    CCB_NODES(EditBox, unionNameSp)
    CCB_NODES(Label, unionRankNumT)
    CCB_SELECTORS(onSelectUnion)
    CCB_OBSERVE("GET_UNION_RANK_LIST", showRanking)
    CCB_RENEW(OnlineManager::sharedManager()->userGetUnionRankList())

    void onGuildEvent(const cli_guild_event_noti_out&) override { renew(); }

    void showRanking() {
        constexpr int lastCounted = 100;
        const auto own = std::ranges::find(ranking, user.guildId, &guild_simpl_t::guild_id);
        // An absent guild gives size + 1 here, a number without meaning, so the next line tests
        // for the end as well. Index 0 is place 1, index 99 still shows 100, and index 100 becomes
        // "100+".
        const auto place = own - ranking.begin() + 1;
        unionRankNumT->text = own != ranking.end() && place <= lastCounted ? std::to_string(place) : "100+";
        // The empty name means no filter, so a fresh ranking also replaces the result of an
        // earlier search.
        showRows({});
    }

    void onSelectUnion() {
        // The names in the list are trimmed as well before they are compared, so spaces around
        // either one do not spoil a match.
        const std::string name = CommonUtility::trim(unionNameSp->text);
        if (name.empty()) GuildViews::inform("union_name_missing");
        else showRows(name);
    }

    // Of that name alone, if there is one.
    void showRows(const std::string& name) {
        int rank = 0;
        Rows->fill(ranking, [&](const guild_simpl_t& guild) -> Node* {
            // Counted before the filter, so a guild found by name keeps its true place: the 57th
            // is shown as 57 though its row stands alone. This relies on the guilds being visited
            // in list order.
            ++rank;
            if (!name.empty() && CommonUtility::trim(guild.name.view()) != name) return nullptr;
            return GuildViews::createRow(Headers,
                                         {std::to_string(rank),
                                          guild.name.str(),
                                          std::to_string(UserDataEx::getUnionLevelByUnionExp(guild.exp)),
                                          GuildViews::membersText(guild.member_count, guild.exp),
                                          guild.leader_nick.str()},
                                         {},
                                         guild.guild_id == user.guildId);
        });
    }

    const UserData& user = *UserData::sharedInstance();
    // A reference, not a copy: what is put into the shared list later is seen here without another
    // step.
    const std::vector<guild_simpl_t>& ranking = user.ex->guildRank;
};

// Checks a guild's name, and does nothing with it. Nothing in the game opens it.
class CCBUnionQueryResultLayer : public LayoutPanel<CCBUnionQueryResultLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionQueryResult.ccbi";

private:
    CCB_NODES(EditBox, unionNameSp)
    CCB_SELECTORS(onSelectUnion)

    void loadLayer() override { touch(-30, -32); }

    void onSelectUnion() {
        const std::string& wanted = unionNameSp->text;
        // An empty name and one too long share a tip. The word checks come after, so they see only
        // names within the limit.
        if (wanted.empty() || CommonUtility::getUTF8Length(wanted) > 6) showLocalTip("unionquery_1");
        else if (DirtyWordManager::isDirtyWord(wanted) || hasIllegalSign(wanted))
            showLocalTip("unionquery_3");
    }
};

} // namespace

CCB_PANEL(CCBUnionRankLayer)
CCB_PANEL(CCBUnionQueryResultLayer)
