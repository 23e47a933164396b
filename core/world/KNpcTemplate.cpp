/*
 * Builds character templates in two stages and caches them for the character set. InitNpcBaseData
 * reads a row of the character table, and InitNpcLevelData then asks a Lua level script for the
 * life at a given level. KNpcSet::GetTemplate ties them together: it keeps the plain row as level
 * 0 and derives the other levels from a copy of it, so the table row is read in full once per
 * template. Script calls go through Ask, which turns a failure into 0.
 */
#include "core/world/KNpcTemplate.h"

#include "base/script/KLuaScript.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"

bool KNpcTemplate::InitNpcBaseData(int id) {
    // Pairs a column title with the field it fills. The loop below passes the field's present
    // value as the fallback, which is the struct's default because the object has just been reset;
    // a missing WalkFrame thus stays 15.
    static constexpr std::pair<const char*, int KNpcTemplate::*> kColumns[] = {
        {"Series", &KNpcTemplate::series},          {"HeadImage", &KNpcTemplate::headImage},
        {"ClientOnly", &KNpcTemplate::clientOnly},  {"CorpseIdx", &KNpcTemplate::corpseIndex},
        {"DeathFrame", &KNpcTemplate::deathFrames}, {"WalkFrame", &KNpcTemplate::walkFrames},
        {"StandFrame", &KNpcTemplate::standFrames}, {"StandFrame1", &KNpcTemplate::standFrames1},
        {"RunFrame", &KNpcTemplate::runFrames},     {"HurtFrame", &KNpcTemplate::hurtFrames},
        {"WalkSpeed", &KNpcTemplate::walkSpeed},    {"AttackSpeed", &KNpcTemplate::attackSpeed},
        {"CastSpeed", &KNpcTemplate::castSpeed},    {"RunSpeed", &KNpcTemplate::runSpeed},
        {"ArmorType", &KNpcTemplate::armorType},    {"HelmType", &KNpcTemplate::helmType},
        {"WeaponType", &KNpcTemplate::weaponType},  {"HorseType", &KNpcTemplate::horseType},
        {"RideHorse", &KNpcTemplate::rideHorse},    {"Stature", &KNpcTemplate::stature},
    };
    if (id < 0) return false;
    *this = {};
    templateId = id;
    const int row = RowOf(id);
    for (const auto& [title, field] : kColumns) this->*field = g_NpcSetting.GetInteger(row, title, this->*field);
    // At most 31 bytes of the name are kept; shorter names pass whole.
    name = g_NpcSetting.GetString(row, "Name").substr(0, 31);
    kind = static_cast<NPCKIND>(g_NpcSetting.GetInteger(row, "Kind"));
    camp = static_cast<NpcCamp>(g_NpcSetting.GetInteger(row, "Camp"));
    actionScript = g_NpcSetting.GetString(row, "ActionScript");
    levelScript = g_NpcSetting.GetString(row, "LevelScript");
    return true;
}

// Expects an object that already holds the base data, since the script is given its series. The
// three life parameters are read afresh from the table row of `id`.
bool KNpcTemplate::InitNpcLevelData(int id, KLuaScript* script, int newLevel) {
    if (!script || id < 0 || newLevel < 1) return false;
    templateId = id;
    level = newLevel;
    const auto parameter = [&](const char* title) { return g_NpcSetting.GetDouble(RowOf(id), title); };
    life = GetNpcKeyDataFromScript(script, "Life", level, parameter("LifeParam1"), parameter("LifeParam2"),
                                   parameter("LifeParam3"), series);
    // Catches a failed script call too, which answers 0: the life then becomes the default of 100.
    if (life < 1) life = KNpcTemplate{}.life;
    return true;
}

// Calls a script function that returns one number. The answer starts at 0 and stays so when the
// call fails, and SafeCallEnd runs in both cases to close the call. The format needs one letter
// per argument: d for an int, s for a C string, n for a double.
template <class... Arguments>
static int Ask(KLuaScript& script, const char* function, std::string_view format, const Arguments&... arguments) {
    int answer = 0;
    if (script.CallFunction(function, 1, format, arguments...)) script.GetValuesFromStack("d", &answer);
    script.SafeCallEnd(0);
    return answer;
}

int KNpcTemplate::GetNpcKeyDataFromScript(KLuaScript* script, const char* key, int level, double p1, double p2,
                                          double p3, int series) {
    // The script takes the series first, then level and key, unlike this method's own parameters,
    // where the series comes last.
    return script && level >= 1 ? Ask(*script, "GetNpcKeyData", "ddsnnn", series, level, key, p1, p2, p3) : 0;
}

// --- The character set's cache ---------------------------------------------------------------------------------------

static std::unique_ptr<KNpcTemplate> BaseTemplate(int templateId) {
    // The result of InitNpcBaseData can be ignored, because GetTemplate has already refused
    // negative ids.
    auto base = std::make_unique<KNpcTemplate>();
    base->InitNpcBaseData(templateId);
    return base;
}

static std::unique_ptr<KNpcTemplate> AtLevel(const KNpcTemplate& base, int level) {
    // The template's own level script is used if it is named, starts and loads; otherwise the
    // common one steps in. Null comes back when there is neither, or for a level below 1.
    KLuaScript own;
    const bool hasOwn = !base.levelScript.empty() && own.Init() && own.Load(base.levelScript);
    auto levelled = std::make_unique<KNpcTemplate>(base);
    if (!levelled->InitNpcLevelData(base.templateId, hasOwn ? &own : g_pNpcLevelScript.get(), level)) return nullptr;
    return levelled;
}

// The returned pointer stays valid while further templates are added: the map owns them through
// unique_ptr, so a rehash moves the pointers and not the objects.
const KNpcTemplate* KNpcSet::GetTemplate(int templateId, int level) {
    if (templateId < 0 || templateId >= KNpcTemplate::kMaxTemplates || level < 0 || level >= KNpcTemplate::kMaxLevels)
        return nullptr;
    // One that cannot be built is kept as null: a masked character asks in every frame.
    const int key = templateId * KNpcTemplate::kMaxLevels + level;
    // The key is unique because a level stays below kMaxLevels: template 2 at level 5 gives 2 *
    // 300 + 5 = 605, and the largest is 899999.
    if (const auto found = m_templates.find(key); found != m_templates.end()) return found->second.get();
    // For a level above 0 the method calls itself once for level 0, which also caches the base.
    // That call cannot give null, as the range is checked and BaseTemplate returns an object every
    // time.
    auto built = level == 0 ? BaseTemplate(templateId) : AtLevel(*GetTemplate(templateId, 0), level);
    return m_templates.emplace(key, std::move(built)).first->second.get();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KNpcTemplate::GetNpcLevelDataFromScript(KLuaScript* script, const char* key, int level, const std::string& text,
                                            int series) {
    // An empty text is not worth a call and answers 0 at once.
    return script && !text.empty() ? Ask(*script, "GetNpcLevelData", "ddss", series, level, key, text.c_str()) : 0;
}

// Compares names exactly, row by row from row 2, and the first match wins.
int KNpcTemplate::SkillString2Id(std::string_view skillName) {
    const int names = g_OrdinSkillsSetting.FindColumn("SkillName");
    for (int row = 2; row <= g_OrdinSkillsSetting.GetHeight(); row++)
        if (g_OrdinSkillsSetting.GetValue(row, names) == skillName)
            return g_OrdinSkillsSetting.GetInteger(row, "SkillId");
    return 0;
}
