/*
 * Drives the storage window and its code dialogs on the simulated stage. State flags from the
 * server open the box, unlock it or lock it while it is open, and items given to or taken from the
 * practice server must appear or vanish on the page shown. The dialog tests type codes, confirm
 * them and compare either the refusal or the exact bytes sent. Whether a new code may be sent
 * depends on a server profile, which is global, so the fixture selects one and resets it
 * afterwards.
 */
#include "core/shell/SystemMessage.h"
#include "engine/widget/EditBox.h"
#include "net/ServerProfile.h"
#include "tests/ui/storage/StorageTest.h"
#include "ui/item/ItemLook.h"
#include "ui/item/KuiEffect.h"
#include "ui/item/KuigetMoney.h"
#include "ui/storage/LockCodeDialogs.h"
#include "ui/storage/unopened/KuiDelLockChestVN.h"

namespace {

// kLocked includes the bit of kUnlocked: 0x100 goes with a storage that has a code, and 0x200 is
// added while it is shut. With neither, the lock button asks for a new code.
constexpr uint16_t kSecondExpansion = 0x2, kUnlocked = 0x100, kLocked = 0x300;
constexpr uint8_t kCodeRequest = 132;

struct StoreBox : StorageTest {
    StoreBox() {
        AddSprite("ui/spr/box_ruongchuado", 226, 400);
        for (const std::string name : {"createlock", "changelockchest", "unlockchest", "dellockchest"})
            AddSprite("ui/chestlock/" + name, 190, 95);
        for (const std::string name :
             {"input/btn_ok", "input/btn_cancel", "common/btn_confirm_2", "common/btn_cancel_2"})
            AddSprite("ui/" + name, 60, 20);
        AddPicture(rig.folder, "ui/warehouse/inventory_numbers_a.png", 240, 168);
        // Only this section has the key, so profile 7, 1 may send new codes and 7, 2 may not.
        rig.folder.AddLoose("Settings/ServerProfile.ini", "[r7_s1]\nLockCodeRequests=1\n");
        ServerProfile::selectServerProfile(7, 1);
    }
    // The selection outlives the fixture, so without this later tests would run under its profile.
    ~StoreBox() override { ServerProfile::selectServerProfile(-1, -1); }

    void Open(uint16_t flags) { TellStorage(flags, practice::GameAnswer::OpenStoreBox); }
    engine::Node& Box() const { return Window(WorldWindowTag::StoreBox); }
    bool Shows(int item) const { return PictureIn(Box(), item); }
    bool IsRed() const { return stage.find("warehouse-locked-grid")->isVisible(); }
    // The grid holds its cells row by row, six to a row: cell (4, 7) is child 46. The position is
    // read afresh on each call, so it shows whether the grid has moved.
    Vec2 Cell(int x, int y) const {
        return stage.find("warehouse-slot-grid")->child(6 * y + x)->worldBounds().center();
    }

    // The number of codes picks the fields: one to unlock, two for a new code, three to change it.
    // An empty list or a fourth code would read outside the table.
    void Confirm(const std::vector<std::string>& codes) {
        const std::vector<std::string> fields[] = {{"code"}, {"code", "again"}, {"old code", "code", "again"}};
        for (size_t i = 0; i < codes.size(); i++) stage.setEdit(fields[codes.size() - 1][i], codes[i]);
        Tap("confirm");
    }
};

}  // namespace

TEST_F(StoreBox, ShowsEachPageAsFarAsItIsOwnedAndOpen) {
    const int armor = Give(kArmor, {4, 7}, 40, ItemPlace::Storage), token = Give(kToken, {0, 0}, 1, ItemPlace::Storage);
    const int unowned = Give(kPotions, {0, 0}, 5, ItemPlace::Expansion1);
    const int owned = Give(kPotions, {0, 0}, 5, ItemPlace::Expansion2);
    server.SetMoney(0, 12345);
    list.setLock(armor, 1);
    Open(kSecondExpansion);
    EXPECT_TRUE(Shows(token) && !Shows(owned) && !IsRed());
    const auto& cell = dynamic_cast<KuiEffect&>(*stage.find(PictureIn(Box(), armor)->name() + "_color"));
    // The armor covers two by three cells of 28, less 3 at the edge: 2 * 28 - 3 = 53 and 3 * 28 -
    // 3 = 81.
    EXPECT_EQ(cell.getDialogSize(), (engine::Size{53, 81}));
    EXPECT_EQ(cell.getDialogPosition(), (Vec2{25 + 4 * 28, 77}));
    EXPECT_EQ(cell.getDialogColor(), ItemLook::kLocked);
    EXPECT_EQ(stage.textOf("stored money"), MoneyText(12345, 0));

    Tap("page_2");
    // The flags lack the first expansion, so its page is red and hides the item that lies in it.
    EXPECT_TRUE(IsRed() && !Shows(unowned) && !Shows(armor));
    Tap("expansion");
    EXPECT_TRUE(!IsRed() && Shows(owned));

    Tap(Cell(0, 0));
    ASSERT_TRUE(stage.find("tooltip"));
    // Locking while the page is open must hide its items and also close a tooltip that is already
    // up.
    TellStorage(kSecondExpansion | kLocked);
    EXPECT_TRUE(IsRed() && !Shows(owned) && !stage.find("tooltip"));
    Tap(Cell(0, 0));
    EXPECT_FALSE(stage.find("tooltip"));
    TellStorage(kSecondExpansion | kUnlocked);
    EXPECT_TRUE(!IsRed() && Shows(owned));
}

TEST_F(StoreBox, FollowsTheNoticesOfItsPageAndFillsItOnceAFrame) {
    std::vector<int> items;
    for (int x = 0; x < 6; x++) items.push_back(Give(kPotions, {x, 0}, 5, ItemPlace::Storage));
    Open(kSecondExpansion);
    EXPECT_TRUE(Shows(Give(kArmor, {0, 1}, 40, ItemPlace::Storage)));
    EXPECT_FALSE(Shows(Give(kArmor, {2, 1}, 40, ItemPlace::Expansion2)));

    const size_t before = stage.objects();
    for (int i = 0; i < 5; i++) rig.Receive(server.bag.Take(Item[items[i]].m_ID).at(0));
    // No frame has run since the five notices, so a page rebuilt on each of them would show here
    // as extra objects.
    EXPECT_LE(stage.objects(), before);
    rig.Receive(server.bag.SetAmount(Item[items[5]].m_ID, 17).at(0));
    rig.Frames(2);
    EXPECT_LT(stage.objects(), before);
    EXPECT_EQ(PictureIn(Box(), items[5])->child("stack")->shownText(), "17");

    // The weak pointer turns empty if the picture is destroyed, which shows that frames without a
    // notice do not rebuild the page.
    const engine::Weak<engine::Node> picture = PictureIn(Box(), items[5]);
    rig.Frames(3);
    EXPECT_TRUE(picture);
}

TEST_F(StoreBox, ATapOnAnyCellOfAnItemOpensItsTooltipOnTheScreen) {
    Give(kArmor, {0, 0}, 40, ItemPlace::Storage);
    Open(0);
    const Vec2 home = Cell(0, 0);
    // A sideways drag that starts on the armor is not a tap, and the grid must stay where it was.
    stage.drag(Cell(0, 0), Cell(4, 0));
    rig.Frames(8);
    EXPECT_TRUE(!stage.find("tooltip") && Cell(0, 0) == home);

    // The corner of the armor farthest from its own cell {0, 0}, still part of the item.
    Tap(Cell(1, 2));
    const engine::Rect panel = stage.find("tooltip")->worldBounds();
    EXPECT_GE(panel.left(), 0);
    EXPECT_LE(panel.top(), 585);
    EXPECT_TRUE(stage.find("Lấy ra"));
}

TEST_F(StoreBox, AMessageBoxLiesOverItsTooltip) {
    Give(kArmor, {0, 0}, 40, ItemPlace::Storage);
    Open(0);
    Tap(Cell(0, 0));
    ASSERT_TRUE(stage.find("tooltip"));
    ccMessageBox_new("late news");
    rig.Frames();
    // The box with its tooltip has to stay below the message, or the tooltip would cover it.
    EXPECT_LT(Box().z(), world.child(KuiWarnInfo::kTag)->z());
}

TEST_F(StoreBox, ItsDialogsComeOneOfAKindAndLeaveWithIt) {
    const auto pads = [&] {
        return std::ranges::count_if(Box().children(),
                                     [](engine::Node* child) { return dynamic_cast<KuigetMoney*>(child); });
    };
    const size_t before = stage.objects();
    Open(kUnlocked);
    // Pressing the other button changes the direction of the money pad and does not add a second
    // one; the third turn goes back again.
    for (const auto& [button, title] : {std::pair{"withdraw", "Rút"}, {"deposit", "Gửi"}, {"withdraw", "Rút"}}) {
        Tap(button);
        EXPECT_EQ(pads(), 1) << button;
        EXPECT_EQ(stage.textOf("direction"), title);
    }
    Tap("lock");
    EXPECT_FALSE(stage.find("code"));
    Tap("change code");
    TellStorage(kLocked);
    // The dialog for changing the code is still open, so the lock button must not put another in
    // its place.
    Tap("lock");
    EXPECT_TRUE(stage.find("old code"));

    world.windows().closeDialog(false);
    rig.Frames(2);
    EXPECT_EQ(stage.objects(), before);
}

TEST_F(StoreBox, ACodeIsCheckedBeforeItIsSent) {
    // Codes go out as four bytes, lowest first: 258 becomes 2, 1, 0, 0 and 4294967295 four times
    // 255, while one more no longer fits and is refused. The byte before them tells the request: 1
    // sets, 2 changes with the old code first, 4 unlocks. Two new codes that differ are reported
    // before a bad old one.
    const struct {
        uint16_t flags;
        const char* button;
        std::vector<std::string> codes;
        std::string_view refusal;
        std::vector<uint8_t> sent{};
    } rows[] = {
        {0, "lock", {"12", ""}, "Chest_WrongLengthOrNull"},
        {0, "lock", {"12", "123"}, "Chest_DifferencePass"},
        {0, "lock", {"-1", "-1"}, "Chest_WrongPass"},
        {0, "lock", {"4294967296", "4294967296"}, "Chest_WrongPass"},
        {0, "lock", {"4294967295", "4294967295"}, "", {1, 255, 255, 255, 255}},
        {kUnlocked, "change code", {"-", "1", "2"}, "DifferencePass"},
        {kUnlocked, "change code", {"-", "1", "1"}, "Chest_WrongPass"},
        {kUnlocked, "change code", {"007", "258", "258"}, "", {2, 7, 0, 0, 0, 2, 1}},
        {kLocked, "lock", {""}, "Chest_WrongLengthOrNull"},
        {kLocked, "lock", {"0258"}, "", {4, 2, 1}},
    };
    // Copied, not referenced, because the expected bytes are extended below.
    for (auto [flags, button, codes, refusal, sent] : rows) {
        SCOPED_TRACE(testing::PrintToString(codes));
        Open(flags);
        Tap(button);
        // Drops what opening the window may have sent, so that only the confirmation is counted.
        rig.Forget();
        Confirm(codes);
        EXPECT_EQ(TakeBox(), refusal.empty() ? "" : KeyText(refusal));
        // A refused dialog stays open for another try; one whose code was sent closes.
        EXPECT_EQ(stage.find("code") != nullptr, sent.empty());
        ASSERT_EQ(rig.Wire(kCodeRequest).size(), !sent.empty());
        if (sent.empty()) continue;
        sent.insert(sent.begin(), kCodeRequest);
        // The message has a fixed length of 14 bytes, and what the request does not use is zero.
        sent.resize(14);
        EXPECT_EQ(rig.Wire(kCodeRequest)[0], sent);
    }
}

TEST_F(StoreBox, AServerWithoutTheKeyIsSentNoNewCode) {
    ServerProfile::selectServerProfile(7, 2);
    Open(0);
    Tap("lock");
    Confirm({"12", "12"});
    // Any message will do here; the dialog stays open after it and has to be cancelled.
    EXPECT_NE(TakeBox(), "");
    Tap("cancel");
    EXPECT_FALSE(stage.find("code"));
    EXPECT_TRUE(rig.Wire(kCodeRequest).empty());
}

// The dialog runs its callback once and closes; sending a request is left to the owner.
TEST_F(StoreBox, RemovingTheCodeOnlyTellsTheOwner) {
    int told = 0;
    world.add(KuiDelLockChestVN::create([&] { told++; }), 100);
    Tap("confirm");
    EXPECT_TRUE(told == 1 && !stage.find("confirm") && rig.Wire(kCodeRequest).empty());
}
