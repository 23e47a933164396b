// Nothing calls these yet.

// Steering with a mouse and turning on the spot. A touch screen goes through the core's shell instead.

#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/Directions.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/ISkill.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObj.h"
#include "core/world/KSubWorld.h"

using PointerShape = CoreDataChangedId::PointerShape;

static constexpr int kLeftButton = 0, kRightButton = 1;

// The button number is an index into m_bButtonDown, so each handler asks this before it touches
// the array.
static bool IsButton(int button) { return button == kLeftButton || button == kRightButton; }

static void SelectUnder(KPlayer& player, int x, int y) {
    player.FindSelectNpc(x, y, NpcRelation::Any);
    player.FindSelectObject(x, y);
}

void KPlayer::OnButtonDown(int x, int y, int button) {
    if (!IsButton(button)) return;
    m_bButtonDown[button] = true;
    // The selection is made before ProcessMouse runs, though CastAt searches again for the
    // character that suits the skill.
    SelectUnder(*this, x, y);
    ProcessMouse(x, y, button);
}

void KPlayer::OnButtonMove(int x, int y, int button) {
    // Only a button that went down earlier counts, so dragging repeats the action at each new
    // point while plain movement does nothing.
    if (IsButton(button) && m_bButtonDown[button]) ProcessMouse(x, y, button);
}

void KPlayer::OnButtonUp(int button) {
    if (IsButton(button)) m_bButtonDown[button] = false;
}

// Nothing: the pointer stays as it is.
static std::optional<PointerShape::Shape> ShapeOverSelection(const KPlayer& player) {
    // A character under the pointer takes precedence over an object.
    if (const KNpc* const npc = FindNpc(player.m_nSelectedNpc)) {
        // Tested before hostility, so an enemy who keeps an open stall still shows the talking
        // shape.
        if (npc->m_cKind == NPCKIND::Dialog || (npc->IsPlayerKind() && npc->m_cStallOpen)) return PointerShape::kTalk;
        const bool hostile = NpcSet.GetRelation(player.m_nNpcIndex, player.m_nSelectedNpc) == NpcRelation::Enemy;
        return hostile ? PointerShape::kFight : PointerShape::kNormal;
    }
    // Index 0 means that no object is selected, so it must not reach the table below.
    if (!player.m_nSelectedObject) return PointerShape::kNormal;
    switch (Object_[player.m_nSelectedObject].m_Kind) {
        case ObjKind::Item:
        case ObjKind::Money: return PointerShape::kPickUp;
        case ObjKind::MapObj: return PointerShape::kTalk;
        case ObjKind::Prop: return PointerShape::kUse;
        default: return {};
    }
}

void KPlayer::OnMouseMove(int x, int y) {
    SelectUnder(*this, x, y);
    if (const auto shape = ShapeOverSelection(*this)) CoreDataChanged(PointerShape{*shape});
}

static void CastAt(KPlayer& player, KNpc& own, const ISkill& skill, int x, int y) {
    const int id = skill.GetSkillId();
    // This replaces the selection made for any relation with one that fits the skill, so an enemy
    // skill does not settle on a friend.
    player.FindSelectNpc(x, y, skill.Data().RelationMask());
    const int target = player.m_nSelectedNpc;
    // Without a target, a skill can still be cast at the ground unless it works on targets only.
    if (!target && skill.IsTargetOnly()) return;
    if (!own.m_SkillList.CanCast(id, SubWorld.m_dwFrame)) return;

    // The aim has two forms: a map point, or the mark kAimAtNpc in x with the character's index in
    // y.
    const MapPoint aim = target ? MapPoint{kAimAtNpc, target} : SubWorld.GetMpsByLocalPosition({x, y});
    // The server gets the target's own server id, since the index has a meaning only on this side.
    // The character acts here only if the request went out.
    if (SendClientCmdSkill(id, aim.x, target ? static_cast<int>(Npc[target].m_dwServerId) : aim.y))
        own.SendSerCommand(NPCCMD::Skill, id, aim.x, aim.y);
}

void KPlayer::ProcessMouse(int x, int y, int button) {
    // Both are cancelled before any test, so a press ends them even when a trade or a missing
    // character stops the rest.
    ZqCancelPersonInteraction();
    ZqCancelManualPickup();
    KNpc* const own = Character();
    if (!own || CheckTrading()) return;
    // With an item in the hand, the left button throws it away and casts nothing, even if the
    // throw is refused.
    if (button == kLeftButton && m_ItemList.Hand()) {
        ThrowAwayItem();
        return;
    }

    const int skillId = button == kLeftButton ? m_nLeftSkill : m_nRightSkill;
    // A skill that cannot be made active ends the press here. Auras are made active but are not
    // cast at a point.
    if (!own->SetActiveSkill(own->m_SkillList.FindSame(skillId))) return;
    const ISkill* const skill = own->GetActiveSkillByIndex();
    if (skill && !skill->IsAura()) CastAt(*this, *own, *skill, x, y);
}

void KPlayer::Walk(int x, int y) {
    if (!CheckTrading()) GoTo(SubWorld.GetMpsByLocalPosition({x, y}), m_bRun);
}

static void Turn(KNpc* own, int steps) {
    // Only a standing or sitting character turns. A turn to the left can go below zero, and
    // WrapDir brings the direction back into range.
    if (own && (own->m_nActionState == NpcActionState::Stand || own->m_nActionState == NpcActionState::Sit))
        own->m_nDir = WrapDir(own->m_nDir + steps);
}

void KPlayer::TurnLeft() { Turn(Character(), -kDirections / 8); }
void KPlayer::TurnRight() { Turn(Character(), kDirections / 8); }
void KPlayer::TurnBack() { Turn(Character(), kDirections / 2); }
