// Queries about characters, the player and skills.

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/CXmlStream.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/Series.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

namespace GameDataKind {

static const KNpc* CharacterOf(uint32_t id) { return id == 0 ? OwnNpc() : FindNpc(NpcSet.SearchID(id)); }

// Record 0 is nobody: its figures stand in while the player has no character.
static const KNpc& OwnOrNobody() { return Npc[OwnNpcIndex()]; }

// --- Characters ---

KUiRoleBaseData Answer(NpcBaseInfo query) {
    constexpr size_t kLongestRank = 127;
    KUiRoleBaseData data;
    if (query.id == 0) {
        data.faction = ClientPlayer().m_Faction.GetCurFactionNo();
        data.tongNameId = ClientPlayer().m_Tong.GetTongNameID();
    }
    const KNpc* const npc = CharacterOf(query.id);
    if (!npc) return data;

    data.name = npc->m_szName.substr(0, KUiPlayerItem::kLongestName);
    if (npc->m_nRankId != 0) data.rankText = RankText(npc->m_nRankId).substr(0, kLongestRank);
    data.rankingPosition = npc->m_nRankPosition;
    data.pkValue = npc->m_nPKValue;
    data.fortune = npc->m_nFortune;
    data.rebirthCount = npc->m_nRebirthCount;
    data.rebirthFigure = npc->IsPlayer() ? ClientPlayer().m_ReBorn.RoleFigure() : 0;
    return data;
}

bool Answer(NpcGone query) {
    const KNpc* const npc = CharacterOf(query.id);
    return !npc || !npc->IsPlaced();
}

std::vector<KUiPlayerItem> Answer(AroundPlayersForTeamInvite) { return NpcSet.GetAroundPlayerForTeamInvite(); }

// --- The player ---

KUiRoleStatusData Answer(PlayerStatus) {
    const KPlayer& player = ClientPlayer();
    const KNpc& own = OwnOrNobody();
    return {.maxLife = own.m_nCurLifeMax,
            .life = own.m_nCurLife,
            .maxMana = own.m_nCurManaMax,
            .mana = own.m_nCurMana,
            .maxStamina = own.m_nCurStaminaMax,
            .stamina = own.m_nCurStamina,
            .maxGauge = own.m_nCurGaugeMax,
            .experience = player.m_nExp,
            .nextLevelExperience = player.m_nNextLevelExp,
            .runs = player.m_bRun,
            .sits = own.m_nActionState == NpcActionState::Sit,
            .extraGameTime = player.m_dwExtGameTime};
}

static std::string SeriesName(int series) {
    constexpr size_t kLongestName = 31;
    static constexpr const char* kKeys[kSeriesCount] = {"CLIENT_UI_SK_METAL", "CLIENT_UI_SK_MOOD", "CLIENT_UI_SK_WATER",
                                                        "CLIENT_UI_SK_FIRE", "CLIENT_UI_SK_EARTH"};
    if (!IsSeries(series)) return {};
    return CXmlStream::GetStringByKeyFromFile(language_mobile, kKeys[series]).substr(0, kLongestName);
}

// Beyond its maximum a resistance counts for little: 400 points more close the gap to 95 percent.
static std::string ResistanceText(const KNpc& npc, Element element) {
    constexpr int64_t kCeiling = 95, kPointsToCeiling = 400;
    const int resistance = std::max({npc.m_nCurResist[element], npc.m_ResistStack[element].yan, 0});
    const int maximum = npc.m_nCurResistMax[element];
    if (maximum <= 0 || resistance <= maximum) return FormatText("%d%%", resistance);
    return FormatText("%d%%+%d%%", maximum, (kCeiling - maximum) * (resistance - maximum) / kPointsToCeiling);
}

static KUiRoleAttributeData::Attack AttackOf(AttackButton button) {
    const SkillDamage damage = ClientPlayer().GetEchoDamageEx(button);
    return {damage.min, damage.max, damage.attackRating};
}

static int ShownSpeed(int16_t serversWord, int speed) { return serversWord >= 0 ? serversWord : speed; }

static int TaskValueOr(int taskId, int value) {
    const int saved = ClientPlayer().m_Task.GetSaveVal(taskId);
    return saved > 0 ? saved : value;
}

KUiRoleAttributeData Answer(PlayerAttributes) {
    const KPlayer& player = ClientPlayer();
    const KNpc& own = OwnOrNobody();
    return {.money = player.m_ItemList.GetEquipmentMoney(),
            .coins = player.m_ItemList.GetXuAmount(),
            .level = own.m_nLevel,
            .seriesName = SeriesName(own.m_cSeries),
            .attributePoints = UnspentPoints(player.m_nAttributePoints),
            .strength = player.m_CurAttributes.strength,
            .dexterity = player.m_CurAttributes.dexterity,
            .vitality = player.m_CurAttributes.vitality,
            .energy = player.m_CurAttributes.energy,
            .left = AttackOf(AttackButton::Left),
            .right = AttackOf(AttackButton::Right),
            .runSpeed = own.RunPace(),
            .attackSpeed = ShownSpeed(own.m_shAttackSpeedOverride, own.m_nCurAttackSpeed),
            .castSpeed = ShownSpeed(own.m_shCastSpeedOverride, own.m_nCurCastSpeed),
            .resistances = {.physics = ResistanceText(own, kElementPhysics),
                            .cold = ResistanceText(own, kElementCold),
                            .lighting = ResistanceText(own, kElementLighting),
                            .fire = ResistanceText(own, kElementFire),
                            .poison = ResistanceText(own, kElementPoison)},
            .pkValue = player.m_PK.GetPKValue(),
            .repute = TaskValueOr(TaskId::Repute, player.m_Repute.GetReputeValue()),
            .fortune = TaskValueOr(TaskId::Fortune, player.m_FuYuan.GetFuYuanValue()),
            .rebirthCount = player.m_ReBorn.m_nShownValue,
            .rankingPosition = player.m_nRankPosition > 0 ? player.m_nRankPosition : player.m_nRankNumber,
            .enhancedHitRate = own.m_Totals[MagicAttribId::enhancehit_rate],
            .blockRate = own.m_Totals[MagicAttribId::block_rate],
            .rankByte = own.m_nRankByte,
            .honour = player.m_cHonour};
}

int Answer(Money query) {
    const KPlayer& player = ClientPlayer();
    switch (query.currency) {
        case Currency::Bag: return player.m_ItemList.GetEquipmentMoney();
        case Currency::Coins: return player.m_ItemList.GetXuAmount();
        case Currency::Fortune: return player.m_FuYuan.GetFuYuanValue();
        case Currency::Repute: return player.m_Repute.GetReputeValue();
        case Currency::ShopPoints: return player.m_Task.GetSaveVal(TaskId::ShopPoints);
    }
    return 0;
}

int Answer(StorageMoney) { return Answer(Money{Currency::Coins}); }

bool Answer(TradeState query) {
    const KPlayer& player = ClientPlayer();
    switch (query.flag) {
        case TradeFlag::Offering: return player.m_MenuState.m_State == MenuState::TradeOpen;
        case TradeFlag::OwnLock: return player.m_Trade.m_bOwnLocked;
        case TradeFlag::OwnDecision: return player.m_Trade.m_bOwnConfirmed;
        case TradeFlag::PartnerLock: return player.m_Trade.m_bPartnerLocked;
    }
    return false;
}

KUiLeadership Answer(OwnTeamInfo) {
    const KPlayer& player = ClientPlayer();
    return {player.m_nLeadLevel, player.m_nLeadExp, player.m_nNextLeadExp};
}

PKState Answer(NormalPkState) { return ClientPlayer().m_PK.GetNormalPKState(); }

// --- Skills ---

int Answer(RemainingSkillPoints) { return UnspentPoints(ClientPlayer().m_nSkillPoints); }
std::vector<KUiSkillData> Answer(SkillList) { return OwnOrNobody().m_SkillList.GetSkillSortList(); }
std::vector<KUiSkillData> Answer(LeftSkillList) { return OwnOrNobody().m_SkillList.GetLeftSkillSortList(); }
std::vector<KUiSkillData> Answer(RightSkillList) { return OwnOrNobody().m_SkillList.GetRightSkillSortList(); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::vector<KUiPlayerItem> Answer(AroundPlayers) { return NpcSet.GetAroundPlayer(); }

int Answer(SkillLevel query) { return OwnOrNobody().m_SkillList.GetLevel(query.skill); }

}  // namespace GameDataKind
