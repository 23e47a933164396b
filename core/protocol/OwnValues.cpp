// The server keeps the player's own figures up to date.

#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/changes/SkillChanges.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/SkillIds.h"
#include "core/player/KPlayer.h"
#include "core/protocol/KProtocolProcess.h"

#include <algorithm>

namespace KProtocolProcess {
namespace {

void Refresh() { CoreDataChanged(CoreDataChangedId::PlayerDataRefresh{}); }

// --- Life, mana, stamina and the place in a party --------------------------------------------------------------------------

enum class PartyFlag : uint8_t { None = 0, Member = 1, Captain = 3 };

struct NormalData {
    int life = 0, stamina = 0, mana = 0;
    PartyFlag party{};

    // The byte is cast from the message unchecked, so party may hold a value that is no
    // enumerator, such as 2.
    bool HasPartyFlag() const {
        return party == PartyFlag::None || party == PartyFlag::Member || party == PartyFlag::Captain;
    }
};

bool IsPlausible(int value, int maximum) {
    // With a maximum of 100, values up to 1400 pass. The product is taken in 64 bits so that a
    // large maximum cannot overflow. Without a known maximum, anything from 0 to below two billion
    // passes.
    return value >= 0 && (maximum >= 1 ? value <= int64_t{maximum} * 4 + 1000 : value < 2'000'000'000);
}

// One point for each figure that could be true and one for a known party flag, so 0 to 4.
int Plausibility(const NormalData& data, const KNpc& own) {
    return IsPlausible(data.life, own.m_nCurLifeMax) + IsPlausible(data.mana, own.m_nCurManaMax) +
           IsPlausible(data.stamina, own.m_nCurStaminaMax) + data.HasPartyFlag();
}

/// Servers use two layouts, and nothing in the message says which.
NormalData ReadNormalData(PacketReader in, const KNpc& own) {
    // Here life, stamina and mana are 32-bit numbers at 1, 5 and 9. In the other layout stamina is
    // a 16-bit number at 1, mana follows at 3 and life at 7. The braces fix the order of the
    // reads, on which the mana in both depends.
    const NormalData usual{in.at(1).i32(), in.i32(), in.i32(), PartyFlag{in.at(15).u8()}};
    const NormalData other{in.at(7).i32(), in.at(1).i16(), in.i32(), PartyFlag{in.at(13).u8()}};
    // The other layout must score strictly higher. At 3 to 3 the usual one is taken.
    return Plausibility(other, own) > Plausibility(usual, own) ? other : usual;
}

void FollowParty(PartyFlag flag) {
    KPlayerTeam& team = ClientPlayer().m_Team;
    // The captain is asked for first, so one who also counts as a member is still taken for the
    // captain.
    const PartyFlag known = team.IsCaptain()  ? PartyFlag::Captain
                            : team.IsMember() ? PartyFlag::Member
                                              : PartyFlag::None;
    // A flag that tells nothing new ends here, so a repeated message does not touch the team.
    if (flag == known) return;
    if (flag == PartyFlag::None) {
        team.Leave();
        team.UpdateWindows();
    } else {
        team.m_bInTeam = true;
        team.m_Figure = flag == PartyFlag::Captain ? TeamFigure::Captain : TeamFigure::Member;
    }
    ClientPlayer().ApplySelfTeamInfo();
}

bool SyncCurNormalData(PacketReader in) {
    KNpc* const own = OwnNpc();
    if (!own) return true;
    const NormalData data = ReadNormalData(in, *own);
    // Figures below 0 are stored as 0.
    const int life = std::max(data.life, 0), stamina = std::max(data.stamina, 0), mana = std::max(data.mana, 0);
    // Compared before the new figures overwrite the old ones. The refresh further down depends on
    // it and is spared when all three are the same.
    const bool changed = life != own->m_nCurLife || stamina != own->m_nCurStamina || mana != own->m_nCurMana;
    own->m_nCurLife = life;
    own->m_nCurStamina = stamina;
    own->m_nCurMana = mana;
    own->MarkSynced();
    if (changed) Refresh();
    // An unknown flag leaves the party as it was, though the figures have been taken over.
    if (data.HasPartyFlag()) FollowParty(data.party);
    return true;
}

// --- Skills ----------------------------------------------------------------------------------------------------------------

bool s2cSyncAllSkill(PacketReader in) {
    constexpr size_t kEntry = 7;
    KNpc* const own = OwnNpc();
    if (!own) return true;
    // The message holds the full list, so skills that it does not name are gone afterwards.
    own->m_SkillList.Clear();
    // Entries begin at offset 3 and take 7 bytes: skill 2, level 1, experience 4. A message of 24
    // bytes has three. A rest of less than 7 bytes is ignored.
    for (in.at(3); in.left() >= kEntry;) {
        const int skill = in.i16(), level = in.u8(), experience = in.i32();
        // An entry with skill 0 is passed over, but only after it was read in full, so that the
        // next one begins at the right byte.
        if (skill != 0) own->m_SkillList.Add(skill, level, 0, experience);
    }
    ClientPlayer().UpdataCurData();
    Refresh();
    return true;
}

bool s2cGetSkillLevel(PacketReader in) {
    const int skill = in.i32(), level = in.i32(), addedPoints = in.i32(), experience = in.i32();
    KNpc* const own = OwnNpc();
    // A level above the maximum drops the whole message, the unspent points included.
    if (!own || level > kMaxSkillLevel) return true;
    ClientPlayer().m_nSkillPoints = UnspentPoints(in.at(21).i32());

    KSkillList& skills = own->m_SkillList;
    // Slot 0 means that the skill is not in the list. It is then added, with a level below 0
    // raised to 0.
    int slot = skills.FindSame(skill);
    if (slot != 0)
        skills.SetLevel(slot, level);
    else
        slot = skills.Add(skill, std::max(level, 0));
    // Still 0: the skill could not be added. The unspent points above have been stored all the
    // same.
    if (slot == 0) return true;
    skills.SetAddPointByIndex(slot, addedPoints);
    skills.SetSkillExpByListidx(slot, experience);

    // The change is announced last, when the list holds the new values, and only for a skill that
    // has a position.
    if (const int position = skills.GetSkillPosition(skill); position >= 0)
        CoreDataChanged(CoreDataChangedId::SkillChanged{{{UiObjKind::SkillEntry, skill}, level}, position});
    return true;
}

// --- Growth and standing ---------------------------------------------------------------------------------------------------

bool s2cPlayerExp(PacketReader in) {
    ClientPlayer().s2cSetExp(in.i32());
    return true;
}

bool s2cLevelUp(PacketReader in) { return ClientPlayer().s2cLevelUp(in); }

bool s2cGetCurAttribute(PacketReader in) {
    // On false the message lacked something and nothing was changed, so there is nothing to
    // refresh.
    if (!ClientPlayer().s2cGetCurAttribute(in)) return false;
    Refresh();
    return true;
}

bool s2cGetLeadExp(PacketReader in) {
    // The message brings only the experience, so the known level is passed along unchanged.
    ClientPlayer().SetLeadExp(in.at(5).i32(), ClientPlayer().m_nLeadLevel);
    return true;
}

bool s2cSetFactionData(PacketReader in) {
    KNpc* const own = OwnNpc();
    if (!own) return true;
    own->SetCamp(NpcCamp{in.u8()});
    KPlayerFaction& faction = ClientPlayer().m_Faction;
    // Read as signed bytes: 0xFF becomes -1 and not 255.
    faction.m_nCurFaction = in.i8();
    faction.m_nFirstFaction = in.i8();
    faction.m_nJoinCount = in.i32();
    Refresh();
    return true;
}

bool s2cLeaveFaction(PacketReader) {
    KNpc* const own = OwnNpc();
    if (!own) return true;
    ClientPlayer().m_Faction.LeaveFaction();
    // Leaving resets the camp too, which LeaveFaction is not given the character for.
    own->SetCamp(NpcCamp::Free);
    Refresh();
    return true;
}

bool s2cplayermissiondata(PacketReader in) {
    KNpc* const own = OwnNpc();
    if (!own) return true;
    own->m_nMissionValue = in.i32();
    Refresh();
    return true;
}

bool SetExtPoint(PacketReader in) {
    ClientPlayer().SetExtPoint(in.u32());
    return true;
}

}  // namespace

Rows OwnValueRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::SyncAllSkill, s2cSyncAllSkill},
        {ServerMessageId::SyncCurNormalData, SyncCurNormalData},
        {ServerMessageId::PlayerExp, s2cPlayerExp},
        {ServerMessageId::SetFactionData, s2cSetFactionData},
        {ServerMessageId::LeaveFaction, s2cLeaveFaction},
        {ServerMessageId::Playermissiondata, s2cplayermissiondata},
        {ServerMessageId::GetLeadExp, s2cGetLeadExp},
        {ServerMessageId::LevelUp, s2cLevelUp},
        {ServerMessageId::GetCurAttribute, s2cGetCurAttribute},
        {ServerMessageId::GetSkillLevel, s2cGetSkillLevel},
        {ServerMessageId::SetExtPoint, SetExtPoint},
    };
    return kRows;
}

}  // namespace KProtocolProcess
