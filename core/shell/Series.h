#pragma once

#include <array>

/// The five elements, to one of which each character, skill and item belongs.
enum SeriesKind : int { kSeriesMetal, kSeriesWood, kSeriesWater, kSeriesFire, kSeriesEarth, kSeriesCount };

constexpr bool IsSeries(int series) { return series >= 0 && series < kSeriesCount; }

using SeriesTable = std::array<int, kSeriesCount>;
inline constexpr SeriesTable g_nAccrueSeries{2, 3, 1, 4, 0};     ///< the series that this one strengthens
inline constexpr SeriesTable g_nConquerSeries{1, 4, 3, 0, 2};    ///< that it weakens
inline constexpr SeriesTable g_nAccruedSeries{4, 2, 0, 1, 3};    ///< that strengthens it
inline constexpr SeriesTable g_nConqueredSeries{3, 0, 4, 2, 1};  ///< that weakens it
