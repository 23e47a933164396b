/*
 * Translates party messages, guild messages and rankings into client records. Parties and guilds
 * tell their kind at offset 3; a table of layouts, searched by it, moves the fixed fields, and
 * texts of varying length are added by hand. Guild ranks 0 to 3 are turned round on the way, so 0
 * becomes 3. Some guild messages are left to the caller, which passes them on unchanged, while a
 * party or guild message whose kind and length don't fit gives no record.
 */
#include "net/bridge/TeamRecords.h"

#include "net/PLAYER_SEND_SELF_TEAM_INFO_DATA.h"
#include "net/PacketReader.h"
#include "net/bridge/RecordLayout.h"

#include <algorithm>
#include <limits>

using Id = ServerMessageId;

// The invitation's name starts at 7 in a record of 39 bytes, so 31 leaves one byte free at the
// end.
static constexpr size_t kLongestName = 31;

// --- Parties -------------------------------------------------------------------------------------------------------------

static constexpr uint8_t kInvitation = 12;

// By the kind at offset 3.
static constexpr RecordLayout kTeam[] = {
    {1, 40, Id::ShowTeamInfo, 37, {{1, 4, 4}, {5, 8, 4}, {9, 12, 16}, {25, 28, 8}, {33, 36, 4}}},
    {2, 309, Id::UpdataSelfTeamInfo, sizeof(PLAYER_SEND_SELF_TEAM_INFO_DATA), {{1, 4, 305}}},
    {3, 4, Id::ApplyTeamInfoFalse, 1, {}},
    {4, 8, Id::CreateTeam, 5, {{1, 4, 4}}},
    {5, 5, Id::ApplyCreateTeamFalse, 2, {{1, 4, 1}}},
    {6, 5, Id::SetTeamState, 3, {{2, 4, 1}}},
    {7, 8, Id::ApplyAddTeam, 5, {{1, 4, 4}}},
    {8, 41, Id::TeamAddMember, 38, {{1, 4, 1}, {2, 5, 4}, {6, 9, 31}}},
    {9, 8, Id::LeaveTeam, 5, {{1, 4, 4}}},
    {10, 12, Id::TeamChangeCaptain, 13, {{1, 4, 4}, {5, 8, 4}}},
    {11, 9, Id::GetTeammateLevel, 6, {{1, 4, 1}, {2, 5, 4}}},
    {kInvitation, 8, Id::TeamInviteAdd, 39, {{3, 4, 4}}},
    {13, 12, Id::TeamChangeCaptain, 13, {{1, 4, 4}, {5, 8, 4}}},
};

static_assert(std::ranges::all_of(kTeam, &RecordLayout::IsSound));

void AppendTeam(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    // Relies on the caller's table, which lets no message under 4 bytes through.
    const uint8_t kind = message[3];
    const auto layout = std::ranges::find(kTeam, kind, &RecordLayout::key);
    // The layout's length is a minimum here, and bytes beyond it are ignored, save for the name in
    // an invitation. In AppendTong it must match exactly.
    if (layout == std::end(kTeam) || message.size() < layout->needs) return;
    auto record = layout->Append(message, out);
    // An invitation has at least 8 bytes by the check above, so the subtraction can't wrap. With
    // 50 bytes, 42 are left and 31 of them are copied.
    if (kind == kInvitation) record.length().copy(7, message.subspan(8, std::min(message.size() - 8, kLongestName)));
}

// --- Guilds --------------------------------------------------------------------------------------------------------------

uint8_t GuildRank(uint8_t rank) { return rank < 4 ? 3 - rank : rank; }

// By the kind at offset 3. These come in one length only.
// clang-format off
static constexpr RecordLayout kTong[] = {
    {2, 109, Id::ExtendTong, 101, {{4, 4, 1}, {5, 13, 31}, {37, 45, 31}, {69, 77, 31}}},
    {4, 115, Id::ExtendTong, 390,
     {{4, 4, 1}, {5, 9, 1, GuildRank}, {6, 10, 1}, {14, 19, 31}, {46, 51, 31}, {78, 83, 31}, {386, 5, 4}}},
    {7, 76, Id::ExtendTong, 77,
     {{4, 4, 4}, {8, 8, 1}, {9, 10, 1, GuildRank}, {10, 9, 1}, {11, 11, 1, GuildRank}, {13, 12, 31}, {45, 44, 31}}},
    {8, 43, Id::ExtendTong, 43, {{4, 4, 4}, {8, 8, 1}, {9, 9, 1, GuildRank}, {10, 10, 1}, {11, 11, 31}}},
    {11, 45, Id::ExtendTong, 45, {{4, 4, 4}, {8, 8, 1, GuildRank}, {9, 9, 4}, {13, 13, 31}}},
    {13, 54, Id::ExtendTong, 54, {{4, 4, 2}, {6, 6, 4}, {10, 10, 4}, {14, 14, 8}, {22, 22, 31}}},
};
// clang-format on
static_assert(std::ranges::all_of(kTong, &RecordLayout::IsSound));

// Applies only to messages that are rebuilt; one that is passed on unchanged keeps the server's
// number.
static uint8_t ClientTongKind(uint8_t kind) {
    switch (kind) {
        case 10: return 100;
        case 11: return 101;
        case 13: return 102;
        default: return kind;
    }
}

// Least and most bytes after the id, by kind, of the guild messages that the client takes as they are.
static constexpr uint16_t kTongCounts[][2] = {
    {4, 4},      {7, 38},  {108, 108}, {4987, 4987}, {385, 385}, {4127, 4127}, {464, 464}, {75, 75}, {42, 42},
    {40, 40},    {40, 40}, {44, 44},   {133, 1023},  {53, 53},   {60, 511},    {75, 75},   {35, 35}, {28, 28},
    {213, 1023}, {3, 3},   {7, 7},     {7, 7},       {142, 142}, {720, 720},   {5, 1023},
};

static bool IsClientTongExtensionLength(uint8_t kind, size_t count) {
    constexpr uint8_t kList = 24;
    // A kind is the index of its pair in the table, so a pair for a new kind must stand at exactly
    // that place.
    if (kind >= std::size(kTongCounts)) return false;
    const auto [least, most] = kTongCounts[kind];
    // Kind 24 has 5 bytes and then entries of 34: a count of 73 holds two entries, and 72 is
    // refused. The test against the least count, 5 for this kind, comes first and keeps count - 5
    // from wrapping.
    return count >= least && count <= most && (kind != kList || (count - 5) % 34 == 0);
}

// An id and a text.
static void AppendTongText(std::span<const uint8_t> message, size_t longest, std::vector<uint8_t>& out) {
    // The record has room for the longest text and one byte more, however short the text is: 40
    // bytes for 31. The message must have at least 8 bytes, which AppendTong checks.
    RecordWriter(out, Id::ExtendTong, 8 + longest + 1)
        .length()
        .put(3, ClientTongKind(message[3]))
        .copy(4, message.subspan(4, 4))
        .copy(8, message.subspan(8, std::min(message.size() - 8, longest)));
}

// True means that the message is dealt with, by a record or by dropping a length that the client
// doesn't take. False means that the caller has to pass it on.
bool AppendTong(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    const uint8_t kind = message[3];
    const size_t size = message.size();
    const auto isThis = [&](const RecordLayout& layout) { return layout.key == kind && layout.needs == size; };
    // The rebuilt forms must be tried before the table of lengths: kind 2 with 109 bytes also fits
    // its pair there, 108, and would otherwise go out unchanged. The layouts start at offset 4, so
    // the length and the kind are filled in afterwards.
    if (const auto layout = std::ranges::find_if(kTong, isThis); layout != std::end(kTong))
        layout->Append(message, out).length().put(3, ClientTongKind(kind));
    else if (kind == 1 && size >= 8 && size <= 39)
        AppendTongText(message, 31, out);
    else if (kind == 10 && size >= 8 && size <= 72)
        AppendTongText(message, 63, out);
    else
        return !IsClientTongExtensionLength(kind, size - 1);
    return true;
}

// --- Rankings ------------------------------------------------------------------------------------------------------------

void AppendLadder(std::span<const uint8_t> message, std::vector<uint8_t>& out) {
    using Limits = std::numeric_limits<int32_t>;
    // Ten server rows from offset 6 make up the 466 bytes that the caller's table demands; ten
    // client rows from offset 5 make 255.
    constexpr size_t kRows = 10, kServerRow = 46, kClientRow = 25, kName = 19;
    RecordWriter record(out, Id::LadderResult, 5 + kClientRow * kRows);
    record.copy(1, message.subspan(1, 4));
    for (size_t i = 0; i < kRows; i++) {
        const auto row = message.subspan(6 + kServerRow * i, kServerRow);
        // The client has only 32 bits for this value, so it is clamped below: 3000000000 becomes
        // 2147483647 instead of turning negative.
        const int64_t value = PacketReader(row).at(32).i64();
        record.row(5 + kClientRow * i)
            .copy(0, row.first(kName))
            .put(20, static_cast<int32_t>(std::clamp<int64_t>(value, Limits::min(), Limits::max())))
            .put(24, row[45]);  // rises or falls
    }
}
