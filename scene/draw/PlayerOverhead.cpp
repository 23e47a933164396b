/*
 * Stacks everything that stands above a player's name: text lines, then badges, then the stall
 * sign. Refresh starts m_top at the upper edge of the name, and each part that takes room places
 * itself there and raises m_top, so the order of the calls is the order on screen. m_halfWidth
 * grows with the widest line and later places the fortune badge. Texts are made again only when
 * the facts remembered for them change.
 */
#include "scene/draw/PlayerOverhead.h"

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/DisplayOptions.h"
#include "core/bridge/TongDisplay.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KCoreShell.h"
#include "core/world/Titles.h"
#include "scene/HudPort.h"
#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/KuiShowSprite.h"
#include "scene/draw/OverheadBadges.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "scene/text/TextRoutines.h"
#include "scene/text/ZqLegacyBitmapText.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using ServerTextNormalize::ZqSourceEncoding;

namespace {

constexpr Color kGuildColor{0, 249, 0}, kTitleColor{255, 0, 255}, kLevelColor{0, 255, 0};

constexpr std::string_view kTotem = "\\spr\\skill\\others\\totempole_phoenix.spr";
constexpr std::string_view kGameMaster = "\\spr\\gm\\gm01.spr";
constexpr std::string_view kFightMarker = "\\ui\\auto\\state_autofight.spr";
const SpriteName kStallShadow("\\ui\\spr\\shopnameboxshadow.spr");
const SpriteName kStallLeft("\\ui\\spr\\logoshopname1.spr"), kStallRight("\\ui\\spr\\logoshopname2.spr");
const SpriteName kRideIcon("\\spr\\ui3\\npc\\actionicon_ridehorse.spr");
const SpriteName kSitIcon("\\spr\\ui3\\npc\\actionicon_sit.spr");

Texture* FirstFrame(const SpriteName& sprite) { return g_FrameTextures.Find(sprite, 0).texture; }

/// Remembers the new value.
template <class T, class V>
bool Changed(T& known, const V& now) {
    if (known == now) return false;
    known = now;
    return true;
}

bool HasHonour(const KNpc& npc) { return npc.m_nHonour != 0 && npc.m_nHonour != 'X' && npc.m_nHonour != 'c'; }

// 0 means that the server has given no title, and OverheadTitleText then uses the character's own
// figures.
int ServerTitle(const KNpc& npc) {
    const auto* identity = ZqLinuxNpcIdentity::State().find(npc.m_dwServerId);
    return identity && identity->hasTitle ? identity->title : 0;
}

// The faction name followed by, say, "/Lv:120/TS:2" for level 120 and two rebirths. Below level 1
// the line is empty, which removes the label.
std::string LevelLine(const KNpc& npc) {
    if (npc.m_nLevel < 1) return {};
    std::string line = ZqExtensionFeatures::FactionName(npc.m_nPoolIndex) + t_sprintf("/Lv:%d", npc.m_nLevel);
    return npc.m_nRebirthCount >= 1 ? line + t_sprintf("/TS:%d", npc.m_nRebirthCount) : line;
}

std::string RankLine(const KNpc& npc) {
    const int rank = ZqExtensionFeatures::PlayerRank(npc.m_nPoolIndex);
    return rank >= 1 ? Tcvn3("Hạng:") + std::to_string(rank) : std::string();
}

}  // namespace

float PlayerOverhead::Refresh(const KNpc& npc, float head, Size name, OverheadPictures& pictures) {
    // The name is centred on `head`, so half its height leads to its upper edge. A missing or very
    // low name counts as one line of the font.
    m_top = head + std::max({name.height, _FontSize, 0.f}) / 2;
    m_halfWidth = name.width / 2;
    if (npc.IsPlayer()) {
        g_pHud->OwnCharacterDrawn();
        // Comes before WriteLines, which reads the guild text.
        RefreshOwnGuildDisplay();
    }

    WriteLines(npc);
    // From bottom to top; a line without a label takes no room.
    for (const auto line : {OverheadTag::GuildLine, OverheadTag::Title, OverheadTag::LevelLine, OverheadTag::RankLine})
        StackLabelAbove(line);
    StackBadges(npc, pictures);
    // Has to wait until all lines have widened m_halfWidth.
    ShowFortune(npc, head);
    // Placed by the name alone, 5 pixels to its right, however wide the lines above are.
    ShowActionIcon(npc, {name.width / 2 + 5, head});
    ShowStallSign(npc);
    if (npc.IsPlayer()) ShowFightMarker();
    return m_top;
}

// --- Lines ---

std::string PlayerOverhead::OverheadTitleText(const TitleFacts& facts) {
    if (!facts.shown) return {};
    if (facts.serverTitle != 0) {
        const auto* title = ZqLinuxNpcIdentity::FindTitle(facts.serverTitle);
        return title ? ZqLegacyBitmapText::TextBytesForBitmap(title->name, ZqSourceEncoding::Auto) : std::string();
    }
    // Table rows lie one below the figure: a second title of 3 is read from row 4.
    const auto rowOf = [](int number) { return int64_t{number} + 1; };
    std::string cell;
    if (facts.first >= 1)
        cell = g_PlayerTitle.GetString(2, "TitleName");  // whatever the figure
    else if (facts.second >= 1)
        cell = g_PlayerTitle.GetString(rowOf(facts.second), "TitleName");
    else if (facts.rank >= 1)
        cell = g_RankTabSetting.GetString(rowOf(facts.rank), "RANKSTR");
    constexpr size_t kLongest = 32;
    return ZqLegacyBitmapText::TextBytesForBitmap(translate2(cell.substr(0, kLongest)), ZqSourceEncoding::Utf8);
}

void PlayerOverhead::WriteLines(const KNpc& npc) {
    const std::string_view guild = npc.m_nTongFigure > TongFigure::None ? npc.m_szTongDisplay : std::string_view();
    if (Changed(m_guildLine, guild))
        m_node.SetOverheadLabel(OverheadTag::GuildLine, ZqLegacyAnsiText::ReplaceSpacingBytesWithAsciiSpace(guild),
                                kGuildColor);

    // The generation of the identity data is among the facts, so the title is written again when
    // that data changes while the character's own figures do not. The switch for titles is there
    // for the same reason.
    if (Changed(m_title, TitleFacts{ServerTitle(npc), npc.m_nTitleId, npc.m_nTitleId2, npc.m_nRankId,
                                    ZqLinuxNpcIdentity::State().generation(), nIsShowTitle}))
        m_node.SetOverheadLabel(OverheadTag::Title, OverheadTitleText(*m_title), kTitleColor);

    if (Changed(m_level, LevelFacts{npc.m_nLevel, npc.m_nRebirthCount, npc.m_nTitleValue, npc.m_nFactionIndex}))
        m_node.SetOverheadLabel(OverheadTag::LevelLine, LevelLine(npc), kLevelColor);

    const int told = npc.IsPlayer() ? ClientPlayer().m_nRankPosition : npc.m_nRankPosition;
    // RankLine gets its number from PlayerRank; the told position and the revision only signal
    // that the answer may have changed.
    if (Changed(m_rank, RankFacts{told, ZqExtensionFeatures::RankDataRevision()}))
        m_node.SetOverheadLabel(OverheadTag::RankLine, RankLine(npc), kLevelColor);
}

void PlayerOverhead::StackLabelAbove(OverheadTag tag) {
    Node* label = m_node.Part(tag);
    if (!label) return;
    const Size size = label->contentSize();
    // Low labels still get 14 pixels. With the top at 110, a label 10 high is centred at 110 + 2 +
    // 7 = 119 and the top moves to 126.
    const float height = std::max(size.height, 14.f);
    label->setPosition(0, m_top + 2 + height / 2);
    m_top += 2 + height;
    m_halfWidth = std::max(m_halfWidth, size.width / 2);
}

// --- Badges ---

KuiShowSprite* PlayerOverhead::KeepAnimation(OverheadTag tag, bool wanted, std::string_view sprite, bool byCentre) {
    if (!wanted)
        m_node.Drop(tag);
    else if (!m_node.Part(tag))
        m_node.Put(KuiShowSprite::create(sprite, 0, 0, {}, {.subtractCentre = byCentre}), tag);
    return wanted ? m_node.Part<KuiShowSprite>(tag) : nullptr;
}

// A null picture removes the part, and a different one is swapped into the same sprite, as when a
// rider dismounts and sits down.
Sprite* PlayerOverhead::KeepPicture(OverheadTag tag, Texture* picture, int z) {
    if (!picture) {
        m_node.Drop(tag);
        return nullptr;
    }
    auto* sprite = m_node.Part<Sprite>(tag);
    if (!sprite) m_node.Put(sprite = Sprite::create(), tag, z);
    if (sprite->texture() != picture) sprite->setTexture(picture);
    return sprite;
}

/// Answers its lower left corner.
Vec2 PlayerOverhead::RoomForBadge(Size size) {
    // With the top at 126, a badge 30 wide and 12 high gets the corner (-15, 129). It counts as 16
    // high, so the top moves to 145.
    const Vec2 corner{-size.width / 2, std::round(m_top + 3)};
    m_top += 3 + std::max(size.height, 16.f);
    return corner;
}

void PlayerOverhead::StackShowSpriteAbove(KuiShowSprite* sprite) {
    // A sprite with nothing to show leaves no gap in the stack.
    if (!sprite || sprite->getShowSize() == Size{}) return;
    const Vec2 corner = RoomForBadge(sprite->getShowSize());
    sprite->setShowPosition(corner.x, corner.y);
}

// Stacks honour, totem, game master and series icon in this order, from bottom to top. Whatever no
// longer applies is dropped, and those above it move down at the same refresh.
void PlayerOverhead::StackBadges(const KNpc& npc, OverheadPictures& pictures) {
    if (HasHonour(npc))
        StackShowSpriteAbove(PaintHonor(npc.m_nHonour, m_node));
    else
        m_node.Drop(OverheadTag::Honour);
    StackShowSpriteAbove(KeepAnimation(OverheadTag::Totem, npc.m_nRebirthCount >= 1, kTotem));
    StackShowSpriteAbove(KeepAnimation(OverheadTag::GameMaster, npc.m_bGameMaster, kGameMaster));

    Sprite* icon = KeepPicture(OverheadTag::SeriesIcon, npc.m_bElementIcon ? pictures.Series(npc.m_cSeries) : nullptr);
    if (!icon) return;
    // RoomForBadge answers a lower left corner, so the anchor has to be there too. Room is asked
    // for the halved size, to match the scale.
    icon->setAnchor({0, 0});
    icon->setScale(0.5f);
    icon->setPosition(RoomForBadge(icon->contentSize() * 0.5f));
}

/// Left of the widest line.
void PlayerOverhead::ShowFortune(const KNpc& npc, float head) {
    if (npc.m_nFortune < 1) return m_node.Drop(OverheadTag::Fortune);
    KuiShowSprite* badge = PaintPifeng(npc.m_nFortune, m_node);
    const Size size = badge->getShowSize();
    // Leaves 8 pixels to the widest line and centres the badge on the height of the name. With a
    // half width of 50, a head of 100 and a badge of 30 by 20, the corner is (-88, 90).
    badge->setShowPosition(std::trunc(-m_halfWidth - size.width - 8), std::trunc(head - size.height / 2));
}

/// With titles switched off it shows only beside a guild line or a badge.
void PlayerOverhead::ShowActionIcon(const KNpc& npc, Vec2 left) {
    const bool decorated = nIsShowTitle || !m_guildLine.empty() || HasHonour(npc) || npc.m_nFortune != 0 ||
                           npc.m_nRebirthCount != 0 || npc.m_bGameMaster || npc.m_bElementIcon;
    const bool shown =
        npc.m_bActionIcon && decorated && (npc.m_bRideHorse || npc.m_nActionState == NpcActionState::Sit);
    // Riding goes before sitting when both hold. A picture that is missing removes the icon just
    // as a null does.
    Sprite* icon =
        KeepPicture(OverheadTag::ActionIcon, shown ? FirstFrame(npc.m_bRideHorse ? kRideIcon : kSitIcon) : nullptr);
    if (!icon) return;
    icon->setAnchor({0, 0});
    // The anchor is at the bottom, so half the height is taken off to centre the icon on the name.
    icon->setPosition(left.x, left.y - icon->contentSize().height / 2);
}

// --- Stall sign and fight marker ---

void PlayerOverhead::ShowStallSign(const KNpc& npc) {
    if (!npc.m_cStallOpen) {
        // The remembered text doubles as the sign that a stall was shown, so its parts are dropped
        // once on closing and not on each refresh.
        if (!std::exchange(m_stallText, std::nullopt)) return;
        for (const auto part :
             {OverheadTag::StallName, OverheadTag::StallShadow, OverheadTag::StallLeft, OverheadTag::StallRight})
            m_node.Drop(part);
        return;
    }
    constexpr size_t kLongest = 63;
    // An open stall without a text still differs from the empty optional, so its label is made on
    // opening.
    if (Changed(m_stallText, npc.GetstrInfo(NpcInfo::StallText).value_or("").substr(0, kLongest))) {
        const std::string title = ServerTextNormalize::NormalizeNameForLegacyFont(*m_stallText);
        // An empty text would remove the label, but the code below measures and moves it without a
        // check. A space keeps it there.
        m_node.SetOverheadLabel(OverheadTag::StallName, title.empty() ? " " : title, kStallColor, 3);
    }
    Node* name = m_node.Part(OverheadTag::StallName);
    Node* shadow = KeepPicture(OverheadTag::StallShadow, FirstFrame(kStallShadow));
    Node* left = KeepPicture(OverheadTag::StallLeft, FirstFrame(kStallLeft), 2);
    Node* right = KeepPicture(OverheadTag::StallRight, FirstFrame(kStallRight), 2);

    float height = 20;
    // Pictures that are missing are passed over; the tallest part, or at least 20, sets the height
    // of the sign.
    for (const Node* part : {name, shadow, left, right})
        if (part) height = std::max(height, part->contentSize().height);
    // A name 100 wide gives a sign of 136, and one of 5 the least width of 48. With the top at 126
    // and a height of 20 the middle lies at 140 and the new top at 150.
    const float width = std::max(name->contentSize().width + 36, 48.f), middle = m_top + 4 + height / 2;
    name->setPosition(0, middle);
    if (shadow) {
        shadow->setPosition(0, middle);
        // Stretched only sideways: a picture 64 wide under a sign of 136 gets the scale 2.125.
        shadow->setScale(width / shadow->contentSize().width, 1);
    }
    // The ends stand outside the shadow and overlap it by one pixel, which leaves no seam. For a
    // width of 136 and an end 30 wide, its centre is at 1 - 83 = -82, so it reaches to -67 while
    // the shadow begins at -68.
    if (left) left->setPosition(1 - (width + left->contentSize().width) / 2, middle);
    if (right) right->setPosition((width + right->contentSize().width) / 2 - 1, middle);
    m_top = std::round(middle + height / 2);
}

void PlayerOverhead::ShowFightMarker() {
    const bool fights = g_pHud->ShowsFightMarker() || (g_pCoreShell && g_pCoreShell->GetAutoplayid(false));
    if (auto* marker = KeepAnimation(OverheadTag::FightMarker, fights, kFightMarker, true))
        marker->setShowPosition(-60, m_top + 17);
}
