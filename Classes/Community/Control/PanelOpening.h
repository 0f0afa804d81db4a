// How the town's panels are opened: by a tag, and in one of three ways. Who names a tag includes MenuTag.h.
#pragma once

namespace MenuTag {
enum Tag : int;
}

using kUIMenuTag = MenuTag::Tag;

enum class ShowSubLayerType {
    fresh = 1,   // closing the panel leads to the town
    push = 2,    // closing it leads back to the one before
    replace = 3, // closing it leads where closing the shown one would have led
};
