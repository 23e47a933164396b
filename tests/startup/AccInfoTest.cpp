/*
 * Saves login details in accinfo.ini and reads them back, both through AccInfo and as raw values.
 * The first test shows that the three Remember calls fill separate keys and leave foreign sections
 * alone. The second follows the password, which is stored encrypted with a key from a file of its
 * own and comes back empty when either no longer fits.
 */
#include "base/file/Path.h"
#include "startup/login/AccInfo.h"
#include "tests/startup/LoginFiles.h"

#include <filesystem>
#include <gtest/gtest.h>

TEST(AccInfo, RemembersBesideWhatOthersKeep) {
    GameFolder files;
    files.AddLoose("accinfo.ini", "[gameset]\r\nshowmodel=1\r\n");
    // The equals sign and the accented letters must survive in the password, although the file
    // separates key and value by the same sign.
    AccInfo::RememberAccount("lan", "mật khẩu=1", 53);
    AccInfo::RememberServer(2, 1, "127.0.0.1:5001");
    AccInfo::RememberRole(2, "Lan Anh");

    const auto login = AccInfo::Read();
    EXPECT_EQ(login.account, "lan");
    EXPECT_EQ(login.password, "mật khẩu=1");
    for (const auto& [key, value] : {std::pair{"reginfo", "2,1"},
                                     {"reginfoip", "127.0.0.1:5001"},
                                     {"role", "Lan Anh"},
                                     {"selno", "2"},
                                     {"map", "53"}})
        EXPECT_EQ(Remembered(key), value);
    KIniFile ini;
    ASSERT_TRUE(ini.Load("\\accinfo.ini"));
    EXPECT_EQ(ini.GetInteger("gameset", "showmodel"), 1);
}

TEST(AccInfo, ThePasswordIsReadableForNobodyElse) {
    GameFolder files;
    AccInfo::RememberAccount("lan", "secret", 0);
    const std::string first = Remembered("pas");
    EXPECT_EQ(first.find("secret"), first.npos);
    const auto key = std::filesystem::status(g_GetDiskPath("\\accinfo.key"));
    EXPECT_EQ(key.permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    // The key must stay the same over this second save, as the first text is decrypted again
    // below.
    AccInfo::RememberAccount("lan", "secret", 0);
    EXPECT_NE(Remembered("pas"), first);  // equal passwords do not look equal
    EXPECT_EQ(AccInfo::Read().password, "secret");

    // Another last digit stands for damage and the first 20 characters for a text cut short; both
    // give an empty password. A value that does not look encrypted is taken as it stands.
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

    // Under another key the intact text is as useless as a damaged one.
    files.AddLoose("accinfo.key", std::string(32, 'k'));
    files.AddLoose("accinfo.ini", "[info]\r\npas=" + first + "\r\n");
    EXPECT_EQ(AccInfo::Read().password, "");
}
