/*
 * Checks sprites from writing to drawing data. SprWriter turns RGBA frames into a file with one
 * palette and runs of indices, KSprFile reads it back from bytes, and SprGetHeader with
 * SprGetFrame fetch it by name from packs or folders. A split sprite has its frames stored apart
 * in the pack, so they are fetched singly through SprGetFrame. SpriteOf supplies test sprites
 * whose number of frames or colours can be told apart later. The last tests feed in damaged or
 * false sizes.
 */
#include "base/file/SprLoader.h"
#include "base/file/SprWriter.h"
#include "engine/app/Alert.h"
#include "tests/base/Damage.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

/// Frames of 8 x 8 pixels in one colour each, half of them transparent.
static engine::Bytes SpriteOf(int frames, int colours = 1) {
    SprWriter sprite(20, 20);
    sprite.head.interval = 100;
    for (int i = 0; i < frames; i++) {
        engine::Bytes rgba(8 * 8 * 4);
        // The first 32 of the 64 pixels are opaque and the rest keep alpha 0. Red is the number of
        // the frame and green runs through the colours, so 5 frames of 32 colours need 160 palette
        // entries.
        for (size_t p = 0; p < 32; p++) {
            rgba[p * 4] = static_cast<uint8_t>(i);
            rgba[p * 4 + 1] = static_cast<uint8_t>(p % static_cast<size_t>(colours));
            rgba[p * 4 + 3] = 255;
        }
        sprite.AddFrame(rgba, 8, 8, i, i);
    }
    return sprite.Finish();
}

TEST(Spr, FramesAreRunsOfPaletteIndices) {
    SprWriter sprite(4, 2);
    sprite.AddFrame(engine::Bytes{9, 9, 9, 0, /**/ 1, 2, 3, 255, /**/ 4, 5, 6, 255, /**/ 1, 2, 3, 128}, 2, 2, 1, 0);
    const auto file = KSprFile::FromBytes(sprite.Finish());
    ASSERT_TRUE(file);
    EXPECT_EQ(file->Head().width, 4);
    EXPECT_EQ(file->Head().frames, 1);
    // The transparent pixel's 9, 9, 9 gets no entry, and the pixel with alpha 128 shares the entry
    // of the opaque 1, 2, 3.
    EXPECT_EQ(engine::Bytes(file->Palette().begin(), file->Palette().end()), (engine::Bytes{1, 2, 3, 4, 5, 6}));
    // The first eight bytes are width 2, height 2 and the offsets 1 and 0, in 16 bits each with
    // the low byte first. Then come runs of a count, an alpha and the indices, where a run with
    // alpha 0 has no indices. The run {2, 255, 0, 1} covers the end of the first row and the start
    // of the second, so runs do not stop at rows.
    const auto frame = file->Frame(0);
    EXPECT_EQ(engine::Bytes(frame.begin(), frame.end()),
              (engine::Bytes{2, 0, 2, 0, 1, 0, 0, 0, /**/ 1, 0, /**/ 2, 255, 0, 1, /**/ 1, 128, 0}));
    EXPECT_TRUE(file->Frame(-1).empty());
    EXPECT_TRUE(file->Frame(1).empty());
}

TEST(Spr, ManyColoursBecome256) {
    SprWriter sprite(100, 100);
    engine::Bytes rgba;
    // No two pixels share a colour: those with the same green are at least 100 apart, which
    // changes i / 40. The palette therefore has to stand for 10000 colours.
    for (int i = 0; i < 100 * 100; i++)
        rgba.insert(rgba.end(), {static_cast<uint8_t>(i / 40), static_cast<uint8_t>(i % 100), 7, 255});
    sprite.AddFrame(rgba, 100, 100);
    const auto file = KSprFile::FromBytes(sprite.Finish());
    ASSERT_TRUE(file);
    EXPECT_EQ(file->Head().colours, 256);

    const auto frame = file->Frame(0).subspan(sizeof(SPRFRAME));
    size_t pixel = 0;
    int farthest = 0;
    // Stepping by 2 plus the count works because the pixels are opaque; a transparent run would
    // have no indices to skip.
    for (size_t i = 0; i < frame.size(); i += 2 + frame[i])
        for (size_t k = 0; k < frame[i]; k++, pixel++)
            for (size_t channel = 0; channel < 3; channel++) {
                // Compares the palette entry a pixel refers to with its original colour, channel
                // by channel.
                const int difference = file->Palette()[frame[i + 2 + k] * 3u + channel] - rgba[pixel * 4 + channel];
                farthest = std::max(farthest, std::abs(difference));
            }
    EXPECT_EQ(pixel, 10000u);
    EXPECT_LE(farthest, 12);  // 250 x 100 shades in 256 squares
}

TEST(Spr, WholeAndSplitSpritesGiveTheSameFrames) {
    GameFolder folder;
    // These 160 colours fit the palette exactly, so the frames can be compared byte for byte.
    const auto bytes = SpriteOf(5, 32);
    const auto whole = KSprFile::FromBytes(bytes);
    for (const auto method : {PackMethod::Stored, PackMethod::Nrv2b, PackMethod::Nrv2d, PackMethod::Nrv2e}) {
        PackWriter pack;
        ASSERT_TRUE(pack.AddSplitSprite("\\spr\\split.spr", engine::asText(bytes), method));
        ASSERT_TRUE(pack.Add("\\spr\\whole.spr", engine::asText(bytes), method));
        folder.OpenPacks({pack.Finish()});

        const auto packed = SprGetHeader("\\spr\\whole.spr"), split = SprGetHeader("\\spr\\split.spr");
        ASSERT_TRUE(packed && split);
        EXPECT_FALSE(packed->IsSplit());
        EXPECT_TRUE(split->IsSplit());
        EXPECT_EQ(engine::asText(split->Palette()), engine::asText(whole->Palette()));
        for (int i = 0; i < 5; i++) {
            EXPECT_EQ(engine::asText(packed->Frame(i)), engine::asText(whole->Frame(i)));
            EXPECT_EQ(engine::asText(SprGetFrame(*split, i)), engine::asText(whole->Frame(i)));
        }
    }
}

TEST(Spr, WhereASpriteComesFrom) {
    GameFolder folder;
    // The number of frames marks the origin: 1 for loose, 2 for packaged, 3 for packed.
    const auto loose = SpriteOf(1), packaged = SpriteOf(2), packed = SpriteOf(3);
    folder.AddLoose("spr/a.spr", engine::asText(loose));
    folder.AddLoose("spr/left.spr", engine::asText(loose));
    folder.AddPackaged("ui/p.spr", engine::asText(packaged));
    folder.AddPackaged("ui/stallprice/frame.spr", engine::asText(packaged));
    PackWriter pack;
    for (const char* name : {"\\spr\\both.spr", "\\ui\\stallprice\\frame.spr"}) pack.Add(name, engine::asText(packed));
    folder.AddLoose("spr/both.spr", engine::asText(loose));
    folder.OpenPacks({pack.Finish()});
    folder.AddLoose("data/ui/stallprice/frame.spr", engine::asText(loose));
    // Puts the loose copy of the stallprice frame first in the search order, so that a plain
    // search would prefer it.
    engine::addSearchFolder(engine::storage() + "data", engine::SearchOrder::First);

    // A pack wins over a loose file, as both.spr shows. The stallprice frame is the exception: it
    // exists in all three places and still has to be the packaged one, in whatever case it is
    // asked for. For b.spr, dropping the "b" would leave no name, so nothing is found.
    const struct {
        const char* name;
        int frames;
    } rows[] = {
        {"\\spr\\a.spr", 1},     {"\\spr\\both.spr", 3}, {"\\ui\\p.spr", 2}, {"ui/StallPrice/Frame.spr", 2},
        {"\\spr\\leftB.spr", 1},  // only the name without "b" exists
        {"\\spr\\b.spr", 0},     {"\\spr\\none.spr", 0},
    };
    for (const auto& r : rows) {
        const auto sprite = SprGetHeader(r.name);
        EXPECT_EQ(sprite ? sprite->Head().frames : 0, r.frames) << r.name;
    }
}

TEST(Spr, AMissIsForgottenWhenThePacksChange) {
    GameFolder folder;
    EXPECT_FALSE(SprGetHeader("\\spr\\late.spr"));
    folder.AddLoose("spr/late.spr", engine::asText(SpriteOf(1)));
    // The first miss is remembered, so the new file stays unseen until the list of packs is
    // closed.
    EXPECT_FALSE(SprGetHeader("\\spr\\late.spr"));
    g_pPakList->Close();
    EXPECT_TRUE(SprGetHeader("\\spr\\late.spr"));
}

TEST(Spr, DamagedSprites) {
    GameFolder folder;
    engine::alerts().setRecording(true);
    const auto bytes = SpriteOf(3, 16);
    WithDamagedCopies(engine::asText(bytes), [](const std::string& damaged) {
        const auto sprite = KSprFile::FromBytes({damaged.begin(), damaged.end()});
        for (int i = 0; sprite && i < sprite->Head().frames; i++) {
            const auto frame = sprite->Frame(i);
            // Copying reads the frame to its last byte, so a span that reaches too far is noticed.
            const engine::Bytes copy(frame.begin(), frame.end());  // the address checker looks on
        }
    });

    PackWriter pack;
    pack.AddSplitSprite("\\a.spr", engine::asText(bytes));
    WithDamagedCopies(engine::asText(pack.Finish()), [&](const std::string& damaged) {
        folder.OpenPacks({{damaged.begin(), damaged.end()}});
        const auto sprite = SprGetHeader("\\a.spr");
        // A damaged head can claim a great many frames; ten are enough here.
        for (int i = 0; sprite && i < std::min<int>(sprite->Head().frames, 10); i++) SprGetFrame(*sprite, i);
    });
    EXPECT_FALSE(engine::alerts().recorded().empty());
    engine::alerts().setRecording(false);

    auto colourful = bytes;
    // Sets the number of colours to 300, low byte first. The file is then made long enough for the
    // 900 bytes of such a palette, so it is refused for the number and not for being short.
    colourful[14] = 300 & 0xFF;
    colourful[15] = 300 >> 8;
    colourful.resize(2000);
    folder.AddLoose("many.spr", engine::asText(colourful));
    EXPECT_FALSE(SprGetHeader("\\many.spr"));
}

TEST(Spr, AFrameThatClaimsMoreThanItsPackHoldsGetsNoMemory) {
    // Counts the page faults of this thread that needed no disk. Memory that is filled causes one
    // for each fresh page, so a large buffer shows up in the difference.
    const auto pagesTouched = [] {
        rusage usage{};
        getrusage(RUSAGE_THREAD, &usage);
        return usage.ru_minflt;
    };
    const auto bytes = SpriteOf(1);
    // The element starts right behind the pack's header, and the table of frames ends the sprite's
    // head. With a single frame its entry is thus the last SplitFrame of the head; a second frame
    // would move it.
    const size_t table =
        sizeof(XPackFileHeader) + KSprFile::HeadSize(KSprFile::FromBytes(bytes)->Head()) - sizeof(SplitFrame);
    constexpr int32_t kHuge = kLargestElement;
    GameFolder folder;
    for (const SplitFrame claim : {SplitFrame{4, -kHuge}, SplitFrame{kHuge, kHuge}}) {
        PackWriter writer;
        writer.AddSplitSprite("\\a.spr", engine::asText(bytes));
        auto pack = writer.Finish();
        std::memcpy(&pack[table], &claim, sizeof(claim));
        folder.OpenPacks({pack});

        const auto sprite = SprGetHeader("\\a.spr");
        // Taken after the head is loaded, so that just the fetching of the frame is measured. With
        // pages of 4 KiB the limit of 1000 faults is about 4 MB.
        const long before = pagesTouched();
        EXPECT_TRUE(SprGetFrame(*sprite, 0).empty());
        EXPECT_LT(pagesTouched() - before, 1000);
    }
    engine::alerts().clear();
}
