/*
 * Lays out the battle report once and afterwards changes only what it shows. `init` reads heights
 * from the layout file and hands each block the height it starts at, pushing blocks down where the
 * file would make them overlap; the `Add` methods create the labels and keep them in members.
 * `Refresh` then asks the core for the own results and for each row of the table, and writes them
 * into those labels. Columns and figures are matched by index alone, so `Column`, `kTopColumns`
 * and `FiguresOf` must keep the same order.
 */
#include "ui/dialog/BattleReportPage.h"

#include "base/data/KIniFile.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/Pools.h"
#include "core/feature/BattleRank.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "engine/node/Shapes.h"
#include "engine/widget/ScrollView.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/Captions.h"
#include "ui/common/Fitting.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr Color kHeader{235, 231, 148};
constexpr float kLinePitch = 18, kLineMargin = 20, kLineRadius = 0.5f;
constexpr std::string_view kSideNames[] = {"", "Tống", "Kim"};

// The place in this list is the event's index in `m_eventCountLabels` and `m_eventPointLabels`, so
// it needs `kEvents` rows. The member pointer lets one loop read five different tallies.
constexpr struct {
    std::string_view key;
    BattleResults::Event BattleResults::*tally;
} kEventRows[] = {
    {"Label_Event_KillPlayer", &BattleResults::playerKills}, {"Label_Event_KillNpc", &BattleResults::npcKills},
    {"Label_Event_MaxKill", &BattleResults::streaks},        {"Label_Event_GetItem", &BattleResults::items},
    {"Label_Event_GetFlag", &BattleResults::flags},
};

// The table of the ten best. Three columns of texts come first, then those of `FiguresOf`.
enum Column { kSide, kName, kSchool, kFirstFigure };
// One entry for each of the `kColumns` cells of a row, in the order of `Column`; from the fourth
// on they head the figures of `FiguresOf`. The school has no key, as its title is `kSchoolHeader`.
constexpr struct {
    std::string_view key;
    float leastWidth;
} kTopColumns[] = {
    {"Label_Event_Faction", 42}, {"Label_Event_TopTenName", 156}, {"", 86},
    {"Label_Event_Grade", 68},   {"Label_Event_KillNpc", 70},     {"Label_Event_KillPlayer", 88},
    {"Label_Event_MaxKill", 80}, {"Label_Event_GetItem", 64},     {"Label_Event_GetFlag", 64},
    {"Label_Event_Death", 64},
};
constexpr std::string_view kSchoolHeader = "Môn phái";
constexpr Vec2 kTableCorner{12, 36};
constexpr float kTableHeight = 202, kHeaderY = 180, kRowHeight = 16, kCellMargins = 8, kWidestName = 150;
constexpr int kCellTextSize = 12;

auto FiguresOf(const BattleResults& results) {
    return std::array{results.grade,      results.npcKills.count, results.playerKills.count,
                      results.bestStreak, results.items.count,    results.flags.count,
                      results.deaths};
}

/// As thick as any other, wherever it lies between the window's pixels.
struct Separator : Shapes {
    void draw(Renderer& renderer) override {
        renderer.alignToPixels();
        Shapes::draw(renderer);
    }
};

CaptionLabel* AddLabel(Node& page, std::string_view key, Vec2 corner, Color color) {
    return AddCaption(page, {key, corner, 14, color, KeyText(key), Caption::kLowerLeft});
}

/// A caption, and so far right of it a figure, which is the answer.
CaptionLabel* AddFigure(Node& page, std::string_view key, Vec2 corner, float gap, Color color) {
    // The figure starts where the caption really ends, so a longer translation pushes it right
    // rather than running into it.
    const float x = AddLabel(page, key, corner, color)->bounds().right() + gap;
    return AddCaption(page, {std::string(key) + " figure", {x, corner.y}, 14, color, "0", Caption::kLowerLeft});
}

void ShowOrEmpty(CaptionLabel& label, bool isShown, int figure) {
    if (isShown)
        label.Show(figure);
    else
        label.Show("");
}

}  // namespace

BattleReportPage* BattleReportPage::create(const KIniFile& layout, Size size) {
    return make<BattleReportPage>(layout, size);
}

/// The layout's heights count down from the top.
bool BattleReportPage::init(const KIniFile& layout, Size size) {
    setContentSize(size);
    const auto depth = [&](std::string_view key, int usual) -> float {
        return layout.GetInteger("TopPos", key, usual);
    };
    const float title = depth("TopInfoPos", 3), grade = depth("SelfGradePos", 158);
    // The line keeps 19 below the top of the title: with the defaults max(17, 3 + 19) = 22, and
    // for the second max(172, 158 + 19) = 177.
    const float firstLine = std::max(depth("LinePos1", 17), title + 19);
    const float secondLine = std::max(depth("LinePos2", 172), grade + 19);
    // Must be positive and set before `AddTopTen`, because `RowColor` divides by it.
    if (const int period = layout.GetInteger("Main", "Left_Right"); period > 0) m_rowColourPeriod = period;

    int rgb[] = {0, 255, 255};
    layout.GetInts("Main", "LineColor", rgb);
    for (const float y : {size.height - firstLine, size.height - secondLine}) {
        auto* const line = make<Separator>();
        line->segment({0, kLineRadius}, {size.width - 2 * kLineMargin, kLineRadius}, kLineRadius,
                      {rgb[0] / 255.f, rgb[1] / 255.f, rgb[2] / 255.f});
        // The segment lies one radius above the node's origin, so taking the radius off puts its
        // middle at `y`.
        line->setPosition(kLineMargin, y - kLineRadius);
        add(line, -1, "line");
    }

    // Labels stand on their lower left corner, hence another 14, the text size, is taken off.
    AddTitleRow(size.height - title - 14);
    AddOwnResults(size.height - std::max(depth("SelfInfoPos", 19) + 18, firstLine + 20));
    AddOwnGrade(size.height - grade - 14);
    // By default max(174 + 14, 177 + 18) + 14 = 209 is taken off, so a page 350 high leaves 141
    // for the table.
    AddTopTen(size.height - std::max(depth("TopTenPos", 174) + 14, secondLine + 18) - 14);
    return true;
}

void BattleReportPage::AddTitleRow(float y) {
    m_battleNameLabel = AddLabel(*this, "Label_Event_BattleWar", {28, y}, kHeader);
    m_sideScoreLabels = {AddFigure(*this, "Label_Event_TongSide", {140, y}, 12, kHeader),
                         AddFigure(*this, "Label_Event_KimSide", {280, y}, 12, kHeader)};
    m_timeLeftLabel = AddFigure(*this, "Label_Event_TimeLeft", {420, y}, 14, kHeader);
    m_timeLeftLabel->ShowFormatted(KeyText("Label_Time_h_m"), 0, 0);
}

void BattleReportPage::AddOwnResults(float y) {
    AddLabel(*this, "Label_Event_SelfReport", {40, y}, kHeader);
    // The centres of the two headings are kept, so that the figures of each event line up under
    // them.
    const float counts = AddLabel(*this, "Label_Event_ObjNum", {270, y}, kHeader)->bounds().center().x;
    const float points = AddLabel(*this, "Label_Event_Grade", {360, y}, kHeader)->bounds().center().x;
    for (int event = 0; event < kEvents; event++) {
        y -= kLinePitch;
        AddLabel(*this, kEventRows[event].key, {50, y}, TextColor::kWhite);
        const auto addCell = [&](std::string_view name, float x) {
            return AddCaption(*this, {.name = name, .place = {x, y + 4}, .text = "0", .box = {150, 20}});
        };
        m_eventCountLabels[event] = addCell("event count", counts);
        m_eventPointLabels[event] = addCell("event points", points);
    }
}

void BattleReportPage::AddOwnGrade(float y) {
    m_selfGradeLabel = AddFigure(*this, "Label_Event_SelfCurGrade", {40, y}, 10, TextColor::kWhite);
    m_selfDeathLabel = AddFigure(*this, "Label_Event_SelfCurDeath", {210, y}, 10, TextColor::kWhite);
    m_selfMaxKillLabel = AddFigure(*this, "Label_Event_SelfCurMaxKill", {360, y}, 10, TextColor::kWhite);
}

void BattleReportPage::AddTopTen(float height) {
    // However small the page, the view keeps at least 240 x 64; what does not fit is scrolled.
    auto* const view = ScrollView::create({std::max(contentSize().width - 24, 240.f), std::max(height, 64.f)},
                                          ScrollView::Direction::Both);
    view->setBounce(false);
    view->setPosition(kTableCorner);
    add(view, 0, "top ten");

    float left = 0;
    for (int column = 0; const auto& [key, leastWidth] : kTopColumns) {
        const std::string title = column == kSchool ? std::string(kSchoolHeader) : KeyText(key);
        CaptionLabel* const header = AddCaption(*view, {key, {}, kCellTextSize, kHeader, title, {0.5f, 0}});
        // A column is as wide as its title with margins, but at least `leastWidth`. A first title
        // of 30 gives max(38, 42) = 42: its centre is at 21 and the next column starts at 42.
        const float width = std::max(header->contentSize().width + kCellMargins, leastWidth), x = left + width / 2;
        header->setPosition(x, kHeaderY);
        const std::string_view atFirst = column < kSchool ? "" : column == kSchool ? "--" : "0";
        // Row 0 stands at 180 - 16 = 164, row 1 at 148.
        for (int row = 0; row < std::ssize(m_topTen); row++)
            m_topTen[row].cells[column] = AddCaption(*view, {.name = FormatText("cell %d %d", row, column),
                                                             .place = {x, kHeaderY - kRowHeight * (row + 1)},
                                                             .size = kCellTextSize,
                                                             .color = RowColor(row),
                                                             .text = atFirst,
                                                             .box = {width - kCellMargins, kRowHeight},
                                                             .vertical = VerticalAlign::Middle});
        left += width;
        column++;
    }
    // The least widths add up to 782, so on a page 750 wide, with a view of 726, the table scrolls
    // sideways.
    view->setInnerSize({left, kTableHeight});
    view->jumpToTop();
    view->jumpToLeft();
}

// With a period of 2, rows 0, 2 and 4 take the header's colour and those between are white.
Color BattleReportPage::RowColor(int row) const { return row % m_rowColourPeriod ? TextColor::kWhite : kHeader; }

// --- What it shows ---------------------------------------------------------------------------------------------------

void BattleReportPage::Refresh() {
    ShowOwn(g_pCoreShell->GetGameData(GameDataKind::BattleLadder{}));
    for (int row = 0; row < std::ssize(m_topTen); row++)
        ShowRow(row, g_pCoreShell->GetGameData(GameDataKind::BattleLadderRow{row}));
}

/// A battle that the server streams has no points for the events, and may have a name of any length.
void BattleReportPage::ShowOwn(const TMissionLadderSelfInfo& own) {
    constexpr size_t kLongestName = 14, kCutName = 11;
    const bool isStreamed = ZqLinuxBattleProtocol::Current().Changed();
    const std::string_view name = own.battleName;
    // A name of 14 bytes stays whole; one of 15 becomes its first 11 and three dots, which makes
    // 14 again.
    const bool isCut = isStreamed && name.size() > kLongestName;
    m_battleNameLabel->Show(translate(isCut ? std::string(name.substr(0, kCutName)) + "..." : name));
    for (int side = 0; side < 2; side++) m_sideScoreLabels[side]->ShowFormatted(" %d", own.sideScores[side]);
    // Whole minutes, rounded down: 135 of them are passed on as 2 and 15.
    const int minutes = own.framesLeft / (60 * kFramesPerSecond);
    m_timeLeftLabel->ShowFormatted(KeyText("Label_Time_h_m"), minutes / 60, minutes % 60);

    m_selfGradeLabel->Show(own.results.grade);
    m_selfDeathLabel->Show(own.results.deaths);
    m_selfMaxKillLabel->Show(own.results.bestStreak);
    for (int event = 0; event < kEvents; event++) {
        const BattleResults::Event& tally = own.results.*kEventRows[event].tally;
        m_eventCountLabels[event]->Show(tally.count);
        ShowOrEmpty(*m_eventPointLabels[event], !isStreamed, tally.points);
    }
}

void BattleReportPage::ShowRow(int row, const TMissionLadderInfo& player) {
    const auto& cells = m_topTen[row].cells;
    // A side beyond the three names gives an empty text instead of a read past the array.
    cells[kSide]->Show(player.inUse && player.side < std::size(kSideNames) ? kSideNames[player.side] : "");
    cells[kSchool]->Show(player.inUse ? "--" : "");
    // Names get a bitmap font node of their own; the label in the name column stays empty and only
    // marks the place.
    ShowName(row, player.inUse ? ZqLegacyBitmapText::NameBytesForBitmap(PlayerNameInText(player.name)) : "");
    // Seven figures fill columns 3 to 9; in a row that is not in use they are blanked.
    for (int column = kFirstFigure; const int figure : FiguresOf(player.results))
        ShowOrEmpty(*cells[column++], player.inUse, figure);
}

void BattleReportPage::ShowName(int row, std::string name) {
    TopRow& shown = m_topTen[row];
    // The same name keeps its node. This also holds when no node could be made for it: there is no
    // new try until the name changes.
    if (name == shown.name) return;
    if (shown.nameNode) shown.nameNode->remove();
    shown.name = std::move(name);
    shown.nameNode = ZqLinuxBitmapFont::CreateLegacyByteTextNode(shown.name, kCellTextSize, RowColor(row));
    if (!shown.nameNode) return;
    shown.nameNode->setAnchor(Caption::kMiddle);
    shown.nameNode->setPosition(shown.cells[kName]->position());
    NarrowTo(*shown.nameNode, kWidestName);
    // It shares the parent of the cells, so it scrolls along with them.
    shown.cells[kName]->parent()->add(shown.nameNode, 1, "fighter");
}
