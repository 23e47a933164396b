#include "base/DisplaySettings.h"
#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "base/file/FileTools.h"
#include "base/file/KFile.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "engine/app/App.h"
#include "engine/io/Files.h"
#include "engine/sound/Sound.h"
#include "startup/update/PakUpdate.h"
#include "startup/update/UpdateWorker.h"

#include <algorithm>
#include <filesystem>

// What follows once the packs are mounted: files that the game needs outside of them.

using Stage = ZqStartupProgress::Stage;

// --- Music ----------------------------------------------------------------------------------------------------------------

/// A line of the music list as the file's name below "music/"; "" when it is none.
static std::string MusicName(std::string_view line) {
    std::string text = g_SlashPath(TrimUpdateValue(WithoutBom(line)));
    if (g_StrLower(text).starts_with("music/")) text.erase(0, 6);
    const auto lower = g_StrLower(text);
    const bool isMusic = lower.ends_with(".mp3") || lower.ends_with(".wav");
    return isMusic && text.size() <= 240 && IsSafeRelativePath(text) ? text : "";
}

static int64_t SizeOf(const std::string& path) { return std::max<int64_t>(engine::fileSize(path), 0); }

/// The packs know "music/NAME" below "sound".
static std::string NameInPacks(const std::string& name) {
    auto packed = "\\sound" + name.substr(name.find('/'));
    std::ranges::replace(packed, '/', '\\');
    return packed;
}

/// What a file of the music folder takes of the room there: one that lies in a pack takes none.
static int64_t RoomOf(const std::string& root, const std::string& name) {
    const int64_t size = SizeOf(root + name);
    XPackElemFileRef packed;
    return g_pPakList->pGetFilePath(NameInPacks(name), packed) && packed.size == size ? 0 : size;
}

static int64_t RoomOfAll(const std::string& root) {
    int64_t room = 0;
    std::error_code error;  // ends the walk
    for (std::filesystem::recursive_directory_iterator entry(root + "music", error), end; entry != end;
         entry.increment(error))
        room += RoomOf(root, entry->path().string().substr(root.size()));
    return room;
}

static void PlayStartupMusic(const std::string& folder) {
    std::vector<std::string> files;
    for (const auto* name : {"start.mp3", "start.wav"})
        if (engine::fileSize(folder + name) > 0) files.push_back(folder + name);
    if (files.empty()) return;
    engine::post([file = files[static_cast<size_t>(engine::random(static_cast<int>(files.size())))]] {
        engine::music().setVolume(_musicVolume);
        engine::music().play(file, true);
    });
}

void UpdateWorker::FetchMusic() {
    constexpr int64_t kMostMusic = 1 << 30;  // bytes in the folder, so that no server can fill the disk
    KTabFile list;
    if (!list.Load("\\data\\musiclist.txt")) return SetPhase(UpdatePhase::LocalFileError);
    std::vector<std::string> names;
    for (int row = 1; row <= list.GetHeight(); row++) {
        const auto name = MusicName(list.GetString(row, 1));
        if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(name);
    }
    m_state->progress.beginStage(Stage::Music, static_cast<int>(names.size()));
    m_state->downloader->BeginMusic();
    int64_t room = kMostMusic - RoomOfAll(m_state->rootPath);
    for (const auto& name : names) {
        if (m_stop.stop_requested()) return;
        m_state->completedSteps++;
        m_state->downloader->SetPercent(0);
        m_state->progress.beginItem(Stage::Music);
        FetchMusicFile("music/" + name, room);
        m_state->progress.completeItem(Stage::Music);
    }
    PlayStartupMusic(Path("music/"));
}

/// From the server, else out of the packs, which know it below "sound". It may also be in neither place. `room` is what the
/// folder may still take.
void UpdateWorker::FetchMusicFile(const std::string& name, int64_t& room) {
    const std::string path = Path(name), part = path + ".part";
    const auto taken = [&] { return RoomOf(m_state->rootPath, name); };
    room += taken() + SizeOf(part);
    Download(
        {.remoteName = name, .localName = name, .kind = DownloadKind::Music, .resume = true, .room = room - taken()});
    room -= taken() + SizeOf(part);
    if (SizeOf(path) > 0) return;

    const auto packed = KPakFile::ReadText(NameInPacks(name));
    if (packed && g_CreateFolder("/" + name)) KFile::Save("/" + name, *packed);
}

// --- Sounds ---------------------------------------------------------------------------------------------------------------

void UpdateWorker::ExtractSound(const std::string& name) {
    if (name.empty()) return;
    g_StrCopy(name);
    m_state->completedSteps++;
}

void UpdateWorker::ExtractSounds() {
    struct Sounds {
        const char* section;
        int count;
    };
    constexpr Sounds kUi{"Ui", 8}, kGame{"Game", 16};

    m_state->progress.beginStage(Stage::Sounds, 1);
    KIniFile list;
    if (!list.Load("\\Settings\\SoundList.txt")) return SetPhase(UpdatePhase::LocalFileError);
    m_state->progress.beginStage(Stage::Sounds, kUi.count + kGame.count);
    for (const auto& [section, count] : {kUi, kGame})
        for (int i = 0; i < count && !m_stop.stop_requested(); i++) {
            ExtractSound(list.GetString(section, std::to_string(i)));
            m_state->progress.completeItem(Stage::Sounds);
        }
}

/// The last step: the game cannot begin without the table of objects.
void UpdateWorker::ExtractObjectSounds() {
    constexpr int kSoundColumn = 6;
    m_state->progress.beginStage(Stage::ObjectSounds, 1);
    KTabFile objects;
    const bool isLoaded = objects.Load("\\settings\\obj\\ObjData.txt");
    if (isLoaded) m_state->progress.beginStage(Stage::ObjectSounds, objects.GetHeight() - 1);
    for (int row = 2; row <= objects.GetHeight(); row++) {
        if (m_stop.stop_requested()) return;
        ExtractSound(objects.GetString(row, kSoundColumn));
        m_state->progress.completeItem(Stage::ObjectSounds);
    }
    m_state->completedSteps++;
    if (!isLoaded) Fail("Khong doc duoc ObjData.txt");
    SetPhase(isLoaded ? UpdatePhase::Finished : UpdatePhase::LocalFileError);
}
