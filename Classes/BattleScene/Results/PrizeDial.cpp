#include "BattleScene/Results/PrizeDial.h"

#include "Controlls/CRUtils.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "engine/actions.h"

#include <ranges>

void PrizeDial::Prize::announce() const {
    if (icon) icon->grey = true;
    QzTopLayer::getInstance()->ShowSingleTip(item.item_id, item.count);
}

PrizeDial*
PrizeDial::create(std::vector<Node*> places, const std::vector<item_unit_t>& prizes, int priority) {
    auto* const dial = new PrizeDial;
    if (Node* const ring = places.front()->getParent()) ring->addChild(dial);
    for (const Node* spot : places) dial->places.push_back(spot->position);

    for (const item_unit_t& prize : prizes | std::views::take(places.size())) {
        Sprite* const icon = CommonUtility::createItemSprite(prize.item_id, int(prize.count), priority);
        dial->prizes.push_back({prize, place(dial, icon, dial->places[dial->prizes.size()])});
    }

    dial->frame = dial->addChild(Sprite::create(), 1);
    dial->frame->setPicture("public/public_bag_frame_sele.png");
    dial->frame->visible = false;
    return dial;
}

bool PrizeDial::turnTo(item_unit_t prize, int laps, const Pause& pause, Callback<const Prize&> stopped) {
    const auto found = std::ranges::find_if(prizes, [&](const Prize& one) {
        return !one.won && one.item.item_id == prize.item_id && one.item.count == prize.count;
    });
    if (found == prizes.end()) return false;
    found->won = true;

    const int index = int(found - prizes.begin()), lap = int(places.size());
    const int steps = laps * lap + (index - next + lap) % lap + 1;

    std::vector<Action*> run;
    for (int step = 0; step < steps; ++step)
        run.insert(run.end(), {Act::delay(pause(step, steps)), Act::call(this, &PrizeDial::advance)});
    run.push_back(Act::call(this, [=](PrizeDial* dial) { dial->stopAt(index, stopped); }));

    frame->stopAllActions();
    frame->setScale(1);
    frame->opacity = 255;
    runAction(Act::sequence(run));
    return true;
}

void PrizeDial::advance() {
    frame->visible = true;
    frame->position = places[next];
    next = (next + 1) % int(places.size());
}

void PrizeDial::stopAt(std::size_t index, const Callback<const Prize&>& stopped) {
    frame->runAction(CRUtils::createPulse());
    stopped(prizes[index]);
}

std::vector<item_unit_t> PrizeDial::prizesLeft() const {
    std::vector<item_unit_t> left;
    for (const Prize& prize : prizes)
        if (!prize.won) left.push_back(prize.item);
    return left;
}

std::vector<PrizeDial::Prize> PrizeDial::takeAll() {
    frame->visible = false;
    std::vector<Prize> taken;
    for (Prize& prize : prizes) {
        if (std::exchange(prize.won, true)) continue;
        taken.push_back(prize);
    }
    return taken;
}
