#include "core/item/ClientItemMove.h"
#include "core/player/KSellItem.h"
#include "core/player/KViewItem.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/ServerFeedback.h"
#include "tests/core/Allocations.h"
#include "tests/core/Consistency.h"
#include "tests/core/ItemServer.h"
#include "tests/core/protocol/InWorld.h"

#include <random>
#include <set>

using namespace std::chrono_literals;
using KProtocolProcess::ProcessNetMsg;
using Dispatch = InWorld;

TEST_F(Dispatch, OnlyMessagesWithAHandlerCountAsAWordOfTheServer) {
    std::set<int> handled{67, 68, 69, 70, 134, 135, 136, 137, 161, 202, 249, 250, 251, 252, 253};
    for (const auto& [first, last] : {std::pair{73, 132}, {142, 159}, {164, 168}, {181, 191}})
        for (int id = first; id <= last; id++) handled.insert(id);
    ASSERT_EQ(handled.size(), 109u);

    for (int id = 0; id < 256; id++) {
        rig.Wait(1s);
        player.m_ItemList.LockOperation();
        ProcessNetMsg(std::array{static_cast<uint8_t>(id)});
        EXPECT_EQ(ZqAutoServerFeedback::Read(0).receiveAge == 0, handled.contains(id)) << id;
        EXPECT_EQ(player.m_ItemList.IsLockOperation(), !handled.contains(id)) << id;
    }
    ProcessNetMsg({});
}

TEST_F(Dispatch, AMoveOfAnItemKeepsItsLock) {
    Own(7, TestItems::kRing);
    SendClientCmdMoveItemDrag({pos_equiproom, 0, 0}, {pos_equiproom, 1, 0});
    Hear(Record(Id::ChangeWeather));
    EXPECT_TRUE(player.m_ItemList.IsLockOperation());
}

TEST_F(Dispatch, AMessageThatIsCutShortChangesNothing) {
    const Message walk = Record(Id::NetCommandWalk).Put(1, kGoblin).Put(5, 5600).Put(9, 10700);
    const Message notice = Record(Id::ShowMsg, 12).Put<uint16_t>(3, 55);
    rig.Forget();
    ProcessNetMsg(std::span<const uint8_t>(walk).first(12));
    ProcessNetMsg(std::span<const uint8_t>(notice).first(11));
    EXPECT_EQ(goblin.m_nCmdKind, NPCCMD::None);
    EXPECT_TRUE(rig.changes.empty());
}

TEST_F(Dispatch, TheCommonestMessagesAllocateNothing) {
    const auto sync = [](uint32_t id, int x, int life = 0) {
        return Record(Id::SyncNpcMin).Put(1, id).Put(5, x).Put(9, 10700).Put(14, life).Put(18, -2048);
    };
    const struct {
        const char* what;
        Message message;
    } cases[] = {
        {"another cell", sync(kGoblin, 5600)},
        {"another region", sync(kGoblin, 5700)},
        {"followed on foot", sync(kGoblin, 5720).Put<uint8_t>(22, 3)},
        {"hurt, with states", sync(kGoblin, 5700, 1024).Put<uint8_t>(23, 0x0B).Put<uint8_t>(30, 1)},
        {"out of the window", sync(kBob, 50000)},
        {"back in it", sync(kBob, 5300)},
        {"asked for", sync(kNobody, 5300)},
        {"the own walk", Record(Id::NetCommandWalk).Put(1, kOwn).Put(5, 5400).Put(9, 10700)},
        {"a walk", Record(Id::NetCommandWalk).Put(1, kGoblin).Put(5, 5600).Put(9, 10700)},
    };
    rig.recording = false;
    for (const auto& c : cases) EXPECT_EQ(AllocationsIn([&] { ProcessNetMsg(c.message); }), 0u) << c.what;
    EXPECT_EQ(goblin.GetMpsPos(), (MapPoint{5700, 10700}));
    EXPECT_EQ(goblin.m_nCurLife, goblin.m_nCurLifeMax / 2);
    EXPECT_EQ(goblin.m_nCmdKind, NPCCMD::Walk);
    EXPECT_TRUE(NpcSet.IsNpcRequestExist(kNobody));
}

namespace {

/// Makes messages whose fields are noise, edge values, or what gets past a handler's first tests.
class Noise {
public:
    std::vector<uint8_t> Message(uint8_t id) {
        static constexpr int kSizes[] = {3, 5, 9, 13, 23, 43, 54, 57, 63, 122, 240, 300, 340, 432, 470, 1300, 4990};
        const int fixed = GetProtocolSize(id);
        std::vector<uint8_t> bytes(fixed > 0 ? fixed : Pick(kSizes) + Below(2) * Below(8));
        const int density = Below(3);
        for (uint8_t& byte : bytes) byte = density == 0 ? 0 : density == 1 ? Below(4) : Below(256);
        for (int words = Below(6); words > 0; words--) Put(bytes, 1 + Below(60), Pick(kEdges));
        Put(bytes, 1, Pick(kIds));
        if (Below(2)) Put(bytes, 5, 4500 + Below(1700)), Put(bytes, 9, 9000 + Below(3400));
        if (fixed <= 0) Address(id, bytes);
        bytes[0] = id;
        if (Below(20) == 0) bytes.resize(1 + Below(bytes.size()));
        return bytes;
    }
    int Below(size_t limit) { return m_random() % limit; }

private:
    static constexpr int kEdges[] = {-1, 0, 1, 255, 65535, -2048, INT32_MAX, INT32_MIN, 5400, 10700};
    static constexpr int kIds[] = {kOwn, kBob, kGoblin, kGoblin + 1, kGoblin + 2, 0};

    void Address(uint8_t id, std::vector<uint8_t>& bytes) {
        static constexpr int kKinds[] = {0x8001, 0x8003, 0x800C, 0x800D, 0x800E, 0x800F, 0x1001, 0x1009, 0x4517,
                                         0x1006, 0x2204, 0x0007, 0x0107, 0x0307, 0x0507, 0x0607, 100,    101,
                                         102,    32,     33,     34,     47,     0x0103, 0x0106, 0x0104, 32766};
        Put(bytes, 1, bytes.size() - 1, 2);
        if (id == 76) {
            Put(bytes, 34, 4500 + Below(1700)), Put(bytes, 38, 9000 + Below(3400)), Put(bytes, 42, Pick(kIds));
            Put(bytes, 48, Below(8) - 3, 2);
        } else if (id == 131 || id >= 250) {
            Put(bytes, 3, Below(2) ? Pick(kKinds) : Below(id == 131 ? 62 : 22), 2);
        } else {
            Put(bytes, 3, Pick(kIds));
        }
    }
    static void Put(std::vector<uint8_t>& bytes, size_t at, int32_t value, size_t width = 4) {
        if (at + width <= bytes.size()) std::memcpy(&bytes[at], &value, width);
    }
    template <size_t kCount>
    int Pick(const int (&values)[kCount]) {
        return values[Below(kCount)];
    }

    std::mt19937 m_random{9};
};

}  // namespace

TEST_F(Dispatch, DamagedMessagesLeaveTheWorldWhole) {
    Noise noise;
    rig.recording = false;
    for (int round = 0; round < 150; round++) {
        rig.EnterWorld();
        rig.Meet();
        rig.Meet(ServerSays::OtherPlayer(kBob, "Bob"));
        for (int count = 0; count < 300; count++) {
            const int id = noise.Below(4) ? 67 + noise.Below(116) : 249 + noise.Below(5);
            ProcessNetMsg(noise.Message(id));
            if (noise.Below(4) == 0) rig.Step();
        }
        ASSERT_TRUE(WorldIsConsistent()) << round;
        g_cViewItem.DeleteAll();  // the views hold pool records of their own
        g_cSellItem.DeleteAll();
        ASSERT_EQ(InconsistenciesOfItemList(), "") << round;
    }
}
