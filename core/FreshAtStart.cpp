/*
 * Keeps the list of renewals, created on first use so that the order in which files construct
 * their globals does not matter, and runs those due.
 */
#include "core/FreshAtStart.h"

#include <utility>
#include <vector>

using Renewal = std::pair<EndOf, std::function<void()>>;

static std::vector<Renewal>& Renewals() {
    static std::vector<Renewal> renewals;  // filled while other files' globals are constructed
    return renewals;
}

void FreshAtStart::Add(EndOf end, std::function<void()> renew) { Renewals().emplace_back(end, std::move(renew)); }

void StartStateAfresh(EndOf end) {
    for (const auto& [last, renew] : Renewals())
        if (last <= end) renew();
}
