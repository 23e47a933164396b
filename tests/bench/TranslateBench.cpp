#include "net/bridge/ServerTranslate.h"
#include "tests/bench/Bench.h"
#include "tests/net/MessageBytes.h"

#include <memory>

namespace {

/// What a second among many characters brings: mostly their steps and casts, now and then a new one, an item or some chat.
class BusySecond {
public:
    BusySecond() {
        for (int i = 0; i < 100; i++) {
            Add("50 01..0C", 6);            // walks
            Add("4D 01..11", 6);            // where characters stand
            Add("56 01..04 05 06..15", 3);  // casts
            Add("5A 01..18", 1);            // casts in the older form
            Add("4E 01..0C", 1);            // the own place
            Add("FB 20 00 03..20", 1);      // chat, which passes as it is
            if (i % 4 == 0) Add("4C 27 00 03..0F 04 11..20 'Monster'", 1);
            if (i % 10 == 0) Add("5F 01..4F", 1);  // an item
        }
    }

    void Translate() {
        m_payload = m_server;
        TranslateServerPayload(m_payload, m_spare);
    }

    // The least that any translation must do: take the messages one by one and append them to a new payload.
    void Copy() {
        m_payload = m_server;
        m_spare.clear();
        auto from = m_payload.begin();
        for (const size_t length : m_lengths) {
            m_spare.insert(m_spare.end(), from, from + length);
            from += length;
        }
        m_payload.swap(m_spare);
    }

private:
    void Add(const char* words, int times) {
        const auto message = MessageBytes(words);
        for (int i = 0; i < times; i++) {
            m_server.insert(m_server.end(), message.begin(), message.end());
            m_lengths.push_back(message.size());
        }
    }

    std::vector<uint8_t> m_server, m_payload, m_spare;
    std::vector<size_t> m_lengths;
};

const Bench s_translate("messages: translate a busy second / copy its messages", 5, [] {
    const auto second = std::make_shared<BusySecond>();
    return BenchPair{[=] { second->Translate(); }, [=] { second->Copy(); }};
});

}  // namespace
