/*
 * Writes an item as a row of numbers for a chat link and picks the colour of its name. `KindOf`
 * sorts the item by genre and quality, and `ChatItemLink` sets the result among its other values
 * and adds a checksum. A reader knows the numbers only by their places, so order and count must
 * stay.
 */
#include "ui/item/ChatItemLink.h"

#include "core/item/KItem.h"

#include <zlib.h>

namespace {

constexpr int kCheckModulus = 9999;

/// The genre, a number that the kind word carries above it, and the two values after that word.
struct Kind {
    int genre, subkind, first, second;

    // The subkind starts above the lowest four bits: genre 0 with subkind 2 gives 32.
    int64_t Word() const { return genre + int64_t{subkind} * 16; }
};

Kind KindOf(const KItem& item) {
    using enum GenerationKind;
    const int genre = static_cast<int>(item.m_Genre), detail = item.m_DetailType, particular = item.m_ParticularType;
    if (item.m_Genre == ItemGenre::Script) return {genre, detail, detail, particular};
    if (item.m_Genre == ItemGenre::Quest) return {genre, 0, detail, item.m_StackCount};
    if (!item.IsEquipment()) return {genre, detail, particular, item.m_StackCount};
    // Gold ids count from 1 in the item but from 0 in the link, as 0 here means no gold item.
    if (item.m_GoldId >= 1) return {genre, int(item.m_Platinum ? Platinum : Gold), item.m_GoldId - 1, particular};
    return {genre, int(item.IsPurple() ? Purple : Ordinary), detail, particular};
}

int64_t AppearanceClass(const KItem& item, const Kind& kind) {
    constexpr int kLucky = 3, kBroken = 5;
    const int64_t ofKind = kind.Word() / 16 % 16;
    if (!item.IsEquipment()) return ofKind;
    // A maximum of 0 means that the item does not wear out. Broken goes before lucky.
    if (item.GetMaxDurability() != 0 && item.m_Durability == 0) return kBroken;
    return ofKind == 0 && item.m_Luck >= 1 ? kLucky : ofKind;
}

}  // namespace

std::string ChatItemLink(const KItem& item) {
    const Kind kind = KindOf(item);
    const MagicLevels& magic = item.m_MagicLevels;
    // clang-format off
    const int64_t checked[] = {
        0, 0, 0, kind.Word(), kind.first, kind.second,
        item.m_Level, item.m_Series, item.m_TableVersion, item.m_RandSeed,
        magic[1], magic[2], magic[4], magic[3], magic[5], magic[0],
        item.m_Luck, item.GetMaxDurability(), item.m_Durability, AppearanceClass(item, kind),
        item.m_GoldId >= 1 ? item.m_GoldId - 1 : 0, 0, 0, -1,
    };
    // clang-format on
    std::string text = "<item=";
    // Values are cut to 32 bits with a sign, so 4294967295 is written as -1.
    for (const int64_t value : checked) text += std::to_string(static_cast<int32_t>(value)) + ",";

    // The checksum is taken as if the text ended here; the comma then comes back so that the link
    // can go on.
    text.back() = '>';
    const auto check = static_cast<int32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(text.data()), text.size()));
    text.back() = ',';
    // The remainder keeps the sign of the cast: a checksum of 0xFFFFFFFF gives -1, where an
    // unsigned one would give 6834.
    return text + std::to_string(check % kCheckModulus) + ",0,0>";
}

int ChatLinkColor(const KItem& item) {
    constexpr int kWhite = 1, kRed = 2, kBlue = 4, kYellow = 5;
    // Gold is tested first, so a worn-out gold item stays yellow.
    if (item.m_GoldId > 0) return kYellow;
    if (item.m_Durability == 0) return kRed;
    return item.IsBlue() ? kBlue : kWhite;
}
