/*
 * Checks the server lists, the profile of a chosen server and the address for registration. The
 * first two are read from ini files that a GameFolder supplies, the last from g_ClientSettings.
 * Lists, profile and settings are all shared by the whole process, so the steps within a test
 * build on each other and their order matters.
 */
#include "base/ClientSettings.h"
#include "net/ServerList.h"
#include "net/ServerProfile.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

static std::string Text(const ServerInfo& server) {
    return server.name + "|" + server.address + "|" + std::to_string(server.port);
}

TEST(ServerListConfig, ReadsBothLists) {
    GameFolder folder;
    // What an entry falls back to when the file says nothing usable about it.
    const std::string standard = "Morvane|" + g_ClientSettings.defaultServer + "|5622";
    // The first Count stands before any section and is ignored; of the two within the section the
    // later wins. A line is split at its first equals sign and trimmed, which leaves "First =
    // best" as the name. The path is loaded in other letter case than it is added.
    folder.AddLoose("settings/serverlist.ini",
                    "Count = 9\n; a comment\n\r\n"
                    "  [ GameServer ]\r\nCount = 1\r\nCount = 4 \r\n nonsense\r\n"
                    " Server_0_Name =  First = best \r\nServer_0_Address=10.0.0.1:7\r\n#Server_0_Port=1\r\n"
                    "Server_0_Port=7001\r\nServer_2_Port=0\r\nServer_3_Port=seven");
    ServerListConfig::Load("Settings/ServerList.ini");
    ASSERT_EQ(ServerListConfig::GetGameServerCount(), 4);
    EXPECT_EQ(Text(ServerListConfig::GetGameServer(0)), "First = best|10.0.0.1:7|7001");
    // Index 1 has no lines, 2 has port 0, 3 has a port that is no number, and -1 and 4 lie outside
    // the count of 4.
    for (const int standardOnes : {-1, 1, 2, 3, 4}) {
        EXPECT_EQ(Text(ServerListConfig::GetGameServer(standardOnes)), standard) << standardOnes;
    }
    // Without a section of its own the list still holds one standard server.
    EXPECT_EQ(ServerListConfig::GetAccountServerCount(), 1);

    folder.AddLoose("settings/serverlist.ini", "[AccountServer]\nCount=2000000000");
    ServerListConfig::Load("Settings/ServerList.ini");
    // The count is held at 1000 whatever the file claims.
    EXPECT_EQ(ServerListConfig::GetAccountServerCount(), 1000);
    // Loading a missing file drops the earlier list instead of keeping its 1000 entries.
    ServerListConfig::Load("Settings/Missing.ini");
    EXPECT_EQ(ServerListConfig::GetAccountServerCount(), 1);
    EXPECT_EQ(Text(ServerListConfig::GetAccountServer(0)), standard);
}

TEST(ServerProfile, BelongsToTheChosenServer) {
    GameFolder folder;
    folder.AddLoose("Settings/ServerProfile.ini",
                    "[r1_s2]\r\nClientVersion=48\r\nLoginProtocolVersion=3\r\nZARV=140\r\nStallPriceTypes=1\r\n");
    ServerProfile::selectServerProfile(1, 2);
    EXPECT_EQ(ServerProfile::getClientVersion(), 48);
    EXPECT_EQ(ServerProfile::getLoginProtocolVersion(), 3);
    EXPECT_EQ(ServerProfile::getZarvShopId(), 140);
    EXPECT_TRUE(ServerProfile::usesStallPriceTypes());

    folder.AddLoose("Settings/ServerProfile.ini", "[r1_s2]\r\nZARV=141\r\n");
    ServerProfile::selectServerProfile(1, 2);  // the same server keeps what was read
    EXPECT_EQ(ServerProfile::getZarvShopId(), 140);

    // The file has no section r1_s3, so each value falls back to its default and nothing of r1_s2
    // remains.
    ServerProfile::selectServerProfile(1, 3);
    EXPECT_EQ(ServerProfile::getLoginProtocolVersion(), 1);
    EXPECT_EQ(ServerProfile::getZarvShopId(), 139);
    EXPECT_FALSE(ServerProfile::usesStallPriceTypes());
}

TEST(ServerProfile, RegistrationAddress) {
    // The settings are global and are put back at the end. The checks in between are EXPECTs, so a
    // failing row does not leave the test before that.
    const ClientSettings before = g_ClientSettings;
    struct {
        std::string address;
        bool accepted;
    } rows[] = {
        {"https://game.example", true},
        {"https://game.example:81/api/register", true},
        {"https://" + std::string(504, 'a'), true},
        {"https://" + std::string(505, 'a'), false},
        {"game.example", false},
        {"https://", false},
        {"https:///register", false},
        {"https://game.example/?a=1", false},
        {"https://user@game.example", false},
        {"https://game.example/#top", false},
        {"https://game.example\\", false},
        {"https://game.exa\nmple", false},
        {"https://game.example/\x7F", false},
        {"", false},
    };
    for (const auto& row : rows) {
        // Blanks and line ends around the address are trimmed, while the line end inside one of
        // the rows makes it refused.
        g_ClientSettings.registerApi = " " + row.address + "\r\n";
        EXPECT_EQ(ServerProfile::getDefaultRegisterApiUrl(), row.accepted ? row.address : "") << row.address;
    }
    g_ClientSettings = before;
}
