#include "startup/update/UpdateLayer.h"

#include "base/ClientSettings.h"
#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/data/KIniFile.h"
#include "base/file/KPakList.h"
#include "base/file/Path.h"
#include "base/text/CXmlStream.h"
#include "base/text/Translate.h"
#include "engine/app/App.h"
#include "engine/app/Platform.h"
#include "engine/draw/Renderer.h"
#include "engine/io/Files.h"
#include "scene/sound/UiSounds.h"
#include "startup/Scenes.h"
#include "startup/update/SeedCopy.h"
#include "startup/update/UpdateAddress.h"
#include "startup/update/UpdateLayout.h"
#include "startup/update/UpdateWorker.h"
#include "widgets/MessageBox.h"

#include <algorithm>
#include <system_error>

static std::string Text(std::string_view key) {
    return CXmlStream::GetStringByKeyFromFile_old(language_mobile, std::string(key));
}

engine::Scene* UpdateScene() {
    auto* layer = KUpdateLayerVN::create();
    return layer ? engine::Scene::create(layer) : nullptr;
}

// --- Set-up -----------------------------------------------------------------------------------------------------------

static void SetClientState() {
    m_SDcardDirPathNoLine = engine::platform.storagePath();
    _clientlanguage = 2;
    KIniFile choices;
    choices.Load("accinfo.ini");
    _ui_store_model = choices.GetInteger("gameset", "showmodel");
    engine::renderer().tone.saturation = 1.15f;
    nisgetinfo = true;
}

/// Folders that downloads and extracted files go to. Pictures and fonts may be updated too: those in "data" come first.
static void CreateFolders(const std::string& rootPath) {
    for (const char* folder : {"data", "ogg/music", "ogg/sound/skill", "music", "sound", "UserData"})
        engine::createFolders(rootPath + folder);
    engine::addSearchFolder(rootPath + "data", engine::SearchOrder::First);
}

static void ChooseAddress(UpdateWorkerState& state) {
    KIniFile manifest;
    manifest.Load("\\data\\package.ini");
    const auto& setup = g_ClientSettings.updateSetup;
    const auto address = NormalizeUpdateBase(manifest.GetString("Package", "down"), setup);
    state.downloader = std::make_unique<downloadFile>(address, state.rootPath);
}

KUpdateLayerVN* KUpdateLayerVN::create() { return engine::make<KUpdateLayerVN>(); }
KUpdateLayerVN::KUpdateLayerVN() = default;
KUpdateLayerVN::~KUpdateLayerVN() = default;

bool KUpdateLayerVN::init() {
    if (!Layer::init()) return false;
    SetClientState();
    m_state->rootPath = m_SDcardDirPathNoLine + "/";
    CreateFolders(m_state->rootPath);
    m_layout = UpdateLayout::create();
    if (!m_layout) return false;
    m_layout->SetLines("0%", Text("CLIENT_UI_LOADING_15"));
    m_layout->layoutStartupUi();
    add(m_layout);

    for (const char* seed : {"package.ini", "uisetting.pak", "script.pak"}) copyData(*m_state, seed);
    ChooseAddress(*m_state);
    m_workerStarted = startload();
    setUpdating(true);
    return true;
}

bool KUpdateLayerVN::startload() {
    try {
        m_worker = std::make_unique<UpdateWorker>(m_state);
        return true;
    } catch (const std::system_error&) {
        return false;
    }
}

// --- Each frame -------------------------------------------------------------------------------------------------------

void KUpdateLayerVN::update(engine::Seconds) {
    if (!nisgetinfo) return engine::app().quit();
    ShowStatus();
    m_layout->layoutStartupUi();
}

/// The warning about a transfer that has been failing for long.
static const char* TroubleKey(UpdatePhase phase) {
    switch (phase) {
        case UpdatePhase::NetworkError: return "CLIENT_UI_WARNING_2";
        case UpdatePhase::ServerError: return "CLIENT_UI_WARNING_3";
        case UpdatePhase::LocalFileError: return "CLIENT_UI_WARNING_4";
        default: return nullptr;
    }
}

void KUpdateLayerVN::ShowStatus() {
    const int filePercent = static_cast<int>(std::clamp(m_state->downloader->Percent(), 0.f, 100.f));
    WatchProgress({m_state->completedSteps, filePercent});
    if (!m_workerStarted) return WarnAgain("CLIENT_UI_WARNING_1");
    if (m_state->apkState != ApkUpdateState::None) return ShowApkUpdate(filePercent);

    if (m_state->ChangePhase(UpdatePhase::PakListReady, UpdatePhase::PakListLoaded)) HandOverPakList();
    if (m_state->ChangePhase(UpdatePhase::MountRequested, UpdatePhase::Mounting)) MountPacks();
    if (ShowFailure()) return;
    if (const char* key = TroubleKey(m_state->phase)) return WarnAgain(key);
    m_warnFrames = 0;

    const bool finished = m_state->ChangePhase(UpdatePhase::Finished, UpdatePhase::Idle);
    if (finished) m_state->progress.finish();
    ShowProgress(filePercent);
    if (finished) loadSuccess();
}

/// As soon as the update moves again, its trouble is over and the oldest warning goes.
void KUpdateLayerVN::WatchProgress(Seen now) {
    const bool moved = m_seen && (now.steps > m_seen->steps || now.filePercent > m_seen->filePercent);
    m_seen = now;
    if (!moved) return;
    removeChild(KuiWarnInfo::kTag);
    UpdatePhase phase = m_state->phase;
    if (TroubleKey(phase)) m_state->ChangePhase(phase, UpdatePhase::Working);
    m_warnFrames = 0;
}

/// Every 30 frames another message box, above those that the player has not tapped away.
void KUpdateLayerVN::WarnAgain(std::string_view key) {
    if (++m_warnFrames < 30) return;
    m_warnFrames = 0;
    constexpr int kMost = 10;  // there may be nobody to tap them away
    if (std::ranges::count(children(), KuiWarnInfo::kTag, &engine::Node::tag) >= kMost) return;
    add(KuiWarnInfo::ccMessageBox_new(Text(key)), 5, KuiWarnInfo::kTag);
}

void KUpdateLayerVN::ShowApkUpdate(int filePercent) {
    enum InstallerState { AsksAgain = 3, HasFailed = 4 };
    const int installer = engine::platform.installerState();
    auto installing = ApkUpdateState::Installing;
    if (installer == HasFailed) m_state->apkState.compare_exchange_strong(installing, ApkUpdateState::Failed);

    int percent = 0;
    std::string status;
    switch (m_state->apkState) {
        case ApkUpdateState::Downloading:
            percent = filePercent;
            status = "Dang tai ban cap nhat APK...";
            break;
        case ApkUpdateState::Installing:
            percent = 100;
            status = installer == AsksAgain ? "APK da tai xong. Bam Cai dat lai trong hop thoai Android."
                                            : "Vui long xac nhan cai dat ban cap nhat trong Android.";
            break;
        default:
            status = engine::platform.installerError();
            if (status.empty()) status = "Khong the tai APK. Kiem tra mang va khoi dong lai game.";
    }
    m_layout->SetLines(std::to_string(percent) + "%", status);
    m_layout->SetPercent(static_cast<float>(percent));
    m_warnFrames = 0;
}

void KUpdateLayerVN::HandOverPakList() {
    std::string error;
    auto entries = ReadPakList(m_state->rootPath + "data/paklist.ini", error);
    {
        std::lock_guard lock(m_state->statusMutex);
        if (entries)
            m_state->pakEntries = std::move(*entries);
        else
            m_state->failureText = error;
        m_state->pakListHandedOver = true;
    }
    m_state->handoverSignal.notify_one();
}

/// Opens all packs of the manifest. The answer is why it failed, or "".
static std::string OpenPacks(const std::string& rootPath) {
    std::string error;
    const auto manifest = ReadPackageManifest(rootPath + "data/package.ini", error);
    if (!manifest) return error;
    for (const auto& name : manifest->entries)
        if (engine::fileSize(rootPath + "data/" + g_SlashPath(name)) < 1) return "missing package.ini PAK: " + name;
    if (g_pPakList->Open("\\data\\package.ini") == static_cast<int>(manifest->entries.size())) return "";
    g_pPakList->Close();
    return "not all package.ini PAKs could be mounted";
}

void KUpdateLayerVN::MountPacks() {
    const auto failure = OpenPacks(m_state->rootPath);
    if (failure.empty()) {
        m_state->completedSteps++;
        m_state->progress.completeItem(ZqStartupProgress::Stage::Mount);
        m_state->ChangePhase(UpdatePhase::Mounting, UpdatePhase::Mounted);
    }
    {
        std::lock_guard lock(m_state->statusMutex);
        m_state->failureText = failure;
        m_state->packsMounted = failure.empty();
    }
    m_state->handoverSignal.notify_one();
}

bool KUpdateLayerVN::ShowFailure() {
    std::lock_guard lock(m_state->statusMutex);
    if (m_state->failureText.empty()) return false;
    m_layout->SetLines("Vui long khoi dong lai game de thu lai.", "Loi cap nhat PAK: " + m_state->failureText);
    m_warnFrames = 0;
    return true;
}

void KUpdateLayerVN::ShowProgress(int filePercent) {
    auto& downloader = *m_state->downloader;
    const float percent = m_state->progress.GetPercentDownload(downloader.Percent());
    const auto whole = static_cast<int>(percent);
    const auto overall = m_state->phase == UpdatePhase::Mounted
                             ? std::to_string(whole) + "%," + Text("CLIENT_UI_WARNING_5")
                             : Text("CLIENT_UI_TOTAL_10") + ": " + std::to_string(whole) + "%";
    const auto waitsFor = downloader.WaitsFor();
    const auto files =
        t_sprintf("%s %s %d/%d  File", Text("CLIENT_UI_SIZECUR_1").c_str(), downloader.getCurFileSizeInfo().c_str(),
                  m_state->pakDone.load(), m_state->pakTotal.load());
    m_layout->SetLines(t_sprintf("%s: %d%% | %s ", Text("CLIENT_UI_CURENT_11").c_str(), filePercent, overall.c_str()),
                       waitsFor.empty() ? files : "Đang chờ " + waitsFor);
    m_layout->SetPercent(percent);
}

void KUpdateLayerVN::loadSuccess() {
    UiSoundLoadSetting();
    engine::app().show(FrontScene());
}
