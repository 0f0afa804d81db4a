// The few pictures that have a fixed place on the screen: the login background and the buttons of a fight.
#pragma once

#include "Utility/ConfReader.h"

class Sprite;

enum class kUIResourceType {
    picture,      // its sprite is made at its place
    battleButton, // the button places itself; the id after it is its pressed picture
};

struct UIResourceInfo_t {
    u32 id = 0;
    std::string file;
    Point position;
    Point anchor = Anchor::centre;
    f32 scale = 1;
    kUIResourceType kind = kUIResourceType::picture;
    bool flipX = false, flipY = false;
};

class UIResources {
public:
    static UIResources* sharedInstance();
    static void purgeInstance();

    // An id that is there keeps its entry.
    void initUIResources(); // once the design size is known
    void insertResouceInfo(u32 id, const std::string& file, Point position, Point anchor);

    // Null for an unknown id.
    const UIResourceInfo_t* getUIResourceWithID(u32 id) const;
    Sprite* createUISpriteWithID(u32 id) const;

private:
    RecordMap<u32, UIResourceInfo_t> entries;
};
