#include "startup/role/RoleFigure.h"

RoleFigure* RoleFigure::create(RoleLook look, engine::Rect area, engine::Vec2 picture) {
    return engine::make<RoleFigure>(look, area, picture);
}

bool RoleFigure::init(RoleLook look, engine::Rect area, engine::Vec2 picture) {
    m_look = look;
    setPosition(area.origin);
    setContentSize(area.size);
    m_sprite = KuiShowSprite::create(GetRoleImageName(look, RolePictureKind::Unselected), picture.x, picture.y,
                                     [this](engine::Node*) { Show(RolePictureKind::Selected); }, {.ownClock = true});
    add(m_sprite);
    return Node::init();
}

void RoleFigure::Choose() {
    m_sprite->setNotifyAtEnd(true);
    Show(RolePictureKind::Selecting);
}

void RoleFigure::ShowChosen() {
    m_sprite->setNotifyAtEnd(false);
    Show(RolePictureKind::Selected);
}

void RoleFigure::Release() {
    m_sprite->setNotifyAtEnd(false);
    Show(RolePictureKind::Unselected);
}

void RoleFigure::Show(RolePictureKind kind) {
    const auto name = GetRoleImageName(m_look, kind);
    if (!name.empty()) m_sprite->upSpriteData(name);
}
