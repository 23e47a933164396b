/*
 * Turns rows of the item tables into the fields of a KItem. Each operator= goes through
 * CopyCommon, which sets the shared fields and zeroes the special ones, and then writes what its
 * own kind of row adds. Rows that are not equipment also get their attribute arrays cleared by
 * CopyGoods. For equipment the assignment comes first, then the base attributes, drawn from
 * ranges, then the requirements; magic, fusion and dark attributes belong after those. The order
 * matters: an assignment wipes special fields set before it, and an indestructible attribute has
 * to win over a drawn durability.
 */
#include "base/data/KTabFile.h"
#include "core/item/GbkLiteral.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/KItem.h"
#include "core/item/MagicDraw.h"

#include <algorithm>

// From a table row to the item.

void KItem::CopyCommon(const ItemRow& row) {
    // Fields for which the row has no value are reset as well, so nothing of an earlier filling
    // shows through in them. The attribute arrays and the generation data, such as m_RandSeed, are
    // not touched here.
    m_Genre = static_cast<ItemGenre>(row.Genre);
    m_DetailType = row.DetailType;
    m_ParticularType = row.ParticularType;
    m_TableColumn6 = row.Column6;
    m_Level = row.Level;
    m_Series = row.Series;

    // A name longer than kLongestName is cut there.
    m_Name.assign(row.Name, 0, kLongestName);
    m_Maker = "系统"_gbk;
    m_Intro = row.Intro;
    m_ImagePath = row.ImageText;
    m_OtherText.clear();
    m_Width = row.Width;
    m_Height = row.Height;
    m_ElementHintKind = 0;

    m_Price = row.Price;
    m_BasePrice = row.BasePrice;
    m_StallPrice = 0;
    m_StallCurrency = 0;
    m_Reserved9 = 1;

    m_Usable = true;
    // These are only defaults: medicine, fusion, quest and other rows write their own values after
    // this method has returned.
    m_Tradable = m_Bound = m_QuickUse = m_SoulLockId = m_SoulLockShowsLevel = 0;
    SetTime(0, 0, 0, 0, 0);
    m_Stackable = row.Stackable != 0;
    m_StackCount = 1;
    m_StackKey = 0;

    m_Platinum = false;
    m_PlatinumWords = {};
    m_GoldId = m_SetId = m_SetFirstRow = m_SetPieces = m_SetReserved = 0;
    m_Point = m_EnhanceLevel = m_RefineSlots = m_RefineState = m_FusionCount = 0;
    m_QualityGrade = m_BaseArmorValue = m_MagicLevelRow = 0;
}

void KItem::CopySetPiece(const SetPieceRow& row) {
    // The common copy zeroes the set fields, so it has to run before they are filled.
    CopyCommon(row);
    m_SetId = row.SetId;
    m_SetFirstRow = row.SetFirstRow;
    m_SetPieces = row.SetPieces;
    m_SetReserved = row.SetReserved;
}

/// All that is not equipment begins without attributes.
void KItem::CopyGoods(const ItemRow& row) {
    CopyCommon(row);
    // Equipment does not pass here: its arrays keep their old content until the SetAttrib_ methods
    // write them.
    m_BaseAttribs = {};
    m_RequireAttribs = {};
    m_MagicAttribs = m_FusionAttribs = m_MagicBackup = m_FusionBackup = {};
    m_DarkAttribs = {};
}

static KMagicAttrib AttribOfEffect(const ItemEffect& effect) {
    // An effect has no more than two values; the other fields of the attribute take their
    // defaults.
    return {AttribOfTableId(effect.id), effect.value1, effect.value2};
}

KItem& KItem::operator=(const KBASICPROP_EQUIPMENT& row) {
    CopyCommon(row);
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_EQUIPMENT_GOLD& row) {
    CopySetPiece(row);
    m_GoldId = row.RowId;
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_EQUIPMENT_PLATINA& row) {
    CopySetPiece(row);
    m_Platinum = true;
    std::ranges::copy(row.PlatinumWords, m_PlatinumWords.begin());
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_MEDICINE& row) {
    CopyGoods(row);
    // Writes into the array that CopyGoods has just cleared, so it must stay below that call.
    std::ranges::transform(row.Effects, m_BaseAttribs.begin(), AttribOfEffect);
    m_SoulLockId = row.SoulLockId;
    m_QuickUse = 1;
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_MINE& row) {
    CopyGoods(row);
    m_OtherText = row.ExtraText;
    m_SetReserved = row.SetReserved;
    m_QuickUse = row.QuickUse;
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_FUSION& row) {
    CopyGoods(row);
    m_QualityGrade = row.QualityGrade;
    m_MagicLevelRow = row.MagicLevelRow;
    m_Tradable = 1;
    m_SetPieces = 1;
    // For this genre the magic slots carry the fitting parts in value1 and no attribute at all:
    // the ids stay as CopyGoods cleared them.
    for (int slot = 0; slot < kMagicSlots; slot++) m_MagicAttribs[slot].value1 = row.FitParts[slot];
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_QUEST& row) {
    CopyGoods(row);
    m_Tradable = row.Tradable;
    m_QuickUse = row.QuickUse;
    m_MagicLevelRow = row.MagicLevelRow;
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_MAGICSCRIPT& row) {
    CopyGoods(row);
    m_Maker = kSystemMaker;
    // The level of the row is overridden here, and Gen_MagicScript then puts the requested one in
    // its place.
    m_Level = 1;
    m_QuickUse = 1;
    // The same field holds a script id for this genre, but the row's MagicLevelRow for fusion and
    // quest items.
    m_MagicLevelRow = row.ScriptId;
    m_OtherText = row.ScriptPath;
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_TOWNPORTAL& row) {
    CopyGoods(row);
    m_QuickUse = 1;
    return *this;
}

void KItem::SetAttrib_CBR(const KBASICPROP_EQUIPMENT& row) {
    *this = row;
    SetAttrib_Base(row.BaseAttribs);
    SetAttrib_Req(row.Requirements, false);
}

void KItem::SetAttrib_CBR(const KBASICPROP_EQUIPMENT_GOLD& row) { SetAttrib_RCBR(row, false); }

void KItem::SetAttrib_RCBR(const KBASICPROP_EQUIPMENT_GOLD& row, bool dropFaction) {
    *this = row;
    // Draws once for every base slot. The requirements below draw nothing, so dropFaction does not
    // shift the random sequence.
    SetAttrib_Base(row.BaseAttribs);
    SetAttrib_Req(row.Requirements, dropFaction);
}

void KItem::SetAttrib_BCBR(const KBASICPROP_EQUIPMENT_PLATINA& row) {
    *this = row;
    SetAttrib_Base(row.BaseAttribs);
    SetAttrib_Req(row.Requirements, false);
}

void KItem::SetBaseAttrib(std::span<const KMagicAttrib, kBaseSlots> attribs) {
    // Takes the attributes as they are: no id is translated, nothing is drawn and the durability
    // stays as it was.
    std::ranges::copy(attribs, m_BaseAttribs.begin());
}

// An empty slot draws too.
void KItem::SetAttrib_Base(const KEQCP_BASIC& base) {
    for (int slot = 0; slot < kBaseSlots; slot++) {
        KMagicAttrib& attrib = m_BaseAttribs[slot];
        // The braces rebuild the whole attribute, so extra is passed through to survive. The draw
        // is made whatever the id is, which keeps the number of draws the same for every row.
        attrib = {AttribOfTableId(base.slots[slot].id), DrawInRange(base.slots[slot].range), 0, 0, attrib.extra};
        if (attrib.attribId == MagicAttribId::durability_v) m_Durability = attrib.value1;
    }
    // A durability that is still 0 after all slots means that the piece does not wear out.
    if (m_Durability == 0) m_Durability = kIndestructible;
}

void KItem::SetAttrib_Req(const KEQCP_REQ& requirements, bool dropFaction) {
    // Requirement ids are cast directly, without AttribOfTableId. A dropped faction requirement
    // becomes an empty attribute in its own slot, so the others keep their positions.
    std::ranges::transform(requirements.slots, m_RequireAttribs.begin(), [&](const KEQCP_REQ::Pair& pair) {
        const auto id = static_cast<MagicAttribId>(pair.id);
        return dropFaction && id == MagicAttribId::requiremenpai ? KMagicAttrib{} : KMagicAttrib{id, pair.value};
    });
}

static KMagicAttrib Remapped(KMagicAttrib attrib) {
    // The incoming attribId still holds the table's number in the type of the enum. Pass only
    // attributes that have not been translated yet.
    attrib.attribId = AttribOfTableId(static_cast<int>(attrib.attribId));
    return attrib;
}

void KItem::StoreAttribs(std::span<const KMagicAttrib> from, std::span<KMagicAttrib> to) {
    std::ranges::transform(from, to.begin(), Remapped);
    // Looks at the translated ids, hence after the transform. SetAttrib_Base has to run earlier,
    // or its durability slot would overwrite this value. The target must be at least as long as
    // the source.
    if (std::ranges::count(to, MagicAttribId::indestructible_b, &KMagicAttrib::attribId))
        m_Durability = kIndestructible;
}

void KItem::SetAttrib_MA(const MagicAttribs& attribs) {
    StoreAttribs(attribs, m_MagicAttribs);
    // The backup is taken from the stored attributes, so it holds translated ids too.
    m_MagicBackup = m_MagicAttribs;
}

void KItem::SetAttrib_RON(const MagicAttribs& attribs) {
    StoreAttribs(attribs, m_FusionAttribs);
    m_FusionBackup = m_FusionAttribs;
}

void KItem::SetAttrib_Yin(const DarkAttribs& attribs) { StoreAttribs(attribs, m_DarkAttribs); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

KItem& KItem::operator=(const KBASICPROP_EQUIPMENT_UNIQUE& row) {
    CopyCommon(row);
    return *this;
}

KItem& KItem::operator=(const KBASICPROP_MEDMATERIAL& row) {
    CopyGoods(row);
    std::ranges::transform(row.Effects, m_BaseAttribs.begin(), AttribOfEffect);
    m_QuickUse = 1;
    return *this;
}

void KItem::Gen_Equipment_Unique(const KBASICPROP_EQUIPMENT& ordinary, const KBASICPROP_EQUIPMENT_UNIQUE& unique) {
    *this = unique;
    // The unique row has already set stacking and size through CopyCommon. The ordinary row must
    // overwrite them afterwards; it also supplies the base attributes, while requirements and
    // magic attributes come from the unique row.
    m_Stackable = ordinary.Stackable != 0;
    m_Width = ordinary.Width;
    m_Height = ordinary.Height;
    SetAttrib_Base(ordinary.BaseAttribs);
    SetAttrib_Req(unique.Requirements, false);
    SetAttrib_MAB(unique.MagicAttribs);
}

void KItem::SetRequireAttrib(std::span<const KMagicAttrib, kRequireSlots> attribs) {
    std::ranges::copy(attribs, m_RequireAttribs.begin());
}

void KItem::SetAttrib_MAB(std::span<const KMACP, kMagicSlots> ranges) {
    // Unlike SetAttrib_MA this neither refreshes m_MagicBackup nor looks for an indestructible
    // attribute.
    for (int slot = 0; slot < kMagicSlots; slot++) m_MagicAttribs[slot] = Remapped(FillAttribFromRecord(&ranges[slot]));
}

void KItem::SetAttrib_MAC(const MagicLevels& goldRows) {
    const KTabFile& table = KeptTable(ItemTablePath("magicattrib_ge.txt"));
    std::array<KMACP, kMagicSlots> ranges;
    for (int slot = 0; slot < kMagicSlots; slot++) {
        // An entry n reads table row n + 1, so 1 gives row 2.
        const auto cell = [&](const std::string& title) { return table.GetInteger(WrapAdd(goldRows[slot], 1), title); };
        // One kind and three pairs of minimum and maximum, each found by its column title.
        ranges[slot] = {cell("属性调整类别"_gbk),
                        {{{cell("参数1最小值"_gbk), cell("参数1最大值"_gbk)},
                          {cell("参数2最小值"_gbk), cell("参数2最大值"_gbk)},
                          {cell("参数3最小值"_gbk), cell("参数3最大值"_gbk)}}}};
    }
    SetAttrib_MAB(ranges);
}

void KItem::SetBackUpMagicAttrib() {
    // Only value1 is copied; ids and the other values in the backup remain those of the last
    // SetAttrib_MA.
    for (int slot = 0; slot < kMagicSlots; slot++) m_MagicBackup[slot].value1 = m_MagicAttribs[slot].value1;
}

void KItem::SetBackUpRmagicAttrib() {
    for (int slot = 0; slot < kMagicSlots; slot++) m_FusionBackup[slot].value1 = m_FusionAttribs[slot].value1;
}
