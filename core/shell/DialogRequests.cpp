// The player's answers to scripts.

#include "core/player/KPlayer.h"
#include "core/send/Senders.h"
#include "core/shell/OperationKind.h"

namespace OperationKind {

static bool AnswerIfAsked(const PLAYER_SELECTUI_COMMAND& command, UIInfo info) {
    if (g_bUISelLastSelCount != 0) ClientPlayer().OnSelectFromUI(command, info);
    return true;
}

bool Perform(TalkDialogAdvance) {
    ClientPlayer().OnSelectFromUI({}, UIInfo::TalkContinue);
    return true;
}

bool Perform(SelectMenuOption request) { return AnswerIfAsked({request.answer}, UIInfo::SelectAnswer); }

bool Perform(AnswerNumberInput request) {
    return AnswerIfAsked({request.answer, std::to_string(request.number)}, UIInfo::NumberInput);
}

bool Perform(const AnswerStringInput& request) {
    return AnswerIfAsked({request.answer, request.text}, UIInfo::StringInput);
}

bool Perform(AskNumberReply request) {
    SendClientAskNumberLinux(request.number);
    return true;
}

bool Perform(const AskStringReply& request) {
    SendClientAskStringLinux(request.text);
    return true;
}

static bool Give(const PLAYER_GIVEUI& give, bool confirmed) {
    SendClientCmdGive(give, static_cast<int>(give.items.size()), confirmed);
    return true;
}

bool Perform(GiveMode0) { return Give({}, false); }
bool Perform(const GiveMode1& request) { return Give(request.give, true); }
bool Perform(const GiveMode2& request) { return Give(request.give, true); }
bool Perform(const GiveMode3& request) { return Give(request.give, true); }

}  // namespace OperationKind
