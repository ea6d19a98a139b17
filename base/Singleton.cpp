#include "base/Singleton.h"

#include <mutex>
#include <string>
#include <vector>

#include "base/Errors.h"

namespace hc {

namespace {

struct SingletonRegistry {
    std::mutex lock;
    std::vector<void (*)()> ends;  // each destroys one instance; sorted by creation, the newest instance last
};

// Never freed, so that it can still be used while the program ends.
SingletonRegistry& singletonRegistry() {
    static SingletonRegistry* const list = new SingletonRegistry;
    return *list;
}

void (*DestroyerOfNewest())() {
    const std::lock_guard guard(singletonRegistry().lock);
    return singletonRegistry().ends.empty() ? nullptr : singletonRegistry().ends.back();
}

}  // namespace

// If a destructor calls Instance() of a class whose instance is already destroyed, a new instance is created. This loop
// then destroys that one, too.
void DestroySingletons() {
    while (const auto end = DestroyerOfNewest()) end();
}

void detail::RegisterSingleton(void (*end)()) {
    const std::lock_guard guard(singletonRegistry().lock);
    singletonRegistry().ends.push_back(end);
}

void detail::UnregisterSingleton(void (*end)()) {
    const std::lock_guard guard(singletonRegistry().lock);
    std::erase(singletonRegistry().ends, end);
}

void detail::ThrowSingletonIsBusy(const std::type_info& type) {
    throw Error(std::string("A singleton was used while it was being created or destroyed: ") + type.name());
}

}  // namespace hc
