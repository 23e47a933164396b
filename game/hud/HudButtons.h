#pragma once

#include "engine/node/Sprite.h"
#include "engine/widget/Menu.h"

#include <vector>

class KgameWorldVN;
class MenuVN;

/// Shows a button's pictures at two thirds of their size, in its middle. It is touched as before.
void FitMenuItemImages(engine::MenuItem& item);

/// The buttons of the HUD but for those of skills and chat: two bars at the top that open windows, a block beside the minimap,
/// and the sit button. What they do is the openers' affair. Each node has a name: "role", "items", "run", "pick" and so on.
class HudButtons {
public:
    explicit HudButtons(KgameWorldVN& scene) : m_scene(scene) {}

    // --- Set-up ---
    void AddTopBars();
    void AddSideButtons(engine::Node& mapSideHolder, engine::Menu& chatMenu);

    // --- While a window owns the screen ---
    void setDialogEnble(bool enabled);  ///< all menus but the second bar
    void SetLeftMenuTouch(bool touch);

    // --- What they show ---
    void Refresh();  ///< the pictures of walking or running, of the attack mode, and of looking for a trade
    void ShowAssistantRunning(bool running);
    void ShowMessageButton(bool shown);
    void hideItemCallback();  ///< folds both top bars away, or out again

    void Flash(const engine::Node& button);    ///< the short gleam on one that was pressed
    void Gleam(engine::Sprite& sprite) const;  ///< the same on any empty sprite

    engine::MenuItem& talk() const { return *m_talk; }
    engine::MenuItem& pick() const { return *m_pick; }  ///< hidden until there is something to pick up

private:
    void AddFlash();
    void AddMapSideMenu(engine::Node& holder);
    void AddRightMenu();
    void ArrangeBlock();

    KgameWorldVN& m_scene;

    // The scene holds all of these for as long as it lives.
    MenuVN *m_topBar1 = nullptr, *m_topBar2 = nullptr;
    MenuVN *m_leftMenu = nullptr, *m_rightMenu = nullptr, *m_mapSideMenu = nullptr;
    engine::MenuItem *m_expand = nullptr, *m_guide = nullptr, *m_attackMode = nullptr, *m_assistant = nullptr;
    engine::MenuItem *m_talk = nullptr, *m_exchange = nullptr, *m_pick = nullptr, *m_mount = nullptr, *m_run = nullptr;
    engine::MenuItem* m_message = nullptr;  ///< null without its picture
    engine::Sprite* m_flash = nullptr;

    std::vector<engine::Frame> m_gleam;
};
