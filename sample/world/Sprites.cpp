#include "sample/world/Sprites.h"

#include "base/file/SprWriter.h"

engine::Bytes Sprite(std::initializer_list<const Canvas*> frames) {
    SprWriter sprite((*frames.begin())->Width(), (*frames.begin())->Height());
    for (const Canvas* frame : frames) sprite.AddFrame(frame->Picture().rgba, frame->Width(), frame->Height());
    return sprite.Finish();
}
