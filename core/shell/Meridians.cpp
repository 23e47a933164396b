// Nothing calls these yet.

// Queries about the player's eight meridians and their points.

#include "base/common/Bits.h"
#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "core/Texts.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "core/shell/GameDataKind.h"

namespace GameDataKind {

std::optional<KUiMeridianData> Answer(MeridianInfo query) {
    // Meridians count from 1 in this query, but from 0 in MeridianPointText below.
    if (query.meridian < 1 || query.meridian > kMeridians) return {};
    // Each meridian has one saved value with the level in byte 1 and the number of lit points in
    // byte 2.
    const int packed = ClientPlayer().m_Task.GetSaveVal(TaskId::Meridians + query.meridian);
    const int litPoints = EGetByte(packed, 2);
    KUiMeridianData data{
        .level = EGetByte(packed, 1), .beyondLastPoint = litPoints > kMeridianPoints, .levels = Answer(CopyRecord64{})};
    // Points light up in order: a count of 3 lights points 0, 1 and 2. A count above
    // kMeridianPoints lights them all and sets beyondLastPoint.
    for (int point = 0; point < kMeridianPoints; point++) data.lit[point] = point < litPoints;
    return data;
}

// Builds the text from one table row. The cost appears twice, as the price and as the loss, and
// the chance is the same for each point.
static KUiMeridianPointText PointText(int row) {
    constexpr int kName = 1, kEffect = 6, kCost = 10, kSecondCost = 11;  // columns
    constexpr size_t kLongestName = 31, kLongestEffect = 63;
    constexpr int kChance = 100;

    const int cost = g_Meridian.GetInteger(row, kCost), secondCost = g_Meridian.GetInteger(row, kSecondCost);
    const std::string unit = Tcvn3(Texts::kMeridianUnit);
    return {.name = g_Meridian.GetString(row, kName).substr(0, kLongestName),
            .text = FormatText("%s\n%s%d%s\n%s%d%s\n%s%d\n%s%d%%",
                               g_Meridian.GetString(row, kEffect).substr(0, kLongestEffect),
                               Tcvn3(Texts::kMeridianCost), cost, unit, Tcvn3(Texts::kMeridianSecondCost), secondCost,
                               unit, Tcvn3(Texts::kMeridianLoss), cost, Tcvn3(Texts::kMeridianChance), kChance),
            .cost = cost,
            .secondCost = secondCost,
            .chance = kChance};
}

std::vector<KUiMeridianPointText> Answer(MeridianPointText query) {
    if (query.meridian < 0 || query.meridian >= kMeridians) return {};
    std::vector<KUiMeridianPointText> points;
    // The table holds one row for each point, meridian after meridian, starting at row 2: point 3
    // of meridian 0 is in row 5.
    for (int point = 0; point < kMeridianPoints; point++)
        points.push_back(PointText(2 + query.meridian * kMeridianPoints + point));
    return points;
}

}  // namespace GameDataKind
