#include "core/send/Foundry.h"

#include "core/FreshAtStart.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/send/ClientMessage.h"
#include "net/bridge/ItemPlace.h"

#include <algorithm>
#include <vector>

static constexpr uint8_t kDefaultScheme = 1;
static constexpr size_t kEntries = 8;  // of each of the message's two lists

// By type. The extra items lie in the eight slots behind the main ones.
static constexpr struct {
    size_t mainSlots;
    bool takesExtras;
} kOperations[] = {{3, false}, {3, false}, {3, false}, {3, true}, {2, false}, {3, true}, {8, true}};

static std::optional<uint8_t> l_scheme;  // none while the window is closed
static std::optional<int> l_pendingType;
static const FreshAtStart l_fresh(l_scheme);
static const FreshAtStart l_ofServer(EndOf::Server, l_pendingType);

bool SetClientFoundryResourceScheme(uint32_t scheme) {
    if (l_pendingType) return false;
    l_scheme = scheme > UINT8_MAX ? kDefaultScheme : scheme;
    return true;
}

void ClearClientFoundrySession() { l_scheme.reset(); }

// Where the item lies; none for one that the request may not name. `used` collects those that it has named.
static std::optional<ItemPos> BuildCompoundItemEntry(int item, bool refuseBound, std::vector<int>& used) {
    if (!IsItemIndex(item) || std::ranges::count(used, item)) return {};
    if (Item[item].m_ID == 0 || (refuseBound && Item[item].m_Bound > 0)) return {};
    const KItemList& list = ClientPlayer().m_ItemList;
    const ItemPos& pos = list.Slot(list.SearchItemsIdx(Item[item].m_ID)).pos;
    if (pos.place < pos_hand || pos.x < 0 || pos.y < 0) return {};
    used.push_back(item);
    return pos;
}

static void WriteEntries(ClientMessage& message, const std::vector<ItemPos>& entries) {
    for (const ItemPos& pos : entries) message.i32(ItemPlaceToServer(pos.place)).i32(pos.x).i32(pos.y);
    message.zeros((kEntries - entries.size()) * 3 * sizeof(int32_t));
}

bool SendClientCmdComp(const FoundrySlots& items, int operation, int32_t value) {
    if (operation < 1 || operation > std::ssize(kOperations) || !l_scheme || l_pendingType) return false;
    const int type = operation - 1;
    const auto [mainSlots, takesExtras] = kOperations[type];

    std::vector<int> used;
    std::vector<ItemPos> mains, extras;
    for (size_t slot = 0; slot < mainSlots + (takesExtras ? kEntries : 0); slot++) {
        const bool extra = slot >= mainSlots;
        if (extra && items[slot] <= 0) continue;
        const auto entry = BuildCompoundItemEntry(items[slot], extra, used);
        if (!entry) return false;
        (extra ? extras : mains).push_back(*entry);
    }

    ClientMessage message(ClientMessageId::Compound);
    WriteEntries(message.u8(type).i32(mains.size()), mains);
    WriteEntries(message.u8(extras.size()), extras);
    if (!message.i32(value).u8(*l_scheme).Send()) return false;
    l_pendingType = type;
    return true;
}

std::optional<int> GetClientFoundryPendingType() { return l_pendingType; }

bool CompleteClientFoundryRequest(int type) {
    if (l_pendingType != type) return false;
    l_pendingType.reset();
    return true;
}

std::string_view GetClientFoundryResultText(int code) {
    static constexpr std::string_view kTexts[kLastFoundryResult + 1] = {
        "Thao tac thanh cong.",
        "Thao tac that bai.",
        "Khong du tien.",
        "Vat pham da dat cap toi da.",
        "Khong du nguyen lieu.",
        "Cap vat pham khong phu hop.",
        "Vat pham khong co thuoc tinh phu hop voi thao tac nay.",
        "Ngu hanh khong phu hop.",
        "Nguyen lieu khong dung cong thuc.",
        "Cong thuc phu hop.",
        "Thao tac khong hop le.",
    };
    return code >= 0 && code <= kLastFoundryResult ? kTexts[code] : "May chu tra ve ket qua khong xac dinh.";
}
