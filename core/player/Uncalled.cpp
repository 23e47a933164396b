// Nothing calls these yet.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/DamagedTexts.h"
#include "base/text/PlayerName.h"
#include "core/Wrapping.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ViewChanges.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/player/KTeam.h"
#include "core/send/ClientMessage.h"
#include "core/shell/KFaction.h"
#include "core/shell/Series.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"

#include <algorithm>

using Id = ClientMessageId;

// --- Skills, selection, items, chat ----------------------------------------------------------------------------------

SkillDamage KPlayer::GetEchoDamage(AttackButton button) const {
    const SkillDamage damage = GetEchoDamageEx(button);
    // Only the two bounds are passed on; any further member that GetEchoDamageEx set falls back to
    // its default.
    return {damage.min, damage.max};
}

void KPlayer::DrawSelectInfo() const {
    if (KNpc* const npc = FindNpc(m_nSelectedNpc)) {
        // The range relies on the order of NPCKIND from Player to Dialog. A kind within it gets
        // PaintOther only while names are shown, and otherwise PaintBlood like the rest.
        const bool isPerson = npc->m_cKind >= NPCKIND::Player && npc->m_cKind <= NPCKIND::Dialog;
        if (isPerson && NpcSet.CheckShowName())
            npc->PaintOther();
        else
            npc->PaintBlood();
    } else if (IsObjectIndex(m_nSelectedObject) && ObjSet.CheckShowName()) {
        Object_[m_nSelectedObject].DrawInfo();
    }
}

void KPlayer::AutoChangeItem(int item, const ItemPos& from, const ItemPos& to) {
    if (!IsItemIndex(item)) return;
    if (to.place == pos_equip)
        SendClientCmdEquipItemSwap(from, to);
    else
        SendClientCmdUnequipItemToInventory(from, to);
}

void KPlayer::MoveSkill(const ItemPos& from, const ItemPos&) {
    // Hand() is 0 when nothing is held, so this test also keeps Item from being indexed without an
    // item.
    if (from.place != pos_immediacy || CheckTrading() || !m_ItemList.Hand()) return;
    const KItem& held = Item[m_ItemList.Hand()];
    if (m_ItemList.Room(room_immediacy).CheckSameDetailType(held.m_Genre, held.m_DetailType, held.m_ParticularType))
        ShowSystemMessage(DamagedTexts::kSameSkillOnBar);
}

bool KPlayer::CheckThisItem(int value, std::string_view column) { return KNpcSet::CheckThisNpc(value, column); }

void KPlayer::SendChat(int channel, std::string_view text) {
    KNpc* const own = Character();
    if (own && channel == 0) own->SetChatInfo(EncodedText(text));
}

// --- Requests to the server ------------------------------------------------------------------------------------------

void KPlayer::ApplySetPK(int mode) const { ClientMessage(Id::SetPk).u8(mode).Send(); }

// The id alone, which with more behind it hands a party over.
void KPlayer::ApplyFactionData() const { ClientMessage(Id::TeamChangeCaptain).Send(); }

void KPlayerPK::ApplyEnmityPK(std::string_view name) const {
    // SearchName yields a local index, 0 for nobody, while the request carries the server's id, so
    // the index is translated first.
    if (const int target = NpcSet.SearchName(name)) ApplyEnmityPK(Npc[target].m_dwServerId);
}

bool KPlayer::ApplyTeamOpenClose(bool open) const {
    if (!m_Team.IsCaptain() || CheckTrading()) return false;
    // A full party may still be closed. With a captain's power of 8 and 8 members, opening returns
    // false and closing goes through.
    if (open && g_Team.MemberCount() >= g_Team.CalcCaptainPower()) return false;
    ClientMessage(Id::TeamOpenClose).u8(0).u8(open).Send();
    return true;
}

void KPlayer::ApplyAddTeam(int character) {
    const KNpc* const own = Character();
    const KNpc* const captain = FindNpc(character);
    if (!own || !captain || CheckTrading() || m_Team.m_bInTeam) return;
    if (captain->m_cCamp == NpcCamp::Novice && own->m_cCamp != NpcCamp::Novice) return;
    if (captain->GetMenuState() != MenuState::TeamOpen) return KItemList::ClientShowMsg(DamagedTexts::kTeamIsClosed);

    // The captain asked and the frame count are noted before the request leaves, so both already
    // stand when an answer comes.
    m_Team.m_dwAppliedCaptain = captain->m_dwServerId;
    m_Team.m_nApplyFrames = KPlayerTeam::kApplicationFrames;
    ClientMessage(Id::TeamApplyJoin).u32(captain->m_dwServerId).Send();
    ShowSystemMessage(FormatText(strCoreInfo["MSG_TEAM_APPLY_ADD_SELF_MSG"], PlayerNameInText(captain->m_szName)));
}

void KPlayer::ApplyTeamDismiss() const {
    if (m_Team.IsCaptain()) ClientMessage(Id::TeamDismiss).Send();
}

// --- What the player belongs to, and deals with others ---------------------------------------------------------------

bool KPlayerFaction::AddFaction(int series, int faction) {
    if (!IsSeries(series) || faction < 0 || faction >= KFaction::kCount) return false;
    // Joining 3 and then 5 leaves 5 as the current faction, 3 as the first and a count of 2; the
    // series is checked but not kept.
    m_nCurFaction = faction;
    m_nJoinCount = WrapAdd(m_nJoinCount, 1);
    if (m_nJoinCount == 1) m_nFirstFaction = faction;
    return true;
}

bool KPlayerFaction::AddFaction(int series, std::string_view name) {
    // An id from GetID outside 0 to kCount - 1 is refused by the other overload before a field
    // changes.
    return AddFaction(series, g_Faction.GetID(series, name));
}

int KPlayerFaction::GetGurFactionCamp() const {
    // A negative camp counts as 0. Without a faction, the join count tells one who has joined
    // before (Free) from one who has not (Novice).
    if (m_nCurFaction != kNone) return std::max(g_Faction.GetCamp(m_nCurFaction), 0);
    return static_cast<int>(m_nJoinCount ? NpcCamp::Free : NpcCamp::Novice);
}

void KTeam::SetIndex(int index) {
    Release();
    m_nIndex = index;
}

void KPlayerTong::Init(int playerIndex) {
    *this = {};
    // Set last, since the assignment above returns every member to its default.
    m_nPlayerIndex = playerIndex;
}

void KTrade::Lock(bool lock) {
    m_bOwnLocked = lock;
    // Taking back the own lock drops the partner's as well; locking leaves the partner's as it
    // was.
    if (!lock) m_bPartnerLocked = false;
}

void KSellItem::DeleteItemByClientIdx(int item) {
    // An item without a row here is left alone in ItemSet. The row goes before the notice, so
    // GetCount() tells the new number; when the last row goes, the shop is reported closed
    // instead.
    if (std::erase_if(m_rows, [&](const Row& row) { return row.item == item; }) == 0) return;
    ItemSet.Remove(item);
    if (m_rows.empty())
        CoreDataChanged(CoreDataChangedId::PlayerShopClose{});
    else
        CoreDataChanged(CoreDataChangedId::PlayerShopItems{m_sellerId, GetCount()});
}
