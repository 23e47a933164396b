#include "scene/text/ZqLinuxBitmapFont.h"

#include "base/common/KStrBase.h"
#include "base/text/CutUtf8.h"
#include "base/text/RichTags.h"
#include "base/text/ZqTextEncoding.h"
#include "engine/draw/ImageFile.h"
#include "engine/draw/Renderer.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string>

namespace ZqLinuxBitmapFont {

// --- Glyph pictures -------------------------------------------------------------------------------------------------------

// A glyph picture is a grid of cells, first glyph upper left. One pixel around each letter is free, or as many as the outlines
// reach beyond it.
constexpr int kColumns = 64, kRows = 8;
constexpr int kFree = 1;
constexpr int kOutlineReach = 3;

/// Letters are sampled by the nearest, but where they are small on the screen their strokes would then double or vanish.
enum class Grain {
    Nearest,
    Blocks,  ///< each pixel is a block of four: the letters stay hard, and only the blocks' edges are blended
    Blended,
};

/// The texture's pixels for one of a letter, either way.
static int BlockOf(Grain grain) { return grain == Grain::Blocks ? 2 : 1; }

/// For letters whose pixels are so large on the screen.
static Grain GrainFor(float pixelSize) {
    constexpr float kFineEnough = 1.75f, kLeastForBlocks = 0.9f;
    return pixelSize >= kFineEnough ? Grain::Nearest : pixelSize >= kLeastForBlocks ? Grain::Blocks : Grain::Blended;
}

static int CellSize(int letter, int reach) { return letter + 2 * std::max(reach, kFree); }

static engine::Rect Part(const Atlas& atlas, int glyph, int reach) {
    const int cell = CellSize(atlas.size, reach), inset = std::max(reach, kFree) - reach;
    const float letter = atlas.size + 2 * reach;
    return {{float(glyph % kColumns * cell + inset), float(glyph / kColumns * cell + inset)}, {letter, letter}};
}

static std::optional<engine::Image> ReadGlyphs(const std::string& file) {
    return engine::readImage(engine::readFile(engine::findFile(file)));
}

// What lies outside the room of a picture is left out.
static void Paste(const engine::Image& from, engine::Image& to, int upper, int height, int block) {
    const int width = std::min(from.width * block, to.width);
    for (int y = 0; y < std::min(from.height, height); ++y) {
        const uint8_t* const source = &from.rgba[size_t(y) * from.width * 4];
        uint8_t* const row = &to.rgba[size_t(upper + y) * block * to.width * 4];
        for (int x = 0; x < width; ++x) std::memcpy(row + x * 4, source + x / block * 4, 4);
        for (int below = 1; below < block; ++below) std::memcpy(row + below * to.width * 4, row, width * 4);
    }
}

// Letters, outlines and the thinner outlines of one size below each other: so a text is one batch.
static engine::Texture* Sheet(int size, Grain grain) {
    const std::string name = "fonts/zqfont/font_atlas_gbk_fs" + std::to_string(size);
    const std::string key = name + ' ' + std::to_string(int(grain));
    if (engine::Texture* const known = engine::textures().find(key)) return known;
    const auto letters = ReadGlyphs(name + "_fill.bin");
    if (!letters) return nullptr;

    const int thin = kRows * CellSize(size, 0), wide = kRows * CellSize(size, kOutlineReach);
    const int block = BlockOf(grain);
    engine::Image sheet{kColumns * CellSize(size, kOutlineReach) * block, (thin + wide + thin) * block, {}};
    sheet.rgba.resize(size_t(sheet.width) * sheet.height * 4);
    Paste(*letters, sheet, 0, thin, block);
    if (const auto outlines = ReadGlyphs(name + "_border.bin")) Paste(*outlines, sheet, thin, wide, block);
    if (const auto outlines = ReadGlyphs(name + "_chat_border.bin")) Paste(*outlines, sheet, thin + wide, thin, block);

    engine::Texture* const texture = engine::textures().addPixels(key, sheet.rgba, sheet.width, sheet.height);
    if (texture && grain == Grain::Nearest) texture->setSmooth(false);
    if (texture && grain == Grain::Blended) texture->keepThinLines();
    return texture;
}

engine::Texture* SheetFor(int letterSize, float pixelSize) {
    constexpr float kLosesNone = 1.25f;  // no stroke falls between the window's pixels
    const float unscaled = engine::renderer().pixelsPerPoint();
    // A name that is shrunk a little shares the sheet of all other texts: another one costs a long frame.
    const bool shares = pixelSize < unscaled && pixelSize >= kLosesNone;
    return Sheet(letterSize, GrainFor(shares ? unscaled : pixelSize));
}

/// The sheet is that for a text which is not scaled, as most are.
static Atlas AtlasFor(int textSize) {
    const int size = textSize < 14 ? 12 : textSize < 16 ? 14 : 16;
    const Grain grain = GrainFor(engine::renderer().pixelsPerPoint());
    return {.texture = Sheet(size, grain), .block = BlockOf(grain), .size = size};
}

Atlas SelectAtlas(int textSize) {
    Atlas atlas = AtlasFor(textSize);
    atlas.reach = kOutlineReach;
    atlas.outlines.y = kRows * CellSize(atlas.size, 0);
    return atlas;
}

Atlas SelectClassicChatAtlas(int textSize) {
    Atlas atlas = AtlasFor(textSize);
    atlas.outlines.y = kRows * (CellSize(atlas.size, 0) + CellSize(atlas.size, kOutlineReach));
    return atlas;
}

// --- Glyphs -----------------------------------------------------------------------------------------------------------------

static void AddPart(engine::Quads& text, const Atlas& atlas, engine::Rect part, engine::Vec2 left, float scale,
                    engine::Color color) {
    const engine::Vec2 whole{std::floor(left.x + 0.5f), std::floor(left.y + 0.5f)};
    const engine::Size size = part.size * scale;
    text.addQuad(atlas.texture, {part.origin * atlas.block, part.size * atlas.block},
                 {{whole.x, whole.y - size.height / 2}, size}, color);
}

static bool IsShown(int glyph) { return glyph >= 0 && glyph < kColumns * kRows && glyph != '\t' && glyph != ' '; }

void AddGlyph(engine::Quads& text, const Atlas& atlas, int glyph, engine::Vec2 left, float scale, engine::Color color) {
    if (IsShown(glyph)) AddPart(text, atlas, Part(atlas, glyph, 0), left, scale, color);
}

void AddBorderGlyph(engine::Quads& text, const Atlas& atlas, int glyph, engine::Vec2 left, float scale) {
    if (!IsShown(glyph)) return;
    engine::Rect part = Part(atlas, glyph, atlas.reach);
    part.origin += atlas.outlines;
    AddPart(text, atlas, part, {left.x - atlas.reach * scale, left.y}, scale, {0, 0, 0});
}

// --- Texts ------------------------------------------------------------------------------------------------------------------

char16_t GlyphOf(char32_t character) {
    constexpr char32_t kFirstWithout = 511;
    if (const auto byte = ZqTextEncoding::Tcvn3Byte(character)) return *byte;
    return character < kFirstWithout ? char16_t(character) : u'?';
}

bool IsLooseMark(char32_t character) {
    return std::u32string_view(U"\u0300\u0301\u0302\u0303\u0306\u0309\u031B\u0323").find(character) !=
           std::u32string_view::npos;
}

BitmapTextNode* CreateTextNode(std::string_view text, int size, engine::Color color, bool outline) {
    text = UpToZero(text);
    if (text.empty()) return nullptr;
    const std::string normal = ServerTextNormalize::NormalizeRichControlTags(text);
    std::u16string glyphs;
    for (size_t cursor = 0; cursor < normal.size();) {
        const size_t at = cursor;
        char32_t character;
        if (ServerTextNormalize::DecodeNextUtf8(normal, cursor, character)) {
            if (character != '\r' && !IsLooseMark(character)) glyphs += GlyphOf(character);
        } else if (IsCutOff(std::string_view(normal).substr(at))) {
            glyphs += u'?';
            break;
        } else {
            glyphs += uint8_t(normal[at]);
        }
    }
    BitmapTextNode* const node = BitmapTextNode::create(glyphs, {size, outline});
    if (node) node->setColor(color);
    return node;
}

std::u16string GlyphsOfBytes(std::string_view tcvn3) {
    constexpr uint8_t kDelete = 127, kNoBreakSpace = 160;
    std::u16string glyphs;
    for (const uint8_t byte : UpToZero(tcvn3)) {
        if (byte == '\r') continue;
        glyphs += byte == '\t' || byte == kDelete || byte == kNoBreakSpace ? u' ' : char16_t(byte);
    }
    return glyphs;
}

BitmapTextNode* CreateLegacyByteTextNode(std::string_view tcvn3, int size, engine::Color color, bool outline,
                                         ZqBitmapAdvance* advance, bool classic) {
    if (tcvn3.empty() || tcvn3[0] == '\0') return nullptr;
    BitmapTextNode* const node = BitmapTextNode::create(GlyphsOfBytes(tcvn3), {size, outline, classic}, advance);
    if (node) node->setColor(color);
    return node;
}

}  // namespace ZqLinuxBitmapFont
