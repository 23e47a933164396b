// Questions and talks of client scripts. They take the road of the server's, but their answers run functions of the script.

#include "base/common/KStrBase.h"
#include "core/player/KPlayer.h"
#include "core/script/ScriptCall.h"

#include <algorithm>
#include <vector>

using Action = PLAYER_SCRIPTACTION_SYNC;

// One that is missing is not shown, and its place in the answer table stays as it was.
using Answers = std::vector<std::optional<std::string>>;

// Both count bytes. The longer limit holds for an answer as the script writes it, shown text and
// call together; the shorter one holds for the name of a function and for its argument.
static constexpr size_t kLongestAnswer = 64, kLongestName = 31;

// The element is pushed on top of the stack, so ArgCount is its index there. Its text is copied
// before the pop, because Lua may free a string that the stack no longer holds.
static std::optional<std::string> Element(lua_State* L, int table, int n) {
    lua_rawgeti(L, table, n);
    const std::optional<std::string> text(TextArg(L, ArgCount(L)));
    lua_pop(L, 1);
    return text;
}

// Places without text are kept as missing ones, so that the answers behind them do not move up.
// With first = 2 and a table of 4, elements 2, 3 and 4 are read; a table that ends before `first`
// gives no answers.
static Answers ElementsFrom(lua_State* L, int table, int first) {
    Answers answers;
    const int last = std::min(lua_getn(L, table), first + ScriptDialog::kMostAnswers - 1);
    for (int n = first; n <= last; n++) answers.push_back(Element(L, table, n));
    return answers;
}

// What follows the shown text of an answer: nothing, "/Function" or "/#Function(argument)".
static ScriptDialog::Answer ReadCall(std::string_view call) {
    // An answer without a call runs the function "main" of the script.
    if (call.empty()) return {"main"};
    const size_t hash = call.find('#');
    // Without a '#' only the slash is dropped: "/Buy" names the function "Buy" and has no
    // argument. With one, the name starts behind the '#' and the argument stands between the
    // brackets.
    const Extracted parts = hash == call.npos ? Extracted{std::string(call.substr(1))}
                                              : g_ExtractChar(call.substr(hash + 1), '(', ')', ExtractMode::LeaveOut);
    return {parts.first.substr(0, kLongestName), parts.second.substr(0, kLongestName)};
}

// The action holds the question.
static int Ask(Action action, const Answers& answers) {
    ScriptDialog& dialog = ClientPlayer().m_Dialog;
    // The question comes first and may take all the room. Then the first answer that has a text no
    // longer fits, and the question is shown without answers.
    action.data.resize(std::min(action.data.size(), Action::kLongestData));
    for (const auto& answer : answers) {
        if (answer) {
            // The cut comes before the split, so a long shown text leaves less room for the call
            // behind it. Without a slash, find gives npos: the whole text is shown and the call is
            // empty.
            const auto text = std::string_view(*answer).substr(0, kLongestAnswer);
            const auto shown = text.substr(0, text.find('/'));
            // The 1 is for the '|' in front of the answer. The first one that does not fit ends
            // the list, so answerCount covers neither it nor those behind it.
            if (action.data.size() + 1 + shown.size() > Action::kLongestData) break;
            action.data.append("|").append(shown);
            dialog.answers[action.count] = ReadCall(text.substr(shown.size()));
        }
        action.count++;
    }
    // The table and its count are set before the action is carried out, so that the count already
    // belongs to this question.
    dialog.answerCount = action.count;
    ClientPlayer().DoScriptAction(action);
    return 0;
}

// Say(question, count, answer, ...) or Say(question, count, {answer, ...})
static int Say(lua_State* L, int count) {
    constexpr int kFirstAnswer = 3;
    if (!lua_isstring(L, 1)) return 0;
    // Lua also takes a number for a string here, so a number as third argument starts a list of
    // answers too.
    const bool listed = lua_isstring(L, kFirstAnswer);
    // With a count of 0 or less no answers are needed, and the question is shown alone.
    if (!listed && !lua_istable(L, kFirstAnswer) && count > 0) return 0;
    // The count may promise more than the call holds: Say(question, 5, "a", "b") has 4 arguments,
    // and 4 - 3 + 1 leaves 2 answers.
    if (listed) count = std::min(count, ArgCount(L) - kFirstAnswer + 1);

    Answers answers;
    // Ask puts each answer at its place in the dialog's table and leaves it to its callers to pass
    // no more than kMostAnswers. ElementsFrom keeps the same limit.
    for (int k = 0; k < std::min(count, ScriptDialog::kMostAnswers); k++) {
        // Unlike in CreateNewSayEx, an element without text becomes an empty answer here: it is
        // shown as an empty line and runs "main".
        answers.push_back(listed ? std::string(TextOrEmptyArg(L, kFirstAnswer + k))
                                 : Element(L, kFirstAnswer, k + 1).value_or(""));
    }
    return Ask(ActionWithTextArg(L, Action::Form::Question), answers);
}

static int LuaSayUI(lua_State* L) { return IsNumberArg(L, 2) ? Say(L, IntArg(L, 2)) : 0; }

// The count may also be the first of several numbers: "2|7|9".
static int LuaSayNew(lua_State* L) {
    if (IsNumberArg(L, 2)) return Say(L, IntArg(L, 2));
    const auto numbers = TextOrEmptyArg(L, 2);
    // g_Atoi takes the number before the first '|', so "2|7|9" asks for 2 answers. A text without
    // '|' shows nothing.
    return numbers.find('|') != numbers.npos ? Say(L, g_Atoi(numbers)) : 0;
}

// CreateNewSayEx(question, {answer, ...})
static int LuaCreateNewSayEx(lua_State* L) {
    if (!lua_isstring(L, 1) || !lua_istable(L, 2)) return 0;
    return Ask(ActionWithTextArg(L, Action::Form::Question), ElementsFrom(L, 2, 1));
}

// One table holds the question and, behind it, the answers.
static int SayTable(lua_State* L, int questionAt) {
    const auto question = lua_istable(L, 1) ? Element(L, 1, questionAt) : std::nullopt;
    return question ? Ask({.data = *question}, ElementsFrom(L, 1, questionAt + 1)) : 0;
}
static int LuaCreateTaskSay(lua_State* L) { return SayTable(L, 1); }
// The question is the second element here and the answers start at the third. The first element is
// not read.
static int LuaCreateSprSay(lua_State* L) { return SayTable(L, 2); }

// Talk(count, function to run at the end, page, ...)
static int LuaTalkUI(lua_State* L) {
    constexpr int kFirstPage = 3;
    if (!IsNumberArg(L, 1) || !lua_isstring(L, kFirstPage)) return 0;
    const auto callback = TextOrEmptyArg(L, 2);
    // The first page decides for all of them: if it is a number, every page is sent as the number
    // of a text, else as the text itself.
    Action action{.form = Action::Form::Talk, .stringId = IsNumberArg(L, kFirstPage), .parameter = !callback.empty()};

    // The count is held down to the pages that the call really has and to 255. Talk(3, "f", "a",
    // "b") has 4 arguments, so 2 pages are taken.
    const int pages = std::min({IntArg(L, 1), ArgCount(L) - kFirstPage + 1, UINT8_MAX});
    for (; action.count < pages; action.count++) {
        const int n = kFirstPage + action.count;
        const std::string page = action.stringId ? std::to_string(IntArg(L, n)) : std::string(TextOrEmptyArg(L, n));
        // A page goes in whole with its '|' or not at all. The first that does not fit ends the
        // talk, and action.count then holds just the pages before it.
        if (action.data.size() + page.size() + 1 > Action::kLongestData) break;
        action.data.append(page).append("|");
    }

    ScriptDialog& dialog = ClientPlayer().m_Dialog;
    // The function to run at the end is kept as the only answer, at place 0. Without one the count
    // is 0, which puts the answers of an earlier dialog out of use.
    dialog.answerCount = callback.empty() ? 0 : 1;
    if (!callback.empty()) dialog.answers[0] = {std::string(callback.substr(0, kLongestName))};
    ClientPlayer().DoScriptAction(action);
    return 0;
}

ScriptFuns DialogFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"Say", LuaSayUI},
        {"SayNew", LuaSayNew},
        {"Describe", LuaSayNew},
        {"CreateNewSayEx", LuaCreateNewSayEx},
        {"CreateTaskSay", LuaCreateTaskSay},
        {"CreateSprSay", LuaCreateSprSay},
        {"Talk", LuaTalkUI},
    };
    return kFuns;
}
