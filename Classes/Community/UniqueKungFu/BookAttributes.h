// What a martial-arts book does for a role, in numbers and in words; and the order in which books are listed.
#pragma once

#include "Utility/Records.h"
#include "engine/geometry.h"

#include <map>

class Node;
class RoleData;
struct item;

// One attribute that a book raises.
struct tUKF_ATTR_DESC {
    std::string name;
    u32 value = 0; // what the percentage comes to
    u32 percent = 0;

    std::string valueText() const;
    std::string percentText() const;
    std::string markedText() const; // for a ColorLabelTTF, with the name marked
    bool operator==(const tUKF_ATTR_DESC&) const = default;
};
using BookLines = std::vector<tUKF_ATTR_DESC>;

// What the book gives in its slot: in place of the one that is worn there, if that is another.
BookLines calcAttrStr(RoleData& role, const item& book);
BookLines combSameValue(const BookLines& lines); // one for each attribute, in the order of first mention

// The best quality first, then by slot, then by key. Books that the tables lack come last.
std::vector<package_book_t> sortBagUniqueKungFu(const std::map<u32, package_book_t>& books);

const package_book_t* wornBook(const RoleData& role, int slot); // null for an empty slot

Color bookQualityColor(int quality);
std::string bookQualityName(int quality);
void addBookName(Node* icon, u32 itemId, float width); // below it, readable on any ground
