// The farm: nine plots in a field that scrolls sideways. The player picks a seed in the warehouse, plants it,
// and comes back for silver, qi or power. The replies' handlers take every price and credit every harvest.

#include "Community/Control/CountdownLabel.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Farmland/WareHouse.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Villa.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ParticleResource.h"
#include "Rules/CostFormulas.h"
#include "Rules/FarmRules.h"
#include "TimerManager.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/log.h"
#include "engine/particles.h"

#include <ranges>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

const item* seedOf(u32 itemId) { return Farm::isSeed(itemId) ? GameData::getItem(itemId) : nullptr; }

// Of three keys, that of the seed's crop, with the amount that it brings.
std::string yieldText(const item& seed, const char* silver, const char* nerve, const char* power) {
    const u32 crop = Farm::harvestOf(seed.item_type);
    return formatLocalString(crop == ItemId::silver  ? silver
                             : crop == ItemId::nerve ? nerve
                                                     : power,
                             seed.effect);
}

void bob(Node* node) {
    node->runAction(Act::forever(Act::sequence({Act::moveBy(0.5, {0, 5}), Act::moveBy(0.5, {0, -5})})));
}

// One plot of the field, whose status decides which parts are seen. loadData and setPlotStatus
// handle the plant and its countdown, while setNoOper only switches a bare plot between empty and
// toBeSown. It asks nothing of the server itself: taps go out through onPress and onSpeed.
class VegetablePlot : public LayoutPanel<VegetablePlot, Node> {
public:
    static constexpr auto layoutFile = "village/VegetablePlot.ccbi";

    // The order counts: a status below growing has no plant, and growing and ripe show one.
    // toBeSown is an empty plot while a seed is chosen.
    enum Status { closed = 2, empty, toBeSown, growing, ripe };

    Callback<VegetablePlot*> onPress, onSpeed;

    u32 getPlotID() const { return plotId; }
    u32 getPlantID() const { return plantId; }
    Status getStatus() const { return status; }
    int secondsLeft() const { return int(LblTime->secondsLeft()); }

    void setPlotID(u32 id) {
        plotId = id;
        LblLevel->setText(
            formatLocalString("VegetablePlot_tip_6", LIB_FORMULA::get_expand_land_open_level(id)));
    }

    // The plant must be set before setPlotStatus, which draws it. A planted plot with 90 seconds
    // left starts its countdown and grows, with 0 left it is ripe, and plant 0 means a bare plot.
    // The bare plot becomes empty even while a seed is chosen, so the layer calls
    // setPlotTutorialStatus afterwards to offer it again.
    void loadData(const villa_land_info_t& land) {
        plantId = land.plant_id;
        if (plantId != 0 && !seedOf(plantId)) logLine("plant res error.");
        if (land.seconds_left > 0) LblTime->start(land.seconds_left, {this, &VegetablePlot::overTimer});
        setPlotStatus(plantId == 0 ? empty : land.seconds_left > 0 ? growing : ripe);
    }

    void setPlotStatus(Status next) {
        if (std::exchange(status, next) == next) return;
        if (status != growing) LblTime->stop();
        // Cleared before showPlant, which would otherwise draw the old plant again on a harvested
        // plot.
        if (status < growing) plantId = 0;
        showPlant();
        showParts();
        appearAni = true; // the state in which the window finds it is simply there
    }

    // While a seed is chosen, a plot shows only whether it could take it.
    void setNoOper(bool seedChosen) {
        noOper = seedChosen;
        // Sets the status directly, since a bare plot has no plant or countdown to renew. Closed,
        // growing and ripe plots keep theirs.
        if (status == empty || status == toBeSown) status = seedChosen ? toBeSown : empty;
        showParts();
    }

private:
    CCB_NODES(QzButton, Plant, SowTip, HarvestTip, BtnSpeed)
    CCB_NODES(Node, Sign, SpeedView)
    CCB_NODES(Label, LblState, LblName)
    CCB_NODES(ColorLabelTTF, LblLevel, LblHarvest)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_SELECTORS(onTap, onSpeedClick)

    void loadLayer() override {
        bob(SowTip);
        bob(HarvestTip);
        BtnSpeed->setTouchRect({-105, 0, 155, 50}); // with the countdown beside it
        showParts();
    }

    void showParts() {
        Sign->visible = status == closed;
        LblState->text = status == empty      ? getLocalString("farm_press_to_sow")
                         : status == toBeSown ? getLocalString("farm_sow_here")
                                              : "";
        SowTip->visible = status == toBeSown;
        Plant->visible = LblName->visible = status >= growing;
        SpeedView->visible = status == growing && !noOper;
        HarvestTip->visible = status == ripe && !noOper;
        LblHarvest->visible = status >= growing && !noOper;
        LblHarvest->position.y = status == ripe ? 335 : 275;
    }

    void showPlant() {
        // An action still running would go on changing the scale that is set below, and the ripe
        // effect is a child that must go with the old plant.
        Plant->stopAllActions();
        Plant->removeAllChildren();
        Plant->setScale(1);
        const item* const seed = seedOf(plantId);
        if (!seed) return;

        // The grades of one seed share a picture: an id of grade 2 less 2 gives the id of grade 0,
        // by which the file is named.
        const u32 picture = plantId - Farm::gradeOf(plantId);
        Plant->setButtonBgImage(
            formatText(status == ripe ? "village/plant_%d.png" : "village/plant_%d_small.png", picture));
        showItemName(LblName, plantId);
        LblHarvest->setText(
            yieldText(*seed, "VegetablePlot_tip_3", "VegetablePlot_tip_4", "VegetablePlot_tip_5"));
        LblHarvest->setStroke(Colors::black, 2);

        if (appearAni) {
            Plant->setScale(0.1f);
            Plant->runAction(Act::easeSineInOut(Act::sequence({Act::scaleTo(0.3, 1.1f),
                                                               Act::scaleTo(0.1, 0.95f),
                                                               Act::scaleTo(0.6, 1.05f),
                                                               Act::scaleTo(0.4, 1)})));
        }
        if (status == ripe) {
            Plant->addChild(ParticleResource::createPlantEffect({Plant->getContentSize().width / 2, 20}));
        } else {
            Action* const sway = Act::sequence({Act::scaleTo(1.2, 1, 1.1f), Act::scaleTo(1.2, 1, 1)});
            // Growing in takes 0.3 + 0.1 + 0.6 + 0.4 = 1.4 seconds. The sway waits 2.4, since both
            // change the scale and would disturb each other if they ran together.
            Plant->runAction(Act::sequence({Act::delay(appearAni ? 2.4 : 0), Act::forever(sway)}));
        }
    }

    void overTimer() { setPlotStatus(ripe); }
    void onTap() { onPress(this); }
    void onSpeedClick() { onSpeed(this); }

    u32 plotId = 0, plantId = 0;
    Status status = closed;
    bool appearAni = false, noOper = false;
};

// The bubble that tells of a seed or a plant.
class PlantTips : public LayoutPanel<PlantTips, Node> {
public:
    static constexpr auto layoutFile = "village/PlantTips.ccbi";

    // An id that is no seed hides the bubble. The count is 0 for a plant in a plot, which also
    // keeps the combine button away.
    void setPlantInfo(u32 seedId, int count) {
        const item* const seed = seedOf(seedId);
        visible = seed != nullptr;
        if (!seed) return;
        shown = {int(seedId), count};
        Icon->setItem(seedId, 0);
        showItemName(LblName, seedId);
        // The last grade has nothing above it to combine into: with, say, 4 grades, 0 to 3, grade
        // 3 gets no button.
        BtnCombine->visible = count > 0 && Farm::gradeOf(seedId) + 1 < Farm::grades;
        // last_val is in seconds, so 5400 reads as 90 minutes.
        LblTime->setText(formatLocalString("str_seed_mature_time",
                                           formatLocalString("str_x_minutes", seed->last_val / 60)));
        LblYield->setText(formatLocalString(
            "str_seed_mature_get", yieldText(*seed, "str_x_silver", "str_x_zhenqi", "str_x_neigong")));
    }

private:
    CCB_NODES(ItemView, Icon)
    CCB_NODES(Label, LblName)
    CCB_NODES(ColorLabelTTF, LblTime, LblYield)
    CCB_NODES(ControlButton, BtnCombine)
    CCB_SELECTORS(onSythesisClick)

    void onSythesisClick() {
        visible = false;
        post("SHOW_SYTHESIS_VIEW_NOTE", shown);
    }

    std::vector<int> shown; // the seed, and how many the player has
};

// Runs the farm: chosenSeed decides whether a tap sows or does something else, and requests go out
// through online. The replies come back as the observed notes, whose refresh methods bring them
// into the plots and the warehouse. setPlotTutorialStatus brings plots, warehouse, bubble and
// popup in line with the chosen seed, so a handler that empties or fills a plot calls it
// afterwards.
class FarmlandLayer : public LayoutPanel<FarmlandLayer>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "village/FarmlandLayer.ccbi";

    FarmlandLayer() : TutorialUIDelegate(1014) {}

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& info) override {
        if (step != lesson) return nullptr;
        if (subStep == chooseSeed) {
            // Until the data has come nothing is pointed at and nothing skipped, because an
            // unloaded warehouse looks empty too. The first slot holds the finest seed.
            if (loaded && wareHouse->isEmpty()) skipSubStep();
            else if (loaded) return wareHouse->getItem(0);
        } else if (subStep == sow) {
            info = {.dy = -100, .scale = 0.6f};
            if (plots.front()->getStatus() == VegetablePlot::toBeSown) return plots.front();
            skipSubStep();
        } else {
            return BtnLeave;
        }
        return nullptr;
    }

private:
    static constexpr int lesson = 56, chooseSeed = 1, sow = 2;
    static constexpr int ownPriority = -22, plotPriority = -23, buttonPriority = -25;

    CCB_NODES(ListBox, Field)
    CCB_NODES(Node, TipPlace, WareHouseButton)
    CCB_NODES(ControlButton, BtnLeave)
    CCB_SELECTORS(onCloseClick, onOpenWareHouseClick)
    CCB_OBSERVE("GET_VILLA_INFO_NOTE", loadFarmLandData)
    CCB_OBSERVE("PLANT_SUCCESS_NOTE", refreshPlantSuccess)
    CCB_OBSERVE("PLANT_HAVEST_NOTE", refreshPlantHavest)
    CCB_OBSERVE("SPEED_PLANT_NOTE", refreshSpeedPlant)
    CCB_OBSERVE("LAND_EXPAND_SUCCESS_NOTE", refreshRelaimSuccess)
    CCB_OBSERVE_ON_STAGE("SHOW_SYTHESIS_VIEW_NOTE", showSythesisView)
    CCB_OBSERVE("RESET_FARMLAND_STATUS_NOTE", onResetFarmlandStatus)
    CCB_RENEW(online.userGetVillaInfo(UserData::sharedInstance()->userId))

    void loadLayer() override {
        plantTips = place(TipPlace, PlantTips::create(), {}, Anchor::top);
        plantTips->visible = false;
        touch(ownPriority, buttonPriority);
        bob(WareHouseButton);
        layOutField();

        wareHouse = addChild(WareHouse::create());
        wareHouse->onChoose = {this, &FarmlandLayer::setPlotTutorialStatus};
    }

    void layOutField() {
        Node* const field = Node::create();
        field->setContentSize({1960, getContentSize().height});
        if (Sprite* ground = place(field, Sprite::create("village/farmland_bg.jpg"), {}, Anchor::bottomLeft))
            ground->setScale(field->getContentSize().height / ground->getContentSize().height);
        for (u32 index = 0; index < Farm::plotCount; ++index) {
            VegetablePlot* const plot = plots.emplace_back(field->addChild(VegetablePlot::create()));
            // Plot 1 stands at 220 and plot 9 at 220 + 180 * 8 = 1660, within the field's 1960.
            // Ids start at 1, which plotOf takes into account.
            plot->position = {220.f + 180 * index, 110};
            plot->setPlotID(index + 1);
            plot->onPress = {this, &FarmlandLayer::onPlotClick};
            plot->onSpeed = {this, &FarmlandLayer::onSpeedClick};
        }
        Field->setButtonPriority(plotPriority);
        // The whole field is one cell, so it scrolls as one piece.
        Field->setCells({field});
    }

    void loadFarmLandData(const cli_user_get_villa_info_out* villa) {
        if (!villa) return;
        // More land than there are plots is cut off. The lands are loaded first; open plots that
        // they leave out are still closed afterwards and become empty in the second loop.
        openPlots = std::min(villa->land_count, Farm::plotCount);
        for (const villa_land_info_t& land : villa->lands) {
            if (land.land_id > openPlots) logLine("Server Error: land ID error.");
            if (VegetablePlot* const plot = plotOf(land.land_id)) plot->loadData(land);
        }
        for (VegetablePlot* plot : plots | std::views::take(openPlots))
            if (plot->getStatus() == VegetablePlot::closed) plot->setPlotStatus(VegetablePlot::empty);

        // The counts must be there before setPlotTutorialStatus asks for them. Later replies renew
        // the choice, since loadData has turned bare plots back to empty; the first one opens the
        // warehouse and starts the lesson after 0.5 seconds, as long as the slide takes.
        wareHouse->refresh(villa->items);
        if (loaded) return hasChosen() ? setPlotTutorialStatus(chosenSeed) : beginLesson();
        wareHouse->openWareHouse(true);
        runAction(Act::sequence({Act::delay(0.5), Act::call(this, &FarmlandLayer::beginLesson)}));
    }

    // The hand waits until the warehouse has slid in.
    void beginLesson() {
        loaded = true;
        if (TutorialManager::getInstance()->isCurTutorial(lesson, chooseSeed, true))
            onShowTutorial(lesson, chooseSeed);
    }

    static void skipSubStep() {
        TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
    }

    // Seeds

    void onOpenWareHouseClick() { wareHouse->openWareHouse(true); }
    void onResetFarmlandStatus() { setPlotTutorialStatus(WareHouse::noSeed); }

    void setPlotTutorialStatus(u32 seedId) {
        // Only another seed drops the waiting taps. Calling this again with the same one, as after
        // a sowing, keeps them.
        if (std::exchange(chosenSeed, seedId) != seedId) tapped.clear();
        wareHouse->mark(seedId);
        for (VegetablePlot* plot : plots) plot->setNoOper(hasChosen());
        // The finest grade cannot be combined, so choosing it closes the popup as well. popup is
        // tested again on the next line because it may just have gone; then the bubble takes over.
        if (popup && (!hasChosen() || Farm::gradeOf(seedId) + 1 == Farm::grades)) popup->removeFromParent();
        if (popup) popup->loadView(seedId, wareHouse->getCount(seedId));
        else plantTips->setPlantInfo(seedId, wareHouse->getCount(seedId));
        if (hasChosen()) TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, chooseSeed, true);
    }

    // Beside the warehouse, whose seeds can still be chosen.
    void showSythesisView(const std::vector<int>* seedAndCount) {
        if (!seedAndCount || seedAndCount->size() != 2) return;
        popup = addChild(CCBSeedSythesisLayer::create(), 1);
        if (!popup) return;
        popup->position.x = 70;
        // Counted from the popup's own 70, the backdrop comes to 70 + width - 70, which is the
        // warehouse's width, so the seeds stay uncovered.
        popup->getChildByTag(GrayLayer::backdropTag)->position.x = wareHouse->getContentSize().width - 70;
        popup->setTouchPriority(wareHouse->getTouchPriority()); // which is asked first
        popup->loadView(seedAndCount->front(), seedAndCount->back());
    }

    // Plots

    // The server sows and harvests one plot after the other. Those that he taps meanwhile wait for their
    // turn.
    bool canBeWorked(const VegetablePlot* plot) const {
        // With a seed chosen only bare plots can be worked, without one only ripe ones, so a
        // change of the choice makes waiting taps void.
        return plot->getStatus() == (hasChosen() ? VegetablePlot::toBeSown : VegetablePlot::ripe);
    }
    bool isWorking() const { return planting.isWaiting() || harvesting.isWaiting(); }

    void workOn() {
        // The list is emptied before the loop, because onPlotClick fills it again. With A, B and C
        // waiting, A is sent and B and C go back into the list until its reply; plots that can no
        // longer be worked are dropped.
        for (VegetablePlot* plot : std::exchange(tapped, {}))
            if (canBeWorked(plot)) onPlotClick(plot);
    }
    void forgetTapped() { tapped.clear(); }

    void onPlotClick(VegetablePlot* plot) {
        // Only taps that sow or harvest wait. The others go on, so a growing plot shows its bubble
        // even during a request.
        if (isWorking() && canBeWorked(plot)) return tapped.push_back(plot);
        const Unasked work; // no mark comes between his taps
        if (plot->getStatus() == VegetablePlot::toBeSown) return onPlantClick(plot);
        if (hasChosen()) return;
        switch (plot->getStatus()) {
        case VegetablePlot::closed:
            return onRelaimClick(plot->getPlotID());
        case VegetablePlot::growing:
            return plantTips->setPlantInfo(plot->getPlantID(), 0);
        case VegetablePlot::ripe:
            harvesting.send([&] { return online.userHavestPlant(plot->getPlantID(), plot->getPlotID()); },
                            {this, &FarmlandLayer::workOn},
                            {this, &FarmlandLayer::forgetTapped});
            return;
        default:
            return wareHouse->openWareHouse(true);
        }
    }

    void onPlantClick(VegetablePlot* plot) {
        if (wareHouse->getCount(chosenSeed) == 0) overlay.ShowTip(getLocalString("str_lack_seed"));
        else
            planting.send([&] { return online.userPlant(chosenSeed, plot->getPlotID()); },
                          {this, &FarmlandLayer::workOn},
                          {this, &FarmlandLayer::forgetTapped});
        // Finishes the sub-step for a lack of seeds too, so the lesson does not wait for a sowing.
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, sow, true);
    }

    void refreshPlantSuccess(const cli_user_plant_out* reply) {
        VegetablePlot* const plot = reply ? plotOf(reply->land_id) : nullptr;
        if (!plot) return;
        // The order matters. loadData makes the plot growing before hasPlot looks for bare ones,
        // and useItem ends the choice itself when the last seed is gone. With 2 seeds and 3 bare
        // plots, the first reply leaves the seed chosen; the second brings the count to 0, the
        // last plot turns back to empty, and nothing is left to sow.
        plot->loadData({reply->land_id, reply->plant_id, reply->seconds_left});
        wareHouse->useItem(reply->plant_id);
        const bool goesOn = popup || hasPlot(VegetablePlot::toBeSown); // with that seed
        setPlotTutorialStatus(goesOn ? chosenSeed : WareHouse::noSeed);
    }

    void onSpeedClick(VegetablePlot* plot) {
        if (hasChosen()) return;
        // The price that he agrees to is kept and sent, not worked out again later.
        const u32 price = Farm::ripeningGold(plot->getPlantID());
        ask(formatLocalString("str_ripening_confirm", price),
            {this, [plot, price](FarmlandLayer* self) { self->onConfirmSpeed(plot, price); }});
    }

    void onConfirmSpeed(VegetablePlot* plot, u32 price) {
        if (plot->getStatus() != VegetablePlot::growing) return; // it has ripened while he thought it over
        if (checkPrice({ItemId::gold, price}, "str_lack_gold_to_ripening"))
            online.userSpeedPlant(plot->getPlantID(), plot->getPlotID(), price);
    }

    void refreshSpeedPlant(const int* landId) {
        if (VegetablePlot* const plot = landId ? plotOf(*landId) : nullptr)
            plot->setPlotStatus(VegetablePlot::ripe);
    }

    void refreshPlantHavest(const cli_user_havest_plant_out* reply) {
        VegetablePlot* const plot = reply ? plotOf(reply->land_id) : nullptr;
        if (!plot) return;
        overlay.ShowSingleTip(reply->gain_kind, reply->amount);
        // Emptied first, because setPlotTutorialStatus turns only an empty plot into one to be
        // sown.
        plot->setPlotStatus(VegetablePlot::empty);
        setPlotTutorialStatus(chosenSeed); // he may have chosen one meanwhile
    }

    void onRelaimClick(u32 plotId) {
        // Level first, then order: with 3 plots open, plot 4 can be bought and plot 5 gets the
        // second tip even at the right level.
        if (i64(UserData::sharedInstance()->hero->getLV()) < LIB_FORMULA::get_expand_land_open_level(plotId))
            return overlay.ShowTip(getLocalString("str_get_land_tip1"));
        if (plotId != openPlots + 1) return overlay.ShowTip(getLocalString("str_get_land_tip2"));
        ask(formatLocalString("str_buy_land_confirm", LIB_FORMULA::get_expand_land_cost_yxb(plotId)),
            {this, [plotId](FarmlandLayer* self) { self->onConfirmRelaim(plotId); }});
    }

    void onConfirmRelaim(u32 plotId) {
        const u32 price = LIB_FORMULA::get_expand_land_cost_yxb(plotId);
        // The order is checked once more, as openPlots may have grown while the question was open.
        if (checkPrice({ItemId::silver, price}, "str_lack_money_to_get_land") && plotId == openPlots + 1)
            online.userExpandLand(plotId);
    }

    void refreshRelaimSuccess(const int* landId) {
        VegetablePlot* const plot = landId ? plotOf(*landId) : nullptr;
        if (!plot) return;
        ++openPlots;
        plot->setPlotStatus(VegetablePlot::empty);
    }

    // Leaving

    void onCloseClick() {
        TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
        const Unasked renewal;
        // A reply still on its way can change what grows or is ripe after onExit has set the
        // timers.
        if (isWorking()) online.userGetVillaInfo(UserData::sharedInstance()->userId); // for the town's clock
        removeFromParent();
    }

    void onExit() override {
        TimerManager& timers = *TimerManager::getInstance();
        timers.setHasHarvest(hasPlot(VegetablePlot::ripe));
        // The reset has to come before the loop, or it would undo what the growing plots set. The
        // note goes out after both, when the timers already have the new state.
        timers.setFarmlandTimer(0); // what it waited for may have been ripened and harvested
        for (const VegetablePlot* plot : plots)
            if (plot->getStatus() == VegetablePlot::growing) timers.setFarmlandTimer(plot->secondsLeft());
        post("HAS_DAILY_NOTE");
        LayoutPanel::onExit();
    }

    void ask(const std::string& question, QzTopLayer::Answer agreed) {
        overlay.showOKCancelMsgBox(question, Align::centre, {}, {}, {}, std::move(agreed));
    }

    bool hasChosen() const { return chosenSeed != WareHouse::noSeed; }
    bool hasPlot(VegetablePlot::Status status) const {
        return std::ranges::count(plots, status, &VegetablePlot::getStatus) > 0;
    }
    VegetablePlot* plotOf(u32 landId) const {
        // Ids start at 1. For 0 the unsigned subtraction wraps to 4294967295, which is out of
        // range like any id that is too high, so the result is null.
        return landId - 1 < plots.size() ? plots[landId - 1] : nullptr;
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    QzTopLayer& overlay = *QzTopLayer::getInstance();
    std::vector<VegetablePlot*> plots;
    std::vector<VegetablePlot*> tapped; // while another is being worked
    WareHouse* wareHouse = nullptr;
    PlantTips* plantTips = nullptr;
    Weak<CCBSeedSythesisLayer> popup;
    u32 openPlots = 0;
    u32 chosenSeed = WareHouse::noSeed;
    bool loaded = false;
    PendingRequest planting{Cmd::plant, "PLANT_SUCCESS_NOTE"}, harvesting{Cmd::harvest, "PLANT_HAVEST_NOTE"};
};

} // namespace

CCB_PANEL(FarmlandLayer)
