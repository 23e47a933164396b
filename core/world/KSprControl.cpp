#include "core/world/KSprControl.h"

#include "base/file/Path.h"
#include "core/Wrapping.h"
#include "core/npc/Directions.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <utility>

constexpr size_t kLongestFileName = 255;

void KSprControl::SetSprFile(std::string_view name, int frames, int directions, int interval) {
    if (name.empty()) return Release();
    if (name.substr(0, kLongestFileName) == m_fileName) return;
    SetFileName(name);
    m_fileId = g_FileName2Id(name);
    m_directions = std::max(directions, 1);
    m_frames = std::max(frames, m_directions);
    m_interval = interval;
    m_lastTick = SubWorld.m_dwFrame;
}

void KSprControl::SetFileName(std::string_view name) {
    if (name.empty()) return Release();
    m_fileName = name.substr(0, kLongestFileName);
}

// --- Directions ------------------------------------------------------------------------------------------------------

/// Each direction of the sprite is centred on its fine one. -1: there is no such fine direction.
int KSprControl::DirectionOf(int direction64) const {
    if (direction64 < 0 || direction64 >= kDirections) return -1;
    const int width = kDirections / m_directions;
    const int direction = width ? (kDirections / 2 / m_directions + direction64) / width : 0;
    return direction >= m_directions ? direction - m_directions : direction;
}

bool KSprControl::SetCurDir(int direction) {
    if (direction == m_direction) return true;
    SetDirFrame(direction, 0);
    return false;
}

bool KSprControl::SetCurDir64(int direction64) { return SetCurDir(DirectionOf(direction64)); }

void KSprControl::SetCurFrame(int frame) {
    if (frame < 0 || frame >= m_frames) return;
    m_frame = frame;
    m_direction = GetOneDirFrames() ? frame / GetOneDirFrames() : 0;
    m_lastTick = SubWorld.m_dwFrame;
}

void KSprControl::SetDirFrame(int direction, int frame) {
    if (direction < 0 || direction >= m_directions) return;
    m_direction = direction;
    SetDirStart();
    if (frame > 0 && frame < GetOneDirFrames()) m_frame += frame;
}

void KSprControl::SetDirStart() {
    m_frame = Wrap(FirstFrame());
    m_lastTick = SubWorld.m_dwFrame;
}

// --- Stepping --------------------------------------------------------------------------------------------------------

/// False: it has been stepped in this world frame. The server may set the clock back, so any other value counts as later.
bool KSprControl::TakeTick() { return std::exchange(m_lastTick, SubWorld.m_dwFrame) != SubWorld.m_dwFrame; }

bool KSprControl::GetNextFrame(bool loop) { return !m_fileName.empty() && ChangeNextFrame(loop); }

bool KSprControl::GetPrevFrame(bool loop) { return !m_fileName.empty() && ChangePrevFrame(loop); }

bool KSprControl::ChangeNextFrame(bool loop) {
    if (!TakeTick()) return true;
    const bool atEnd = m_frame >= LastFrame();
    m_frame = Wrap(!atEnd ? int64_t{m_frame} + 1 : loop ? FirstFrame() : LastFrame());
    return !atEnd || loop;
}

void KSprControl::CatchUp() {
    const int passed = SubWorld.FramesSince(m_lastTick);
    if (TakeTick()) m_frame = Wrap(std::min(int64_t{m_frame} + std::max(passed, 1), LastFrame()));
}

bool KSprControl::ChangePrevFrame(bool loop) {
    if (!TakeTick()) return true;
    const bool atStart = m_frame <= FirstFrame();
    m_frame = Wrap(!atStart ? m_frame - 1 : loop ? LastFrame() : FirstFrame());
    return !atStart || loop;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KSprControl::SetTotalFrame(int frames) {
    if (frames >= 1) m_frames = frames;
}

void KSprControl::SetTotalDir(int directions) {
    if (directions >= 1) m_directions = directions;
}

void KSprControl::Set64DirFrame(int direction64, int frame) { SetDirFrame(DirectionOf(direction64), frame); }

bool KSprControl::ChangeCurFrame(bool loop) {
    if (m_fileName.empty()) return false;
    const int interval = m_interval ? m_interval : 1;
    const int elapsed = SubWorld.FramesSince(m_lastTick);
    if (elapsed >= 0 && elapsed >= interval && !loop) {
        SetDirEnd();
        return false;
    }
    if (elapsed < 0)
        m_lastTick = SubWorld.m_dwFrame;
    else if (elapsed < interval)
        m_frame = Wrap(FirstFrame() + int64_t{GetOneDirFrames()} * elapsed / interval);
    else
        SetDirStart();
    return true;
}
