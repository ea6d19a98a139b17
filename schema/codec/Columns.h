// Fills records from the cells of a table whose columns are named like the fields.
#pragma once

#include <string_view>

namespace hc {

struct RecordInfo;

// Sets the single number or text field of exactly that name. Numbers are unsigned decimal ones, in fractional fields
// with a point; a cell that is none leaves 0. Gives false, and does nothing, when there is no such field.
bool SetColumnOf(const RecordInfo& info, void* record, std::string_view column, std::string_view cell);

template <class T>
bool SetColumn(T& record, std::string_view column, std::string_view cell) {
    return SetColumnOf(T::Description, &record, column, cell);
}

}  // namespace hc
