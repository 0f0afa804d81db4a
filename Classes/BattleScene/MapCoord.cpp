/*
 * Converts points between screen, world layer and map, using the position and scale of one
 * remembered layer.
 */
#include "BattleScene/MapCoord.h"

#include "Global.h"
#include "engine/node.h"

static Weak<Node>& mainLayer() {
    static auto& layer = *new Weak<Node>;
    return layer;
}

void MapCoord::setMainLayer(Node* world) { mainLayer() = world; }

Point MapCoord::screenToLayer(Point point) {
    const Node* const layer = mainLayer();
    return layer ? (point - layer->position) / layer->scaleX : point;
}

Point MapCoord::layerToScreen(Point point) {
    const Node* const layer = mainLayer();
    return layer ? point * layer->scaleX + layer->position : point;
}

// It is its own inverse, which `layerToMap` relies on: at a screen height of 640, y = 100 becomes
// 540, and 540 becomes 100.
Point MapCoord::mapToLayer(Point point) { return {point.x, Global::_screen_height - point.y}; }
