/*
 * Looks up titles by id in a map built from the title table, and stores camps and titles from the
 * server in the identity cache behind State(). FindTitle renews the map on demand before each
 * search. The two Receive functions check everything they were given before they store anything.
 */
#include "core/world/Titles.h"

#include "core/FreshAtStart.h"
#include "core/shell/CoreTables.h"
#include "net/PacketReader.h"

#include <unordered_map>

namespace ZqLinuxNpcIdentity {
namespace {

constexpr uint8_t kCampMessage = 209;
constexpr uint8_t kTitleKind = 0, kTitleForm = 14;

/// The title table by id, and what it was made from.
struct TitleLookup {
    std::unordered_map<uint32_t, Title> titles;
    uint32_t generation = 0;
    // Starts at -1 so that even a table of height 0 counts as not yet read.
    int rows = -1;

    void Renew() {
        // Rebuilt when the cache's generation or the table's height has changed. That drops the
        // old map, and with it the titles that earlier pointers from FindTitle refer to.
        if (generation == State().generation() && rows == g_PlayerTitle.GetHeight()) return;
        *this = {.generation = State().generation(), .rows = g_PlayerTitle.GetHeight()};
        const int ids = g_PlayerTitle.FindColumn("TitleId"), names = g_PlayerTitle.FindColumn("TitleName");
        const int graphics = g_PlayerTitle.FindColumn("SpeicalGraphic");  // so the table spells it
        // Runs from row 2 to the last row inclusive. Of two rows with the same id the later one
        // wins.
        for (int row = 2; row <= rows; row++)
            if (const int id = g_PlayerTitle.GetInteger(row, ids); id > 0)
                titles[id] = {g_PlayerTitle.GetString(row, names).substr(0, 255),
                              g_PlayerTitle.GetInteger(row, graphics)};
    }
};

TitleLookup l_lookup;
const FreshAtStart l_fresh(l_lookup);

}  // namespace

const Title* FindTitle(uint32_t titleId) {
    if (!titleId) return nullptr;
    l_lookup.Renew();
    const auto found = l_lookup.titles.find(titleId);
    return found == l_lookup.titles.end() ? nullptr : &found->second;
}

int TitleGraphic(uint32_t titleId) {
    const Title* title = FindTitle(titleId);
    return title ? title->graphic : 0;
}

bool ReceiveCamp(std::span<const uint8_t> message) {
    PacketReader in(message);
    const uint8_t messageId = in.u8();
    const uint32_t id = in.u32(), camp = in.u32();
    if (!in.ok() || messageId != kCampMessage || !id) return false;
    State().setCamp(id, camp);
    return true;
}

bool ReceiveTitle(uint8_t kind, uint8_t form, int titleId, std::span<const uint8_t> data) {
    // Data of any length but four bytes gives id 0, which the next line refuses. A titleId of 0 is
    // stored, and FindTitle returns null for it.
    const uint32_t id = data.size() == sizeof(id) ? PacketReader(data).u32() : 0;
    if (kind != kTitleKind || form != kTitleForm || titleId < 0 || !id) return false;
    State().setTitle(id, titleId);
    return true;
}

}  // namespace ZqLinuxNpcIdentity
