// The two windows that show the guild's log: that of donations, where the player gives too, and that of who
// has come and gone.
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;

namespace {

// Both windows ask for this one page and request no further ones.
constexpr u32 firstLogPage = 1;

// Null without a text.
Node* createLogLine(const ListBox* list, const char* textKey, const guild_log_t& entry) {
    // Both windows rely on this: they pass null for an entry that they do not know how to word,
    // and the entry is left out.
    if (!textKey) return nullptr;
    const Size size{list->getContentSize().width - 8, 34};
    Node* const line = Node::create();
    line->setContentSize(size);

    const std::string words = formatLocalString(textKey, fitToShow(entry.nick));
    Node* const deed = ColorLabelTTF::createParagraph(words, 20, Colors::white, {Colors::gold});
    // In a list 608 wide the line is 600 wide. The deed starts at 10 and is shrunk to at most 440,
    // so it ends by 450, while the age ends at 590. That leaves 140 for the age, and a long name
    // cannot run into it.
    shrinkInto(place(line, deed, {10, size.height / 2}, Anchor::left), {size.width - 160, size.height});
    addLabel(line,
             GuildViews::ageText(entry.time),
             18,
             {size.width - 10, size.height / 2},
             Colors::grey,
             Anchor::right);
    return line;
}

// Renewing draws the counts from what is known and asks for the log. Silver and gold both go
// through donate(), which checks, sends and leaves the rest to onDonated(). The log is kept as a
// copy, so that a gift just made can be put on top without asking for the whole log again.
class CCBUnionDonate : public LayoutPanel<CCBUnionDonate, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionDonate.ccbi";

private:
    CCB_NODES(ListBox, logNode)
    CCB_NODES(Label, lblCount, lblDonation, lblDonateSilver, lblDonateGold)
    CCB_NODES(ColorLabelTTF, labeldec)
    CCB_NODES(ControlButton, btnDonateSilver, btnDonateGold)
    CCB_SELECTORS(onDonateSilver, onDonateGold)
    CCB_OBSERVE("GET_UNION_MSG_LOG", takeLog)
    CCB_RENEW(showCounts())
    CCB_RENEW(OnlineManager::sharedManager()->userGetUnionMsgLog(GuildLog::askDonations, firstLogPage))

    void loadLayer() override {
        GuildWindow::loadLayer();
        // The prices are constants and so are written once, on loading. Whatever changes with a
        // gift belongs in showCounts().
        lblDonateSilver->text = std::to_string(GuildDonation::silver);
        lblDonateGold->text = std::to_string(GuildDonation::gold);
    }

    u32 donationsLeft() const {
        // Capped before the subtraction, which is unsigned: with a limit of 5 and 7 gifts counted,
        // 5 - 7 would wrap round to a huge number, whereas 5 - 5 gives 0.
        return GuildDonation::aDay - std::min(ex.donationsToday, GuildDonation::aDay);
    }

    // Spent buttons still answer, to say why.
    void showCounts() {
        lblCount->text = std::to_string(donationsLeft());
        lblDonation->text = std::to_string(ex.contribution);
        // Built anew each time, since the points for a share depend on the guild's level.
        labeldec->setText(formatLocalString("str_union_donation_lbl_dec",
                                            GuildDonation::silverAShare,
                                            GuildDonation::goldAShare,
                                            GuildDonation::pointsAShare(ex.getUnionLevel())));
        const std::string look = donationsLeft() > 0 ? "red" : "gray";
        // Each button gets the same picture for both states. Were the highlighted one left out, a
        // press would show the former colour.
        for (ControlButton* button : std::array<ControlButton*, 2>{btnDonateSilver, btnDonateGold}) {
            button->setBackground("public/public_btn_" + look + ".png");
            button->setBackground("public/public_btn_" + look + ".png", ControlButton::State::highlighted);
        }
    }

    void takeLog(const cli_guild_get_log_list_out* list) {
        // Without a list the log held so far is kept and drawn once more.
        if (list) log.assign(list->entries.begin(), list->entries.end());
        showLog();
    }

    void showLog() {
        // Indexed by the entry's kind, so both arrays must keep the same order, silver before
        // gold.
        static constexpr const char* counted[] = {"str_union_silver_donation_txt",
                                                  "str_union_gold_donation_txt"};
        static constexpr const char* beyondTheLimit[] = {"str_union_silver_donation_txt_cnt_out",
                                                         "str_union_gold_donation_txt_cnt_out"};
        logNode->fill(log, [&](const guild_log_t& entry) {
            // The category chooses the array, the kind the text in it. The array is taken by
            // reference, as std::size needs its length.
            const auto& byKind = entry.category == GuildLog::donations ? counted : beyondTheLimit;
            return createLogLine(
                logNode, entry.kind < std::size(byKind) ? byKind[entry.kind] : nullptr, entry);
        });
    }

    void onDonateSilver() {
        donate(GuildDonation::inSilver,
               {ItemId::silver, GuildDonation::silver},
               "str_union_donation_lack_silver");
    }
    void onDonateGold() {
        donate(GuildDonation::inGold, {ItemId::gold, GuildDonation::gold}, "str_union_donation_lack_gold");
    }

    // The kind goes to the server and later into the log entry. The price serves only for the
    // check beforehand.
    void donate(u8 kind, item_unit_t price, const char* lackKey) {
        // The daily limit comes before the price, so that nobody is told he lacks silver for a
        // gift he could not make anyway.
        if (donationsLeft() == 0) return showLocalTip("str_union_donation_lack_cnt");
        if (!checkPrice(price, lackKey)) return;
        // The kind is copied into the callback, because the reply arrives long after this call has
        // returned.
        donating.send([&] { return OnlineManager::sharedManager()->userUnionContribute(kind); },
                      {this, [kind](Self* self, const Payload& news) {
                           self->onDonated(kind, *news.as<cli_guild_contribute_out>());
                       }});
    }

    void onDonated(u8 kind, const cli_guild_contribute_out& gift) {
        if (donationsLeft() > 0)
            QzTopLayer::getInstance()->ShowTip(
                formatLocalString("str_union_donation_add_tribute_and_war", gift.points));
        // Put in front, since the log runs from the newest to the oldest. The entry is made here
        // from the reply's points and the server's time, and its category gives it the wording of
        // a counted gift.
        log.insert(log.begin(),
                   {.nick = UserData::sharedInstance()->nickname,
                    .category = GuildLog::donations,
                    .kind = kind,
                    .amount = gift.points,
                    .time = ex.serverTime});
        showLog();
        // The number left, the contribution and the buttons' colour may all have changed with the
        // gift.
        showCounts();
    }

    const UserDataEx& ex = *UserDataEx::shareInstance();
    std::vector<guild_log_t> log; // the newest first
    PendingRequest donating{Cmd::donateToGuild, "USER_UNION_DONATE_OK"};
};

// Unlike the donations this log is not kept: the lines are drawn straight from the reply, and each
// renewal asks for it again.
class CCBUnionLogs : public LayoutPanel<CCBUnionLogs, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionLogs.ccbi";

private:
    CCB_NODES(ListBox, logNode)
    CCB_OBSERVE("GET_UNION_MSG_LOG", showLog)
    CCB_RENEW(OnlineManager::sharedManager()->userGetUnionMsgLog(GuildLog::askMembers, firstLogPage))

    static const char* textKeyOf(const guild_log_t& entry) {
        // Both log windows listen to the same notification, so a reply meant for the other one can
        // arrive here. Its entries get no text and thus no line.
        if (entry.category != GuildLog::members) return nullptr;
        if (entry.kind == GuildLog::joined) return "str_union_join_event";
        if (entry.kind == GuildLog::left) return "str_union_quit_event";
        // Other kinds of member entries are passed over in the same way.
        return entry.kind == GuildLog::impeached ? "str_union_Impeach_tip4" : nullptr;
    }

    void showLog(const cli_guild_get_log_list_out* list) {
        // The lines already shown stay when no list has come.
        if (!list) return;
        logNode->fill(list->entries, [&](const guild_log_t& entry) {
            return createLogLine(logNode, textKeyOf(entry), entry);
        });
    }
};

} // namespace

CCB_PANEL(CCBUnionDonate)
CCB_PANEL(CCBUnionLogs)
