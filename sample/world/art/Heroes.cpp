/*
 * Makes each hero's sprites for the figure pack: mount, shadows, and every look of every part in
 * every action. The mount and shadows are packed first, while the looks are gathered as jobs and
 * run together at the end.
 */
#include "sample/world/Contents.h"
#include "sample/world/Parallel.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/art/Cloud.h"
#include "sample/world/art/Figures.h"

#include <map>

namespace {

constexpr int kRiderLift = 18;  // as far as the client raises a rider's name
constexpr int kShadow = 24, kRiderShadow = 34;

void Pack(WorldFiles& files, const Hero& hero, const std::string& file, const Clip& clip) {
    files.Pack(kFigurePack, "\\" + hero.Folder() + "\\" + file, Sprite(clip));
}

void MakeLook(WorldFiles& files, const Hero& hero, const HeroPart& part, size_t look) {
    // Keyed by move, so an action on foot and its riding twin share one clip: 13 actions need only
    // 8.
    std::map<const Move*, Clip> clips;
    for (const HeroAction& action : kHeroActions) {
        Clip& clip = clips[action.move];
        if (clip.empty()) clip = ClipOf(part.looks[look], *action.move);
        Pack(files, hero, action.File(part, look), Lifted(clip, action.riding ? kRiderLift : 0));
    }
}

void MakeShadows(WorldFiles& files, const Hero& hero) {
    for (const HeroAction& action : kHeroActions) {
        // The bare head stands in for the whole figure, so its frame count sets the shadow's.
        const auto [directions, frames] = SizeOf(hero.Art(hero.hair), *action.move);
        Pack(files, hero, action.ShadowFile(), ShadowClip(action.riding ? kRiderShadow : kShadow, directions, frames));
    }
}

Clip MountClip() {
    constexpr int kMiddle = 60;
    Clip clip(kClipDirections);
    for (int direction = 0; direction < kClipDirections; direction++) {
        for (int frame = 0; frame < kMountFrames; frame++) {
            Canvas canvas(2 * kMiddle, 2 * kMiddle);
            cairo_translate(canvas.pen(), kMiddle, kMiddle);
            // The phase runs from 0 to 5/6 and stops short of 1.
            DrawCloud(canvas, direction, double(frame) / kMountFrames);
            clip[direction].push_back(CelOf(canvas, kMiddle, kMiddle));
        }
    }
    return Lifted(clip, kRiderLift - 2);
}

}  // namespace

void MakeHeroes(WorldFiles& files) {
    const Clip mount = MountClip();
    std::vector<std::function<void()>> work;
    for (const Hero& hero : kHeroes) {
        Pack(files, hero, kMountFile, mount);
        MakeShadows(files, hero);
        // The jobs outlive this list of parts, so each copies its part and hero; only `files` is
        // shared.
        for (const HeroPart& part : PartsOf(hero))
            for (size_t look = 0; look < part.looks.size(); look++)
                if (!part.looks[look].empty()) work.push_back([=, &files] { MakeLook(files, hero, part, look); });
    }
    InParallel(work.size(), [&](size_t i) { work[i](); });
}
