#pragma once

#include "game/windows/WorldWindowTag.h"
#include "tests/flow/DealRoad.h"

#include <set>
#include <variant>

/// A player who can open and close every window of the sample world by touch:
///
///     for (const Way& way : kWays) {
///         ASSERT_TRUE(Opens(way));
///         ASSERT_TRUE(Closes(way));
///     }
class WindowWays : public DealRoad {
public:
    using Tags = std::set<WorldWindowTag>;
    using Step = std::variant<const char*, void (WindowWays::*)()>;  ///< a text names the node that is tapped

    struct Way {
        std::string_view name;
        std::string_view person;  ///< of the village, who is tapped first
        std::vector<Step> opening;
        Tags windows;            ///< that are open then
        std::string_view shows;  ///< a node of the window: where there is one, what takes an answer of the server
        std::vector<Step> closing;
    };
    static const std::vector<Way> kWays;
    static const Way& WayTo(std::string_view name);

protected:
    void SetUp() override;  ///< in a guild, with money, in frames of two logic frames

    /// Those with a person go there. The others begin where the player is, and need a stack of life potions in the bag.
    testing::AssertionResult Opens(const Way&);
    testing::AssertionResult Closes(const Way&);  ///< what is left of it, by its own buttons; no window stays
    void Take(const std::vector<Step>&);          ///< fails the test where there is nothing to tap
    void CloseAll();                              ///< as their buttons do, but without a touch
    static Tags OpenWindows();                    ///< but for those that belong to the HUD

    void TapPotions();

private:
    void HoldAssistantButton();
    void TapAside();
    void TurnPages();
    void BeInvited();
    void ScrollAnswers();
    void DropCard();
    void Die();
    void AwaitMarket();

    engine::Node* FrontMost(std::string_view name) const;
    testing::AssertionResult Has(const Tags&) const;
};
