// A record as a text for people: one line for each field that would be written, nested records indented.
// Passwords, tokens and keys come out as dots, so that logs may show every message.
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
