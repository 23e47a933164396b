#pragma once

#include "assistant/ItemKinds.h"
#include "assistant/snapshot/Scan.h"
#include "core/world/Place.h"

#include <chrono>
#include <cstdint>
#include <map>
#include <optional>
#include <string_view>

// What the processes of the native rules share, and the few steps that all of them take.
namespace native {

using Seconds = std::chrono::duration<float>;
using namespace std::chrono_literals;

/// So long a process leaves the ticks to the others.
class Pause {
public:
    void For(Seconds time) { m_left = time; }
    void End() { m_left = {}; }
    void Pass(Seconds step) { m_left = std::max(m_left - step, Seconds{}); }
    bool Holds() const { return m_left.count() > 0; }

    /// For a process that has done something: `return pause.Acted(1s);`
    bool Acted(Seconds time) {
        For(time);
        return true;
    }
    /// For one that has found nothing to do.
    bool Idled(Seconds time) { return !Acted(time); }

private:
    Seconds m_left{};
};

struct Pauses {
    Pause recovery, experience, pick, fight, move, support, party, npc, logistics;
    Pause revive;  ///< also between two changes of the PK state
    Pause depart;  ///< there has just been an enemy, and the next one may be near
    Pause follow;  ///< there is no way to whom it follows
    Pause talk;    ///< somebody may still ask it something

    void Pass(Seconds step);
};

/// Goes after characters or things, by their server ids. One with which it gets no further, because something stands between or
/// the server refuses it, is laid aside: for minutes, and longer each time.
class Pursuit {
public:
    bool RunTo(uint32_t id, MapPoint, bool byPath = false);  ///< else straight on. False: it lays this aside now
    void AskFor(uint32_t id);                                ///< notes a request for what lies at its feet
    void Strike(uint32_t id, int life);                      ///< notes a blow at who has so much left
    bool HasLaidAside(uint32_t id) const;
    bool HasJustGivenUp() const;  ///< one, in the last ten seconds
    bool IsAfter(uint32_t id) const { return m_id == id && m_recent.Holds(); }
    void Pass(Seconds step);

private:
    /// One more step of the same pursuit, with so much `left` of the way. False: it has just been laid aside.
    bool GetsOn(uint32_t id, int64_t left, Seconds patience);

    struct Rest {
        Seconds length{}, left{};
    };

    uint32_t m_id = 0;    ///< 0: the next step begins a pursuit
    int64_t m_least = 0;  ///< that was left of the way
    Pause m_patience;
    Pause m_recent;  ///< the last step was meant for the same pursuit
    std::map<uint32_t, Rest> m_laidAside;
};

struct MapPlace {
    MapPoint point;
    int map = 0;
};

/// The player whom it follows. From farther away than the radius it is led back at once.
struct Company {
    MapPoint leader;
    int radius = 0;
};

struct Session {
    Pauses pauses;
    Pursuit enemies, loot, people;
    Pursuit victims;                 ///< enemies within reach
    Pursuit routePoints;             ///< by their numbers, from 1
    Pursuit wayBack;                 ///< to the origin
    std::optional<MapPlace> origin;  ///< it fights around this, and returns to it
    std::optional<Company> company;  ///< in this tick
    int routeIndex = 0;              ///< the point that it walks to
    uint32_t routeStep = 0;          ///< how many it has reached

    void Pass(Seconds step);
    bool CaptureOrigin();   ///< where the character stands; false: it is dead, or in a town
    void ReturnToOrigin();  ///< one step; when it gets no nearer, it takes where it stands instead
    bool IsOnOriginMap() const;
    bool IsLedBackFrom(MapPoint) const;
    void ClearCombatTarget();
};

// --- The own character ---

KNpc* AliveSelf();  ///< null while it is dead or unknown
bool HasHorse();
bool InCity();

inline constexpr int kNear = 96;  ///< map pixels: it stands by a person or a point
inline bool IsWithin(MapPoint a, MapPoint b, int radius) { return DistanceSquare(a, b) <= Squared(radius); }
/// A setting below 1 stands for the usual value.
inline int PositiveOr(int setting, int usual) { return setting >= 1 ? setting : usual; }
inline Seconds Milliseconds(int count) { return std::chrono::milliseconds(count); }

bool RunByPathTo(MapPoint);  ///< round obstacles; false: the point is not on the map

void SetAttackTarget(int npc);  ///< of the character, and as the player's selection; 0: none
void ClearTargets();            ///< the object to pick up too

/// The nearest living character other than the own one whose name contains the fragment; 0: none.
int FindNpcByName(std::string_view fragment, int radius);

bool IsEquipmentRoomFull();
bool UseInventoryAutoItem(AutoItemKind);  ///< a town portal only in the fight stance

}  // namespace native
