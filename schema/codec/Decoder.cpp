#include <protozero/exception.hpp>
#include <protozero/pbf_reader.hpp>

#include <algorithm>
#include <cstring>
#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "schema/codec/Codec.h"
#include "schema/codec/RecordInfo.h"

namespace hc {
namespace {

// Limits the memory that the records of one body may take, because two bytes on the wire can create a record of
// thousands of bytes. The limit has a fixed part, far more than the largest account needs, and a part for each byte of
// the body, which is enough for the longest match trace.
constexpr size_t kFixedMemoryBudget = 32 << 20;
constexpr size_t kMemoryBudgetPerByte = 16;

void Read(const RecordInfo& info, void* record, protozero::pbf_reader reader, size_t& budget);

int32_t CheckedEnumValue(const FieldInfo& field, int32_t value) {
    if (field.enumeration->name(value).empty()) {
        throw FormatError(Format("{0}: {1} isn't a value of its enumeration.", field.name, value));
    }
    return value;
}

void Store(int32_t value, void* enumeration) {
    std::memcpy(enumeration, &value, sizeof(value));
}

template <class T>
void Append(const FieldInfo& field, void* record, T value) {
    auto& list = field.In<std::vector<T>>(record);
    // Most lists have one number for each player of a match, so 8 elements are enough for them.
    if (list.capacity() == 0) list.reserve(8);
    list.push_back(value);
}

// Reads a packed list of numbers. The encoder never writes packed lists, but other programs may.
void ReadPacked(const FieldInfo& field, void* record, protozero::pbf_reader& reader) {
    const protozero::data_view view = reader.get_view();
    const char* at = view.data();
    const char* const end = at + view.size();
    while (at != end) {
        const uint64_t value = protozero::decode_varint(&at, end);
        switch (field.kind) {
            case FieldKind::UInt32:
                Append<uint32_t>(field, record, static_cast<uint32_t>(value));
                break;
            case FieldKind::Int32:
                Append<int32_t>(field, record, static_cast<int32_t>(value));
                break;
            case FieldKind::UInt64:
                Append<uint64_t>(field, record, value);
                break;
            default:
                Store(CheckedEnumValue(field, static_cast<int32_t>(value)),
                      field.elements->add(&field.In<char>(record)));
        }
    }
}

void ReadElement(const FieldInfo& field, void* record, protozero::pbf_reader& reader, size_t& budget) {
    switch (field.kind) {
        case FieldKind::UInt32:
            Append<uint32_t>(field, record, reader.get_uint32());
            return;
        case FieldKind::Int32:
            Append<int32_t>(field, record, reader.get_int32());
            return;
        case FieldKind::UInt64:
            Append<uint64_t>(field, record, reader.get_uint64());
            return;
        case FieldKind::String:
            field.In<std::vector<std::string>>(record).push_back(reader.get_string());
            return;
        case FieldKind::Enum:
            Store(CheckedEnumValue(field, reader.get_enum()), field.elements->add(&field.In<char>(record)));
            return;
        case FieldKind::Record:
            if (budget < field.record->size) throw FormatError(Format("{0}: too many elements.", field.name));
            budget -= field.record->size;
            Read(*field.record, field.elements->add(&field.In<char>(record)), reader.get_message(), budget);
            return;
        // The generator allows no lists of these types.
        case FieldKind::Float:
        case FieldKind::Double:
        case FieldKind::Bool:
            return;
    }
}

void ReadSingle(const FieldInfo& field, void* record, protozero::pbf_reader& reader, size_t& budget) {
    switch (field.kind) {
        case FieldKind::UInt32:
            field.In<uint32_t>(record) = reader.get_uint32();
            return;
        case FieldKind::Int32:
            Store(reader.get_int32(), &field.In<char>(record));
            return;
        case FieldKind::UInt64:
            field.In<uint64_t>(record) = reader.get_uint64();
            return;
        case FieldKind::Float:
            field.In<float>(record) = reader.get_float();
            return;
        case FieldKind::Double:
            field.In<double>(record) = reader.get_double();
            return;
        case FieldKind::Bool:
            field.In<bool>(record) = reader.get_uint64() != 0;
            return;
        case FieldKind::String:
            if (field.presence == FieldPresence::Required) {
                field.In<std::optional<std::string>>(record) = reader.get_string();
            } else {
                field.In<std::string>(record) = reader.get_string();
            }
            return;
        case FieldKind::Enum:
            Store(CheckedEnumValue(field, reader.get_enum()), &field.In<char>(record));
            return;
        case FieldKind::Record:
            Read(*field.record, field.elements->add(&field.In<char>(record)), reader.get_message(), budget);
            return;
    }
}

// Returns the field with this number, or nullptr. `last` is the index of the field found before. The search begins
// there, because fields mostly arrive in the order of their numbers.
const FieldInfo* FindField(const RecordInfo& info, uint32_t number, size_t& last) {
    for (; last < info.fields.size() && info.fields[last].number <= number; ++last) {
        if (info.fields[last].number == number) return &info.fields[last];
    }
    const auto found = std::ranges::lower_bound(info.fields, number, {}, &FieldInfo::number);
    if (found == info.fields.end() || found->number != number) return nullptr;
    last = static_cast<size_t>(found - info.fields.begin());
    return &*found;
}

void Read(const RecordInfo& info, void* record, protozero::pbf_reader reader, size_t& budget) {
    size_t last = 0;
    const char* start = reader.data().data();
    while (reader.next()) {
        const FieldInfo* field = FindField(info, reader.tag(), last);
        const auto form = static_cast<uint32_t>(reader.wire_type());
        if (!field) {
            reader.skip();
            info.UnknownFields(record).append(start, reader.data().data());
        } else if (form == WireTypeOf(field->kind)) {
            field->presence == FieldPresence::Repeated ? ReadElement(*field, record, reader, budget)
                                                       : ReadSingle(*field, record, reader, budget);
        } else if (form == WIRE_LENGTH && field->presence == FieldPresence::Repeated) {
            ReadPacked(*field, record, reader);
        } else {
            throw FormatError(Format("{0}.{1} has a wire type that doesn't fit the field.", info.name, field->name));
        }
        start = reader.data().data();
    }
}

}  // namespace

void DecodeRecord(const RecordInfo& info, void* record, std::string_view body) {
    size_t budget = kFixedMemoryBudget + kMemoryBudgetPerByte * body.size();
    try {
        Read(info, record, protozero::pbf_reader(body.data(), body.size()), budget);
    } catch (const protozero::exception& e) {
        throw FormatError(Format("{0}: The body is damaged ({1}).", info.name, e.what()));
    }
}

}  // namespace hc
