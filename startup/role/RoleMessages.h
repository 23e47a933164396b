#pragma once

#include "startup/login/LoginRecords.h"
#include "startup/role/RolePictures.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What the client asks of the login gateway once the account is logged in. Names are as PlayerName.h has them on the wire.

constexpr size_t kMaxRoleName = 31;  ///< what counts of a role's name when it is selected

#pragma pack(push, 1)
/// Enter the game with a character. The gateway answers with a tagNotifyPlayerLogin.
struct SelectRoleRequest {
    ClientMessageId id = ClientMessageId::SelectRole;
    uint8_t reserved[4]{};
    uint32_t scrambled = 0;  ///< so many bytes of the name are
    uint8_t role[kMaxRoleName + 1]{};
};

struct DeleteRoleRequest {
    ClientMessageId id = ClientMessageId::DeleteRole;
    FixedText<32> account;
    FixedText<64> password;  ///< the same for all: a setting
    FixedText<32> role;
};
#pragma pack(pop)
static_assert(sizeof(SelectRoleRequest) == 41 && sizeof(DeleteRoleRequest) == 129);

SelectRoleRequest FillSelectRoleRequest(std::string_view role);
DeleteRoleRequest FillDeleteRoleRequest(std::string_view account, std::string_view role);

/// The character that the gateway says to have deleted; nothing when the message does not tell of one.
std::optional<std::string> ReadDeletedRole(std::span<const uint8_t> message);

/// The gateway says whether it took the character, then logs it in like a selected one. The name counts up to 16 bytes.
std::vector<uint8_t> CreateRoleRequest(std::string_view name, RoleLook look, uint16_t nativePlace);

/// Whether a character was created; nothing when the message does not tell.
std::optional<bool> ReadCreateResult(std::span<const uint8_t> message);
