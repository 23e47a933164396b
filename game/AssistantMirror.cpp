/*
 * Carries the assistant's state to the HUD, the auto-play window and the range display. `Update`
 * loads the character's profiles once, gives the assistant its time and mirrors its state when the
 * revision has changed. `ShowRange` runs apart from that, while drawing, and uses both the live
 * state and the mirrored one.
 */
#include "game/AssistantMirror.h"

#include "base/LoginChoices.h"
#include "base/ZqCharacterProfile.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/skills/SkillRange.h"
#include "game/windows/WindowRegistry.h"

static bool AssistantFights() { return g_pAssistant->IsRunning() && g_pAssistant->FightMode() > 0; }

void AssistantMirror::Update(engine::Seconds dt) {
    if (!m_profilesLoaded) LoadProfiles();
    g_pAssistant->Update(dt.count());
    // `m_revision` is empty at first, so the first frame mirrors in any case.
    if (m_revision != g_pAssistant->StateRevision()) syncMobileAutoStateFromCore();
}

void AssistantMirror::LoadProfiles() {
    const KNpc* const own = OwnNpc();
    // Until the own character has a server id nothing is loaded, and `Update` tries again in the
    // next frame.
    if (!own || !own->m_dwServerId) return;
    const LoginChoices& chosen = m_ClientChoices;
    const auto profile =
        ZqCharacterProfile::FromTcvn3(chosen.role.empty() ? own->m_szName : chosen.role, chosen.region, chosen.server);
    if (profile.key.empty()) return;

    g_pAssistant->SetCharacterProfile(profile.IniPath("_auto"), profile.displayName);
    ClientPlayer().LoadItemShortcutProfile(profile.IniPath("_shortcuts"), profile.displayName);
    m_profilesLoaded = true;
}

void AssistantMirror::LeaveWorld() {
    g_pAssistant->OnWorldLeave();
    ClientPlayer().ClearItemShortcutProfile();
    // The next world loads the profiles anew, perhaps for another character.
    m_profilesLoaded = false;
}

void AssistantMirror::syncMobileAutoStateFromCore() {
    m_revision = g_pAssistant->StateRevision();
    m_fighting = AssistantFights();
    m_scene.hud().buttons().ShowAssistantRunning(g_pAssistant->IsRunning());
    m_scene.windows().SyncAutoPlayWindow();
}

int AssistantMirror::FightSkill() const {
    const bool fights = AssistantFights();
    if (fights && g_pAssistant->RightHandSkill() > 0) return g_pAssistant->RightHandSkill();
    // The mirrored flag keeps the left skill's range up when fighting has ended but is not
    // mirrored yet.
    return fights || m_fighting ? ClientPlayer().m_nLeftSkill : 0;
}

void AssistantMirror::ShowRange() {
    constexpr unsigned kFramesPerRefresh = 6;
    const int skill = FightSkill();
    if (!IsSkillId(skill)) {
        // The exchange hides the range once, not in each frame without a skill.
        if (std::exchange(m_rangeSkill, 0)) m_scene.skillRange().hideSkillAttackRangeAuto();
        return;
    }
    // A changed skill shows at once, an unchanged one again at every sixth count.
    const bool isDue = ++m_rangeFrames % kFramesPerRefresh == 0;
    if (std::exchange(m_rangeSkill, skill) != skill || isDue) m_scene.skillRange().showSkillAttackRangeAuto(skill);
}
