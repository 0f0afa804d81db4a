// The waiting mark: a spinner in the middle of the screen. While it is on stage, no panel, box or tip can be
// touched.
#pragma once

#include "engine/layer.h"

class QzWaitForConnectLayer : public Layer {
public:
    static QzWaitForConnectLayer* WaitLayerInit() { return new QzWaitForConnectLayer; }

    void runLoading();

    // The key would pause a fight, and a paused game takes in no reply: the mark would cover the box for
    // good.
    bool onBackKey() override { return true; }

private:
    QzWaitForConnectLayer();

    Node* spinner = nullptr;
};
