// A pack, with its files and the sprites in it up to their textures.
//
// One piece is the whole pack. Of two the first is a sprite, which is put into a sound pack: whole if the second is empty, else
// split.

#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "base/file/KPakFile.h"
#include "base/file/SprWriter.h"
#include "engine/app/Alert.h"
#include "engine/draw/Texture.h"
#include "engine/test/Stage.h"
#include "scene/draw/Kgetinidata.h"
#include "tests/base/GameFolder.h"
#include "tests/fuzz/FuzzTarget.h"

#include <climits>

namespace {

using enum PackMethod;

constexpr const char *kSprite = "\\a.spr", *kText = "\\a.txt";

// Both frames are made from the same 16 pixels, so their areas have to stay equal: 4 * 4 and 2 *
// 8. The first channel goes through 0, 90 and 180, and alpha rises by 85 after every fourth pixel,
// from 0 to 255.
std::string Sprite(uint16_t drawKind) {
    SprWriter writer(6, 6);
    writer.head.drawKind = drawKind;
    std::vector<uint8_t> rgba;
    for (uint8_t pixel = 0; pixel < 16; pixel++)
        rgba.insert(rgba.end(), {uint8_t(pixel % 3 * 90), 9, 9, uint8_t(pixel / 4 * 85)});
    writer.AddFrame(rgba, 4, 4);
    writer.AddFrame(rgba, 2, 8, 1, 1);
    return std::string(engine::asText(writer.Finish()));
}

std::string Pack(std::string_view sprite, PackMethod method, bool isSplit) {
    PackWriter pack;
    pack.Add(kText, "[a]\r\nb=1,1,1,1,1,1\r\nc\td\r\n", method);
    // A sprite that cannot be added split goes in whole, so `kSprite` is added either way. The
    // fuzzer's own sprites need this, as they may be anything.
    if (!isSplit || !pack.AddSplitSprite(kSprite, sprite, method)) pack.Add(kSprite, sprite, method);
    return std::string(engine::asText(pack.Finish()));
}

void ReadText() {
    KIniFile().Load(kText);
    KTabFile().Load(kText);

    KPakFile file;
    char part[5];
    if (!file.Open(kText)) return;
    for (const int origin : {SEEK_CUR, SEEK_END}) {
        // Three bytes before the end, a read of 5 asks for more than is left.
        file.Seek(-3, origin);
        file.Read(part, sizeof part);
    }
}

void ReadSprite() {
    int frames = 0;
    _getinidata.findinidata_new(kSprite, &frames);
    // With two frames this asks for 0, 1 and 2, the last being one past the end. If `frames` stays
    // 0, it asks for 0, -1 and 0.
    for (const int frame : {0, frames - 1, frames}) {
        SPRFRAMSINFO info{.glow = frame > 0};
        _getinidata.findinidata_one(kSprite, frame, &info);
    }
}

class Packs : public FuzzTarget {
public:
    std::vector<Pieces> Seeds() override {
        std::vector<Pieces> seeds;
        for (const PackMethod method : {Stored, Nrv2b, Nrv2d, Nrv2e})
            for (const bool isSplit : {false, true}) seeds.push_back({Pack(Sprite(0), method, isSplit)});
        for (const char* split : {"", "split"}) seeds.push_back({Sprite(1), split});
        return seeds;
    }
    std::vector<std::string> Words() override { return WordsOf({0, 1, 32, 256, 65536, -1, INT_MAX, INT_MIN}); }
    size_t MostPieces() const override { return 2; }

    void Run(const Pieces& pieces) override {
        const std::string pack = pieces.size() == 1 ? pieces[0] : Pack(pieces[0], Stored, !pieces[1].empty());
        m_folder.OpenPacks({engine::Bytes(pack.begin(), pack.end())});
        ReadText();
        ReadSprite();

        // Stage and folder live on from run to run, so what a run leaves behind is cleared here.
        // The bin goes before the textures, so that a texture held by an object in it can count as
        // unused.
        engine::alerts().clear();
        engine::Object::emptyBin();
        engine::textures().dropUnused();
    }

private:
    engine::test::Stage m_stage;
    GameFolder m_folder;
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Packs>(); }
