#include "game/chat/PendingRequests.h"

#include "base/text/CoreStrings.h"
#include "base/text/EncodedText.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TongOperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/windows/WindowRegistry.h"

using enum WorldWindowTag;

static NotifyMessageKind KindOf(QuestionKind kind) {
    using enum NotifyMessageKind;
    constexpr NotifyMessageKind kKinds[] = {TeamInvite, TeamApply, FriendApply, TradeInvite, TongApply};
    return kKinds[size_t(kind)];
}

void PendingRequests::QuestionArrival(const CoreDataChangedId::Question& question) {
    const auto& [kind, text, asker, value] = question;
    if (kind == QuestionKind::TongApplication && __isAutoAddTong)
        return g_pCoreShell->TongOperation(TongOperationKind::AcceptMember{value, asker, true});
    const bool waits = kind == QuestionKind::Friendship || kind == QuestionKind::TongApplication;
    if (waits || !shown()) saveMessage(TRemoveCtrlInEncodedText(text), KindOf(kind), value, asker);
}

// --- Those that wait -------------------------------------------------------------------------------------------------

void PendingRequests::saveMessage(std::string_view text, NotifyMessageKind kind, uint32_t value,
                                  std::string_view name) {
    constexpr size_t kLongestText = 255, kLongestName = 99;
    if (text.empty()) return;
    if (m_waiting.size() >= kMost) m_waiting.pop_front();
    m_waiting.push_back(
        {std::string(text.substr(0, kLongestText)), kind, value, std::string(name.substr(0, kLongestName))});
    ShowButton();
}

void PendingRequests::DropIf(const std::function<bool(const NotifyMessage&)>& isOver) {
    if (std::erase_if(m_waiting, isOver) > 0) ShowButton();
}

void PendingRequests::Clear() {
    m_waiting.clear();
    ShowButton();
}

void PendingRequests::ShowButton() const { m_scene.hud().buttons().ShowMessageButton(!m_waiting.empty()); }

// --- The dialog ------------------------------------------------------------------------------------------------------

engine::Node* PendingRequests::Ask(const NotifyMessage& message, std::string_view agree, std::string_view refuse) {
    m_asked = message;
    return m_scene.windows().Open(MessageDialog, g_SocialWindows.request, m_asked, agree, refuse);
}

void PendingRequests::ShowNext() {
    if (shown() || m_waiting.empty()) return;
    const NotifyMessage& next = m_waiting.front();
    const bool isOwnInvitation =
        next.kind == NotifyMessageKind::Ott && g_pMarket->CurrentInvitation().phase == WagerInvitation::Phase::Inviting;
    const bool asked = isOwnInvitation ? Ask(next, Tcvn3("Hủy"), Tcvn3("Đóng"))
                                       : Ask(next, strCoreInfo["Btn_Agree"], strCoreInfo["Btn_Refuse"]);
    if (!asked) return;
    m_waiting.pop_front();
    ShowButton();
}

static bool IsOwnCharacterDead() {
    const KNpc* const own = ClientPlayer().Character();
    return own && own->IsDead();
}

void PendingRequests::ShowDeathPrompt() {
    m_scene.windows().Close({NpcDialog, TalkDialog, Give, NpcShop});
    engine::Node* const prompt =
        Ask({translate(strCoreInfo["G_TEXT_HURT"]), NotifyMessageKind::DeathReturn},
            translate(strCoreInfo["G_TEXT_DEATH_NOW"]), translate(strCoreInfo["G_TEXT_DEATH_RETURN"]));
    if (!prompt || !IsOwnCharacterDead()) return;
    prompt->every("revived", {}, [this](engine::Seconds) {
        if (!IsOwnCharacterDead()) m_scene.windows().Remove(MessageDialog);
    });
}

const NotifyMessage* PendingRequests::shown() const {
    return m_scene.windows().IsOpen(MessageDialog) ? &m_asked : nullptr;
}

NotifyMessageKind PendingRequests::GetKind_TalkDialog1() const {
    return shown() ? m_asked.kind : NotifyMessageKind::None;
}

int64_t PendingRequests::GetParam_TalkDialog1() const { return shown() ? int64_t{m_asked.value} : -1; }
