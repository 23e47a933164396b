#pragma once

#include "core/market/PreviewItem.h"
#include "ui/trade/OttBagBeside.h"
#include "ui/trade/OttInput.h"

/// The window of the wager game. It lives as long as the game scene, is empty while no wager shows, and keeps nothing of the game:
/// whenever the model or the screen has changed it is drawn anew.
class KuiOttVN : public engine::Node {
public:
    static void Reconcile(engine::Node& scene);  ///< in each frame: makes the window if need be, and steps it
    static bool BlocksWorld();

    bool init();
    void onExit() override;

private:
    enum class Prompt { None, Money, Cancel };

    /// All that a drawing depends on.
    struct Picture {
        uint64_t changes = 0, inventoryHash = 0;
        engine::Rect visible;
        std::optional<engine::Rect> bag;
        bool operator==(const Picture&) const = default;
    };

    bool Blocks() const;
    void Step();
    void FollowSession();
    void rebuild();
    engine::Vec2 PanelCorner(engine::Size canvas) const;

    bool begin(const engine::Touch&);
    bool key(const engine::KeyEvent&);
    void act(const OttHit&);
    void EditMoney();
    void closeTop();

    void tooltip(const OttHit& stake);
    void closeNativeTooltip();

    engine::Node* m_root = nullptr;
    std::vector<OttHit> m_hits;
    std::optional<Picture> m_drawn;  ///< nothing: a rebuild is due
    bool m_compatible = true;

    uint64_t m_seenEpoch = 0;
    uint32_t m_seenSession = 0;
    bool m_wasPlaying = false;

    Prompt m_prompt = Prompt::None;
    int m_amount = 0;            ///< in the keypad
    bool m_amountIsOld = false;  ///< the next digit replaces it

    OttInput m_input;
    OttBagBeside m_bag;
    engine::Ref<engine::Node> m_tooltip;
    PreviewItem m_preview;
};
