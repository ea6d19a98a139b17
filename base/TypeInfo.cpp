#include "base/TypeInfo.h"

namespace hc {

void* ValueRoom::Make(const TypeInfo& type) {
    if (!type.construct || !type.destroy) throw ArgumentError("A value of this type can't be made from outside.");
    type.construct(Reserve(type));
    m_held = &type;
    return m_place;
}

}  // namespace hc
