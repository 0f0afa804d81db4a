/*
 * Makes the follower's figure from a card and lets him trail the hero. The card leads to the
 * partner's record and that to the unit, and a gap anywhere in this chain gives null. After that,
 * updatePartner moves him a step at a time towards the position it is given.
 */
#include "Community/CmtLayer/CmtPartner.h"

#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/QualityColors.h"

CmtPartner* CmtPartner::create(unsigned cardId, Point position) {
    const item* const card = GameData::getItem(cardId);
    const PartnerConf_t* const conf = card ? GameData::getPartnerConf(card->partnerID) : nullptr;
    const UnitResource_t* const unit = conf ? loadUnit(conf->resourceID) : nullptr;
    if (!unit) return nullptr;

    auto* const partner = new CmtPartner(*unit);
    partner->position = position;
    partner->playstand();

    // The card is surely there at this point, since without it there would be no unit.
    const FollowerLabelColors colors = followerQualityColors(card->quarty);
    Label* const name = addLabel(partner, card->item_name, 18, {0, partner->getHeight() + 22}, colors.text);
    name->outline = {2, Rgba::of(colors.outline)};
    keepReadable(name);
    return partner;
}

void CmtPartner::updatePartner(Point heroPosition, float seconds) {
    constexpr float nearest = 120;

    const Point way = heroPosition - position;
    // He walks only what exceeds 120 points. At 600 points a second and a frame of 1/60 s a step
    // is 10, but with the hero 125 away it is cut to 5, so he never comes too near. An excess of
    // up to 1 counts as arrived, which keeps him from switching between poses over tiny distances.
    if (const float lag = way.length() - nearest; lag > 1) {
        setFlipX(way.x < 0);
        stepTowards(heroPosition, std::min(speed * seconds, lag));
        playrun();
    } else {
        playstand();
    }
    if (depthAt(position.y) != getZOrder()) setZOrder(depthAt(position.y));
}
