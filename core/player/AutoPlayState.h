#pragma once

#include <array>

/// The built-in automatic play: the player's standing orders, and what farming keeps from one step to the next.
struct AutoPlayState {
    // Parties. The two answers count only with the master switch.
    bool autoParty = false;
    bool acceptApplicants = false;
    bool acceptInvitations = false;

    int returnTrip = 0;  ///< not 0 while the assistant is on a trip to town, during which nobody is followed

    std::array<int, 32> options{};  ///< the other switches and values of the assistant, by the request that sets each
    int potionGrade = 0;            ///< 0..6, shared by two of those requests

    struct BuffSlot {
        bool enabled = false;
        int skill = 0;
    };
    std::array<BuffSlot, 4> buffs{};  ///< skills that are cast on oneself when their state has run out
    int buffCalls = 0;                ///< the slots are looked at only every so many calls...
    bool buffForced = false;          ///< ...or at the next one
    bool buffPending = false;

    // Pickup.
    int pickupAttempts = 0;      ///< requests since the last money arrived
    int pickupAttemptLimit = 0;  ///< above 0: after so many an object is given up
    int roomFailures = 0;        ///< pickups refused for lack of room

    int moveSteps = 0;  ///< of the walk that is under way; too many and it is given up

    struct Route {
        bool recording = false;  ///< every tap on the ground adds a row to the route table
        bool followed = false;   ///< route mode: fight along the route instead of around the origin
        bool started = false;    ///< the nearest row has been found
        bool reverse = false;
        int cursor = 0;    ///< row of the table, from 1
        int x = 0, y = 0;  ///< the point that is walked to, in map pixels
    } route;

    struct Farming {
        bool stopped = false, blocked = false;
        int searchRadius = 0;  ///< map pixels; 0: no limit
        int spinSeconds = 0;   ///< an enemy that stays unhurt and out of reach so long is given up; 0: never
        std::array<bool, 5> pickupSwitches{};
        int pickupRetrySeconds = 0;  ///< 0: no pickup
        std::array<int, 4> pickupCounters{};
        int attackTimer = 0, attackChecks = 0;
        int targetCounter = 0;
    } farming;
};
