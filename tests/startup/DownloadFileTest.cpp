/*
 * Downloads from a local server that cuts, stalls, refuses or ignores ranges on demand, and checks
 * the status, the files on disk and the requests that were made. New data collects in a .part file
 * beside the target, with the hash it belongs to in a second file, and replaces the target only
 * once it is complete and fits. Until then the old file stays as it was. The later tests bound the
 * waiting: silent machines, slow senders and a stop from another thread.
 */
#include "sample/server/Loopback.h"
#include "startup/update/DownloadFile.h"
#include "tests/startup/UpdateServer.h"

#include <ctime>
#include <curl/curl.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;
using Fault = HttpServer::Fault;
using Log = std::vector<std::string>;

static const std::string kPack = [] {
    std::string bytes;
    // The product alone would repeat after 256 bytes. Adding i / 256 makes neighbouring blocks
    // differ, so that a piece joined at the wrong place shows.
    for (int i = 0; i < 100'000; i++) bytes += static_cast<char>(i * 7 + i / 256);
    return bytes;
}();

struct DownloadFileThreads : testing::Test {
    UpdateServer files;
    // Takes its address from the server, which therefore has to be declared before it.
    downloadFile downloader{"http://" + files.server.Address() + "/", engine::storage()};
    DownloadRequest pack{.remoteName = "data/a.pak", .localName = "data/a.pak", .resume = true, .force = true};

    void SetUp() override {
        files.Publish("data/a.pak", kPack);
        files.AddLoose("hashed", kPack);
        // The hash is taken from a second copy outside the data folder, so that the listings of
        // that folder stay free of it.
        pack.revision = ZqPakUpdate::HashFile(engine::storage() + "hashed")->sha256;
        pack.size = kPack.size();
    }
    DownloadStatus Fetch(const DownloadRequest& request) {
        const bool done = downloader.DownLoadFileAtomic(request);
        // The return value must agree with the status: true for a file that was fetched or was
        // already right, false for the rest.
        EXPECT_EQ(done,
                  downloader.Status() == DownloadStatus::Downloaded || downloader.Status() == DownloadStatus::UpToDate);
        return downloader.Status();
    }
    /// All that lies in the data folder, with its size.
    static std::map<std::string, size_t> DataFiles() {
        std::map<std::string, size_t> found;
        for (const auto& entry : std::filesystem::directory_iterator(engine::storage() + "data"))
            found[entry.path().filename()] = entry.file_size();
        return found;
    }
};
using Sizes = std::map<std::string, size_t>;

TEST_F(DownloadFileThreads, AnInterruptedPackIsResumed) {
    files.AddLoose("data/a.pak", "old");
    // Each cut lets half of what was asked for through: 50,000 of 100,000 first, then 25,000 of
    // the remaining 50,000. The third request brings the rest, and both helper files disappear.
    // The old file of 3 bytes stays in use until then.
    files.server.Misbehave("/data/a.pak", Fault::Cut, 2);
    EXPECT_EQ(Fetch(pack), DownloadStatus::TransferFailed);
    EXPECT_EQ(DataFiles(), (Sizes{{"a.pak", 3}, {"a.pak.part", 50'000}, {"a.pak.part.sha256", 64}}));
    EXPECT_EQ(Fetch(pack), DownloadStatus::TransferFailed);
    EXPECT_EQ(DataFiles()["a.pak.part"], 75'000u);
    EXPECT_EQ(Fetch(pack), DownloadStatus::Downloaded);
    EXPECT_EQ(DataFiles(), (Sizes{{"a.pak", kPack.size()}}));
    EXPECT_EQ(UpdateServer::Stored("data/a.pak"), kPack);
    // In units of 1024 bytes, 75,000 are 73.2 and 100,000 are 97.7.
    EXPECT_EQ(downloader.getCurFileSizeInfo(), "73 KB / 98 KB  ");
}

TEST_F(DownloadFileThreads, WhatAnInterruptionLeftIsUsedOnlyIfItFits) {
    // The number of requests shows what was done with the leftover. A complete one is put in place
    // without asking, which the refusing server proves. Nine good bytes are worth a range request,
    // and since the server ignores the range, a second one starts over. A part that is too long,
    // has the wrong content or belongs to another revision is dropped beforehand, so one request
    // is enough.
    const struct {
        std::string part, revision;
        Fault fault;
        DownloadStatus status;
        size_t requests;
    } cases[] = {
        {kPack, pack.revision, Fault::Refuse, DownloadStatus::UpToDate, 0},
        {kPack.substr(0, 9), pack.revision, Fault::IgnoreRange, DownloadStatus::Downloaded, 2},
        {kPack + "more", pack.revision, Fault::IgnoreRange, DownloadStatus::Downloaded, 1},
        {std::string(kPack.size(), 'x'), pack.revision, Fault::IgnoreRange, DownloadStatus::Downloaded, 1},
        {std::string(9, 'x'), std::string(64, 'a'), Fault::IgnoreRange, DownloadStatus::Downloaded, 1},
    };
    for (const auto& c : cases) {
        files.server.Misbehave("/data/a.pak", c.fault);
        files.AddLoose("data/a.pak.part", c.part);
        files.AddLoose("data/a.pak.part.sha256", c.revision);
        EXPECT_EQ(Fetch(pack), c.status) << c.part.size();
        EXPECT_EQ(files.server.TakeLog().size(), c.requests) << c.part.size();
        EXPECT_EQ(UpdateServer::Stored("data/a.pak"), kPack);
    }
}

TEST_F(DownloadFileThreads, HalvesOfTwoVersionsAreNotJoined) {
    // Without a hash only the dates can tell whether the part and the file on the server belong
    // together.
    pack.revision = "";
    const auto changed = std::time(nullptr) - 3600;
    files.server.Handle("/data/a.pak", [&](const HttpServer::Request& request) -> HttpServer::Answer {
        const auto since = request.headers.find("if-unmodified-since");
        // The file counts as changed an hour ago. A part written two hours ago gets 412 and has to
        // be fetched from the start, which costs one request more than a fresh part.
        const bool isOld = since != request.headers.end() && curl_getdate(since->second.c_str(), nullptr) < changed;
        return isOld ? HttpServer::Answer{412} : HttpServer::Answer{200, kPack};
    });
    for (const bool isOld : {false, true}) {
        const auto part = engine::storage() + "data/a.pak.part";
        files.AddLoose("data/a.pak.part", isOld ? "old" : kPack.substr(0, 3));
        if (isOld) std::filesystem::last_write_time(part, std::filesystem::file_time_type::clock::now() - 2h);
        EXPECT_EQ(Fetch(pack), DownloadStatus::Downloaded);
        EXPECT_EQ(files.server.TakeLog().size(), isOld ? 3u : 2u);
        EXPECT_EQ(UpdateServer::Stored("data/a.pak"), kPack);
    }
}

TEST_F(DownloadFileThreads, AFullDiskIsToldOnTheTerminal) {
    files.Publish("data/small.pak", "small");
    // The large file fails while it is written. Five bytes may wait in a buffer until the file is
    // flushed or closed, so an error that comes that late must be noticed too.
    for (const std::string name : {"data/a.pak", "data/small.pak"}) {
        files.AddLoose(name, "old");
        const auto part = engine::storage() + name + ".part";
        // Writing to /dev/full always fails for lack of space, and the link leads the part file
        // there.
        std::filesystem::create_symlink("/dev/full", part);
        testing::internal::CaptureStderr();
        EXPECT_EQ(Fetch({.remoteName = name, .localName = name, .force = true}), DownloadStatus::TransferFailed);
        EXPECT_EQ(testing::internal::GetCapturedStderr(),
                  "error [files] cannot write " + part + ": No space left on device\n");
        EXPECT_EQ(UpdateServer::Stored(name), "old");
    }
}

TEST_F(DownloadFileThreads, NothingDamagedReplacesTheFileInUse) {
    auto wrongHash = pack, tooLong = pack, plain = pack, missing = pack, badRevision = pack, outside = pack;
    DownloadRequest longList{.remoteName = "long", .localName = "data/a.pak", .kind = DownloadKind::List};
    // One byte more than the 256 KiB that a list may have.
    files.Publish("long", std::string(256 * 1024 + 1, 'x'));
    wrongHash.revision = std::string(64, 'a');
    // The server now sends one byte more than was announced.
    tooLong.size--;
    plain.revision = "";
    missing.remoteName = "data/b.pak";
    badRevision.revision = "1";
    // Leads out of the storage folder, which must be refused before anything is written.
    outside.localName = "data/../../a.pak";
    // A count of 0 leaves the server well behaved, so the fault named in such a row plays no part.
    // The error page must be recognised with a hash and also without one.
    const struct {
        DownloadRequest request;
        Fault fault;
        int times;
        DownloadStatus status;
        bool keepsPart;
    } cases[] = {
        {wrongHash, Fault::Cut, 0, DownloadStatus::LocalFileError, false},
        {tooLong, Fault::Cut, 0, DownloadStatus::TransferFailed, false},
        {longList, Fault::Cut, 0, DownloadStatus::TransferFailed, false},
        {pack, Fault::ErrorPage, 1, DownloadStatus::TransferFailed, false},
        {plain, Fault::ErrorPage, 1, DownloadStatus::TransferFailed, false},
        {pack, Fault::Refuse, 1, DownloadStatus::ServerRefused, false},
        {missing, Fault::Cut, 0, DownloadStatus::ServerRefused, false},
        {badRevision, Fault::Cut, 0, DownloadStatus::LocalFileError, false},
        {outside, Fault::Cut, 0, DownloadStatus::LocalFileError, false},
    };
    files.AddLoose("data/a.pak", "old");
    for (const auto& c : cases) {
        files.server.Misbehave("/data/a.pak", c.fault, c.times);
        const auto number = &c - cases;
        EXPECT_EQ(Fetch(c.request), c.status) << number;
        EXPECT_EQ(UpdateServer::Stored("data/a.pak"), "old") << number;
        EXPECT_EQ(DataFiles().contains("a.pak.part"), c.keepsPart) << number;
        // The next case must not find a part left by this one.
        std::filesystem::remove(engine::storage() + "data/a.pak.part");
    }
}

TEST_F(DownloadFileThreads, RedirectionsComeToAnEnd) {
    // The Location header travels in the type, behind a line break, and points back to the same
    // path. Without a limit the client would follow it for ever.
    files.server.Handle("/data/a.pak", [](const HttpServer::Request& request) {
        return HttpServer::Answer{.status = 302, .type = "text/plain\r\nLocation: " + request.path};
    });
    EXPECT_EQ(Fetch(pack), DownloadStatus::TransferFailed);
    EXPECT_LT(files.server.TakeLog().size(), 20u);
}

TEST_F(DownloadFileThreads, FilesWithoutRevisionAreFetchedWhenTheirSizeDiffers) {
    files.Publish("music/\xC3\xA0 b.mp3", "song");
    // Backslashes in names are turned into slashes, both for the address and on disk, and accented
    // letters and spaces must reach the server unchanged.
    DownloadRequest song{.remoteName = "music\\\xC3\xA0 b.mp3", .localName = "music\\a.mp3", .resume = true};
    EXPECT_EQ(Fetch(song), DownloadStatus::Downloaded);
    EXPECT_EQ(UpdateServer::Stored("music/a.mp3"), "song");
    EXPECT_EQ(files.server.TakeLog(), (Log{"HEAD /music/\xC3\xA0 b.mp3", "GET /music/\xC3\xA0 b.mp3"}));
    // Both sizes are 4 now, so the HEAD request settles it and nothing is fetched.
    EXPECT_EQ(Fetch(song), DownloadStatus::UpToDate);
    EXPECT_EQ(files.server.TakeLog(), (Log{"HEAD /music/\xC3\xA0 b.mp3"}));

    // With 5 bytes the size differs from the server's 4, but keepExisting is content with any file
    // and does not even ask. Force then outweighs keepExisting.
    files.AddLoose("music/a.mp3", "other");
    song.keepExisting = true;
    EXPECT_EQ(Fetch(song), DownloadStatus::UpToDate);
    EXPECT_EQ(files.server.TakeLog(), Log());
    song.force = true;
    song.size = 1;  // of an older file: without a hash it binds nobody
    EXPECT_EQ(Fetch(song), DownloadStatus::Downloaded);
    EXPECT_EQ(UpdateServer::Stored("music/a.mp3"), "song");
}

TEST_F(DownloadFileThreads, AnAddressThatEndsInDataIsNotDoubled) {
    // The folder is compared without regard to case, and the spelling of the address is kept. Only
    // the request matters here, so the outcome is not checked.
    downloader.SetBaseAddress("http://" + files.server.Address() + "/Data/");
    Fetch(pack);
    EXPECT_EQ(files.server.TakeLog(), (Log{"GET /Data/a.pak"}));
}

TEST_F(DownloadFileThreads, AMachineThatSaysNothingIsSoonGivenUp) {
    uint16_t silentPort = 0;
    // The system completes connections to a listening socket by itself, so the client gets through
    // and then waits in vain. On port 1 the connection itself fails. Both must count as a silent
    // machine.
    const int silent = ListenOnLoopback(silentPort);  // connections are made, and nobody takes them
    // With a file in place the song begins by asking for the size, so the limit for that question
    // is tested beside the one for lists.
    files.AddLoose("music/a.mp3", "song");
    const DownloadRequest song{.remoteName = "music/a.mp3", .localName = "music/a.mp3", .kind = DownloadKind::Music};
    const DownloadRequest list{.remoteName = "list.txt", .localName = "data/list.txt", .kind = DownloadKind::List};
    for (const uint16_t port : {silentPort, uint16_t{1}})
        for (const auto& request : {song, list}) {
            downloadFile from("http://127.0.0.1:" + std::to_string(port) + "/", engine::storage(),
                              {.size = 50ms, .list = 50ms, .quiet = 10ms});
            EXPECT_FALSE(from.DownLoadFileAtomic(request));
            EXPECT_TRUE(from.IsMachineSilent()) << port;
        }
    close(silent);
}

TEST_F(DownloadFileThreads, MusicThatIsOutOfReachEndsTheAsking) {
    files.Publish("music/a.mp3", "song");
    const DownloadRequest song{.remoteName = "music/a.mp3", .localName = "music/a.mp3", .kind = DownloadKind::Music};
    // From here on one machine out of reach ends the whole round of music: the second song fails
    // without a request, although the address is good again.
    downloader.BeginMusic();
    downloader.SetBaseAddress("http://127.0.0.1:1/");
    EXPECT_EQ(Fetch(song), DownloadStatus::TransferFailed);
    downloader.SetBaseAddress("http://" + files.server.Address() + "/");
    EXPECT_EQ(Fetch(song), DownloadStatus::TransferFailed);
    EXPECT_EQ(files.server.TakeLog(), Log());
}

TEST_F(DownloadFileThreads, AListThatComesByteByByteIsSoonGivenUp) {
    uint16_t port = 0;
    const int listener = ListenOnLoopback(port);
    std::jthread server([&] {
        // One byte each 5 ms would take more than eight minutes for the promised 100,000. The line
        // is never quiet, so only the limit on the whole list, 200 ms, can end this. MSG_NOSIGNAL
        // turns the client's leaving into a failed send instead of a signal that would end the
        // tests.
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
            const std::string_view head = "HTTP/1.0 200 OK\r\nContent-Length: 100000\r\n\r\n";
            for (send(client, head.data(), head.size(), MSG_NOSIGNAL); send(client, "x", 1, MSG_NOSIGNAL) == 1;)
                std::this_thread::sleep_for(5ms);
        }
    });
    downloadFile from("http://127.0.0.1:" + std::to_string(port) + "/", engine::storage(), {.list = 200ms});
    EXPECT_FALSE(from.DownLoadFileAtomic({.remoteName = "list", .localName = "list", .kind = DownloadKind::List}));
    EXPECT_TRUE(from.IsMachineSilent());
    // Shutting the socket down makes the waiting accept fail, which ends the thread. It is closed
    // only after the join, so that its number cannot be reused while the thread still holds it.
    shutdown(listener, SHUT_RDWR);
    server.join();
    close(listener);
}

TEST_F(DownloadFileThreads, StopsAtOnceAndKeepsWhatCame) {
    // Half of the pack arrives and then nothing more, so the wait for 50 percent below ends and
    // the stop meets a transfer that is hanging.
    files.server.Misbehave("/data/a.pak", Fault::Stall);
    std::jthread worker([&](std::stop_token stop) { EXPECT_FALSE(downloader.DownLoadFileAtomic(pack, stop)); });
    while (downloader.Percent() < 50) std::this_thread::sleep_for(1ms);
    const auto begin = std::chrono::steady_clock::now();
    worker.request_stop();
    worker.join();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 5s);  // the transfer itself gives up much later
    // What had arrived must be written out in spite of the stop, so that a later download can
    // resume there.
    EXPECT_EQ(DataFiles()["a.pak.part"], kPack.size() / 2);
}
