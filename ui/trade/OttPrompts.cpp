/*
 * Draws the two prompts that may cover the wager's table: one asks whether to cancel, the other is
 * a keypad for the stake. Both are laid out from the canvas size on each call and keep no state.
 * The model decides what may be pressed, the caller passes in the typed amount, and each button
 * carries the command it stands for.
 */
#include "ui/trade/OttPrompts.h"

#include "base/text/Literals.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "core/wager/ZqOtt.h"

#include <algorithm>

using namespace engine;
using enum OttCommand;

static constexpr float kMargins = 20, kButtonHeight = 44;

// Leaves at least 10 on either side: a canvas 400 wide gives a panel 380 wide at x 10.
static Rect Centred(const OttCanvas& canvas, float height) {
    const Size size{std::min(canvas.size.width - kMargins, kOttPromptWidth), height};
    return {{(canvas.size.width - size.width) / 2, (canvas.size.height - size.height) / 2}, size};
}

void DrawOttCancelPrompt(OttCanvas& canvas) {
    const ZqOtt::Model& model = ZqOtt::Current();
    const Rect panel = Centred(canvas, 184);
    const auto [x, y] = panel.origin;
    const float width = panel.size.width;
    const Size button{(width - 36) / 2, kButtonHeight};

    canvas.cover(180);
    canvas.panel(panel);
    canvas.text("ott-question", Tcvn3("Hủy phiên OTT?"), {{x + 16, y + 88}, {width - 32, 60}}, {16, Align::Center});
    // Leaving needs a synced model that is not busy, while closing the prompt only needs that
    // nothing is pending.
    canvas.button({{x + 12, y + 20}, button},
                  {"ott-leave", "Đồng ý", ConfirmCancel, 0, model.synced && !model.IsBusy()});
    canvas.button({{x + (width + 12) / 2, y + 20}, button}, {"ott-close", "Đóng", Close, 0, !model.pending, true});
}

// The own stake counts as available again: a balance of 700 with 300 staked allows 1000. The sum
// is made in 64 bits, as it may exceed an int before the cap.
int OttLargestStake() {
    const ZqOtt::State& state = ZqOtt::Current().state;
    return int(std::min<int64_t>(int64_t{state.balance} + state.own.stake, INT32_MAX));
}

// Rows go downwards from `first`: "0" has index 10, so it lies at +70, -150.
static void DrawKeys(OttCanvas& canvas, Vec2 first, bool mayConfirm) {
    constexpr std::string_view kKeys[] = {"1", "2", "3", "4", "5", "6", "7", "8", "9", "<", "0", "OK"};
    for (int i = 0; const std::string_view key : kKeys) {
        const OttCommand command = key == "<" ? Backspace : key == "OK" ? ConfirmMoney : Digit;
        canvas.button({first + Vec2{70.f * (i % 3), -50.f * (i / 3)}, {64, kButtonHeight}},
                      {"ott-key-" + std::string(key), key, command, command == Digit ? uint32_t(key[0] - '0') : 0,
                       command != ConfirmMoney || mayConfirm});
        i++;
    }
}

void DrawOttKeypad(OttCanvas& canvas, int amount) {
    constexpr float kKeysWidth = 226;
    const Rect panel = Centred(canvas, std::min(canvas.size.height - kMargins, 268.f));
    const auto [x, y] = panel.origin;
    const float top = panel.top(), left = panel.size.width - kKeysWidth, button = (left - 24) / 2;
    // Too large an amount only blocks confirming; digits and backspace still answer, so it can be
    // corrected.
    const bool mayConfirm = amount <= OttLargestStake();

    canvas.cover(200);
    canvas.panel(panel);
    canvas.text({}, Tcvn3("Tiền cược"), {{x + 16, top - 48}, {left - 20, 28}}, {18});
    canvas.text("ott-largest", OttMoneyText("Tối đa: ", OttLargestStake()), {{x + 16, top - 86}, {left - 20, 32}},
                {12});
    canvas.skin("input", 1, {{x + 12, top - 142}, {left - 16, 44}});
    canvas.text("ott-amount", ZqMarketplaceCurrency::Grouped(amount) + "|", {{x + 22, top - 132}, {left - 36, 24}},
                {18});
    canvas.text({}, Tcvn3(" lượng"), {{x + 16, top - 175}, {left - 20, 28}}, {14});
    canvas.button({{x + 12, y + 18}, {button, kButtonHeight}},
                  {"ott-confirm", "Xác nhận", ConfirmMoney, 0, mayConfirm});
    canvas.button({{x + left / 2 + 4, y + 18}, {button - 4, kButtonHeight}},
                  {"ott-close", "Hủy", Close, 0, true, true});
    DrawKeys(canvas, {x + left, top - 60}, mayConfirm);
}
