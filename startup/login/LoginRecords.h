#pragma once

#include "base/common/FixedText.h"
#include "net/ClientMessageId.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What the client and the login gateway tell each other while an account logs in. Payloads begin with the message id; numbers
// are little-endian, names are TCVN3.

/// First byte of what the gateway sends.
enum class GatewayMessageId : uint8_t {
    NotifyPlayerLogin = 52,      ///< tagNotifyPlayerLogin
    RoleList = 55,               ///< ReadRoleList
    AccountLoginResult = 65,     ///< KLoginStructHead behind the id
    CreateRoleResultLong = 140,  ///< a character was created or refused
    NewDelRoleResult = 141,      ///< or deleted
};

enum class LoginResultCode : uint32_t {
    Pending,
    Success,
    Refused,
    WrongPassword,
    StillOnline,
    Expired,
    LoginInProgress,
    SessionInvalid,
    NotAllowedOnServer,
    BadCredentials,
    ProtocolMismatch,
    Locked,
};
std::string_view LoginResultText(LoginResultCode);  ///< empty for success, and for a code that is none of these

inline constexpr const char* kServerFull = "May chu day hoac dang bao tri. Vui long thu lai sau.";

#pragma pack(push, 1)
/// The account, in a login request and in its answer.
struct KLoginStructHead {
    static constexpr uint16_t kSize = 126;       ///< of the head and what follows it in a request
    static constexpr uint8_t kAccountLogin = 5;  ///< the kind of all these records

    uint16_t size = kSize;
    uint16_t result = 0;
    uint8_t kind = kAccountLogin;
    uint8_t resultTop = 0;  ///< bits 24 to 31 of the result
    FixedText<32> account;
    FixedText<64> password;  ///< never the typed one, but its QVT_StringToMD5String
    int32_t leftTime = 0;    ///< answer: what the account has left

    LoginResultCode Result() const { return LoginResultCode{result | uint32_t{resultTop} << 24}; }
    uint32_t Param() const { return result | uint32_t{kind} << 16 | uint32_t{resultTop} << 24; }
};

/// The login request.
struct AccountLoginRecord {
    ClientMessageId id = ClientMessageId::AccountLogin;
    KLoginStructHead head;
    uint32_t protocolVersion = 65;  ///< each server has its own: ServerProfile
    uint32_t one = 1;
    uint8_t reserved[12]{};
};

/// The game server that takes the chosen character, or the gateway's refusal.
struct tagNotifyPlayerLogin {
    GatewayMessageId id = GatewayMessageId::NotifyPlayerLogin;
    uint8_t reserved[4]{};
    uint8_t guid[16]{};  ///< the pass for the game server
    FixedText<32> role;
    uint8_t accepted = 0;
    uint8_t address[4]{};  ///< IPv4, first number first; all 0: none
    uint16_t port = 0;

    bool NamesServer() const { return port != 0 && (address[0] | address[1] | address[2] | address[3]) != 0; }
};

/// The role list: this head, then a scrambled block of so many bytes. The block has the number of roles, the number of 36-byte
/// records that stand before them and are of no use here, these records, and the roles.
struct RoleListHead {
    GatewayMessageId id = GatewayMessageId::RoleList;
    uint32_t length = 0;
    uint8_t reserved[5]{};
};
struct RoleRecord {
    FixedText<32> name;
    uint8_t sex = 0, series = 0, level = 0;
};
#pragma pack(pop)
static_assert(sizeof(KLoginStructHead) == 106 && sizeof(AccountLoginRecord) == 127);
static_assert(sizeof(tagNotifyPlayerLogin) == 60 && sizeof(RoleListHead) == 10 && sizeof(RoleRecord) == 35);

AccountLoginRecord FillAccountLoginRecord(std::string_view account, std::string_view passwordDigits);

/// The account part of a login answer; nothing when the message is none.
std::optional<KLoginStructHead> ReadLoginAnswer(std::span<const uint8_t> message);

struct RoleListEntry {
    std::string name;
    uint8_t sex = 0;  ///< 0 male, else female
    uint8_t series = 0;
    uint16_t level = 0;
};
constexpr size_t kMaxRoles = 3;

// What the gateway has told of the account that is logged in. Main thread.
inline std::vector<RoleListEntry> m_RoleList;
inline int32_t m_LeftTime = 0;  ///< nothing reads it yet

/// Up to three roles; nothing when the message is no role list or does not hold what it says.
std::optional<std::vector<RoleListEntry>> ReadRoleList(std::span<const uint8_t> message);

/// Scrambles the block of a role list, and unscrambles it.
void ScrambleRoleList(std::span<uint8_t> block);
