#include "ui/social/KuiTalkDialog1VN.h"

#include "base/text/Translate.h"
#include "core/ports/MarketPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/TeamOperationKind.h"
#include "core/shell/TongOperationKind.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace engine;
using enum NotifyMessageKind;

static constexpr std::string_view kButtonPicture = "ui/textbg.png";
static constexpr float kButtonsY = 30, kButtonsApart = 140, kWidestButton = 130;

KuiTalkDialog1VN* KuiTalkDialog1VN::createVN(const NotifyMessage& request, std::string_view agree,
                                             std::string_view refuse, OnClose onClose) {
    return make<KuiTalkDialog1VN>(request, agree, refuse, std::move(onClose));
}

bool KuiTalkDialog1VN::init(const NotifyMessage& request, std::string_view agree, std::string_view refuse,
                            OnClose onClose) {
    if (!g_pCoreShell || !KuiTalkDialog1::init(request, std::move(onClose))) return false;
    addDialogData(request.text);
    if (m_kind == DeathReturn) {
        AddReturnButton();
    } else if (m_kind != None) {
        AddAnswerButton(agree, true);
        AddAnswerButton(refuse, false);
    }
    return true;
}

void KuiTalkDialog1VN::addDialogData(std::string_view text) {
    AddCaption(frame(), {.name = "request",
                         .place = {30, frameSize().height - 50},
                         .color = TextColor::kYellow,
                         .text = translate(text),
                         .anchor = Caption::kLowerLeft,
                         .box = {256, 30},
                         .align = Align::Left});
}

void KuiTalkDialog1VN::AddReturnButton() {
    const ButtonSkin skin{.normal = kButtonPicture, .pressed = kButtonPicture, .fontSize = 12};
    auto* const button = CaptionedButton(KeyText("G_TEXT_DEATH_RETURN"), skin, [this] { btnMuneallback(); });
    if (AddButton(button, {frameSize().width / 2, kButtonsY})) button->setName("return");
}

void KuiTalkDialog1VN::AddAnswerButton(std::string_view caption, bool accepts) {
    ButtonSkin skin{.normal = kButtonPicture, .pressed = kButtonPicture, .nineSlice = true};
    if (const Texture* const picture = textures().load(kButtonPicture))
        skin.size = {std::min(picture->size().width, kWidestButton), picture->size().height};
    auto* const button = CaptionedWidget(translate(caption), skin, [this, accepts] { Answer(accepts); });
    button->onTouch([](Widget& touched, TouchPhase phase, const Touch&) {
        if (phase == TouchPhase::Began) touched.child("caption")->setColor(TextColor::kYellow);
        if (phase == TouchPhase::Ended) touched.child("caption")->setColor(TextColor::kWhite);
    });
    button->setPosition((frameSize().width + (accepts ? -kButtonsApart : kButtonsApart)) / 2, kButtonsY);
    frame().add(button, 1, accepts ? "agree" : "refuse");
}

// --- Answers ---------------------------------------------------------------------------------------------------------

void KuiTalkDialog1VN::Answer(bool accept) {
    if (IsClosed() || !g_pCoreShell || (m_kind == Ott && !SettleWager(accept))) return;
    const Ref<Node> alive = this;
    buttonCallBackFunc();
    SendAnswer(accept);
}

void KuiTalkDialog1VN::SendAnswer(bool accept) const {
    const uint32_t id = m_requesterId;
    switch (m_kind) {
        case TeamInvite:
            if (id != 0) g_pCoreShell->TeamOperation(TeamOperationKind::AnswerInvite{id, accept});
            break;
        case TeamApply: g_pCoreShell->TeamOperation(TeamOperationKind::AnswerApplicant{id, accept}); break;
        case FriendApply: g_pCoreShell->OperationRequest(OperationKind::FriendReply{m_requesterName, accept}); break;
        case TradeInvite: g_pCoreShell->OperationRequest(OperationKind::ReplyTradeInvite{id, accept}); break;
        case TongApply:
            g_pCoreShell->TongOperation(TongOperationKind::AcceptMember{id, m_requesterName, accept});
            break;
        default: break;
    }
}

/// False when an answer is due and could not be sent. To the player's own invitation "agree" means to withdraw it.
bool KuiTalkDialog1VN::SettleWager(bool accept) const {
    using enum WagerInvitation::Phase;
    using enum WagerInvitation::Answer;
    const WagerInvitation current = g_pMarket->CurrentInvitation();
    if (current.id != m_requesterId) return true;
    if (current.phase == Invited) return g_pMarket->AnswerInvitation(accept ? Accept : Decline);
    if (current.phase == Inviting && accept) return g_pMarket->AnswerInvitation(Withdraw);
    return true;
}
