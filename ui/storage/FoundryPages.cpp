/*
 * Holds the layout of the five foundry pages and the three compound modes as constant tables, and
 * works out where a slot lies in the frame. SlotCell is the way in: it asks LayoutOf how many main
 * slots the page has, takes the cell from MainCell or MaterialCell, and turns the result from a y
 * that grows downward into one that grows upward. Nothing here keeps state, so the same arguments
 * give the same cell.
 */
#include "ui/storage/FoundryPages.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using enum FoundryPage;

namespace {

using Label = FoundryPageLayout::Label;

constexpr std::string_view kGem = "Label_Blue_GemStone", kMaterial = "Label_Material", kBlue = "Label_Blue_Item";
// Lifts a label by half the picture's height: {55, 20} on a picture 200 high comes to y = 120.
constexpr Vec2 kHalfHeight{0, 0.5f};

constexpr Label kCompoundLabels[] = {
    {"Label_Ring", {-5, -50}, {0.25f, 1}}, {"Label_Necklace", {-50, 65}, {0.5f, 0}}, {"Label_Pendant", {20, 65}}};
constexpr Label kDistillLabels[] = {{kBlue, {55, 20}, kHalfHeight},
                                    {kGem, {115, 175}},
                                    {"Label_Stone", {115, 98}},
                                    {kMaterial, {175, 20}, kHalfHeight}};
constexpr Label kForgeLabels[] = {{kBlue, {110, 20}, kHalfHeight}, {kGem, {195, 210}}};
constexpr Label kEnchaseLabels[] = {{"Label_Purple_Item", {55, 20}, kHalfHeight},
                                    {kGem, {115, 155}},
                                    {"Label_Ore", {115, 115}},
                                    {kMaterial, {175, 20}, kHalfHeight}};
constexpr Label kAtlasLabels[] = {{"Label_DoPho", {68, 120}}, {kGem, {159, 120}},      {kMaterial, {25, 120}},
                                  {kMaterial, {49, 60}},      {kMaterial, {49, 188}},  {kMaterial, {110, 120}},
                                  {kMaterial, {175, 60}},     {kMaterial, {175, 188}}, {kMaterial, {195, 120}}};

// The fourth value is mainSlots. It must not exceed the number of cells the page has in MainCell,
// which indexes its tables with it unchecked. FoundryPages() hands the table out as a span of
// fixed length, so a further page also means raising kFoundryPages.
constexpr FoundryPageLayout kPages[] = {
    {Compound, "Compound", "Btn_Refined", 3, kCompoundLabels},
    {Distill, "Distill", "Btn_Extract", 3, kDistillLabels},
    {Forge, "Forge", "Btn_Manufacture", 2, kForgeLabels},
    {Enchase, "Enchase", "Btn_Inlay", 3, kEnchaseLabels},
    {Atlas, "Atlas", "Btn_Melt", 8, kAtlasLabels},
};

constexpr FoundryModeLayout kModes[] = {
    {FoundryCompoundMode::Refine, "Label_Refined_Blue_GemStone", "Compound", "Label_Choose_Refined_By_Blue_GemStone"},
    {FoundryCompoundMode::UpCryolite, "Label_LevelUp_Blue_GemStone", "UpCryolite",
     "Label_Choose_LevelUp_By_Blue_GemStone", kGem, "Label_Ore"},
    {FoundryCompoundMode::UpPropMine, "Label_LevelUp_Attribute_Ore", "UpPropMine",
     "Label_Choose_LevelUp_By_Attribute_Ore", "Label_Attribute_Ore"},
};

// Cells by their upper left corner, counted from that of the frame: y grows downward.
constexpr Size kSmall{26, 26}, kSquare{54, 54}, kTall{54, 110};
constexpr Rect kDistillCells[] = {{{50, 86}, kTall}, {{124, 91}, kSmall}, {{124, 168}, kSmall}};
constexpr Rect kForgeCells[] = {{{103, 91}, kTall}, {{199, 56}, kSmall}};
constexpr Rect kEnchaseCells[] = {{{50, 86}, kTall}, {{124, 109}, kSmall}, {{124, 151}, kSmall}};
constexpr Vec2 kAtlasCorners[] = {{188, 73}, {202, 141}, {188, 209}, {47, 209},
                                  {33, 141}, {47, 73},   {75, 141},  {160, 141}};
constexpr Vec2 kMaterialsCorner{168, 88}, kAtlasMaterialsCorner{104, 98};
// A material w cells wide covers 28w - 2: one cell gives 26, as in kSmall, and two give 54, as in
// kSquare.
constexpr float kStep = 28, kGap = 2;

// The slot must be at least 0 and below the page's mainSlots. The result still has its y counted
// from the top.
Rect MainCell(FoundryPage page, int slot, float frameHeight, float pageWidth) {
    switch (page) {
        case Distill: return kDistillCells[slot];
        case Forge: return kForgeCells[slot];
        case Enchase: return kEnchaseCells[slot];
        case Atlas: return {kAtlasCorners[slot], kSmall};
        case Compound: break;
    }
    // Only this page depends on the size of the picture. A page 300 wide puts the first cell at x
    // = 85 and the second at x = 123. The lower two start 124 above the bottom and are 54 high, so
    // they end 70 above it in a frame of whatever height.
    const Vec2 corners[] = {{std::floor(pageWidth / 4 + 10), 66},
                            {std::floor(pageWidth / 2 - 27), frameHeight - 124},
                            {45, frameHeight - 124}};
    return {corners[slot], kSquare};
}

// The place comes from the item's position in the materials room and not from its slot number. At
// (1, 2) with a size of 1 by 1, a page other than the atlas gives the corner (196, 144) and a size
// of 26 by 26.
Rect MaterialCell(FoundryPage page, const KUiObjAtRegion& area) {
    return {(page == Atlas ? kAtlasMaterialsCorner : kMaterialsCorner) + Vec2{kStep * area.x, kStep * area.y},
            {kStep * area.width - kGap, kStep * area.height - kGap}};
}

}  // namespace

std::span<const FoundryPageLayout, kFoundryPages> FoundryPages() { return kPages; }
std::span<const FoundryModeLayout> FoundryModes() { return kModes; }

// The search result is dereferenced unchecked, so a page must have its row in kPages before it is
// asked for.
const FoundryPageLayout& LayoutOf(FoundryPage page) {
    return *std::ranges::find(kPages, page, &FoundryPageLayout::page);
}

Rect SlotCell(FoundryPage page, int slot, const KUiObjAtRegion& area, float frameHeight, float compoundPageWidth) {
    Rect cell = slot < LayoutOf(page).mainSlots ? MainCell(page, slot, frameHeight, compoundPageWidth)
                                                : MaterialCell(page, area);
    // Turns the upper left corner into the lower left one. In a frame 350 high, slot 1 of Distill
    // lies 91 from the top and is 26 high, so its y becomes 350 - 91 - 26 = 233.
    cell.origin.y = frameHeight - cell.origin.y - cell.size.height;
    return cell;
}
