#pragma once

#include "engine/app/Clock.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The music of the maps. A map has up to four tracks, each for some hours of the world's day; in fight stance a random
/// track of the map's stage takes their place. Each plays once, and then the choice is made again. Main thread only.
class KMapMusic {
public:
    void Init();  ///< reads the two tables; without the first there is no music

    // `worldFrame` is the time of day.
    void Start(int mapId, uint32_t worldFrame, bool fighting);  ///< on entering a map
    void Play(int mapId, uint32_t worldFrame, bool fighting);   ///< in each logic frame
    void Stop();

    void SetGameVolume(float volume);  ///< until the next logic frame, which goes by `_musicVolume`

private:
    static constexpr int kNone = -1;
    static constexpr int kDay = 172800;  ///< logic frames

    enum class State { Stopped, Map, Script };

    struct MusicSetTrack {
        std::string name;
        int start = 0, end = kDay - 1;

        bool Covers(int time) const { return start <= time && time <= end; }
    };
    struct MusicSetRow {
        int mapId = 0;
        std::array<MusicSetTrack, 4> tracks;

        const MusicSetTrack* PickMusicTrack(int time) const;  ///< null: it names none
    };
    struct MusicFightStage {
        std::vector<int> maps;
        std::vector<std::string> tracks;
    };

    void LoadMusicSet();
    void LoadFightSet();

    void EnterStage(int mapId);
    void GoOnFighting();
    void PlayRandomTrack();
    void EnterMap(int mapId, int time);
    void GoOnInMap(int time);
    static bool KeepPlaying();
    bool IsOver() const;
    void PlayMusicFile(const std::string& name);

    std::vector<MusicSetRow> m_rows;
    std::vector<MusicFightStage> m_stages;

    // What was chosen last; the pointers lead into the tables.
    State m_state = State::Stopped;
    int m_mapId = kNone;
    bool m_fighting = false;
    const MusicSetRow* m_row = nullptr;
    const MusicSetTrack* m_track = nullptr;
    const MusicFightStage* m_stage = nullptr;
    std::string m_music;

    engine::Clock::Steady m_nextTry;  ///< no track is chosen again before this

    // Nothing calls these yet.
public:
    /// Plays as an effect, in place of all others. The map's turn comes again when its track has ended.
    void ScriptPlay(std::string_view name);
};

extern KMapMusic g_MapMusic;
