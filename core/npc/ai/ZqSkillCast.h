#pragma once

#include "core/npc/NpcEnums.h"

#include <cstdint>

/// The gate of every cast of the own character. It tests a cast against what the client knows, queues and sends it, and
/// follows it until it starts or is given up. It also remembers whom the player chose as a target, so that a stranger who
/// takes over that pool slot is never attacked instead.
class ZqSkillCast {
public:
    enum class Result {
        Ready = 0,
        Issued = 1,
        OutOfReach = 2,
        CoolingDown = 4,
        Busy = 5,  ///< another cast is pending, or the character is in an action
        Unavailable = 6,
    };

    struct Status {
        Result code = Result::Unavailable;
        int skill = 0;
        uint32_t frame = 0;       ///< the world's, now
        uint32_t readyFrame = 0;  ///< at which the cool-down ends; 0 when the skill is unavailable
    };

    // --- The player's wishes ---
    static Status Availability(int skill);
    /// At the map point (x, y), or with kAimAtNpc at the character y. The player is told what forbids it; only with `notify`
    /// that the target is too far, for a pursuit may still be on its way.
    static Result Issue(int skill, int x, int y, bool notify);
    static Result SelectTarget(int skill, int target);  ///< the character will close in and attack it
    static bool ValidateTrackedTarget(int target);      ///< false: the chosen one has gone from that slot
    static int RetainedEnemy(int target);               ///< the target if the main attack may keep it, else 0
    static void Reset();

    /// Whether the skill is learned, and the level, mana, stamina or life suffice; if not, the player is told.
    static bool ValidatePacketRequirements(int skill);

    /// A skill button casts when it is let go, unless it already did while it was held.
    static constexpr bool CastOnRelease(bool held, bool castWhileHeld) { return !(held && castWhileHeld); }

    // --- Told by characters ---
    static void CommandChanged(int npc, NPCCMD, int a, int b, int c);
    static bool ValidateExecution(int npc, int skill, int x, int y);  ///< may its skill command run?
    static void NotifyStarted(int npc);
    static void CommandProcessed(int npc);
};
