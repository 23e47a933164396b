/*
 * Holds the number of characters that the first client sees at a wanted figure by adding and
 * removing server-driven players around it. `SetCrowd` stores the figure in the realm's `Crowd`
 * and runs `KeepUp` at once; `AddCrowd` has it run again each second. `Join` makes the newcomers,
 * whose `Member` minds then stroll and cast.
 */
#include "sample/server/game/Crowd.h"

#include "base/text/Literals.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/OtherPlayers.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Walking.h"

#include <algorithm>

namespace practice {

namespace {

struct Crowd {
    int wanted = 0;
    int made = 0;
    std::vector<Being*> members;  ///< nobody else removes them
};

/// Keeps to where the host sees it, so that the client's number stays as it is.
struct Member : Mind {
    Steps Think(Realm& realm, Being& being) override {
        constexpr int kStroll = 200, kCastChance = 25;
        const Point goal = realm.FreePointNear(*being.map, being.home, kStroll);
        if (realm.Chance(kCastChance)) {
            const Skill& skill = SkillInTurn(realm, realm.Random(0, 1000));
            // When another kind of skill is drawn, nothing new is begun until the next thought,
            // one to three seconds later.
            if (skill.form == Skill::Form::Plain && skill.effect != Effect::Steal)
                Cast(realm, being, skill, skill.effect == Effect::Shield ? AimAt(being) : Aim{goal});
        } else {
            GoTo(being, goal, realm.Chance(50) ? Doing::Run : Doing::Walk);
        }
        return realm.Random(kSecond, 3 * kSecond);
    }
};

}  // namespace

static void Join(Realm& realm, Crowd& crowd, const Player& host) {
    constexpr int kAround = 300;  // with their strolls they stay within a region's width of the host
    static const std::string kName = Tcvn3("Khách ");
    // Never counts down, so a name is not used twice even after members have gone.
    const int number = ++crowd.made;
    const Point home = realm.FreePointNear(*host.map, host.at, kAround);
    Being& member =
        AddDrivenPlayer(realm, kName + std::to_string(number), number, std::make_unique<Member>(), *host.map, home, 0);
    // Spreads the first thoughts over two seconds; members made together would otherwise all start
    // in step.
    member.restsUntil = realm.Now() + realm.Random(0, 2 * kSecond);
    crowd.members.push_back(&member);
}

static void KeepUp(Realm& realm) {
    Crowd& crowd = realm.State<Crowd>();
    const Player* const host = realm.clients.empty() || !crowd.wanted ? nullptr : realm.clients.front();
    // Those left behind are removed, not moved. Without a host, or with 0 wanted, all go.
    std::erase_if(crowd.members, [&](Being* member) {
        if (host && Sees(*host, *member)) return false;
        realm.Remove(*member);
        return true;
    });
    if (!host) return;

    // Counts everyone in sight, not just members. With 50 wanted and 60 known, of whom 5 are
    // members, those 5 go and 55 remain.
    auto known = std::ranges::count_if(host->map->beings, [&](const Being* other) { return Sees(*host, *other); });
    for (; known < crowd.wanted; known++) Join(realm, crowd, *host);
    for (; known > crowd.wanted && !crowd.members.empty(); known--) {
        realm.Remove(*crowd.members.back());
        crowd.members.pop_back();
    }
}

void SetCrowd(Realm& realm, int characters) {
    realm.State<Crowd>().wanted = std::clamp(characters, 0, kLargestCrowd);
    KeepUp(realm);
}

void AddCrowd(Rules& rules) { rules.eachSecond.push_back(KeepUp); }

}  // namespace practice
