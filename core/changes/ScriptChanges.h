#pragma once

#include "core/records/DialogRecords.h"

#include <optional>
#include <string>
#include <vector>

// What scripts open and write: dialogs, inputs, news and the texts of quests.
namespace CoreDataChangedId {

struct NpcDialog {
    static constexpr int kNumber = 23;
    static constexpr int kTaskReward = -13;

    KUiQuestionAndAnswer dialog;
    std::optional<KUiNpcSpr> portrait;
    int kind = 0;  ///< kTaskReward; with a portrait not 0 when the server asks; else 0
};

struct TalkDialog {
    static constexpr int kNumber = 24;
    std::vector<KUiInformationParam> pages;  ///< at least one
};

/// News for the first scrolling bar.
struct FlyNewsA {
    static constexpr int kNumber = 33;
    KNewsMessage message;
    std::optional<_SYSTEMTIME> time;  ///< news with a repeat count have it in the seconds
};

/// News for the second scrolling bar.
struct FlyNewsB {
    static constexpr int kNumber = 66;
    KNewsMessage message;
};

struct StringInput {
    static constexpr int kNumber = 37;
    std::string title, prompt, defaultText;
    uint8_t inputKind = 0;
    int maxLength = 0;  ///< bytes; below 6: 512
};

struct NumberInput {
    static constexpr int kNumber = 38;
    std::string title;
    int mode = 0;  ///< 1: answered with OperationKind::AskNumberReply; 0: with AnswerNumberInput
    int minimum = 0, maximum = 0;
};

struct TextInput {
    static constexpr int kNumber = 39;
    std::string title;
    int mode = 0;  ///< 1: answered with OperationKind::AskStringReply; 0: with AnswerStringInput
    std::string defaultText;
    uint8_t minLength = 0, maxLength = 0;  ///< bytes; 0 stands for 1 and for 32
};

/// No window shows it.
struct MessageWithValue {
    static constexpr int kNumber = 49;
    std::string text;
    int value = 0;
};

struct GiveOpen {
    static constexpr int kNumber = 63;
    PLAYER_GIVEUI give;
    int count = 0;
};

/// A text for the quest log.
struct TaskClientUpdate {
    static constexpr int kNumber = 72;
    KNewsMessage message;
    int line = 0;
};

/// A place to walk to, for the quest log.
struct TaskClientPath {
    static constexpr int kNumber = 72;
    KTaskPathInfo path;
};

/// No window shows it.
struct TaskTrace {
    static constexpr int kNumber = 79;
    int first = 0, second = 0, third = 0;
};

/// A text for the quest tracker.
struct TaskTraceUpdate {
    static constexpr int kNumber = 80;
    KNewsMessage message;
    int line = 0;
};

}  // namespace CoreDataChangedId
