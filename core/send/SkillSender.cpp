#include "base/common/Formatter.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/npc/skill/ISkill.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/AttackSkills.h"
#include "core/send/ClientMessage.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"

bool ZqSkillCast::ValidatePacketRequirements(int skillId) {
    const KNpc* const own = OwnNpc();
    if (!CheckSkillUsable(own, skillId)) return false;
    const ISkill* const skill =
        own ? g_SkillManager.GetSkill(skillId, own->m_SkillList.GetCurrentLevel(skillId)) : nullptr;
    if (!skill) return true;

    const int cost = skill->GetSkillCost(own);
    if (cost < 1 || skill->GetSkillCostType() != NPCATTRIB::Mana || own->m_nCurMana > cost) return true;
    KItemList::ClientShowMsg(
        t_sprintf("<c=red>Khong du mana de dung ky nang %d. Can %d, hien co %d.<c>", skillId, cost, own->m_nCurMana));
    return false;
}

void SendClientCmdSkill(int skill, int x, int y, int a, int b) {
    const bool hasTarget = x == kAimAtNpc && y != 0;
    if (hasTarget) skill = EffectiveSkill(OwnNpcIndex(), skill);
    if (!ZqSkillCast::ValidatePacketRequirements(skill)) return;
    if (!ZqValidateSkillCastForClient(skill, hasTarget ? NpcSet.SearchID(y) : 0, "c2s-skill", true)) return;
    ClientMessage(ClientMessageId::Skill).i32(skill).i32(x).i32(y).i32(a).i32(b).Send();
}
