// What has happened on the road in the last days, the newest first.

#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/QzTips.h"
#include "Community/bodyguard/Caravan.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Network/Messages/Escort.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

#include <ranges>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// "Whetstone X2"; empty for none, and for what the tables lack.
std::string goodsInWords(item_unit_t goods) {
    const item* const known = goods.count ? GameData::getItem(goods.item_id) : nullptr;
    return known ? formatLocalString("str_escort_goods", known->item_name, goods.count) : "";
}

// A sentence, and the colours of what stands in it between "$".
struct EscortAccount {
    std::string text;
    std::vector<Color> colors;
};

// Both branches work out the load from the hero's current level and the caravan's quality. The
// colours are returned in the order in which the marked pieces stand in the sentence, not in the
// order of the format arguments, so a change of wording that moves a piece must move its colour
// too.
EscortAccount accountOf(const user_escort_file_info_t& report) {
    constexpr Color ofOutcome = Colors::lightRed, ofName = Colors::lightGreen, ofGoods = Colors::title;
    const u32 level = UserData::sharedInstance()->hero->getLV();
    const std::string& caravan = caravanName(report.quality);

    if (report.kind == EscortEvent::arrived) {
        // For an arrival, taken is the record of all losses on the way, as loadOf() and countOf()
        // read it. In the other reports the same field names the one kind of goods that was taken,
        // or is 0.
        const EscortRules::Load load = EscortRules::loadOf(level, report.quality, report.taken);
        std::string list = goodsInWords({ItemId::silver, load.silver});
        // Silver opens the list, and each further kind brings its own conjunction. With boxes but
        // no keys the list is silver, conjunction, boxes.
        for (const std::string& goods : {goodsInWords(load.boxes), goodsInWords(load.keys)})
            if (!goods.empty()) list += getLocalString("str_escort_and") + goods;
        return {formatLocalString("str_escort_report_arrived", caravan, list), {ofOutcome, ofGoods}};
    }

    item_unit_t loot = EscortRules::loadOf(level, report.quality).goods(report.taken);
    // The report names a single item whatever the load held: a count of 3 becomes 1, while 0 stays
    // 0 and leaves the words empty.
    loot.count = std::min(loot.count, 1u);
    std::string lootWords = goodsInWords(loot);
    // The sentence has a place for the loot in any case, so general words fill it when no item can
    // be named.
    if (lootWords.empty()) lootWords = getLocalString("str_escort_some_load");

    // Both wordings get the same three arguments in the same order, so their texts must agree in
    // that. Any taken other than 0 selects the first.
    const auto sentence = [&](const char* keyIfTaken, const char* keyIfNot) {
        return formatLocalString(
            report.taken ? keyIfTaken : keyIfNot, fitToShow(report.nick), caravan, lootWords);
    };
    if (report.kind == EscortEvent::hasIntercepted)
        return {sentence("str_escort_report_took", "str_escort_report_failed"), {ofOutcome, ofName, ofGoods}};
    return {sentence("str_escort_report_robbed", "str_escort_report_defended"), {ofName, ofOutcome, ofGoods}};
}

class EscortReportRow : public LayoutPanel<EscortReportRow, Node> {
public:
    static constexpr auto layoutFile = "Bodyguard/ReportRow.ccbi";

    static Node* of(const user_escort_file_info_t& report) {
        EscortReportRow* const row = create();
        if (!row) return nullptr;
        row->Picture->setPicture(caravanPicture(report.quality));
        row->LblDay->text = CountdownLabel::daysAgoText(report.days_ago);

        const auto [text, colors] = accountOf(report);
        // Sentence is an empty node of the layout: its width decides where the paragraph wraps,
        // and its left edge where it stands.
        const Size room = row->Sentence->getContentSize();
        place(row->Sentence,
              ColorLabelTTF::createParagraph(text, 20, Colors::white, colors, room.width),
              room.at(Anchor::left),
              Anchor::left);
        return row;
    }

private:
    CCB_NODES(Sprite, Picture)
    CCB_NODES(Label, LblDay)
    CCB_NODES(Node, Sentence)
};

class CCBBodyguardReportLayer : public LayoutPanel<CCBBodyguardReportLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBBodyguardReportLayer.ccbi";

private:
    CCB_NODES(ListBox, Reports)
    CCB_OBSERVE("USER_GET_ESCORT_COMBATINFO_NOTE", showReports)
    CCB_RENEW(OnlineManager::sharedManager()->userEscortCombatInfo())

    void loadLayer() override { touch(-30, -35); }

    void showReports(const cli_user_escort_combat_info_out* reply) {
        // The reply is read from its end: reports 1, 2, 3 become rows 3, 2, 1. A null reply leaves
        // the list as it was.
        if (reply) Reports->fill(reply->reports | std::views::reverse, EscortReportRow::of);
    }
};

} // namespace

CCB_PANEL(CCBBodyguardReportLayer);
