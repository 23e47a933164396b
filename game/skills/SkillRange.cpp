/*
 * Works out how far a skill reaches and draws that as an ellipse around the own character.
 * Persistent and passing ranges share one node: showSkillAttackRange notes in m_persistent and
 * m_preview what is up, and Draw shapes the node and starts its fade. A passing range may lie over
 * a persistent one, which is kept meanwhile and redrawn later. A persistent one depends on
 * updatePersistentSkillAttackRange being called in each frame, which moves it, follows the target
 * and ends it.
 */
#include "game/skills/SkillRange.h"

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "engine/node/Action.h"
#include "engine/node/Shapes.h"
#include "game/KgameWorldVN.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace engine;

// --- Skills and targets ----------------------------------------------------------------------------------------------------

static int OwnLevelOf(int skill) {
    const KSkillListItem* const learned = OwnNpc() ? OwnNpc()->m_SkillList.Find(skill) : nullptr;
    if (!learned) return 1;
    // Level 3 with 2 added points gives 5. Level 2 with -4 gives -2, which is no level, so the
    // current level counts if it is positive, else the plain 2. A skill that was not learned is
    // treated as level 1.
    int level = WrapAdd(learned->SkillLevel, learned->AddPoint);
    if (level < 1) level = learned->CurrentLevel > 0 ? learned->CurrentLevel : learned->SkillLevel;
    return std::clamp(level, 1, kMaxSkillLevel);
}

const ISkill* SkillAtOwnLevel(int skill) {
    return IsSkillId(skill) ? g_SkillManager.GetSkill(skill, OwnLevelOf(skill)) : nullptr;
}

int ReachOf(const ISkill& skill) {
    if (skill.IsAura()) return 0;
    return skill.GetAttackRadius() > 0 ? skill.GetAttackRadius() : std::max(skill.getBackAttackRadius(), 0);
}

bool IsRangeSkillEligible(int id) {
    const ISkill* const skill = SkillAtOwnLevel(id);
    if (!skill || !ReachOf(*skill) || skill->IsTargetSelf() || !skill->IsTargetEnemy()) return false;
    const SkillStyle style = skill->GetSkillStyle();
    return style == SkillStyle::Missles || style == SkillStyle::Melee || style == SkillStyle::Initiative ||
           style == SkillStyle::Thief;
}

static bool IsPlacedAndKnown(const KNpc* npc) { return npc && npc->m_dwServerId && npc->IsPlaced(); }
// The array is indexed only after FindNpc has confirmed the number, so the order of the two tests
// matters.
static bool IsLiving(int npc) { return IsPlacedAndKnown(FindNpc(npc)) && !Npc[npc].IsDead(); }

int FindRangeTarget() {
    if (!IsPlacedAndKnown(OwnNpc())) return 0;
    // The first living one decides, even if it is the own character: then the answer is 0 and the
    // selection is not looked at.
    for (const int npc : {OwnNpc()->m_nAttackTarget, ClientPlayer().m_nSelectedNpc})
        if (IsLiving(npc)) return npc == OwnNpcIndex() ? 0 : npc;
    return 0;
}

// --- The ellipse -----------------------------------------------------------------------------------------------------------

static constexpr int kTag = 68;
static constexpr uint8_t kOpacity = 185;
static constexpr Seconds kFadeIn = 100ms, kPassing = 950ms, kFadeOut = 350ms;

/// How long a persistent range outlasts a target that is gone, and waits for a first one.
static constexpr Seconds kAfterTarget = 250ms, kBeforeTarget = 350ms;

static constexpr ColorF kFill{1, 0.42f, 0, 0.1f}, kNoFill{1, 0.42f, 0, 0};
static constexpr struct {
    float scale, width;
    ColorF color;
} kRings[] = {
    {1, 1.6f, {1, 0.72f, 0.2f, 0.46f}},
    {0.972f, 1, {1, 0.58f, 0.1f, 0.195f}},
    {0.944f, 1, {1, 0.58f, 0.1f, 0.15f}},
    {0.916f, 1, {1, 0.58f, 0.1f, 0.105f}},
};

static std::array<Vec2, 96> Ellipse(Vec2 radii) {
    std::array<Vec2, 96> points;
    for (size_t i = 0; i < points.size(); i++) {
        // 96 points lie 3.75 degrees apart; the last does not repeat the first.
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / points.size();
        points[i] = {std::cos(angle) * radii.x, std::sin(angle) * radii.y};
    }
    return points;
}

/// The screen shows the map's y at half scale.
static Vec2 RadiiOnScreen(int reach) {
    // A reach of 200 gives 200 by 100. Small ones are raised to 8 by 4, so that the ellipse stays
    // visible.
    const float across = static_cast<float>(std::max(reach, 8));
    return {across, reach / 2 < 4 ? across / 2 : static_cast<float>(reach / 2)};
}

SkillRange::SkillRange(KgameWorldVN& scene) : m_scene(scene) {}
SkillRange::~SkillRange() = default;

void SkillRange::AddTargetMarker() { m_marker.createAttackTargetSprite(m_scene.view().root()); }

/// Where its feet are shown, in the world root.
static Vec2 FeetOf(const WorldView& view, int npc) {
    return view.represent().GetMobilePresentationScreenPosition(npc, Npc[npc].GetMpsPos());
}

void SkillRange::MarkTarget(int npc) {
    m_marker.setAttackSprPosition(FeetOf(m_scene.view(), npc));
    m_marker.setAttackSprVisible(true);
}

void SkillRange::PlaceOnCharacter() { m_node->setPosition(FeetOf(m_scene.view(), OwnNpcIndex())); }

// On false nothing on the screen has changed; the caller decides what becomes of a range that is
// still shown.
bool SkillRange::Draw(int id) {
    const ISkill* const skill = SkillAtOwnLevel(id);
    if (!skill || !ReachOf(*skill) || !OwnNpc() || !OwnNpc()->m_dwServerId) return false;

    if (!m_node) {
        m_node = Shapes::create();
        m_scene.view().root().add(m_node, 1, kTag);
    }
    // The polygons are rebuilt only for another size, since this also runs for each step of a
    // walking character.
    if (const Vec2 radii = RadiiOnScreen(ReachOf(*skill)); radii != m_radii) {
        m_radii = radii;
        m_node->clear();
        m_node->polygon(Ellipse(radii), kFill);
        for (const auto& ring : kRings) m_node->polygon(Ellipse(radii * ring.scale), kNoFill, ring.width, ring.color);
    }
    PlaceOnCharacter();
    // An earlier fade would otherwise go on and hide the node that is shown anew.
    m_node->stopActions();
    m_node->setVisible(true);
    m_node->setOpacity(m_persistent ? kOpacity : 0);
    // A passing range over a persistent one gets no fade of its own, as the node must stay visible
    // for the other. Alone it lasts 100 + 950 + 350 = 1400 ms.
    if (!m_persistent)
        m_node->run(sequence({fadeTo(kFadeIn, kOpacity), delay(kPassing), fadeOut(kFadeOut),
                              call([this] { finishHideSkillAttackRange(); })}));
    return true;
}

void SkillRange::finishHideSkillAttackRange() { m_node->setVisible(false); }

// --- Showing and hiding ----------------------------------------------------------------------------------------------------

void SkillRange::showSkillAttackRange(int skill, bool persistent) {
    if (!IsSkillId(skill)) return persistent ? hideSkillAttackRange() : hideSkillAttackRangePreview();

    m_preview = !persistent;
    if (persistent) {
        // Another skill starts without target or waiting time; the same one keeps both, so that
        // redrawing does not prolong it.
        if (skill != PersistentSkill()) m_persistent = Persistent{.skill = skill};
        m_persistent->automatic = false;
        Track(FindRangeTarget());
    }
    if (Draw(skill)) return;
    // A passing range that cannot be drawn leaves a persistent one untouched.
    if (persistent || !m_persistent) hideSkillAttackRange();
    m_preview = false;
}

void SkillRange::hideSkillAttackRange() {
    // During the fade-out both marks are already cleared, so a further call ends here and does not
    // start the fade again.
    if (!IsUp()) return;
    m_persistent.reset();
    m_preview = false;
    if (!m_node || !m_node->isVisible()) return;
    m_node->stopActions();
    m_node->run(sequence({fadeOut(kFadeOut), call([this] { finishHideSkillAttackRange(); })}));
}

void SkillRange::hideSkillAttackRangePreview() { m_persistent ? RedrawPersistent() : hideSkillAttackRange(); }

void SkillRange::showSkillAttackRangeAuto(int skill) {
    if (OwnNpc() && IsRangeSkillEligible(OwnNpc()->m_nActiveSkillId)) skill = OwnNpc()->m_nActiveSkillId;
    showSkillAttackRange(skill, true);
    // Set afterwards, because showSkillAttackRange clears it; the range may also have failed to
    // appear.
    if (m_persistent) m_persistent->automatic = true;
}

void SkillRange::hideSkillAttackRangeAuto() {
    if (m_persistent && m_persistent->automatic) hideSkillAttackRange();
}

// --- The persistent range --------------------------------------------------------------------------------------------------

void SkillRange::Track(int target) {
    // The last target is kept when there is none now, so that OutlastsTarget can tell a lost
    // target from one that never came.
    if (!target) return;
    m_persistent->target = target;
    m_persistent->withoutTarget = {};
}

void SkillRange::RedrawPersistent() {
    const bool automatic = m_persistent->automatic;
    showSkillAttackRange(m_persistent->skill, true);
    if (m_persistent) m_persistent->automatic = automatic;
}

bool SkillRange::OutlastsTarget(Seconds dt) {
    Persistent& range = *m_persistent;
    // An automatic range waits without limit for its first target, but once it has had one it ends
    // like any other. At 50 ms a frame, a lost target ends it in the fifth frame, a missing first
    // one in the seventh.
    if (range.target ? IsLiving(*range.target) : range.automatic) {
        range.withoutTarget = {};
        return false;
    }
    range.withoutTarget += AtLeastAFrame(dt);
    return range.withoutTarget >= (range.target ? kAfterTarget : kBeforeTarget);
}

void SkillRange::updatePersistentSkillAttackRange(Seconds dt) {
    if (!m_persistent) return;
    if (!IsPlacedAndKnown(OwnNpc()) || !IsRangeSkillEligible(m_persistent->skill)) return hideSkillAttackRange();

    // Copied before Track may replace it, for the comparison below.
    const std::optional<NpcRef> lastTarget = m_persistent->target;
    Track(FindRangeTarget());
    if (OutlastsTarget(dt)) return hideSkillAttackRange();

    // A passing range that was drawn over it stays until the character moves or turns to another target.
    const MapPoint point = OwnNpc()->GetMpsPos();
    // The new point is stored even if the target has changed, as the exchange comes first. In the
    // first frame drawnAt is empty, which leads to a redraw.
    if (std::exchange(m_persistent->drawnAt, point) == point && m_persistent->target == lastTarget)
        PlaceOnCharacter();
    else
        RedrawPersistent();
}
