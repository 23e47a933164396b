#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "engine/app/FrameLoop.h"
#include "engine/app/Platform.h"
#include "engine/node/ProgressBar.h"
#include "engine/test/Stage.h"
#include "sample/server/Loopback.h"
#include "startup/update/UpdateLayer.h"
#include "startup/update/UpdateWorker.h"
#include "tests/startup/LoginFiles.h"
#include "widgets/MessageBox.h"

#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

using namespace engine;

namespace {

/// The update scene, with the test in the place of the worker and of the scene that follows.
class Screen : public KUpdateLayerVN {
public:
    using KUpdateLayerVN::m_state;
    int handOvers = 0;

    bool init(bool hasThread) {
        m_hasThread = hasThread;
        return KUpdateLayerVN::init();
    }

private:
    bool startload() override { return m_hasThread; }
    void loadSuccess() override { handOvers++; }
    bool m_hasThread = true;
};

class UpdateLayer : public testing::Test {
protected:
    UpdateLayer() {
        std::string texts;
        for (const char* key : {"WARNING_1", "WARNING_2", "WARNING_3", "WARNING_4", "WARNING_5", "TOTAL_10",
                                "CURENT_11", "SIZECUR_1", "LOADING_15"})
            texts += std::string("<key>CLIENT_UI_") + key + "</key><string>" + key + "</string>";
        files.AddPackaged("string_vn.xml", "<plist><dict>" + texts + "</dict></plist>");
        files.AddPackagedPicture("updateStart.png", 200, 10);
        files.AddPackagedPicture("updateEnd.png", 200, 10);
        files.AddPackagedPicture("show.png", 300, 100);  // what message boxes are written on
    }
    ~UpdateLayer() override { platform = Platform(); }

    /// The scene at work, after its first frame.
    UpdateWorkerState& Open(bool hasThread = true) {
        screen = make<Screen>(hasThread);
        stage.show(screen);
        stage.step();
        return *screen->m_state;
    }
    std::vector<std::string> Warnings() const {
        std::vector<std::string> texts;
        for (const auto* box : stage.findAll(KuiWarnInfo::kTag)) texts.push_back(box->shownText());
        return texts;
    }
    float BarPercent() const { return dynamic_cast<ProgressBar*>(stage.find("bar"))->percent(); }

    test::Stage stage;
    LoginFiles files;
    Ref<Screen> screen;
};

}  // namespace

TEST_F(UpdateLayer, PreparesTheProcess) {
    struct {
        const char* manifest;
        const char* address;
    } rows[] = {{"[Package]\r\ndown= host:80/game/ \r\n", "http://host:80/game/"},
                {"[Package]\r\nPath=\\data\r\n", "http://127.0.0.1:8011/"}};
    files.AddLoose("accinfo.ini", "[gameset]\r\nshowmodel=1\r\n");
    for (const auto& r : rows) {
        files.AddPackaged("package.ini", r.manifest);
        EXPECT_EQ(Open().downloader->BaseAddress(), r.address);
    }
    EXPECT_EQ(_ui_store_model, 1);
    EXPECT_TRUE(std::filesystem::is_directory(m_SDcardDirPathNoLine + "/ogg/sound/skill"));
    files.AddLoose("data/new.txt", "1");
    EXPECT_TRUE(hasAsset("new.txt"));

    nisgetinfo = false;
    stage.step();
    EXPECT_TRUE(std::exchange(frameLoop().quitting, false));
}

TEST_F(UpdateLayer, ShowsProgressAndHandsOver) {
    auto& state = Open();
    state.progress.beginStage(ZqStartupProgress::Stage::Packs, 10);
    for (int i = 0; i < 3; i++) state.progress.completeItem(ZqStartupProgress::Stage::Packs);
    state.progress.beginItem(ZqStartupProgress::Stage::Packs);
    state.downloader->SetPercent(50);
    state.pakDone = 3;
    state.pakTotal = 10;
    state.phase = UpdatePhase::Working;
    stage.step();
    EXPECT_EQ(stage.textOf("percent"), "CURENT_11: 50% | TOTAL_10: 39% ");
    EXPECT_TRUE(stage.textOf("status").starts_with("SIZECUR_1 ")) << stage.textOf("status");
    EXPECT_TRUE(stage.textOf("status").ends_with(" 3/10  File")) << stage.textOf("status");
    EXPECT_NEAR(BarPercent(), 39.5f, 0.01f);

    state.phase = UpdatePhase::Mounted;
    stage.step();
    EXPECT_EQ(stage.textOf("percent"), "CURENT_11: 50% | 39%,WARNING_5 ");

    state.phase = UpdatePhase::Finished;
    stage.step(16ms, 3);
    EXPECT_EQ(BarPercent(), 100);
    EXPECT_EQ(screen->handOvers, 1);
}

TEST_F(UpdateLayer, SaysWhatItWaitsFor) {
    auto& state = Open();
    uint16_t port = 0;
    const int silent = ListenOnLoopback(port);  // connections are made, and nobody takes them
    const auto address = "http://127.0.0.1:" + std::to_string(port) + "/";
    state.downloader =
        std::make_unique<downloadFile>(address, state.rootPath, DownloadPatience{.size = 1h, .quiet = 0ms});
    {
        const std::jthread worker([&](std::stop_token stop) {
            state.downloader->DownLoadFileAtomic({.remoteName = "package.ini", .localName = "data/a"}, stop);
        });
        while (state.downloader->WaitsFor().empty()) std::this_thread::yield();
        stage.step();
    }
    EXPECT_EQ(stage.textOf("status"), "Đang chờ " + address + "package.ini");
    close(silent);
}

TEST_F(UpdateLayer, WarnsUntilTheTransferMovesAgain) {
    struct {
        UpdatePhase phase;
        const char* text;
    } rows[] = {{UpdatePhase::NetworkError, "WARNING_2"},
                {UpdatePhase::ServerError, "WARNING_3"},
                {UpdatePhase::LocalFileError, "WARNING_4"}};
    for (const auto& r : rows) {
        auto& state = Open();
        state.phase = r.phase;
        stage.step(16ms, 95);
        EXPECT_EQ(Warnings(), std::vector<std::string>(3, r.text));
        state.downloader->SetPercent(1);
        stage.step();
        EXPECT_EQ(Warnings().size(), 2u);
        EXPECT_EQ(state.phase, UpdatePhase::Working);
        stage.step(16ms, 40);
        EXPECT_EQ(Warnings().size(), 2u);
    }
    Open(/*hasThread=*/false);
    stage.step(16ms, 30);
    EXPECT_EQ(Warnings(), std::vector<std::string>{"WARNING_1"});
    stage.step(16ms, 30 * 12);
    EXPECT_EQ(Warnings().size(), 10u) << "there may be nobody to tap them away";
}

TEST_F(UpdateLayer, ReadsThePackListForTheWorker) {
    for (const bool good : {true, false}) {
        auto& state = Open();
        files.AddLoose("data/paklist.ini", good ? "[list]\r\ncount=1\r\npak_0=data/ui.pak\r\n" : "[list]\r\n");
        state.phase = UpdatePhase::PakListReady;
        stage.step();
        EXPECT_EQ(state.phase, UpdatePhase::PakListLoaded);
        EXPECT_TRUE(state.pakListHandedOver);
        EXPECT_EQ(state.pakEntries.size(), good ? 1u : 0u);
        EXPECT_EQ(stage.textOf("status") == "Loi cap nhat PAK: invalid PAK count", !good) << stage.textOf("status");
    }
}

TEST_F(UpdateLayer, MountsThePacksOrSaysWhyNot) {
    PackWriter writer;
    writer.Add("\\a.txt", "1");
    const auto pack = writer.Finish();
    const std::string head = "[Package]\r\ndown=127.0.0.1\r\nPath=\\data\r\n";
    struct {
        std::string manifest;
        std::string failure;
    } rows[] = {
        {head + "0=good.pak\r\n7=more\\good.pak \r\n", ""},
        {head + "0=good.pak\r\n1=empty.pak\r\n", "missing package.ini PAK: empty.pak"},
        {head + "0=good.pak\r\n1=damaged.pak\r\n", "not all package.ini PAKs could be mounted"},
        {head, "manifest contains no PAK entries"},
    };
    for (const auto& r : rows) {
        auto& state = Open();
        files.AddLoose("data/good.pak", asText(pack));
        files.AddLoose("data/more/good.pak", asText(pack));
        files.AddLoose("data/empty.pak", "");
        files.AddLoose("data/damaged.pak", "PACK");
        files.AddLoose("data/package.ini", r.manifest);
        g_pPakList->Close();
        state.phase = UpdatePhase::MountRequested;
        stage.step();
        EXPECT_EQ(state.failureText, r.failure);
        EXPECT_EQ(state.packsMounted, r.failure.empty());
        XPackElemFileRef found;
        EXPECT_EQ(g_pPakList->pGetFilePath("\\a.txt", found), r.failure.empty()) << r.failure;
        if (r.failure.empty()) continue;

        EXPECT_EQ(stage.textOf("status"), "Loi cap nhat PAK: " + r.failure);
        EXPECT_EQ(stage.textOf("percent"), "Vui long khoi dong lai game de thu lai.");
    }
}

TEST_F(UpdateLayer, ANewProgramPackageHoldsThePlayer) {
    struct {
        ApkUpdateState state;
        int installer;
        const char* error;
        const char* status;
        const char* percent;
    } rows[] = {
        {ApkUpdateState::Downloading, 0, "", "Dang tai ban cap nhat APK...", "70%"},
        {ApkUpdateState::Installing, 0, "", "Vui long xac nhan cai dat ban cap nhat trong Android.", "100%"},
        {ApkUpdateState::Installing, 3, "", "APK da tai xong. Bam Cai dat lai trong hop thoai Android.", "100%"},
        {ApkUpdateState::Installing, 4, "refused", "refused", "0%"},
        {ApkUpdateState::Failed, 0, "", "Khong the tai APK. Kiem tra mang va khoi dong lai game.", "0%"},
    };
    for (const auto& r : rows) {
        platform.installerState = [&] { return r.installer; };
        platform.installerError = [&] { return std::string(r.error); };
        auto& state = Open();
        state.downloader->SetPercent(70);
        state.apkState = r.state;
        state.phase = UpdatePhase::Finished;
        stage.step();
        EXPECT_EQ(stage.textOf("status"), r.status);
        EXPECT_EQ(stage.textOf("percent"), r.percent);
        EXPECT_EQ(screen->handOvers, 0);
    }
}
