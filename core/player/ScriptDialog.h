#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

/// What a script, of the server or of the client, asks the client to show or to do.
struct PLAYER_SCRIPTACTION_SYNC {
    static constexpr size_t kLongestData = 2055;

    enum class Kind : uint8_t { Interface = 0, RunScript = 1 };
    enum class Form : uint8_t {
        Question = 0,
        Talk = 2,
        TextWithValue = 3,
        SystemMessage = 4,
        News = 5,
        Music = 6,
        CreateTong = 7,
        NumberInput = 10,
        TextInput = 11,
        Give = 13,
        Compound = 15,
        TaskReward = 250,
    };
    /// Travels in `count`.
    enum NewsKind : uint8_t { kPlainNews = 0, kCountedNews = 1, kTimedNews = 2, kSecondBarNews = 100 };

    Kind kind = Kind::Interface;
    Form form = Form::Question;
    uint8_t count = 0;      ///< of answers or pages
    uint8_t stringId = 0;   ///< not 0: the data name numbered texts. For an input without `boundWord`: its lower bound
    uint8_t toServer = 0;   ///< not 0: the player's answer goes to the server
    int32_t boundWord = 0;  ///< inputs: not 0 makes `alternateBound` the lower bound
    int32_t parameter = 0;
    int32_t alternateBound = 0;
    std::string data;  ///< texts between "|" or zero bytes, and 32-bit numbers, as the form has it
};

/// The kind of the player's answer.
enum class UIInfo : uint8_t { SelectAnswer = 0, TalkContinue = 2, NumberInput = 10, StringInput = 11, GiveCancel = 13 };

struct PLAYER_SELECTUI_COMMAND {
    int32_t answer = 0;  ///< counted from 0
    std::string text;    ///< what was typed; 31 bytes travel
};

/// What the answers of the open dialog do when a client script asked the question.
struct ScriptDialog {
    static constexpr int kMostAnswers = 16;

    struct Answer {
        std::string function, argument;  ///< at most 31 bytes each
    };
    std::array<Answer, kMostAnswers> answers;
    int answerCount = 0;        ///< of the dialog now open; one of the server may have more than the table
    std::string runningScript;  ///< path of the script that is being run for the player; its dialogs are answered to it
};

/// The texts behind the first "|" or zero byte that are not empty, 16 at most.
int CountScriptAnswers(std::string_view text);

extern bool g_bUISelIntelActiveWithServer;  ///< the answer to the open question goes to the server
extern bool g_bUISpeakActiveWithServer;     ///< the same for the end of the open talk
extern int g_bUISelLastSelCount;            ///< not 0 while a question or an input awaits the player
