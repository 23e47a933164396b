/*
 * Runs a small server for tests and answers by the first byte of each message. The test sets the
 * answers with `Answer`, lets its client connect to `port`, and then asks `Received` what came in.
 * All connections share the same answers and the same record, which the test's calls reach only
 * through `m_server.Do`.
 */
#pragma once

#include "sample/server/GatewayMessages.h"
#include "sample/server/WireServer.h"

#include <map>
#include <string_view>
#include <vector>

/// Gateway and game server on one port. To each message it gives the answers that the test has set for it.
class ScriptedServers {
public:
    using Message = practice::Message;
    using Bytes = std::vector<uint8_t>;
    using Answers = std::map<uint8_t, std::vector<Message>>;

    ScriptedServers() {
        port = m_server.Open([this](practice::Connection& client) { return std::make_unique<Host>(*this, client); });
    }
    void Answer(const Answers& answers, bool thenEnds = false) {
        // Replaces the whole set, so answers from an earlier call are gone.
        m_server.Do([&] { m_answers = answers, m_ends = thenEnds; });
    }
    Bytes Received(uint8_t id) {  ///< the last one; empty when there is none
        Bytes message;
        // Writes into a local variable, so `Do` must have run this by the time it returns.
        m_server.Do([&] { message = m_received[id]; });
        return message;
    }
    Message Notice(std::string_view role = "", uint8_t accepted = 1) const {
        Message notice(practice::GatewayAnswer::NotifyPlayerLogin);
        // Gives this server's own port, so a client that follows the notice comes back here.
        return notice.Text(21, role).Put(53, accepted).Put<uint32_t>(54, 0x0100007F).Put(58, port);
    }
    void Forget() {
        m_server.Do([&] { m_received.clear(); });
    }

    uint16_t port = 0;

private:
    struct Host : practice::Session {
        Host(ScriptedServers& servers, practice::Connection& client) : servers(servers), client(client) {}
        void Receive(std::span<const uint8_t> message) override {
            // Needs at least one byte, the id.
            servers.m_received[message[0]].assign(message.begin(), message.end());
            for (const auto& answer : servers.m_answers[message[0]]) client.Send(answer);
            if (servers.m_ends) client.End();
        }
        ScriptedServers& servers;
        practice::Connection& client;
    };

    Answers m_answers;
    bool m_ends = false;
    std::map<uint8_t, Bytes> m_received;
    // Declared last, so it is destroyed first, while the maps that its sessions use are still
    // there.
    practice::WireServer m_server;
};
