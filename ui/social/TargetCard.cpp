/*
 * Builds the head of the menu in two stages. The portrait and name are set once at creation;
 * updateNpcInfo then refreshes level, life and mana from the character as often as it is called.
 * Each bar is a fill inside a dark back, and m_life and m_mana point to the fills, whose
 * horizontal scale shows the share that is left.
 */
#include "ui/social/TargetCard.h"

#include "base/text/NameFold.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "ui/common/Fitting.h"
#include "ui/social/ActionMenuLayout.h"

#include <algorithm>

using namespace engine;

// clang-format off
static constexpr Caption kCaptions[] = {
    {.name = "name",  .place = {68, 55},  .size = 14, .color = {248, 221, 127}, .anchor = Caption::kLeft, .z = 3},
    {.name = "level", .place = {190, 55}, .size = 12, .color = {235, 224, 181}, .anchor = {1, 0.5f},      .z = 3},
    {.name = "life",  .place = {130, 35}, .size = 12, .text = "0/0", .z = 4},
    {.name = "mana",  .place = {130, 21}, .size = 12, .text = "0/0", .z = 4},
};
// clang-format on

TargetCard* TargetCard::create(std::string_view name, int series, int sex) {
    return make<TargetCard>(name, series, sex);
}

bool TargetCard::init(std::string_view name, int series, int sex) {
    constexpr size_t kLongestName = 64;
    constexpr float kWidestName = 80;
    setName("target card");
    setContentSize(ActionMenuLayout::kCard);
    AddPortrait(series, sex);
    m_life = AddBar("life bar", {67, 29}, {207, 27, 22});
    m_mana = AddBar("mana bar", {67, 15}, {19, 101, 206});
    m_captions.AddTo(*this, kCaptions);

    CaptionLabel& label = m_captions["name"];
    // The cut to 64 bytes comes before the colour tags are stripped, so tags use up part of that
    // length. The label must have its text before NarrowTo can fit it to the width.
    label.Show(PlayerNameToUtf8(ServerTextNormalize::StripColorTags(name.substr(0, kLongestName))));
    NarrowTo(label, kWidestName);
    return true;
}

void TargetCard::AddPortrait(int series, int sex) {
    constexpr float kSide = 65.36f;
    // Values out of range still name a picture: series 7 and sex 2 give "ui/selnpc/4-1.png". If
    // that can't be loaded, 0-0 is tried, and failing that the card goes without a portrait.
    auto* portrait = Sprite::create(FormatText("ui/selnpc/%d-%d.png", std::clamp(series, 0, 4), std::clamp(sex, 0, 1)));
    if (!portrait) portrait = Sprite::create("ui/selnpc/0-0.png");
    if (!portrait) return;
    FitInSquare(*portrait, kSide);
    portrait->setPosition(34, 34);
    add(portrait, 2, "portrait");
}

Node* TargetCard::AddBar(std::string_view name, Vec2 corner, Color color) {
    auto* const back = ColorLayer::create({8, 9, 7}, {127, 11});
    back->setPosition(corner);
    add(back, 2);

    auto* const fill = ColorLayer::create(color, {125, 9});
    // Anchored at its lower left corner, the fill shrinks towards the left edge when ShowPool
    // scales it. At 125 by 9 and offset by 1, it leaves a border of 1 all round in the back of 127
    // by 11.
    fill->setAnchor({0, 0});
    fill->setPosition(1, 1);
    back->add(fill, 0, name);

    auto* const gleam = ColorLayer::create({.a = 40}, {125, 2});
    gleam->setPosition(0, 7);
    // As a child of the fill, the gleam is scaled along with it and never sticks out beyond the
    // bar's end.
    fill->add(gleam);
    return fill;
}

static void ShowPool(Node& fill, CaptionLabel& figures, int value, int most) {
    // 30 of 120 scales the fill to 0.25. A maximum below 1 gives 0 without dividing, and a value
    // above the maximum leaves the bar full, though the figures still show the value itself.
    fill.setScale(most < 1 ? 0 : std::clamp(float(value) / float(most), 0.f, 1.f), 1);
    figures.Show(value, std::max(most, 0));
}

void TargetCard::updateNpcInfo(const KNpc& target) {
    ShowPool(*m_life, m_captions["life"], target.m_nCurLife, target.m_nCurLifeMax);
    ShowPool(*m_mana, m_captions["mana"], target.m_nCurMana, target.m_nCurManaMax);
    m_captions["level"].ShowFormatted("Cấp %d", target.m_nLevel);
}

Rect TargetCard::getHeaderTouchRect() const {
    constexpr float kReach = 12;
    const Rect card = worldBounds();
    // Widens the card by 12 on every side, hence 24 in each dimension.
    return {card.origin - Vec2{kReach, kReach}, {card.size.width + 2 * kReach, card.size.height + 2 * kReach}};
}
