#include "assistant/core/ZqAutoLootAttributes.h"

#include "base/data/KTabFile.h"
#include "base/text/CutUtf8.h"
#include "base/text/ServerTextNormalize.h"

#include <algorithm>

const ZqAutoLootAttributes& ZqAutoLootAttributes::Catalog() {
    static const ZqAutoLootAttributes catalog = Read();
    return catalog;
}

ZqAutoLootAttributes ZqAutoLootAttributes::Read() {
    constexpr int kId = 1, kName = 2;
    constexpr size_t kLongestName = 127;
    KTabFile table;
    table.Load("\\settings\\AutoBlueLootAttributes.txt");
    ZqAutoLootAttributes catalog;
    for (int row = 2; row <= table.GetHeight(); row++) {
        const int id = table.GetInteger(row, kId);
        const std::string name = table.GetString(row, kName);
        if (id >= 1 && !name.empty() && ServerTextNormalize::IsValidUtf8(name))
            catalog.m_attributes.push_back({id, std::string(CutUtf8(name, kLongestName))});
    }
    return catalog;
}

const ZqAutoLootAttributes::Attribute* ZqAutoLootAttributes::Find(int id) const {
    const auto found = std::ranges::find(m_attributes, id, &Attribute::id);
    return found == m_attributes.end() ? nullptr : &*found;
}

bool ZqAutoLootAttributes::CanApply(std::span<const RUAutoBlueLootRule> rules) const {
    const auto isKnown = [&](const RUAutoBlueLootRule& rule) { return rule.IsWellFormed() && Find(rule.AttributeId); };
    return !m_attributes.empty() && std::ranges::all_of(rules, isKnown);
}
