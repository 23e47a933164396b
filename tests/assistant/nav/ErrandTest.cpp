#include "assistant/nav/ZqMinimapPath.h"
#include "core/player/PersonInteraction.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/world/KNpcSet.h"
#include "core/world/KObjSet.h"
#include "tests/assistant/nav/NavRig.h"
#include "tests/core/SkillTables.h"
#include "tests/core/world/WorldFiles.h"

namespace {

/// What the player can have the character do, and what the server hears of it once that has run its course.
struct Order {
    const char* name;
    std::function<void()> give;
    MapPoint place;  ///< to which the last goal leads
    int near;        ///< map pixels from it; -1: no goal is told
    const char* heard;
};

struct Errands : NavRig {
    static constexpr uint32_t kElder = 30001, kMonster = 20001;

    Errands()
        : NavRig([](GameFolder& folder) {
              AddObjectTable(folder);
              SkillTables::Usual().Skill(kPeacefulSkill, {{"SkillStyle", 2}, {"TargetSelf", 1}})(folder);
          }) {
        Receive(ServerSays::Skills({{53}, {SkillTables::kFireball}, {kPeacefulSkill}}));
        ClientPlayer().SetLeftSkill(SkillTables::kFireball);
    }

    /// As when the scene hears a tap on bare ground.
    static void Tap(MapPoint point) {
        g_pCoreShell->LockSomeoneAction(0);
        g_pCoreShell->LockObjectAction(0);
        SubWorld.LookAt(Here());
        g_pCoreShell->GotoWhere(TouchAt(point).x, TouchAt(point).y);
    }

    /// The character stands at its place and has nothing to do.
    void BeginAnew() {
        g_pAssistant->ResetWalk(true);
        ZqClearLocalInteraction(OwnNpcIndex());
        PutAt(home);
        Meet({.id = kElder, .x = elder.x, .y = elder.y, .row = 1, .kind = 3, .camp = 6});
        Meet({.id = kMonster, .x = monster.x, .y = monster.y});
        if (!ObjSet.FindID(1000)) ObjSet.ClientAdd({.serverId = 1000, .dataId = kCoins, .point = loot});
        Play(6);
        Forget();
    }

    /// All but the goals, each kind once.
    std::string Heard() const {
        std::string heard;
        for (const Bytes& message : sent)
            for (const auto& [id, name] : {std::pair{ClientMessageId::Sit, "sit "},
                                           {ClientMessageId::DialogNpc, "talk "},
                                           {ClientMessageId::PickUp, "pick "},
                                           {ClientMessageId::Skill, "skill "}})
                if (ClientMessageId(message[0]) == id && heard.find(name) == std::string::npos) heard += name;
        return heard;
    }

    const MapPoint home = At(8, 16), elder = At(8, 0), monster = At(-6, 16), loot{home.x + 110, home.y};
    const MapPoint ground{home.x + 20, home.y + 250}, beyond = At(4, 8);
};

}  // namespace

TEST_F(Errands, EachOrderEndsTheOneBefore) {
    const Order orders[] = {
        {"tap", [&] { Tap(ground); }, ground, 2, ""},
        {"path", [&] { ZqMinimapPath::Start(beyond); }, beyond, kCellSize, ""},
        {"talk", [&] { g_pCoreShell->LockSomeoneAction(NpcSet.SearchID(kElder)); }, elder, 250, "talk "},
        {"fight", [&] { g_pCoreShell->LockSomeoneAction(NpcSet.SearchID(kMonster)); }, monster, 0, ""},
        {"pick", [] { g_pCoreShell->clientPickItem(); }, loot, 0, "pick "},
        {"sit", [] { g_pCoreShell->OperationRequest(OperationKind::MotionState{OperationKind::Motion::ToggleSit}); },
         home, -1, "sit "},
    };
    for (const Order& errand : orders)
        for (const Order& order : orders) {
            if (&errand == &order || errand.near < 0) continue;
            SCOPED_TRACE(std::string(errand.name) + ", then " + order.name);
            BeginAnew();
            errand.give();
            Play(4);
            Forget();
            order.give();
            Play(2 * KPlayer::kMovePause);
            EXPECT_LE(RunRequests().size(), 4u);
            Play(80);
            EXPECT_EQ(Heard(), order.heard);
            if (order.near < 0) {
                EXPECT_EQ(ClientMessageId(sent.back()[0]), ClientMessageId::Sit);
            } else {
                ASSERT_FALSE(RunRequests().empty());
                EXPECT_LE(Distance(RunRequests().back(), order.place), order.near);
            }
        }
}

TEST_F(Errands, OnAPathTheButtonsCastOnlyTheLeapAndTheWalkGoesOn) {
    const std::pair<std::function<void()>, bool> buttons[] = {
        {[] { g_pCoreShell->MainAttack(AttackSide::Left); }, false},
        {[] { g_pCoreShell->UseSkill(0, 0, SkillTables::kFireball, AttackSide::Right); }, false},
        {[] { g_pCoreShell->UseSkill(0, 0, kPeacefulSkill, AttackSide::Direct); }, true},
    };
    for (const auto& button : buttons) {
        const auto& [press, casts] = button;
        SCOPED_TRACE(&button - buttons);
        BeginAnew();
        ZqMinimapPath::Start(beyond);
        Play(4);
        Forget();
        press();
        g_pAssistant->ActivateWalk();  // a drawn frame comes before the next logic frame
        Step();
        EXPECT_EQ(OwnNpc()->m_nActionState == NpcActionState::Magic, casts);
        Play(90);
        EXPECT_EQ(Heard(), casts ? "skill " : "");
        ASSERT_FALSE(RunRequests().empty());
        EXPECT_LE(Distance(RunRequests().back(), beyond), kCellSize);
    }
}
