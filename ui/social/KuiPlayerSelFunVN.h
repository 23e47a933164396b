#pragma once

#include "core/npc/NpcRef.h"
#include "engine/node/Layer.h"
#include "game/ports/Window.h"

#include <optional>
#include <string>
#include <string_view>

class ActionList;
class KNpc;
class TargetCard;
namespace engine {
class MenuItem;
}

/// The card of another player. A tap on it unfolds what can be done with that player; it goes with a touch elsewhere, or when
/// the player does.
class KuiPlayerSelFunVN : public engine::Layer {
public:
    static KuiPlayerSelFunVN* create(std::string_view name, int index, int mode, OnClose);
    bool init(std::string_view name, int index, OnClose);

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

private:
    /// The one finger that the menu follows.
    struct Press {
        int finger = 0;
        bool onCard = false;
        bool moved = false;  ///< too far for a tap, also if it has come back
        engine::Ref<engine::MenuItem> entry;
    };

    void AddTrim();
    void layoutInteractionMenu();
    void PlayerItemTurn(bool show);
    void resetInteractionTouch();
    void okCallBackFunc();

    KNpc& Target() const;
    bool isValidInteractionTarget() const;

    // --- PlayerActions.cpp ---
    void AddActions();
    void AddNearActions();
    void AddWager();
    std::function<void()> ThenFold(void (KuiPlayerSelFunVN::*action)() const);
    bool IsNear() const;
    void playerItemChatCallback() const;
    void playerItemFriendCallback() const;
    void playerItemInviteTeamCallback() const;
    void playerItemFollowCallback() const;
    void playerItemInfoCallback() const;
    void playerItemBangCallback() const;
    void playerItemPkCallback() const;
    void playerItemTradeCallback() const;
    void playerItemBlackListCallback() const;

    OnClose m_onClose;
    NpcRef m_target;
    std::string m_player;

    engine::Node *m_panel = nullptr, *m_frame = nullptr;
    engine::Node* m_trim = nullptr;  ///< separator and close item, seen with the list
    TargetCard* m_card = nullptr;
    ActionList* m_list = nullptr;
    engine::Size m_screen;  ///< that it was laid out for
    std::optional<Press> m_press;
};
