/*
 * Keeps a list of tabs, the buttons for them and the one page on view in step. addTab() records a
 * tab and makes a button if it has a caption key and is offered now. A tap and showTab() both end
 * in turnTo(), which empties the panel and puts in what makePage() gives. When offers change,
 * offerTabs() rebuilds the buttons from the list, which keeps the tabs that have none.
 */
#include "Community/Control/TabWindow.h"

#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>

// Runs before the first button is made, because a button takes its badge picture and its touch
// priority from the column as it is added.
void TabWindow::prepare() {
    touch(Priority::routedPanel, buttonPriority);
    Tabs->badge = TabColumn::Badge::fire;
    Tabs->onSelect = {this, &TabWindow::turnTo};
}

bool TabWindow::hasTab(int id) const { return std::ranges::count(tabs, id, &Tab::id) > 0; }

void TabWindow::addTab(Tab tab, const std::string& caption) {
    if (tabs.empty()) prepare();
    // The first tab with an id wins, and a second one is dropped.
    if (hasTab(tab.id)) return;
    if (tab.captionKey)
        tab.caption = caption.empty() ? LocalLanguage::getLocalString(tab.captionKey) : caption;
    if (hasButton(tab)) addButton(tab);
    tabs.push_back(std::move(tab));
}

void TabWindow::addTab(Tab tab, std::function<bool()> isOffered) {
    // Set before the tab is added, since whether it gets a button is decided there and then.
    tab.isOffered = std::move(isOffered);
    addTab(std::move(tab));
}

void TabWindow::addButton(const Tab& tab) {
    Tabs->addTabWithText(tab.id, tab.caption);
    Tabs->setMark(tab.id, tab.mark);
    Tabs->setBadge(tab.id, tab.isReady && tab.isReady());
}

void TabWindow::offerTabs() {
    refreshMarks();
    if (std::ranges::all_of(tabs,
                            [this](const Tab& tab) { return hasButton(tab) == bool(Tabs->getTab(tab.id)); }))
        return;
    // Asked before the buttons go. A page whose button vanishes gives way to the first tab, while
    // one that never had a button stays.
    const bool hadButton = Tabs->getTab(shownTab);
    Tabs->removeTabs();
    for (const Tab& tab : tabs)
        if (hasButton(tab)) addButton(tab);
    if (QzSelectButton* const shown = Tabs->getTab(shownTab)) shown->selet();
    else if (hadButton) showTab(firstTab());
}

int TabWindow::firstTab() const {
    const auto first = std::ranges::find_if(tabs, hasButton);
    return first == tabs.end() ? TabColumn::none : first->id;
}

bool TabWindow::showTab(int id) {
    if (!hasTab(id)) return false;
    // select() ignores a tab that is already on, so the selection is cleared first and the page is
    // made anew even for the same id. It also leaves no tab lit when the page shown has no button.
    Tabs->selectNone();
    if (Tabs->getTab(id)) Tabs->select(id);
    else turnTo(id);
    return true;
}

void TabWindow::showFirstTab(int remembered, int fallback) {
    if (tabs.empty()) return prepare();
    const auto isRemembered = [=](const Tab& tab) {
        // The caption key is not asked for here, so a tab without a button can be remembered too.
        return tab.id == remembered && (!tab.isOffered || tab.isOffered());
    };
    if (std::ranges::any_of(tabs, isRemembered) && showTab(remembered)) return;
    for (const Tab& tab : tabs)
        if (hasButton(tab) && tab.isReady && tab.isReady() && showTab(tab.id)) return;
    // If neither the fallback nor the first tab exists, showTab() refuses both and no page is
    // shown.
    if (!showTab(fallback)) showTab(firstTab());
}

void TabWindow::turnTo(int id) {
    // Set first, so that a makePage() that reads getShownTab() sees the new id. If it returns
    // null, the panel stays empty until setPage() is called.
    shownTab = id;
    setPage(nullptr);
    if (Node* const made = makePage(*std::ranges::find(tabs, id, &Tab::id))) setPage(made);
}

Node* TabWindow::makePage(const Tab& tab) {
    return *tab.pageClass ? CCBDefine::createCCBNode(tab.pageClass) : nullptr;
}

void TabWindow::setPage(Node* shown) {
    ContentPanel->removeAllChildren();
    page = place<Node>(ContentPanel, shown, {}, Anchor::bottomLeft);
    if (page) setButtonPriorities(page, buttonPriority);
}

void TabWindow::refreshMarks() {
    for (const Tab& tab : tabs) Tabs->setBadge(tab.id, tab.isReady && tab.isReady());
}
