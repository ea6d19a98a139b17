// Serialises records to the wire format and parses them, driven by their descriptions. The format is that of Protocol
// Buffers with rules of our own: required numbers are always written, optional ones only when they differ from their
// default, lists are never packed, and an unknown value of an enumeration makes the whole body invalid, except in
// configuration records.
//
// The same record always gives the same bytes, so that peers can compare digests of them.
#pragma once

#include <string>
#include <string_view>

namespace hc {

struct RecordInfo;

// Appends a record to `body`. Throws ArgumentError if an unknown value of an enumeration would make the body invalid.
void EncodeRecord(const RecordInfo& info, const void* record, std::string& body);

// Reads `body` into a record. Fields that the body doesn't contain keep their values. Throws FormatError if the body is
// invalid, or if its records would take a huge amount of memory. Since the record is then half filled, prefer Decode.
void DecodeRecord(const RecordInfo& info, void* record, std::string_view body);

template <class T>
std::string Encode(const T& record) {
    std::string body;
    EncodeRecord(T::Description, &record, body);
    return body;
}

template <class T>
T Decode(std::string_view body) {
    T record;
    DecodeRecord(T::Description, &record, body);
    return record;
}

}  // namespace hc
