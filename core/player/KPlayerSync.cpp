// The server's word on the player's own values.

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/file/Path.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/Wrapping.h"
#include "core/bridge/PendingState.h"
#include "core/changes/CoreDataChanged.h"
#include "core/npc/KNpc.h"
#include "core/npc/ai/Pursuit.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/player/KTeam.h"
#include "core/player/ZqExperienceText.h"
#include "core/ports/SoundPort.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

#include <utility>

namespace {

struct BaseMaxima {
    int life, stamina, mana;

    // Initialisers in braces are evaluated from left to right, unlike the arguments of a function,
    // so the reads follow the message: life, stamina, mana.
    static BaseMaxima Read(PacketReader& in) { return {in.i32(), in.i32(), in.i32()}; }
    void GiveTo(KNpc& npc) const {
        npc.m_nBaseLifeMax = life;
        npc.m_nBaseStaminaMax = stamina;
        npc.m_nBaseManaMax = mana;
    }
};

/// The message SyncCurPlayer.
struct FullSync {
    uint32_t id;
    uint8_t level, sex, series;
    BaseMaxima maxima;
    int attributePoints, skillPoints;
    PlayerAttributes attributes;
    int exp, leadExp;
    KPlayerFaction faction;
    int rankNumber;
    int money, storedMoney;

    // The fields must stay in the order of the message, as each read goes on where the last one
    // ended, unless at() names a new offset. The id fills bytes 1 to 4, so level is byte 5 and sex
    // byte 6; series then jumps to byte 8.
    static FullSync Read(PacketReader& in) {
        return {
            .id = in.at(1).u32(),
            .level = in.u8(),
            .sex = in.u8(),
            .series = in.at(8).u8(),
            .maxima = BaseMaxima::Read(in),
            .attributePoints = UnspentPoints(in.at(25).u16()),
            .skillPoints = UnspentPoints(in.u16()),
            .attributes = {in.u16(), in.u16(), in.u16(), in.u16(), in.u16()},
            .exp = in.i32(),
            .leadExp = in.at(44).i32(),
            .faction = {in.i8(), in.i8(), in.i32()},
            .rankNumber = in.at(62).u16(),
            .money = in.at(70).i32(),
            .storedMoney = in.i32(),
        };
    }
};

}  // namespace

static void TakeOwnValues(KPlayer& player, const FullSync& sync) {
    player.m_nAttributePoints = sync.attributePoints;
    player.m_nSkillPoints = sync.skillPoints;
    // Both sets start out equal; UpdataCurData works on the current ones later, in ShapeCharacter.
    player.m_BaseAttributes = player.m_CurAttributes = sync.attributes;
    player.m_nExp = sync.exp;
    // The message brings only the experience gained so far; the amount needed for the next level
    // comes from the table.
    player.m_nNextLevelExp = PlayerSet.m_LevelAdd.GetLevelExp(sync.level);
    player.SetLeadExp(sync.leadExp);
    player.m_Faction = sync.faction;
    player.m_nRankNumber = sync.rankNumber;

    player.m_ItemList.Init(ClientPlayerIndex);
    player.m_ItemList.SetClient(sync.money, sync.storedMoney, 0);
    player.m_ItemList.SetServer(0);
}

static void ShapeCharacter(KPlayer& player, KNpc& own, const FullSync& sync) {
    own.m_cSex = sync.sex;
    own.m_nLevel = sync.level;
    own.SetSeries(sync.series);
    own.m_cKind = NPCKIND::Player;
    own.SetPlayerIdx(ClientPlayerIndex);

    sync.maxima.GiveTo(own);
    own.m_nBaseLifeReplenish = own.m_nBaseManaReplenish = 0;
    own.m_nBaseStaminaReplenish = 1;
    player.SetFirstDamage();
    player.SetBaseAttackRating();
    player.SetBaseDefence();
    player.SetBaseResistData();
    player.SetBaseSpeedAndRadius();
    // Has to come last, since the current values follow from the base values set above.
    player.UpdataCurData();
}

// Drops what was begun before the sync: selection, chosen skills, held buttons, the waiting order,
// trade, dialog, chat text and targets. Running is switched on again.
static void ForgetLastMap(KPlayer& player, KNpc& own) {
    player.ClearSelection();
    player.m_nLeftSkill = player.m_nLeftSkillSlot = 0;
    player.m_nRightSkill = player.m_nRightSkillSlot = 0;
    player.m_bButtonDown = {};
    player.m_bRun = true;
    player.m_WaitingOrder.reset();
    player.m_MenuState.Release();
    player.m_Trade.Release();
    player.m_Dialog = {};

    own.m_szChatText = {};
    own.m_dwChatTime = 0;
    ForgetTargets(own);
}

// Takes over the complete state of the player: finds the character, fills the player's values,
// then the character's, and finally clears what was left from before.
bool KPlayer::SyncCurPlayer(PacketReader message) {
    const FullSync sync = FullSync::Read(message);
    // The whole message is read before anything changes, so one that is too short leaves the
    // player as he was.
    if (!message.ok()) return false;

    m_ItemList.RemoveAll();
    // The old character is removed only if the id leads to another index; a repeated sync for the
    // same one keeps it.
    const int before = std::exchange(m_nNpcIndex, NpcSet.SearchID(sync.id));
    if (before != m_nNpcIndex) NpcSet.Remove(before);
    KNpc* const own = Character();
    // The message itself was sound, hence true, but none of its values are taken over without a
    // character.
    if (!own) return true;

    // This id is made from the character's name and is not the sync.id by which the character was
    // found.
    m_dwPlayerId = g_CheckFileExist(own->m_szName);
    TakeOwnValues(*this, sync);
    ShapeCharacter(*this, *own, sync);
    ForgetLastMap(*this, *own);

    m_bIsPlayerInGame = true;
    ZqApplyLinuxPendingCurrentAttributes();
    ZqApplyLinuxPendingSyncResist();
    return true;
}

// The level comes first, because the experience needed for the next one is looked up by it.
void KPlayer::SetLeadExp(int exp, int levelSoFar) {
    m_nLeadExp = exp;
    m_nLeadLevel = PlayerSet.m_LeadExp.GetLevel(exp, levelSoFar);
    m_nNextLeadExp = PlayerSet.m_LeadExp.GetLevelExp(m_nLeadLevel);
}

// The captain is kept apart from the members, so his level has its own place. A member who is not
// found in the list changes nothing.
static void ShowLevelInParty(const KPlayerTeam& team, const KNpc& own) {
    if (!team.m_bInTeam) return;
    const int slot = g_Team.FindMemberID(own.m_dwServerId);
    if (team.IsCaptain())
        g_Team.m_Captain.level = own.m_nLevel;
    else if (slot >= 0)
        g_Team.m_Members[slot].level = own.m_nLevel;
}

bool KPlayer::s2cLevelUp(PacketReader message) {
    constexpr int kLevelUpEffect = 0;
    const int level = message.at(5).u8();
    const int attributePoints = message.at(10).i32(), skillPoints = message.i32();
    const BaseMaxima maxima = BaseMaxima::Read(message);
    if (!message.ok()) return false;
    KNpc* const own = Character();
    if (!own) return true;  // the full sync will bring all of it

    g_pSound->UiSoundPlay_Game(UI_SOUND_INDEX_GAME::LevelUp);
    // The message does not say how much was gained, so the gain is taken as what was still
    // missing: with 1000 needed and 940 held, 60. This must happen before m_nExp and the level are
    // overwritten below.
    const int64_t lastGain = int64_t{PlayerSet.m_LevelAdd.GetLevelExp(own->m_nLevel)} - m_nExp;
    if (level > own->m_nLevel && lastGain > 0)
        ShowSystemMessage(ZqExperienceText::Format(strCoreInfo["MSG_GET_EXP"], lastGain));

    m_nExp = 0;
    m_nNextLevelExp = PlayerSet.m_LevelAdd.GetLevelExp(level);
    m_nAttributePoints = attributePoints;
    m_nSkillPoints = UnspentPoints(skillPoints);

    own->m_nLevel = level;
    maxima.GiveTo(*own);
    RefreshAfterLevelUp();
    // Copies the level from the character, so it must follow the assignment above.
    ShowLevelInParty(m_Team, *own);
    own->SetInstantSpr(kLevelUpEffect);
    return true;
}

// A gain goes out as a GainMessage, a loss as a system message with a positive amount, and an
// unchanged value without either. From 1000 to 1200 the text says 200. The difference is 64 bits
// wide, so it cannot overflow.
void KPlayer::s2cSetExp(int exp) {
    const int64_t gain = int64_t{exp} - m_nExp;
    if (gain > 0) {
        const std::string text = ZqExperienceText::Format(translate(strCoreInfo["MSG_EXP"]), gain);
        CoreDataChanged(CoreDataChangedId::GainMessage{MakeSystemMessage(text).text});
    } else if (gain < 0) {
        ShowSystemMessage(ZqExperienceText::Format(strCoreInfo["MSG_DEC_EXP"], -gain));
    }
    m_nExp = exp;
}

bool KPlayer::s2cGetCurAttribute(PacketReader message) {
    const auto attribute = static_cast<PlayerAttribute>(message.at(1).u8());
    const int value = message.i32(), baseStrength = message.i32(), points = message.i32();
    if (!message.ok()) return false;

    // The unspent points are taken even when there is no character or the attribute is unknown.
    m_nAttributePoints = points;
    KNpc* const own = Character();
    if (!own) return true;

    const KLevelAdd& growth = PlayerSet.m_LevelAdd;
    switch (attribute) {
        // Strength takes its base value from a field of its own; the other attributes take theirs
        // from value.
        case PlayerAttribute::Strength: m_BaseAttributes.strength = baseStrength; break;
        case PlayerAttribute::Dexterity:
            m_BaseAttributes.dexterity = value;
            SetBaseAttackRating();
            SetBaseDefence();
            break;
        case PlayerAttribute::Vitality: {
            // std::exchange stores the new value and returns the old one. From 40 to 45 the gain
            // is 5, and life and stamina grow by 5 times the figure for the series. A lower value
            // gives a negative gain and shrinks them. Energy does the same for mana.
            const int gain = WrapSub(value, std::exchange(m_BaseAttributes.vitality, value));
            own->AddBaseLifeMax(WrapMul(gain, growth.GetLifePerVitality(own->m_cSeries)));
            own->AddBaseStaminaMax(WrapMul(gain, growth.GetStaminaPerVitality(own->m_cSeries)));
            break;
        }
        case PlayerAttribute::Energy: {
            const int gain = WrapSub(value, std::exchange(m_BaseAttributes.energy, value));
            own->AddBaseManaMax(WrapMul(gain, growth.GetManaPerEnergy(own->m_cSeries)));
            break;
        }
        default: return true;
    }
    UpdataCurData();  // the current attributes follow from the base ones
    if (attribute != PlayerAttribute::Vitality) SetNpcPhysicsDamage();
    return true;
}

// Takes the carried, stored and offered money. How the purses are shown depends on whether a trade
// is going on.
bool KPlayer::s2cSyncMoney(PacketReader message) {
    const int carried = message.at(1).i32(), stored = message.i32(), offered = message.i32();
    if (!message.ok()) return false;

    if (!CheckTrading()) {
        // Only an increase outside a trade is announced. The old sum has to be read before
        // SetClient replaces it.
        const int64_t earned = int64_t{carried} - m_ItemList.GetEquipmentMoney();
        if (earned > 0) ShowSystemMessage(FormatText(strCoreInfo["MSG_EARN_MONEY"], earned));
        m_ItemList.SetClient(carried, stored, offered);
    } else if (carried >= offered) {  // the server takes the offer out of the purses only when the trade is done
        // With 500 carried and 200 offered, 300 are shown as carried.
        m_ItemList.SetClient(WrapSub(carried, offered), stored, offered);
    } else {
        // The offer exceeds the carried money, so the rest comes from the store: with 100 carried,
        // 1000 stored and 300 offered, 0 and 800 are shown.
        m_ItemList.SetClient(0, WrapSub(stored, WrapSub(offered, carried)), offered);
    }

    if (HasOpenTrade()) {
        // Any money message during an open trade takes back both confirmations. The saved sums are
        // the full ones, without the offer taken off.
        m_Trade.m_bOwnConfirmed = m_Trade.m_bPartnerConfirmed = false;
        m_Trade.m_nSavedMoney = carried;
        m_Trade.m_nSavedStoredMoney = stored;
    }
    m_AutoPlay.pickupAttempts = 0;
    return true;
}
