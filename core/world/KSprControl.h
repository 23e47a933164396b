#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Where the playing of one sprite file stands. Its frames lie direction after direction; the control steps through those of
/// the current direction, once in a world frame at most.
class KSprControl {
public:
    void Release() { *this = {}; }

    /// An empty name resets the control; the name that is playing changes nothing. Frame and direction stay.
    void SetSprFile(std::string_view name, int frames, int directions, int interval);
    void SetFileName(std::string_view name);  ///< the name alone
    void SetPos(int x, int y) { m_x = x, m_y = y; }
    void SetCenterPos(int x, int y) { m_centreX = x, m_centreY = y; }

    // Values out of range are ignored. A new direction starts at its first frame; true: it was the current one already.
    bool SetCurDir(int direction);
    bool SetCurDir64(int direction64);
    void SetCurFrame(int frame);  ///< counted over the whole sprite; the direction follows
    void SetDirFrame(int direction, int frame);
    void SetDirStart();

    // One frame on or back. False: no sprite, or at the end without `loop`, where it stays.
    bool GetNextFrame(bool loop = true);
    bool GetPrevFrame(bool loop = true);
    bool ChangeNextFrame(bool loop = true);  ///< these two also step without a sprite
    bool ChangePrevFrame(bool loop = true);
    void CatchUp();  ///< a frame on for each world frame that has passed; it stays at the end
    bool CheckEnd() const { return m_frame == LastFrame(); }

    const std::string& FileName() const { return m_fileName; }
    uint32_t FileId() const { return m_fileId; }
    int TotalFrames() const { return m_frames; }
    int TotalDirs() const { return m_directions; }
    int CurrentFrame() const { return m_frame; }
    int CurrentDir() const { return m_direction; }
    int GetOneDirFrames() const { return m_frames / m_directions; }
    int X() const { return m_x; }
    int Y() const { return m_y; }
    int CentreX() const { return m_centreX; }
    int CentreY() const { return m_centreY; }

private:
    // Wide, for the direction of the last file may be none of this one's.
    int64_t FirstFrame() const { return int64_t{GetOneDirFrames()} * m_direction; }
    int64_t LastFrame() const { return FirstFrame() + GetOneDirFrames() - 1; }
    int DirectionOf(int direction64) const;
    bool TakeTick();

    std::string m_fileName;
    uint32_t m_fileId = 0;
    int m_frames = 1, m_directions = 1;  ///< never below 1
    int m_frame = 0, m_direction = 0;
    uint32_t m_lastTick = 0;  ///< world frame of the last change
    int m_interval = 1;
    int m_x = 0, m_y = 0, m_centreX = 0, m_centreY = 0;  ///< for the owner

    // Nothing calls these yet.
public:
    void SetTotalFrame(int frames);
    void SetTotalDir(int directions);
    void SetInterVal(int worldFrames) { m_interval = worldFrames; }
    void Set64DirFrame(int direction64, int frame);
    void SetDirEnd() { m_frame = static_cast<int>(LastFrame()); }
    bool ChangeCurFrame(bool loop = true);  ///< by time instead: one pass takes the interval
    int GetCurDirFrameNo() const { return static_cast<int>(m_frame - FirstFrame()); }
};
