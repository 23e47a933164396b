#include "base/text/Literals.h"
#include "core/player/ScriptDialog.h"
#include "core/ports/MarketPort.h"
#include "core/records/DialogRecords.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/TeamOperationKind.h"
#include "tests/core/FriendlyServer.h"
#include "tests/game/GameRig.h"
#include "ui/common/ScriptText.h"
#include "ui/dialog/KuiDialog.h"
#include "ui/social/KuiTalkDialog1VN.h"

#include <gtest/gtest.h>

using namespace engine;
using enum NotifyMessageKind;

namespace {

class Dialogs : public testing::Test, public GameRig {
protected:
    Dialogs()
        : GameRig([](GameFolder& files) {
              AddPicture(files, "ui/textbg.png", 150, 32);
              PackWriter pack;
              pack.Add(Gbk("\\spr\\ui3\\npc对话条\\对话条2.spr"), TestSprite{360, 120}.Bytes());
              files.OpenPacks({pack.Finish()});
          }) {
        EnterWorld();
    }

    void Ask(int answers, int autoClose = 0) {
        g_bUISelLastSelCount = answers;
        g_bUISelIntelActiveWithServer = true;
        stage.show(KuiDialog::create({EncodedText("Well?"), std::vector<std::string>(answers, "Yes")}, nullptr,
                                     autoClose, [this] { closed++; }));
    }
    void Request(const NotifyMessage& request) {
        stage.show(KuiTalkDialog1VN::createVN(request, "Yes", "No", [this] { closed++; }));
    }
    Vec2 MiddleOf(std::string_view name) const { return stage.find(name)->worldBounds().center(); }

    int closed = 0;
};

struct Wager : MarketPort {
    WagerInvitation CurrentInvitation() const override { return invitation; }
    bool AnswerInvitation(WagerInvitation::Answer answer) override {
        told = int(answer);
        return sends;
    }

    WagerInvitation invitation;
    bool sends = true;
    int told = 0;
};

}  // namespace

TEST_F(Dialogs, AScrollChoosesNothingAndATapAnswers) {
    Ask(7);
    Tap(MiddleOf("answer_3"));
    EXPECT_EQ(closed, 1);
    const auto byTap = std::exchange(sent, {});
    ASSERT_EQ(byTap.size(), 1u);

    Ask(7);
    const Vec2 start = MiddleOf("answer_3");
    stage.drag(start, start + Vec2{0, 30});
    Frames(60);
    EXPECT_GT(MiddleOf("answer_3").y, start.y + 10);
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(sent.empty());
    g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{3});
    EXPECT_EQ(sent, byTap);
}

TEST_F(Dialogs, ADoubleTapOrTheCountdownClosesWithoutAnAnswer) {
    Ask(2, 1);
    Frames(40);
    Tap({5, 5});
    Step(6);
    Tap({5, 5});
    EXPECT_EQ(closed, 0);
    Forget();
    Tap({5, 5});
    EXPECT_EQ(closed, 1);

    Ask(2, 2);
    Frames(34);
    EXPECT_EQ(closed, 1);
    Frames(2);
    EXPECT_EQ(closed, 2);
    EXPECT_TRUE(sent.empty());
}

TEST_F(Dialogs, ARowIsAsHighAsItsLongestAnswer) {
    std::string answer;
    for (int word = 0; word < 30; word++) answer += "answer ";
    stage.show(KuiDialog::create({EncodedText("Well?"), {"Yes", answer, "No"}}, nullptr, 0, {}));
    const Node& cell = *stage.find("answer_1");
    EXPECT_GE(cell.contentSize().height, cell.children()[0]->contentSize().height);
    EXPECT_EQ(stage.find("answer_0")->contentSize(), cell.contentSize());
    EXPECT_LT(stage.find("answer_2")->worldBounds().top(), cell.worldBounds().bottom());
}

TEST_F(Dialogs, NoTagIsSeenInQuestionAndAnswers) {
    const std::string text = "a<color=red>b</c>c";
    Node* const dialog = KuiDialog::create({TEncodeText(text), {text}}, nullptr, 0, {});
    stage.show(dialog);
    EXPECT_EQ(stage.textOf("question"), "abc");
    EXPECT_EQ(stage.textOf("answer_0"), "abc");
}

TEST(ScriptText, IsUtf8WithTagsInNormalForm) {
    const std::string red = "<c=red>";
    const std::pair<std::string, std::string> rows[] = {
        {Tcvn3("Được, được thôi"), "Được, được thôi"},
        {Tcvn3("Đổi Xu"), "Đổi Xu"},
        {Gbk("结束对话"), "结束对话"},
        {Gbk("结") + red + Gbk("束"), "结<c=red>束<c>"},
        {"Tiền <color=red>Ừ</c>", "Tiền <c=red>Ừ<c>"},
        {"<color=red>this<pic=2>sword<color> now<color>", "<c=red>this<c>(:3)<c=red>sword<c> now"},
        {"image[0,3]:\\spr\\npc\\a.spr", "(:3|\\spr\\npc\\a.spr)"},  // "\n" is no line end there
    };
    for (const auto& [script, text] : rows) {
        EXPECT_EQ(ScriptText(script), text);
        EXPECT_EQ(ScriptText(TEncodeText(script)), text);
    }
}

TEST_F(Dialogs, EachRequestGetsItsOwnAnswer) {
    const FriendlyServer server(folder);
    const std::string name(40, 'n');
    for (const bool accept : {true, false}) {
        const std::pair<NotifyMessageKind, std::function<void()>> cases[] = {
            {TeamInvite,
             [&] {
                 g_pCoreShell->TeamOperation(TeamOperationKind::AnswerInvite{7, accept});
             }},
            {TradeInvite,
             [&] {
                 g_pCoreShell->OperationRequest(OperationKind::ReplyTradeInvite{7, accept});
             }},
            {FriendApply,
             [&] {
                 g_pCoreShell->OperationRequest(OperationKind::FriendReply{name.substr(0, 31), accept});
             }},
        };
        for (const auto& [kind, answer] : cases) {
            answer();
            const auto expected = std::exchange(sent, {});
            ASSERT_EQ(expected.size(), 1u);
            Request({"Well?", kind, 7, name});
            Tap(MiddleOf(accept ? "agree" : "refuse"));
            EXPECT_EQ(std::exchange(sent, {}), expected) << int(kind);
            EXPECT_EQ(std::exchange(closed, 0), 1);
        }
    }
}

TEST_F(Dialogs, AWagerStaysOpenUntilItsAnswerIsSent) {
    using enum WagerInvitation::Phase;
    auto& wager = Plug<Wager>(g_pMarket);
    const struct {
        uint32_t id;
        WagerInvitation::Phase phase;
        std::string_view button;
        bool sends;
        int told, closed;
    } cases[] = {{7, Invited, "agree", true, 2, 1},   {7, Invited, "refuse", true, 3, 1},
                 {7, Invited, "agree", false, 2, 0},  {7, Inviting, "agree", true, 9, 1},
                 {7, Inviting, "refuse", true, 0, 1}, {8, Invited, "agree", true, 0, 1}};
    for (const auto& c : cases) {
        wager.invitation = {.id = c.id, .phase = c.phase};
        wager.sends = c.sends;
        Request({"Well?", Ott, 7});
        Tap(MiddleOf(c.button));
        EXPECT_EQ(std::exchange(wager.told, 0), c.told);
        EXPECT_EQ(std::exchange(closed, 0), c.closed);
    }
}
