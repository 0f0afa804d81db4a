// What the boxes that ask "how many?" share: the roller, and the count that it picks. On OK the count is the
// tag of both the button and the box.
#pragma once

#include "Controlls/BaseMessageBox.h"
#include "Controlls/QzNumberView.h"

class CountMessageBox : public BaseMessageBox, public QzNumberViewDelegate {
public:
    static constexpr int noLimit = -1; // so is 0; the roller then ends at 99

    int getBuyCount() const { return count; }
    virtual void setBuyCount(int number) { count = number; }
    int getBuyCountLimit() const { return limit; }
    void setBuyCountLimit(int number); // and starts again at 1

    // It is told after the box has counted.
    void setDelegate(QzNumberViewDelegate* listener) { delegate = listener; }
    QzNumberViewDelegate* getDelegate() const { return delegate; }

    void numberChange(int index) override;

    void onFunc1(Node* button) override;
    void onOK(Node* button) { onFunc1(button); }
    void onCancel(Node* button) { onFunc2(button); }

protected:
    CountMessageBox(
        const std::string& title, const std::string& question, int limit, Answer ok, Answer cancel);

private:
    int count = 1;
    int limit = noLimit;
    Weak<QzNumberViewDelegate> delegate;
    QzNumberView* roller = nullptr;
};
