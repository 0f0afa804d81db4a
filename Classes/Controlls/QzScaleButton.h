// Buttons that grow under the finger and may have a cool-down: those of the town's bars and of the fight.
#pragma once

#include "Controlls/QzButton.h"
#include "engine/progress.h"

class QzScaleButton : public QzButton {
public:
    static QzScaleButton* create(const std::string& picture, int priority);
    static QzScaleButton* createWithFileAndPriority(const std::string& normal,
                                                    const std::string& light,
                                                    const std::string& grey,
                                                    int priority);

    void setScaleValue(float scale) { pressScale = scale; }
    void setEnabled(bool enable); // setEnable(), and back at its size

    // The sweep is made from the child with coolDownImageTag; without one, the button cools unseen.
    void setCD(float seconds, bool showsCount = false);
    float getCD() const { return coolDown; }
    void showProgressSprite(); // the cool-down begins
    void removeCDImg();        // and ends
    bool isCooling() const { return cooling; }

    void touchBegin() override;
    bool touchBegan(const Touch& touch) override;
    bool acceptsInput() const override { return getEnable() && !cooling; }

protected:
    void endPress() override;

private:
    enum ActionTag { coolDownAction = 10, pressAction = 50001 };

    Node* coolDownRunner();
    void updateTimer();
    void shrinkBack();

    float pressScale = 1.1f;
    bool grown = false;
    float coolDown = 0, remaining = 0; // seconds
    bool cooling = false;
    Ref<Progress> sweep;
    Ref<DigitLabel> count;
};

// For holding: onTouchBegin comes again at each move inside, and onTouchEnd whenever the finger is outside,
// lifts or is lost.
class QzBattleButton : public QzScaleButton {
public:
    static QzBattleButton* create(const std::string& picture, int priority);
    static QzBattleButton* createWithFileAndPriority(const std::string& normal,
                                                     const std::string& light,
                                                     const std::string& grey,
                                                     int priority);

    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch&) override { letGo(); }
    void touchCancelled(const Touch&) override { letGo(); }

private:
    void letGo();
};

// Acts at the press alone, without sound or light. It takes the touch even while disabled or cooling.
class QzRollButton : public QzScaleButton {
public:
    static QzRollButton* createWithFileAndPriority(const std::string& normal,
                                                   const std::string& light,
                                                   const std::string& grey,
                                                   int priority);

    void touchBegin() override;
    void touchEnd() override {}
    void touchMoved(const Touch&) override {}
    bool acceptsInput() const override { return true; }
};
