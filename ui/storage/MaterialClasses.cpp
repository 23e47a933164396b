/*
 * Sorts an item into the classes that workshop rules ask for, as a set of bits. Equipment is
 * judged by its kind and colour alone. For the foundry, a material is judged by its folded name
 * and by its numbers, and the bits of both are joined. The label words are folded once, when the
 * `FoundryClasses` object is made, so a call folds only the item's name. The crafting window's
 * function shares the equipment branch but searches the unfolded name.
 */
#include "ui/storage/MaterialClasses.h"

#include "base/text/CoreStrings.h"
#include "base/text/NameFold.h"
#include "base/text/ServerTextNormalize.h"
#include "core/item/KItem.h"
#include "core/item/ZqFoundryItem.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace MaterialClass;

// --- Names -----------------------------------------------------------------------------------------------------------

std::string NormalizeNameForMatch(std::string_view tcvn3) {
    using namespace ServerTextNormalize;
    constexpr size_t kLongest = 255;
    const ZqDecodeOptions options{.encoding = ZqSourceEncoding::Tcvn3, .stripBom = true};
    std::string words;
    // Set while dropped signs are passed. The blank waits for the next kept sign, so a run of them
    // gives one blank and none stands at either end: "Do  Pho (3)" becomes "do pho 3".
    bool apart = false;
    for (const char c :
         FoldVietnameseToAsciiLower(StripColorTags(DecodeDisplayText(tcvn3.substr(0, kLongest), options).text))) {
        const bool kept = (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9');
        if (kept && apart && !words.empty()) words += ' ';
        if (kept) words += c;
        apart = !kept;
    }
    return words;
}

bool ContainsWholeWords(std::string_view text, std::string_view words) {
    if (words.empty()) return false;
    // A hit inside a longer word does not end the search. For "do pho" in "udo pho do pho" the hit
    // at 1 fails on the "u" before it, and the one at 8 counts.
    for (size_t at = text.find(words); at != text.npos; at = text.find(words, at + 1)) {
        const size_t end = at + words.size();
        if ((at == 0 || text[at - 1] == ' ') && (end == text.size() || text[end] == ' ')) return true;
    }
    return false;
}

// --- Numbers ---------------------------------------------------------------------------------------------------------

namespace {

struct Range {
    int first, last = first;
    bool Holds(int value) const { return value >= first && value <= last; }
};

// A single number in braces is both ends of its range, so {147} holds 147 alone.
constexpr struct {
    unsigned classes;
    int genre;
    Range detail, particular;
} kNumbered[] = {
    {BlueGemStone, 6, {1}, {147}},
    {BlueGemStone, 8, {1}, {0}},
    {Ore | StoneOrOre, 6, {1}, {149, 154}},
    {Ore | StoneOrOre, 6, {1}, {200, 205}},
    {Ore | StoneOrOre, 8, {2, 7}, {0}},
    {Luck, 6, {1}, {122, 124}},
    {Luck, 6, {1}, {1835}},
    {Luck, 4, {238, 240}, {0}},
    {Luck, 6, {16, 18}, {1}},
    {Luck, 7, {11, 13}, {1}},
};

// Compared with folded names, so these must be written as `NormalizeNameForMatch` writes: lower
// case, no accents, one blank between words.
constexpr struct {
    unsigned classes;
    std::string_view words;
} kNamed[] = {
    {BlueGemStone, "huyen tinh"}, {Luck, "phuc duyen"},    {Luck, "lam thuy tinh"},
    {Luck, "tu thuy tinh"},       {Luck, "luc thuy tinh"}, {DoPho, "do pho"},
};

unsigned If(bool condition, unsigned classes) { return condition ? classes : 0; }

unsigned EquipmentClasses(const KItem& piece) {
    const EquipmentKind kind = piece.GetEquipmentKind();
    return Equipment | If(piece.IsBlue(), Blue) | If(piece.IsPurple(), Purple) | If(kind == EquipmentKind::Ring, Ring) |
           If(kind == EquipmentKind::Amulet, Necklace) | If(kind == EquipmentKind::Pendant, Pendant);
}

}  // namespace

// --- The foundry's view ----------------------------------------------------------------------------------------------

FoundryClasses::Label FoundryClasses::LabelOf(std::string_view key) {
    // A label that folds to nothing matches no item, because `ContainsWholeWords` refuses empty
    // words.
    return {NormalizeNameForMatch(strCoreInfo[key]), NormalizeNameForMatch(KeyText(key))};
}

FoundryClasses::FoundryClasses()
    : m_gem(LabelOf("Label_Blue_GemStone")), m_luck(LabelOf("Label_PhucDuyen")), m_doPho(LabelOf("Label_DoPho")) {}

unsigned FoundryClasses::operator()(const KItem& item) const {
    constexpr int kMaterialGenres[] = {3, 4, 6, 7, 8};
    if (item.IsEquipment()) return EquipmentClasses(item);
    if (!std::ranges::count(kMaterialGenres, int(item.m_Genre))) return Anything;

    const std::string name = NormalizeNameForMatch(item.m_Name);
    const auto has = [&](const Label& label) {
        return ContainsWholeWords(name, label.stored) || ContainsWholeWords(name, label.displayed);
    };
    unsigned found = Material | If(has(m_gem), BlueGemStone) | If(has(m_luck), Luck) | If(has(m_doPho), DoPho);
    for (const auto& [classes, words] : kNamed) found |= If(ContainsWholeWords(name, words), classes);
    // The numbers add to what the name gave: genre 6, detail 1, particular type 150 is `Ore |
    // StoneOrOre` whatever the item is called.
    for (const auto& [classes, genre, detail, particular] : kNumbered)
        found |=
            If(genre == int(item.m_Genre) && detail.Holds(item.m_DetailType) && particular.Holds(item.m_ParticularType),
               classes);
    return found;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

unsigned CraftingClasses(const KItem& item) {
    if (item.IsEquipment()) return EquipmentClasses(item);
    if (item.m_Genre != ItemGenre::Quest && item.m_Genre != ItemGenre::Ore) return Anything;
    // `find` reports an empty text at 0 in any name, so a label without text is ruled out first.
    const auto has = [&](std::string_view key) {
        return !strCoreInfo[key].empty() && item.m_Name.find(KeyText(key)) != std::string::npos;
    };
    // A quest item can become `StoneOrOre` by its name, but `Ore` also needs the ore genre and a
    // type that carries an attribute.
    return Material | If(has("Label_Blue_GemStone"), BlueGemStone) | If(has("Label_DoPho"), DoPho) |
           If(item.m_Genre == ItemGenre::Ore && ZqFoundryItem::CarriesAttribute(item.m_ParticularType), Ore) |
           If(has("Label_Stone") || has("Label_Ore"), StoneOrOre) |
           If(has("Label_PhucDuyen") || has("Label_Glass_Gem"), Luck);
}
