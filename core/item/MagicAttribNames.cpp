/*
 * Converts between an attribute's number and its name, with an array for one direction and a hash
 * map for the other, both made from the list in MagicAttribId.h so that they can't differ in
 * spelling.
 */
#include "core/item/MagicAttribId.h"

#include <unordered_map>

#define ID(number, name) #name,
// The numbers are dropped here and an entry's place in the array is its index, which is right as
// long as the list counts up from 0 without a gap.
static constexpr std::string_view MAGIC_ATTRIB_STRING[] = {MAGIC_ATTRIB_IDS(ID)};
#undef ID

std::string_view g_MagicID2String(MagicAttribId id) {
    // Both bounds are needed because an id can be any 32-bit number. The upper one also shuts out
    // 348 to 354, although the array has strings for them.
    const bool inTable = id >= MagicAttribId::skill_begin && id < MagicAttribId::normal_end;
    return MAGIC_ATTRIB_STRING[static_cast<int>(inTable ? id : MagicAttribId::normal_end)];
}

MagicAttribId g_String2MagicID(std::string_view name) {
#define ID(number, name) {#name, MagicAttribId::name},
    // Built once, on the first call. The keys are views of string literals, which outlive the map,
    // so no text is copied.
    static const std::unordered_map<std::string_view, MagicAttribId> s_ids = {MAGIC_ATTRIB_IDS(ID)};
#undef ID
    const auto found = s_ids.find(name);
    return found != s_ids.end() ? found->second : MagicAttribId::None;
}
