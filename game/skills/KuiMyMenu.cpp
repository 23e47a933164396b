/*
 * Turns one finger on a skill button into a press that either activates the button at once or aims
 * the skill. touchBegan finds the skill, claims the controls shared with the stick and stores the
 * press; an aimed press also carries an aim, which moves, updates and draws turn into a point on
 * the screen. castSkillAtAim hands that point to the core, on release or again and again while the
 * finger stays down. Moves, updates and draws first check that the press may still go on. However
 * it ends, resetSkillTouch gives the controls back and hides the overlays.
 */
#include "game/skills/KuiMyMenu.h"

#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/ISkill.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "game/AssistantMirror.h"
#include "game/KgameWorldVN.h"
#include "game/input/KSkillRocker.h"
#include "game/input/ZqGameTouch.h"
#include "game/skills/SkillInputMode.h"
#include "game/skills/SkillRange.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"

#include <cmath>

using namespace engine;

static constexpr float kFullDrag = 66;  // points, which move the aim by the skill's whole reach
static constexpr int kOverlayZ = 10000;

KuiMyMenu* KuiMyMenu::create(std::vector<MenuItem*> items) { return make<KuiMyMenu>(items); }

bool KuiMyMenu::init(const std::vector<MenuItem*>& items) {
    Active();
    return Menu::init(items);
}

// onExit may have run already. A second run is harmless, since both of its steps return early
// without a press or a marker.
KuiMyMenu::~KuiMyMenu() { onExit(); }

// The order matters: resetting an aimed press still hides the marker and the pad, so they must
// exist until that is done.
void KuiMyMenu::onExit() {
    resetSkillTouch();
    releaseSkillOverlay();
}

void KuiMyMenu::addMainSkillItem(MenuItem* item, Vec2 point) {
    add(item, 1, "main_skill");
    item->setPosition(toLocal(point));
    m_main = item;
}

// The press and m_main are plain pointers to children. The reset still calls the item, so the
// child must be alive while this runs.
void KuiMyMenu::childLeft(Node* child) {
    if (m_press && child == m_press->item) resetSkillTouch();
    if (child == m_main) m_main = nullptr;
}

void KuiMyMenu::setEnabled(bool enabled) {
    if (!enabled) resetSkillTouch();
    Menu::setEnabled(enabled);
}

void KuiMyMenu::setTouch(bool touch) {
    if (!touch) resetSkillTouch();
    Menu::setTouch(touch);
}

void KuiMyMenu::Active() {
    if (!std::exchange(m_active, true)) setUpdating(true);
}

// --- The press -------------------------------------------------------------------------------------------------------------

/// None while the own character cannot cast at all.
std::optional<KuiMyMenu::Caster> KuiMyMenu::AbleCaster() {
    if (!g_GameWorld || !g_pCoreShell || g_pCoreShell->getTradeState()) return {};
    const KNpc* const own = OwnNpc();
    if (!own || !own->m_dwServerId || !own->IsPlaced() || own->IsDead()) return {};
    // Index, server id and map are compared again while the press lasts. It thus ends when the map
    // changes or another character takes the same pool slot.
    return Caster{own->m_nPoolIndex, own->m_dwServerId, SubWorld.m_nMapId};
}

/// On a walk of the path follower only the jump may be used.
static bool FitsWalk(int skill) { return skill == kPeacefulSkill || !g_pAssistant->IsWalking(); }

/// A main button without a skill of its own has the left one, or else makes the weapon's attack the left one.
int KuiMyMenu::SkillOf(const MenuItem& item) const {
    // Despite the const, this can change the player's left skill. A button other than the main one
    // answers its bare tag, which need not be a skill.
    KPlayer& player = ClientPlayer();
    if (&item != m_main || IsSkillId(item.tag())) return item.tag();
    if (IsSkillId(player.m_nLeftSkill)) return player.m_nLeftSkill;
    // OwnNpc() is not checked here: callers must have got a caster from AbleCaster first, as
    // touchBegan does.
    const int weaponSkill = OwnNpc()->GetCurActiveWeaponSkill();
    if (IsSkillId(weaponSkill)) player.SetLeftSkill(weaponSkill, true);
    return weaponSkill;
}

bool KuiMyMenu::MayPress(const MenuItem& item, int skill, int touch) const {
    if (!IsSkillId(skill) || !FitsWalk(skill)) return false;
    // The main button stands for the left skill, and canContinueSkillTouch ends a press whose
    // skill differs from it. So the skill is made the left one first, and read back in case the
    // player did not take it.
    if (KPlayer& player = ClientPlayer(); &item == m_main && skill != player.m_nLeftSkill) {
        player.SetLeftSkill(skill);
        if (skill != player.m_nLeftSkill) return false;
    }
    const ZqGameTouch::State& controls = ZqGameTouch::Controls();
    // One finger cannot steer the stick and press a skill, and a second skill finger waits until
    // the first owner has let go.
    return touch >= 0 && !controls.skillOwner && touch != controls.stickTouch;
}

/// The stick is silent from now on; a character that it was steering stops.
void KuiMyMenu::Claim(const Press& press) {
    ZqGameTouch::State& controls = ZqGameTouch::Controls();
    controls.skillOwner = this;
    controls.skillTouch = press.touch;
    // The owner alone silences the stick now; a wait left from the press before is void, and
    // resetSkillTouch sets a new one.
    controls.holdOff = {};
    if (controls.stickOwner) g_pCoreShell->SetNpcCurPos();
    m_press = press;
    press.item->setPressed(true);
}

bool KuiMyMenu::touchBegan(const Touch& touch) {
    MenuItem* const item = itemAt(touch);
    const std::optional<Caster> caster = AbleCaster();
    // m_press bars a second finger on this menu, g_aimingSkillMenu one on another menu while that
    // aims.
    if (!m_active || !item || !caster || m_press || g_aimingSkillMenu) return false;

    const int skill = SkillOf(*item);
    // A button without a skill acts when touched and claims nothing, so the stick goes on and
    // there is no press to end.
    if (item != m_main && !IsSkillId(skill)) {
        item->activate();
        return true;
    }
    if (!MayPress(*item, skill, touch.id)) return false;

    // The claim comes before WantedAim, which reads the skill and the item from m_press. Without
    // an aim the press still stays, and keeps the stick silent, until it is reset.
    Claim({.item = item, .touch = touch.id, .skill = skill, .caster = *caster});
    if (const std::optional<Aim> aim = WantedAim(touch.point))
        BeginAim(*aim);
    else
        item->activate();
    return true;
}

bool KuiMyMenu::canContinueSkillTouch() const {
    const MenuItem& item = *m_press->item;
    // The left skill can change under a held main button; the press then ends rather than go on
    // with another skill.
    const int skillNow = &item == m_main ? ClientPlayer().m_nLeftSkill : item.tag();
    return item.isShown() && item.isEnabled() && AbleCaster() == m_press->caster && FitsWalk(m_press->skill) &&
           skillNow == m_press->skill;
}

/// Ends a press that cannot go on. True: there is one, and it aims.
bool KuiMyMenu::KeepsAiming() {
    if (m_press && !canContinueSkillTouch()) resetSkillTouch();
    return m_press && m_press->aim;
}

void KuiMyMenu::touchMoved(const Touch& touch) {
    if (Holds(touch) && KeepsAiming()) updateSkillAim(touch.point);
}

void KuiMyMenu::touchEnded(const Touch& touch) {
    if (!Holds(touch)) return;
    if (KeepsAiming() && ZqSkillCast::CastOnRelease(m_press->aim->navigation, m_press->aim->castDone)) {
        // The finger may lift away from its last reported point, and the cast reads the aim's
        // point, so that is moved first.
        updateSkillAim(touch.point);
        castSkillAtAim();
    }
    resetSkillTouch();
}

void KuiMyMenu::touchCancelled(const Touch& touch) {
    if (Holds(touch)) resetSkillTouch();
}

void KuiMyMenu::update(Seconds dt) {
    if (!KeepsAiming()) return;
    const Aim& aim = *m_press->aim;
    // The finger has not moved, so the direction stays, but the point is worked out afresh because
    // the character or the view may have.
    updateSkillAim(aim.finger);
    // Several updates can fall into one frame of the core; triedAt keeps navigation to one try in
    // each.
    if (aim.navigation && dt.count() > 0 && aim.triedAt != SubWorld.m_dwFrame) castSkillAtAim();
}

/// The world has moved on since `update`.
void KuiMyMenu::draw(Renderer&) {
    if (KeepsAiming()) updateSkillAim(m_press->aim->finger);
}

void KuiMyMenu::resetSkillTouch() {
    if (!m_press) return;
    // The member is emptied before anything else is called, so a call that leads back here finds
    // no press and returns.
    const Press press = *std::exchange(m_press, std::nullopt);
    press.item->setPressed(false);

    if (ZqGameTouch::State& controls = ZqGameTouch::Controls(); controls.skillOwner == this) {
        controls.skillOwner = nullptr;
        controls.skillTouch = ZqGameTouch::kNoTouch;
        // With a finger still on the stick, the character would walk off the moment the skill's
        // finger lifts; the stick therefore waits 0.12 seconds. With no finger there, nothing has
        // to wait.
        controls.holdOff = controls.stickOwner ? ZqGameTouch::kHoldOffAfterSkill : Seconds{};
    }
    // A range that was only tapped fades by itself, unless it lies over a persistent one.
    if (g_GameWorld && (press.aim || g_GameWorld->skillRange().PersistentSkill()))
        g_GameWorld->skillRange().hideSkillAttackRangePreview();
    // A press without an aim set none of what follows, and the marker and the pad may not have
    // been made yet.
    if (!press.aim) return;

    g_aimingSkillMenu = nullptr;
    g_isNavigationMode = false;
    m_marker->setVisible(false);
    m_pad->setVisible(false);
}

// --- Aiming ----------------------------------------------------------------------------------------------------------------

static float Length(Vec2 vector) { return std::hypot(vector.x, vector.y); }

// Zero means that there is nothing to aim: the skill is not found at the own level, is passive or
// has no reach.
static int AimRadius(int id) {
    const ISkill* const skill = SkillAtOwnLevel(id);
    return skill && skill->GetSkillStyle() != SkillStyle::Passive ? ReachOf(*skill) : 0;
}

/// It begins at full reach, in the direction in which the character looks. None: the button fires at once.
std::optional<KuiMyMenu::Aim> KuiMyMenu::WantedAim(Vec2 finger) const {
    const SkillInputMode mode = ZqGetSkillInputMode(m_press->skill);
    // A skill without an input mode is aimed only from a button other than the main one, and only
    // while the assistant fights. Of the other modes, all but AutoTarget aim.
    const bool wanted = mode == SkillInputMode::None ? m_press->item != m_main && g_GameWorld->assistant().IsFighting()
                                                     : mode != SkillInputMode::AutoTarget;
    const int radius = wanted ? AimRadius(m_press->skill) : 0;
    if (!radius) return {};

    const int dir = OwnNpc()->m_nDir;
    // The map's y grows downwards and the screen's upwards, hence the minus. Scaled to length 1,
    // the vector means full reach.
    const Vec2 facing{static_cast<float>(DirX(dir)), static_cast<float>(-DirY(dir))};
    return Aim{.radius = radius,
               .navigation = mode == SkillInputMode::Navigation,
               .vector = facing * (1 / Length(facing)),
               .finger = finger};
}

void KuiMyMenu::BeginAim(const Aim& aim) {
    m_press->aim = aim;
    g_aimingSkillMenu = this;
    g_isNavigationMode = aim.navigation;
    if (aim.navigation) {  // before the range is shown, which would stay for as long as the old target lives
        g_pCoreShell->LockSomeoneAction(0);
        g_pCoreShell->LockObjectAction(0);
    }
    // The overlays come before updateSkillAim, which places the marker.
    ShowOverlays();
    g_GameWorld->skillRange().showSkillAttackRange(m_press->skill, true);
    updateSkillAim(aim.finger);
    // Navigation casts from the first touch on, and update repeats it; the other modes wait for
    // the release.
    if (aim.navigation) castSkillAtAim();
}

// Both overlays are made at the first aim and then reused. They hang on the scene, not on this
// menu, so they do not leave with it: releaseSkillOverlay must remove them.
void KuiMyMenu::ShowOverlays() {
    if (!m_marker) {
        m_marker = Sprite::create();
        m_marker->setTexture(textures().load("ui/c.png"));
        m_pad = Shapes::create();
        m_pad->circle({}, kFullDrag, {1, 1, 1, 0.1f}, false);
        m_pad->dot({}, 4, {1, 1, 1, 0.4f});
        app().scene()->add(m_marker, kOverlayZ, "aim_marker");
        app().scene()->add(m_pad, kOverlayZ, "aim_pad");
    }
    m_marker->setVisible(true);
    m_pad->setVisible(m_press->aim->navigation);
    m_pad->setPosition(m_press->item->worldBounds().center());
}

void KuiMyMenu::releaseSkillOverlay() {
    if (!m_marker) return;
    std::exchange(m_marker, nullptr)->remove();
    std::exchange(m_pad, nullptr)->remove();
}

// Adds the finger's movement since the last call to the aim, so it does not matter where on the
// button the finger landed. From {1, 0}, 33 points to the left give {0.5, 0}: with a radius of
// 400, a point 200 to the right of the feet. An aim of {0, 0.5} lies only 100 above them, as y is
// halved.
void KuiMyMenu::updateSkillAim(Vec2 finger) {
    Aim& aim = *m_press->aim;
    aim.vector += (finger - aim.finger) * (1 / kFullDrag);
    // What goes beyond full reach is dropped, not stored: {1, 1} becomes about {0.71, 0.71}, and
    // dragging back takes effect at once.
    if (const float length = Length(aim.vector); length > 1) aim.vector = aim.vector * (1 / length);
    aim.finger = finger;

    // The screen shows the map's y at half scale.
    const ViewPoint feet = SubWorld.GetLocalPositionByMps(OwnNpc()->GetMpsPos());
    const Vec2 start{static_cast<float>(feet.x), screen().visible.size.height - static_cast<float>(feet.y)};
    const WorldView& view = g_GameWorld->view();
    aim.point =
        view.worldRootToScreenPoint(start + Vec2{aim.vector.x, aim.vector.y / 2} * static_cast<float>(aim.radius));
    // The offset moves the marker alone. The aim's point stays without it, and that is where the
    // skill is cast.
    m_marker->setPosition(aim.point + view.represent().GetMobilePresentationScreenOffset(m_press->caster.npc));
}

void KuiMyMenu::castSkillAtAim() {
    const ZqSkillCast::Status status = ZqSkillCast::Availability(m_press->skill);
    // Noted even when the skill is not ready, so that a waiting skill is asked about once a frame
    // and not at each update.
    m_press->aim->triedAt = status.frame;
    if (status.code != ZqSkillCast::Result::Ready) return;

    const Vec2 point = g_GameWorld->view().corePointFromScreenPoint(m_press->aim->point);
    const bool cast = g_pCoreShell->UseSkill(static_cast<int>(point.x), static_cast<int>(point.y), m_press->skill,
                                             AttackSide::Direct);
    if (cast && m_press) m_press->aim->castDone = true;  // what the core told of it may have ended the press
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KuiMyMenu::Inactive() {
    // The press ends first, for without updates a held navigation skill would no longer repeat.
    // Active() turns the menu on again.
    resetSkillTouch();
    m_active = false;
    setUpdating(false);
}

// Made hidden at the first call and found by its name afterwards; the menu owns it as a child. The
// offset moves it right twice as far as down: 40 would put its centre at {330, 130}.
KSkillRocker& KuiMyMenu::spareStick() {
    constexpr std::string_view kName = "spare_stick";
    if (auto* const stick = child<KSkillRocker>(kName)) return *stick;
    const auto off = static_cast<float>(BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN);
    Sprite* const base = Sprite::create("useskill_b.png");
    if (base) base->setOpacity(100);
    auto* const stick = KSkillRocker::KSkillRockerWithCenter(
        {250 + 2 * off, 170 - off}, kFullDrag, Sprite::create("ui/state/life_bg/life_bg_null.png"), base, false);
    stick->setVisible(false);
    add(stick, 0, kName);
    return *stick;
}
