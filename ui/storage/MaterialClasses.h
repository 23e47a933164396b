#pragma once

#include <string>
#include <string_view>

class KItem;

/// What an item is to the rules of a workshop: any number of these.
namespace MaterialClass {
enum : unsigned {
    Anything = 0,
    Equipment = 1 << 0,
    Blue = 1 << 1,
    Purple = 1 << 2,
    Ring = 1 << 3,
    Necklace = 1 << 4,
    Pendant = 1 << 5,
    Material = 1 << 6,  ///< and so is each of those below
    BlueGemStone = 1 << 7,
    Ore = 1 << 8,         ///< that can be raised or inlaid
    StoneOrOre = 1 << 9,  ///< that takes an attribute up
    Luck = 1 << 10,
    DoPho = 1 << 11,
};
}

/// The foundry's view: by an item's numbers, or by the words of its name. The words to look for are prepared once.
class FoundryClasses {
public:
    FoundryClasses();
    unsigned operator()(const KItem&) const;

private:
    struct Label {
        std::string stored, displayed;
    };
    static Label LabelOf(std::string_view key);

    Label m_gem, m_luck, m_doPho;
};

/// The plain lower-case words of a TCVN3 text, a blank between them.
std::string NormalizeNameForMatch(std::string_view tcvn3);
bool ContainsWholeWords(std::string_view text, std::string_view words);  ///< of such texts; no words are in none

// Nothing calls these yet.

/// The crafting window's view: mostly by the bytes of the name.
unsigned CraftingClasses(const KItem&);
