#pragma once

#include "core/records/ObjRecords.h"
#include "engine/node/Types.h"

#include <span>
#include <string_view>

// What the foundry and the crafting window can be asked to do, and where the slots of each page lie.

enum class FoundryPage { Compound = 1, Distill = 5, Forge = 6, Enchase = 7, Atlas = 8 };
enum class FoundryCompoundMode { Refine = 2, UpCryolite = 3, UpPropMine = 4 };

/// In the core's numbers: the three modes of the first page, then the other pages.
enum class FoundryRequestType { Refine, UpCryolite, UpPropMine, Distill, Forge, Enchase, Atlas };

constexpr FoundryRequestType RequestTypeOf(FoundryPage page, FoundryCompoundMode mode) {
    return FoundryRequestType{(page == FoundryPage::Compound ? int(mode) : int(page)) - 2};
}

struct FoundryPageLayout {
    struct Label {
        std::string_view key;
        engine::Vec2 place;          ///< on the page's picture
        engine::Vec2 shareOfSize{};  ///< of that picture, which comes on top
    };

    FoundryPage page;
    std::string_view ruleKey, actionKey;
    /// All of them must be filled. Those behind them are for materials, which also lie in the materials room.
    int mainSlots;
    std::span<const Label> labels;
};

inline constexpr int kFoundryPages = 5;
std::span<const FoundryPageLayout, kFoundryPages> FoundryPages();  ///< in the order of their buttons
const FoundryPageLayout& LayoutOf(FoundryPage);

struct FoundryModeLayout {
    FoundryCompoundMode mode;
    std::string_view menuKey, ruleKey, chosenKey;
    std::string_view labelKey{}, secondLabelKey{};  ///< of all three slots; without them each has its own
};
std::span<const FoundryModeLayout> FoundryModes();

/// The cell of an item in a frame of this height. `area` is that of a material in the materials room.
engine::Rect SlotCell(FoundryPage, int slot, const KUiObjAtRegion& area, float frameHeight, float compoundPageWidth);
