/*
 * Packs canvases into sprite files, a button being two frames drawn in the same box, normal first
 * and pressed second.
 */
#include "sample/world/Sprites.h"

#include "base/file/SprWriter.h"
#include "sample/world/Style.h"

// The first canvas sets the size of the sprite, so the list must hold at least one.
engine::Bytes Sprite(std::initializer_list<const Canvas*> frames) {
    SprWriter sprite((*frames.begin())->Width(), (*frames.begin())->Height());
    for (const Canvas* frame : frames) sprite.AddFrame(frame->Picture().rgba, frame->Width(), frame->Height());
    return sprite.Finish();
}

engine::Bytes ButtonSprite(int width, int height, std::string_view caption, double fontSize) {
    const Box box{0, 0, double(width), double(height)};
    Canvas normal(width, height), pressed(width, height);
    DrawButton(normal, box, caption, fontSize, ButtonLook::Normal);
    DrawButton(pressed, box, caption, fontSize, ButtonLook::Pressed);
    return Sprite({&normal, &pressed});
}
