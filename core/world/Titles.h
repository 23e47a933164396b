#pragma once

#include "net/bridge/NpcIdentity.h"

#include <cstdint>
#include <span>
#include <string>

// The titles that characters show above their heads, and the two messages that write into the identity cache.
namespace ZqLinuxNpcIdentity {

struct Title {
    std::string name;
    int graphic = 0;
};

const Title* FindTitle(uint32_t titleId);  ///< null: none. Valid until the next call
int TitleGraphic(uint32_t titleId);        ///< 0: none

/// A server message with a character's camp. False: it is none, and nothing changes.
bool ReceiveCamp(std::span<const uint8_t> message);
/// A script action of the server. True: it assigns a title, and is used up.
bool ReceiveTitle(uint8_t kind, uint8_t form, int titleId, std::span<const uint8_t> data);

}  // namespace ZqLinuxNpcIdentity
