// The door to the game's resources. It has no state of its own.
#pragma once

#include "ResourcesManager/ThrowResource.h"
#include "ResourcesManager/UIResources.h"

#include <string>

class ResourcesManager {
public:
    static ResourcesManager* sharedInstance();

    // At launch, once the design size is known. A table that fails says so in the log, and the game goes on.
    static bool initResources();

    static const UIResourceInfo_t* getUIResourceWithID(u32 id);
    static Sprite* createUISpriteWithID(u32 id);

    static const UnitResource_t* getUnitResConf(u32 id);
    static Sprite* getUnitSprite(u32 id);
    static std::optional<Animation> createAnimation(u32 id, kAnimationType kind);
    static Action* createAnimate(u32 id, kAnimationType kind);

    static const ThrowResource_t* getThrowConf(u32 id);
    static Animation createThrowAnimation(const AttackEffectInfo_t& effect);
    static Action* createThrowAnimate(const AttackEffectInfo_t& effect);

    // Unpacks an archive of the search paths into the writable folder; a name counts from its "Resources/".
    static bool uncompress(const std::string& zipName);
    static void uncompressRes(); // lets what was unpacked be found
};
