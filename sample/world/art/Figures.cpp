/*
 * Gives the sizes, clips, parts and file names from which figures are made. SizeOf and ClipOf both
 * stop at the move's `longest`, so a shadow made from the one can match a body made from the
 * other.
 */
#include "sample/world/art/Figures.h"

#include "sample/world/FlareArt.h"

#include <algorithm>

MoveSize SizeOf(const std::string& art, const Move& move) {
    // There must be at least one direction, as the first one's length stands for all.
    const auto directions = FlareAnimationOf(art, move.art).directions;
    return {static_cast<int>(directions.size()), static_cast<int>(std::min(directions[0].size(), move.longest))};
}

Clip ClipOf(const std::vector<std::string>& layers, const Move& move, double scale) {
    Clip clip = ArtClip(layers, move.art, {scale});
    // Only ever shortens: kSit keeps the first 3 frames of "die".
    for (Cels& cels : clip) cels.resize(std::min(cels.size(), move.longest));
    return clip;
}

std::vector<HeroPart> PartsOf(const Hero& hero) {
    std::vector<HeroPart> parts = {
        {"head", 0, "head", {{hero.hair}, {"leather_hood"}, {"mage_hood"}, {"plate_helm"}}},
        {"body",
         5,
         "chest",
         {{"cloth_sandals", "cloth_pants", "default_hands", "cloth_shirt"},
          {"leather_boots", "leather_pants", "leather_gloves", "leather_chest"},
          {"mage_boots", "mage_skirt", "mage_sleeves", "mage_vest"},
          {"plate_boots", "plate_greaves", "plate_gauntlets", "plate_cuirass"}}},
        // A bow is held in the other hand, and so is behind the body when a blade is before it.
        {"right_hand", 8, "main", {{}, {"longsword"}, {"greatsword"}, {"staff"}, {}}},
        {"left_hand", 9, "off", {{}, {}, {}, {}, {"longbow"}}},
    };
    // For "male", "longsword" becomes "avatar/male/longsword"; a look without layers stays empty.
    for (HeroPart& part : parts)
        for (auto& layers : part.looks)
            for (std::string& layer : layers) layer = hero.Art(layer);
    return parts;
}

// Look 1 of "right_hand" riding with kSwing gives "right_hand1_ride_swing.spr".
std::string HeroAction::File(const HeroPart& part, size_t look) const {
    return part.looks[look].empty() ? "" : part.name + std::to_string(look) + "_" + Name() + ".spr";
}
