#pragma once

#include "ui/common/GameWindow.h"

struct KUiJinDuTiaoInfo;

/// A bar that fills during some seconds of the game's clock, then tells the core and goes, or begins again. A touch anywhere
/// ends it without a word.
class KuiProgressbar : public GameWindow {
public:
    static KuiProgressbar* create(const KUiJinDuTiaoInfo&, OnClose onClose);
    bool init(const KUiJinDuTiaoInfo&, OnClose onClose);

    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData(std::string_view title);

    engine::Sprite* m_bar = nullptr;
    int m_start = 0, m_duration = 0;  ///< game seconds
    bool m_repeats = false;
};
