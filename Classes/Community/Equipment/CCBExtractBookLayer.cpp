/*
 * Lets the player trade held patterns for another item, some of one kind or all of them at once.
 * Everything shown follows from selectBook, which settles the choice, fills the list and then the
 * details; it runs on a tap, on loading and whenever the bag changes. Both buttons lead through a
 * question or a number picker to extract, the one place that sends the request. The reply only
 * shows the award, while the list catches up through the note about the bag.
 */
#include "Community/Equipment/CCBExtractBookLayer.h"

#include "Community/Control/CCBNumberSelect.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Forging.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

CCB_PANEL(CCBExtractBookLayer)

static std::vector<u32> heldPatterns() {
    std::vector<u32> ids;
    for (const auto& [key, stack] : UserData::sharedInstance()->bagStuff) {
        // The bag may hold several stacks of one item, so an id is taken only the first time it
        // turns up. The counts shown come from getItemCount instead.
        if (itemClassOf(stack.item_id) == ItemClass::material && std::ranges::count(ids, stack.item_id) == 0)
            ids.push_back(stack.item_id);
    }
    return ids;
}

static const char* patternKindKey(u32 patternId) {
    // An id is split into a family and a number: 30012 gives 300, a weapon pattern, and its last
    // two digits, 12, go into the label. Families other than 300 and 303 count as defence.
    const u32 family = patternId / 100;
    return family == 300 ? "lbl_weapon_book" : family == 303 ? "lbl_amulet_book" : "lbl_defend_book";
}

CCBExtractBookLayer::CCBExtractBookLayer() : extracting(Cmd::extractBook, "EXTRACT_BOOK_NODE") {}

void CCBExtractBookLayer::loadLayer() {
    // The smithy beneath uses -30 and -40; the lower numbers here let this layer and its buttons
    // take a touch first.
    touch(-90, -95);
    refreshBookList();
}

void CCBExtractBookLayer::selectBook(u32 patternId) {
    const std::vector<u32> patterns = heldPatterns();
    // Keeps the wanted pattern while it is held, else takes the first, or 0 when there is none. So
    // once the last copy of the chosen pattern is gone, the next change of the bag moves the
    // choice on.
    selectedId = std::ranges::count(patterns, patternId) > 0 ? patternId
                 : patterns.empty()                          ? 0
                                                             : patterns.front();

    const auto cellOf = [this](u32 id) {
        SlotButton* const button = SlotButton::create();
        button->captionWidth = 78; // six Chinese characters in one line would touch the next name
        // A tap fills the whole list again, which also moves the selected mark. The id is captured
        // by value because the cell outlives this call.
        button->onTap = {this, [id](CCBExtractBookLayer* self) { self->selectBook(id); }};
        button->showItem(id, int(UserData::sharedInstance()->getItemCount(id)));
        button->setSelected(id == selectedId);
        return button->inCell();
    };
    SprBookBg->fill(patterns, cellOf);
    // Only a choice that had to be replaced goes to the top, where the first pattern is.
    if (selectedId != patternId) SprBookBg->scrollToRow(0);
    showSelectedBook();
}

void CCBExtractBookLayer::showSelectedBook() {
    for (ControlButton* const button : std::array<ControlButton*, 2>{BtnExtract, BtnAutoExtract}) {
        CommonUtility::setButtonEnableState(button,
                                            selectedId != 0,
                                            "public/public_btn_gray.png",
                                            20,
                                            {this, &CCBExtractBookLayer::sayNoBooks});
    }
    LblKind->visible = selectedId != 0 && selectedId != LIB_FORMULA::blankPattern;
    // With no pattern there is nothing to ask the formula for, so both pictures are emptied and
    // the rest is left out.
    if (selectedId == 0) {
        SprSelectBook->clear();
        SprStrengthenSton->clear();
        return;
    }

    // Shows the yield of a single pattern, whatever number is extracted later.
    const item_unit_t stones = LIB_FORMULA::get_pattern_extract(selectedId, 1);
    SprSelectBook->setNeed({selectedId, 1});
    SprStrengthenSton->showItem(stones.item_id, int(stones.count));
    LblKind->text = LocalLanguage::formatLocalString(
        "CCBExtractBookLayer_tip_1", getLocalString(patternKindKey(selectedId)), selectedId % 100);
}

void CCBExtractBookLayer::sayNoBooks() { showLocalTip("lbl_not_enough_book"); }

void CCBExtractBookLayer::onBtnExtract() {
    // The id is fixed here and handed on by value, as selectedId may change with the bag while the
    // question or the picker is open.
    const u32 patternId = selectedId, held = UserData::sharedInstance()->getItemCount(patternId);
    // With a single pattern there is no number to choose, so a plain question takes the place of
    // the picker.
    if (held == 1)
        return ask("CCBExtractBookLayer_tip_4", "txt_confirm_extract_one", ExtractMode::chosen, patternId, 1);

    CCBNumberSelect* const picker = addChild(CCBNumberSelect::create(), 1);
    if (!picker) return;
    picker->setTimes(getLocalString("CCBExtractBookLayer_tip_2"),
                     getLocalString("CCBExtractBookLayer_tip_3"),
                     getLocalString("CCBExtractBookLayer_tip_4"),
                     1,
                     int(held),
                     -110);
    picker->onNumberSelectSure = {this, [patternId](CCBExtractBookLayer* self, int count) {
                                      self->extract(ExtractMode::chosen, patternId, u32(count));
                                  }};
}

void CCBExtractBookLayer::onBtnAutoExtract() {
    // This mode names no pattern and no count, so both are sent as 0 and the current choice plays
    // no part.
    ask("CCBExtractBookLayer_tip_5", "txt_confirm_extract", ExtractMode::everything, 0, 0);
}

void CCBExtractBookLayer::ask(
    const char* titleKey, const char* questionKey, u32 mode, u32 patternId, u32 count) {
    QzMessageBox::create(QzMessageBox::okAndCancel,
                         getLocalString(titleKey),
                         getLocalString(questionKey),
                         {this, [=](CCBExtractBookLayer* self) { self->extract(mode, patternId, count); }})
        ->showMessageBox();
}

void CCBExtractBookLayer::extract(u32 mode, u32 patternId, u32 count) {
    // The request refers to the arguments by reference, so send has to call it before it returns.
    extracting.send([&] { return OnlineManager::sharedManager()->userExtractBook(mode, patternId, count); },
                    {this, &CCBExtractBookLayer::onExtracted});
}

void CCBExtractBookLayer::onExtracted(const Payload& news) {
    // A reply of any other type shows no award.
    if (const auto* const reply = news.as<cli_user_extract_book_out>())
        QzTopLayer::getInstance()->ShowAwardLayer({{reply->item_id, reply->count}}, true);
}
