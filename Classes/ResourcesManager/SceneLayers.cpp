#include "ResourcesManager/SceneLayers.h"

bool SceneLayers::readLayers(ConfReader element) {
    for (ConfReader scene : element.children("BG_SCENE")) {
        std::string type;
        if (!scene.require<Str<63>>("SCENE_TYPE", type)) return false;

        // A picture without a name ends its layer, but not the load.
        if (type == "FAR") scene.read(farLayer);
        else if (type == "MID") scene.read(midLayer);
        else if (type == "LAND") scene.read(landLayer);
        else if (type == "NEAR") scene.read(nearLayer);
    }
    nearLayer.posY = 0;
    return true;
}
