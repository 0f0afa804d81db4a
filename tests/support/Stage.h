// A running scene to put nodes on, with a hand that steps frames and touches the screen.
#pragma once

#include "engine/director.h"
#include "engine/layer.h"

#include <cmath>

struct Stage {
    static constexpr double sixtieth = 1.0 / 60;

    Stage() {
        Director::replaceScene(scene);
        frames(1);
    }

    static void frames(int count) {
        while (count-- > 0) Director::frame(sixtieth);
    }
    static void seconds(double time) { frames(std::lround(time / sixtieth)); }

    // Answers who took it.
    static Node* tapAt(Point place) {
        Node* const taker = Touches::begin(0, place);
        Touches::end(0, place);
        return taker;
    }
    static Node* tapOn(const Node* node) { return tapAt(node->getWorldBox().centre()); }

    static void drag(Point from, Point to, int steps = 4) {
        Touches::begin(0, from);
        for (int step = 1; step <= steps; ++step) Touches::move(0, from + (to - from) * step / steps);
        Touches::end(0, to);
    }

    const Ref<Scene> scene = Scene::create();
};
