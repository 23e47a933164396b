/*
 * Checks the foundry first through its rule functions alone, with tables of input and expected
 * result, and then through its window on a simulated stage. In the second half the fixture opens
 * the window, puts items in, taps buttons and feeds in server answers, and the tests read the
 * outcome from the pictures shown, the item locks, the message box and the bytes sent. A message
 * box stays until TakeBox removes it, so a test has to take one before it checks for the next.
 * Time moves only as far as a test steps it, which is what the effect and the wait for an answer
 * are measured by.
 */
#include "core/send/Foundry.h"
#include "engine/widget/ScrollView.h"
#include "net/BridgePort.h"
#include "tests/core/Allocations.h"
#include "tests/ui/storage/WorkshopTest.h"
#include "ui/storage/FoundryRules.h"
#include "ui/storage/MaterialClasses.h"
#include "ui/storage/RuleText.h"

#include <random>

using enum WorldWindowTag;

// --- Without a window ---

TEST(FoundryRules, AnItemTakesItsSlotOrIsToldWhyNot) {
    using namespace MaterialClass;
    using enum FoundryRequestType;
    // An item carries a broad class and a narrower one together, as the rules ask for both:
    // Equipment | Ring without Blue is refused for the missing Blue, not for the ring.
    constexpr unsigned kBlue = Equipment | Blue, kGem = Material | BlueGemStone, kLuck = Material | Luck;
    // A verdict is a slot, or -1 with the key of the message. In the rows for Atlas, DoPho goes
    // before Luck: a material with both bits gets slot 6, not 8. Distill with 0x7F8 has slots 3 to
    // 10 filled, so no ordinary material fits any more.
    const struct {
        FoundryRequestType type;
        unsigned classes;
        unsigned filled;  // a bit for each slot
        SlotVerdict expected;
        // Matters to the ordinary material, which Atlas refuses the second time; the Luck material
        // in the row above it still gets slot 8.
        bool isRepeated = false;
    } rows[] = {
        {Refine, kBlue | Pendant, 0b011, {2}},
        {Refine, kBlue | Ring, 0b001, {-1, "Compount_ItemRingError"}},
        {Refine, Equipment | Ring, 0, {-1, "Compount_ItemBlueError"}},
        {Refine, kBlue, 0, {-1, "Compount_ItemError"}},
        {UpCryolite, kGem, 0b101, {1}},
        {UpCryolite, kGem, 0b111, {}},
        {UpCryolite, kBlue, 0, {-1, "Compount_ItemBlueGemStoneNumError"}},
        {UpPropMine, kGem, 0, {-1, "Compount_ItemSameOreError"}},
        {Distill, kGem | Luck, 0b010, {-1, "Compount_ItemBlueGemStoneNumError"}},
        {Distill, kLuck, 0b1000, {4}},
        {Distill, Material, 0, {-1, "Compount_ItemMissStoneError"}},
        {Distill, Material, 0x7F8, {-1, "Compount_EnoughMaterial"}},
        {Forge, kLuck, 0, {-1, "Compount_ItemBlueOrGemStoneError"}},
        {Enchase, kBlue, 0, {-1, "Compount_ItemBlueError"}},
        {Enchase, Anything, 0, {-1, "Compount_ItemUpgradePurpleError"}},
        {Atlas, Material | DoPho | Luck, 0, {6}},
        {Atlas, kLuck, 0, {8}, true},
        {Atlas, Material, 0b1, {-1, "Compount_SameMaterial"}, true},
        {Atlas, Material, 0b111111, {-1, "Compount_EnoughMaterial"}},
    };
    for (const auto& row : rows) {
        FoundrySlots slots;
        // The shift binds before the mask. 0b101 fills slots 0 and 2, so the next gem is expected
        // in slot 1.
        for (int slot = 0; slot < 16; slot++) slots[slot] = row.filled >> slot & 1;
        // The index of the failing row is printed; the subtraction is valid only while row is a
        // reference into the array and not a copy.
        EXPECT_TRUE(resolvePadTargetSlotByRule(row.type, row.classes, slots, row.isRepeated) == row.expected)
            << &row - rows;
    }
}

// Numbers decide where they can, even with an empty name. A name is compared without colour tags,
// case and hyphens, and only as whole words: a trailing x spoils the match, while "đồ phổi" is
// passed over and the "đồ phổ" after it still found. Genre 5 gets no class from a matching name.
TEST(FoundryRules, AMaterialIsKnownByItsNumbersOrByWholeWords) {
    using namespace MaterialClass;
    const struct {
        int genre, detail, particular;
        const char* name;
        unsigned expected;
    } rows[] = {
        {7, 0, 0, "<color=red>Đá HUYỀN-tinh<color> (cấp 2)", Material | BlueGemStone},
        {7, 0, 0, "Huyền tinhx", Material},
        {7, 0, 0, "Hồ đồ phổi, đồ phổ", Material | DoPho},
        {5, 0, 0, "Huyền tinh", Anything},
        {6, 1, 147, "", Material | BlueGemStone},
        {6, 1, 148, "", Material},
        {8, 7, 0, "", Material | Ore | StoneOrOre},
        {4, 240, 0, "", Material | Luck},
        {3, 0, 0, "Lục thủy tinh", Material | Luck},
    };
    const FoundryClasses classesOf;
    for (const auto& [genre, detail, particular, name, expected] : rows) {
        // A new item for each row, so that no number or name is left over from the row before.
        KItem item;
        item.m_Genre = ItemGenre{genre};
        item.m_DetailType = detail;
        item.m_ParticularType = particular;
        item.m_Name = Tcvn3(name);
        EXPECT_EQ(classesOf(item), expected) << genre << " " << name;
    }
}

// With a width of 5, a word that is too long is cut after five characters, and blanks at the
// start, at the end or at a break are dropped. Line breaks in the text are kept, so an empty line
// survives, but a line of a single blank vanishes.
TEST(FoundryRules, ARuleIsWrappedAtItsBlanks) {
    for (const auto& [text, lines] : {std::pair{"abcdefgh", "abcde\nfgh"},
                                      {"  ab cd  efg", "ab cd\nefg"},
                                      {"a   bcdef ", "a\nbcdef"},
                                      {"a\n\n\rb\n \nc\n", "a\n\nb\nc\n"}})
        EXPECT_EQ(RuleText::Wrapped(text, 5), lines);
}

// --- The window ---

namespace {

constexpr int kForgeType = 4;
constexpr uint8_t kRequest = 146;

struct Foundry : WorkshopTest {
    Foundry() {
        AddSprite("ui/spr/uicomitemsheet/main", 420, 303);
        for (const std::string name : {"compound", "distill", "forge", "enchase", "atlas", "close"})
            AddSprite("ui/spr/uicomitemsheet/" + name + "btn", 78, 26);
        for (const std::string name : {"合成", "提取", "打造", "镶嵌", "图谱"})
            AddSprite("spr/ui3/铸造装备/分页" + name, 396, 280, 1);
        AddSprite("ui/spr/uicomitemsheet/effect2", 8, 8, 10);
        // The 500 letters for Atlas overflow the rule panel, so that it takes touches for
        // scrolling; the short texts leave it without touch.
        rig.folder.AddLoose("ui/ui3/uifoundryitem_legacy.ini",
                            "[RuleInfo]\nCompound=three pieces\nUpCryolite=three gems\nAtlas=" + std::string(500, 'x'));
    }

    void Open() {
        world.openers().OpenComItemDialog(8);
        rig.Frames();
    }
    bool Shows(int item) const { return PictureIn(Window(Compound), item); }
    // Returns -1 for a refused item. A refusal can also leave a message box, which the caller
    // takes before asking about another item.
    int SlotFor(int item) const { return world.windows().getPadTargetSlot(item, true); }

    void TapAction() {
        rig.Tap(stage.find("action")->worldBounds().center());
    }  // it may be off before the finger lifts
    // A blue armor and one gem are enough for the action to send a request. The request is left
    // unanswered, so the items stay locked.
    void SendForging() {
        Open();
        Tap("Forge");
        PutIn(Blue(kArmor));
        PutIn(Named("Huyền tinh"));
        TapAction();
    }
    // The type stands at byte 1 and the result code at byte 6. The tests use code 1 for a failure
    // and code 2 for too little money.
    void Answer(int type, int code) {
        rig.Receive(practice::Message(practice::GameAnswer::FoundryResult).Put<uint8_t>(1, type).Put<uint8_t>(6, code));
    }
};

}  // namespace

TEST_F(Foundry, AModeKeepsTheItemsAndAPageReturnsThem) {
    const int ring = Blue(kRing);
    Open();
    // Held by reference across several taps, so the test also relies on the view outliving a
    // change of mode or page.
    const auto& rules = dynamic_cast<engine::ScrollView&>(*stage.find("rules"));
    Tap("Compound");
    PutIn(ring);
    // An item that already lies in a slot is refused without a word; a second ring is refused with
    // a message.
    EXPECT_TRUE(SlotFor(ring) == -1 && TakeBox().empty());
    EXPECT_TRUE(SlotFor(Blue(kRing)) == -1 && TakeBox() == KeyText("Compount_ItemRingError"));

    Tap("Label_LevelUp_Blue_GemStone");
    EXPECT_EQ(TakeBox(), KeyText("Label_Choose_LevelUp_By_Blue_GemStone"));
    EXPECT_TRUE(Shows(ring) && !rules.hasTouch());
    EXPECT_EQ(stage.textOf("rule"), "three gems");
    // The ring still holds slot 0 after the change of mode, so the gem is sent to slot 1.
    EXPECT_EQ(SlotFor(Named("Huyền tinh")), 1);

    Tap("Atlas");
    EXPECT_TRUE(!Shows(ring) && AllIsFree() && rules.hasTouch());
    EXPECT_EQ(stage.textOf("action"), KeyText("Btn_Melt"));
    Tap("Compound");
    EXPECT_EQ(stage.textOf("rule"), "three pieces");
    EXPECT_EQ(SlotFor(ring), 0);
}

// A bound material is refused silently, one that finds no room with a message. The attempt to put
// the oversized one in must not leave it locked.
TEST_F(Foundry, AMaterialMustBeUnboundAndFindRoom) {
    const int bound = Named("Phúc duyên"), huge = Named("Phúc duyên"), plain = Named("Phúc duyên");
    Item[bound].m_Bound = 1;
    Item[huge].m_Height = 5;
    Open();
    Tap("Distill");
    EXPECT_TRUE(SlotFor(bound) == -1 && TakeBox().empty());
    EXPECT_TRUE(SlotFor(huge) == -1 && TakeBox() == KeyText("Compount_NotEnoughSpace"));
    PutIn(huge);
    EXPECT_TRUE(TakeBox() == KeyText("Compount_NotEnoughSpace") && AllIsFree());

    PutIn(plain);
    rig.Frames();
    EXPECT_TRUE(Shows(plain));
    // The frames run before this let the new picture settle; from then on an update may not
    // allocate at all.
    EXPECT_EQ(AllocationsIn([&] { Window(Compound).update(16ms); }), 0u) << "a frame in which nothing changed";
}

TEST_F(Foundry, TwoQuickTapsOrTheTooltipTakeAnItemOut) {
    const int ring = Blue(kRing), pendant = Blue(kPendant);
    Open();
    PutIn(ring);
    PutIn(pendant);
    // Worked out before the first tap, because the picture is gone once the item has been taken
    // out.
    const Vec2 cellCorner = PictureIn(Window(Compound), ring)->worldBounds().center() - Vec2{24, 24};
    Tap(cellCorner);
    // The pause keeps the first two taps from counting as a pair. The third follows the second at
    // once, and that pair takes the ring out.
    Pass(3s);
    Tap(cellCorner);
    EXPECT_TRUE(Shows(ring) && stage.find("tooltip"));
    Tap(cellCorner);
    EXPECT_TRUE(!Shows(ring) && !stage.find("tooltip") && !list.getLock(ring));

    TapItem(Window(Compound), pendant);
    Tap("Tháo ra");
    EXPECT_TRUE(!Shows(pendant) && AllIsFree());
}

TEST_F(Foundry, TheAnswerIsShownWhenTheEffectHasEnded) {
    Open();
    TapAction();
    EXPECT_EQ(TakeBox(), KeyText("Compount_LessMaterial"));
    SendForging();
    // Exactly one message also proves that the tap on the empty foundry sent nothing. The
    // assertion must stop the test here, as the next line reads element 0.
    ASSERT_EQ(rig.Wire(kRequest).size(), 1u);
    EXPECT_EQ(rig.Wire(kRequest)[0][1], kForgeType);

    Answer(kForgeType, 2);
    rig.Frames(20);
    EXPECT_TRUE(TakeBox().empty() && !AllIsFree());
    rig.Frames(20);
    EXPECT_TRUE(TakeBox() == "Khong du tien." && AllIsFree());
    // Eleven seconds pass the limit for a silent server, so this shows that the answer has ended
    // the wait.
    stage.step(1s, 11);
    EXPECT_EQ(TakeBox(), "");
}

TEST_F(Foundry, AfterTenSecondsOfSilenceItCanBeClosed) {
    SendForging();
    const auto tapClose = [&] { rig.Tap(stage.find("closebtn")->worldBounds().center()); };
    // After nine seconds the wait still holds: neither the close button nor another page has any
    // effect, and the items stay locked.
    stage.step(1s, 9);
    tapClose();
    rig.Tap(stage.find("Atlas")->worldBounds().center());
    EXPECT_TRUE(world.windows().IsOpen(Compound) && !AllIsFree());
    stage.step(1s, 2);
    EXPECT_TRUE(TakeBox().starts_with("May chu chua phan hoi."));
    tapClose();
    EXPECT_TRUE(!world.windows().IsOpen(Compound) && AllIsFree());

    // An answer that comes after the window has closed is still reported.
    Answer(kForgeType, 1);
    EXPECT_EQ(TakeBox(), "Thao tac that bai.");
}

// Random steps are followed by closing the window in one of three ways. After each visit no item
// may be locked, and at the end the stage must hold as many objects as before the first.
TEST_F(Foundry, NoItemStaysLockedAndNoCellTakenWhateverHappens) {
    // The fixed seed lets a failing run be repeated.
    std::mt19937 random(17);
    const auto pick = [&](size_t count) { return random() % count; };
    const auto newItem = [&] {
        constexpr const char* kNames[] = {"Huyền tinh", "Phúc duyên", "Phúc duyên", "Phúc duyên", "Đồ phổ", "Gỗ"};
        return pick(4) ? Named(kNames[pick(std::size(kNames))], int(pick(3))) : Blue(kRing);
    };
    std::vector<int> items(16);
    std::ranges::generate(items, newItem);
    rig.Frames(2);
    const size_t before = stage.objects();

    int requests = 0;
    for (int visit = 0; visit < 24; visit++) {
        Open();
        for (int step = 0; step < 30; step++) {
            constexpr const char* kPages[] = {"Compound", "Distill", "Forge", "Forge", "Enchase", "Atlas"};
            // A reference into the pool: when the server takes the item away, its replacement is
            // stored in the same place.
            int& item = items[pick(items.size())];
            // The first step always picks a page. Later, 0 changes the page, 1 and 2 remove an
            // item, a number below 10 also double-taps the item if it is shown, and the other 20
            // of 30 put one in.
            const size_t what = step == 0 ? 0 : pick(30);
            if (what == 0) rig.Tap(stage.find(kPages[pick(std::size(kPages))])->worldBounds().center());
            if (what == 1 || what == 2) {
                rig.Receive(server.bag.Take(Item[item].m_ID).at(0));
                item = newItem();
            }
            if (const engine::Node* const shown = PictureIn(Window(Compound), item); shown && what < 10) {
                const Vec2 cell = shown->worldBounds().center();
                for (int tap = 0; tap < 2; tap++) rig.Tap(cell);
            }
            if (what >= 10) PutIn(item);
            while (!TakeBox().empty()) {
            }
        }
        TapAction();
        requests += GetClientFoundryPendingType().has_value();

        switch (visit % 3) {
            case 0: world.windows().closeDialog(false); break;
            case 1: world.windows().CloseOpenUI(Compound); break;
            case 2: world.windows().PressClose(Compound); break;
        }
        EXPECT_TRUE(AllIsFree()) << visit;
        // Comes after the check, so that the locks are seen as closing left them, and drops a
        // pending request before the next visit.
        g_pBridge->SessionReset();
        while (!TakeBox().empty()) {
        }
    }
    // Without a request sent in some visit, closing during a wait would not have been tried.
    EXPECT_GT(requests, 0);
    world.windows().closeDialog(false);
    rig.Frames(2);
    EXPECT_EQ(stage.objects(), before);
}
