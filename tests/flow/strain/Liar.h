#pragma once

#include "sample/server/game/Courier.h"
#include "tests/flow/strain/Chance.h"

#include <deque>
#include <map>
#include <string>
#include <vector>

/// The practice server's courier. It keeps the latest messages of each kind that it has carried, and makes lies of them: bytes
/// changed, cut short, doubled, out of order. It is carried out on the server's thread, which in lockstep
/// rests between two frames.
class Liar {
public:
    using Bytes = std::vector<uint8_t>;
    using Payload = practice::Courier::Payload;
    using Send = practice::Courier::Send;

    void Carry(Payload, const Send&);

    int spoilsOneIn = 0;     ///< of the messages that it carries; 0: none
    int inventsNext = 0;     ///< so many payloads from its stock follow the next one that it carries
    bool upsetsAll = false;  ///< also those messages are invented that take the client out of its world

    std::deque<bool> sent;                  ///< for each payload, whether it is a lie
    std::vector<int> MissingKinds() const;  ///< that the server has, and the stock has not
    size_t Sorts() const { return m_stock.size(); }

private:
    void Keep(const Bytes& message);
    Bytes FromStock();
    Bytes Invent();
    void Spoil(Bytes& message);
    void ChangeBytes(Bytes& message);

    std::map<std::string, std::deque<Bytes>> m_stock;  ///< by id, and by sub-kind where there are some
    Chance m_chance{1};
};
