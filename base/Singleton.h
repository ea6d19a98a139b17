// A class of which there is one, made when it is first asked for. Destroy() forgets it, so that the next
// Instance() starts afresh: tests run many matches in one process.
#pragma once

#include <memory>

namespace hc {

template <class T>
class Singleton {
public:
    static T& Instance() {
        if (!s_instance) s_instance = std::make_unique<T>();
        return *s_instance;
    }
    static void Destroy() { s_instance.reset(); }

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;

private:
    static inline std::unique_ptr<T> s_instance;
};

}  // namespace hc
