/*
 * Runs scripted steps against the game and compares what the windows were told and what is on the
 * screen. Check starts each row from a reset rig and passes its steps to Take, which raises a core
 * change, presses a named button or calls a function. The constants at the end are the steps that
 * the tests share.
 */
#pragma once

#include "engine/widget/Menu.h"
#include "game/KClientCallback.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/game/StandIns.h"

#include <functional>
#include <gtest/gtest.h>
#include <variant>
#include <vector>

namespace Id = CoreDataChangedId;

/// Something that happens: a change of the core, a button of the HUD by its name, or any call.
using Step = std::variant<CoreChange, const char*, std::function<void()>>;

inline void Take(GameRig& rig, const Step& step) {
    if (const auto* change = std::get_if<CoreChange>(&step)) {
        g_ClientCallback.CoreDataChanged(*change);
    } else if (const auto* button = std::get_if<const char*>(&step)) {
        auto* const item = dynamic_cast<engine::MenuItem*>(rig.stage.find(*button));
        // The assertion leaves only Take, so after a missing button Check still goes on with the
        // row's next step.
        ASSERT_TRUE(item) << *button;
        item->activate();
    } else {
        std::get<2>(step)();
    }
}

struct Case {
    std::vector<Step> steps;
    std::string told;   ///< in the last step
    // Windows with their layers, then side effects, as in "npcShop:55 bag:55 state 7"; a lower
    // layer lies behind a higher one.
    std::string shown;  ///< afterwards
};

inline void Check(StandInRig& rig, const std::vector<Case>& cases) {
    for (const Case& row : cases) {
        SCOPED_TRACE(testing::Message() << "case " << &row - cases.data());
        rig.Reset();
        // Told() is read and dropped before each step, so the comparison below sees only what the
        // last step caused.
        for (const Step& step : row.steps) rig.Told(), Take(rig, step);
        EXPECT_EQ(rig.Told(), row.told);
        EXPECT_EQ(rig.Shown(), row.shown);
    }
}

inline Openers& TheOpeners() { return g_GameWorld->openers(); }
inline WindowRegistry& TheWindows() { return g_GameWorld->windows(); }

inline Step Closing(StandInRig& rig, const char* window) {
    return [&rig, window] { rig.PressClose(window); };
}
inline Step Without(StandInRig& rig, const char* maker) {
    // Applies to the steps after it in the row, so a window can be opened first and fail the next
    // time.
    return [&rig, maker] { rig.failing = maker; };
}

inline const Step kQuestion = Id::NpcDialog{{EncodedText("Well?")}},
                  kTalk = Id::TalkDialog{{{EncodedText("one")}, {EncodedText("two")}}};
inline const Step kShop = Id::NpcShopOpen{4}, kStall = Id::PlayerShopView{{"Bob", 77}};
inline const Step kStorage = Id::StoreBoxOpen{}, kGive = Id::GiveOpen{{.title = "Herbs"}, 2};
inline const Step kFoundry = Id::CompoundOpen{1}, kCrafting = Id::WenGamgItemOpen{};
inline const Step kTrade = Id::TradeOpen{{"Bob", 77}}, kPreview = Id::TeamInfo{KUiPlayerTeam{.size = 2}};
