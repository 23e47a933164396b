/*
 * Looks up the life bar and series pictures and keeps each texture once it is found. One that is
 * missing is searched for again only when its pause is over, and null is answered meanwhile.
 */
#include "scene/draw/OverheadPictures.h"

#include "core/shell/Series.h"

static int SeriesOrFirst(int series) { return IsSeries(series) ? series : 0; }

std::string getSeriesIconPath(int series) { return "ui/selnpc/he_" + std::to_string(SeriesOrFirst(series)) + ".png"; }

engine::Texture* OverheadPictures::LifeBar(LifeBarImage image) {
    // Indexed by LifeBarImage, so the order must match the enumerators.
    static constexpr std::string_view kFiles[] = {
        "ui/state/life_bg.png",    "ui/state/life_normal.png", "ui/state/life_deathmatch.png",
        "ui/state/life_tusha.png", "ui/state/life_pk.png",     "ui/state/life_killer.png",
    };
    Picture& picture = m_lifeBars[static_cast<size_t>(image)];
    if (picture.IsDue()) picture.texture = engine::textures().load(kFiles[static_cast<size_t>(image)]);
    return picture.texture;
}

engine::Texture* OverheadPictures::Series(int series) {
    // Folded as in getSeriesIconPath, so slot and file agree.
    Picture& picture = m_series[SeriesOrFirst(series)];
    if (picture.IsDue()) picture.texture = engine::textures().load(getSeriesIconPath(series));
    return picture.texture;
}
