/*
 * Adds outlined labels of one font as children of a single shared node, where they stay until
 * ClearAllSubLable removes them.
 */
#include "scene/text/BatchLable.h"

#include "base/text/ServerTextNormalize.h"
#include "engine/text/Label.h"

BatchLable* BatchLable::GetInstance() {
    static BatchLable* const s_instance = [] {
        auto* batch = engine::make<BatchLable>();
        // This reference is never given back, so the node does not depend on having a parent.
        batch->retain();
        return batch;
    }();
    return s_instance;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void BatchLable::InitializeWithTTF(std::string_view font, int size) {
    m_font = font;
    m_size = float(size);
}

int BatchLable::DrawSubLable(int x, int y, engine::Color color, std::string_view text) {
    if (!ServerTextNormalize::IsValidUtf8(text)) return 0;
    auto* label = engine::Label::create(text, m_font, m_size);
    label->setOutline({0, 0, 0}, 1);
    label->setColor(color);
    label->setAnchor({0.5f, 0});
    label->setPosition(float(x), float(y));
    add(label);
    // The distance from x to either side, fraction cut: a width of 61 gives 30.
    return int(label->contentSize().width / 2);
}
