#include "ui/assistant/MedicineDropdown.h"

#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"
#include "ui/assistant/ListRows.h"
#include "ui/assistant/ZqAutoScroll.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kListZ = 22;
const AutoSection kList("MedicineDropdown");

Size RowSize() { return {kList.Float("RowW"), std::max(kList.Float("RowH"), 1.f)}; }

/// Below the source, unless that has too little room and above there is more.
Rect PlaceBeside(const Rect& source, int entries) {
    const Size row = RowSize();
    const float lowest = kList.Float("MinY"), highest = kList.Float("MaxY");
    const auto rowsIn = [&](float height) { return std::max(0, static_cast<int>(height / row.height)); };
    const int wanted = std::min(entries, std::max(1, kList.Int("MaxVisible")));
    const int below = rowsIn(source.bottom() - lowest), above = rowsIn(highest - source.top());
    const bool opensUp = below < wanted && below < above;
    const float height = row.height * static_cast<float>(std::clamp(opensUp ? above : below, 1, wanted));
    const float left = std::max(kList.Float("MinX"), std::min(source.left(), kList.Float("MaxRight") - row.width));
    const float bottom =
        std::min(std::max(opensUp ? source.top() : source.bottom() - height, lowest), highest - height);
    return {{left, bottom}, {row.width, height}};
}

AutoRowLook RowLook(bool selected) {
    return {.size = RowSize(),
            .normal = kList.Color(selected ? "SelectedBg" : "NormalBg"),
            .pressed = kList.Color(selected ? "SelectedPressedBg" : "PressedBg"),
            .text = kList.Color(selected ? "SelectedText" : "Text"),
            .fontSize = kList.Float("FontSize")};
}

}  // namespace

void ToggleMedicineDropdown(Node& content, const Node& source, const PCAutoSupportSettings& support, AutoItemKind kind,
                            const std::function<void(const ZqRuAutoMedicineEntry&)>& onChoice) {
    const int tag = kind == AutoItemKind::Life ? AutoTag::LifeMedicines : AutoTag::ManaMedicines;
    if (content.child(tag)) return content.removeChild(tag);
    ZqAutoScroll::CloseDropdowns(content);

    const std::vector<ZqRuAutoMedicineEntry> entries = ZqRuAutoCollectMedicineGoods(kind);
    const int count = static_cast<int>(entries.size()), selected = ZqRuAutoFindMedicineEntry(entries, support, kind);
    const Rect place = PlaceBeside(ZqAutoScroll::AnchorIn(content, source), count);
    const bool scrolls = place.size.height < RowSize().height * static_cast<float>(count);
    ListView* const list = AddAt(content, AutoBarList(place.size, 0, scrolls), place.origin, kListZ, kByCorner);
    list->setTag(tag);
    list->setBackground(Color{0, 0, 0, 235});
    for (int row = 0; const ZqRuAutoMedicineEntry& entry : entries) {
        const std::string text =
            AutoUiCutText(entry.Id > 0 ? entry.Name : kList.Text("EmptyText", 127), kList.Int("MaxChars"));
        list->append(AutoRowButton(text, RowLook(row++ == selected), [=] { onChoice(entry); }));
    }
    if (scrolls) ScrollToRow(*list, selected);
}
