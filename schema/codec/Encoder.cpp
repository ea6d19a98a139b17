#include <protozero/varint.hpp>

#include <bit>
#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"
#include "schema/codec/WireType.h"

namespace hc {
namespace {

void AddVarint(std::string& body, uint64_t value) {
    if (value < 0x80) {
        body.push_back(static_cast<char>(value));
        return;
    }
    char bytes[protozero::max_varint_length];
    body.append(bytes, static_cast<size_t>(protozero::add_varint_to_buffer(bytes, value)));
}

template <class Bits>
void AddFixed(std::string& body, Bits bits) {
    char bytes[sizeof(Bits)];
    for (char& byte : bytes) {
        byte = static_cast<char>(bits);
        bits >>= 8;
    }
    body.append(bytes, sizeof(bytes));
}

void AddKey(const FieldInfo& field, std::string& body) {
    AddVarint(body, field.number << 3 | WireTypeOf(field.kind));
}

void AddSigned(const FieldInfo& field, int32_t value, std::string& body) {
    AddKey(field, body);
    // A negative number takes the ten bytes of its 64-bit form.
    AddVarint(body, static_cast<uint64_t>(static_cast<int64_t>(value)));
}

void AddText(const FieldInfo& field, const std::string& text, std::string& body) {
    AddKey(field, body);
    AddVarint(body, text.size());
    body += text;
}

void AddRecord(const FieldInfo& field, const void* record, std::string& body) {
    AddKey(field, body);
    // The length stands first and mostly takes one byte; for a longer one the record moves back.
    const size_t start = body.size();
    body.push_back(0);
    EncodeRecord(*field.record, record, body);
    const size_t length = body.size() - start - 1;
    char bytes[protozero::max_varint_length];
    const auto count = static_cast<size_t>(protozero::add_varint_to_buffer(bytes, length));
    body[start] = bytes[0];
    if (count > 1) body.insert(start + 1, bytes + 1, count - 1);
}

void AddMember(const FieldInfo& field, int32_t value, std::string& body) {
    if (field.enumeration->name(value).empty()) {
        throw ArgumentError(Format("{0} can't be sent: {1} is no member of its enumeration.", field.name, value));
    }
    AddSigned(field, value, body);
}

template <class T, class Add>
void ForEach(const FieldInfo& field, const void* record, const Add& add) {
    for (const T& value : field.In<std::vector<T>>(record)) add(value);
}

void EncodeList(const FieldInfo& field, const void* record, std::string& body) {
    switch (field.kind) {
        case FieldKind::UInt32:
            return ForEach<uint32_t>(field, record, [&](uint32_t value) {
                AddKey(field, body);
                AddVarint(body, value);
            });
        case FieldKind::Int32:
            return ForEach<int32_t>(field, record, [&](int32_t value) { AddSigned(field, value, body); });
        case FieldKind::UInt64:
            return ForEach<uint64_t>(field, record, [&](uint64_t value) {
                AddKey(field, body);
                AddVarint(body, value);
            });
        case FieldKind::String:
            return ForEach<std::string>(field, record, [&](const std::string& text) { AddText(field, text, body); });
        case FieldKind::Enum:
        case FieldKind::Record: {
            size_t count = 0;
            const auto* element = static_cast<const char*>(field.elements->first(&field.In<char>(record), count));
            const bool is_record = field.kind == FieldKind::Record;
            const size_t size = is_record ? field.record->size : sizeof(int32_t);
            for (; count > 0; --count, element += size) {
                is_record ? AddRecord(field, element, body) : AddMember(field, EnumNumber(element), body);
            }
            return;
        }
        // The generator refuses lists of these.
        case FieldKind::Float:
        case FieldKind::Double:
        case FieldKind::Bool:
            return;
    }
}

void EncodeSingle(const FieldInfo& field, const void* record, std::string& body) {
    switch (field.kind) {
        case FieldKind::UInt32:
            AddKey(field, body);
            AddVarint(body, field.In<uint32_t>(record));
            return;
        case FieldKind::Int32:
            AddSigned(field, EnumNumber(&field.In<char>(record)), body);
            return;
        case FieldKind::UInt64:
            AddKey(field, body);
            AddVarint(body, field.In<uint64_t>(record));
            return;
        case FieldKind::Float:
            AddKey(field, body);
            AddFixed(body, std::bit_cast<uint32_t>(field.In<float>(record)));
            return;
        case FieldKind::Double:
            AddKey(field, body);
            AddFixed(body, std::bit_cast<uint64_t>(field.In<double>(record)));
            return;
        case FieldKind::Bool:
            AddKey(field, body);
            AddVarint(body, field.In<bool>(record));
            return;
        case FieldKind::String:
            if (field.presence == FieldPresence::Optional) {
                AddText(field, field.In<std::string>(record), body);
            } else if (const auto& text = field.In<std::optional<std::string>>(record)) {
                AddText(field, *text, body);
            }
            return;
        case FieldKind::Enum:
            AddMember(field, EnumNumber(&field.In<char>(record)), body);
            return;
        case FieldKind::Record: {
            size_t count = 0;
            const void* held = field.elements->first(&field.In<char>(record), count);
            if (count) AddRecord(field, held, body);
            return;
        }
    }
}

}  // namespace

void EncodeRecord(const RecordInfo& info, const void* record, std::string& body) {
    for (const FieldInfo& field : info.fields) {
        if (field.presence == FieldPresence::Repeated) {
            EncodeList(field, record, body);
        } else if (field.presence == FieldPresence::Required || !field.IsDefault(record)) {
            EncodeSingle(field, record, body);
        }
    }
    body += *reinterpret_cast<const std::string*>(static_cast<const char*>(record) + info.unknown_fields);
}

}  // namespace hc
