#include "sample/server/game/Wager.h"

#include "sample/server/game/Realm.h"
#include "sample/server/game/Sight.h"
#include "sample/server/game/Trade.h"

#include <algorithm>

namespace practice {

namespace {

enum class Phase : uint32_t { Idle, Inviting, Invited, Playing, Finished, Cancelled };
enum class Result : uint32_t { None, Win, Lose, Draw };
enum class Status : uint32_t {
    Ok = 0,
    InvalidRequest = 1,
    Disabled = 2,
    Busy = 3,
    CannotInvite = 4,
    Synchronising = 5,
    Locked = 6,
    InvalidItem = 7,
    InvalidAmount = 8,
    NoRoom = 9,
    Expired = 10,
};

constexpr uint32_t kScissors = 1, kSigns = 3;
constexpr int kColumns = 8;
constexpr Steps kInvitationLasts = 30 * kSecond;

struct Seat {
    uint32_t id = 0;
    std::string name;
    std::vector<OwnedItem> stakes;  ///< as they were when staked, each with its cell on the table
    int money = 0;
    uint32_t choice = 0;
    bool locked = false;
    Result result = Result::None;
};

struct Game {
    uint32_t session = 0;
    uint32_t revision = 0;  ///< rises with the phase and the stakes: a lock holds for one table only
    Phase phase = Phase::Idle;
    std::array<Seat, 2> seats;  ///< the inviter's first

    bool IsRunning() const { return phase == Phase::Inviting || phase == Phase::Playing; }
    Seat& SeatOf(const Player& player) { return seats[seats[0].id != player.id]; }
    Seat& Opposite(const Player& player) { return seats[seats[0].id == player.id]; }
};

struct Wagers {
    std::map<uint32_t, std::shared_ptr<Game>> games;  ///< each player's last
    std::map<uint32_t, uint32_t> acks;                ///< of the clients that have spoken
    uint32_t sessions = 0;
};

Game* GameOf(Realm& realm, const Player& player) {
    auto& games = realm.State<Wagers>().games;
    return games.contains(player.id) ? games.at(player.id).get() : nullptr;
}

Game* RunningGameOf(Realm& realm, const Player& player) {
    Game* const game = GameOf(realm, player);
    return game && game->IsRunning() ? game : nullptr;
}

Player& PlayerAt(Realm& realm, const Seat& seat) { return *realm.FindPlayer(seat.id); }  ///< of a running game

// --- Telling ---------------------------------------------------------------------------------------------------------

Message Frame(char kind, size_t size) {
    return Message(GameAnswer::Extension, size).Put(3, kind).Text(4, "OTT1").Put<uint8_t>(8, 1);
}

Message Describe(const Realm& realm, const Game& game, const OwnedItem& stake, bool isPartners) {
    constexpr size_t kAttributes = 15;
    constexpr int kNone = -1;
    const Goods& goods = stake.goods;
    const ItemRow& row = realm.items.Of(goods);
    const bool hasAmount = goods.largestStack || goods.genre == Genre::Equipment;

    Message message = Frame('g', 448);
    message.Put(16, game.session).Put(20, game.revision).Put<uint32_t>(24, isPartners).Put(28, stake.id);
    message.Put<uint8_t>(32, stake.spot.x).Put<uint8_t>(33, stake.spot.y).Put(36, stake.id);
    message.Put<uint8_t>(40, goods.generation << 4 | goods.genre).Put(41, goods.detail).Put(43, goods.particular);
    message.Put(45, goods.series).Put(46, goods.level).Put(47, goods.luck).Put(48, goods.magicLevels);
    message.Put(72, goods.version).Put(74, goods.seed).Put(108, goods.width).Put(112, goods.height);
    message.Put(120, hasAmount ? stake.amount : kNone).Put(124, goods.largestStack ? goods.largestStack : kNone);
    for (size_t i = 0; i < kAttributes; i++) message.Put(208 + 16 * i, kNone);
    for (size_t i = 0; i < row.attributes.size(); i++) message.Put(208 + 16 * i, row.attributes[i]);
    return message.Text(128, row.name);
}

/// `game` may be null. The stakes follow when the client has dropped those it had.
void Tell(Realm& realm, const Player& player, Game* game, Status status = Status::Ok, bool withStakes = false) {
    constexpr uint32_t kTakesMoney = 1;
    if (!player.link) return;
    Message state = Frame('f', 120);
    state.Put(12, realm.State<Wagers>().acks[player.id]).Put(28, status).Put(32, player.id).Put(112, kTakesMoney);
    if (!game) return player.Send(state.Put(40, player.bag.money.carried));

    const Seat &own = game->SeatOf(player), &other = game->Opposite(player);
    const bool isInvited = game->phase == Phase::Inviting && game->seats[1].id == player.id;
    state.Put(16, game->session).Put(20, game->revision).Put(24, isInvited ? Phase::Invited : game->phase);
    state.Put(36, other.id).Put(40, std::max(player.bag.money.carried - own.money, 0));
    state.Put(44, own.money).Put(48, other.money).Put(52, own.choice);
    state.Put(56, game->phase == Phase::Finished ? other.choice : 0);
    state.Put<uint32_t>(60, own.locked).Put<uint32_t>(64, other.locked).Put(68, own.result);
    state.Put<uint32_t>(72, own.stakes.size()).Put<uint32_t>(76, other.stakes.size());
    player.Send(state.Text(80, other.name.substr(0, 31)));
    if (!withStakes || game->phase != Phase::Playing) return;
    for (const Seat* const seat : {&own, &other})
        for (const OwnedItem& stake : seat->stakes) player.Send(Describe(realm, *game, stake, seat == &other));
}

void TellBoth(Realm& realm, Game& game) {
    for (const Seat& seat : game.seats) Tell(realm, PlayerAt(realm, seat), &game);
}

void Revise(Realm& realm, Game& game, Phase phase, Status status = Status::Ok) {
    game.phase = phase;
    game.revision++;
    for (Seat& seat : game.seats) {
        if (phase == Phase::Playing) seat.locked = false;
        if (phase != Phase::Playing) seat.stakes.clear();
    }
    for (const Seat& seat : game.seats) Tell(realm, PlayerAt(realm, seat), &game, status, true);
}

// --- Beginning and ending --------------------------------------------------------------------------------------------

void Cancel(Realm& realm, Game& game, Status why = Status::Ok) {
    const bool wasPlaying = game.phase == Phase::Playing;
    Revise(realm, game, Phase::Cancelled, why);
    if (wasPlaying) CallOffTrade(realm, PlayerAt(realm, game.seats[0]));
}

/// If the game is still in that phase by then.
void Later(Realm& realm, const Player& player, Steps delay, std::function<void(Game&)> work) {
    const std::shared_ptr<Game> game = realm.State<Wagers>().games.at(player.id);
    realm.After(delay, [game, phase = game->phase, work] {
        if (game->phase == phase) work(*game);
    });
}

Status Invite(Realm& realm, Player& player, uint32_t id) {
    Wagers& wagers = realm.State<Wagers>();
    Player* const other = realm.FindPlayer(id);
    if (!other || other == &player || other->map != player.map || !(wagers.acks.contains(id) || IsTrader(*other)))
        return Status::CannotInvite;
    for (const Player* const one : {&player, other})
        if (RunningGameOf(realm, *one) || !IsFreeToTrade(*one)) return Status::Busy;

    const auto game = wagers.games[player.id] = wagers.games[id] = std::make_shared<Game>();
    game->session = ++wagers.sessions;
    game->seats = {Seat{player.id, player.name}, Seat{id, other->name}};
    Revise(realm, *game, Phase::Inviting);
    Later(realm, player, kInvitationLasts, [&realm](Game& open) { Cancel(realm, open, Status::Expired); });
    if (IsTrader(*other))
        Later(realm, player, kSecond,
              [&realm](Game& open) { Wager(realm, PlayerAt(realm, open.seats[1]), WagerAction::Accept); });
    return Status::Ok;
}

void Begin(Realm& realm, Game& game) {
    Player &inviter = PlayerAt(realm, game.seats[0]), &invited = PlayerAt(realm, game.seats[1]);
    if (!IsFreeToTrade(inviter) || !IsFreeToTrade(invited)) return Cancel(realm, game, Status::Busy);
    Revise(realm, game, Phase::Playing);
    BeginTrade(realm, inviter, invited, true);
    for (Player* const player : {&inviter, &invited}) {
        if (!IsTrader(*player)) continue;
        const Lot lot = TradersLot(*player);
        for (const uint32_t item : lot.items) Wager(realm, *player, WagerAction::AddItem, item);
        Wager(realm, *player, WagerAction::SetMoney, lot.money);
        Wager(realm, *player, WagerAction::Choose, kScissors);
    }
}

void Finish(Realm& realm, Game& game) {
    auto& [first, second] = game.seats;
    const bool isDraw = first.choice == second.choice, firstWins = first.choice == second.choice % kSigns + 1;
    Seat &winner = firstWins ? first : second, &loser = firstWins ? second : first;
    Lot prize;
    if (!isDraw) {
        prize.money = loser.money;
        for (const OwnedItem& stake : loser.stakes) prize.items.push_back(stake.id);
    }
    Player& taker = PlayerAt(realm, winner);
    if (!CanSettle(realm, taker, {}, prize)) return Cancel(realm, game, Status::NoRoom);

    winner.result = isDraw ? Result::Draw : Result::Win;
    loser.result = isDraw ? Result::Draw : Result::Lose;
    Revise(realm, game, Phase::Finished);
    SettleTrade(realm, taker, {}, prize);
}

// --- The table -------------------------------------------------------------------------------------------------------

Status Stake(const Player& player, Seat& seat, uint32_t id) {
    const OwnedItem* const item = player.bag.Find(id);
    if (!item || item->spot.place != ItemPlace::Bag || std::ranges::count(seat.stakes, id, &OwnedItem::id))
        return Status::InvalidItem;
    Bag table;
    for (const OwnedItem& stake : seat.stakes) table.Give(stake);
    const auto cell = table.FreeSpot(item->goods, ItemPlace::Offer);  // column by column, in a room that is wider
    if (!cell || cell->x + item->goods.width > kColumns) return Status::InvalidItem;
    seat.stakes.push_back({id, item->goods, item->amount, *cell});
    return Status::Ok;
}

Status ChangeStakes(const Player& player, Seat& seat, WagerAction action, uint32_t value) {
    if (action == WagerAction::AddItem) return Stake(player, seat, value);
    if (action == WagerAction::RemoveItem)
        return std::erase_if(seat.stakes, [&](const OwnedItem& stake) { return stake.id == value; })
                   ? Status::Ok
                   : Status::InvalidItem;
    if (value > uint32_t(player.bag.money.carried)) return Status::InvalidAmount;
    seat.money = int(value);
    return Status::Ok;
}

/// A stake that was used, split or spent meanwhile leaves the table.
void CheckStakes(Realm& realm, Game& game) {
    bool hasChanged = false;
    for (Seat& seat : game.seats) {
        const Bag& bag = PlayerAt(realm, seat).bag;
        hasChanged |= 0 < std::erase_if(seat.stakes, [&](const OwnedItem& stake) {
                          return !bag.Find(stake.id) || bag.Find(stake.id)->amount != stake.amount;
                      });
        if (seat.money <= bag.money.carried) continue;
        seat.money = 0;
        hasChanged = true;
    }
    if (hasChanged) Revise(realm, game, Phase::Playing);
}

Status Lock(Realm& realm, Game& game, Player& player) {
    if (!game.SeatOf(player).choice) return Status::InvalidRequest;
    game.SeatOf(player).locked = true;
    if (game.Opposite(player).locked) {
        Finish(realm, game);
        return Status::Ok;
    }
    TellBoth(realm, game);
    const uint32_t other = game.Opposite(player).id;
    if (IsTrader(PlayerAt(realm, game.Opposite(player))))
        Later(realm, player, kSecond / 2,
              [&realm, other](Game&) { Wager(realm, *realm.FindPlayer(other), WagerAction::Lock); });
    return Status::Ok;
}

Status Play(Realm& realm, Game& game, Player& player, WagerAction action, uint32_t value) {
    Seat& seat = game.SeatOf(player);
    if (seat.locked) return Status::Locked;
    if (action == WagerAction::Lock) return Lock(realm, game, player);
    if (action == WagerAction::Choose) {
        if (value < 1 || value > kSigns) return Status::InvalidRequest;
        seat.choice = value;
        Tell(realm, player, &game);
        return Status::Ok;
    }
    const Status status = ChangeStakes(player, seat, action, value);
    if (status == Status::Ok) Revise(realm, game, Phase::Playing);
    return status;
}

/// Whatever succeeds has been told.
Status Act(Realm& realm, Player& player, WagerAction action, uint32_t value) {
    using enum WagerAction;
    if (action == Invite) return practice::Invite(realm, player, value);
    Game* const game = RunningGameOf(realm, player);
    if (!game) return Status::InvalidRequest;

    const bool isInvited = game->phase == Phase::Inviting && game->seats[1].id == player.id;
    if (action == Leave || (action == Decline && isInvited))
        Cancel(realm, *game);
    else if (action == Accept && isInvited)
        Begin(realm, *game);
    else if (game->phase == Phase::Playing && action >= AddItem && action != Resync)
        return Play(realm, *game, player, action, value);
    else
        return Status::InvalidRequest;
    return Status::Ok;
}

// --- Requests --------------------------------------------------------------------------------------------------------

bool IsWagerRequest(Request request) {
    constexpr uint8_t kWager = 7;
    return request[1] == kWager && GetText(request, 2, 4) == "OTT1";
}

bool RefuseRequest(Realm& realm, Player& player, Request request) {
    if (!IsWagerRequest(request)) return false;
    realm.State<Wagers>().acks[player.id] = Get<uint32_t>(request, 64);
    Tell(realm, player, RunningGameOf(realm, player), Status::Disabled, true);
    return true;
}

bool WagerRequest(Realm& realm, Player& player, Request request) {
    using enum WagerAction;
    constexpr uint8_t kNoAction = 6;
    const WagerAction action{request[44]};
    if (!IsWagerRequest(request) || Get<uint32_t>(request, 68) != player.id || action > SetMoney ||
        request[44] == kNoAction)
        return false;
    if (Game* const running = RunningGameOf(realm, player)) CheckStakes(realm, *running);
    realm.State<Wagers>().acks[player.id] = Get<uint32_t>(request, 64);

    // A request for a game that is over hears how it ended.
    const bool inSession = action >= Accept;
    Game* game = inSession ? GameOf(realm, player) : RunningGameOf(realm, player);
    if (inSession && game && game->session != Get<uint32_t>(request, 56)) game = nullptr;
    if (action == Poll || action == Resync || (inSession && !(game && game->IsRunning()))) {
        Tell(realm, player, game, Status::Ok, true);
        return true;
    }

    const size_t valueAt = action == Invite ? 72 : action == SetMoney ? 88 : action == Choose ? 92 : 76;
    const bool locksOldTable = action == WagerAction::Lock && Get<uint32_t>(request, 96) != game->revision;
    const Status status =
        locksOldTable ? Status::Synchronising : Act(realm, player, action, Get<uint32_t>(request, valueAt));
    if (status != Status::Ok) Tell(realm, player, game, status);
    return true;
}

void CheckAllStakes(Realm& realm) {
    for (const auto& [id, game] : realm.State<Wagers>().games)
        if (game->phase == Phase::Playing) CheckStakes(realm, *game);
}

void Depart(Realm& realm, Player& player) {
    if (Game* const game = RunningGameOf(realm, player)) Cancel(realm, *game);
}

}  // namespace

bool Wager(Realm& realm, Player& player, WagerAction action, uint32_t value) {
    return Act(realm, player, action, value) == Status::Ok;
}

/// Before the trade's rules: the state that ends a game precedes the end of its trade.
void AddWager(Rules& rules) {
    rules.requests.insert(rules.requests.begin(), {GameRequest::Foundry, WagerRequest});
    rules.refusals.push_back({GameRequest::Foundry, RefuseRequest});
    rules.eachStep.push_back(CheckAllStakes);
    rules.atDeparture.push_back(Depart);
    rules.atLeaving.push_back([](Realm& realm, Player& player) {
        Depart(realm, player);
        realm.State<Wagers>().games.erase(player.id);
        realm.State<Wagers>().acks.erase(player.id);
    });
    rules.atDeath.push_back([](Realm& realm, Being& victim, Being*) {
        if (Player* const player = victim.AsPlayer()) Depart(realm, *player);
    });
}

}  // namespace practice
