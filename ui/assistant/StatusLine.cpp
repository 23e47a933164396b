/*
 * Show composes the status text from the layout's templates and replaces the label on the panel
 * only when the text has changed or the panel has no such label.
 */
#include "ui/assistant/StatusLine.h"

#include "base/common/KStrBase.h"
#include "ui/assistant/AutoLayout.h"
#include "ui/assistant/AutoSkin.h"
#include "ui/assistant/AutoTags.h"

using namespace engine;

static std::string StatusText(const AutoSection& status, bool running, std::string_view progress) {
    std::string state = status.Text(running ? "OnText" : "OffText", 31);
    // While running, the progress stands alone; when stopped it follows the state, as in "Off:
    // progress" for an OffText of "Off".
    if (!progress.empty()) state = (running ? "" : state + ": ") + std::string(progress);
    return TReplaceText(TReplaceText(status.Text("Format", 95), "{prefix}", status.Text("Prefix", 63)), "{state}",
                        state);
}

void StatusLine::Show(Node& panel, bool running, std::string_view progress) {
    const AutoSection status("Status");
    if (!status.Int("Visible")) return;
    std::string text = StatusText(status, running, progress);
    // The text alone is not enough: a panel without the label needs one even if the words are the
    // same.
    if (text == m_strStatusText && panel.child(AutoTag::Status)) return;
    m_strStatusText = std::move(text);

    panel.removeChild(AutoTag::Status);
    // X is the text's left edge in style A and its right edge otherwise.
    Node* const label = AddAt(panel, AutoUiCreateText(m_strStatusText, status.Color(), status.Float("FontSize")),
                              status.Point("X", "Y"), 6, {IsAutoStyleA() ? 0.f : 1.f, 0.5f});
    label->setTag(AutoTag::Status);
    const float room = status.Float("MaxW", 524), width = label->bounds().size.width;
    // A label 655 wide with room for 524 is scaled by 0.8; a MaxW of 0 or less lifts the limit.
    if (room > 0 && width > room) label->setScale(label->scaleX() * room / width);
}
