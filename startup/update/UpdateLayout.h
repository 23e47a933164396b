#pragma once

#include "engine/node/ProgressBar.h"
#include "engine/node/Sprite.h"
#include "engine/text/Label.h"

#include <string>
#include <string_view>

/// What the update screen shows: a picture over the whole window and, along its lower edge, a progress bar with two lines of
/// text. Pictures that are missing are left out; only the bar must be there.
class UpdateLayout : public engine::Node {
public:
    static UpdateLayout* create();  ///< null without a picture for the progress bar
    bool init();

    void SetLines(std::string_view percentLine, std::string_view statusLine);  ///< the upper one first
    void SetPercent(float percent);

    /// Each frame, after all changes: places everything when the safe area is another one, shrinks long lines, and moves the
    /// glow to the end of the bar.
    void layoutStartupUi();

private:
    bool createProgressSkin();
    bool CreateBar(const std::string& frameFile, const std::string& fillFile);
    void AddBackground();
    void Place(const engine::Rect& area);
    void MoveGlow();

    engine::Sprite* m_frame = nullptr;
    engine::ProgressBar* m_bar = nullptr;
    bool m_skinLoaded = false;  ///< the bar lies inside its frame; the plain one is as wide as its frame
    engine::Sprite *m_glow = nullptr, *m_footer = nullptr, *m_badge = nullptr;  ///< null without their pictures
    engine::Label *m_percentLine = nullptr, *m_statusLine = nullptr;
    engine::Rect m_area;  ///< that of the last layout
};
