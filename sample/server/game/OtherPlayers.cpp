#include "sample/server/game/OtherPlayers.h"

#include "base/text/Literals.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Monsters.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Walking.h"

#include <stdexcept>

namespace practice {

Player& AddDrivenPlayer(Realm& realm, const std::string& name, int number, std::unique_ptr<Mind> mind, Map& map,
                        Point home, int roams) {
    using namespace sample::ItemId;
    static constexpr sample::ItemKind kOutfits[][3] = {
        {LeatherArmor, LeatherHelm, Bow}, {MageArmor, MageHelm, Staff},     {PlateArmor, PlateHelm, GreatSword},
        {ClothArmor, ClothHelm, Staff},   {LeatherArmor, ClothHelm, Sword},
    };
    const auto player = NewPlayer(realm, name, number % 2, number / 2 % std::ssize(realm.tables.growth));
    for (const sample::ItemKind piece : kOutfits[number % std::size(kOutfits)]) Dress(realm, *player, piece);
    player->mind = std::move(mind);
    player->map = &map;
    player->at = player->home = home;
    player->roams = roams;
    realm.Add(player);
    return *player;
}

const Skill& SkillInTurn(const Realm& realm, int turn) {
    using namespace sample::SkillId;
    static const std::vector<int> kCastable = [] {
        std::vector<int> ids(Learned.begin(), Learned.end());
        std::erase_if(ids, [](int id) { return id == Passive || id == Aura; });
        return ids;
    }();
    return realm.tables.skills.at(kCastable[turn % kCastable.size()]);
}

namespace {

struct Stander : Mind {
    Steps Think(Realm&, Being&) override { return 60 * kSecond; }
};

struct Stroller : Mind {
    Steps Think(Realm& realm, Being& being) override { return Roam(realm, being); }
};

struct Sitter : Mind {
    Steps Think(Realm& realm, Being& being) override {
        if (being.doing == Doing::Sit) return Roam(realm, being);
        Halt(being, Doing::Sit);
        return realm.Random(15 * kSecond, 30 * kSecond);
    }
};

struct Rider : Mind {
    Steps Think(Realm& realm, Being& being) override {
        Player& player = *being.AsPlayer();
        if (realm.Chance(player.rides ? 10 : 100)) Ride(realm, player, !player.rides);
        GoTo(being, realm.FreePointNear(*being.map, being.home, being.roams), Doing::Run);
        return realm.Random(2 * kSecond, 5 * kSecond);
    }
};

/// Shows one skill after the other, and leaves the monsters of others alone.
class Hunter : public Mind {
public:
    Steps Think(Realm& realm, Being& being) override {
        Player& hunter = *being.AsPlayer();
        if (!hunter.aura) SetAura(hunter, &realm.tables.skills.at(sample::SkillId::Aura));
        const Being* const prey = NearestPrey(hunter);
        if (!prey) return Roam(realm, hunter) / 2;

        const Skill& skill = SkillInTurn(realm, m_turn);
        if (skill.effect == Effect::Shield)
            Cast(realm, hunter, skill, AimAt(hunter));
        else if (!Attack(realm, hunter, *prey, skill))
            return kReaction / 2;
        m_turn++;
        Restore(hunter, hunter.mostLife / 20, skill.cost);
        return hunter.busy + kSecond;
    }

private:
    static const Being* NearestPrey(const Being& hunter) {
        constexpr int kBeyondRoaming = 300;
        const Being* nearest = nullptr;
        for (const Being* other : hunter.map->beings) {
            if (other->kind != BeingKind::Monster || !other->place || other->figure->goldenType) continue;
            if (other->foe && other->foe != hunter.id) continue;
            if (!IsWithin(other->at, hunter.home, hunter.roams + kBeyondRoaming)) continue;
            if (!nearest || SquareDistance(other->at, hunter.at) < SquareDistance(nearest->at, hunter.at))
                nearest = other;
        }
        return nearest;
    }

    int m_turn = 0;
};

}  // namespace

static std::unique_ptr<Mind> MindOf(const std::string& role) {
    if (role == "stroller") return std::make_unique<Stroller>();
    if (role == "trader" || role == "stallkeeper") return std::make_unique<Stander>();
    if (role == "sitter") return std::make_unique<Sitter>();
    if (role == "rider") return std::make_unique<Rider>();
    if (role == "hunter") return std::make_unique<Hunter>();
    throw std::runtime_error("no player is a " + role);
}

static void Populate(Realm& realm) {
    // With a blank, which no name of an account's character has.
    static constexpr const char* kNames[] = {"Lâm Phong", "Bạch Vân", "Thiết Sơn", "Thanh Trúc",
                                             "Hàn Giang", "Tiểu Mai", "Kim Bảo",   "Ngọc Lan"};
    int number = 0;
    for (auto& [id, map] : realm.Maps()) {
        for (const Place& place : map.Places()) {
            if (place.kind != "player") continue;
            const std::string name = Tcvn3(kNames[number % std::size(kNames)]);
            AddDrivenPlayer(realm, name, number++, MindOf(place.name), map, place.at, place.radius).place = &place;
        }
    }
}

void AddOtherPlayers(Rules& rules) { rules.atStart.push_back(Populate); }

}  // namespace practice
