/*
 * Builds a tinted panel from the layout file and keeps it inside the part of the screen that is
 * both visible and safe. `init` settles size and colour once; `updateTongKimViewport` works out
 * the room, then scales and centres the panel; `MoveBy` shifts it within that room. The room is
 * kept in `m_viewportRect`, so it must be updated before the first move.
 */
#include "ui/dialog/BattlePanel.h"

#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "engine/app/App.h"
#include "engine/node/Layer.h"

#include <algorithm>

using namespace engine;

static constexpr Size kUsualSize{750, 350};
static constexpr int kLeastAlpha = 140;
static constexpr float kMarginShare = 0.05f, kWidestMargin = 10;

bool LoadBattleLayout(KIniFile& layout) { return layout.Load(Gbk("\\Ui\\Ui3\\即时战报界面.ini")); }

BattlePanel* BattlePanel::create(const KIniFile& layout) { return make<BattlePanel>(layout); }

bool BattlePanel::init(const KIniFile& layout) {
    // Anything below 1 gives way to the usual side, so the scale is never found by dividing by
    // zero.
    const auto side = [&](std::string_view key, float usual) -> float {
        const int value = layout.GetInteger("Main", key);
        return value < 1 ? usual : value;
    };
    setContentSize({side("Width", kUsualSize.width), side("Height", kUsualSize.height)});

    int rgb[] = {0, 30, 19};
    layout.GetInts("Main", "ShadowColor", rgb);
    const int alpha = std::clamp(layout.GetInteger("Main", "ShadowColorAlpha"), kLeastAlpha, 255);
    add(ColorLayer::create({uint8_t(rgb[0]), uint8_t(rgb[1]), uint8_t(rgb[2]), uint8_t(alpha)}, contentSize()), -2,
        "glass");
    return true;
}

static Rect UsableScreen() {
    const Rect &visible = screen().visible, &safe = screen().safe;
    const Vec2 corner{std::max(visible.left(), safe.left()), std::max(visible.bottom(), safe.bottom())};
    const Size size{std::min(visible.right(), safe.right()) - corner.x, std::min(visible.top(), safe.top()) - corner.y};
    // Where the two areas do not overlap, the visible one serves alone.
    return size.width > 0 && size.height > 0 ? Rect{corner, size} : visible;
}

bool BattlePanel::updateTongKimViewport() {
    const auto [corner, size] = UsableScreen();
    const float margin = std::min(kMarginShare * std::min(size.width, size.height), kWidestMargin);
    const Rect room{corner + Vec2{margin, margin}, {size.width - 2 * margin, size.height - 2 * margin}};
    // An unchanged room ends here, which leaves the panel where `MoveBy` put it.
    if (room.size.width <= 0 || room.size.height <= 0 || room == m_viewportRect) return false;
    m_viewportRect = room;
    // Shrinks but never enlarges: 750 x 350 in a room of 600 x 340 gets min(0.8, 0.97, 1) = 0.8.
    setScale(std::min({room.size.width / contentSize().width, room.size.height / contentSize().height, 1.f}));
    setPosition(room.center());
    return true;
}

void BattlePanel::MoveBy(Vec2 way) {
    // With 1000 of room and 750 of panel the centre may stray 125 either way. Without spare room
    // it stays in the middle, as `std::clamp` needs a low bound that is not above the high one.
    const auto clamp = [](float at, float middle, float spare) {
        return spare > 0 ? std::clamp(at, middle - spare / 2, middle + spare / 2) : middle;
    };
    const Vec2 wanted = position() + way, middle = m_viewportRect.center();
    setPosition(clamp(wanted.x, middle.x, m_viewportRect.size.width - bounds().size.width),
                clamp(wanted.y, middle.y, m_viewportRect.size.height - bounds().size.height));
}
