/*
 * Shows a hero with his worn books, their joined effects and his bag, and lets him put on, sell or
 * decompose books. User actions send requests through OnlineManager and change nothing here
 * themselves; the panel is redrawn from UserData by the update methods when notes arrive.
 * updateEquip leads the worn side: it rebuilds the slots, gathers the attribute lines for
 * updateEffect and starts the running figure when a book has been added. The selling popup works
 * on its own and takes its books straight from the bag.
 */
#include "Community/UniqueKungFu/CCBUniqueKungFuAbility.h"

#include "Community/Control/ItemView.h"
#include "Community/Control/QualitySelect.h"
#include "Community/Control/SkillHero.h"
#include "Community/UniqueKungFu/UniqueKungFuTip.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::getLocalString;

namespace {

// Sells or decomposes all spare books of some qualities.
class CCBUniqueKungFuSelect : public LayoutPanel<CCBUniqueKungFuSelect, QualitySelect> {
public:
    void setType(eUniqueKungFuDealType chosen) {
        // Kept for onChosen, which runs later and sends it with the books. Selling and decomposing
        // have separate settings keys, so the choice of qualities for one does not overwrite the
        // other.
        kind = chosen;
        const std::string& deed =
            getLocalString(kind == dealSell ? "txt_kungfu_btn_sell" : "txt_kungfu_btn_decompose");
        ask({.title = LocalLanguage::formatLocalString("txt_kungfu_tip_sel_title", deed),
             .hint = getLocalString("kungfu_deal_hint"),
             .settingsKey = kind == dealSell ? "UniqueKungFuSold%d" : "UniqueKungFuDecompose%d",
             .noneTextKey = "txt_kungfu_tip_err_sel"});
    }

private:
    // Takes books from the bag alone, so worn ones are not touched. With no match it shows a tip,
    // sends nothing and returns false.
    bool onChosen(u32 mask) override {
        std::vector<package_book_t> books;
        for (const auto& [key, book] : UserData::sharedInstance()->bagBooks) {
            const item* const record = GameData::getItem(book.item_id);
            // Bit 0 of the mask stands for quality 2, so quality 4 is looked up at bit 2. Books
            // without a record are passed over, as their quality is unknown.
            if (record && hasBit(mask, record->quarty - 2)) books.push_back(book);
        }
        if (books.empty()) showLocalTip("txt_kungfu_tip_err_empty");
        else OnlineManager::sharedManager()->uniqueKungFuDeal(books, kind);
        return !books.empty();
    }

    eUniqueKungFuDealType kind = dealSell;
};

ItemView* createBookView(const package_book_t& book, UniqueKungFuTip::Mode mode, int priority) {
    ItemView* const view = ItemView::create(priority);
    // The book is captured by value, because the bag may change while the view is still on screen.
    view->onTap = {view, [book, mode](ItemView* self) { UniqueKungFuTipShow(self, book, mode); }};
    view->setItem(book.item_id);
    addBookName(view, book.item_id, 88);
    return view;
}

} // namespace

void CCBUniqueKungFuAbility::loadLayer() {
    const UserData& user = *UserData::sharedInstance();
    // Has to be set before callNormal, which makes the figure stand.
    figure = NodeHero->addChild(SkillHero::create(user.hero->roleId));
    LblName->text = user.nickname;
    callNormal();
    OnlineManager::sharedManager()->userGetPackageToOnline();
}

// What he wears

void CCBUniqueKungFuAbility::updateEquip() {
    HeroData& hero = *UserData::sharedInstance()->hero;
    BookLines lines;
    int count = 0;
    // Slots count from 1, as the numbered sprites do.
    for (int slot = 1; slot <= SprItem.size(); ++slot) {
        Sprite* const frame = SprItem[slot];
        // Clears the glow, book or button of the last pass; without this, each note would stack
        // another set on the frame.
        frame->removeAllChildren();
        if (Sprite* glow = place(
                frame, Sprite::create("CCBUniqueKungFu/slot_glow.png"), frame->getContentSize().centre())) {
            // Behind the book or the button that is placed on the same frame next.
            glow->setZOrder(-1);
            glow->runAction(Act::forever(Act::sequence({Act::fadeOut(1), Act::fadeIn(1)})));
        }

        const package_book_t* const book = wornBook(hero, slot);
        const item* const record = book ? GameData::getItem(book->item_id) : nullptr;
        // True for an empty slot and also for a worn book that the tables lack; either gets the
        // add button and is not counted.
        if (!record) {
            showEmptySlot(slot);
            continue;
        }
        place(frame,
              createBookView(*book, UniqueKungFuTip::worn, getTouchPriority()),
              frame->getContentSize().centre());
        // Each book is measured against the one in its own slot, here itself, so the value is what
        // it contributes at present.
        std::ranges::move(calcAttrStr(hero, *record), std::back_inserter(lines));
        ++count;
    }
    // On the first pass value_or makes both sides equal, so opening the panel does not set him
    // running. Going from 2 books to 3 does; a swap or a removal does not. The old count is
    // replaced only after this comparison.
    if (count > wornCount.value_or(count)) callEquip();
    wornCount = count;
    updateEffect(combSameValue(lines));
}

void CCBUniqueKungFuAbility::showEmptySlot(int slot) {
    QzButton* const add = QzButton::create("CCBUniqueKungFu/addBtn.png", getTouchPriority());
    if (!place(SprItem[slot], add, SprItem[slot]->getContentSize().centre())) return;
    // The tag carries the slot to onAddNewOne, which compares it with item_type.
    add->tag = slot;
    add->onTouchEnd = {this, &CCBUniqueKungFuAbility::onAddNewOne};
}

void CCBUniqueKungFuAbility::updateEffect(const BookLines& lines) {
    // The notice stands in for the list when no worn book gives anything.
    LblNoEffect->visible = lines.empty();
    NodeEffect->fill(lines, [](const tUKF_ATTR_DESC& line) {
        Node* const cell = Node::create();
        cell->setContentSize({152, 22});
        auto* const label =
            ColorLabelTTF::createParagraph(line.markedText(), 16, Colors::green, {Colors::gold});
        // Long names are scaled down to 148, just inside the cell's width of 152.
        shrinkInto(place(cell, label, {0, 11}, Anchor::left), {148, 30});
        return cell;
    });
}

// A new book sets him running for a second.
void CCBUniqueKungFuAbility::callEquip() {
    if (figure) figure->playrun();
    turnLight(1);
    // Drops a return to standing that is still pending from an earlier call; otherwise it would
    // cut the new run short.
    NodeHero->stopAllActions();
    NodeHero->runAction(Act::sequence({Act::delay(1), Act::call(this, &CCBUniqueKungFuAbility::callNormal)}));
}

void CCBUniqueKungFuAbility::callNormal() {
    if (figure) figure->playstand();
    turnLight(40);
}

void CCBUniqueKungFuAbility::turnLight(double secondsATurn) {
    // The old rotation never ends by itself, so it must be stopped first, or both would turn the
    // light and their speeds would add up.
    SprLight->stopAllActions();
    SprLight->runAction(Act::forever(Act::rotateBy(secondsATurn, 360)));
}

void CCBUniqueKungFuAbility::updateFightPoint() {
    HeroData& hero = *UserData::sharedInstance()->hero;
    LblLV->text = formatText("Lv.%d", hero.getLV());
    LblFightPoint->text = std::to_string(hero.getFightPoint());
}

void CCBUniqueKungFuAbility::onAddNewOne(Node* button) {
    // The list has the best quality first, so the first book that fits the slot is the best one he
    // has for it. One request is sent and the loop ends; the tip below is reached only when
    // nothing fits.
    for (const package_book_t& book : sortBagUniqueKungFu(UserData::sharedInstance()->bagBooks)) {
        const item* const record = GameData::getItem(book.item_id);
        if (!record || record->item_type != button->tag) continue;
        OnlineManager::sharedManager()->uniqueKungFuChangeToOnline(book.key, book.item_id, Wearing::on);
        return;
    }
    showLocalTip("txt_kungfu_tip_err");
}

// The bag

void CCBUniqueKungFuAbility::updateBag() {
    // Blank views fill the grid up to three rows and to a full last row. With 4 columns, 5 books
    // are padded to 12 cells and 14 books to 16. The column count must not be 0, since the filling
    // loop divides by it.
    constexpr std::size_t leastRows = 3;
    const std::size_t columns = NodeBag->columns;
    std::vector<Node*> cells;
    const auto addCell = [&](ItemView* view) { // with room for the name
        cells.emplace_back(Node::create())->setContentSize({ItemView::side, 110});
        // Set above the middle of the 110 high cell, because addBookName writes under the view.
        place(cells.back(), view, {ItemView::side / 2, 68});
    };

    for (const package_book_t& book : sortBagUniqueKungFu(UserData::sharedInstance()->bagBooks))
        addCell(createBookView(book, UniqueKungFuTip::inKungFuBag, getTouchPriority()));
    while (cells.size() < columns * leastRows || cells.size() % columns != 0) addCell(ItemView::create(0));
    NodeBag->setCells(std::move(cells));
}

void CCBUniqueKungFuAbility::updateBagSize() {
    const UserData& user = *UserData::sharedInstance();
    // Both numbers come from UserData and not from the cells above, so blanks do not count.
    LblBagSize->text = formatText("%d/%d", user.bagUsed, user.bagCapacity);
}

void CCBUniqueKungFuAbility::dealByQuality(eUniqueKungFuDealType kind) {
    // The popup has to exist before setType can fill in its question; if none is shown, nothing is
    // asked.
    if (auto* popup = QzTopLayer::getInstance()->showPopup<CCBUniqueKungFuSelect>()) popup->setType(kind);
}

void CCBUniqueKungFuAbility::dealResult(const cli_user_decompose_book_out* result) {
    // A null result shows nothing.
    if (result) showUniqueKungFuDeal(*result);
}
