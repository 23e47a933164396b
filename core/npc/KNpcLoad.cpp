/*
 * Fills a character from its template or, for the two player rows, from the player base values,
 * and swaps its figure when a mask goes on or off. Load copies the template first and then reads
 * the columns it lacks from the settings table. ReSetRes repeats only the part that concerns
 * looks, so the speeds and life of the wearer stay untouched. Both ways settle the figure kind
 * with ResKindOf, which falls back to a common row.
 */
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/ShowCreatures.h"
#include "core/ports/NpcPicturePort.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"
#include "core/world/KNpcTemplate.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

// Rows of the table of figure kinds that stand in for a template without a kind of its own.
constexpr int kUsualFigureRow = 2, kMaskFigureRow = 4;

// Stands in for the AI mode, the AI parameters and the active radius when their column has no
// value.
constexpr int kMissingAiValue = 12;

std::string ResKindOf(int templateRow, int figureRow) {
    static const std::string kNameColumn = Gbk("人物名称");
    constexpr size_t kLongest = 31;
    const bool inTable = templateRow >= 0 && templateRow < g_NpcSetting.GetHeight();
    // A row outside the table leaves the kind empty, just as an empty cell does, and so leads to
    // the fallback row.
    std::string kind = inTable ? g_NpcSetting.GetString(KNpcTemplate::RowOf(templateRow), "NpcResType") : "";
    if (kind.empty()) kind = g_NpcKindFile.GetString(figureRow, kNameColumn, "enemy003");
    return kind.substr(0, kLongest);
}

// Callers ask this only after row >= 0 has failed, so both player rows have to be negative
// numbers.
bool IsPlayerRow(int row) { return row == kMalePlayerRow || row == kFemalePlayerRow; }

/// What a mask gives to its wearer.
void CopyFrames(KNpc& npc, const KNpcTemplate& from) {
    // Attack and cast frames are left out on purpose of this list's use for masks: a mask leaves
    // the wearer's attack timing alone.
    npc.m_nHeadImage = from.headImage;
    npc.m_nCorpseIndex = from.corpseIndex;
    npc.m_nStandFrames = from.standFrames;
    npc.m_nStandFrames1 = from.standFrames1;
    npc.m_nWalkFrames = from.walkFrames;
    npc.m_nRunFrames = from.runFrames;
    npc.m_nHurtFrames = from.hurtFrames;
    npc.m_nDeathFrames = from.deathFrames;
}

/// The columns that KNpcTemplate does not keep.
void ReadFurtherColumns(KNpc& npc) {
    // Uses the row that LoadDataFromTemplate has stored, so it must run after it.
    const int row = KNpcTemplate::RowOf(npc.m_nTemplateRow);
    npc.m_nAIMode = g_NpcSetting.GetInteger(row, "AIMode", kMissingAiValue);
    for (int number = 1; int& parameter : npc.m_nAIParam)
        parameter = g_NpcSetting.GetInteger(row, "AIParam" + std::to_string(number++), kMissingAiValue);
    SetFlyingHeight(npc);

    npc.m_nBaseActiveRadius = g_NpcSetting.GetInteger(row, "ActiveRadius", kMissingAiValue);
    // Replaces the flag copied from the template; a negative number counts as no here.
    npc.m_bClientOnly = g_NpcSetting.GetInteger(row, "ClientOnly") > 0;
    npc.m_nIsRevive = g_NpcSetting.GetInteger(row, "IsRevive");

    // The keys begin with the number of the current map: map 53 reads 53_IsScript and 53_IsCreat.
    const std::string map = std::to_string(SubWorld.m_nMapId);
    npc.m_cMapScriptFlag = g_NpcMapDropRate.GetInteger("List", map + "_IsScript") != 0;
    npc.m_cMapCreateFlag = g_NpcMapDropRate.GetInteger("List", map + "_IsCreat") != 0;
}

void TakePlayerFigure(KNpc& npc) {
    const PlayerBaseValues& base = NpcSet.GetPlayerBaseValues();
    const bool female = npc.m_nTemplateRow == kFemalePlayerRow;
    npc.m_szResKind = female ? "MainLady" : "MainMan";
    // The flag serves as index: 0 for the male figures, 1 for the female ones.
    npc.m_nStandFrames = base.standFrames[female];
    npc.m_nWalkFrames = base.walkFrames[female];
    npc.m_nRunFrames = base.runFrames[female];
    npc.m_nHurtFrames = base.hurtFrames;
}

// Adds attack timing and base speeds to the figure. They are taken only on loading, since ReSetRes
// calls TakePlayerFigure alone.
void TakePlayerValues(KNpc& npc) {
    const PlayerBaseValues& base = NpcSet.GetPlayerBaseValues();
    TakePlayerFigure(npc);
    npc.m_nAttackFrames = base.attackFrames;
    npc.m_nCastFrames = base.castFrames;
    npc.m_nBaseWalkSpeed = base.walkSpeed;
    npc.m_nBaseRunSpeed = base.runSpeed;
}

}  // namespace

void KNpc::Load(int row, int level) {
    // The path finder, the golden variant and the skill list each keep the index of their
    // character, so a reused slot has to tell them anew.
    m_PathFinder.Init(m_nPoolIndex);
    m_Gold.Init(m_nPoolIndex);
    m_SkillList.m_nNpcIndex = m_nPoolIndex;
    m_nTemplateRow = row;
    m_nLevel = std::max(level, 1);

    if (row >= 0) {
        LoadDataFromTemplate(NpcSet.GetTemplate(row, m_nLevel));
        m_szResKind = ResKindOf(row, kUsualFigureRow);
        ReadFurtherColumns(*this);
    } else if (IsPlayerRow(row)) {
        m_cSex = row == kFemalePlayerRow;
        TakePlayerValues(*this);
    }
    RestoreCurrentCamp();
}

// Without a template nothing is changed, and the row and level set by Load remain.
void KNpc::LoadDataFromTemplate(const KNpcTemplate* from) {
    if (!from) return;
    m_szName = from->name;
    m_cKind = from->kind;
    m_cCamp = from->camp;
    m_cSeries = static_cast<uint8_t>(from->series);
    m_nLevel = std::max(from->level, 1);
    m_nTemplateRow = from->templateId;
    m_bClientOnly = from->clientOnly != 0;
    m_InfoStrings[NpcInfo::ActionScript] = from->actionScript;

    CopyFrames(*this, *from);
    m_nHelmType = from->helmType;
    m_nArmorType = from->armorType;
    m_nWeaponType = from->weaponType;
    m_nStature = from->stature;
    m_nHorseType = from->horseType;
    m_bRideHorse = from->rideHorse != 0;
    // The template's attack and cast speeds are used as frame counts.
    m_nAttackFrames = from->attackSpeed;
    m_nCastFrames = from->castSpeed;

    m_nBaseLifeMax = from->life;
    m_nBaseWalkSpeed = from->walkSpeed;
    m_nBaseRunSpeed = from->runSpeed;
    RestoreNpcBaseInfo();
}

void KNpc::GetFrameCopyFromTemplate(int row, int level) {
    if (row < 0 || level < 1) return;
    if (const KNpcTemplate* from = NpcSet.GetTemplate(row, level)) CopyFrames(*this, *from);
}

void KNpc::ReSetRes(bool ownLook) {
    // The own look comes from the character's own row, the other one from the row of the applied
    // mask, read at the wearer's level.
    const int row = ownLook ? m_nTemplateRow : m_nAppliedMask;
    // Cleared first, so a row of neither sort does not keep the former kind.
    m_szResKind.clear();
    if (row >= 0) {
        GetFrameCopyFromTemplate(row, m_nLevel);
        m_szResKind = ResKindOf(row, ownLook ? kUsualFigureRow : kMaskFigureRow);
    } else if (IsPlayerRow(row)) {
        TakePlayerFigure(*this);
    }

    RemoveRes();
    // Hands m_szResKind to the picture, which is why the kind is settled above.
    InitRes();
    if (ownLook) ShowBody();
    g_pNpcPicture->setBuWeiHide(m_nPoolIndex, ownLook);
}
