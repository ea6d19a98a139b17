// The form in which a value of each kind travels, as the low three bits of a field's key say it.
#pragma once

#include <cstdint>

#include "schema/codec/RecordInfo.h"

namespace hc {

enum WireType : uint32_t { WIRE_VARINT = 0, WIRE_FIXED64 = 1, WIRE_LENGTH = 2, WIRE_FIXED32 = 5 };

constexpr WireType WireTypeOf(FieldKind kind) {
    switch (kind) {
        case FieldKind::Float:
            return WIRE_FIXED32;
        case FieldKind::Double:
            return WIRE_FIXED64;
        case FieldKind::String:
        case FieldKind::Record:
            return WIRE_LENGTH;
        default:
            return WIRE_VARINT;
    }
}

}  // namespace hc
