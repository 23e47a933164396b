#include "base/data/KIniFile.h"
#include "base/file/Path.h"
#include "startup/login/AccInfo.h"
#include "tests/base/GameFolder.h"

#include <filesystem>
#include <gtest/gtest.h>

static std::string StoredPassword() {
    KIniFile ini;
    ini.Load("\\accinfo.ini");
    return ini.GetString("info", "pas");
}

TEST(AccInfo, RemembersBesideWhatOthersKeep) {
    GameFolder files;
    files.AddLoose("accinfo.ini", "[gameset]\r\nshowmodel=1\r\n");
    AccInfo::RememberAccount("lan", "mật khẩu=1", 53);
    AccInfo::RememberServer(2, 1, "127.0.0.1:5001");
    AccInfo::RememberRole(2, "Lan Anh");

    const auto login = AccInfo::Read();
    EXPECT_EQ(login.account, "lan");
    EXPECT_EQ(login.password, "mật khẩu=1");
    EXPECT_EQ(login.serverAddress, "127.0.0.1:5001");
    EXPECT_EQ(login.role, "Lan Anh");
    EXPECT_EQ(login.roleSlot, 2);
    KIniFile ini;
    ASSERT_TRUE(ini.Load("\\accinfo.ini"));
    EXPECT_EQ(ini.GetInteger("gameset", "showmodel"), 1);
    EXPECT_EQ(ini.GetString("info", "reginfo"), "2,1");
    EXPECT_EQ(ini.GetInteger("info", "map"), 53);
}

TEST(AccInfo, ThePasswordIsReadableForNobodyElse) {
    GameFolder files;
    AccInfo::RememberAccount("lan", "secret", 0);
    const std::string first = StoredPassword();
    EXPECT_EQ(first.find("secret"), first.npos);
    const auto key = std::filesystem::status(g_GetDiskPath("\\accinfo.key"));
    EXPECT_EQ(key.permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    AccInfo::RememberAccount("lan", "secret", 0);
    EXPECT_NE(StoredPassword(), first);  // equal passwords do not look equal
    EXPECT_EQ(AccInfo::Read().password, "secret");

    std::string changed = first;
    changed.back() = changed.back() == '0' ? '1' : '0';
    struct {
        std::string stored;
        const char* password;
    } rows[] = {{first, "secret"}, {"from before", "from before"}, {changed, ""}, {first.substr(0, 20), ""}};
    for (const auto& r : rows) {
        files.AddLoose("accinfo.ini", "[info]\r\npas=" + r.stored + "\r\n");
        EXPECT_EQ(AccInfo::Read().password, r.password) << r.stored;
    }

    files.AddLoose("accinfo.key", std::string(32, 'k'));
    files.AddLoose("accinfo.ini", "[info]\r\npas=" + first + "\r\n");
    EXPECT_EQ(AccInfo::Read().password, "");
}
