#pragma once

#include "core/item/ItemEnums.h"
#include "core/item/ItemPos.h"
#include "core/item/ItemSlots.h"
#include "core/item/KInventory.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

class KItem;
class KNpc;
class KPlayer;
struct KMagicAttrib;

/// What a player owns and where it lies: a slot for each item, the grids of the rooms with their purses, the worn pieces
/// and the cursor, kept in step with each other and told to the windows. `item` is always an index into the pool,
/// `itemId` the server's id.
class KItemList {
public:
    static constexpr int kExtraSlots = 100;
    static constexpr int kFirstWornExtraSlot = 53, kLastWornExtraSlot = 77;  ///< these give their attributes
    static constexpr int kQuickUseCells = 9;
    static constexpr int kFullEnhance = 3;  ///< all hidden attributes of a piece are awake
    static constexpr bool IsEquipPart(int part) { return part >= 0 && part < kEquipParts; }
    static constexpr bool IsExtraSlot(int slot) { return slot >= 0 && slot < kExtraSlots; }
    static constexpr bool IsWornExtraSlot(int slot) {
        return slot >= kFirstWornExtraSlot && slot <= kLastWornExtraSlot;
    }

    // --- Places, rooms and containers -------------------------------------------------------------------------------

    static const ItemContainerDef* GetContainerDefByPlace(ITEM_POSITION);  ///< null: it has no room
    static const ItemContainerDef* GetContainerDefByRoom(ItemRoom);
    static ItemRoom RoomForPlace(ITEM_POSITION);
    static ITEM_POSITION PlaceForRoom(ItemRoom);
    static ItemContainerKind ContainerForPlace(ITEM_POSITION);  ///< the bag for what has none
    static int InterfacePosition(EquipPart);                    ///< the part's row in the character's window

    // --- Adding and removing ----------------------------------------------------------------------------------------

    void Init(int playerIndex);
    /// The slot, 0 when refused. An item with the same id is replaced; the partner's offer is a list of its own in that.
    int Add(int item, const ItemPos&);
    /// Frees the pool record too. The notice of a bag item names `shownAt` in place of its cell.
    bool Remove(int item, std::optional<GridCell> shownAt = {});
    void RemoveAll();
    void RemoveAllInOneRoom(ItemRoom);
    bool RemoveItemBox(int item, int extraSlot);  ///< only clears the extra slot; below 1: whichever holds the item
    /// KItem::RaiseSize for an item that may be owned: not if it lies where it would then no longer fit.
    void RaiseSize(int item, int width, int height);

    // --- Finding items ----------------------------------------------------------------------------------------------

    /// for (const ItemListSlot& slot : list.Items()) ...; nothing may be added or removed meanwhile.
    const ItemSlots& Items() const { return m_slots; }
    int GetItemCount() const { return m_slots.Count(); }

    int Hand() const { return m_hand; }  ///< the item on the cursor
    int GetEquipment(EquipPart) const;   ///< the item worn there
    int GetExtraSlot(int extraSlot) const;
    /// The item in the hand, on a part, in an extra slot, or whose first cell this is; else 0.
    int ItemAt(const ItemPos&) const;
    int SearchID(uint32_t itemId) const;  ///< the item

    // These give a slot, 0 for none.
    int SearchItemsIdx(uint32_t itemId) const;
    int FindSame(int item) const;
    int FindFree() const { return m_slots.FirstFree(); }
    const ItemListSlot& Slot(int slot) const;  ///< an empty one for a number that is none

    int GetItemNum(ItemGenre, int detail, int particular, int level, ITEM_POSITION) const;  ///< a stack counts once

    // --- Cells ------------------------------------------------------------------------------------------------------

    const KInventory& Room(ItemRoom) const;  ///< one without cells for a number that is no room
    std::optional<ItemPos> SearchPosition(int width, int height) const;  ///< in the bag
    /// Only in the usable part of the own offer and of the partner bag.
    std::optional<ItemPos> SearchItemPosition(int width, int height, ItemRoom) const;
    int GetFreePositionCount(int width, int height, ItemRoom) const;

    // These touch the grid alone: so a window shows in the give box an item that stays in the bag.
    bool PlaceItem(int x, int y, int item, int width, int height, ItemRoom);
    bool PickUpItem(int x, int y, int item, int width, int height, ItemRoom);
    void ClearRoom(ItemRoom);  ///< with its purses
    bool SetRoomNull(ItemRoom);

    // --- Locks and notices ------------------------------------------------------------------------------------------

    void setLock(int item, int lock);
    int getLock(int item) const;
    /// The operation lock is held while an item request awaits the server.
    void LockOperation() { m_operationLocked = true; }
    void UnlockOperation() { m_operationLocked = false; }
    bool IsLockOperation() const { return m_operationLocked; }
    void SetPendingDeleteFlag(int item);
    bool ClearPendingDeleteFlag(uint32_t itemId, int item, ITEM_POSITION);

    void NotifyItemChanged(int item, bool present) const;
    static void ClientShowMsg(std::string_view text);  ///< as a system message

    // --- Wearing ----------------------------------------------------------------------------------------------------

    static EquipPart GetEquipPlace(int detailType);  ///< the first of the two for a ring
    static bool Fit(const KItem&, EquipPart);
    /// Whether the owner may wear it; EquipPart::None: wherever.
    bool CanEquip(int item, EquipPart) const;
    bool CanEquip(const KItem&, EquipPart) const;
    bool CanTonEquip(int item, int extraSlot) const;
    /// Whether the owner meets a requirement of an item for a part or an extra slot.
    bool EnoughAttrib(const KMagicAttrib& requirement, int part = -1, uint32_t itemId = 0) const;

    /// Puts on an owned item that lies nowhere else; EquipPart::None: on its own part. Requirements are not tested.
    bool Equip(int item, EquipPart);
    /// The caller gives the item its new place. EquipPart::None: wherever it is worn.
    bool UnEquip(int item, EquipPart);
    bool TonEquip(int item, int extraSlot);
    bool UnTonEquip(int item, int extraSlot);  ///< below 1: whichever holds it
    EquipPart _getEquipPlaceByItemIdx(int item) const;

    /// How many hidden attributes (0..3) the series of the character and of the neighbouring pieces wake in a piece.
    int GetEquipEnhance(EquipPart) const;
    int GetActiveAttribNum(int item) const;
    /// Gives or takes the hidden attributes that a piece wakes in its neighbours.
    void InfectionNextEquip(EquipPart, bool apply);
    bool GetIfActive();  ///< whether a suit is complete
    /// 2: a piece of that suit is worn, 1: owned, 0: neither.
    int GetGoldColor(int suitId, int suitFirstRow) const;

    /// Marks what has expired or worn out as unusable, and what was repaired as usable again.
    void CheckBianShiItemTime();
    bool TimeUnEquip(int item, EquipPart);  ///< takes a worn piece's attributes from the character
    /// Takes a worn piece's base attributes from a character (1) or gives them back (0). -1: there is no such piece.
    int SetItemMask(int npcIndex, EquipPart, bool masked);
    void SetMaskLock(int lock) { m_worn.maskLocked = lock != 0; }  ///< while it is set, masks leave the look alone

    struct Damage {
        int min = 0, max = 0;
    };
    int GetWeaponType() const;  ///< its detail type: 0 melee, 1 ranged, -1 none
    int GetWeaponParticular() const;
    Damage GetWeaponDamage() const;

    // --- Moves that the server has made -----------------------------------------------------------------------------

    /// Within one place: exchanges the held item with what lies at `from`, or with an empty hand moves that to `to`.
    void ExchangeItem(const ItemPos& from, const ItemPos& to);
    /// From one room into another, past the hand. `itemId` 0: the item at `from`.
    bool AutoMoveItem(const ItemPos& from, const ItemPos& to, uint32_t itemId = 0);
    bool CompleteMoveItemAfterServerAck(const ItemPos& from, const ItemPos& to, uint32_t itemId = 0);
    /// Swaps the held item with the one at the cell, even if they would stack.
    bool ApplyAuthoritativeHandCellSwap(const ItemPos&);

    // --- Money and coins. A negative value leaves its purse as it is -------------------------------------------------

    int GetEquipmentMoney() const { return Room(room_equiproom).Money(); }
    int GetEquipmentXu() const;  ///< the purse's coins or the coin items of the bag, whichever are more
    int GetXuAmount() const { return Room(room_equiproom).Coins(); }
    void SetClient(int carried, int stored, int offered);
    void SetServer(int coins);
    void SetRoomMoney(ItemRoom, int money);
    void SetRoomXu(ItemRoom, int coins);
    void ExchangeMoney(ItemRoom from, ItemRoom to, int amount);  ///< tells the server of bag and storage box
    bool AddmServer(ItemRoom, int money);

    // --- Using ------------------------------------------------------------------------------------------------------

    enum class Use { Refused, Done, AskServer };
    Use UseItem(int item, const ItemPos&);
    bool EatMecidineS(int item);    ///< the effect that does not wait for the server
    bool AutoChangeItem(int item);  ///< asks to take a worn piece off into the bag

    // --- Trading and giving -----------------------------------------------------------------------------------------

    void StartTrade();
    void BackupTrade();
    /// The partner's items go, and what is still owned returns to where it lay at the backup.
    void RecoverTrade();
    void StartGive();
    void BackupGive();
    void RecoverGive();  ///< what lies in the give box returns

private:
    struct Worn {
        std::array<int, kEquipParts> parts{};
        std::array<int, kExtraSlots> extraSlots{};
        bool suitActive = false;
        bool maskLocked = false;
    };
    struct BackedUpItem {
        uint32_t itemId;
        ItemPos pos;
    };
    using Backup = std::vector<BackedUpItem>;

    bool HasOwner() const { return m_playerIndex >= 1; }
    KPlayer& Owner() const;
    KNpc* Character() const;  ///< null while the owner has none
    KInventory* Grid(ItemRoom);

    // Every change of place is made of these. Between Lift and Lay an item lies nowhere, and its slot keeps the old place.
    int Covering(const ItemPos&) const;                          // as ItemAt; -1 for a cell that cannot be picked
    bool Fits(int item, const ItemPos&, int leaving = 0) const;  // once the item `leaving` has gone
    void Lift(int item);
    void Lay(int item, const ItemPos&);
    bool Move(int item, const ItemPos& to);
    bool SwapWithHand(int item, const ItemPos& to);
    void Discard(int slot, std::optional<GridCell> shownAt = {});

    bool MayExchange(const ItemPos& from, const ItemPos& to) const;
    bool ExchangeWithHand(int item, const ItemPos& from, const ItemPos& to);
    void StackHandOnto(int item);
    bool EquipAfterAck(const ItemPos& from, const ItemPos& part);
    void StandUp() const;

    EquipPart WornPartOf(int item, EquipPart) const;
    void ShowOn(KNpc&, EquipPart) const;
    void ShowOff(KNpc&, EquipPart) const;

    Backup TakeBackup(ItemRoom copy);
    void DiscardPartnersOffer();
    void ReturnItems(const Backup&, ITEM_POSITION box, bool undoMoves);

    int m_playerIndex = 0;
    ItemSlots m_slots;
    int m_cursor = 0;
    int m_hand = 0;
    Worn m_worn;
    std::array<KInventory, kItemRooms> m_rooms;
    Backup m_tradeBackup, m_giveBackup;
    bool m_operationLocked = false;

    // Nothing calls these yet.
public:
    static bool IsRealMovePlace(ITEM_POSITION);
    bool RemoveAt(const ItemPos&);

    /// A cursor for the windows. The last slot that it gives has item 0; after that comes null.
    const ItemListSlot* GetFirstItem();
    const ItemListSlot* GetNextItem();
    int GetImmediacyItemIndex(int column) const;
    int FindSame(const ItemPos&) const;
    int GetSameEquipmentItemNum(int item) const;    ///< of its kind in the bag
    int GetSameDetailItemNum(int column) const;     ///< the quick-use stack there and its kind in the bag
    int GetCountWithNameID(uint32_t nameId) const;  ///< in the bag and on the quick-use bar
    std::optional<GridItem> FindSameDetailTypeInEquipment(ItemGenre, int detail, int particular) const;
    static bool IsTaskItemExist() { return true; }
    std::optional<GridCell> CheckCanPlaceInEquipment(int width, int height, ItemRoom) const;
    void MenuSetMouseItem() const;

    static bool Fit(int item, EquipPart);
    bool tempUnEquip(int item, EquipPart);
    static void ApplySetMaskLock(int) {}
    static void ReSkillEnhance(int npcIndex, int skillId);
    /// Puts on a bag item; the piece that it replaces goes to `to`.
    bool AutoEquip(const ItemPos& from, const ItemPos& to, uint32_t itemId, EquipPart, bool quietly);

    int GetMoneyAmount() const;  ///< carried and stored
    bool AddxCliet(ItemRoom, int coins);
    bool CostMoney(int amount);
    bool CostXu(int amount);
    void DecMoney(int amount);  ///< from the stored money what the carried lacks

    enum class Craft { Distill = 2, Enchase = 4, Atlas = 5, RongHe = 8 };
    static bool CheckItemType(ItemGenre, int detail, int particular, Craft);  ///< whether it is a material for that
    bool BlueRonHe(int item, int other, const std::array<int, 4>& values);    ///< runs the fusion script

    // The server does these crafts: here none succeeds.
    static bool BlueTiLian(int /*item*/) { return false; }
    static bool TiLian(int /*item*/) { return false; }
    static bool WenGang(int /*item*/) { return false; }
    static bool BlueBianShi(int /*item*/) { return false; }
    static bool PurpleWenGang(int /*item*/) { return false; }
    static bool BlueWenGang(int /*item*/) { return false; }
    static bool QiangHua(int /*item*/) { return false; }
    static bool LingHe(int /*item*/) { return false; }
    static bool CilentAddItem(int /*item*/) { return false; }
    static bool RongLian(int /*item*/, int /*material*/) { return false; }
};

/// The most that a stack holds; 0 for an item that does not stack.
int ZqItemStackCapacity(int item);
