/*
 * Takes the foundry through its seven types of request and through three kinds of trouble. Prepare
 * gets the materials from the smith, opens the page and mode of the type and puts the new items
 * in; TapAction then sends the request and Says waits for the words of the result. The bag is read
 * on the server, while the locks are read from the client's own item list. Prepare has to come
 * first, since it recognises the materials by their place at the end of the bag.
 */
#include "core/send/Foundry.h"
#include "sample/server/game/Foundry.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/storage/StorageRoad.h"

using enum WorldWindowTag;
using practice::Conduct;

namespace {

class FoundryRoad : public StorageRoad {
protected:
    void TearDown() override {
        PutAt(sample::MapId::Village, "arrival");  // beside the smith, the tap of the last walk would hit the grocer
        StorageRoad::TearDown();
    }

    // Copied inside the call, so the list stays as it was while the bag changes.
    std::vector<practice::OwnedItem> Owned() {
        std::vector<practice::OwnedItem> items;
        server.Do(character, [&](practice::Realm&, practice::Player& player) { items = player.bag.Items(); });
        return items;
    }

    /// Asks the smith for the materials of a type of request, and puts them into the foundry.
    void Prepare(int type) {
        constexpr const char* kPages[] = {"Compound", "Compound", "Compound", "Distill", "Forge", "Enchase", "Atlas"};
        constexpr const char* kModes[] = {"Label_Refined_Blue_GemStone", "Label_LevelUp_Blue_GemStone",
                                          "Label_LevelUp_Attribute_Ore"};
        const size_t before = Owned().size();
        if (type < 3)
            TalkTo("smith", {1, type});
        else
            TalkTo("smith", {2, type - 3});
        TalkTo("smith", {0});
        Tap(kPages[type]);
        if (type == 0) SavePicture("foundry-modes");
        if (type < 3) {
            Tap(kModes[type]);
            Dismiss();
        }
        const auto items = Owned();
        // New items are taken to be at the end, so all after the first `before` are the materials.
        // The copy has a name because the span only points into it.
        for (const practice::OwnedItem& item : std::span(items).subspan(before)) Press(Inventory, item.id, "Đặt vào");
    }

    void TapAction() { Tap(stage.find("action")->worldBounds().center()); }  // it is off before the finger lifts
    bool Says(std::string_view text, engine::Seconds within = 2s) {
        return Until([&] { return stage.shows(text); }, within);
    }
    void Dismiss() { Tap(engine::Vec2{560, 560}); }
    static bool IsAnyLocked() { return std::ranges::any_of(Items().Items(), &ItemListSlot::lock); }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(As, FoundryRoad, testing::Values(0, 1), PlayRoad::SexName);

TEST_P(FoundryRoad, EveryPageAndModeYieldsItsProduct) {
    for (int type = 0; type < 7; type++) {
        SCOPED_TRACE(type);
        const size_t before = Owned().size();
        // A fatal failure inside Prepare would end Prepare alone; the macro ends the test as well.
        ASSERT_NO_FATAL_FAILURE(Prepare(type));
        TapAction();
        Pass(0.1s);
        SavePicture("foundry-" + std::to_string(type));
        ASSERT_TRUE(Says("Thao tac thanh cong."));
        Dismiss();
        Settle();
        // Counted from before the materials came: they must be used up, and the product alone is
        // added.
        ASSERT_EQ(Owned().size(), before + 1);
        server.Do(character, [&](practice::Realm& realm, practice::Player& player) {
            EXPECT_TRUE(player.bag.Items().back().goods == ProductOf(realm, type));
        });
        Tap("closebtn");
    }
    SavePicture("foundry-smith");
}

using FoundryTrouble = FoundryRoad;
// The alias gives these tests a suite name of their own, so they run for the value 0 only.
INSTANTIATE_TEST_SUITE_P(As, FoundryTrouble, testing::Values(0), PlayRoad::SexName);

TEST_P(FoundryTrouble, ARefusalALateAnswerAndSilenceLeaveNothingLocked) {
    constexpr int kForge = 4;
    ASSERT_NO_FATAL_FAILURE(Prepare(kForge));
    // Counted with the materials in the bag, because a refusal must leave them there.
    const size_t owned = Owned().size();
    server.Do([](practice::Realm& realm) { SetNextFoundryCode(realm, 2); });
    TapAction();
    EXPECT_TRUE(Says("Khong du tien."));
    EXPECT_TRUE(!IsAnyLocked() && Owned().size() == owned);
    Dismiss();
    Tap("closebtn");

    ASSERT_NO_FATAL_FAILURE(Prepare(kForge));
    server.Tell(practice::GameRequest::Foundry, Conduct::Delay);
    TapAction();
    Pass(0.7s);
    // The answer is still on its way, so the items must be locked; otherwise the check after the
    // silence would prove nothing.
    EXPECT_TRUE(IsAnyLocked());
    EXPECT_TRUE(Says("Thao tac thanh cong.", 9s));
    Dismiss();
    Tap("closebtn");

    ASSERT_NO_FATAL_FAILURE(Prepare(kForge));
    server.Tell(practice::GameRequest::Foundry, Conduct::StaySilent);
    TapAction();
    // No answer comes here, so the client has to speak up by itself within 11 s.
    EXPECT_TRUE(Says("May chu chua phan hoi. Co the dong bang va ket noi lai neu can.", 11s));
    Dismiss();
    Tap("closebtn");
    // Checked after the window is closed, which must leave no item locked though the server never
    // answered.
    EXPECT_FALSE(IsAnyLocked());
}
