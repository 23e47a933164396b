/*
 * Feeds script actions into a client and checks which questions, talks, news and windows come out,
 * and where the player's answers go. Record and ServersAction build the two message layouts, Shown
 * turns the raised changes into plain texts and clears them, and Request sends in an answer. A
 * dialog from the server is answered by message, while one opened by a client script calls back
 * into that script. The later tests leave the messages out and run Lua builders or the player's
 * script calls directly. Table rows share one rig, so what a row leaves behind reaches the next.
 */
#include "base/script/ScriptSet.h"
#include "base/text/EncodedText.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/ZqTaskReward.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "tests/base/Damage.h"
#include "tests/core/script/ScriptRig.h"
#include "tests/net/MessageBytes.h"

using namespace CoreDataChangedId;
using namespace std::string_literals;
using Texts = std::vector<std::string>;

namespace {

// The defaults describe a question (form 0) with plain text and no id, so a row names only what it
// is about. The same field changes its meaning with the form: parameter is a confirm switch for
// talks and an upper bound for inputs.
struct Action {
    int kind = 0, form = 0, count = 0, stringId = 0, toServer = 1, boundWord = 0, parameter = 0, alternateBound = 0;
    std::string data;
};

// In the client's layout.
practice::Message Record(const Action& action) {
    // The text starts at 1224 whatever its length, so the message grows only by data.size(). The
    // length is stored separately at 20, which lets a test overwrite it afterwards with a false
    // one.
    practice::Message record({116}, 1224 + action.data.size());
    // The five small fields take one byte each, from 3 to 7, so a value above 255 would lose its
    // upper bits here.
    for (size_t at = 3; const int byte : {action.kind, action.form, action.count, action.stringId, action.toServer})
        record.Put<uint8_t>(at++, byte);
    record.Put(8, action.boundWord).Put(12, action.parameter).Put(16, action.alternateBound);
    return record.Put<int>(20, action.data.size()).Text(1224, action.data);
}

// In the server's.
practice::Message ServersAction(int form, int count, const std::string& data) {
    // Form, count and the byte at 7 stand where Record has them, but the length moves from 20 to
    // 12 and the text from 1224 to 16.
    practice::Message message({99}, 16 + data.size());
    return message.Put<uint8_t>(4, form)
        .Put<uint8_t>(5, count)
        .Put<uint8_t>(7, 1)
        .Put<int>(12, data.size())
        .Text(16, data);
}

// The id 17 as four bytes, low byte first; the s suffix keeps the zeros, at which a plain literal
// would end. The second text is the answer shown when a question arrives without a usable one.
const std::string kId17 = "\x11\0\0\0"s, kPlainAnswer = "Ta bi\xD5t r\xE5i";

// What the one change that was raised shows: a question and its answers, or the pages of a talk.
Texts Shown(CoreRig& rig) {
    Texts texts;
    for (const auto& [dialog, portrait, kind] : rig.Changes<NpcDialog>()) {
        texts.emplace_back(dialog.question.bytes());
        texts.insert(texts.end(), dialog.answers.begin(), dialog.answers.end());
    }
    // Questions are gathered before talks, so a talk raised ahead of a question still comes after
    // it in the list.
    for (const auto& talk : rig.Changes<TalkDialog>())
        for (const auto& page : talk.pages)
            texts.push_back(std::string(page.text.bytes()) + (page.needsConfirm ? " (confirm)" : ""));
    // Without this the next call would return the same dialogs again.
    rig.Forget();
    return texts;
}

void AddScript(CoreRig& rig, const std::string& name, const std::string& code) {
    rig.folder.AddLoose(g_SlashPath(name), code);
    // An ASSERT leaves only this helper. After a failed load the calling test is marked as failed
    // but runs on.
    ASSERT_TRUE(LoadScript(name));
}

template <class Kind>
void Request(const Kind& kind) {
    g_pCoreShell->OperationRequest(kind);
}

}  // namespace

TEST(ScriptAction, QuestionsAndTalks) {
    ScriptRig rig;
    // The order of the rows matters: those at the end show nothing and expect the 3 that the last
    // accepted question left.
    const struct {
        Action action;
        // Answers stop at the count or at the first empty one, so Q|a||b gives only a, while a
        // count of 0 sets no limit. An answer keeps 255 letters and a question 2055. After 3000
        // letters of question the bar lies beyond the cut, so the answer is lost and the plain one
        // is shown.
        Texts shown;
        // The number of answers really offered, not the count asked for: asking for 5 with two
        // present gives 2, and falling back on kPlainAnswer gives 0.
        int choices;
    } rows[] = {
        {{.count = 3, .data = "Q|a|b|c|d|e"}, {"Q", "a", "b", "c"}, 3},
        {{.count = 5, .data = "Q|a|b"}, {"Q", "a", "b"}, 2},
        {{.count = 0, .data = "<color=red>Q|a|b|"}, {"\x02\xFF\0\0Q"s, "a", "b"}, 2},
        {{.count = 3, .data = "Q|a||b"}, {"Q", "a"}, 1},
        {{.count = 2, .data = "Q\0a\0b\0"s}, {"Q", "a", "b"}, 2},
        {{.count = 2, .data = "Q\0"s}, {"Q", kPlainAnswer}, 0},
        {{.count = 1, .data = "Q|" + std::string(300, 'a')}, {"Q", std::string(255, 'a')}, 1},
        {{.count = 1, .data = std::string(3000, 'Q') + "|a"}, {std::string(2055, 'Q'), kPlainAnswer}, 0},
        {{.count = 2, .stringId = 1, .data = kId17 + "|a|b"}, {"seventeen", "a", "b"}, 2},
        {{.count = 2, .stringId = 1, .data = kId17 + "a|b\0c"s}, {"seventeen", "a|b", "c"}, 2},
        {{.form = 250, .data = "Take| |a|1| |b| |c"}, {"Take", "a|1", "b", "c"}, 3},
        {{.form = 250, .stringId = 1, .data = "12|a|b|c"}, {"twelve", "a", "b", "c"}, 3},
        // These leave the count of choices alone.
        {{.form = 2, .count = 2, .parameter = 1, .data = "one|two|three"}, {"one", "two (confirm)"}, 3},
        {{.form = 2, .count = 5, .stringId = 1, .data = "12|17"}, {"twelve", "seventeen"}, 3},
        {{.form = 2, .count = 0, .data = "one"}, {}, 3},
        {{.count = 1, .stringId = 1, .data = "\x11"}, {}, 3},
        {{.form = 250, .data = "Take|a|b"}, {}, 3},
        {{.kind = 2, .data = "Q|a"}, {}, 3},
        {{.count = 1}, {}, 3},
    };
    for (const auto& r : rows) {
        // With stringId set, a question begins with the four bytes of its id. A bar right after
        // them makes bars the separators; without it zeros separate, so a|b stays one answer. Form
        // 250 writes its id in digits, and separating by "| |" lets a choice hold a bar itself, as
        // in a|1.
        rig.ReceiveRecords(Record(r.action));
        EXPECT_EQ(Shown(rig), r.shown) << r.action.data;
        EXPECT_EQ(g_bUISelLastSelCount, r.choices) << r.action.data;
    }

    // The first row was shown above, so only the missing scene can keep it from being shown now.
    rig.scene.exists = false;
    rig.ReceiveRecords(Record(rows[0].action));
    EXPECT_EQ(Shown(rig), Texts{});
}

TEST(ScriptAction, AQuestionShowsWhoAsksAndIsToldToTheAssistant) {
    struct Assistant : AssistantPort {
        Texts questions;
        void NotifySelectDialog(const KUiQuestionAndAnswer& dialog) override {
            questions.emplace_back(dialog.question.bytes());
        }
    };
    // The tables go into the folder while the rig is being built. The portrait's path is joined
    // from the Folder cell of the first and the Face cell of the second.
    ScriptRig rig([](GameFolder& folder) {
        folder.AddLoose("settings/npcres/npcreskind.txt", "Name\tKind\tFolder\nelder\t0\tspr\\elder\n");
        folder.AddLoose("settings/npcres/npcnormalres.txt", "Name\tStand\tFace\nelder\tstand.spr\tface.spr\n");
    });
    const auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    // Row 0 is expected to have no portrait. Row 1 comes twice, the second time after the table of
    // faces was emptied, and must still have its face.
    for (const int row : {0, 1, 1}) {
        ClientPlayer().m_nLastSelectedNpc = rig.Meet({.id = 20001u + row, .row = row});
        rig.ReceiveRecords(Record({.data = "Q|a"}));
        if (row == 1) rig.folder.AddLoose("settings/npcres/npcnormalres.txt", "");  // it is not read again
    }
    // Form 250 raises a dialog of kind -13 without a portrait, though an npc with a face is still
    // selected. The assistant does not hear of it, which is why it ends up with four questions
    // from five dialogs.
    rig.ReceiveRecords(Record({.form = 250, .data = "Take|a|b|c"}));
    // The player keeps the index of the removed npc, and the newcomer has the same row and so the
    // same face. Showing it would give the question to someone who was not selected.
    NpcSet.Remove(ClientPlayer().m_nLastSelectedNpc);
    rig.Meet({.id = 30001, .row = 1});  // takes its place
    rig.ReceiveRecords(Record({.data = "Q|a"}));

    const auto dialogs = rig.Changes<NpcDialog>();
    // Three questions from the loop, the one of form 250 and the last. The test stops here on
    // another number, since the indexes below would run past the end.
    ASSERT_EQ(dialogs.size(), 5u);
    EXPECT_FALSE(dialogs[4].portrait);
    EXPECT_EQ(std::pair(dialogs[0].portrait.has_value(), dialogs[0].kind), std::pair(false, 0));
    EXPECT_EQ(std::pair(dialogs[2].portrait.value().path, dialogs[2].kind), std::pair("\\spr\\elder\\face.spr"s, 1));
    EXPECT_EQ(std::pair(dialogs[3].portrait.has_value(), dialogs[3].kind), std::pair(false, -13));
    EXPECT_EQ(assistant.questions, Texts(4, "Q"));
}

TEST(ScriptAction, MessagesNewsAndWindows) {
    ScriptRig rig;
    // Nothing is cleared between the records, so the change numbers below follow the order of this
    // list.
    for (const Action& action : std::initializer_list<Action>{
             {.form = 4, .data = std::string(300, 'm')},
             {.form = 5, .count = 1, .data = "<color=red>News\x70\x11\x01\0"s},
             {.form = 5, .count = 100, .stringId = 1, .data = kId17},
             {.form = 3, .data = "Gold\0\x07\0\0\0"s},
             {.form = 7},
             {.form = 15, .parameter = 2},
             // Too short, or of no known kind.
             {.form = 5, .count = 2, .data = "fifteen bytes.."},
             {.form = 5, .count = 3, .data = "News"},
             {.form = 3, .data = "four"},
             {.form = 6, .data = "music"},
             {.form = 19, .data = "x"},
         })
        rig.ReceiveRecords(Record(action));

    // One number for each of the first six records; the last five raise nothing.
    ASSERT_EQ(rig.ChangeNumbers(), (std::vector{32, 33, 66, 49, 57, 58}));
    const KSystemMessage message = rig.Changes<SystemMessage>()[0].message;
    EXPECT_EQ(std::tuple(message.text.bytes(), message.head), std::tuple(std::string(255, 'm'), MessageHead::System));
    // The time follows the text without a separator: the last four bytes are 0x00011170, which is
    // 70000, and what stands before them is the text. Its color tag leaves no bytes in the news.
    EXPECT_EQ(rig.Changes<FlyNewsA>()[0].message.text.bytes(), "News");
    // The seconds are kept in sixteen bits, so 70000 arrives as 4464.
    EXPECT_EQ(rig.Changes<FlyNewsA>()[0].time.value().second, 70000 % 65536);
    EXPECT_EQ(rig.Changes<FlyNewsB>()[0].message.text.bytes(), "seventeen");
    EXPECT_EQ(rig.Changes<MessageWithValue>()[0].text, "Gold");
    // The value stands behind the zero that ends the text, low byte first.
    EXPECT_EQ(rig.Changes<MessageWithValue>()[0].value, 7);
    EXPECT_EQ(rig.Changes<CompoundOpen>()[0].kind, 2);
}

TEST(ScriptAction, TheGiveDialogFindsItsTwoTexts) {
    // A zero byte divides prompt and title. An empty title is filled from the prompt, and 300
    // letters without a zero serve as both, cut to 255 and to 63.
    const struct {
        std::string data, prompt, title;
    } rows[] = {
        {kId17 + "Title", "", "Title"},
        {"Prompt\0Title"s, "Prompt", "Title"},
        {"Prompt\0\0"s, "Prompt", "Prompt"},
        {std::string(300, 'p'), std::string(255, 'p'), std::string(63, 'p')},
    };
    ScriptRig rig;
    for (const auto& r : rows) {
        rig.ReceiveRecords(Record({.form = 13, .parameter = 300, .data = r.data}));
        // The changes pile up over the rows, so the newest one belongs to this row.
        const auto [give, count] = rig.Changes<GiveOpen>().back();
        // Only the dialog's own count is held to 255; the parameter and the count beside the
        // dialog keep the full 300.
        EXPECT_EQ(std::tie(give.prompt, give.title, give.count, give.parameter, count),
                  std::tuple(r.prompt, r.title, 255, 300, 300));
    }
}

TEST(ScriptAction, InputsAreAnsweredOnlyOnceAsked) {
    ScriptRig rig;
    // No input or menu is open yet, so both requests have to be dropped without a message.
    Request(OperationKind::AnswerNumberInput{5});
    Request(OperationKind::SelectMenuOption{0});
    EXPECT_TRUE(rig.sent.empty());

    // For a number the byte that elsewhere marks an id is the lower bound, here 2, and the 7 in
    // alternateBound does not show up.
    rig.ReceiveRecords(Record({.form = 10, .stringId = 2, .parameter = 99, .alternateBound = 7, .data = "How many"}));
    // For a text alternateBound is the least length, 3, and the 5 in boundWord does not show up.
    // What follows the bar is the default text.
    rig.ReceiveRecords(Record({.form = 11, .boundWord = 5, .parameter = 20, .alternateBound = 3, .data = "Name|Ann"}));
    const NumberInput number = rig.Changes<NumberInput>().at(0);
    EXPECT_EQ(std::tie(number.title, number.mode, number.minimum, number.maximum), std::tuple("How many", 0, 2, 99));
    const TextInput text = rig.Changes<TextInput>().at(0);
    EXPECT_EQ(std::tie(text.title, text.mode, text.defaultText, text.minLength, text.maxLength),
              std::tuple("Name", 1, "Ann", 3, 20));

    // Four different bytes make their order visible in the messages: 0D 0C 0B 0A, low byte first.
    ClientPlayer().m_dwPlayerId = 0x0A0B0C0D;
    Request(OperationKind::AnswerNumberInput{-42});
    Request(OperationKind::AnswerStringInput{std::string(40, 'a'), 1});
    // Both messages are 50 bytes long and name the form that asked, 0A or 0B, just before a text
    // field of 32 bytes. The number travels as the text -42 with 29 zeros behind it; of forty
    // letters 31 are kept, so that a zero still ends the field.
    EXPECT_EQ(rig.sent, (std::vector{MessageBytes("60 00*8 0D 0C 0B 0A 00*4 0A '-42' 00*29"),
                                     MessageBytes("60 01 00*7 0D 0C 0B 0A 00*4 0B 61*31 00")}));
}

TEST(ScriptAction, EachDialogIsAnsweredToWhoOpenedIt) {
    ScriptRig rig;
    // OnCall asks, OnYes replies with a talk, and ending the talk runs OnEnd, so a 5 in task 1
    // proves that the whole chain ran. The # hands gold to OnYes behind the answer's index and a
    // zero, which makes the talk read 10gold.
    AddScript(rig, "\\script\\quest.lua", R"(
        function OnCall(text) Say(text, 2, 'No', 'Yes/#OnYes(gold)') end
        function OnYes(answer, zero, reward) Talk(1, 'OnEnd', answer .. zero .. reward) end
        function OnEnd() SetTask(1, 5) end)");

    rig.Receive(ServersAction(0, 2, "Server\0a\0b\0"s));
    EXPECT_EQ(Shown(rig), (Texts{"Server", "a", "b"}));
    // Answers count from 0, so this is the second one, b, and it goes out as 01 after 5F. Ending
    // the talk sends the same kind of message with zeros.
    Request(OperationKind::SelectMenuOption{1});
    rig.Receive(ServersAction(2, 1, "Bye"));
    Request(OperationKind::TalkDialogAdvance{});
    EXPECT_EQ(rig.wire, (std::vector{MessageBytes("5F 01 00*15"), MessageBytes("5F 00*16")}));
    rig.Forget();

    // The data is cut at the first slash only: the path, found in spite of its capitals, and then
    // Help/me, which OnCall gets as its text.
    rig.ReceiveRecords(Record({.kind = 1, .data = "\\Script\\Quest.lua/Help/me"}));
    // The two answers are 0 and 1, so 2 and 16 are out of range. They must not close the dialog
    // either, or choosing 1 next would have no effect.
    for (const int beyond : {2, 16}) Request(OperationKind::SelectMenuOption{beyond});
    Request(OperationKind::SelectMenuOption{1});
    Request(OperationKind::TalkDialogAdvance{});
    EXPECT_TRUE(rig.sent.empty());
    EXPECT_EQ(Shown(rig), (Texts{"Help/me", "No", "Yes", "10gold (confirm)"}));
    EXPECT_EQ(ClientPlayer().m_Task.GetSaveVal(1), 5);

    // A trap's script is run by its id, and hears its answers too.
    AddScript(rig, "\\script\\trap.lua",
              "function main() Talk(1, 'OnEnd', 'Ouch') end function OnEnd() SetTask(1, 6) end");
    ClientPlayer().ExecuteScriptD(g_FileName2Id("\\script\\trap.lua"), "main");
    Request(OperationKind::TalkDialogAdvance{});
    EXPECT_EQ(ClientPlayer().m_Task.GetSaveVal(1), 6);

    // A negative answer closes the dialog for good.
    ClientPlayer().m_Task.SetSaveVal(1, 0);
    // FF*4 is the answer -1. Task 1 was set to 0 before, because OnEnd would write 6 into it and
    // so betray that it had run.
    ClientPlayer().ProcessPlayerSelectFromUI(PacketReader(MessageBytes("60 FF*4")));
    Request(OperationKind::TalkDialogAdvance{});
    EXPECT_EQ(ClientPlayer().m_Task.GetSaveVal(1), 0);
}

TEST(ScriptAction, DamagedActionsDoNoHarm) {
    ScriptRig rig;
    // Whatever is printed meanwhile is dropped, not checked.
    testing::internal::CaptureStdout();
    for (const int form : {0, 2, 3, 4, 5, 10, 11, 13, 250}) {
        for (const int count : {1, 2, 255}) {
            // count & 1 switches the id on for 1 and 255 and off for 2, so each form meets its
            // data both with and without an id.
            const std::string head{0, char(form), char(count), char(count & 1), 0};
            WithDamagedCopies(head + kId17 + "|a|b\0c|<color=red>"s, [&](const std::string& bytes) {
                // The damage can also shorten the head. A copy with fewer than five bytes cannot
                // fill the fields of a record and is left out.
                if (bytes.size() < head.size()) return;
                rig.ReceiveRecords(
                    Record({bytes[0], bytes[1], bytes[2], bytes[3], bytes[4], 0, 0, 0, bytes.substr(5)}));
                // Answers with 0, 1 or 254 whatever the record may have opened, so the stored
                // answers are tried as well. The loop has no expectations of its own; it has to
                // get through.
                Request(OperationKind::SelectMenuOption{count - 1});
            });
        }
    }
    testing::internal::GetCapturedStdout();

    rig.Forget();
    // Neither -1 nor the largest int is the true length of these three bytes. Between them the two
    // records show the question once.
    rig.ReceiveRecords(Record({.data = "Q|a"}).Put(20, -1));
    rig.ReceiveRecords(Record({.data = "Q|a"}).Put(20, INT32_MAX));
    EXPECT_EQ(Shown(rig), (Texts{"Q", "a"}));
}

TEST(ZqTaskReward, OnlyAMessageWithThreeChoicesIsTaken) {
    // A row without a stringId expects the message to be refused. A plain text that is accepted
    // has the id -1.
    const struct {
        std::string data;
        bool hasStringId;
        std::optional<int> stringId;
    } rows[] = {
        {"M|a|b|c\0|d"s, false, -1},
        {"12| |a| |b| |c", true, 12},
        {kId17 + "| |a| |b| |c", true, 17},
        {kId17 + "|a|b|c", true, 17},
        {kId17 + "a|b|c", true, 17},
        {"|a|b|c", false},
        {"M\0|a|b|c"s, false},
        {"M|a||c", false},
        {"M|a|b|c|d", false},
        {"M|a|b|" + std::string(256, 'c'), false},
        {"\xFF\xFF\xFF\xFF|a|b|c", true},
        {"1|", true},
    };
    // An id is given in digits or as four bytes, and the four bytes need no bar after them. A zero
    // ends the text, so the d behind one is no fourth choice. Four bytes of FF would be the id -1,
    // which already stands for a plain text, and are refused.
    for (const auto& r : rows) {
        const auto dialog = ZqTaskReward::Parse(r.data, r.hasStringId);
        EXPECT_EQ(dialog ? std::optional(dialog->stringId) : std::nullopt, r.stringId) << r.data;
        // A refused message has no choices to compare, so it passes here.
        EXPECT_TRUE(!dialog || dialog->choices == (std::array{"a"s, "b"s, "c"s})) << r.data;
    }
}

TEST(ScriptDialogs, Builders) {
    // Calls in one row are shown together, so a call that must show nothing can stand beside one
    // that does.
    const struct {
        std::string code;
        Texts shown;
    } rows[] = {
        {"Say('Q', 5, '007', 'B/f')", {"Q", "007", "B"}},
        {"Say('17', 0)", {"seventeen", kPlainAnswer}},
        {"Say(17, 1, {'A', 'B'})", {"seventeen", "A"}},
        {"Say('Q', 1, strrep('a', 70) .. '/f')", {"Q", std::string(64, 'a')}},
        {"Say(strrep('Q', 2052), 2, 'A', 'B')", {std::string(2052, 'Q'), "A"}},
        {"Say('Q', 1) Say('Q') Say(nil, 0) Say('Q', '1|2', 'A')", {}},
        {"SayNew('Q', '2|7|9', 'A', 'B', 'C') Describe('Q', 'two', 'A')", {"Q", "A", "B"}},
        {"CreateTaskSay({17, 'A', 'B'}) CreateTaskSay({})", {"17", "A", "B"}},
        {"CreateSprSay({'x', 'Q', 'A'}) CreateSprSay({'x'})", {"Q", "A"}},
        {"CreateNewSayEx(17, {'A', {}, 'C'}) CreateNewSayEx('Q', 'A')", {"seventeen", "A", "C"}},
        {"Talk(5, 'OnEnd', 'one', 'two')", {"one", "two (confirm)"}},
        {"Talk(2, '', 12.5, 17, 12)", {"twelve", "seventeen"}},
        {"Talk(3, nil, 'one', strrep('x', 2051), 'three') Talk(0, 'f', 'one') Talk(1, 'f')", {"one"}},
    };
    ScriptRig rig;
    // A question or page given as a number is looked up as a text id, also when written '17' or
    // 12.5, but CreateTaskSay keeps its 17 as it is. The part of an answer after the slash is not
    // shown. Question and answers share one limit: after 2052 letters A still fits and B is
    // dropped.
    for (const auto& r : rows) {
        // Wrong arguments raise no Lua error, so only Shown can tell that such a call did nothing.
        EXPECT_EQ(rig.Run(r.code), "");
        EXPECT_EQ(Shown(rig), r.shown) << r.code;
    }
    // Both calls have more than sixteen answers to offer: Say asks for 20, and CreateTaskSay has
    // 24 left after taking the first entry as its question.
    rig.Run("t = {} for i = 1, 25 do t[i] = 'A' end Say('Q', 20, unpack(t)) CreateTaskSay(t)");
    EXPECT_EQ(Shown(rig).size(), 2u * (1 + 16));
}

TEST(ScriptDialogs, AnAnswerNamesItsFunction) {
    const struct {
        std::string answer, function, argument;
    } rows[] = {
        {"OK", "main", ""},
        {"Leave/OnLeave(1)", "OnLeave(1)", ""},
        {"Yes/lost#On(1)Yes(2", "OnYes", "12"},
        {"#1/", "", ""},
        {"A/" + std::string(40, 'f'), std::string(31, 'f'), ""},
    };
    ScriptRig rig;
    // Without a slash the function is main. Without a # the rest is the name, brackets included.
    // After a # the pieces outside the brackets join to the function and those inside to the
    // argument, so On(1)Yes(2 gives OnYes and 12. A name keeps 31 letters.
    for (const auto& r : rows) {
        rig.Run("Say('Q', 1, '" + r.answer + "')");
        const auto& [function, argument] = ClientPlayer().m_Dialog.answers[0];
        EXPECT_EQ(std::tie(function, argument), std::tie(r.function, r.argument)) << r.answer;
    }
}

TEST(ScriptDialogs, News) {
    ScriptRig rig;
    rig.Run(R"(long = strrep('n', 3000)
               AddGlobalNews(long) AddSysNews(long) Msg2Player(12) AddGlobalCountNews(long, -3) AddLocalCountNews(17, 4)
               AddGlobalTimeNews(long, 2030, 5, 6, 7, 8) PutMessage(12)
               AddLocalNews() AddGlobalCountNews('x') AddLocalTimeNews('x', 1, 2, 3, 4) PlayMusic('x'))");
    const auto news = rig.Changes<FlyNewsA>();
    Texts texts;
    for (const auto& each : news) texts.emplace_back(each.message.text.bytes());
    const auto n = [](size_t length) { return std::string(length, 'n'); };
    // Each builder cuts the 3000 letters at a length of its own. Msg2Player is the third news
    // here, while PutMessage goes to the system messages. The calls of the script's last line add
    // nothing.
    ASSERT_EQ(texts, (Texts{n(128), n(2055), "twelve", n(256), "seventeen", n(64)}));
    EXPECT_FALSE(news[0].time);
    // A count of -3 is raised to 1. The plus signs turn the small time fields into int for the
    // comparison.
    EXPECT_EQ(std::pair(+news[3].time.value().second, +news[4].time.value().second), std::pair(1, 4));
    const _SYSTEMTIME time = news[5].time.value();
    EXPECT_EQ(std::tie(time.year, time.month, time.day, time.hour, time.minute), std::tuple(2030, 5, 6, 7, 8));
    EXPECT_EQ(rig.SystemMessages(), Texts{"twelve"});
}

TEST(PlayerScripts, ArgumentsAndResults) {
    ScriptRig rig;
    const std::string path = "\\script\\a.lua";
    // Note puts a space after each argument it gets, so the text in string task 1 also shows empty
    // arguments and how many there were.
    AddScript(rig, path, R"(
        function Note(...) local all = '' for i = 1, arg.n do all = all .. arg[i] .. ' ' end SetStringTask(1, all) end
        function Who() return PlayerIndex * 100 + PlayerId + SubWorld end
        function Echo(number, zero, text) if text ~= '' then return text end return number end)");
    KPlayer& player = ClientPlayer();
    const auto noted = [&] { return rig.Run("return GetStringTask(1)"); };

    EXPECT_TRUE(player.ExecuteScriptC(path, "Note", "t", "d", {1, 2, 3, 4, 5}));
    EXPECT_EQ(noted(), "'t d 1 2 3 4 5 '");
    // Called without any values, the function still receives a single 0.
    EXPECT_TRUE(player.ExecuteScriptD(g_FileName2Id(path), "Note"));
    EXPECT_EQ(noted(), "'0 '");
    EXPECT_TRUE(player.ExecuteScriptA(path, "Note", 7, "t", false));
    EXPECT_EQ(noted(), "'7 t '");
    // The empty second text keeps its place, seen as a double space, and a 0 follows the nine
    // numbers.
    EXPECT_EQ(player.ExeItemScriptA(path, "Note", "t", "", {1, 2, 3, 4, 5, 6, 7, 8, 9}), 1);
    EXPECT_EQ(noted(), "'t  1 2 3 4 5 6 7 8 9 0 '");

    player.m_dwPlayerId = 7;
    // PlayerIndex 1 times 100, plus the id 7 set above, plus SubWorld 0.
    EXPECT_EQ(player.ExeNoBackScript(path, "Who", {}), 107);
    EXPECT_EQ(player.ClientExeItemScript(path, "Echo", 0, 0, "12"), 12);
    // Results left on the Lua stack would pile up over 200 calls. The dump below then finds only
    // the string pushed by hand.
    for (int call = 0; call < 200; call++) ASSERT_EQ(player.ClientExeItemScript(path, "Echo", call, 0, ""), call);

    lua_pushstring(rig.script.State(), "left\b");
    testing::internal::CaptureStdout();
    KPlayer::myPrintLuaStackA(rig.script.State());
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "stack depth 1\n1: string left\\x08\n");
}

TEST(PlayerScripts, MissingAndFailingScripts) {
    ScriptRig rig;
    // Replacing _ALERT keeps Lua from printing the error that Fail raises.
    AddScript(rig, "\\script\\a.lua", "_ALERT = function() end function Fail() error('no') end function Work() end");
    KPlayer& player = ClientPlayer();
    // Being a reference, it shows the present mark at each check below.
    const uint32_t& mark = Npc[rig.own].m_dwRunningScript;

    EXPECT_TRUE(player.ExecuteScriptC("\\script\\a.lua", "Work"));
    EXPECT_EQ(mark, g_FileName2Id("\\script\\a.lua"));
    EXPECT_FALSE(player.ExecuteScriptC("\\script\\a.lua", "Fail"));
    EXPECT_EQ(mark, 0u);
    EXPECT_EQ(player.ClientExeItemScript("\\script\\a.lua", "Fail", 0, 0, ""), 0);
    EXPECT_TRUE(rig.changes.empty());

    testing::internal::CaptureStdout();
    // The control byte in the name must come out as the visible text \x07.
    EXPECT_FALSE(player.ExecuteScriptC("\\b.lua", "Work\a"));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "-------Script error,[\\b.lua][Work\\x07]!-------- \n");
    EXPECT_EQ(player.ExeItemScriptA("\\b.lua", "Work", "", "", {}), 0);
    EXPECT_EQ(player.ClientExeItemScript("\\b.lua", "Work", 0, 0, ""), 0);
    EXPECT_TRUE(rig.SystemMessages().at(0).ends_with(":\\b.lua--"));

    // The two names differ only in the leading backslash, yet they are separate scripts. For a
    // missing script ClientExeItemScript falls back on the first and gets 3, ExeItemScriptA on the
    // second and gets 4; before they were added both calls gave 0.
    AddScript(rig, "script\\item\\noscript.lua", "function Work() return 3 end");
    AddScript(rig, "\\script\\item\\noscript.lua", "function Work() return 4 end");
    EXPECT_EQ(player.ClientExeItemScript("\\b.lua", "Work", 0, 0, ""), 3);
    EXPECT_EQ(player.ExeItemScriptA("\\b.lua", "Work", "", "", {}), 4);
    // The mark holds the script that was asked for, not the one that ran in its place.
    EXPECT_EQ(mark, g_FileName2Id("\\b.lua"));
}
