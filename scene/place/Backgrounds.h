#pragma once

#include "base/data/KIniFile.h"
#include "scene/draw/RepresentUnits.h"
#include "scene/place/RegionIndex.h"

#include <string>
#include <vector>

/// What a map shows fixed to the view: pictures behind the ground, and clouds that drift behind it and over everything. Each
/// is seen while the focus is in an area of its own.
class Backgrounds {
public:
    void LoadIni(const KIniFile& settings);

    void PaintBackGround(RegionIndex focus);  ///< its clouds only with a picture
    void PaintOverCloud(RegionIndex focus) { m_overClouds.Paint(focus); }

private:
    struct Picture {
        tagRECT area;
        KRUImage image;
    };
    struct Clouds {
        tagRECT area;
        std::vector<KRUImage> images;

        void Load(const KIniFile& settings, const std::string& section);
        void Paint(RegionIndex focus);
    };

    void LoadPicture(const KIniFile& settings, const std::string& section);

    std::vector<Picture> m_pictures;
    Clouds m_backClouds, m_overClouds;
};
