/*
 * Passes a character's state on to the picture port: figure, action, mount, state graphics, title
 * and place. UpdatePicture sends all of these, while FollowMask decides which mask is worn and has
 * the figure rebuilt through ReSetRes, which in turn calls InitRes.
 */
#include "base/DisplaySettings.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/ports/GameWorldPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/shell/KGameglobalSet.h"
#include "core/world/KNpcSet.h"
#include "core/world/KNpcTemplate.h"
#include "core/world/Titles.h"

#include <algorithm>

namespace {

/// Those that the server names, then those of the running state skills as far as there is room.
NpcStateBytes StateGraphicsOf(const KNpc& npc) {
    NpcStateBytes graphics = npc.m_StateBytes;
    for (const KStateNode& state : npc.m_StateSkills) {
        // A graphic is one byte and 0 marks a free place, so only ids from 1 to 255 can be
        // entered.
        if (state.time == 0 || state.effectId < 1 || state.effectId > UINT8_MAX) continue;
        if (std::ranges::count(graphics, state.effectId)) continue;
        const auto free = std::ranges::find(graphics, 0);
        // When no place is free, the graphic is dropped and the server's own ones stay.
        if (free != graphics.end()) *free = static_cast<uint8_t>(state.effectId);
    }
    return graphics;
}

// A title in the identity record goes first, then m_nTitleId2 if it is at least 1, then
// m_nTitleId.
void ShowTitle(const KNpc& npc) {
    const ZqLinuxNpcIdentity::Entry* identity = ZqLinuxNpcIdentity::State().find(npc.m_dwServerId);
    if (identity && identity->hasTitle)
        g_pNpcPicture->SetStateGraphic(npc.m_nPoolIndex, ZqLinuxNpcIdentity::TitleGraphic(identity->title));
    else
        g_pNpcPicture->SetSprState(npc.m_nPoolIndex, npc.m_nTitleId2 >= 1 ? npc.m_nTitleId2 : npc.m_nTitleId);
}

}  // namespace

void KNpc::InitRes() {
    g_pNpcPicture->Init(m_nPoolIndex, m_szResKind);
    ShowMenuIcon();
}

void KNpc::SetInstantSpr(int effect) { g_pNpcPicture->SetInstantSpr(m_nPoolIndex, effect); }

int KNpc::MaskToShow() const {
    // The shared mask has two forms in a row: the id itself for sex 0 and the next one otherwise.
    return nIsShowSamePlayer ? WrapAdd(_gameGlobalSet.samePlayerMaskId, m_cSex != 0) : m_nMaskTemplate;
}

void KNpc::FollowMask() {
    const int mask = MaskToShow();
    // Changing from mask 5 to mask 8 takes two calls: the first sets 0 and restores the own look,
    // the second finds 0 applied and puts on 8.
    if (mask < 0 || mask == m_nAppliedMask) return;
    // One mask comes off a frame before the next goes on.
    const bool comesOff = m_nAppliedMask != 0;
    m_nAppliedMask = comesOff ? 0 : mask;
    ReSetRes(comesOff);
}

void KNpc::ShowBody() const {
    NpcFeature feature{m_nHelmType, m_nArmorType, m_nWeaponType, m_nHorseType, m_nCloakType};
    // A mask replaces helm, armor and weapon; horse and cloak remain the wearer's.
    if (const KNpcTemplate* mask = m_nAppliedMask > 0 ? NpcSet.GetTemplate(m_nAppliedMask, m_nLevel) : nullptr) {
        feature.helm = mask->helmType;
        feature.armor = mask->armorType;
        feature.weapon = mask->weaponType;
    }
    g_pNpcPicture->SetAction(m_nPoolIndex, m_nAction);
    g_pNpcPicture->SetRideHorse(m_nPoolIndex, m_bRideHorse);
    g_pNpcPicture->ChangeFeature(m_nPoolIndex, m_szResKind, feature);
}

void KNpc::ShowPlace() const {
    if (g_pGameWorld->Exists()) g_pNpcPicture->SetPos(m_nPoolIndex, GetMpsPos(), m_nHeight, IsPlayer());
}

void KNpc::UpdatePicture() const {
    ShowBody();
    g_pNpcPicture->SetState(m_nPoolIndex, StateGraphicsOf(*this));
    ShowTitle(*this);
    ShowPlace();
}
