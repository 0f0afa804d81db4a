// Small helpers of the widgets: derived pictures, animations, dice for names and numbers.
#pragma once

#include "engine/sprite.h"

#include <cstdint>

namespace CRUtils {

// Pictures. Each is null for an empty name or a missing picture; a derived one is computed once.

SpriteFrame* initSpriteFrameWithName(const std::string& name);
SpriteFrame* getlightSpriteFrame(const std::string& name);
SpriteFrame* getGraySpriteFrame(const std::string& name);
SpriteFrame* getJpgImage(const std::string& file); // its upper half, clear where the lower half is dark

// The frames "<prefix>0001.png" and so on, 35 a second. A missing one is reported and left out.
Animation createAni(const std::string& prefix, int first, int count);

Action* createPulse(); // grows a little while it fades, once a second and for ever

// A row of stars, the first one's middle at the origin.
Sprite* createStar(int halves, float gap, const std::string& fullImage, const std::string& halfImage);

// Chance

int getRandomNum(int a, int b); // both included, in either order
std::string randomName();       // for a new hero, in the player's language: see assets/texts/names.xml

// Places. A sprite's rectangle is its size around its position, whatever its scale and anchor.

Rect getSpriteRect(const Node* sprite);
bool SpriteIntersects(const Node* a, const Node* b);
inline bool UnitIntersects(const Node* a, const Node* b) { return SpriteIntersects(a, b); }
bool isInScreen(const Node* node, const Node* parent); // from left to right only

// Texts and files

void setVec(std::string_view text, std::vector<std::string>& pieces); // appends what stands between commas
void writeToReadAbleFile(const std::string& fileName, std::string_view text); // in the writable folder

// For measuring and for hunting leaks

std::int64_t getNowTime(); // processor time, in microseconds
double diffBySec(std::int64_t since);

void addClassCount(const std::string& className);
void removeClassCount(const std::string& className);
void prinfgClassleak();

} // namespace CRUtils
