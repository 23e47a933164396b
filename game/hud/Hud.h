#pragma once

#include "base/data/KIniFile.h"
#include "engine/node/Node.h"

#include <array>
#include <ctime>
#include <memory>
#include <optional>
#include <string_view>

class ExpBar;
class HudButtons;
class KgameWorldVN;
class KuiMinMap;
class KuiStateSkillControlVN;
class KuiTopControlVN;
class LegacyBitmapLabel;
class Statistics;
namespace engine {
class NumberLabel;
}

inline constexpr int kHudZ = 35;  ///< of the menus and the status bar, in the game scene: under all windows

/// How the HUD is arranged. With 1 the game scene has one more container. Nothing sets it yet.
inline int __ui_model = 2;

/// The buttons, bars and labels that lie over the world, and the minimap. All places are worked out once, at the set-up.
class Hud {
public:
    explicit Hud(KgameWorldVN& scene);
    ~Hud();

    // --- Set-up, in this order ---
    void AddHolders();
    void AddButtons();      ///< with the stick and the menu of the skills
    void AddStatus();       ///< labels, head picture, buff strip, the rectangle of the minimap
    void AddSideButtons();  ///< after the chat bar, which gets the sit button

    // --- Its parts ---
    HudButtons& buttons() const { return *m_buttons; }
    ExpBar& expBar() const { return *m_expBar; }  ///< shown once the chat bar has taken it
    engine::Node& chatHolder() const { return *m_chatHolder; }
    KuiMinMap* minimap() const;  ///< null while the map has no picture

    // --- In each frame ---
    void UpdateStatistics(engine::Seconds dt);
    void Refresh();       ///< while the player is in the world
    void PaintMinimap();  ///< the place answers with the next one
    void DrawPrimitives_minmap(const tagRECT& regions, std::string_view picture, bool isDefaultPicture);

    // --- Now and then ---
    void addExpLabel(std::string_view text);  ///< rises from under the own character; five at a time
    void showRoleView();                      ///< makes the status bar, once in a visit

private:
    void AddHeadPicture();
    void AddClock();
    void AddAgeBadge();
    void AddGainLabels();
    void AddMinimap(uint32_t pictureId);
    void RefreshClock();
    void RefreshMinimapCaption();

    KgameWorldVN& m_scene;
    std::unique_ptr<HudButtons> m_buttons;
    std::unique_ptr<ExpBar> m_expBar;
    std::unique_ptr<Statistics> m_statistics;

    // The scene holds these for as long as it lives.
    engine::Node *m_chatHolder = nullptr, *m_statusHolder = nullptr, *m_mapSideHolder = nullptr;
    engine::NumberLabel* m_targetLife = nullptr;  ///< in the hidden head picture; null without its frame
    LegacyBitmapLabel* m_clock = nullptr;
    std::array<LegacyBitmapLabel*, 5> m_gainLabels{};

    engine::Ref<KuiTopControlVN> m_topControl;
    engine::Ref<KuiStateSkillControlVN> m_buffs;
    engine::Weak<KuiMinMap> m_minimap;

    bool m_topControlTried = false;
    size_t m_nextGainLabel = 0;
    std::time_t m_shownTime = -1;
    int m_minimapWidth = 0;                         ///< as the place is told; the minimap's node has its own size
    std::optional<std::array<int, 3>> m_captioned;  ///< the map and the coordinates that the minimap tells
};
