// What tooltips say about a skill's level.

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/CXmlStream.h"
#include "base/text/CoreStrings.h"
#include "base/text/CutUtf8.h"
#include "base/text/Translate.h"
#include "core/item/KMagicDesc.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/CoreTables.h"

#include <algorithm>

namespace {

constexpr const char* kCostKeys[] = {"CLIENT_UI_SK_COST_NEILI", "CLIENT_UI_SK_COST_TILI", "CLIENT_UI_SK_COST_LIFE"};
constexpr const char* kEventKeys[] = {"CLIENT_UI_SK_TWO", "CLIENT_UI_SK_THREE", "CLIENT_UI_SK_FOUR",
                                      "CLIENT_UI_SK_ONE"};
constexpr size_t kLongestJoinedText = 639;
constexpr int kMostEventSkills = 64;  // a web of skills that name each other has more paths than anyone could read

std::string UiText(const char* key) { return CXmlStream::GetStringByKeyFromFile(language_mobile, key); }

bool ShowsAddition(const KMagicAttrib& enhancement) {
    const KSkill* enhanced = g_SkillManager.GetTableSkill(enhancement.value1, 1);
    return enhancement.value3 && enhanced && enhanced->Data().ShowAddition && !enhanced->GetSkillName().empty();
}

class Description {
public:
    explicit Description(std::string& text) : m_text(text) {}

    void AddLevel(const SkillData& skill, bool full) {
        const auto pool = static_cast<size_t>(skill.SkillCostType);
        if (skill.CostValue && pool < std::size(kCostKeys)) AddFigure(kCostKeys[pool], skill.CostValue);
        if (full && skill.AttackRadius) AddFigure("CLIENT_UI_SK_ATTACKRAND", skill.AttackRadius);
        for (const KMagicAttrib& attrib : skill.m_DamageAttribs) {
            if (attrib.attribId != MagicAttribId::seriesdamage_p)
                AddAttrib(attrib);
            else if (full)
                PutInFront(attrib);
        }
        m_text += '\n';
        for (const KMagicAttrib& attrib : skill.m_ImmediateAttribs)
            if (!IsSkillDamageAttrib(attrib.attribId) || ShowsAddition(attrib)) AddAttrib(attrib);
        for (const KMagicAttrib& attrib : skill.m_StateAttribs) AddState(attrib);
        AddEventSkills(skill);
    }

private:
    void AddFigure(const char* key, int value) { m_text += FormatText("%s%d\n", UiText(key), value); }

    void AddAttrib(const KMagicAttrib& attrib) {
        const std::string line = g_MagicDesc.GetDesc(attrib);
        if (!line.empty()) m_text += line + '\n';
    }

    void PutInFront(const KMagicAttrib& attrib) {
        const std::string line = g_MagicDesc.GetDesc(attrib);
        if (!line.empty()) m_text = CutUtf8(line + '\n' + m_text, kLongestJoinedText);
    }

    void AddState(KMagicAttrib attrib) {
        if (attrib.attribId == MagicAttribId::skill_appendskill)
            attrib.value3 = OwnNpc() ? OwnNpc()->m_SkillList.GetLevel(attrib.value1) : 0;
        AddAttrib(attrib);
    }

    void AddEventSkills(const SkillData& skill) {
        m_open.push_back(skill.SkillId);
        size_t line = 0;
        for (const KMagicAttrib& attrib : skill.m_ImmediateAttribs) {
            if (!IsSkillEventAttrib(attrib.attribId) || !attrib.value1) continue;
            const KSkill* event = g_SkillManager.GetTableSkill(attrib.value3, skill.EventSkillLevel);
            if (!event || std::ranges::count(m_open, attrib.value3) || m_eventSkills++ >= kMostEventSkills) continue;
            AddHeading(kEventKeys[std::min(line++, std::size(kEventKeys) - 1)], event->Data());
            AddLevel(event->Data(), false);
        }
        m_open.pop_back();
    }

    void AddHeading(const char* key, const SkillData& skill) {
        const std::string level = FormatText("<color=blue>[%s %d]<color>", strCoreInfo["Label_Level"], skill.Level);
        m_text += FormatText("\n<color=blue>%s<color> <color=yellow>%s<color>%s\n", UiText(key),
                             translate(skill.SkillName), translate(level));
    }

    std::string& m_text;
    std::vector<int> m_open;  // the skills inside whose descriptions we are
    int m_eventSkills = 0;
};

}  // namespace

void KSkill::GetDescAboutLevel(std::string& text, bool full) const { Description(text).AddLevel(m_data, full); }

std::string KSkill::GetWeaponLimitDescription() const {
    if (m_data.EqtLimit == kAnyWeapon) return {};
    return g_GameSetTing.GetString("WeaponLimit",
                                   m_data.EqtLimit == kBareHand ? "F2" : std::to_string(m_data.EqtLimit));
}
