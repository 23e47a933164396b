/*
 * Writes a guild's head data into fixed places on the window's frame. The fixed labels and the
 * value fields come from two constant tables; AddTo creates both, and Show and Clear then find the
 * values by name. The guild's name is handled apart: its node is replaced at each change, not
 * rewritten. The helpers that turn camps, figures and names into something to display are shared
 * with the member list and need no summary object.
 */
#include "ui/social/TongSummary.h"

#include "base/text/PlayerName.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "scene/text/ZqLinuxBitmapFont.h"
#include "ui/common/Fitting.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr Size kCell{164, 15}, kLine{350, 18};

constexpr Caption Cell(std::string_view name, Vec2 corner, Size box = kCell) {
    return {.name = name, .place = corner, .color = kTongTextColor, .anchor = Caption::kLowerLeft, .box = box};
}

constexpr Caption Line(std::string_view name, Vec2 corner) {
    Caption line = Cell(name, corner, kLine);
    line.size = 13;
    line.align = Align::Left;
    return line;
}

// clang-format off
/// Named by the keys of their texts.
constexpr Caption kKeys[] = {
    Cell("TONG_NAME",             {12, 501}),
    Cell("TONG_FIGURE_MASTER",    {12, 478}),
    Cell("TONG_CAMP",             {12, 455}),
    Cell("Label_Level_1",         {12, 432}),
    Cell("Guild_Members",         {12, 409}),
    Cell("Guild_Money_Credit",    {12, 386}),
    Cell("Guild_Money_Reserve",   {12, 363}),
    Cell("Guild_Self_Money",      {20, 172}, {}),
    Cell("Guild_Self_Money_Week", {20, 144}, {}),
};

// Show looks these up by name, so a renamed entry must be renamed there too. Clear walks the table
// and needs no change for a new one.
constexpr Caption kValues[] = {
    Cell("guild_master",   {203, 478}),
    Cell("guild_camp",     {203, 455}),
    Cell("guild_level",    {203, 432}),
    Cell("guild_members",  {203, 409}),
    Cell("guild_credit",   {203, 386}),
    Cell("guild_reserve",  {203, 363}),
    Line("guild_figures",  {20, 332}),
    Line("recruitment",    {20, 310}),
    Cell("own_money",      {182, 172}, {}),
    Cell("own_money_week", {182, 144}, {}),
};
// clang-format on

constexpr std::string_view kName = "guild_title";
constexpr Vec2 kNameMiddle{293, 511};

}  // namespace

std::string GetFaction(int camp) {
    constexpr std::string_view kCamps[] = {"Guild_Justice", "Guild_Evil", "Guild_Balance"};
    // Camps count from 1, the table from 0: 1 gives justice, 2 evil, 3 balance. For 0 or 4 the
    // text is empty.
    return camp >= 1 && camp <= std::ssize(kCamps) ? KeyText(kCamps[camp - 1]) : "";
}

std::string FigureName(TongFigure figure) {
    constexpr std::string_view kFigures[] = {"TONG_FIGURE_MEMBER", "TONG_FIGURE_MANAGER", "TONG_FIGURE_DIRECTOR",
                                             "TONG_FIGURE_MASTER"};
    // One test covers both ends, since a negative figure turns into a huge number as size_t.
    return size_t(figure) < std::size(kFigures) ? KeyText(kFigures[size_t(figure)]) : "";
}

Node* CreateNameTextNode(std::string_view name, Color color, Vec2 middle, float room) {
    constexpr size_t kLongest = 64;
    // Cut before the conversion. TCVN3 has one byte per character, so the cut at 64 does not split
    // a letter.
    const std::string bytes = ZqLegacyBitmapText::NameBytesForBitmap(name.substr(0, kLongest));
    Node* const text = ZqLinuxBitmapFont::CreateLegacyByteTextNode(bytes, 14, color);
    if (!text) return nullptr;
    text->setAnchor(Caption::kMiddle);
    text->setPosition(middle);
    // Needs the finished node, as the width depends on the text.
    NarrowTo(*text, room);
    return text;
}

void TongSummary::AddTo(Node& frame) {
    m_frame = &frame;
    // Each name is also the key of the label's text, so renaming one changes what is shown.
    for (const Caption& key : kKeys) AddCaption(frame, key)->Show(KeyText(key.name));
    m_values.AddTo(frame, kValues);
}

void TongSummary::Show(const KClientTongInfo& guild) {
    using enum TongFigure;
    ShowName(guild.name);
    // The name is first brought into the wire form, so that the step to UTF-8 always starts from
    // the same encoding.
    m_values["guild_master"].Show(PlayerNameToUtf8(AnyPlayerNameToWire(guild.masterName)));
    m_values["guild_camp"].Show(GetFaction(guild.camp));
    // The byte stands in when the full field holds no positive level.
    m_values["guild_level"].Show(guild.level > 0 ? guild.level : guild.levelByte);
    // The 1 is the master, whom none of the three counts includes: 20 members, 4 managers and 2
    // directors show as 27. Starting from int64_t keeps the sum from overflowing an int.
    m_values["guild_members"].Show(int64_t{1} + guild.memberCount + guild.managerCount + guild.directorCount);
    m_values["guild_credit"].Show(guild.credit);
    m_values["guild_figures"].Show(FormatText("%s: %d | %s: %d | %s: %d", FigureName(Director), guild.directorCount,
                                              FigureName(Manager), guild.managerCount, FigureName(Member),
                                              guild.memberCount));
    // A record that does not tell leaves the earlier answer standing. "Khong ro" appears only
    // until one has told it.
    if (guild.recruitingKnown) m_recruiting = guild.recruiting;
    m_values["recruitment"].Show(!m_recruiting   ? "Tuyen thanh vien: Khong ro"
                                 : *m_recruiting ? "Tuyen thanh vien: Bat"
                                                 : "Tuyen thanh vien: Tat");
    // Nothing is read from the record for these three; they show a fixed 0.
    for (const auto* untold : {"guild_reserve", "own_money", "own_money_week"}) m_values[untold].Show("0");
}

void TongSummary::Clear() {
    ShowName({});
    for (const Caption& value : kValues) m_values[value.name].Show("");
}

void TongSummary::ShowName(std::string_view name) {
    // Removed first, so that the old name does not stay under the new one and an empty name leaves
    // none behind.
    m_frame->removeChild(kName);
    m_frame->add(CreateNameTextNode(name, kTongTextColor, kNameMiddle, kCell.width), 1, kName);
}
