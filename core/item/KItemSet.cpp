/*
 * Hands out the records of the item pool and fills them from recipes. Each index from 1 up is in
 * either the free or the used list; Add moves it to the used one and Remove moves it back, so Init
 * has to fill the free list before anything can be built. The public builders choose between
 * AddByGenre and AddGold, and both end in Build, which takes a record, runs the generator and sets
 * the expiry. The scales for wear and repair are read once in Init and kept beside the lists.
 */
#include "core/item/KItemSet.h"

#include "base/data/KIniFile.h"
#include "core/FreshAtStart.h"
#include "core/item/KItemGenerator.h"
#include "core/item/ZqFoundryItem.h"

#include <algorithm>

KItemSet ItemSet;
static const FreshAtStart l_fresh(ItemSet);

void KItemSet::Init() {
    m_free.Init(kMaxItem);
    m_used.Init(kMaxItem);
    // Index 0 is left out because it means no item. The list gives its newest entry first, so
    // filling it downwards makes 1 the first index handed out.
    for (int index = kMaxItem - 1; index > 0; index--) m_free.Insert(index);
    LoadRates();
}

// The order of both tables is fixed: causes follow AbradeCause and parts follow EquipPart, since
// GetAbradeRange uses those enums as indexes. The numbers are defaults by cause for keys that the
// file lacks; Foot, for example, has 0 for Attack and 64 for the other three.
void KItemSet::LoadRates() {
    static constexpr std::string_view kCauses[] = {"Attack", "Defend", "Move", "Equip"};
    static constexpr struct {
        std::string_view key;
        int byCause[std::size(kCauses)];
    } kParts[] = {
        {"Head", {0, 64, 0, 0}},    {"Body", {0, 64, 0, 0}},     {"Belt", {0, 64, 0, 0}},    {"Weapon", {256, 0, 0, 0}},
        {"Foot", {0, 64, 64, 64}},  {"Cuff", {0, 64, 0, 0}},     {"Amulet", {0, 0, 0, 0}},   {"Ring1", {0, 0, 0, 0}},
        {"Ring2", {0, 0, 0, 0}},    {"Pendant", {0, 0, 0, 0}},   {"Horse", {0, 0, 64, 64}},  {"Mask", {0, 0, 64, 64}},
        {"Pifeng", {0, 0, 64, 64}}, {"Yinjian", {0, 0, 64, 64}}, {"Shipin", {0, 0, 64, 64}},
    };

    KIniFile rates;
    rates.Load("\\settings\\item\\AbradeRate.ini");
    m_repair = {.item = rates.GetInteger("Repair", "ItemPriceScale", 100),
                .magic = rates.GetInteger("Repair", "MagicPriceScale", 10),
                .level = rates.GetInteger("Repair", "LevelPriceScale", 1000)};
    for (size_t cause = 0; cause < std::size(kCauses); cause++)
        for (size_t part = 0; part < std::size(kParts); part++)
            m_abrade[cause][part] = rates.GetInteger(kCauses[cause], kParts[part].key, kParts[part].byCause[cause]);
}

int KItemSet::Add(const KItem& item) {
    const int index = FindFreeItemSet();
    if (index == 0) return 0;
    Item[index] = item;
    // The copy also overwrites the index kept in the record, so it has to be set after the
    // assignment.
    Item[index].SetIndex(index);
    m_free.Remove(index);
    m_used.Insert(index);
    return index;
}

void KItemSet::Remove(int index) {
    // Stops a second Remove of the same index from putting it into the free list twice, which
    // would hand one record to two owners.
    if (!IsUsed(index)) return;
    Item[index].Remove();
    m_used.Remove(index);
    m_free.Insert(index);
}

int KItemSet::SearchID(uint32_t id) const {
    // The used list ends with 0, so the loop stops there and 0 is the answer for a miss. The test
    // for 0 comes first to keep record 0 from matching.
    int index = m_used.GetFirst();
    while (index != 0 && Item[index].m_ID != id) index = m_used.GetNext(index);
    return index;
}

// Each item begins as a new record, so that nothing of the slot's last item shows through.
template <class Generate>
int KItemSet::Build(ItemRecipe recipe, Generate generate) {
    const int index = Add(KItem());
    if (index == 0) return 0;
    KItem& item = Item[index];
    item.m_TableVersion = recipe.version;
    item.m_RandSeed = recipe.seed;
    // The recipe is a copy, so raising a level of 0 to 1 does not reach the caller.
    recipe.level = std::max(recipe.level, 1);
    generate(recipe, item);
    // The expiry is set after the generator has run, so the recipe's time stands whatever the
    // generator wrote.
    const auto& [year, month, day, hour, minute] = recipe.expiry;
    item.SetTime(year, month, day, hour, minute);
    return index;
}

static void GenerateScriptItem(const ItemRecipe& recipe, KItem& item) {
    if (!ItemGen.Gen_MagicScript(recipe.detail, recipe.particular, item, recipe.stack, recipe.level)) return;
    // Only the kinds named by KeepsMagicLevels carry series and magic levels over from the recipe.
    // A recipe without levels gives default ones.
    if (!ZqFoundryItem::KeepsMagicLevels(item)) return;
    item.m_TableVersion = recipe.version;
    item.m_Series = recipe.series;
    item.m_MagicLevels = recipe.magicLevels.value_or(MagicLevels{});
}

int KItemSet::AddByGenre(const ItemRecipe& sent, EquipmentRoad equipmentRoad) {
    const KItemGenerator* generator = GetItemGeneratorForVersion(sent.version);
    // Only equipment depends on the generator of its version. The test comes before Build, so a
    // refusal takes no record and the lambda never calls through a null generator.
    if (sent.genre == ItemGenre::Equipment && !generator) return 0;
    return Build(sent, [&](const ItemRecipe& recipe, KItem& item) {
        // A genre without a case leaves the record as Build prepared it, and its index is still
        // handed out.
        switch (recipe.genre) {
            case ItemGenre::Equipment: (generator->*equipmentRoad)(recipe, item); break;
            case ItemGenre::Medicine: ItemGen.Gen_Medicine(recipe.detail, recipe.level, item, recipe.stack); break;
            case ItemGenre::Quest: ItemGen.Gen_Quest(recipe.detail, item, recipe.stack, recipe.level); break;
            case ItemGenre::TownPortal: ItemGen.Gen_TownPortal(item); break;
            case ItemGenre::Script: GenerateScriptItem(recipe, item); break;
            case ItemGenre::Ore: ItemGen.Gen_Mine(recipe, item); break;
            case ItemGenre::Fusion:
                ItemGen.Gen_Fusion(recipe.particular, item, recipe.stack, recipe.level, recipe.series);
                break;
        }
    });
}

int KItemSet::AddCilentItem(const ItemRecipe& recipe) {
    return AddByGenre(recipe, &KItemGenerator::Gen_EquipmentCilent);
}

/// An index may be one too low; the particular type tells. The piece keeps the gold id of the index that was sent.
static void GenerateExpectedGold(const ItemRecipe& recipe, KItem& item) {
    const auto* row = ItemGen.Tables().GetGoldItemRecord(recipe.detail);
    const auto* next = row ? ItemGen.Tables().GetGoldItemRecord(recipe.detail + 1) : nullptr;
    // The next row is taken only when the sent row has the wrong particular type and the next has
    // the right one. If neither matches, or the recipe gives a negative type, the sent row stays.
    const bool meansNext = next && recipe.particular >= 0 && row->ParticularType != recipe.particular &&
                           next->ParticularType == recipe.particular;
    ItemRecipe meant = recipe;
    if (meansNext) meant.detail++;
    ItemGen.GetGoldItemByIndex(meant, item);
    // Gold ids are one above their row, as in AddRong, so the raised index is the id of the row
    // that was sent. Index 41 meant as row 42 is built from row 42 but gets id 42, not 43.
    if (meansNext) item.m_GoldId = meant.detail;
}

int KItemSet::AddGold(const ItemRecipe& sent) {
    if (!GetItemGeneratorForVersion(sent.version)) return 0;
    return Build(sent, [](const ItemRecipe& recipe, KItem& item) {
        item.m_Luck = recipe.luck;
        // Fusion levels and the platinum flag together pick one of four roads. Only plain gold
        // allows for an index that is one too low.
        if (recipe.fusionLevels && recipe.platinum)
            ItemGen.GetPlatinaItemByRong(recipe, item);
        else if (recipe.fusionLevels)
            ItemGen.GetGoldItemByRong(recipe, item);
        else if (recipe.platinum)
            ItemGen.GetPlatinaByIndex(recipe, item);
        else
            GenerateExpectedGold(recipe, item);
    });
}

int KItemSet::AddByKind(GenerationKind kind, ItemRecipe recipe, EquipmentRoad equipmentRoad) {
    if (recipe.genre != ItemGenre::Equipment) return AddByGenre(recipe, equipmentRoad);
    // Set from the kind either way, so a flag already in the recipe cannot steer AddGold.
    recipe.platinum = kind == GenerationKind::Platinum;
    if (kind == GenerationKind::Gold || recipe.platinum) return AddGold(recipe);
    if (kind == GenerationKind::Purple) recipe.mode = PurpleGrade(recipe.magicLevels.value_or(MagicLevels{}));
    return AddByGenre(recipe, equipmentRoad);
}

int KItemSet::AddServerItem(GenerationKind kind, const ItemRecipe& recipe) {
    return AddByKind(kind, recipe, &KItemGenerator::Gen_EquipmentCilent);
}

// Differs from AddServerItem only in the generator method for equipment that is neither gold nor
// platinum; all other items take the same road.
int KItemSet::AddStallItem(GenerationKind kind, const ItemRecipe& recipe) {
    return AddByKind(kind, recipe, &KItemGenerator::Gen_EquipmentRong);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KItemSet::GetAbradeRange(AbradeCause cause, EquipPart part) const {
    // A negative enum value becomes a huge size_t, so the upper bound alone catches it.
    const auto row = static_cast<size_t>(cause), column = static_cast<size_t>(part);
    return row < m_abrade.size() && column < m_abrade[row].size() ? m_abrade[row][column] : 0;
}

// Each Remove takes the first entry off the used list, so the loop ends when the list is empty.
// Ids given by SetID then start at 100 again.
void KItemSet::ReSetItem() {
    while (const int index = m_used.GetFirst()) Remove(index);
    m_nextId = kFirstId;
}

void KItemSet::SetID(int index) {
    if (IsItemIndex(index)) Item[index].m_ID = m_nextId++;
}

int KItemSet::AddOther(const ItemRecipe& recipe) { return AddByGenre(recipe, &KItemGenerator::Gen_EquipmentRong); }

int KItemSet::AddRondomGold(const ItemRecipe& sent) {
    return Build(sent, [](const ItemRecipe& recipe, KItem& item) { ItemGen.GetGoldItemByRandom(recipe, item); });
}

int KItemSet::AddRong(int goldId, const ItemRecipe& sent) {
    return Build(sent, [&](ItemRecipe recipe, KItem& item) {
        if (goldId <= 0) return ItemGen.Gen_EquipmentRong(recipe, item);
        // Gold ids count from 1 and rows from 0, so id 1 builds row 0.
        recipe.detail = goldId - 1;
        return ItemGen.GetGoldItemByRong(recipe, item);
    });
}
