/*
 * Turns the server's ranking messages into data for the client. The list of ladders and a page of
 * one ladder are built as change records and moved into CoreDataChanged, while the battle ladder
 * is copied as a whole into the player.
 */
#include "core/changes/CoreDataChanged.h"
#include "core/changes/NoticeChanges.h"
#include "core/player/KPlayer.h"
#include "core/protocol/KProtocolProcess.h"

namespace KProtocolProcess {
namespace {

bool LadderList(PacketReader in) {
    constexpr uint32_t kMost = 255;
    const uint32_t count = in.at(3).u32();
    if (!in.ok()) return false;
    // Too large a count drops the whole list but still counts as handled, unlike a message too
    // short to hold the count, which returns false.
    if (count > kMost) return true;

    CoreDataChangedId::RankIndex index;
    // Ends at the count or when less than a whole word is left: a count of 5 with 12 bytes behind
    // it gives 3 entries. Of each word the low 16 bits are kept as the id.
    while (index.entries.size() < count && in.left() >= sizeof(uint32_t))
        index.entries.push_back({.appended = 1, .sortFlag = 1, .id = static_cast<uint16_t>(in.u32())});
    if (!index.entries.empty()) CoreDataChanged(std::move(index));
    return true;
}

bool LadderResult(PacketReader in) {
    // The message has no row count, so a page is always built with ten rows.
    constexpr size_t kRows = 10;
    CoreDataChangedId::RankData page{static_cast<uint16_t>(in.u32()), std::vector<KRankMessage>(kRows)};
    for (KRankMessage& row : page.rows) {
        const std::string_view name = in.text(20);
        row.name = name;
        row.nameLength = static_cast<int16_t>(name.size());
        row.value = in.i32();
        row.trend = in.i8();
    }
    CoreDataChanged(std::move(page));
    return true;
}

bool s2csyncrankdata(PacketReader in) {
    ClientPlayer().m_BattleLadder = in.at(65).record<BattleLadder>();
    return true;
}

}  // namespace

Rows RankingRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::LadderResult, LadderResult},
        {ServerMessageId::LadderList, LadderList},
        {ServerMessageId::Syncrankdata, s2csyncrankdata},
    };
    return kRows;
}

}  // namespace KProtocolProcess
