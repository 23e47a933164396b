#pragma once

#include "base/common/Formatter.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What windows write: labels from the rows of a table, figures, money and refusals; and what they read: typed numbers.

namespace TextColor {
inline constexpr engine::Color kWhite{255, 255, 255}, kYellow{255, 255, 0}, kGreen{0, 255, 0}, kRed{255, 0, 0};
}

/// One row of a window's table of labels.
struct Caption {
    static constexpr engine::Vec2 kMiddle{0.5f, 0.5f}, kLowerLeft{0, 0}, kLeft{0, 0.5f};

    std::string_view name;
    engine::Vec2 place;
    float size = 14;
    engine::Color color;
    std::string_view text;  ///< at first
    engine::Vec2 anchor = kMiddle;
    engine::Size box;  ///< a side of 0 is that of the text
    engine::Align align = engine::Align::Center;
    engine::VerticalAlign vertical = engine::VerticalAlign::Top;
    float scale = 1;
    int z = 1;
    LegacyBitmapLabel::Encoding encoding = LegacyBitmapLabel::Encoding::Auto;
    bool outline = true;
};

/// A label that may be told its figures in every frame: they are formatted only when they have changed.
class CaptionLabel : public LegacyBitmapLabel {
public:
    void Show(std::string_view text);
    void Show(int64_t figure) { ShowFormatted("%d", figure); }
    void Show(int64_t figure, int64_t of) { ShowFormatted("%d/%d", figure, of); }
    void ShowMoney(int amount, int currency);  ///< see `MoneyText`

    /// The format is as for `FormatText`.
    template <std::integral... Numbers>
    void ShowFormatted(std::string_view format, Numbers... figures) {
        if (Changes(format, {static_cast<int64_t>(figures)...})) setText(FormatText(format, figures...));
    }

private:
    using Figures = std::array<int64_t, 4>;
    bool Changes(std::string_view format, const Figures& figures);

    std::string m_format;
    std::optional<Figures> m_figures;
};

CaptionLabel* AddCaption(engine::Node& parent, const Caption& row);  ///< never null

/// The labels of a table, by the names of its rows: `m_captions["life"].Show(life, maxLife)`. Their parent holds them.
class CaptionTable {
public:
    void AddTo(engine::Node& parent, std::span<const Caption> rows, engine::Vec2 shift = {});
    CaptionLabel& operator[](std::string_view name) const;  ///< of a row that was added

private:
    std::vector<CaptionLabel*> m_labels;
};

/// The display form of a text of `strCoreInfo`; empty without it.
std::string KeyText(std::string_view key);

/// An amount in ten thousands and the rest, with the name of its currency (`MoneyDescType`); UTF-8.
std::string MoneyText(int amount, int currency);

// Why not, by a key of `strCoreInfo`. Both answer false, for `return RefuseInBox("Item_Error");`.
bool RefuseInBox(std::string_view key, bool replace = false);  ///< `replace`: the box before it goes
bool RefuseInLine(std::string_view key);                       ///< among the system's lines

/// The digits with which a text begins, 0 without any. It stops at the largest int.
int TypedNumber(std::string_view text);
/// Nothing unless the text is digits alone, and fits an int.
std::optional<int> ExactNumber(std::string_view text);
