#include "sample/server/game/GameTables.h"

#include "base/data/KIniFile.h"
#include "sample/server/game/Table.h"

#include <algorithm>
#include <stdexcept>

namespace practice {

static KIniFile ReadSettings(const std::string& world, const std::string& path) {
    KIniFile settings;
    settings.LoadText(ReadWorldFile(world, path));
    return settings;
}

// --- Figures --------------------------------------------------------------------------------------------------------

static Figure ReadFigure(Table::Row row, const Table& monsters, const Table& goldenTypes) {
    Figure figure{
        .key = row.Text("NpcResType"),
        .name = row.Text("Name"),
        .templateId = row.Index(),
        .kind = static_cast<BeingKind>(row.Number("Kind")),
        .camp = static_cast<uint8_t>(row.Number("Camp")),
        .series = static_cast<uint8_t>(row.Number("Series")),
        .gait = {row.Number("WalkSpeed"), row.Number("RunSpeed"), row.Number("AttackSpeed"), row.Number("CastSpeed"),
                 row.Number("HurtFrame")},
        .skill = row.Number("Skill"),
    };
    for (const Table::Row monster : monsters) {
        if (monster.Text("Monster") != figure.key) continue;
        figure.level = monster.Number("Level", 1);
        figure.goldenType = monster.Number("GoldenType");
        figure.experience = monster.Number("Experience");
        figure.notices = monster.Number("Notices");
    }

    // As the client's level script has it: the client is told shares of a life that it works out itself.
    const int level = figure.level;
    figure.life =
        row.Number("LifeParam1") + row.Number("LifeParam2") * level + row.Number("LifeParam3") * level * level;
    if (figure.goldenType) {
        figure.life *= goldenTypes[figure.goldenType - 1].Number("Life", 1);
        figure.experience *= goldenTypes[figure.goldenType - 1].Number("Exp", 1);
    }
    figure.life = std::max(figure.life, 1);
    return figure;
}

const Figure& GameTables::FigureOf(std::string_view key) const {
    const auto found = std::ranges::find(figures, key, &Figure::key);
    if (found == figures.end()) throw std::invalid_argument("there is no figure " + std::string(key));
    return *found;
}

// --- Skills ---------------------------------------------------------------------------------------------------------

static Skill::Form FormOf(Table::Row row) {
    enum { kMeleeStyle = 1, kPassiveStyle = 3, kJump = 9, kJumpAttack = 10, kManyAttack = 12 };
    if (row.Number("IsAura")) return Skill::Form::Aura;
    if (row.Number("SkillStyle") == kPassiveStyle) return Skill::Form::Passive;
    switch (row.Number("SkillStyle") == kMeleeStyle ? row.Number("MisslesForm") : 0) {
        case kJump: return Skill::Form::Jump;
        case kJumpAttack: return Skill::Form::JumpAttack;
        case kManyAttack: return Skill::Form::ManyAttack;
        default: return Skill::Form::Plain;
    }
}

static Skill ReadSkill(Table::Row row) {
    const Skill::Form form = FormOf(row);
    return {.id = row.Number("SkillId"),
            .mostLevel = row.Number("MaxLevel", 1),
            .form = form,
            .isPhysical = row.Number("IsPhysical", row.Number("ThiefPercent")) != 0,
            .reach = row.Number("AttackRadius"),
            .pool = static_cast<Skill::Pool>(row.Number("SkillCostType")),
            .cost = row.Number("Cost"),
            .blows = form == Skill::Form::ManyAttack ? row.Number("ChildSkillNum", 1) : 1,
            .blowTime = row.Number("WaitTime"),
            .graphic = static_cast<uint8_t>(row.Number("StateSpecialId"))};
}

static void ReadDamage(Table::Row row, Skill& skill) {
    static const std::map<std::string, Effect> kEffects{{"", Effect::None},         {"freeze", Effect::Freeze},
                                                        {"poison", Effect::Poison}, {"stun", Effect::Stun},
                                                        {"shield", Effect::Shield}, {"steal", Effect::Steal}};
    skill.damage = {row.Number("Least"), row.Number("Most")};
    skill.perLevel = row.Number("PerLevel");
    skill.weaponPercent = row.Number("Weapon");
    skill.radius = row.Number("Radius");
    skill.isAroundCaster = row.Text("Around") == "caster";
    skill.heavyChance = row.Number("Heavy");
    skill.knockBack = row.Number("KnockBack");
    skill.effect = kEffects.at(row.Text("Effect"));
    skill.effectChance = row.Number("Chance", 100);
    skill.effectTime = row.Number("Steps");
    skill.effectValue = row.Number("Value");
    skill.effectAttribute = row.Number("Attribute");
}

// --- Players --------------------------------------------------------------------------------------------------------

static Gait ReadPlayerGait(const KIniFile& values) {
    const auto read = [&](const char* key) { return values.GetInteger("Common", key, 0); };
    return {read("WalkSpeed"), read("RunSpeed"), read("AttackFrame"), read("CastFrame"), read("HurtFrame")};
}

static Growth ReadGrowth(Table::Row row, const KIniFile& attributes) {
    const auto read = [&](const char* key) { return attributes.GetInteger(row.Text("Series"), key, 0); };
    return {read("Strength"),          read("Dexterity"),  read("Vitality"),   read("Engergy"),
            row.Number("StaminaBase"), row.Number("Life"), row.Number("Mana"), row.Number("Stamina")};
}

GameTables::GameTables(const std::string& world) {
    const Table monsters(world, "server/monsters.txt"), goldenTypes(world, "server/settings/npc/npcgoldtemplate.txt");
    for (const Table::Row row : Table(world, "server/settings/npcs.txt"))
        figures.push_back(ReadFigure(row, monsters, goldenTypes));

    for (const char* path : {"server/settings/skills.txt", "server/settings/thiefskill.txt"})
        for (const Table::Row row : Table(world, path))
            if (const int id = row.Number("SkillId")) skills[id] = ReadSkill(row);
    for (const Table::Row row : Table(world, "server/damage.txt")) ReadDamage(row, skills.at(row.Number("Skill")));

    const std::string players = "server/settings/npc/player/";
    playerGait = ReadPlayerGait(ReadSettings(world, players + "basevalue.ini"));
    const KIniFile attributes = ReadSettings(world, players + "newplayerbaseattribute.ini");
    const Table perLevel(world, players + "level_add.txt");
    for (int series = 0; Growth & each : growth) each = ReadGrowth(perLevel[series++], attributes);
    for (const Table::Row row : Table(world, players + "level_exp.txt")) experience.push_back(row.Number("Exp"));
}

}  // namespace practice
