// The star-stone window: the counters, the star bag, and two pages that slide past it. On one stones are
// drawn, on the other worn.
#include "Community/Star/CCBStarCalc.h"
#include "Community/Star/CCBStarEquip.h"
#include "Community/Star/CCBStarStoneExchange.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Network/OnlineManager.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "engine/actions.h"

namespace {

class CCBStarTitle : public LayoutPanel<CCBStarTitle>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "Star/StarTitle.ccbi";

    CCBStarTitle() : TutorialUIDelegate(TutorialUI::starStones) {}

private:
    CCB_NODES(Node, Sky, Pages, BtnClose)
    CCB_NODES(Node, StarExp, StarStone) // the counters of starlight and of shards
    CCB_NODES(StarBag, Bag)
    CCB_SELECTORS(onExchange)
    CCB_RENEW(OnlineManager::sharedManager()->userGetStarList())

    void loadLayer() override {
        coverScreen(Sky);
        seats = Pages->addChild(CCBStarEquip::create());
        astrologers = Pages->addChild(CCBStarCalc::create());
        touch(-22, -23);
        // What follows links both pages with each other and with the bag, so it is skipped as a
        // whole if either could not be created.
        if (!seats || !astrologers) return;

        // The seats wait one window width to the left: at width 960 their x is -960, and slideTo
        // moves Pages to 960 to bring them in.
        seats->position.x = -getContentSize().width;
        seats->visible = false;
        seats->bag = astrologers->bag = Weak<StarBag>(Bag);
        seats->onSwitchClick = {this, [](CCBStarTitle* self) { self->slideTo(self->astrologers); }};
        astrologers->onSwitchClick = {this, [](CCBStarTitle* self) { self->slideTo(self->seats); }};
        shown = Weak<StarPage>(astrologers);

        Bag->starlightPlace = Weak<Node>(StarExp);
        Bag->shardPlace = Weak<Node>(StarStone);
        Bag->seatAt = [page = seats](u32 place) { return page ? page->seatAt(place) : nullptr; };
        // The page is looked up at the tap, so the bag follows each slide without being told.
        Bag->onItemClick = {
            this, [](CCBStarTitle* self, StarBagItem* square) { self->shown->onItemClick(square); }};
    }

    void onExit() override {
        TutorialManager::getInstance()->trySkipStepAndFinish(CCBStarCalc::lesson);
        TouchLayer::onExit();
    }

    void slideTo(StarPage* page) {
        constexpr double seconds = 0.3;
        // Without this the page would be hidden by the action meant for the one that is left.
        if (page == shown) return;
        // Turning back in mid-slide must also drop the waiting call, or it would hide the page
        // that is coming back.
        Pages->stopAllActions();
        // The page to hide is taken from shown, so this has to be built before shown changes
        // below.
        Pages->runAction(
            Act::sequence({Act::easeSineOut(Act::moveTo(seconds, -page->position)),
                           Act::call(static_cast<Node*>(shown), [](Node* left) { left->visible = false; })}));
        page->visible = true;
        shown = page;
    }

    void onExchange() { addChild(CCBStarStoneExchange::create(), SubLayerManager::panelZOrder); }

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override {
        if (step != CCBStarCalc::lesson || !astrologers) return nullptr;
        // Substep 1 points at the button that draws all, any other at the close button.
        return subStep == 1 ? astrologers->getDrawAllButton() : BtnClose;
    }

    Weak<CCBStarEquip> seats;
    Weak<CCBStarCalc> astrologers;
    Weak<StarPage> shown;
};

} // namespace

CCB_PANEL(CCBStarTitle)
