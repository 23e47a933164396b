/*
 * Checks how worn equipment shapes the player's own character: who may wear a piece, what look and
 * figures it gives, and whether these go away again when it comes off, expires or wears out. The
 * fixture tests put items straight into the client's list, or let a simulated server give them,
 * then compare the character with values read before. The last test generalises this: a seeded
 * random run of wearing, riding and wearing out yields snapshots, and each is rebuilt on a fresh
 * character that gets just the same worn pieces. If the two differ, some change of equipment left
 * a trace behind.
 */
#include "core/npc/skill/KSkillManager.h"
#include "core/send/ClientMessage.h"
#include "engine/app/Clock.h"
#include "tests/core/Allocations.h"
#include "tests/core/ClientRecords.h"
#include "tests/core/bag/BagTest.h"

#include <random>

using Wearing = BagTest;
using enum EquipPart;
constexpr GenerationKind kGold = GenerationKind::Gold;

TEST_F(Wearing, RequirementsAreMetByTheOwnersCurrentFigures) {
    using enum MagicAttribId;
    // The figures differ from one another, so a requirement read against the wrong one would fail
    // its pair in the table.
    player.m_CurAttributes = {.strength = 31, .dexterity = 32, .vitality = 33, .energy = 34};
    player.m_Faction.m_nCurFaction = 3;
    player.m_Faction.m_nFirstFaction = 5;
    player.m_Task.SetSaveVal(130, 8);
    player.m_ReBorn.m_nValue = 2;
    g_SkillManager.m_nMaxSkillId = 100;
    own.m_SkillList.Slot(4)->SkillId = 77;
    // Each row gives a value that the character satisfies and one that it does not. Most are
    // thresholds, so strength 31 passes and 32 fails. item_noseries runs the other way round from
    // requireseries: for the same character 0 fails and 1 passes.
    struct {
        MagicAttribId id;
        int met, missed;
    } const cases[] = {
        {requirestr, 31, 32},   {requiredex, 32, 33},       {requirevit, 33, 34},     {requireeng, 34, 35},
        {requirelevel, 10, 11}, {requireseries, 0, 1},      {requiresex, 0, 1},       {requiremenpai, 3, 5},
        {requiremenpai, 7, 8},  {item_nouser, 3, 5},        {item_needskill, 77, 78}, {item_needreborn, 2, 3},
        {item_noseries, 1, 0},  {item_needtongban, 60, 61},
    };
    for (const auto& [id, met, missed] : cases) {
        EXPECT_TRUE(list.EnoughAttrib({id, met}, 60)) << static_cast<int>(id);
        EXPECT_FALSE(list.EnoughAttrib({id, missed}, 60)) << static_cast<int>(id);
    }

    // A named part must suit the piece: a ring may go to Ring2 but not to the amulet's place.
    const int ring = Own(kRing, InBag(0, 0));
    EXPECT_TRUE(list.CanEquip(ring, Ring2));
    EXPECT_FALSE(list.CanEquip(ring, Amulet));
    // With EquipPart::None no place is named, so the refusal comes from the unmet requirement
    // alone. The two soul lock fields set below lift it, although the requirement is still there.
    Item[ring].m_RequireAttribs[5] = {item_needcity};
    EXPECT_FALSE(list.CanEquip(ring, EquipPart::None));
    Item[ring].m_SoulLockId = Item[ring].m_SoulLockShowsLevel = 1;
    EXPECT_TRUE(list.CanEquip(ring, EquipPart::None));

    // The overloads differ: asked by index, a potion is refused, while the one that takes the item
    // itself accepts it when no part is named.
    const int potion = Own(kLifePotion, InBag(1, 0));
    EXPECT_FALSE(list.CanEquip(potion, EquipPart::None));
    EXPECT_TRUE(list.CanEquip(Item[potion], EquipPart::None));
}

TEST_F(Wearing, AWornExtraSlotTakesOnlyItsOwnPieceAndLeavesTheFiguresAlone) {
    player.UpdataCurData();
    // Copies only the NpcCurValues part of the character, after a recalculation, so that the
    // comparison at the end sees nothing but what the extra slot did.
    const NpcCurValues before = own;
    const int amulet = Own(kAmulet, {pos_hand});
    const ItemPos slot{pos_tonequip, 55};
    // Without a matching requirement on the amulet the exchange does nothing and the piece stays
    // in the hand.
    list.ExchangeItem(slot, slot);
    EXPECT_EQ(list.Hand(), amulet);

    // The value of item_needtongban names the extra slot the piece belongs to: 55 opens slot 55
    // and is refused for 56.
    Item[amulet].m_RequireAttribs[1] = {MagicAttribId::item_needtongban, 55};
    EXPECT_FALSE(list.CanTonEquip(amulet, 56));
    list.ExchangeItem(slot, slot);
    EXPECT_EQ(list.GetExtraSlot(55), amulet);
    EXPECT_TRUE(list.AutoMoveItem(slot, InBag(0, 0)));
    EXPECT_TRUE(before == own);
}

TEST_F(Wearing, PiecesGiveTheirLooksAndTakeThemAlong) {
    // The recipe is taken by value, so changing its level leaves the shared constant as it was;
    // the comma expression then returns the changed copy.
    const auto atLevel = [](ItemRecipe recipe, int level) { return recipe.level = level, recipe; };
    // The look usually follows the level, but the gold sword shows 40 and capes of level 8 and 10
    // show 10 and 12. Without a horse the look is -1, not 0 as for the other parts.
    struct {
        int item;
        EquipPart part;
        int NpcLook::*look;
        int on, off;
    } const cases[] = {
        {Make(atLevel(kHelm, 4)), Head, &NpcLook::m_nHelmType, 4, 0},
        {Make(atLevel(kArmor, 5)), Body, &NpcLook::m_nArmorType, 5, 0},
        {Make(atLevel(kSword, 6)), Weapon, &NpcLook::m_nWeaponType, 6, 0},
        {Make(kGoldSword, 1, kGold), Weapon, &NpcLook::m_nWeaponType, 40, 0},
        {Make(kGoldHelm, 1, kGold), Head, &NpcLook::m_nHelmType, 1, 0},
        {Make(atLevel(kHorse, 7)), Horse, &NpcLook::m_nHorseType, 7, -1},
        {Make(atLevel(kCape, 8)), Pifeng, &NpcLook::m_nCloakType, 10, 0},
        {Make(atLevel(kCape, 10)), Pifeng, &NpcLook::m_nCloakType, 12, 0},
        {Make(kMask), Mask, &NpcLook::m_nMaskTemplate, 20, 0},
    };
    for (const auto& [item, part, look, on, off] : cases) {
        list.Add(item, On(part));
        EXPECT_EQ(own.*look, on) << Item[item].m_Name;
        EXPECT_EQ(own.m_bRideHorse, part == Horse);
        list.Remove(item);
        EXPECT_EQ(own.*look, off) << Item[item].m_Name;
    }

    // The seal's third platinum word replaces the look of the armor beneath, so 33 shows instead
    // of 5 until the seal comes off.
    Own(atLevel(kArmor, 5), On(Body));
    const int seal = Make(kSeal), cape = Make(kCape), mask = Own(kMask, On(Mask));
    Item[seal].m_PlatinumWords[2] = 33;
    list.Add(seal, On(Yinjian));
    EXPECT_EQ(own.m_nArmorType, 33);
    // Level 17 looks like 7, while 20 and 30 look like 10 and not like 0, which gives the 12 seen
    // in the table above.
    for (const auto& [level, look] : {std::pair{17, 7}, {20, 12}, {30, 12}}) {  // above 10 they repeat
        Item[cape].m_Level = level;
        list.Add(cape, On(Pifeng));
        EXPECT_EQ(own.m_nCloakType, look) << level;
        list.Remove(cape);
    }
    // The lock has to arrive before the mask is removed: from then on the look 20 stays although
    // the mask is gone.
    rig.ReceiveRecords(Record(ServerMessageId::SyncMaskLock).Put(1, 1));
    list.Remove(seal);
    list.Remove(mask);
    EXPECT_EQ(own.m_nArmorType, 5);
    EXPECT_EQ(own.m_nMaskTemplate, 20);
}

TEST_F(Wearing, SeriesWakeHiddenAttributes) {
    // The series is set before the piece is added, because wearing it is what wakes the
    // attributes.
    const auto wear = [&](const ItemRecipe& recipe, EquipPart part, int series) {
        const int item = Make(recipe);
        Item[item].m_Series = series;
        list.Add(item, On(part));
        return item;
    };
    // The boots start with one active attribute from the character alone. The metal sword raises
    // that to 2, and after it is gone the helm adds two, giving 3.
    const int boots = wear(kBoots, Foot, 2);  // water, which the metal character strengthens
    EXPECT_EQ(list.GetActiveAttribNum(boots), 1);
    wear(kRing, Ring1, 0);
    EXPECT_EQ(list.GetEquipEnhance(Foot), 1) << "no neighbour of the boots";
    const int sword = wear(kSword, Weapon, 0);
    EXPECT_EQ(list.GetEquipEnhance(Foot), 2);
    list.Remove(sword);
    wear(kHelm, Head, 0);
    EXPECT_EQ(list.GetEquipEnhance(Foot), 3) << "the head stands twice in their row";
    EXPECT_EQ(list.GetEquipEnhance(Head), 0);
    EXPECT_EQ(list.GetEquipEnhance(Pifeng), 3);
}

TEST_F(Wearing, ASuitWakesEverythingOnceEnoughOfItIsWorn) {
    rig.folder.AddLoose("settings/item/004/suite_activate_count.txt", "id\tpieces\n1\t2\n");
    player.UpdataCurData();
    const int bareMana = own.m_nCurManaMax;
    // The helm is worn and the armor only carried, which is one piece of the two needed. The
    // colour tells these apart: 2 for a worn piece, 1 for one merely owned, 0 for one that is
    // absent.
    const int helm = Own(kGoldHelm, On(Head), 1, kGold), armor = Own(kGoldArmor, InBag(0, 0), 1, kGold);
    EXPECT_EQ(own.m_nCurManaMax, bareMana);
    EXPECT_EQ(list.GetGoldColor(kGoldSet, 1), 2);
    EXPECT_EQ(list.GetGoldColor(kGoldSet, 2), 1);
    EXPECT_EQ(list.GetGoldColor(kGoldSet, 3), 0);

    list.CompleteMoveItemAfterServerAck(PlaceOf(armor), On(Body));
    EXPECT_TRUE(list.GetIfActive());
    EXPECT_EQ(own.m_nCurManaMax, bareMana + 100);
    list.Remove(helm);
    EXPECT_EQ(own.m_nCurManaMax, bareMana);
    // A forced suit counts as active even though only the armor is still worn.
    own.m_nForcedSuit = 1;
    EXPECT_TRUE(list.GetIfActive());
}

TEST_F(Wearing, WeaponDamage) {
    player.m_CurAttributes.strength = 52;
    EXPECT_EQ(list.GetWeaponDamage().max, 11);
    // The percentage word stands twice, with the flat bonus to the maximum between, so 19 and 45
    // pin down how repeats and order are handled.
    Item[Own(kSword, On(Weapon))].m_MagicAttribs = {{{MagicAttribId::weapondamagemin_v, 3},
                                                     {MagicAttribId::weapondamageenhance_p, 20},
                                                     {MagicAttribId::weapondamagemax_v, 10},
                                                     {MagicAttribId::weapondamageenhance_p, 30}}};
    EXPECT_EQ(list.GetWeaponDamage().min, 19);
    EXPECT_EQ(list.GetWeaponDamage().max, 45);
}

TEST_F(Wearing, APieceStopsWorkingInTheMinuteOfItsExpiry) {
    player.UpdataCurData();
    const int bareLife = own.m_nCurLifeMax;
    KItem& amulet = Item[Own(kAmulet, On(Amulet))];
    amulet.m_RefineState = 1;
    amulet.m_Durability = 10;
    amulet.SetTime(2030, 5, 17, 12, 30);
    // tm counts months from 0 and years from 1900, so this is 12:29:59 on 17 May 2030, one second
    // before the expiry set above with a plain month 5. The -1 lets mktime work out daylight
    // saving itself.
    tm before{.tm_sec = 59, .tm_min = 29, .tm_hour = 12, .tm_mday = 17, .tm_mon = 4, .tm_year = 130, .tm_isdst = -1};
    engine::clock().setWall(std::chrono::system_clock::from_time_t(mktime(&before)));
    list.CheckBianShiItemTime();
    EXPECT_EQ(own.m_nCurLifeMax, bareLife + 35);
    EXPECT_EQ(AllocationsIn([&] { list.CheckBianShiItemTime(); }), 0u);
    rig.Wait(1s);
    // The second check must not take the 35 life off again.
    for (int check = 0; check < 2; check++) list.CheckBianShiItemTime();
    EXPECT_EQ(own.m_nCurLifeMax, bareLife);
}

TEST_F(Wearing, APieceCanLoseItsAttributesAndStayOn) {
    const int armor = Own(kArmor, On(Body));
    const int defence = own.m_nCurDefence;
    // Naming a part where the piece is not worn is refused. With the right part the 30 defence
    // goes, yet the armor stays in its slot.
    EXPECT_FALSE(list.tempUnEquip(armor, Head));
    EXPECT_TRUE(list.tempUnEquip(armor, Body));
    EXPECT_EQ(std::pair(own.m_nCurDefence, list.GetEquipment(Body)), std::pair(defence - 30, armor));
}

TEST_F(Wearing, OnlyEquipmentWearsOutAndARepairBringsItBack) {
    const uint32_t potions = server.Give(kPotions, 3, {ItemPlace::Bag});
    const uint32_t ring = server.Give(kOneRing, 1, {ItemPlace::Worn, 7});
    const uint32_t armor = server.Give(Wearable(kArmor, 2, 3, {Body}), 4, {ItemPlace::Worn, 1});
    const int defence = own.m_nCurDefence;
    // The armor works at 4 and stops at 3. The potions, also 3 in number, stay usable, as does the
    // ring with 1.
    server.Say(server.bag.SetAmount(armor, 3));
    server.Run(1s);
    EXPECT_EQ(own.m_nCurDefence, defence - 30);
    EXPECT_TRUE(Item[list.SearchID(potions)].m_Usable);
    EXPECT_TRUE(Item[list.SearchID(ring)].m_Usable);

    server.Say(server.bag.SetAmount(armor, 40));
    server.Run(1s);
    EXPECT_EQ(own.m_nCurDefence, defence);
    rig.recording = false;
    EXPECT_EQ(AllocationsIn([&] { list.CheckBianShiItemTime(), PollClientItemMoveState(); }), 0u);
}

// --- Any sequence of wearing leaves the figures of a fresh character in the same pieces ------------------------------

namespace {
struct Outfit {
    std::vector<practice::OwnedItem> worn;
    bool rides = false;
    NpcCurValues figures;
    PlayerAttributes attributes;
    bool hasSuit = false;
};
}  // namespace

// Builds 13 ordinary pieces and two copies of each of three gold ones. The caller's generator is
// drawn on for series and seed, so the same starting seed gives the same wardrobe.
static std::vector<Goods> Wardrobe(std::mt19937& random) {
    std::vector<Goods> pieces{
        kOneSword,
        kOneRing,
        kOneRing,
        Wearable(kDart, 1, 1, {Weapon}),
        Wearable(kArmor, 2, 3, {Body}),
        Wearable(kAmulet, 2, 1, {Amulet}),
        Wearable(kBoots, 2, 2, {Foot}),
        Wearable(kBelt, 2, 1, {Belt}),
        Wearable(kHelm, 2, 2, {Head}),
        Wearable(kCuff, 1, 2, {Cuff}),
        Wearable(kPendant, 1, 2, {Pendant}),
        Wearable(kHorse, 2, 3, {Horse}),
        Wearable(kSeal, 1, 1, {Yinjian}),
    };
    for (Goods& piece : pieces) {
        piece.generation = 2;
        piece.magicLevels = {kLifeRow, kManaRow, kStrengthRow, kDexterityRow, kStrengthRow, kManaRow};
    }
    for (Goods piece : {Wearable(kGoldHelm, 2, 2, {Head}), Wearable(kGoldArmor, 2, 3, {Body}),
                        Wearable(kGoldSword, 1, 3, {Weapon})}) {
        piece.generation = 1;
        piece.level = 10;
        pieces.insert(pieces.end(), 2, piece);
    }
    for (Goods& piece : pieces) {
        piece.series = random() % 2 * 2;  // metal strengthens water
        piece.seed = random();
    }
    return pieces;
}

static Outfit OutfitOf(ItemServer& server) {
    // The snapshot is valid only once client and server agree, hence the settling before any
    // figure is read.
    server.Settle();
    EXPECT_EQ(server.Differences(), "");
    const KNpc& own = *OwnNpc();
    Outfit outfit{{}, own.m_bRideHorse, own, ClientPlayer().m_CurAttributes, ClientPlayer().m_ItemList.GetIfActive()};
    std::ranges::copy_if(server.bag.Items(), std::back_inserter(outfit.worn),
                         [](const auto& item) { return item.spot.place == ItemPlace::Worn; });
    // What is in the pools is no matter of equipment.
    outfit.figures.m_nCurLife = outfit.figures.m_nCurMana = outfit.figures.m_nCurStamina = outfit.figures.m_nCurGauge =
        0;
    return outfit;
}

static void SwitchRiding() { ClientMessage(ClientMessageId::Ride).Send(); }

static std::vector<Outfit> DressAtRandom() {
    CoreRig rig(AddItemTables);
    rig.EnterWorld();
    ItemServer server(rig);
    KItemList& list = ClientPlayer().m_ItemList;
    std::mt19937 random(11);
    for (const Goods& piece : Wardrobe(random)) {
        const auto spot = server.bag.FreeSpot(piece);
        // What no longer fits in the bag goes to storage, so both together must have room for the
        // whole wardrobe.
        server.Give(piece, 30, spot ? *spot : *server.bag.FreeSpot(piece, ItemPlace::Storage));
    }

    std::vector<Outfit> outfits;
    // 1200 actions with a snapshot after every 30th make 40 outfits.
    for (int action = 1; action <= 1200; action++) {
        const uint32_t id = server.bag.Items()[random() % server.bag.Items().size()].id;
        const ItemListSlot slot = list.Slot(list.SearchItemsIdx(id));
        const KItem& piece = Item[slot.item];
        const auto chance = random() % 10;
        // Chance 0 wears the piece down to 2 and chance 1 restores it to 30. Indestructible pieces
        // fall through to the moves below, as does chance 2 when no horse is worn.
        if (chance < 2 && piece.m_Durability != KItem::kIndestructible) {
            server.Say(server.bag.SetAmount(id, chance ? 30 : 2));
        } else if (chance == 2 && list.GetEquipment(Horse)) {
            SwitchRiding();
        } else if (slot.pos.place == pos_hand) {
            const auto cell = list.SearchItemPosition(piece.m_Width, piece.m_Height, room_repository);
            SendClientCmdMoveItem(*cell, *cell);
        } else if (slot.pos.place != pos_equip) {
            ClientPlayer().ApplyUseItem(slot.item, slot.pos);
        } else if (chance < 6) {
            list.AutoChangeItem(slot.item);
        }
        server.Run(120ms);
        if (action % 30 == 0) outfits.push_back(OutfitOf(server));
    }
    return outfits;
}

TEST(WearingSequence, LeavesTheFiguresOfAFreshCharacterInTheSamePieces) {
    int suits = 0, riders = 0, wornOut = 0;
    for (const Outfit& outfit : DressAtRandom()) {
        CoreRig rig(AddItemTables);
        rig.EnterWorld();
        ItemServer server(rig);
        for (const practice::OwnedItem& piece : outfit.worn) server.Give(piece.goods, piece.amount, piece.spot);
        // The ride request toggles, so it may be sent only when the fresh character's state
        // differs.
        if (OwnNpc()->m_bRideHorse != outfit.rides) SwitchRiding();
        const Outfit fresh = OutfitOf(server);

        // The single figures print both values on a mismatch; the comparisons of whole structures
        // below only tell that something differs.
        EXPECT_EQ(outfit.figures.m_nCurLifeMax, fresh.figures.m_nCurLifeMax);
        EXPECT_EQ(outfit.figures.m_nCurManaMax, fresh.figures.m_nCurManaMax);
        EXPECT_EQ(outfit.figures.m_nCurDefence, fresh.figures.m_nCurDefence);
        EXPECT_EQ(outfit.figures.m_nCurRunSpeed, fresh.figures.m_nCurRunSpeed);
        EXPECT_TRUE(outfit.figures == fresh.figures);
        EXPECT_TRUE(outfit.attributes == fresh.attributes);
        suits += outfit.hasSuit;
        riders += outfit.rides;
        // Pieces are given with 30 and only the random run sets 2, so an amount of 2 marks a
        // worn-out piece.
        wornOut += std::ranges::count(outfit.worn, 2, &practice::OwnedItem::amount) > 0;
    }
    // Keeps the test from passing emptily: the run must have produced at least one outfit with a
    // suit, one rider and one with a worn-out piece.
    EXPECT_GT(std::min({suits, riders, wornOut}), 0) << suits << " " << riders << " " << wornOut;
}
