#include "Community/BonusNew/CCBRankingItem.h"

#include "Controlls/Placement.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBRankingItem)

void CCBRankingItem::setContent(kRankingItemType kind, const std::vector<rank_info_t>& ranks) {
    constexpr Color podium[] = {Colors::lightRed, {255, 160, 40}, {255, 255, 0}};
    for (int place = 1; place <= 3; ++place)
        Prize[place]->showRecipe((kind == byLevel ? 3200 : 3203) + place);
    LblType0->text =
        LocalLanguage::getLocalString(kind == byLevel ? "txt_new_cur_level" : "txt_new_cur_fight");
    LblRank->text = "10+";

    Lines->removeAllChildren();
    for (int index = 0; index < std::min<int>(ranks.size(), 10); ++index) {
        const rank_info_t& entry = ranks[index];
        const float y = -42.f * index;
        if (entry.user_id == UserData::sharedInstance()->userId) {
            addNinePatch(Lines, "public/row_light.png", 12, {200, y}, {400, 40});
            LblRank->text = std::to_string(index + 1);
        }
        const Color color = index < 3 ? podium[index] : Colors::white;
        addLabel(Lines, std::to_string(index + 1), 20, {30, y}, color);
        shrinkInto(addLabel(Lines, fitToShow(entry.nick), 20, {170, y}, color), {210, 40});
        addLabel(Lines, std::to_string(kind == byLevel ? entry.level : entry.score), 20, {340, y}, color);
    }
}
