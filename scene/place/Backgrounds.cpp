/*
 * Loads a map's pictures and clouds from numbered sections and paints those whose area holds the
 * focus. LoadIni throws away what was there, then sorts each section by its type into the pictures
 * or one of the two groups of clouds. The clouds have no clock: they move one pixel each time they
 * are painted, so their speed follows the frame rate.
 */
#include "scene/place/Backgrounds.h"

#include "base/common/KRandom.h"
#include "engine/app/App.h"
#include "scene/draw/FrameTextureCache.h"

#include <algorithm>

namespace {

enum SectionType { kPicture = 1, kOverClouds = 2, kBackClouds = 3 };
constexpr int kMostSections = 10000, kMostPictures = 3, kCloudsOfAKind = 6;
constexpr ImageStyle kFixedToView{.local = true};

tagRECT ReadArea(const KIniFile& settings, const std::string& section) {
    return {settings.GetInteger(section, "AreaLeft"), settings.GetInteger(section, "AreaTop"),
            settings.GetInteger(section, "AreaRight"), settings.GetInteger(section, "AreaBottom")};
}

/// Without its edges; a side that is 0 is open.
bool IsInArea(RegionIndex focus, const tagRECT& area) {
    // An area from 10 to 20 holds the regions 11 to 19. With 0 in place of the 10 it holds all up
    // to 19.
    return (focus.x > area.left || area.left == 0) && (focus.x < area.right || area.right == 0) &&
           (focus.y > area.top || area.top == 0) && (focus.y < area.bottom || area.bottom == 0);
}

/// To the left, and in again at the right.
void Drift(KRUImage& cloud) {
    const SprFrameTexture frame = g_FrameTextures.Find(cloud.name, 0);
    // The width of the sprite is needed to know when it has left, so a cloud stands still until
    // its frame is found.
    if (!frame.texture) return;
    const int gone = -frame.info.sprite_width, width = static_cast<int>(engine::screen().visible.size.width);
    int& x = cloud.point.x;
    // With a sprite 200 wide and a view of 1280, x runs down to -200 and is 1280 at the next step.
    x = x <= gone ? width : x - 1;
    // After the view has become narrower a cloud may lie beyond its right edge. It is put at the
    // left end, from where the next step brings it in at the right.
    if (x > width) x = gone;
}

}  // namespace

void Backgrounds::LoadIni(const KIniFile& settings) {
    *this = {};
    const int count = std::min(settings.GetInteger("Main", "Count"), kMostSections);
    for (int number = 0; number < count; number++) {
        const std::string section = std::to_string(number);
        switch (settings.GetInteger(section, "Type")) {
            case kPicture: LoadPicture(settings, section); break;
            case kOverClouds: m_overClouds.Load(settings, section); break;
            case kBackClouds: m_backClouds.Load(settings, section); break;
        }
    }
}

void Backgrounds::LoadPicture(const KIniFile& settings, const std::string& section) {
    // Only the first three pictures count; later sections of this type are ignored.
    if (m_pictures.size() == kMostPictures) return;
    const KRUImage image{
        .name = SpriteName(settings.GetString(section, "Image")),
        .point = {settings.GetInteger(section, "PicCenterPointX"), settings.GetInteger(section, "PicCenterPointY")},
        .type = ImageType::Picture};
    m_pictures.push_back({ReadArea(settings, section), image});
}

void Backgrounds::Clouds::Load(const KIniFile& settings, const std::string& section) {
    // The first section of a kind fills its group, and any later one of that kind is ignored.
    if (!images.empty()) return;
    area = ReadArea(settings, section);
    const engine::Size view = engine::screen().visible.size;
    // Start places are spread at random over the view, so the six do not drift in a heap.
    const auto upTo = [](float most) { return static_cast<int>(g_Random(static_cast<uint32_t>(most) + 1)); };
    for (int number = 0; number < kCloudsOfAKind; number++)
        images.push_back({.name = SpriteName(settings.GetString(section, "Image" + std::to_string(number))),
                          .point = {upTo(view.width), upTo(view.height)},
                          .anchor = kAnchorFrame});
}

void Backgrounds::PaintBackGround(RegionIndex focus) {
    bool painted = false;
    for (const Picture& picture : m_pictures) {
        if (!IsInArea(focus, picture.area)) continue;
        getIniDataForGame(picture.image, kFixedToView);
        painted = true;
    }
    // Without a picture these clouds are not just unseen but also stand still, since only Paint
    // moves them.
    if (painted) m_backClouds.Paint(focus);
}

void Backgrounds::Clouds::Paint(RegionIndex focus) {
    // Outside the area the clouds keep their places and go on from there when the focus returns.
    if (!IsInArea(focus, area)) return;
    for (KRUImage& cloud : images) Drift(cloud);
    getIniDataForGame(images, kFixedToView);
}
