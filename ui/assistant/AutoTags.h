#pragma once

/// The tags of the window's nodes. A control's tag is the id of its action or toggle.
namespace AutoTag {

inline constexpr int ResetDialog = 39110;  ///< on the window itself

// On the panel
inline constexpr int Title = 24995, Close = 24996, Content = 39100, Tabs = 39101, Footers = 39102, Status = 39104;
inline constexpr int FirstTab = 39120;

// On the content: the view of the page, and what lies open above it
inline constexpr int View = 24993, SkillList = 39105, LifeMedicines = 39106, ManaMedicines = 39107, Picker = 39111;

// Inside those
inline constexpr int Page = 24994, Controls = 39103, RowCaption = 39108, ButtonCaption = 39109;
inline constexpr int FirstSkillSlot = 39320;
inline constexpr int FirstSkillRow = 41000;  ///< 64 for each slot

}  // namespace AutoTag
