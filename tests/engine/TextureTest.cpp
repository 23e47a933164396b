#include "engine/draw/ImageFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Files.h"
#include "engine/test/Stage.h"

#include <fstream>
#include <gtest/gtest.h>

using namespace engine;
using test::Stage;

static const std::vector<uint8_t> kPixels(4 * 4 * 4, 255);

static std::string pngText() {
    const auto file = writePng({4, 4, kPixels});
    return {file.begin(), file.end()};
}

TEST(TextureKey, TextOfTwoPlainNumbersIsAFrame) {
    struct {
        std::string_view text;
        uint32_t id;
        int frame;  // -1: a text
    } rows[] = {
        {"123-4", 123, 4},
        {"0-0", 0, 0},
        {"4294967295-2147483647", 4294967295u, 2147483647},
        {"4294967296-1", 0, -1},
        {"0123-4", 0, -1},
        {"123-", 0, -1},
        {"123--4", 0, -1},
        {"123-4.png", 0, -1},
        {"ui-4", 0, -1},
        {"", 0, -1},
    };
    for (const auto& r : rows) {
        const TextureKey key(r.text);
        EXPECT_EQ(key.isFrame(), r.frame >= 0) << r.text;
        EXPECT_EQ(key.id(), r.id) << r.text;
        EXPECT_EQ(key.text(), r.frame >= 0 ? "" : r.text);
    }
}

TEST(Textures, KeepsUntilToldOtherwise) {
    Stage stage;
    const Ref<Texture> first = textures().addPixels({77, 1}, kPixels, 4, 4);
    ASSERT_TRUE(first);
    EXPECT_EQ(textures().find("77-1"), first);
    textures().addPixels("77-1", kPixels, 4, 4);
    EXPECT_NE(textures().find({77, 1}), first);
    EXPECT_EQ(first->size(), (Size{4, 4}));  // whoever holds the old one keeps it

    const Ref<Texture> held = textures().addPixels("held", kPixels, 2, 8);
    textures().dropUnused();
    EXPECT_EQ(textures().find("77-1"), nullptr);
    EXPECT_EQ(textures().find("held"), held);
    textures().remove("held");
    textures().remove("nobody");
    EXPECT_EQ(textures().find("held"), nullptr);
}

TEST(Textures, WhatIsNoPictureIsNull) {
    Stage stage;
    EXPECT_EQ(textures().addPixels("few bytes", kPixels, 5, 4), nullptr);
    EXPECT_EQ(textures().addPixels("no size", kPixels, 0, 4), nullptr);
    EXPECT_EQ(textures().addPixels("huge", std::vector<uint8_t>(4 * 100'000), 100'000, 1), nullptr);
    EXPECT_EQ(textures().addEncoded("no picture", kPixels), nullptr);
    EXPECT_EQ(textures().find("huge"), nullptr);
    EXPECT_EQ(textures().load("missing.png"), nullptr);
    EXPECT_EQ(textures().load(""), nullptr);
}

TEST(TexturesDeathTest, WhoAsksIsToldOfMissingPictures) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto load = [] {
        setenv("CLIENT_VERBOSE", "1", 1);  // it is looked at once in a process
        std::exit(textures().load("ui/none.png") ? 1 : 0);
    };
    EXPECT_EXIT(load(), testing::ExitedWithCode(0), "no such picture: ui/none.png");
}

TEST(Textures, LoadsInTheBackground) {
    Stage stage;
    const std::string good = stage.storage() + "good.jpg";  // the content decides
    std::ofstream(good, std::ios::binary) << pngText();
    const Ref<Object> owner = Node::create();
    std::vector<Texture*> answers;
    const auto answer = [&](Texture* texture) { answers.push_back(texture); };
    textures().loadAsync(good, owner, answer);
    textures().loadAsync(good, owner, answer);
    Ref<Object> gone = Node::create();
    textures().loadAsync(good, gone, [](Texture*) { FAIL() << "its owner has gone"; });
    gone = nullptr;
    textures().loadAsync("missing.png", nullptr, answer);
    EXPECT_TRUE(answers.empty());
    ASSERT_TRUE(stage.until([&] { return answers.size() == 3; }));
    Texture* const loaded = textures().find(good);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(answers, (std::vector<Texture*>{loaded, loaded, nullptr}));
    textures().loadAsync(good, owner, answer);
    EXPECT_EQ(answers.size(), 4u);  // at once
    EXPECT_EQ(textures().load(good), loaded);
}

TEST(Textures, ARequestThatWasNeverAnsweredHarmsNoLaterOne) {
    {
        Stage before;
        textures().loadAsync("missing.png", nullptr, [](Texture*) {});
    }
    Stage stage;
    bool answered = false;
    textures().loadAsync("missing.png", nullptr, [&](Texture*) { answered = true; });
    EXPECT_TRUE(stage.until([&] { return answered; }));
}
