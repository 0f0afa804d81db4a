// A place has three names in a battle: on the screen; on the world's layer, which the camera moves; and on
// the map, as the tables count it, with y down from the top.
#pragma once

#include "engine/geometry.h"

class Node;

namespace MapCoord {

void setMainLayer(Node* world); // without one, layer and screen are the same

Point screenToLayer(Point point);
Point layerToScreen(Point point);
Point mapToLayer(Point point);
inline Point layerToMap(Point point) { return mapToLayer(point); }
inline Point screenToMap(Point point) { return layerToMap(screenToLayer(point)); }

} // namespace MapCoord
