#include "engine/io/Files.h"
#include "tests/flow/Road.h"

#include <algorithm>
#include <atomic>
#include <fstream>

using Fault = HttpServer::Fault;

static std::string Published(const std::string& path) {
    const auto bytes = engine::readFile(WorldFolder() + "/update" + path);
    return {bytes.begin(), bytes.end()};
}

TEST_F(Road, FetchesAllOnceAndThenOnlyTheLists) {
    Launch();
    ASSERT_TRUE(Shows("Đã tải"));
    SavePicture("1-update");
    ASSERT_TRUE(Reaches("btn_start"));
    const auto first = Downloads();
    for (const char* path : {"/package.ini", "/data/paklist.ini", "/data/musiclist.txt", "/data/ui.pak",
                             "/data/roles_jin.pak", "/music/music001.mp3"})
        EXPECT_TRUE(std::ranges::count(first, path) == 1) << path;

    ASSERT_TRUE(Update());
    EXPECT_EQ(Downloads(), (std::vector<std::string>{"/package.ini", "/data/paklist.ini"}));
}

TEST_F(Road, RefusesADamagedPack) {
    const std::string path = "/data/sound.pak", stored = stage.storage() + path;
    const std::string good = Published(path);
    std::string damaged = good;
    damaged[100] ^= 1;

    site.Web().Handle(path, [&](const HttpServer::Request&) { return HttpServer::Answer{.body = damaged}; });
    Launch();
    ASSERT_TRUE(Shows("Loi cap nhat PAK: download/hash failed: data/sound.pak"));
    SavePicture("1-update-failed");
    EXPECT_EQ(std::ranges::count(Downloads(), path), 3);
    EXPECT_LT(engine::fileSize(stored), 0);

    site.Web().Handle(path, {});  // the file itself again
    ASSERT_TRUE(Update());
    std::ofstream(stored, std::ios::binary) << damaged;
    Downloads();
    ASSERT_TRUE(Update());
    EXPECT_EQ(std::ranges::count(Downloads(), path), 1);
    EXPECT_EQ(engine::asText(engine::readFile(stored)), good);
}

TEST_F(Road, GoesOnWithAnInterruptedDownload) {
    const std::string path = "/data/scenes.pak", pack = Published(path);
    const std::string rest = "bytes=" + std::to_string(pack.size() / 2) + "-";
    std::atomic<bool> isResumed = false;
    site.Web().Handle(path, [&](const HttpServer::Request& request) {
        const auto range = request.headers.find("range");
        if (range != request.headers.end() && range->second == rest) isResumed = true;
        return HttpServer::Answer{.body = pack};
    });
    site.Web().Misbehave(path, Fault::Stall, 1);
    Launch();
    ASSERT_TRUE(Shows("Đang chờ http://" + site.Address() + path));  // other packs pass half, too
    ASSERT_TRUE(Shows("Tệp hiện tại: " + std::to_string(pack.size() / 2 * 100 / pack.size()) + "%"));
    ASSERT_TRUE(Update());  // the player has closed the program and starts it again
    EXPECT_TRUE(isResumed);
}
