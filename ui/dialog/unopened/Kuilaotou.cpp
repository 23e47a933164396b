// Nothing calls these yet.

#include "ui/dialog/unopened/Kuilaotou.h"

#include "base/ClientState.h"
#include "base/text/Translate.h"
#include "core/send/ClientMessage.h"
#include "engine/text/Label.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace engine;

// Shows a title and three pictures, and sends the number of the chosen one. Both the filling of
// the frame and the sending depend on `nisgetinfo`, which is read anew each time. A choice and a
// touch elsewhere both end by closing the window.
static constexpr std::string_view kFrame = "\\Spr\\Quest\\Main.spr", kReward = "\\spr\\Quest\\%d.spr";
static constexpr Size kTitleBox{350, 140};
static constexpr size_t kLongestTitle = 255;
static constexpr float kRewardsFromMiddle[] = {-125, -4, 125}, kRewardY = 69;

Kuilaotou* Kuilaotou::create(std::string_view title, const Pictures& pictures, OnClose onClose) {
    return make<Kuilaotou>(title, pictures, std::move(onClose));
}

bool Kuilaotou::init(std::string_view title, const Pictures& pictures, OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), {}, std::move(onClose))) return false;
    // The window then opens as an empty frame, which a touch can still close.
    if (!nisgetinfo) return true;
    // The limit counts bytes of the title as it came, before it is translated.
    AddTitle(title.substr(0, kLongestTitle));
    AddRewards(pictures);
    return true;
}

void Kuilaotou::AddTitle(std::string_view title) {
    Label* const label = Label::create(translate(title), _language_FontPath, 18);
    label->setBox(kTitleBox);
    label->setAlign(Align::Center);
    label->setColor(TextColor::kYellow);
    label->setPosition(kTitleBox.width / 2 + 30, frameSize().height - 100);
    frame().add(label, 0, "title");
}

/// All three, or none.
void Kuilaotou::AddRewards(const Pictures& pictures) {
    // Each number goes into the file name, so 7 loads "7.spr" from the quest folder. The handler
    // keeps its own copy of the number, as it outlives this loop.
    std::vector<MenuItem*> items;
    for (const int picture : pictures)
        items.push_back(SprButton(FormatText(kReward, picture),
                                  [this, picture](MenuItem&) { btnCallBackFunc(picture); },
                                  {.normal = 0, .pressed = 0, .disabled = -1}));
    if (std::ranges::count(items, nullptr)) return;
    for (size_t i = 0; i < items.size(); i++)
        AddButton(items[i], {frameSize().width / 2 + kRewardsFromMiddle[i], kRewardY})->setTag(i + 1);
}

void Kuilaotou::btnCallBackFunc(int picture) {
    // If the flag was cleared after the window opened, the choice closes it without a message.
    if (nisgetinfo) ClientMessage(ClientMessageId::DaTau).i32(picture).Send();
    buttonCallBackFunc();
}

bool Kuilaotou::touchBegan(const Touch&) {
    buttonCallBackFunc();
    return true;
}
