#pragma once

#include "engine/node/Object.h"
#include "engine/node/Types.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace engine {

enum class Alpha : uint8_t { Straight, Premultiplied };

/// A picture in the graphics card. It stays valid as long as somebody holds it.
class Texture : public Object {
public:
    Texture() : Object(Counted::No) {}
    ~Texture() override;
    bool init(std::span<const uint8_t> rgba, int width, int height, Alpha alpha);

    Size size() const { return {float(m_width), float(m_height)}; }  ///< in points, one a pixel
    unsigned gl() const { return m_gl; }
    Alpha alpha() const { return m_alpha; }
    void setSmooth(bool smooth);  ///< false: nearest sampling
    void keepThinLines();         ///< also where it is drawn smaller than it is
    /// New pixels for a part, from the upper left corner; they may show in the whole frame at work.
    void update(int x, int y, int width, int height, std::span<const uint8_t> rgba);

private:
    unsigned m_gl = 0;
    int m_width = 0, m_height = 0;
    Alpha m_alpha = Alpha::Straight;
    bool m_smooth = true;
};

/// A text, or for sprite frames a pair (id, frame). The text "123-4" is the pair (123, 4).
class TextureKey {
public:
    TextureKey(uint32_t id, int frame) : m_id(id), m_frame(frame) {}
    TextureKey(std::string_view text);
    TextureKey(const char* text) : TextureKey(std::string_view(text)) {}
    TextureKey(const std::string& text) : TextureKey(std::string_view(text)) {}

    bool isFrame() const { return m_frame >= 0; }
    uint32_t id() const { return m_id; }
    int frame() const { return m_frame; }
    std::string_view text() const { return m_text; }  ///< empty for a pair; points into the caller's text

private:
    std::string_view m_text;
    uint32_t m_id = 0;
    int m_frame = -1;
};

/// The textures by name. Nothing goes by itself; whoever holds a removed texture keeps it.
class Textures {
public:
    Textures();
    ~Textures();

    Texture* find(const TextureKey& key) const;  ///< never loads
    /// A packaged or stored picture, read once and kept under the name as given; null when it is missing or damaged.
    Texture* load(std::string_view file);
    /// `done` gets the texture or null in a later frame, or at once when it is there; not when `owner` is gone.
    void loadAsync(std::string_view file, Object* owner, std::function<void(Texture*)> done);
    /// Pixels top row first, four bytes each. `cleanEdges` gives transparent pixels the colour of their neighbours.
    Texture* addPixels(const TextureKey& key, std::span<const uint8_t> rgba, int width, int height,
                       Alpha alpha = Alpha::Straight, bool cleanEdges = false);
    Texture* addEncoded(const TextureKey& key, std::span<const uint8_t> bytes);  ///< a PNG or JPEG in memory
    void remove(const TextureKey& key);
    void dropUnused();  ///< forgets all that nobody else holds

private:
    struct Cache;
    std::unique_ptr<Cache> m_cache;
};
Textures& textures();

/// One picture of an animation: a texture or a part of it, and the canvas it was cut from.
struct Frame {
    Ref<Texture> texture;
    std::optional<Rect> part;  ///< from the upper left corner, y down
    Size canvas;               ///< full size; none: that of the picture
    Vec2 offset;               ///< of the picture's middle from the canvas's middle, y up
};

}  // namespace engine
