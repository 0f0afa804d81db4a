// The opening story: four pictures that drift by with their words, and a title. A touch skips a picture. It
// ends in the first battle; in a game without battles, in the town beneath it.
#pragma once

#include "Controlls/TouchLayer.h"

class StartTutorialLayer : public TouchLayer {
public:
    static StartTutorialLayer* create() { return new StartTutorialLayer; }

    void playFinish();
    bool touchBegan(const Touch&) override;

    // A still page that can stand in for the story, and what ends that.
    void initView();
    void onStartClick();

private:
    StartTutorialLayer();

    void nextScene();
    void showPicture();
    void showTitle();
    void shatterTitle(Node* title);

    Node* page = nullptr; // all that belongs to the current scene
    int scene = 0;        // from 1
    int lastSkipped = 0;
};
