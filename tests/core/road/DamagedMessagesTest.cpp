/*
 * Feeds the client damaged server messages and checks that its world and its items survive them.
 * One test sends damaged copies of well-formed messages, one puts noise through the translation of
 * server packets, and one hands noise in directly as records. Every round fills the world with
 * Populate, delivers its messages with a frame stepped after each, and ends in NothingIsLost. The
 * dice have a fixed seed, so a failing round can be repeated.
 */
#include "base/ClientState.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/player/KViewItem.h"
#include "net/MessageSizes.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/base/Damage.h"
#include "tests/core/Consistency.h"
#include "tests/core/CoreRig.h"
#include "tests/core/SkillTables.h"
#include "tests/core/road/RoadMessages.h"

#include <random>

namespace Says = ServerSays;
using Bytes = CoreRig::Bytes;

namespace {

struct DamagedMessages : testing::Test {
    DamagedMessages() {
        // A global that outlives the fixture, so the destructor sets it to 1 again for the tests
        // that follow.
        _mapRefModel = 0;
        rig.Plug<RecordingGameWorld>(g_pGameWorld);
        rig.recording = false;
    }
    ~DamagedMessages() override { _mapRefModel = 1; }

    // Static, because it is handed to the rig's constructor while the fixture itself is still
    // being built. The sword row matches what Says::Loot sends: the number 1 and the name "sword".
    static void AddFiles(GameFolder& folder) {
        SkillTables::Usual()(folder);
        folder.AddLoose("settings/obj/objdata.txt",
                        "Name\tObjID\tKind\tScript\tImage\tSound\tLifeTime\nsword\t1\tItem\t\t\t\t900\n");
    }

    // Runs again before each kind of message, since the damage before it may have removed anyone
    // or anything. The ids 10002, 500 and 3000 and the place 5400, 10800 turn up again in kWords,
    // which is how noise comes to hit things that exist.
    void Populate() {
        rig.EnterWorld({}, {{53}, {SkillTables::kFireball}});
        rig.Meet(Says::OtherPlayer(10002, "Bo"));
        rig.Meet();
        rig.Receive(Says::PotionInBag(500, 7, 2, 1));
        rig.Receive(Says::Loot(3000, 5400, 10800));
    }

    /// Mostly zeros and small numbers, with ids and places that the client knows: so it gets past the first checks.
    Bytes Noise(uint8_t id, size_t size) {
        static constexpr uint32_t kWords[] = {10001, 10002, 20001,      500,        3000,      5400,
                                              10800, 10,    0x7FFFFFFF, 0x80000000, 0xFFFFFFFF};
        Bytes message(size);
        // Two bytes in three are zero, a quarter are 0 to 15, and the remaining twelfth can have
        // any value.
        for (uint8_t& byte : message) byte = dice() % 3 ? 0 : dice() % 4 ? dice() % 16 : dice();
        // Lays known words over the noise within the first 64 bytes, after the id byte. Steps are
        // mostly 4, else 1 to 3, so words also land at uneven offsets. Before offset 8, half of
        // the picks are limited to the first three words, 10001, 10002 and 20001.
        for (size_t at = 1; at + 4 <= size && at < 64; at += dice() % 3 ? 4 : 1 + dice() % 3)
            if (dice() % 2)
                std::memcpy(&message[at], &kWords[dice() % (at < 8 && dice() % 2 ? 3 : std::size(kWords))], 4);
        message[0] = id;
        return message;
    }

    // Bytes 1 and 2 hold the true length without the id byte: a message of 40 bytes says 39. The
    // smallest size is 4, so byte 3 always exists; three times in four it is below 36.
    Bytes NoiseWithLength(uint8_t id) {
        static constexpr size_t kSizes[] = {4, 9, 16, 40, 77, 130, 310, 600, 1300, 3280, 5000};
        Bytes message = Noise(id, kSizes[dice() % std::size(kSizes)] + dice() % 2 * (dice() % 8));
        const uint16_t length = message.size() - 1;
        std::memcpy(&message[1], &length, 2);
        message[3] = dice() % 4 ? dice() % 36 : dice();
        return message;
    }

    /// Once the views of others are closed, the pool holds the player's items and no other.
    testing::AssertionResult NothingIsLost() {
        // The world is checked first, while the views are still open, as closing them changes the
        // item pool.
        if (auto world = WorldIsConsistent(); !world) return world;
        g_cSellItem.DeleteAll();
        g_cViewItem.DeleteAll();
        const int listed = ClientPlayer().m_ItemList.GetItemCount();
        if (listed == ItemSet.GetCount()) return testing::AssertionSuccess();
        return testing::AssertionFailure() << listed << " of " << ItemSet.GetCount() << " items are listed";
    }

    CoreRig rig{AddFiles};
    std::mt19937 dice{11};
};

}  // namespace

TEST_F(DamagedMessages, CopiesOfGoodOnes) {
    const Says::Message good[] = {
        Says::World(1, 5376, 10752, 1000),
        Says::Sight({}),
        Says::Sight(Says::OtherPlayer(10001, "Ann")),
        Says::OwnFigures({}),
        Says::Skills({{53}, {11}}),
        Says::Looks(10001, true),
        Says::OwnPools(1, 2, 3),
        Says::StillThere(20001, 5500, 10700, 5),
        Says::Action(10002, 5, -1, 20001, 10, 1),
        Says::Action(20001, 9, 5600, 10700, 5),
        Says::Death(10001),
        Says::Gone(20001),
        Says::PotionInBag(501, 3, 0, 0),
        Says::Loot(3001, 5300, 10700),
        Says::Invitation(10002, "Bo"),
        Says::Party(10002, "Bo", 10001, "Ann"),
        Says::ChatOn(1, 10002, "Bo", "hello"),
        Says::MemberStatus(7, 0, 9, 0x12),
        Says::MemberName(7, 9, "Cy"),
        Says::Question("Where?|Here|There", 2),
    };
    for (const std::span<const uint8_t> message : good) {
        Populate();
        WithDamagedCopies(engine::asText(message), [&](const std::string& damaged) {
            rig.Receive(Bytes(damaged.begin(), damaged.end()));
            rig.Step();
        });
        // Checked once after all copies of a message, so a failure names the kind of message and
        // not the copy.
        ASSERT_TRUE(NothingIsLost()) << "message " << int{message[0]};
    }
}

TEST_F(DamagedMessages, NoiseUnderEveryIdOfTheServer) {
    for (int id = 53; id <= 255; id++) {
        Populate();
        for (int copy = 0; copy < 60; copy++) {
            Bytes message = copy % 2 ? NoiseWithLength(id) : Noise(id, 1200), records;
            // The result is the length to which the message is cut. If the translation wrote
            // records, those are delivered, otherwise what remains of the message itself.
            message.resize(TranslateServerPacket(message, records));
            rig.ReceiveRecords(records.empty() ? message : records);
            rig.Step();
        }
        ASSERT_TRUE(NothingIsLost()) << "message " << id;
    }
}

TEST_F(DamagedMessages, NoiseUnderEveryIdOfTheClient) {
    for (int id = 65; id <= 253; id++) {
        Populate();
        // A positive size is fixed and gets 60 copies of just that length. A negative one means
        // that the message carries its own length, and gets 600 copies of varying length. Ids with
        // size 0 are skipped.
        const int size = GetProtocolSize(id);
        for (int copy = 0; copy < (size > 0 ? 60 : 600) && size != 0; copy++) {
            rig.ReceiveRecords(size > 0 ? Noise(id, size) : NoiseWithLength(id));
            rig.Step();
        }
        ASSERT_TRUE(NothingIsLost()) << "message " << id;
    }
}
