#pragma once

#include "engine/draw/Texture.h"
#include "engine/node/Object.h"

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

/// Floats, vectors, or one more texture.
using Uniform = std::variant<float, Vec2, std::array<float, 3>, std::array<float, 4>, Ref<Texture>>;

/// Values of uniforms by their names.
class Uniforms {
public:
    struct Entry {
        std::string name;
        Uniform value;
    };

    /// What was drawn so far still gets the old value.
    void set(std::string_view name, const Uniform& value);
    void declare(std::string_view name, const Uniform& value);  ///< only if it has no value yet
    const std::vector<Entry>& entries() const { return m_entries; }

private:
    std::vector<Entry> m_entries;
};

/// A shader program. Attributes a_position, a_texCoord, a_color; varyings v_texCoord, v_color; uniforms u_texture, u_matrix.
class Program : public Object {
public:
    Program() : Object(Counted::No) {}
    ~Program() override;
    bool init(std::string_view vertex, std::string_view fragment);

    unsigned gl() const { return m_gl; }
    void setUniform(std::string_view name, const Uniform& value);  ///< an unknown one is ignored

private:
    friend class Renderer;
    /// Makes it the current one, with its own values and over them those of a single node.
    void use(const float* matrix, const Uniforms* ofNode);
    void send(std::string_view name, const Uniform& value);
    int location(std::string_view name);

    Uniforms m_uniforms;
    std::map<std::string, int, std::less<>> m_locations;
    unsigned m_gl = 0;
};

/// The programs by name. A shader declares what it uses; without a word about precision floats have the best there is.
class Programs {
public:
    /// Builds once under this key; null when it does not compile (the log says why).
    Program* add(std::string_view key, std::string_view fragment);
    Program* add(std::string_view key, std::string_view vertex, std::string_view fragment);
    Program* find(std::string_view key) const;

private:
    std::map<std::string, Ref<Program>, std::less<>> m_programs;
};
Programs& programs();

}  // namespace engine
