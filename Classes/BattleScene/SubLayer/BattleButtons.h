// Two plain pads for a battle's controls. Each takes its touches at the priority minus its tag. A picture is
// a name or the id of a UI resource; without one, create() answers null. Nothing in the game uses them: the
// HUD has those of the widget kit.
#pragma once

#include "engine/callback.h"
#include "engine/sprite.h"

class Progress;

struct PadPicture {
    PadPicture(const char* name) : name(name ? name : "") {}
    PadPicture(int resourceId);

    std::string name;
};

// Shows another picture while it is held.
class BattleUIButton : public Sprite {
public:
    static BattleUIButton*
    create(PadPicture normal, PadPicture pressed, Callback<> press, Callback<> release);
    static BattleUIButton* create(PadPicture picture, Callback<> press, Callback<> release) {
        return create(picture, picture, press, release);
    }

    bool enabled = true;

    void changeButtonSprite(bool pressed);

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override; // each move outside is a release
    void touchEnded(const Touch&) override;

protected:
    bool init(const char* kind, const PadPicture& normal, const PadPicture& pressed, Callback<> release);
    void registerForTouches() override;
    virtual void onPress();

private:
    std::string normalPicture, pressedPicture;
    Callback<> press, release;
};

// Refuses presses while it cools down.
class BattleCDButton : public BattleUIButton {
public:
    using Press = Callback<bool*>; // sets it to begin the cool-down

    static BattleCDButton*
    create(PadPicture normal, PadPicture coolDown, float seconds, Press press, Callback<> release);
    static BattleCDButton* create(PadPicture picture, float seconds, Press press, Callback<> release) {
        return create(picture, picture, seconds, press, release);
    }

    void showProgressSprite();

private:
    static constexpr int progressActionTag = 10;

    void onPress() override;

    Progress* progress = nullptr;
    float coolDown = 0;
    Press tryPress;
};
