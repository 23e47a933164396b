#include "scene/sound/KMapMusic.h"

#include "base/DisplaySettings.h"
#include "base/common/Formatter.h"
#include "base/common/KRandom.h"
#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "engine/sound/Sound.h"
#include "scene/sound/SoundManager.h"

#include <algorithm>

KMapMusic g_MapMusic;

// --- The tables -------------------------------------------------------------------------------------------------------------------

constexpr size_t kLongestName = 79;

void KMapMusic::Init() {
    *this = {};
    LoadMusicSet();
    if (!m_rows.empty()) LoadFightSet();
}

/// The map, then five columns a track: file, unused, start, end, unused.
void KMapMusic::LoadMusicSet() {
    KTabFile table;
    table.Load("\\settings\\music\\MusicSet.txt");
    for (int line = 2; line <= table.GetHeight(); line++) {
        MusicSetRow& row = m_rows.emplace_back(table.GetInteger(line, 1));
        for (int column = 2; MusicSetTrack & track : row.tracks) {
            track.name = table.GetString(line, column).substr(0, kLongestName);
            track.start = table.GetInteger(line, column + 2, track.start);
            track.end = table.GetInteger(line, column + 3, track.end);
            column += 5;
        }
    }
}

/// A map of -1 ends its stage's list, and as the first the list of stages; an empty name ends the tracks.
void KMapMusic::LoadFightSet() {
    constexpr int kMostStages = 32, kMostMaps = 64, kMostTracks = 16;
    KIniFile file;
    file.Load("\\settings\\music\\MusicFightSet.ini");
    for (int number = 0; number < std::min(file.GetInteger("Stage", "StageNum"), kMostStages); number++) {
        const std::string section = t_sprintf("Stage%d", number);
        MusicFightStage& stage = m_stages.emplace_back();
        for (int i = 0; i < std::min(file.GetInteger(section, "MapNum"), kMostMaps); i++) {
            const int mapId = file.GetInteger(section, t_sprintf("Map%03d", i));
            if (mapId == kNone && i == 0) return;
            if (mapId == kNone) break;
            stage.maps.push_back(mapId);
        }
        for (int i = 0; i < std::min(file.GetInteger(section, "MusicNum"), kMostTracks); i++) {
            const std::string name = file.GetString(section, t_sprintf("Music%03d", i));
            if (name.empty()) break;
            stage.tracks.push_back(name.substr(0, kLongestName));
        }
    }
}

/// The first whose hours these are, else the first at all.
const KMapMusic::MusicSetTrack* KMapMusic::MusicSetRow::PickMusicTrack(int time) const {
    const MusicSetTrack* first = nullptr;
    for (const MusicSetTrack& track : tracks) {
        if (track.name.empty()) continue;
        if (track.Covers(time)) return &track;
        if (!first) first = &track;
    }
    return first;
}

// --- Choosing -----------------------------------------------------------------------------------------------------------------------

void KMapMusic::Start(int mapId, uint32_t worldFrame, bool fighting) {
    m_state = State::Map;
    m_mapId = kNone;
    Play(mapId, worldFrame, fighting);
}

void KMapMusic::Play(int mapId, uint32_t worldFrame, bool fighting) {
    if (m_state == State::Stopped) return Start(mapId, worldFrame, fighting);
    if (m_rows.empty() || mapId < 1) return;
    if (m_state == State::Script) {
        if (!KeepPlaying()) Start(mapId, worldFrame, fighting);
        return;
    }

    const int time = static_cast<int32_t>(worldFrame) % kDay;
    if (mapId == m_mapId && fighting == m_fighting) return fighting ? GoOnFighting() : GoOnInMap(time);
    m_mapId = mapId;
    m_fighting = fighting;
    fighting ? EnterStage(mapId) : EnterMap(mapId, time);
}

void KMapMusic::Stop() {
    if (m_state != State::Stopped) engine::music().stop();
    m_state = State::Stopped;
}

// On a map that a table does not list, what was chosen before goes on.

void KMapMusic::EnterStage(int mapId) {
    const auto lists = [mapId](const MusicFightStage& stage) { return std::ranges::count(stage.maps, mapId) > 0; };
    const auto stage = std::ranges::find_if(m_stages, lists);
    if (stage == m_stages.end()) return;
    m_stage = &*stage;
    m_track = nullptr;
    if (std::ranges::count(stage->tracks, m_music) == 0) PlayRandomTrack();
}

void KMapMusic::GoOnFighting() {
    const bool isOver = IsOver();  // which follows the player's volume, also where there is nothing to play
    if (isOver && m_stage && !m_stage->tracks.empty()) PlayRandomTrack();
}

void KMapMusic::PlayRandomTrack() {
    const auto& tracks = m_stage->tracks;
    PlayMusicFile(tracks.empty() ? std::string() : tracks[g_Random(tracks.size())]);
}

void KMapMusic::EnterMap(int mapId, int time) {
    const auto row = std::ranges::find(m_rows, mapId, &MusicSetRow::mapId);
    if (row == m_rows.end()) return;
    m_row = &*row;
    m_track = row->PickMusicTrack(time);
    if (m_track && !(m_track->name == m_music && KeepPlaying())) PlayMusicFile(m_track->name);
}

void KMapMusic::GoOnInMap(int time) {
    if (m_track && m_track->Covers(time)) {
        if (IsOver()) PlayMusicFile(m_music);
        return;
    }
    m_track = m_row ? m_row->PickMusicTrack(time) : nullptr;
    if (m_track && m_track->name != m_music)
        PlayMusicFile(m_track->name);
    else
        KeepPlaying();
}

// --- Playing ------------------------------------------------------------------------------------------------------------------------

/// Follows the player's volume. False: nothing plays.
bool KMapMusic::KeepPlaying() {
    engine::music().setVolume(_musicVolume);
    return engine::music().playing();
}

/// A file that is missing or damaged is over at once, and would be opened in every logic frame.
bool KMapMusic::IsOver() const { return !KeepPlaying() && engine::clock().steady() >= m_nextTry; }

/// In the folder "music" of the stored files, else of the packaged ones, else packaged under its whole name.
static std::string FindMusic(std::string_view name) {
    const std::string file = g_ExtractFileName(name);
    if (file.empty()) return {};
    for (const std::string& path : {engine::findIgnoringCase(engine::storage(), "music/" + file),
                                    engine::assetPath("music/" + file), engine::assetPath(name)})
        if (!path.empty() && engine::fileSize(path) > 0) return path;
    return {};
}

void KMapMusic::PlayMusicFile(const std::string& name) {
    m_music = name;
    m_nextTry = engine::clock().steady() + std::chrono::seconds(1);
    engine::music().stop();
    engine::music().setVolume(_musicVolume);
    if (const std::string path = FindMusic(name); !path.empty()) engine::music().play(path);
}

void KMapMusic::SetGameVolume(float volume) { engine::music().setVolume(volume); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KMapMusic::ScriptPlay(std::string_view name) {
    m_state = State::Script;
    m_music = name.substr(0, kLongestName);
    engine::effects().stopAll();
    SoundManager::GetInstance()->PlayFileSound(m_music);
    engine::effects().setVolume(_musicVolume);
}
