#include "base/Singleton.h"

#include <mutex>
#include <string>
#include <vector>

#include "base/Errors.h"

namespace hc {

namespace {

struct Enlisted {
    std::mutex lock;
    std::vector<void (*)()> ends;  // each destroys one instance; sorted by creation, the newest instance last
};

// Never freed, so that it can still be used while the program ends.
Enlisted& enlisted() {
    static Enlisted* const list = new Enlisted;
    return *list;
}

void (*Youngest())() {
    const std::lock_guard guard(enlisted().lock);
    return enlisted().ends.empty() ? nullptr : enlisted().ends.back();
}

}  // namespace

// If a destructor calls Instance() of a class whose instance is already destroyed, a new instance is created. This loop
// then destroys that one, too.
void DestroySingletons() {
    while (const auto end = Youngest()) end();
}

void detail::EnlistSingleton(void (*end)()) {
    const std::lock_guard guard(enlisted().lock);
    enlisted().ends.push_back(end);
}

void detail::DelistSingleton(void (*end)()) {
    const std::lock_guard guard(enlisted().lock);
    std::erase(enlisted().ends, end);
}

void detail::ThrowSingletonIsBusy(const std::type_info& type) {
    throw Error(std::string("A singleton was used while it was being created or destroyed: ") + type.name());
}

}  // namespace hc
