/*
 * Runs the update of the program itself against a small file server and a replaced platform. Each
 * case writes a manifest where the platform says it lies, calls UpdateApk and looks at the state
 * and at what reached the installer. True means that the package was dealt with, even if it
 * failed; false leaves the turn to the packs. The manifest must be gone afterwards, and the
 * downloader must have its former address back.
 */
#include "engine/app/Platform.h"
#include "startup/update/ApkUpdate.h"
#include "startup/update/UpdateWorkerState.h"
#include "tests/startup/UpdateServer.h"

#include <gtest/gtest.h>

/// A phone with version 41 of the program, whose installer takes what `accepts` says.
struct ApkUpdate : testing::Test {
    UpdateServer files;
    UpdateWorkerState state;
    std::string manifest = engine::storage() + "fetched.ini";
    bool accepts = true;
    std::vector<std::string> offered;  ///< what the installer got

    void SetUp() override {
        files.Publish("game-42.apk", "package");
        files.AddLoose("hashed", "package");
        state.rootPath = engine::storage();
        state.downloader = std::make_unique<downloadFile>("http://before/", state.rootPath);
        g_ClientSettings.apkFolder = "http://" + files.server.Address() + "/";
        engine::platform.packageManifest = [this](const std::string&) { return manifest; };
        engine::platform.packageVersion = [] { return 41; };
        engine::platform.installPackage = [this](const std::string& path, const std::string&, int64_t version) {
            // Noting the content, not just the path, shows which file was offered: a leftover or
            // the one just fetched.
            offered.push_back(std::string(engine::asText(engine::readFile(path))) + " " + std::to_string(version));
            return accepts;
        };
    }
    // The platform is global and its functions capture this fixture, so they must not outlive it.
    void TearDown() override { engine::platform = {}; }

    std::string Hash() const { return ZqPakUpdate::HashFile(engine::storage() + "hashed")->sha256; }
    // Lines in more come after the standard ones, and the later value of a key counts, so a case
    // can override a single entry.
    std::string Offer(const std::string& more = {}) const {
        return "[Android]\r\nEnabled=1\r\nVersionCode=42\r\nApkFile=game-42.apk\r\nSha256=" + Hash() + "\r\n" + more;
    }
    bool Update(const std::string& text) {
        files.AddLoose("fetched.ini", text);
        const bool updated = UpdateApk(state, {});
        EXPECT_FALSE(std::filesystem::exists(manifest));
        EXPECT_EQ(state.downloader->BaseAddress(), "http://before/");
        return updated;
    }
};
using Offered = std::vector<std::string>;

TEST_F(ApkUpdate, ANewerPackageIsFetchedAndInstalled) {
    EXPECT_TRUE(Update(Offer()));
    EXPECT_EQ(state.apkState, ApkUpdateState::Installing);
    EXPECT_EQ(offered, Offered{"package 42"});

    files.server.TakeLog();
    EXPECT_TRUE(Update(Offer()));  // the player had not confirmed: it is still there
    EXPECT_EQ(files.server.TakeLog(), Offered());
    EXPECT_EQ(offered.size(), 2u);
}

TEST_F(ApkUpdate, FailsWhenItCannotBeHadOrInstalled) {
    // A file left from before is offered first. Only when the installer refuses it is the package
    // fetched and offered as well.
    files.AddLoose("apk_update/client-update.apk", "half");
    accepts = false;
    EXPECT_TRUE(Update(Offer()));
    EXPECT_EQ(state.apkState, ApkUpdateState::Failed);
    EXPECT_EQ(offered, (Offered{"half 42", "package 42"}));

    accepts = true;
    // Without this the package from above would be offered again and nothing fetched. The download
    // then fails on its hash and never reaches the installer.
    std::filesystem::remove_all(engine::storage() + "apk_update");
    EXPECT_TRUE(Update(Offer("Sha256=" + std::string(64, 'a'))));
    EXPECT_EQ(state.apkState, ApkUpdateState::Failed);
    EXPECT_EQ(offered.size(), 2u);  // nothing unchecked gets there
}

TEST_F(ApkUpdate, OtherwiseThePacksHaveTheirTurn) {
    // LatestVersionCode outweighs VersionCode, and 41 is what the phone already has. File names
    // must end in .apk and hold no two dots in a row, a hash of 65 digits is none, and a manifest
    // above 64 KiB is not read.
    for (const std::string& text :
         {std::string(), Offer("Enabled=0"), Offer("ForceUpdate=0"), Offer("LatestVersionCode=41"),
          Offer("ApkFile=../a.apk"), Offer("ApkFile=a..apk"), Offer("ApkFile=a.zip"), Offer("Sha256=" + Hash() + "a"),
          Offer("VersionCode=0"), Offer(std::string(64 * 1024, 'x'))})
        EXPECT_FALSE(Update(text)) << text.substr(0, 300);
    // A version of 0 for the installed program rules out the comparison, so even a good offer is
    // passed over.
    engine::platform.packageVersion = [] { return 0; };
    EXPECT_FALSE(Update(Offer()));
    manifest.clear();
    EXPECT_FALSE(UpdateApk(state, {}));
    EXPECT_EQ(state.apkState, ApkUpdateState::None);
    EXPECT_TRUE(offered.empty());
}
