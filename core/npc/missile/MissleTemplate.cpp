/*
 * Fills the library of missile templates from a table. LoadMissleTemplates walks the rows and lets
 * GetInfoFromTabFile fill the entry of each valid id, which in turn builds a record for every
 * state in each of two sets. A missile copies the rules but only points at its template, and its
 * effects point at the records, so the entries must outlive both.
 */
#include "core/npc/missile/MissleTemplate.h"

#include "base/common/KStrBase.h"
#include "base/data/KITabFile.h"
#include "base/file/Path.h"
#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/world/Place.h"

#include <algorithm>
#include <climits>

std::array<MissleTemplate, kMaxMissleTemplate> g_MisslesLib;

namespace {

const FreshAtStart l_fresh(g_MisslesLib);

constexpr size_t kLongestName = 31, kLongestFile = 127, kLongestInfo = 99;

// The titles of one set of state records; each is followed by the state's number, from 1.
constexpr struct {
    const char *sprite, *info, *sound;
    size_t longestSound;
} kSets[] = {{"AnimFile", "AnimFileInfo", "SndFile", kLongestFile}, {"AnimFileB", "AnimFileInfoB", "SndFileB", 99}};

}  // namespace

MissleStateRecord MissleStateRecord::From(std::string_view sprite, std::string_view info, std::string_view sound) {
    // Each call reads one number and moves info past the next comma, so the order of calls
    // matters.
    const auto next = [&info](int fallback) {
        const int number = QVT_StringGetInt(info, fallback);
        QVT_StringSkipSymbol(info, ',');
        return number;
    };
    sprite = sprite.substr(0, kLongestFile);
    // Members are initialised in the order written, so "64,16,2" gives 64 frames, 16 directions
    // and an interval of 2.
    return {.sprite = std::string(sprite),
            .sound = std::string(sound.substr(0, kLongestFile)),
            .spriteId = g_FileName2Id(sprite),
            .frames = next(100),
            .directions = next(16),
            .interval = next(1)};
}

bool MissleTemplate::GetInfoFromTabFile(const KITabFile& table, int row) {
    if (row < 1) return false;
    const auto number = [&](const char* title, int fallback = 0) { return table.GetInteger(row, title, fallback); };
    // Negative numbers count as false.
    const auto flag = [&](const char* title) { return number(title) > 0; };

    MissleName = table.GetString(row, "MissleName").substr(0, kLongestName);
    ResponseSkill = number("ResponseSkill");
    // The height is kept in 1/1024 pixel, so 10 in the table becomes 10240, which TakeTemplate
    // shifts back to 10.
    rules = {
        .MoveKind = MissleMoveKind{number("MoveKind")},
        .FollowKind = number("FollowKind"),
        .LifeTime = number("LifeTime"),
        .Speed = number("Speed"),
        .FineHeight = WrapMul(number("MissleHeight"), kFinePerPixel),
        .Zspeed = number("Zspeed"),
        .Zacc = number("Zacc"),
        .Param1 = number("Param1"),
        .Param2 = number("Param2"),
        .CollidRange = number("CollidRange"),
        .DmgRange = number("DmgRange"),
        .ColVanish = flag("ColVanish"),
        .AutoExplode = flag("AutoExplode"),
        .LightRadius = static_cast<uint16_t>(number("LightRadius", 50)),
        .Param3 = number("Param3"),
        .DmgInterval = number("DmgInterval"),
        .CanColFriend = flag("CanColFriend"),
        .CanSlow = flag("CanSlow"),
        .IsRangeDmg = flag("IsRangeDmg"),
    };
    MultiShow = flag("MultiShow");
    LoopPlay = flag("LoopPlay");
    SubLoop = flag("SubLoop");
    SubStart = number("SubStart");
    SubStop = number("SubStop");
    ColFollowTarget = flag("ColFollowTarget");
    RedLum = number("RedLum", 255);
    GreenLum = number("GreenLum", 255);
    BlueLum = number("BlueLum", 255);

    for (size_t set = 0; set < states.size(); set++) {
        for (int state = 0; state < kMissleStates; state++) {
            // State 0 of the second set reads AnimFileB1, AnimFileInfoB1 and SndFileB1. A cell
            // without a value gives an empty text.
            const auto cell = [&](const char* title, size_t longest) {
                return table.GetValue(row, title + std::to_string(state + 1)).value_or("").substr(0, longest);
            };
            const auto& [sprite, info, sound, longestSound] = kSets[set];
            states[set][state] = MissleStateRecord::From(cell(sprite, kLongestFile), cell(info, kLongestInfo),
                                                         cell(sound, longestSound));
        }
    }
    return true;
}

void LoadMissleTemplates(const KITabFile& table) {
    const int ids = table.FindColumn("MissleId");
    for (int row = 2; row <= table.GetHeight(); row++) {
        const int id = table.GetInteger(row, ids, -1);
        // The id is noted only once the row has been read. If an id occurs twice, the later row
        // overwrites the earlier one.
        if (IsMissleTemplateId(id) && g_MisslesLib[id].GetInfoFromTabFile(table, row)) g_MisslesLib[id].id = id;
    }
}

int MissleStateRecord::EffectFrames() const {
    // 64 frames in 16 directions are 4 each; at an interval of 2 they last 8 world frames.
    const int64_t perDirection = std::max(frames / std::max(directions, 1), 1);
    // The product is taken in 64 bits. The cap leaves room for the 1 that CreateMissleForShow
    // adds.
    return static_cast<int>(std::min<int64_t>(perDirection * std::max(interval, 1), INT_MAX - 1));
}
