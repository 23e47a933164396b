/*
 * Adds a piece's attributes to a character and takes them off by sending the negated attributes
 * the same way. ForEachActive chooses the slots from the count of active hidden slots and the
 * quality state, and the public methods pass it what to do with each. Nothing here records what
 * was added, so the caller has to remove with the count of hidden slots that is in force at that
 * moment.
 */
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"

// An item's attributes on the character that wears it.

static void Apply(KNpc& npc, const KMagicAttrib& attrib) {
    if (attrib.attribId != MagicAttribId::None) npc.ModifyAttrib(attrib);
}

static void TakeOff(KNpc& npc, const KMagicAttrib& attrib) { Apply(npc, attrib.Negated()); }

static int ActiveDarkSlots(ItemQualityState state) {
    // For gold the value is the level: below 5 no dark slot counts, from 5 to 9 the first one,
    // from 10 on all three.
    if (state.quality != ItemQuality::Gold || state.value < 5) return 0;
    return state.value < 10 ? 1 : kDarkSlots;
}

// Only a blue piece with a negative refine state, such as kRefinable, is refused its fusion
// attributes.
static bool FusionCounts(ItemQualityState state) { return state.quality != ItemQuality::Blue || state.value >= 0; }

/// Visits the magic, dark and fusion attributes that are in force.
template <class Visit>
static void ForEachActive(const KItem& item, int activeHidden, ItemQualityState state, bool withFusion, Visit visit) {
    for (int slot = 0; slot < kMagicSlots; slot++)
        if (KItem::IsMagicSlotActive(slot, activeHidden)) visit(item.m_MagicAttribs[slot]);
    for (int slot = 0; slot < ActiveDarkSlots(state); slot++) visit(item.m_DarkAttribs[slot]);
    if (!withFusion) return;
    for (const KMagicAttrib& attrib : item.m_FusionAttribs) visit(attrib);
}

void KItem::ApplyBaseAttribToNPC(KNpc& npc) const {
    for (const KMagicAttrib& attrib : m_BaseAttribs) Apply(npc, attrib);
}

void KItem::RemoveBaseAttribFromNPC(KNpc& npc) const {
    for (const KMagicAttrib& attrib : m_BaseAttribs) TakeOff(npc, attrib);
}

void KItem::ApplyMagicAttribToNPC(KNpc& npc, int activeHidden, ItemQualityState state, bool withBase) const {
    // A negative count makes the whole call do nothing, base attributes included.
    if (activeHidden < 0) return;
    if (withBase) ApplyBaseAttribToNPC(npc);
    ForEachActive(*this, activeHidden, state, FusionCounts(state), [&](const auto& attrib) { Apply(npc, attrib); });
}

void KItem::RemoveMagicAttribFromNPC(KNpc& npc, int activeHidden, ItemQualityState state) const {
    if (activeHidden < 0) return;
    RemoveBaseAttribFromNPC(npc);
    ForEachActive(*this, activeHidden, state, true, [&](const auto& attrib) { TakeOff(npc, attrib); });
}

void KItem::ApplyRideHorseYanAttribToNPC(KNpc& npc, int activeHidden, ItemQualityState state) const {
    if (activeHidden < 0) return;
    ForEachActive(*this, activeHidden, state, FusionCounts(state), [&](const KMagicAttrib& attrib) {
        // The test is a range over the enumeration, both ends included, so it depends on the order
        // in which the ids are declared.
        if (attrib.attribId >= MagicAttribId::poisonres_yan_p &&
            attrib.attribId <= MagicAttribId::anti_sorbdamage_yan_p)
            Apply(npc, attrib);
    });
}

static bool IsHiddenNumber(int hidden) { return hidden >= 1 && hidden <= kMagicSlots / 2; }

void KItem::ApplyHiddenMagicAttribToNPC(KNpc& npc, int hidden) const {
    // Hidden numbers 1, 2 and 3 stand for slots 1, 3 and 5; the check before keeps the index
    // inside the array.
    if (IsHiddenNumber(hidden)) Apply(npc, m_MagicAttribs[2 * hidden - 1]);
}

void KItem::RemoveHiddenMagicAttribFromNPC(KNpc& npc, int hidden) const {
    if (IsHiddenNumber(hidden)) TakeOff(npc, m_MagicAttribs[2 * hidden - 1]);
}
