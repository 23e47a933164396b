#include "engine/node/Object.h"

namespace engine {

Object::~Object() {
    forgetWatchers();
    s_alive -= m_counted;
}

Object::Life* Object::life() {
    if (!m_life) m_life = new Life{this, 1};
    return m_life;
}

void Object::drop(Life* life) {
    if (life && --life->holders == 0) delete life;
}

void Object::forgetWatchers() {
    if (!m_life) return;
    m_life->object = nullptr;
    drop(std::exchange(m_life, nullptr));
}

void Object::letGo() {
    forgetWatchers();
    bin();
}

void Object::bin() {
    if (m_binned) return;
    m_binned = true;
    m_nextInBin = nullptr;
    (s_binLast ? s_binLast->m_nextInBin : s_binFirst) = this;
    s_binLast = this;
}

void Object::emptyBin() {
    while (Object* object = s_binFirst) {
        s_binFirst = object->m_nextInBin;
        if (!s_binFirst) s_binLast = nullptr;
        object->m_binned = false;
        if (object->m_references > 0) continue;
        object->m_references = 1;  // its destructor may pass it around without binning it again
        delete object;
    }
}

}  // namespace engine
