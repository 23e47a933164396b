// Which real windows stand together after a button of the HUD was pressed.

#include "engine/widget/Menu.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "tests/flow/strain/Length.h"
#include "tests/flow/strain/WindowWays.h"

#include <algorithm>
#include <random>

using enum WorldWindowTag;
using Tags = WindowWays::Tags;

namespace {

enum Trait : unsigned {
    kToggles = 1,     ///< closes its window where that is open
    kLocked = 2,      ///< beside a trade, the foundry or a player's card
    kNotInTrade = 4,  ///< closes the others, and opens nothing
};

struct HudButton {
    const char* name;
    WorldWindowTag opens;
    unsigned traits = 0;
    Tags closes{};
};

// clang-format off
const HudButton kButtons[] = {
    {"role",      RoleState,     kLocked},
    {"items",     Inventory,     kLocked},
    {"skills",    Skills,        kLocked},
    {"task",      TaskInfo,      kLocked},
    {"settings",  Options,       kLocked},
    {"shop",      DynamicShop,   kLocked,            {NpcShop, Give, NpcDialog, TalkDialog}},  // the last two with the answer
    {"friend",    FriendList,    kToggles},
    {"team",      Team},
    {"battle",    TongInfo,      kToggles,           {Give}},
    {"bxh",       ActivityGuide, kNotInTrade,        {TongKimRank, NpcDialog, TalkDialog, StoreBox}},
    {"chotroi",   Marketplace},
    {"guide",     TongKimRank,   kLocked,            {ActivityGuide, NpcDialog, TalkDialog, StoreBox}},
    {"cave",      MoveToMap,     kLocked | kToggles},
    {"world_map", WorldMap,      kLocked | kToggles, {ActivityGuide, NpcDialog, TalkDialog, StoreBox}},
};
// clang-format on

Tags After(const HudButton& button, Tags open) {
    const bool trades = open.contains(PlayerTrade);
    if (button.traits & kLocked && (trades || open.contains(Compound) || open.contains(PlayerSelect))) return open;
    if (button.opens == TongKimRank && open.contains(TongKimRank)) return open;
    if (button.opens == Inventory && open.contains(Give)) {
        open.erase(Inventory);
        return open;
    }
    for (const WorldWindowTag tag : button.closes) open.erase(tag);
    if (button.traits & kNotInTrade && trades) return open;
    if (!open.insert(button.opens).second && button.traits & kToggles) open.erase(button.opens);
    if (button.opens == DynamicShop) open.insert(Inventory);  // with the server's answer
    return open;
}

class HudWindows : public WindowWays {
protected:
    void ExpectItsRule(const HudButton&);
    void ExpectRuleOf(std::string_view name) { ExpectItsRule(*std::ranges::find(kButtons, name, &HudButton::name)); }
    void Restore(const Way&);  ///< its windows alone, or none where one of them has gone

    std::array<int, 3> presses{};  ///< beside no window, one, and several
};

/// Most windows lie over some buttons. Such a button is pressed as if the window had been dragged aside.
void HudWindows::ExpectItsRule(const HudButton& button) {
    auto& item = dynamic_cast<engine::MenuItem&>(*stage.find(button.name));
    const Tags before = OpenWindows();
    if (before.empty() ||
        (!before.contains(PlayerSelect) && stage.whoGets(item.worldBounds().center()) == item.parent()))
        stage.tap(&item);
    else if (dynamic_cast<engine::Menu&>(*item.parent()).isEnabled())
        item.activate();
    Pass(0.22s);
    EXPECT_EQ(OpenWindows(), After(button, before)) << button.name << " beside " << testing::PrintToString(before);
    presses[std::min<size_t>(before.size(), 2)]++;
}

void HudWindows::Restore(const Way& way) {
    if (!way.windows.contains(Marketplace)) g_GameWorld->windows().Remove(Marketplace);  // its button closes others too
    for (const WorldWindowTag tag : OpenWindows())
        if (!way.windows.contains(tag)) g_GameWorld->windows().PressClose(tag);
    if (OpenWindows() != way.windows || !stage.find(way.shows)) CloseAll();
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(As, HudWindows, testing::Values(1), [](const auto&) { return "Woman"; });

TEST_P(HudWindows, EachButtonOpensItsWindowAndClosesWhatMayNotStandBesideIt) {
    for (const HudButton& button : kButtons) {
        for (int press = 0; press < 2; press++) ExpectItsRule(button);
        CloseAll();
    }

    // Beside each window, alone and with one more. In brief only where a rule speaks.
    std::mt19937 chance(19);
    for (const Way& way : kWays) {
        if (way.windows.empty() || way.name == "death" || way.name == "wager") continue;  // these end by themselves
        SCOPED_TRACE(way.name);
        for (const HudButton& button : kButtons) {
            Tags joined = way.windows;
            joined.insert(button.opens);
            if (!IsLongStrain() && After(button, way.windows) == joined) continue;
            if (OpenWindows() != way.windows) {
                ASSERT_TRUE(Opens(way));
            }
            ExpectItsRule(button);
            if (IsLongStrain()) ExpectItsRule(kButtons[chance() % std::size(kButtons)]);
            Restore(way);
        }
        if (way.name == "trade") CloseTooltip();  // of an offer that lies over a button
        ASSERT_TRUE(Closes(way));
    }

    for (const HudButton& button : kButtons) ExpectItsRule(button);  // all on top of each other
    CloseAll();

    // The settings want room. The list of friends takes none.
    for (const auto& [second, hasRoom] : {std::pair{"friend", true}, {"task", false}}) {
        for (const char* button : {"skills", second, "settings"}) ExpectRuleOf(button);
        Press("options");
        EXPECT_EQ(OpenWindows().contains(Options), hasRoom) << second;
        CloseAll();
    }
    if (IsLongStrain())
        std::cout << "presses beside no window, one and several: " << testing::PrintToString(presses) << "\n";
}
