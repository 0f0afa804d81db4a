/*
 * Drawing and arithmetic for the flying sword, kept free of state. The figures come from the
 * shared formulas as arrays indexed by attribute, which swordRows turns into rows. The drawing
 * functions empty their holder first, so they can be called again and again on the same node.
 */
#include "Community/FlySword/SwordViews.h"

#include "Community/Control/SkillHero.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"

AttrArray swordAttributes(u32 level, u32 stars, u32 strengthenLevel) {
    AttrArray attrs{};
    LIB_FORMULA::get_fly_sword_attrs(level, stars, strengthenLevel, attrs);
    return attrs;
}

std::vector<AttributeRows::Row> swordRows(const AttrArray& values, const AttrArray& plus) {
    std::vector<AttributeRows::Row> rows;
    for (const u32 kind : allAttributes) rows.push_back({kind, values[kind], gainText(plus[kind])});
    return rows;
}

AttrArray gainFromTo(const AttrArray& before, const AttrArray& after) {
    AttrArray gain{};
    // Capped so that the unsigned difference cannot wrap: from 30 to 50 gives 20, from 50 to 30
    // gives 0.
    for (const u32 kind : allAttributes) gain[kind] = after[kind] - std::min(after[kind], before[kind]);
    return gain;
}

void showSword(Node* holder, u32 level) {
    holder->removeAllChildren();
    if (Sprite* const sword = place(holder, EffectResource::spriteWithSwordEffect(int(level)), {}))
        sword->setScale(2);
}

void showSwordRider(Node* holder, u32 level) {
    // This has to come first, as it clears the holder and would take the rider away too.
    showSword(holder, level);
    if (SkillHero* const rider =
            holder->addChild(SkillHero::create(UserData::sharedInstance()->hero->roleId)))
        rider->playstand();
}

void setNodeStar(Node* holder, u32 stars, u32 level) {
    constexpr float step = 30;
    const u32 places = LIB_FORMULA::getSowrdMaxLevel(level);
    holder->removeAllChildren();
    for (u32 index = 0; index < places; ++index) {
        Sprite* const star = Sprite::create(index < stars ? "public/star.png" : "public/star_empty.png");
        // Centres the row on the holder: five places stand at -60, -30, 0, 30 and 60. The casts
        // come before the subtraction, which in unsigned numbers would wrap for the left half.
        if (place(holder, star, {(float(index) - float(places - 1) / 2) * step, 0})) star->setScale(0.85f);
    }
}
