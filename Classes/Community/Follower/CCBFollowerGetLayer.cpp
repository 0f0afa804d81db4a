// Where followers are called: in the tavern or among the heroes, once or ten times. A popup then deals out
// what has come.
#include "AudioResource.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/CurrencyLabel.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Follower/FollowerViews.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "HelpUtility.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Follower.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// drawStep is the step; the others are its substeps in order, so closeResult is 2 and closeDraws
// 3.
enum DrawLesson { drawStep = 51, tapDraw = 1, closeResult, closeDraws };

// A count of zero means a free draw: the icon is hidden and a word stands in place of the number.
void showDrawPrice(Sprite* icon, Label* amount, item_unit_t price) {
    icon->visible = price.count > 0;
    icon->setPicture(CommonUtility::getItemIcon(price.item_id));
    amount->text = price.count > 0 ? std::to_string(price.count) : getLocalString("free");
}

} // namespace

// The opener sets drawAgain and calls loadResult, which starts the opening animation. From its end
// on, doDrawEffect deals one item at a time and has itself called back for the next, until
// onAllDealt.
class CCBFollowerGetResult : public LayoutPanel<CCBFollowerGetResult, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerGetResult.ccbi";

    Callback<> drawAgain;

    void loadResult(const cli_user_follower_draw_card_out& result, item_unit_t nextPrice) {
        // A copy, because the dealing runs on over later frames, when the message it came from may
        // be gone.
        items = result.cards;
        LblTitle->text = getLocalString(formatText("follower_draw_kind%d", result.draw_kind));
        lblFullTip->visible = result.house_full == 1;
        btnDraw->setTitle(formatLocalString("draw_x_cnt", result.draw_count));
        showDrawPrice(spCostType, lblNum, nextPrice);

        // The gong appears in a flash, rises to its place, and the dealing begins.
        constexpr float frameTime = 0.125f, flash = 12 * frameTime;
        // The exchange puts the gong in the middle of the table and keeps its place from the
        // layout as home, where it moves afterwards.
        const Point middle = Table->getBoundingBox().centre(),
                    home = std::exchange(sprTitle->position, middle);
        if (Sprite* const burst =
                place(sprBg,
                      EffectResource::createAnimateSprite(
                          "action/explode.plist", "explode%04d.png", 1, 12, {}, 1, frameTime),
                      middle))
            burst->setScale(3);
        sprTitle->visible = false;
        sprTitle->setScale(3);
        // The steps run one after another: 1.5 + 0.3 + 0.3 + 0.5 = 2.6 seconds pass before the
        // first item is dealt.
        sprTitle->runAction(Act::sequence({Act::delay(flash),
                                           Act::show(),
                                           Act::scaleTo(0.3, 1),
                                           Act::moveTo(0.3, home),
                                           Act::delay(0.5),
                                           Act::call(this, &Self::doDrawEffect)}));
    }

private:
    CCB_NODES(Node, sprBg, sprTitle, Rays, Table)
    CCB_NODES(Label, LblTitle, lblNum, lblFullTip)
    CCB_NODES(Sprite, spCostType)
    CCB_NODES(ControlButton, btnClose, btnDraw)
    CCB_SELECTORS(onClose, onDraw)

    void loadLayer() override {
        touch(FollowerPriority::popup, FollowerPriority::popupButtons);
        Rays->runAction(Act::forever(Act::rotateBy(2, 360)));
    }

    // In rows of five, each centred.
    Point getIconPt(std::size_t index) const {
        constexpr std::size_t perRow = 5;
        constexpr Size cell{124, 136};
        // With seven items there are 5 columns and 2 rows. Measured from the table's centre, the
        // first item lies at ((0 - 2) * 124, 0.5 * 136 + 18) = (-248, 86) and the seventh at ((1 -
        // 2) * 124, -0.5 * 136 + 18) = (-124, -50).
        const float columns = float(std::min(items.size(), perRow)),
                    rows = float((items.size() + perRow - 1) / perRow);
        return Table->getBoundingBox().centre() +
               Point{(float(index % perRow) - (columns - 1) / 2) * cell.width,
                     ((rows - 1) / 2 - float(index / perRow)) * cell.height + 18};
    }

    void doDrawEffect() {
        // Also ends the dealing at once when the result holds no items.
        if (dealt == items.size()) return onAllDealt();
        const item_unit_t drawn = items[dealt];
        // dealt moves on before the effect starts, so the callback at its end finds the next item
        // and not this one again.
        const Point goal = getIconPt(dealt++);
        SlotButton* const icon = place(sprBg, SlotButton::create(), goal);
        icon->captionWidth = 118;
        icon->setButtonPriority(FollowerPriority::popupButtons);
        icon->showItem(drawn.item_id, int(drawn.count));

        // A follower's icon lies at its goal from the start, without a flight. The dealing pauses
        // while his card is shown and goes on by the callback handed to popCardLayer.
        if (partnerOfCard(drawn.item_id)) {
            AudioResource::shareAudioResource()->playEffect("music/show_card.mp3");
            return QzTopLayer::getInstance()->popCardLayer(drawn.item_id, {this, &Self::doDrawEffect});
        }
        AudioResource::shareAudioResource()->playEffect("music/dizifafang.mp3");
        // Other items fly out of the gong: they start small at its place and grow to full size on
        // the way, with three whole turns in 0.3 seconds.
        icon->position = sprTitle->position;
        icon->setScale(0.1f);
        icon->runAction(Act::sequence(
            {Act::together({Act::moveTo(0.3, goal), Act::scaleTo(0.3, 1), Act::rotateBy(0.3, 3 * 360)}),
             Act::call(this, &Self::doDrawEffect)}));
    }

    void onAllDealt() {
        btnClose->enabled = btnDraw->enabled = true;
        // The popup points the hand at its own close button, as it alone knows when the dealing is
        // over. The layer below answers null for this substep.
        if (TutorialManager::getInstance()->isCurTutorial(drawStep, closeResult, false))
            QzTutorialLayer::getInstance()->addControlTip2(btnClose, getLocalString("str_click_here"));
    }

    void onDraw() {
        removeFromParent();
        drawAgain();
    }

    void onClose() {
        TutorialManager::getInstance()->trySkipShowStepAndFinish(drawStep, closeResult, false);
        removeFromParent();
    }

    std::vector<item_unit_t> items;
    // Index of the next item to deal, and so also the number already dealt.
    std::size_t dealt = 0;
};

// Its numbered members are those of the kinds of draw.
class CCBFollowerGetLayer : public LayoutPanel<CCBFollowerGetLayer, GrayLayer>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerGetLayer.ccbi";

    CCBFollowerGetLayer() : TutorialUIDelegate(TutorialUI::followers) {}

private:
    CCB_NUMBERED(Sprite, spToken, 1, 2)
    CCB_NUMBERED(CurrencyLabel, lblToken, 1, 2)
    CCB_NUMBERED(Label, lblFree, 1, 2)
    CCB_NUMBERED(CountdownLabel, lblWait, 1, 2)
    CCB_NUMBERED(Sprite, sprCostType, 1, 2)
    CCB_NUMBERED(Label, lblPrice, 1, 2)
    CCB_NUMBERED(Label, lblPrice10_, 1, 2)
    CCB_NUMBERED(ControlButton, btnGet_, 1, 2)
    CCB_NODES(ItemInfoControl, Purse)
    CCB_NODES(ControlButton, btnClose)
    CCB_SELECTORS(onGet, onGet10, onClose)
    CCB_OBSERVE("TAKE_FOLLOWER_CARD_1_INFO", onFreeDrawsKnown)
    CCB_OBSERVE("TAKE_FOLLOWER_CARD_2_INFO", onFreeDrawsKnown)
    CCB_OBSERVE("BAGCHANGE_NOTE", updateTokenAndGoldInfo)
    CCB_RENEW(askForFreeDraws())
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override {
        Purse->loadView({ItemId::gold}, FollowerPriority::buttons, true);
        touch(FollowerPriority::window, FollowerPriority::buttons);
        for (u32 kind = 1; kind <= drawKinds; ++kind) {
            // What is fixed for a kind is set once here; the price of a single draw changes and is
            // left to updateTokenAndGoldInfo.
            const DrawTerms& terms = get_draw_terms(kind);
            spToken[int(kind)]->setPicture(CommonUtility::getItemIcon(terms.tally));
            lblToken[int(kind)]->setItem(terms.tally);
            lblPrice10_[int(kind)]->text = std::to_string(terms.tenGold);
        }
        updateTokenAndGoldInfo();
        // The prices above rest on the bag as known so far; BAGCHANGE_NOTE brings them up to date.
        OnlineManager::sharedManager()->userGetPackageToOnline();
    }

    // Prices

    void askForFreeDraws() {
        OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::firstFollowerDraw);
        OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::secondFollowerDraw);
    }

    void onFreeDrawsKnown(const cli_user_get_daily_event_out* counter) {
        // The first event's id gives kind 1 and the next id kind 2. Other ids fall outside the
        // range that updateLeftCntAndTime accepts.
        if (counter)
            updateLeftCntAndTime(
                counter->event_id - DailyEvent::firstFollowerDraw + 1, counter->value_b, counter->value_c);
    }

    void updateLeftCntAndTime(u32 kind, u32 waitSeconds, u32 used) {
        // Guards the index kind - 1 below as well as the numbered labels, which start at 1.
        if (kind < 1 || kind > drawKinds) return;
        freeUsed[kind - 1] = used;
        // The countdown gets the refresh as its callback, so that the price can turn free when the
        // wait is over. The call below shows the new state at once, and must follow both
        // assignments because it reads them.
        lblWait[int(kind)]->start(waitSeconds, {this, &Self::updateTokenAndGoldInfo});
        updateTokenAndGoldInfo();
    }

    u32 freeDrawsLeft(u32 kind) const {
        const u32 freeADay = get_draw_terms(kind).freeADay;
        // The smaller of the two is taken off so that the unsigned result cannot wrap: with 1 free
        // draw a day and 2 used, 1 - 1 leaves 0.
        return freeADay - std::min(freeADay, freeUsed[kind - 1]);
    }

    item_unit_t getDrawCostType(u32 kind, bool ten) const {
        // A free draw needs both a remaining one and no wait: with 2 left and 40 seconds to go,
        // the draw still has its price.
        const bool isDue = freeDrawsLeft(kind) > 0 && lblWait[int(kind)]->secondsLeft() == 0;
        return get_draw_price(kind, ten, isDue, HelpUtility::getItemCountByID);
    }

    void updateTokenAndGoldInfo() {
        for (int kind = 1; kind <= int(drawKinds); ++kind) {
            const u32 left = freeDrawsLeft(u32(kind));
            // The wait comes first because the next line reads it. While it runs, the countdown
            // hides the free count; with no wait and nothing left, both are hidden.
            lblWait[kind]->visible = lblWait[kind]->secondsLeft() > 0;
            lblFree[kind]->visible = !lblWait[kind]->visible && left > 0;
            lblFree[kind]->text = formatLocalString("free_cnt", left, get_draw_terms(u32(kind)).freeADay);

            showDrawPrice(sprCostType[kind], lblPrice[kind], getDrawCostType(u32(kind), false));
        }
    }

    // Drawing. A button's tag is its kind.

    void onGet(Node* button) {
        // Reported before the draw is checked, so the lesson's tap counts even if the price or the
        // bag then stops the draw.
        TutorialManager::getInstance()->trySkipShowStepAndFinish(drawStep, tapDraw, true);
        doDrawCard(u32(button->tag), false);
    }

    void onGet10(Node* button) { doDrawCard(u32(button->tag), true); }

    // Both buttons and the popup's drawAgain end up here, so a repeated draw gets a new price and
    // passes the same checks as the first.
    void doDrawCard(u32 kind, bool ten) {
        const item_unit_t price = getDrawCostType(kind, ten);
        const UserData& user = *UserData::sharedInstance();
        if (!checkPrice(price, "str_lack_partner_get_gold")) return;
        // With room for 100, 97 used and 10 cells needed, 3 < 10 stops the draw before a request
        // goes out.
        if (user.bagCapacity - user.bagUsed < i32(get_draw_cells(ten))) {
            QzTopLayer::getInstance()->showOKMsgBox(getLocalString("str_lack_bag_room"));
            return;
        }

        drawing.send(
            [&] {
                return OnlineManager::sharedManager()->userFollowerDrawCard(u8(kind), ten ? 10 : 1, price);
            },
            {this, [=](Self* self, const Payload& news) {
                 if (const auto* result = news.as<cli_user_follower_draw_card_out>())
                     self->popGetResultLayer(kind, ten, *result);
             }});
    }

    // The price may have been one of a moment ago.
    void onRefused(const Refusal* refusal) {
        // The fresh counters come back through onFreeDrawsKnown, which corrects the price.
        // Refusals of other commands are ignored.
        if (refusal && refusal->denies(Cmd::drawFollower)) askForFreeDraws();
    }

    void popGetResultLayer(u32 kind, bool ten, const cli_user_follower_draw_card_out& result) {
        // Must come before the popup is loaded: its next price is computed from these counters.
        // After a free draw that starts a wait, the button for another one then shows the paid
        // price.
        updateLeftCntAndTime(kind, result.wait_seconds, result.free_used);

        CCBFollowerGetResult* const popup = addChild(CCBFollowerGetResult::create(), 1);
        // Without the popup the draw still counts, and the prices behind are already up to date.
        if (!popup) return;
        popup->drawAgain = {this, [=](Self* self) { self->doDrawCard(kind, ten); }};
        popup->loadResult(result, getDrawCostType(kind, ten));
    }

    // The lesson goes on in the hub.

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override {
        // Null at closeResult leaves the hand to the popup, which sets it when its items are
        // dealt. At tapDraw the hand goes to the second kind's button, and at other substeps to
        // the close button.
        if (step != drawStep || subStep == closeResult) return nullptr;
        return subStep == tapDraw ? btnGet_[2] : btnClose;
    }

    void onClose() {
        // The answer decides whether the hub is opened anew after this layer has gone; an ordinary
        // close just uncovers what lies beneath.
        const bool endsLesson = TutorialManager::getInstance()->trySkipStepAndFinish(drawStep);
        removeFromParent();
        if (endsLesson)
            SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::followers, ShowSubLayerType::fresh);
    }

    // Indexed by kind - 1. Zero until the counters arrive, so till then the full daily number
    // counts as left.
    std::array<u32, drawKinds> freeUsed{}; // today
    PendingRequest drawing{Cmd::drawFollower, "USER_DRAW_CARD_SUCC"};
};

CCB_PANEL(CCBFollowerGetLayer)
