#pragma once

#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "engine/text/Label.h"

#include <functional>
#include <span>

namespace gallery {

/// Saves a picture of what is to be seen now under this name.
using Shot = std::function<void(const char* name)>;

/// One screen of the gallery, and how a player would handle it.
struct Page {
    const char* title;
    engine::Node* (*create)();
    void (*play)(engine::test::Stage&, const Shot&);
};
std::span<const Page> pages();

extern const Page kWidgets, kText, kLists, kDrawing;

/// The pages behind a row of tabs.
class Gallery : public engine::Layer {
public:
    static Gallery* create();
    bool init();
    void open(int page);
};

/// Puts a node in its place and gives it back, so that a page reads as a list.
template <class T>
T* at(engine::Vec2 position, T* node) {
    node->setPosition(position);
    return node;
}

/// A small text whose left end lies here.
engine::Label* caption(engine::Vec2 position, std::string_view text);

}  // namespace gallery
