#pragma once

#include "assistant/core/AutoBackend.h"
#include "base/text/Literals.h"
#include "sample/server/game/Bag.h"
#include "tests/flow/Road.h"
#include "tests/sample/BothSides.h"
#include "tests/ui/assistant/AssistantHand.h"

#include <functional>

struct AssistantCase {
    AutoBackend backend;
    int draw = 0;  ///< of a strain that makes many
};

/// A new character in the field, whose player sets the assistant up in its window and then lets go. The native rules play on
/// the narrower display, the script on the wider.
class AssistantRoad : public Road, public testing::WithParamInterface<AssistantCase> {
public:
    static auto Backends() {
        return testing::Values(AssistantCase{AutoBackend::Native}, AssistantCase{AutoBackend::Script});
    }
    static std::string BackendName(const testing::TestParamInfo<AssistantCase>& each) {
        return each.param.backend == AutoBackend::Script ? "Script" : "NativeRules";
    }

protected:
    using Point = practice::Point;
    static constexpr int kPotions = 3;  ///< that it has at first, and buys

    void SetUp() override;  ///< nobody else moves
    void TearDown() override;
    bool ByScript() const { return GetParam().backend == AutoBackend::Script; }

    // --- In the window, which `hand.Open()` opens ---
    void SetUpFighting();   ///< along a route among the goblins
    void SetUpTownTrips();  ///< drinks, and without medicine goes to buy more
    void Start();           ///< and closes the window

    void Pass(engine::Seconds time);
    testing::AssertionResult Until(const std::function<bool()>& condition, engine::Seconds longest = 60s);

    /// What the server knows of the character.
    struct Books {
        int map = 0;
        Point at;
        bool isAlive = true;
        std::pair<int, int> progress;  ///< level and experience
        practice::Bag bag;
        struct Pool {
            int now = 0, most = 0;
        } life, mana;

        int Count(sample::ItemKind, practice::ItemPlace = practice::ItemPlace::Bag) const;  ///< pieces
        int WeaponDurability() const;
    };
    Books ReadBooks();
    void SetPotions(int count);
    uint32_t Drop(const practice::Goods&, Point near);
    practice::Goods GoodsOf(sample::ItemKind);
    bool Lies(uint32_t thing);

    AssistantHand hand{stage};
    std::vector<Point> route;
};
