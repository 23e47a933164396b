#include "core/shell/SystemMessage.h"

#include "core/changes/CoreDataChanged.h"
#include "core/ports/GameWorldPort.h"

KSystemMessage MakeSystemMessage(std::string_view markup, SystemMessageType type, SystemMessageSubKind subKind) {
    constexpr size_t kLongest = 259;
    return {TEncodeText(markup.substr(0, kLongest)), type, subKind};
}

void ShowSystemMessage(std::string_view markup, SystemMessageType type, SystemMessageSubKind subKind,
                       std::optional<KUiPlayerItem> player) {
    CoreDataChanged(CoreDataChangedId::SystemMessage{MakeSystemMessage(markup, type, subKind), std::move(player)});
}

void ccMessageBox_new(std::string_view text, std::string_view title, bool replace, MessageBoxMode mode, int value1,
                      int value2) {
    g_pGameWorld->ccMessageBox_new(text, title, replace, mode, value1, value2);
}
