#pragma once

#include "net/ServerProfile.h"
#include "tests/base/GameFolder.h"

/// While it lives, the chosen server takes friend requests.
struct FriendlyServer {
    explicit FriendlyServer(GameFolder& folder) {
        folder.AddLoose("settings/serverprofile.ini", "[r0_s0]\nFriendRequests=1\n");
        ServerProfile::selectServerProfile(0, 0);
    }
    ~FriendlyServer() { ServerProfile::selectServerProfile(-1, -1); }
};
