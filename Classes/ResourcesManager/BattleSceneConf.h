// The stages on which battles are fought: background, music, and the files to load beforehand.
#pragma once

#include "ResourcesManager/SceneLayers.h"

struct SceneConf_t : SceneLayers {
    CONF_FIELDS((i32, ID, required), (bool, Marquee), (Str<127>, music))

    std::vector<std::string> sources;
};

class BattleSceneConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const SceneConf_t* getSceneConf(u32 id) const;

private:
    RecordMap<u32, SceneConf_t> scenes;
};
