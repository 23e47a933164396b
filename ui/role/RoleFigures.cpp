/*
 * Lays out the captions of a character sheet from three constant tables and writes the figures
 * into them. A caption's name is the key that ties its table row to the code that fills it.
 * AddTo() has to run first, because it creates the labels that the other methods look up. After
 * that the base data, the status and the attributes can be refreshed independently, as they write
 * to different labels.
 */
#include "ui/role/RoleFigures.h"

#include "base/text/CoreStrings.h"
#include "base/text/NameFold.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/records/RoleRecords.h"

#include <algorithm>

using namespace engine;
using namespace TextColor;

namespace {

// Sizes of the boxes in points, width before height.
constexpr Size kName{179, 16}, kNarrow{130, 18}, kWide{179, 18};
constexpr float kSmall = 0.875f;

// For text held in a box of fixed size. The scale comes on top of the font size: 14 at kSmall
// gives 14 * 0.875 = 12.25. A row that passes a font size must pass the scale too, as
// "role-series" does with 1 and 12.
constexpr Caption Boxed(std::string_view name, Vec2 place, Size box, Color color, float scale = 1, float size = 14) {
    return {.name = name, .place = place, .size = size, .color = color, .box = box, .scale = scale};
}
// For text without a box: the place is its lower left corner, so a longer text grows to the right.
constexpr Caption Free(std::string_view name, Vec2 corner) {
    return {.name = name, .place = corner, .color = kGreen, .anchor = Caption::kLowerLeft};
}

// clang-format off
/// From the middle of the frame's left edge.
constexpr Caption kUpper[] = {
    Boxed("role-name",            {175, 188}, kName,   kGreen),
    Boxed("role-rank-text",       {175, 168}, kName,   kGreen),
    Free ("role-title",           {288, 147}),
    Boxed("role-fortune",         {117, 148}, kNarrow, kGreen,  kSmall),
    Boxed("role-repute",          {245, 148}, kNarrow, kGreen,  kSmall),
    Boxed("role-level",           {117, 126}, kNarrow, kGreen,  kSmall),
    Boxed("role-ranking",         {245, 126}, kName,   kGreen,  kSmall),
    Boxed("role-life",            {226, 101}, kNarrow, kGreen,  kSmall),
    Boxed("role-mana",            {226,  82}, kNarrow, kGreen,  kSmall),
    Boxed("role-stamina",         {226,  61}, kNarrow, kGreen,  kSmall),
    Boxed("role-series",          {228,  37}, kNarrow, kGreen,  1, 12),
    Boxed("role-strength-value",  { 99,  11}, kNarrow, kYellow, kSmall),
    Boxed("role-vitality-value",  { 99, -20}, kNarrow, kYellow, kSmall),
    Boxed("role-dexterity-value", {239,  11}, kNarrow, kYellow, kSmall),
    Boxed("role-energy-value",    {239, -20}, kNarrow, kYellow, kSmall),
    Boxed("role-experience",      {179, -45}, kWide,   kYellow, kSmall),
    Boxed("role-left-damage",     {179, -64}, kWide,   kYellow, kSmall),
    Boxed("role-right-damage",    {179, -85}, kWide,   kYellow, kSmall),
};
/// From its lower left corner.
constexpr Caption kLower[] = {
    Boxed("role-attack-rating",   { 99, 146}, kNarrow, kYellow, kSmall),
    Boxed("role-unfilled",        { 99, 126}, kNarrow, kYellow, kSmall),
    Boxed("role-run-speed",       { 99, 105}, kNarrow, kYellow, kSmall),
    Boxed("role-speeds",          { 99,  84}, kNarrow, kYellow, kSmall),
    Boxed("role-points",          { 99,  65}, kNarrow, kRed,    kSmall),
    Boxed("role-physics",         {236, 146}, kNarrow, kYellow),
    Boxed("role-cold",            {236, 126}, kNarrow, kYellow),
    Boxed("role-lightning",       {236, 105}, kNarrow, kYellow),
    Boxed("role-fire",            {236,  84}, kNarrow, kYellow),
    Boxed("role-poison",          {236,  64}, kNarrow, kYellow),
};
/// From the middle of its right edge.
constexpr Caption kRight[] = {
    Boxed("role-pk",              { -50, 161}, kNarrow, kGreen),
    Free ("role-rebirths",        {-100, 183}),
};
// clang-format on

}  // namespace

void RoleFigures::AddTo(Node& frame) {
    const Size size = frame.contentSize();
    // The offset is the point from which a table's places count. In a frame 400 high the upper
    // table starts at y = 200, so "role-name" at 188 lands at 388 and "role-energy-value" at -20
    // lands at 180. Rows of the right table have negative x because they count back from the right
    // edge. The lower table needs no offset.
    m_labels.AddTo(frame, kUpper, {0, size.height / 2});
    m_labels.AddTo(frame, kLower);
    m_labels.AddTo(frame, kRight, {size.width, size.height / 2});
    m_labels["role-unfilled"].Show(0);  // the core has no figure for this line
}

void RoleFigures::UpdateBaseData(const KUiRoleBaseData& role) {
    // Colour tags are removed before the conversion, so they do not show up in the name. The name
    // itself is not translated, unlike rank and title.
    m_labels["role-name"].Show(PlayerNameToUtf8(ServerTextNormalize::StripColorTags(role.name)));
    m_labels["role-rank-text"].Show(translate(role.rankText));
    m_labels["role-title"].Show(translate(role.title));
}

// Writes just the pairs of present and highest value, so these can be refreshed without touching
// the attributes.
void RoleFigures::Show(const KUiRoleStatusData& status) {
    m_labels["role-life"].Show(status.life, status.maxLife);
    m_labels["role-mana"].Show(status.mana, status.maxMana);
    m_labels["role-stamina"].Show(status.stamina, status.maxStamina);
    m_labels["role-experience"].Show(status.experience, status.nextLevelExperience);
}

// The names here must match the tables letter for letter. They are plain strings, so the compiler
// does not notice a caption that was renamed in one place.
void RoleFigures::Show(const KUiRoleAttributeData& role) {
    m_labels["role-fortune"].Show(role.fortune);
    m_labels["role-repute"].Show(role.repute);
    m_labels["role-level"].Show(role.level);
    // A negative position is shown as 0.
    m_labels["role-ranking"].Show(std::max(role.rankingPosition, 0));
    m_labels["role-series"].Show(role.seriesName);
    m_labels["role-pk"].Show(role.pkValue);
    ShowRebirths(role.rebirthCount);

    m_labels["role-strength-value"].Show(role.strength);
    m_labels["role-vitality-value"].Show(role.vitality);
    m_labels["role-dexterity-value"].Show(role.dexterity);
    m_labels["role-energy-value"].Show(role.energy);
    m_labels["role-points"].Show(role.attributePoints);

    m_labels["role-left-damage"].Show(role.left.minDamage, role.left.maxDamage);
    m_labels["role-right-damage"].Show(role.right.minDamage, role.right.maxDamage);
    // A hand may have no rating at all, which a plain pair of numbers cannot express.
    ShowAttackRatings(role.left.attackRating, role.right.attackRating);
    m_labels["role-run-speed"].Show(role.runSpeed);
    // Both speeds share one caption, attack before cast.
    m_labels["role-speeds"].Show(role.attackSpeed, role.castSpeed);

    m_labels["role-physics"].Show(role.resistances.physics);
    m_labels["role-cold"].Show(role.resistances.cold);
    m_labels["role-lightning"].Show(role.resistances.lighting);
    m_labels["role-fire"].Show(role.resistances.fire);
    m_labels["role-poison"].Show(role.resistances.poison);
}

void RoleFigures::ShowAttackRatings(int left, int right) {
    CaptionLabel& label = m_labels["role-attack-rating"];
    // kNoSkill marks a hand without a rating, and a dash takes its place so that the other number
    // keeps its side: 120 on the left alone gives "120/-", on the right alone "-/120", and neither
    // gives "-/-".
    const bool hasLeft = left != KUiRoleAttributeData::kNoSkill, hasRight = right != KUiRoleAttributeData::kNoSkill;
    if (hasLeft && hasRight)
        label.Show(left, right);
    else if (hasLeft)
        label.ShowFormatted("%d/-", left);
    else if (hasRight)
        label.ShowFormatted("-/%d", right);
    else
        label.Show("-/-");
}

void RoleFigures::ShowRebirths(int count) {
    // The line is composed and translated again just when the count changes. The label must
    // therefore not be written elsewhere: with an unchanged count this method would not restore
    // it.
    if (m_shownRebirths == count) return;
    m_shownRebirths = count;
    m_labels["role-rebirths"].Show(translate(FormatText("%s: %d", strCoreInfo["G_TEXT_RE_LIFE"], count)));
}
