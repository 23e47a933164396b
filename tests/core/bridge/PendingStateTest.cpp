/*
 * Sends figures, task values and speeds before the character they belong to is there, and checks
 * that they are kept and reach it once it comes. What waits is shared state behind the bridge: it
 * ends with SessionReset, and for speeds the room is limited. The last two tests follow the guild
 * line of a character through its sources: a remembered line, a fellow's line, and the list of
 * names in tongname.flt.
 */
#include "base/file/Path.h"
#include "core/bridge/PendingState.h"
#include "core/bridge/TongDisplay.h"
#include "core/item/ZqPartnerBag.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/OperationKind.h"
#include "net/BridgePort.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>

using namespace ServerSays;

static Message Attributes() {
    Message message(Answer::CurrentAttributes, 40);
    message.Put<uint8_t>(3, 1);
    // The offset grows before each write, so the nine values land at 4, 8 and so on up to 36. The
    // 90 is thus at 16, where the present life is read, and the -80 at 20, where the mana is.
    int at = 0;
    for (const int value : {900, 800, 700, 90, -80, 70, 6, 13, 14}) message.Put(at += 4, value);
    return message;
}

static Message Resistances() {
    // Values stand four bytes apart from offset 1 on, so 25 is the seventh of them, read back as
    // cold, and 97 the twenty-fifth, read back as the last of the resist words.
    return Message(Answer::Resistances).Put(1, 30).Put(21, 10).Put(5, 5).Put(25, 40).Put(97, 7);
}

TEST(PendingState, OwnFiguresApplyAtOnceOrWhenThePlayerIsThere) {
    for (const bool early : {false, true}) {
        CoreRig rig;
        if (!early) rig.EnterWorld();
        rig.Receive(Attributes());
        rig.Receive(Resistances());
        if (early) {
            // The early run brings the character in message by message: the world, a player with
            // the own id, then the own figures. By the end of these the waiting values must have
            // reached it.
            rig.Receive(World(1, 5376, 10752, 1000));
            rig.Meet(OtherPlayer(Own{}.id, "Ann"));
            rig.Receive(OwnFigures({}));
        }
        const KNpc& own = *OwnNpc();
        EXPECT_EQ(own.m_nCurLifeMax, 900);
        EXPECT_EQ(own.m_nCurLife, 90);
        // The message says -80; mana below zero is kept as 0.
        EXPECT_EQ(own.m_nCurMana, 0);
        EXPECT_EQ(own.m_nCurJumpSpeed, 14);
        EXPECT_EQ(own.m_nCurResist[kElementFire], 30);
        EXPECT_EQ(own.m_nCurResist[kElementCold], 40);
        EXPECT_EQ(own.m_nResistWords.back(), 7);
        // False from both calls means that they found nothing left to apply, in either run.
        EXPECT_FALSE(ZqApplyLinuxPendingCurrentAttributes() || ZqApplyLinuxPendingSyncResist());
    }
}

TEST(PendingState, TaskValuesWaitForThePlayerButNotForTheNextSession) {
    CoreRig rig;
    rig.Receive(Message(Answer::TaskValue).Put(1, 7).Put(5, 1));
    // The reset drops the value for task 7, which is why it reads 0 after the player has entered,
    // while the values sent afterwards arrive.
    g_pBridge->SessionReset();
    rig.Receive(Message(Answer::TaskValue).Put(1, TaskId::Repute).Put(5, 1));
    // An entry takes eight bytes, the id and then the value, so entry 79 counted from zero begins
    // at 1 + 79 * 8 = 633. The 55 comes after the single value 1 for the same task and wins.
    rig.Receive(Message(Answer::TaskValues).Put(1, TaskId::Repute).Put(5, 55).Put(633, TaskId::Fortune).Put(637, 66));
    EXPECT_FALSE(ZqApplyLinuxPendingTaskValues());

    rig.EnterWorld();
    EXPECT_EQ(ClientPlayer().m_Task.GetSaveVal(7), 0);
    EXPECT_EQ(ClientPlayer().m_Task.GetSaveVal(TaskId::Repute), 55);
    EXPECT_EQ(ClientPlayer().m_Repute.GetReputeValue(), 55);
    EXPECT_EQ(ClientPlayer().m_FuYuan.GetFuYuanValue(), 66);

    rig.Receive(Message(Answer::TaskValue).Put(1, 10000).Put(5, 1));
    EXPECT_FALSE(ZqApplyLinuxPendingTaskValues());
}

// After a reconnect the server may speak of the partner before it names the new character.
TEST(PendingState, ThePartnerBagIsOpenForWhicheverCharacterThePlayerHas) {
    CoreRig rig([](GameFolder& folder) {
        folder.AddLoose("settings/partner/partner_bag.ini", "[Level]\nLevel1=0,4\nLevel2=2,1\n");
    });
    // Applies waiting values right after the message, so the level counts whether or not the
    // message itself could set it.
    const auto tellLevel = [&](int level) {
        rig.Receive(Message(Answer::TaskValue).Put(1, ZqPartnerBag::kLevelTask).Put(5, level));
        ZqApplyLinuxPendingTaskValues();
    };
    rig.EnterWorld();
    tellLevel(2);
    // The level was told while the first character was there. The second has another id and must
    // still get the 2, the first figure of Level2 in the table; Level1 then gives 0.
    rig.EnterWorld({.id = Own{}.id + 1});
    EXPECT_EQ(Perform(OperationKind::PartnerBagGrid{}), 2);
    tellLevel(1);
    EXPECT_EQ(Perform(OperationKind::PartnerBagGrid{}), 0);
}

TEST(PendingState, SpeedsWaitForTheNewest256Characters) {
    CoreRig rig;
    rig.EnterWorld();
    // Sends 257 speeds for 256 places, with ids 30001 to 30257. The oldest, 30001, has to make
    // way, and 30002 is the oldest one still kept.
    for (uint32_t id = 1; id <= 257; id++) ZqApplyLinuxPlayerSpeeds(30000 + id, {.run = 17, .attack = 12});

    EXPECT_NE(::Npc[rig.Meet(OtherPlayer(30001, "Bo"))].m_nCurRunSpeed, 17);
    const KNpc& kept = ::Npc[rig.Meet(OtherPlayer(30002, "Cy"))];
    EXPECT_EQ(kept.m_nCurRunSpeed, 17);
    // The waiting entry names no walk speed, and applying it must not leave the character with a
    // walk speed of 0.
    EXPECT_GT(kept.m_nCurWalkSpeed, 0);
    EXPECT_EQ(kept.m_shAttackSpeedOverride, 12);
    EXPECT_EQ(kept.m_shCastSpeedOverride, -1);  // it has that speed anyway
}

TEST(TongDisplay, OwnLineThenAFellowsThenTheList) {
    CoreRig rig([](GameFolder& folder) { folder.AddLoose("settings/tongname.flt", "Lotus\r\n\r\nPine\n"); });
    // Guilds are known by the hash of their name, so the list is searched by id; its mixed line
    // ends and the empty line must not get into a name.
    const uint32_t lotus = g_FileName2Id("Lotus");
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, lotus, "elder"), "Lotus elder");
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, lotus, ""), "Lotus");
    // 77 is the id of no listed name, so the title stands alone, whereas id 0 gives an empty line
    // even with a title.
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, 77, "elder"), "elder");
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, 0, "elder"), "");

    ZqRememberLinuxTongDisplayText(1, lotus, "Lotus master\r\n");
    // Player 2 brings its guild at offset 20 and its title at 24. Player 3 has no line of its own
    // and gets that of player 2, not the "Lotus master" told earlier for player 1.
    rig.Receive(Message(Answer::SyncPlayer, 30).Put(9, 2).Put(20, lotus).Text(24, "guard"));
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, lotus, ""), "Lotus master");
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(3, lotus, ""), "Lotus guard");
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, g_FileName2Id("Pine"), ""), "Pine");  // it has changed its guild

    // With players 1 and 2 these ids make 513 lines. Player 1 has lost its own and now gets a
    // fellow's, cut from 70 to 63 characters, while player 2 still has its line.
    for (uint32_t id = 3; id <= 513; id++) ZqRememberLinuxTongDisplayText(id, lotus, std::string(70, 'x'));
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(1, lotus, ""), std::string(63, 'x'));
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(2, lotus, ""), "Lotus guard");
    g_pBridge->SessionReset();
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(2, lotus, ""), "Lotus");
}

TEST(TongDisplay, TheOwnLineComesFromTheGuildOrElseFromTheList) {
    CoreRig rig([](GameFolder& folder) { folder.AddLoose("settings/tongname.flt", "Lotus\n"); });
    KNpc& own = ::Npc[rig.EnterWorld()];
    // The comma operator refreshes the line first and then reads it, so each check sees the
    // present state of the character.
    const auto line = [&] { return RefreshOwnGuildDisplay(), own.m_szTongDisplay; };
    own.m_nTongNameId = g_FileName2Id("Lotus");
    EXPECT_EQ(line(), "Lotus");
    // Without a guild the line must become empty and not keep the "Lotus" of the step before.
    own.m_nTongNameId = 0;
    EXPECT_EQ(line(), "");
    // "Pine" is not in the list and the name id is still 0, so both the name and the title come
    // from the guild the player joined.
    ClientPlayer().m_Tong.Join("Pine", TongFigure::Manager, 1, "elder", "Bo");
    EXPECT_EQ(line(), "Pine elder");
}
