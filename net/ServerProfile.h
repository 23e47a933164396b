#pragma once

#include <string>

/// What differs from server to server: the values that "Settings/ServerProfile.ini" has for the chosen one in its section
/// "r%d_s%d" (region and server, counted from 0).
class ServerProfile {
public:
    static void selectServerProfile(int region, int server);

    static int getLoginProtocolVersion();  ///< 1 unless the profile says otherwise
    static int getZarvShopId();            ///< of the treasure shop, 139 unless the profile says otherwise
    static bool usesStallPriceTypes();     ///< stall prices carry a currency
    static bool takesLockCodeRequests();   ///< it knows our requests that set and change the storage's code
    static bool takesFriendRequests();     ///< it knows those that add, answer and remove friends

    /// Web address of the account registration, the same for every server; empty when none is set or it is not acceptable.
    static std::string getDefaultRegisterApiUrl();

    // Nothing calls these yet.
    static int getClientVersion();  ///< 0 when the profile names none
};
