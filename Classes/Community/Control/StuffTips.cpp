/*
 * Fills the tip of an item and carries out its buttons. Filling looks up the item's record and
 * recipe, then adds buttons and rows from the bottom up and the header last. The buttons depend on
 * whether a role was given, as the bag does, or an action of the opener. The handlers work on the
 * record, recipe and stack kept from the filling. Those that open another panel also close the
 * tip, while use() sends a request and leaves it open until swapComplete() has shown the gains.
 */
#include "Community/Control/StuffTips.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/SmithyPanel.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/GoodsUseMessageBox.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Network/SwapResult.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;
using Page = RoutedPanel::Page;

namespace {

// One id, or all from the first to the last.
struct Ids {
    // Both ends belong to the range: {10010, 10012} has three ids, and {10004} just the one.
    u32 first, last = first;
    constexpr bool has(u32 id) const { return id >= first && id <= last; }
};

bool isAmong(u32 id, std::span<const Ids> all) {
    return std::ranges::any_of(all, [id](Ids ids) { return ids.has(id); });
}

constexpr Ids drawTokens{10005, 10006}, levelBundles{10104, 10109}, whetstones{21001, 21002};
constexpr Ids lesserShards{21101, 21102};
constexpr u32 riverBundle = 10106;
constexpr u32 bestShard = 21103;

constexpr Ids chests[] = {{10091}, {10093}, {10095}, {10097}}; // the next id is the key
constexpr Ids energyFood[] = {{10003}, {10010, 10012}};
// For these the player is asked how many to use. Others are used one at a time.
constexpr Ids usedInBulk[] = {{10002, 10003}, {10010, 10019}, {10031, 10046}, {10110, 10111}, {11001, 11018}};
// Using these skips the check for free cells in use().
constexpr Ids needNoCell[] = {{11012, 11015}, {11017}};
// Items with these ids occupy cells of the bag. The ranges serve to count the cells that outputs
// need, and to decide whether a sale price is mentioned.
constexpr Ids takeCells[] = {{10000, 49999}, {70000, 79999}};

constexpr int buttonPriority = -125;

// What is not used in the bag, and the panel in which it is.
struct PlaceOfUse {
    Ids ids;
    kUIMenuTag panel;
    std::optional<Page> page;
};
// The first entry that has the id is taken. No two ranges overlap, so their order does not matter;
// a new range that overlaps one would change that. Without a page the panel is opened and not
// turned.
constexpr PlaceOfUse placesOfUse[] = {
    {{10004}, MenuTag::eventBoard, Page::prayer},
    {{10055, 10058}, MenuTag::wantedTasks, {}},
    {{10082}, MenuTag::smithy, Page::combine},
    {{20001, 20009}, MenuTag::smithy, Page::refine},
    {{20101, 20104}, MenuTag::followers, {}},
    {{30000, 39999}, MenuTag::smithy, Page::upgrade},
};

const PlaceOfUse* placeOfUse(u32 itemId) {
    const auto found = std::ranges::find_if(placesOfUse, [=](auto& place) { return place.ids.has(itemId); });
    return found == std::end(placesOfUse) ? nullptr : found;
}

bool isOf(const item& record, ItemClass itemClass, Ids types) {
    return record.itemClass() == itemClass && types.has(record.item_type);
}
bool isSeed(const item& record) { return isOf(record, ItemClass::consumable, {305, 307}); }
bool isPartnerPill(const item& record) { return isOf(record, ItemClass::consumable, {204}); }
bool isGem(const item& record) { return isOf(record, ItemClass::gem, {101, 110}); }
bool isPattern(const item& record) { return record.itemClass() == ItemClass::material; }

// A seed's effect is its yield, whichever recipe may have that number.
const SwapItem_t* recipeOf(const item& record) {
    const bool hasOne = record.itemClass() == ItemClass::consumable && !isSeed(record);
    return hasOne ? GameData::getSwapItem(record.effect) : nullptr;
}

// The upgrade is listed under the number one below the pattern's effect: an effect of 5 finds
// entry 4. Null for anything that is not a pattern, which is how the callers tell whether to add
// their rows.
const EquipUpgradeConf_t* upgradeOf(const item& record) {
    return isPattern(record) ? GameData::getEquipmentUpgradeConf(record.effect - 1) : nullptr;
}

// Empty for an unknown id, so that texts can be put together without a check.
std::string nameOf(u32 itemId) {
    const item* const record = GameData::getItem(itemId);
    return record ? std::string(record->item_name) : std::string();
}

UserData& player() { return *UserData::sharedInstance(); }
bool holds(const item_unit_t& wanted) { return player().getItemCount(wanted.item_id) >= wanted.count; }
bool hasSword() { return player().swordState >= UserData::swordWorn; }

void tell(const std::string& text) { QzTopLayer::getInstance()->ShowTip(text); }

Node* open(kUIMenuTag tag, ShowSubLayerType type = ShowSubLayerType::push) {
    return SubLayerManager::getInstance()->showSubLayerByTag(tag, type);
}

// Finds a panel that is already there and opens nothing. Null without a menu or without that
// panel.
Node* shownPanel(kUIMenuTag tag) {
    Node* const menuNode = panelHooks().menuNode();
    return menuNode ? menuNode->getChildByTag(tag) : nullptr;
}

} // namespace

// What it shows, from the bottom up

void StuffTips::setStuffInfo(RoleData* owner, const package_item_t& held, Node* icon) {
    // The role and the stack must be set before the common part runs, since the role decides there
    // which buttons are added. The count of 0 leaves out the row with the quantity.
    role = owner;
    stack = held;
    setStuffInfo(icon, held.item_id, 0, true, false, true);
}

void StuffTips::setStuffInfo(
    Node* icon, u32 itemId, int count, bool sellPrice, bool lotsOfItems, bool squareFrame) {
    record = GameData::getItem(itemId);
    if (!record) return logLine("There is no item %u to describe", itemId);
    // Needed before any button or row is made: rightButton(), addContents(), addRequirements() and
    // the header all read it.
    recipe = recipeOf(*record);
    setSelectFrame(icon, squareFrame);

    constexpr float tipWidth = 280;
    // The bag's buttons take precedence over the opener's. With neither a role nor an action the
    // tip has no button.
    if (role) {
        addButtons({leftButton(), rightButton()});
    } else if (openerAction) {
        const std::string& caption = actionLabel.empty() ? getLocalString("word_use") : actionLabel;
        tutorialButton = addButton(caption, tipWidth / 2, buttonPriority, {this, &StuffTips::Fun3});
        if (tutorialButton) tutorialButton->tag = itemId;
    }
    // It is told whether anything has been added yet, such as a button, so the buttons have to
    // come first.
    startRows(tipWidth, 24, !getChildren().empty());

    addDescription(record->description);
    addContents();
    addMaterials();
    addPrice(sellPrice);
    if (count >= 1) {
        addRow(lotsOfItems ? formatLocalString("stufftip_1010", getLocalString("str_mtip_lots_item"))
                           : formatLocalString("stufftip_10", count),
               Colors::white);
    }
    addRequirements();

    const std::string name = record->item_name;
    // A gem's name is preceded by its grade, taken from the record's level. The line about what
    // can be got appears for items with a recipe.
    addHeader(itemId,
              {isGem(*record) ? formatLocalString("d_grade_s", record->level, name) : name, colorOf(itemId)},
              recipe ? getLocalString("use_can_get") : "");
    endRows();
}

void StuffTips::addContents() {
    // Only fixed outputs are listed, because a random recipe cannot promise any of its own.
    if (!recipe || recipe->swapType != SwapItem_t::fixedOutputs) return;
    std::vector<Line> lines;
    for (const auto& [itemId, count] : recipe->itemsOut) {
        if (!GameData::getItem(itemId)) continue;
        lines.push_back(
            {formatText("%s X%s", nameOf(itemId), UserData::getShortNum(count)), colorOf(itemId)});
    }
    addColumns(lines);
    addSplitRow();
}

void StuffTips::addMaterials() {
    const EquipUpgradeConf_t* const upgrade = upgradeOf(*record);
    if (!upgrade) return;
    for (const auto& [itemId, count] : upgrade->need)
        addRow(formatText("%s X%d", nameOf(itemId), count), Colors::white, 20);
    // Rows go upwards, so the title is added after the materials to stand above them.
    addRow(getLocalString("stufftip_7"), Colors::white);
    addSplitRow();
}

void StuffTips::addPrice(bool sellPrice) {
    // A sale price of 0 leaves out the shop's price as well.
    if (record->price_sell == 0) return;
    if (sellPrice) {
        // The sale price is mentioned only where the left button really sells. A lesser shard of a
        // player with a sword, for instance, has the upgrade there, and so shows no price.
        if (isAmong(record->item_id, takeCells) && leftButton().handler == &StuffTips::Fun2)
            addRow(formatLocalString("stufftip_8", record->price_sell), Colors::title);
    } else {
        // The row is added even when the price is 0 and is then hidden, so priceLabel is set
        // either way.
        priceLabel = addRow(formatLocalString("stufftip_9", record->price_buy), Colors::title);
        priceLabel->visible = record->price_buy != 0;
    }
}

void StuffTips::addRequirements() {
    if (recipe) {
        std::string others;
        // The item itself is not named, only what it needs besides: two other inputs read "A+B".
        for (const item_unit_t& needed : recipe->itemsIn) {
            if (needed.item_id != record->item_id)
                others += (others.empty() ? "" : "+") + nameOf(needed.item_id);
        }
        // The colour counts all inputs, the item itself included, though that one is not named.
        const bool holdsAll = std::ranges::all_of(recipe->itemsIn, holds);
        if (!others.empty())
            addRow(getLocalString("stufftip_11") + others, holdsAll ? Colors::lightGreen : Colors::lightRed);
    }

    if (record->level != 0) {
        const auto reaches = [this](const RoleData* who) {
            return who && i64(who->getLV()) >= record->level;
        };
        // With a role, that one has to reach the level; without one the hero does. For the river
        // bundle either of them will do.
        const bool heroCounts = !role || record->item_id == riverBundle;
        const bool reached = reaches(role) || (heroCounts && reaches(player().hero));
        addRow(formatLocalString("stufftip_12", record->level), reached ? Colors::white : Colors::lightRed);
    }

    if (const EquipUpgradeConf_t* const upgrade = upgradeOf(*record)) {
        addRow(formatLocalString("stufftip_13", nameOf(upgrade->equip_id)), Colors::lightRed);
        addRow(formatLocalString("can_get", nameOf(upgrade->next_equip)), Colors::green);
    }
}

// Its buttons

StuffTips::Button StuffTips::leftButton() const {
    // The first match wins. With a sword, a lesser shard offers the upgrade even if it could be
    // sold. An empty button, as at the end, is dropped by addButtons().
    if (lesserShards.has(record->item_id) && hasSword()) return {"word_upgrade", &StuffTips::Fun8};
    if (isPattern(*record)) return {"word_extract", &StuffTips::Fun7};
    if (record->price_sell != 0) return {"word_sell", &StuffTips::Fun2};
    return {};
}

StuffTips::Button StuffTips::rightButton() const {
    constexpr int bestSeed = 4;
    const u32 id = record->item_id;
    // This comes first so that none of the tests below can give the blank pattern a right button.
    if (id == LIB_FORMULA::blankPattern) return {};
    if (placeOfUse(id) || isPartnerPill(*record)) return {"word_use", &StuffTips::Fun6};
    if (isGem(*record)) return {"word_inset", &StuffTips::Fun5};
    if (id == bestShard && hasSword()) return {"word_upgrade", &StuffTips::Fun8};
    if (whetstones.has(id)) return {"word_hecheng", &StuffTips::Fun9};
    if (id == LIB_FORMULA::heroNameCard || id == LIB_FORMULA::guildNameCard)
        return {"word_use_3", &StuffTips::Fun10};
    // Seeds of the best kind are left out, while both lesser shards can be combined.
    if (lesserShards.has(id) || (isSeed(*record) && record->quarty != bestSeed))
        return {"word_hecheng", &StuffTips::Fun4};
    // Fun1() relies on this test: whoever gets there has a recipe or is a draw token, and Fun1()
    // deals with the tokens before it touches the recipe.
    if ((recipe && record->used == 1) ||
        (drawTokens.has(id) && player().ex->isFuncEnabled(Function::followers)))
        return {"word_use", &StuffTips::Fun1};
    return {};
}

void StuffTips::addButtons(std::vector<Button> buttons) {
    std::erase_if(buttons, [](const Button& button) { return !button.handler; });
    // A single button stands at 140, the middle of the tip's 280. Two stand at 80 and 200, equally
    // far from the middle.
    float x = buttons.size() == 1 ? 140 : 80;
    for (const auto& [textKey, handler] : buttons) {
        addButton(getLocalString(textKey), x, buttonPriority, {this, handler});
        x += 120;
    }
}

// Using. The tip stays until the server has answered.

void StuffTips::Fun1() {
    constexpr u32 mostEnergy = 199;
    const u32 id = record->item_id;
    if (drawTokens.has(id)) {
        open(MenuTag::followerDraws, ShowSubLayerType::fresh);
        return close();
    }
    if (!hasIngredients()) return;
    // The inputs are searched rather than the item itself, so a key whose recipe takes its chest
    // leads to the same popup.
    for (const item_unit_t& needed : recipe->itemsIn) {
        if (isAmong(needed.item_id, chests)) return openBox(needed.item_id);
    }

    if (stack.count == 1) return use(1);
    if (isAmong(id, energyFood) && player().getEnery() > mostEnergy)
        return tell(getLocalString("stufftip_3"));
    if (!isAmong(id, usedInBulk)) return use(1);
    // The most that can be chosen is the smaller of the stack and the item's own limit: 50 held
    // with a limit of 20 gives 20. Nothing is sent until onConfirmUse() is called.
    GoodsUseMessageBox::create(getLocalString("stufftip_4"),
                               record->item_name,
                               int(std::min<i64>(stack.count, record->max)),
                               {this, &StuffTips::onConfirmUse})
        ->showMessageBox();
}

bool StuffTips::hasIngredients() const {
    for (const item_unit_t& needed : recipe->itemsIn) {
        // Level bundles pass without being counted here.
        if (holds(needed) || levelBundles.has(needed.item_id)) continue;
        // One less than a key's id is its chest: 10092 gives 10091, which is in the table. A
        // missing key therefore does not stop the player, and ends the check at once.
        if (isAmong(needed.item_id - 1, chests)) return true; // gold stands in for a key
        // Only the first input that is lacking is named.
        tell(formatLocalString("stufftip_2", nameOf(needed.item_id)));
        return false;
    }
    return true;
}

void StuffTips::openBox(u32 boxId) {
    // The popup is hung on the bag, or else on the shop. With neither open there is no popup, and
    // the tip just closes.
    Node* owner = shownPanel(MenuTag::bag);
    if (!owner) owner = shownPanel(MenuTag::npcShop);
    if (Node* const popup = owner ? CCBDefine::createCCBNode("CCBBoxOpen") : nullptr) {
        // The popup is filled before it is added to its owner. The last argument counts the keys,
        // whose id follows the chest's.
        if (auto* const box = dynamic_cast<BoxOpenPopup*>(popup))
            box->setContent(stack.key, boxId, player().getItemCount(boxId), player().getItemCount(boxId + 1));
        centre(owner->addChild(popup, SubLayerManager::panelZOrder));
    }
    close();
}

// A tag below 1 counts as one item.
void StuffTips::onConfirmUse(Node* counted) { use(std::max(counted->tag, 1)); }

void StuffTips::use(u32 quantity) {
    const u32 id = record->item_id;
    if (!isAmong(id, needNoCell)) {
        // Each use of a random recipe is counted as one cell, and of a fixed one as many as it has
        // outputs that take a cell. Three uses with two such outputs need 6. The product is made
        // in 64 bits so that a large quantity cannot overflow it.
        const i64 needed =
            i64(quantity) * (recipe->randItemsOut.empty() ? getItemToBagCount(recipe->itemsOut) : 1);
        // A bag filled beyond its capacity has no free cells, rather than a negative number.
        const int free = std::max(player().bagCapacity - player().bagUsed, 0);
        if (free < needed) return tell(formatLocalString("stufftip_5", needed, free));
    }
    OnlineManager::sharedManager()->userUseItem(stack.key, id, quantity);

    constexpr int bundleNotice = 101;
    // This is posted as soon as the request is sent, without waiting for the answer.
    if (levelBundles.has(id)) post("USER_REMOVE_SYS_MSG_NOTE", bundleNotice);
}

// Counts kinds of output and not pieces: 50 of one item count as a single cell.
int StuffTips::getItemToBagCount(const std::vector<item_unit_t>& outputs) {
    return std::ranges::count_if(outputs, [](auto& output) { return isAmong(output.item_id, takeCells); });
}

void StuffTips::swapComplete(const Payload& news) {
    constexpr u8 shownInPopup = 2;
    const std::optional<SwapResult> result = SwapResult::of(news);
    // News that holds no result leaves the tip open.
    if (!result) return;

    QzTopLayer::Items gains;
    for (const package_item_t& gain : result->gains) gains.push_back({gain.item_id, gain.count});
    // Gains go to the award layer when the recipe asks for it, and also when the item has no
    // recipe.
    if (recipe && recipe->showItemType != shownInPopup) QzTopLayer::getInstance()->ShowRewards(gains);
    else QzTopLayer::getInstance()->ShowAwardLayer(gains, true);
    if (result->bagFull) tell(getLocalString("bag_full"));
    close();
}

// What the opener does

void StuffTips::Fun2() {
    sellAction(stack);
    close();
}

void StuffTips::Fun3(Node* button) {
    // For the blank pattern the button shows where to get more, and the opener's action is not
    // called.
    if (record->item_id == LIB_FORMULA::blankPattern)
        CCBGetGuideLayer::showGetGuideLayer(GuideType::kungFuMaterial, // they come from the same places
                                            formatLocalString("txt_gain_allmatch_spindle", ""));
    else openerAction(button);
    close();
}

// What other panels do

void StuffTips::Fun4() {
    // The note carries the id first and then the number held in all, not just in this stack.
    post("SHOW_SYTHESIS_VIEW_NOTE",
         std::vector{int(record->item_id), int(player().getItemCount(record->item_id))});
    close();
}

void StuffTips::Fun5() {
    // While gems are not enabled the tip stays open and nothing else happens.
    if (!player().ex->isFuncEnabled(Function::gems, true)) return;
    Node* const panel = open(MenuTag::smithy);
    // The smithy gets the two slots before it is turned to the page for sockets. A panel of
    // another type is still turned.
    if (auto* const smithy = dynamic_cast<SmithyPanel*>(panel))
        smithy->setDiamondEquipmentType({record->Position[0], record->Position[1]});
    RoutedPanel::turnTo(panel, Page::socket);
    close();
}

void StuffTips::Fun6() {
    close();
    if (const PlaceOfUse* const place = placeOfUse(record->item_id)) {
        Node* const panel = open(place->panel);
        if (place->page) RoutedPanel::turnTo(panel, *place->page);
    } else if (player().getBattleRoleArray().size() < 2) {
        tell(getLocalString("stufftip_6"));
    } else {
        RoutedPanel::turnTo(shownPanel(MenuTag::bag), Page::firstPartner);
    }
}

void StuffTips::Fun7() {
    if (auto* const smithy = dynamic_cast<SmithyPanel*>(open(MenuTag::smithy)))
        smithy->openExtractLayer(record->item_id);
    close();
}

void StuffTips::Fun8() {
    RoutedPanel::turnTo(open(MenuTag::flySword), Page::upgrade);
    close();
}

void StuffTips::Fun9() {
    if (!player().ex->isFuncEnabled(Function::gems, true)) return;
    RoutedPanel::turnTo(open(MenuTag::smithy), Page::combine);
    close();
}

void StuffTips::Fun10() {
    // Only the two name cards lead here, so what is not the hero's is the guild's. A guild id of 0
    // means that the player is in none.
    if (record->item_id == LIB_FORMULA::heroNameCard) open(MenuTag::renamePlayer);
    else if (player().guildId != 0) open(MenuTag::renameGuild);
    else tell(getLocalString("not_in_gang"));
    close();
}
