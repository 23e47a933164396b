/*
 * Checks what Lua scripts can read and change in a running game: tasks, quest texts, items and the
 * bag, skills, neighbours, cast effects and the walk to a place on the map. State is set up in C++
 * through the rig, then script lines run and their results are compared as text. Where an effect
 * leaves through a port, a small recording class is plugged in and read afterwards. The rows of
 * one Expect share the rig and run in order, so later rows see what earlier ones changed.
 */
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/NpcPicturePort.h"
#include "core/shell/CoreTables.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"
#include "tests/core/script/ScriptRig.h"

using namespace CoreDataChangedId;

TEST(ScriptTasks, Values) {
    ScriptRig rig;
    struct Tracker : RecordingGameWorld {
        std::vector<int> refreshed;
        void upTaskdata(int task) override { refreshed.push_back(task); }
    };
    // Plug hands back the object that now stands behind g_pGameWorld, so the test can read what
    // the scripts made it record.
    const auto& tracker = rig.Plug<Tracker>(g_pGameWorld);
    // Task numbers end at 9999 and temporary ones at 3999. GetDeathSkill reads the same store that
    // SetTask writes, so it answers 7 - 2 = 5, while writing to 10000 changes nothing.
    rig.Expect({
        {"SetTask(9999, 7) AddTask(9999, -2) SetDeathSkill(10000, 1) return GetDeathSkill(9999), GetTask(10000)",
         "5,0"},
        {"SetTaskTemp(9, 3, 8) SetTaskTemp(6) return GetTaskTemp(7, 3), GetTaskTemp()", "8,6"},
        {"SetTaskTemp(4000, 1) return GetTaskTemp(4000), GetTaskTemp(-1), GetTaskTemp(3999)", "nil,nil,0"},
        {"SetStringTask(-1, '007') SetStringTask(-1) return GetStringTask(-1), GetStringTask(2)", "'007',''"},
        {"return SetNpcTimer(1, 4), SetNpcTimer(2), GetNpcTimer(1), GetNpcTimer(2)", "1,1,4,nil"},
    });
    // One refresh for SetTask and one for AddTask; the number out of range causes none.
    EXPECT_EQ(tracker.refreshed, (std::vector{9999, 9999}));

    KPlayerTask& task = ClientPlayer().m_Task;
    task.SetClearVal(9999, 1);
    EXPECT_EQ(task.GetClearVal(9999), 1);
    // Clear values and saved values are separate under the same number. Only the first is zeroed,
    // and the 5 that the script saved above stays.
    task.ClearTempVar();
    EXPECT_EQ(std::pair(task.GetClearVal(9999), task.GetSaveVal(9999)), std::pair(0, 5));
}

TEST(ScriptTasks, QuestTextsBecomeChanges) {
    ScriptRig rig;
    rig.Run(
        R"(NewTask_TaskTextOut(4, '<color=red>Go') NewTask_DetailTextOut(4, 'there', 2) TraceTask_TextOut(5, 'now', 3)
               NewTask_AddNpcFindPath(1, 2, 3, 4, 5) NewTask_AddNpcFindPath(1, 2, 3, 4, 5, 6) TraceTask(7, 8, 9))");
    // Quest texts and paths raise the same number, 72, so below they are told apart by type.
    ASSERT_EQ(rig.ChangeNumbers(), (std::vector{72, 72, 80, 72, 72, 79}));
    const auto log = rig.Changes<TaskClientUpdate>();
    EXPECT_EQ(std::tuple(log[0].message.kind, log[0].message.text, log[0].line),
              std::tuple(4, TEncodeText("<color=red>Go"), 0));
    EXPECT_EQ(log[1].line, 2);
    const auto paths = rig.Changes<TaskClientPath>();
    const KTaskPathInfo& path = paths[0].path;
    // The arguments fill the path from the second one on, and a missing sixth becomes -1.
    EXPECT_EQ(std::tie(path.key, path.mapId, path.x, path.y, path.extra), std::tuple(2, 3, 4, 5, -1));
    EXPECT_EQ(paths[1].path.extra, 6);
}

TEST(ScriptQueries, ItemsAndBag) {
    ScriptRig rig;
    ItemRecipe recipe = TestItems::kArmor;
    recipe.level = 3;
    recipe.series = 2;
    recipe.seed = 77;
    const int armor = ItemSet.AddCilentItem(recipe);
    Item[armor].m_ID = 1;
    // The armor covers 2 x 3 = 6 cells, which is why 54 of the 60 are free until SetRoomNull
    // empties the room.
    ClientPlayer().m_ItemList.Add(armor, {pos_equiproom, 2, 0});
    ClientPlayer().m_ItemList.SetRoomMoney(room_equiproom, 250);
    // Indexes are known only once the items exist, so they are handed to the scripts as globals.
    rig.Run("a = " + std::to_string(armor) + " gold = " + std::to_string(ItemSet.AddGold(TestItems::kGoldArmor)) +
            " platinum = " + std::to_string(ItemSet.AddGold(TestItems::kPlatinumSword)) +
            " potion = " + std::to_string(ItemSet.AddCilentItem(TestItems::kLifePotion)));
    // The rows alter the items as they go. With no durability left the quality of the armor
    // changes from 1 to 2. Special parameters are numbered 1 to 6, so the seventh is refused and
    // the 9 stays in the sixth place.
    rig.Expect({
        {"return GetItemProp(a)", "0,2,0,3,2,77"},
        {"return GetItemName(a), GetItemLevel(a), GetItemSeries(a), GetItemPrice(a), GetItemWidth(a), GetItemHeight(a)",
         "'armor',3,2,300,2,3"},
        {"return GetItemProp(0)", "0"},
        {"return GetItemName(1024), GetItemPrice(1024), IsItemStackable(1024), GetItemLevel(-1)", "nil,-1,-1,0"},
        {"return IsItemStackable(a), IsItemStackable(potion)", "0,1"},
        {"return GetGlodEqIndex(gold), GetPlatinaEquipIndex(gold), GetPlatinaEquipIndex(platinum)", "2,0,1"},
        {"return GetMaxDurability(a), GetItemQuality(a), GetRepairDurPrice(a)", "40,1,3000"},
        {"SetCurDurability(a, 0) SetCurDurability(gold, 0) return GetCurDurability(a), GetItemQuality(a), "
         "GetItemQuality(gold)",
         "0,2,5"},
        {"return SetSpecItemParam(a, 6, 9), SetSpecItemParam(a, 7, 9), GetItemAllParams(a), GetTotalMagicLevel(a)",
         "1,0,{0,0,0,0,0,9},1"},
        {"return GetItemParam(a, 6), GetItemParam(a, 7), GetItemMagicLevel(a, 6), GetItemMagicLevel(a, 0)",
         "9,0,9,nil"},
        {"return CalcFreeItemCellCount(), CalcEquiproomItemCount(0, 2, 0, 3), GetGoldCoinCount()", "54,1,250"},
        {"return GetPositionCount(2, 3), GetPositionCount(3, 8), GetPositionCount(0, 1)", "6,0,0"},
        {"return SetRoomNull(0), SetRoomNull(16), CalcFreeItemCellCount()", "1,0,60"},
    });
}

TEST(ScriptQueries, PlayerSkillsAndNeighbours) {
    ScriptRig rig([](GameFolder& folder) {
        SkillTables::Usual()(folder);
        folder.AddLoose("settings/npcres/npcreskind.txt", "Name\tKind\tFolder\ngoblin\t0\tspr\\goblin\n");
        folder.AddLoose("settings/npcres/npcnormalres.txt", "Name\tStand\tWalk\ngoblin\tstand.spr\twalk.spr\n");
    });
    rig.Receive(ServerSays::Skills({{10, 4}}));
    // Gives aura a name without the player having learned it. HaveMagic answers -1 for it just as
    // for flight, which is not in the table.
    g_OrdinSkillsSetting.LoadText(
        "SkillName\tSkillId\nfireball\t10\naura\t12\n");  // rows are found by their first cell
    ClientPlayer().m_nExp = 33;
    // The player stands in cell 168, 336, whose corner is 5376, 10752 at 32 units a cell. This npc
    // is 24 units from it and the next one 424, so a range of 24 finds only the first.
    const std::string near = std::to_string(rig.Meet({.id = 1, .x = 5400, .y = 10752, .level = 7}));
    const std::string far = std::to_string(rig.Meet({.id = 2, .x = 5800, .y = 10752}));
    rig.Expect({
        {"return GetWorldPos()", "1,168,336"},
        {"return GetLevel(), GetLevel(" + near + "), GetLevel(600), GetExp()", "10,7,0,33"},
        {"return GetLastFactionNumber(), GetFaction() == GetLastAddFaction()", "-1,1"},
        {"return HaveMagic(10), HaveMagic('fireball'), HaveMagic('aura'), HaveMagic('flight')", "4,4,-1,-1"},
        {"return GetSkillName(10, 4), GetSkillName(10, 64), MagicAttrib2Str(85), MagicAttrib2Str(999)",
         "'fireball','','lifemax_v','normal_end'"},
        {"return GetAroundNpcList()", "{" + near + "," + far + "},2"},
        {"return GetAroundNpcList(24)", "{" + near + "},1"},
        {"return GetMaskActionSpr(2, 2)", "'\\spr\\goblin\\walk.spr'"},
        {"return GetMaskActionSpr(3, 2)", ""},
    });

    // Without an index the words go to the player's own character.
    rig.Run("NpcChat('mine') NpcChat(" + near + ", 'theirs')");
    EXPECT_EQ(Npc[rig.own].m_szChatText.bytes(), "mine");
    EXPECT_EQ(Npc[std::stoi(near)].m_szChatText.bytes(), "theirs");
}

TEST(ScriptQueries, CastSkillShowsAnEffectOnlyForThePlayer) {
    struct Pictures : NpcPicturePort {
        std::vector<std::pair<int, int>> effects;
        void SetInstantSpr(int npc, int effect) override { effects.push_back({npc, effect}); }
    };
    ScriptRig rig;
    const int goblin = rig.Meet();
    const auto& pictures = rig.Plug<Pictures>(g_pNpcPicture);
    // The first call comes before PlayerIndex is set and shows nothing. After that 0 aims at the
    // player and 1 at the npc whose index follows, while 2 shows nothing.
    rig.Run("CastSkill(0, 0, 1) PlayerIndex = 1 CastSkill(0, 0, 2) CastSkill(2, 1, 4) CastSkill(1, " +
            std::to_string(goblin) + ", 3)");
    EXPECT_EQ(pictures.effects, (std::vector<std::pair<int, int>>{{rig.own, 2}, {goblin, 3}}));
}

TEST(ScriptQueries, TheWalkStartsOnlyWhenThePathFollowerIsFree) {
    struct Follower : AssistantPort {
        // These values leave the follower free to walk; the test spoils one condition at a time.
        bool on = true, walking = false, hasGrid = true;
        std::vector<MapCell> targets;
        bool IsSwitchedOn() const override { return on; }
        bool IsWalking() const override { return walking; }
        bool HasPathGrid() const override { return hasGrid; }
        bool WalkPath(MapCell, MapCell to) override { return targets.push_back(to), true; }
    };
    struct Land : PlacePort {
        // Cells are 32 units wide, so 64, 96 becomes the cell 2, 3.
        std::optional<MapCell> checkPos(int x, int y) const override { return MapCell{x / 32, y / 32}; }
    };
    ScriptRig rig;
    rig.Plug<Land>(g_pPlace);
    auto& follower = rig.Plug<Follower>(g_pAssistant);
    // Each flag is flipped, tried and flipped back, so a single obstacle stands in the way at a
    // time. Flipping suits both senses: two of them block when true, hasGrid when false.
    for (bool* const obstacle : {&Npc[rig.own].m_bAutoPlay, &follower.walking, &follower.hasGrid}) {
        *obstacle = !*obstacle;
        rig.Run("ST_SyncMiniMapObj(32, 32)");
        *obstacle = !*obstacle;
    }
    rig.Run("ST_SyncMiniMapObj(64, 96)");
    // A set counts different messages, so each obstacle needs a text of its own.
    EXPECT_EQ(std::set(rig.scene.boxes.begin(), rig.scene.boxes.end()).size(), 3u);
    // A single target proves that none of the three blocked calls got as far as WalkPath.
    EXPECT_EQ(follower.targets, (std::vector<MapCell>{{2, 3}}));
}
