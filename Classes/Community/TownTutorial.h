// The town's side of the tutorial. It announces a function that has opened, flies its icon into the bar,
// points at its button, and has the player put on what he was given.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "Network/Commands.h"
#include "Network/Messages/Bag.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "engine/node.h"
#include "engine/notifications.h"

#include <optional>

class CommunityLayer;
struct TutorialConfig_t;

class TownTutorial : public Node, public TutorialUIDelegate {
public:
    static TownTutorial* create(CommunityLayer* town) { return new TownTutorial(town); }

    void start(); // once it is the town's child

    void onCheckTutorial(int step, int subStep) override;
    void onShowTutorial(int step, int subStep) override;
    void onConfirmTutorial(int step, int subStep) override;

private:
    explicit TownTutorial(CommunityLayer* town) : TutorialUIDelegate(TutorialUI::town), town(town) {}

    void dropAbandonedStep();
    bool isBagOnItsWay(const TutorialConfig_t& conf);
    void onBag() { awaitsBag = false; }
    void onRefused(const Refusal* refusal);
    bool isPointless(const TutorialConfig_t& conf) const;
    void flyEffect(const TutorialConfig_t& conf, int subStep);
    void addTutorialEffect(const TutorialConfig_t& conf, int subStep);
    void pointButton(const TutorialConfig_t& conf, int subStep);
    void giveDotBack();
    Node* getButtonByFunc(int funcId);

    void offerLevelGift(const cli_user_get_item_list_count_out* counts);
    void showNextExchange();
    void swapComplete(const Payload& news);

    CommunityLayer* const town; // its parent
    Weak<Node> flyingIcon;
    kUIMenuTag menuWithoutDot{}; // the hand has taken its place
    int bagAskedFor = 0;         // the step
    bool awaitsBag = false;

    Observer bags{"BAGCHANGE_NOTE", this, &TownTutorial::onBag};
    Observer refusals{"REFUSED_NOTE", this, &TownTutorial::onRefused};
    Observer giftCounts{"GET_GIFT_BOX_COUNT_NOTE", this, &TownTutorial::offerLevelGift};
    std::optional<Observer> exchanges;
};
