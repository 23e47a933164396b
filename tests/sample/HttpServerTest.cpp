#include "engine/io/Http.h"
#include "engine/test/Stage.h"
#include "sample/server/HttpServer.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>
#include <optional>

struct HttpServerThreads : testing::Test {
    engine::test::Stage stage{engine::test::RealTime};
    GameFolder files;
    HttpServer server;

    engine::HttpAnswer Ask(engine::HttpRequest request) {
        request.address = "http://" + server.Address() + request.address;
        std::optional<engine::HttpAnswer> answer;
        engine::http().send(std::move(request), nullptr, [&](const engine::HttpAnswer& a) { answer = a; });
        EXPECT_TRUE(stage.until([&] { return answer.has_value(); }));
        return answer.value_or(engine::HttpAnswer());
    }
};

TEST_F(HttpServerThreads, ServesFilesOfItsFolderAlone) {
    EXPECT_EQ(Ask({.address = "/etc/passwd"}).status, 404);
    files.AddLoose("a b.txt", "0123456789");
    files.AddLoose("site/inside.txt", "inside");
    server.ServeFolder(engine::storage());
    const struct {
        const char *path, *range;
        int status;
        std::string body;
    } cases[] = {
        {"/a%20b.txt?v=1", "", 200, "0123456789"},           {"/a%20b.txt", "Range: bytes=7-", 206, "789"},
        {"/a%20b.txt", "Range: bytes=2-3", 206, "23"},       {"/a%20b.txt", "Range: bytes=10-", 416, "no such part\n"},
        {"/a%20b.txt", "Range: lines=1", 200, "0123456789"}, {"/site", "", 404, "no such file\n"},
    };
    for (const auto& c : cases) {
        const auto answer = Ask({.address = c.path, .headers = {c.range}});
        EXPECT_EQ(answer.status, c.status) << c.path << c.range;
        EXPECT_EQ(answer.body, c.body) << c.path << c.range;
    }
    server.ServeFolder(engine::storage() + "site");
    EXPECT_EQ(Ask({.address = "/%2e%2e/a%20b.txt"}).status, 404);
}

TEST_F(HttpServerThreads, HandlersAnswerForTheirPath) {
    server.Handle("/register", [](const HttpServer::Request& request) {
        return HttpServer::Answer{.status = 201, .body = request.method + request.headers.at("x-kind") + request.body};
    });
    const auto answer = Ask({.method = "POST", .address = "/register", .headers = {"X-Kind:  a "}, .body = "{}"});
    EXPECT_EQ(answer.status, 201);
    EXPECT_EQ(answer.body, "POSTa{}");

    server.Misbehave("/register", HttpServer::Fault::Cut, 1);
    EXPECT_FALSE(Ask({.address = "/register", .headers = {"X-Kind: a"}}).complete);
    EXPECT_TRUE(Ask({.address = "/register", .headers = {"X-Kind: a"}}).complete);
}
