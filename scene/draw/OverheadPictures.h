#pragma once

#include "engine/draw/Texture.h"
#include "scene/draw/SearchPause.h"

#include <array>
#include <string>

enum class LifeBarImage { Ground, Normal, Deathmatch, Tusha, PK, Killer };

/// "ui/selnpc/he_0.png" and its sisters. What is no series shows as the first.
std::string getSeriesIconPath(int series);

/// The packaged pictures that all overhead nodes share. Null for one that is missing.
class OverheadPictures {
public:
    engine::Texture* LifeBar(LifeBarImage image);
    engine::Texture* Series(int series);

private:
    struct Picture {
        engine::Ref<engine::Texture> texture;
        SearchPause pause;

        bool IsDue() { return !texture && pause.IsOver(); }
    };
    std::array<Picture, 6> m_lifeBars;
    std::array<Picture, 5> m_series;
};
