#include "schema/codec/RecordInfo.h"

#include <algorithm>

namespace hc {

const FieldInfo* RecordInfo::Find(std::string_view field) const {
    const auto found = std::ranges::find(fields, field, &FieldInfo::name);
    return found == fields.end() ? nullptr : &*found;
}

bool FieldInfo::IsDefault(const void* holder) const {
    switch (kind) {
        case FieldKind::UInt32:
            return In<uint32_t>(holder) == 0;
        case FieldKind::UInt64:
            return In<uint64_t>(holder) == 0;
        case FieldKind::Float:
            return In<float>(holder) == 0;
        case FieldKind::Double:
            return In<double>(holder) == 0;
        case FieldKind::Bool:
            return !In<bool>(holder);
        case FieldKind::Int32:
        case FieldKind::Enum:
            return EnumNumber(&In<char>(holder)) == default_value;
        case FieldKind::String:
            if (presence == FieldPresence::Required) return !In<std::optional<std::string>>(holder);
            return In<std::string>(holder).empty();
        case FieldKind::Record: {
            size_t count = 0;
            elements->first(&In<char>(holder), count);
            return count == 0;
        }
    }
    return true;
}

}  // namespace hc
