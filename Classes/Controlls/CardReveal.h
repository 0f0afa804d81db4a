// A new follower's card spins in over the whole screen. Once it has landed, a touch closes it.
#pragma once

#include "engine/layer.h"

class QzButton;

class CardReveal : public Layer {
public:
    static CardReveal* create(std::uint32_t cardId, Callback<Node*> touched, int level, int skillLevel);

private:
    CardReveal(std::uint32_t cardId, Callback<Node*> touched, int level, int skillLevel);

    void onCardEffectFinished();
    void onCardClicked(Node* button);

    const Callback<Node*> touched;
    QzButton* backdrop = nullptr;
};
