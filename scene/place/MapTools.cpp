// Nothing calls these yet.

#include "scene/place/MapTools.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/data/KTabFileCtrl.h"
#include "base/file/FileTools.h"
#include "base/text/Literals.h"

#include <algorithm>

using Wide = __int128;

bool SM_IsPointOnLine(const BaseLine& line, MapPoint point) {
    const auto [a, b] = line;
    if (a.x == b.x) return a.x != 0 && (a.y != b.y || point.y == a.y);
    const Wide above = a.y + (Wide{b.y} - a.y) * (Wide{point.x} - a.x) / (Wide{b.x} - a.x) - point.y;
    return above >= -2 && above <= 2;
}

Side SM_Relation_PointLine_New(MapPoint point, const BaseLine& line) {
    if (IsNearAnEnd(point, line)) return Side::On;
    const auto [left, right] = std::ranges::minmax(line.start, line.end, {}, &MapPoint::x);
    const Wide cross =
        (Wide{left.x} - point.x) * (Wide{right.y} - point.y) - (Wide{left.y} - point.y) * (Wide{right.x} - point.x);
    return cross > 10 ? Side::Front : cross < -10 ? Side::Behind : Side::On;
}

/// Takes the text up to the next comma, and that, off the front.
static std::string_view TakeField(std::string_view& text) {
    const std::string_view field = text.substr(0, text.find(','));
    text.remove_prefix(std::min(field.size() + 1, text.size()));
    return field;
}

std::array<float, 3> SM_GetPointFromFloatSting32(std::string_view text) {
    std::array<float, 3> point;
    for (float& number : point) number = static_cast<float>(kCellSize * g_Atof(TakeField(text)));
    return point;
}

/// Red and green count only with a comma behind them.
uint32_t GetColor(std::string_view text) {
    const auto commas = std::ranges::count(text, ',');
    const auto next = [&] { return static_cast<uint32_t>(g_Atoi(TakeField(text).substr(0, 15))); };
    uint32_t colour = 0xFF000000;
    if (commas >= 1) colour |= next() << 16;
    if (commas >= 2) colour |= next() << 8;
    return commas >= 2 ? colour | next() : colour;
}

std::string ChangeFileName(std::string_view path, std::string_view name) {
    return std::string(path.substr(0, path.rfind('\\') + 1)).append(name);
}

void GetFliePath(std::string_view name, std::string_view text, int mostLines) {
    constexpr std::string_view kLog = "\\zqpath.log";
    KTabFileCtrl log;
    if (g_isFileExist(kLog))
        log.openfile(kLog);
    else
        log.WriteString(1, 1, Gbk("地图+名称+源脚本"));
    if (log.GetHeight() >= mostLines) log.Clear();
    log.WriteString(log.GetHeight() + 1, 1, FormatText(Gbk("--地图%s:(%s)--"), name, text));
    log.Save(kLog);
}
