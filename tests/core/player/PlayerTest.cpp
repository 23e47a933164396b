/*
 * Builds a small game world for the player tests and fills it on demand. The constructor hands
 * loose settings files, skill table included, to the rig's game folder, lets the own character
 * enter the world with the given skills learned, and binds `own` to it. The helpers then put
 * players, objects and items into the game's shared sets, and the play functions step the logic so
 * that their effects show.
 */
#include "tests/core/player/PlayerTest.h"

#include "base/text/Literals.h"
#include "core/item/KItemSet.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"

#include <set>

// The table serves no id above its number of rows, so every id up to 60 has one.
static std::string SkillTable(SkillRows rows) {
    // The columns are the union of the titles of all rows, so a title that only one skill uses
    // still gets a place in every row.
    std::set<std::string> titles;
    for (int id = 1; id <= 60; id++) {
        // insert leaves a cell alone that is already there, so these are defaults: a MaxLevel
        // given by the test survives.
        rows[id].insert({{"SkillId", std::to_string(id)},
                         {"SkillStyle", "0"},
                         {"MaxLevel", "20"},
                         {"LvlSetScript", "\\script\\skill.lua"}});
        for (const auto& [title, cell] : rows[id]) titles.insert(title);
    }
    std::string table = "SkillName";
    for (const std::string& title : titles) table += "\t" + title;
    for (auto& [id, cells] : rows) {
        table += "\nskill";
        // A title that this skill lacks yields an empty cell here, which keeps the columns
        // aligned.
        for (const std::string& title : titles) table += "\t" + cells[title];
    }
    return table + "\n";
}

static void AddTables(GameFolder& folder, const SkillRows& skills) {
    folder.AddLoose("settings/skills.txt", SkillTable(skills));
    folder.AddLoose("script/skill.lua", "function GetSkillLevelData(name, data, level) return data end");
    folder.AddLoose(Gbk("settings/武器物理攻击对照表.txt"),
                    "Kind\tType\tSkill\n-1\t0\t53\n0\t0\t1\n0\t1\t7\n1\t0\t2\n");
    folder.AddLoose(
        "settings/npc/player/level_add.txt",
        "Series\tLife\tStamina\tStamina2\tMana\t6\t7\t8\tShare\tFire\tCold\tPoison\tLight\tPhysics\tBase\tBase2\n"
        "metal\t4\t1\t2\t3\t0\t0\t0\t25\t10\t20\t30\t40\t-50\t180\t90\n");
    folder.AddLoose("settings/npc/player/newplayerbaseattribute.ini",
                    "[wood]\nStrength=1\nDexterity=2\nVitality=3\nEngergy=4\nLucky=5\n");
    folder.AddLoose("update10/gamesetting.ini", "[SYSTEM]\nBASE_COLD_RESIST_MAX=75\n");

    std::string objects = "Name\tId\tKind\n";  // the data id is the kind + 1
    for (const char* kind :
         {"MapObj", "Body", "Box", "Item", "Money", "LoopSound", "RandSound", "Light", "Door", "Trap", "Prop"})
        objects += t_sprintf("thing\t0\t%s\n", kind);
    folder.AddLoose("settings/obj/objdata.txt", objects);
}

static std::vector<ServerSays::LearnedSkill> Learned(const SkillRows& skills) {
    std::vector<ServerSays::LearnedSkill> learned;
    for (const auto& [id, cells] : skills) learned.push_back({id});
    return learned;
}

// Members are built in the order of the class, not of this list. `rig` has to stand before `own`,
// which refers to the character whose index EnterWorld returns.
PlayerTest::PlayerTest(const SkillRows& skills)
    : rig([&](GameFolder& folder) { AddTables(folder, skills); }),
      own(Npc[rig.EnterWorld({.money = 1000, .storedMoney = 500}, Learned(skills))]) {}

// Forgets what the arrival left in the rig's records, so that a test sees only what follows.
int PlayerTest::MeetPlayer(uint32_t id, const std::string& name, int dx) {
    const int index = rig.Meet(OtherPlayer(id, name, home.x + dx, home.y));
    rig.Forget();
    return index;
}

int PlayerTest::Drop(ObjKind kind, MapPoint point, int width, int height) {
    // The ids count up from 5001 and are shared with Give, so no two things made by one test get
    // the same one.
    const int object = ObjSet.ClientAdd({.serverId = static_cast<int>(++m_lastId),
                                         .dataId = static_cast<int>(kind) + 1,
                                         .point = point,
                                         .info = {.item = {.width = width, .height = height}}});
    Object_.at(object).m_nLifeTime = 10000;
    return object;
}

int PlayerTest::Give(KItem item, const ItemPos& place) {
    // Raises a missing width or height to 1, so that the item takes up at least one cell.
    item.m_Usable = true;
    item.m_Width = std::max(item.m_Width, 1);
    item.m_Height = std::max(item.m_Height, 1);
    const int index = ItemSet.Add(item);
    // The set's entry counts from here on, so the id goes there and not into the parameter.
    Item[index].m_ID = ++m_lastId;
    EXPECT_TRUE(player.m_ItemList.Add(index, place));
    return index;
}

int PlayerTest::Wield(EquipmentKind kind, int particular, int minDamage, int maxDamage) {
    // Empties the weapon slot first, so that a test can wield one weapon after another.
    player.m_ItemList.Remove(player.m_ItemList.GetEquipment(EquipPart::Weapon));
    KItem weapon;
    weapon.m_DetailType = static_cast<int>(kind);
    weapon.m_ParticularType = particular;
    weapon.m_BaseAttribs[0] = {MagicAttribId::weapondamagemin_v, minDamage};
    weapon.m_BaseAttribs[1] = {MagicAttribId::weapondamagemax_v, maxDamage};
    return Give(weapon, {pos_equip, static_cast<int>(EquipPart::Weapon)});
}

void PlayerTest::FillBag() {
    KItem crate;
    crate.m_Genre = ItemGenre::Quest;
    crate.m_Width = 6;
    crate.m_Height = 10;
    Give(crate, {pos_equiproom});
    rig.Forget();
}

void PlayerTest::Play(int frames) {
    for (int frame = 0; frame < frames; frame++) {
        // Index 0 both starts and ends the walk through the set. The marks are renewed before
        // every step, as one mark at the start would not stand for a server that keeps reporting.
        for (int index = NpcSet.GetNextIdx(0); index; index = NpcSet.GetNextIdx(index)) Npc[index].MarkSynced();
        rig.Step();
    }
}

int PlayerTest::PlayUntil(practice::MessageKind request) {
    // The wire is looked at before each step, so a request that is already there gives 0. Call
    // rig.Forget() first if an earlier one must not count.
    for (int frames = 0; frames < 400; frames++, Play(1))
        if (!rig.Wire(request.id).empty()) return frames;
    return -1;
}
