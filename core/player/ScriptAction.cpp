// Turns what a script asks for into what the windows show, and takes the player's answer back to who asked.

#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/FreshAtStart.h"
#include "core/Texts.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/NoticeChanges.h"
#include "core/changes/ScriptChanges.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/ZqTaskReward.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/GameWorldPort.h"
#include "core/script/NpcResSprite.h"
#include "core/send/ClientMessage.h"
#include "core/shell/CoreTables.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcTemplate.h"

#include <algorithm>
#include <cstring>

// Tells OnSelectFromUI where the answer to the open question goes: to the server, or to the local
// script when false. AwaitChoice sets it with each question.
bool g_bUISelIntelActiveWithServer = false;
// The same for a talk, kept apart because a talk has its own kind of answer.
bool g_bUISpeakActiveWithServer = false;
// The number of answers of the last question or reward; an input counts as 1.
int g_bUISelLastSelCount = 0;
static const FreshAtStart l_fresh(g_bUISelIntelActiveWithServer, g_bUISpeakActiveWithServer, g_bUISelLastSelCount);

using Action = PLAYER_SCRIPTACTION_SYNC;
using namespace std::string_view_literals;

static constexpr size_t kLongestLine = 255, kLongestTitle = 63;
static constexpr size_t kWord = sizeof(int32_t);

// --- Reading the data ----------------------------------------------------------------------------------------------------

static std::string Text(std::string_view bytes, size_t longest) {
    // The cut counts bytes, not characters, and comes after the cut at the first zero byte. The
    // result is a copy, so it does not depend on the message.
    return std::string(UpToZero(bytes).substr(0, longest));
}

// What stands before the first mark and what follows it; without one, all and nothing.
static std::pair<std::string_view, std::string_view> SplitAt(std::string_view text, char mark) {
    const size_t at = text.find(mark);
    if (at == text.npos) return {text, {}};
    return {text.substr(0, at), text.substr(at + 1)};
}

// The bytes must hold one.
template <class Value>
static Value AtEnd(std::string_view bytes) {
    Value value;
    // Copied byte by byte, since the value may follow a text of any length and so lie at an
    // unaligned address.
    std::memcpy(&value, bytes.data() + bytes.size() - sizeof value, sizeof value);
    return value;
}

static std::string NumberedText(int id) { return Text(g_GetStringRes(id), Action::kLongestData); }

// The text of an action, given or numbered, behind which the data have `trailer` more bytes. None when they are too short.
static std::optional<std::string> TextOf(const Action& action, size_t trailer = 0) {
    const std::string_view data = action.data;
    // A numbered text needs 4 bytes for its number besides the trailer, so with a trailer of 4 the
    // data must have 8. Callers rely on this check before they read the trailer with AtEnd.
    if (data.size() < (action.stringId ? kWord : 0) + trailer) return {};
    // The view is cut to the first 4 bytes, so its end is the number at the front of the data.
    if (action.stringId) return NumberedText(AtEnd<int32_t>(data.substr(0, kWord)));
    // The trailer is kept out of the text, which ends earlier at a zero byte.
    return Text(data, data.size() - trailer);
}

// --- Questions -----------------------------------------------------------------------------------------------------------

int CountScriptAnswers(std::string_view text) {
    const auto separates = [](char byte) { return byte == '|' || byte == '\0'; };
    int count = 0;
    // Counts the places where a separator is followed by something else. The question at the front
    // is not counted, as the loop starts behind its first byte: "Q|a||b" gives 2, for a and b.
    // ReadAnswers would stop at the gap and return only a.
    for (size_t i = 1; i < text.size(); i++) count += separates(text[i - 1]) && !separates(text[i]);
    return std::min(count, ScriptDialog::kMostAnswers);
}

// An empty answer ends the list.
static std::vector<std::string> ReadAnswers(std::string_view list, char separator, size_t most) {
    // When zero bytes separate the answers, a cut at the first one would lose all but the first
    // answer.
    if (separator != '\0') list = UpToZero(list);
    std::vector<std::string> answers;
    while (answers.size() < most) {
        const auto [answer, rest] = SplitAt(list, separator);
        // This also ends a list without a closing separator: SplitAt returns nothing as the rest
        // of the last answer, and the next round finds it empty.
        if (answer.empty()) break;
        answers.push_back(Text(answer, kLongestLine));
        list = rest;
    }
    return answers;
}

static std::optional<KUiQuestionAndAnswer> ReadQuestion(const Action& action) {
    const std::string_view data = action.data;
    // Numbered: the data are the number and then the answers. A bar right behind the number says
    // that bars separate them and is dropped; otherwise zero bytes do. The count is taken as sent,
    // so 0 means no answers.
    if (action.stringId) {
        const auto question = TextOf(action);
        if (!question) return {};
        const auto list = data.substr(kWord);
        const bool barred = list.starts_with('|');
        return {{TEncodeText(*question), ReadAnswers(list.substr(barred), barred ? '|' : '\0', action.count)}};
    }
    // One bar anywhere makes bars the separator for the question as well. Without one, the
    // question ends at the first zero byte.
    const char separator = data.find('|') != data.npos ? '|' : '\0';
    const auto [question, list] = SplitAt(data, separator);
    // Here a count of 0 means that none was sent, and the answers are counted in the data.
    const size_t count = action.count ? action.count : CountScriptAnswers(data);
    return {{TEncodeText(UpToZero(question)), ReadAnswers(list, separator, count)}};
}

static std::optional<KUiNpcSpr> Portrait(int npc) {
    constexpr int kPortraitColumn = 3;
    if (!IsNpcIndex(npc)) return {};
    // The character holds a template row of its own, which RowOf turns into the row of the
    // settings table.
    const int row = KNpcTemplate::RowOf(Npc[npc].m_nTemplateRow);
    auto path = NpcResSprite(g_NpcSetting.GetString(row, "NpcResType"), kPortraitColumn);
    if (!path) return {};
    return KUiNpcSpr{.path = std::move(*path)};
}

// Notes what the answer will need: who gets it, and how many answers there are. RunAnswer refuses
// an index at or above that number.
static void AwaitChoice(KPlayer& player, const Action& action, size_t answers) {
    g_bUISelIntelActiveWithServer = action.toServer;
    g_bUISelLastSelCount = player.m_Dialog.answerCount = static_cast<int>(answers);
}

static void ShowQuestion(KPlayer& player, const Action& action) {
    auto dialog = ReadQuestion(action);
    if (!dialog) return;
    // Counted before the plain answer is added. A local dialog without answers thus has the count
    // 0, and RunAnswer refuses the plain answer's index 0.
    AwaitChoice(player, action, dialog->answers.size());
    if (dialog->answers.empty()) dialog->answers = {Tcvn3(Texts::kPlainAnswer)};  // it only closes the window
    // Before the dialog is moved into the change below, which leaves nothing to show the
    // assistant.
    g_pAssistant->NotifySelectDialog(*dialog);

    const auto portrait = Portrait(player.m_nLastSelectedNpc);
    CoreDataChanged(CoreDataChangedId::NpcDialog{std::move(*dialog), portrait, portrait ? action.toServer : 0});
}

static void ShowTaskReward(KPlayer& player, const Action& action) {
    const auto reward = ZqTaskReward::Parse(action.data, action.stringId);
    if (!reward) return;
    AwaitChoice(player, action, reward->choices.size());
    // Here 0 is a valid number of a text and a negative one means that the text came along, unlike
    // the stringId of an action, where 0 means none.
    const std::string question = reward->stringId >= 0 ? NumberedText(reward->stringId) : reward->text;
    CoreDataChanged(CoreDataChangedId::NpcDialog{
        .dialog = {TEncodeText(question), {reward->choices.begin(), reward->choices.end()}},
        .kind = CoreDataChangedId::NpcDialog::kTaskReward});
}

// --- Talks, messages and news --------------------------------------------------------------------------------------------

static void ShowTalk(const Action& action) {
    // The count is the most pages that are shown, so 0 shows nothing.
    if (action.count == 0) return;
    std::vector<KUiInformationParam> pages;
    for (const std::string& page : split_str(UpToZero(action.data), "|")) {
        if (pages.size() == action.count) break;
        // In a numbered talk each piece is the number of a text in digits. "12|15" with a count of
        // 2 gives texts 12 and 15 as two pages; with a count of 1 only the first.
        pages.push_back({TEncodeText(action.stringId ? NumberedText(g_Atoi(page)) : page)});
    }
    // Only the last page asks for the confirmation, so it closes the talk as a whole.
    pages.back().needsConfirm = action.parameter == 1;
    g_bUISpeakActiveWithServer = action.toServer;
    CoreDataChanged(CoreDataChangedId::TalkDialog{std::move(pages)});
}

static void ShowTextWithValue(const Action& action) {
    // The value stands in the last 4 bytes, and a given text has one more byte before it. For
    // "abc" the data are 3 + 1 + 4 = 8 bytes, of which 5 are the trailer. A numbered text has only
    // its number and the value.
    const auto text = TextOf(action, action.stringId ? kWord : 1 + kWord);
    if (text) CoreDataChanged(CoreDataChangedId::MessageWithValue{*text, AtEnd<int32_t>(action.data)});
}

static void ShowScriptMessage(const Action& action) {
    const auto text = TextOf(action);
    // Cut a second time, because TextOf allows a text as long as the data.
    if (text) ShowSystemMessage(Text(*text, kLongestLine));
}

static void ShowNews(const Action& action) {
    // The count of a news action is its kind, and the kind says what follows the text: a number, a
    // full time or nothing.
    const size_t trailer = action.count == Action::kCountedNews ? kWord
                           : action.count == Action::kTimedNews ? sizeof(_SYSTEMTIME)
                                                                : 0;
    // The same trailer is read again below, so data too short for it must end here.
    const auto text = TextOf(action, trailer);
    if (!text) return;
    const KNewsMessage news{.text = FilterTextColor(TEncodeText(*text))};

    using namespace CoreDataChangedId;
    switch (action.count) {
        case Action::kPlainNews: return CoreDataChanged(FlyNewsA{news});
        case Action::kSecondBarNews: return CoreDataChanged(FlyNewsB{news});
        case Action::kTimedNews: return CoreDataChanged(FlyNewsA{news, AtEnd<_SYSTEMTIME>(action.data)});
        case Action::kCountedNews:
            // The number travels in the seconds of an otherwise empty time, so both kinds of news
            // use the same change.
            return CoreDataChanged(
                FlyNewsA{news, _SYSTEMTIME{.second = static_cast<uint16_t>(AtEnd<int32_t>(action.data))}});
    }
}

// --- Inputs and the give dialog ------------------------------------------------------------------------------------------

static int LowerBound(const Action& action) { return action.boundWord ? action.alternateBound : action.stringId; }

// The title is always in the data here: stringId is not the number of a text but the lower bound,
// unless boundWord is set and alternateBound takes its place. The parameter is the upper bound.
static void AskNumber(const Action& action) {
    g_bUISelLastSelCount = 1;
    CoreDataChanged(CoreDataChangedId::NumberInput{.title = Text(action.data, kLongestTitle),
                                                   .mode = action.boundWord != 0,
                                                   .minimum = LowerBound(action),
                                                   .maximum = action.parameter});
}

static void AskText(const Action& action) {
    // The title and the text that the field starts with: "Name|Guest" asks for Name and offers
    // Guest. Without a bar the field starts empty.
    const auto [title, defaultText] = SplitAt(UpToZero(action.data), '|');
    g_bUISelLastSelCount = 1;
    CoreDataChanged(CoreDataChangedId::TextInput{.title = Text(title, kLongestTitle),
                                                 .mode = action.boundWord != 0,
                                                 .defaultText = Text(defaultText, kLongestTitle),
                                                 .minLength = static_cast<uint8_t>(LowerBound(action)),
                                                 .maxLength = static_cast<uint8_t>(action.parameter)});
}

// The data are a small 32-bit number and the title, or the prompt and, behind a zero byte, the title.
static void OpenGive(const Action& action) {
    const std::string_view data = action.data;
    // A number below 256 has zeros in its bytes 1 to 3, which a prompt of ordinary length does
    // not. The bytes 5, 0, 0, 0 and "Box" give the title Box and no prompt. The size is asked
    // first, so that at least one byte of title follows the number.
    const bool numbered = data.size() > kWord && data.substr(1, 3) == "\0\0\0"sv;
    auto [prompt, title] = numbered ? std::pair(""sv, data.substr(kWord)) : SplitAt(data, '\0');
    // Without a title of its own the dialog shows the prompt in both places.
    if (UpToZero(title).empty()) title = prompt;

    // The count of the dialog itself is one byte and is held within 0 to 255, while the parameter
    // goes along whole: 300 gives 255 and 300.
    CoreDataChanged(
        CoreDataChangedId::GiveOpen{.give = {.prompt = Text(prompt, kLongestLine),
                                             .title = Text(title, kLongestTitle),
                                             .count = static_cast<uint8_t>(std::clamp(action.parameter, 0, UINT8_MAX)),
                                             .confirmFunction = "__linux_giveitemui_ok",
                                             .cancelFunction = "__linux_giveitemui_cancel",
                                             .parameter = action.parameter},
                                    .count = action.parameter});
}

// --- The action ----------------------------------------------------------------------------------------------------------

static void RunScript(KPlayer& player, const Action& action) {
    constexpr size_t kLongestCall = 999;
    // Only the first slash divides: "a/b/c" runs OnCall of script a with the argument "b/c". The
    // path itself can therefore hold no slash.
    const auto [path, argument] = SplitAt(UpToZero(action.data).substr(0, kLongestCall), '/');
    player.ExecuteScriptC(path, "OnCall", argument);
}

static void Show(KPlayer& player, const Action& action) {
    using enum Action::Form;
    // These two forms need no data and must stand before the check for empty data. The forms below
    // all read theirs.
    if (action.form == CreateTong) return player.m_Tong.OpenCreateInterface();
    if (action.form == Compound) return CoreDataChanged(CoreDataChangedId::CompoundOpen{action.parameter});
    if (action.data.empty()) return;
    switch (action.form) {
        case Question: return ShowQuestion(player, action);
        case TaskReward: return ShowTaskReward(player, action);
        case Talk: return ShowTalk(action);
        case TextWithValue: return ShowTextWithValue(action);
        case SystemMessage: return ShowScriptMessage(action);
        case News: return ShowNews(action);
        case NumberInput: return AskNumber(action);
        case TextInput: return AskText(action);
        case Give: return OpenGive(action);
        default: return;
    }
}

void KPlayer::DoScriptAction(const Action& action) {
    // An action whose answer belongs to the server is not carried out on this way; OnScriptAction
    // itself takes both sorts.
    if (action.toServer) return;
    const bool isDialog = action.form == Action::Form::Question || action.form == Action::Form::Talk;
    // RunAnswer later looks up the function of the chosen answer in the script that is noted here,
    // so it must be set before the dialog opens.
    if (isDialog && Character() && !m_Dialog.runningScript.empty())
        Character()->m_InfoStrings[NpcInfo::CurrentScript] = m_Dialog.runningScript;
    OnScriptAction(action);
}

void KPlayer::OnScriptAction(const Action& whole) {
    if (!g_pGameWorld->Exists()) return;
    // A copy, because the data are cut to the longest length allowed. The minimum makes sure that
    // resize only shortens and never pads with zeros.
    Action action = whole;
    action.data.resize(std::min(action.data.size(), Action::kLongestData));
    if (action.kind == Action::Kind::RunScript) RunScript(*this, action);
    if (action.kind == Action::Kind::Interface) Show(*this, action);
}

// --- The answer ----------------------------------------------------------------------------------------------------------

static void SendAnswer(const PLAYER_SELECTUI_COMMAND& command, UIInfo info, uint32_t playerId) {
    constexpr size_t kTextField = 32;
    ClientMessage message(ClientMessageId::PlayerSelectUI);
    // The player id is filled in for inputs only; for a chosen answer or a talk the caller passes
    // 0.
    message.i32(command.answer).i32(0).u32(playerId).i32(0);
    message.u8(static_cast<uint8_t>(info)).text(command.text, kTextField).Send();
}

static void RunAnswer(KPlayer& player, int index) {
    ScriptDialog& dialog = player.m_Dialog;
    // A negative index closes the dialog: with the count at 0, no later answer is accepted until a
    // new question sets it.
    if (index < 0) dialog.answerCount = 0;
    // The second limit keeps the index within the array of answers, even if the count noted for
    // the question is larger.
    if (index < 0 || index >= std::min(dialog.answerCount, ScriptDialog::kMostAnswers) || !player.Character()) return;

    // Copies: the function may open the next dialog.
    const ScriptDialog::Answer answer = dialog.answers[index];
    const std::string script(player.Character()->GetstrInfo(NpcInfo::CurrentScript).value_or(""));
    // An answer without a function, or a character without a current script, ends the dialog with
    // no call.
    if (!answer.function.empty() && !script.empty())
        player.ClientExeItemScript(script, answer.function, index, 0, answer.argument);
}

void KPlayer::OnSelectFromUI(const PLAYER_SELECTUI_COMMAND& command, UIInfo info) {
    // Inputs go to the server whatever the two flags say, since neither input sets them.
    if (info == UIInfo::NumberInput || info == UIInfo::StringInput) return SendAnswer(command, info, m_dwPlayerId);
    if (info != UIInfo::SelectAnswer && info != UIInfo::TalkContinue) return;
    // Each kind of answer looks at the flag of its own kind of window, so a talk does not change
    // where the answer to a question goes.
    if (info == UIInfo::SelectAnswer ? g_bUISelIntelActiveWithServer : g_bUISpeakActiveWithServer)
        SendAnswer(command, info, 0);
    else
        RunAnswer(*this, command.answer);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KPlayer::ProcessPlayerSelectFromUI(PacketReader message) {
    const int index = message.at(1).i32();
    // Runs the local answer without a look at the flags. A message that is too short does nothing.
    if (message.ok()) RunAnswer(*this, index);
}
