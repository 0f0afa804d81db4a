/*
 * Builds the tip of a book and carries out what its buttons ask for. setInfo checks the item
 * table, keeps the book and stacks the content; showBesideWorn fills a tip through it and can add
 * a second one for the book worn in the same slot. The button handlers act on the stored book, so
 * setInfo has to succeed before they are of use. Wearing and taking off go straight to the server,
 * while selling and decomposing first pass through a reminder box whose callback sends the
 * request.
 */
#include "Community/UniqueKungFu/UniqueKungFuTip.h"

#include "Community/Control/QzTipsLayer.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Community/UniqueKungFu/BookAttributes.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

CCB_PANEL(UniqueKungFuTip)

// What it shows, from the bottom up

bool UniqueKungFuTip::setInfo(
    RoleData& role, const package_book_t& shown, Mode mode, Node* icon, bool isCurrent) {
    // Looked up before anything is stored or drawn, so a failure leaves the tip as it was.
    const item* const record = GameData::getItem(shown.item_id);
    if (!record) return logLine("There is no book %u to describe", shown.item_id), false;
    book = shown;
    setSelectFrame(icon, true);

    addButtons(*record, mode);
    // Has to follow addButtons: children present at this point mean that there are buttons below
    // the rows. The modes plain and priceOnly add none.
    startRows(320, 26, !getChildren().empty());
    if (mode == priceOnly || mode == inBag) {
        addRow(formatLocalString("txt_kungfu_tip_sell", record->price_sell), Colors::title);
        addSplitRow();
    }
    if (!record->description.empty()) {
        // Later rows land above earlier ones, so the text is added before its heading.
        addRow(record->description, Colors::white);
        addRow(getLocalString("txt_kungfu_tip_desc"), Colors::gold);
        addSplitRow();
    }
    addEffects(role, *record);
    addHeader(book.item_id,
              {record->item_name, bookQualityColor(record->quarty)},
              isCurrent ? getLocalString("txt_kungfu_tip_cur_equip") : "");
    endRows();
    return true;
}

void UniqueKungFuTip::addButtons(const item& record, Mode mode) {
    const auto add = [this](const char* textKey, float x, void (UniqueKungFuTip::*handler)()) {
        addButton(getLocalString(textKey), x, Priority::itemTip, {this, handler});
    };
    constexpr float left = 80, middle = 160, right = 240;
    if (mode == inBag) {
        // A book without a price gets no sell button, and the remaining one moves to the middle.
        // Decomposing below works alike, with the gain's count in place of the price.
        const bool sellable = record.price_sell != 0;
        add("txt_kungfu_btn_go", sellable ? left : middle, &UniqueKungFuTip::onGo);
        if (sellable) add("txt_kungfu_btn_sell", right, &UniqueKungFuTip::onSell);
    } else if (mode == inKungFuBag) {
        const bool decomposes = LIB_FORMULA::get_book_decompose_gain(record.quarty).count > 0;
        add("txt_kungfu_btn_equip", decomposes ? left : middle, &UniqueKungFuTip::onEquip);
        if (decomposes) add("txt_kungfu_btn_decompose", right, &UniqueKungFuTip::onDecompose);
    } else if (mode == worn) {
        add("txt_kungfu_btn_unload", middle, &UniqueKungFuTip::onUnload);
    }
}

void UniqueKungFuTip::addEffects(RoleData& role, const item& record) {
    const BookLines lines = calcAttrStr(role, record);
    // Leaves before the heading is added, so a book without effects shows no empty section.
    if (lines.empty()) return;

    std::vector<Line> amounts;
    for (const tUKF_ATTR_DESC& line : lines)
        amounts.push_back({line.valueText(), bookQualityColor(record.quarty)});
    addColumns(amounts, 8);
    addRow(getLocalString("txt_kungfu_tip_effect"), Colors::gold);
    addSplitRow();
    // Runs backwards because rows stack upwards: lines A, B, C are added as C, B, A and read A, B,
    // C from the top.
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) addRow(line->percentText(), Colors::white);
}

// Showing it

namespace {

void showBesideWorn(UniqueKungFuTip* tip, Node* icon, package_book_t book, UniqueKungFuTip::Mode mode) {
    using enum UniqueKungFuTip::Mode;
    HeroData& hero = *UserData::sharedInstance()->hero;
    if (!tip->setInfo(hero, book, mode, icon)) return;

    // The record needs no null check here, as setInfo has just succeeded with the same id.
    const package_book_t* const rival = wornBook(hero, GameData::getItem(book.item_id)->item_type);
    // In worn mode the tip already describes the book in that slot, so there is nothing to compare
    // it with.
    if (!rival || mode == worn) return showTip(tip);
    UniqueKungFuTip* const current = UniqueKungFuTip::create();
    // For a book in the bag the worn one shows its price too, so the two can be compared. It gets
    // no buttons in either mode, and no icon to frame. If the tables lack it, the first tip is
    // shown alone.
    const bool known = current->setInfo(hero, *rival, mode == inBag ? priceOnly : plain, nullptr, true);
    showTip(tip, known ? current : nullptr);
}

} // namespace

void UniqueKungFuTip::showBook(Node* icon, u32 itemId) {
    // Just the id is known here, so the key keeps its default. That is enough because plain mode
    // has no button that would send it.
    showBesideWorn(this, icon, {.item_id = itemId}, plain);
}

void UniqueKungFuTipShow(Node* icon, const package_book_t& book, UniqueKungFuTip::Mode mode) {
    showBesideWorn(UniqueKungFuTip::create(), icon, book, mode);
}

// Its buttons

void UniqueKungFuTip::change(bool wear) {
    // Sends the request and closes at once, without waiting for the answer.
    OnlineManager::sharedManager()->uniqueKungFuChangeToOnline(book.key, book.item_id, wear);
    close();
}

void UniqueKungFuTip::onSell() {
    // This merely opens the question; the tip closes whatever the player then answers.
    UniqueKungFuDeal(book, dealSell);
    close();
}

void UniqueKungFuTip::onDecompose() {
    UniqueKungFuDeal(book, dealDecompose);
    close();
}

void UniqueKungFuTip::onGo() {
    // While the function is locked the tip stays open and nothing is pushed.
    if (!UserDataEx::shareInstance()->isFuncEnabled(Function::uniqueKungFu, true)) return;
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::uniqueKungFu, ShowSubLayerType::push);
    close();
}

// Selling and decomposing

static std::string dealGainText(const item& book, eUniqueKungFuDealType kind) {
    if (kind == dealSell) return formatLocalString("txt_kungfu_tip_can_get_yxb", book.price_sell);
    const item_unit_t gain = LIB_FORMULA::get_book_decompose_gain(book.quarty);
    const item* const pages = GameData::getItem(gain.item_id);
    // If the tables lack the pages, the box gets an empty gain text but still asks its question.
    return pages ? formatLocalString("txt_kungfu_tip_can_get_item", pages->item_name, gain.count) : "";
}

void UniqueKungFuDeal(const package_book_t& book, eUniqueKungFuDealType kind) {
    constexpr int decomposeReminder = 26, sellReminder = 27;
    const item* const record = GameData::getItem(book.item_id);
    if (!record) return;

    // The callback captures book and kind by value. It must, because book refers to a member of
    // the tip, which closes as soon as this function returns.
    auto* const box = RemindMessageBox::create(
        kind == dealSell ? sellReminder : decomposeReminder,
        dealGainText(*record, kind),
        {OnlineManager::sharedManager(), [=](OnlineManager*) { UniqueKungFuDealConfirm(book, kind); }});
    box->setTipOff(true);
    box->moveMessage({0, -26});

    const std::string question = formatLocalString(
        "txt_kungfu_tip_warning",
        getLocalString(kind == dealSell ? "txt_kungfu_btn_sell" : "txt_kungfu_btn_decompose"),
        bookQualityName(record->quarty),
        record->item_name);
    const std::vector<Color> marked = {bookQualityColor(record->quarty), Colors::yellow};
    ColorLabelTTF* const text =
        place(box->getWindow(),
              ColorLabelTTF::createParagraph(question, 22, Colors::white, marked, 440),
              {260, 228});
    text->align = Align::centre;
    text->refresh();
    box->showMessageBox();
}

void UniqueKungFuDealConfirm(const package_book_t& book, eUniqueKungFuDealType kind) {
    OnlineManager::sharedManager()->uniqueKungFuDeal({book}, kind);
}

void showUniqueKungFuDeal(const cli_user_decompose_book_out& result) {
    // The mode in the server's answer decides how the gain is shown, so nothing has to be
    // remembered from the request.
    if (result.deal_mode == dealDecompose) QzTopLayer::getInstance()->ShowAwardLayer(result.rewards, true);
    else QzTopLayer::getInstance()->ShowRewards(result.rewards);
}
