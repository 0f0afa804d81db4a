// The loading screen of the town and the battles. It loads one sheet a frame, calls back, and removes itself.
// Its owner puts it in the middle of the screen; meanwhile it takes every touch.
//
//     addChild(ProgressLayerNew::create(sheets, true, {this, &Town::build}), 1000)->position = middle;
#pragma once

#include "Controlls/TouchLayer.h"

class Progress;

// A bar in its slot, which fills from the left, and below it one of the loading tips. Answers the bar.
Progress* addLoadingBar(Node* parent, Point barPlace, Point tipPlace);

// The loading itself.
class SheetLoadingLayer : public TouchLayer {
public:
    using Sheets = std::vector<std::string>;

protected:
    SheetLoadingLayer(Sheets sheets, Callback<> finished, double lingering);

    Progress* bar = nullptr;

private:
    void loadNext();
    void finish();

    const Sheets sheets;
    const Callback<> finished;
    const double lingering; // seconds with a full bar
    std::size_t loaded = 0;
};

// The player's hero and a demon, running on the spot in one of three landscapes.
class ProgressLayerNew : public SheetLoadingLayer {
public:
    static ProgressLayerNew* create(Sheets sheets, bool showIcon, Callback<> finished);

private:
    ProgressLayerNew(Sheets sheets, bool showIcon, Callback<> finished);

    void addRunner(unsigned unitId, Point feet, float scale, float shadowScale);
};

// The plain one, on a picture of the caller's choice.
class ProgressLayer : public SheetLoadingLayer {
public:
    static ProgressLayer*
    create(const std::string& background, Sheets sheets, bool showIcon, Callback<> finished);

private:
    ProgressLayer(const std::string& background, Sheets sheets, bool showIcon, Callback<> finished);
};
