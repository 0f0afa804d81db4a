// The sixteen targets of a hero's first seven days.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"

#include <numeric>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;
using WelfareRules::Target;

namespace {

u32 progressTowards(const Target& target) {
    const UserData& user = *UserData::sharedInstance();
    const u32 reached[] = {
        user.hero->swordLevel, WelfareRules::rechargesIn(user.ex->newTarget), user.getVipLevel()};
    return std::min(reached[target.kind], target.goal);
}

class CCBNewTargetItem : public LayoutPanel<CCBNewTargetItem, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBNewTargetItem.ccbi";

    void setContent(u32 number, ClaimState state, Callback<> onTap) {
        tapped = std::move(onTap);
        showGoal(WelfareRules::targetOf(number));
        showReward(WelfareRules::targetRecipe(number));
        BtnGet->setState(state);
        BtnGo->visible = state == ClaimState::notYet;
        BtnGet->visible = !BtnGo->visible;
    }

private:
    CCB_NODES(ItemView, BtnItem)
    CCB_NODES(Label, LblGoal, LblProgress, LblReward, LblGo)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_NODES(Node, BtnGo)
    CCB_SELECTORS(onGet)

    void showGoal(const Target& target) {
        const u32 progress = progressTowards(target);
        if (target.kind == Target::sword) {
            LblGoal->text =
                formatLocalString("new_target_sword", getLocalString(formatText("txt_sword%d", target.goal)));
            LblProgress->text = progress == target.goal ? "1/1" : "0/1";
            LblGo->text = getLocalString("word_upgrade");
        } else {
            LblGoal->text = formatLocalString(
                target.kind == Target::vip ? "new_target_vip" : "new_target_recharge", target.goal);
            LblProgress->text = formatText("%u/%u", progress, target.goal);
            LblGo->text = getLocalString("word_recharge");
        }
    }

    void showReward(u32 recipeId) {
        const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
        if (!recipe || recipe->itemsOut.empty()) return;
        const auto [id, count] = recipe->itemsOut.front();
        BtnItem->setItem(id, int(count));
        if (const item* const thing = GameData::getItem(id))
            LblReward->text = formatText("%s X%s", thing->item_name, UserData::getShortNum(count));
    }

    void onGet() { tapped(); }

    Callback<> tapped;
};

class CCBNewTargetLayer : public LayoutPanel<CCBNewTargetLayer, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBNewTargetLayer.ccbi";

private:
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ListBox, Rows)
    CCB_RENEW(showDay())

    void showDay() {
        constexpr i64 day = Clock::secondsADay;
        const i64 daysLeft = i64(WelfareRules::targetDays) + 1 - ex.openDay; // with today
        LblTime->start(
            std::max<i64>(CommonUtility::GetTimeStamp(ex.lastLoginDate) + daysLeft * day - ex.serverTime, 0));
        showRows();
    }

    bool isOver() const { return LblTime->secondsLeft() <= 0; }

    ClaimState stateOf(u32 number) const {
        const Target target = WelfareRules::targetOf(number);
        const bool claimed = hasBit(ex.newTarget, number - 1);
        return !claimed && isOver() ? ClaimState::expired
                                    : claimStateOf(claimed, progressTowards(target) == target.goal);
    }

    void showRows() {
        std::vector<u32> numbers(WelfareRules::targetCount);
        std::iota(numbers.begin(), numbers.end(), 1);
        std::ranges::stable_sort(numbers, {}, [this](u32 number) {
            const ClaimState state = stateOf(number);
            return state == ClaimState::claimable ? 0 : state == ClaimState::claimed ? 2 : 1;
        });
        const auto rowOf = [this](u32 number) {
            CCBNewTargetItem* const row = CCBNewTargetItem::create();
            if (row)
                row->setContent(number, stateOf(number), {this, [number](CCBNewTargetLayer* self) {
                                                              self->onGet(number);
                                                          }});
            return row;
        };
        Rows->fill(numbers, rowOf);
    }

    void onGet(u32 number) {
        if (isOver()) showLocalTip("new_target_over");
        else if (stateOf(number) == ClaimState::notYet) leadTowards(WelfareRules::targetOf(number));
        else claiming.send(WelfareRules::targetType, number, {this, &CCBNewTargetLayer::getBonusSucc});
    }

    static void leadTowards(const Target& target) {
        SubLayerManager& router = *SubLayerManager::getInstance();
        if (target.kind != Target::sword) router.showSubLayerByTag(MenuTag::recharge, ShowSubLayerType::push);
        else if (UserData::sharedInstance()->swordState < UserData::swordWorn)
            showLocalTip("new_target_no_sword");
        else
            RoutedPanel::turnTo(router.showSubLayerByTag(MenuTag::flySword, ShowSubLayerType::push),
                                RoutedPanel::Page::upgrade);
    }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRecipeRewards(int(reply.recipe_id));
        showRows();
    }

    UserDataEx& ex = *UserDataEx::shareInstance();
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBNewTargetLayer)
