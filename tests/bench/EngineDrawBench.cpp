/*
 * Times the drawing of sprites against bare GL calls for the same quads, and the loading of a PNG
 * against libpng alone. Crowd fills the scene and the raw vertex list in one loop, so draw() and
 * drawRaw() show the same places and pictures in the same order. The raw side groups its quads by
 * texture while they are added, and drawRaw() then makes one draw call for each group.
 */
#include "engine/app/App.h"
#include "engine/draw/ImageFile.h"
#include "engine/draw/Program.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/node/Sprite.h"
#include "engine/test/Stage.h"
#include "tests/bench/Bench.h"
#include "tests/bench/PlainProgram.h"

#include <GLES2/gl2.h>
#include <cstring>
#include <memory>
#include <png.h>
#include <random>

using namespace engine;

namespace {

// Four corners each make 20,000 vertices, which 16-bit indices can still address; beyond 16,384
// sprites they would wrap.
constexpr int kSprites = 5000;
constexpr float kSide = 16;  // of a sprite, in points and pixels

// The number seeds the generator, so a picture has the same noise in each run of the program.
Texture* picture(int number) {
    std::vector<uint8_t> pixels(size_t(kSide * kSide) * 4);
    std::mt19937 random{unsigned(number)};
    for (auto& byte : pixels) byte = uint8_t(random());
    return make<Texture>(pixels, int(kSide), int(kSide), Alpha::Straight);
}

/// The same frame twice: as sprites in a scene, and as triangles that go to GL without an engine.
class Crowd {
public:
    /// The drawing order has `runs` runs of sprites with one picture; the pictures take turns.
    Crowd(int pictures, int runs) {
        m_stage.show(m_root);
        for (int i = 0; i < pictures; ++i) m_pictures.push_back(picture(i));
        for (int i = 0; i < kSprites; ++i) {
            // `i * runs / kSprites` is the number of the run: with 4 runs, sprites 0 to 1249 take
            // picture 0 and sprite 1250 begins picture 1. With 5,000 runs the picture changes at
            // each sprite.
            Texture* const texture = m_pictures[size_t(i * runs / kSprites) % m_pictures.size()];
            auto* sprite = Sprite::create(texture);
            // The two patterns repeat together only after 11,000 sprites, so no two of the 5,000
            // share a place, though many overlap.
            sprite->setPosition(float(i * 37 % 1000) + kSide, float(i * 61 % 550) + kSide);
            m_root->add(sprite);
            addRaw(texture, sprite->bounds());
        }
        std::vector<uint16_t> indices;
        // Two triangles share the diagonal from corner 0 to corner 2, in the order in which addRaw
        // stores the corners. Quad 1 becomes 4, 5, 6, 4, 6, 7.
        for (int i = 0; i < kSprites; ++i)
            for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(i * 4 + corner));
        glGenBuffers(2, m_buffers);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    }

    void draw() {
        Node* const roots[] = {app().scene()};
        renderer().drawFrame(roots, screen().visible, screen().size);
        // GL may merely queue the calls; waiting for it to finish puts the drawing itself into the
        // measured time. drawRaw() ends in the same way.
        glFinish();
    }

    void drawRaw() {
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glUseProgram(m_program->gl());
        glBindBuffer(GL_ARRAY_BUFFER, m_buffers[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);
        // The vertices are uploaded anew in each frame, whereas the indices stay as the
        // constructor stored them.
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_vertices.size() * sizeof(Vertex)), m_vertices.data(),
                     GL_STREAM_DRAW);
        // The byte offsets 0, 8 and 16 follow the layout of Vertex: two floats, two floats, four
        // bytes scaled to 0 to 1. A change to Vertex must be repeated here.
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), nullptr);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(8));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), reinterpret_cast<void*>(16));
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        size_t first = 0;
        for (const auto& [texture, count] : m_calls) {
            glBindTexture(GL_TEXTURE_2D, texture);
            // The last argument is an offset in bytes: six indices of two bytes make 12 for a
            // quad. After a first run of 1,250 quads the next one starts at 15,000.
            glDrawElements(GL_TRIANGLES, count * 6, GL_UNSIGNED_SHORT, reinterpret_cast<void*>(first * 12));
            first += size_t(count);
        }
        glFinish();
    }

private:
    void addRaw(const Texture* texture, const Rect& place) {
        // Turns points into GL's range of -1 to 1: x = 0 becomes -1, and the full width becomes 1.
        const auto at = [](float x, float y) {
            return Vec2{x * 2 / screen().size.width - 1, y * 2 / screen().size.height - 1};
        };
        m_vertices.insert(m_vertices.end(), {{at(place.left(), place.bottom()), {0, 1}, {}},
                                             {at(place.right(), place.bottom()), {1, 1}, {}},
                                             {at(place.right(), place.top()), {1, 0}, {}},
                                             {at(place.left(), place.top()), {0, 0}, {}}});
        // Neighbours with the same texture share a call, so 4 runs give 4 entries and 5,000 runs
        // give 5,000.
        if (m_calls.empty() || m_calls.back().first != texture->gl()) m_calls.emplace_back(texture->gl(), 0);
        ++m_calls.back().second;
    }

    // Stands first, so that it is constructed before the nodes, textures and program below and
    // destroyed after them.
    test::Stage m_stage;
    const Ref<Node> m_root = Node::create();
    std::vector<Ref<Texture>> m_pictures;
    std::vector<Vertex> m_vertices;
    std::vector<std::pair<unsigned, int>> m_calls;  // texture and number of quads
    unsigned m_buffers[2] = {};
    const Ref<Program> m_program = MakePlainProgram();
};

BenchPair crowd(int pictures, int runs) {
    auto both = std::make_shared<Crowd>(pictures, runs);
    return {[=] { both->draw(); }, [=] { both->drawRaw(); }};
}

/// The least that libpng must do for a picture with four bytes a pixel.
void decodeAlone(std::span<const uint8_t> file, std::vector<uint8_t>& pixels) {
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    // The span itself is the reading position: the callback copies from its front and then
    // shortens it. As `file` is passed by value, the caller's span stays whole for the next turn.
    png_set_read_fn(png, &file, [](png_structp from, png_bytep out, size_t count) {
        auto& rest = *static_cast<std::span<const uint8_t>*>(png_get_io_ptr(from));
        std::memcpy(out, rest.data(), count);
        rest = rest.subspan(count);
    });
    png_read_info(png, info);
    const size_t row = png_get_rowbytes(png, info);
    // `pixels` must already hold all rows; at 512 x 512 with four bytes a pixel that is 2,048
    // bytes for each of 512 rows.
    for (size_t y = 0; y < png_get_image_height(png, info); ++y) png_read_row(png, pixels.data() + y * row, nullptr);
    png_destroy_read_struct(&png, &info, nullptr);
}

/// A round picture on a transparent ground, soft enough to compress as drawn ones do.
Image drawing(int side) {
    Image image{side, side, {}};
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const int dx = x - side / 2, dy = y - side / 2;
            // The radius is the side divided by the root of 5: about 229 pixels at a side of 512,
            // so the disc covers some 63% of the picture.
            const bool inside = dx * dx + dy * dy < side * side / 5;
            // Values above 255 wrap round in the cast. Outside the disc all four bytes are 0,
            // alpha included.
            for (const int v : {x / 2 + y % 7, (x * y) >> 10, y, 255}) image.rgba.push_back(inside ? uint8_t(v) : 0);
        }
    return image;
}

}  // namespace

static const Bench fewTextures("engine drawing: 5,000 sprites on 4 textures / raw GL", 1.5, [] { return crowd(4, 4); });
static const Bench ownTextures("engine drawing: 5,000 sprites, each its own texture / raw GL", 1.3,
                               [] { return crowd(kSprites, kSprites); });

static const Bench png("engine drawing: load a PNG / libpng alone", 1.3, [] {
    auto stage = std::make_shared<test::Stage>();
    auto file = std::make_shared<std::vector<uint8_t>>(writePng(drawing(512)));
    // Allocated beforehand, so the libpng side does not pay for its output memory within the
    // measured time.
    auto pixels = std::make_shared<std::vector<uint8_t>>(512 * 512 * 4);
    return BenchPair{[=] {
                         textures().addEncoded("picture", *file);
                         Object::emptyBin();
                     },
                     [=] { decodeAlone(*file, *pixels); }};
});
