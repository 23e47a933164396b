/*
 * Runs the game scene: it owns the parts for link, clock, touch, windows, chat, HUD and skills,
 * and gives each its turn. The constructor makes the parts, `init` builds their nodes over the
 * world view, and `Publish` makes the scene known through `g_GameWorld`. `update` then steps the
 * world, takes the server's messages and refreshes the display, in that order, while `draw` adds
 * what must follow the drawn world. `onExit` and the destructor both withdraw the scene.
 */
#include "game/KgameWorldVN.h"

#include "base/ClientState.h"
#include "base/DisplaySettings.h"
#include "base/common/KTimer.h"
#include "core/bridge/PendingState.h"
#include "core/bridge/TongDisplay.h"
#include "core/item/ClientItemMove.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/MarketPort.h"
#include "core/ports/ServerPort.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"
#include "game/AssistantMirror.h"
#include "game/GameLink.h"
#include "game/LogicClock.h"
#include "game/ScenePlugs.h"
#include "game/WagerNotice.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/PendingRequests.h"
#include "game/hud/Captions.h"
#include "game/hud/Hud.h"
#include "game/input/WorldTouch.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillRange.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/WorldView.h"
#include "scene/sound/SoundManager.h"
#include "widgets/FeatureOverlay.h"

// --- Coming and going ------------------------------------------------------------------------------------------------

engine::Scene* KgameWorldVN::scene() {
    BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN = BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN_TOUCH = 0;
    auto* const layer = create();
    return layer ? engine::Scene::create(layer) : nullptr;
}

KgameWorldVN* KgameWorldVN::create() { return engine::make<KgameWorldVN>(); }

// Each part is handed a scene that is still being built. Their nodes come later, in `AddHud`, once
// the view exists.
KgameWorldVN::KgameWorldVN()
    : m_link(std::make_unique<GameLink>(*this)),
      m_clock(std::make_unique<LogicClock>(*this)),
      m_touch(std::make_unique<WorldTouch>(*this)),
      m_assistant(std::make_unique<AssistantMirror>(*this)),
      m_windows(std::make_unique<WindowRegistry>(*this)),
      m_openers(std::make_unique<Openers>(*this)),
      m_chat(std::make_unique<ChatPanel>(*this)),
      m_requests(std::make_unique<PendingRequests>(*this)),
      m_wagerNotice(std::make_unique<WagerNotice>(*this)),
      m_hud(std::make_unique<Hud>(*this)),
      m_captions(std::make_unique<Captions>(*this)),
      m_skills(std::make_unique<SkillButtons>(*this)),
      m_skillRange(std::make_unique<SkillRange>(*this)) {}

// For a scene that is destroyed without `onExit`; after one, `Withdraw` finds another value in
// `g_GameWorld` and returns.
KgameWorldVN::~KgameWorldVN() { Withdraw(); }

bool KgameWorldVN::init() {
    link().showMapLoadingOverlay();
    const auto settings = DisplaySettings::Read();
    settings.Apply();
    m_view = WorldView::create();
    // A failure returns before `Publish`, so `g_GameWorld` does not come to point at a half-built
    // scene.
    if (!Layer::init() || !m_view) return false;

    setTouch(engine::TouchMode::All);
    setUpdating(true);
    clock().Start();
    add(m_view, WorldView::kZ);
    m_view->setCameraZoom(settings.cameraZoom);
    m_features = FeatureOverlay::create();
    m_features->setUpdating(false);  // it has its turn in our frame
    add(m_features);

    AddHud();
    IR_UpdateTime();
    // Only now, with HUD and windows in place, can others reach this scene through `g_GameWorld`.
    Publish();
    chat().Open();
    return true;
}

/// Later pieces are placed by earlier ones, and lie over those of the same z.
void KgameWorldVN::AddHud() {
    hud().AddHolders();
    windows().AddStandingWindows();
    skillRange().AddTargetMarker();
    hud().AddButtons();
    chat().AddBar();
    hud().AddStatus();
    hud().AddSideButtons();
    captions().AddLabels();
    skills().SetUp();
}

void KgameWorldVN::Publish() {
    // The plugs are set only when no scene was published. If a new scene takes over from an old
    // one, they stay as they are.
    if (!std::exchange(g_GameWorld, this)) PlugGameScene();
}

void KgameWorldVN::onExit() { Withdraw(); }

void KgameWorldVN::Withdraw() {
    // An old scene that goes after its successor was published must leave the plugs and the player
    // flag to that one.
    if (g_GameWorld != this) return;
    ZqSkillCast::Reset();
    UnplugGameScene();
    g_GameWorld = nullptr;
    m_bIsPlayerInGame = false;
}

// --- The frame -------------------------------------------------------------------------------------------------------

void KgameWorldVN::update(engine::Seconds dt) {
    if (link().HasLeft()) return;
    SoundManager::GetInstance()->Update();
    // Leaves for good: `_quitGame(false)` sets the mark that stops the next frame at the line
    // above.
    if (!nisgetinfo) return link()._quitGame(false);

    PollClientShopBuyState();
    PollClientItemMoveState();
    // All three are needed: the player flag, an own character and a world being painted. Otherwise
    // a range left from earlier frames is hidden.
    if (m_bIsPlayerInGame && OwnNpcIndex() > 0 && g_pPlace->IsPainting())
        StepInWorld(dt);
    else
        skillRange().hideSkillAttackRange();

    // A message may start a server switch and clear `m_bIsPlayerInGame`, so the lines below read
    // the flag afresh.
    link().Pump();
    StepWager();
    // Without a server the clock, the HUD and the connection watch all stand still.
    if (!g_pServer->Exists()) return;

    if (g_pCoreShell) clock().Step();
    captions().updateNearbyTalkNpc(dt, false);
    captions().updatePickItemName();
    hud().UpdateStatistics(dt);
    link().Watch(dt);
    if (m_bIsPlayerInGame) hud().Refresh();
    chat().SendQueued();
    skills().UpdateCooldowns();
}

void KgameWorldVN::StepInWorld(engine::Seconds dt) {
    // Painting may already be on when the player arrives, so the overlay is taken away here too.
    link().hideMapLoadingOverlay();
    m_features->update(dt);
    RefreshOwnGuildDisplay();
    if (g_pCoreShell) assistant().Update(AtLeastAFrame(dt));
    skillRange().updatePersistentSkillAttackRange(AtLeastAFrame(dt));
}

void KgameWorldVN::StepWager() {
    ZqApplyLinuxPendingTaskValues();
    // Ticked outside the world as well, and told whether the player is in it with a session.
    g_pMarket->TickWager(m_bIsPlayerInGame && g_pServer->IsUsingGameSession());
    m_wagerNotice->syncOttInvitationNotify();
    windows().ReconcileWager();
    // Repeated in each frame while the wager shows, so a touch begun meanwhile is interrupted too.
    if (g_pMarket->IsWagerVisible()) touch().Interrupt();
}

/// The world itself has been drawn by now: the view is the lowest child.
void KgameWorldVN::draw(engine::Renderer&) {
    // After a full leave the core is released, and the calls below work on its player and
    // assistant.
    if (link().HasLeft() || !g_pServer->Exists()) return;
    assistant().ShowRange();
    hud().PaintMinimap();
    g_pAssistant->ActivateWalk();
}

// --- Touches ---------------------------------------------------------------------------------------------------------

void KgameWorldVN::touchesBegan(std::span<const engine::Touch>) { touch().onTouchesBegan(); }
// Only moves and lifts hand their touches on; a start or a cancel is told without them.
void KgameWorldVN::touchesMoved(std::span<const engine::Touch> touches) { touch().onTouchesMoved(touches); }
void KgameWorldVN::touchesEnded(std::span<const engine::Touch> touches) { touch().onTouchesEnded(touches); }
void KgameWorldVN::touchesCancelled(std::span<const engine::Touch>) { touch().onTouchesCancelled(); }
