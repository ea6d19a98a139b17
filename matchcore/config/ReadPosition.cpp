/*
 * Keeps, for each thread, the file, row and column being read, so that an error message can say
 * where it arose. A File object starts a new position; SetRow and SetColumn then move it, and Text
 * describes it.
 */
#include "matchcore/config/ReadPosition.h"

#include "base/Format.h"

namespace hc {

namespace {

struct Place {
    std::string file;
    size_t line = 0;
    std::string column;  // a copy: whoever named it may be gone when an error is told
    size_t rows = 0;
};
thread_local Place s_place;

}  // namespace

ReadPosition::File::File(std::string_view name) {
    s_place = {std::string(name), 0, {}, 0};
}

// Leaves the row count alone, so rowsRead() still gives it after the file is done. The next File
// sets it to 0.
ReadPosition::File::~File() {
    s_place.file.clear();
    s_place.line = 0;
    s_place.column.clear();
}

std::string_view ReadPosition::file() {
    return s_place.file;
}
size_t ReadPosition::line() {
    return s_place.line;
}
std::string_view ReadPosition::column() {
    return s_place.column;
}
size_t ReadPosition::rowsRead() {
    return s_place.rows;
}

std::string ReadPosition::Text() {
    std::string text = s_place.file;
    if (s_place.line > 0) text += Format(", line {0}", s_place.line);
    if (!s_place.column.empty()) text += Format(", column {0}", s_place.column);
    return text;
}

void ReadPosition::SetRow(size_t line) {
    s_place.line = line;
    // Otherwise an error at the start of this row would name the last column of the previous one.
    s_place.column.clear();
}

void ReadPosition::SetColumn(std::string_view name) {
    s_place.column = name;
}

void ReadPosition::CountRow() {
    ++s_place.rows;
}

}  // namespace hc
