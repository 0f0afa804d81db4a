// What the flying sword's panels share.
#pragma once

#include "Community/Control/AttributeRows.h"
#include "Rules/EquipAttribute.h"
#include "Utility/byte_array.h"

AttrArray swordAttributes(u32 level, u32 stars, u32 strengthenLevel = 0);

// All ten attributes, with what `plus` adds to each as its remark.
std::vector<AttributeRows::Row> swordRows(const AttrArray& values, const AttrArray& plus = {});
AttrArray gainFromTo(const AttrArray& before, const AttrArray& after);

// Each replaces the children of `place`, and stands on its origin.
void showSword(Node* place, u32 level);              // shimmering, point to the right
void showSwordRider(Node* place, u32 level);         // with the hero on it
void setNodeStar(Node* place, u32 stars, u32 level); // as many places as that level has
