// Fetches friends' pictures and bulletins.
#pragma once

#include "engine/callback.h"

#include <string>

class Node;
class Sprite;
class SpriteFrame;

namespace HttpGetImg {

// Keeps the picture under the key's decimal text, and posts "GET_QQFRIEND_ICON_NOTE" with the key.
void GetHttpImg(const std::string& url, int key);

// The bytes are handed over once all have come; none when they have not.
void GetHttpFile(const std::string& url, Callback<const std::string&> onFileDataRecieved);

Sprite* CreateImg(Node* parent, SpriteFrame* picture, int tag); // in the parent's middle; null for null
void setImgSize(float width, float height, Sprite* sprite);

} // namespace HttpGetImg
