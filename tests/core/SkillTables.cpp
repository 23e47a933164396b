/*
 * Gathers rows of skills and missiles in maps and, when called with a game folder, writes them
 * there as tab-separated tables, beside a Lua script that evaluates the level expressions. The
 * setters merge into what is there and return the object, so that calls chain. The highest skill
 * id they have met sets the least height of the skill table.
 */
#include "tests/core/SkillTables.h"

#include "base/text/Literals.h"

#include <algorithm>
#include <set>

using Row = SkillTables::Row;

static void Overlay(Row& row, const Row& cells) {
    // A new cell replaces the old one of its title; the other cells of the row stay.
    for (const auto& [title, cell] : cells) row.insert_or_assign(title, cell);
}

// A column is found by the beginning of its title. So the titles are sorted, and those that begin others are always there.
static std::string TableText(const std::map<int, Row>& rows, int leastHeight = 0) {
    std::set<std::string> titles{"Cost", "FlyEvent", "MslsGenerate", "TargetMovie", "TimePerCast"};
    for (const auto& [id, row] : rows)
        for (const auto& [title, cell] : row) titles.insert(title);

    std::string text = "Note";
    for (const std::string& title : titles) text += '\t' + title;
    for (const auto& [id, row] : rows) {
        text += "\n-";
        // A cell that the row lacks is still written, as an empty one, or the later cells would
        // slip into the wrong columns.
        for (const std::string& title : titles) text += '\t' + (row.contains(title) ? row.at(title) : "");
    }
    // The title line counts as one. `Usual` has 7 skills and the highest id 53, so the height
    // starts at 8 and 45 filler rows bring the table to 53 lines.
    for (int height = static_cast<int>(rows.size()) + 1; height < leastHeight; height++) text += "\n-";
    return text + '\n';
}

SkillTables SkillTables::Usual() {
    const Row attack{{"TargetEnemy", 1},   {"MisslesForm", 1}, {"BaseSkill", 1}, {"ChildSkillId", 1},
                     {"ChildSkillNum", 1}, {"CharAnimId", 11}, {"Attrib", 2}};
    SkillTables tables;
    tables.Missle(1, {{"MoveKind", 1}, {"Speed", 16}, {"LifeTime", 20}, {"MissleHeight", 10}});
    tables.Missle(1, {{"CollidRange", 1}, {"DmgRange", 1}, {"ColVanish", 1}, {"AnimFile2", "ball.spr"}});
    for (const int id : {1, 2, 53})
        tables.Skill(id, attack).Skill(id, {{"SkillName", "blow"}, {"IsPhysical", 1}, {"AttackRadius", 100}});
    tables.Skill(kFireball, attack);
    tables.Skill(kFireball, {{"SkillName", "fireball"}, {"AttackRadius", 300}, {"CostValue", 10}, {"TimePerCast", 36}});
    // At level 3 this gives 30,0,60.
    tables.Level(kFireball, "firedamage_v", "level * 10 .. ',0,' .. level * 20");
    tables.Skill(kVigour, {{"SkillName", "vigour"}, {"SkillStyle", 3}, {"Attrib", 2}});
    tables.Level(kVigour, "lifemax_v", "level * 100 .. ',-1'");
    tables.Skill(kAura, {{"SkillName", "aura"}, {"SkillStyle", 2}, {"IsAura", 1}, {"Attrib", 2}});
    tables.Skill(kBlessing, {{"SkillName", "blessing"}, {"SkillStyle", 2}, {"TargetSelf", 1}, {"Attrib", 2}});
    return tables.File(Gbk("settings/武器物理攻击对照表.txt"), "Kind\tType\tSkill\n-1\t0\t53\n0\t0\t1\n1\t0\t2\n");
}

SkillTables& SkillTables::Skill(int id, const Row& cells) {
    // The starting cells go only into a new row, so a later call does not set the style back to 0.
    Overlay(m_skills.try_emplace(id, Row{{"SkillId", id}, {"SkillStyle", 0}}).first->second, cells);
    m_highestId = std::max(m_highestId, id);
    return *this;
}

SkillTables& SkillTables::Missle(int id, const Row& cells) {
    Overlay(m_missles.try_emplace(id, Row{{"MissleId", id}}).first->second, cells);
    return *this;
}

SkillTables& SkillTables::Level(int skill, const std::string& attribute, const std::string& expression) {
    // The settings of a skill are numbered from 1, so a second call fills LvlSetting2 and
    // LvlData2.
    int free = 1;
    while (Skill(skill).m_skills[skill].contains("LvlSetting" + std::to_string(free))) free++;
    return Skill(skill, {{"LvlSetScript", "\\script\\skill\\levels.lua"},
                         {"LvlSetting" + std::to_string(free), attribute},
                         {"LvlData" + std::to_string(free), expression}});
}

SkillTables& SkillTables::Thief(const Row& cells) {
    // The skill table then gets at least 400 lines, though no skill row is added here.
    m_highestId = std::max(m_highestId, 400);
    // Unlike `Skill`, a second call replaces the whole table. The key 0 is not written.
    return File("settings/thiefskill.txt", TableText({{0, cells}}));
}

SkillTables& SkillTables::File(const std::string& name, const std::string& bytes) {
    m_files[name] = bytes;
    return *this;
}

void SkillTables::operator()(GameFolder& folder) const {
    folder.AddLoose("settings/skills.txt", TableText(m_skills, m_highestId));
    folder.AddLoose("settings/missles.txt", TableText(m_missles));
    // `level` has to be a global: the chunk that dostring runs cannot see the locals of the
    // function.
    folder.AddLoose("script/skill/levels.lua",
                    "function GetSkillLevelData(name, data, at) level = at return dostring('return ' .. data) end");
    for (const auto& [name, bytes] : m_files) folder.AddLoose(name, bytes);
}
