#pragma once

#include "core/npc/KNpc.h"
#include "sample/server/PracticeServer.h"
#include "sample/server/game/Realm.h"
#include "tests/sample/BothSides.h"
#include "tests/sample/Lockstep.h"
#include "tests/sample/SampleRig.h"

#include <functional>
#include <gtest/gtest.h>

inline std::string SampleWorld() { return SourceFolder() + "/build/world"; }

/// The sample maps' obstacles, for a core without a scene.
struct SampleGround : PlacePort {
    std::optional<practice::Map> map;
    bool paints = false;

    void OpenPlace(int id) override { map.emplace(SampleWorld(), id); }
    bool IsPainting() const override { return paints; }
    void StartPainting() override { paints = true; }
    int GetObstacleInfo(int x, int y) const override { return GetObstacleInfoMin(x, y, 0, 0); }
    int GetObstacleInfoMin(int x, int y, int subX, int subY) const override {
        return !map || !map->IsFree({x, y}, {subX, subY});
    }
};

/// The real core and network client, without a window, in step with a practice server. A test ends with no failed check
/// on the server.
class Play : public testing::Test {
protected:
    using Point = practice::Point;
    static constexpr int kSecond = practice::kSecond;
    static inline const std::string kName = "Traveller";

    Play();
    ~Play() override;

    void Connect(int sex = 0);                                    ///< and play until the character is in the world
    void EnterCalm(int map, std::string_view place = "arrival");  ///< where nobody else moves
    void Step(int frames = 1);
    testing::AssertionResult Until(const std::function<bool()>& condition, int seconds = 20);

    static KNpc& Own() { return *OwnNpc(); }
    uint32_t IdOf(std::string_view place) { return ::IdOf(server, kName, place); }
    Point FreePointNearby(int distance) { return ::FreePointNearby(server, kName, distance); }
    std::string Differences() { return ::Differences(server, kName); }
    void RunTo(Point);

    SampleRig rig;
    SampleGround& ground = rig.Plug<SampleGround>(g_pPlace);
    RecordingGameWorld& scene = rig.Plug<RecordingGameWorld>(g_pGameWorld);
    practice::PracticeServer server{SampleWorld()};
    Lockstep lockstep{server};
    std::vector<uint16_t> switchedTo;  ///< ports

private:
    void ConnectTo(uint16_t port, std::span<const uint8_t, 16> pass);
};
