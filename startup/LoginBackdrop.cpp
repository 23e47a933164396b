#include "startup/LoginBackdrop.h"

#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "engine/app/App.h"
#include "engine/node/Action.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/draw/KuiShowSprite.h"

#include <string>
#include <vector>

using namespace std::chrono_literals;

static const std::string kLayoutFile = Gbk("\\ui\\ui3_800\\uinewlogin\\登陆过程背景窗口.ini");
static const std::string kLeaves = Gbk("\\Spr\\Ui3\\登入界面\\界面小动画\\叶子飘过.spr");

/// The picture that a section of the layout file names: type 0 is a sprite, 1 a picture file.
static engine::Sprite* LayoutPicture(const KIniFile& layout, std::string_view section) {
    const auto image = layout.GetString(section, "Image");
    switch (layout.GetInteger(section, "ImgType")) {
        case 0: return engine::Sprite::create(_getinidata.findinidata_new(image));
        case 1: return engine::Sprite::create(_getinidata.getpicPath(image));
        default: return nullptr;
    }
}

void LoginBackdrop::AddBackground(engine::Node* layer, std::string_view section, std::string_view packaged) {
    const auto& visible = engine::screen().visible;
    KIniFile layout;
    layout.Load(kLayoutFile);
    auto* background = LayoutPicture(layout, section);
    if (!background) background = engine::Sprite::create(packaged);
    if (background) {
        background->setContentSize(visible.size);
        background->setPosition(visible.center());
        layer->add(background, -1);
    }
    if (auto* const butterfly = LayoutPicture(layout, "Login_Butterfly_2")) {
        const auto size = butterfly->contentSize();
        butterfly->setAnchor({0, 0});
        butterfly->setScale(0.8f);
        butterfly->setPosition(visible.origin.x + size.width, visible.origin.y + visible.size.height - size.height);
        layer->add(butterfly, 2);
    }
}

void LoginBackdrop::AddLogo(engine::Node* layer) {
    auto* logo = engine::Sprite::create(_getinidata.getpicPath("\\spr\\ui3\\logo_vn.png"));
    if (!logo) return;
    const auto& visible = engine::screen().visible;
    const auto size = logo->contentSize();
    logo->setScale(0.4f);
    logo->setOpacity(200);
    logo->setPosition(visible.origin.x + visible.size.width - size.width / 6 - 10,
                      visible.origin.y + size.height / 6 + 5);
    layer->add(logo, 2);
}

void LoginBackdrop::AddLeaves(engine::Node* layer) {
    int frameCount = 0;
    auto* leaves = engine::Sprite::create(_getinidata.findinidata_new(kLeaves, &frameCount));
    if (!leaves) return;
    std::vector<engine::Frame> frames;
    for (int i = 0; i < frameCount; i++) frames.push_back({.texture = SprFrame(kLeaves, i)});
    leaves->run(engine::animate(frames, 100ms, 0));
    leaves->setPosition(engine::screen().visible.center() - engine::Vec2{100, 0});
    layer->add(leaves, 2);
}

void LoginBackdrop::AddDriftingLeaves(engine::Node* layer) {
    const float left = engine::screen().visible.size.width / 2 - 400;
    layer->add(KuiShowSprite::create(kLeaves, left, 40, {}, {.ownClock = true}), 10);
}
