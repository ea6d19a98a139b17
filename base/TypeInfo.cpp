#include "base/TypeInfo.h"

namespace hc {

void* ValueStorage::Make(const TypeInfo& type) {
    if (!type.construct || !type.destroy) throw ArgumentError("Reflection can't create a value of this type.");
    type.construct(Reserve(type));
    m_held = &type;
    return m_place;
}

namespace detail {

void* TargetOfPlain(const void* pointer) {
    void* target;
    std::memcpy(&target, pointer, sizeof(target));
    return target;
}

void SetTargetOfPlain(void* pointer, void* target, const std::shared_ptr<void>&) {
    std::memcpy(pointer, &target, sizeof(target));
}

void DestroyNothing(void*) {}

HC_COMMON_TYPES(template)

}  // namespace detail

}  // namespace hc
