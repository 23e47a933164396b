#pragma once

#include "core/ports/MessageBoxMode.h"

#include <cstdint>
#include <string_view>

/// What the core tells the game scene directly, not as a change. By default there is no game scene.
struct GameWorldPort {
    virtual ~GameWorldPort() = default;

    virtual bool Exists() const { return false; }
    virtual void ccMessageBox_new(std::string_view /*text*/, std::string_view /*title*/, bool /*replace*/,
                                  MessageBoxMode, int /*value1*/, int /*value2*/) {}

    // --- World and input ---
    virtual void setIsPaint(bool /*paints*/) {}
    virtual void setPadCanMove(int /*move*/, bool /*flag*/) {}
    virtual void closeMaxMap() {}

    // --- Chat and ping ---

    // --- Item windows ---
    virtual void UpdateItemDisplay(int /*item*/, int /*count*/) {}
    virtual void UpdateStoreBox() {}          ///< all of it
    virtual void UpdateItemImmediacyBox() {}  ///< the quick-use bar, from the player's shortcuts

    // --- Stalls and shops ---

    // --- Foundry and quests ---
    virtual void upTaskdata(int /*taskId*/) {}  ///< a task value that the quest tracker may show has changed

    // --- Skill buttons ---
    static constexpr int kAuxiliaryButtons = 8;
    virtual int GetAuxiliarySkill(int /*button*/) const { return 0; }
    virtual void auxiliaryskillCallback(int /*button*/) {}  ///< as if it were pressed
    virtual void setSkillNextUseTime(uint32_t /*frame*/, int /*skill*/) {}
};
extern GameWorldPort* g_pGameWorld;  ///< never null
