// A weak handle to what may die before its holder: a scene object, a component, a role. It tests as false once its
// object is gone. Dereferencing it then throws MissingError, which ends only the current callback.
//
// A plain pointer to a scene object is valid only during the frame in which it was obtained, since a destroyed object
// may be freed when the next frame begins. Keep a Ref for anything longer. A Ref takes 8 bytes, and is for the main
// thread only.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>

namespace hc {

struct RefId {
    uint32_t slot = 0;
    uint32_t generation = 0;  // 0 for an empty handle

    friend bool operator==(const RefId&, const RefId&) = default;
};

// The base class of all objects to which a Ref can point. Handles stay with their object: a copy starts without any,
// and an assignment doesn't affect them.
class Referable {
public:
    Referable();
    Referable(const Referable&) : Referable() {}
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable();

    RefId refId() const { return m_refId; }
    static Referable* Find(RefId id);  // nullptr if the object is gone

protected:
    // Empties all handles to this object.
    void InvalidateRefs();

private:
    RefId m_refId;
};

[[noreturn]] void ThrowDeadRef(bool wasNeverSet);

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(const T* object) : m_id(object ? object->refId() : RefId()) {}
    Ref(const T& object) : m_id(object.refId()) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : m_id(other.id()) {}

    T* get() const { return static_cast<T*>(Referable::Find(m_id)); }
    explicit operator bool() const { return Referable::Find(m_id) != nullptr; }
    T& operator*() const {
        T* const object = get();
        if (!object) ThrowDeadRef(m_id == RefId());
        return *object;
    }
    T* operator->() const { return &**this; }
    RefId id() const { return m_id; }

    // Handles whose object is gone are equal to empty ones.
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }

private:
    RefId m_id;
};

}  // namespace hc

template <class T>
struct std::hash<hc::Ref<T>> {
    size_t operator()(const hc::Ref<T>& ref) const noexcept {
        return std::hash<uint64_t>()(uint64_t(ref.id().generation) << 32 | ref.id().slot);
    }
};
