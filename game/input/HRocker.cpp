#include "game/input/HRocker.h"

#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/input/ZqGameTouch.h"
#include "game/windows/WindowRegistry.h"
#include "scene/draw/WorldView.h"

#include <cmath>

using engine::Vec2;
using ZqGameTouch::Controls;

static constexpr engine::Seconds kOrderInterval{0.1f};
static constexpr float kDeadZone = 5;   // points around the middle
static constexpr float kTremble = 8;    // points by which a resting finger moves
static constexpr float kReach = 3;      // of an order, in lengths of the pull
static constexpr float kBaseTurn = 40;  // degrees by which the base's picture is ahead of the knob's

HRocker* HRocker::HRockerWithCenter(Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base,
                                    bool freePlacement) {
    return engine::make<HRocker>(centre, radius, knob, base, freePlacement);
}

bool HRocker::init(Vec2 centre, float radius, engine::Sprite* knob, engine::Sprite* base, bool freePlacement) {
    if (!Stick::init(centre, radius, knob, base, freePlacement)) return false;
    m_home = centre;
    setTouch(engine::TouchMode::OneByOne);
    Active();
    return true;
}

HRocker::~HRocker() { GiveUpFinger(); }

void HRocker::Inactive() {
    resetTouch(true);
    Stick::Inactive();
}

void HRocker::onExit() { resetTouch(true); }

// --- Whom it may steer -----------------------------------------------------------------------------------------------

HRocker::Grip HRocker::OwnGrip() { return {OwnNpcIndex(), OwnNpc()->m_dwServerId, SubWorld.m_nMapId}; }

bool HRocker::canControlPlayer() const {
    const KNpc* const own = OwnNpc();
    return own && own->IsPlaced() && own->m_nCurLife > 0 && !own->IsDead() && (!m_grip || m_grip == OwnGrip());
}

bool HRocker::MaySteer() const {
    const bool isBlocked = g_GameWorld && g_GameWorld->windows().WagerBlocksWorld();
    return m_active && !isBlocked && g_pCoreShell && !g_pCoreShell->getTradeState() && canControlPlayer();
}

static void Unlock() {
    g_pCoreShell->LockSomeoneAction(0);
    g_pCoreShell->LockObjectAction(0);
}

/// From whatever the character was after.
static void TakeOver() {
    Unlock();
    g_pCoreShell->resetPeopledx();
}

// --- The finger ------------------------------------------------------------------------------------------------------

engine::Rect HRocker::FreeGrabArea() {
    const auto [origin, size] = engine::screen().visible;
    return {origin, {size.width / 4, size.height / 3}};
}

engine::Rect HRocker::GrabArea() const {
    if (m_freePlacement) return FreeGrabArea();
    return {m_centre - Vec2{m_radius, m_radius}, {2 * m_radius, 2 * m_radius}};
}

bool HRocker::Holds(const engine::Touch& touch) const { return IsHeld() && touch.id == Controls().stickTouch; }

bool HRocker::touchBegan(const engine::Touch& touch) {
    auto& controls = Controls();
    if (controls.stickOwner || (controls.skillOwner && touch.id == controls.skillTouch)) return false;
    if (!GrabArea().contains(touch.point) || !MaySteer()) return false;

    controls.stickOwner = this;
    controls.stickTouch = touch.id;
    m_grip = OwnGrip();
    m_sinceOrder = kOrderInterval;
    EndWalks();
    if (!controls.SkillHasTheWord()) TakeOver();
    PutAt(m_freePlacement ? touch.point : m_centre);
    return true;
}

void HRocker::touchMoved(const engine::Touch& touch) {
    if (!Holds(touch)) return;
    if (!MaySteer()) return resetTouch(false);
    PullKnob(touch.point);
    m_knob->setPosition(m_knobAt);
    if (m_knobAt == m_centre) return;
    m_knob->setRotation(-getAngleSigned());
    m_base->setRotation(m_knob->rotation() + kBaseTurn);
}

void HRocker::touchEnded(const engine::Touch& touch) {
    if (Holds(touch)) resetTouch(true);
}

void HRocker::touchCancelled(const engine::Touch& touch) { touchEnded(touch); }

void HRocker::resetTouch(bool stopCharacter) {
    if (stopCharacter && m_moving && canControlPlayer() && !Controls().SkillHasTheWord()) g_pCoreShell->SetNpcCurPos();
    GiveUpFinger();
    m_grip.reset();
    m_moving = false;
    PutAt(m_home);
    m_knob->setRotation(0);
}

void HRocker::GiveUpFinger() {
    auto& controls = Controls();
    if (controls.stickOwner != this) return;
    controls.stickOwner = nullptr;
    controls.stickTouch = ZqGameTouch::kNoTouch;
    controls.holdOff = {};
}

// --- Its orders ------------------------------------------------------------------------------------------------------

void HRocker::update(engine::Seconds dt) {
    if (!IsHeld()) return;
    if (!MaySteer()) return resetTouch(false);

    auto& controls = Controls();
    if (controls.holdOff.count() > 0 && (controls.holdOff -= dt).count() <= 0) {
        controls.holdOff = {};
        TakeOver();
    }
    if (controls.SkillHasTheWord() || OwnNpc()->m_nActionState == NpcActionState::Jump) {
        m_moving = false;
        m_sinceOrder = kOrderInterval;  // afterwards it steers at once
    } else if ((m_sinceOrder += dt) >= kOrderInterval) {
        m_sinceOrder = {};
        sendMovement();
    }
}

/// The way to its goal outlasts the time to the next order.
static bool IsOnItsWay(const KNpc& own) {
    return Distance(own.GetMpsPos(), {own.m_nDestX, own.m_nDestY}) > 3 * own.RunPace();
}

void HRocker::sendMovement() {
    if (getVelocity() <= kDeadZone) {
        if (std::exchange(m_moving, false)) g_pCoreShell->SetNpcCurPos();
        return;
    }
    // While the finger rests, the character keeps the goal that the server has heard: to another one it might go round an
    // obstacle by the other side.
    const Vec2 pull = m_knobAt - m_centre, change = pull - m_pull;
    const KNpc& own = *OwnNpc();
    const bool rests = m_moving && std::hypot(change.x, change.y) < kTremble;
    if (rests && !IsOnErrand(own) && IsOnItsWay(own) && !ClientPlayer().MayMove()) return;

    m_pull = pull;
    const Vec2 target = m_playerPoint + pull * kReach;
    m_target = g_pWorldView ? g_pWorldView->corePointFromScreenPoint(target)
                            : Vec2{target.x, engine::screen().visible.size.height - target.y};
    Unlock();
    g_pCoreShell->GotoWhere(static_cast<int>(m_target.x), static_cast<int>(m_target.y));
    m_moving = true;
}
