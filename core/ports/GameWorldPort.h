#pragma once

#include "base/text/EncodedText.h"
#include "core/item/ItemEnums.h"
#include "core/ports/MessageBoxMode.h"
#include "core/records/ObjRecords.h"

#include <cstdint>
#include <optional>
#include <string_view>

struct ChatLine {
    static constexpr uint32_t kOwn = UINT32_MAX;  ///< as the id: the server's echo of what the player said

    std::string_view sender;
    EncodedText text;
    uint32_t senderId = 0;  ///< 0: the server itself
    bool accepted = true;
};

/// What the core tells the game scene directly, not as a change. By default there is no game scene.
struct GameWorldPort {
    virtual ~GameWorldPort() = default;

    virtual bool Exists() const { return false; }
    virtual void ServerLeft() {}  ///< its numbers of characters mean nothing any more
    virtual void ccMessageBox_new(std::string_view /*text*/, std::string_view /*title*/, bool /*replace*/,
                                  MessageBoxMode, int /*value1*/, int /*value2*/) {}

    // --- World and input ---
    virtual void setIsPaint(bool /*paints*/) {}
    virtual void setPadCanMove(int /*move*/, bool /*flag*/) {}
    virtual void closeMaxMap() {}
    virtual void HidePickupButton() {}
    virtual void FreeAllSprite() {}

    // --- Chat. Senders are named as on the wire ---
    virtual void NotifyChannelID(std::string_view /*key*/, uint32_t /*channel*/, int /*costKind*/, int /*kind*/) {}
    virtual void ChannelMessageArrival(uint32_t /*channel*/, const ChatLine&) {}
    /// The same, but the server's number of the nearby channel stands for the configured one.
    virtual void LinuxChannelMessageArrival(uint32_t /*channel*/, const ChatLine&) {}
    virtual void PrivateMessageArrival(std::string_view /*recipient*/, const ChatLine&) {}
    virtual std::optional<int> MainChatWidth() const { return {}; }  ///< none while there is no such list
    virtual void addmsgmain(const ChatLine&, int /*width*/) {}       ///< a line of no channel, into the main list

    // --- Item windows ---
    /// An item keeps its place and is locked: the give box (pos_giveroom) or the foundry (pos_tonequip) shows it.
    virtual void upItemDataUi(const KUiObjAtRegion& /*item*/, const KUiObjAtRegion& /*shownAt*/, ITEM_POSITION) {}
    /// Whether the quick-use bar shows an item of this kind already.
    virtual bool CheckImmediacyBox(ItemGenre, int /*detail*/, int /*particular*/) const { return false; }
    virtual void UpdateItemDisplay(int /*item*/, int /*count*/) {}
    virtual void UpdateStoreBox() {}          ///< all of it
    virtual void UpdateItemImmediacyBox() {}  ///< the quick-use bar, from the player's shortcuts

    // --- Foundry and quests ---
    virtual void OnFoundryResult(int /*type*/, uint32_t /*value*/, int /*code*/) {}  ///< of the outstanding request
    virtual void upTaskdata(int /*taskId*/) {}  ///< a task value that the quest tracker may show has changed

    // --- Skill buttons ---
    static constexpr int kAuxiliaryButtons = 8;
    virtual int GetAuxiliarySkill(int /*button*/) const { return 0; }
    virtual void auxiliaryskillCallback(int /*button*/) {}  ///< as if it were pressed
    virtual void setSkillNextUseTime(uint32_t /*frame*/, int /*skill*/) {}
};
extern GameWorldPort* g_pGameWorld;  ///< never null
