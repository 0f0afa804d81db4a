/*
 * Shows the prestige and price of each place, then asks the server who stands there. The reply
 * fills in names, figures and buttons. A press sends the place read from the button's tag, and its
 * reply marks that place as done; once no button is left visible, the arena is told.
 */
#include "Community/Arena/CCBWorShipLayer.h"

#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/ArenaRules.h"
#include "Utility/ForeignText.h"
#include "Utility/FormatText.h"

CCB_PANEL(CCBWorShipLayer);

void CCBWorShipLayer::loadLayer() {
    touch(-30, -35);
    node_item_info->loadView({ItemId::silver, ItemId::gold, ItemId::prestige}, getPrority(), false);
    for (int place = 1; const ArenaRules::Worship& terms : ArenaRules::worships) {
        LblPrestige[place]->text = std::to_string(terms.prestige);
        // The greater of the two amounts is shown as the price. place moves on here, after its
        // last use in the round.
        LblPrice[place++]->text = std::to_string(std::max(terms.gold, terms.silver));
    }
    OnlineManager::sharedManager()->userGetWorshipInfo();
}

void CCBWorShipLayer::showPodium(const cli_user_get_worship_info_out* state) {
    if (!state) return;
    for (int place = 1; place <= Figure.size(); ++place) {
        const user_arena_rank_info_t& hero = state->players[place - 1];
        LblName[place]->text = fitToShow(hero.nick);
        Figure[place]->setPicture(
            formatText("CCBLoginResource/role_%d_normal.png", knownRole(hero.head_icon)));
        // An empty place hides its figure and disables its button.
        Figure[place]->visible = btnWorship[place]->enabled = hero.user_id != 0;
        // Place 1 is the lowest bit: flags 5 mean the first and third are done.
        markWorshipped(place, state->worship_flags >> (place - 1) & 1);
    }
}

// The reply's handler takes the price and gives the prestige.
void CCBWorShipLayer::onWorShip(Node* button) {
    const int place = button->tag;
    const auto done = [place](CCBWorShipLayer* popup) {
        popup->markWorshipped(place, true);
        if (std::ranges::none_of(popup->btnWorship, [](const Node* one) { return one->visible; }))
            popup->onAllWorshipped();
    };
    worshipping.send([&] { return OnlineManager::sharedManager()->userWorshipTop(place); }, {this, done});
}

void CCBWorShipLayer::markWorshipped(int place, bool done) {
    btnWorship[place]->visible = !done;
    LblDone[place]->visible = done;
}
