/*
 * Reads battle scenes into a table keyed by ID, with their layers and the list of source files. A
 * faulty scene stops the load, but the scenes added before it stay.
 */
#include "ResourcesManager/BattleSceneConf.h"

bool BattleSceneConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "BattleSceneConf::loadFromFile xmlParseFile BattleSceneConf.xml failded",
        "BattleSceneConf::loadFromFile xmlDocGetRootElement BattleSceneConf.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("SCENE")) {
            SceneConf_t scene;
            if (!element.read(scene) || !scene.readLayers(element)) return false;
            for (ConfReader list : element.children("SOURCE_LIST"))
                list.collect<Str<63>>("SOURCE", "file", scene.sources);
            scenes.add(scene.ID, std::move(scene));
        }
        return true;
    });
}

// Assigning a fresh object resets the members together, so one added later needs no line here.
void BattleSceneConf::unload() { *this = {}; }

const SceneConf_t* BattleSceneConf::getSceneConf(u32 id) const { return scenes.find(id); }
