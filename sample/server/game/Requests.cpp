#include "sample/server/game/Requests.h"

#include "sample/server/game/Realm.h"

namespace practice {

Rules::Rules() {
    AddEntering(*this);
    AddWalking(*this);
    AddFighting(*this);
    AddMonsters(*this);
    AddExperience(*this);
    AddPoints(*this);
    AddItems(*this);
    AddPartnerBag(*this);
    AddLoot(*this);
    AddTalk(*this);
    AddOtherPlayers(*this);
    AddCrowd(*this);
    AddSight(*this);  // last: it tells what the step has brought about
}

static bool HasItsLength(Request request, MessageKind kind) {
    return request.size() == (kind.size ? kind.size : Get<uint16_t>(request, 1) + 1u) &&
           (kind.size || request.size() > 2);
}

static bool HasItsWord(Request request, Rules::CheckWord check, uint32_t word) {
    return !check.constant ||
           Get<uint32_t>(request, check.at) == (word ? word : g_ClientSettings.check.*check.constant);
}

void Serve(Realm& realm, Link& link, Request request) {
    const uint8_t id = request[0];
    if (!link.player || (!link.checkWord && id != GameRequest::SyncEndReply.id)) return;

    const char* failure = nullptr;
    for (const auto& [kind, handler, check] : realm.rules.requests) {
        if (kind.id != id) continue;
        if (!HasItsLength(request, kind))
            failure = "length";
        else if (!HasItsWord(request, check, link.checkWord.value_or(0)))
            failure = "check word";
        else if (!handler(realm, *link.player, request))
            failure = "content";
        else
            return;
    }
    if (failure)
        realm.notes.failedChecks[std::to_string(id) + ": " + failure]++;
    else
        realm.notes.unknownRequests[id]++;
}

}  // namespace practice
