/*
 * Turns records of the item tables into attributes. FillAttribFromRecord draws the three values of
 * a record through DrawInRange, one after the other from the shared random sequence, and takes
 * over the record's id as it stands. Translating a table's number into the client's is a separate
 * step, AttribOfTableId, which a caller has to take itself.
 */
#include "core/item/MagicDraw.h"

#include "base/common/KRandom.h"
#include "core/Wrapping.h"

int DrawInRange(ValueRange range) {
    // Two negative bounds are measured from the minimum downwards: -3 to -8 gives a span of 5,
    // g_Random is asked with 6, and the result is taken off -3. With bounds of mixed sign, such as
    // -2 to 3, the span is also 5 but is added to -2.
    const bool negative = range.min < 0 && range.max < 0;
    const int span = negative ? WrapSub(range.min, range.max) : WrapSub(range.max, range.min);
    // Two negative bounds in rising order count as reversed: -8 to -3 has a span of -5 and gives
    // 0.
    if (span < -1) return 0;
    // The sum is unsigned, so the largest span can't overflow and a span of -1 becomes 0. A range
    // of one value still calls g_Random, with 1. A shortcut for it could shift the draws that
    // follow in the sequence.
    const int64_t drawn = g_Random(static_cast<uint32_t>(span) + 1);
    return Wrap(negative ? range.min - drawn : range.min + drawn);
}

KMagicAttrib FillAttribFromRecord(const KMACP* record) {
    if (!record) return {};
    const auto& [first, second, third] = record->Values;
    // A braced list is evaluated from left to right, so the values are drawn in the order first,
    // second, third. Ordinary function arguments would not guarantee that order, and the same
    // sequence could then give other items.
    return {static_cast<MagicAttribId>(record->AttribId), DrawInRange(first), DrawInRange(second), DrawInRange(third)};
}

MagicAttribId AttribOfTableId(int id) {
    using enum MagicAttribId;
    // The shift isn't constant, so it can't be replaced by a sum: 228 becomes 267, which is 39
    // more, while 229 becomes 269 and 230 becomes 268. Pass only numbers that come from a table,
    // as a client id such as 229, reduceskillcd1, would be turned into lightingres_yan_p.
    switch (id) {
        case 228: return poisonres_yan_p;
        case 229: return lightingres_yan_p;
        case 230: return fireres_yan_p;
        case 231: return physicsres_yan_p;
        case 232: return coldres_yan_p;
        case 233: return lifemax_yan_v;
        case 234: return lifemax_yan_p;
        case 235: return manamax_yan_v;
        case 236: return manamax_yan_p;
        case 237: return sorbdamage_yan_p;
        case 238: return fastwalkrun_yan_p;
        case 239: return attackspeed_yan_v;
        case 240: return castspeed_yan_v;
        case 241: return allres_yan_p;
        case 243: return skill_enhance;
        case 245: return fasthitrecover_yan_v;
        case 246: return five_elements_enhance_v;
        case 247: return five_elements_resist_v;
        case 249: return add_alldamage_p;
        // Also takes the gaps 242, 244 and 248, which keep their number.
        default: return static_cast<MagicAttribId>(id);
    }
}
