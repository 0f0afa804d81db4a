/*
 * Fills one reward row and keeps its claim callback for the tap, and puts a set of rows into a
 * list.
 */
#include "Community/Control/ClaimRow.h"

#include "Community/Control/ListBox.h"

void ClaimRow::setGoal(const std::string& emblem, const std::string& number, const std::string& text) {
    Title->setPicture(emblem);
    LblNumber->text = number;
    LblDesc->setText(text);
}

void ClaimRow::setState(ClaimState state, Callback<> claim, const std::string& tipWhileNotYet) {
    BtnGet->setState(state, tipWhileNotYet);
    BtnGet->visible = state != ClaimState::notYet || !tipWhileNotYet.empty();
    claimed = std::move(claim);
}

void showClaimRows(ListBox* list, std::vector<ClaimRow*> rows) {
    // Asked before setCells() fills the list. Only the first filling scrolls, so a refill after a
    // claim does not jump.
    const bool opens = list->isEmpty();
    // The search below looks into each row, so the nulls go first.
    std::erase(rows, nullptr);
    list->setCells({rows.begin(), rows.end()});
    const auto first =
        std::ranges::find(rows, ClaimState::claimable, [](ClaimRow* row) { return row->BtnGet->getState(); });
    if (opens && first != rows.end()) list->scrollToRow(int(first - rows.begin()));
}
