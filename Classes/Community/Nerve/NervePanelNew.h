// The eight meridians side by side, a page each, with their eight points. All 64 are one round, and the
// rounds repeat: a hero's meridian level is the number of points that he has opened.
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzListScrollView.h"
#include "Rules/CostFormulas.h"

namespace NervePages {

inline constexpr int pages = 8, pointsAPage = LIB_FORMULA::nervePointsAPage,
                     pointsARound = pages * pointsAPage;

constexpr int pageOfNextPoint(int level) { return level / pointsAPage % pages; }

// A page shows its last round for as long as the hero is busy with those before it.
int roundShown(int page, int level); // from 1
int firstRowShown(int page, int level);
std::string getNerveName(int page, int level);

} // namespace NervePages

class CCBNerveNewScrollItem;

class NervePanelNew : public LayoutPanel<NervePanelNew, ButtonHolder>, public QzScrollDelegate {
public:
    static constexpr auto layoutFile = "NerveNew/NervePanelNew.ccbi";

    Callback<int> onScrollOver;       // gets the page that has come to rest
    Callback<Point, int> onSlotClick; // gets the point's place on the screen, and its row of the table

    void setLevel(int level);
    void lightUp(int firstRow, int lastRow); // points that were just opened

    int getscrollViewIndex() const { return page; } // shown, or on its way
    void showPage(int wanted);
    void scroll(int wanted); // half a second a page; meanwhile it follows no finger

    void setButtonPriority(int priority) override;

private:
    CCB_NODES(Node, stripPlace)
    CCB_SELECTORS(onLeftClick, onRightClick)

    void loadLayer() override;
    void onLeftClick() { scroll(page - 1); }
    void onRightClick() { scroll(page + 1); }
    void scrollViewIndex(int reached) override;

    QzListScrollView* strip = nullptr;
    std::vector<CCBNerveNewScrollItem*> items;
    int page = 0;
};
