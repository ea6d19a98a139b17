// Fills records from the cells of a table whose columns are named like the fields.
#pragma once

#include <string_view>

namespace hc {

struct RecordInfo;

// Sets the record's field with exactly this name, if it is a single number or text; otherwise returns false. A cell
// that isn't a decimal number sets a number field to 0, and so does a negative number in an integer field.
bool SetColumnOf(const RecordInfo& info, void* record, std::string_view column, std::string_view cell);

template <class T>
bool SetColumn(T& record, std::string_view column, std::string_view cell) {
    return SetColumnOf(T::Description, &record, column, cell);
}

}  // namespace hc
