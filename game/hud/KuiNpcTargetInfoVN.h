#pragma once

#include "core/npc/NpcRef.h"
#include "engine/node/Callback.h"
#include "engine/node/Layer.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

class LegacyBitmapLabel;
namespace engine {
class Sprite;
}

/// The target frame: name, series and life of one character, near the upper right of the screen. It looks at the character ten
/// times a second and takes no touches.
class KuiNpcTargetInfoVN : public engine::Layer {
public:
    /// Asks the owner to remove the frame: the character is gone, or a monster has died.
    using CloseCallback = std::function<void(engine::Node* frame)>;

    /// Null for what is no index of a character. `name` shows until the character tells its own.
    static KuiNpcTargetInfoVN* create(std::string_view name, int npc, CloseCallback close);
    bool init(std::string_view name, int npc, CloseCallback close);

    void update(engine::Seconds dt) override;
    void autoHideIfInvalid();
    void closeCallBackFunc() { m_close(this); }

    bool isValidTarget() const;
    bool isMonster() const;

private:
    void createQuelmView();
    void updateQuelmDisplay();
    void ShowName(std::string_view name);
    void setupNpcSeries(int series);
    void updateHpBar(int life, int maximum);

    NpcRef m_npc;
    engine::Callback<void(engine::Node*)> m_close;
    engine::Seconds m_sinceLook{};

    engine::Sprite *m_series = nullptr, *m_fill = nullptr;  ///< the fill is null without its picture
    LegacyBitmapLabel *m_name = nullptr, *m_life = nullptr;

    std::string m_shownName;  ///< as the character has it
    int m_shownSeries = -1;
    std::optional<std::pair<int, int>> m_shownLife;

    // Nothing calls these yet.
public:
    bool isPlayer() const;
    bool isDialoger() const;
    std::string getPortraitPath() const;
    void setCloseButton(CloseCallback close) { m_close = std::move(close); }
};

/// What a character is called on the screen: TCVN3 without colour tags.
std::string resolveTargetDisplayName(std::string_view name);
