#pragma once

#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"

#include <string>
#include <string_view>
#include <vector>

/// What the earlier pages and their automation work on: a settings file of their own, the lists of names in "du50di/", and the
/// texts of their drop-downs. The window loads them when it opens, and reads none.
struct LegacyLists {
    static constexpr size_t kMostAttributes = 40, kMostEntries = 64, kLongestName = 63;
    using Names = std::vector<std::string>;

    struct AttributeName {
        int id = 0;
        std::string name;
    };
    struct AttributeRule {
        int attributeRow = 0;  ///< in m_AttributeNames
        int minimum = 0;
    };
    struct RedName {
        std::string name;
        int value = 0;
    };
    struct Options {
        Names returnCities, shopGoods, pickUpEquipment, attributeNames, attributeCounts;
        Names horse, selfPk, autoInvite, autoAccept, onOff;
    };

    /// For the own character. Missing files are first copied from the packaged ones; the player is told when the settings
    /// or the skill table still do not load.
    void Load();

    std::string m_szLegacyPath;
    KIniFile m_LegacySettings;
    KTabFile m_SkillTable;  ///< row faction + 2: the skills that it casts on itself

    std::vector<AttributeName> m_AttributeNames;
    std::vector<AttributeRule> m_AttributeRules;  ///< without those whose row is beyond kMostAttributes
    std::vector<RedName> m_RedList;
    Names m_BlackList, m_UseList, m_SellList, m_TeamAvoidList;
    Options m_Options;
};

namespace LegacyFile {
inline constexpr std::string_view kAttributeNames = "du50di/itemNameAttr.txt", kAttributeRules = "du50di/equipName.txt";
inline constexpr std::string_view kRedList = "du50di/itemName.txt", kBlackList = "du50di/itemDontNeedName.txt";
inline constexpr std::string_view kUseList = "du50di/itemUseName.txt", kSellList = "du50di/itemSellName.txt";
inline constexpr std::string_view kTeamAvoidList = "du50di/teamAvoidName.txt";
}  // namespace LegacyFile
