#include "core/changes/CoreChange.h"

#include "core/changes/CoreDataChanged.h"

#include <tuple>

IClientCallback* l_pDataChangedNotifyFunc = nullptr;

template <class Change>
void CoreDataChanged(Change change) {
    if (l_pDataChangedNotifyFunc) l_pDataChangedNotifyFunc->CoreDataChanged(CoreChange(std::move(change)));
}

// Who raises a change sees only the declaration. Their addresses, kept here, bring all the functions into being.
template <class... Change>
static constexpr auto Raisers(std::variant<Change...>*) {
    return std::tuple{&CoreDataChanged<Change>...};
}
[[gnu::used]] static constexpr auto kRaisers = Raisers(static_cast<CoreChange*>(nullptr));
