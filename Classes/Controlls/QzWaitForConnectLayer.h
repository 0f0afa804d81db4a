// The waiting mark: a spinner in the middle of the screen. While it is on stage, no panel, box or tip can be
// touched but the question whether to quit.
#pragma once

#include "engine/layer.h"

class QzWaitForConnectLayer : public Layer {
public:
    static QzWaitForConnectLayer* WaitLayerInit() { return new QzWaitForConnectLayer; }

    void runLoading();

    bool onBackKey() override;

private:
    QzWaitForConnectLayer();

    Node* spinner = nullptr;
};
