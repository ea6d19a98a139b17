/*
 * Keeps the registry through which component classes are found by their reflection name.
 */
#include "stage/objects/ComponentClass.h"

#include "base/ClassInfo.h"
#include "base/OrderedMap.h"

namespace hc {

namespace {

OrderedMap<std::string, const ComponentClass*>& Classes() {
    // Created at first use and never deleted, so it outlasts the destructors of other static
    // objects.
    static auto& classes = *new OrderedMap<std::string, const ComponentClass*>;
    return classes;
}

}  // namespace

const ComponentClass* ComponentClass::Find(std::string_view name) {
    const ComponentClass* const* const found = Classes().Find(name);
    return found ? *found : nullptr;
}

void ComponentClass::Register(ComponentClass& described) {
    // `info` must already be set, since it supplies the key.
    Classes().InsertUnique(described.info->name(), &described);
}

}  // namespace hc
