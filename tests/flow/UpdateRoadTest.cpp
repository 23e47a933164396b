/*
 * Checks what the client fetches from the update site on a first launch, on a later one, and after
 * a damaged or interrupted download. Downloads returns only the requests since its last call, so
 * where it is called decides which launch is counted.
 */
#include "engine/Files.h"
#include "tests/flow/Road.h"

#include <algorithm>
#include <fstream>

using Fault = HttpServer::Fault;

TEST_F(Road, FetchesAllOnceAndThenOnlyTheLists) {
    Launch();
    ASSERT_TRUE(Shows("Đã tải"));
    SavePicture("1-update");
    ASSERT_TRUE(Reaches("btn_start"));
    const auto first = Downloads();
    // A count of exactly 1 also fails when a file is fetched twice.
    for (const char* path : {"/package.ini", "/data/paklist.ini", "/data/musiclist.txt", "/data/ui.pak",
                             "/data/roles_jin.pak", "/music/music001.mp3"})
        EXPECT_TRUE(std::ranges::count(first, path) == 1) << path;

    ASSERT_TRUE(Update());
    EXPECT_EQ(Downloads(), (std::vector<std::string>{"/package.ini", "/data/paklist.ini"}));
}

TEST_F(Road, ReplacesADamagedPack) {
    ASSERT_TRUE(Update());
    const std::string pack = stage.storage() + "data/sound.pak";
    const auto good = engine::readFile(pack);
    const auto damage = [&] {
        // Overwrites one byte in place, so the size stays the same and only the content tells of
        // the damage.
        std::fstream(pack, std::ios::in | std::ios::out | std::ios::binary).seekp(100).put('?');
    };

    damage();
    // Drops the requests of the first launch, so that the count below covers the repair alone.
    Downloads();
    ASSERT_TRUE(Update());
    EXPECT_EQ(std::ranges::count(Downloads(), "/data/sound.pak"), 1);
    EXPECT_EQ(engine::readFile(pack), good);

    damage();
    // The pack is broken again while the site answers with an error page, so the repair must fail
    // and be reported.
    site.Web().Misbehave("/data/sound.pak", Fault::ErrorPage);
    Launch();
    EXPECT_TRUE(Shows("Loi cap nhat PAK: download/hash failed: data/sound.pak"));
    SavePicture("1-update-failed");
}

TEST_F(Road, GoesOnWithAnInterruptedDownload) {
    site.Web().Misbehave("/data/ui.pak", Fault::Cut, 1);
    ASSERT_TRUE(Update());
    // One request is the download that was cut, the other the one that completes it.
    EXPECT_EQ(std::ranges::count(Downloads(), "/data/ui.pak"), 2);
}
