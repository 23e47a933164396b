/*
 * Decodes the messages that describe a guild into a KClientTongInfo and passes it on as a TongInfo
 * change. Header replaces the kept head, while Counts, CampChanged and CreditChanged alter a few
 * values in it and announce a copy of the whole. OwnState and ZqApplySelfTongInfo build a head of
 * their own, which is announced but not kept. Handlers that write m_Tong do so before they
 * announce, so a listener that reads the player finds the new values.
 */
#include "core/protocol/TongInfo.h"

#include "core/FreshAtStart.h"
#include "core/bridge/TongDisplay.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/changes/TongChanges.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <algorithm>
#include <climits>
#include <optional>

using namespace CoreDataChangedId;
using namespace TongMessages;

static std::optional<KClientTongInfo> l_ClientTongInfoCache;  // of whichever guild was looked at last
static const FreshAtStart l_fresh(EndOf::Character, l_ClientTongInfoCache);

// The level is kept as it came; the byte beside it is clamped, so 300 gives 255 and -1 gives 0.
static void SetLevel(KClientTongInfo& info, int level) {
    info.level = level;
    info.levelByte = std::clamp(level, 0, UINT8_MAX);
}

// The wire has 64 bits and the head an int: 3,000,000,000 becomes INT_MAX, a negative amount 0.
static int ReadCredit(PacketReader& in) { return static_cast<int>(std::clamp<int64_t>(in.i64(), 0, INT_MAX)); }

/// The kept head, or when there is none as much of the own guild's as the player knows.
static KClientTongInfo& ZqFillTongInfoCache() {
    if (l_ClientTongInfoCache) return *l_ClientTongInfoCache;
    const KPlayerTong& tong = ClientPlayer().m_Tong;
    KClientTongInfo& info = l_ClientTongInfoCache.emplace();
    info.name = tong.m_szName.substr(0, kLongestName);
    info.masterName = tong.m_szMasterName.substr(0, kLongestName);
    info.camp = tong.m_nCamp;
    info.credit = tong.m_nMoney;
    // Takes off the one that Header adds to its sum. The max keeps a count of 0 from turning into
    // -1.
    info.memberCount = std::max(tong.m_nMemberCount, 1) - 1;
    SetLevel(info, tong.m_nLevel);
    return info;
}

static KClientTongInfo& OwnTongInfo() {
    // The kept head may belong to another guild, and the own camp or credit must not be written
    // into that. Names in heads hold at most 31 bytes, so the own name is cut likewise before
    // comparing.
    if (l_ClientTongInfoCache && l_ClientTongInfoCache->name != ClientPlayer().m_Tong.m_szName.substr(0, kLongestName))
        l_ClientTongInfoCache.reset();
    return ZqFillTongInfoCache();
}

void ZqRefreshSelfTongDisplay() {
    if (!ClientPlayer().m_Tong.ShowOnCharacter()) return;
    const KNpc& own = *OwnNpc();
    ZqRememberLinuxTongDisplayText(own.m_dwServerId, own.m_nTongNameId, own.m_szTongDisplay);
}

static void BecomeMember(const KClientTongInfo& info, TongFigure figure, std::string_view title) {
    KPlayerTong& tong = ClientPlayer().m_Tong;
    tong.Join(info.name, figure, info.camp, title, info.masterName);
    tong.m_nLevel = info.level;
    tong.m_nMoney = info.credit;
    tong.m_nMemberCount = info.memberCount;
    tong.GiveCampToCharacter(info.camp);
    ZqRefreshSelfTongDisplay();
}

bool ZqApplySelfTongInfo(std::span<const uint8_t> record) {
    constexpr size_t kSize = 429;
    // Comes before the first read, so a short record changes nothing.
    if (record.size() < kSize) return false;
    PacketReader in(record);
    KClientTongInfo info{.recruitingKnown = true};
    const bool inTong = in.at(6).u8() != 0;
    info.camp = in.u8();
    const TongFigure figure{in.u8()};
    info.memberCount = in.at(10).i32();
    // Managers come before directors here; OwnState reads the two the other way round.
    info.managerCount = in.u8();
    info.directorCount = in.u8();
    info.name = in.text(kNameField);
    const std::string_view title = in.text(kNameField);
    info.masterName = in.text(kNameField);
    info.headWord = in.at(144).i32();
    info.announcement = in.text(kAnnouncementField);
    info.credit = in.at(408).i32();
    SetLevel(info, in.u8());
    info.extraWords[0] = in.at(417).i32();
    info.recruiting = in.i32() != 0;

    // The flag decides what happens to the player's own membership. The head is announced in both
    // cases.
    if (inTong) {
        BecomeMember(info, figure, title);
    } else {
        ClientPlayer().m_Tong.Clear();
        ClientPlayer().m_Tong.ClearFromCharacter();
    }
    CoreDataChanged(TongInfo{std::move(info)});
    CoreDataChanged(PlayerDataRefresh{});
    return true;
}

void TongMessages::OwnState(PacketReader in) {
    constexpr size_t kMemberIdAt = 386;
    constexpr size_t kMadeOfShortForm = 390;  // what a game server sends in 115 bytes has none of the figures
    KPlayerTong& tong = ClientPlayer().m_Tong;
    // The id is optional: the shortest message let through has 386 bytes, which leaves 0 here, and
    // the former id stays.
    if (in.at(kMemberIdAt).left() >= sizeof(uint32_t)) tong.m_dwMemberId = in.u32();
    // With the kept head gone, a later Counts starts again from what the player knows of the own
    // guild.
    if (in.at(4).u8() == 0) l_ClientTongInfoCache.reset();
    tong.SetSelfInfo(in.whole());
    ZqRefreshSelfTongDisplay();

    KClientTongInfo info;
    info.camp = in.at(6).u8();
    SetLevel(info, in.u8());
    info.recruitingKnown = in.whole().size() != kMadeOfShortForm;
    info.directorCount = in.u8();
    info.managerCount = in.u8();
    info.memberCount = in.i32();
    info.name = in.text(kNameField);
    info.masterName = in.at(78).text(kNameField);
    info.headWord = in.i32();
    info.announcement = in.text(kAnnouncementField);
    info.credit = in.i32();
    info.extraWords[0] = in.i32();
    info.recruiting = in.i32() != 0;
    CoreDataChanged(TongInfo{std::move(info)});
    CoreDataChanged(PlayerDataRefresh{});
}

void TongMessages::Header(PacketReader in) {
    // A new head rather than an update: fields that this message lacks, such as the announcement,
    // must not survive from the guild before.
    KClientTongInfo& info = l_ClientTongInfoCache.emplace();
    info.name = in.at(5).text(kLongestName);
    info.masterName = in.at(37).text(kLongestName);
    info.camp = in.at(73).u8();
    info.credit = ReadCredit(in);
    SetLevel(info, std::max(in.i32(), 0));
    info.memberCount = in.at(120).u16();
    info.managerCount = in.u16();
    info.directorCount = in.u16();
    info.extraWords[0] = in.at(204).i32();

    // The head may be of any guild, so the player's own figures change only if the names agree.
    // Two empty names do not count as agreement.
    if (KPlayerTong& tong = ClientPlayer().m_Tong; !info.name.empty() && info.name == tong.GetTongName()) {
        tong.m_nMoney = info.credit;
        tong.m_nLevel = info.level;
        tong.m_nCamp = info.camp;
        // Sums the three separate figures and one more: 10, 3 and 2 make 16.
        tong.m_nMemberCount = info.memberCount + info.managerCount + info.directorCount + 1;
        tong.m_szMasterName = info.masterName;
    }
    CoreDataChanged(TongInfo{info});
}

void TongMessages::Counts(PacketReader in) {
    // No guild name is read from this message; the counts go into the head at hand.
    KClientTongInfo& info = ZqFillTongInfoCache();
    info.directorCount = in.at(12).u16();
    info.managerCount = in.at(16).u16();
    info.memberCount = in.at(20).u16();
    CoreDataChanged(TongInfo{info});
}

void TongMessages::CampChanged(PacketReader in) {
    constexpr int kFirstCampNotice = 9;  // plus the camp
    const int camp = in.at(53).u8();
    if (!IsTongCamp(camp)) return;
    KPlayerTong& tong = ClientPlayer().m_Tong;
    tong.m_nCamp = camp;
    tong.GiveCampToCharacter(camp);
    // m_Tong already has the new camp, so a head filled just now agrees. One that was kept still
    // needs the assignment below.
    KClientTongInfo& info = OwnTongInfo();
    info.camp = camp;
    CoreDataChanged(TongInfo{info});
    CoreDataChanged(TongRefresh{{.kind = kFirstCampNotice + camp}});
    CoreDataChanged(PlayerDataRefresh{});
}

void TongMessages::CreditChanged(PacketReader in) {
    KTongNotice notice;
    notice.kind = in.at(4).u8() == 0 ? 1 : 0;
    const bool done = in.u8() != 0;
    notice.valueA = in.at(10).i32();
    const int credit = notice.valueB = ReadCredit(in);
    notice.name = in.text(kLongestName);

    // A refusal leaves the credit alone but still reaches the listener, through the notice with
    // done false.
    if (done) {
        KClientTongInfo& info = OwnTongInfo();
        ClientPlayer().m_Tong.m_nMoney = info.credit = credit;
        CoreDataChanged(TongInfo{info});
    }
    CoreDataChanged(TongRefresh{std::move(notice), done});
}
