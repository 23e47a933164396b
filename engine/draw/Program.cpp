/*
 * Builds shader programs, keeps them by name and sends their uniform values to GL. Programs
 * compiles a pair of shaders on the first add for a key and hands out the same result afterwards.
 * Values given to setUniform are only stored; they reach GL in use, which the renderer calls for
 * its batches, first the program's own and then those of the node. As batches wait with their
 * values unsent, Uniforms::set flushes the renderer before it changes one.
 */
#include "engine/draw/Program.h"

#include "engine/draw/Renderer.h"
#include "engine/io/Log.h"

#include <GLES2/gl2.h>
#include <algorithm>

namespace engine {

// --- Uniforms --------------------------------------------------------------------------------------------------------

void Uniforms::declare(std::string_view name, const Uniform& value) {
    if (std::ranges::find(m_entries, name, &Entry::name) == m_entries.end())
        m_entries.push_back({std::string(name), value});
}

void Uniforms::set(std::string_view name, const Uniform& value) {
    const auto found = std::ranges::find(m_entries, name, &Entry::name);
    if (found != m_entries.end() && found->value == value) return;
    // Waiting batches read this list only when they are flushed, so they must go out before the
    // value changes. An equal value costs no flush.
    renderer().flush();
    if (found != m_entries.end())
        found->value = value;
    else
        m_entries.push_back({std::string(name), value});
}

// --- Program ---------------------------------------------------------------------------------------------------------

namespace {

constexpr std::string_view kPlainVertex = R"(
attribute vec2 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform mat4 u_matrix;
varying vec2 v_texCoord;
varying vec4 v_color;
void main() {
    gl_Position = u_matrix * vec4(a_position, 0.0, 1.0);
    v_texCoord = a_texCoord;
    v_color = a_color;
}
)";

// Fragment shaders have no precision for floats unless somebody names one.
constexpr std::string_view kPrecision = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
#line 1
)";

// Texture units of GL. Nothing here sets u_texture: a sampler starts at 0 after linking, which is
// kTextureUnit.
enum { kTextureUnit, kExtraUnit };

// Keeps the type and drops the value, as send chooses the GL call by the type: an array of four
// becomes four zeros.
Uniform zeroLike(const Uniform& value) {
    return std::visit([](const auto& v) { return Uniform(std::decay_t<decltype(v)>{}); }, value);
}

std::string infoOf(GLuint object, decltype(glGetShaderInfoLog) read) {
    char text[1024];
    GLsizei length = 0;
    read(object, sizeof text, &length, text);
    return {text, size_t(length)};
}

GLuint compile(GLenum kind, std::string_view prefix, std::string_view source) {
    if (source.find("#version") != source.npos) prefix = "";  // which must come first
    const GLuint shader = glCreateShader(kind);
    const char* texts[] = {prefix.data(), source.data()};
    // The lengths go along because a string_view need not end in a zero.
    const GLint lengths[] = {GLint(prefix.size()), GLint(source.size())};
    glShaderSource(shader, 2, texts, lengths);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    log(LogLevel::Error, "program", infoOf(shader, glGetShaderInfoLog));
    glDeleteShader(shader);
    return 0;
}

}  // namespace

bool Program::init(std::string_view vertex, std::string_view fragment) {
    const GLuint shaders[] = {compile(GL_VERTEX_SHADER, "", vertex), compile(GL_FRAGMENT_SHADER, kPrecision, fragment)};
    m_gl = glCreateProgram();
    for (const GLuint shader : shaders) {
        if (shader) glAttachShader(m_gl, shader);
        glDeleteShader(shader);  // goes with the program
    }
    if (!shaders[0] || !shaders[1]) return false;
    // Takes effect only at linking. Renderer::flush feeds attributes 0, 1 and 2 whatever the
    // program is.
    glBindAttribLocation(m_gl, 0, "a_position");
    glBindAttribLocation(m_gl, 1, "a_texCoord");
    glBindAttribLocation(m_gl, 2, "a_color");
    glLinkProgram(m_gl);
    GLint good = 0;
    glGetProgramiv(m_gl, GL_LINK_STATUS, &good);
    if (!good) log(LogLevel::Error, "program", infoOf(m_gl, glGetProgramInfoLog));
    return good;
}

Program::~Program() {
    if (m_gl) glDeleteProgram(m_gl);
}

void Program::setUniform(std::string_view name, const Uniform& value) { m_uniforms.set(name, value); }

// Asks GL once for a name and keeps the answer, also the -1 for a name the program does not have.
int Program::location(std::string_view name) {
    const auto found = m_locations.find(name);
    if (found != m_locations.end()) return found->second;
    std::string key(name);
    const int location = glGetUniformLocation(m_gl, key.c_str());
    return m_locations.emplace(std::move(key), location).first->second;
}

void Program::send(std::string_view name, const Uniform& value) {
    const int at = location(name);
    if (at < 0) return;
    struct Sender {
        int at;
        void operator()(float v) const { glUniform1f(at, v); }
        void operator()(Vec2 v) const { glUniform2f(at, v.x, v.y); }
        void operator()(const std::array<float, 3>& v) const { glUniform3fv(at, 1, v.data()); }
        void operator()(const std::array<float, 4>& v) const { glUniform4fv(at, 1, v.data()); }
        void operator()(const Ref<Texture>& texture) const {
            glUniform1i(at, kExtraUnit);
            glActiveTexture(GL_TEXTURE0 + kExtraUnit);
            glBindTexture(GL_TEXTURE_2D, texture ? texture->gl() : 0);
            // Back to the usual unit, since flush binds the pictures of its batches without
            // choosing a unit for each.
            glActiveTexture(GL_TEXTURE0 + kTextureUnit);
        }
    };
    std::visit(Sender{at}, value);
}

void Program::use(const float* matrix, const Uniforms* ofNode) {
    // The glUniform calls act on the current program, so this comes first.
    glUseProgram(m_gl);
    glUniformMatrix4fv(location("u_matrix"), 1, GL_FALSE, matrix);
    for (const auto& [name, value] : m_uniforms.entries()) send(name, value);
    if (!ofNode) return;
    for (const auto& [name, value] : ofNode->entries()) {
        // If a node brings u_glow at 0.5 and the program has no value for it, the program's own
        // list gains u_glow at 0, which the next use sends. It must be declare: set would flush,
        // and this runs inside a flush.
        m_uniforms.declare(name, zeroLike(value));  // so the next node does not inherit it
        send(name, value);
    }
}

// --- Programs --------------------------------------------------------------------------------------------------------

Programs& programs() {
    static Programs instance;
    return instance;
}

Program* Programs::add(std::string_view key, std::string_view fragment) { return add(key, kPlainVertex, fragment); }

Program* Programs::add(std::string_view key, std::string_view vertex, std::string_view fragment) {
    // The key alone decides: other sources under a known key are not built. A failed build stays
    // as null and is not tried again.
    const auto known = m_programs.find(key);
    if (known != m_programs.end()) return known->second;
    return m_programs.emplace(key, make<Program>(vertex, fragment)).first->second;
}

Program* Programs::find(std::string_view key) const {
    const auto found = m_programs.find(key);
    return found == m_programs.end() ? nullptr : found->second.get();
}

}  // namespace engine
