/*
 * Builds the question that comes before the stored settings are deleted. CreateResetDialog lays a
 * shade over the visible screen and puts a framed box with a message and two buttons on it. Cancel
 * removes the shade; confirm calls `reset` first and then either removes the shade or swaps the
 * message for the failure text. The caller gets the shade and has to add it to a node itself.
 */
#include "ui/assistant/ResetDialog.h"

#include "engine/app/App.h"
#include "engine/node/Layer.h"
#include "ui/assistant/AutoSkin.h"

#include <algorithm>

using namespace engine;

static constexpr Size kFrame{440, 188}, kButton{146, 42};
static constexpr Color kShade{0, 0, 0, 165}, kRim{129, 99, 60}, kInside{24, 22, 21}, kGold{246, 224, 173};
static constexpr char kTitle[] = "Khôi phục Auto";
static constexpr char kQuestion[] = "Xóa toàn bộ cấu hình Auto đã lưu?\nCác thiết lập sẽ trở về mặc định.";
static constexpr char kFailure[] = "Không xóa được cấu hình Auto.\nVui lòng thử lại.";

static Node& AddFrame(Node& shade) {
    constexpr float kMargins = 24;
    const Size room = shade.contentSize();
    Node* const frame = AddAt(shade, ColorLayer::create(kRim, kFrame), {room.width / 2, room.height / 2}, 1);
    // Shrinks the box for a small screen but never enlarges it: a room 244 wide gives (244 - 24) /
    // 440 = 0.5. The children are placed in the unscaled 440 by 188 space.
    frame->setScale(std::min({1.f, (room.width - kMargins) / kFrame.width, (room.height - kMargins) / kFrame.height}));
    // Two less in each direction and set in by 1, so a rim 1 wide stays visible all round.
    AddAt(*frame, ColorLayer::create(kInside, {kFrame.width - 2, kFrame.height - 2}), {1, 1}, 0, kByCorner);
    AddAt(*frame, Label::create(kTitle, kStyleAFont, 22), {220, 158})->setColor(kGold);
    return *frame;
}

static void ZqRuAutoDialogButton(Node& frame, std::string_view name, std::string_view caption, std::string_view skin,
                                 float x, AutoTap tap) {
    Button* const button = AddAt(frame, StyleAButton(skin, kButton, std::move(tap)), {x, 35}, 1);
    button->setName(name);
    button->setTitle(caption, kStyleAFont, 17, kGold);
}

Node* CreateResetDialog(std::function<bool()> reset) {
    auto* const shade = ColorLayer::create(kShade);
    shade->setPosition(screen().visible.origin);
    shade->setTouchListener({.began = [](const Touch&) { return true; }});
    shade->onWheel([](const Wheel&) { return true; });

    Node& frame = AddFrame(*shade);
    Label* const message = AddAt(frame, Label::create(kQuestion, kStyleAFont, 17), {220, 103});
    // Centred at 220 and 400 wide, the text leaves 20 free on either side of the frame.
    message->setBox({400, 0});
    message->setAlign(Align::Center);
    ZqRuAutoDialogButton(frame, "reset-cancel", "Hủy", "tab", 136, [shade](Node&) { shade->remove(); });
    ZqRuAutoDialogButton(frame, "reset-confirm", "Xác nhận", "gold", 304,
                         [shade, message, reset = std::move(reset)](Node&) {
                             // After a failure both buttons stay, so confirm can call `reset`
                             // again. Nothing captured is used after remove(), which takes this
                             // very button away with the shade.
                             if (reset())
                                 shade->remove();
                             else
                                 message->setText(kFailure);
                         });
    return shade;
}
