#include "game/chat/PendingRequests.h"

#include "base/ClientState.h"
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

#include <algorithm>

using enum WorldWindowTag;
using namespace std::chrono_literals;

PendingRequests::PendingRequests(KgameWorldVN& scene) : m_scene(scene) {
    m_scene.every("question", {}, [this](engine::Seconds dt) { KeepAsking(dt); });
}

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
    if (waits || !asked()) saveMessage(TRemoveCtrlInEncodedText(text), KindOf(kind), value, asker);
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

void PendingRequests::ShowButton() const { m_scene.hud().buttons().ShowMessageButton(!m_waiting.empty()); }

// --- Asking ----------------------------------------------------------------------------------------------------------

static bool IsOwnCharacterDead() {
    const KNpc* const own = ClientPlayer().Character();
    return own && own->IsDead();
}

static bool IsLeftLying() {
    const KNpc* const own = ClientPlayer().Character();
    return m_bIsPlayerInGame && own && own->m_nActionState == NpcActionState::Revive;
}

/// False when its window cannot be made.
bool PendingRequests::Ask(Question question) {
    if (!Show(question)) return false;
    m_asked.push_back(std::move(question));
    return true;
}

bool PendingRequests::Show(const Question& question) const {
    return m_scene.windows().Open(MessageDialog, g_SocialWindows.request, question.message, question.agree,
                                  question.refuse);
}

/// A question that had to give way comes back when no other dialog follows, so not under the finger that turns their pages.
/// So does the way back of a dead character, after a while: the server may refuse it without a word.
void PendingRequests::KeepAsking(engine::Seconds dt) {
    constexpr engine::Seconds kRest = 0.5s, kServersTime = 5s;
    WindowRegistry& windows = m_scene.windows();
    if (!m_bIsPlayerInGame || !ClientPlayer().HasCharacter()) m_asked.clear();
    if (!IsOwnCharacterDead())
        DropIf([](const NotifyMessage& each) { return each.kind == NotifyMessageKind::DeathReturn; });
    if (m_asked.empty()) windows.Remove(MessageDialog);

    constexpr WorldWindowTag kDialogs[] = {MessageDialog, NpcDialog, TalkDialog, StringInput, Give};
    const auto isOpen = [&](WorldWindowTag tag) { return windows.IsOpen(tag); };
    m_sinceDialog = std::ranges::any_of(kDialogs, isOpen) ? 0s : m_sinceDialog + dt;
    if (IsLeftLying() && GetKind_TalkDialog1() != NotifyMessageKind::DeathReturn) {
        if (m_sinceDialog >= kServersTime) AskToReturn();
    } else if (asked() && m_sinceDialog >= kRest) {
        Show(m_asked.back());
    }
}

void PendingRequests::ShowNext() {
    if (asked() || m_waiting.empty()) return;
    const NotifyMessage& next = m_waiting.front();
    const bool isOwnInvitation =
        next.kind == NotifyMessageKind::Ott && g_pMarket->CurrentInvitation().phase == WagerInvitation::Phase::Inviting;
    const bool isAsked = isOwnInvitation ? Ask({next, Tcvn3("Hủy"), Tcvn3("Đóng")})
                                         : Ask({next, strCoreInfo["Btn_Agree"], strCoreInfo["Btn_Refuse"]});
    if (!isAsked) return;
    m_waiting.pop_front();
    ShowButton();
}

void PendingRequests::ShowDeathPrompt() {
    m_scene.windows().Close({NpcDialog, TalkDialog, Give, NpcShop, Marketplace});
    if (GetKind_TalkDialog1() != NotifyMessageKind::DeathReturn) AskToReturn();
}

void PendingRequests::AskToReturn() {
    Ask({{translate(strCoreInfo["G_TEXT_HURT"]), NotifyMessageKind::DeathReturn},
         translate(strCoreInfo["G_TEXT_DEATH_NOW"]),
         translate(strCoreInfo["G_TEXT_DEATH_RETURN"])});
}

void PendingRequests::Answered() {
    if (!m_asked.empty()) m_asked.pop_back();
}

void PendingRequests::PutOff() {
    m_scene.windows().Remove(MessageDialog);
    if (!asked() || IsOwnCharacterDead()) return;
    m_waiting.push_front(m_asked.back().message);
    m_asked.pop_back();
    ShowButton();
}

const NotifyMessage* PendingRequests::asked() const { return m_asked.empty() ? nullptr : &m_asked.back().message; }

NotifyMessageKind PendingRequests::GetKind_TalkDialog1() const {
    return asked() ? asked()->kind : NotifyMessageKind::None;
}

// --- Both ------------------------------------------------------------------------------------------------------------

bool PendingRequests::Holds(const std::function<bool(const NotifyMessage&)>& isMeant) const {
    return std::ranges::any_of(m_waiting, isMeant) || std::ranges::any_of(m_asked, isMeant, &Question::message);
}

void PendingRequests::DropIf(const std::function<bool(const NotifyMessage&)>& isOver) {
    if (std::erase_if(m_waiting, isOver) > 0) ShowButton();
    if (asked() && isOver(*asked())) m_scene.windows().Remove(MessageDialog);
    std::erase_if(m_asked, [&](const Question& each) { return isOver(each.message); });
}

void PendingRequests::ServerLeft() {
    using enum NotifyMessageKind;
    DropIf([](const NotifyMessage& each) {
        return each.kind == TeamInvite || each.kind == TeamApply || each.kind == TradeInvite || each.kind == TongApply;
    });
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int64_t PendingRequests::GetParam_TalkDialog1() const { return asked() ? int64_t{asked()->value} : -1; }

void PendingRequests::Clear() {
    DropIf([](const NotifyMessage&) { return true; });
}
