#pragma once

#include "core/records/TongRecords.h"
#include "ui/common/Captions.h"

inline constexpr engine::Color kTongTextColor{254, 244, 157};

/// What the guild window says of a guild: name, master, camp and figures.
class TongSummary {
public:
    void AddTo(engine::Node& frame);

    void Show(const KClientTongInfo&);
    void Clear();

private:
    void ShowName(std::string_view name);

    engine::Node* m_frame = nullptr;
    CaptionTable m_values;
    std::optional<bool> m_recruiting;  ///< few records tell it; the last that did holds
};

std::string GetFaction(int camp);           ///< its display form; empty for what is no camp of guilds
std::string FigureName(TongFigure figure);  ///< likewise

/// A name in TCVN3 around a point, narrowed if it is wider than the room. Null for an empty one.
engine::Node* CreateNameTextNode(std::string_view name, engine::Color color, engine::Vec2 middle, float room);
