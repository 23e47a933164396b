#pragma once

#include "engine/Object.h"
#include "engine/Texture.h"

#include <array>
#include <string_view>
#include <variant>

namespace engine {

/// Floats, vectors, or one more texture.
using Uniform = std::variant<float, Vec2, std::array<float, 3>, std::array<float, 4>, Ref<Texture>>;

/// A shader program. Attributes a_position, a_texCoord, a_color; varyings v_texCoord, v_color; uniforms u_texture, u_matrix.
class Program : public Object {
public:
    ~Program() override;
    bool init(std::string_view vertex, std::string_view fragment);

    unsigned gl() const { return m_gl; }
    void setUniform(std::string_view name, const Uniform& value);  ///< an unknown one is ignored

private:
    friend class Renderer;
    struct Values;
    Values* m_values = nullptr;
    unsigned m_gl = 0;
};

class Programs {
public:
    /// Builds once under this key; null when it does not compile (the log says why).
    Program* add(std::string_view key, std::string_view fragment);
    Program* add(std::string_view key, std::string_view vertex, std::string_view fragment);
    Program* find(std::string_view key) const;
};
Programs& programs();

}  // namespace engine
