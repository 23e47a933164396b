// Players tick what they like, and leave. For ten minutes of each such evening the character fights on, or the status says why
// not; and it spends nothing that nobody has asked for.
//
//     tests/flow/strain/run 017        plays the draw 17 again, by the rules and by the script
//     GTEST_RANDOM_SEED=1 ...          makes other draws of all

#include "assistant/MatchName.h"
#include "assistant/core/KAutoPlayCore.h"
#include "base/common/Formatter.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/AssistantRoad.h"
#include "tests/flow/strain/AnySettings.h"
#include "tests/flow/strain/Length.h"

#include <ranges>

using namespace sample;
using practice::BodyPart;
using practice::Goods;
using practice::ItemPlace;
using practice::OwnedItem;
using practice::Realm;

namespace {

constexpr auto kFrame = 110ms;  // two logic frames, which is as many as the client catches up with
constexpr engine::Seconds kPatience = 3min;
const engine::Seconds kEvening = BriefOrLong(4min, 10min);

const AutoSettings& Settings() { return KAutoPlayCore::getInstance().Settings(); }

class Evening : public AssistantRoad {
public:
    static std::vector<AssistantCase> Draws();
    static std::string DrawName(const testing::TestParamInfo<AssistantCase>&);

protected:
    void SetUp() override;
    void Frame();

    bool IsOver() const { return m_time >= kEvening || !KAutoPlayCore::getInstance().IsRunning(); }
    std::string Status() const;
    std::string Diary() const;
    std::string Describe() const { return m_settings.Describe() + m_circumstances; }

    /// The last frame's.
    bool SaysWhy();
    std::string Waste();

    engine::Seconds m_time{}, m_lastDeed{};  ///< a kill, or a good reason for none
    int m_kills = 0;

private:
    void ChooseRoute();
    void ChooseCircumstances();
    bool IsAskedToFight();
    bool HasMonsterWithin(int radius);
    bool IsAskedFor(const Goods& bought, int before, int now);
    bool IsThirsty(bool forLife) const;
    int Mana() const;

    Chance m_chance{static_cast<unsigned>(GetParam().draw)};
    AnySettings m_settings{stage, m_chance};
    std::string m_circumstances;
    engine::Seconds m_death{};
    Books m_before, m_now;
    std::vector<std::string> m_diary;
    engine::Seconds m_lastThirst[2] = {-1h, -1h};  ///< for mana and for life
    int m_boughtOfPerson = 0;
    bool m_hasDied = false;
};

// --- The draw --------------------------------------------------------------------------------------------------------

std::vector<AssistantCase> Evening::Draws() {
    constexpr int kBriefOne = 3;  // fights, dies and comes back
    std::vector<AssistantCase> draws;
    for (int draw = BriefOrLong(kBriefOne, 1); draw <= BriefOrLong(kBriefOne, 100); draw++)
        for (const AutoBackend backend : {AutoBackend::Native, AutoBackend::Script}) draws.push_back({backend, draw});
    return draws;
}

std::string Evening::DrawName(const testing::TestParamInfo<AssistantCase>& each) {
    return BackendName(each) + FormatText("%03d", each.param.draw);
}

void Evening::SetUp() {
    server.GiveKits();
    AssistantRoad::SetUp();
    hand.Open();
    ChooseRoute();
    server.Put(character, MapId::Village, server.PlaceOf(MapId::Village, "elder"));  // where there are people to pick
    Pass(0.5s);
    m_settings.Choose();
    ChooseCircumstances();
}

void Evening::ChooseRoute() {
    std::map<int, std::vector<Point>> homes;  // of monsters, by maps
    server.Do([&](Realm& realm) {
        for (const auto& [id, map] : realm.Maps())
            for (const practice::Place& place : map.Places())
                if (place.kind == "monster") homes[id].push_back(place.at);
    });
    for (size_t points = m_chance.Below(4); points > 0; points--) {
        const int map = m_chance.OneIn(15) ? MapId::Mine : MapId::Field;
        server.Put(character, map, m_chance.Of(homes[map]));
        Pass(0.3s);
        hand.Press("route.add_point");
    }
}

void Evening::ChooseCircumstances() {
    // On islets in the pond, and inside a rock.
    constexpr Point kOutOfReach[] = {{53872, 105904}, {53904, 105904}, {53840, 105968},
                                     {54560, 105872}, {54592, 105904}, {54560, 105936}};
    for (const Point point : kOutOfReach) server.PlaceMonster("goblin", MapId::Field, point);

    const int money = m_chance.Of(std::array{0, 30, 20'000, 5'000'000}), stored = m_chance.Of(std::array{0, 100'000});
    const int potions = m_chance.Of(std::array{0, 3, 20}), durability = m_chance.Of(std::array{1, 5, 100});
    m_death = 1min * static_cast<double>(m_chance.Below(5) + 3);
    m_circumstances = FormatText("\nmoney %d, in the box %d, potions %d, the weapon's durability %d, dies after %d s\n",
                                 money, stored, potions, durability, static_cast<int>(m_death.count()));
    server.GiveExperience(character, 5000);
    server.Do(character, [&](Realm& realm, practice::Player& own) {
        const Goods& potion = realm.items.Plain(ItemId::LifePotion).goods;
        for (const OwnedItem& item : std::vector(own.bag.Items()))
            if (item.goods == potion) own.Send(own.bag.Take(item.id));
        if (potions) GiveItem(realm, own, potion, potions);
        const OwnedItem* const weapon = own.bag.At({ItemPlace::Worn, static_cast<int>(BodyPart::Weapon)});
        own.Send(own.bag.SetAmount(weapon->id, std::min(weapon->amount, durability)));
        own.bag.money.carried = money;
        own.bag.money.stored = stored;
    });
    server.Put(character, MapId::Field, m_chance.Of(route));  // entering tells it of its money
    Pass(1s);
    m_now = ReadBooks();
}

// --- Playing ---------------------------------------------------------------------------------------------------------

void Evening::Frame() {
    stage.step(kFrame);
    if (m_time < m_death && m_time + kFrame >= m_death) server.Hurt(character, 1'000'000);
    m_time += kFrame;

    m_before = std::exchange(m_now, ReadBooks());
    m_hasDied |= !m_now.isAlive;
    for (const bool forLife : {false, true})
        if (IsThirsty(forLife)) m_lastThirst[forLife] = m_time;
    const bool kills = m_now.progress > m_before.progress;
    m_kills += kills;
    if (kills || SaysWhy() || (!IsAskedToFight() && !Status().empty())) m_lastDeed = m_time;

    const std::string state = FormatText("map %d: \"%s\"", m_now.map, Status());
    if (m_diary.empty() || !m_diary.back().ends_with(state))
        m_diary.push_back(FormatText("%d s, %d kills, %s", static_cast<int>(m_time.count()), m_kills, state));
}

std::string Evening::Diary() const {
    std::string text = FormatText("After %d s, last things first:", static_cast<int>(m_time.count()));
    for (const std::string& line : m_diary | std::views::reverse | std::views::take(12)) text += "\n    " + line;
    return text;
}

std::string Evening::Status() const { return KAutoPlayCore::getInstance().GetProgressText(); }

// --- Why it does not fight -------------------------------------------------------------------------------------------

/// Whoever follows somebody fights when there is time for it, and with a theft or a leap nobody is hurt.
bool Evening::IsAskedToFight() {
    const AutoSettings& set = Settings();
    const bool walksOnly = set.RU.Train.Enable && !set.RU.Train.AttackOnRoute;
    const int skill = set.Fight.RightHandSkill0;
    if (set.Fight.FightMode == 0 || walksOnly || skill == SkillId::Steal || skill == SkillId::Jump) return false;
    const RUAutoSupportSettings& support = set.RU.Support;
    bool follows = false;
    server.Do(character, [&](Realm&, practice::Player& own) {
        for (const practice::Being* other : own.map->beings)
            follows |= support.FollowPlayer && PlayerNameEquals(other->name, support.FollowName) &&
                       IsWithin(other->at, own.at, support.FollowRadius + 200);
    });
    return !follows;
}

/// Of where the client has the character.
bool Evening::HasMonsterWithin(int radius) {
    if (!OwnNpc()) return false;
    const auto [x, y] = OwnNpc()->GetMpsPos();
    bool has = false;
    server.Do(character, [&](Realm&, practice::Player& own) {
        for (const practice::Being* other : own.map->beings)
            has |= other->kind == practice::BeingKind::Monster && other->place && !other->figure->goldenType &&
                   IsWithin(other->at, {x, y}, radius);
    });
    return has;
}

/// What a player would take for an answer, while it is true. What it could not get done in town is none: it can fight without.
bool Evening::SaysWhy() {
    const auto& [recovery, pick, fight, move, town, other, ru] = Settings();
    const ISkill* const skill = g_SkillManager.GetSkill(fight.RightHandSkill0, 1);
    int reach = ru.Combat.SweepEnabled ? ru.Combat.SweepRadius : fight.FightRadius;
    if (fight.FightVicinity) reach = std::min(reach, fight.FightRadius);
    if (!ru.Combat.ApproachEnabled) reach = std::min(reach, skill ? skill->GetAttackRadius() : 0);
    const std::pair<const char*, bool> kReasons[] = {
        {"Nhân vật đã trọng thương", m_hasDied},
        {"Không đủ tiền mua thuốc", m_now.bag.money.carried < 100},
        {"Chưa chọn cách trở lại bãi", m_now.map == MapId::Village && !town.GoDriver && !town.GoMap},
        {"Chưa bật tự về thành", m_now.map == MapId::Village && !town.LogisticTrain},
        {"Không trở lại bãi được", town.DriverIndex >= 2 && town.DriverIndex <= 4},  // the village has one ferry
        {"Chưa chọn chiêu đánh", !skill},
        {"Không có chiêu đánh phù hợp", skill && skill->GetEquiptLimited() != kAnyWeapon},
        {"Không đủ nội lực", skill && OwnNpc() && Mana() <= skill->GetSkillCost(OwnNpc())},
        {"Lộ trình ở bản đồ khác",
         std::ranges::any_of(ru.Train.Route, [&](const auto& point) { return point.Map != m_now.map; })},
        {"Không thấy quái", m_now.map != MapId::Village && !HasMonsterWithin(reach)},
    };
    const std::string status = NormalizeMatchName(Status());
    return std::ranges::any_of(kReasons, [&](const auto& reason) {
        return reason.second && ContainsFolded(status, NormalizeMatchName(reason.first));
    });
}

// --- What it spends --------------------------------------------------------------------------------------------------

int Pieces(const practice::Bag& bag, const Goods& goods) {
    int pieces = 0;
    for (const OwnedItem& item : bag.Items())
        if (item.goods == goods) pieces += goods.largestStack ? item.amount : 1;
    return pieces;
}

bool Is(const Goods& goods, ItemKind kind) { return ItemKind{goods.genre, goods.detail, goods.particular} == kind; }

/// Up to the number that is to be carried, or so many in all from a person.
bool Evening::IsAskedFor(const Goods& bought, int before, int now) {
    const PCAutoSupportSettings& town = Settings().Support;
    const RUAutoNpcSettings& person = Settings().RU.Npc;
    if (Is(bought, ItemId::LifePotion) && town.BuyHP && now <= town.BuyHPCount) return true;
    if (Is(bought, ItemId::ManaPotion) && town.BuyMP && now <= town.BuyMPCount) return true;
    if (Is(bought, ItemId::TownPortal) && town.BuyPortal && now <= town.BuyPortalCount) return true;
    m_boughtOfPerson += now - before;
    return person.Enable && person.BuyNpcItem && m_boughtOfPerson <= std::max(person.BuyCount, 1);
}

/// For the client a cast is paid before the server says so.
int Evening::Mana() const { return OwnNpc() ? std::min(m_now.mana.now, OwnNpc()->m_nCurMana) : m_now.mana.now; }

/// The percentage counts where the amount cannot tell full from low.
bool Evening::IsThirsty(bool forLife) const {
    const PCAutoRecoverySettings& set = Settings().Recovery;
    const bool isInTown = m_now.map == MapId::Village;
    const auto isLow = [](Books::Pool pool, int amount, int percent) {
        return pool.now < pool.most &&
               pool.now <= (amount >= 1 && amount < pool.most ? amount : pool.most * percent / 100);
    };
    constexpr Goods kSmall;
    if (Settings().RU.Npc.UseNpcItem) return true;
    if (!forLife)
        return (set.ManaAuto && isLow({Mana(), m_now.mana.most}, set.ManaAmount, set.ManaPercent)) ||
               (isInTown && set.PortalManaLess && Mana() <= set.PortalManaValue);
    return (set.LifeAuto && isLow(m_now.life, set.LifeAmount, set.LifePercent)) ||
           (isInTown && set.PortalLifeLess && m_now.life.now <= set.PortalLifeValue) ||
           (set.EatBloodWhenFull && !m_now.bag.FreeSpot(kSmall));
}

std::string Evening::Waste() {
    const auto wealth = [](const Books& books) { return int64_t{books.bag.money.carried} + books.bag.money.stored; };
    const int spent = static_cast<int>(wealth(m_before) - wealth(m_now));
    for (const OwnedItem& item : m_now.bag.Items()) {
        const int before = Pieces(m_before.bag, item.goods), now = Pieces(m_now.bag, item.goods);
        if (now > before && spent > 0)
            return IsAskedFor(item.goods, before, now) ? ""
                                                       : FormatText("%d for a purchase, which makes %d", spent, now);
    }
    const AutoSettings& set = Settings();
    const bool repairs = set.Recovery.RepairEquipment || set.Recovery.PortalDamagedEquipment || set.RU.Npc.ClickMenu;
    if (spent > 0 && !repairs) return FormatText("%d for nothing", spent);

    for (const OwnedItem& item : m_before.bag.Items())
        if (item.goods.genre == practice::Genre::Medicine && spent == 0 &&
            Pieces(m_now.bag, item.goods) < Pieces(m_before.bag, item.goods) &&
            m_time - m_lastThirst[Is(item.goods, ItemId::LifePotion)] > 1s)
            return FormatText("medicine %d at %d life of %d and %d mana of %d", item.goods.detail, m_before.life.now,
                              m_before.life.most, m_before.mana.now, m_before.mana.most);
    return {};
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(By, Evening, testing::ValuesIn(Evening::Draws()), Evening::DrawName);

TEST_P(Evening, FightsOnOrSaysWhyNot) {
    SCOPED_TRACE(Describe());
    Start();
    server.Calm(false);
    while (!IsOver()) {
        Frame();
        ASSERT_EQ(Waste(), "") << "is spent. " << Diary();
        ASSERT_LT(m_time - m_lastDeed, kPatience) << "it stands about. " << Diary();
    }
    if (m_time < kEvening) {
        EXPECT_TRUE(SaysWhy()) << "it has stopped. " << Diary();
    }
}
