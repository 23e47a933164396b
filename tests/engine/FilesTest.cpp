/*
 * Checks how names are turned into files in two places: the packaged assets, found by loose names
 * through a list of search folders, and the storage, reached by full path. The fixture builds both
 * in a temporary folder, with a file named "secret" beside them that no lookup may reach. The
 * folders are state shared by the whole program, so each test sets them before it looks anything
 * up.
 */
#include "TestFolder.h"
#include "engine/app/Platform.h"
#include "engine/io/Files.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

struct FilesTest : testing::Test {
    // Must be declared before the two paths, which are built from it.
    TestFolder folder;
    const std::string packaged = folder.path + "packaged/", stored = folder.path + "stored/";

    void SetUp() override {
        folder.write("packaged/ui/Back.png", "back");
        folder.write("packaged/Main.INI", "main");
        folder.write("packaged/empty", "");
        folder.write("secret", "secret");
        engine::setFolders(packaged, stored);
    }

    // The bytes read are a temporary, so the text is copied before they go.
    static std::string text(std::string_view name) { return std::string(engine::asText(engine::readAsset(name))); }
};

TEST_F(FilesTest, PackagedFilesAreFoundHoweverTheyAreNamed) {
    // Letter case, either kind of slash, doubled slashes, "." and a leading "assets" make no
    // difference. A name with ".." is refused even if it would end inside the package. The last
    // name is given with its length, 13, to keep the zero in it; cut off there, it would find
    // main.ini.
    const struct {
        std::string_view name;
        const char* content;  // "" when there is no such file
    } rows[] = {
        {"ui/Back.png", "back"},
        {"\\UI\\back.PNG", "back"},
        {"//assets/ui//./Back.png", "back"},
        {"Assets\\main.ini", "main"},
        {"ui", ""},
        {"", ""},
        {"assets", ""},
        {"ui/missing.png", ""},
        {"../secret", ""},
        {"ui/../main.ini", ""},
        {std::string_view("main.ini\0.png", 13), ""},
    };
    for (const auto& r : rows) {
        EXPECT_EQ(text(r.name), r.content) << r.name;
        EXPECT_EQ(engine::hasAsset(r.name), *r.content != 0) << r.name;
    }
    EXPECT_EQ(engine::assetPath("UI/back.png"), packaged + "ui/Back.png");
    // An empty file exists, though its text looks like that of a missing one in the table above.
    EXPECT_TRUE(engine::hasAsset("empty"));
}

TEST_F(FilesTest, SearchFoldersAreTriedInTheirOrder) {
    folder.write("packaged/Resources/main.ini", "resources");
    folder.write("packaged/Resources/more.ini", "more");
    folder.write("stored/data/main.ini", "data");
    // Added at the end, behind the package itself, so it supplies more.ini but does not replace
    // main.ini.
    engine::addSearchFolder("Resources");
    EXPECT_EQ(text("main.ini"), "main");
    EXPECT_EQ(text("more.ini"), "more");

    engine::addSearchFolder(stored + "data", engine::SearchOrder::First);
    EXPECT_EQ(text("main.ini"), "data");
    // A folder already in the list moves to the front when added again, and the slash at its end
    // does not matter.
    engine::addSearchFolder("Resources\\", engine::SearchOrder::First);
    EXPECT_EQ(text("main.ini"), "resources");
}

TEST_F(FilesTest, AFileThatAppearsLaterIsFoundInAnyLetterCase) {
    for (const std::string name : {"a", "b", "c"}) {
        // This miss must not be remembered, or the file written next would stay hidden. The later
        // rounds repeat it in a folder where a search has already succeeded.
        EXPECT_FALSE(engine::hasAsset("ui/" + name));
        folder.write("packaged/ui/" + name, "new");
        EXPECT_TRUE(engine::hasAsset("UI/" + name)) << name;
    }
}

TEST_F(FilesTest, FileMeansAPackagedNameOrAFullPathBelowOurFolders) {
    folder.write("stored/sound/hit.ogg", "hit");
    // An empty result means not found or not allowed. The path with "../secret" begins with the
    // storage folder yet leads out of it, so comparing the beginnings is not enough.
    const struct {
        std::string name, expected;
    } rows[] = {
        {"ui/back.png", packaged + "ui/Back.png"},
        {packaged + "ui/Back.png", packaged + "ui/Back.png"},
        {stored + "sound/hit.ogg", stored + "sound/hit.ogg"},
        {stored + "sound/none.ogg", ""},
        {stored + "../secret", ""},
        {folder.path + "secret", ""},
    };
    for (const auto& r : rows) EXPECT_EQ(engine::findFile(r.name), r.expected) << r.name;
}

TEST_F(FilesTest, StoredFilesAreReadByFullPath) {
    EXPECT_EQ(engine::storage(), stored);
    // The platform gives the path without the slash that `storage` has at its end.
    EXPECT_EQ(engine::platform.storagePath() + "/", stored);
    EXPECT_TRUE(engine::createFolders(stored + "a/b/"));
    // A folder that exists already counts as success, but a file of that name does not.
    EXPECT_TRUE(engine::createFolders(stored + "a/b"));
    folder.write("stored/a/b/file", "12345");
    EXPECT_FALSE(engine::createFolders(stored + "a/b/file"));
    EXPECT_EQ(engine::fileSize(stored + "a/b/file"), 5);
    // Folders and missing files give -1, since 0 is the size of an empty file.
    EXPECT_EQ(engine::fileSize(stored + "a/b"), -1);
    EXPECT_EQ(engine::fileSize(stored + "none"), -1);
    EXPECT_EQ(engine::asText(engine::readFile(stored + "a/b/file")), "12345");
    EXPECT_TRUE(engine::readFile(stored + "a/b").empty());
}

TEST_F(FilesTest, TellsOfFoldersThatCannotBeUsed) {
    // The second path runs through a file, so it cannot be created; the system's own reason ends
    // the message.
    const std::string none = folder.path + "none/", below = folder.path + "secret/below/";
    testing::internal::CaptureStderr();
    engine::setFolders(none, below);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "error [files] no such folder: " + none +
                                                          "\nerror [files] cannot create the folder " + below +
                                                          ": Not a directory\n");
}

TEST(FilesThreads, NamesAreLookedUpWhileFoldersAreAdded) {
    const TestFolder folder;
    engine::setFolders(folder.path, folder.path);
    folder.write("a/File", "a");
    std::vector<std::thread> readers;
    // The readers start before the folder is added and spin until the file turns up, so their
    // lookups overlap with the changes to the list. If a change did not reach them, the joins
    // below would wait for ever.
    for (int i = 0; i < 3; i++)
        readers.emplace_back([] {
            while (engine::readAsset("FILE").empty()) std::this_thread::yield();
        });
    engine::addSearchFolder("none");
    engine::addSearchFolder("a", engine::SearchOrder::First);
    for (auto& reader : readers) reader.join();
    EXPECT_EQ(engine::assetPath("file"), folder.path + "a/File");
}

}  // namespace
