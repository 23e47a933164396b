/*
 * Takes the titles and looks that the server tells by NPC id and puts them on the player
 * characters once those are there. The Receive methods check and store; Step hands over what has
 * found its character and drops what has waited too long. For the own mask and mantle it also
 * tracks the worn item, the server's word and an open request. RequestHidden only sends: the shown
 * state changes when a look comes back through Step and Apply.
 */
#include "core/feature/NpcLooks.h"

#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/ServerPort.h"
#include "core/send/ClientMessage.h"
#include "core/world/KNpcSet.h"
#include "engine/app/Clock.h"
#include "net/PacketReader.h"

#include <algorithm>

using namespace std::chrono_literals;

constexpr auto kWaitForCharacter = 10s, kWaitForAnswer = 2s;

// --- What the server says ----------------------------------------------------------------------------------------------

template <class Value>
void NpcLooks::Keep(std::map<uint32_t, Waiting<Value>>& waiting, uint32_t npcId, const Value& value) {
    // A full map turns new ids away but still updates those it has; a newer value also starts the
    // wait again.
    if (waiting.size() < kMaxNpc || waiting.contains(npcId))
        waiting[npcId] = {value, engine::clock().steady() + kWaitForCharacter};
}

bool NpcLooks::ReceiveTitle(std::span<const uint8_t> message) {
    constexpr size_t kId = 165, kSize = 6;
    PacketReader in(message);
    const uint8_t id = in.u8(), title = in.u8();
    const uint32_t npcId = in.u32();
    if (message.size() != kSize || id != kId || npcId == 0) return false;
    Keep(m_titles, npcId, title);
    return true;
}

bool NpcLooks::ReceiveLook(std::span<const uint8_t> message) {
    constexpr size_t kId = 173, kSize = 22;
    PacketReader in(message);
    const uint8_t id = in.u8();
    const uint32_t npcId = in.u32();
    if (message.size() != kSize || id != kId || npcId == 0) return false;

    const auto word = [&]() -> int {
        const uint16_t value = in.u16();
        return value == 0xFFFF ? -1 : value;
    };
    Look look;
    const bool maskShown = in.skip(1).u8() == 1;
    if (const int mask = in.i32(); maskShown) look.mask = mask;
    for (int& each : look.appearance) each = word();
    look.mantle = word();
    Keep(m_looks, npcId, look);
    return true;
}

// --- Each frame --------------------------------------------------------------------------------------------------------

static int WornItem(NpcLooks::Visual visual) {
    const EquipPart part = visual == NpcLooks::Visual::Mask ? EquipPart::Mask : EquipPart::Pifeng;
    return ClientPlayer().m_ItemList.GetEquipment(part);
}

void NpcLooks::WatchSlot(Visual visual) {
    const int item = WornItem(visual);
    const uint32_t itemId = IsItemIndex(item) ? Item[item].m_ID : 0;
    // Another item, or an empty slot with id 0, drops the server's word and the open request,
    // which concerned the old item.
    if (itemId != Own(visual).itemId) Own(visual) = {.itemId = itemId};
}

void NpcLooks::Apply(int npc, const Look& look) {
    Npc[npc].m_nMaskTemplate = std::max(look.mask, 0);
    Npc[npc].m_nCloakType = std::max(look.mantle, 0);
    Npc[npc].m_nAppearance = look.appearance;
    if (npc != OwnNpcIndex()) return;
    // Leaves out pendingUntil, which returns to its default: a look for the own character ends the
    // wait for an answer.
    Own(Visual::Mask) = {Own(Visual::Mask).itemId, look.mask < 0};
    Own(Visual::Mantle) = {Own(Visual::Mantle).itemId, look.mantle < 0};
}

template <class Map, class Give>
static void GiveToPlayers(Map& waiting, Give give) {
    std::erase_if(waiting, [&](const auto& entry) {
        const int npc = NpcSet.SearchID(entry.first);
        // The deadline counts only while the character is missing or no player; otherwise even an
        // overdue entry is given.
        if (!npc || !Npc[npc].IsPlayerKind()) return engine::clock().steady() >= entry.second.until;
        give(npc, entry.second.value);
        return true;
    });
}

void NpcLooks::Step() {
    // The slots come first: Apply keeps the item id it finds, and a change of id noticed later
    // would wipe the word just stored.
    WatchSlot(Visual::Mask);
    WatchSlot(Visual::Mantle);
    GiveToPlayers(m_titles, [](int npc, uint8_t title) { Npc[npc].m_nTitleValue = title; });
    GiveToPlayers(m_looks, [this](int npc, const Look& look) { Apply(npc, look); });
}

// --- The own switch ----------------------------------------------------------------------------------------------------

bool NpcLooks::Wears(Visual visual) { return FindNpc(OwnNpcIndex()) && IsItemIndex(WornItem(visual)); }

bool NpcLooks::IsHidden(Visual visual) const {
    if (!Wears(visual)) return false;
    const int look = visual == Visual::Mask ? OwnNpc()->m_nMaskTemplate : OwnNpc()->m_nCloakType;
    // Until the server has spoken on this item, a look of 0 on the character counts as hidden.
    return Own(visual).hidden.value_or(look < 1);
}

bool NpcLooks::IsPending(Visual visual) const { return Own(visual).pendingUntil > engine::clock().steady(); }

bool NpcLooks::RequestHidden(Visual visual, bool hide) {
    constexpr uint8_t kMask = 19, kMantle = 20;
    if (!g_pServer->IsConnected() || !Wears(visual) || IsPending(visual)) return false;
    ClientMessage request(ClientMessageId::Extension);
    if (!request.length().u8(visual == Visual::Mask ? kMask : kMantle).u8(!hide).zeros(4).Send()) return false;
    // Set only after a successful send, so a failed one can be repeated at once; without an answer
    // the next try must wait two seconds.
    Own(visual).pendingUntil = engine::clock().steady() + kWaitForAnswer;
    return true;
}
