#include "core/npc/KNpc.h"
#include "core/npc/ai/ZqSkillCast.h"
#include "core/player/AttackSkills.h"
#include "core/player/CastCheck.h"
#include "core/send/ClientMessage.h"
#include "core/send/Senders.h"
#include "core/world/KNpcSet.h"

bool SendClientCmdSkill(int skill, int x, int y, int a, int b) {
    const bool hasTarget = x == kAimAtNpc && y != 0;
    if (hasTarget) skill = EffectiveSkill(OwnNpcIndex(), skill);
    if (!ZqValidateSkillCastForClient(skill, hasTarget ? NpcSet.SearchID(y) : 0, "c2s-skill", true)) return false;
    if (!ZqSkillCast::ValidatePacketRequirements(skill)) return false;
    ClientMessage(ClientMessageId::Skill).i32(skill).i32(x).i32(y).i32(a).i32(b).Send();
    return true;
}
