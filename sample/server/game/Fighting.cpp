#include "sample/server/game/Fighting.h"

#include "sample/server/game/Entering.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Walking.h"

#include <algorithm>

namespace practice {

constexpr Steps kLiesDead = 15 * kSecond;
constexpr int kAtTarget = -1;  // in place of the x of a cast: its y is then an id

// --- The shield and the aura ----------------------------------------------------------------------------------------

constexpr size_t kStateHead = 20;
constexpr Steps kUntilEnded = -1;

static void TellState(const Player& player, const Skill& skill, Steps left) {
    constexpr size_t kAttribute = 16;
    const int level = player.skills.at(skill.id), value = skill.effectValue + (level - 1) * skill.perLevel;
    Message message(GameAnswer::StateEffects, kStateHead + kAttribute);
    message.Put(3, player.id).Put(7, skill.id).Put(11, level).Put(15, left);
    message.Put(kStateHead, skill.effectAttribute).Put(kStateHead + 4, value).Put(kStateHead + 8, left);
    player.Send(message);
}

static void TellStateEnded(const Player& player, const Skill& skill) {
    player.Send(Message(GameAnswer::StateEffects, kStateHead).Put(3, player.id).Put(7, skill.id));
}

static void TellShield(const Realm& realm, const Player& player) {
    TellState(player, *player.shield, player.shieldUntil - realm.Now());
}

static void RaiseShield(Realm& realm, Player& player, const Skill& skill) {
    player.shield = &skill;
    player.shieldUntil = realm.Now() + skill.effectTime;
    TellShield(realm, player);
    TellAll(player, Report::StateGraphics(player));
}

static void DropShield(Player& player) {
    if (std::exchange(player.shield, nullptr)) TellAll(player, Report::StateGraphics(player));
}

void SetAura(Player& player, const Skill* aura) {
    player.aura = aura;
    TellAll(player, Report::StateGraphics(player));
}

// --- Death and revival ----------------------------------------------------------------------------------------------

static void ReviveLater(Realm& realm, const Player& player) {
    realm.After(kLiesDead, [&realm, id = player.id, death = player.interruptions] {
        Player* const dead = realm.FindPlayer(id);
        if (dead && !dead->IsAlive() && dead->interruptions == death) Revive(realm, *dead);
    });
}

static void Die(Realm& realm, Being& victim, Being* killer) {
    Interrupt(victim);
    victim.doing = Doing::Dead;
    victim.frozenUntil = victim.poisonedUntil = victim.stunnedUntil = 0;
    Player* const player = victim.AsPlayer();
    if (player) {
        DropShield(*player);
        player->Send(Report::Pools(*player));
        ReviveLater(realm, *player);
    }
    // A client goes on with the frame that it had: without the start of a hurt it shows a part of the fall, or none.
    TellAll(victim, Report::Action(victim, Report::Act::Hurt, victim.at, 1));
    TellAll(victim, Message(GameAnswer::Death).Put(1, victim.id));
    for (const auto died : realm.rules.atDeath) died(realm, victim, killer);
    if (player) return;
    victim.watchers.clear();  // their clients remove it when it has fallen
    realm.Remove(victim);
}

void Revive(Realm& realm, Player& player) {
    constexpr uint8_t kInPlace = 2;
    player.doing = Doing::Stand;
    player.life = player.mostLife;
    player.mana = player.mostMana;
    player.stamina = player.mostStamina;
    TellAll(player, Message(GameAnswer::PlayerRevive).Put(1, player.id).Put(5, kInPlace));
    if (player.mind) return Travel(realm, player, *player.map, player.home);
    Map& village = realm.MapOf(sample::MapId::Village);
    Enter(realm, player, village, village.Arrival());
}

// --- Wounds and states ----------------------------------------------------------------------------------------------

void Hurt(Realm& realm, Being& victim, int damage, Being* attacker) {
    if (!victim.IsAlive()) return;
    Player* const player = victim.AsPlayer();
    if (player && player->shield) damage -= int64_t{damage} * player->shield->effectValue / 100;
    const int least = player && !victim.map->HasFightStance() ? 1 : 0;
    victim.life = std::max(victim.life - std::max(damage, 0), least);
    if (attacker) victim.foe = attacker->id;
    if (victim.life == 0) return Die(realm, victim, attacker);
    TellAll(victim, Report::Brief(victim, realm.Now()));
    if (player) player->Send(Report::Pools(*player));
}

void Restore(Player& player, int life, int mana) {
    if (!player.IsAlive()) return;
    player.life = std::min(player.life + life, player.mostLife);
    player.mana = std::min(player.mana + mana, player.mostMana);
    player.Send(Report::Pools(player));
}

static void PoisonLater(Realm& realm, uint32_t id, int damage, uint32_t attacker) {
    realm.After(kSecond, [=, &realm] {
        Being* const victim = realm.Find(id);
        if (!victim || victim->poisonedUntil < realm.Now()) return;
        if (victim->poisonedUntil > realm.Now()) PoisonLater(realm, id, damage, attacker);
        Hurt(realm, *victim, damage, realm.Find(attacker));
    });
}

void Afflict(Realm& realm, Being& victim, Effect effect, Steps time, int poisonDamage, uint32_t attacker) {
    if (!victim.IsAlive()) return;
    Steps& until = effect == Effect::Freeze   ? victim.frozenUntil
                   : effect == Effect::Poison ? victim.poisonedUntil
                                              : victim.stunnedUntil;
    if (until > realm.Now()) return;  // it is not prolonged, so everybody gets free at times
    until = realm.Now() + time;
    if (effect == Effect::Poison) PoisonLater(realm, victim.id, poisonDamage, attacker);

    // In the client a state lasts until a report without it.
    const auto report = [&realm, id = victim.id] {
        if (const Being* const being = realm.Find(id); being && being->IsAlive())
            TellAll(*being, Report::Brief(*being, realm.Now()));
    };
    report();
    realm.After(time, report);
}

static void Stagger(Being& victim, Point from, int knockBack) {
    Interrupt(victim);
    victim.doing = Doing::Hurt;
    victim.busy = std::max(victim.gait.hurt, 1);
    victim.at = PushedFrom(victim, from, knockBack);
    TellAll(victim, Report::Action(victim, Report::Act::Hurt, victim.at, victim.busy));
}

/// Once a second. Sitting quickens it.
static void Recover(Realm& realm, Player& player) {
    if (player.shieldUntil <= realm.Now()) DropShield(player);
    if (!player.IsAlive()) return;
    const int pace = player.doing == Doing::Sit ? 5 : 1;
    const auto refill = [&](int& value, int most, int percent) {
        value = std::min(value + pace * std::max(most * percent / 100, 1), most);
    };
    if (player.poisonedUntil <= realm.Now()) refill(player.life, player.mostLife, 1);
    refill(player.mana, player.mostMana, 3);
    refill(player.stamina, player.mostStamina, 3);
}

// --- Blows ----------------------------------------------------------------------------------------------------------

static bool AreEnemies(const Being& a, const Being& b) {
    using enum BeingKind;
    if (const auto* const player = a.AsPlayer(); player && player->enmity.opponent == b.id)
        return player->enmity.phase == Enmity::Open;
    return (a.kind == Player && b.kind == Monster) || (a.kind == Monster && b.kind == Player);
}

static int DamageOf(Realm& realm, const Being& caster, const Skill& skill) {
    const Player* const player = caster.AsPlayer();
    const int level = player ? std::max(caster.level, player->skills.at(skill.id)) : caster.level;
    int damage = realm.Random(skill.damage.least, skill.damage.most) + skill.perLevel * (level - 1);
    if (const ItemRow* const weapon = player ? WornAt(realm, *player, BodyPart::Weapon) : nullptr)
        damage += realm.Random(weapon->damage.least, weapon->damage.most) * skill.weaponPercent / 100;
    return damage;
}

static void Hit(Realm& realm, Being& caster, const Skill& skill, Being& victim) {
    const bool takesEffect = skill.effect != Effect::None && realm.Chance(skill.effectChance);
    if (skill.effect == Effect::Steal) {
        victim.foe = caster.id;
        if (takesEffect && caster.AsPlayer()) GiveMoney(*caster.AsPlayer(), realm.Random(1, skill.effectValue));
        return;
    }
    if (caster.AsPlayer()) WearOut(realm, *caster.AsPlayer(), BodyPart::Weapon);
    if (victim.AsPlayer()) WearOut(realm, *victim.AsPlayer(), BodyPart::Body);
    const uint32_t id = victim.id;
    Hurt(realm, victim, DamageOf(realm, caster, skill), &caster);
    if (!realm.Find(id) || !victim.IsAlive()) return;
    if (takesEffect) Afflict(realm, victim, skill.effect, skill.effectTime, skill.effectValue, caster.id);
    if (realm.Chance(skill.heavyChance)) Stagger(victim, caster.at, skill.knockBack);
}

static void Land(Realm& realm, Being& caster, const Skill& skill, Aim aim) {
    constexpr int kBodyRadius = 48;  // a blow at the ground still hits who stands there
    if (skill.effect == Effect::Shield && caster.AsPlayer()) return RaiseShield(realm, *caster.AsPlayer(), skill);

    const auto isOpenTo = [&](const Being& other) { return AreEnemies(caster, other) && other.IsAlive(); };
    Being* target = realm.Find(aim.target);
    if (target && target->map != caster.map) target = nullptr;
    if (aim.target && !skill.radius) {
        if (target && isOpenTo(*target)) Hit(realm, caster, skill, *target);
        return;
    }
    const Point centre = skill.isAroundCaster ? caster.at : target ? target->at : aim.at;
    std::vector<Being*> victims;
    for (Being* other : caster.map->beings)
        if (isOpenTo(*other) && IsWithin(other->at, centre, std::max(skill.radius, kBodyRadius)))
            victims.push_back(other);
    for (Being* victim : victims) Hit(realm, caster, skill, *victim);
}

// --- Casts ----------------------------------------------------------------------------------------------------------

/// Stamina never runs out: the client would slow to a walk.
static void Pay(Player& player, const Skill& skill) {
    if (!skill.cost) return;
    switch (skill.pool) {
        case Skill::Pool::Mana: player.mana = std::max(player.mana - skill.cost, 0); break;
        case Skill::Pool::Stamina: player.stamina = std::max(player.stamina - skill.cost, 1); break;
        case Skill::Pool::Life: player.life = std::max(player.life - skill.cost, 1); break;
    }
    player.Send(Report::Pools(player));
}

void Cast(Realm& realm, Being& caster, const Skill& skill, Aim aim) {
    using enum Skill::Form;
    Player* const player = caster.AsPlayer();
    const Point told = aim.target ? Point{kAtTarget, static_cast<int>(aim.target)} : aim.at;
    TellAll(caster,
            Report::Action(caster, Report::Act::Cast, told, skill.id, player ? player->skills.at(skill.id) : 1));
    if (player) Pay(*player, skill);

    const auto landAfter = [&](Steps time) {
        realm.After(time, [&realm, &skill, aim, id = caster.id, interruptions = caster.interruptions] {
            if (Being* const still = realm.Find(id); still && still->interruptions == interruptions)
                Land(realm, *still, skill, aim);
        });
    };
    const Steps time = skill.isPhysical ? caster.gait.attack : caster.gait.cast, untilBlow = time * 60 / 100;
    caster.way.jumpLeft = 0;
    switch (skill.form) {
        case Jump: caster.busy = BeginJump(caster, aim.at); break;
        case JumpAttack: landAfter(caster.busy = BeginJump(caster, aim.at) + untilBlow); break;
        case ManyAttack:
            for (int blow = 1; blow <= skill.blows; blow++) landAfter(caster.busy = blow * skill.blowTime);
            break;
        default: caster.busy = time; landAfter(untilBlow);
    }
    caster.doing = caster.way.jumpLeft ? Doing::Jump : caster.busy ? Doing::Cast : Doing::Stand;
}

// --- Requests -------------------------------------------------------------------------------------------------------

static const Skill* Learned(const Realm& realm, const Player& player, int id) {
    return player.skills.contains(id) ? &realm.tables.skills.at(id) : nullptr;
}

static bool UseSkill(Realm& realm, Player& player, Request request) {
    const Skill* const skill = Learned(realm, player, Get<int32_t>(request, 5));
    if (!skill || skill->form == Skill::Form::Passive || skill->form == Skill::Form::Aura) return false;

    Aim aim{{Get<int32_t>(request, 9), Get<int32_t>(request, 1)}};
    if (aim.at.x == kAtTarget) {
        const Being* const target = realm.Find(aim.at.y);
        if (!target || target->map != player.map) return realm.WasGivenOut(aim.at.y);
        aim = AimAt(*target);
    }
    if (!IsOnAnyMap(aim.at)) return false;
    if (FollowsItsClient(player) && (player.map->HasFightStance() || skill->form == Skill::Form::Jump))
        Cast(realm, player, *skill, aim);
    return true;
}

static bool ChooseAura(Realm& realm, Player& player, Request request) {
    const int id = Get<int32_t>(request, 1);
    const Skill* const aura = Learned(realm, player, id);
    if (id != 0 && (!aura || aura->form != Skill::Form::Aura)) return false;
    if (player.aura) TellStateEnded(player, *player.aura);
    SetAura(player, aura);
    if (aura) TellState(player, *aura, kUntilEnded);
    return true;
}

static bool AskForRevival(Realm& realm, Player& player, Request) {
    if (!player.IsAlive()) Revive(realm, player);
    return true;
}

void AddFighting(Rules& rules) {
    rules.requests.push_back({GameRequest::Skill, UseSkill, {13, &ClientSettings::CheckConstants::skill}});
    rules.requests.push_back({GameRequest::SetAuraSkill, ChooseAura});
    rules.requests.push_back({GameRequest::Revive, AskForRevival});
    rules.atCreation.push_back([](Realm&, Player& player) {
        for (const int skill : sample::SkillId::Learned) player.skills[skill] = 1;
    });
    rules.atEntering.push_back([](Realm& realm, Player& player) {
        if (player.shieldUntil <= realm.Now()) player.shield = nullptr;
        if (player.shield) TellShield(realm, player);
        if (player.aura) TellState(player, *player.aura, kUntilEnded);
        player.Send(Report::StateGraphics(player));
    });
    rules.atLeaving.push_back([](Realm&, Player& player) { player.poisonedUntil = 0; });
    rules.eachSecond.push_back([](Realm& realm) {
        for (auto& [id, map] : realm.Maps())
            for (Being* being : map.beings)
                if (Player* const player = being->AsPlayer()) Recover(realm, *player);
    });
}

}  // namespace practice
