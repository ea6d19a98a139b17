// A class with one instance, created when Instance() is first called. DestroySingletons() destroys all instances, the
// newest first. So a test can start many clients in one process, one after the other, and each has fresh instances.
//
// Only the main thread creates and destroys instances. An instance that another thread uses must exist before that
// thread starts. A class that must clean up while Instance() still works can have a public OnEnding(), which Destroy()
// calls first.
#pragma once

#include <memory>
#include <typeinfo>

namespace hc {

void DestroySingletons();

namespace detail {
void RegisterSingleton(void (*end)());
void UnregisterSingleton(void (*end)());
[[noreturn]] void ThrowSingletonIsBusy(const std::type_info& type);
}  // namespace detail

template <class T>
class Singleton {
public:
    // Returns the instance, and creates it if necessary. Throws Error if T's own constructor or destructor calls this.
    static T& Instance() {
        if (!s_instance) Make();
        return *s_instance;
    }
    // Returns nullptr if there is no instance.
    static T* Existing() { return s_instance; }

    // Destroys the instance. The next call of Instance() creates a new one.
    static void Destroy() {
        if (!s_instance || s_isBusy) return;
        const Busy busy;
        detail::UnregisterSingleton(&Singleton::Destroy);
        if constexpr (requires { s_instance->OnEnding(); }) s_instance->OnEnding();
        T* const instance = s_instance;
        s_instance = nullptr;
        std::default_delete<T>()(instance);
    }

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;

private:
    struct Busy {
        Busy() { s_isBusy = true; }
        ~Busy() { s_isBusy = false; }
    };

    static void Make() {
        if (s_isBusy) detail::ThrowSingletonIsBusy(typeid(T));
        const Busy busy;
        s_instance = new T();
        detail::RegisterSingleton(&Singleton::Destroy);
    }

    static inline T* s_instance = nullptr;
    static inline bool s_isBusy = false;
};

// For a class whose object has an owner, but can be reached from anywhere: T::Current() returns the object, or nullptr.
template <class T>
class CurrentOne {
public:
    static T* Current() { return static_cast<T*>(s_current); }

    CurrentOne(const CurrentOne&) = delete;
    CurrentOne& operator=(const CurrentOne&) = delete;

protected:
    CurrentOne() { s_current = this; }
    ~CurrentOne() {
        if (s_current == this) s_current = nullptr;
    }

private:
    static inline CurrentOne* s_current = nullptr;
};

}  // namespace hc
