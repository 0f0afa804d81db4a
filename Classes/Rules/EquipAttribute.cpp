/*
 * Turns attribute kinds and strengthening levels into words of the player's language, which it
 * looks up by text key.
 */
#include "Rules/EquipAttribute.h"

#include "Utility/LocalLanguage.h"
#include "engine/log.h"

std::string attrcal::EquipAttribute::getTypeName(std::uint32_t kind) {
    // The order has to follow EquipAttributeType_t, since the kind is the index. The null entry at
    // 0 is never looked up, because isAttribute() turns away attrNone along with numbers past the
    // end.
    static constexpr ByAttribute<const char*> keys = {nullptr,
                                                      "txt_hp2",
                                                      "txt_out_attack",
                                                      "txt_out_defend",
                                                      "txt_in_attack",
                                                      "txt_in_defend",
                                                      "txt_def_crit",
                                                      "txt_crit",
                                                      "txt_recover_hp",
                                                      "txt_reduce_hurt",
                                                      "txt_add_hurt"};
    return isAttribute(kind) ? LocalLanguage::getLocalString(keys[kind]) : std::string();
}

std::string attrcal::EquipAttribute::getQualityName(std::uint32_t strengthenLevel) {
    // The level is formatted into the text itself, so the name differs from level to level.
    std::string name = LocalLanguage::formatLocalString("str_for_strengthen_level", strengthenLevel);
    logLine("test===%s   lv  %d", name.c_str(), int(strengthenLevel));
    return name;
}
