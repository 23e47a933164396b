#pragma once

#include "sample/server/Message.h"

namespace practice {

/// What the login gateway is asked. Names and passwords fill fields of fixed width.
namespace GatewayRequest {
inline constexpr MessageKind DeleteRole{58, 129}, AccountLogin{65, 127}, SelectRole{100, 41};
inline constexpr MessageKind CreateRole{69};  ///< counts at 1 the bytes from offset 10 on
}  // namespace GatewayRequest

namespace GatewayAnswer {
inline constexpr MessageKind NotifyPlayerLogin{52, 60};  ///< the way to the game server
inline constexpr MessageKind RoleList{55};  ///< tells at 1, in 32 bits, the length of the scrambled list at 10
inline constexpr MessageKind AccountLoginResult{65, 127};
inline constexpr MessageKind CreateRoleResultLong{140, 42}, NewDelRoleResult{141, 34};
}  // namespace GatewayAnswer

}  // namespace practice
