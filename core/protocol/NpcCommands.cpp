// What the server has characters do. Each of these messages begins with the character's id.

#include "core/player/Errand.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/ServerFeedback.h"
#include "engine/io/Files.h"

namespace KProtocolProcess {
namespace {

/// The own character has jumped, sat down or stood up before the server says so.
enum class Whom { Anybody, Others };

// Turns a command into a handler. The leading id is read here, so kCommand gets a reader that
// stands behind it. An unknown id, or the own character under Whom::Others, is skipped and still
// counts as handled. MarkSynced follows even when the command itself chose to do nothing.
template <void kCommand(KNpc&, PacketReader), Whom kWhom = Whom::Anybody>
bool ForCharacter(PacketReader in) {
    KNpc* const npc = NpcOf(in.u32());
    if (!npc || (kWhom == Whom::Others && npc->IsPlayer())) return true;
    kCommand(*npc, in);
    npc->MarkSynced();
    return true;
}

template <NPCCMD kCommand>
void MoveTo(KNpc& npc, PacketReader in) {
    if (npc.IsPlayer() && !HeedsMoves()) return;
    // Declarators are evaluated in order, so x is read before y. As arguments of the call the two
    // reads would have no fixed order.
    const int x = in.i32(), y = in.i32();
    npc.SendSerCommand(kCommand, x, y);
}

template <NPCCMD kCommand>
void Queue(KNpc& npc, PacketReader) {
    npc.SendSerCommand(kCommand);
}

void Hurt(KNpc& npc, PacketReader in) {
    const int frames = in.i32(), x = in.i32(), y = in.i32();
    npc.ProcNetCommand(NPCCMD::Hurt, frames, x, y);
}

void Death(KNpc& npc, PacketReader) {
    npc.ProcNetCommand(NPCCMD::Death);
    if (npc.IsPlayer() && !npc.IsDead()) return;  // outside the fight stance it survives
    // Whether the own character died is known only after ProcNetCommand, hence the order. Any
    // other character is emptied without that question.
    npc.m_nCurLife = npc.m_nCurGauge = npc.m_nHeight = 0;
}

void ChangeCurrentCamp(KNpc& npc, PacketReader in) { npc.SetCurrentCamp(NpcCamp{in.u8()}); }
void ChangeCamp(KNpc& npc, PacketReader in) { npc.SetCamp(NpcCamp{in.u8()}); }
void Say(KNpc& npc, PacketReader in) { npc.SetChatInfo(EncodedText(engine::asText(in.bytes(256)))); }

// Does not go through ForCharacter, because the target is settled first and the feedback also goes
// out for casters that are unknown or the own character.
bool NetCommandSkill(PacketReader in) {
    const uint32_t casterId = in.u32();
    const int skill = in.i32(), level = in.i32(), x = in.i32();
    int y = in.i32();
    if (x < kAimAtNpc) return true;
    // With x equal to kAimAtNpc, y is no coordinate but the server id of the target. With a
    // greater x, both are a point on the map.
    if (x == kAimAtNpc) {
        if (level > 0 && y > 0) ZqAutoServerFeedback::Cast(casterId, skill, false, y);
        const KNpc* const target = NpcOf(y);
        if (!target || !target->IsPlaced()) return true;
        // From here on y is the client's pool index in place of the server id.
        y = target->m_nPoolIndex;
    }
    KNpc* const caster = NpcOf(casterId);
    if (!caster || caster->IsPlayer()) return true;
    // The command below carries no level, so the caster's list has to hold it first.
    caster->m_SkillList.SetSkillLevel(skill, level);
    caster->SendSerCommand(NPCCMD::Skill, skill, x, y);
    caster->MarkSynced();
    return true;
}

}  // namespace

Rows NpcCommandRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::NetCommandWalk, ForCharacter<MoveTo<NPCCMD::Walk>>},
        {ServerMessageId::NetCommandRun, ForCharacter<MoveTo<NPCCMD::Run>>},
        {ServerMessageId::NetCommandJump, ForCharacter<MoveTo<NPCCMD::Jump>, Whom::Others>},
        {ServerMessageId::NetCommandHurt, ForCharacter<Hurt>},
        {ServerMessageId::NetCommandDeath, ForCharacter<Death>},
        {ServerMessageId::NetCommandChgCurCamp, ForCharacter<ChangeCurrentCamp>},
        {ServerMessageId::NetCommandChgCamp, ForCharacter<ChangeCamp>},
        {ServerMessageId::NetCommandSkill, NetCommandSkill},
        {ServerMessageId::NetCommandSit, ForCharacter<Queue<NPCCMD::Sit>, Whom::Others>},
        {ServerMessageId::NetCommandStand, ForCharacter<Queue<NPCCMD::Stand>, Whom::Others>},
        {ServerMessageId::NetCommandChat, ForCharacter<Say>},
    };
    // The span only points at the rows. They are static, so it stays valid after the return.
    return kRows;
}

}  // namespace KProtocolProcess
