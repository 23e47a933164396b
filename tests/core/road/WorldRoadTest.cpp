/*
 * Leads one client through a whole visit to the world, from entering to leaving, and then in
 * again. Each step is a method of WorldRoad that delivers server messages or gives orders, then
 * checks the state of the core, the requests on the wire and the changes announced to the
 * interface. The steps share one rig and build on each other, so their order matters. What the rig
 * recorded is forgotten between steps, but the world stays as it is.
 */
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreInit.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/TeamOperationKind.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "net/BridgePort.h"
#include "tests/core/Consistency.h"
#include "tests/core/CoreRig.h"
#include "tests/core/road/RoadMessages.h"

using practice::Get;
namespace Says = ServerSays;
namespace Request = practice::GameRequest;
namespace Changed = CoreDataChangedId;

namespace {

// Turns each chat line into one string, such as "1 Bo: hello", so that channel, sender and text
// are compared together.
struct Chat : RecordingGameWorld {
    std::vector<std::string> lines;
    void LinuxChannelMessageArrival(uint32_t channel, const ChatLine& line) override {
        lines.push_back(std::to_string(channel) + " " + std::string(line.sender) + ": " +
                        std::string(line.text.bytes()));
    }
};

/// One visit to the world, told by the game server's own bytes.
struct WorldRoad : testing::Test {
    static constexpr uint32_t kAnn = 10001, kBo = 10002, kGoblin = 20001, kGuild = 777;

    // Also runs after Leave, where the same values show that the core starts afresh.
    void Enter() {
        rig.EnterWorld({.money = 50});
        ASSERT_TRUE(OwnNpc());
        EXPECT_EQ(OwnNpc()->GetMpsPos(), (MapPoint{5376, 10752}));
        EXPECT_EQ(OwnNpc()->m_nCurLife, 500);
        EXPECT_EQ(g_pCoreShell->GetGameData(GameDataKind::Money{}), 50);
    }

    void MeetOthers() {
        const int bo = rig.Meet(Says::OtherPlayer(kBo, "Bo")), goblin = rig.Meet({.id = kGoblin, .level = 3});
        EXPECT_EQ(NpcSet.GetRelation(OwnNpcIndex(), bo), NpcRelation::Ally);
        EXPECT_EQ(NpcSet.GetRelation(OwnNpcIndex(), goblin), NpcRelation::Enemy);
        EXPECT_EQ(Npc[goblin].m_nCurLifeMax, 300);

        rig.Receive(Says::StillThere(20002, 5400, 10800, 5));  // a stranger: the client asks who that is
        ASSERT_EQ(rig.Wire(Request::RequestNpc.id).size(), 1u);
        EXPECT_EQ(Get<uint32_t>(rig.wire.back(), 1), 20002u);
    }

    void WalkIntoTheNextRegion() {
        GoTo({5700, 10752}, ClientPlayer().m_bRun);
        // The request must be out before any frame has passed, and there may be only one.
        ASSERT_EQ(rig.wire.size(), 1u);
        EXPECT_EQ(rig.wire[0][0], Request::Run.id);
        EXPECT_EQ(Get<int>(rig.wire[0], 1), 5700);
        rig.Step(40);
        EXPECT_NEAR(OwnNpc()->GetMpsPos().x, 5700, 10);
        EXPECT_EQ(OwnNpc()->m_nActionState, NpcActionState::Stand);
        // The key has the region's row in the upper 16 bits and its column in the lower. After the
        // walk from x 5376 to 5700, column 12 is loaded ahead and column 9 behind has been let go.
        EXPECT_NE(SubWorld.FindRegion(10 << 16 | 12), kNoRegion);
        EXPECT_EQ(SubWorld.FindRegion(10 << 16 | 9), kNoRegion);
    }

    void GetAnItem() {
        rig.Receive(Says::PotionInBag(500, 7, 2, 1));
        const auto bag = g_pCoreShell->GetGameData(GameDataKind::InventoryItems{});
        ASSERT_EQ(bag.size(), 1u);
        EXPECT_EQ(Item[ItemSet.SearchID(500)].m_StackCount, 7);
        // Looks the potion up by its server id and by its place; both ways must lead to the same
        // item.
        EXPECT_EQ(ClientPlayer().m_ItemList.ItemAt({pos_equiproom, 2, 1}), ItemSet.SearchID(500));
        EXPECT_EQ(rig.ChangeNumbers().front(), Changed::ItemContainer::kNumber);
    }

    void JoinAParty() {
        rig.Receive(Says::Invitation(kBo, "Bo"));
        const auto asked = rig.Changes<Changed::Question>();
        ASSERT_EQ(asked.size(), 1u);
        EXPECT_EQ(std::pair(asked[0].kind, asked[0].asker), std::pair(QuestionKind::TeamInvitation, std::string("Bo")));

        // The value that came with the question goes back with the answer, to say which invitation
        // is meant. Accepting only sends a request; the members are known once the server's Party
        // message arrives.
        g_pCoreShell->TeamOperation(TeamOperationKind::AnswerInvite{asked[0].value, true});
        EXPECT_EQ(rig.Wire(Request::Team.id).size(), 1u);
        rig.Receive(Says::Party(kBo, "Bo", kAnn, "Ann"));
        const auto members = g_pCoreShell->TeamOperation(TeamOperationKind::GetMemberInfo{});
        ASSERT_EQ(members.size(), 2u);
        // The captain comes first, then the other member.
        EXPECT_EQ(members[0].name + members[1].name, "BoAnn");
        EXPECT_FALSE(rig.Changes<Changed::TeamChanged>().empty());
    }

    void HearALine() {
        rig.Receive(Says::ChatOn(1, kBo, "Bo", "hello"));
        EXPECT_EQ(chat.lines, std::vector<std::string>{"1 Bo: hello"});
    }

    void PageThroughAGuild() {
        for (const uint16_t page : {0, 1}) {
            ClientPlayer().m_Tong.ApplyLinuxTongMemberPage(kGuild, page, 0, 0);
            rig.Receive(Says::MemberStatus(kGuild, page, 90 + page, 0x12));
            // The status reply holds only ids and flags, so the client at once asks for the
            // member's name by itself. That makes two requests for each page and four for both.
            EXPECT_EQ(Get<int>(rig.wire.back(), 10), 90 + page);
            rig.Receive(Says::MemberName(kGuild, 90 + page, "Cy"));
        }
        EXPECT_EQ(rig.Wire(Request::TongExtension.id).size(), 4u);
        const auto pages = rig.Changes<Changed::TongMemberList>();
        ASSERT_EQ(pages.size(), 2u);
        // Page 1 starts at row 25, as pages are counted from 0 and hold 25 rows.
        EXPECT_EQ(pages[1].head.start, 25);
        EXPECT_EQ(pages[1].rows.at(0).name, "Cy");
        EXPECT_EQ(pages[1].rows.at(0).figure, TongFigure::Manager);
    }

    void AnswerADialog() {
        rig.Receive(Says::Question("Where to?|Home|The field", 2));
        const auto dialogs = rig.Changes<Changed::NpcDialog>();
        // The bars split the text: the first part is the question, the others are the answers in
        // order.
        ASSERT_EQ(dialogs.size(), 1u);
        EXPECT_EQ(dialogs[0].dialog.question.bytes(), "Where to?");
        EXPECT_EQ(dialogs[0].dialog.answers, (std::vector<std::string>{"Home", "The field"}));
        g_pCoreShell->OperationRequest(OperationKind::SelectMenuOption{1});
        ASSERT_EQ(rig.Wire(Request::SelectAnswer.id).size(), 1u);
        EXPECT_EQ(Get<int>(rig.wire.back(), 1), 1);
    }

    void ChangeMap() {
        const int own = OwnNpcIndex();
        // The own character keeps its index in Npc when the map changes, although its place and
        // surroundings are new.
        EXPECT_EQ(rig.EnterWorld({.map = 2, .x = 20000, .y = 30000, .frame = 2000}), own);
        EXPECT_EQ(SubWorld.MapPath(), "maps\\field");
        EXPECT_EQ(OwnNpc()->GetMpsPos(), (MapPoint{20000, 30000}));
        EXPECT_EQ(ItemSet.GetCount(), 0);  // the server describes all items anew
        // A minute without any word from the server about others; only the own character may be
        // left then.
        rig.Step(60 * kFramesPerSecond);
        EXPECT_EQ(NpcSet.GetCount(), 1);
    }

    // The session is reset before the core is released. The two frames afterwards run without a
    // loaded world, and the next Enter has to be able to load it again.
    void Leave() {
        g_pBridge->SessionReset();
        g_ReleaseCore();
        EXPECT_FALSE(SubWorld.IsLoaded());
        rig.Step(2);
    }

    CoreRig rig;
    Chat& chat = rig.Plug<Chat>(g_pGameWorld);
};

}  // namespace

TEST_F(WorldRoad, FromEnteringToEnteringAgain) {
    // The last steps repeat the first ones after Leave, with the same checks, so anything left
    // over from the first visit would show.
    for (const auto step :
         {&WorldRoad::Enter, &WorldRoad::MeetOthers, &WorldRoad::WalkIntoTheNextRegion, &WorldRoad::GetAnItem,
          &WorldRoad::JoinAParty, &WorldRoad::HearALine, &WorldRoad::PageThroughAGuild, &WorldRoad::AnswerADialog,
          &WorldRoad::ChangeMap, &WorldRoad::Leave, &WorldRoad::Enter, &WorldRoad::MeetOthers,
          &WorldRoad::WalkIntoTheNextRegion}) {
        rig.Forget();
        // An ASSERT inside a step only returns from that method. This wrapper ends the whole test,
        // so later steps do not run on a world that lacks what they need.
        ASSERT_NO_FATAL_FAILURE((this->*step)());
        ASSERT_TRUE(WorldIsConsistent());
    }
    EXPECT_TRUE(chat.boxes.empty());
}
