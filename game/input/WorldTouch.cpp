#include "game/input/WorldTouch.h"

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/ports/ServerPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KNpcSet.h"
#include "engine/widget/Menu.h"
#include "game/KgameWorldVN.h"
#include "game/input/HRocker.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/WorldView.h"

#include <algorithm>

using engine::Sprite;
using engine::Vec2;

static constexpr engine::Rect kWalkArea{{150, 210}, {650, 240}};  // whatever the size of the screen

static constexpr Vec2 kStickHome{120, 120};
static constexpr float kStickRadius = 120, kStickScale = 0.7f;
static constexpr int kStickZ = 25;

WorldTouch::WorldTouch(KgameWorldVN& scene) : m_scene(scene) {}
WorldTouch::~WorldTouch() = default;

// --- The stick -------------------------------------------------------------------------------------------------------

static Sprite* StickPicture(std::string_view file) {
    auto* const picture = Sprite::create(file);
    if (picture) picture->setScale(kStickScale);
    return picture;
}

void WorldTouch::AddStick() {
    const auto offset = static_cast<float>(BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN);
    m_stick = HRocker::HRockerWithCenter(kStickHome, kStickRadius, StickPicture("ui/joystick/control.png"),
                                         StickPicture("ui/joystick/back.png"), true);
    m_stick->setPosition(-offset, -offset);
    m_scene.add(m_stick, kStickZ, "stick");

    if (auto* const backdrop = Sprite::create("ui/state/life_bg_null.png")) {
        backdrop->setPosition(kStickHome);
        backdrop->setOpacity(80);
        m_scene.add(backdrop, kStickZ - 1);
    }
}

Vec2 WorldTouch::AimPoint() const { return m_stick->IsHeld() ? m_stick->TargetPoint() : m_lastPoint; }

// --- Fingers ---------------------------------------------------------------------------------------------------------

static bool IsWagering(const KgameWorldVN& scene) {
    return g_pMarket->IsWagerVisible() || scene.windows().WagerBlocksWorld();
}

/// A button that a window has locked lets the touch through, but who taps it does not mean what stands behind it. The touch
/// may have closed the window, so the button need not be locked any more.
static bool IsOnButton(const engine::Node& node, Vec2 point) {
    if (!node.isVisible()) return false;
    return (dynamic_cast<const engine::MenuItem*>(&node) && node.hit(point)) ||
           std::ranges::any_of(node.children(), [point](const auto* child) { return IsOnButton(*child, point); });
}

void WorldTouch::onTouchesBegan() {
    m_tapArmed = g_pServer->IsUsingGameSession() && !IsWagering(m_scene) && !m_scene.windows().IsPieceDragged() &&
                 !ClientPlayer().CheckTrading() && !m_stick->IsHeld();
}

void WorldTouch::onTouchesMoved(std::span<const engine::Touch> touches) {
    for (const engine::Touch& touch : touches) {
        m_lastPoint = m_scene.view().corePointFromScreenPoint(touch.point);
        m_scene.windows().moveLayer(touch);
    }
}

void WorldTouch::onTouchesEnded(std::span<const engine::Touch> touches) {
    m_scene.windows().EndedLayer();
    const bool isTap = std::exchange(m_tapArmed, false) && !IsWagering(m_scene) && !m_scene.windows().BlocksTaps();
    if (isTap && !touches.empty() && !IsOnButton(m_scene, touches.front().point)) Tap(touches.front().point);
}

void WorldTouch::onTouchesCancelled() { m_scene.windows().EndedLayer(); }

void WorldTouch::Interrupt() {
    m_tapArmed = false;
    m_stick->resetTouch(false);
}

// --- A tap -----------------------------------------------------------------------------------------------------------

bool WorldTouch::isTouchInSpecificArea(Vec2 point) { return kWalkArea.contains(point); }

void WorldTouch::Tap(Vec2 point) {
    m_lastPoint = m_scene.view().corePointFromScreenPoint(point);
    if (!OwnNpc() || !g_pCoreShell) return;
    const int x = static_cast<int>(m_lastPoint.x), y = static_cast<int>(m_lastPoint.y);

    bool walks = true;
    if (const auto character = g_pCoreShell->FindSelectNPC(x, y, NpcRelation::Any, false))
        walks = TapCharacter(*character);
    else
        g_pCoreShell->LockSomeoneAction(0);

    const auto object = g_pCoreShell->FindSelectObject(x, y, false);
    if (!object || !OwnNpc()->m_cStallOpen) g_pCoreShell->LockObjectAction(object ? object->index : 0);

    if (walks && isTouchInSpecificArea(point)) g_pCoreShell->GotoWhere(x, y);
}

/// True: the tap walks there as well. To players and to people the core finds the way by itself.
bool WorldTouch::TapCharacter(const SelectedNpc& tapped) {
    const int index = tapped.player.npcIndex;
    const NpcRelation::Bits relation = NpcSet.GetRelation(OwnNpcIndex(), index);
    const bool isPlayer = tapped.kind == NPCKIND::Player;
    const bool keepsStall = isPlayer && Npc[index].m_cStallOpen;
    const bool isPerson = !isPlayer && (tapped.kind == NPCKIND::Dialog || relation == NpcRelation::None);

    if (isPerson || (isPlayer && !keepsStall && !(relation & NpcRelation::Enemy)))
        m_scene.openers().OpenSelNpcDialog(index, -1);
    if (!OwnNpc()->m_cStallOpen) {
        if (keepsStall) m_stall = {tapped.player.name, index};
        g_pCoreShell->LockSomeoneAction(index);
    }
    return !isPlayer && !isPerson && relation != NpcRelation::Dialog;
}
