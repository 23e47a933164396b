#pragma once

#include "engine/node/Sprite.h"

#include <cstdint>
#include <string>

class KItem;

/// The figure that an item turns its wearer into, moving through its first frames while it is drawn.
class MountPicture : public engine::Sprite {
public:
    static MountPicture* create(const KItem&);  ///< null for other items, and without its tables or its sprite
    bool init(std::string path);

    void draw(engine::Renderer&) override;

private:
    std::string m_path;
    int m_frame = 0, m_frameCount = 0;
    uint32_t m_interval = 0, m_frameTime = 0;  ///< milliseconds
};
