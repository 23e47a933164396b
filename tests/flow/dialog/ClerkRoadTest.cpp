/*
 * Leads the player through the clerk's dialogs, from the quest log over pages, handing in and
 * reward to typed answers, and then floods the client with malformed dialogs. Ask stands for a
 * whole approach: Address walks up and waits for the question, Choose picks an answer. Items put
 * into the give dialog are locked in the bag, and the tests check that the locks go with the
 * dialog, whether it is confirmed or cancelled.
 */
#include "engine/widget/ListView.h"
#include "sample/server/game/Dialogs.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/storage/StorageRoad.h"

#include <random>

using namespace sample::ItemId;
using engine::Vec2;
using sample::MapId::Village;
using enum WorldWindowTag;

namespace {

// The values are the positions of the answers in the clerk's list and make up the node names,
// kPages being answer_0 and kNews answer_6. The order must follow the list.
enum Answer { kPages, kNumber, kText, kHandIn, kReward, kBattle, kNews };
constexpr Vec2 kAnywhere{520, 290};

class ClerkRoad : public StorageRoad {
protected:
    static bool IsOpen(WorldWindowTag tag) { return g_GameWorld->windows().IsOpen(tag); }
    static bool IsAnythingLocked() {
        return std::ranges::any_of(Items().Items(), [](const ItemListSlot& slot) { return slot.lock != 0; });
    }
    // The slot holds an index into the global item table, where 0 means that there is none; the
    // kind must be in the bag.
    static uint32_t IdInBag(sample::ItemKind kind) { return Item[InBag(kind).item].m_ID; }
    // A missing node counts as not reading the words, so this can be polled before the dialog has
    // opened.
    bool Reads(std::string_view node, std::string_view words) const {
        return stage.find(node) && stage.textOf(node).find(words) != words.npos;
    }

    void Address() {
        TalkTo("clerk", {});
        ASSERT_TRUE(Until([&] { return Reads("question", "sổ sách"); }, 5s));
    }

    /// Scrolls to it, where it is out of view.
    void Choose(Answer answer) {
        const engine::Rect list = stage.find("answers")->worldBounds();
        const engine::Node& cell = *stage.find("answer_" + std::to_string(answer));
        if (!list.contains(cell.worldBounds().center())) {
            // One drag of 60, a little beside the middle, then time for the list to come to rest.
            // The bounds are read again for the tap because the cell has moved.
            stage.drag(list.center() + Vec2{50, -30}, list.center() + Vec2{50, 30});
            Pass(2s);
        }
        Tap(cell.worldBounds().center());
        Pass(0.5s);
    }

    void Ask(Answer answer) {
        Address();
        Choose(answer);
    }

    void OpenQuest() {
        Tap("task");
        for (const int row : {0, 1}) Tap(static_cast<engine::ListView*>(stage.find("quests"))->row(row));
    }

    bool LogTells(std::string_view words) {
        // Leaves the log closed again, so the caller must have no need of it; the lines are read
        // before the closing tap.
        OpenQuest();
        const bool tells = std::ranges::any_of(stage.findAll("quest line"), [&](const engine::Node* line) {
            return line->shownText().find(words) != words.npos;
        });
        Tap("close");
        return tells;
    }

    /// The bag stays when the give dialog goes.
    void EndGive(const std::string& button) {
        Tap(button);
        Settle();
        EXPECT_FALSE(IsOpen(Give) || IsAnythingLocked());
        Tap("close");
    }
};

/// Its texts name pictures that there are not, which is no complaint here.
class DamagedDialogRoad : public ClerkRoad {
    void TearDown() override { ExpectPlayable(); }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(As, ClerkRoad, testing::Values(0, 1), PlayRoad::SexName);
INSTANTIATE_TEST_SUITE_P(As, DamagedDialogRoad, testing::Values(0), PlayRoad::SexName);

TEST_P(ClerkRoad, ThePlayerDoesHisQuestFromTheLogToTheReward) {
    const uint32_t mask = server.GiveItem(character, Mask);  // its tooltip is so wide that it reaches over the bag
    OpenQuest();
    SavePicture("quest-log");
    // The tap goes to the parent of the text, and the player then has to walk to the clerk by
    // himself.
    Tap(stage.findAll("quest line").back()->parent());
    Tap("close");
    EXPECT_TRUE(Until([&] { return IsWithin(Here(), server.PlaceOf(Village, "clerk"), 120); }));

    Ask(kPages);
    EXPECT_TRUE(Reads("page", "vào sổ.\nCó tên")) << stage.textOf("page");
    SavePicture("talk-page");
    for (const std::string_view words : {"Việc cũng không khó", "Nộp xong"}) {
        Tap(kAnywhere);
        EXPECT_TRUE(Reads("page", words)) << words;
    }
    Tap(kAnywhere);
    Settle();
    EXPECT_TRUE(LogTells("Hãy nộp Thư tay"));
    const uint32_t letter = IdInBag(Letter);

    Ask(kHandIn);
    EXPECT_TRUE(Reads("give prompt", "Chạm vào Thư tay trong hành trang")) << stage.textOf("give prompt");
    Press(Inventory, letter, "Đặt vào");
    EXPECT_TRUE(IsAnythingLocked());
    // The first attempt is cancelled: the letter must come back unlocked, so that the second can
    // hand it in.
    EndGive("btn_cancel_small");
    EXPECT_TRUE(Items().SearchID(letter));

    Ask(kHandIn);
    for (const uint32_t item : {mask, letter}) Press(Inventory, item, "Đặt vào");
    SavePicture("give");
    // The mask now has a node of the same name in the bag and in the give dialog, so the search
    // starts from the dialog's own frame.
    Tap(dynamic_cast<GameWindow&>(*g_GameWorld->windows().Find(Give))
            .frame()
            .child("item_" + std::to_string(mask))
            ->worldBounds()
            .center());
    SavePicture("give-tooltip");
    Tap("Tháo ra");
    EXPECT_EQ(stage.findAll("item_" + std::to_string(mask)).size(), 1u) << "in the bag alone";
    EndGive("btn_confirm_small");
    // Only what was still in the dialog at the confirmation is taken: the letter goes, the mask
    // that was removed stays.
    EXPECT_TRUE(Items().SearchID(mask) && !Items().SearchID(letter));
    EXPECT_TRUE(LogTells("lĩnh thưởng"));

    // Counted after the letter has gone, so that the reward alone accounts for the one item more.
    const int items = Items().GetItemCount();
    Ask(kReward);
    SavePicture("reward");
    Tap(Tcvn3("Nhẫn"));
    Settle();
    EXPECT_EQ(Items().GetItemCount(), items + 1);
    EXPECT_TRUE(InBag(Ring).item);
    EXPECT_TRUE(LogTells("Đã hoàn thành"));
    PutAt(Village, "arrival");  // beside the clerk a tap on the ground would meet the rider
}

TEST_P(ClerkRoad, HeRepeatsWhatIsTypedAndTheGuidesScriptRunsAfterwards) {
    Address();
    SavePicture("clerk");
    const Vec2 start = stage.find("answer_2")->worldBounds().center();
    stage.drag(start, start + Vec2{0, 30});
    Pass(1s);
    ASSERT_TRUE(IsOpen(NpcDialog)) << "a scroll chooses nothing";
    EXPECT_GT(stage.find("answer_2")->worldBounds().center().y, start.y + 10);
    Choose(kBattle);
    Tap("guide");
    Pass(1.5s);
    EXPECT_EQ(stage.findAll("fighter").size(), 10u);
    Tap("close");

    // The number is the largest that fits a signed 32-bit integer; it must come back unchanged.
    for (const auto& [answer, typed] : {std::pair{kNumber, "2147483647"}, {kText, "Đường xa vạn dặm"}}) {
        Ask(answer);
        Type("input", typed);
        SavePicture("input-" + std::to_string(answer));
        Tap("btn_confirm_small");
        EXPECT_TRUE(Until([&] { return Reads("page", typed); }, 2s)) << typed;
        Tap(kAnywhere);
    }

    Ask(kNews);
    EXPECT_EQ(stage.findAll("news").size(), 2u);

    TalkTo("guide", {0, 2});
    EXPECT_TRUE(Reads("question", "Đồng Cỏ ở ngay ngoài làng"));
    Tap(stage.find("answer_1")->worldBounds().center());
}

TEST_P(DamagedDialogRoad, LeavesThePlayerFreeToGoOn) {
    using practice::ScriptHead;
    // Separators, tags that are cut off or lack a partner, single bytes of longer codes and an
    // overlong word. The zero byte is built as a string of length 1, because a literal would end
    // before it and give an empty piece.
    const std::string pieces[] = {
        "|",    "| |",      "/",           std::string(1, '\0'), "(:", ")",  "<c=",      "<color=red>",
        ">",    "<enter>",  "<pic=65535>", "<link=a>",           "%s", "\r", "..\\..\\", "12",
        "\x02", "\x07\xFF", "\xB1\xED",    std::string(300, 'w')};
    // The fixed seed gives the same sequence in each run, so a failure can be repeated.
    std::mt19937 random(7);
    std::map<WorldWindowTag, int> opened;
    for (int round = 0; round < 240; round++) {
        const auto text = [&] {
            std::string bytes;
            // The count runs down to 0 inclusive, so a text has one to six pieces; a 2 gives
            // three.
            for (int count = random() % 6; count >= 0; count--) bytes += pieces[random() % std::size(pieces)];
            return bytes;
        };
        const uint8_t form =
            std::array{ScriptHead::Pages, ScriptHead::HandIn, ScriptHead::Reward, ScriptHead::Question}[round % 4];
        const std::string data = text() + "|" + text() + "|" + text() + "|" + text();
        // The form changes with period 4, the random count comes with period 3, the string number
        // with 11 and the false length with 7. Without common factors, these meet in ever
        // different mixes over the rounds.
        auto action = ScriptAction(ScriptHead{.form = form,
                                              .count = uint8_t(round % 3 ? 1 : random()),
                                              .isStringId = round % 11 == 0,
                                              .parameter = int32_t(random())},
                                   data);
        if (round % 7 == 0) action.Put<int32_t>(12, random());  // a length that is not the data's
        server.Do(character, [&](practice::Realm&, practice::Player& player) { player.Send(action); });
        Pass(0.15s);
        // Whatever a message has opened is counted and closed before the next one. An open talk
        // dialog is tapped first, so that turning a damaged page is tried too.
        for (const WorldWindowTag tag : {TalkDialog, Give, NpcDialog, StringInput, Inventory}) {
            opened[tag] += IsOpen(tag);
            if (tag == TalkDialog && IsOpen(tag)) Tap(kAnywhere);
            g_GameWorld->windows().PressClose(tag);
        }
    }
    // Were the client to reject nearly all messages, the loop would pass without testing much.
    // Each of the four forms is sent 60 times, and more than 20 openings are required of each
    // window.
    for (const WorldWindowTag tag : {TalkDialog, Give, NpcDialog}) EXPECT_GT(opened[tag], 20) << int(tag);
}
