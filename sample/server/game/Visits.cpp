#include "sample/server/game/Visits.h"

#include "sample/server/game/Deal.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Sight.h"

namespace practice {

static Player* NearestFree(const Player& host) {
    Player* nearest = nullptr;
    for (Being* being : host.map->beings) {
        Player* const other = being->AsPlayer();
        if (!other || !other->mind || !other->IsAlive() || other->party || other->sign != Sign::None) continue;
        if (!nearest || SquareDistance(other->at, host.at) < SquareDistance(nearest->at, host.at)) nearest = other;
    }
    return nearest;
}

Player* Visit(Realm& realm, Player& host) {
    constexpr int kBeside = 150;
    Player* const visitor = NearestFree(host);
    if (!visitor) return nullptr;
    // A client ignores the application of one whom it does not see.
    if (!Sees(host, *visitor)) Travel(realm, *visitor, *host.map, realm.FreePointNear(*host.map, host.at, kBeside));
    LookAround(realm, host);
    for (const auto ask : realm.rules.atVisit) ask(realm, *visitor, host);
    return visitor;
}

void AddVisits(Rules& rules) {
    rules.acts["visit"] = [](Realm& realm, Player& host, const std::string&) {
        if (!Visit(realm, host)) TellNotice(host, "Lúc này ai cũng bận cả.");
    };
}

}  // namespace practice
