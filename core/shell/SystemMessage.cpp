/*
 * Encodes marked-up text and passes it on: messages and questions leave as core data changes,
 * while message boxes go straight to the game world port.
 */
#include "core/shell/SystemMessage.h"

#include "core/changes/CoreDataChanged.h"
#include "core/ports/GameWorldPort.h"
#include "core/records/PlayerRecords.h"

KSystemMessage MakeSystemMessage(std::string_view markup, MessageHead head) {
    constexpr size_t kLongest = 259;
    // The cut comes before encoding, so it counts bytes of markup: of 300 bytes the first 259 are
    // encoded.
    return {TEncodeText(markup.substr(0, kLongest)), head};
}

void ShowSystemMessage(std::string_view markup, MessageHead head) {
    CoreDataChanged(CoreDataChangedId::SystemMessage{MakeSystemMessage(markup, head)});
}

void AskPlayer(QuestionKind kind, std::string_view markup, std::string_view asker, uint32_t value) {
    // Only the question's text is encoded; the asker's name is just shortened.
    CoreDataChanged(CoreDataChangedId::Question{kind, MakeSystemMessage(markup).text,
                                                std::string(asker.substr(0, KUiPlayerItem::kLongestName)), value});
}

void ccMessageBox_new(std::string_view text, std::string_view title, bool replace, MessageBoxMode mode, int value1,
                      int value2) {
    g_pGameWorld->ccMessageBox_new(text, title, replace, mode, value1, value2);
}
