#include "core/item/KItemSet.h"
#include "core/player/KPlayerSet.h"
#include "core/player/KTeam.h"
#include "tests/base/Damage.h"
#include "tests/core/player/PlayerTest.h"

using DamagedInput = PlayerTest;

TEST_F(DamagedInput, MessagesOfSyncPartyAndTradeLeaveListAndPoolConsistent) {
    const Message fullSync =
        Message({68, 88}).Put(1, kAnn).Put<uint8_t>(5, 10).Put(9, 500).Put(29, 0x140014).Put(70, 1000);
    const Message party = Message({94, 306}).Put(2, kAnn).Put(6, kBob).Text(34, "Ann").Text(66, "Bob");
    const Message trade = Message({118, 10}).Put<uint8_t>(1, 2).Put(2, kBob);
    const Message records[] = {
        fullSync,
        party,
        trade,
        Message({92, 5}).Put(1, 70),
        Message({107, 30}).Put<uint8_t>(5, 11).Put(18, 600),
        Message({109, 14}).Put<uint8_t>(1, 3).Put(2, 30),
        Message({114, 13}).Put(1, 100).Put(9, 300),
        Message({96, 5}),
        Message({98, 3}),
        Message({99, 5}).Put(1, kBob),
        Message({100, 38}).Put(2, kCid).Text(6, "Cid"),
        Message({101, 5}).Put(1, kBob),
        Message({102, 13}).Put(1, kBob).Put(5, kAnn),
        Message({108, 6}).Put(2, kBob),
        Message({122}, 10).Put(3, kBob).Text(7, "Bob"),
        Message({119}, 12).Put(3, kBob).Put<uint8_t>(7, 5).Text(8, "sale"),
        Message({120, 5}).Put(1, 5),
        Message({121, 2}),
        Message({123, 13}).Put(9, 1),
        Message({137, 13}).Put(5, kBob),
    };
    MeetPlayer(kBob, "Bob");
    for (const Message& record : records) {
        const Bytes good = BytesOf(record);
        WithDamagedCopies(engine::asText(good), [&](const std::string& damaged) {
            for (const Message& before : {fullSync, party}) rig.ReceiveRecords(before);
            Give({}, {pos_equiproom});
            rig.ReceiveRecords(trade);
            player.m_ItemList.AutoMoveItem({pos_equiproom}, {pos_traderoom});
            Give({}, {pos_trade1});

            Bytes bytes(damaged.begin(), damaged.end());
            if (!bytes.empty()) bytes[0] = good[0];
            rig.ReceiveRecords(bytes);
            Play(1);
            rig.Forget();

            const KItemList& items = player.m_ItemList;
            ASSERT_EQ(ItemSet.GetCount(), items.GetItemCount()) << int{good[0]};
            for (const ItemListSlot& slot : items.Items()) ASSERT_EQ(items.ItemAt(slot.pos), slot.item) << int{good[0]};
            ASSERT_LE(g_Team.GetMemberInfo().size(), 8u);
        });
    }
}

TEST_F(DamagedInput, LevelTablesDoNoHarm) {
    const std::string table =
        "Titles\n1\t2147483647\t2147483647\t-2147483648\t9\t0\t0\t0\t0\t2147483647\t-2147483648\n";
    WithDamagedCopies(table, [&](const std::string& damaged) {
        for (const char* name : {"level_exp", "level_add", "level_lead_exp"})
            rig.folder.AddLoose(t_sprintf("settings/npc/player/%s.txt", name), damaged);
        PlayerSet.m_LevelAdd.Init();
        PlayerSet.m_LeadExp.Init();
        rig.Receive(ServerSays::OwnFigures({}));
        player.LevelUp();
        player.AddLeadExp(INT32_MAX);
        ASSERT_EQ(own.m_nLevel, 11);
    });
}
