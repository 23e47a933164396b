#pragma once

#include "core/item/KItem.h"

#include <string>

// The blocks from which KItem::GetDesc puts a description together. Each is empty where the item has nothing to say.

// GoodsDesc.cpp
std::string DescribeQuestItem(const KItem&);
std::string DescribeFusionItem(const KItem&);
std::string DescribeOre(const KItem&);

// EquipmentDesc.cpp
std::string DescribeBaseAttribs(const KItem&);
std::string DescribeRequirements(const KItem&);
std::string DescribeMagicAttribs(const KItem&, int activeHidden);
std::string DescribeDarkAttribs(const KItem&);
std::string DescribeFusionAttribs(const KItem&);
std::string DescribeActivation(const KItem&);
std::string DescribeRefining(const KItem&);
std::string DescribeSet(const KItem&);

/// A whole line in one colour.
inline std::string ColouredLine(std::string_view colour, std::string_view text) {
    return std::string("<color=").append(colour).append(">").append(text).append("<color>\n");
}

inline constexpr std::string_view kSeriesColours[] = {"Metal", "Wood", "Water", "Fire", "Earth"};
const std::string& SeriesWord(int series);  ///< of a series 0..4
