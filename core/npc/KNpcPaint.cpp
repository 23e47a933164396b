/*
 * Places a character's picture on the map together with its menu icon and rising damage numbers,
 * and keeps the text of its speech bubble. The heights build on one another: GetNpcPate gives the
 * top of the figure, GetNpcPatePeopleInfo the room for life bar and name, and Paint puts the icon
 * above both. SetBlood fills damage slots, which PaintBlood later lifts and removes by their age.
 * The icon setters each change one field and then hand the resulting icon to the picture.
 */
#include "base/DisplaySettings.h"
#include "base/common/KTimer.h"
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

namespace {

// Heights in pixels.
constexpr int kManHeight = 90, kWomanHeight = 80;
constexpr int kRiderLift = 20, kSitterDrop = 30;
constexpr int kLifeBar = 3, kNameLine = 19, kRankLine = 10, kTitleGraphic = 40;

// Whole-number division makes this 1333 ms.
constexpr uint32_t kDamageMilliseconds = 80 * 1000 / 60;
constexpr int kDamageRise = 40;
constexpr size_t kLongestBubble = 255;

bool IsPlayerOrCompanion(const KNpc& npc) { return npc.IsPlayerKind() || npc.m_cKind == NPCKIND::Companion; }

// Relies on the numeric order of MenuState: a new icon must lie between Normal and Idle to be
// accepted.
bool IsIcon(MenuState state) { return state >= MenuState::Normal && state <= MenuState::Idle; }

// The character's own icon, or Idle while it sleeps, wins; the override shows only when that is
// Normal.
MenuState IconOf(const KNpc& npc) {
    return npc.GetMenuState() != MenuState::Normal ? npc.GetMenuState() : npc.m_nMenuOverride;
}

/// Half of the shorter way round.
int TurnedTowards(int shown, int dir) {
    // A turn of more than half a circle is taken the other way round. The division drops the
    // remainder, so a turn of 7 moves the picture by 3.
    int turn = dir - shown;
    if (turn > kDirections / 2) turn -= kDirections;
    if (turn < -kDirections / 2) turn += kDirections;
    return WrapDir(shown + turn / 2);
}

// A mask settles the height at once, so sitting and riding count only without one.
int PlayerHeight(const KNpc& npc) {
    int height = npc.m_cSex ? kWomanHeight : kManHeight;
    if (npc.MaskToShow() != 0) return height + kRiderLift;

    const int frame = npc.m_nStateFrame, frames = npc.m_nStateFrames;
    // The drop starts at 80% of the animation. With 10 frames, frame 7 changes nothing and frame 8
    // takes off 8 * 30 / 10 = 24, leaving a man 66 high. Testing frames first keeps the division
    // from a zero.
    const bool seated = npc.m_nActionState == NpcActionState::Sit && frames > 0 && frame * 10 / frames > 7;
    if (seated) height -= frame * kSitterDrop / frames;
    return npc.m_bRideHorse ? height + kRiderLift : height;
}

}  // namespace

int KNpc::GetNpcPate() const {
    return Wrap(int64_t{m_nStature} + m_nHeight + (IsPlayerKind() ? PlayerHeight(*this) : 0));
}

// With names switched on, an enemy player takes 3 + 1 + 19 = 23 pixels; with names off, just the 3
// of the bar.
int KNpc::GetNpcPatePeopleInfo() const {
    const bool enemyBar = NpcSet.CheckShowLife() && IsPlayerOrCompanion(*this) && m_nCurLifeMax > 0 &&
                          NpcSet.GetRelation(m_nPoolIndex, OwnNpcIndex()) == NpcRelation::Enemy;
    if (!NpcSet.CheckShowName()) return enemyBar ? kLifeBar : 0;
    const bool named = IsPlayerKind() || m_cKind == NPCKIND::Dialog;
    return (enemyBar ? kLifeBar + 1 : 0) + (named ? kNameLine : 0);
}

void KNpc::Paint() {
    if (!IsPlayer() && IsPlayerOrCompanion(*this) && IsHidden()) return;
    // Done before the test of the hide settings, so the shown direction keeps following while
    // those settings suppress the picture.
    m_nShownDir = TurnedTowards(m_nShownDir, m_nDir);
    if (!IsPlayer() && (IsPlayerKind() ? nIsHidePlayer : nIsHideNpc)) return;

    if (InUse() && IconOf(*this) != MenuState::Normal) {
        int above = GetNpcPatePeopleInfo();
        if (m_nRankId != 0 || !m_szTongDisplay.empty()) above += kRankLine;
        if (m_nTitleId != 0 || m_nTitleId2 != 0) above += kTitleGraphic;
        g_pNpcPicture->DrawMenuState(m_nPoolIndex, WrapAdd(GetNpcPate(), above));
    }
    g_pNpcPicture->Draw(m_nPoolIndex, m_nAction, m_nShownDir, m_nStateFrames, m_nStateFrame);
}

void KNpc::PaintOther() {
    const KPlayerTong& guild = ClientPlayer().m_Tong;
    if (IsPlayer() && !guild.m_szName.empty()) guild.ShowOnCharacter();
    g_pNpcPicture->DrawPrimitives_NpcOther(m_nPoolIndex, m_cKind);
}

// --- Damage numbers ---

static bool IsShown(const KNpc::DamageNumber& number) {
    // A value of 0 marks an empty slot.
    return number.value != 0 && IR_GetCurrentTime() - number.since < kDamageMilliseconds;
}

void KNpc::SetBlood(int damage) {
    if (damage <= 0) return;
    // With every slot still showing, the first one is overwritten.
    const auto free = std::ranges::find_if_not(m_DamageNumbers, IsShown);
    (free != m_DamageNumbers.end() ? *free : m_DamageNumbers.front()) = {damage, IR_GetCurrentTime()};
}

int KNpc::PaintBlood() {
    if (m_cKind == NPCKIND::Dialog) return 0;
    const int base = GetNpcPate() / 2;
    if (std::ranges::none_of(m_DamageNumbers, IsShown)) {
        if (!m_bDamageCleared && g_pGameWorld->Exists()) {
            // Sent once with -1 in place of a slot; m_bDamageCleared then holds it back until a
            // number has been shown again.
            g_pNpcPicture->RemoveDamage(m_nPoolIndex, -1);
            m_bDamageCleared = true;
        }
        return base;
    }

    int height = base;
    m_bDamageCleared = false;
    for (int slot = 0; slot < std::ssize(m_DamageNumbers); slot++) {
        const DamageNumber& number = m_DamageNumbers[slot];
        if (!IsShown(number)) {
            g_pNpcPicture->RemoveDamage(m_nPoolIndex, slot);
            continue;
        }
        const uint32_t age = IR_GetCurrentTime() - number.since;
        // Rises evenly over the lifetime: at 1000 ms it is 1000 * 40 / 1333 = 30 pixels above the
        // base.
        height = WrapAdd(base, static_cast<int>(age * kDamageRise / kDamageMilliseconds));
        g_pNpcPicture->DrawDamage(m_nPoolIndex, slot, number.value, GetMpsPos(), height);
    }
    // The height of the last slot drawn, or the base if none was.
    return height;
}

// --- The speech bubble ---

bool KNpc::SetChatInfo(const EncodedText& text) {
    if (text.empty()) return false;
    // Text with an item link also wipes the bubble that was there, while empty text leaves it
    // alone.
    if (text.bytes().find("<item=") != std::string_view::npos) {
        m_szChatText = {};
        return false;
    }
    m_szChatText = text.First(kLongestBubble);
    m_dwChatTime = IR_GetCurrentTime();
    return true;
}

// --- The menu icon ---

MenuState KNpc::GetMenuState() const { return m_bSleeping ? MenuState::Idle : m_nMenuState; }

void KNpc::SetMenuState(MenuState state) {
    if (!IsIcon(state)) return;
    m_nMenuState = state;
    ShowMenuIcon();
}

void KNpc::SetMenuStateDrawOverride(MenuState icon) {
    // A state that is no icon clears the override, whereas SetMenuState ignores it and keeps the
    // old one.
    m_nMenuOverride = IsIcon(icon) ? icon : MenuState::Normal;
    ShowMenuIcon();
}

void KNpc::SetSleepState(bool sleeps) {
    // m_nMenuState stays untouched, so waking brings the former icon back.
    m_bSleeping = sleeps;
    ShowMenuIcon();
}

void KNpc::ShowMenuIcon() const { g_pNpcPicture->SetMenuStateSpr(m_nPoolIndex, IconOf(*this)); }
