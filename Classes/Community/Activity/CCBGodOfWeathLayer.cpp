// The god of wealth walks five days towards his bag, which the player's spending fills; then it opens, once.
// The event's one line has the bag's gold as its threshold, and its silver as its progress.

#include "AudioResource.h"
#include "Community/Activity/EventPage.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/PendingRequest.h"
#include "Community/MenuTag.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ParticleResource.h"
#include "Rules/EventRules.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/particles.h"
#include "engine/progress.h"

using LocalLanguage::getLocalString;

namespace {

// It rains coins over the whole scene, and then the reward is shown.
void showCoinRain(const std::vector<item_unit_t>& reward) {
    const Size screen = Director::designSize();
    Node* const night =
        Director::runningScene()->addChild(ColorLayer::create({0, 0, 0, 200}), QzTopLayer::zOrder - 1);
    AudioResource::shareAudioResource()->playEffect("music/coins_collect.mp3");
    if (ParticleSystem* const rain =
            night->addChild(ParticleResource::createDropMoneyEffect({screen.width / 2, screen.height}))) {
        rain->recipe.start.variance = {screen.width / 2, 0};
        rain->recipe.total = 80;
        rain->recipe.startSize = {50};
        rain->recipe.life = {2.5f}; // long enough to cross the screen
        rain->recipe.picture = "public/gold.png";
    }
    addOutlinedLabel(night, getLocalString("wealth_has_come"), 56, screen.centre(), Colors::gold)
        ->runAction(Act::fadeIn(1));

    const auto showReward = [reward](QzTopLayer* overlay) { overlay->ShowAwardLayer(reward, false); };
    night->runAction(Act::sequence(
        {Act::delay(2.5), Act::call(QzTopLayer::getInstance(), showReward), Act::removeSelf()}));
}

class CCBGodOfWeathLayer : public LayoutPanel<CCBGodOfWeathLayer, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBGodofWeath.ccbi";

    void setContent(const Heading& heading, const Lines& lines) override {
        LoadView(heading);
        if (!lines.empty()) setData(lines.front().threshold, lines.front().progress, lines.front().status);
    }

private:
    static constexpr i64 fillingTime = EventRules::wealthDays * Clock::secondsADay;

    CCB_NODES(Node, btnWeathBag, BagLight, weathGod)
    CCB_NODES(Progress, Bar)
    CCB_NODES(Label, LblDates, CurData, LastData, TopGold, TopMoney)
    CCB_NODES(ColorLabelTTF, lblActivityContent)
    CCB_NODES(CountdownLabel, lblActivityTime)
    CCB_NODES(ControlButton, BtnGet)
    CCB_SELECTORS(onAddGold, onOpenWeathBag)

    void loadLayer() override { start = weathGod->position.x; }

    void LoadView(const Heading& heading) {
        const i64 begin = CommonUtility::GetTimeStamp(int(heading.start_date));
        const i64 now = UserDataEx::shareInstance()->serverTime;
        openable = now - begin >= fillingTime || heading.end_date < heading.start_date;
        const float share = openable ? 1 : std::max(float(now - begin) / fillingTime, 0.f);

        lblActivityContent->setText(descriptionOf(heading), 86);
        LblDates->text = datesOf(heading);
        lblActivityTime->format = getLocalString(openable ? "wealth_claim_ends" : "wealth_opens_in");
        const i64 left = openable ? secondsUntilEndOf(heading.end_date) : begin + fillingTime - now;
        if (left > 0) lblActivityTime->start(left, {this, [](CCBGodOfWeathLayer*) { reloadBoard(); }});

        CurData->text = dayText(now);
        LastData->text = dayText(begin + fillingTime);
        LastData->visible = share < 0.8f; // he stands there by then
        Bar->runAction(Act::progressFromTo(2, Bar->percentage, share * 100));
        weathGod->stopAllActions();
        weathGod->runAction(
            Act::moveTo(2, {start + share * Bar->getBoundingBox().width, weathGod->position.y}));

        BagLight->visible = openable;
        btnWeathBag->stopAllActions();
        btnWeathBag->rotation = 0;
        if (!openable) return;
        BagLight->stopAllActions();
        BagLight->runAction(Act::forever(Act::rotateBy(8, 360)));
        std::vector<Action*> shake;
        for (const float degrees : {-10, 20, -20, 20, -10}) shake.push_back(Act::rotateBy(0.1, degrees));
        shake.push_back(Act::delay(1));
        btnWeathBag->runAction(Act::forever(Act::sequence(shake)));
    }

    void setData(u32 gold, u32 silver, u32 status) {
        bag = {{ItemId::gold, gold}, {ItemId::silver, silver}};
        TopGold->text = UserData::getShortNum(gold);
        TopMoney->text = UserData::getShortNum(silver);
        setOpened(status != EventRules::claimable);
    }

    void setOpened(bool isOpened) { // until the next round
        opened = isOpened;
        lblActivityTime->visible = BtnGet->enabled = !opened;
        BtnGet->setTitle(getLocalString(opened ? "wealth_opened" : "wealth_open"));
        if (!opened) return;
        BagLight->visible = false;
        btnWeathBag->stopAllActions();
        btnWeathBag->rotation = 0;
    }

    void onOpenWeathBag() {
        const bool isEmpty = std::ranges::all_of(bag, [](item_unit_t sum) { return sum.count == 0; });
        const char* const refusal = opened      ? "wealth_cannot"
                                    : !openable ? "wealth_not_yet"
                                    : isEmpty   ? "wealth_nothing_spent"
                                                : nullptr;
        if (refusal) showLocalTip(refusal);
        else claiming.send(PlatformBonusType::godOfWealth, 1, {this, &CCBGodOfWeathLayer::showEffect});
    }

    void showEffect(const PendingClaim::Reply& reply) {
        if (!reply.items.empty()) bag = reply.items;
        std::erase_if(bag, [](item_unit_t sum) { return sum.count == 0; }); // of a few gold, no tenth is left
        setOpened(true);
        showCoinRain(bag);
        post("BULLETIN_INFO_REFRESH", 1);
    }

    void onAddGold() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::recharge, ShowSubLayerType::push);
    }

    std::vector<item_unit_t> bag;
    bool opened = false, openable = false;
    float start = 0; // of the god's way along the bar
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(CCBGodOfWeathLayer)
