#include "schema/codec/Print.h"

#include <algorithm>
#include <array>

#include "base/Format.h"
#include "base/Text.h"
#include "schema/codec/RecordInfo.h"

namespace hc {
namespace {

void PrintFields(const RecordInfo& info, const void* record, const std::string& indent, std::string& out);

bool IsSecret(std::string_view field) {
    const std::string name = ToLower(field);
    constexpr std::array<std::string_view, 4> endings = {"password", "token", "key", "session"};
    return name == "session_id" || std::ranges::any_of(endings, [&](auto ending) { return name.ends_with(ending); });
}

std::string Quoted(std::string_view text) {
    std::string quoted = "\"";
    for (const char c : text) {
        if (c == '"' || c == '\\') quoted += '\\';
        // Escapes control characters, which would disturb a terminal, but not the bytes of UTF-8 letters.
        if (static_cast<unsigned char>(c) < 0x20 || c == 0x7F) {
            quoted += Format("\\x{0:X2}", static_cast<unsigned char>(c));
        } else {
            quoted += c;
        }
    }
    return quoted + "\"";
}

std::string EnumValueText(const FieldInfo& field, int32_t value) {
    const std::string_view name = field.enumeration ? field.enumeration->name(value) : "";
    return name.empty() ? Format("{0}", value) : Format("{0} ({1})", name, value);
}

// Prints a single field, or one value of a list; `value` points to it.
void PrintValue(const FieldInfo& field, const void* value, const std::string& indent, std::string& out) {
    out += indent;
    out += field.name;
    if (field.kind == FieldKind::Record) {
        out += " {\n";
        PrintFields(*field.record, value, indent + "    ", out);
        out += indent + "}\n";
        return;
    }
    std::string text;
    switch (field.kind) {
        case FieldKind::UInt32:
            text = Format("{0}", *static_cast<const uint32_t*>(value));
            break;
        case FieldKind::UInt64:
            text = Format("{0}", *static_cast<const uint64_t*>(value));
            break;
        case FieldKind::Float:
            text = Format("{0}", *static_cast<const float*>(value));
            break;
        case FieldKind::Double:
            text = Format("{0}", *static_cast<const double*>(value));
            break;
        case FieldKind::Bool:
            text = *static_cast<const bool*>(value) ? "true" : "false";
            break;
        case FieldKind::String:
            text = Quoted(*static_cast<const std::string*>(value));
            break;
        default:
            text = EnumValueText(field, EnumNumber(value));
    }
    out += ": " + (IsSecret(field.name) ? "..." : text) + "\n";
}

template <class T>
void PrintList(const FieldInfo& field, const void* record, const std::string& indent, std::string& out) {
    for (const T& value : field.In<std::vector<T>>(record)) PrintValue(field, &value, indent, out);
}

void PrintField(const FieldInfo& field, const void* record, const std::string& indent, std::string& out) {
    const void* member = &field.In<char>(record);
    if (field.elements) {
        size_t count = 0;
        const auto* element = static_cast<const char*>(field.elements->first(member, count));
        const size_t size = field.record ? field.record->size : sizeof(int32_t);
        for (; count > 0; --count, element += size) PrintValue(field, element, indent, out);
    } else if (field.presence == FieldPresence::Repeated) {
        switch (field.kind) {
            case FieldKind::UInt32:
                return PrintList<uint32_t>(field, record, indent, out);
            case FieldKind::Int32:
                return PrintList<int32_t>(field, record, indent, out);
            case FieldKind::UInt64:
                return PrintList<uint64_t>(field, record, indent, out);
            default:
                return PrintList<std::string>(field, record, indent, out);
        }
    } else if (field.presence == FieldPresence::Required && field.kind == FieldKind::String) {
        if (const auto& text = field.In<std::optional<std::string>>(record)) PrintValue(field, &*text, indent, out);
    } else if (field.presence == FieldPresence::Required || !field.IsDefault(record)) {
        PrintValue(field, member, indent, out);
    }
}

void PrintFields(const RecordInfo& info, const void* record, const std::string& indent, std::string& out) {
    for (const FieldInfo& field : info.fields) PrintField(field, record, indent, out);
    const std::string& unknown = info.UnknownFields(record);
    if (!unknown.empty()) out += indent + Format("({0} bytes of unknown fields)\n", unknown.size());
}

}  // namespace

std::string PrintRecord(const RecordInfo& info, const void* record) {
    std::string out;
    PrintFields(info, record, "", out);
    return out;
}

}  // namespace hc
