#pragma once

class KgameWorldVN;

/// The questions of other players that wait for a yes or no.
class PendingRequests {
public:
    explicit PendingRequests(KgameWorldVN&) {}

    void Clear() {}
};
