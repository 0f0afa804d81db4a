// The base of the windows of rewards and events: tabs at the left, and one page at a time beside them.
//
//     <CCBSomeWindow>
//       <NinePatch style="tabWindow"><Label style="title" text="@some_title"/></NinePatch>
//     </CCBSomeWindow>
//
//     void loadLayer() override {
//         addTab({giftsTab, "tab_gifts", "GiftsPage", [] { return hasGifts(); }});
//         showFirstTab(remembered, giftsTab);
//     }
//
// A page is a panel on a plain node of `pageSize`, known by its CCB_PANEL, and made anew at each visit. The
// window gives its buttons their priority. A page that has changed what can be claimed posts
// "HAS_DAILY_NOTE".
#pragma once

#include "Community/Control/TabColumn.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"

class TabWindow : public LayoutPanel<TabWindow, GrayLayer>, public RoutedPanel {
public:
    static constexpr Size pageSize{680, 540};
    static constexpr int buttonPriority = -40; // also for those that a page makes later

    void onSelectTab(int id) override { showTab(id); }
    void selectActivity(int id) override { showTab(id); }
    bool hasTab(int id) const;

protected:
    struct Tab {
        int id;
        const char* captionKey;        // null: it has no tab, and only showTab() leads to it
        const char* pageClass = "";    // empty: makePage() knows
        std::function<bool()> isReady; // something waits there
        TabColumn::Mark mark = TabColumn::Mark::none;
        std::string caption; // addTab() knows these two
        std::function<bool()> isOffered;
    };

    void addTab(Tab tab, const std::string& caption = {}); // only once; a caption takes the key's place
    void addTab(Tab tab,
                std::function<bool()> isOffered); // there is a tab only while it is, but ways lead to it

    bool showTab(int id); // false, and nothing changes, for one that was not added

    // The remembered tab; else the first where something waits; else the fallback; else the first.
    void showFirstTab(int remembered = TabColumn::none, int fallback = TabColumn::none);
    int firstTab() const; // that there is to tap

    int getShownTab() const { return shownTab; }
    Node* getPage() const { return page; }
    void setPage(Node* shown); // for a page that can be made only once the server has answered

    virtual Node* makePage(const Tab& tab); // at each change of the tab; may be null
    void refreshMarks();
    void offerTabs(); // those that are offered now; he stays on his page, unless its tab has gone

    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(Node, ContentPanel)
    CCB_NODES(ControlButton, BtnClose)

private:
    CCB_OBSERVE("HAS_DAILY_NOTE", refreshMarks)
    CCB_OBSERVE("GET_PLATFORM_BONUS_NOTE", refreshMarks)
    CCB_RENEW(offerTabs())

    static bool hasButton(const Tab& tab) { return tab.captionKey && (!tab.isOffered || tab.isOffered()); }
    void prepare();
    void addButton(const Tab& tab);
    void turnTo(int id);

    std::vector<Tab> tabs;
    int shownTab = TabColumn::none;
    Node* page = nullptr;
};
