#pragma once

#include "net/ServerMessageId.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct BuySellInfo;

/// What the network client tells the game core, and asks of it, while it translates messages. The core sets its own port when it
/// starts; until then nobody listens and nothing is known.
struct BridgePort {
    virtual ~BridgePort() = default;

    // --- Told -------------------------------------------------------------------------------------------------------

    /// Whatever was learned from the game session so far no longer holds: it is opened anew, relinked or shut down.
    virtual void SessionReset() {}
    /// The scene asks for the next payload of the game session: time-outs of pending requests run here.
    virtual void Polled() {}
    virtual void ShutDown() {}
    virtual void PickupSent(uint32_t /*objectId*/, uint8_t /*place*/, uint8_t /*x*/, uint8_t /*y*/) {}
    /// The own character mounts or dismounts: the request is about to be sent.
    virtual void RideSwitched(bool /*rides*/) {}
    virtual void CastSeen(uint32_t /*npcId*/, uint32_t /*skill*/, bool /*withoutLevel*/) {}
    /// `title` is empty when the server sent none.
    virtual void RememberNpcTongDisplay(uint32_t /*npcId*/, uint32_t /*tongId*/, std::string_view /*title*/) {}

    /// A whole server message that is not translated here but handled by a feature. `out` takes the client records it makes of
    /// it. False: refused, and the translation goes its other way with the message.
    virtual bool TakeMessage(std::span<const uint8_t> message, std::vector<uint8_t>& /*out*/) {
        using enum GameServerMessageId;
        switch (GameServerMessageId{message[0]}) {
            case SyncScriptAction:
            case ScriptDialog:
            case TongExtensionOrRank:  // refused, its first 6 bytes come again as a character's rank
            case TongExtension:
            case TongExtension2: return false;
            default: return true;
        }
    }

    // --- Asked ------------------------------------------------------------------------------------------------------

    /// 0 when the item is not known.
    virtual int32_t ItemDurability(uint32_t /*itemId*/) const { return 0; }
    virtual bool Rides() const { return false; }
    virtual const BuySellInfo* OpenShop() const { return nullptr; }  ///< null when none is
    virtual std::string RoleName() const { return {}; }              ///< of the own character in the world
};
extern BridgePort* g_pBridge;  ///< never null
