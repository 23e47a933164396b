// Nothing calls these yet.

// A character that grows by the client's own rules. In a game with a server it is the server that does all this.

#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/shell/CoreTables.h"
#include "core/shell/Series.h"

bool KPlayer::NewPlayerGetBaseAttribute(int series) {
    KNpc* const own = Character();
    // The series is checked before it serves as an index into the table of new players, and
    // nothing has been changed when this returns false.
    if (!own || !IsSeries(series)) return false;
    own->SetSeries(series);
    // Both sets start out equal, as no bonus has been applied yet.
    m_BaseAttributes = m_CurAttributes = PlayerSet.m_NewPlayerAttribute.m_BySeries[series];
    m_nExpBonus = 0;
    m_Faction.SetSeries(series);
    return true;
}

void KPlayer::AddBaseLucky(int change) {
    m_BaseAttributes.luck = WrapAdd(m_BaseAttributes.luck, change);
    CalcCurLucky();
}

void KPlayer::DirectAddExp(int exp) {
    const KNpc* const own = Character();
    if (!own || own->m_nLevel >= KLevelAdd::kMaxLevel) return;
    // Two limits hold: the fixed one above and the configured one here, so the lower decides. This
    // only adds experience and does not raise the level.
    if (own->m_nLevel < g_GameSetTing.GetInteger("ServerConfig", "PlayerMaxLevel", 1000)) m_nExp = WrapAdd(m_nExp, exp);
}

void KPlayer::AddLeadExp(int exp) {
    const KNpc* const own = Character();
    if (!own || own->IsDead() || m_nLeadLevel >= KTeamLeadExp::kMaxLevel) return;
    m_nLeadExp = WrapAdd(m_nLeadExp, exp);
    // SetLeadExp is called only once the total reaches what the current level needs, and it
    // receives the whole total.
    if (m_nLeadExp >= PlayerSet.m_LeadExp.GetLevelExp(m_nLeadLevel)) SetLeadExp(m_nLeadExp, m_nLeadLevel);
}

void KPlayer::LevelUp() {
    constexpr int kAttributePointsPerLevel = 5, kSkillPointsPerLevel = 1;
    KNpc* const own = Character();
    if (!own) return;
    // Experience is emptied before the limit is tested, so it is lost at the highest level too,
    // and no surplus carries over to the next level.
    m_nExp = 0;
    if (own->m_nLevel >= KLevelAdd::kMaxLevel) return;

    // The level has to rise first, because the experience for the next level and the resistances
    // in RefreshAfterLevelUp are looked up with it.
    own->m_nLevel++;
    m_nNextLevelExp = PlayerSet.m_LevelAdd.GetLevelExp(own->m_nLevel);
    m_nAttributePoints = WrapAdd(m_nAttributePoints, kAttributePointsPerLevel);
    m_nSkillPoints = WrapAdd(m_nSkillPoints, kSkillPointsPerLevel);
    LevelAddBaseLifeMax();
    LevelAddBaseStaminaMax();
    LevelAddBaseManaMax();
    // Comes last because it refills life, stamina and mana, which should follow the raised base
    // maxima.
    RefreshAfterLevelUp();
}

void KPlayer::LevelAddBaseLifeMax() {
    if (KNpc* const own = Character()) own->AddBaseLifeMax(PlayerSet.m_LevelAdd.GetLifePerLevel(own->m_cSeries));
}

void KPlayer::LevelAddBaseStaminaMax() {
    if (KNpc* const own = Character()) own->AddBaseStaminaMax(PlayerSet.m_LevelAdd.GetStaminaPerLevel(own->m_cSeries));
}

void KPlayer::LevelAddBaseManaMax() {
    if (KNpc* const own = Character()) own->AddBaseManaMax(PlayerSet.m_LevelAdd.GetManaPerLevel(own->m_cSeries));
}

void KPlayer::ChangePlayerCamp(int camp) {
    KNpc* const own = Character();
    // The number is tested before the cast, so one outside the camps is ignored instead of
    // becoming a camp that does not exist.
    if (own && camp >= 0 && camp <= static_cast<int>(NpcCamp::Last)) own->SetCamp(static_cast<NpcCamp>(camp));
}
