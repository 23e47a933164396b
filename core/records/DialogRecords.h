#pragma once

#include "base/text/EncodedText.h"

#include <cstdint>
#include <string>
#include <vector>

// What scripts show to the player. Texts are in the game's encoding.

struct KUiQuestionAndAnswer {
    EncodedText question;
    std::vector<std::string> answers;  ///< markup, at least one
};

/// The picture of who speaks.
struct KUiNpcSpr {
    std::string path;
    int frame = 7;
};

/// One page of a talk.
struct KUiInformationParam {
    EncodedText text;
    bool needsConfirm = false;  ///< the last page of a talk that wants to hear OperationKind::TalkDialogAdvance
};

struct KNewsMessage {
    int kind = 0;  ///< 0 for news; for a quest's text the task id
    EncodedText text;
};

struct _SYSTEMTIME {
    uint16_t year = 0, month = 0, dayOfWeek = 0, day = 0, hour = 0, minute = 0, second = 0, milliseconds = 0;
};

/// The dialog in which the player hands items in: as the server opens it, and as the player sends it back.
struct PLAYER_GIVEUI {
    struct Slot {
        int item = 0;          ///< pool index
        uint8_t x = 0, y = 0;  ///< its cell in the give box
    };

    std::string prompt;  ///< at most 255 bytes
    std::string title;   ///< at most 63 bytes
    uint8_t count = 0;   ///< the parameter, as far as a byte holds it
    std::string confirmFunction, cancelFunction;
    std::vector<Slot> items;
    int32_t parameter = 0;  ///< a script's number, or the item in the hand; the dialog answers with 0
};

/// Where a line of a quest leads.
struct KTaskPathInfo {
    int first = 0;  ///< only kept
    int key = 0;    ///< the line of the quest's details
    int mapId = 0;
    int x = 0, y = 0;  ///< cells
    int extra = -1;
};

/// One quest in the list of the quest log.
struct KUiTaskWindowRow {
    static constexpr int kRows = 20;

    std::string text;  ///< at most 127 bytes
    int row = 0;
    int taskId = 0;
    std::string shortText;  ///< at most 31 bytes
};
