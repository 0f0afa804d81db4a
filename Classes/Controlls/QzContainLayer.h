// What a scroll view moves. It swallows touches on those of its parts that are scrolled out of sight, so the
// panel's own buttons around a list stand at an earlier priority than the list.
#pragma once

#include "engine/layer.h"

class QzContainLayer : public Layer {
public:
    static QzContainLayer* create(int priority);

    // For a plain stack: showAllChild() replaces the children by the nodes collected, the first at the
    // bottom, and takes the stack's size.
    void addContain(Node* node);
    void showAllChild();

    bool touchBegan(const Touch& touch) override;

private:
    std::vector<Ref<Node>> stack;
};
