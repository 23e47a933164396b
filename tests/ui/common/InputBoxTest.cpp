/*
 * Drives the input boxes as a player would: a test opens a box, puts text in its field, taps a
 * button and runs frames. What comes of it shows in the message boxes the game world records, in
 * the bytes in `sent`, and in `results`, which the box's callback fills. Open empties `results`,
 * and the table tests take the other two with std::exchange, so each case sees only its own
 * outcome.
 */
#include "base/text/Literals.h"
#include "core/player/ScriptDialog.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Menu.h"
#include "game/KClientCallback.h"
#include "game/windows/WindowRegistry.h"
#include "tests/game/GameRig.h"
#include "ui/WindowPorts.h"
#include "ui/common/Captions.h"
#include "ui/common/KuigetStringVN.h"

#include <gtest/gtest.h>

using namespace engine;
using enum InputMode;

namespace {

constexpr int kNumber = InputRequest::kNumber, kText = InputRequest::kText;
constexpr std::string_view kLength = "G_GET_STRING_INVALID_MIN", kNoNumber = "Input_Invalid_Number",
                           kBlanks = "G_GET_STRING_INVALID_STRING";
const std::string kConfirm = "btn_confirm_small", kCancel = "btn_cancel_small";

class InputBox : public testing::Test, public GameRig {
protected:
    InputBox()
        : GameRig([](GameFolder& files) {
              for (const std::string& name : {kConfirm, kCancel})
                  files.AddLoose("ui/task/" + name + ".spr", TestSprite{}.Bytes());
          }) {}

    template <class Box = KuigetStringInUI>
    Box& Open(const InputRequest& request) {
        results.clear();
        Box* const box = Box::create(request, [this](const auto& result) { results.push_back(result); });
        stage.show(box);
        return *box;
    }
    /// Past the field's own filter and limit.
    void Confirm(std::string_view text) {
        auto& field = static_cast<EditBox&>(*stage.find("input"));
        // The limit has to go before the text comes in, or "1234567890" could be cut to a maximum
        // of 9 and never meet the check on confirming.
        field.setMaxLength(0);
        field.setText(text);
        stage.tap(kConfirm);
        Frames();
    }
    // Gets the expected bytes by sending the request for real, and leaves `sent` empty again for
    // the box under test.
    template <class Request>
    std::vector<Bytes> MessagesOf(const Request& request) {
        Forget();
        g_pCoreShell->OperationRequest(request);
        EXPECT_EQ(sent.size(), 1u);
        return std::exchange(sent, {});
    }

    std::vector<std::optional<std::string>> results;
};

}  // namespace

TEST_F(InputBox, RefusesAndStaysOpen) {
    auto& game = Plug<RecordingGameWorld>(g_pGameWorld);
    // An empty refusal means the text is accepted. AnswerNumber drops its range for 0 to 0 and for
    // 9 to 5, so "101" passes; AskNumber lets 101 past a maximum of 100. 4294967297 is 2^32 + 1
    // and would wrap to a valid 1. Lengths count the server's bytes: "ở" is one, below the minimum
    // of 2, though it takes three in UTF-8.
    const struct {
        InputMode mode;
        int kind, least, most;
        std::string_view text, refusal;
        bool allowsBlanks = false;
    } cases[] = {
        {AnswerNumber, kNumber, 1, 100, "0", kNoNumber},
        {AnswerNumber, kNumber, 1, 100, "101", kNoNumber},
        {AnswerNumber, kNumber, 1, 100, "100", ""},
        {AnswerNumber, kNumber, 0, 0, "101", ""},
        {AnswerNumber, kNumber, 9, 5, "101", ""},
        {AskNumber, kNumber, 1, 100, "101", ""},
        {AskNumber, kNumber, 1, 100, "", kLength},
        {AskNumber, kNumber, 1, 100, "-1", kNoNumber},
        {AskNumber, kNumber, 1, 100, "004294967297", kNoNumber},
        {AnswerString, kText, 1, 3, "ở ơ", ""},  // three bytes for the server
        {AskString, kText, 2, 3, "ở", kLength},
        {Script, kText, 1, 32, "a b", kBlanks},
        {Local, kText, 1, 32, "a b", kBlanks},
        {Local, kText, 1, 32, "a b", "", true},
        {Local, kText, 1, 32, "   ", kLength, true},
        {Local, kNumber, 1, 9, "1234567890", kLength},
        {Local, kNumber, 1, 9, "12a", kNoNumber},
        {Local, 0, 1, 9, "1 a", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        Open({.minimum = c.least, .maximum = c.most, .kind = c.kind, .mode = c.mode}).allowInnerBlanks = c.allowsBlanks;
        Confirm(c.text);
        const bool refused = !c.refusal.empty();
        // The bool is the vector's count: one message if refused, none otherwise.
        EXPECT_EQ(std::exchange(game.boxes, {}), std::vector<std::string>(refused, KeyText(c.refusal)));
        EXPECT_EQ(results.size(), refused ? 0u : 1u);
        EXPECT_EQ(stage.find("input") != nullptr, refused);
    }
}

TEST_F(InputBox, EachModeAnswersTheServerInItsOwnWay) {
    using namespace OperationKind;
    // The table below already sends requests while it is built, so the world is entered first.
    EnterWorld();
    g_bUISelLastSelCount = 1;
    const struct {
        InputMode mode;
        int kind;
        std::string_view text;
        std::vector<Bytes> messages;
    } cases[] = {
        {AskNumber, kNumber, "42", MessagesOf(AskNumberReply{42})},
        {AnswerNumber, kNumber, "7", MessagesOf(AnswerNumberInput{7})},
        {AskString, kText, "Vân Phong", MessagesOf(AskStringReply{Tcvn3("Vân Phong")})},
        {AnswerString, kText, "Vân", MessagesOf(AnswerStringInput{Tcvn3("Vân")})},
        {AskString, 0, "a", {}},
        {Script, kText, "a", {}},
    };
    for (const auto& c : cases) {
        Open({.minimum = 1, .maximum = 32, .kind = c.kind, .mode = c.mode});
        Confirm(c.text);
        EXPECT_EQ(std::exchange(sent, {}), c.messages) << c.text;
        // One entry without a value: the owner hears that the box is done, but gets no text in
        // these modes.
        EXPECT_EQ(results, std::vector<std::optional<std::string>>(1));
    }
}

TEST_F(InputBox, AWindowGetsWhatWasTypedOnce) {
    const InputRequest request{.title = Tcvn3("Số lượng"), .minimum = 1, .maximum = 4, .kind = kNumber, .mode = Local};
    Open<KuigetStringVN>(request);
    EXPECT_EQ(stage.textOf("title"), "Số lượng");
    // The references keep both buttons alive after the box has closed, so that they can be
    // activated once more.
    const Ref<MenuItem> confirm = static_cast<MenuItem*>(stage.find(kConfirm)),
                        cancel = static_cast<MenuItem*>(stage.find(kCancel));
    stage.tap("input");
    // The filter drops the x, the first digit replaces the minimum that stood in the field, and
    // the limit of 4 cuts off the 6.
    stage.type("x23456");
    stage.tap(kConfirm);
    // Taken before the frames run, while the button still leads up to its box; the late
    // activations then meet a living box that must not answer twice.
    const Ref<Node> box = confirm->parent()->parent()->parent();
    Frames();
    confirm->activate();
    cancel->activate();
    EXPECT_EQ(results, (std::vector<std::optional<std::string>>{"2345"})) << "in place of the 1 that stood there";

    Open<KuigetStringVN>({.minimum = 1, .maximum = 3, .kind = kText, .mode = Local}).convertToTcvn3 = true;
    Confirm("Vân");
    EXPECT_EQ(results, (std::vector<std::optional<std::string>>{Tcvn3("Vân")}));
}

TEST_F(InputBox, TheServersQuestionIsModalUntilCancelled) {
    FillDialogPort();
    KgameWorldVN& world = Play();
    // Counted before the question arrives, so that anything the cancelled box leaves behind shows
    // in the comparison below.
    const size_t objects = stage.objects();
    g_ClientCallback.CoreDataChanged(
        CoreDataChangedId::TextInput{.title = "Name", .mode = 1, .defaultText = Tcvn3("Vân")});
    EXPECT_EQ(stage.textOf("input"), "Vân");
    EXPECT_EQ(stage.whoGets({700, 200}), world.windows().Find(WorldWindowTag::StringInput));
    stage.tap(kCancel);
    Frames(2);
    EXPECT_FALSE(world.windows().IsOpen(WorldWindowTag::StringInput));
    EXPECT_EQ(stage.objects(), objects);
    EXPECT_TRUE(Wire(130).empty());
}
