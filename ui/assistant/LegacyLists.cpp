#include "ui/assistant/LegacyLists.h"

#include "assistant/core/DefaultFiles.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/item/KBuySell.h"
#include "core/npc/KNpc.h"
#include "core/shell/SystemMessage.h"
#include "ui/assistant/MedicineGoods.h"

#include <optional>

using Names = LegacyLists::Names;

// --- The lists -------------------------------------------------------------------------------------------------------

static std::string NameAt(const KTabFile& table, int row, int column) {
    return std::string(CutSettingText(table.GetString(row, column), LegacyLists::kLongestName));
}

/// These tables have no titles. The first row of which `read` makes nothing ends the list.
template <class Entry>
static std::vector<Entry> ReadList(std::string_view file, size_t most,
                                   std::optional<Entry> (*read)(const KTabFile&, int row)) {
    KTabFile table;
    table.Load(file);
    std::vector<Entry> entries;
    for (int row = 1; entries.size() < most; row++) {
        std::optional<Entry> entry = read(table, row);
        if (!entry) break;
        entries.push_back(std::move(*entry));
    }
    return entries;
}

static std::optional<std::string> ReadName(const KTabFile& table, int row) {
    const std::string name = NameAt(table, row, 1);
    return name.empty() ? std::nullopt : std::optional(name);
}

static std::optional<LegacyLists::AttributeName> ReadAttributeName(const KTabFile& table, int row) {
    const LegacyLists::AttributeName entry{table.GetInteger(row, 1), NameAt(table, row, 2)};
    return entry.name.empty() ? std::nullopt : std::optional(entry);
}

static std::optional<LegacyLists::AttributeRule> ReadAttributeRule(const KTabFile& table, int row) {
    const LegacyLists::AttributeRule rule{table.GetInteger(row, 1), table.GetInteger(row, 2)};
    return rule.minimum == 0 ? std::nullopt : std::optional(rule);
}

static std::optional<LegacyLists::RedName> ReadRedName(const KTabFile& table, int row) {
    const LegacyLists::RedName entry{NameAt(table, row, 1), table.GetInteger(row, 2)};
    return entry.name.empty() ? std::nullopt : std::optional(entry);
}

// --- The options -----------------------------------------------------------------------------------------------------

/// The texts with the keys `stem` + "1", "2" and so on.
static Names NumberedTexts(const std::string& stem) {
    Names texts;
    while (true) {
        const std::string& text = strCoreInfo[stem + std::to_string(texts.size() + 1)];
        if (text.empty()) return texts;
        texts.push_back(translate(text));
    }
}

static LegacyLists::Options ReadOptions(const std::vector<LegacyLists::AttributeName>& attributes) {
    LegacyLists::Options options{.returnCities = NumberedTexts("ReturnCity"),
                                 .pickUpEquipment = NumberedTexts("PickUpEquip"),
                                 .attributeCounts = NumberedTexts("NumAttribute"),
                                 .horse = NumberedTexts("HorseAuto"),
                                 .selfPk = NumberedTexts("SelfPK"),
                                 .autoInvite = NumberedTexts("AutoInvite"),
                                 .autoAccept = NumberedTexts("AutoAccept"),
                                 .onOff = {"0", "1"}};
    for (ZqRuAutoMedicineEntry& goods : MedicinesOfShops(0, BuySell.GetShopCount()))
        options.shopGoods.push_back(std::move(goods.Name));
    for (const auto& attribute : attributes) options.attributeNames.push_back(attribute.name);
    options.attributeNames.resize(LegacyLists::kMostAttributes);
    return options;
}

void LegacyLists::Load() {
    m_szLegacyPath = AutoLegacySettingsPath(OwnNpc() ? OwnNpc()->m_szName : "");
    InitAuto(m_szLegacyPath);
    if (!m_LegacySettings.Load(m_szLegacyPath)) ccMessageBox_new("Missing the config file", "Warning");
    if (!m_SkillTable.Load("\\settings\\Ai\\skill.txt"))
        ccMessageBox_new("Missing the config file of skill", "Warning");

    m_AttributeNames = ReadList(LegacyFile::kAttributeNames, kMostAttributes, ReadAttributeName);
    m_AttributeRules = ReadList(LegacyFile::kAttributeRules, kMostEntries, ReadAttributeRule);
    std::erase_if(m_AttributeRules,
                  [](const AttributeRule& rule) { return static_cast<size_t>(rule.attributeRow) >= kMostAttributes; });
    m_RedList = ReadList(LegacyFile::kRedList, kMostEntries, ReadRedName);
    m_BlackList = ReadList(LegacyFile::kBlackList, kMostEntries, ReadName);
    m_UseList = ReadList(LegacyFile::kUseList, kMostEntries, ReadName);
    m_SellList = ReadList(LegacyFile::kSellList, kMostEntries, ReadName);
    m_TeamAvoidList = ReadList(LegacyFile::kTeamAvoidList, kMostEntries, ReadName);
    m_Options = ReadOptions(m_AttributeNames);
}
