/*
 * Keeps the name, life bar, series badge and speech bubble of one character as tagged children and
 * brings them up to date on each Refresh. Refresh makes the bar first, then the name, and then
 * places both by the kind of character. For players it hands the lines and badges over to a
 * PlayerOverhead, which answers how high they reach. The bubble comes last because its height
 * depends on that answer.
 */
#include "scene/draw/OverheadNode.h"

#include "base/text/CoreStrings.h"
#include "base/text/NpcNames.h"
#include "base/text/Translate.h"
#include "core/DisplayOptions.h"
#include "core/npc/KNpc.h"
#include "core/npc/ShownName.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "engine/node/Sprite.h"
#include "scene/HudPort.h"
#include "scene/draw/PlayerOverhead.h"
#include "scene/text/HudText.h"
#include "scene/text/ZqLegacyBitmapText.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr Color kWhite{}, kGreen{0, 255, 0}, kBlue{100, 100, 255}, kGolden{234, 189, 11}, kRed{255, 62, 62};

// Heights in pixels.
constexpr float kTalkerNameAboveMiddle = 50, kBubbleAboveMiddle = 60, kBubbleAboveLines = 55, kPlayerBarBelowHead = 12;

/// The key of the one state that is named; empty: none.
std::string_view OverheadStateKey(const KNpc& npc) {
    // The order is the priority: a character that is both stunned and poisoned is named as
    // stunned.
    static constexpr std::pair<NormalState, std::string_view> kGravestFirst[] = {
        {NormalState::Hidden, "STATE_HIDE"},     {NormalState::RandomMove, "STATE_RANDOM_MOVE"},
        {NormalState::Stunned, "STATE_STUN"},    {NormalState::Confused, "STATE_CONFUSE"},
        {NormalState::Poisoned, "STATE_POISON"}, {NormalState::Frozen, "STATE_FREEZE"},
    };
    for (const auto& [state, key] : kGravestFirst)
        if (npc.HasState(state)) return key;
    return {};
}

// The text of the name label: the shown name in bitmap bytes, then the state in brackets. Names of
// non-players are looked up in strNpcInfo and stay as they are when it has no entry. The whole
// line is cut after 127 bytes, so a long name can lose part of the state.
std::string ComposeName(const KNpc& npc, std::string_view stateKey) {
    constexpr size_t kLongestName = 64, kLongestLine = 127;
    const std::string raw = ShownName(npc).substr(0, kLongestName);
    const std::string_view local = npc.IsPlayerKind() ? std::string_view() : strNpcInfo[raw];
    std::string line = ZqLegacyBitmapText::NameBytesForBitmap(local.empty() ? raw : local);
    if (line.empty()) line = raw;
    if (const std::string state = translate2(strCoreInfo[stateKey]); !stateKey.empty() && !state.empty())
        line += "(" + ZqLegacyBitmapText::TextBytesForBitmap(state, ServerTextNormalize::ZqSourceEncoding::Utf8) + ")";
    return line.substr(0, kLongestLine);
}

// Empty for the other camps, so that each caller picks its own fallback.
std::optional<Color> CampColor(NpcCamp camp) {
    switch (camp) {
        case NpcCamp::Side1: return Color{255, 127, 0};
        case NpcCamp::Side2: return Color{255, 0, 255};
        case NpcCamp::Side3: return kGreen;
        case NpcCamp::Free: return Color{255, 0, 0};
        default: return {};
    }
}

float LifeRatio(const KNpc& npc) {
    // A maximum below 1 would make the division meaningless and gives an empty bar. The clamp
    // keeps the bar within its ground when life exceeds the maximum.
    return npc.m_nCurLifeMax < 1 ? 0 : std::clamp(float(npc.m_nCurLife) / float(npc.m_nCurLifeMax), 0.f, 1.f);
}

LifeBarImage ImageByLife(const KNpc& npc) {
    // In 64 bits, since a life above some 21 million times 100 no longer fits into 32.
    const int64_t life = npc.m_nCurLife, most = npc.m_nCurLifeMax;
    // Of a maximum of 1000, a life up to 400 gives Tusha, 401 to 699 Deathmatch, and 700 or more
    // Normal.
    if (most < 1 || life * 100 <= most * 40) return LifeBarImage::Tusha;
    return life * 100 < most * 70 ? LifeBarImage::Deathmatch : LifeBarImage::Normal;
}

// The first rule that fits wins. Only in the Practice state does the picture follow the life;
// otherwise an open enmity of our own player towards this character outranks its PK value, and
// that outranks its PK state.
LifeBarImage PlayerImage(const KNpc& npc) {
    constexpr int kMostPKValueOfTheHonest = 9;
    const auto state = static_cast<PKState>(npc.m_nPKState);
    if (state == PKState::Practice) return ImageByLife(npc);
    const KPlayerPK& own = ClientPlayer().m_PK;
    if (own.m_EnmityState == EnmityState::Open && own.m_dwEnmityTarget == npc.m_dwServerId)
        return LifeBarImage::Deathmatch;
    if (npc.m_nPKValue > kMostPKValueOfTheHonest) return LifeBarImage::Tusha;
    if (state == PKState::Fight) return LifeBarImage::PK;
    return state == PKState::Murder ? LifeBarImage::Killer : LifeBarImage::Normal;
}

void SetSpriteTexture(Sprite& sprite, Texture* texture) {
    if (sprite.texture() != texture) sprite.setTexture(texture);
}

}  // namespace

OverheadNode::OverheadNode() = default;
OverheadNode::~OverheadNode() = default;

void OverheadNode::Refresh(const KNpc& npc, NPCKIND kind, OverheadPictures& pictures) {
    // Without the picture of the normal bar nothing else is shown, and the next refresh tries
    // again. All later steps therefore use m_fill and m_ground without asking whether they exist.
    if (!MakeLifeBar(pictures)) return;
    ShowName(npc);

    const int head = npc.GetNpcPate();
    const float middle = float(head / 2);
    const bool monster = kind == NPCKIND::Fighter || kind == NPCKIND::Companion;
    // Talkers own a bar too, since it is made for every kind, but theirs stays hidden.
    m_fill->setVisible(monster || kind == NPCKIND::Player);
    m_ground->setVisible(m_fill->isVisible());

    float bubble = 0;
    if (kind == NPCKIND::Player) {
        bubble = ShowPlayer(npc, float(head), pictures);
    } else if (monster) {
        ShowMonster(npc, kind, float(head), pictures);
        bubble = middle + kBubbleAboveMiddle;
    } else if (kind == NPCKIND::Dialog) {
        if (m_name) m_name->setPosition(0, middle + kTalkerNameAboveMiddle);
        bubble = middle + kBubbleAboveMiddle;
    }
    ShowBubble(npc, bubble);
}

// The text must already be in the label's encoding. Callers compare their source data first and
// come here only on a change. They must take over the returned pointer if they keep one, because
// an empty text removes the label.
LegacyBitmapLabel* OverheadNode::SetOverheadLabel(OverheadTag tag, std::string_view tcvn3, Color color, int z) {
    if (tcvn3.empty()) {
        Drop(tag);
        return nullptr;
    }
    auto* label = Part<LegacyBitmapLabel>(tag);
    if (!label) Put(label = CreateHudText(tcvn3), tag, z);
    label->setText(tcvn3);
    label->setColor(color);
    return label;
}

void OverheadNode::ShowName(const KNpc& npc) {
    const std::string_view state = OverheadStateKey(npc);
    // Compares what the name is made from, not the finished text, so translation and conversion
    // run only after a change. Keeping a view of the state key is possible because the keys are
    // string literals.
    if (m_namedKind != npc.m_cKind || m_namedState != state || m_rawName != npc.m_szName) {
        m_namedKind = npc.m_cKind;
        m_namedState = state;
        m_rawName = npc.m_szName;
        m_name = SetOverheadLabel(OverheadTag::Name, ComposeName(npc, state), kWhite);
    }
    // Set on each refresh, since the option can change while the name stays the same.
    if (m_name) m_name->setVisible(!nIsHideName);
}

// --- Monsters, companions and players ---

Color OverheadNode::MonsterColor(const KNpc& npc) {
    // Each entry reaches up to its number: type 1 is green, 2 to 4 blue, 5 to 11 golden and 12 to
    // 16 red. Any other type falls through to the aura check below.
    static constexpr std::pair<int, Color> kUpToGoldType[] = {{1, kGreen}, {4, kBlue}, {11, kGolden}, {16, kRed}};
    const int gold = npc.m_Gold.GetGoldType();
    for (const auto& [last, color] : kUpToGoldType)
        if (gold >= 1 && gold <= last) return color;

    // The table is read once for each template row, not once a frame. The row starts out empty, so
    // the first call reads it in any case.
    if (m_templateRow != npc.m_nTemplateRow) {
        m_templateRow = npc.m_nTemplateRow;
        m_auraSkill = g_NpcSetting.GetInteger(npc.m_nTemplateRow + 2, "AuraSkillId");
    }
    return m_auraSkill >= 1 ? kGolden : kWhite;
}

void OverheadNode::ShowMonster(const KNpc& npc, NPCKIND kind, float head, OverheadPictures& pictures) {
    const float barY = head - (_clientlanguage == 1 ? 10 : 15);
    ShowLifeBar(LifeRatio(npc), barY, pictures.LifeBar(ImageByLife(npc)), pictures.LifeBar(LifeBarImage::Ground));
    if (!m_name) return;

    const bool companion = kind == NPCKIND::Companion;
    const auto camp = companion ? CampColor(npc.m_cCurrentCamp) : std::nullopt;
    // Only companions wear the colour of their camp; one whose camp has none is coloured like a
    // monster.
    m_name->setColor(camp ? *camp : MonsterColor(npc));
    m_name->setPosition(0, head);

    if (!m_badge) Put(m_badge = Sprite::create(pictures.Series(npc.m_cSeries)), OverheadTag::SeriesBadge);
    if (!m_badge) return;
    m_badge->setScale(0.5f);
    m_badge->setVisible(!companion);
    // The wider the name, the further left the badge: a badge 40 wide and a name 100 wide give 15
    // - 70 = -55.
    m_badge->setPosition(15 - (m_badge->contentSize().width + m_name->contentSize().width) / 2, head);
}

/// Answers the height of the bubble.
float OverheadNode::ShowPlayer(const KNpc& npc, float head, OverheadPictures& pictures) {
    if (m_name) {
        m_name->setColor(npc.m_cStallOpen ? PlayerOverhead::kStallColor
                                          : CampColor(npc.m_cCurrentCamp).value_or(kWhite));
        m_name->setPosition(0, head);
    }
    if (!m_player) m_player = std::make_unique<PlayerOverhead>(*this);
    // Without a name an empty size is passed, and PlayerOverhead then reckons with the font size
    // instead.
    m_linesTop = m_player->Refresh(npc, head, m_name ? m_name->contentSize() : Size{}, pictures);

    const float barY = head - kPlayerBarBelowHead;
    ShowLifeBar(LifeRatio(npc), barY, pictures.LifeBar(PlayerImage(npc)), pictures.LifeBar(LifeBarImage::Ground));
    // Replaces the centred position that ShowLifeBar has just set, so it must follow that call. A
    // ground 60 wide lands at 20 - 30 = -10.
    m_ground->setPosition(20 - m_ground->contentSize().width / 2, barY);
    return m_linesTop + kBubbleAboveLines;
}

// --- Life bar and bubble ---

bool OverheadNode::MakeLifeBar(OverheadPictures& pictures) {
    if (m_fill) return true;
    m_fill = Sprite::create(pictures.LifeBar(LifeBarImage::Normal));
    if (!m_fill) return false;
    Put(m_fill, OverheadTag::LifeFill, 11);
    Put(m_ground = Sprite::create(), OverheadTag::LifeGround, 10);
    return true;
}

void OverheadNode::ShowLifeBar(float ratio, float y, Texture* fill, Texture* ground) {
    SetSpriteTexture(*m_fill, fill);
    SetSpriteTexture(*m_ground, ground);
    m_fill->setScale(ratio, 1);
    // Shifts the shrunken bar so that its left end stays put and life drains from the right. A
    // centred bar 80 wide at a ratio of 0.25 is 20 wide and moves to -30, so it spans -40 to -20,
    // where -40 is the left end of the full one.
    m_fill->setPosition((ratio - 1) * m_fill->contentSize().width / 2, y);
    m_ground->setPosition(0, y);
}

void OverheadNode::ShowBubble(const KNpc& npc, float y) {
    // An empty chat text is what ends a bubble.
    if (npc.m_szChatText.empty()) return Drop(OverheadTag::Bubble);
    const std::string name = ShownName(npc);
    Node* bubble = Part(OverheadTag::Bubble);
    if (!bubble) Put(bubble = g_pHud->CreateBubble(npc.m_szChatText, name, {0, y}), OverheadTag::Bubble);
    // Runs for a new bubble as well as for an old one; when the HUD gave none, it is asked again
    // at the next refresh.
    if (bubble) g_pHud->ShowBubble(*bubble, npc.m_szChatText, name, {0, y});
}
