#pragma once

#include <cstddef>
#include <utility>

namespace engine {

/// Whatever is shared by counting references: nodes, textures, sounds.
/// A new object belongs to nobody and lives to the end of the frame; so does one whose last reference has gone. It is
/// destroyed when the bin is emptied, never in the middle of a callback. Objects belong to the main thread.
class Object {
public:
    Object() : Object(Counted::Yes) {}
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    void retain() { ++m_references; }
    void release() {
        if (--m_references == 0) letGo();
    }
    int references() const { return m_references; }

    /// Destroys all that nobody holds, and what is let go by that. The frame loop calls it last.
    static void emptyBin();
    /// The number of objects alive; the same after a window was opened and closed. Textures, programs and sounds do not
    /// count, because they are kept for the next time.
    static std::size_t alive() { return s_alive; }

protected:
    enum class Counted : bool { No, Yes };
    explicit Object(Counted counted) : m_counted(counted == Counted::Yes) { s_alive += m_counted; }

private:
    template <class T, class... Args>
    friend T* make(Args&&...);
    template <class>
    friend class Weak;

    /// Shared by an object and those who watch it. `object` turns null with the last reference.
    struct Life {
        Object* object;
        int holders;
    };
    static void drop(Life*);
    Life* life();
    void forgetWatchers();
    void letGo();
    void bin();

    // The bin is a chain through the objects in it, so that it never allocates and outlives every static reference.
    inline static std::size_t s_alive = 0;
    inline static Object *s_binFirst = nullptr, *s_binLast = nullptr;

    Life* m_life = nullptr;
    Object* m_nextInBin = nullptr;
    int m_references = 0;
    bool m_binned = false, m_counted;
};

/// Makes a T and runs its `init` with the given arguments: null when that fails. Every `create` ends here.
template <class T, class... Args>
T* make(Args&&... args) {
    T* object = new T;
    object->bin();
    return object->init(std::forward<Args>(args)...) ? object : nullptr;
}

/// Keeps an object alive.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(T* object) : m_object(object) {
        if (m_object) m_object->retain();
    }
    Ref(const Ref& other) : Ref(other.m_object) {}
    Ref(Ref&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    ~Ref() {
        if (m_object) m_object->release();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    operator T*() const { return m_object; }

private:
    T* m_object = nullptr;
};

/// Watches an object without keeping it: null once its last reference has gone.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : m_life(object ? object->life() : nullptr) {
        if (m_life) ++m_life->holders;
    }
    Weak(const Weak& other) : m_life(other.m_life) {
        if (m_life) ++m_life->holders;
    }
    Weak(Weak&& other) noexcept : m_life(std::exchange(other.m_life, nullptr)) {}
    ~Weak() { Object::drop(m_life); }
    Weak& operator=(Weak other) noexcept {
        std::swap(m_life, other.m_life);
        return *this;
    }

    T* get() const { return m_life ? static_cast<T*>(m_life->object) : nullptr; }
    T* operator->() const { return get(); }
    operator T*() const { return get(); }

private:
    Object::Life* m_life = nullptr;
};

}  // namespace engine
