// The tiles of missions, six to a page, with a marker round the chosen one. A swipe turns the pages, and so
// do the arrows at its sides, which show while there is a page that way.
//
//     <MissionPages name="Pages" at="60,10" size="740,320"/>
#pragma once

#include "Community/Map/MissionButton.h"
#include "Controlls/ButtonHolder.h"
#include "Controlls/QzListScrollView.h"

class MissionPages : public ButtonHolder, public QzScrollDelegate {
public:
    struct Tile {
        std::uint32_t missionId = 0;
        bool open = false;
        int stars = 0;
    };

    static MissionPages* create() { return new MissionPages; }

    Callback<MissionButton*> onTap; // open or closed; its tag is its mission

    void show(const std::vector<Tile>& tiles); // from the first page, and with none chosen
    MissionButton* getTile(int missionId) const;
    void select(int missionId); // marks its tile, and turns to that page

    void setButtonPriority(int priority) override;

private:
    static constexpr int columns = 3, rows = 2, perPage = columns * rows;

    void build();
    QzButton* addArrow(const char* arrowName, int direction);
    Point placeOf(int index) const;
    void turnTo(int page, bool animated);
    void scrollViewIndex(int page) override;

    QzListScrollView* list = nullptr;
    QzButton* leftArrow = nullptr;
    QzButton* rightArrow = nullptr;
    Weak<Node> marker;
    int selected = 0;
};
