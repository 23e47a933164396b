#include "engine/node/Sprite.h"
#include "engine/test/Stage.h"
#include "scene/draw/ImageStore.h"
#include "scene/draw/Kgetinidata.h"
#include "tests/base/Damage.h"
#include "tests/startup/LoginFiles.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// A sprite with a palette of red, dark red and white, and these frames as they stand.
Bytes RawSprite(const std::vector<Bytes>& frames, int drawKind = 0) {
    SPRHEAD head{};
    head.signature = kSprSignature;
    head.width = head.height = 50;
    head.colours = 3;
    head.frames = static_cast<uint16_t>(frames.size());
    head.drawKind = static_cast<uint16_t>(drawKind);
    std::string bytes(reinterpret_cast<const char*>(&head), sizeof(head));
    bytes += std::string("\xFF\0\0\x28\0\0\xFF\xFF\xFF", 9);
    uint32_t start = 0;
    for (const auto& frame : frames) {
        const SPROFFS place{start, static_cast<uint32_t>(frame.size())};
        bytes.append(reinterpret_cast<const char*>(&place), sizeof(place));
        start += place.length;
    }
    for (const auto& frame : frames) bytes += asText(frame);
    return {bytes.begin(), bytes.end()};
}

/// A frame of 2 x 1 pixels at (3, 4).
Bytes RawFrame(Bytes runs) {
    Bytes frame = {2, 0, 1, 0, 3, 0, 4, 0};
    frame.insert(frame.end(), runs.begin(), runs.end());
    return frame;
}

/// The texture's left pixel over black.
Color LeftPixel(test::Stage& stage, Texture* texture) {
    texture->setSmooth(false);
    auto* sprite = Sprite::create(texture);
    sprite->setAnchor({0, 0});
    sprite->setContentSize({20, 20});
    stage.show(sprite);
    stage.step();
    return stage.pixel({5, 5});
}

}  // namespace

TEST(Kgetinidata, RunsBecomePixels) {
    test::Stage stage;
    LoginFiles files;
    const struct {
        Bytes runs;
        bool good;
        Color left;
    } rows[] = {
        {{2, 255, 0, 1}, true, {255, 0, 0}},
        {{1, 0, 1, 255, 2}, true, {0, 0, 0}},
        {{0, 9, 1, 255, 2}, true, {255, 255, 255}},  // an empty run, and an end before the last pixel
        {{1, 255, 200}, true, {0, 0, 0}},            // no such colour
        {{}, true, {0, 0, 0}},
        {{3, 255, 0, 0, 0}, false, {}},  // more than the frame holds
        {{2, 255, 0}, false, {}},        // colours missing
        {{2, 255, 0, 0, 0}, false, {}},  // half a run
    };
    for (const auto& r : rows) {
        const auto name = "\\runs" + std::to_string(&r - rows) + ".spr";
        files.AddPacked(name, asText(RawSprite({RawFrame(r.runs)})));
        auto* texture = _getinidata.findinidata_one(name, 0);
        ASSERT_EQ(texture != nullptr, r.good) << name;
        if (texture) {
            EXPECT_EQ(LeftPixel(stage, texture), r.left) << name;
        }
    }
}

TEST(Kgetinidata, TellsWhereAFrameLies) {
    test::Stage stage;
    LoginFiles files;
    files.AddPacked("\\a.spr", asText(RawSprite({RawFrame({}), RawFrame({2, 255, 0, 0})})));
    SPRFRAMSINFO info;
    info.glow = true;
    auto* texture = _getinidata.findinidata_one("\\A.spr", 1, &info);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->size(), (Size{2, 1}));
    EXPECT_EQ(textures().find({info.name_id, 1}), texture);
    EXPECT_EQ(info.frame_count, 2);
    EXPECT_EQ(info.sprite_width, 50);
    EXPECT_EQ(info.frame_offset_x, 3);
    EXPECT_EQ(info.frame_offset_y, 4);
    EXPECT_FALSE(info.glow);
    EXPECT_EQ(_getinidata.findinidata_one("\\a.spr", 1), texture);
    for (const int frame : {-1, 2}) EXPECT_FALSE(_getinidata.findinidata_one("\\a.spr", frame)) << frame;
    for (const char* name : {"", "\\a", "\\none.spr"}) EXPECT_FALSE(_getinidata.findinidata_one(name, 0)) << name;
}

TEST(Kgetinidata, WhatGlowsIsAsOpaqueAsItIsBright) {
    test::Stage stage;
    LoginFiles files;
    const struct {
        std::string name;
        int drawKind;
        bool glow, keepColours;
        Color left;  // dark red (40, 0, 0)
    } rows[] = {
        {"\\plain.spr", 0, false, false, {40, 0, 0}},
        {"\\asked.spr", 0, true, false, {10, 4, 4}},  // (66, 26, 26) with alpha 40
        {"\\kept.spr", 0, true, true, {6, 0, 0}},
        {"\\effect.spr", 1, false, false, {10, 4, 4}},
        {Gbk("\\游戏资源\\effect.spr"), 1, true, false, {40, 0, 0}},
    };
    for (const auto& r : rows) {
        files.AddPacked(r.name, asText(RawSprite({RawFrame({2, 255, 1, 1})}, r.drawKind)));
        SPRFRAMSINFO info;
        info.glow = r.glow;
        info.keep_colours = r.keepColours;
        auto* texture = _getinidata.findinidata_one(r.name, 0, &info);
        ASSERT_TRUE(texture) << r.name;
        EXPECT_EQ(LeftPixel(stage, texture), r.left) << r.name;
    }
}

TEST(Kgetinidata, AllFramesAtOnceButDamagedOnes) {
    test::Stage stage;
    LoginFiles files;
    const auto good = RawFrame({2, 255, 0, 0}), bad = RawFrame({9, 255});
    files.AddPacked("\\b.spr", asText(RawSprite({good, good, bad, good})));
    files.AddPicture("\\p.png", 30, 20);
    int frames = 0;
    EXPECT_TRUE(_getinidata.findinidata_new("\\B.spr", &frames));
    EXPECT_EQ(frames, 4);
    for (int i = 0; i < 5; i++) EXPECT_EQ(SprFrame("\\b.spr", i) != nullptr, i < 4 && i != 2) << i;

    auto* picture = _getinidata.findinidata_new("\\p.png", &frames);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->size(), (Size{30, 20}));
    EXPECT_EQ(frames, 1);
    EXPECT_EQ(_getinidata.getpicPath("\\P.png"), picture);
    EXPECT_FALSE(_getinidata.getpicPath("\\none.png"));
}

TEST(Kgetinidata, AFewBytesDoNotBecomeHugePictures) {
    test::Stage stage;
    LoginFiles files;
    const struct {
        uint8_t side;  ///< in 256 pixels; the frames have no runs
        size_t frames;
        bool isMade;
    } rows[] = {{4, 2, true}, {17, 1, false}, {1, 1025, false}};
    for (const auto& r : rows) {
        const auto name = std::to_string(r.frames) + ".spr";
        files.AddLoose(name, asText(RawSprite(std::vector(r.frames, Bytes{0, r.side, 0, r.side, 0, 0, 0, 0}))));
        EXPECT_EQ(_getinidata.findinidata_new(name) != nullptr, r.isMade) << name;
    }
}

TEST(Kgetinidata, FramesThatWereLetGoAreMadeAgainBesideOneThatIsHeld) {
    test::Stage stage;
    LoginFiles files;
    files.AddSprite("\\button.spr", {.frames = 3});
    const Ref<Texture> resting = _getinidata.findinidata_new("\\button.spr");
    textures().dropUnused();
    EXPECT_FALSE(SprFrame("\\button.spr", 1));
    EXPECT_EQ(_getinidata.findinidata_new("\\button.spr"), resting);
    EXPECT_TRUE(SprFrame("\\button.spr", 1) && SprFrame("\\button.spr", 2));
}

TEST(Kgetinidata, DamagedSprites) {
    test::Stage stage;
    LoginFiles files;
    int number = 0;
    WithDamagedCopies(asText(RawSprite({RawFrame({1, 255, 0, 1, 0}), RawFrame({2, 9, 1, 1})})),
                      [&](const std::string& damaged) {
                          const auto name = "damaged" + std::to_string(number++) + ".spr";
                          files.AddLoose(name, damaged);
                          _getinidata.findinidata_new(name);
                      });
}

TEST(KImageStore2, NamesHaveIds) {
    const struct {
        const char* name;
        uint32_t id;
    } rows[] = {{"abc", 0xEDEEE7A2}, {"ABC", 0xEDEEE7A2}, {"a", 0xEDCBAFF7}, {"", 0}};
    for (const auto& r : rows) EXPECT_EQ(KImageStore2::ImageNameToId(r.name), r.id) << r.name;
}

TEST(KImageStore2, ForgetsWhenThePacksChange) {
    LoginFiles files;
    files.AddSprite("\\a.spr", {.frames = 2});
    const auto old = m_ImageStore.GetImage("\\a.spr");
    ASSERT_TRUE(old);
    EXPECT_EQ(m_ImageStore.GetImage("\\A.spr"), old);
    files.AddSprite("\\b.spr");
    EXPECT_NE(m_ImageStore.GetImage("\\a.spr"), old);
    EXPECT_EQ(old->Frame(1).size(), m_ImageStore.GetImage("\\a.spr")->Frame(1).size());  // who holds it keeps it
}

TEST(KImageStore2, LetsGoOfWhatNobodyUsedOnceThereAreMany) {
    LoginFiles files;
    PackWriter pack;
    const auto bytes = LoginFiles::SpriteBytes({.width = 1, .height = 1});
    for (int i = 0; i < 1100; i++) pack.Add(std::to_string(i) + ".spr", asText(bytes), PackMethod::Stored);
    files.OpenPacks({pack.Finish()});

    KImageStore2 store;
    const auto ask = [&](int first, int last) {
        for (int i = first; i < last; i++) ASSERT_TRUE(store.GetImage(std::to_string(i) + ".spr"));
    };
    ask(0, 1000);
    for (int i = 0; i < 10; i++) ask(0, 100);
    EXPECT_EQ(store.Count(), 1000u);  // not many yet
    ask(1000, 1100);
    for (int i = 0; i < 10; i++) ask(0, 100);
    EXPECT_LT(store.Count(), 1000u);
    EXPECT_GE(store.Count(), 100u);
}
