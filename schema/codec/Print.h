// Prints a record as text for people, with nested records indented. Leaves out the fields that the encoder leaves out.
// Passwords, tokens and keys appear as dots, so that every message can be logged.
#pragma once

#include <string>

namespace hc {

struct RecordInfo;

std::string PrintRecord(const RecordInfo& info, const void* record);

template <class T>
std::string Print(const T& record) {
    return PrintRecord(T::Description, &record);
}

}  // namespace hc
