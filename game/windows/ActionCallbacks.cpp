// The buttons of the HUD that let the character act.

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "game/AssistantMirror.h"
#include "game/ButtonClick.h"
#include "game/KgameWorldVN.h"
#include "game/chat/PendingRequests.h"
#include "game/hud/Captions.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/ports/AssistantWindowPort.h"
#include "game/ports/SocialPort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"

using engine::Node;
using OperationKind::Motion;
using OperationKind::MotionState;

// Without a core shell the request is dropped. The callbacks call Press first, so the button still
// clicks and flashes.
static void Request(const auto& operation) {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(operation);
}

// A null sender gives the sound without the flash.
void Openers::Press(const Node* sender) {
    PlayClick();
    if (sender) m_scene.hud().buttons().Flash(*sender);
}

void Openers::mianExcCallback(const Node* sender) {
    Press(sender);
    Request(OperationKind::TradeToggleOpen{});
}

// Running, sitting and riding are sent as toggles. Nothing here records the current state, so the
// core has to decide which way the change goes.
void Openers::mianRunCallback(const Node* sender) {
    Press(sender);
    Request(MotionState{Motion::ToggleRun});
}

void Openers::mianSitCallback(const Node* sender) {
    Press(sender);
    Request(MotionState{Motion::ToggleSit});
}

void Openers::mianHorseCallback(const Node* sender) {
    Press(sender);
    Request(MotionState{Motion::ToggleRide});
}

void Openers::mianPkCallback(const Node* sender) {
    constexpr engine::Vec2 kFromButton{-95, -45};
    Press(sender);
    if (!sender || !sender->parent()) return;
    // A node's position is relative to its parent, so the parent converts it. A button at (900,
    // 200) in the world puts the switch at (805, 155).
    m_scene.add(g_SocialWindows.pkSwitch(sender->parent()->toWorld(sender->position()) + kFromButton), kWindowZ);
}

void Openers::mSelectNPCCallback(const Node* sender) {
    Press(sender);
    const int npc = m_scene.captions().updateNearbyTalkNpc({}, true);
    // The index must be tested before it is used on the Npc array. Players are turned away here,
    // whatever their relation.
    if (!g_pCoreShell || !IsNpcIndex(npc) || Npc[npc].IsPlayerKind()) return;
    const NpcRelation::Bits relation = NpcSet.GetRelation(ClientPlayer().m_nNpcIndex, npc);
    if (relation == NpcRelation::Dialog || relation == NpcRelation::None) g_pCoreShell->LockSomeoneAction(npc);
}

void Openers::useModelCallback(const Node* sender) {
    // Unlike the other buttons, this one does nothing at all without a sender, not even the click.
    if (!sender) return;
    Press(sender);
    // Read before the settings are handed over, so that the choice below rests on the state at the
    // moment of the press.
    const bool wasRunning = g_pAssistant->IsRunning();
    // If the settings window exists, even hidden, its draft is committed. Otherwise the assistant
    // saves the settings it already has. Either way this comes before a start.
    if (windows().Find(WorldWindowTag::AutoPlay))
        windows().Get<AutoPlayWindow>().commitAutoDraftToCore(true);
    else
        g_pAssistant->SaveSettings();

    if (wasRunning)
        g_pAssistant->StopAuto();
    else
        g_pAssistant->StartAuto();
    // The display is synced from the core after the start or stop, not set from what was
    // requested.
    m_scene.assistant().syncMobileAutoStateFromCore();
}

void Openers::pickCallback() {
    PlayClick();
    // An object number of 0 or less means that nothing is in reach. The item name is updated in
    // either case.
    if (const auto loot = m_scene.captions().PickCandidate(); loot.object > 0)
        ZqBeginManualPickupObject(loot.object, loot.id);
    m_scene.captions().updatePickItemName();
}

void Openers::mMessageCallback() { m_scene.requests().ShowNext(); }
