#pragma once

#include "base/data/KIniFile.h"
#include "base/file/PackWriter.h"
#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "engine/draw/ImageFile.h"
#include "engine/node/Types.h"
#include "tests/base/GameFolder.h"

#include <string>
#include <string_view>

/// What "accinfo.ini" has of the last login.
inline std::string Remembered(std::string_view key) {
    KIniFile ini;
    ini.Load("\\accinfo.ini");
    return ini.GetString("info", key);
}

struct PlainSprite {
    int width = 10, height = 10;
    int frames = 1;
    int interval = 100;  ///< milliseconds
};

/// The files of a scene under test: a fresh root folder and one pack, whose pictures are plain areas of one colour. Make it
/// after the stage.
class LoginFiles : public GameFolder {
public:
    /// The colour of a sprite's frame, and of pictures that of frame 0.
    static engine::Color FrameColor(int frame) { return {uint8_t(250 - 30 * frame), uint8_t(40 * frame), 100}; }

    static engine::Bytes SpriteBytes(PlainSprite form) {
        SprWriter sprite(form.width, form.height);
        sprite.head.interval = static_cast<uint16_t>(form.interval);
        for (int i = 0; i < form.frames; i++)
            sprite.AddFrame(Area(form.width, form.height, i), form.width, form.height);
        return sprite.Finish();
    }

    /// Into the pack, where it can be found at once.
    void AddPacked(std::string_view name, std::string_view bytes) {
        m_pack.Add(name, bytes);
        OpenPacks({m_pack.Finish()});
    }
    void AddSprite(std::string_view name, PlainSprite form = {}) { AddPacked(name, engine::asText(SpriteBytes(form))); }
    void AddPicture(std::string_view name, int width = 10, int height = 10) {
        AddPacked(name, engine::asText(PictureBytes(width, height)));
    }
    void AddPackagedPicture(const std::string& name, int width = 10, int height = 10) {
        AddPackaged(name, engine::asText(PictureBytes(width, height)));
    }

private:
    static engine::Bytes Area(int width, int height, int frame) {
        engine::Bytes rgba;
        const auto color = FrameColor(frame);
        for (int i = 0; i < width * height; i++) rgba.insert(rgba.end(), {color.r, color.g, color.b, 255});
        return rgba;
    }
    static engine::Bytes PictureBytes(int width, int height) {
        return engine::writePng({width, height, Area(width, height, 0)});
    }

    PackWriter m_pack;
};
