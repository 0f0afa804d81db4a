// The titles that heroes earn, and what they add while they are worn. There are eight kinds of condition with
// up to eight titles each, which gives every title an index from 1 to 64.
#pragma once

#include "Utility/ConfReader.h"

struct HeroTitleCondition_t {
    CONF_FIELDS((u8, condition, required, "id"), // its kind
                (u8, count),
                (u8, exinfo),
                (IntList<50>, values, optional, "value"))
};

struct HeroTitleinfo_t : HeroTitleCondition_t {
    CONF_FIELDS((i32, id, required),
                (Str<31>, name),
                (Str<95>, titledes),
                (Str<127>, des),
                (f32, hp),
                (f32, outdef),
                (f32, outatk),
                (f32, inatk),
                (f32, indef),
                (f32, crit),
                (f32, toughness),
                (f32, rhp), // recovery
                (f32, rhurt),
                (f32, addhurt))

    struct AttriStr {
        f32 value;
        std::string name; // in the player's language, with its colon
    };
    std::array<AttriStr, 10> attributes() const; // in the order in which they are shown
};

class HeroTitleConfig {
public:
    using Kinds = std::map<u32, std::vector<HeroTitleinfo_t>>;
    static constexpr u32 kindCount = 8, titlesPerKind = 8;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const HeroTitleinfo_t* getHeroTitle(u32 id) const;        // logs an id that it lacks
    const HeroTitleinfo_t* getHeroInfoValue(u32 place) const; // place = index - 1
    int getIndex(u32 id) const;                               // -1 when there is none
    std::vector<u32> getAllID() const;                        // by index
    const Kinds& getAllInfo() const { return kinds; }

private:
    void add(HeroTitleinfo_t title);

    Kinds kinds;
    std::map<u32, int> indexById;
};
