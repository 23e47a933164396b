/*
 * Runs the HTTP client against a small server on the same machine, whose handler receives the raw
 * request text and returns the raw answer. The fixture's ask() sends a request and steps the stage
 * until the callback has delivered the answer, so a test can compare it directly. The later tests
 * cover requests under way together, owners that go before the answer, and closing the client with
 * transfers still open.
 */
#include "LoopbackServer.h"
#include "engine/io/Http.h"
#include "engine/test/Stage.h"

#include <gtest/gtest.h>
#include <latch>
#include <optional>

using namespace std::chrono_literals;
using engine::http;
using engine::HttpAnswer;
using engine::HttpRequest;

namespace {

// The length is taken from the body, so the client can tell a whole answer from one that broke
// off.
std::string reply(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

struct HttpTest : testing::Test {
    engine::test::Stage stage{engine::test::RealTime};

    // The callback fills a local variable, so the frames are stepped here until it has been
    // called. If no answer comes, the failure is recorded and an empty answer returned, so that
    // the remaining checks still run.
    HttpAnswer ask(HttpRequest request) {
        std::optional<HttpAnswer> answer;
        http().send(std::move(request), nullptr, [&](const HttpAnswer& a) { answer = a; });
        EXPECT_FALSE(answer);  // never before the next frame
        EXPECT_TRUE(stage.until([&] { return answer.has_value(); }));
        return answer.value_or(HttpAnswer{});
    }
};

TEST_F(HttpTest, SendsWhatItWasGiven) {
    // Sends the request back as the body, so what the client put on the wire can be read from the
    // answer.
    const LoopbackServer server([](const std::string& request) { return reply("200 OK", request); });
    const auto get = ask({.address = server.address("/list?a=1")});
    EXPECT_TRUE(get.complete);
    EXPECT_EQ(get.status, 200);
    EXPECT_TRUE(get.body.starts_with("GET /list?a=1 HTTP/1.1\r\n")) << get.body;

    // The byte E1 alone is not valid UTF-8: the body has to pass byte for byte, without being
    // treated as text.
    const auto post = ask({.method = "POST", .address = server.address(), .headers = {"X-Kind: a"}, .body = "n=\xE1"});
    EXPECT_TRUE(post.body.starts_with("POST / HTTP/1.1\r\n")) << post.body;
    EXPECT_NE(post.body.find("X-Kind: a\r\n"), std::string::npos) << post.body;
    EXPECT_TRUE(post.body.ends_with("\r\n\r\nn=\xE1")) << post.body;
}

TEST_F(HttpTest, OnlyAWholeTransferIsComplete) {
    const LoopbackServer server([](const std::string& request) -> std::string {
        if (request.starts_with("GET /none")) return reply("404 Not Found", "nothing here");
        if (request.starts_with("GET /moved"))
            return "HTTP/1.1 302 Found\r\nLocation: /none\r\nContent-Length: 0\r\n\r\n";
        if (request.starts_with("GET /full")) return reply("200 OK", std::string(1 << 20, 'x'));
        if (request.starts_with("GET /long")) return reply("200 OK", std::string((1 << 20) + 1, 'x'));
        // Promises 100 bytes and sends 5. The status has arrived by then, so the answer keeps its
        // 200 but is not complete and has no body.
        if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nshort";
        if (request.starts_with("GET /slow")) std::this_thread::sleep_for(300ms);
        return {};
    });
    // "complete" speaks of the transfer, not of success: a 404 is complete, and so is a 302, which
    // is not followed. A body of 1 << 20 bytes is accepted and one byte more is not. Status 0
    // stands for no answer at all, as with a header containing a line break, although the same
    // address would otherwise give 404.
    const struct {
        std::string address;
        bool complete;
        int status;
        size_t length;
        std::vector<std::string> headers;
    } rows[] = {
        {server.address("/none"), true, 404, 12, {}},
        {server.address("/moved"), true, 302, 0, {}},
        {server.address("/full"), true, 200, 1 << 20, {}},
        {server.address("/long"), false, 200, 0, {}},
        {server.address("/cut"), false, 200, 0, {}},
        {server.address("/slow"), false, 0, 0, {}},
        {server.address("/none"), false, 0, 0, {"A: b\r\nC: d"}},
        {"http://127.0.0.1:1/", false, 0, 0, {}},
        {"file:///etc/hostname", false, 0, 0, {}},
        {"", false, 0, 0, {}},
    };
    for (const auto& r : rows) {
        const bool slow = r.address.ends_with("/slow");
        // The server sleeps for 300 ms, three times the 100 ms allowed for the slow row.
        const auto answer = ask({.address = r.address, .headers = r.headers, .wholeTime = slow ? 100ms : 10s});
        EXPECT_EQ(answer.complete, r.complete) << r.address;
        EXPECT_EQ(answer.status, r.status) << r.address;
        EXPECT_EQ(answer.body.size(), r.length) << r.address;
    }
}

TEST_F(HttpTest, RequestsRunSideBySideAndOwnersMayGo) {
    // Were the requests sent one after the other, the first handler would wait here for a second
    // that never comes.
    std::latch both(2);  // neither is answered before the other has arrived
    const LoopbackServer server([&](const std::string&) {
        both.arrive_and_wait();
        return reply("200 OK", "");
    });
    engine::Ref<engine::Object> owner = new engine::Object, other = new engine::Object;
    std::string answered;
    http().send({.address = server.address()}, owner, [&](const HttpAnswer&) { answered += "gone"; });
    http().send({.address = server.address()}, other, [&](const HttpAnswer&) { answered += "here"; });
    // Goes while its request is under way, so its callback must not be called any more.
    owner = nullptr;
    EXPECT_TRUE(stage.until([&] { return !answered.empty(); }));
    // Five more frames leave time for a wrong call, which would add "gone" to the string.
    stage.step(20ms, 5);
    EXPECT_EQ(answered, "here");
}

TEST(HttpThreads, ClosingDropsWhatIsUnderWay) {
    // Counted on the server's side while the test thread reads it, hence atomic. It is declared
    // before the server because the handler refers to it.
    std::atomic<int> asked = 0;
    const LoopbackServer server([&](const std::string&) {
        asked++;
        return reply("200 OK", "text");
    });
    for (int round = 1; round <= 3; round++) {
        for (int i = 0; i < 5; i++)
            http().send({.address = server.address()}, nullptr, [](const HttpAnswer&) { FAIL(); });
        while (asked < round * 5) std::this_thread::yield();
        http().close();
    }
}

}  // namespace
