/*
 * Runs one logic frame of a character. Activate first drops whoever is out of sight, then steps
 * the timed states, which may cost the character the whole frame. Otherwise the AI comes first,
 * then the pending command, then the running action, and the picture follows last, so that it
 * shows the result of this frame.
 */
#include "base/common/KTimer.h"
#include "base/text/Literals.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/player/KPlayer.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

constexpr int kSightCells = 31;       // from the own character, along each axis
constexpr int kLongestSilence = 120;  // frames without a word from the server
constexpr uint32_t kBubbleMilliseconds = 15000;

/// The server does not repeat itself about these while they stand still.
bool NeverGoesStale(NPCKIND kind) {
    return kind == NPCKIND::Fighter || kind == NPCKIND::Bird || kind == NPCKIND::Critter;
}

// The order of the tests is the priority: a character both burning and poisoned shows as burning.
NpcStateGraphic GravestState(const KNpc& npc) {
    if (npc.HasState(NormalState::Confused)) return NpcStateGraphic::Confused;
    if (npc.HasState(NormalState::Burning)) return NpcStateGraphic::Burning;
    if (npc.HasState(NormalState::Poisoned)) return NpcStateGraphic::Poisoned;
    if (npc.HasState(NormalState::Stunned)) return NpcStateGraphic::Stunned;
    if (npc.HasState(NormalState::Frozen)) return NpcStateGraphic::Frozen;
    return NpcStateGraphic::None;
}

void ExpireBubble(KNpc& npc) {
    if (npc.m_szChatText.empty() || IR_GetCurrentTime() - npc.m_dwChatTime <= kBubbleMilliseconds) return;
    npc.m_szChatText = {};
    npc.m_dwChatTime = 0;
    g_pNpcPicture->removeShowMssg(npc.m_nPoolIndex);
}

const std::string kStunSprite = Gbk("\\spr\\skill\\补充\\mag_spe_眩晕.spr");

}  // namespace

void KNpc::Activate() {
    if (!InUse()) return;
    m_nFrameCounter++;
    // Off the map, a record only counts its frames.
    if (!IsPlaced()) return;
    if (IsOutOfSight()) return UnplaceNpc(m_nPoolIndex);
    if (m_bStateActive && m_nCurLife > 0 && ProcessState()) return;

    // The AI goes before ProcCommand, so a command it gives is carried out in this same frame.
    if (m_bReady) NpcAI.Activate(m_nPoolIndex);
    ProcCommand(m_bReady);
    ProcStatus();  // may take it off the map, or free the record

    if (IsPlayerKind()) FollowMask();
    if (IsPlayer()) {
        KPlayer& player = ClientPlayer();
        player.SetNpcDamageAttrib();
        ReFullManaSkillEnhance(player.m_nLeftSkill, player.m_nLeftSkillSlot);
    }
    if (!IsPlaced()) return;

    UpdatePicture();
    if (NeverGoesStale(m_cKind)) MarkSynced();
    ExpireBubble(*this);
}

bool KNpc::IsOutOfSight() const {
    if (IsPlayer()) return false;
    const int own = OwnNpcIndex();
    // At 31 cells it still stays; at 32 it is taken off the map.
    if (NpcSet.GetMapDisX(m_nPoolIndex, own) > kSightCells) return true;
    if (NpcSet.GetMapDisY(m_nPoolIndex, own) > kSightCells) return true;
    // Signed, because the server may set the world's frame back.
    return static_cast<int32_t>(SubWorld.m_dwFrame - m_nLastSyncFrame) > kLongestSilence;
}

bool KNpc::ProcessState() {
    if (!IsPlaced()) return false;
    if (m_nFrameCounter % kSlowBeat == 0) {
        if (IsPlayer()) ClientPlayer().m_ItemList.CheckBianShiItemTime();
        // The cap applies after adding: with a maximum of 100, a gauge of 95 and a refill of 10
        // give 100.
        m_nCurGauge = std::min(m_nCurGaugeMax, WrapAdd(m_nCurGauge, m_nCurGaugeReplenish));
    }

    const bool stunned = HasState(NormalState::Stunned);
    // Frozen costs it the odd world frames, so it acts at half pace, while a stun costs every
    // frame.
    const bool slowed = HasState(NormalState::Frozen) && SubWorld.m_dwFrame % 2 != 0;
    if (stunned) g_pNpcPicture->SetSpecialSpr(m_nPoolIndex, kStunSprite);
    m_nStateGraphic = GravestState(*this);

    TimeOutStateSkills();
    return stunned || slowed;
}
