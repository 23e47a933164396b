/*
 * Builds the text of a skill's description as a list of coloured blocks. DescribeSkill looks up
 * the skill and its table row, then lets one helper after another write a block: name, category,
 * figures, effects, limits and the next level. A helper with nothing to say returns an empty
 * string, and that block is dropped. Words come from the language's dictionary through Word, while
 * names and descriptions from the game's data go through translate.
 */
#include "ui/role/SkillTexts.h"

#include "base/ClientState.h"
#include "base/data/KIniFile.h"
#include "base/text/CXmlStream.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace TextColor;

std::string Word(const char* key) { return translate2(CXmlStream::GetStringByKeyFromFile(language_mobile, key)); }

namespace {

constexpr engine::Color kLimitColor{100, 100, 255};

std::string Name(const ISkill& skill, const KSkill* row) {
    // Indexed by the Series of the table row, so the order matters: 3 appends the word for fire in
    // brackets.
    constexpr const char* kElements[] = {"CLIENT_UI_SK_METAL", "CLIENT_UI_SK_MOOD", "CLIENT_UI_SK_WATER",
                                         "CLIENT_UI_SK_FIRE", "CLIENT_UI_SK_EARTH"};
    const std::string name = translate(skill.GetSkillName());
    // A skill without a table row gets -1 and is shown by its bare name.
    const int series = row ? row->Data().Series : -1;
    return series >= 0 && series < std::ssize(kElements) ? name + '(' + Word(kElements[series]) + ')' : name;
}

std::string Category(const ISkill& skill) {
    constexpr size_t kLongest = 125;
    // Styles outside this range have no category line at all, unlike a category of 1 or less,
    // which gets the word for none.
    if (skill.GetSkillStyle() < SkillStyle::Missles || skill.GetSkillStyle() > SkillStyle::Passive) return {};
    const int category = skill.Data().Attrib;
    if (category <= 1) return Word("CLIENT_UI_SK_NULL") + '\n';
    const std::string name = g_GameSetTing.GetString("SkillAttrib", std::to_string(category), "-null data-");
    // The limit counts bytes of the raw name, before translation.
    return translate(name.substr(0, kLongest)) + '\n';
}

int ExperiencePercent(const SkillData& data) {
    // Dividing the total first gives the size of one percent: with 5000 to gain it is 50, so 1250
    // gained shows 25. A total under 100 would make it 0, and the check below then avoids dividing
    // by zero.
    const int hundredth = data.SkillExp / 100;
    return hundredth > 0 && OwnNpc() ? OwnNpc()->m_SkillList.GetCurSkillExp(data.SkillId) / hundredth : 0;
}

std::string Figures(const SkillReference& skill, const SkillData& data, bool withExperience, SkillTextForm form) {
    std::string text, enhancement, experience;
    if (!skill.IsShortcut()) {
        text = Word("CLIENT_UI_SK_LEVEL") + std::to_string(skill.level);
        // Level 12 with 2 added points reads "12(10+2)", and so it does with -2.
        if (skill.addedPoints) text += FormatText("(%d+%d)", skill.OwnLevels(), skill.AddedLevels());
        text += '\n';
    }
    if (skill.enhancement) enhancement = FormatText("%s%d%%\n", Word("CLIENT_UI_SK_ENC"), skill.enhancement);
    if (withExperience && data.IsExpSkill)
        experience = FormatText("%s%d%%\n", Word("CLIENT_UI_SK_EXP"), ExperiencePercent(data));
    // The two forms differ in order as well: here the enhancement precedes the experience, below
    // it follows.
    if (form == SkillTextForm::Edition) return text + enhancement + experience;

    if (data.IsUseAR) text += Word("CLIENT_UI_SK_NEED") + '\n';
    return text + experience + enhancement + FormatText("%s%d%%\n", Word("CLIENT_UI_SK_HURT"), data.DoHurt);
}

std::string Effects(const KSkill& skill) {
    std::string text;
    skill.GetDescAboutLevel(text, true);
    return translate(text);
}

std::string Limits(const KSkill& skill) {
    const std::string weapon = skill.GetWeaponLimitDescription();
    std::string text = weapon.empty() ? "" : Word("CLIENT_UI_SK_LIMIT") + translate(weapon);
    const HorseLimit horse = skill.GetHorseLimited();
    if (horse != HorseLimit::OnFoot && horse != HorseLimit::Mounted) return text;
    // The line break is needed only between two limits; a horse limit alone starts the block.
    if (!text.empty()) text += '\n';
    return text + Word(horse == HorseLimit::OnFoot ? "CLIENT_UI_SK_NOHORSE" : "CLIENT_UI_SK_HORSE");
}

}  // namespace

std::vector<SkillTextBlock> DescribeSkill(const SkillReference& shown, bool withExperience, SkillTextForm form) {
    // An unlearned skill is looked up at level 1, because its name and figures still have to come
    // from somewhere, while level stays 0 for the decisions below.
    const int level = std::max(shown.level, 0), described = std::max(level, 1);
    const ISkill* const skill = IsSkillId(shown.id) ? g_SkillManager.GetSkill(shown.id, described) : nullptr;
    if (!skill) return {};
    const KSkill* const row = g_SkillManager.GetTableSkill(shown.id, described);  // the steal skill has none

    std::vector<SkillTextBlock> blocks;
    const auto add = [&blocks](std::string text, engine::Color color) {
        // Keeps the promise that no block is empty.
        if (!text.empty()) blocks.push_back({std::move(text), color});
    };
    add(Name(*skill, row), kYellow);
    add(translate(skill->Data().SkillDesc) + '\n', kWhite);
    add(Category(*skill), kYellow);
    add(Figures(shown, skill->Data(), withExperience, form), kGreen);
    // Everything below reads the table row, so without one the description ends with the figures.
    if (!row) return blocks;

    if (level > 0) {
        add(Effects(*row), kWhite);
        add(translate(row->Data().LevelDesc), kWhite);
    }
    add(Limits(*row), kLimitColor);
    // For an unlearned skill this is level 1, shown as the next level, since its current effects
    // were left out above. No row at level + 1 means no such block.
    if (const KSkill* const next = shown.IsShortcut() ? nullptr : g_SkillManager.GetTableSkill(shown.id, level + 1)) {
        add(Word("CLIENT_UI_SK_NEXTLEVEL") + "\n\n" + Effects(*next), kRed);
        add(translate(next->Data().LevelDesc), kRed);
    }
    return blocks;
}
