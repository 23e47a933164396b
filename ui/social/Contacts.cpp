#include "ui/social/Contacts.h"

#include "base/text/PlayerName.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"

void BeginWhisper(std::string_view name) {
    const std::string recipient = PlayerNameToUtf8(name);
    if (g_GameWorld && !recipient.empty()) g_GameWorld->chat().setchatInputText("/" + recipient + " : ");
}

void AskForFriendship(std::string_view name) {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::FriendAdd{std::string(name)});
}

void PutOnBlackList(std::string_view name) {
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::BlacklistAdd{std::string(name), "BlackList"});
}
