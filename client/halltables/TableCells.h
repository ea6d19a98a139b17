// The kinds of cell, and of look-up, that several of the hall's tables have in common.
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

// Seconds since 1970 of a date in the device's zone; 0 for an empty cell and for "0". Throws for what is no date.
int64_t ReadLocalDate(std::string_view cell);
// "101:2&102:1". Pieces that are no pair are skipped; what is no number, and a key that stands twice, throw.
void ReadUniquePairs(Amounts& pairs, std::string_view cell);
// "12" or "12:3": a screen, and perhaps a page of it. Throws for what is no number.
void ReadLink(std::vector<uint32_t>& link, std::string_view cell);

// The cell is a key. Its text is stored, unless the language has none.
template <class Row>
CellReader<Row> KnownText(std::string Row::*member) {
    return [member](Row& row, std::string_view cell) {
        std::string text = CommonFunction::GetConstString(cell);
        if (text != cell) row.*member = std::move(text);
    };
}

// The cell is a number as people write it, such as "1,200.5".
template <class Row>
CellReader<Row> AnyStyle(CellReader<Row> reader) {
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

// What a look-up found; a miss is told to the log.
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

// What a look-up found, or one member of it.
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
