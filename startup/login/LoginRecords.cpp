#include "startup/login/LoginRecords.h"

#include "base/ClientSettings.h"
#include "net/PacketReader.h"

#include <algorithm>
#include <array>

AccountLoginRecord FillAccountLoginRecord(std::string_view account, std::string_view passwordDigits) {
    AccountLoginRecord record;
    record.head.account = account;
    record.head.password = passwordDigits;
    return record;
}

/// What an answer holds follows from what was asked: a gateway may give it any of these ids.
static bool IsAnswer(GatewayMessageId id) {
    using enum GatewayMessageId;
    return id == NotifyPlayerLogin || id == RoleList || id == AccountLoginResult || id == NewDelRoleResult;
}

std::optional<KLoginStructHead> ReadLoginAnswer(std::span<const uint8_t> message) {
    PacketReader in(message);
    if (!IsAnswer(in.record<GatewayMessageId>())) return {};
    const auto head = in.record<KLoginStructHead>();
    if (!in.ok() || head.kind != KLoginStructHead::kAccountLogin || head.size < KLoginStructHead::kSize) return {};
    return head;
}

std::string_view LoginResultText(LoginResultCode result) {
    static constexpr std::array<std::string_view, 12> kTexts{
        "May chu da nhan yeu cau dang nhap, vui long cho.",
        "",  // success
        "Dang nhap that bai: may chu tu choi yeu cau.",
        "Sai tai khoan hoac mat khau.",
        "Tai khoan dang dang nhap hoac chua thoat hoan tat. Vui long cho roi thu lai.",
        "Tai khoan da het thoi gian su dung.",
        "Tai khoan dang trong qua trinh dang nhap. Vui long cho.",
        "Phien dang nhap khong con hieu luc. Vui long dang nhap lai.",
        "Tai khoan hop le nhung chua duoc phep vao may chu hien tai.",
        "Thong tin dang nhap khong hop le.",
        "Sai phien ban giao thuc dang nhap. Kiem tra LoginProtocolVersion.",
        "Tai khoan da bi khoa hoac dong bang.",
    };
    const auto code = static_cast<uint32_t>(result);
    return code < kTexts.size() ? kTexts[code] : "";
}

static std::optional<std::vector<RoleListEntry>> ReadRoleBlock(std::span<const uint8_t> block) {
    constexpr size_t kUnusedRecord = 36;
    PacketReader in(block);
    const size_t count = std::min<size_t>(in.u8(), kMaxRoles);
    const size_t unused = in.u8();
    if (!in.skip(unused * kUnusedRecord).ok()) return {};

    std::vector<RoleListEntry> roles;
    while (roles.size() < count) {
        const auto role = in.record<RoleRecord>();
        if (!in.ok() || role.name.view().empty()) break;
        roles.push_back({std::string(role.name), role.sex, role.series, role.level});
    }
    return roles;
}

std::optional<std::vector<RoleListEntry>> ReadRoleList(std::span<const uint8_t> message) {
    constexpr uint32_t kShortest = 2, kLongest = 4096;
    PacketReader in(message);
    const auto head = in.record<RoleListHead>();
    if (!IsAnswer(head.id) || head.length < kShortest || head.length > kLongest) return {};
    const auto scrambled = in.bytes(head.length);
    if (!in.ok()) return {};
    std::vector<uint8_t> block(scrambled.begin(), scrambled.end());
    ScrambleRoleList(block);
    return ReadRoleBlock(block);
}

void ScrambleRoleList(std::span<uint8_t> block) {
    const size_t odd = block.size() & 1;
    auto key = static_cast<uint16_t>(block.size());
    size_t at = 0;
    for (size_t left = block.size() / 2; left-- > 0; at += 2) {
        key = static_cast<uint16_t>((key + left + g_ClientSettings.roleListKey) ^ (left << odd));
        block[at] ^= static_cast<uint8_t>(key);
        block[at + 1] ^= static_cast<uint8_t>(key >> 8);
    }
    if (odd) block[at] ^= key & 0xFE;
}
