#include "ui/assistant/ListRows.h"

#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"

using namespace engine;

static constexpr char kRowPicture[] = "ui/editbg.png";
static constexpr float kPlainRowHeight = 42, kPlainFontSize = 24, kPlainRowMargin = 7, kPlainTextMargins = 26;

Button* AutoRowButton(std::string_view text, const AutoRowLook& look, std::function<void()> onTap) {
    auto* const row = Button::create({kRowPicture, kRowPicture});
    row->setNineSlice(true);
    row->setContentSize(look.size);
    row->setTints(look.normal, look.pressed, look.normal);
    row->setTouch(onTap != nullptr);
    row->onClick([onTap = std::move(onTap)](Widget&) { onTap(); });
    AddAt(*row, AutoUiCreateText(text, look.text, look.fontSize), {look.indent, look.size.height / 2}, 2, kByLeftEdge)
        ->setTag(AutoTag::RowCaption);
    return row;
}

ListView* AutoBarList(Size size, float gap, bool scrolls) {
    auto* const list = ListView::create(size);
    list->setHandsUp(false);
    list->setGap(gap);
    list->setBounce(scrolls);
    if (scrolls) list->setBar({.width = 4, .color = {255, 220, 0, 190}, .distance = {5, 2}, .always = true});
    return list;
}

ListView* AutoMakeListView(Node& parent, Vec2 corner, Size size) {
    ListView* const list = AddAt(parent, AutoBarList(size, 2, false), corner, 0, kByCorner);
    list->setBackground(Color{28, 25, 22});
    return list;
}

int AutoListCharacters(const ListView& list) {
    return AutoUiCharactersIn(list.contentSize().width - kPlainRowMargin - kPlainTextMargins, kPlainFontSize);
}

void AutoListAddRow(ListView& list, std::string_view text, bool selected, std::function<void()> onTap) {
    const AutoRowLook look{.size = {list.contentSize().width - kPlainRowMargin, kPlainRowHeight},
                           .normal = selected ? Color{145, 92, 45} : Color{48, 39, 32},
                           .pressed = {180, 122, 66},
                           .fontSize = kPlainFontSize,
                           .indent = 12};
    list.append(AutoRowButton(AutoUiCutText(text, AutoListCharacters(list)), look, std::move(onTap)));
}

void ScrollToRow(ListView& list, int row) {
    if (row >= 0 && list.count() > 1)
        list.jumpToPercent(100.f * static_cast<float>(row) / static_cast<float>(list.count() - 1));
}
