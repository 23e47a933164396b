#include "core/FreshAtStart.h"

#include <vector>

static std::vector<std::function<void()>>& Renewals() {
    static std::vector<std::function<void()>> renewals;  // filled while other files' globals are constructed
    return renewals;
}

void FreshAtStart::Add(std::function<void()> renew) { Renewals().push_back(std::move(renew)); }

void StartStateAfresh() {
    for (const auto& renew : Renewals()) renew();
}
