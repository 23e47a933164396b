#pragma once

#include "engine/node/Node.h"
#include "engine/text/Label.h"

#include <string>
#include <string_view>
#include <vector>

/// What a tap in the wager's window means.
enum class OttCommand {
    None,
    ChooseHand,  ///< the value is the sign
    OwnStake,    ///< the value is the item's id, as of the next
    OpponentStake,
    EditMoney,
    Lock,
    AskCancel,
    OpenBag,
    Done,
    ConfirmCancel,
    Close,
    Digit,
    Backspace,
    ConfirmMoney,
};

struct OttHit {
    engine::Rect rect;  ///< in the window
    OttCommand command = OttCommand::None;
    uint32_t value = 0;

    bool IsStake() const { return command == OttCommand::OwnStake || command == OttCommand::OpponentStake; }
};

/// One drawing of the wager's window: puts skins and texts on a node, and notes where taps count and whether anything was missing.
/// Rectangles lie in the window, texts are TCVN3.
class OttCanvas {
public:
    static constexpr engine::Color kGold{255, 220, 100};

    struct Text {
        float size = 12;
        engine::Align align = engine::Align::Left;
        engine::Color color = kGold;
    };
    struct Button {
        std::string_view name;
        std::string_view caption;  ///< UTF-8
        OttCommand command;
        uint32_t value = 0;
        bool enabled = true, cancels = false;
    };

    OttCanvas(engine::Node& root, engine::Size size) : size(size), m_parent(&root) {}

    const engine::Size size;
    std::vector<OttHit> hits;  ///< in the order of drawing
    bool compatible = true;    ///< no skin and no item's picture was missing

    void add(engine::Node* node, std::string_view name = {}) { m_parent->add(node, 0, name); }
    void skin(std::string_view name, int frame, engine::Rect to);
    void sheet(engine::Rect part, engine::Rect to);  ///< a part of the skin "window"
    void panel(engine::Rect);
    void text(std::string_view name, std::string_view text, engine::Rect box, const Text&);
    void button(engine::Rect, const Button&);
    void cover(uint8_t alpha);  ///< darkens all that was drawn, which takes no taps any more

    /// What `draw` adds is cut off at the area's edges.
    void clipped(engine::Rect area, const std::function<void()>& draw);

private:
    void Stretch(engine::Node* sprite, engine::Rect to, std::string_view name);

    engine::Node* m_parent;
};

std::string OttMoneyText(std::string_view utf8Caption, int amount);  ///< "Tối đa: 1.500.000 lượng"
