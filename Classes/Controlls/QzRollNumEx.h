// A counter whose digits spin like the wheels of a slot machine. Its picture is an upright strip of the ten
// digits, 0 at the top. It hangs below its position, and grows to the left of it.
#pragma once

#include "engine/action.h"
#include "engine/node.h"
#include "engine/texture.h"

// One wheel: a window of one digit onto the endless strip.
class QzLoopNumber : public Node {
public:
    static QzLoopNumber* create(SpriteFrame* strip); // null for null

    double getTextureCoord() const { return coordinate; } // the window's top, as a fraction of the strip
    void setTextureCoord(double coordinate);
    int getNumber() const; // the digit nearest to the window

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<SpriteFrame> strip;
    double coordinate = 0;
};

// Turns a QzLoopNumber by so many whole turns. Several at once add up.
class ScrollTextureBy : public CustomAction<ScrollTextureBy> {
public:
    static ScrollTextureBy* create(double seconds, double turns) {
        return new ScrollTextureBy(seconds, turns);
    }
    Action* reverse() const override { return create(duration, -turns); }

private:
    ScrollTextureBy(double seconds, double turns) : CustomAction(seconds), turns(turns) {}

    void start() override { done = 0; }
    void update(float t) override;

    double turns;
    double done = 0;
};

class QzRollNumEx;

class QzRollNumDelegate {
public:
    virtual ~QzRollNumDelegate() = default;
    virtual void onRollFinished(QzRollNumEx* counter) = 0;
};

class QzRollNumEx : public Node {
public:
    // The ones turn for `seconds` and by at least `leastSteps` digits; each further wheel turns
    // `secondsPerDigit` longer, and at least as far. A width of 0 is the strip's. Null without the picture.
    static QzRollNumEx* create(const std::string& strip,
                               float digitWidth,
                               unsigned digitCount,
                               float seconds,
                               float secondsPerDigit,
                               float leastSteps);

    Weak<QzRollNumDelegate> delegate;

    void setNumber(unsigned number); // the one that it shows already turns nothing
    std::string shownText() const override;

private:
    void rebuildNumbers();
    void onFinished();

    std::vector<Ref<QzLoopNumber>> wheels; // from the right
    unsigned number = 0;
    float seconds = 0, secondsPerDigit = 0, leastSteps = 0;
};
