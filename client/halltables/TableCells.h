// Helpers for the hall's tables: readers for common types of cells, and functions for look-ups.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Debug.h"
#include "base/PlainNumber.h"
#include "client/common/Texts.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/TableReader.h"

namespace hc {

// Converts a date in the device's time zone to seconds since 1970. An empty cell and "0" become 0. Throws for any other
// text that isn't a date.
int64_t ReadLocalDate(std::string_view cell);
// Reads pairs such as "101:2&102:1". Skips parts that aren't pairs. Throws for an invalid number or a repeated key.
void ReadUniquePairs(Amounts& pairs, std::string_view cell);
// Reads a link to a screen such as "12", or to one of its pages such as "12:3". Throws for an invalid number.
void ReadLink(std::vector<uint32_t>& link, std::string_view cell);

// Returns a reader for cells that contain the key of a text. The reader stores the text in the player's language. If
// there is no such text, it leaves the member unchanged.
template <class Row>
CellReader<Row> LocalisedText(std::string Row::*member) {
    return [member](Row& row, std::string_view cell) {
        std::string text = CommonFunction::GetConstString(cell);
        if (text != cell) row.*member = std::move(text);
    };
}

// Wraps a reader, so that it also accepts numbers with thousands separators, such as "1,200.5".
template <class Row>
CellReader<Row> AllowThousandsSeparators(CellReader<Row> reader) {
    return [reader = std::move(reader)](Row& row, std::string_view cell) { reader(row, PlainNumber(cell)); };
}

template <class Row>
CellReader<Row> LocalDate(int64_t Row::*member) {
    return [member](Row& row, std::string_view cell) { row.*member = ReadLocalDate(cell); };
}

template <class Row>
CellReader<Row> UniquePairs(Amounts Row::*member) {
    return [member](Row& row, std::string_view cell) { ReadUniquePairs(row.*member, cell); };
}

// These return `found`, the result of a look-up. If it is nullptr, they log `complaint` as a warning or as an error.
template <class T, class... Args>
T* OrWarn(T* found, std::string_view complaint, const Args&... args) {
    if (!found) Debug::LogWarningFormat(complaint, args...);
    return found;
}

template <class T, class... Args>
T* OrError(T* found, std::string_view complaint, const Args&... args) {
    if (!found) Debug::LogErrorFormat(complaint, args...);
    return found;
}

// These return the value, or the member of the row. If the pointer is nullptr, they return a default value instead.
template <class T>
T ValueOr(const T* value) {
    return value ? *value : T();
}

template <class Row, class T>
T ValueOr(const Row* row, T Row::*member, std::type_identity_t<T> fallback = {}) {
    return row ? row->*member : fallback;
}

template <class Row, class T>
const T* MemberOf(const Row* row, T Row::*member) {
    return row ? &(row->*member) : nullptr;
}

}  // namespace hc
