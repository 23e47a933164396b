#pragma once

namespace gallery {

/// Draws the pictures of the gallery and keeps them in the texture cache under the names that its pages load:
/// frame, button, pressed, disabled, check, cross, switch, on, off, thumb, track, fill, planet, star, light; and the bitmap
/// font digits.fnt among the stored files.
void drawPictures();

}  // namespace gallery
