// The server's notices: a kind, and for some kinds a number or a text. Most name a text of the client's table.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/TongChanges.h"
#include "core/item/KItem.h"
#include "core/item/KItemSet.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/SystemMessage.h"

#include <algorithm>

namespace KProtocolProcess {
namespace {

constexpr size_t kLongestText = 2048;

// Fills the client's own text for this key with the arguments, which must suit the placeholders in
// that text.
template <class... Arguments>
std::string Text(std::string_view key, const Arguments&... arguments) {
    return FormatText(strCoreInfo[key], arguments...);
}

// --- Notices that are their text and no more ---------------------------------------------------------------------------

struct PlainNotice {
    uint16_t kind;
    std::string_view key;
    // Longest piece of the text that is shown; by default it is not cut.
    size_t longest = std::string::npos;
};

// A kind listed here must not stand in kNotices as well, because s2cShowMsg searches that table
// first and this row would never be reached.
constexpr PlainNotice kPlainNotices[] = {
    {7, "MSG_OBJ_CANNOT_PICKUP", 255},
    {8, "MSG_OBJ_TOO_FAR", 255},
    {13, "MSG_TRADE_TASK_ITEM"},
    {16, "MSG_MONEY_CANNOT_PICKUP", 255},
    {17, "MSG_TEAM_CANNOT_CREATE"},
    {18, "MSG_TEAM_TARGET_CANNOT_ADD_TEAM"},
    {19, "MSG_PK_ERROR_1"},
    {20, "MSG_PK_ERROR_2"},
    {21, "MSG_PK_ERROR_3"},
    {22, "MSG_PK_ERROR_4"},
    {23, "MSG_PK_ERROR_5"},
    {24, "MSG_PK_ERROR_6"},
    {25, "MSG_PK_ERROR_7"},
    {29, "MSG_TONG_LEAVE_SUCCESS"},
    {30, "MSG_TONG_LEAVE_FAIL"},
    {31, "MSG_TONG_CHANGE_AS_MASTER"},
    {32, "MSG_TONG_CHANGE_AS_MEMBER"},
    {33, "MSG_NPC_CANNOT_RIDE"},
    {34, "MSG_COMP_FAILED"},
    {35, "MSG_COMP_SUCCESS"},
    {36, "MSG_COMP_ERITEM"},
    {46, "MSG_SUNYI_SUCCESS"},
    {53, "MSG_ID_LIANJIE_FAILED"},
    {54, "MSG_ID_SHUA_SHUA"},
    {56, "MSG_ID_FUHUO_YUANDIAN"},
    {58, "MSG_COMP_MONEY"},
    {59, "MSG_ID_COMP_NO"},
};

// --- The party -----------------------------------------------------------------------------------------------------------

void Kicked(PacketReader in) {
    const std::string_view name = in.textUpTo(63);
    // The notice names the player instead of giving an id, so the name decides whether it was the
    // own character that was removed.
    if (name == OwnName()) return ShowSystemMessage(strCoreInfo["MSG_TEAM_BE_KICKEN"], MessageHead::Team);
    ShowSystemMessage(Text("MSG_TEAM_KICK_ONE", PlayerNameInText(name)));
}

void Dismissed(PacketReader) {
    const KPlayerTeam& team = ClientPlayer().m_Team;
    // The text depends on the own role and the captain's name, so it can be made only while the
    // client still has itself in the party.
    if (!team.m_bInTeam) return;
    ShowSystemMessage(team.IsCaptain() ? strCoreInfo["MSG_TEAM_DISMISS_CAPTAIN"]
                                       : Text("MSG_TEAM_DISMISS_MEMBER", PlayerNameInText(g_Team.m_Captain.name)),
                      MessageHead::Team);
}

// For the own character the text names the captain whose party was left. For others the name comes
// from the member list, and the word "Member" stands in when the id is not in it.
void Left(PacketReader in) {
    const uint32_t id = in.u32();
    if (!ClientPlayer().m_Team.m_bInTeam) return;
    if (IsOwnId(id)) return ShowSystemMessage(Text("MSG_TEAM_LEAVE_SELF_MSG", PlayerNameInText(g_Team.m_Captain.name)));
    const int slot = g_Team.FindMemberID(id);
    ShowSystemMessage(Text("MSG_TEAM_LEAVE", slot < 0 ? "Member" : PlayerNameInText(g_Team.m_Members[slot].name)));
}

void Joined(PacketReader) {
    ShowSystemMessage(Text("MSG_TEAM_SELF_ADD", PlayerNameInText(g_Team.m_Captain.name)), MessageHead::Team);
}

// Shows two lines, the general failure and then the member concerned. If the id is no member,
// neither appears.
void CannotLead(PacketReader in) {
    const int slot = g_Team.FindMemberID(in.u32());
    if (slot < 0) return;
    ShowSystemMessage(strCoreInfo["MSG_TEAM_CHANGE_CAPTAIN_FAIL1"]);
    ShowSystemMessage(Text("MSG_TEAM_CHANGE_CAPTAIN_FAIL2", PlayerNameInText(g_Team.m_Members[slot].name)));
}

void CannotHandOver(PacketReader in) {
    // The id serves only as a check that the notice concerns a member; the text does not name
    // anyone.
    if (g_Team.FindMemberID(in.u32()) < 0) return;
    ShowSystemMessage(strCoreInfo["MSG_TEAM_CHANGE_CAPTAIN_FAIL1"]);
    ShowSystemMessage(strCoreInfo["MSG_TEAM_CHANGE_CAPTAIN_FAIL3"]);
}

// --- Trade, items and money ----------------------------------------------------------------------------------------------

void MoneyTaken(PacketReader in) { ShowSystemMessage(Text("MSG_DEC_MONEY", in.i32())); }

void OwnBagFull(PacketReader) { ShowSystemMessage(strCoreInfo["MSG_TRADE_SELF_ROOM_FULL"]); }

void PartnerBagFull(PacketReader) {
    ShowSystemMessage(Text("MSG_TRADE_DEST_ROOM_FULL", PlayerNameInText(ClientPlayer().m_Trade.m_PartnerName)));
}

void TradeRefused(PacketReader in) {
    // Without a known character there is no name to show, so the refusal passes silently.
    if (const KNpc* const npc = NpcOf(in.u32()))
        ShowSystemMessage(Text("MSG_TRADE_REFUSE_APPLY", PlayerNameInText(npc->m_szName)));
}

void ItemDamaged(PacketReader in) {
    const int item = ItemSet.SearchID(in.u32());
    // An item that the client cannot find still brings the notice, with an empty name;
    // ItemReceived stays silent in that case.
    ShowSystemMessage(Text("MSG_ITEM_DAMAGED", IsItemIndex(item) ? Item[item].m_Name : ""));
}

void ItemReceived(PacketReader in) {
    const int item = ItemSet.SearchID(in.u32());
    if (!IsItemIndex(item)) return;
    const std::string& format = strCoreInfo["MSG_ADD_ITEM"];
    const std::string& name = Item[item].m_Name;
    // The client's text may or may not have a place for a count. If it has, 1 is passed ahead of
    // the name, so "%d %s" gets 1 and the name, while "%s" gets the name alone. A number in front
    // of a text without that place would take the name's position.
    const bool hasCount = format.find("%d") != std::string::npos || format.find("%u") != std::string::npos;
    ShowSystemMessage(hasCount ? FormatText(format, 1, name) : FormatText(format, name));
}

void ItemLost(PacketReader in) { ShowSystemMessage(Text("MSG_DEATH_LOSE_ITEM", in.textUpTo(31))); }

// Shows nothing: the id and the 16-bit word behind it go to the assistant.
void PickupReceipt(PacketReader in) {
    const uint32_t id = in.u32();
    g_pAssistant->ZqAutoObservePickupReceipt(id, in.u16());
}

// --- The guild, and the rest ---------------------------------------------------------------------------------------------

void ApplicationRefused(PacketReader in) {
    ShowSystemMessage(Text("MSG_TONG_REFUSE_ADD", PlayerNameInText(in.textUpTo(kLongestText))));
}

// Besides the text, announces a guild refresh under the own name, cut to the length that the
// record's name allows.
void Expelled(PacketReader) {
    ShowSystemMessage(strCoreInfo["MSG_TONG_BE_KICKED"]);
    CoreDataChanged(
        CoreDataChangedId::TongRefresh{{.name = std::string(OwnName().substr(0, KUiPlayerItem::kLongestName))}});
}

void Nameless(PacketReader) { ShowSystemMessage(Text("L_NPC_15", "null")); }

void ServerText(PacketReader in) {
    // Only the server's part is cut. Cutting after the tags were added could lose the closing one.
    constexpr size_t kLongest = 245;  // leaves room for the tags
    ShowSystemMessage(std::string("<c=red>").append(in.textUpTo(kLongest)).append("<c>"));
}

void LockedItem(PacketReader in) {
    // This kind comes in two forms: exactly four zero bytes ask for the fixed text, anything else
    // is a text from the server. The word is read through a copy, so that ServerText still starts
    // at the first byte; "abcd" is also four bytes long but not zero, and is shown as text.
    if (in.left() != 4 || PacketReader(in).u32() != 0) return ServerText(in);
    KItemList::ClientShowMsg("Vat pham dang bi khoa, khong the di chuyen/giao dich.");
}

struct Notice {
    uint16_t kind;
    void (*show)(PacketReader);
    // s2cShowMsg checks this before it calls show, so the handlers with a fixed word need no check
    // of their own. Those that take a text leave it at 0.
    size_t needs = 0;  ///< bytes behind the kind
};

// Kinds that need more than a fixed text: each has a function that reads what follows the kind.
constexpr Notice kNotices[] = {
    {0, Kicked},           {1, Dismissed},           {2, Left, 4},
    {4, Joined},           {5, CannotLead, 4},       {6, CannotHandOver, 4},
    {9, MoneyTaken, 4},    {10, OwnBagFull},         {11, PartnerBagFull},
    {12, TradeRefused, 4}, {14, ItemDamaged, 4},     {15, ItemReceived, 4},
    {26, ItemLost},        {27, ApplicationRefused}, {28, Expelled},
    {44, LockedItem},      {57, Nameless},           {32766, PickupReceipt, 6},
};

// Reads the kind at 3 and looks for it in kNotices, then in kPlainNotices. The handler gets the
// reader placed just behind the kind. False is returned only when the kind or the bytes that a
// notice needs are not there.
bool s2cShowMsg(PacketReader in) {
    const uint16_t kind = in.at(3).u16();
    if (!in.ok()) return false;
    if (const auto notice = std::ranges::find(kNotices, kind, &Notice::kind); notice != std::end(kNotices)) {
        if (in.left() < notice->needs) return false;
        notice->show(in);
    } else if (const auto plain = std::ranges::find(kPlainNotices, kind, &PlainNotice::kind);
               plain != std::end(kPlainNotices)) {
        ShowSystemMessage(strCoreInfo[plain->key].substr(0, plain->longest));
    } else {
        // A kind in neither table is taken to carry its own text, so the server can send notices
        // that the client has no entry for.
        ServerText(in);
    }
    return true;
}

}  // namespace

Rows ShowMsgRows() {
    static constexpr Row kRows[] = {{ServerMessageId::ShowMsg, s2cShowMsg}};
    return kRows;
}

}  // namespace KProtocolProcess
