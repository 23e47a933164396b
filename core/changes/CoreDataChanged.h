#pragma once

/// The changes that the core reports: small structs that own their data, each with its number as `kNumber`, one header a
/// subject beside this one. CoreChange.h lists them all.
namespace CoreDataChangedId {}

/// Tells the listener, if there is one. It runs windows before this returns, and they may ask and command the core.
///
///     CoreDataChanged(CoreDataChangedId::RankData{.ladder = id, .rows = rows});
///
/// A change that is missing in `CoreChange` does not link.
template <class Change>
void CoreDataChanged(Change change);

struct IClientCallback;
extern IClientCallback* l_pDataChangedNotifyFunc;  ///< the one listener; null: changes are dropped
