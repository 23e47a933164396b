#include "base/ClientState.h"
#include "base/data/KTabFileCtrl.h"
#include "base/file/FileTools.h"
#include "base/file/KFile.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "engine/io/Files.h"
#include "game/KgameWorldVN.h"
#include "scene/draw/WorldView.h"
#include "tests/flow/Road.h"
#include "widgets/MessageBox.h"

#include <algorithm>

using practice::Conduct;
using practice::Step;

namespace {

class WorldRoad : public Road {
protected:
    static constexpr std::string_view kName = "Vân Phong";

    void TearDown() override {
        const auto notes = server.TakeNotes();
        EXPECT_EQ(notes.failedChecks, (std::map<std::string, int>()));
        EXPECT_EQ(stage.alerts(), std::vector<std::string>());
    }

    static MapPoint Here() { return OwnNpc()->GetMpsPos(); }
    int DistanceFromServersView() {
        const auto there = server.PositionOf(character);
        return Distance(Here(), {there.x, there.y});
    }
    bool IsReconnecting() const { return stage.find("relink"); }
    void Pass(engine::Seconds time) { stage.step(50ms, static_cast<int>(time / 50ms)); }
};

}  // namespace

TEST_F(WorldRoad, EntersWalksLeavesAndComesBack) {
    ASSERT_TRUE(EnterAsNew(kName));
    EXPECT_EQ(SubWorld.m_nMapId, sample::MapId::Village);
    Pass(2s);
    SavePicture("11-village");

    const MapPoint start = Here();
    Tap(engine::Vec2{620, 292});
    Pass(1.5s);
    EXPECT_NEAR(Here().x, start.x + 100, 20);
    EXPECT_LT(DistanceFromServersView(), 40);

    stage.down({120, 120});
    stage.move({50, 120});
    Pass(1s);
    SavePicture("11-stick");
    stage.up();
    Pass(1s);
    const MapPoint left = Here();
    EXPECT_LT(left.x, start.x);
    EXPECT_LT(DistanceFromServersView(), 40);

    ASSERT_TRUE(LeaveWorld());
    ASSERT_TRUE(EnterAgain());
    EXPECT_LT(Distance(Here(), left), 40);
    Pass(1s);
    SavePicture("11-back");
}

TEST_F(WorldRoad, ACutConnectionBringsTheBoxAndThenTheWorldAgain) {
    ASSERT_TRUE(EnterAsNew(kName));
    server.Cut(character);
    ASSERT_TRUE(Reaches("relink"));
    Pass(1s);
    SavePicture("12-reconnect");
    Pass(3.5s);
    ASSERT_TRUE(stage.until([&] { return !IsReconnecting(); }));
    Pass(1s);

    const MapPoint start = Here();
    Tap(engine::Vec2{620, 292});
    Pass(1.5s);
    EXPECT_GT(server.PositionOf(character).x, start.x + 60);
}

// A server may push a table that names a script, and the file of that name beside it.
TEST_F(WorldRoad, WhatAServerPushedRunsInNoLaterStart) {
    ASSERT_TRUE(EnterAsNew(kName));
    std::string table = KPakFile::ReadText("\\settings\\npcs.txt").value_or("");
    std::ranges::replace(table, '\n', '\r');  // the line ends of tables that can be changed
    KTabFileCtrl characters;
    characters.LoadText(table);
    ASSERT_GT(characters.GetHeight(), 1);
    const int column = characters.InsertNewCol("LevelScript");
    for (int row = 2; row <= characters.GetHeight(); row++)
        characters.WriteString(row, column, "\\settings\\level.txt");
    ASSERT_TRUE(g_CreateFolder("/settings/npcs.txt") && characters.Save("\\settings\\npcs.txt"));
    ASSERT_TRUE(KFile::Save("\\settings\\level.txt", "writeto('ran.txt') write('x') writeto()"));

    ASSERT_TRUE(Update());
    ASSERT_TRUE(EnterAgain());
    Pass(1s);
    EXPECT_GT(NpcSet.GetCount(), 1);
    EXPECT_FALSE(KFile().Open("\\ran.txt"));
}

// A game script that looks for an unguarded function among those at work, from a replacement and from an error handler.
TEST_F(WorldRoad, NoScriptOfTheGameLeavesItsFolder) {
    constexpr std::string_view kScript = "\\script\\npclevelscript\\npclevelscript.lua";
    ASSERT_TRUE(EnterAsNew(kName));
    const std::string outside = g_GetRootPath() + "/../outside.txt";
    std::string script = KPakFile::ReadText(kScript).value_or("");
    ASSERT_FALSE(script.empty());
    script +=
        "\nfunction Probe()\n"
        "  local level, at = 2, getinfo(2, 'fS')\n"
        "  while at do\n"
        "    if at.what == 'C' then call(at.func, {'" +
        outside +
        "', 'w'}, 'x', nil) end\n"
        "    level = level + 1 at = getinfo(level, 'fS')\n"
        "  end\n"
        "  writeto('probed.txt') write('x') writeto()\n"
        "end\n"
        "gsub('x', 'x', Probe)\n"
        "_ERRORMESSAGE = Probe dostring('openfile()')\n";
    ASSERT_TRUE(g_CreateFolder("/script/npclevelscript/npclevelscript.lua") && KFile::Save(kScript, script));

    ASSERT_TRUE(Update());
    ASSERT_TRUE(EnterAgain());
    EXPECT_TRUE(KFile().Open("\\probed.txt"));
    EXPECT_EQ(engine::fileSize(outside), -1);
}
