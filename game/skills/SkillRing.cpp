// The ring of skill buttons around the main attack button.

#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/world/KSubWorld.h"
#include "engine/app/App.h"
#include "engine/node/Layer.h"
#include "game/KgameWorldVN.h"
#include "game/input/WorldTouch.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillInputMode.h"
#include "game/skills/SkillRange.h"
#include "game/skills/SkillStore.h"
#include "game/skills/ZqSkillButtonVisual.h"
#include "game/windows/Openers.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/draw/WorldView.h"
#include "scene/sound/UiSounds.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace engine;

static constexpr float kSide = 44, kScale = 1.3f, kPressedScale = 0.94f;  // of a button
// Degrees, counted anticlockwise from the right: the slots lie at 180, 145, 110 and 75, from the
// left of the main button to just past its top.
static constexpr float kRingRadius = 104, kFirstAngle = 180, kAngleStep = -35;
static constexpr Vec2 kMiddle{kSide / 2, kSide / 2};

static bool IsSlot(int slot) { return slot >= 0 && slot < SkillButtons::kRingSlots; }

int SkillButtons::GetAuxiliarySkill(int slot) const { return IsSlot(slot) ? m_slots[slot].skill : 0; }

// An empty slot holds skill 0, so a search for 0 finds the first empty one. FreeSlot relies on
// that; other callers must keep 0 out.
int SkillButtons::getIndexBySkillID(int skill) const {
    const auto found = std::ranges::find(m_slots, skill, &SkillButtonSlot::skill);
    return found == m_slots.end() ? -1 : static_cast<int>(found - m_slots.begin());
}

// --- The buttons -----------------------------------------------------------------------------------------------------------

static Sprite* Centred(Sprite* sprite, float side) {
    if (!sprite) return nullptr;
    sprite->setContentSize({side, side});
    sprite->setPosition(kMiddle);
    return sprite;
}

/// Without an icon it shows a plus.
static Node* CreateSkillRingButton(Texture* icon) {
    auto* const look = Node::create();
    look->setContentSize({kSide, kSide});
    if (Node* const artwork = ZqSkillButtonVisual::Create(icon, 32)) {
        artwork->setPosition(kMiddle);
        look->add(artwork, 1);
    } else if (Sprite* const plus = Centred(Sprite::create("ui/plus_button_50.png"), 28)) {
        plus->setOpacity(210);
        look->add(plus, 1);
    }
    Sprite* const ring = Sprite::create("ui/circle.png");
    look->add(Centred(ring ? ring : Sprite::create("mainskillmix.png"), kSide), 3, "zq.skill.ring");
    return look;
}

/// In the menu; the whole button stays on the screen.
Vec2 SkillButtons::RingPoint(int slot) const {
    // Half of the enlarged button, 28.6, and 4 to spare: its middle stays 32.6 from each edge.
    constexpr float kMargin = kSide * kScale / 2 + 4;
    const float angle = (kFirstAngle + kAngleStep * static_cast<float>(slot)) * std::numbers::pi_v<float> / 180;
    // Slot 2 at 110 degrees lies about 36 to the left of the main button and 98 above it, before
    // the limits apply.
    const Vec2 point = m_menu->toWorld(m_main->position()) + Vec2{std::cos(angle), std::sin(angle)} * kRingRadius;
    const Rect visible = screen().visible;
    // Taken in screen coordinates and turned back for the menu. Should the visible area be
    // narrower than two margins, the right and top limits win, where std::clamp would be
    // undefined.
    return m_menu->toLocal({std::min(std::max(point.x, visible.left() + kMargin), visible.right() - kMargin),
                            std::min(std::max(point.y, visible.bottom() + kMargin), visible.top() - kMargin)});
}

// The slot's skill must be set before, as it becomes the button's tag. An earlier button has to be
// removed by the caller, for its pointer is overwritten here.
void SkillButtons::AddRingButton(int slot, Texture* icon) {
    Node* const pressed = CreateSkillRingButton(icon);
    auto* const button = MenuItem::create(CreateSkillRingButton(icon), pressed, nullptr,
                                          [this, slot](MenuItem&) { auxiliaryskillCallback(slot); });
    pressed->setScale(kPressedScale);
    // Keeps the smaller picture centred: the shift of 1.32 and half its side, 20.68, make 22
    // again.
    pressed->setPosition(kMiddle * (1 - kPressedScale));
    button->setName("ring_" + std::to_string(slot));
    button->setScale(kScale);
    button->setPosition(RingPoint(slot));
    m_menu->add(button, icon ? -1 : 0, m_slots[slot].skill);
    m_slots[slot].button = button;
}

bool SkillButtons::AddSkillButton(int slot, std::string_view icon) {
    Texture* const texture = _getinidata.findinidata_one(icon, 0);
    if (!texture) return false;
    AddRingButton(slot, texture);

    constexpr float kMaskSide = kSide / kScale;
    auto* const mask = ColorLayer::create({255, 255, 255, 200}, {kMaskSide, kMaskSide});
    // Anchored at its lower edge, the mask sinks from the top as UpdateCooldowns lowers its y
    // scale. It starts at 0, so a new button looks ready.
    mask->setAnchor({0, 0});
    mask->setPosition(kMiddle - Vec2{kMaskSide, kMaskSide} * 0.5f);
    mask->setScale(1, 0);
    m_slots[slot].button->add(mask, 4);
    m_slots[slot].mask = mask;
    return true;
}

void SkillButtons::RefreshAuxiliarySkillSlots() {
    // Slots that already have a button are passed over, so repeated calls add nothing.
    for (int slot = 0; slot < kRingSlots; slot++)
        if (!m_slots[slot].skill && !m_slots[slot].button) AddRingButton(slot, nullptr);
}

// --- Putting skills on and taking them off ---------------------------------------------------------------------------------

/// A passive skill takes effect by being on the ring.
static void CastAuxiliaryStateSkill(const KNpc& own, int id) {
    const KSkill* const skill = g_SkillManager.GetTableSkill(id, own.m_SkillList.GetCurrentLevel(id));
    if (!skill || skill->GetSkillStyle() != SkillStyle::Passive) return;
    skill->Cast(own.m_nPoolIndex, kAimAtNpc, own.m_nPoolIndex, -1, eSkillLauncherType::Npc, 0, 1);
}

/// -1: the ring is full.
int SkillButtons::FreeSlot(bool takePending) {
    // The tapped slot counts for one choice only and is forgotten even if it turns out to be
    // taken.
    const int pending = takePending ? std::exchange(m_pendingSlot, -1) : -1;
    return IsSlot(pending) && !m_slots[pending].skill ? pending : getIndexBySkillID(0);
}

void SkillButtons::setaauxiliaryskillInfo(int id, int genre, std::string_view icon, bool toggle) {
    UiSoundPlay_Ui(UI_SOUND_INDEX_UI::SlotAssign);
    // Taking off comes before the icon is checked, so it works without one. If the skill was on
    // the ring, the call ends there.
    if (!IsSkillId(id) || (toggle && TakeOff(id)) || icon.empty()) return;
    // Asked before the check for a duplicate, so that choosing a skill that is already there also
    // uses up the tapped slot.
    const int slot = FreeSlot(!toggle);
    if (InAuxiliary(id)) return ZqEnsureAuxiliarySkillAutoTarget(id);
    if (slot < 0) return;

    // This removes the plus. The slot is then reset as a whole, which drops the old pointers and
    // cool-down before the new button takes its tag from it.
    m_menu->removeChild(m_slots[slot].button);
    m_slots[slot] = {.skill = id};
    if (!AddSkillButton(slot, icon)) return;
    if (!toggle) ZqEnsureAuxiliarySkillAutoTarget(id);

    const ISkill* const skill = g_SkillManager.GetSkill(id, 1);
    KNpc* const own = OwnNpc();
    // Without table entry or character the button is shown, but the skill has no effect yet and is
    // not stored.
    if (!skill || !own) return;
    if (skill->IsAura())
        own->SetAuraSkill(id);
    else
        CastAuxiliaryStateSkill(*own, id);
    SkillStore::WriteRing(slot, {id, genre, std::string(icon)});
}

bool SkillButtons::TakeOff(int id) {
    const int slot = getIndexBySkillID(id);
    if (slot < 0) return false;
    // Only auras and passive skills work by being on the ring, so only their effect has to be
    // ended.
    if (const ISkill* const skill = g_SkillManager.GetSkill(id, 1); skill && OwnNpc()) {
        if (skill->IsAura())
            OwnNpc()->SetAuraSkill(0);
        else if (skill->GetSkillStyle() == SkillStyle::Passive)
            OwnNpc()->ClearOneSkillState(id);
    }
    m_menu->removeChild(m_slots[slot].button);
    // Must be cleared before RefreshAuxiliarySkillSlots, which gives a plus only to slots with
    // neither skill nor button.
    m_slots[slot] = {};
    SkillStore::WriteRing(slot, {});
    RefreshAuxiliarySkillSlots();
    return true;
}

/// Stored skills close ranks: each goes to the first empty slot, and is then stored under that one alone.
void SkillButtons::RestoreRingSkill(int slot) {
    const StoredSkill stored = SkillStore::ReadRing(slot);
    if (stored.skill < 1) return;
    const int pending = std::exchange(m_pendingSlot, -1);  // that is for the skill which the player is choosing
    setaauxiliaryskillInfo(stored.skill, stored.genre, stored.icon, false);
    m_pendingSlot = pending;

    const int now = getIndexBySkillID(stored.skill);
    // With 30 stored under slot 2 and the ring empty, it moves to slot 0 and the entry of 2 is
    // cleared. The new entry is read back first: if it was not written, the old one is the only
    // record and stays.
    if (now >= 0 && now != slot && SkillStore::ReadRing(now).skill == stored.skill) SkillStore::WriteRing(slot, {});
}

// --- Casting ---------------------------------------------------------------------------------------------------------------

/// An aura is switched on anew; any other skill shows its range and becomes the right one. True: it is to be cast.
static bool TakeUp(SkillRange& range, int id) {
    const ISkill* const skill = g_SkillManager.GetSkill(id, 1);
    KNpc* const own = OwnNpc();
    if (!skill || !own) return false;
    if (skill->IsAura()) {
        // Switched off first, so that the same aura is set afresh and not merely set again.
        own->SetAuraSkill(0);
        own->SetAuraSkill(id);
        return false;
    }
    // Only a skill aimed at enemies gets a persistent range; for others it fades by itself.
    range.showSkillAttackRange(id, skill->IsTargetEnemy());
    if (g_pCoreShell) ClientPlayer().SetRightSkill(id);
    return g_pCoreShell != nullptr;
}

static void CastAt(Vec2 corePoint, int skill, AttackSide side) {
    // Needs the core shell, which a true answer from TakeUp guarantees. Fractions of the point are
    // cut off.
    g_pCoreShell->UseSkill(static_cast<int>(corePoint.x), static_cast<int>(corePoint.y), skill, side);
}

void SkillButtons::auxiliaryskillCallback(int slot) {
    if (!IsSlot(slot) || !m_slots[slot].button) return;
    const int skill = m_slots[slot].skill;
    if (!skill) {
        // Noted before the skill window opens, so that the skill chosen there goes into this slot.
        m_pendingSlot = slot;
        m_scene.openers().mSkillsCallback();
    } else if (TakeUp(m_scene.skillRange(), skill) && !g_isNavigationMode) {
        // Not reached in navigation mode, where the held press does the casting; the skill has
        // still been taken up as the right one.
        CastAt(m_scene.touch().AimPoint(), skill, AttackSide::Right);
    }
}

// --- Cool-downs ------------------------------------------------------------------------------------------------------------

void SkillButtons::setSkillNextUseTime(uint32_t frame, int skill) {
    // Without this test a skill of 0 would match an empty slot.
    const int slot = skill > 0 ? getIndexBySkillID(skill) : -1;
    if (slot < 0) return;
    m_slots[slot].nextUseFrame = frame;
    // At frame 1000 a next use in 1100 gives 100. It is the full height of the mask from now on.
    m_slots[slot].coolDown = -SubWorld.FramesSince(frame);
}

void SkillButtons::UpdateCooldowns() {
    for (SkillButtonSlot& slot : m_slots) {
        if (!slot.mask || !slot.nextUseFrame) continue;
        // The clock of the next map or server may be far behind that of the last: what then seems left of a cool-down means
        // nothing.
        const int left = -SubWorld.FramesSince(slot.nextUseFrame);
        // With 70 of 100 frames left the mask stands at 0.7. If the clock falls back to 200, 900
        // seem left, more than the whole, and the slot counts as ready. A cool-down of 0 never
        // runs, so nothing is divided by it.
        const bool runs = left > 0 && left <= slot.coolDown;
        slot.mask->setScale(1, runs ? static_cast<float>(left) / static_cast<float>(slot.coolDown) : 0);
        if (!runs) slot.nextUseFrame = 0;
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void SkillButtons::customSkillAttack(int skill, Vec2 point) {
    // The walking test comes first, so that a walking assistant keeps its right skill and range.
    if (!g_pAssistant->IsWalking() && TakeUp(m_scene.skillRange(), skill))
        CastAt(m_scene.view().corePointFromScreenPoint(point), skill, AttackSide::Direct);
}
