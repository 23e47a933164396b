/*
 * Keeps what the server tells about player characters, combos and notices, together with a ranking
 * list fetched from its web site, for a display that asks each frame. Messages fill l_looks and
 * l_announced as they arrive, while Update moves the clocks, lets a combo lapse and starts the
 * downloads. The state belongs to one view, server address and own character; when one of them
 * differs, StartAnew replaces it and raises l_generation. A download carries the generation it was
 * sent under, so a late answer cannot fill the state of another server.
 */
#include "core/feature/ZqExtensionFeatures.h"

#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "base/text/Literals.h"
#include "core/FreshAtStart.h"
#include "core/feature/NpcLooks.h"
#include "core/feature/TopList.h"
#include "core/player/KPlayer.h"
#include "core/protocol/Characters.h"
#include "engine/io/Http.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <cctype>
#include <vector>

using namespace std::chrono_literals;
using Seconds = std::chrono::duration<float>;

namespace {

constexpr Seconds kFetchInterval = 30s, kComboLife = 2s;

/// Whom the state belongs to.
struct Attachment {
    const void* view = nullptr;
    std::string serverAddress;
    uint32_t ownNpcId = 0;
};

struct Announcements {
    std::vector<std::string> notices;  // oldest first
    int comboCount = 0;
    Seconds comboAge{};
};

struct Ranking {
    std::optional<TopList> list;
    uint32_t revision = 0;
    bool fetching = false;
    // Starts at the full interval, so the first Update after a fresh start fetches at once instead
    // of 30 s later.
    Seconds sinceFetch = kFetchInterval;
};

Attachment l_attached;
NpcLooks l_looks;
Announcements l_announced;
Ranking l_ranking;
const FreshAtStart l_fresh(l_attached, l_looks, l_announced, l_ranking);

uint32_t l_generation = 0;  // never goes back: the answer to an old download may still come

}  // namespace

namespace ZqExtensionFeatures {

// --- Characters --------------------------------------------------------------------------------------------------------

bool ReceiveNpcRank(std::span<const uint8_t> message) { return l_looks.ReceiveTitle(message); }
bool ReceiveNpcFeature(std::span<const uint8_t> message) { return l_looks.ReceiveLook(message); }

bool HasVisualEquipment(Visual visual) { return NpcLooks::Wears(visual); }
bool VisualHidden(Visual visual) { return l_looks.IsHidden(visual); }
bool VisualPending(Visual visual) { return l_looks.IsPending(visual); }
bool RequestVisualHidden(Visual visual, bool hide) { return l_looks.RequestHidden(visual, hide); }

// The lookup goes first, so Npc is indexed only with a number that FindNpc accepts.
static const KNpc* FindPlayer(int npc) { return FindNpc(npc) && Npc[npc].IsPlayerKind() ? &Npc[npc] : nullptr; }

// A title from 1 to 105 decides before the faction does. Titles 1 to 60 are six to a faction, so 7
// gives 6 / 6 + 1 = 2; titles 82 to 105 are eight to a faction, so 90 gives 8 / 8 + 11 = 12. Every
// result lies between 0 and 13, which FactionName relies on when it indexes its 14 names.
static int FactionNameIndex(int title, int faction) {
    static constexpr int kOfFaction[] = {1, 8, 5, 9, 3, 6, 7, 10, 2, 4, 11, 12, 13};
    if (title >= 1 && title <= 60) return (title - 1) / 6 + 1;
    if (title >= 61 && title <= 71) return title - 61;
    if (title >= 72 && title <= 81) return title - 71;
    if (title >= 82 && title <= 105) return (title - 82) / 8 + 11;
    return faction >= 0 && faction < std::ssize(kOfFaction) ? kOfFaction[faction] : 0;
}

std::string FactionName(int npc) {
    static const std::string kNames[] = {
        Tcvn3("Vô Phái"),    Tcvn3("Thiếu Lâm"), Tcvn3("Võ Đang"),  Tcvn3("Nga My"),      Tcvn3("Côn Lôn"),
        Tcvn3("Đường Môn"),  Tcvn3("Thúy Yên"),  Tcvn3("Cái Bang"), Tcvn3("Thiên Vương"), Tcvn3("Ngũ Độc"),
        Tcvn3("Thiên Nhẫn"), Tcvn3("Hoa Sơn"),   Tcvn3("Vũ Hồn"),   Tcvn3("Tiêu Dao"),
    };
    const KNpc* const player = FindPlayer(npc);
    return player ? kNames[FactionNameIndex(player->m_nTitleValue, player->m_nFactionIndex)] : std::string();
}

// --- Combo counter and notices -----------------------------------------------------------------------------------------

static void SetCombo(std::string_view digits) {
    constexpr int kHighest = 999;
    // A count that is not all digits changes nothing: the old count stays and goes on ageing.
    if (digits.empty() || digits.find_first_not_of("0123456789") != digits.npos) return;
    int count = 0;
    // The cap is applied at each digit, so the sum stays below 10000 and a long row of digits
    // cannot overflow: "1234" goes 1, 12, 123, 999.
    for (const char digit : digits) count = std::min(count * 10 + digit - '0', kHighest);
    l_announced.comboCount = count;
    l_announced.comboAge = {};
}

void ReceiveTaskMessage(std::span<const uint8_t> bytes) {
    constexpr size_t kLongest = 512, kMostWaiting = 5;
    constexpr std::string_view kCombo = "[LT]";
    if (bytes.size() > kLongest) return;
    std::string_view text = PacketReader(bytes).text(bytes.size());
    // This byte has to go before the prefix is looked for, or a combo message that starts with it
    // would be queued as a notice.
    if (text.starts_with('\x10')) text.remove_prefix(1);
    if (text.empty()) return;
    if (text.starts_with(kCombo)) return SetCombo(text.substr(kCombo.size()));

    // With five waiting, the oldest is thrown away to make room for the new one.
    if (l_announced.notices.size() >= kMostWaiting) TakeNotice();
    l_announced.notices.emplace_back(text);
}

int ComboCount() { return l_announced.comboCount; }

std::optional<std::string> TakeNotice() {
    auto& notices = l_announced.notices;
    if (notices.empty()) return {};
    std::string oldest = std::move(notices.front());
    notices.erase(notices.begin());
    return oldest;
}

// --- The ranking list --------------------------------------------------------------------------------------------------

static int FindByName(const std::map<std::string, int>& numbers, std::string_view name) {
    const auto found = numbers.find(ZqExtensionFeatureData::NameKey(name));
    return found == numbers.end() ? 0 : found->second;
}

int PlayerRank(int npc) {
    const KNpc* const player = FindPlayer(npc);
    if (!player) return 0;
    // The own rank is read from the player, where TakeRanks stores it, and that of others from
    // their character. The list is asked only when that value is below 1.
    const int told = npc == OwnNpcIndex() ? ClientPlayer().m_nRankPosition : player->m_nRankPosition;
    if (told >= 1) return told;
    return l_ranking.list ? FindByName(l_ranking.list->ranks, player->m_szName) : 0;
}

std::optional<int> PlayerLevelForRank(int level, std::string_view name) {
    if (level <= 0 && l_ranking.list) level = FindByName(l_ranking.list->levels, name);
    return level > 0 ? std::optional(level) : std::nullopt;
}

uint32_t RankDataRevision() { return l_ranking.revision; }

static void TakeRanks(const engine::HttpAnswer& answer) {
    // Cleared for a failed answer too, otherwise no further download would start. A failure leaves
    // the earlier list in use.
    l_ranking.fetching = false;
    auto list =
        answer.complete && answer.status == 200 ? ZqExtensionFeatureData::ParseTopList(answer.body) : std::nullopt;
    if (!list) return;
    // Compared before the list is replaced, so a download with the same content does not raise the
    // revision.
    if (list != l_ranking.list) l_ranking.revision++;
    l_ranking.list = std::move(list);
    ClientPlayer().m_nRankPosition = FindByName(l_ranking.list->ranks, OwnName());
}

// The address becomes part of a URL, so a slash, a colon or a blank in it would change what is
// requested. The uint8_t parameter keeps bytes above 127 from reaching isalnum as negative
// numbers, which it does not allow.
static bool IsHostName(std::string_view address) {
    constexpr size_t kLongest = 253;
    return !address.empty() && address.size() <= kLongest &&
           std::ranges::all_of(address, [](uint8_t c) { return std::isalnum(c) || c == '-' || c == '.'; });
}

static void RefreshRanks() {
    if (!IsHostName(l_attached.serverAddress)) return;
    // The interval runs from the sending, not from the answer. Both fields are set before the send
    // because the callback ignores an answer while fetching is false.
    l_ranking.sinceFetch = {};
    l_ranking.fetching = true;
    const std::string site = l_attached.serverAddress + ":" + std::to_string(g_ClientSettings.topListPort);
    engine::http().send({.address = "http://" + site + "/data/toplist.txt", .longestAnswer = TopList::kLongest},
                        nullptr, [generation = l_generation](const engine::HttpAnswer& answer) {
                            if (generation == l_generation && l_ranking.fetching) TakeRanks(answer);
                        });
}

// --- Each frame --------------------------------------------------------------------------------------------------------

uint32_t Generation() { return l_generation; }

static void StartAnew(Attachment attachment) {
    // Must be read before l_attached is overwritten. Reset attaches an empty view, so the next
    // Update counts as a first one again and keeps the looks and notices that came in between.
    const bool isFirst = !l_attached.view;
    l_attached = std::move(attachment);
    l_generation++;
    // The revision goes back to 0 with the list, so two revisions can be compared only within one
    // generation.
    l_ranking = {};
    l_looks.ForgetOwn();
    // A combo that arrived before the first view still gets its full two seconds.
    l_announced.comboAge = {};
    if (isFirst) return;
    l_looks = {};
    l_announced = {};
}

void Reset(const void* view) {
    if (view && view == l_attached.view) StartAnew({});
}

bool Update(const void* view, Seconds dt) {
    const KNpc* const own = FindNpc(OwnNpcIndex());
    if (!view || !own) return false;
    if (view != l_attached.view || g_selectedServerIp != l_attached.serverAddress ||
        own->m_dwServerId != l_attached.ownNpcId)
        StartAnew({view, g_selectedServerIp, own->m_dwServerId});
    l_looks.Step();

    // A negative step cannot turn the clocks back, and a pause of 90 s counts as 60 s, still
    // enough to make both the fetch and the end of a combo due.
    dt = std::clamp<Seconds>(dt, 0s, 60s);
    l_ranking.sinceFetch += dt;
    if (l_ranking.sinceFetch >= kFetchInterval && !l_ranking.fetching) RefreshRanks();
    l_announced.comboAge += dt;
    if (l_announced.comboAge >= kComboLife) l_announced.comboCount = 0;
    return true;
}

}  // namespace ZqExtensionFeatures
