// Pictures by name: the frames of loaded sheets, pictures kept under a name, and files.
//
// A sheet is a property list with "texture", the picture file beside it, and "frames": for each name the
// integers x, y, width and height (in the texture, from its upper left; else all of it) and, of a trimmed
// one, left, top, fullWidth and fullHeight. The file may hold many textures one after the other: then a frame
// names the bytes of its own with start and length.
//
// A texture is decoded only when it is drawn. A sheet keeps its file in memory for that, and a single picture
// reads its own again.
#pragma once

#include "engine/texture.h"

namespace Pictures {

SpriteFrame* find(const std::string& name); // in the order above; null, and a log line, when there is none
bool exists(const std::string& name);       // the same without the log line

SpriteFrame* findInSheets(const std::string& name);
SpriteFrame* findKept(const std::string& name);
SpriteFrame* keep(const std::string& name, Image image); // until it is dropped as unused

// Whoever shows a frame, or plays an animation, keeps its frames when their sheet is dropped.
bool loadSheet(const std::string& plist);
void dropSheet(const std::string& plist);

// Drops what nobody shows (sheets only as a whole). It happens when the frame has ended and removed nodes are
// gone, and spares what was loaded or asked for since this call.
void dropUnused();
void dropUnusedPictures(); // the same, but every sheet stays

void logLoaded();
std::size_t loadedBytes(); // if all were decoded

} // namespace Pictures
