// Nothing calls these yet.

#include "core/shell/KLadder.h"

#include "core/FreshAtStart.h"
#include "net/PacketReader.h"

#include <algorithm>

KLadder Ladder;
static const FreshAtStart l_fresh(Ladder);

static bool IsListed(int faction) { return faction >= -1 && faction <= 9; }

bool KLadder::Init(std::span<const uint8_t> snapshot) {
    // A snapshot of the wrong size leaves the bytes held so far unchanged.
    if (snapshot.size() != kSize) return false;
    std::ranges::copy(snapshot, m_bytes.begin());
    return true;
}

KLadder::List KLadder::GetTopTen(unsigned number) const {
    constexpr unsigned kMasterHandsOfFaction0 = 14, kRichOfFaction0 = 28;
    if (number == 1) return TopTenMasterHand();
    if (number == 2) return TopTenRich();
    if (number == 3) return TopTenKiller();
    // The subtraction is unsigned and may wrap: number 13 becomes -1, the list for those without a
    // faction. Number 30 gives 16, which is not listed, so the rich list of faction 2 is returned.
    const List masterHands = TopTenFacMasterHand(static_cast<int>(number - kMasterHandsOfFaction0));
    return masterHands.empty() ? TopTenFacRich(static_cast<int>(number - kRichOfFaction0)) : masterHands;
}

KLadder::List KLadder::FactionList(size_t offset, int faction) const {
    // Faction -1 comes first in the block: with offset 3000, faction 2 starts at 3750.
    return IsListed(faction) ? ListAt(offset + (faction + 1) * kListSize) : List();
}

int KLadder::FactionFigure(size_t offset, int faction) const {
    return IsListed(faction) ? PacketReader(m_bytes).at(offset + (faction + 1) * sizeof(int32_t)).i32() : 0;
}
