// The requests of the guild windows. They come in two families: the older has a kind behind its length, the newer a kind
// and a category.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/player/KPlayerTong.h"
#include "core/send/ClientMessage.h"
#include "core/shell/SystemMessage.h"

#include <algorithm>

namespace {

// Names are held below this size, so 31 bytes are the most that pass the checks.
constexpr size_t kNameField = 32;

struct Command : ClientMessage {
    enum Kind : uint8_t {
        kCreate = 1,
        kApply = 3,
        kAccept = 5,  ///< this and the next differ by their lengths
        kInstate = 5,
        kInfo = 7,
        kTitle = 8,
        kBillboard = 9,  ///< so do these two
        kKick = 9,
        kLeave = 10,
        kHandOver = 11,
        kSendMoney = 12,
    };

    // Writes the start that all commands share; the callers append their fields in the order of
    // the message and then send it.
    explicit Command(Kind kind) : ClientMessage(ClientMessageId::TongCommand) { length().u8(kind); }
};

/// A change to the own guild, signed with the player's membership.
struct Order : ClientMessage {
    struct Kind {
        uint8_t kind, category;
    };
    static constexpr Kind kCamp{3, 0}, kAnnouncement{6, 0}, kWar{7, 0}, kDeposit{1, 16}, kRights{9, 16};

    // The ids are written untested, so the methods that build an order call `CanSign` first.
    Order(Kind kind, const TongMembership& member) : ClientMessage(ClientMessageId::TongExtension) {
        length().u8(kind.kind).u8(kind.category).u32(member.m_dwMemberId).u32(member.m_dwNameId);
    }

    /// Most have their value at offset 53, behind room that the server fills.
    ClientMessage& value(uint32_t value) { return zeros(40).u32(value); }
};

struct Question : ClientMessage {
    enum Kind : uint8_t {
        kHead = 1,
        kAnnouncement = 3,
        kMemberRight = 12,
        kMemberPage = 13,
        kFigureCount = 18,
        kEnterMap = 21,
        kConfigureMap = 23,
    };

    // Questions share their message id with `Order`, and the category 128 tells them apart: kind 3
    // is the announcement here but the camp in an order of category 0.
    explicit Question(Kind kind) : ClientMessage(ClientMessageId::TongExtension) { length().u8(kind).u8(128); }
};

// A name id of 0 stands for no guild; nothing is sent then and the result is false.
bool Ask(Question::Kind kind, uint32_t nameId) { return nameId != 0 && Question(kind).u32(nameId).Send(); }

// Kicking, handing over and leaving share this layout. The figure travels with its own value here,
// not counted from the top as in `ApplyInstate`.
void SendAboutMember(Command::Kind kind, uint32_t nameId, TongFigure figure, int seat, std::string_view name) {
    Command(kind).u32(nameId).u8(static_cast<int>(figure)).u8(seat).text(name, kNameField).Send();
}

// Returns false in every case, so that a caller can show the reason and give up in one statement.
bool Refuse(std::string_view key) {
    ShowSystemMessage(strCoreInfo[key]);
    return false;
}

// Relies on the enumerators running upward from `Member` to `Master`; a value cast from a number
// may lie outside.
bool IsFigure(TongFigure figure) { return figure >= TongFigure::Member && figure <= TongFigure::Master; }
bool IsName(std::string_view name) { return !name.empty() && name.size() < kNameField; }

/// The server counts figures from the master down.
int FromTheTop(TongFigure figure) { return static_cast<int>(TongFigure::Master) - static_cast<int>(figure); }

// Seats count from 0, so there are 56 for managers and 7 for directors. For the other figures only
// a negative seat is refused.
bool HasSeat(TongFigure figure, int seat) {
    constexpr int kLastManager = 55, kLastDirector = 6;
    if (figure == TongFigure::Manager && seat > kLastManager) return false;
    if (figure == TongFigure::Director && seat > kLastDirector) return false;
    return seat >= 0;
}

}  // namespace

bool KPlayerTong::IsLeader() const { return m_nFigure == TongFigure::Master || m_nFigure == TongFigure::Director; }
// Both ids go into the signature of an order, so membership alone is not enough.
bool KPlayerTong::CanSign() const { return m_bInTong && m_dwMemberId != 0 && m_dwNameId != 0; }

// --- Joining, leaving and ranks ----------------------------------------------------------------------------------------------

bool KPlayerTong::ApplyCreateTong(int camp, std::string_view name) const {
    // The name field is one byte longer here than in the other commands. The result is true
    // whatever `Send` returns.
    Command(Command::kCreate).u8(camp).zeros(2).text(name, kNameField + 1).Send();
    return true;
}

// The notice comes before the checks, so a refusal appears as a second message after it. True
// means that the request went out, not that the guild has accepted.
bool KPlayerTong::ApplyAddTong(uint32_t characterId) const {
    ShowSystemMessage(strCoreInfo["MSG_TONG_APPLY_ADD"]);
    const KNpc* const own = OwnNpc();
    // Membership is tested before the character, so a member is told the reason even while no
    // character is there. The camp and level tests below need the character.
    if (m_bInTong) return Refuse("MSG_TONG_APPLY_ADD_ERROR1");
    if (!own) return false;
    if (own->m_cCurrentCamp != NpcCamp::Free) return Refuse("MSG_TONG_APPLY_ADD_ERROR2");
    if (ClientPlayer().CheckTrading()) return false;
    if (ClientPlayer().m_Team.m_bInTeam) return Refuse("MSG_TONG_APPLY_ADD_ERROR3");
    if (own->m_nLevel < PlayerSet.m_TongSettings.level) return Refuse("MSG_TONG_APPLY_ADD_NOT_ENOUGHT_LEVEL");
    Command(Command::kApply).u32(characterId).Send();
    return true;
}

// A rejection is sent as well, with 0 in the last byte; only an applicant id of zero or less sends
// nothing.
void KPlayerTong::AcceptMember(int applicantId, uint32_t nameId, bool accept) const {
    if (applicantId > 0) Command(Command::kAccept).i32(applicantId).u32(nameId).u8(accept).Send();
}

// Unlike kicking, this lets an empty name through and refuses without a message.
bool KPlayerTong::ApplyInstate(TongFigure figure, int seat, TongFigure newFigure, int newSeat,
                               std::string_view name) const {
    if (!m_bInTong || m_dwNameId == 0 || !IsLeader() || name.size() >= kNameField) return false;
    if (!IsFigure(figure) || !IsFigure(newFigure) || figure == newFigure) return false;
    // The higher of the two figures must lie below the player's own, so nobody can move an equal
    // or lift someone to their own rank. The seats are only checked here; the message does not
    // carry them.
    if (std::max(figure, newFigure) >= m_nFigure || !HasSeat(figure, seat) || !HasSeat(newFigure, newSeat))
        return false;
    // The master counts as 0 here, and each step down adds 1.
    return Command(Command::kInstate)
        .u32(m_dwNameId)
        .u8(FromTheTop(figure))
        .u8(FromTheTop(newFigure))
        .text(name, kNameField)
        .Send();
}

// Being outside a guild or giving a bad name fails silently; a lack of rank is explained to the
// player.
bool KPlayerTong::ApplyKick(TongFigure figure, int seat, std::string_view name) const {
    if (!m_bInTong || !IsName(name)) return false;
    if (!IsLeader()) return Refuse("MSG_TONG_ERROR_KICK");
    if (!IsFigure(figure) || figure >= m_nFigure) return Refuse("MSG_TONG_ERROR_MANAGER");
    SendAboutMember(Command::kKick, m_dwNameId, figure, seat, name);
    // Shown as soon as the request has been handed over, without waiting for an answer.
    ShowSystemMessage(FormatText(strCoreInfo["MSG_TONG_KICKED"], PlayerNameInText(name)));
    return true;
}

// Only the master can do this. It is the one way here to name a new master, since `ApplyInstate`
// accepts only figures below the player's own.
bool KPlayerTong::ApplyChangeMaster(TongFigure figure, int seat, std::string_view name) const {
    if (!m_bInTong || m_nFigure != TongFigure::Master || !IsName(name)) return false;
    SendAboutMember(Command::kHandOver, m_dwNameId, figure, seat, name);
    return true;
}

// Master and director are turned away, each with a message of their own. The others send
// themselves as the member concerned, with seat 0.
bool KPlayerTong::ApplyLeave() const {
    const KNpc* const own = OwnNpc();
    if (!m_bInTong || !own) return false;
    if (m_nFigure == TongFigure::Master) return Refuse("MSG_TONG_CANNOT_LEAVE1");
    if (m_nFigure == TongFigure::Director) return Refuse("MSG_TONG_CANNOT_LEAVE2");
    SendAboutMember(Command::kLeave, m_dwNameId, m_nFigure, 0, own->m_szName);
    return true;
}

// --- Running the guild -------------------------------------------------------------------------------------------------------

bool KPlayerTong::SetTongCamp(int camp) const {
    // The chain stops at the first test that fails, so the order is built and sent only if all of
    // them hold.
    return CanSign() && IsLeader() && IsTongCamp(camp) && Order(Order::kCamp, *this).value(camp).Send();
}

bool KPlayerTong::ApplySaveMoney(uint32_t amount) const {
    if (!CanSign() || amount == 0) return false;
    // Comparing in 64 bits keeps amounts above 2147483647 positive. The money is only checked
    // here; nothing is taken from it on this side.
    if (int64_t{amount} > ClientPlayer().m_ItemList.GetEquipmentMoney()) return Refuse("MSG_TONG_ERROR_NO_MONEY");
    return Order(Order::kDeposit, *this).value(amount).Send();
}

bool KPlayerTong::ApplyChangeAnnounce(std::string_view text) const {
    constexpr size_t kLongest = 255;
    if (!CanSign() || text.size() > kLongest) return false;
    // The value is the length with the closing zero byte: "abc" goes as 4 and four bytes, an empty
    // text as 1 and a single zero. The longest text therefore takes 256 bytes.
    return Order(Order::kAnnouncement, *this).value(text.size() + 1).bytes(text).zeros(1).Send();
}

// Flags and codes belong together by index, so the order of `kTongRightCodes` must match that of
// the flags. Flags beyond the last code are ignored.
bool KPlayerTong::ApplyPower(uint32_t memberId, const TongRightFlags& rights) const {
    if (!CanSign() || memberId == 0) return false;
    const auto flags = std::span(rights.flags).first(kTongRightCodes.size());
    Order order(Order::kRights, *this);
    // This is the length of the list in bytes, not the number of rights: three rights give 12. It
    // must agree with the codes appended below; without any right it is 0 and no code follows.
    order.u32(memberId).u32(sizeof(uint32_t) * std::ranges::count(flags, true));
    for (size_t right = 0; right < flags.size(); right++)
        if (flags[right]) order.u32(kTongRightCodes[right]);
    return order.Send();
}

// The player's own guild is refused as the enemy.
bool KPlayerTong::ApplyLinuxTongDeclareWar(uint32_t enemyNameId) const {
    if (!CanSign() || enemyNameId == 0 || enemyNameId == m_dwNameId) return false;
    return Order(Order::kWar, *this).value(enemyNameId).Send();
}

bool KPlayerTong::ApplyLinuxTongChangeJobCall(uint32_t memberId, TongFigure figure, std::string_view title) const {
    constexpr size_t kLongest = 8;
    if (!CanSign() || !IsFigure(figure) || title.size() > kLongest) return false;
    // Without a member id only the plain member figure is accepted.
    if (memberId == 0 && figure != TongFigure::Member) return false;
    // Signed by hand as it is not an `Order`: the name id comes before the player's member id, the
    // reverse of the order there.
    return Command(Command::kTitle)
        .u8(FromTheTop(figure))
        .u32(memberId)
        .u32(m_dwNameId)
        .u32(m_dwMemberId)
        .text(title, kNameField)
        .Send();
}

// --- Questions about any guild -----------------------------------------------------------------------------------------------

bool KPlayerTong::ApplyTongBillboard() const { return Command(Command::kBillboard).Send(); }

// These need no membership, as the guild asked about is given by its name id.
bool KPlayerTong::ApplyLinuxTongHead(uint32_t nameId) const { return Ask(Question::kHead, nameId); }
bool KPlayerTong::ApplyLinuxTongAnnouncement(uint32_t nameId) const { return Ask(Question::kAnnouncement, nameId); }
bool KPlayerTong::ApplyLinuxTongFigureCount(uint32_t nameId) const { return Ask(Question::kFigureCount, nameId); }
bool KPlayerTong::ApplyLinuxTongEnterMap(uint32_t nameId) const { return Ask(Question::kEnterMap, nameId); }

// The sorting and the filter stand before the name id and the page behind it, so `Ask` does not
// fit here.
bool KPlayerTong::ApplyLinuxTongMemberPage(uint32_t nameId, uint16_t page, uint8_t sort, uint8_t onlineOnly) const {
    return nameId != 0 && Question(Question::kMemberPage).u8(sort).u8(onlineOnly).u32(nameId).u16(page).Send();
}

bool KPlayerTong::ApplyLinuxTongMemberRight(uint32_t nameId, uint32_t memberId) const {
    return nameId != 0 && memberId != 0 && Question(Question::kMemberRight).u32(nameId).u32(memberId).Send();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KPlayerTong::ApplySndMoney(uint32_t amount) const {
    // The limit is the money of the guild, where `ApplySaveMoney` looks at the player's own.
    if (!m_bInTong || !IsLeader() || amount == 0 || int64_t{amount} > m_nMoney) return false;
    return Command(Command::kSendMoney).u32(m_dwNameId).u32(amount).Send();
}

// Kinds 0 to 6 are sent; any other returns false without a message.
bool KPlayerTong::ApplyInfo(int kind) const {
    constexpr int kLastKind = 6;
    return kind >= 0 && kind <= kLastKind && Command(Command::kInfo).u8(kind).Send();
}

bool KPlayerTong::ApplyLinuxTongConfigureMap(uint32_t nameId) const { return Ask(Question::kConfigureMap, nameId); }
