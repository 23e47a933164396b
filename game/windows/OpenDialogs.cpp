// The windows through which scripts and the client itself speak to the player.

#include "core/changes/ScriptChanges.h"
#include "game/GameLink.h"
#include "game/KgameWorldVN.h"
#include "game/ports/ChatPort.h"
#include "game/ports/DialogPort.h"
#include "game/ports/RolePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"
#include "widgets/MessageBox.h"

using enum WorldWindowTag;

// Puts the messages of scripts and of the client on the screen, each under its own tag in the
// scene's window registry. The openers pass a maker from a port table, together with the caller's
// data, to `Open`, and some first close the dialogs that would stand in the way. The progress bar
// and the news bars follow a running state instead: null takes the former away, and further news
// joins a bar that is open.
WindowRegistry& Openers::windows() const { return m_scene.windows(); }

void Openers::CreatNpcDialog(const KUiQuestionAndAnswer& dialog, const KUiNpcSpr* portrait, int kind) {
    windows().Close({TalkDialog, MessageDialog});
    // A task reward is built from the dialog alone, without portrait or kind. Both forms share the
    // tag `NpcDialog`, so whoever closes that tag closes either.
    engine::Node* const window = kind == CoreDataChangedId::NpcDialog::kTaskReward
                                     ? windows().Open(NpcDialog, g_DialogWindows.taskReward, dialog)
                                     : windows().Open(NpcDialog, g_DialogWindows.question, dialog, portrait, kind);
    if (window) window->setVisible(true);
}

void Openers::CreatTalkDialog(std::span<const KUiInformationParam> pages) {
    windows().Open(TalkDialog, g_DialogWindows.talk, pages);
}

void Openers::openstringBox(const InputRequest& request) {
    // A script's input leaves the open dialogs in place and keeps the z it was made with; the
    // other modes close them and move the box to the low z.
    if (request.mode == InputMode::Script) {
        windows().Open(StringInput, g_DialogWindows.scriptInput, request);
        return;
    }
    windows().Close({NpcDialog, TalkDialog, MessageDialog});
    if (auto* const box = windows().Open(StringInput, g_DialogWindows.input, request)) box->setZ(kLowWindowZ);
}

void Openers::openProgressbar(const KUiJinDuTiaoInfo* info) {
    if (info)
        windows().Open(ProgressBar, g_RoleWindows.progressBar, *info);
    else
        windows().Remove(ProgressBar);
}

void Openers::OpenFlyNewsDialog(NewsBar bar, const KNewsMessage& message) {
    const WorldWindowTag tag = bar == NewsBar::A ? FlyNewsA : FlyNewsB;
    if (windows().IsOpen(tag))
        windows().Get<NewsWindow>(tag).AddMessage(message);
    else
        windows().Open(tag, g_ChatWindows.news, message, bar);
}

void Openers::ccMessageBox_new(std::string_view text, std::string_view /*title*/, bool replace, MessageBoxMode mode,
                               int value1, int value2) {
    // This mode makes no box here. The text goes to the link, and the mode's two values are
    // dropped.
    if (mode == MessageBoxMode::Reconnect) return m_scene.link().GiveUpWorld(text, replace);
    // With `replace` false the earlier box stays and the new one is added to it.
    if (replace) m_scene.removeChild(int(MessageBox));
    windows().AddMessageBox(KuiWarnInfo::ccMessageBox_new(text, mode, value1, value2));
}
