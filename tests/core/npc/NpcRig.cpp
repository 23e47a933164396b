/*
 * Builds the small client world in which the character tests run: it writes loose settings tables,
 * enters the world with the own character and meets further characters on request. The tables must
 * be in the folder before the core reads them, so they are added in the callback handed to
 * CoreRig. Characters live in the global Npc pool, and the helpers return references into it. The
 * closing check counts the characters anew and compares the result with what the cells answer.
 */
#include "tests/core/npc/NpcRig.h"

#include "base/ClientState.h"

#include <algorithm>

/// Cells are written with commas here.
static std::string Tabs(std::string text) {
    // Each comma becomes a tab, so no cell can hold a comma of its own.
    std::ranges::replace(text, ',', '\t');
    return text;
}

static void AddTables(GameFolder& folder) {
    folder.AddLoose("settings/npcs.txt",
                    Tabs("Name,Kind,Camp,NpcResType,ClientOnly,AIMode,AIParam7,LifeParam1,WalkFrame,HelmType,Stature\n"
                         "goblin,0,5,goblin,0,1,3,100,,,60\n"
                         "elder,3,6,,0,12,3,100\n"
                         "ghost,0,5,ghost,1,1,,100\n"
                         "dog,2,0,dog,0,1,,100\n"
                         "he,0,5,uniformman,0,1,,100,21,8\n"
                         "she,0,5,uniformlady,0,1,,100,22,9\n"));
    folder.AddLoose("update10/gamesetting.ini",
                    "[Gameconfig]\nSamePlayerMaskID=4\n[SkillsIcon]\nExpSkillIdx=440\n[FuMoNpcSet]\nMo_1=3\nMo_3=3\n");
    folder.AddLoose("settings/missles.txt", Tabs("MissleId,LifeTime,MissleHeight\n1,30,50\n"));

    std::string skills =
        "TargetEnemy,TargetAlly,AttackRadius,SkillId,SkillStyle,MisslesForm,BaseSkill,ChildSkillId,ChildSkillNum,"
        "CharAnimId,IsPhysical,WaitTime,MslsGenerate,MslsGenerateData,Param1,CostValue,TimePerCast,TimePerCastOnHorse,"
        "ReqLevel,IsAura,StateSpecialId\n";
    // The loop puts 1,1,300 in front for the first three columns, so a row begins at SkillId, and
    // empty cells keep the later values in their columns: in row 3, 30, 40 and 90 land in
    // CostValue, TimePerCast and TimePerCastOnHorse. The ids must agree with TestSkill.
    for (const char* row : {
             "1,0,1,1,1,1,9,1",
             "2,0,1,1,1,1,9,1",
             "3,0,1,1,1,1,11,0,,,,,30,40,90",
             "4,0,1,1,1,1,9,1",
             "5,0,1,1,1,1,14",
             "6,1,8,0,4,1,9",
             "7,1,11,0,4,1,9,1,30",
             "8,1,11,0,4,1,9,1,0",
             "9,1,10,0,4,1,9",
             "10,1,12,0,4,3,9,1,2,2,4",
             "11,1,12,0,4,0,9",
             "12,1,9,0,4,1,9",
             "13,1,13,0,4,1,9,1,,,,50",
             "14,1,2,0,4,1,9",
             "15,0,1,1,1,1,11,0,,,,,,,,50",
             "16,2,1,1,1,1,11,0,,,,,,,,,1,7",
         })
        skills += std::string("1,1,300,") + row + "\n";
    folder.AddLoose("settings/skills.txt", Tabs(skills));
}

static std::vector<ServerSays::LearnedSkill> AllSkills() {
    std::vector<ServerSays::LearnedSkill> skills;
    for (int id = 1; id <= kLastSkill; id++) skills.push_back({id});
    return skills;
}

// The base is built first, then the ports are plugged in, as they are declared ahead of own, and
// only then is the world entered.
NpcRig::NpcRig(const std::function<void(GameFolder&)>& addFiles)
    : CoreRig([&](GameFolder& files) {
          _mapRefModel = 0;  // cells answer with their counts
          AddTables(files);
          if (addFiles) addFiles(files);
      }),
      own(Npc[EnterWorld({}, AllSkills())]) {
    Step();  // its first command
}

// The row indexes kKinds, so it must be 0 to 3, and the entries repeat the Kind column of the
// table above.
KNpc& NpcRig::Monster(MapPoint at, int row) {
    constexpr int kKinds[] = {0, 3, 0, 2};
    KNpc& npc = Npc[Meet({.id = m_nextId++, .x = at.x, .y = at.y, .row = row, .kind = kKinds[row]})];
    npc.SendSerCommand(NPCCMD::None);
    return npc;
}

KNpc& NpcRig::OtherPlayer(int row) {
    ServerSays::Npc other = ServerSays::OtherPlayer(m_nextId++, "Bob");
    other.row = row;
    KNpc& npc = Npc[Meet(other)];
    npc.SendSerCommand(NPCCMD::None);
    return npc;
}

KItem& NpcRig::Wear(EquipPart part, EquipmentKind kind) {
    // The part fixes the record, so wearing the same part again rewrites the same item.
    const int index = 1 + static_cast<int>(part);
    KItem& piece = Item[index];
    piece.m_PoolIndex = piece.m_ID = index;
    piece.m_DetailType = static_cast<int>(kind);
    piece.m_Width = piece.m_Height = 1;
    ClientPlayer().m_ItemList.Add(index, {pos_equip, static_cast<int>(part), 0});
    return piece;
}

void NpcRig::Cast(KNpc& caster, int skill, int x, int y) {
    if (!caster.IsPlayer()) caster.m_SkillList.SetSkillLevel(skill, 1);
    caster.SendSerCommand(NPCCMD::Skill, skill, x, y);
}

// Steps at least once, because a character that has just got its order still looks ready and
// standing.
int NpcRig::StepUntilReady(KNpc& npc) {
    int frames = 0;
    do Step();
    while (++frames < 1000 && !(npc.m_bReady && npc.m_nActionState == NpcActionState::Stand));
    return frames;
}

void ExpectCellsInOrder() {
    for (int slot = 0; slot < kRegionSlots; slot++) {
        const KRegion& region = SubWorld.m_Region[slot];
        std::vector<int> holders(kRegionCells), counted;
        for (int index = 1; index < kMaxNpc; index++) {
            const KNpc& npc = Npc[index];
            const bool here = npc.m_Place.region == slot;
            ASSERT_EQ(region.HasNpc(index), here) << index;
            ASSERT_TRUE(!here || npc.m_nRegionId == region.Id()) << index;
            // A client-only character may stand in a region without holding a cell, so it counts
            // only if the region says it does.
            if (here && (!npc.m_bClientOnly || region.NpcHoldsCell(index)))
                holders[npc.m_Place.row * kRegionColumns + npc.m_Place.column]++;
        }
        for (int cell = 0; cell < kRegionCells; cell++)
            counted.push_back(region.GetRef(cell % kRegionColumns, cell / kRegionColumns, MOVE_OBJ_KIND::Npc));
        // The first mismatch ends this check, but not the test that called it.
        ASSERT_TRUE(counted == holders) << "slot " << slot;
    }
}
