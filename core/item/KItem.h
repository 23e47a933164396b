#pragma once

#include "core/Pools.h"
#include "core/item/ItemEnums.h"
#include "core/item/KMagicAttrib.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class KNpc;
struct ItemRow;
struct KBASICPROP_EQUIPMENT;
struct KBASICPROP_EQUIPMENT_GOLD;
struct KBASICPROP_EQUIPMENT_PLATINA;
struct KBASICPROP_EQUIPMENT_UNIQUE;
struct KBASICPROP_FUSION;
struct KBASICPROP_MAGICSCRIPT;
struct KBASICPROP_MEDICINE;
struct KBASICPROP_MEDMATERIAL;
struct KBASICPROP_MINE;
struct KBASICPROP_QUEST;
struct KBASICPROP_TOWNPORTAL;
struct KEQCP_BASIC;
struct KEQCP_REQ;
struct KMACP;
struct SetPieceRow;
struct ValueRange;

inline constexpr int kBaseSlots = 7;
inline constexpr int kRequireSlots = 6;
inline constexpr int kMagicSlots = 6;  ///< also the number of fusion slots
inline constexpr int kDarkSlots = 3;

using MagicAttribs = std::array<KMagicAttrib, kMagicSlots>;
using DarkAttribs = std::array<KMagicAttrib, kDarkSlots>;
using MagicLevels = std::array<int32_t, kMagicSlots>;
using OreWords = std::array<int32_t, kBaseSlots>;

/// Decides which dark and fusion attributes of a worn piece count.
struct ItemQualityState {
    ItemQuality quality = ItemQuality::Normal;
    int value = 0;  ///< blue and purple: the refine state; gold: the level
};

struct ItemDescOptions {
    bool showValue = false;
    int valueDivisor = 0;  ///< the value shown is the price divided by this; none below 1
    int activeHidden = 0;  ///< how many of the hidden magic attributes are shown as active
    int equipped = 0;      ///< 1 marks the name; any number but 0 leaves out the hints for a piece that is not worn
};

/// An item of any genre. It is filled from a table row by the generator and completed from the server's message.
class KItem {
public:
    static constexpr int kIndestructible = -1;  ///< as a durability
    static constexpr int kDefaultStack = 200;
    static constexpr int kBluePoint = 7;
    static constexpr int kMaxEnhanceLevel = 30;
    static constexpr int kLargestSide = 10;  ///< cells; a message that gives more is not believed
    static constexpr size_t kLongestName = 79;
    static constexpr std::string_view kSystemMaker = "system";
    static constexpr int kRefinable = -1, kRefinedHidden = -2;  ///< refine states

    // What it is
    ItemGenre m_Genre = ItemGenre::Equipment;
    int m_DetailType = 0;  ///< of equipment an EquipmentKind, of medicine a MedicineKind
    int m_ParticularType = 0;
    int m_TableColumn6 = 0;  ///< the kind value by which the assistant sorts loot
    int m_Level = 0;
    int m_Series = 0;     ///< 0 metal, 1 wood, 2 water, 3 fire, 4 earth; -1 none
    int m_PoolIndex = 0;  ///< 0: free
    uint32_t m_ID = 0;    ///< the server's; 0 for an item built only to be shown

    // How it is shown; texts are the table's bytes
    std::string m_Name;
    std::string m_Maker;  ///< origin text
    std::string m_Intro;  ///< description text
    std::string m_ImagePath;
    std::string m_OtherText;        ///< of ores the extra text, of script items the script's path
    int m_Width = 0, m_Height = 0;  ///< cells
    int m_ElementHintKind = 0;      ///< 2: the description says how hidden attributes are activated

    // What it costs
    int m_Price = 0;      ///< ordinary price, also the value that repairs go by
    int m_BasePrice = 0;  ///< price in the special currency
    int m_StallPrice = 0;
    uint8_t m_StallCurrency = 0;  ///< price kind: of a stall price 0 money, 2 xu, 4 knb; of goods the currency kind
    int m_Reserved9 = 0;          ///< price-set flag, which the shop windows read

    // What may be done with it
    bool m_Usable = false;         ///< off when expired or worn down
    int m_Tradable = 0;            ///< 1: may be traded and sold
    int m_Bound = 0;               ///< above 0: bound to the character
    int m_QuickUse = 0;            ///< above 0: may lie on the quick-use bar
    int m_SoulLockId = 0;          ///< above 0: tied to this map
    int m_SoulLockShowsLevel = 0;  ///< not 0: the soul lock is a level bound
    int m_ExpireYear = 0;          ///< 0: never expires
    int m_ExpireMonth = 0, m_ExpireDay = 0, m_ExpireHour = 0, m_ExpireMinute = 0;
    uint16_t m_WireWord1 = 0;  ///< the server's lock word; from 0xFFFD on the item cannot be dropped
    uint32_t m_WireWord2 = 0;
    std::array<bool, 2> m_WireFlags{};
    bool m_WireFlag3 = false;

    // Wear and stacks
    bool m_Stackable = false;
    int m_StackCount = 0;
    int m_StackKey = 0;                  ///< the server's expiry stamp; stacks merge only when theirs are equal
    int m_Durability = kIndestructible;  ///< of a stack: its count as the server sent it
    int m_MaxDurabilityOverride = -1;    ///< above 0: the largest stack, as the server sent it

    // Gold, platinum and purple pieces
    int m_GoldId = 0;  ///< gold: table index + 1; platinum: table index; 0: neither
    bool m_Platinum = false;
    int m_SetId = 0;
    int m_SetFirstRow = 0;  ///< this piece's number in its set, from 1
    int m_SetPieces = 0;
    int m_SetReserved = 0;
    std::array<int, 3> m_PlatinumWords{};  ///< the third is the appearance word
    int m_Point = 0;                       ///< 1..6: purple, its magic level count; kBluePoint: blue with fixed levels
    int m_EnhanceLevel = 0;
    int m_RefineSlots = 0;
    int m_RefineState = 0;  ///< above 0 also marks an item whose expiry the item list enforces
    int m_QualityGrade = 0;
    int m_BaseArmorValue = 0;
    int m_FusionCount = 0;
    int m_MagicLevelRow = 0;  ///< quest items: row of the magic-level index; fusion items: of the gold attributes

    // Attributes
    std::array<KMagicAttrib, kBaseSlots> m_BaseAttribs{};
    std::array<KMagicAttrib, kRequireSlots> m_RequireAttribs{};
    MagicAttribs m_MagicAttribs{};  ///< slots 1, 3 and 5 are hidden: the series of other worn pieces activate them
    MagicAttribs m_FusionAttribs{};
    DarkAttribs m_DarkAttribs{};
    MagicAttribs m_MagicBackup{}, m_FusionBackup{};  ///< as generated, before enhancement

    // What it was generated from
    uint32_t m_RandSeed = 0;
    MagicLevels m_MagicLevels{};  ///< of purple pieces rows of the level table, -1 for a slot not yet inlaid
    MagicLevels m_FusionLevels{};
    OreWords m_OreWords{};
    int m_TableVersion = 0;
    int m_Luck = 0;

    void SetIndex(int index) { m_PoolIndex = index; }
    void Remove();

    // Quality
    bool IsEquipment() const { return m_Genre == ItemGenre::Equipment; }
    EquipmentKind GetEquipmentKind() const { return static_cast<EquipmentKind>(m_DetailType); }
    ItemQuality getItemKind() const;
    ItemQualityState GetQualityState() const;
    /// Of a mask: the row of the character table whose look it gives.
    int GetMaskTemplate() const { return m_PlatinumWords[2] >= 1 ? m_PlatinumWords[2] : m_BaseAttribs[0].value1; }
    bool IsBlue() const;
    int IsPurple() const { return m_Point >= 1 && m_Point <= kMagicSlots ? m_Point : 0; }  ///< the grade
    int IsGold() const { return m_GoldId; }
    bool IsPlatina() const { return m_Platinum && m_GoldId > 0; }
    bool IsPurpleMagicSlotUninlaid(int slot) const;
    int GetTotalMagicLevel() const;  ///< how many magic and fusion levels are not 0

    // Attributes
    bool CheckRequirement(MagicAttribId) const;  ///< whether it has such a requirement

    // Wear, stacks, time, size
    int GetMaxDurability() const;  ///< of a stack its largest count; -1: none
    int GetMaxStack() const;       ///< the same, kDefaultStack where that is not above 0
    int GetRepairPrice() const;
    void SetChatLinkDurability(int max, int current);
    bool CanStack(int otherIndex) const;  ///< whether that pool item's stack can take some of this one
    bool Stack(int count);                ///< always adds; false when the stack is now too large
    void SetTime(int year, int month, int day, int hour, int minute);  ///< of expiry; what is too large carries over
    void RaiseSize(int width, int height);                             ///< to the cells that a message gives

    // On a character. `activeHidden` counts the hidden magic slots that are active, `hidden` names one, 1..3.
    static bool IsMagicSlotActive(int slot, int activeHidden) { return slot % 2 == 0 || slot / 2 < activeHidden; }
    void ApplyBaseAttribToNPC(KNpc&) const;
    void RemoveBaseAttribFromNPC(KNpc&) const;
    void ApplyMagicAttribToNPC(KNpc&, int activeHidden, ItemQualityState, bool withBase) const;
    void RemoveMagicAttribFromNPC(KNpc&, int activeHidden, ItemQualityState) const;  ///< always with the base
    void ApplyHiddenMagicAttribToNPC(KNpc&, int hidden) const;
    void RemoveHiddenMagicAttribFromNPC(KNpc&, int hidden) const;
    void ApplyRideHorseYanAttribToNPC(KNpc&, int activeHidden, ItemQualityState) const;  ///< of a horse not ridden

    /// The whole description: lines with colour tags, its own words in GBK.
    std::string GetDesc(const ItemDescOptions&) const;

    // Filling from a table row. The copies draw nothing; the SetAttrib forms also draw the base attributes.
    KItem& operator=(const KBASICPROP_EQUIPMENT&);
    KItem& operator=(const KBASICPROP_EQUIPMENT_GOLD&);
    KItem& operator=(const KBASICPROP_EQUIPMENT_PLATINA&);
    KItem& operator=(const KBASICPROP_MEDICINE&);
    KItem& operator=(const KBASICPROP_MINE&);
    KItem& operator=(const KBASICPROP_FUSION&);
    KItem& operator=(const KBASICPROP_QUEST&);
    KItem& operator=(const KBASICPROP_MAGICSCRIPT&);
    KItem& operator=(const KBASICPROP_TOWNPORTAL&);
    void SetAttrib_CBR(const KBASICPROP_EQUIPMENT&);
    void SetAttrib_CBR(const KBASICPROP_EQUIPMENT_GOLD&);
    void SetAttrib_RCBR(const KBASICPROP_EQUIPMENT_GOLD&, bool dropFaction);
    void SetAttrib_BCBR(const KBASICPROP_EQUIPMENT_PLATINA&);

    // Setting attribute lists. All but the first turn the tables' ids of dark attributes into the client's.
    void SetBaseAttrib(std::span<const KMagicAttrib, kBaseSlots>);
    void SetAttrib_Base(const KEQCP_BASIC&);
    void SetAttrib_Req(const KEQCP_REQ&, bool dropFaction);
    void SetAttrib_MA(const MagicAttribs&);
    void SetMagicAttrib(const MagicAttribs& attribs) { SetAttrib_MA(attribs); }
    void SetAttrib_RON(const MagicAttribs&);
    void SetAttrib_Yin(const DarkAttribs&);

    // Enhancement, of the magic attributes or of the fusion attributes as well
    void EnChance(int level);
    void EnChanceRong(int level);

    // Look-ups in the restriction table
    static bool CheckItemInfo(ItemGenre, int detail, int particular, std::string_view column);
    static bool CheckEnChance(std::string_view column, int value);

private:
    void CopyCommon(const ItemRow&);
    void CopySetPiece(const SetPieceRow&);
    void CopyGoods(const ItemRow&);
    void StoreAttribs(std::span<const KMagicAttrib> from, std::span<KMagicAttrib> to);

    // Nothing calls these yet.
public:
    int m_PaintX = 0, m_PaintY = 0;
    void Paint(int x, int y, int mode);

    int IsRong() const { return m_FusionCount; }
    int GetPoint() const { return m_Point; }
    int GetIsWhere() const { return m_RefineState; }

    const KMagicAttrib* GetRequirement(int slot) const;  ///< null outside the slots
    bool CheckReqability(MagicAttribId id) const { return CheckRequirement(id); }
    int GetItemMagicLevel(int slot) const;  ///< value 1 of a base attribute
    void SetItemMagicLevel(int slot, int value);
    /// Whether the first magic or fusion attribute with this id has its three values within the bounds; -1 is no bound.
    bool HaveMaigc(MagicAttribId, std::span<const ValueRange, 3> bounds) const;

    int Abrade(int chance);  ///< loses a point one time in `chance`; answers the durability
    bool CanBeRepaired() const;
    void SetItemInfo(int level);  ///< a description text that names a script is replaced by that script's answer

    KItem& operator=(const KBASICPROP_EQUIPMENT_UNIQUE&);
    KItem& operator=(const KBASICPROP_MEDMATERIAL&);
    void Gen_Equipment_Unique(const KBASICPROP_EQUIPMENT&, const KBASICPROP_EQUIPMENT_UNIQUE&);
    void SetRequireAttrib(std::span<const KMagicAttrib, kRequireSlots>);
    void SetAttrib_MAB(std::span<const KMACP, kMagicSlots>);
    void SetAttrib_MAC(const MagicLevels& goldRows);
    void SetBackUpMagicAttrib();
    void SetBackUpRmagicAttrib();

    static int GeteventID(MagicAttribId);               ///< its data row in the magic-level index, 0 for none
    static int CheckBluePin(MagicAttribId, int value);  ///< the level whose range holds the value, 0 for none
    static int CheckWenPin(MagicAttribId, int value);   ///< the level whose range begins with the value
    static std::string ExtractChars(std::string_view text, size_t length);  ///< broken after so many bytes
};

/// Every item that the client knows. ItemSet hands the records out.
extern std::array<KItem, kMaxItem> Item;
