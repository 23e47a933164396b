/*
 * Draws one crowded scene through the renderer and again as bare GL calls with the same vertices,
 * textures and batches. The vertices come from the glBufferData defined here, which listens during
 * one frame of the constructor and hands each call on to the library. Clip-space positions and
 * indices are then derived from that recording, so it has to come first. Both ways end in
 * glFinish, so that the time includes what GL had queued.
 */
#include "engine/draw/Program.h"
#include "scene/draw/RepresentFrame.h"
#include "tests/bench/Bench.h"
#include "tests/bench/PlainProgram.h"
#include "tests/scene/SceneCrowd.h"

#include <GLES2/gl2.h>
#include <dlfcn.h>
#include <memory>
#include <stdexcept>

using namespace engine;

static std::vector<Vertex>* l_overheard = nullptr;

/// Stands before the library's, for GL gives no vertices back.
extern "C" void glBufferData(GLenum target, GLsizeiptr size, const void* data, GLenum usage) {
    // Looks up the next definition after this one; a plain call by name would come back here
    // without end.
    static const auto real = reinterpret_cast<decltype(&glBufferData)>(dlsym(RTLD_NEXT, "glBufferData"));
    const auto* vertices = static_cast<const Vertex*>(data);
    if (l_overheard && target == GL_ARRAY_BUFFER)
        l_overheard->insert(l_overheard->end(), vertices, vertices + size / sizeof(Vertex));
    real(target, size, data, usage);
}

namespace {

/// The fullest frame twice: as the world draws it, and as the same vertices in the same calls, straight to GL.
class FullFrame {
public:
    FullFrame() {
        g_pWorldView->represent().SetMobileRenderPhase(0.5f);
        for (int frame = 0; frame < 40; frame++) Draw();  // until all have their pictures and names
        l_overheard = &m_vertices;
        Draw();
        l_overheard = nullptr;
        m_calls = renderer().counters().drawCalls;
        // A quad has four vertices, so at least 2,754 quads must have been heard: one for each
        // character, object and missile.
        if (m_vertices.size() / 4 < 499 + 255 + 2000) throw std::runtime_error("the crowd is not on the screen");

        // The plain program does no projection, so screen positions become clip space here: 600 on
        // a width of 800 gives 600 * 2 / 800 - 1 = 0.5.
        for (Vertex& vertex : m_vertices)
            vertex.position = {vertex.position.x * 2 / screen().size.width - 1,
                               vertex.position.y * 2 / screen().size.height - 1};
        std::vector<uint32_t> indices;
        // Two triangles for each quad: the second one, with first = 4, gives 4 5 6 and 4 6 7.
        for (uint32_t first = 0; first < m_vertices.size(); first += 4)
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
        glGenBuffers(2, m_buffers);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    }

    void Draw() {
        m_crowd.Draw();
        glFinish();
    }

    // Sets neither blending nor which attribute arrays are enabled: it draws with the state that
    // earlier frames of Draw left behind.
    void DrawRaw() {
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glUseProgram(m_program->gl());
        glBindBuffer(GL_ARRAY_BUFFER, m_buffers[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_vertices.size() * sizeof(Vertex)), m_vertices.data(),
                     GL_STREAM_DRAW);
        const auto at = [](size_t offset) { return reinterpret_cast<void*>(offset); };
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, texCoord)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
        size_t first = 0;
        for (const auto& [texture, quads] : m_calls) {
            glBindTexture(GL_TEXTURE_2D, texture);
            // Six indices of four bytes for each quad: after 10 quads the next call starts at byte
            // 240.
            glDrawElements(GL_TRIANGLES, quads * 6, GL_UNSIGNED_INT, at(first * 6 * 4));
            first += size_t(quads);
        }
        glFinish();
    }

private:
    SceneCrowd m_crowd{{.players = 100, .monsters = 399, .objects = 255, .missles = 2000}};
    std::vector<Vertex> m_vertices;
    std::vector<Renderer::DrawCall> m_calls;
    unsigned m_buffers[2] = {};
    const Ref<Program> m_program = MakePlainProgram();
};

}  // namespace

static const Bench fullFrame("scene: 499 characters, 255 objects, 2,000 missiles / raw GL", 1.5, [] {
    const auto frame = std::make_shared<FullFrame>();
    return BenchPair{[=] { frame->Draw(); }, [=] { frame->DrawRaw(); }};
});
