// What players see of each other's equipment: the sheet of another, and whether a mask and a mantle are shown.

#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"

namespace practice {

static bool ViewEquipment(Realm& realm, Player& player, Request request) {
    constexpr size_t kFirstRow = 10, kRow = 64, kParts = 15;
    constexpr size_t kRecipe = 42;  // a row begins with so many bytes of the item's own message, without its id
    const uint32_t id = Get<uint32_t>(request, 1);
    const Player* const viewed = realm.FindPlayer(id);
    if (!viewed) return realm.WasGivenOut(id);

    Message answer(GameAnswer::ViewEquip);
    answer.Put(1, id);
    for (size_t part = 0; part < kParts; part++)
        if (const OwnedItem* const piece = viewed->bag.At({ItemPlace::Worn, static_cast<int>(part)}))
            answer.Put(kFirstRow + kRow * part, Get<std::array<uint8_t, kRecipe>>(Bag::Describe(*piece), 1));
    player.Send(answer);
    return true;
}

static bool SwitchVisual(Realm& realm, Player& player, Request request) {
    constexpr uint8_t kMask = 19, kMantle = 20;
    if (request.size() != 9 || (request[3] != kMask && request[3] != kMantle)) return false;
    (request[3] == kMask ? player.hidesMask : player.hidesMantle) = !request[4];
    TellAll(player, Report::Visuals(realm, player));
    return true;
}

void AddLooks(Rules& rules) {
    rules.requests.push_back({GameRequest::ViewEquip, ViewEquipment});
    rules.requests.push_back({GameRequest::Extension, SwitchVisual});
    rules.atEntering.push_back([](Realm& realm, Player& player) {
        if (WearsVisual(player)) player.Send(Report::Visuals(realm, player));
    });
}

}  // namespace practice
