// The storage behind its code. What lies in it is in the `Bag`'s books; here is who may reach it.

#include "sample/server/game/Deal.h"
#include "sample/server/game/Realm.h"

#include <optional>

namespace practice {

namespace {

struct Lock {
    std::optional<uint32_t> code;
    bool wasEntered = false;  ///< since the login

    bool IsShut() const { return code && !wasEntered; }
};

struct Locks {
    std::map<uint32_t, Lock> byPlayer;
};

}  // namespace

static Lock& LockOf(Realm& realm, const Player& player) { return realm.State<Locks>().byPlayer[player.id]; }

/// Everybody owns the first two expansions.
static Message WithFlags(Message message, const Lock& lock) {
    constexpr uint16_t kTwoExpansions = 0x3, kHasCode = 0x100, kShut = 0x200;
    return message.Put<uint16_t>(1, kTwoExpansions | (lock.code ? kHasCode : 0) | (lock.IsShut() ? kShut : 0));
}

static bool IsBarred(const Lock& lock, ItemPlace place) {
    using enum ItemPlace;
    return place == Expansion3 || (lock.IsShut() && (place == Storage || place == Expansion1 || place == Expansion2));
}

static void TellState(Realm& realm, Player& player) {
    player.Send(WithFlags(Message(GameAnswer::StoreBoxState), LockOf(realm, player)));
}

static void Open(Realm& realm, Player& player, const std::string&) {
    const Lock& lock = LockOf(realm, player);
    player.Send(WithFlags(Message(GameAnswer::OpenStoreBox), lock));
    if (lock.IsShut()) TellNotice(player, "Rương đang khóa. Chạm Mã khóa để nhập mã.");
}

// --- Requests -------------------------------------------------------------------------------------------------------

/// Takes only the moves that it refuses.
static bool BarMove(Realm& realm, Player& player, Request request) {
    const Lock& lock = LockOf(realm, player);
    if (!IsBarred(lock, ItemPlace{request[3]}) && !IsBarred(lock, ItemPlace{request[6]})) return false;
    player.Send(Message(GameAnswer::ItemMoved));
    return true;
}

/// The client has moved the money already, so a refusal tells it the purses too.
static bool MoveMoney(Realm& realm, Player& player, Request request) {
    if (LockOf(realm, player).IsShut()) {
        player.Send(player.bag.TellMoney());
        TellNotice(player, "Rương đang khóa.");
    } else {
        player.Send(player.bag.Answer(request));
    }
    return true;
}

static bool TakeCode(Realm& realm, Player& player, Request request) {
    enum Wish : uint8_t { Set = 1, Change = 2, Enter = 4 };
    const uint8_t wish = request[1];
    const auto code = Get<uint32_t>(request, 2);
    if (wish != Set && wish != Change && wish != Enter) return false;

    Lock& lock = LockOf(realm, player);
    if (wish == Set && lock.code) {
        TellNotice(player, "Rương đã có mã khóa.");
    } else if (wish != Set && lock.code != code) {
        TellNotice(player, lock.code ? "Mã khóa không đúng." : "Rương chưa có mã khóa.");
    } else {
        lock = {wish == Change ? Get<uint32_t>(request, 6) : code, true};
        TellState(realm, player);
        if (wish != Enter) TellNotice(player, "Đã lưu mã khóa. Lần sau vào game, hãy nhập mã để mở rương.");
    }
    return true;
}

void AddStorage(Rules& rules) {
    rules.requests.push_back({GameRequest::MoveItem, BarMove});
    rules.requests.push_back({GameRequest::MoveMoney, MoveMoney, {6, &ClientSettings::CheckConstants::moneyMove}});
    rules.requests.push_back({GameRequest::UnlockStore, TakeCode});
    rules.acts.insert({"storage", Open});
    rules.atEntering.push_back(TellState);
    rules.atLeaving.push_back([](Realm& realm, Player& player) { LockOf(realm, player).wasEntered = false; });
}

}  // namespace practice
