/*
 * Registers the fixed pictures and fight buttons by id and makes sprites from these entries. The
 * kind of an entry decides how much createUISpriteWithID does: a picture is fully placed, a button
 * gets only its image. initUIResources has to run before anything is looked up.
 */
#include "ResourcesManager/UIResources.h"

#include "Global.h"
#include "engine/sprite.h"

UIResources* UIResources::sharedInstance() {
    static auto* const instance = new UIResources;
    return instance;
}

void UIResources::purgeInstance() { sharedInstance()->entries.clear(); }

void UIResources::initUIResources() {
    insertResouceInfo(10001, "login_bkg.png", {480, 320}, Anchor::centre);

    // Read once, so a later change of width does not move the entries. At a width of 960 the
    // attack button lies at x 860.
    const float right = Global::_screen_width;
    const struct {
        u32 id;
        const char* picture;
        Point position;
        f32 scale;
        // A row without a fifth value shows the same picture when pressed.
        const char* pressed = picture;
    } buttons[] = {
        {11001, "BattleUI/left-auto.png", {90, 90}, 1},
        {11003, "BattleUI/right-auto.png", {250, 90}, 1},
        {11005, "BattleUI/attack-auto.png", {right - 100, 100}, 1},
        {11007, "BattleUI/jump-auto.png", {right - 78, 260}, 0.9f},
        {11011, "BattleUI/rush-auto.png", {right - 215, 212}, 0.85f},
        {11009, "BattleUI/skill-null-auto.png", {right - 255, 82}, 1, "BattleUI/skill-null-hover.png"},
        {11013, "BattleUI/skill-null-auto.png", {right - 385, 82}, 1, "BattleUI/skill-null-hover.png"},
    };
    constexpr auto kind = kUIResourceType::battleButton;
    // Each row takes two ids, such as 11001 for the button and 11002 for its pressed picture, so
    // the id after a row's own must stay free. The pressed entry has no position of its own.
    for (const auto& [id, picture, position, scale, pressed] : buttons) {
        entries.add(id, {id, picture, position, Anchor::centre, scale, kind});
        entries.add(id + 1, {id + 1, pressed, {}, Anchor::centre, scale, kind});
    }
}

void UIResources::insertResouceInfo(u32 id, const std::string& file, Point position, Point anchor) {
    entries.add(id, {id, file, position, anchor});
}

const UIResourceInfo_t* UIResources::getUIResourceWithID(u32 id) const {
    const UIResourceInfo_t* entry = entries.find(id);
    // A miss is logged only once the table has entries; before that it is silent.
    if (!entry && !entries.empty()) logLine("can not find resource ID");
    return entry;
}

Sprite* UIResources::createUISpriteWithID(u32 id) const {
    const UIResourceInfo_t* entry = getUIResourceWithID(id);
    Sprite* sprite = entry ? Sprite::create(entry->file) : nullptr;
    // For a button the caller has to set position, anchor and scale, which it can read from the
    // entry.
    if (sprite && entry->kind == kUIResourceType::picture) {
        sprite->position = entry->position;
        sprite->anchor = entry->anchor;
        sprite->setScale(entry->scale);
        sprite->flipX = entry->flipX;
        sprite->flipY = entry->flipY;
    }
    return sprite;
}
