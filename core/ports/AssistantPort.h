#pragma once

#include "core/ports/PlacePort.h"
#include "core/world/Place.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

struct KUiQuestionAndAnswer;

/// How the running assistant wants one invitation to a party answered.
struct AssistantPartyOrders {
    bool autoParty = false;  ///< without it the others do not count
    bool rejectInvites = false, acceptInvites = false;
    bool onlyNamed = false;  ///< accept only from those in the player's list
    bool isNamed = false;    ///< the inviter is
};

/// The walk of the path follower.
struct AssistantWalk {
    std::span<const MapCell> path;  ///< empty while it does not walk
    int step = 0;                   ///< the cell that it has come to
    bool tapped = false;            ///< begun by a tap on the ground
};

/// The way that the assistant's script means to go.
struct AssistantRoute {
    MapPoint origin, target;
    std::span<const MapPoint> points;
};

/// Automatic play and its path follower. By default it is off and never walks.
struct AssistantPort {
    virtual ~AssistantPort() = default;

    virtual bool IsSwitchedOn() const { return false; }  ///< of the core's own automatic play: nothing sets it
    virtual bool IsRunning() const { return false; }

    // --- Running it ---
    /// The file of its settings for the own character, whose name is UTF-8.
    virtual void SetCharacterProfile(std::string_view /*path*/, std::string_view /*name*/) {}
    virtual void SaveSettings() {}
    virtual void StartAuto() {}
    virtual void StopAuto() {}
    virtual void Update(float /*seconds*/) {}  ///< in each frame in the world
    virtual void OnWorldLeave() {}
    virtual int StateRevision() const { return 0; }   ///< changes whenever it starts or stops
    virtual int FightMode() const { return 0; }       ///< of its settings; 0: it does not fight
    virtual int RightHandSkill() const { return 0; }  ///< the first of its settings; 0: none

    // --- The path follower ---
    virtual void ActivateWalk() {}                               ///< its step, in each drawn frame
    virtual void LoadDataMap(int /*mapId*/) {}                   ///< the routes of a city
    virtual void InitPathGrid(int /*columns*/, int /*rows*/) {}  ///< the place has read the cells of a new map
    virtual bool HasPathGrid() const { return false; }           ///< the map's obstacles are known to the search
    virtual bool IsWalking() const { return false; }
    /// Searches a path and follows it from its start. False: it has fewer than two cells, and no walk begins.
    virtual bool WalkPath(MapCell /*from*/, MapCell /*to*/) { return false; }
    virtual void ResetWalk(bool /*clearPlayerState*/) {}
    virtual void MarkWalkAsTapped() {}  ///< the next walk is the player's own wish

    // --- What the maps show; the spans hold until it next runs ---
    virtual AssistantWalk GetWalk() const { return {}; }
    virtual MapPoint GetPointMps(MapCell, bool /*isLast*/) const { return {}; }  ///< of a cell of that walk
    virtual std::optional<AssistantRoute> GetRoutePreview(int /*mapId*/) const { return {}; }

    // --- What it watches ---
    virtual void ZqAutoObservePickupRequest(uint32_t /*objectId*/, int /*place*/, int /*x*/, int /*y*/) {}
    virtual void ZqAutoObservePickupGround(int /*object*/, uint32_t /*objectId*/, bool /*flag*/) {}
    virtual void ZqAutoObservePickupRemoval(uint32_t /*objectId*/) {}
    virtual void ZqAutoObservePickupReceipt(uint32_t /*objectId*/, int /*result*/) {}
    virtual void ZqAutoObservePickupItemAdded(uint32_t /*itemId*/, int /*place*/, int /*x*/, int /*y*/) {}
    virtual void ZqAutoNotifyMoneySync() {}

    // --- Dialogs and parties ---
    virtual void NotifySelectDialog(const KUiQuestionAndAnswer&) {}
    virtual AssistantPartyOrders GetPartyOrders(std::string_view /*inviter*/) const { return {}; }
    /// True: its script answers the invitation.
    virtual bool QueueLuaTeamInvite(uint32_t /*inviterId*/, std::string_view /*name*/) { return false; }
};
extern AssistantPort* g_pAssistant;  ///< never null
