#pragma once

#include "engine/node/Node.h"
#include "scene/draw/KuiShowSprite.h"
#include "startup/role/RolePictures.h"

/// A character that the player may choose: an area for the finger and in it the animated figure.
class RoleFigure : public engine::Node {
public:
    /// `picture` is where the sprite's canvas stands in the area. At first nobody has chosen the character.
    static RoleFigure* create(RoleLook look, engine::Rect area, engine::Vec2 picture);
    bool init(RoleLook look, engine::Rect area, engine::Vec2 picture);

    void SetSeries(uint8_t series) { m_look.series = series; }  ///< shows with the next of the calls below
    void Choose();                                              ///< it steps forward, then stands as the chosen one
    void ShowChosen();                                          ///< without stepping forward
    void Release();

private:
    void Show(RolePictureKind kind);

    RoleLook m_look;
    KuiShowSprite* m_sprite = nullptr;
};
