/*
 * Walks the protobuf descriptors of a .proto file and prints C++ text into string streams.
 * WriteHeader and WriteSource share the helpers for names and types, so that a table in the source
 * refers to the same members and types that the header declares. Sorted puts the outermost
 * messages into an order that C++ can compile, and WriteStruct and ForEachMessage then descend
 * into the nested ones. No state is kept between calls. An unsupported field ends the work with an
 * exception from the type helpers. The two list functions refer to the Description members that
 * the other two declare and define.
 */
#include "schema/generator/RecordWriter.h"

#include <google/protobuf/descriptor.pb.h>

#include <algorithm>
#include <sstream>
#include <stdexcept>
#include <string_view>

#include "schema/generator/Names.h"

namespace hc::schema {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::EnumValueDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;
using google::protobuf::SourceLocation;

// Returns whether the file has records that need a description for the codec. The match engine's own records don't,
// because they are never sent or stored.
bool IsDescribed(const FileDescriptor& file) {
    // The header's declaration of Description and the source's definition both depend on this
    // answer, so they agree. A package "a.core" is left out, but plain "core" isn't, because the
    // dot belongs to the suffix.
    return file.message_type_count() > 0 && !file.package().ends_with(".core");
}

// Returns the name without the package; for a nested type, with the outer type's name.
std::string ShortName(const Descriptor& type) {
    // With the package "a.b", "a.b.Outer.Inner" becomes "Outer.Inner": three characters for the
    // package and one for the dot behind it. The file must therefore have a package.
    return type.full_name().substr(type.file()->package().size() + 1);
}

// Returns the full C++ name of a message or enumeration, beginning at the global namespace.
template <class Type>
std::string TypeName(const Type& type) {
    // "a.b.Type" becomes "::a::b::Type". The leading colons keep the name valid inside a namespace
    // that has an inner one called "a".
    return "::" + Replaced(type.full_name(), ".", "::");
}

// Returns the C++ name of a type for use in `file`: a short one if both are in the same namespace.
template <class Type>
std::string TypeNameIn(const FileDescriptor& file, const Type& type) {
    // Compares packages instead of files, because two files with the same package write into the
    // same namespace.
    if (type.file()->package() != file.package()) return TypeName(type);
    return Replaced(type.full_name().substr(file.package().size() + 1), ".", "::");
}

// Also true for a map, which protobuf represents as a repeated field of entry messages.
bool IsMessage(const FieldDescriptor& field) {
    return field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
}
bool IsEnum(const FieldDescriptor& field) {
    return field.cpp_type() == FieldDescriptor::CPPTYPE_ENUM;
}

// Ignores whether the field is repeated, so a list gets the type of its elements. The switch is on
// the schema's type, not on the C++ type: sint32 is refused although protobuf, too, holds it as a
// 32-bit integer.
std::string ValueType(const FieldDescriptor& field) {
    switch (field.type()) {
        case FieldDescriptor::TYPE_UINT32:
            return "uint32_t";
        case FieldDescriptor::TYPE_INT32:
            return "int32_t";
        case FieldDescriptor::TYPE_UINT64:
            return "uint64_t";
        case FieldDescriptor::TYPE_FLOAT:
            return "float";
        case FieldDescriptor::TYPE_DOUBLE:
            return "double";
        case FieldDescriptor::TYPE_BOOL:
            return "bool";
        case FieldDescriptor::TYPE_STRING:
            return "std::string";
        case FieldDescriptor::TYPE_ENUM:
            return TypeNameIn(*field.file(), *field.enum_type());
        case FieldDescriptor::TYPE_MESSAGE:
            return TypeNameIn(*field.file(), *field.message_type());
        default:
            throw std::runtime_error(field.full_name() + ": the wire schema has no type " + field.type_name());
    }
}

std::string MemberType(const FieldDescriptor& field) {
    // Must come before the test for repeated fields, which a map would pass as well. It would
    // become a vector of its entry type, for which WriteStruct writes no struct. A map from string
    // to int32 gives "hc::OrderedMap<std::string, int32_t>".
    if (field.is_map()) {
        return "hc::OrderedMap<" + ValueType(*field.message_type()->map_key()) + ", " +
               ValueType(*field.message_type()->map_value()) + ">";
    }
    if (field.is_repeated()) {
        const std::string type = ValueType(field);
        // The codec doesn't support lists of these types.
        if (type == "bool" || type == "float" || type == "double") {
            throw std::runtime_error(field.full_name() + ": the wire schema has no list of " + type);
        }
        return "std::vector<" + type + ">";
    }
    // Only nullopt can mean that a message is absent. A required string needs nullopt, too, because an empty string
    // counts as present.
    if (IsMessage(field) || (field.is_required() && ValueType(field) == "std::string")) {
        return "std::optional<" + ValueType(field) + ">";
    }
    // What is left has no state for "absent" in its type: an optional string becomes a plain
    // std::string, and an int32 a plain int32_t.
    return ValueType(field);
}

// Returns the text that follows the member's name directly, hence the space before each equals
// sign. Braces make an optional nullopt and a container empty.
std::string Initializer(const FieldDescriptor& field) {
    if (field.is_repeated() || IsMessage(field) || ValueType(field) == "std::string") return "{}";
    if (IsEnum(field)) {
        // Braces give the enumeration the value 0, whether or not a member has that number.
        // WriteDescription writes 0 as the default number for the same case, so the two must
        // change together.
        if (!field.has_default_value()) return "{}";
        return " = " + ValueType(field) + "::" + Identifier(field.default_value_enum()->name());
    }
    if (field.has_default_value()) throw std::runtime_error(field.full_name() + ": only enumerations have a default");
    return ValueType(field) == "bool" ? " = false" : " = 0";
}

// Returns the source location of an item, which contains the comments before and after the item.
template <class Item>
SourceLocation Comments(const Item& item) {
    // The result of GetSourceLocation isn't needed: if it finds nothing, the location stays empty,
    // and the item simply has no comments.
    SourceLocation location;
    item.GetSourceLocation(&location);
    return location;
}

template <class Item>
std::string CommentAbove(const Item& item, const std::string& indent) {
    // Protobuf removes the slashes but keeps the space behind them, so adding "//" restores the
    // line. " One.\n Two.\n" gives two comment lines, and the last line break adds no empty third
    // one.
    std::istringstream lines(Comments(item).leading_comments);
    std::string text, line;
    while (std::getline(lines, line)) text += indent + "//" + line + "\n";
    return text;
}

template <class Item>
std::string CommentBehind(const Item& item) {
    // The text goes behind code on the same line, so it must not contain a line break: whatever
    // followed would be read as code. " one\n two\n" becomes "  // one two", since each line still
    // begins with its space.
    std::string text = Comments(item).trailing_comments;
    while (text.ends_with('\n')) text.pop_back();
    return text.empty() ? "" : "  //" + Replaced(text, "\n", "");
}

void WriteEnum(std::ostream& out, const EnumDescriptor& type, const std::string& indent) {
    out << CommentAbove(type, indent) << indent << "enum class " << type.name() << " : int32_t {\n";
    for (int i = 0; i < type.value_count(); ++i) {
        const EnumValueDescriptor& member = *type.value(i);
        out << CommentAbove(member, indent + "    ") << indent << "    " << Identifier(member.name()) << " = "
            << member.number() << "," << CommentBehind(member) << "\n";
    }
    out << indent << "};\n";
    // Inside a struct, "friend" makes EnumTable a function of the surrounding namespace, which is
    // found through its argument's type. Without it, the line would declare a member function, and
    // the definition from WriteEnumNames wouldn't match.
    out << indent << (type.containing_type() ? "friend " : "") << "hc::EnumTableView<" << type.name() << "> EnumTable("
        << type.name() << ");\n\n";
}

// Writes enumerations and nested structs before the fields, which may use them. Nested structs
// keep the order of the schema, so one that a sibling holds must stand before that sibling.
void WriteStruct(std::ostream& out, const Descriptor& type, const std::string& indent) {
    const std::string inner = indent + "    ";
    out << CommentAbove(type, indent) << indent << "struct " << type.name() << " {\n";
    for (int i = 0; i < type.enum_type_count(); ++i) WriteEnum(out, *type.enum_type(i), inner);
    for (int i = 0; i < type.nested_type_count(); ++i) {
        // The entry type of a map has no struct, because MemberType expresses the whole map as an
        // OrderedMap.
        if (!type.nested_type(i)->options().map_entry()) WriteStruct(out, *type.nested_type(i), inner);
    }
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor& field = *type.field(i);
        out << CommentAbove(field, inner) << inner << MemberType(field) << " " << Identifier(field.name())
            << Initializer(field) << ";" << CommentBehind(field) << "\n";
    }
    // Description is only declared here. A static member may have an incomplete type at this
    // point, so the forward declaration of RecordInfo in the header is enough.
    if (IsDescribed(*type.file())) {
        out << inner << "std::string unknown_fields{};\n" << inner << "static const hc::RecordInfo Description;\n";
    }
    out << indent << "};\n\n";
}

// Appends the outermost message around `type` to `sorted`. The types of its fields come first, because C++ needs their
// definitions.
void Collect(const Descriptor& type, std::vector<const Descriptor*>& sorted) {
    // A nested struct is defined inside its outermost one, so only outermost messages can be put
    // in order. If A has a field of type B.C, the whole of B has to precede A.
    const Descriptor* outermost = &type;
    while (outermost->containing_type()) outermost = outermost->containing_type();
    if (std::find(sorted.begin(), sorted.end(), outermost) != sorted.end()) return;
    const auto collect_fields = [&](const Descriptor& holder) {
        for (int i = 0; i < holder.field_count(); ++i) {
            const Descriptor* held = holder.field(i)->message_type();
            // Numbers, texts and enumerations have no message type. Types from other files are
            // already defined by the #include lines.
            if (!held || held->file() != type.file()) continue;
            while (held->containing_type()) held = held->containing_type();
            // A message enters `sorted` only after its fields, so following a reference back to
            // itself would never end. For the same reason, two outermost messages must not hold
            // each other.
            if (held != outermost) Collect(*held, sorted);
        }
    };
    collect_fields(*outermost);
    // Map entries are among these nested types. A map field itself only leads back to the
    // outermost message, so it is the entry's value field that brings the value's type to the
    // front.
    for (int i = 0; i < outermost->nested_type_count(); ++i) collect_fields(*outermost->nested_type(i));
    sorted.push_back(outermost);
}

// Keeps the order of the schema except where a dependency moves forward: if A holds B, the
// messages A, B, C come out as B, A, C.
std::vector<const Descriptor*> Sorted(const FileDescriptor& file) {
    std::vector<const Descriptor*> sorted;
    for (int i = 0; i < file.message_type_count(); ++i) Collect(*file.message_type(i), sorted);
    return sorted;
}

// Visits the nested messages at every depth before `type` itself, and leaves out map entries.
template <class Visit>
void ForEachMessage(const Descriptor& type, const Visit& visit) {
    for (int i = 0; i < type.nested_type_count(); ++i) {
        if (!type.nested_type(i)->options().map_entry()) ForEachMessage(*type.nested_type(i), visit);
    }
    visit(type);
}

// Searches the text of the member types, so "std::string" is also found within
// "std::vector<std::string>". As MemberType runs for every field, an unsupported one already
// throws here, while WriteHeader is still choosing its #include lines.
bool HasMember(const FileDescriptor& file, std::string_view text) {
    bool found = false;
    for (const Descriptor* message : Sorted(file)) {
        ForEachMessage(*message, [&](const Descriptor& type) {
            for (int i = 0; i < type.field_count(); ++i) {
                found |= MemberType(*type.field(i)).find(text) != std::string::npos;
            }
        });
    }
    return found;
}

bool HasEnum(const FileDescriptor& file) {
    bool found = file.enum_type_count() > 0;
    for (int i = 0; i < file.message_type_count(); ++i) found |= file.message_type(i)->enum_type_count() > 0;
    return found;
}

void WriteEnumNames(std::ostream& out, const EnumDescriptor& type) {
    const std::string name = TypeNameIn(*type.file(), type);
    // The array is static so that it outlives the call that returns it as a view.
    out << "hc::EnumTableView<" << name << "> EnumTable(" << name << ") {\n"
        << "    static constexpr hc::EnumEntry<" << name << "> entries[] = {\n";
    for (int i = 0; i < type.value_count(); ++i) {
        const std::string& member = type.value(i)->name();
        // The text keeps the name from the schema even if the C++ member needs an underscore: a
        // member "default" gives {Mode::default_, "default"}.
        out << "        {" << name << "::" << Identifier(member) << ", \"" << member << "\"},\n";
    }
    out << "    };\n    return entries;\n}\n\n";
}

// Doesn't refuse unsupported types, which would come out as "Record". WriteAll calls WriteHeader
// first, and MemberType throws for them there.
std::string KindName(const FieldDescriptor& field) {
    switch (field.type()) {
        case FieldDescriptor::TYPE_UINT32:
            return "UInt32";
        case FieldDescriptor::TYPE_INT32:
            return "Int32";
        case FieldDescriptor::TYPE_UINT64:
            return "UInt64";
        case FieldDescriptor::TYPE_FLOAT:
            return "Float";
        case FieldDescriptor::TYPE_DOUBLE:
            return "Double";
        case FieldDescriptor::TYPE_BOOL:
            return "Bool";
        case FieldDescriptor::TYPE_STRING:
            return "String";
        case FieldDescriptor::TYPE_ENUM:
            // In configuration records, an enumeration field may hold a number for which the enumeration has no member.
            return field.file()->package().ends_with(".config") ? "Int32" : "Enum";
        default:
            return "Record";
    }
}

// A map is repeated, too, so it counts as "Repeated".
std::string PresenceName(const FieldDescriptor& field) {
    if (field.is_repeated()) return "Repeated";
    return field.is_required() ? "Required" : "Optional";
}

void WriteDescription(std::ostream& out, const Descriptor& type) {
    const std::string name = TypeNameIn(*type.file(), type);
    std::vector<const FieldDescriptor*> fields;
    for (int i = 0; i < type.field_count(); ++i) fields.push_back(type.field(i));
    // Fields are encoded in the order of their numbers.
    std::sort(fields.begin(), fields.end(), [](auto* a, auto* b) { return a->number() < b->number(); });

    // The table is a variable of the namespace, so its name can't contain colons: "Outer::Inner"
    // gives "Outer_Inner_fields".
    const std::string table = Replaced(name, "::", "_") + "_fields";
    // C++ has no arrays of length zero. A message without fields gets no table, and Describe
    // receives "{}" instead.
    if (!fields.empty()) {
        out << "static constexpr hc::FieldInfo " << table << "[] = {\n";
        for (const FieldDescriptor* field : fields) {
            // The struct has its members in the order of the schema and the table has them by
            // number. The offset connects the two, so neither order depends on the other.
            out << "    {\"" << field->name() << "\", " << field->number() << ", hc::FieldKind::" << KindName(*field)
                << ", hc::FieldPresence::" << PresenceName(*field) << ", offsetof(" << name << ", "
                << Identifier(field->name()) << ")";
            // The values are positional: default number, description, enumeration info, element
            // access. A message fills the first with 0 to reach the second. Numbers, booleans and
            // texts end after the offset and leave the rest to FieldInfo.
            if (IsMessage(*field)) {
                out << ", 0, &" << ValueType(*field) << "::Description, nullptr";
            } else if (IsEnum(*field)) {
                out << ", " << (field->has_default_value() ? field->default_value_enum()->number() : 0)
                    << ", nullptr, &hc::enum_info<" << ValueType(*field) << ">";
            }
            // One of the branches above has filled the three positions before this one. A single
            // message needs the access as well, because its member is a std::optional. A list of
            // enumerations ends with ", 0, nullptr, &hc::enum_info<T>,
            // &hc::element_access<std::vector<T>>".
            if (IsMessage(*field) || (IsEnum(*field) && field->is_repeated())) {
                out << ", &hc::element_access<" << MemberType(*field) << ">";
            }
            out << "},\n";
        }
        out << "};\n";
    }
    // With constinit, the compiler rejects a description that would need work at program start, so
    // other static objects can use it during their own initialization.
    out << "constinit const hc::RecordInfo " << name << "::Description = hc::Describe<" << name << ">(\""
        << ShortName(type) << "\", " << (fields.empty() ? "{}" : table) << ");\n\n";
}

std::string Opening(const FileDescriptor& file) {
    return "// Written by the schema generator from " + file.name() + ".\n";
}

}  // namespace

std::string WriteHeader(const FileDescriptor& file) {
    std::ostringstream out;
    out << Opening(file) << "#pragma once\n\n#include <cstdint>\n";
    if (HasMember(file, "std::optional")) out << "#include <optional>\n";
    // A described struct needs <string> even without a text field, for its unknown_fields.
    if (HasMember(file, "std::string") || IsDescribed(file)) out << "#include <string>\n";
    if (HasMember(file, "std::vector")) out << "#include <vector>\n";
    if (HasMember(file, "hc::OrderedMap") || file.dependency_count()) out << "\n";
    if (HasMember(file, "hc::OrderedMap")) out << "#include \"base/OrderedMap.h\"\n";
    for (int i = 0; i < file.dependency_count(); ++i) {
        out << "#include \"" << HeaderPath(*file.dependency(i)) << "\"\n";
    }
    // The header names these types only in a return type and in the declaration of a static
    // member. Forward declarations are enough for that, and spare its users the codec's headers.
    if (HasEnum(file) || IsDescribed(file)) {
        out << "\nnamespace hc {\n";
        if (HasEnum(file)) out << "template <class E>\nclass EnumTableView;\n";
        if (IsDescribed(file)) out << "struct RecordInfo;\n";
        out << "}  // namespace hc\n";
    }
    out << "\nnamespace " << Namespace(file) << " {\n\n";
    // Enumerations come first because the structs below use them as member types.
    for (int i = 0; i < file.enum_type_count(); ++i) WriteEnum(out, *file.enum_type(i), "");
    for (const Descriptor* message : Sorted(file)) WriteStruct(out, *message, "");
    out << "}  // namespace " << Namespace(file) << "\n";
    return out.str();
}

std::string WriteSource(const FileDescriptor& file) {
    std::ostringstream out;
    out << Opening(file) << "#include \"" << HeaderPath(file) << "\"\n\n#include \"base/EnumNames.h\"\n";
    // <cstddef> provides offsetof, which the field tables use.
    if (IsDescribed(file)) out << "#include \"schema/codec/RecordInfo.h\"\n\n#include <cstddef>\n";
    out << "\nnamespace " << Namespace(file) << " {\n\n";
    for (int i = 0; i < file.enum_type_count(); ++i) WriteEnumNames(out, *file.enum_type(i));
    for (const Descriptor* message : Sorted(file)) {
        ForEachMessage(*message, [&](const Descriptor& type) {
            for (int i = 0; i < type.enum_type_count(); ++i) WriteEnumNames(out, *type.enum_type(i));
            if (IsDescribed(file)) WriteDescription(out, type);
        });
    }
    out << "}  // namespace " << Namespace(file) << "\n";
    return out.str();
}

// `list` must be the same name that WriteListSource gets, or the declared function has no
// definition.
std::string WriteListHeader(const std::string& list) {
    return "// Every record of this folder, by its description. Written by the schema generator.\n#pragma once\n\n"
           "#include <span>\n\nnamespace hc {\n\nstruct RecordInfo;\n\nstd::span<const RecordInfo* const> " +
           list + "();\n\n}  // namespace hc\n";
}

// Each message of these files must have a Description, so a file with messages for which
// IsDescribed is false can't be in the list. At least one message is needed, since the array can't
// be empty.
std::string WriteListSource(const std::string& list, const std::vector<const FileDescriptor*>& files) {
    std::ostringstream out;
    out << "// Written by the schema generator.\n";
    for (const FileDescriptor* file : files) out << "#include \"" << HeaderPath(*file) << "\"\n";
    out << "\n#include <span>\n\nnamespace hc {\n\nstd::span<const RecordInfo* const> " << list
        << "() {\n    static constexpr const RecordInfo* records[] = {\n";
    for (const FileDescriptor* file : files) {
        for (int i = 0; i < file->message_type_count(); ++i) {
            // The function is in namespace hc and not in that of the records, hence the full
            // names.
            ForEachMessage(*file->message_type(i),
                           [&](const Descriptor& type) { out << "        &" << TypeName(type) << "::Description,\n"; });
        }
    }
    out << "    };\n    return records;\n}\n\n}  // namespace hc\n";
    return out.str();
}

}  // namespace hc::schema
