#pragma once

#include "engine/node/Types.h"

#include <string>

// How an item looks, in whichever window.

class KItem;
namespace engine {
class Texture;
}

/// The border that runs around a cell.
enum class ItemCellQuality { None = 0, Purple = 1, Gold = 2, Platinum = 3, Green = 4 };

namespace ItemLook {

// The colours of a cell.
inline constexpr engine::Color kNormal{0, 93, 57, 120};
inline constexpr engine::Color kUnwearable{97, 2, 0, 120};
inline constexpr engine::Color kUnwearableLater{97, 2, 0, 125};  ///< of an item that came after its window was made
inline constexpr engine::Color kLocked{0, 0, 140, 125};
inline constexpr engine::Color kDimmed{0, 0, 140, 120};  ///< dragged, or locked while it was shown

ItemCellQuality Quality(const KItem&);
bool ShowsCount(const KItem&);

/// Its own, that of scrap when it is broken, or the question mark when it names none.
const std::string& PicturePath(const KItem&);
/// What that path shows; null when it does not load.
engine::Texture* Picture(const KItem&);
/// The question mark in place of a picture that does not load; null when that is missing too.
engine::Texture* PictureOrStandIn(const KItem&);
/// It shows as something else than the question mark.
bool HasPicture(const KItem&);

}  // namespace ItemLook
