// Picks a number from 1 on by swiping. Five are in sight, in a window of 570 × 90 around its position.
#pragma once

#include "Controlls/QzListScrollView.h"

class QzNumberViewDelegate {
public:
    virtual ~QzNumberViewDelegate() = default;
    virtual void numberChange(int index) = 0; // the number less one
};

class QzNumberView : public Layer, public QzScrollDelegate {
public:
    static QzNumberView* create(int count, int priority) { return new QzNumberView(count, priority); }

    Weak<QzNumberViewDelegate> delegate;
    void setDelegate(QzNumberViewDelegate* listener) { delegate = listener; }

    int getTimes() const { return picked + 1; }
    void setTimes(int times); // the nearest that it has; tells the delegate at once

    void scrollViewMoveChange(int index) override;

private:
    QzNumberView(int count, int priority);

    Ref<QzListScrollView> numbers;
    int picked = 0;
};
