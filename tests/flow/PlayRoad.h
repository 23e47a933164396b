#pragma once

#include "base/text/Literals.h"
#include "core/records/DialogRecords.h"
#include "tests/flow/Road.h"
#include "tests/sample/BothSides.h"

#include <functional>
#include <optional>

/// A new character in the sample world, played by touches. Each road is gone twice: by a man on the narrower display and by a
/// woman on the wider. It ends in a world that obeys a tap and agrees with the server's books, and without complaints.
class PlayRoad : public Road, public testing::WithParamInterface<int> {
public:
    static std::string SexName(const testing::TestParamInfo<int>& sex) { return sex.param ? "Woman" : "Man"; }

protected:
    using Point = practice::Point;
    static constexpr std::string_view kName = "Vân Phong";

    void SetUp() override;  ///< into the village, where nobody else moves
    void TearDown() override;
    bool IsWoman() const { return GetParam() == 1; }

    void Pass(engine::Seconds time);
    testing::AssertionResult Until(const std::function<bool()>& condition, engine::Seconds longest = 20s);

    static KNpc& Own() { return *OwnNpc(); }
    static Point Here() { return PointOf(Own()); }
    static engine::Vec2 OnScreen(Point, int height = 0);
    Point FreePointNearby(int distance) { return ::FreePointNearby(server, character, distance); }
    std::string Differences() { return ::Differences(server, character); }

    void PutAt(int map, Point);
    void PutAt(int map, std::string_view place) { PutAt(map, server.PlaceOf(map, place)); }
    KNpc& PlaceMonster(std::string_view figure, int distance);  ///< it is in sight when this returns

    void TapCharacter(const KNpc&);
    testing::AssertionResult WalksByTap(Point goal);
    void HoldStick(engine::Vec2 direction);  ///< until `stage.up()`
    void ExpectPlayable();
};
