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

static bool Refuse(const std::string& why) {
    KItemList::ClientShowMsg("<c=red>" + why + "<c>");
    return false;
}

bool ZqSkillCast::ValidatePacketRequirements(int skillId) {
    const KNpc* const own = OwnNpc();
    if (!own) return true;
    const bool isBasic = IsBasicSkill(skillId) || skillId == own->GetCurActiveWeaponSkill();
    const int level = own->m_SkillList.GetCurrentLevel(skillId);
    if (level < 1) return isBasic || Refuse(t_sprintf("Ban chua hoc ky nang %d.", skillId));

    const ISkill* const skill = g_SkillManager.GetSkill(skillId, level);
    if (!skill) return Refuse(t_sprintf("Khong tim thay du lieu ky nang %d.", skillId));
    if (const int needed = skill->Data().ReqLevel; !isBasic && own->m_nLevel >= 1 && own->m_nLevel < needed)
        return Refuse(t_sprintf("Ky nang %d can cap %d moi su dung. Cap hien tai %d.", skillId, needed, own->m_nLevel));

    const int cost = skill->GetSkillCost(own);
    if (cost < 1 || skill->GetSkillCostType() != NPCATTRIB::Mana || own->m_nCurMana > cost) return true;
    return Refuse(t_sprintf("Khong du mana de dung ky nang %d. Can %d, hien co %d.", skillId, cost, own->m_nCurMana));
}

void SendClientCmdSkill(int skill, int x, int y, int a, int b) {
    const bool hasTarget = x == kAimAtNpc && y != 0;
    if (hasTarget) skill = EffectiveSkill(OwnNpcIndex(), skill);
    if (!ZqSkillCast::ValidatePacketRequirements(skill)) return;
    if (!ZqValidateSkillCastForClient(skill, hasTarget ? NpcSet.SearchID(y) : 0, "c2s-skill", true)) return;
    ClientMessage(ClientMessageId::Skill).i32(skill).i32(x).i32(y).i32(a).i32(b).Send();
}
