#pragma once

/// Bounds what one cast may do with all the casts that it sets off, for tables in which skills name each other or ask for
/// millions of missiles. Each cast holds one of these while it runs.
class CastBudget {
public:
    static constexpr int kMostDepth = 16;
    static constexpr int kMostPlaces = 30000;
    static constexpr int kMostPlacesInFrame = 10 * kMostPlaces;

    CastBudget();
    ~CastBudget();
    CastBudget(const CastBudget&) = delete;
    CastBudget& operator=(const CastBudget&) = delete;

    bool TooDeep() const;
    static bool TakePlace();  ///< false: the outermost cast has tried all that it may

    /// A pool full of missiles, each of which raises a boundless cast, would stall the frame: from here on their events lapse.
    static bool FrameIsSpent();
};
