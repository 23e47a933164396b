/*
 * Turns the guild's lists and rights into changes for the listeners. The lists by figure are
 * complete in one message each and are passed on at once. The pages of all members take two:
 * MemberStatusPage keeps the states and asks for the names, and MemberNamesPage joins the answer
 * to the kept states by member id. That step also learns the player's own member id, by which
 * ZqApplyTongRights recognises rights that are the player's own.
 */
#include "core/protocol/TongMembers.h"

#include "core/FreshAtStart.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/TongChanges.h"
#include "core/player/KPlayer.h"
#include "core/protocol/Characters.h"
#include "core/protocol/TongInfo.h"
#include "core/send/ClientMessage.h"

#include <algorithm>

using namespace CoreDataChangedId;

namespace TongMessages {

// --- Lists by figure -------------------------------------------------------------------------------------------------------

namespace {

// Counts in the messages are single bytes and may claim up to 255 rows; the checked lengths cover
// the fields of seven.
constexpr size_t kFigureRows = 7;

/// Where the fields of the first director or manager lie.
struct OfficerRow {
    // Distance from one row to the next, the same for directors and managers.
    static constexpr size_t kSize = 582;
    size_t name, title, online, value, thirdWord;
};

// Each field is found by its offset in the first row plus whole steps: with a name at 88, the
// second row has its name at 88 + 582 = 670. A count of 9 still gives seven rows.
void ShowOfficers(PacketReader in, KTongMemberListHead head, size_t count, OfficerRow at) {
    TongMemberList list{std::move(head)};
    for (size_t i = 0; i < std::min(count, kFigureRows); i++) {
        const size_t step = i * OfficerRow::kSize;
        // Read from the list, because head has been moved from.
        list.rows.push_back({.name = std::string(in.at(at.name + step).text(kNameField)),
                             .figure = list.head.kind,
                             .title = std::string(in.at(at.title + step).text(kNameField)),
                             .online = in.at(at.online + step).i32(),
                             .value = in.at(at.value + step).i32(),
                             .thirdWord = in.at(at.thirdWord + step).i32()});
    }
    CoreDataChanged(std::move(list));
}

KClientTongInfo ReadOtherGuild(PacketReader in) {
    KClientTongInfo info{.recruitingKnown = true};
    info.credit = in.at(8).i32();
    info.camp = in.at(16).u8();
    info.level = info.levelByte = in.u8();
    // Values in braces are read from left to right, so the first comes from right behind the level
    // byte, before the reader jumps to 398 and 658. The next line has to jump back.
    info.extraWords = {in.i32(), in.at(398).i32(), in.at(658).i32()};
    info.recruiting = in.at(26).i32() != 0;
    info.directorCount = in.at(34).u8();
    info.managerCount = in.u8();
    info.memberCount = in.i32();
    info.headWord = in.i32();
    info.announcement = in.text(kAnnouncementField);
    info.name = in.text(kNameField);
    info.masterName = in.at(366).text(kNameField);
    return info;
}

}  // namespace

void OtherGuildAndDirectors(PacketReader in) {
    const KNpc* const npc = NpcOf(in.at(4).u32());
    // Without a known character there is nobody to attach the guild to, so the directors are
    // dropped as well.
    if (!npc) return;
    const KClientTongInfo info = ReadOtherGuild(in);
    const TongFigure figure = npc->IsPlayer() ? ClientPlayer().m_Tong.m_nFigure : TongFigure::None;
    CoreDataChanged(
        TongInfo{info, {{npc->m_szName.substr(0, kNameField), npc->m_dwServerId, npc->m_nPoolIndex, figure}}});
    // The head reports the full number of directors, even where the list is cut to seven.
    ShowOfficers(in, {info.name, TongFigure::Director}, info.directorCount, {948, 916, 1236, 1244, 984});
}

void Managers(PacketReader in) {
    const int start = in.at(20).u8(), count = in.u8();
    const std::string tongName(in.text(kNameField));
    ShowOfficers(in, {tongName, TongFigure::Manager, start}, count, {88, 56, 376, 412, 152});
}

void Members(PacketReader in) {
    const int start = in.at(20).u8();
    // The rows follow one another without gaps, 45 bytes each from offset 150. Seven of them end
    // at 465, exactly the shortest length that kKinds lets through, so the cap keeps the reads
    // inside it.
    const size_t count = std::min<size_t>(in.u8(), kFigureRows);
    const std::string_view commonTitle = in.text(kNameField), tongName = in.text(kNameField);
    const std::string_view menTitle = in.text(kNameField), womenTitle = in.text(kNameField);

    TongMemberList list{{std::string(tongName), TongFigure::Member, start}, std::vector<KTongMemberItem>(count)};
    for (KTongMemberItem& row : list.rows) {
        row.name = in.text(kNameField);
        row.thirdWord = in.i32();
        row.online = in.i32();
        const std::string_view title = in.u8() != 0 ? womenTitle : menTitle;
        // A guild without a title for men or women falls back to the common one.
        row.title = title.empty() ? commonTitle : title;
        row.value = in.i32();
    }
    CoreDataChanged(std::move(list));
}

void GuildNames(PacketReader in) {
    constexpr size_t kMost = 10;
    const size_t count = std::min<size_t>(in.at(44).u8(), kMost);
    // All ten lengths are read even if fewer count, since the names begin behind the tenth.
    const auto lengths = in.at(55).bytes(kMost).first(count);

    TongListMembers list;
    for (const size_t length : lengths) {
        const size_t kept = std::min(length, kLongestName);
        const std::string_view name = in.text(kept);
        // A message that ends too early still yields the names read before.
        if (!in.ok()) break;
        if (kept > 0) list.rows.push_back({.name = std::string(name)});
        // The reader must pass the whole name, not just the kept part: of 40 bytes 31 are kept and
        // 9 skipped, or the next name would start in the middle of this one.
        in.skip(length - kept);
    }
    CoreDataChanged(std::move(list));
}

// --- Pages of all members --------------------------------------------------------------------------------------------------

namespace {

constexpr size_t kPageRows = 25;

// The states of one page, held until their names arrive. A tongId of 0 means that there is no
// page.
struct StatusPage {
    struct Row {
        uint32_t memberId;
        int value;
        TongFigure figure;
        bool online;
    };
    uint32_t tongId = 0;
    int number = 0;
    std::vector<Row> rows;
};

StatusPage l_TongMemberStatusPage;
const FreshAtStart l_fresh(EndOf::Server, l_TongMemberStatusPage);

// The low three bits tell how many steps the member stands below Master, and 0x10 whether he is
// online: 0x12 is two steps below and online. The result is held at 0, so a large step cannot give
// a negative figure.
StatusPage::Row ReadStatus(PacketReader& in) {
    constexpr uint8_t kRankBits = 0x07, kOnline = 0x10;
    const uint32_t memberId = in.u32();
    const int value = in.i32();
    const uint8_t flags = in.u8();
    const int belowMaster = flags & kRankBits;
    return {memberId, value, TongFigure{std::max(static_cast<int>(TongFigure::Master) - belowMaster, 0)},
            (flags & kOnline) != 0};
}

void ZqRequestTongMemberNames(const StatusPage& page) {
    // The same kind and family under which the answer comes back to MemberNamesPage.
    constexpr uint8_t kNames = 14, kQuestion = 0x80;
    if (page.tongId == 0 || page.rows.empty()) return;
    ClientMessage request(ClientMessageId::TongExtension);
    request.length().u8(kNames).u8(kQuestion).u32(page.tongId).u8(page.rows.size());
    for (const auto& row : page.rows) request.u32(row.memberId);
    request.Send();
}

}  // namespace

void MemberStatusPage(PacketReader in) {
    StatusPage page{in.at(5).u32(), in.at(13).u16()};
    const size_t count = std::min<size_t>(in.at(19).u8(), kPageRows);
    while (page.rows.size() < count) page.rows.push_back(ReadStatus(in));
    // Rows are read into a local page first, so a truncated message leaves the kept page as it was
    // and asks for nothing.
    if (!in.ok()) return;
    l_TongMemberStatusPage = std::move(page);
    ZqRequestTongMemberNames(l_TongMemberStatusPage);
}

void MemberNamesPage(PacketReader in) {
    constexpr size_t kRowSize = 4 + kNameField;
    const StatusPage& page = l_TongMemberStatusPage;
    // Names of another guild than the kept page's are still listed, but without states.
    const bool hasStates = in.at(5).u32() == page.tongId;
    const size_t count = std::min<size_t>(in.u8(), kPageRows);
    // Checked once for all rows: 25 names need 25 * 36 = 900 bytes.
    if (in.left() < count * kRowSize) return;

    KPlayerTong& tong = ClientPlayer().m_Tong;
    // Seats count on across pages, 25 to each: page 2 starts at 50.
    int seat = page.number * kPageRows;
    TongMemberList list{{tong.m_szName.substr(0, kLongestName), TongFigure::Member, seat},
                        std::vector<KTongMemberItem>(count)};
    for (KTongMemberItem& row : list.rows) {
        row.memberId = in.u32();
        row.name = in.text(kNameField).substr(0, kLongestName);
        row.listIndex = seat++;
        // Holds for members without a kept state; a state found below overrides it.
        row.online = true;
        const auto status = std::ranges::find(page.rows, row.memberId, &StatusPage::Row::memberId);
        if (hasStates && status != page.rows.end()) {
            row.figure = status->figure;
            row.online = status->online;
            row.value = status->value;
        }
        // The one place here that learns the own id from a list. TitleChanged and the rights
        // compare against it.
        if (!row.name.empty() && row.name == OwnName()) tong.m_dwMemberId = row.memberId;
    }
    CoreDataChanged(std::move(list));
}

// --- Rights ----------------------------------------------------------------------------------------------------------------

/// The reader stands at the number of bytes that the codes take. False: the message has fewer.
static bool ZqApplyTongRights(uint32_t memberId, PacketReader in) {
    const uint32_t size = in.u32();
    // A reader of its own confines the loop to the codes, whatever follows them in the message.
    PacketReader codes(in.bytes(size));
    if (!in.ok()) return false;

    TongRightFlags rights;
    // Takes whole codes only: of 10 bytes, two codes are read and the last 2 bytes ignored.
    while (codes.left() >= sizeof(uint32_t)) {
        // The place of a code in kTongRightCodes is also the place of its flag. Codes that are not
        // in the table are passed over.
        const auto known = std::ranges::find(kTongRightCodes, codes.u32());
        if (known != kTongRightCodes.end()) rights.flags[known - kTongRightCodes.begin()] = true;
    }
    CoreDataChanged(TongMemberPower{memberId, rights});
    // An id of 0 names no member; without the first test it would match a player whose own id is
    // still 0.
    if (memberId != 0 && memberId == ClientPlayer().m_Tong.m_dwMemberId) CoreDataChanged(TongPlayerPower{rights});
    return true;
}

void RightsOfMember(PacketReader in) {
    const uint32_t memberId = in.at(5).u32();
    ZqApplyTongRights(memberId, in);
}

void RightsChanged(PacketReader in) {
    const uint32_t memberId = in.at(13).u32();
    // The notice goes out only when the rights could be read. An answer to a question, above,
    // gives none.
    if (ZqApplyTongRights(memberId, in))
        CoreDataChanged(TongRefresh{{.kind = 1, .valueB = static_cast<int>(memberId)}});
}

}  // namespace TongMessages
