#pragma once

#include "tests/flow/PlayRoad.h"
#include "tests/flow/strain/Monkey.h"

#include <map>
#include <span>

/// A player whose game may be in any state: nothing that it does here fails because a button or a character is missing.
class RoughRoad : public PlayRoad {
protected:
    using Order = std::function<void(practice::Realm&, practice::Player& own)>;

    void SetUp() override;
    void TearDown() override;

    // --- Occasions.cpp: between them they make the server say all that it can ---
    struct Occasion {
        std::string_view name;
        void (*begin)(RoughRoad&);   ///< up to its window, with all that is needed there
        void (*finish)(RoughRoad&);  ///< as a sensible player would go on
    };
    static std::span<const Occasion> Occasions();
    void OpenAnyWindow();
    void Refit();  ///< alive, with money, some items and room for more

    // --- Playing ---
    void Frame();
    void Pass(engine::Seconds time);
    bool Press(std::string_view name);  ///< false: it is not shown
    void Press(std::initializer_list<std::string_view> names);
    void Await(std::string_view name);  ///< for a while
    void Write(std::string_view box, std::string_view text);
    void Have(const Order&);  ///< done by the server, and heard of
    void RunAssistant(bool runs);

    // --- Back to a known state ---
    static bool IsInWorld();
    testing::AssertionResult ReturnToWorld();  ///< waits for a reconnect, or logs in again
    void CloseWindows(bool byTaps);
    void ExpectLivingHud();  ///< at the village's arrival: bars, buttons, stick and ground answer

    std::string Outline();  ///< of the scene, for a failure; it leaves a picture too
    void PrintFigures() const;

    static constexpr auto kFrame = 110ms;  ///< two logic frames
    std::function<void()> beforeFrame;
    Monkey monkey;
    Chance chance{3};

private:
    void Act(const std::string& act, const std::string& value = {});
    void GoTo(int map, std::string_view place);
    void Choose(std::string_view player, std::string_view action);
    void PressItem(sample::ItemKind, std::string_view button);

    int m_frames = 0, m_framesInWorld = 0, m_framesWithWindows = 0, m_framesWithAssistant = 0, m_logins = 0;
    std::map<int, int> m_framesByWindow, m_closedByForce;  ///< by the windows' tags
    int m_coveredButtons = 0;
    engine::Seconds m_longestFrame{};
};
