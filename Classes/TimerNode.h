// A label that counts down, once it is handed to the TimerManager.
#pragma once

#include "engine/label.h"

// What the format is filled with.
enum kTime_Format { kTimeMinutesSeconds = 3, kTimeHoursMinutesSeconds = 7 };

class TimerNode : public Object {
public:
    static constexpr int finished = -1;
    static TimerNode* create() { return new TimerNode; }

    // Whose label it is; that node's delegate is told of the end.
    Node* getTimerParent() const { return parent; }
    void setTimerParent(Node* node) {
        parent = node;
        hasOwner = node != nullptr;
    }
    bool isOrphaned() const { return hasOwner && !getTimerParent(); }

    Label* getTimerLabel() const { return label; }
    void setTimerLabel(Label* shown) { label = shown; }

    const std::string& getTimerFormat() const { return format; } // empty: 01:02:03
    void setTimerFormat(std::string text) { format = std::move(text); }
    kTime_Format getTimerFormatType() const { return formatType; }
    void setTimerFormatType(kTime_Format type) { formatType = type; }

    int getTimerCount() const { return count; } // seconds left; a finished one can be wound up again
    void setTimerCount(int seconds) { count = seconds; }

    bool getRemoveSelf() const { return removeSelf; } // whether it leaves the manager when it has finished
    void setRemoveSelf(bool remove) { removeSelf = remove; }

private:
    Weak<Node> parent;
    bool hasOwner = false;
    Weak<Label> label;
    std::string format;
    kTime_Format formatType = kTimeHoursMinutesSeconds;
    int count = finished;
    bool removeSelf = false;
};
