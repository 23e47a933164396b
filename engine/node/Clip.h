#pragma once

#include "engine/node/Node.h"

namespace engine {

/// Clips its children to its content size, or to the drawing of another node.
class Clip : public Node {
public:
    static Clip* create(Size size);
    bool init(Size size);

    void setShape(Node* shape);  ///< in this node's space: a circle, or what a picture covers; null: the content size
    bool clipsChildren() const override { return true; }
    Node* clipShape() const override { return m_shape; }

private:
    Ref<Node> m_shape;
};

}  // namespace engine
