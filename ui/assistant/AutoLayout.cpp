/*
 * Turns the texts of the layout file into strings, numbers, places and colours. `Value` finds a
 * key in the section and loads the shared `g_ruAutoUiIni` on first use; the other readers all go
 * through it. Numbers are parsed from what `Text` has cut, and points, sizes and colours are put
 * together from numbers.
 */
#include "ui/assistant/AutoLayout.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"
#include "base/text/ServerTextNormalize.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr size_t kLongestNumber = 63;

const std::string* AutoSection::Value(std::string_view key) const {
    auto& values = g_ruAutoUiIni.values;
    // The optional is filled before loading and whatever comes of it, so the file is tried only
    // once.
    if (!values) values.emplace().Load("\\ui\\ui3\\auto.ini");
    return values->GetValue(m_name, key);
}

bool AutoSection::HasText(std::string_view key) const {
    const std::string* const value = Value(key);
    return value && !value->empty();
}

std::string AutoSection::Text(std::string_view key, size_t longest, std::string_view fallback) const {
    const std::string* const value = Value(key);
    if (!value) return std::string(fallback);
    // Only valid UTF-8 needs care where it is cut; other text is cut at the byte. An empty value
    // stays empty, as the fallback is for a missing key.
    return ServerTextNormalize::IsValidUtf8(*value) ? std::string(CutUtf8(*value, longest)) : value->substr(0, longest);
}

int AutoSection::Int(std::string_view key, int fallback) const {
    // Unlike in `Float`, a key with an empty value is parsed and does not give the fallback.
    return Has(key) ? g_Atoi(Text(key, kLongestNumber)) : fallback;
}

float AutoSection::Float(std::string_view key, float fallback) const {
    constexpr double kFarthest = 1e6;  // so that whatever is reckoned with it still fits an int
    if (!HasText(key)) return fallback;
    const double number = g_Atof(Text(key, kLongestNumber));
    // `clamp` would let NaN through, and NaN has no int value.
    return std::isnan(number) ? 0 : static_cast<float>(std::clamp(number, -kFarthest, kFarthest));
}

Vec2 AutoSection::Point(std::string_view xKey, std::string_view yKey, Vec2 fallback) const {
    return {Float(xKey, fallback.x), Float(yKey, fallback.y)};
}

Size AutoSection::SizeOf(std::string_view widthKey, std::string_view heightKey, Size fallback) const {
    return {Float(widthKey, fallback.width), Float(heightKey, fallback.height)};
}

Color AutoSection::Color(std::string_view prefix, engine::Color fallback) const {
    const auto part = [&](char letter, uint8_t usual) {
        return static_cast<uint8_t>(Int(std::string(prefix) + letter, usual));
    };
    return {part('R', fallback.r), part('G', fallback.g), part('B', fallback.b)};
}

std::optional<AutoSection> AutoSection::Indexed(std::string_view prefix, int index) const {
    const std::string name = Text(std::string(prefix) + std::to_string(index), 127);
    return name.empty() ? std::nullopt : std::optional(AutoSection(name));
}

// One coordinate of the element's own is enough to rule out the offsets, and then both are needed:
// with `LabelX` alone there is no place. Offsets of 10 and 5 from a control at (100, 40) give
// (110, 45).
std::optional<Vec2> AutoSection::ElementPosition(const std::string& element, Vec2 control) const {
    const bool absolute = HasText(element + "X") || HasText(element + "Y");
    const std::string stem = absolute ? element : element + "Offset";
    if (!HasText(stem + "X") || !HasText(stem + "Y")) return {};
    return Point(stem + "X", stem + "Y") + (absolute ? Vec2{} : control);
}

std::string AutoSection::Provider() const { return Text(HasText("ValueProvider") ? "ValueProvider" : "Provider"); }

Rect AutoViewport() {
    const AutoSection view("ContentViewport");
    return {view.Point("X", "Y", {285, 92}), view.SizeOf("W", "H", {1009, 620})};
}
