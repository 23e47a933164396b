#pragma once

#include "assistant/core/AutoSettings.h"

#include <span>
#include <string>
#include <vector>

/// The attributes that a rule for blue loot may name.
class ZqAutoLootAttributes {
public:
    struct Attribute {
        int id = 0;        ///< of a magic attribute
        std::string name;  ///< UTF-8

        bool operator==(const Attribute&) const = default;
    };

    static const ZqAutoLootAttributes& Catalog();  ///< read at the first call, and never again
    static ZqAutoLootAttributes Read();            ///< without the rows that are no good; empty without the file

    std::span<const Attribute> All() const { return m_attributes; }  ///< in the order of the file
    const Attribute* Find(int id) const;                             ///< the first; null: none
    bool CanApply(std::span<const RUAutoBlueLootRule> rules) const;  ///< all of them; never while it is empty

private:
    std::vector<Attribute> m_attributes;
};
