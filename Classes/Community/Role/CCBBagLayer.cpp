/*
 * Shows the bag in three pages of cells, for items, equipment with books, and stuff, and carries
 * out what starts from them. Each page is built from the user's data, and a tapped cell opens a
 * tip from which the piece can be sold after a confirmation. Sales and new cells are only
 * requested from the server here; the bag itself is not altered. loadLayer() must have made the
 * grids and the page view before a page is filled or a priority is set.
 */
#include "Community/Role/CCBBagLayer.h"

#include "Community/Control/EquipTips.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/StuffTips.h"
#include "Community/UniqueKungFu/BookAttributes.h"
#include "Community/UniqueKungFu/UniqueKungFuTip.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Network/Messages/Forging.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LIB_FORMULA::largestBag;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

static constexpr int bagColumns = 4, leastBagRows = 4;

void CCBBagLayer::loadLayer() {
    const Size size = nodeBag->getContentSize();
    Node* const pages = Node::create();
    pages->setContentSize({size.width * int(pageCount), size.height});
    for (int page = 0; page < pageCount; ++page) {
        grids[page] = place(pages, ListBox::create(size, 0), {size.width * page, 0}, Anchor::bottomLeft);
        grids[page]->columns = bagColumns;
    }
    pageView = nodeBag->addChild(QzHorizeListScrollView::create(0, pageCount, size.width, 0, size, pages));
    pageView->scrollDelegate = this;

    nodeMenu->addTab(itemPage, "bag_item");
    nodeMenu->addTab(equipmentPage, "bag_equip");
    nodeMenu->addTab(stuffPage, "bag_stuff");
    // Set before the first select(), so that the callback is in place for it.
    nodeMenu->onSelect = {this, &CCBBagLayer::onSelectType};
    nodeMenu->select(itemPage);
}

void CCBBagLayer::setButtonPriority(int priority) {
    RoleView::setButtonPriority(priority);
    pageView->setTouchPriority(priority - 2); // the grids scroll at the one between
}

// What has been seen here is no longer new.
void CCBBagLayer::onExit() {
    UserData& user = *UserData::sharedInstance();
    user.setHasLastEquips(false);
    user.setLastEquips();
    RoleView::onExit();
}

// The pages

void CCBBagLayer::show(RoleData&) {
    // The bag belongs to the user and not to the role, so the argument is not needed, and all
    // pages are filled whichever is in front.
    showItems();
    showEquipment();
    showStuff();
}

void CCBBagLayer::showItems() { showStacks(itemPage, UserData::sharedInstance()->bagItems); }
void CCBBagLayer::showStuff() { showStacks(stuffPage, UserData::sharedInstance()->bagStuff); }

void CCBBagLayer::showStacks(Page page, const UserData::ItemMap& stacks) {
    std::vector<Node*> cells;
    for (const auto& [key, stack] : stacks) {
        // Copies the stack into the callback, so the tap does not refer to a map entry that may
        // have gone by then. The tip therefore shows the stack as it was when the page was built.
        const auto onTap = [stack = stack](CCBBagLayer* self, Node* cell) { self->onItemInfo(stack, cell); };
        cells.push_back(createCell(stack.item_id, stack.count, {this, onTap}));
    }
    createGrid(page, std::move(cells));
}

void CCBBagLayer::showEquipment() {
    constexpr unsigned shine = 37;
    const UserData& user = *UserData::sharedInstance();

    std::vector<Node*> cells;
    for (const auto& [key, piece] : user.bagEquips) {
        // An entry without an item gets no cell.
        if (piece.item_id == 0) continue;
        const auto onTap = [piece = piece](CCBBagLayer* self, Node* cell) { self->onEquipInfo(piece, cell); };
        Node* const cell = cells.emplace_back(createCell(piece.item_id, 1, {this, onTap}));
        // Pieces known from the last visit stay plain; the others get a looping shine. onExit()
        // renews that record.
        if (user.lastEquips.contains(key)) continue;
        Sprite* const light = EffectResource::spriteWithEffect({.id = shine, .loop = true, .speed = 2});
        if (place(cell, light, cell->getContentSize().centre())) light->name = "newPiece";
    }
    // Books share the page with the equipment and follow after it, in their sorted order.
    for (const package_book_t& book : sortBagUniqueKungFu(user.bagBooks)) {
        const auto onTap = [book](CCBBagLayer*, Node* cell) {
            UniqueKungFuTipShow(cell, book, UniqueKungFuTip::inBag);
        };
        cells.push_back(createCell(book.item_id, 1, {this, onTap}));
    }
    createGrid(equipmentPage, std::move(cells));
}

ItemView* CCBBagLayer::createCell(u32 itemId, u32 count, Callback<Node*> onTap) const {
    ItemView* const cell = ItemView::create(getTouchPriority());
    cell->onTap = std::move(onTap);
    cell->setItem(itemId, int(count));
    return cell;
}

// With empty cells up to the end of the last row.
void CCBBagLayer::createGrid(Page page, std::vector<Node*> cells) {
    // Fills up to at least 16 cells and then to whole rows of four: 0 cells become 16, 17 become
    // 20, and 16 stay as they are.
    while (cells.size() < bagColumns * leastBagRows || cells.size() % bagColumns != 0)
        cells.push_back(ItemView::create(getTouchPriority()));
    grids[page]->setCells(std::move(cells));
    setBagCount();
}

void CCBBagLayer::setBagCount() {
    const UserData& user = *UserData::sharedInstance();
    lblBagCount->text = formatText("%d/%d", user.bagUsed, user.bagCapacity);
    // At the largest size there is nothing left to buy, so the button goes.
    BtnAddBag->visible = user.bagCapacity < int(largestBag);
}

// Tips, and selling from them

void CCBBagLayer::onItemInfo(const package_item_t& stack, Node* cell) {
    StuffTips* const tip = StuffTips::create();
    tip->sellAction = {this, &CCBBagLayer::onSaleItem};
    tip->setStuffInfo(role, stack, cell);
    showTip(tip);
}

void CCBBagLayer::onEquipInfo(const package_equipment_t& piece, Node* cell) {
    EquipTips* const tip = EquipTips::create();
    tip->sellAction = {this, &CCBBagLayer::onSaleItem};
    tip->setEquipInfo(role, piece, inShop ? EquipTips::forSale : EquipTips::inBag, cell, true, true);

    const item* const record = GameData::getItem(piece.item_id);
    EquipTips* worn = nullptr;
    // Outside the shop, the piece that the role wears in the same place is shown beside the tapped
    // one for comparison. The test with hasEquipItem() must come before at(), which throws if the
    // key is missing.
    if (!inShop && record && role && role->hasEquipItem(record->item_type)) {
        worn = EquipTips::create();
        worn->setEquipInfo(
            role, role->equipment.at(record->item_type), EquipTips::noButtons, nullptr, true, true);
    }
    // Without a worn piece the second argument is null.
    showTip(tip, worn);
}

void CCBBagLayer::onSaleItem(const package_item_t& stack) {
    constexpr int saleReminder = 2;
    const item* const record = GameData::getItem(stack.item_id);
    if (!record) return;

    // Widened before the multiplication, so that a large stack at a high price does not overflow
    // 32 bits.
    u64 silver = u64(stack.count) * record->price_sell;
    if (record->itemClass() == ItemClass::equipment) {
        const UserData::EquipmentMap& pieces = UserData::sharedInstance()->bagEquips;
        // Looked up afresh by key, because the piece may have left the bag while its tip was open;
        // then nothing happens.
        const auto piece = pieces.find(stack.key);
        if (piece == pieces.end()) return;
        // One gem in any socket is enough to refuse the sale.
        if (std::ranges::any_of(piece->second.gem_slots, GemSocket::holdsGem))
            return showLocalTip("bag_cannot_sell");
        // Replaces the price worked out above: for equipment the strengthening counts, not the
        // size of a stack.
        silver = LIB_FORMULA::get_equipment_sell_price(*record, piece->second.strengthen_level);
    }

    // Sends key, item and count but no price, so the silver named in the box is for the player's
    // information. The stack is copied, as the box outlives this call.
    const auto sell = [stack](OnlineManager* online) {
        online->userSellItemToOnline(stack.key, stack.item_id, stack.count);
    };
    auto* const box =
        RemindMessageBox::create(saleReminder,
                                 formatLocalString("bag_sell_count", stack.count, record->item_name),
                                 {OnlineManager::sharedManager(), sell});
    box->setTipOff(true);
    box->moveMessage({0, 22});
    addLabel(box->getWindow(), formatLocalString("bag_can_get_YXB", silver), 20, {260, 174}, Colors::title);
    box->showMessageBox();
}

// Answers to other kinds of deal are passed over, as is a null result.
void CCBBagLayer::dealResult(const cli_user_decompose_book_out* result) {
    if (result && result->deal_mode == dealSell) showUniqueKungFuDeal(*result);
}

// More cells

static u32 priceOfMoreCells(int count) {
    // The price depends on where the growth starts, so it is worked out from the present capacity
    // each time and not as a fixed price per cell.
    const u32 capacity = UserData::sharedInstance()->bagCapacity;
    return LIB_FORMULA::get_bag_cells_cost_gold(capacity, capacity + count);
}

void CCBBagLayer::onAddBag() {
    panelHooks().removeControlTip();
    // Offers at most as many cells as are missing up to the largest bag; the price given here is
    // that of the first one.
    expansionBox = GoodsCountMessageBox::create(getLocalString("bag_buy_bagcount"),
                                                getLocalString("bag_bagcount"),
                                                {ItemId::gold, priceOfMoreCells(1)},
                                                largestBag - UserData::sharedInstance()->bagCapacity,
                                                {this, &CCBBagLayer::onConfirmBuy});
    expansionBox->setDelegate(this);
    expansionBox->showMessageBox();
    // Writes the total for a single cell, the count that the box starts with. It needs
    // expansionBox, which is why it comes after the creation.
    numberChange(0);
}

void CCBBagLayer::numberChange(int index) {
    if (!expansionBox) return;
    // The index counts from 0, so index 2 stands for three cells.
    expansionBox->getLblTotal()->text = formatLocalString("bag_gold", priceOfMoreCells(index + 1));
}

void CCBBagLayer::onConfirmBuy(Node* counted) {
    // The box hands over the chosen count as the tag of the node.
    const int count = counted->tag;
    // Checks the price of the whole count; if the gold does not suffice, no request is sent.
    if (!checkPrice({ItemId::gold, priceOfMoreCells(count)}, "bag_noenough_gold")) return;
    // The request names the new capacity and not the increase: 5 more cells for a bag of 40 are
    // sent as 45.
    OnlineManager::sharedManager()->userExpandPackageToOnline(UserData::sharedInstance()->bagCapacity +
                                                              count);
}
