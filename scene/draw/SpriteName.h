#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The name of a sprite or picture file, lower-cased and hashed once, when it is made. It is as cheap to copy and compare as
/// a pointer, so whoever draws a file in every frame keeps one. It may be made on any thread.
class SpriteName {
public:
    SpriteName() = default;
    explicit SpriteName(std::string_view name);  ///< its first 255 bytes

    bool empty() const { return !m_record; }
    std::string_view text() const { return m_record ? std::string_view(m_record->text) : std::string_view(); }
    uint32_t id() const { return m_record ? m_record->id : 0; }  ///< g_FileName2Id of that text

    bool IsPicture() const { return m_record && m_record->picture; }  ///< a ".jpg" or ".png"
    /// Not empty, nor the one sprite that is never drawn.
    bool IsShown() const { return m_record && !m_record->banned; }

    bool operator==(const SpriteName&) const = default;

private:
    struct Record {
        std::string text;
        uint32_t id;
        bool picture, banned;
    };
    const Record* m_record = nullptr;  ///< one for each name, kept as long as the program runs
};
