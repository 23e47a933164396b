/*
 * Takes a character through being hurt, dying and reviving. The Do methods enter a state and set
 * its frame count, and the On methods serve it frame by frame until AdvanceFrame reports the end.
 * OnDeath lays the corpse, may pass on to DoRevive and takes characters that do not stay out of
 * the set. The own character gets extra care in each state: its figures, mask, team and PK state
 * belong to the player as well.
 */
#include "core/Wrapping.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/MessageChanges.h"
#include "core/changes/NoticeChanges.h"
#include "core/feature/ZqExtensionFeatures.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"

#include <algorithm>

namespace {

constexpr int kLastLesserGoldType = 4;  // those above are bosses

/// A look that the server has forced on the own character ends with its life.
void ReturnToWornMask(KNpc& own) {
    KItemList& items = ClientPlayer().m_ItemList;
    items.SetMaskLock(0);
    const int mask = items.GetEquipment(EquipPart::Mask);
    // IsItemIndex is tested before Item is indexed, as the mask slot may be empty. Without a
    // visible mask the template becomes 0.
    const bool shown = IsItemIndex(mask) && !ZqExtensionFeatures::VisualHidden(ZqExtensionFeatures::Visual::Mask);
    own.m_nMaskTemplate = shown ? Item[mask].GetMaskTemplate() : 0;
}

/// All figures but the speeds, which the server may have told since the last recalculation.
void RecomputeButSpeeds(KNpc& own) {
    // The assignment copies only the NpcSpeeds part of the character, which is put back after the
    // recalculation.
    const NpcSpeeds speeds = own;
    ClientPlayer().UpdataCurData();
    static_cast<NpcSpeeds&>(own) = speeds;
}

}  // namespace

void KNpc::DoHurt(int frames, int x, int y) {
    g_pNpcPicture->SetBlur(m_nPoolIndex, false);
    // A blow during a running knock-back is ignored, so the first one keeps its frames and
    // destination.
    if (!IsPlaced() || IsDead() || m_nActionState == NpcActionState::Hurt) return;

    // m_bReady stays as it is: who was at leisure can walk out of a knock-back.
    m_nActionState = NpcActionState::Hurt;
    m_nAction = NpcAction::Hurt;
    // At least one frame, because OnHurt divides by this number.
    m_nStateFrames = std::max(frames, 1);
    m_nStateFrame = 0;
    m_nHurtDestX = x;
    m_nHurtDestY = y;
    m_nHurtHeight = std::max(m_nHeight, 0);
    if (IsPlayer()) CoreDataChanged(CoreDataChangedId::ProgressBar{});
}

void KNpc::OnHurt() {
    if (!IsPlaced() || m_nStateFrames <= 0) return;
    const int64_t frames = m_nStateFrames, frame = m_nStateFrame;
    // Falls evenly to the ground by the last frame: from height 30 over 4 frames it is 22, 15, 7
    // and 0.
    m_nHeight = Wrap(m_nHurtHeight * (frames - 1 - frame) / frames);

    // Each step covers a larger share of the way that is left.
    const auto slide = [&](int from, int to) { return Wrap(from + (int64_t{to} - from) * frame / frames); };
    const MapPoint here = GetMpsPos();
    // The slide starts anew from the present place each time. With 100 pixels to go and 4 frames,
    // the steps are 0, 25, 37 and 28.
    PlaceNpc(m_nPoolIndex, Place::At({slide(here.x, m_nHurtDestX), slide(here.y, m_nHurtDestY)}));

    if (!AdvanceFrame()) return;
    if (IsPlayer()) RecomputeButSpeeds(*this);
    FinishAction();
}

void KNpc::DoDeath() {
    ZqClearLocalInteraction(m_nPoolIndex, "death");
    if (!IsPlaced() || IsDead()) return;
    // Outside fight mode the own character does not die but is left with 1 life.
    if (IsPlayer() && !m_cFightMode) {
        m_nCurLife = 1;
        return;
    }
    if (IsPlayer()) ReturnToWornMask(*this);

    g_pNpcPicture->SetBlur(m_nPoolIndex, false);
    if (m_cKind == NPCKIND::Fighter || m_cKind == NPCKIND::Companion) SetBlood(m_nCurLife);
    m_bReady = m_bStateActive = m_bCorpseLaid = false;
    m_nActionState = NpcActionState::Death;
    m_nAction = NpcAction::Death;
    m_nStateFrames = m_nDeathFrames;  // it goes on from the frame that it had
    m_nHeight = 0;
    m_Gold.ClientClearState();

    // The own character must not go on attacking a target that has just died.
    if (KNpc* own = OwnNpc(); own && own->m_nAttackTarget == m_nPoolIndex) own->m_nAttackTarget = 0;
    if (IsPlayer() && ClientPlayer().m_Team.m_bInTeam) ClientPlayer().LeaveTeam();
}

void KNpc::OnDeath() {
    // m_bCorpseLaid lets the ending below run only once, although the state may be served further.
    if (m_bCorpseLaid || !AdvanceFrame()) return;
    // Holds the picture on the last death frame; a count of 0 gives frame 0.
    m_nStateFrame = std::max(m_nStateFrames, 1) - 1;
    m_bCorpseLaid = true;
    m_bReady = false;

    const bool stays = IsPlayerKind() || m_cKind == NPCKIND::Companion;
    if (stays && IsPlaced()) ObjSet.ClientAdd({.dataId = m_nCorpseIndex, .direction = m_nDir, .point = GetMpsPos()});
    if (m_cKind != NPCKIND::Companion && m_Gold.GetGoldType() <= kLastLesserGoldType) DoRevive();
    // Removal comes last, since the steps above still need the character's place, kind and index.
    if (!stays) NpcSet.Remove(m_nPoolIndex);
}

void KNpc::DoRevive() {
    ZqClearLocalInteraction(m_nPoolIndex, "revive");
    if (!IsPlaced()) return;
    g_pNpcPicture->SetBlur(m_nPoolIndex, false);
    if (m_nActionState == NpcActionState::Revive) return;

    m_nActionState = NpcActionState::Revive;
    // Reviving has no picture of its own and keeps showing the death action.
    m_nAction = NpcAction::Death;
    m_nStateFrames = m_nDeathFrames;
    m_bReady = m_bStateActive = false;
    ClearStateSkillEffect();
    ClearNormalState();
    if (!IsPlayer()) return;

    ClientPlayer().m_PK.ApplySetNormalPKState(PKState::Practice);
    CoreDataChanged(CoreDataChangedId::OwnDeath{});
}
