// The three kinds of hero, as the login's panels present them.
#pragma once

#include <algorithm>

// Holds a fixed table of pictures and text keys, looked up by number through of(). The numbers
// start at 1 and the rows stand in the order of the enumerators, so a new kind needs both at the
// same place, and a new last one also a new upper bound in of().
struct HeroKind {
    enum Type { flower = 1, sword, spear };

    const char *title, *motto, *halfBody, *wholeBody; // pictures
    const char *weapon, *feature, *skill;             // keys of texts

    static const HeroKind& of(int type);
};

inline const HeroKind& HeroKind::of(int type) {
    static constexpr HeroKind kinds[] = {
        {"CCBLoginResource/label_flower.png",
         "CCBLoginResource/role_flower_desc.png",
         "CCBLoginResource/role_1_half.png",
         "CCBLoginResource/role_1_normal.png",
         "fly_wheel",
         "high_attack_high_critical",
         "sweep_leaf"},
        {"CCBLoginResource/label_sword.png",
         "CCBLoginResource/role_sword_desc.png",
         "CCBLoginResource/role_2_half.png",
         "CCBLoginResource/role_2_normal.png",
         "big_sword",
         "high_attack_high_hp",
         "flame_kick"},
        {"CCBLoginResource/label_spear.png",
         "CCBLoginResource/role_spear_desc.png",
         "CCBLoginResource/role_3_half.png",
         "CCBLoginResource/role_3_normal.png",
         "long_spear",
         "high_attack_high_defence",
         "dragon_out"},
    };
    // A number out of range gives the nearest kind: 0 becomes 1 and picks row 0, 7 becomes 3 and
    // picks row 2.
    return kinds[std::clamp<int>(type, flower, spear) - flower];
}
