// What has happened on the road in the last days, the newest first.

#include "Community/Control/ListBox.h"
#include "Community/bodyguard/Caravan.h"
#include "Controlls/ColorLabelTTF.h"
#include "Network/Messages/Escort.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// "WhetstoneX2"; empty for none, and for what the tables lack.
std::string goodsInWords(item_unit_t goods) {
    const item* const known = goods.count ? GameData::getItem(goods.item_id) : nullptr;
    return known ? formatText("%sX%d", known->item_name, goods.count) : "";
}

std::string escortAccount(const user_escort_file_info_t& report) {
    const u32 level = UserData::sharedInstance()->hero->getLV();
    const std::string& caravan = caravanName(report.quality);

    if (report.kind == EscortEvent::arrived) {
        const EscortRules::Load load = EscortRules::loadOf(level, report.quality, report.taken);
        std::string list = goodsInWords({ItemId::silver, load.silver});
        for (const std::string& goods : {goodsInWords(load.boxes), goodsInWords(load.keys)})
            if (!goods.empty()) list += getLocalString("str_escort_and") + goods;
        return formatLocalString("str_escort_report_arrived", caravan, list);
    }

    const bool isOwnDeed = report.kind == EscortEvent::hasIntercepted;
    const std::string other = fitToShow(report.nick);
    if (report.taken == 0)
        return formatLocalString(
            isOwnDeed ? "str_escort_report_failed" : "str_escort_report_defended", other, caravan);

    item_unit_t loot = EscortRules::loadOf(level, report.quality).goods(report.taken);
    loot.count = std::min(loot.count, 1u);
    const std::string words = goodsInWords(loot);
    return formatLocalString(isOwnDeed ? "str_escort_report_took" : "str_escort_report_robbed",
                             other,
                             caravan,
                             words.empty() ? getLocalString("str_escort_some_load") : words);
}

class EscortReportRow : public LayoutPanel<EscortReportRow, Node> {
public:
    static constexpr auto layoutFile = "Bodyguard/ReportRow.ccbi";

    static Node* of(const user_escort_file_info_t& report) {
        static constexpr const char* days[] = {
            "txt_new_today", "txt_new_yesterday", "txt_new_double_days_ago", "txt_new_three_days_ago"};
        EscortReportRow* const row = create();
        if (!row) return nullptr;
        row->Picture->setPicture(caravanPicture(report.quality));
        row->LblDay->text = getLocalString(days[std::min(report.days_ago, 3u)]);
        row->LblAccount->setText(escortAccount(report));
        return row;
    }

private:
    CCB_NODES(Sprite, Picture)
    CCB_NODES(Label, LblDay)
    CCB_NODES(ColorLabelTTF, LblAccount)
};

class CCBBodyguardReportLayer : public LayoutPanel<CCBBodyguardReportLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBBodyguardReportLayer.ccbi";

private:
    CCB_NODES(ListBox, Reports)
    CCB_OBSERVE("USER_GET_ESCORT_COMBATINFO_NOTE", showReports)

    void loadLayer() override {
        touch(-30, -35);
        OnlineManager::sharedManager()->userEscortCombatInfo();
    }

    void showReports(const cli_user_escort_combat_info_out* reply) {
        if (reply) Reports->fill(reply->reports | std::views::reverse, EscortReportRow::of);
    }
};

} // namespace

CCB_PANEL(CCBBodyguardReportLayer);
