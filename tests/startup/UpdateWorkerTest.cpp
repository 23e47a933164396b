/*
 * Runs the update worker against a live HTTP server and checks its requests, the files it stores
 * and the failure it reports. Start builds a new state, downloader and worker; Serve answers the
 * worker's two handovers as the scene would; Run repeats Serve until the update finishes or fails.
 * The disk and the server's folder outlast a Run, so a second Run in a test shows what the next
 * start of the program makes of the first one's files. Patience and server faults have to be set
 * before the Run they are meant for.
 */
#include "engine/test/Stage.h"
#include "startup/update/SeedCopy.h"
#include "startup/update/UpdateWorker.h"
#include "tests/startup/UpdateServer.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace std::chrono_literals;
using Fault = HttpServer::Fault;
using Log = std::vector<std::string>;

/// One start of the program after another, against a server with two packs and a song. The test stands in for the scene.
struct UpdateWorkerThreads : testing::Test {
    engine::test::Stage stage{engine::test::RealTime};
    UpdateServer files;
    std::shared_ptr<UpdateWorkerState> state;
    // Declared after the server and the state, so it is destroyed before them.
    std::unique_ptr<UpdateWorker> worker;
    std::string manifest;
    // Read by Start, so a change takes effect with the next start.
    DownloadPatience patience;

    void SetUp() override {
        PackWriter game, sounds;
        game.Add("\\Settings\\SoundList.txt", "[Ui]\r\n2=\\sound\\click.ogg\r\n[Game]\r\n9=\\..\\outside.ogg\r\n");
        // Five tabs put the path into the sixth column, the one headed Sound.
        game.Add("\\settings\\obj\\ObjData.txt", "Name\ta\tb\tc\td\tSound\r\nchest\t\t\t\t\t\\sound\\chest.ogg\r\n");
        sounds.Add("\\sound\\click.ogg", "click");
        sounds.Add("\\sound\\chest.ogg", "chest");
        // Lies in the pack but not on the server, so a request for it fails and the pack has to
        // supply the song.
        sounds.Add("\\sound\\town\\packed.mp3", "packed song");
        manifest = files.PublishPacks({{"game.pak", game.Finish()}, {"sounds.pak", sounds.Finish()}});
        files.AddPackaged("package.ini", manifest);
        files.Publish("data/musiclist.txt",
                      "\xEF\xBB\xBFMUSIC\\start.MP3\r\n../x.mp3\r\ntown/packed.mp3\r\nstart.MP3\r\n");
        files.Publish("music/start.MP3", "song");
    }

    void Start() {
        // The former worker goes first, before the packs are closed and its state is replaced.
        worker.reset();
        g_pPakList->Close();
        state = std::make_shared<UpdateWorkerState>();
        state->rootPath = engine::storage();
        std::filesystem::create_directories(state->rootPath + "data");
        copyData(*state, "package.ini");
        state->downloader =
            std::make_unique<downloadFile>("http://" + files.server.Address() + "/", state->rootPath, patience);
        // Drops what earlier starts asked for, so the log a test reads belongs to this start.
        files.server.TakeLog();
        worker = std::make_unique<UpdateWorker>(state);
    }

    /// What the scene does each frame; true when the update has ended.
    bool Serve() {
        // Held for the whole step, as the worker's thread shares these fields. A worker woken by
        // the signal below goes on once this returns.
        std::unique_lock lock(state->statusMutex);
        if (!state->failureText.empty()) return true;
        if (state->ChangePhase(UpdatePhase::PakListReady, UpdatePhase::PakListLoaded)) {
            // A refused list leaves its reason in failureText, which ends the run at the next
            // call.
            state->pakEntries = ReadPakList(state->rootPath + "data/paklist.ini", state->failureText)
                                    .value_or(std::vector<Kpaklistdata>());
            state->pakListHandedOver = true;
        }
        if (state->ChangePhase(UpdatePhase::MountRequested, UpdatePhase::Mounted))
            state->packsMounted = g_pPakList->Open("\\data\\package.ini") == 2;
        state->handoverSignal.notify_one();
        return state->phase == UpdatePhase::Finished;
    }
    std::string Run() {
        Start();
        EXPECT_TRUE(stage.until([this] { return Serve(); }, 20s));
        std::lock_guard lock(state->statusMutex);
        return state->failureText;
    }
    // Empties the server's log and leaves out HEAD requests, so what remains are real downloads. A
    // second call would not see them again.
    Log Fetched() {
        Log log = files.server.TakeLog();
        std::erase_if(log, [](const std::string& line) { return !line.starts_with("GET "); });
        return log;
    }
};

TEST_F(UpdateWorkerThreads, BringsAllAndThenOnlyLooks) {
    EXPECT_EQ(Run(), "");
    // The order matters: the lists come first because they say what to fetch, and packs come
    // before songs.
    EXPECT_EQ(Fetched(),
              (Log{"GET /package.ini", "GET /data/paklist.ini", "GET /data/musiclist.txt", "GET /data/game.pak",
                   "GET /data/sounds.pak", "GET /music/start.MP3", "GET /music/town/packed.mp3"}));
    EXPECT_EQ(state->pakDone, 2);
    EXPECT_EQ(UpdateServer::Stored("music/start.MP3"), "song");
    EXPECT_EQ(UpdateServer::Stored("music/town/packed.mp3"), "packed song");
    EXPECT_EQ(UpdateServer::Stored("sound/click.ogg"), "click");
    EXPECT_EQ(UpdateServer::Stored("sound/chest.ogg"), "chest");

    files.Publish("music/town/packed.mp3", "packed song");  // what only the packs have is asked for each time
    // The second start loads the two lists again but no pack, no song and no music list.
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(Fetched(), (Log{"GET /package.ini", "GET /data/paklist.ini"}));
}

TEST_F(UpdateWorkerThreads, ADamagedPackIsFetchedAgain) {
    ASSERT_EQ(Run(), "");
    const auto good = UpdateServer::Stored("data/game.pak");
    // The same length as the good pack, so the size does not give the damage away and the content
    // has to be checked.
    files.AddLoose("data/game.pak", std::string(good.size(), 'x'));
    ASSERT_EQ(Run(), "");
    EXPECT_EQ(UpdateServer::Stored("data/game.pak"), good);

    files.AddLoose("data/game.pak", "damaged");
    // The published list still has the good pack's hash, so no download can match it. After three
    // attempts the start gives up and names the file.
    files.Publish("data/game.pak", std::string(good.size(), 'x'));
    EXPECT_EQ(Run(), "download/hash failed: data/game.pak");
    EXPECT_EQ(std::ranges::count(Fetched(), "GET /data/game.pak"), 3);
}

TEST_F(UpdateWorkerThreads, WorksWithWhatIsThereWhenTheServerFails) {
    ASSERT_EQ(Run(), "");
    for (const char* file : {"/package.ini", "/data/paklist.ini"}) {
        files.server.Misbehave(file, Fault::Refuse);
        // The manifest now demands a pack that the list does not name. While either of the two
        // files is refused, the stored manifest has to stay as it was, or the client would look
        // for new.pak.
        files.Publish("package.ini", manifest + "5=new.pak\r\n");  // counts only together with its pack list
        EXPECT_EQ(Run(), "") << file;
        EXPECT_EQ(UpdateServer::Stored("data/package.ini"), manifest);
        files.server.Behave();
    }
    // With both files served the new manifest is taken over. Its extra pack is required but not on
    // the server, so this start fails.
    EXPECT_EQ(Run(), "download/hash failed: data/new.pak");
}

TEST_F(UpdateWorkerThreads, AMachineThatFellSilentIsAskedOnceForThePackListAndForWhatIsMissing) {
    files.Publish("music/town/packed.mp3", "packed song");
    ASSERT_EQ(Run(), "");
    patience = {.list = 100ms, .quiet = 50ms};
    for (const char* file : {"/package.ini", "/data/paklist.ini"}) files.server.Misbehave(file, Fault::Stall);
    EXPECT_EQ(Run(), "");
    // One HEAD and one GET for each list, with no second attempt. Nothing is missing on the disk,
    // so the music is not asked about at all.
    EXPECT_EQ(files.server.TakeLog(),
              (Log{"HEAD /package.ini", "GET /package.ini", "HEAD /data/paklist.ini", "GET /data/paklist.ini"}));

    // A missing song is worth a request even to a server that has just been silent twice.
    std::filesystem::remove(engine::storage() + "music/start.MP3");
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(Fetched(), (Log{"GET /package.ini", "GET /data/paklist.ini", "GET /music/start.MP3"}));
}

TEST_F(UpdateWorkerThreads, MusicFillsNoMoreThanItsRoomButForWhatLiesInAPack) {
    // The room is 2^30 = 1073741824 bytes, and kSong is the length of "song". With 4 bytes left
    // the song just fits; with 3 it does not.
    constexpr size_t kRoom = size_t{1} << 30, kSong = 4;
    const auto isThere = [](const char* song) { return engine::fileSize(engine::storage() + "music/" + song) > 0; };
    for (const size_t left : {kSong, kSong, kSong - 1}) {  // from the second start on, the packed song is there
        std::filesystem::remove(engine::storage() + "music/start.MP3");
        files.AddLoose("music/of/earlier.mp3.part", "");
        // The unfinished file counts towards the room although no list names it. From the second
        // round on packed.mp3 adds 11 bytes to the folder, yet a 4-byte song must still fit, so
        // what a pack can supply is not counted.
        std::filesystem::resize_file(engine::storage() + "music/of/earlier.mp3.part", kRoom - left);  // takes no disk
        EXPECT_EQ(Run(), "");
        EXPECT_EQ(isThere("start.MP3"), left >= kSong) << left;
        EXPECT_TRUE(isThere("town/packed.mp3")) << left;
    }
    EXPECT_FALSE(std::ranges::count(Fetched(), "GET /music/start.MP3"));  // its size says enough
}

TEST_F(UpdateWorkerThreads, OneSilentSongEndsTheAskingAndThePacksGiveTheRest) {
    files.Publish("music/town/packed.mp3", "the server's song");
    ASSERT_EQ(Run(), "");
    std::filesystem::remove_all(engine::storage() + "music");
    patience = {.list = 100ms};
    files.server.Misbehave("/music/start.MP3", Fault::Stall);
    EXPECT_EQ(Run(), "");
    // The silent song is the last request of all. The second song is not asked for, although the
    // server has its own version, and the pack's version is stored.
    EXPECT_EQ(files.server.TakeLog().back(), "GET /music/start.MP3");
    EXPECT_EQ(UpdateServer::Stored("music/town/packed.mp3"), "packed song");
}

TEST_F(UpdateWorkerThreads, AStartWaitsForMusicOnlySoLongAndTheNextGoesOn) {
    // Limits the wait for music as a whole: the start ends without the stalled song instead of
    // failing, and the song from the pack is still unpacked.
    patience = {.music = 300ms};
    files.server.Misbehave("/music/start.MP3", Fault::Stall);
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(UpdateServer::Stored("music/start.MP3"), "");
    EXPECT_EQ(UpdateServer::Stored("music/town/packed.mp3"), "packed song");

    patience = {};
    files.server.Behave();
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(UpdateServer::Stored("music/start.MP3"), "song");
}

TEST_F(UpdateWorkerThreads, ThatHashesCannotBeRememberedIsToldOnce) {
    const auto cache = engine::storage() + "data/paklist.verified.ini";
    // A folder where the file should be makes every write to it fail. The whole error output is
    // compared, so a second message, say one for each pack, would fail the test.
    std::filesystem::create_directories(cache);
    testing::internal::CaptureStderr();
    EXPECT_EQ(Run(), "");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "error [files] cannot write " + cache + ": Is a directory\n");
}

TEST_F(UpdateWorkerThreads, SaysWhyItCannotGoOn) {
    // Nothing has been stored yet, so there is no older list to fall back on, unlike after a
    // completed start.
    files.server.Misbehave("/data/paklist.ini", Fault::Refuse);
    EXPECT_EQ(Run(), "paklist.ini unavailable");

    files.server.Behave();
    PackWriter other;
    other.Add("\\other.txt", "no table of objects");
    // The downloads succeed, since list and packs match; the start fails later, when the table of
    // objects is not found in either pack.
    files.PublishPacks({{"game.pak", other.Finish()}, {"sounds.pak", other.Finish()}});
    EXPECT_EQ(Run(), "Khong doc duoc ObjData.txt");
}

TEST_F(UpdateWorkerThreads, StopsWhereverItIs) {
    const auto stop = [this](const std::function<bool()>& reached) {
        // Measures how long destroying the worker takes, under 400 ms being quick. The failure
        // text must stay empty, because being stopped is not an error.
        const auto isQuick = [&] {
            Start();
            EXPECT_TRUE(stage.until(reached));
            const auto begin = std::chrono::steady_clock::now();
            worker.reset();
            EXPECT_EQ(state->failureText, "");
            return std::chrono::steady_clock::now() - begin < 400ms;
        };
        EXPECT_TRUE(isQuick() || isQuick() || isQuick() || isQuick());  // a busy machine may be late once or twice
    };
    // Serve is not called here, so nobody answers the handover and the worker is caught waiting.
    stop([this] { return state->phase == UpdatePhase::PakListReady; });  // waiting for the scene

    files.server.Misbehave("/data/game.pak", Fault::Stall);
    // Serve runs at every check to bring the worker as far as the pack; the stop comes when half
    // of the download is in and the rest stalls.
    stop([this] { return !Serve() && state->downloader->Percent() >= 50; });

    files.server.Misbehave("/data/paklist.ini", Fault::Refuse);  // pausing between attempts
    stop([this] { return state->downloader->Status() == DownloadStatus::ServerRefused; });
}

TEST_F(UpdateWorkerThreads, WithoutADownloaderThereIsNothingToDo) {
    state = std::make_shared<UpdateWorkerState>();
    worker = std::make_unique<UpdateWorker>(state);
    // Destroyed before the checks, so they see what the worker left behind.
    worker.reset();
    EXPECT_EQ(state->completedSteps, 1);
    EXPECT_EQ(state->phase, UpdatePhase::Idle);
}

TEST(SeedCopy, OnlyTheManifestReplacesAnOlderOne) {
    engine::test::Stage stage;
    GameFolder files;
    UpdateWorkerState state{.rootPath = engine::storage()};
    // Both files already exist in data with other content: package.ini is replaced, script.pak is
    // kept.
    for (const std::string name : {"package.ini", "script.pak"}) {
        files.AddPackaged(name, "new");
        files.AddLoose("data/" + name, "old");
        copyData(state, name);
    }
    files.AddPackaged("uisetting.pak", "new");
    copyData(state, "uisetting.pak");
    // Neither packaged nor stored, so its name is shown as an alert. The step is counted all the
    // same: four calls give four steps, whether or not something was copied.
    copyData(state, "missing.pak");
    EXPECT_EQ(UpdateServer::Stored("data/package.ini"), "new");
    EXPECT_EQ(UpdateServer::Stored("data/script.pak"), "old");
    EXPECT_EQ(UpdateServer::Stored("data/uisetting.pak"), "new");
    EXPECT_EQ(stage.alerts(), std::vector<std::string>{"missing.pak"});
    EXPECT_EQ(state.completedSteps, 4);
}
