#include "engine/node/Clip.h"

namespace engine {

Clip* Clip::create(Size size) { return make<Clip>(size); }

bool Clip::init(Size size) {
    setContentSize(size);
    return true;
}

void Clip::setShape(Node* shape) { m_shape = shape; }

}  // namespace engine
