#include "core/changes/CoreChange.h"

#include "core/changes/CoreDataChanged.h"

IClientCallback* l_pDataChangedNotifyFunc = nullptr;

// "used": who raises a change sees only the declaration, so each must be there even when this file has no call of it left.
template <class Change>
[[gnu::used]] void CoreDataChanged(Change change) {
    if (l_pDataChangedNotifyFunc) l_pDataChangedNotifyFunc->CoreDataChanged(CoreChange(std::move(change)));
}

template <class>
struct EveryChange;
template <class... Change>
struct EveryChange<std::variant<Change...>> {
    static void Instantiate() { (CoreDataChanged(Change{}), ...); }
};
template struct EveryChange<CoreChange>;
