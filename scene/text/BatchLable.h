#pragma once

#include "engine/node/Node.h"

#include <string>
#include <string_view>

/// Many short texts of one font, each at a place of its own. They share the font's glyph pages, and so their batches.
class BatchLable : public engine::Node {
public:
    static BatchLable* GetInstance();  ///< lives as long as the program
    void ClearAllSubLable() { removeChildren(); }

    // Nothing calls these yet.
    void InitializeWithTTF(std::string_view font, int size);  ///< of the texts to come

    /// Adds a text in UTF-8 that stands on (x, y) with the middle of its lower edge. Answers half its width; 0 for a text that
    /// is not UTF-8.
    int DrawSubLable(int x, int y, engine::Color color, std::string_view text);

private:
    std::string m_font;
    float m_size = 14;
};
