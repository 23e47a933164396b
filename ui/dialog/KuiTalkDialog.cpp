#include "ui/dialog/KuiTalkDialog.h"

#include "base/ClientState.h"
#include "base/text/Translate.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/common/InlineMarkup.h"
#include "ui/common/TextRuns.h"

using namespace engine;

static constexpr std::string_view kFrame = "\\spr\\ui3\\talk2.spr";
static constexpr Color kShadeColor{0, 0, 0, 230};
static constexpr float kShadeInset = 17, kMargin = 30;
static constexpr float kNarrowestText = 220, kUsualTextWidth = 380;

KuiTalkDialog* KuiTalkDialog::create(std::span<const KUiInformationParam> pages, OnClose onClose) {
    return make<KuiTalkDialog>(pages, std::move(onClose));
}

bool KuiTalkDialog::init(std::span<const KUiInformationParam> pages, OnClose onClose) {
    if (!GameWindow::init(SprPicture(kFrame), {.claims = Claims::Everything}, std::move(onClose))) return false;
    const auto [width, height] = frameSize();
    auto* const shade = ColorLayer::create(kShadeColor, {width - 2 * kShadeInset, height - 2 * kShadeInset});
    shade->setPosition(kShadeInset, kShadeInset);
    frame().add(shade, 0);
    if (g_pCoreShell && !pages.empty()) addDialogData(pages);
    return true;
}

void KuiTalkDialog::addDialogData(std::span<const KUiInformationParam> pages) {
    m_textWidth = frameSize().width - 2 * kMargin;
    if (m_textWidth < kNarrowestText) m_textWidth = kUsualTextWidth;
    frame().add(m_text = TextRuns::create(m_textWidth, 0), 1, "page");
    m_pages.assign(pages.begin(), pages.end());
    changeMsg();
}

// --- A page ----------------------------------------------------------------------------------------------------------

void KuiTalkDialog::Show(const EncodedText& encoded) {
    using enum InlineMarkup::Piece::Kind;
    const std::string text = translate(TRemoveCtrlInEncodedText(encoded));
    m_text->clear();
    for (const InlineMarkup::Piece& piece : InlineMarkup::Read(text)) {
        switch (piece.kind) {
            case Text: ZqTalkRichText::Push(*m_text, piece.text, _FontSize, piece.color, m_textWidth); break;
            case Picture: m_text->AppendEmoticon(piece.text); break;
            case LineEnd: m_text->newLine(); break;
        }
    }
    m_text->setPosition(kMargin, (frameSize().height - m_text->contentSize().height) / 2);
}

// --- Turning it ------------------------------------------------------------------------------------------------------

bool KuiTalkDialog::touchBegan(const Touch&) {
    changeMsg();
    return true;
}

void KuiTalkDialog::changeMsg() {
    if (m_nextPage < m_pages.size()) return Show(m_pages[m_nextPage++].text);
    if (m_pages.empty() || IsClosed()) return;
    buttonCallBackFunc();  // first: a script of the client's own may open its next dialog at once
    if (m_pages.back().needsConfirm && g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::TalkDialogAdvance{});
}
