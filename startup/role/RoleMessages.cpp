#include "startup/role/RoleMessages.h"

#include "base/ClientSettings.h"
#include "net/PacketReader.h"

#include <algorithm>

/// Looks like the scrambling of the role list, but the running key goes its own way.
static void ScrambleName(std::span<uint8_t> name) {
    auto key = static_cast<uint16_t>(name.size());
    const size_t words = name.size() / 2;
    for (size_t i = 0; i < words; i++) {
        key = static_cast<uint16_t>(key + (words - 1 - i) + g_ClientSettings.selectRoleKey);
        name[2 * i] ^= key & 0xFF;
        name[2 * i + 1] ^= key >> 8;
    }
    if (name.size() % 2 != 0) name.back() ^= (key ^ 1) & g_ClientSettings.selectRoleMask;
}

SelectRoleRequest FillSelectRoleRequest(std::string_view role) {
    SelectRoleRequest request;
    const size_t length = std::min(role.size(), kMaxRoleName);
    std::copy_n(role.data(), length, request.role);
    request.scrambled = length == 0 ? 0 : static_cast<uint32_t>(length) - 1;
    ScrambleName({request.role, request.scrambled});
    return request;
}

DeleteRoleRequest FillDeleteRoleRequest(std::string_view account, std::string_view role) {
    return {.account = account, .password = std::string_view(g_ClientSettings.deleteRolePassword), .role = role};
}

std::optional<std::string> ReadDeletedRole(std::span<const uint8_t> message) {
    PacketReader in(message);
    const GatewayMessageId id{in.u8()};
    const std::string_view role = in.text(32);
    const bool isDeleted = in.u8() != 0;
    if (!in.ok() || id != GatewayMessageId::NewDelRoleResult || !isDeleted) return {};
    return std::string(role);
}

std::vector<uint8_t> CreateRoleRequest(std::string_view name, RoleLook look, uint16_t nativePlace) {
    name = name.substr(0, 16);
    std::vector<uint8_t> request(10);
    request[0] = static_cast<uint8_t>(ClientMessageId::CreateRole);
    request[1] = static_cast<uint8_t>(name.size() + 5);  // the bytes that follow the first ten
    request.insert(request.end(), {look.sex, look.series, static_cast<uint8_t>(nativePlace & 0xFF),
                                   static_cast<uint8_t>(nativePlace >> 8)});
    request.insert(request.end(), name.begin(), name.end());
    request.push_back(0);
    return request;
}

std::optional<bool> ReadCreateResult(std::span<const uint8_t> message) {
    PacketReader in(message);
    const GatewayMessageId id{in.u8()};
    if (id == GatewayMessageId::NewDelRoleResult) {
        in.at(33);
    } else if (id == GatewayMessageId::CreateRoleResultLong) {
        in.at(41);
    } else {
        return {};
    }
    const bool created = in.u8() != 0;
    if (!in.ok()) return {};
    return created;
}
