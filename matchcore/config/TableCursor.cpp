/*
 * Keeps one reading position per thread. File starts and ends it, the table parsers move it by row
 * and column, and Text formats it for messages.
 */
#include "matchcore/config/TableCursor.h"

#include "base/Format.h"

namespace hc {

namespace {

struct Place {
    std::string file;
    size_t line = 0;
    std::string column;  // a copy, since the original may be gone when an error is reported
    size_t rows = 0;
};
thread_local Place s_place;

}  // namespace

TableCursor::File::File(std::string_view name) {
    s_place = {std::string(name), 0, {}, 0};
}

TableCursor::File::~File() {
    // `rows` is kept, so that rowsRead still answers afterwards. No earlier position is restored,
    // so a File within another would erase the outer one's.
    s_place.file.clear();
    s_place.line = 0;
    s_place.column.clear();
}

std::string_view TableCursor::file() {
    return s_place.file;
}
size_t TableCursor::line() {
    return s_place.line;
}
std::string_view TableCursor::column() {
    return s_place.column;
}
size_t TableCursor::rowsRead() {
    return s_place.rows;
}

std::string TableCursor::Text() {
    std::string text = s_place.file;
    if (s_place.line > 0) text += Format(", line {0}", s_place.line);
    if (!s_place.column.empty()) text += Format(", column {0}", s_place.column);
    return text;
}

void TableCursor::SetRow(size_t line) {
    s_place.line = line;
    // Otherwise an error before the new row's first cell would name the previous row's column.
    s_place.column.clear();
}

void TableCursor::SetColumn(std::string_view name) {
    s_place.column = name;
}

void TableCursor::CountRow() {
    ++s_place.rows;
}

}  // namespace hc
