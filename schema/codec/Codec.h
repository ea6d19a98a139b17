// Serialises records to the wire format and parses them, driven by their descriptions. The format is that of Protocol
// Buffers with rules of our own: required numbers are always written, optional ones only when they differ from their
// default, lists are never packed, and a number that its enumeration doesn't list makes the whole body invalid.
//
// The same record always gives the same bytes, so that peers can compare digests of them.
#pragma once

#include <string>
#include <string_view>

namespace hc {

struct RecordInfo;

// Appends to the body. Throws ArgumentError when an enumeration holds a number without a member.
void EncodeRecord(const RecordInfo& info, const void* record, std::string& body);

// Reads into a record, which keeps what the body doesn't mention. Throws FormatError on a broken body, and on one
// whose records would take a huge amount of memory; the record is half filled then: use Decode.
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
