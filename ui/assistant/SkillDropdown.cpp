/*
 * Shows the skills that suit a slot as a short list without scrolling. ToggleSkillDropdown closes
 * what is open, asks SkillSlots for the options, lets PlaceBeside choose the side and the number
 * of rows, and then picks which options fill these rows. Each row is a backdrop with a tappable
 * item above it that passes its skill id to the caller.
 */
#include "ui/assistant/SkillDropdown.h"

#include "core/npc/skill/SkillIds.h"
#include "engine/node/Layer.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/SkillSlots.h"
#include "ui/assistant/ZqAutoScroll.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kListZ = 20;
const AutoSection kList("SkillDropdown");

struct ListPlace {
    Vec2 upperLeft;
    int rows;
};

/// Below the source, unless that has too little room and above there is more.
ListPlace PlaceBeside(const Rect& source, Size row, int options) {
    // At least one row, even where the room is smaller than a row or negative.
    const auto rowsIn = [&](float height) { return std::max(1, static_cast<int>(height / row.height)); };
    const int most = kList.Int("MaxVisible");
    const int below = rowsIn(source.bottom() - kList.Float("MinY")), above = rowsIn(kList.Float("MaxY") - source.top());
    // With MaxVisible 10, room for 7 rows below and 5 above, it opens down with 7; with 4 below
    // and 9 above it opens up.
    const bool opensDown = below >= most || below >= above;
    const int rows = std::max(1, std::min({opensDown ? below : above, options, most}));
    const float left = std::max(kList.Float("MinX"), std::min(source.left(), kList.Float("MaxRight") - row.width));
    // Rows are laid downwards from this corner, so a list that opens up starts its whole height
    // above the source and ends at the source's top edge.
    return {{left, opensDown ? source.bottom() : source.top() + row.height * static_cast<float>(rows)}, rows};
}

Node& AddRow(Node& list, Rect place, const AutoSkillOption& option, bool isCurrent, AutoTap tap) {
    AddAt(list, ColorLayer::create({0, 0, 0, uint8_t(isCurrent ? 235 : 205)}, place.size), place.origin, 1, kByCorner);
    const std::string text =
        AutoUiCutText(ZqRuAutoFormatSkillText(option, kList.Text("EmptyText", 127)), kList.Int("MaxChars"));
    Button& row = *AddAt(list, AutoUiCreateHitItem(place.size, std::move(tap)), place.center(), 3);
    AddAt(row, AutoUiCreateText(text, isCurrent ? TextColor::kYellow : TextColor::kWhite, kList.Float("FontSize")),
          {10, place.size.height / 2}, 0, kByLeftEdge);
    row.setName("skill-option-" + std::to_string(option.id));
    return row;
}

}  // namespace

void ToggleSkillDropdown(Node& content, const Node& source, int slot, const std::function<void(int)>& onChoice) {
    // Has to be asked before CloseDropdowns, or a tap meant to close the list would open it again.
    const bool wasOpen = content.child(AutoTag::SkillList) != nullptr;
    ZqAutoScroll::CloseDropdowns(content);
    if (wasOpen) return;

    const std::vector<AutoSkillOption> options = ruAutoCollectSkillOptions(slot);
    const int count = static_cast<int>(options.size()), stored = ruAutoGetSkillIdForSlot(slot);
    // The options hold only the basic attack of the weapon in hand. With the melee attack stored
    // and a ranged weapon held, the ranged one is marked instead.
    const int current = slot == kAttackSlot && IsBasicSkill(stored) ? BasicAttackOfWeapon() : stored;
    // The height is at least 1, because PlaceBeside divides by it.
    const Size size{kList.Float("RowW"), std::max(kList.Float("RowH"), 1.f)};
    const auto [upperLeft, rows] = PlaceBeside(ZqAutoScroll::AnchorIn(content, source), size, count);
    const int found = static_cast<int>(std::ranges::find(options, current, &AutoSkillOption::id) - options.begin());
    // With 20 options, 6 rows and the current one at index 9, 9 - 6 + 1 = 4 are skipped: row 0
    // shows entry 0 and rows 1 to 5 show entries 5 to 9. If the current one is not among the
    // options, the list starts at the top.
    const int skipped = found < count ? std::max(found - rows + 1, 0) : 0;

    auto* const list = Node::create();
    content.add(list, kListZ, AutoTag::SkillList);
    for (int row = 0; row < rows; row++) {
        const int entry = row == 0 ? 0 : skipped + row, skill = options[entry].id;
        const Rect place{upperLeft - Vec2{0, size.height * static_cast<float>(row + 1)}, size};
        AddRow(*list, place, options[entry], skill == current, [=](Node&) {
            // Each slot has a block of 64 tags, and as no list is longer than that, blocks of
            // different slots don't overlap: entry 5 of slot 2 is 2 * 64 + 5 = 133 past the first.
            onChoice(skill);
        }).setTag(AutoTag::FirstSkillRow + kMostSkillOptions * slot + entry);
    }
}
