/*
 * Holds the table of script commands and finds a command by its id. A row gives the id and name,
 * then, where the client has a handler, a script and the function in it, and last up to two
 * schemas in the digit form that ObjBufferReader reads. A null schema differs from an empty one:
 * the first describes nothing, the second says that no values follow. Only the row of id 3 sets
 * the flag at the end.
 */
#include "net/bridge/ScriptCommands.h"

// Shared by the rows 6, 9, 10 and 11. The raw literal keeps the backslashes as they are; in a
// plain one, \b would turn into a backspace.
static constexpr const char* kBingo = R"(\script\event\bingo_machine\bingo_machine_c.lua)";

// clang-format off
static constexpr ScriptCommand kCommands[] = {
    {1, "ECHO", nullptr, "ScriptProtocol:Echo", nullptr, nullptr},
    {2, "EQUIP_RANK", R"(\script\misc\rank\equip_value_rank.lua)", "SendRankData", nullptr, nullptr},
    {3, "STORES_REQUEST_ITEM", R"(\script\item\dynamic_shop\logic_c.lua)", "DynamicShop:RecvItem", "113", "1", true},
    {4, "REQUESTTABLE", R"(\script\requesttable.lua)", "RequestTable", nullptr, nullptr},
    {5, "BATTLE", R"(\script\missions\battle\protocol_c.lua)", "show_battle_select", "3", "11"},
    {6, "BINGO_MACHINE", kBingo, "BingoMachine:RecvResult", "1111", "211"},
    {7, "HUOYUEDU_AWARD", nullptr, nullptr, nullptr, "1"},
    {8, "COUNT", nullptr, nullptr, nullptr, nullptr},
    {9, "BINGO_OPENWINDOW", kBingo, "BingoMachine:OpenWindow", "111111", nullptr},
    {10, "BINGO_COIN", kBingo, "BingoMachine:RecvCoin", "11", nullptr},
    {11, "BINGO_GET_AWARD_RESULT", kBingo, "BingoMachine:GetAwardResult", "11", nullptr},
    {12, "BINGO_GET_COIN", nullptr, nullptr, nullptr, "2"},
    {13, "OPEN_CREDITS_SHOP", nullptr, nullptr, nullptr, ""},
    {14, "SIGNUP_AREAN", nullptr, nullptr, nullptr, ""},
    {15, "QIANCHONGLOU", R"(\script\missions\qianchonglou\ui.lua)", "process_protocol", "11", "13"},
    {16, "FLIP_CARD", R"(\script\flipcard\flipcard_c.lua)", "tbFlipCard:ProcessProtocol", "113", "1"},
    {17, "PET", nullptr, nullptr, nullptr, "1"},
    {18, "LOGIN_PRIZE", R"(\script\event\prize\ui.lua)", "tbLoginPrize:ProcessProtocol", "111", "11"},
    {19, "FUNC_PRIZE", nullptr, nullptr, nullptr, "1"},
    {20, "ACC_TIME_PRIZE", R"(\script\event\prize\acc_time_prize_c.lua)", "OnRecvData", "11", ""},
    {21, "FULI_REPORT", R"(\script\missions\miniencounter\report_ui.lua)", "DataUpdated", "3", nullptr},
    {22, "SECURITY_LOCK", nullptr, nullptr, nullptr, "1"},
    {23, "SECURITY_UNLOCK", nullptr, nullptr, nullptr, "2"},
    {24, "SECURITY_CONFIG", nullptr, nullptr, nullptr, "1"},
    {25, "SECURITY_RESET", nullptr, nullptr, nullptr, "22"},
    {26, "OPEN_URL", R"(\script\event\questionnaire\ui.lua)", "OpenQuestionnaire", "2", "1"},
    {27, "KICHCLIENT", nullptr, nullptr, nullptr, nullptr},
    {28, "ANTICLIENT", nullptr, nullptr, nullptr, "22"},
    {29, "OPEN_AUTO", R"(\script\autoingame\auto_function.lua)", "test_functions", "11", "11"},
    {30, "OPEN_AUTO_ONTOWER", nullptr, nullptr, nullptr, "1"},
    {31, "OPEN_AUTO_RETURNMAP", R"(\script\autoingame\ai_head.lua)", "ai_head", "1", nullptr},
    {32, "OPEN_AUTO_ESC", R"(\script\autoingame\esc.lua)", "OnESC", "1", nullptr},
};
// clang-format on

const ScriptCommand* FindScriptCommand(int id) {
    // The reference matters, since the address of a copy would not outlive the loop. The pointer
    // returned leads into the static table and stays valid as long as the program runs. The first
    // match wins, so a second row with the same id would never be found.
    for (const ScriptCommand& command : kCommands)
        if (command.id == id) return &command;
    // The ids run from 1 to 32 without a gap, so 0, 33 or a negative id ends here. Even a command
    // that is found can lack script, function and both schemas, as id 8 does.
    return nullptr;
}
