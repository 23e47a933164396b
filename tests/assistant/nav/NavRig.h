#pragma once

#include "assistant/nav/KPathFollower.h"
#include "assistant/nav/PathPort.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "net/ClientMessageId.h"
#include "net/PacketReader.h"
#include "scene/place/KScenePlaceC.h"
#include "tests/scene/SceneRig.h"
#include "tests/scene/place/RegionBytes.h"

#include <gtest/gtest.h>

/// A town of 3 x 3 regions with the real path follower. In the middle region, where the own character stands in the cell
/// (8, 16), a wall runs down column 12 from row 12 to row 20, and the cell (3, 28) is walled in.
struct NavRig : testing::Test, SceneRig {
    static constexpr uint32_t kWall = 0x11;

    explicit NavRig(const std::function<void(GameFolder&)>& addFiles = {}) : SceneRig(addFiles) {
        folder.AddLoose("maps/town.wor", "[MAIN]\nrect=9,9,11,11\n");
        std::string cells(2048, 0);
        const auto block = [&](int column, int row) { RegionBytes::Put(cells, 4 * (column * 32 + row), kWall); };
        for (int row = 12; row <= 20; row++) block(12, row);
        for (const MapCell step : PathSearch::kDirections) block(3 + step.x, 28 + step.y);
        folder.AddLoose(RegionBytes::Path({10, 10}), RegionBytes::Combined({cells, "", "", "", "", ""}));

        Plug<PathPort>(g_pAssistant);
        ShowWorld();
        EnterWorld({.x = At(8, 16).x, .y = At(8, 16).y});
        ClientPlayer().m_bRun = true;
        Step();
    }

    /// A point in this cell of the middle region, and the cell of the grid that holds it.
    static MapPoint At(int column, int row) { return {5120 + 32 * column + 8, 10240 + 32 * row + 8}; }
    static MapCell Cell(int column, int row) { return {16 + column, 32 + row}; }
    static MapPoint Here() { return OwnNpc()->GetMpsPos(); }
    static void PutAt(MapPoint point) { OwnNpc()->DoSpecial4(point.x, point.y); }

    /// Logic frames, and after each so many drawn ones.
    void Play(int frames, int drawn = 3) {
        for (int frame = 0; frame < frames; frame++) {
            Step();
            for (int i = 0; i < drawn; i++) g_pAssistant->ActivateWalk();
        }
    }
    /// The same with a character that does not get from the spot.
    void PlayStuck(int frames) {
        for (int frame = 0; frame < frames; frame++) {
            OwnNpc()->SendSerCommand(NPCCMD::Stand);
            Play(1);
        }
    }

    /// The goals of the requests to run.
    std::vector<MapPoint> RunRequests() const {
        std::vector<MapPoint> goals;
        for (const Bytes& message : sent) {
            PacketReader in(message);
            if (ClientMessageId(in.u8()) == ClientMessageId::Run) goals.push_back({in.i32(), in.i32()});
        }
        return goals;
    }
};
