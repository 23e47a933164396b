#pragma once

#include "core/records/DialogRecords.h"
#include "ui/common/GameWindow.h"

#include <span>
#include <string_view>
#include <vector>

class TextRuns;

/// What somebody says, page by page. A touch anywhere turns the page, and after the last one closes the window.
class KuiTalkDialog : public GameWindow {
public:
    static KuiTalkDialog* create(std::span<const KUiInformationParam> pages, OnClose onClose);
    bool init(std::span<const KUiInformationParam> pages, OnClose onClose);

    bool touchBegan(const engine::Touch&) override;

private:
    void addDialogData(std::span<const KUiInformationParam> pages);
    void Show(const EncodedText&);
    void changeMsg();

    std::vector<KUiInformationParam> m_pages;
    size_t m_nextPage = 0;
    TextRuns* m_text = nullptr;
    float m_textWidth = 0;
};
