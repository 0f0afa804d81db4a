// The kinds of attribute that roles, equipment and followers have, and their names.
#pragma once

#include <array>
#include <cstdint>
#include <string>

// As tables and messages number them.
enum EquipAttributeType_t : std::uint32_t {
    attrNone,
    attrHp,
    attrOutAttack,
    attrOutDefence,
    attrInAttack,
    attrInDefence,
    attrToughness,
    attrCrit, // the last that equipment, followers, books and guild skills bring by themselves
    attrRecoverHp,
    attrReduceHurt,
    attrAddHurt,
};

inline constexpr EquipAttributeType_t allAttributes[] = {attrHp,
                                                         attrOutAttack,
                                                         attrOutDefence,
                                                         attrInAttack,
                                                         attrInDefence,
                                                         attrToughness,
                                                         attrCrit,
                                                         attrRecoverHp,
                                                         attrReduceHurt,
                                                         attrAddHurt};

constexpr bool isAttribute(std::uint32_t kind) { return kind >= attrHp && kind <= attrAddHurt; }

// A value for each kind; the first stays unused.
template <class T> using ByAttribute = std::array<T, attrAddHurt + 1>;
using AttrArray = ByAttribute<std::uint32_t>;

namespace attrcal::EquipAttribute {

std::string getTypeName(std::uint32_t kind); // empty for what is no kind
std::string getQualityName(std::uint32_t strengthenLevel);

} // namespace attrcal::EquipAttribute
