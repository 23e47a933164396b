#pragma once

#include "engine/node/Layer.h"

#include <memory>

class AssistantMirror;
class Captions;
class ChatPanel;
class FeatureOverlay;
class GameLink;
class Hud;
class LogicClock;
class Openers;
class PendingRequests;
class SkillButtons;
class SkillRange;
class WagerNotice;
class WindowRegistry;
class WorldTouch;
class WorldView;

/// The one layer of the game scene, and the parent of the world's picture, the HUD and every window. It owns the parts that do
/// the work, as in `g_GameWorld->windows().CloseOpenUI(tag)`, and runs their set-up and their frame in order.
///
/// Each part is made from the layer before any set-up runs, so its constructor reaches no other part.
class KgameWorldVN : public engine::Layer {
public:
    static engine::Scene* scene();  ///< null when the layer cannot be made
    static KgameWorldVN* create();
    KgameWorldVN();
    ~KgameWorldVN() override;
    bool init();

    // --- Its parts ---
    WorldView& view() const { return *m_view; }  ///< world root, zoom, point conversions
    GameLink& link() const { return *m_link; }
    LogicClock& clock() const { return *m_clock; }
    WorldTouch& touch() const { return *m_touch; }
    AssistantMirror& assistant() const { return *m_assistant; }
    WindowRegistry& windows() const { return *m_windows; }
    Openers& openers() const { return *m_openers; }
    ChatPanel& chat() const { return *m_chat; }
    PendingRequests& requests() const { return *m_requests; }
    Hud& hud() const { return *m_hud; }
    Captions& captions() const { return *m_captions; }
    SkillButtons& skills() const { return *m_skills; }
    SkillRange& skillRange() const { return *m_skillRange; }

    // --- The frame ---
    void update(engine::Seconds dt) override;
    void draw(engine::Renderer&) override;
    void onExit() override;

    void touchesBegan(std::span<const engine::Touch>) override;
    void touchesMoved(std::span<const engine::Touch>) override;
    void touchesEnded(std::span<const engine::Touch>) override;
    void touchesCancelled(std::span<const engine::Touch>) override;

private:
    void AddHud();
    void Publish();
    void Withdraw();
    void StepInWorld(engine::Seconds dt);
    void StepWager();

    engine::Ref<WorldView> m_view;
    engine::Ref<FeatureOverlay> m_features;
    std::unique_ptr<GameLink> m_link;
    std::unique_ptr<LogicClock> m_clock;
    std::unique_ptr<WorldTouch> m_touch;
    std::unique_ptr<AssistantMirror> m_assistant;
    std::unique_ptr<WindowRegistry> m_windows;
    std::unique_ptr<Openers> m_openers;
    std::unique_ptr<ChatPanel> m_chat;
    std::unique_ptr<PendingRequests> m_requests;
    std::unique_ptr<WagerNotice> m_wagerNotice;
    std::unique_ptr<Hud> m_hud;
    std::unique_ptr<Captions> m_captions;
    std::unique_ptr<SkillButtons> m_skills;
    std::unique_ptr<SkillRange> m_skillRange;
};

/// From the moment that its HUD stands until it leaves the screen; else null.
inline KgameWorldVN* g_GameWorld = nullptr;

/// For a screen with a notch: points by which the HUD, and windows, keep away from its edges. The game scene sets both to 0.
inline int BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN = 40;
inline int BRIMSOL_OFFSET_TOP_FOR_WIDE_DEVICE_VN_TOUCH = 60;  ///< nothing reads it yet

/// For what must move on in every frame, also in one that took no time.
inline engine::Seconds AtLeastAFrame(engine::Seconds dt) { return dt.count() > 0 ? dt : engine::Seconds(0.016f); }
