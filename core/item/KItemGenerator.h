#pragma once

#include "core/item/ItemRecipe.h"
#include "core/item/KLibOfBPT.h"

#include <cstdint>
#include <optional>

/// The terms on which a shop sells an item. A price that is not above 0 leaves the table's.
struct ShopTerms {
    int price = 0;
    int basePrice = 0;
    int bound = 0;
    int currency = 0;

    void ApplyTo(KItem&) const;
};

/// Builds items from the tables. The server sends a seed in place of the attributes, so every road must make the
/// server's draws in the server's order, also those whose result is not used.
///
/// The caller stores `m_RandSeed` and `m_TableVersion` in the item first. False: the tables have no such row.
class KItemGenerator {
public:
    bool Init(int version);
    const KLibOfBPT& Tables() const { return m_BPTLib; }

    // Equipment. In the random mode the first two are also false, with a good item, for a kind above the mask.
    bool Gen_EquipmentCilent(const ItemRecipe&, KItem&) const;  ///< an item of the server
    bool Gen_EquipmentRong(const ItemRecipe&, KItem&) const;    ///< an item of a stall
    /// Goods of a shop. In the fixed blue mode the refine state raises the attributes' levels.
    bool Gen_Equipment(const ItemRecipe&, KItem&, const ShopTerms&) const;
    bool GetEquipmentCommonAttrib(const ItemRecipe&, KItem&) const;  ///< without magic attributes

    /// Draws an attribute for each level, up to the first for which there is none. Nothing for a kind above the mask.
    std::optional<MagicAttribs> Gen_MagicAttrib(int kind, const MagicLevels&, int series, int luck, int version) const;

    // Gold and platinum pieces. The platinum piece by index goes by the item's `m_Luck`.
    bool GetGoldItemByIndex(const ItemRecipe&, KItem&) const;
    bool GetPlatinaByIndex(const ItemRecipe&, KItem&) const;
    bool GetGoldItemByRong(const ItemRecipe&, KItem&) const;  ///< with fusion attributes
    bool GetPlatinaItemByRong(const ItemRecipe&, KItem&) const;

    // The other genres
    bool Gen_Medicine(int detail, int level, KItem&, int stack) const;
    bool Gen_Quest(int detail, KItem&, int stack, int level) const;
    bool Gen_MagicScript(int detail, int particular, KItem&, int stack, int level) const;
    bool Gen_Fusion(int index, KItem&, int stack, int level, int series) const;
    bool Gen_Mine(const ItemRecipe&, KItem&) const;
    bool Gen_TownPortal(KItem&) const;
    bool Gen_MedicineShop(int detail, int level, KItem&, int stack, const ShopTerms&) const;
    bool Gen_QuestShop(int detail, KItem&, int stack, int level, const ShopTerms&) const;
    bool Gen_MineShop(ItemRecipe, KItem&, const ShopTerms&) const;
    bool GetMedicineCommonAttrib(int detail, int level, KItem&) const;  ///< the row alone

private:
    KLibOfBPT m_BPTLib;

    // Nothing calls these yet.
public:
    // The stall's road and the shop's, with fusion attributes in every mode.
    bool Gen_paiEquipment(const ItemRecipe&, KItem&) const;
    bool Gen_ExistEquipment(const ItemRecipe&, KItem&) const;

    bool GetGoldItemByRandom(ItemRecipe, KItem&) const;
};

extern KItemGenerator ItemGen;

/// One generator serves every version; null for a negative one.
inline const KItemGenerator* GetItemGeneratorForVersion(int version) { return version >= 0 ? &ItemGen : nullptr; }
