#pragma once

#include "base/common/KLinkArray.h"
#include "core/item/ItemRecipe.h"
#include "core/item/KItem.h"

#include <array>
#include <cstdint>

class KItemGenerator;

/// Nothing calls this yet: what wears equipment down.
enum class AbradeCause { Attack, Defend, Move, Equip };

/// The scales of the repair price.
struct RepairScales {
    int item = 0;   ///< percent of the item's price
    int magic = 0;  ///< each magic level adds one part in so many
    int level = 0;  ///< money for each level of the item
};

/// Hands out the records of the pool `Item` and builds items into them. Whoever gets an index frees it with Remove.
class KItemSet {
public:
    void Init();

    // The builders answer the pool index, or 0 when the pool is full or equipment has a negative version. An item that
    // the tables lack is handed out all the same, without a name.

    /// The item of a message that names a generation kind: gold and platinum equipment by AddGold, all else by
    /// AddCilentItem, a purple piece with the grade that its levels give.
    int AddServerItem(GenerationKind, const ItemRecipe&);
    int AddStallItem(GenerationKind, const ItemRecipe&);  ///< the same, but for an item on sale

    int AddCilentItem(const ItemRecipe&);  ///< an item that is owned, worn by another or linked in chat
    int AddGold(const ItemRecipe&);
    int Add(const KItem&);  ///< a copy

    void Remove(int index);  ///< an index that is not handed out is ignored

    int SearchID(uint32_t id) const;  ///< the newest item with this server id, or 0
    int FindFreeItemSet() const { return m_free.GetFirst(); }
    bool IsUsed(int index) const { return m_used.Contains(index); }
    int GetCount() const { return m_used.GetCount(); }

    const RepairScales& GetRepairScales() const { return m_repair; }

private:
    using EquipmentRoad = bool (KItemGenerator::*)(const ItemRecipe&, KItem&) const;

    int AddByKind(GenerationKind, ItemRecipe, EquipmentRoad);
    int AddByGenre(const ItemRecipe&, EquipmentRoad);
    template <class Generate>
    int Build(ItemRecipe, Generate);
    void LoadRates();

    KLinkArray m_free, m_used;
    std::array<std::array<int, kEquipParts>, 4> m_abrade{};
    RepairScales m_repair;

    // Nothing calls these yet.
public:
    int AddOther(const ItemRecipe&);  ///< an item on sale
    int AddRondomGold(const ItemRecipe&);
    int AddRong(int goldId, const ItemRecipe&);        ///< a fused piece, gold when the id is above 0
    void ReSetItem();                                  ///< frees every record
    void SetID(int index);                             ///< gives it an id of the client's own
    int GetAbradeRange(AbradeCause, EquipPart) const;  ///< a piece loses a point one time in so many; 0: never

private:
    static constexpr uint32_t kFirstId = 100;
    uint32_t m_nextId = kFirstId;
};

extern KItemSet ItemSet;
