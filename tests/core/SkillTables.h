#pragma once

#include "tests/base/GameFolder.h"

#include <map>
#include <string>

/// Small skill and missile tables, and their level script, for a CoreRig:
///
///     CoreRig rig(SkillTables::Usual());
///     CoreRig rig(SkillTables().Skill(10, {{"CostValue", 5}}).Level(10, "lifemax_v", "level * 100 .. ',-1'"));
///
/// A skill or missile that is named again keeps the cells that it had.
class SkillTables {
public:
    struct Cell : std::string {
        using std::string::string;
        Cell(std::string text) : std::string(std::move(text)) {}
        Cell(int number) : std::string(std::to_string(number)) {}
    };
    using Row = std::map<std::string, Cell>;  ///< by title; what is left out is an empty cell

    // What Usual() has besides the plain attacks 1, 2 and 53, which reach 100 pixels.
    static constexpr int kFireball = 10;  ///< one missile, 16 pixels a frame; reach 300, 10 mana, cool-down 36
    static constexpr int kVigour = 11;    ///< passive: 100 more life a level
    static constexpr int kAura = 12;
    static constexpr int kBlessing = 13;  ///< on oneself
    /// With a table of weapon skills too: 53 for bare hands, 1 for melee and 2 for range weapons.
    static SkillTables Usual();

    SkillTables& Skill(int id, const Row& = {});  ///< of style 0 unless the row says otherwise
    SkillTables& Missle(int id, const Row& = {});
    /// A level setting of a skill: an attribute and a Lua expression of up to 63 characters, which may use `level`.
    SkillTables& Level(int skill, const std::string& attribute, const std::string& expression);
    SkillTables& Thief(const Row& = {});                                   ///< the steal skill, 400
    SkillTables& File(const std::string& name, const std::string& bytes);  ///< any other

    void operator()(GameFolder&) const;  ///< the skill table gets as many rows as its highest id needs to be served

private:
    std::map<int, Row> m_skills, m_missles;
    std::map<std::string, std::string> m_files;
    int m_highestId = 0;
};
