#pragma once

#include "sample/Ids.h"
#include "sample/server/game/Bag.h"
#include "sample/server/game/GameTables.h"

#include <map>
#include <string>
#include <tuple>

namespace practice {

/// The parts of the body whose pieces are seen.
enum class BodyPart { Head = 0, Body = 1, Weapon = 3, Mount = 10, Mask = 11, Mantle = 12 };

namespace Genre {
inline constexpr int Equipment = 0, Medicine = 1, TownPortal = 5;
}

/// A kind of item at one level.
struct ItemRow {
    Goods goods;  ///< a plain piece of it
    std::string name;
    int detail = 0;  ///< as in the table: the goods of a gold piece have its row there
    int object = 0;  ///< the data id of what shows it on the ground
    int price = 0;
    int durability = 1;
    int look = 0;
    std::vector<std::array<int32_t, 4>> attributes;  ///< the base ones, each its type and three values
    Range damage;                                    ///< of a weapon
    int life = 0, mana = 0;                          ///< that a medicine gives back
};

/// What the server knows of items. All throw for what the tables lack.
class ItemTables {
public:
    explicit ItemTables(const std::string& world);

    const ItemRow& Plain(sample::ItemKind, int level = 1) const;
    const ItemRow& Gold(int index) const;
    const ItemRow& Platinum(int index) const;
    const ItemRow& Of(const Goods&) const;

private:
    using Key = std::tuple<int, int, int, int, int>;
    static Key KeyOf(const Goods&);

    std::map<Key, ItemRow> m_rows;
};

/// The same piece with two magic attributes, which the client draws from the seed.
Goods Blue(Goods, uint32_t seed);

}  // namespace practice
