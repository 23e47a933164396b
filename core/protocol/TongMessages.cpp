// All guild traffic is one message. Its kind stands at offset 3; the newer kinds have a family byte behind that, where the
// older ones have data. A newer kind goes first, and so hides the older one whose data begin with its family.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "base/text/Translate.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/changes/TongChanges.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/TongInfo.h"
#include "core/protocol/TongMembers.h"
#include "core/shell/SystemMessage.h"

#include <algorithm>

namespace KProtocolProcess {
namespace {

using namespace CoreDataChangedId;
using namespace TongMessages;
using WarAction = ZqLinuxNpcRelation::GuildWarCache::Action;

// --- Refusals --------------------------------------------------------------------------------------------------------------

std::string WhyNotCreated(uint8_t code) {
    // Several codes share a text. One that is not listed gives an empty string, and NotCreated
    // then shows just its general line.
    switch (code) {
        case 3:
        case 5: return strCoreInfo["MSG_TONG_CREATE_ERROR04"];
        case 4: return strCoreInfo["MSG_TONG_CREATE_ERROR05"];
        case 6: return strCoreInfo["MSG_TONG_CREATE_ERROR07"];
        case 7: return FormatText(strCoreInfo["MSG_TONG_CREATE_ERROR08"], PlayerSet.m_TongSettings.money);
        case 2:
        case 8: return strCoreInfo["MSG_TONG_CREATE_ERROR09"];
        case 9:
        case 13:
        case 14: return strCoreInfo["MSG_TONG_CREATE_ERROR10"];
        case 10: return strCoreInfo["MSG_TONG_CREATE_ERROR11"];
        case 11: return strCoreInfo["MSG_TONG_CREATE_ERROR12"];
        case 12: return strCoreInfo["MSG_TONG_CREATE_ERROR13"];
        default: return {};
    }
}

void NotCreated(PacketReader in) {
    ShowSystemMessage(translate("Thanh lap bang hoi that bai"));
    if (const std::string why = WhyNotCreated(in.at(4).u8()); !why.empty()) ShowSystemMessage(why);
}

void Refused(PacketReader in) {
    // Kinds 9, 10 and 11 share one handler, so a text is found by kind and code together: code 0
    // means something else for 9 than for 10. A pair that is not listed shows nothing.
    static constexpr struct {
        uint8_t kind, code;
        std::string_view text;
    } kRefusals[] = {
        {9, 0, "Khong du quyen chuyen bang chu"},
        {9, 1, "Muc tieu khong hop le de chuyen bang chu"},
        {9, 2, "Khong the chuyen bang chu"},
        {10, 0, "Khong du quyen doi chuc danh"},
        {10, 1, "Muc tieu khong hop le de doi chuc danh"},
        {10, 2, "Khong the doi chuc danh"},
        {11, 5, "Khong the doi phe bang hoi"},
        {11, 6, "Khong du dieu kien doi phe bang hoi"},
        {11, 7, "Khong du tien de doi phe bang hoi"},
    };
    const uint8_t kind = in.at(3).u8(), code = in.at(8).u8();
    for (const auto& refusal : kRefusals)
        if (refusal.kind == kind && refusal.code == code) ShowSystemMessage(translate(refusal.text));
}

// --- Joining ---------------------------------------------------------------------------------------------------------------

bool s2cTongCreate(PacketReader in) {
    const uint8_t camp = in.u8();
    ClientPlayer().m_Tong.Create(camp, in.text(33));
    return true;
}

/// Somebody asks the player to be let in. The answer names the applicant by the id of the name, so it must be the exact one.
void Application(PacketReader in) {
    const uint32_t id = in.at(4).u32();
    const std::string name = AnyPlayerNameToWire(in.textUpTo(63));
    AskPlayer(QuestionKind::TongApplication,
              FormatText(strCoreInfo["MSG_TONG_TRANSFER_ADD_APPLY"], PlayerNameInText(name)), name, id);
}

void Joined(PacketReader in) {
    const uint8_t camp = in.at(4).u8();
    // The reads run in the order of the declarations. Three fields of 32 bytes from offset 5 end
    // at 101, the shortest message that kKinds lets through.
    const std::string_view name = in.text(kNameField), title = in.text(kNameField), master = in.text(kNameField);
    ClientPlayer().m_Tong.AddTong(camp, name, title, master);
    ZqRefreshSelfTongDisplay();
    CoreDataChanged(PlayerDataRefresh{});
}

// The table demands 428 bytes behind the id, 429 in all, which is the size the record needs. The
// result can therefore be ignored.
void OwnGuild(PacketReader in) { ZqApplySelfTongInfo(in.whole()); }

// --- News of the own guild -------------------------------------------------------------------------------------------------

void Announce(std::string_view text) {
    // Both kinds of announcement end up here and are cut to 255 bytes.
    CoreDataChanged(TongAnnounce{std::string(text.substr(0, kAnnouncementField - 1))});
}

void Announcement(PacketReader in) { Announce(in.at(9).textUpTo(kAnnouncementField)); }

void AnnouncementChanged(PacketReader in) {
    const uint32_t length = in.at(53).u32();
    // A length beyond the end of the message drops the announcement instead of showing a part of
    // it.
    if (length <= in.left()) Announce(in.text(length));
}

void Deposited(PacketReader in) { CoreDataChanged(TongRefresh{{.valueA = in.at(53).i32()}}); }

void Instated(PacketReader in) {
    const bool done = in.at(8).u8() != 0;
    // The wire has the two values in the opposite order to the notice, hence the explicit offsets.
    // The second name also stands before the first.
    KTongNotice notice{.kind = 1, .valueA = in.at(11).u8(), .valueB = in.at(9).u8()};
    notice.secondName = in.at(13).text(kNameField);
    notice.name = in.text(kNameField);
    CoreDataChanged(TongRefresh{std::move(notice), done});
}

void Kicked(PacketReader in) {
    const bool done = in.at(8).u8() != 0;
    // Initialisers in braces are evaluated in order, so valueA is the byte at 9 and valueB the one
    // at 10.
    KTongNotice notice{.valueA = in.u8(), .valueB = in.u8()};
    notice.name = in.text(kNameField);
    CoreDataChanged(TongRefresh{std::move(notice), done});
}

void TitleChanged(PacketReader in) {
    const int figure = in.at(8).u8();
    const uint32_t memberId = in.u32();
    const std::string title(in.text(kLongestName));
    // A title of the player's own also changes the line on the character. The notice below goes
    // out for any member.
    if (KPlayerTong& tong = ClientPlayer().m_Tong; memberId != 0 && memberId == tong.m_dwMemberId) {
        tong.m_szTitle = title;
        ZqRefreshSelfTongDisplay();
    }
    CoreDataChanged(
        TongRefresh{{.secondName = title, .kind = 7, .valueA = figure, .valueB = static_cast<int>(memberId)}});
}

void LineOfCharacter(PacketReader in) {
    // A character that the client does not know is passed over without an error.
    if (KNpc* const npc = NpcOf(in.at(4).u32())) npc->m_szTongDisplay = in.text(KPlayerTong::kLongestLine);
}

// The table holds plain function pointers that take just the reader, so the action is fixed as a
// template argument. The first five bytes, up to and including the family, are cut off; this
// leaves 52 bytes for Declared and 8 for Ended.
template <WarAction kAction>
void War(PacketReader in) {
    KPlayerTong& tong = ClientPlayer().m_Tong;
    tong.m_Wars.receiveAction(kAction, in.whole().subspan(5), tong.GetTongNameID());
}

// --- The kinds -------------------------------------------------------------------------------------------------------------

constexpr int kAnyFamily = -1;
constexpr bool kExactly = true;

// One way to read a message. Handlers get the reader as it stands behind the family byte, so they
// set their own offset or take the whole message.
struct Kind {
    uint8_t kind;
    int family;
    void (*take)(PacketReader);
    size_t length;  ///< bytes behind the id: at least so many
    // For kinds of one fixed size: a longer message is then dropped quietly, not handed to the
    // handler.
    bool exactly = false;
};

// The first row that fits counts.
constexpr Kind kKinds[] = {
    {3, 0x00, CampChanged, 53, kExactly},
    {6, 0x00, AnnouncementChanged, 56},
    {7, 0x00, War<WarAction::Declared>, 56, kExactly},
    {1, 0x10, Deposited, 56, kExactly},
    {9, 0x10, RightsChanged, 20},
    {23, 0x45, War<WarAction::Ended>, 12, kExactly},
    {1, 0x80, Header, 237},
    {3, 0x80, Announcement, 8},
    {12, 0x80, RightsOfMember, 12},
    {13, 0x80, MemberStatusPage, 19},
    {14, 0x80, MemberNamesPage, 9},
    {15, 0x80, Counts, 25},

    {0, kAnyFamily, NotCreated, 4},
    {1, kAnyFamily, Application, 39},
    {2, kAnyFamily, Joined, 100},
    {3, kAnyFamily, OtherGuildAndDirectors, 4987},
    {4, kAnyFamily, OwnState, 385},
    {5, kAnyFamily, Managers, 4127},
    {6, kAnyFamily, Members, 464},
    {7, kAnyFamily, Instated, 76},
    {8, kAnyFamily, Kicked, 42},
    {9, kAnyFamily, Refused, 40},
    {10, kAnyFamily, Refused, 40},
    {11, kAnyFamily, Refused, 40},
    {12, kAnyFamily, GuildNames, 64},
    {16, kAnyFamily, OwnGuild, 428},
    {100, kAnyFamily, LineOfCharacter, 71},
    {101, kAnyFamily, TitleChanged, 44},
    {102, kAnyFamily, CreditChanged, 53},
};

bool s2cExtendTong(PacketReader in) {
    // The wars see every message first; what they accept never reaches the table.
    if (ClientPlayer().m_Tong.m_Wars.receiveLegacy(in.whole())) return true;
    const uint8_t kind = in.at(3).u8(), family = in.u8();
    // Both bytes must exist, even for older kinds that have no family.
    if (!in.ok()) return false;
    // The order of the table decides. Kind 3 with family 0x00 is CampChanged, with 0x80
    // Announcement, and with anything else OtherGuildAndDirectors.
    const auto row = std::ranges::find_if(kKinds, [&](const Kind& each) {
        return each.kind == kind && (each.family == kAnyFamily || each.family == family);
    });
    // An unknown kind is no error; false is kept for messages that are too short.
    if (row == std::end(kKinds)) return true;

    // The id byte is not counted, as in Kind::length. CampChanged with its 53 thus takes a message
    // of 54 bytes, fails one of 53 and ignores one of 55.
    const size_t length = in.whole().size() - 1;
    if (length < row->length) return false;
    if (length == row->length || !row->exactly) row->take(in);
    return true;
}

}  // namespace

Rows TongRows() {
    // Static, so that the table outlives the call.
    static constexpr Row kRows[] = {
        {ServerMessageId::TongCreate, s2cTongCreate},
        {ServerMessageId::ExtendTong, s2cExtendTong},
    };
    return kRows;
}

}  // namespace KProtocolProcess
