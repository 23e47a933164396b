#include "sample/server/game/Monsters.h"

#include "sample/server/game/Fighting.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Walking.h"

namespace practice {

constexpr Steps kReturnsAfter = 15 * kSecond;
constexpr int kLeash = 600;  // so far beyond its roaming a monster follows a foe

Steps Roam(Realm& realm, Being& being) {
    if (const Point goal = realm.FreePointNear(*being.map, being.home, being.roams); !IsWithin(goal, being.at, kCell))
        GoTo(being, goal, Doing::Walk);
    return realm.Random(3 * kSecond, 8 * kSecond);
}

bool Attack(Realm& realm, Being& being, const Being& foe, const Skill& skill) {
    if (IsWithin(being.at, foe.at, skill.reach)) {
        Cast(realm, being, skill, AimAt(foe));
        return true;
    }
    if (being.doing != Doing::Run || !IsWithin(being.way.goal, foe.at, kCell)) GoTo(being, foe.at, Doing::Run);
    return false;
}

namespace {

class Monster : public Mind {
public:
    Steps Think(Realm& realm, Being& monster) override {
        if (!monster.foe) Notice(monster);
        if (monster.foe) return Hunt(realm, monster);
        if (realm.Now() >= m_roamsAt) m_roamsAt = realm.Now() + Roam(realm, monster);
        return kReaction;
    }

private:
    static bool IsPrey(const Being& monster, const Being& other) {
        return other.IsAlive() && other.map == monster.map && IsWithin(other.at, monster.home, monster.roams + kLeash);
    }

    static void Notice(Being& monster) {
        const int reach = monster.figure->notices;
        for (const Player* player : monster.watchers)
            if (reach && IsWithin(player->at, monster.at, reach) && IsPrey(monster, *player)) monster.foe = player->id;
    }

    Steps Hunt(Realm& realm, Being& monster) {
        const Being* const foe = realm.Find(monster.foe);
        if (!foe || !IsPrey(monster, *foe)) return GiveUp(realm, monster);
        const Skill& skill = realm.tables.skills.at(monster.figure->skill);
        if (Attack(realm, monster, *foe, skill)) return monster.busy + realm.Random(kSecond / 2, kSecond);
        return IsWithin(monster.at, foe->at, 2 * skill.reach) ? 1 : kReaction;  // or it would run into its foe
    }

    Steps GiveUp(Realm& realm, Being& monster) {
        monster.foe = 0;
        monster.life = monster.mostLife;
        GoTo(monster, monster.home, Doing::Run);
        m_roamsAt = realm.Now() + 5 * kSecond;
        return kSecond;
    }

    Steps m_roamsAt = 0;
};

}  // namespace

Being& Spawn(Realm& realm, const Figure& figure, Map& map, Point home, int roams) {
    auto being = std::make_shared<Being>();
    being->id = realm.NewId();
    being->map = &map;
    being->at = being->home = home;
    being->roams = roams;
    being->figure = &figure;
    being->kind = figure.kind;
    being->name = figure.name;
    being->level = figure.level;
    being->series = figure.series;
    being->gait = figure.gait;
    being->life = being->mostLife = figure.life;
    if (figure.kind == BeingKind::Monster) being->mind = std::make_unique<Monster>();
    return realm.Add(std::move(being));
}

static void Fill(Realm& realm, Map& map, const Place& place) {
    Spawn(realm, realm.tables.FigureOf(place.name), map, place.at, place.radius).place = &place;
}

void AddMonsters(Rules& rules) {
    rules.atStart.push_back([](Realm& realm) {
        for (auto& [id, map] : realm.Maps())
            for (const Place& place : map.Places())
                if (place.kind == "person" || place.kind == "monster" || place.kind == "show") Fill(realm, map, place);
    });
    rules.atDeath.push_back([](Realm& realm, Being& victim, Being*) {
        if (!victim.figure || !victim.place) return;
        realm.After(kReturnsAfter, [&realm, map = victim.map, place = victim.place] { Fill(realm, *map, *place); });
    });
}

}  // namespace practice
