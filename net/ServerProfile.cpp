/*
 * Reads settings for the chosen server from an ini section, with a fallback for each key.
 * selectServerProfile stores the choice and drops the parsed file; the next getter loads it again
 * through Value. Choice and file are shared without a lock, so these calls must not overlap
 * between threads.
 */
#include "net/ServerProfile.h"

#include "base/ClientSettings.h"
#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"

#include <algorithm>
#include <optional>

namespace {

// Until a server is chosen, the section asked for is "r-1_s-1".
int s_region = -1, s_server = -1;
std::optional<KIniFile> s_profiles;  // read when a value is first asked for

int Value(const char* key, int fallback) {
    // The object stays whatever Load finds, so a missing file is not tried again until the choice
    // changes.
    if (!s_profiles) s_profiles.emplace().Load("\\Settings\\ServerProfile.ini");
    return s_profiles->GetInteger(t_sprintf("r%d_s%d", s_region, s_server), key, fallback);
}

bool IsAcceptableAddress(std::string_view address) {
    const size_t scheme = address.find("://");
    if (address.size() > 512 || scheme == address.npos) return false;
    const std::string_view host = address.substr(scheme + 3);
    // A slash right after "://" would leave the host empty.
    if (host.empty() || host.starts_with('/')) return false;
    return std::ranges::none_of(address, [](char c) {
        // Where char is signed, bytes from 128 up would be negative and count as control
        // characters without this cast.
        const auto byte = static_cast<uint8_t>(c);
        return byte < 32 || byte == 127 || std::string_view("\\@?#").find(c) != std::string_view::npos;
    });
}

}  // namespace

void ServerProfile::selectServerProfile(int region, int server) {
    // Choosing the same pair again keeps the parsed file, so changes on disk do not show.
    if (region == s_region && server == s_server) return;
    s_region = region;
    s_server = server;
    s_profiles.reset();
}

int ServerProfile::getLoginProtocolVersion() { return Value("LoginProtocolVersion", 1); }
int ServerProfile::getZarvShopId() { return Value("ZARV", 139); }
bool ServerProfile::usesStallPriceTypes() { return Value("StallPriceTypes", 0) != 0; }
bool ServerProfile::takesLockCodeRequests() { return Value("LockCodeRequests", 0) != 0; }
bool ServerProfile::takesFriendRequests() { return Value("FriendRequests", 0) != 0; }

std::string ServerProfile::getDefaultRegisterApiUrl() {
    const std::string_view address = TrimCopy(g_ClientSettings.registerApi);
    return IsAcceptableAddress(address) ? std::string(address) : "";
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int ServerProfile::getClientVersion() { return Value("ClientVersion", 0); }
