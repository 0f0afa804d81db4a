#include "Community/Control/TabWindow.h"

#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"

void TabWindow::prepare() {
    touch(Priority::routedPanel, buttonPriority);
    Tabs->badge = TabColumn::Badge::fire;
    Tabs->onSelect = {this, &TabWindow::turnTo};
}

void TabWindow::addTab(Tab tab, const std::string& caption) {
    if (tabs.empty()) prepare();
    if (std::ranges::count(tabs, tab.id, &Tab::id) > 0) return;
    if (tab.captionKey) {
        Tabs->addTabWithText(tab.id,
                             caption.empty() ? LocalLanguage::getLocalString(tab.captionKey) : caption);
        Tabs->setMark(tab.id, tab.mark);
        Tabs->setBadge(tab.id, tab.isReady && tab.isReady());
    }
    tabs.push_back(std::move(tab));
}

bool TabWindow::showTab(int id) {
    if (std::ranges::count(tabs, id, &Tab::id) == 0) return false;
    Tabs->selectNone();
    if (Tabs->getTab(id)) Tabs->select(id);
    else turnTo(id);
    return true;
}

void TabWindow::showFirstTab(int remembered, int fallback) {
    if (tabs.empty()) return prepare();
    if (showTab(remembered)) return;
    for (const Tab& tab : tabs)
        if (tab.captionKey && tab.isReady && tab.isReady() && showTab(tab.id)) return;
    if (!showTab(fallback)) showTab(tabs.front().id);
}

void TabWindow::turnTo(int id) {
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
