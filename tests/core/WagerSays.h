/*
 * Builds the two messages that tell a client about a wager: `State` for the whole table and `Item`
 * for one staked item. Both start from `Frame`, which writes the common head, and then fill in
 * their own fields at fixed offsets. A test changes only the fields of `Table` or `Stake` that it
 * is about.
 */
#pragma once

#include "core/wager/OttMessages.h"
#include "sample/server/GameMessages.h"
#include "sample/server/game/Bag.h"

/// The server's messages of the wager game. By default the character of `ServerSays::Own` plays game 7 against "Bob".
namespace WagerSays {

using practice::Message;
using ZqOtt::OttPhase;

// `State` names both players by these ids, so `kOwn` has to equal the id in `ServerSays::Own`.
inline constexpr uint32_t kOwn = 10001, kPartner = 10002, kSession = 7;

struct Table {
    OttPhase phase = OttPhase::Playing;
    uint32_t session = kSession, revision = 1, ack = 0, status = 0;
    int balance = 1000, ownMoney = 0, partnersMoney = 0;
    uint32_t ownChoice = 0, partnersChoice = 0, ownLock = 0, result = 0;
    uint32_t ownItems = 0, partnersItems = 0, flags = 1;
};

inline Message Frame(char kind, size_t size) {
    return Message(practice::GameAnswer::Extension, size).Put(3, kind).Text(4, "OTT1").Put<uint8_t>(8, 1);
}

inline Message State(const Table& t) {
    Message message = Frame('f', 120);
    message.Put(12, t.ack).Put(16, t.session).Put(20, t.revision).Put(24, t.phase).Put(28, t.status).Put(32, kOwn);
    message.Put(36, kPartner).Put(40, t.balance).Put(44, t.ownMoney).Put(48, t.partnersMoney).Put(52, t.ownChoice);
    message.Put(56, t.partnersChoice).Put(60, t.ownLock).Put(68, t.result).Put(72, t.ownItems).Put(76, t.partnersItems);
    return message.Text(80, "Bob").Put(112, t.flags);
}

struct Stake {
    uint32_t id = 900, side = 1, revision = 1;
    uint8_t x = 0, y = 0;
    practice::Goods goods{.genre = 1, .largestStack = 200};
    int amount = 5;
};

inline Message Item(const Stake& s) {
    const practice::Goods& goods = s.goods;
    Message message = Frame('g', 448);
    message.Put(16, kSession).Put(20, s.revision).Put(24, s.side).Put(28, s.id).Put(32, s.x).Put(33, s.y).Put(36, s.id);
    // Two values share the byte, the generation in the upper four bits: generation 2 and genre 1
    // give 33.
    message.Put<uint8_t>(40, goods.generation << 4 | goods.genre).Put(41, goods.detail).Put(43, goods.particular);
    message.Put(46, goods.level).Put(72, goods.version).Put(108, goods.width).Put(112, goods.height);
    // Fifteen entries of 16 bytes, from 208 to 432, each begin with -1.
    for (size_t at = 208; at < 448; at += 16) message.Put(at, -1);
    return message.Put(120, s.amount).Put(124, goods.largestStack).Text(128, "Stake");
}

}  // namespace WagerSays
