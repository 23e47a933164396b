// What a player character has beyond a monster: equipment, horse, guild and standing.

#include "core/bridge/PendingState.h"
#include "core/bridge/TongDisplay.h"
#include "core/item/KItemChangeRes.h"
#include "core/player/KPlayer.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/TongInfo.h"

#include <algorithm>
#include <climits>

namespace KProtocolProcess {
namespace {

// In a byte field 255 means that the server leaves the value alone; TakeByte and CloakLook both
// test for it.
constexpr uint8_t kAsBefore = 255;
// This value in the message's second word announces a speeds record at offset 138, and it must not
// be stored as the look value that the word otherwise holds.
constexpr int32_t kHasSpeeds = INT32_MIN;  // in place of the word at 5

template <class Field>
void TakeByte(Field& field, uint8_t value) {
    if (value != kAsBefore) field = value;
}

// For words a negative value means no change, so 0 is a real value and is stored.
void TakeWord(int& field, int32_t value) {
    if (value >= 0) field = value;
}

// Picks the cloak in three steps: look 255 keeps the present one, with a negative raised to 0; any
// other look but 0 is taken as it is; look 0 falls back on the kind. Look 0 with kind 3 gives
// GetPifengRes(0, 3), while look 0 with kind 11 gives 0.
int CloakLook(const KNpc& npc, uint8_t kind, uint8_t look) {
    constexpr int kKinds = 10;
    if (look == kAsBefore) return std::max(npc.m_nCloakType, 0);
    if (look != 0) return look;
    return kind >= 1 && kind <= kKinds ? g_ItemChangeRes.GetPifengRes(0, kind) : 0;
}

// The reader comes by value here and in the other Apply functions, so moving it does not disturb
// the caller's place.
void ApplyEquipment(KNpc& npc, PacketReader in) {
    npc.m_nHelmType = in.at(9).u8();
    npc.m_nArmorType = in.u8();
    npc.m_nWeaponType = in.u8();
    // Read as signed, because a negative type means no horse; ApplyPlayerStateBits relies on that.
    npc.m_nHorseType = in.i8();
    const uint8_t cloakKind = in.at(144).u8();
    TakeWord(npc.m_nMaskTemplate, in.i32());
    npc.m_nCloakType = CloakLook(npc, cloakKind, in.u8());
}

void ApplyStanding(KNpc& npc, PacketReader in) {
    TakeByte(npc.m_nRankId, in.at(13).u8());
    TakeByte(npc.m_nRebirthCount, in.at(132).u8());
    const uint8_t honour = in.u8();
    TakeByte(npc.m_nHonour, honour);
    // The own character's honour is kept a second time in the player, and the two have to change
    // together.
    if (npc.IsPlayer()) TakeByte(ClientPlayer().m_cHonour, honour);
    TakeWord(npc.m_nFortune, in.i32());
    npc.m_nPKState = in.at(142).u8();
    npc.m_nPKValue = in.u8();
}

void ApplyPlayerStateBits(KNpc& npc, uint8_t bits) {
    constexpr uint8_t kFights = 0x04, kSleeps = 0x08, kFlag = 0x10, kRides = 0x20;
    npc.SetFightMode(bits & kFights);
    npc.SetSleepState(bits & kSleeps);
    npc.m_bLookFlag = bits & kFlag;
    // The riding bit alone is not enough: without a horse type of 0 or more the character stays on
    // foot.
    npc.m_bRideHorse = (bits & kRides) && npc.m_nHorseType >= 0;
    ShowRiding(npc);
}

// Expects m_nTongNameId to be set already. If the resolver finds nothing for a guild that has an
// id, the raw text of the message is shown; without an id the line stays empty.
void ApplyPlayerGuildText(KNpc& npc, std::string_view text) {
    const std::string resolved = ZqResolveLinuxPlayerTongDisplay(npc.m_dwServerId, npc.m_nTongNameId, text);
    const std::string_view line = resolved.empty() && npc.m_nTongNameId != 0 ? text : resolved;
    npc.m_szTongDisplay = line.substr(0, KPlayerTong::kLongestLine);
}

void FollowOwnGuild(KNpc& own) {
    KPlayerTong& tong = ClientPlayer().m_Tong;
    if (own.m_nTongNameId == 0) return tong.Clear();
    // A server that tells no figure here leaves 0, which must not unseat the master. The guild's own messages demote.
    if (own.m_nTongFigure == TongFigure::Member && own.m_nTongNameId == tong.GetTongNameID())
        own.m_nTongFigure = tong.m_nFigure;
    // Copied after the correction above, so that a master whose message says 0 stays master in
    // both places.
    tong.m_nFigure = own.m_nTongFigure;
    tong.SetTongNameID(own.m_nTongNameId);
    if (own.m_szTongDisplay.empty()) ZqRefreshSelfTongDisplay();
}

void ApplyGuild(KNpc& npc, PacketReader in) {
    npc.m_nTongNameId = in.at(90).u32();
    ApplyPlayerGuildText(npc, in.text(36));
    npc.m_nTongFigure = TongFigure{in.u8()};
    if (npc.IsPlayer()) FollowOwnGuild(npc);
}

/// The two forms of the message differ only in where their last two words lie.
template <size_t kRankPositionAt, size_t kLastWordAt>
bool SyncPlayer(PacketReader in) {
    const uint32_t id = in.u32();
    const int32_t word = in.i32();
    // Handed on before the character is looked up, so the speeds are passed along even when the
    // client does not know this id yet.
    if (word == kHasSpeeds) ZqApplyLinuxPlayerSpeeds(id, in.at(138).record<ZqLinuxPlayerSpeeds>());
    KNpc* const npc = NpcOf(id);
    if (!npc) return true;

    npc->m_cKind = NPCKIND::Player;
    if (word != kHasSpeeds) npc->m_nLookValueP = word;
    TakeWord(npc->m_nRankPosition, in.at(kRankPositionAt).i32());
    TakeWord(npc->m_nLookValueX, in.at(kLastWordAt).i32());
    ApplyEquipment(*npc, in);
    ApplyStanding(*npc, in);
    // Has to follow ApplyEquipment, since riding depends on the horse type read there.
    ApplyPlayerStateBits(*npc, in.at(131).u8());
    ApplyGuild(*npc, in);
    npc->MarkSynced();
    return true;
}

}  // namespace

Rows PlayerLookRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::SyncPlayer, SyncPlayer<210, 215>},
        {ServerMessageId::SyncPlayerMin, SyncPlayer<206, 212>},
    };
    return kRows;
}

}  // namespace KProtocolProcess
