/*
 * Builds what a square shows and turns a stone's record into attribute text. Each change of
 * content goes through removeItem, which clears the stone and the lock and sets up an empty
 * content node; lock and setItem then fill that node. The frame lies outside it, so hiding the
 * content for a flight leaves the frame visible. Shaking moves only the stone's button, and
 * without one does nothing.
 */
#include "Community/Star/StarBagItem.h"

#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

#include <ranges>

CCB_KIND(StarBagItem)

std::array<std::string, 2> starAttributeLines(const item& stone, u32 level) {
    // The order decides which values get the two lines. With only base_crit 3 and base_hp 50,
    // level 4 gives 12 under skill_3, then 200 under skill_4; a third value further down would get
    // no line.
    const std::pair<const char*, u32> perLevel[] = {{"skill_1", stone.addhurt},
                                                    {"skill_2", stone.reduce_hurt},
                                                    {"starcalc_14", u32(stone.base_defcrit)},
                                                    {"skill_3", u32(stone.base_crit)},
                                                    {"skill_4", stone.base_hp},
                                                    {"skill_5", u32(stone.base_inatt)},
                                                    {"skill_6", u32(stone.base_outatt)},
                                                    {"skill_7", u32(stone.base_indef)},
                                                    {"skill_8", u32(stone.base_outdef)}};
    std::array<std::string, 2> lines;
    auto line = lines.begin();
    for (const auto& [textKey, value] : perLevel) {
        if (value != 0 && line != lines.end())
            *line++ = LocalLanguage::formatLocalString(textKey, u64(value) * level);
    }
    // line now points past the last one written, so this text appears only if a line is still
    // free.
    if (stone.reduce_hurt != 0 && line != lines.end()) *line = LocalLanguage::getLocalString("skill_2_where");
    return lines;
}

std::array<std::string, 2> nextStarAttributeLines(const item& stone, u32 level) {
    std::array<std::string, 2> lines = starAttributeLines(stone, level + 1);
    // At the top level the lines worked out for level + 1 are replaced, but an empty one stays
    // empty, so no text appears for a missing attribute.
    for (std::string& line : lines)
        if (level >= LIB_FORMULA::topStarLevel && !line.empty())
            line = LocalLanguage::getLocalString("starcalc_25");
    return lines;
}

void StarBagItem::removeItem() {
    stone = {};
    locked = false;
    removeAllChildren();
    addChild(Sprite::create("public/public_frame_0.png"));
    content = addChild(Node::create());
}

void StarBagItem::lock(const std::string& text) {
    removeItem();
    // Set after removeItem, which clears it. isEmpty is then false, so a locked square does not
    // count as free.
    locked = true;
    content->addChild(Sprite::create("public/public_lock.png"));
    addCaption(text, -52, Colors::grey);
}

void StarBagItem::setItem(const star_ston_info_t& shown, bool withAttributes) {
    const star_ston_info_t copy = shown; // it may be the own one
    removeItem();
    stone = copy;
    const item* const record = GameData::getItem(stone.item_id);
    // The stone is already stored, so one without a record still counts as held though only the
    // frame is drawn.
    if (!hasStone() || !record) return;

    if (withAttributes) {
        if (Sprite* glow = content->addChild(Sprite::create(formatText("Star/light%d.png", record->quarty))))
            glow->runAction(Act::forever(Act::sequence({Act::fadeOut(1), Act::fadeIn(1)})));
        float y = 53;
        const auto lines = starAttributeLines(*record, stone.level);
        // Built from the bottom up: the second line at 53 and the first at 71, or the first at 53
        // if the second is empty.
        for (const std::string& line : lines | std::views::reverse) {
            if (line.empty()) continue;
            addCaption(line, y, Colors::lightRed)->box.width = 150;
            y += 18;
        }
    }
    if (QzButton* button = QzButton::create(formatText("item_%d.png", stone.item_id), getTouchPriority())) {
        button->onTouchEnd = {this, [](StarBagItem* self) { self->onItemClick(self); }};
        icon = content->addChild(button);
    }
    addOutlinedLabel(
        content, formatText("Lv.%d", stone.level), 15, {36, -38}, Colors::white, Anchor::bottomRight)
        ->outline.width = 2;
    addCaption(record->item_name, -52, Colors::yellow);
}

Label* StarBagItem::addCaption(const std::string& text, float y, Color color) {
    Label* const label = addOutlinedLabel(content, text, 15, {0, y}, color);
    label->box.width = 90;
    label->shrinksToFit = true;
    return label;
}

void StarBagItem::startShake() {
    if (!icon) return;
    // Starting at -5, turns of 10 and back swing it evenly between -5 and 5.
    icon->rotation = -5;
    icon->runAction(Act::forever(Act::sequence({Act::rotateBy(0.1, 10), Act::rotateBy(0.1, -10)})));
}

void StarBagItem::stopShake() {
    if (!icon) return;
    icon->stopAllActions();
    icon->rotation = 0;
}
