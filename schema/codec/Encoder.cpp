#include "base/Errors.h"
#include "base/Format.h"
#include "schema/codec/BodyWriter.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"

namespace hc {
namespace {

void WriteRecord(const RecordInfo& info, const void* record, BodyWriter& body);

// Sign-extends a number to 64 bits, as the wire format demands for negative numbers.
uint64_t SignExtended(int32_t value) {
    return static_cast<uint64_t>(static_cast<int64_t>(value));
}

void WriteEnumValue(const FieldInfo& field, int32_t value, BodyWriter& body) {
    if (field.enumeration->name(value).empty()) {
        throw ArgumentError(Format("{0} can't be sent: {1} isn't a value of its enumeration.", field.name, value));
    }
    body.Varint(field.key, SignExtended(value));
}

// Writes a nested record, a list of records, or a list of enumeration values.
void WriteElements(const FieldInfo& field, const void* record, BodyWriter& body) {
    size_t count = 0;
    const auto* element = static_cast<const char*>(field.elements->first(&field.In<char>(record), count));
    if (!field.record) {
        for (; count > 0; --count, element += sizeof(int32_t)) WriteEnumValue(field, EnumNumber(element), body);
        return;
    }
    for (; count > 0; --count, element += field.record->size) {
        const size_t begin = body.Begin(field.key);
        WriteRecord(*field.record, element, body);
        body.End(begin);
    }
}

void WriteList(const FieldInfo& field, const void* record, BodyWriter& body) {
    switch (field.kind) {
        case FieldKind::UInt32:
            for (const uint32_t value : field.In<std::vector<uint32_t>>(record)) body.Varint(field.key, value);
            return;
        case FieldKind::Int32:
            for (const int32_t value : field.In<std::vector<int32_t>>(record))
                body.Varint(field.key, SignExtended(value));
            return;
        case FieldKind::UInt64:
            for (const uint64_t value : field.In<std::vector<uint64_t>>(record)) body.Varint(field.key, value);
            return;
        case FieldKind::String:
            for (const std::string& text : field.In<std::vector<std::string>>(record)) body.Text(field.key, text);
            return;
        case FieldKind::Enum:
        case FieldKind::Record:
            WriteElements(field, record, body);
            return;
        // The generator allows no lists of these types.
        case FieldKind::Float:
        case FieldKind::Double:
        case FieldKind::Bool:
            return;
    }
}

void WriteSingle(const FieldInfo& field, const void* record, BodyWriter& body) {
    switch (field.kind) {
        case FieldKind::UInt32:
            body.Varint(field.key, field.In<uint32_t>(record));
            return;
        case FieldKind::Int32:
            body.Varint(field.key, SignExtended(EnumNumber(&field.In<char>(record))));
            return;
        case FieldKind::UInt64:
            body.Varint(field.key, field.In<uint64_t>(record));
            return;
        case FieldKind::Float:
            body.Fixed(field.key, field.In<float>(record));
            return;
        case FieldKind::Double:
            body.Fixed(field.key, field.In<double>(record));
            return;
        case FieldKind::Bool:
            body.Varint(field.key, field.In<bool>(record));
            return;
        case FieldKind::Enum:
            WriteEnumValue(field, EnumNumber(&field.In<char>(record)), body);
            return;
        case FieldKind::Record:
            WriteElements(field, record, body);
            return;
        case FieldKind::String:
            if (field.presence == FieldPresence::Optional) {
                body.Text(field.key, field.In<std::string>(record));
            } else if (const auto& text = field.In<std::optional<std::string>>(record)) {
                body.Text(field.key, *text);
            }
            return;
    }
}

void WriteRecord(const RecordInfo& info, const void* record, BodyWriter& body) {
    for (const FieldInfo& field : info.fields) {
        if (field.presence == FieldPresence::Repeated) {
            WriteList(field, record, body);
        } else if (field.presence == FieldPresence::Required || !field.IsDefault(record)) {
            WriteSingle(field, record, body);
        }
    }
    body.Bytes(info.UnknownFields(record));
}

}  // namespace

void EncodeRecord(const RecordInfo& info, const void* record, std::string& body) {
    BodyWriter writer(body);
    WriteRecord(info, record, writer);
    writer.Finish();
}

}  // namespace hc
