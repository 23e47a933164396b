/*
 * Puts the attributes of one item on a character, takes them off again and compares a single sum
 * of life. Fill gives every attribute its own bit and clears the sums, so it has to come before
 * each round. The number of active hidden attributes and the quality state then decide which bits
 * appear.
 */
#include "core/npc/KNpc.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using enum ItemQuality;

namespace {

/// An item whose every attribute gives another bit of life, so that the sum tells which were applied: fusion, dark, magic
/// and base from the highest bit down.
struct ItemOnCharacter : testing::Test {
    void Fill(MagicAttribId id) {
        int bit = 1;
        const auto next = [&] { return KMagicAttrib{id, std::exchange(bit, 2 * bit)}; };
        // The first base attribute has no kind; if it were applied all the same, bit 20 would show
        // up in the sum.
        item.m_BaseAttribs = {{{MagicAttribId::None, 1 << 20}, next()}};
        std::ranges::generate(item.m_MagicAttribs, next);
        std::ranges::generate(item.m_DarkAttribs, next);
        item.m_FusionAttribs[5] = next();
        npc.m_nLifeMaxNormal = npc.m_nLifeMaxYan = 0;
    }

    ItemRig rig;
    KNpc& npc = Npc[rig.EnterWorld()];
    KItem item;
};

}  // namespace

TEST_F(ItemOnCharacter, OnlyActiveAttributesCount) {
    // Of the six magic bits, read from the right, the first, third and fifth are open and the
    // others hidden: two active ones turn 010101 into 011111. Dark bits need Gold and grow with
    // its value, none at 4, one at 5 and three at 10. With -1 active nothing applies.
    const struct {
        int activeHidden;
        ItemQualityState state;
        int applied;
    } cases[] = {
        {0, {}, 0b1'000'010101'1},         {2, {Purple, -1}, 0b1'000'011111'1},
        {3, {Gold, 4}, 0b1'000'111111'1},  {0, {Gold, 5}, 0b1'001'010101'1},
        {1, {Gold, 10}, 0b1'111'010111'1}, {0, {Blue, 10}, 0b1'000'010101'1},
        {0, {Blue, -1}, 0b0'000'010101'1}, {-1, {Gold, 10}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Fill(MagicAttribId::lifemax_v);
        item.ApplyRideHorseYanAttribToNPC(npc, c.activeHidden, c.state);
        item.ApplyMagicAttribToNPC(npc, c.activeHidden, c.state, true);
        EXPECT_EQ(npc.m_nLifeMaxNormal, c.applied);
        item.RemoveMagicAttribFromNPC(npc, c.activeHidden, c.state);
        const bool fusionWasHeldBack = c.state.quality == Blue && c.state.value < 0;
        EXPECT_EQ(npc.m_nLifeMaxNormal, fusionWasHeldBack ? -0b1'000'000000'0 : 0);

        Fill(MagicAttribId::lifemax_yan_v);
        item.ApplyRideHorseYanAttribToNPC(npc, c.activeHidden, c.state);
        // This call leaves out the base attribute, so the lowest bit is cleared from the expected
        // sum.
        EXPECT_EQ(npc.m_nLifeMaxYan, c.applied & ~1);
    }
}

TEST_F(ItemOnCharacter, HiddenAttributesComeAndGoOneByOne) {
    Fill(MagicAttribId::lifemax_v);
    item.ApplyMagicAttribToNPC(npc, 1, {}, false);
    // Hidden attributes count from 1, so 0 and 4 do nothing and 3 adds the top magic bit: 010111
    // becomes 110111, and removing number 1 leaves 110101. The false above kept the base bit out.
    for (const int hidden : {0, 3, 4}) item.ApplyHiddenMagicAttribToNPC(npc, hidden);
    item.RemoveHiddenMagicAttribFromNPC(npc, 1);
    EXPECT_EQ(npc.m_nLifeMaxNormal, 0b1'000'110101'0);
}
