/*
 * Finds a field by its column's name and converts the cell to the type that the field has in
 * memory. For an unknown name, a list, a bool or a nested record, it returns false and leaves the
 * record unchanged.
 */
#include "schema/codec/Columns.h"

#include <cstring>

#include "base/ParseNumber.h"
#include "schema/codec/RecordInfo.h"

namespace hc {

bool SetColumnOf(const RecordInfo& info, void* record, std::string_view column, std::string_view cell) {
    const FieldInfo* field = info.Find(column);
    if (!field || field->presence == FieldPresence::Repeated) return false;
    switch (field->kind) {
        case FieldKind::UInt32:
        case FieldKind::Int32:
        case FieldKind::Enum: {
            // The three kinds share a size of 32 bits, and copying bytes works without knowing the
            // enumeration's type. The number isn't compared with the enumeration's values here.
            const auto number = ParseOr<uint32_t>(cell);
            std::memcpy(&field->In<char>(record), &number, sizeof(number));
            return true;
        }
        case FieldKind::UInt64:
            field->In<uint64_t>(record) = ParseOr<uint64_t>(cell);
            return true;
        case FieldKind::Float:
            field->In<float>(record) = ParseOr<float>(cell);
            return true;
        case FieldKind::Double:
            field->In<double>(record) = ParseOr<double>(cell);
            return true;
        case FieldKind::String:
            if (field->presence == FieldPresence::Required) {
                // Required text is held in an optional, so even an empty cell makes it present.
                field->In<std::optional<std::string>>(record) = cell;
            } else {
                field->In<std::string>(record) = cell;
            }
            return true;
        case FieldKind::Bool:
        case FieldKind::Record:
            return false;
    }
    return false;
}

}  // namespace hc
