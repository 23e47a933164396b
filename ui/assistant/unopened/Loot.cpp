// Nothing calls these yet.

#include "ui/assistant/unopened/Loot.h"

#include "assistant/nav/KScenePlaceCVN.h"
#include "base/common/KStrBase.h"
#include "base/text/DamagedTexts.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/send/ClientMessage.h"
#include "core/world/KObj.h"

#include <algorithm>

namespace earlier {

using enum KeepReason;

// Walks to loot on the ground and picks it up, then throws equipment that no rule keeps out of the
// bag. VLCollect drives both halves: SearchObj chooses an object that CheckObj and IsWantedItem
// let through, and FilterItems asks KeepTheItem about what lies in the bag. The halves are joined
// by m_handled, which remembers the item ids that were picked up so that a thrown item is not
// taken again. The walk to an object is announced in g_WalkState.m_nStatus, and Movement::VLMove
// gives no orders while that says kToObject.
static constexpr auto kFirstMagicAttribute = MagicAttribId::weapondamagemin_v;

// --- What is kept ----------------------------------------------------------------------------------------------------

bool IsInList(const LegacyLists::Names& list, std::string_view name) {
    return std::ranges::count(list, g_StrLower(std::string(name.substr(0, LegacyLists::kLongestName))));
}

// Unlike IsInList, this compares the name as it stands, without lowering or cutting it. An entry
// with the value 5 fits every series, one with the value 2 just items whose m_Series is 2.
static bool IsInRedList(const LegacyLists& lists, const KItem& item) {
    constexpr int kAnySeries = 5;
    return std::ranges::any_of(lists.m_RedList, [&](const LegacyLists::RedName& entry) {
        return entry.name == item.m_Name && (entry.value == kAnySeries || entry.value == item.m_Series);
    });
}

// The attributes are tried in the item's order, and the first that fits decides the reason. A rule
// holds a row of m_AttributeNames and a bound that value1 must exceed: with a bound of 10, a value
// of 10 does not keep the item and 11 does.
static KeepReason CheckItemAttrib(const LegacyLists& lists, const KItem& item) {
    const auto rules =
        std::span(lists.m_AttributeRules).first(std::min(lists.m_AttributeRules.size(), LegacyLists::kMostAttributes));
    for (const KMagicAttrib& attribute : item.m_MagicAttribs) {
        const MagicAttribId id = attribute.attribId;
        if (id < kFirstMagicAttribute) continue;
        if (id == MagicAttribId::indestructible_b || id == MagicAttribId::ignoredefense_p) return RareAttribute;
        if (id >= MagicAttribId::steallifeenhance_p && id <= MagicAttribId::earthskill_v) return SkillAttribute;
        for (const auto& [row, minimum] : rules)
            if (row < std::ssize(lists.m_AttributeNames) && lists.m_AttributeNames[row].id == int(id) &&
                attribute.value1 > minimum)
                return AttributeRule;
    }
    return None;
}

// The first check that applies gives the reason, so their order matters. Any result but None means
// "keep", and this includes NoEquipment, so FilterItems leaves other things in the bag alone. When
// selling, purple items lose their protection and the price and level bounds are ignored, but the
// attribute rules are always asked.
KeepReason KeepTheItem(const State& state, const KItem& item, bool selling) {
    constexpr int kRingKind = 37, kJewelKind = 36, kLastPlainMount = 4;
    if (!item.IsEquipment()) return NoEquipment;
    if (item.m_Bound || item.IsGold() || item.IsPlatina()) return Special;
    if (item.IsPurple() && !selling) return Purple;

    // Counts the attributes that stand before the first one below kFirstMagicAttribute. If that
    // one is at index 4, the item has 4; without such a one, the whole length counts.
    const auto firstPlain = std::ranges::find_if(
        item.m_MagicAttribs, [](const KMagicAttrib& attribute) { return attribute.attribId < kFirstMagicAttribute; });
    const int attributes = firstPlain - item.m_MagicAttribs.begin();
    if (const int ring = state.Number("RingNumAttr"), jewel = state.Number("JewryNumAttr"); ring > 0 || jewel > 0) {
        if (item.m_TableColumn6 == kRingKind && attributes >= ring) return Ring;
        if (item.m_TableColumn6 == kJewelKind && attributes >= jewel) return Jewel;
    }
    if (item.GetEquipmentKind() == EquipmentKind::Mask) return Mask;
    if (item.GetEquipmentKind() == EquipmentKind::Horse && item.m_ParticularType > kLastPlainMount)
        return KeepReason::Mount;
    if (IsInRedList(state.lists, item)) return RedList;

    // A setting of 0 switches the bound off, and the bound itself is not enough: with KeepLevel at
    // 60, level 60 is not kept for its level, but 61 is.
    const auto exceeds = [&](int value, std::string_view key) {
        return !selling && state.Number(key) > 0 && value > state.Number(key);
    };
    if (exceeds(item.m_Price, "KeepPrices")) return Price;
    if (exceeds(item.m_Level, "KeepLevel")) return Level;
    return selling || state.Chose("PickUpEquip", "PickUpEquip3") ? CheckItemAttrib(state.lists, item) : None;
}

// --- What is picked up -----------------------------------------------------------------------------------------------

void Loot::VLCollect() {
    if (!OwnNpc() || !m_state.IsOn("AutoPickUp") || (InTown() && !m_state.IsOn("AutoPickUpInCity"))) return;
    SearchObj(m_state.Number("PickUpRange"));
    if (InTown() || m_state.Chose("PickUpEquip", "PickUpEquip1")) return;

    // SearchObj has already run at this point, so CheckObj works with the value from the call
    // before.
    m_filters = m_state.Chose("PickUpEquip", "PickUpEquip3") || m_state.Number("KeepPrices") > 0 ||
                m_state.Number("KeepLevel") > 0;
    const int count = ClientPlayer().m_ItemList.GetItemCount();
    // FilterItems returns true after throwing one item away. The count is then not recorded, so a
    // later tidying goes on with the next item, and sorting waits until nothing is left to throw.
    if (!(m_filters || m_state.IsOn("AutoSort")) || !m_tidies() || count == m_sortedCount || FilterItems()) return;
    m_sortedCount = count;
    if (m_state.IsOn("AutoSort")) ClientMessage(ClientMessageId::AutoCollect).zeros(5).Send();
}

bool Loot::FilterItems() const {
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items()) {
        if (!m_filters || slot.pos.place != pos_equiproom || KeepTheItem(m_state, Item[slot.item], false) != None)
            continue;
        ClientPlayer().AutoAwayItem(Item[slot.item].m_ID);
        return true;
    }
    return false;
}

// Settles genre first, then colour and size. Under PickUpEquip2, an item at least 2 wide that
// covers 3 cells or more is refused: 2 by 2 is left lying, while 2 by 1 and 1 by 4 are taken.
bool Loot::IsWantedItem(const KObj& object) const {
    constexpr int kUnwantedGrade = 4;
    constexpr int kUnwantedGenres[] = {18, 20}, kThingGenre = 19, kLastEquipmentGenre = 37;
    const GroundItem& item = object.m_Item;
    if (std::ranges::count(kUnwantedGenres, item.genre)) return false;
    if (item.genre > kLastEquipmentGenre || item.genre == kThingGenre) return m_state.IsOn("AutoPickUpThing");

    const auto chose = [this](std::string_view option) { return m_state.Chose("PickUpEquip", option); };
    if (chose("PickUpEquip1") || (object.m_nColorIndex == 0 && !chose("PickUpEquip5"))) return false;
    if (object.m_nColorIndex == kUnwantedGrade && m_state.Chose("NumAttribute", "NumAttribute7")) return false;
    return !(chose("PickUpEquip2") && item.width >= 2 && item.width * item.height >= 3);
}

bool Loot::CheckObj(const KObj& object) const {
    if (!object.m_dwId || !object.IsLoot()) return false;
    if (object.m_Kind == ObjKind::Money) return m_state.IsOn("AutoPickUpThing");
    const GroundItem& item = object.m_Item;
    // The same item id under another object id means that the item was handled before and has been
    // dropped again. The same object id is no obstacle, so a pick-up that did not succeed can be
    // repeated.
    const auto wasThrown = [&](const Handled& entry) {
        return entry.itemId == item.itemId && entry.objectId != object.m_dwId;
    };
    return IsWantedItem(object) && object.m_Name.find(DamagedTexts::kGoldenPouch) == std::string::npos &&
           !IsInList(m_state.lists.m_BlackList, object.m_Name) &&
           !(m_filters && (item.itemId <= 0 || std::ranges::any_of(m_handled, wasThrown))) &&
           ClientPlayer().m_ItemList.Room(room_equiproom).FindRoom(item.width, item.height);
}

// Keeps one entry for an item id, with the object id it was first seen under. The 61st entry
// pushes out the oldest.
void Loot::Remember(const KObj& object) {
    constexpr size_t kMost = 60;
    m_tries = 0;
    if (std::ranges::count(m_handled, object.m_Item.itemId, &Handled::itemId)) return;
    m_handled.push_back({object.m_Item.itemId, object.m_dwId});
    if (m_handled.size() > kMost) m_handled.pop_front();
}

void Loot::SearchObj(int radius) {
    constexpr int kReach = 48, kMostTries = 150;
    KNpc& own = *OwnNpc();
    int& status = g_WalkState.m_nStatus;
    m_calls++;
    // Ends the mark of the last pick-up, and on every 150th call also a walk to an object, so that
    // a stale kToObject cannot hold up VLMove for good.
    if (status == kPickedUp || (status == kToObject && m_calls % kMostTries == 0)) status = kIdle;

    const KObj* nearest = nullptr;
    for (const KObj& object : Object_) {
        const int distance = Distance(own.GetMpsPos(), object.GetMpsPos());
        if (distance == 0 || !CheckObj(object)) continue;
        // Whatever is within reach is picked up at once, even if a nearer object comes later in
        // the pool, and without regard to the radius.
        if (distance < kReach) {
            Remember(object);
            if (m_state.IsOn("DontMiss") && m_calls % 80 > 10) status = kPickedUp;
            return ClientPlayer().PickUpObj(object.m_nIndex);
        }
        if (distance >= radius) continue;
        // The radius shrinks to the best distance so far, so a later object must be strictly
        // nearer to replace this one.
        nearest = &object;
        radius = distance;
    }
    if (!nearest || !(m_state.IsOn("DontMiss") || own.m_nActionState == NpcActionState::Stand)) return;
    // Remember sets the count of tries back to 0, so the next walk starts with a full allowance.
    if (++m_tries > kMostTries) {
        status = kIdle;
        return Remember(*nearest);
    }
    status = kToObject;
    own.m_nAttackTarget = 0;
    KScenePlaceCVN::MoveTo(nearest->GetMpsPos());
}

}  // namespace earlier
