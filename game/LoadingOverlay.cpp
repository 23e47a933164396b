#include "game/LoadingOverlay.h"

#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "engine/text/Label.h"
#include "widgets/MessageBox.h"

using namespace engine;

LoadingOverlay* LoadingOverlay::create() { return make<LoadingOverlay>(); }

bool LoadingOverlay::init() {
    const auto [origin, size] = screen().visible;
    if (!ColorLayer::init({0, 0, 0}, size)) return false;
    setPosition(origin);
    setTouch(TouchMode::OneByOne);
    setUpdating(true);

    const auto place = [&](Node* part, float y, int z) {
        if (part) part->setPosition(size.width / 2, y);
        add(part, z);
    };
    auto* const picture = Sprite::create("transence.png");
    if (picture) picture->setContentSize(size);
    place(picture, size.height / 2, 0);
    place(Label::create("loading...", "", 15), size.height / 4 - 70, 1);
    place(Sprite::create("loadingEnd.png"), size.height / 4 - 50, 1);
    place(Sprite::create("loadingStart.png"), size.height / 4 - 50, 2);
    return true;
}

void LoadingOverlay::update(Seconds) {
    while (true) {
        Node* const lowestBox = parent()->child(KuiWarnInfo::kTag);
        if (!lowestBox || lowestBox->z() > kZ) return;
        lowestBox->setZ(kZ + 1);
    }
}
