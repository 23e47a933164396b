#include "net/bridge/ClientTranslate.h"
#include "net/bridge/ServerTranslate.h"
#include "tests/bench/Bench.h"
#include "tests/net/MessageBytes.h"

#include <memory>

namespace {

struct Messages {
    void Add(const char* words, int times) {
        const auto message = MessageBytes(words);
        for (int i = 0; i < times; i++) {
            bytes.insert(bytes.end(), message.begin(), message.end());
            lengths.push_back(message.size());
        }
    }
    void ForEach(auto visit) const {
        std::span<const uint8_t> rest = bytes;
        for (const size_t length : lengths) {
            visit(rest.first(length));
            rest = rest.subspan(length);
        }
    }

    std::vector<uint8_t> bytes;  ///< one after the other
    std::vector<size_t> lengths;
};

/// What a second among many characters brings: mostly their steps and casts, now and then a new one, an item or some chat.
class BusySecond {
public:
    BusySecond() {
        for (int i = 0; i < 100; i++) {
            m_server.Add("50 01..0C", 6);            // walks
            m_server.Add("4D 01..11", 6);            // where characters stand
            m_server.Add("56 01..04 05 06..15", 3);  // casts
            m_server.Add("5A 01..18", 1);            // casts in the older form
            m_server.Add("4E 01..0C", 1);            // the own place
            m_server.Add("FB 20 00 03..20", 1);      // chat, which passes as it is
            if (i % 4 == 0) m_server.Add("4C 27 00 03..0F 04 11..20 'Monster'", 1);
            if (i % 10 == 0) m_server.Add("5F 01..4F", 1);  // an item
        }
    }

    void Translate() {
        m_records.clear();
        for (std::span<const uint8_t> rest = m_server.bytes; !rest.empty();)
            rest = rest.subspan(TranslateServerPacket(rest, m_records));
    }

    // The least that any translation must do: take the messages one by one and append them to others.
    void Copy() {
        m_records.clear();
        m_server.ForEach([&](auto message) { m_records.insert(m_records.end(), message.begin(), message.end()); });
    }

private:
    Messages m_server;
    std::vector<uint8_t> m_records;
};

/// What a player does in some minutes: mostly steps and casts, and a little of everything else.
class BusyPlayer {
public:
    BusyPlayer() {
        for (int i = 0; i < 100; i++) {
            m_client.Add("4C 01..08", 5);                            // runs
            m_client.Add("4D 01..14", 3);                            // casts
            m_client.Add("6B 01..08", 1);                            // answers to pings
            m_client.Add("5B 01..07", 1);                            // picks up
            m_client.Add("5C 03 01..02 03 01..02", 1);               // moves an item
            m_client.Add("59 01..06 03 00*8", 1);                    // drinks
            if (i % 4 == 0) m_client.Add("67 01..08", 1);            // talks to someone
            if (i % 10 == 0) m_client.Add("FD 07 00 03 04..07", 1);  // asks to join a guild
            if (i % 10 == 0) m_client.Add("FB 16 00 '!' 13 00 06..0A 07 00*3 0F 05 02 'Hello'", 1);
        }
    }

    void Translate() {
        bool isDropped;
        m_client.ForEach([&](auto message) { TranslateClientPacket(message, 5, 3, m_sent, isDropped); });
    }
    void Copy() {
        m_client.ForEach([&](auto message) { m_sent.assign(message.begin(), message.end()); });
    }

private:
    Messages m_client;
    std::vector<uint8_t> m_sent;
};

template <class Work>
BenchPair TranslateAgainstCopy() {
    const auto work = std::make_shared<Work>();
    return {[=] { work->Translate(); }, [=] { work->Copy(); }};
}

const Bench s_server("messages: translate a busy second / copy its messages", 5, TranslateAgainstCopy<BusySecond>);
const Bench s_client("messages: translate a busy player's / copy them", 6, TranslateAgainstCopy<BusyPlayer>);

}  // namespace
