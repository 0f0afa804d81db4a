/*
 * Shows how much the player has of an item, and blinks when that changes. On stage, several notes
 * lead to refresh(), which compares the count with the one shown. While a Secret lives, a rise is
 * held back; the last one to go posts a note, and the labels catch up.
 */
#include "Community/Control/CurrencyLabel.h"

#include "HelpUtility.h"
#include "OutsideCounts.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "engine/actions.h"
#include "engine/layout.h"

static constexpr std::uint32_t blinkAction = 1;

static const bool currencyLabelIsAKind = Layouts::addKind(
    "CurrencyLabel", [](LayoutProperties& from) { return CurrencyLabel::create(from.get("item", 0)); });

CurrencyLabel::CurrencyLabel() { setItem(ItemId::silver); }

CurrencyLabel* CurrencyLabel::create(u32 itemId, float fontSize) {
    auto* const label = new CurrencyLabel;
    label->fontSize = fontSize;
    label->setItem(itemId);
    return label;
}

CurrencyLabel::Secret::~Secret() {
    if (--alive == 0) post("SETUSERATTR_NOTE");
}

void CurrencyLabel::setItem(u32 id) {
    endBlink();
    itemId = id;
    isKnown = !OutsideCounts::keeps(id) || OutsideCounts::isKnown(id);
    amount = HelpUtility::getItemCountByID(id);
    text = UserData::getShortNum64(amount);
}

void CurrencyLabel::refresh() {
    const u64 before = amount;
    const u64 now = HelpUtility::getItemCountByID(itemId);
    // With 100 shown and a Secret alive, 150 has to wait, but 80 is shown at once.
    if (isKnown && (now == before || (now > before && Secret::alive > 0))) return;
    const bool wasKnown = isKnown;
    setItem(itemId);
    // A count that has just become known is no gain or loss, so it does not blink.
    if (!wasKnown) return;
    // setItem() has ended any earlier blink, so the colour saved here is the label's own.
    ownColor = std::exchange(color, amount > before ? Colors::green : Colors::red);
    runAction(Act::sequence({Act::blink(1, 3), Act::call(this, &CurrencyLabel::endBlink)}), blinkAction);
}

void CurrencyLabel::endBlink() {
    stopActionByTag(blinkAction);
    // With no colour saved, the present one stays.
    color = std::exchange(ownColor, {}).value_or(color);
}

void CurrencyLabel::onEnter() {
    Label::onEnter();
    // Changes off stage went unheard, so the count is read anew, without a blink.
    setItem(itemId);
    for (const char* note : {"SETUSERATTR_NOTE",
                             "REFRESH_ALLITEM_COUNT_NOTE",
                             "BAGITEMCHANGE_NOTE",
                             "BAGSTUFFCHANGE_NOTE",
                             "BAGCARDCHANGE_NOTE"})
        observers.emplace_back(note, this, &CurrencyLabel::refresh);
}

void CurrencyLabel::onExit() {
    observers.clear();
    Label::onExit();
}
