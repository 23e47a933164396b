// Queries of the quest log, the activity guide and the battle report.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "core/feature/BattleRank.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/world/KSubWorldSet.h"
#include "engine/app/Clock.h"

namespace GameDataKind {

// The script writes the player's rows.
static bool RunQuestLog(std::string_view function, int taskId) {
    ClientPlayer().m_TaskWindowRows = {};
    return ClientPlayer().ClientExeItemScript("\\Ui\\FsNewTaskWindow.lua", function, taskId, 0, "") != 0;
}

void Answer(TaskDetails query) { RunQuestLog("newtaskrequestinfo", query.taskId); }

int Answer(GameTimeSeconds) { return g_SubWorldSet.GetGameTime() / kFramesPerSecond; }

KUiActivityTimeInfo Answer(ActivityTimeText) {
    const int allMinutes = Answer(GameTimeSeconds{}) / 60, hours = allMinutes / 60, minutes = allMinutes % 60;
    return {.text = FormatText("%s %02d:%02d", strCoreInfo["Label_TimeInfo"], hours, minutes),
            .hours = hours,
            .minutes = minutes,
            .level = OwnNpc() ? OwnNpc()->m_nLevel : 0,
            .values = ClientPlayer().m_nActivityValues};
}

void Answer(SetActivityValue query) {
    auto& values = ClientPlayer().m_nActivityValues;
    if (const auto which = static_cast<size_t>(query.which); which < values.size()) values[which] = query.value;
}

TMissionLadderSelfInfo Answer(BattleLadder) {
    const auto& session = ZqLinuxBattleProtocol::Current();
    if (session.Changed()) ClientPlayer().m_BattleLadder = session.Project(engine::clock().steady());
    return ClientPlayer().m_BattleLadder.self;
}

TMissionLadderInfo Answer(BattleLadderRow query) {
    if (query.row < 0 || query.row >= TMissionLadderInfo::kRows) return {};
    return ClientPlayer().m_BattleLadder.rows[query.row];
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::vector<KUiTaskWindowRow> Answer(TaskWindowData) {
    if (!RunQuestLog("newtaskmain", 0)) return {};
    const auto& rows = ClientPlayer().m_TaskWindowRows;
    return {rows.begin(), rows.end()};
}

void Answer(RoomReset query) {
    ClientPlayer().ClientExeItemScript("\\Ui\\roomreset.lua", "RoomMain", query.room, 0, "");
}

}  // namespace GameDataKind
