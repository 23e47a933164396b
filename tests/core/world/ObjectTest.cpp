/*
 * Checks ObjSet and its objects: when an object is refused, how long it lasts, how its pictures
 * and sounds run, which one a touch hits, and how server messages create, change and remove it.
 * The Objects fixture brings the own character into the world and then plugs in a recorder for
 * sounds. Objects come in by two roads: Add places one as the client does, while Appears builds a
 * server record that the rig receives. Just the second kind can be found by a server id and goes
 * when the world is entered anew.
 */
#include "base/common/KPolygon.h"
#include "base/script/ScriptSet.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/SoundPort.h"
#include "core/world/KObjSet.h"
#include "net/BridgePort.h"
#include "tests/base/Damage.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

using practice::Message;
namespace Answer = practice::GameAnswer;

namespace {

struct Sounds : SoundPort {
    std::string heard;
    void PlayFileSound(std::string_view path, bool) override { (heard += path) += " "; }
};

// The order of the members matters: the world is entered before the recorder is plugged in, so
// heard holds nothing from the entry itself.
struct Objects : testing::Test {
    KObj& Add(NewObject object) {
        // A point left out is all zeros and is replaced by kHome, so Add cannot be used to place
        // something at 0, 0.
        if (object.point == MapPoint{}) object.point = kHome;
        return Object_.at(ObjSet.ClientAdd(object));
    }

    CoreRig rig{AddObjectTable};
    const int own = rig.EnterWorld();
    const Sounds& sounds = rig.Plug<Sounds>(g_pSound);
};

/// In the client's numbering.
Message Appears(uint32_t id, int dataId, std::string_view name = {}, uint8_t flags = 0) {
    // The fixed part is 43 bytes long and the name follows it without an end mark, so the length
    // of the message tells the length of the name.
    Message message({79}, 43 + name.size());
    // The values differ from one another so that a mixed-up offset shows: 250, 9, 1, 3, 6 and 4
    // come back as money, data word, width, height, genre and detail.
    message.Put(4, id).Put(8, dataId).Put(12, kHome).Put(20, 250).Put(24, 9).Put<uint8_t>(29, 1).Put<uint8_t>(32, 3);
    return message.Put<uint8_t>(33, 2).Put(34, 6).Put(38, 4).Put(42, flags).Text(43, name);
}

}  // namespace

TEST_F(Objects, AreRefusedWithoutRowRegionOrRecord) {
    for (const int dataId : {-1, 0, kSecret + 1}) EXPECT_EQ(ObjSet.ClientAdd({.dataId = dataId, .point = kHome}), -1);
    EXPECT_EQ(ObjSet.ClientAdd({.dataId = kTree, .point = {1, 1}}), -1);
    EXPECT_EQ(Add({.dataId = kOddThing}).m_Kind, ObjKind::MapObj);
    // Adding fails with -1 once the table is full, which ends the loop. The 999 given here does
    // not make these objects findable by id.
    while (ObjSet.ClientAdd({.serverId = 999, .dataId = kTree, .point = kHome}) > 0) {
    }
    EXPECT_EQ(ObjSet.GetCount(), kMaxObject - 1);
    EXPECT_EQ(ObjSet.FindID(999), 0);
}

TEST_F(Objects, CorpsesAndLootLastTheirTime) {
    for (const auto& [dataId, frames] : {std::pair{kCorpse, 2}, {kCoins, 64}}) {
        Add({.dataId = dataId});
        // One frame before its time the object must still be there; the next step must clear both
        // its slot and its entry at the place. The sum is 0 only if neither is left behind.
        rig.Step(frames - 1);
        EXPECT_EQ(ObjSet.GetCount(), 1) << dataId;
        rig.Step();
        EXPECT_EQ(ObjSet.GetCount() + Holders(Place::At(kHome), MOVE_OBJ_KIND::Object), 0) << dataId;
    }
    EXPECT_EQ(sounds.heard, "");
}

TEST_F(Objects, ABoxOpensAndClosesAndDecorationLoops) {
    KObj &chest = Add({.dataId = kChest}), &tree = Add({.dataId = kTree});
    chest.BoxOpen();
    chest.BoxOpen();
    rig.Step(4);
    EXPECT_TRUE(chest.m_Image.CurrentFrame() == 2 && chest.m_nOpenTime == 90);
    EXPECT_EQ(tree.m_Image.CurrentFrame(), 1);

    chest.BoxClose();
    tree.SetState(1);
    Add({.dataId = kDoor}).DoorOpen();
    // This door starts open, since otherwise there would be nothing to close.
    Add({.dataId = kDoor, .state = KObj::kOpen}).DoorClose();
    // Closing takes the chest back to frame 0 and clears its open time. The tree, now in state 1,
    // is still expected on frame 1 after four more steps.
    rig.Step(4);
    EXPECT_TRUE(chest.m_Image.CurrentFrame() == 0 && chest.m_nOpenTime == 0);
    EXPECT_EQ(tree.m_Image.CurrentFrame(), 1);
    EXPECT_EQ(sounds.heard, "creak creak slam slam ");
}

TEST_F(Objects, AnItemFlashesOnceAndThenGlittersNowAndThen) {
    EXPECT_EQ(Add({.dataId = kSword, .frame = 5}).m_Image.CurrentFrame(), 5);
    const KObj& sword = Add({.dataId = kSword, .info = {.secondImage = true, .isProtected = true}});
    rig.Step();
    EXPECT_TRUE(sword.m_Playing == KObj::Playing::SecondImage && sword.m_SecondImage.CurrentFrame() == 1);
    rig.Step();
    EXPECT_EQ(sword.m_Playing, KObj::Playing::Still);
    // The protection counts down by one each frame: 100800 less the two steps taken.
    EXPECT_EQ(sword.m_nProtectFrames, 100798);

    // The moments of glittering are not fixed, so the test sets bounds: at least one frame of the
    // 800, but fewer than half.
    int glittering = 0;
    for (int frame = 0; frame < 800; frame++) {
        rig.Step();
        glittering += sword.m_Image.CurrentFrame() > 0;
    }
    EXPECT_TRUE(glittering > 0 && glittering < 400) << glittering;
}

TEST_F(Objects, UnderATouch) {
    SubWorld.LookAt(kHome);
    Add({.dataId = kTree});
    const int sword = Add({.dataId = kSword, .point = {kHome.x + 20, kHome.y}}).m_nIndex;
    const int chest = Add({.dataId = kChest, .point = {kHome.x + 30, kHome.y}}).m_nIndex;
    // The tree lies nearest to the touch and is never the answer. The sword, 20 points aside, wins
    // over the chest at 30 up to a height of 80; above that the chest is hit up to 130, and at 132
    // nothing is.
    for (const auto& [above, expected] : {std::pair{80, sword}, {82, chest}, {130, chest}, {132, 0}}) {
        const ViewPoint touch = TouchAt({kHome.x, kHome.y - above});
        EXPECT_EQ(ObjSet.SearchObjAt(touch.x, touch.y, 40), expected) << above;
    }
}

TEST_F(Objects, OnlyTheLaterNameColoursComeFromTheFile) {
    rig.folder.AddLoose("settings/obj/objnamecolor.ini",
                        "[List]\nCount=20\n[1]\nR=9\n[15]\nR=1\nG=2\nB=3\n[16]\nR=9\n");
    // The rig had already set up its tables, so Init must run again to read the new file. Of the
    // three colours asked for, number 15 alone comes from it, with red in the lowest byte: 1, 2, 3
    // become 0x030201.
    ObjSet.Init();
    EXPECT_EQ(ObjSet.GetNameColor(1), 0x00FF00u);
    EXPECT_EQ(ObjSet.GetNameColor(15), 0x030201u);
    EXPECT_EQ(ObjSet.GetNameColor(16), 0xFFFFFFu);
}

TEST_F(Objects, OutlineAndSideOfTheSound) {
    KPolygon outline;
    for (const POINT corner : {POINT{0, 0}, {100, 0}, {0, 70}}) outline.AddPointToVertex(corner);
    std::array<uint8_t, 6> bar;
    KObj::PolygonChangeToBar(outline, 3, bar);
    // The cells run row by row, three to a row: 1 1 0 above 1 0 0, a triangle with its right angle
    // at the origin.
    EXPECT_EQ(bar, (std::array<uint8_t, 6>{1, 1, 0, 1, 0, 0}));
    // Left is negative: 10 points give -50, which is 5 for each point.
    EXPECT_EQ(Add({.dataId = kTree, .point = {kHome.x - 10, kHome.y}}).GetSoundPan(), -50);
}

TEST_F(Objects, RunTheirScript) {
    rig.folder.AddLoose("ui/chest.lua",
                        "function main(a, b) sum = a + b end function ask(a) return sum * a + ObjIndex end");
    ASSERT_TRUE(LoadScript("\\ui\\chest.lua"));
    const KObj& chest = Add({.dataId = kChest});
    // This call must come first: main leaves sum = 3 + 4 = 7 in the script, and ask then returns 7
    // * 10 plus the chest's index 1, which is 71. The tree has no script and answers 0.
    chest.ExecScript(ClientPlayerIndex, 3, 4);
    EXPECT_EQ(chest.ExecScriptFiled(ClientPlayerIndex, "ask", 10, 0, "", "", 0), 71);
    EXPECT_EQ(Add({.dataId = kTree}).ExecScriptFiled(ClientPlayerIndex, "ask", 10, 0, "", "", 0), 0);
}

TEST_F(Objects, FromTheServer) {
    // Writes the calls down as one text: * or + for an object that appears, depending on the flag,
    // and - for one that goes.
    struct Watcher : AssistantPort {
        std::string seen;
        void ZqAutoObservePickupGround(int, uint32_t id, bool flag) override {
            seen += (flag ? "*" : "+") + std::to_string(id);
        }
        void ZqAutoObservePickupRemoval(uint32_t id) override { seen += "-" + std::to_string(id); }
    };
    const auto& assistant = rig.Plug<Watcher>(g_pAssistant);
    rig.ReceiveRecords(Appears(1000, kCoins, std::string(100, 'n'), 0x85));
    // A record with a known id is dropped whole: the coins stay coins, and the assistant is not
    // told again.
    rig.ReceiveRecords(Appears(1000, kSword));  // known already
    rig.ReceiveRecords(Appears(1001, kCorpse));
    ASSERT_EQ(ObjSet.GetCount(), 2);

    const KObj &coins = Object_[ObjSet.FindID(1000)], &corpse = Object_[ObjSet.FindID(1001)];
    const GroundItem& item = coins.m_Item;
    EXPECT_EQ((std::array{item.money, item.dataWord, item.width, item.height, item.genre, item.detail}),
              (std::array{250, 9, 1, 3, 6, 4}));
    // A name of 100 letters is cut to 79. The corpse came without a name and takes the one from
    // the object table.
    EXPECT_EQ(coins.m_Name, std::string(79, 'n'));
    EXPECT_EQ(coins.m_NameColor, (ObjNameColor{234, 189, 11}));
    EXPECT_TRUE(coins.m_bProtected && coins.GetMpsPos() == kHome);
    EXPECT_EQ(corpse.m_Name, "corpse");

    rig.Receive(Message(Answer::ObjectState).Put<uint8_t>(1, 1).Put(2, 1001));
    // The direction 32 of the message becomes direction 4 of the picture, one for every 8.
    rig.Receive(Message(Answer::ObjectDirection).Put<uint8_t>(1, 32).Put(2, 1001));
    EXPECT_TRUE(corpse.m_nState == 1 && corpse.m_Image.CurrentDir() == 4);
    rig.Receive(Message(Answer::RemoveObject).Put(1, 1000).Put<uint8_t>(5, 1));
    // Nobody has the id 5000; the count stays as it is, yet the assistant hears of this removal
    // too.
    rig.Receive(Message(Answer::RemoveObject).Put(1, 5000));
    EXPECT_EQ(ObjSet.GetCount(), 1);
    EXPECT_EQ(assistant.seen, "*1000+1001-1000-5000");
    EXPECT_EQ(sounds.heard, "clink clink ");
    EXPECT_TRUE(rig.wire.empty());
}

TEST_F(Objects, AfterAReconnectAnIdMayMeanOtherLoot) {
    rig.ReceiveRecords(Appears(1000, kCoins));
    const KObj& tree = Add({.dataId = kTree});
    // A reset of the session alone clears nothing. Entering the world again drops what came from
    // the server and keeps the client's own tree; a leftover 1000 would make the sword's record
    // look known and be ignored.
    g_pBridge->SessionReset();
    EXPECT_TRUE(ObjSet.FindID(1000));
    rig.EnterWorld();
    EXPECT_EQ(ObjSet.GetCount(), 1);
    EXPECT_EQ(tree.m_nDataId, kTree);
    rig.ReceiveRecords(Appears(1000, kSword));
    EXPECT_EQ(Object_[ObjSet.FindID(1000)].m_nDataId, kSword);
}

TEST_F(Objects, UnknownOnesAreAskedFor) {
    rig.Receive(Message(Answer::ObjectState).Put(2, 1007));
    rig.Receive(Message(Answer::ObjectDirection).Put(2, 1008));
    // Each unknown id is sent back as a question with the lowest byte first: 1007 is 0x3EF, so EF
    // comes before 3.
    EXPECT_EQ(rig.wire, (std::vector<CoreRig::Bytes>{{74, 0xEF, 3, 0, 0}, {74, 0xF0, 3, 0, 0}}));
}

TEST_F(Objects, DamagedMessagesLoseNoRecord) {
    const Message good = Appears(1000, kSword, "blade", 7);
    WithDamagedCopies(engine::asText(std::span<const uint8_t>(good)), [&](const std::string& damaged) {
        rig.ReceiveRecords({reinterpret_cast<const uint8_t*>(damaged.data()), damaged.size()});
        rig.Step();
        // Frees id 1000 before the next copy, which would otherwise be skipped as already known.
        // Copies whose id was damaged may leave others behind; closing the world has to clear
        // those.
        rig.Receive(Message(Answer::RemoveObject).Put(1, 1000));
    });
    SubWorld.Close();
    EXPECT_EQ(ObjSet.GetCount(), 0);
}
