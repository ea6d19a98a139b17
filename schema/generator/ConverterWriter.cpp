#include "schema/generator/ConverterWriter.h"

#include <set>
#include <sstream>
#include <stdexcept>

#include "schema/generator/Names.h"

namespace hc::schema {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;

constexpr std::string_view CORE = ".core";

bool IsCore(const FileDescriptor& file) {
    return file.package().ends_with(CORE);
}

// Returns the name of the package around the file's own package: "msg" for a file of zarn.proto.msg.core.
std::string OriginPackage(const FileDescriptor& file) {
    const std::string package = file.package().substr(0, file.package().size() - CORE.size());
    return package.substr(package.rfind('.') + 1);
}

// Calls `visit` once for each of the engine's packages, with the package's first file and a list of all its files.
template <class Visit>
void ForEachPackage(const Files& files, const Visit& visit) {
    std::set<std::string> packages;
    for (const FileDescriptor* file : files) {
        if (!IsCore(*file) || !packages.insert(file->package()).second) continue;
        Files same;
        for (const FileDescriptor* other : files) {
            if (other->package() == file->package()) same.push_back(other);
        }
        visit(*file, same);
    }
}

template <class Visit>
void ForEachRecord(const Files& files, const Visit& visit) {
    for (const FileDescriptor* file : files) {
        for (int i = 0; i < file->message_type_count(); ++i) visit(*file->message_type(i));
    }
}

template <class Visit>
void ForEachEnum(const Files& files, const Visit& visit) {
    for (const FileDescriptor* file : files) {
        for (int i = 0; i < file->enum_type_count(); ++i) visit(*file->enum_type(i));
    }
}

const Descriptor* OriginOf(const Descriptor& core) {
    const std::string& package = core.file()->package();
    return core.file()->pool()->FindMessageTypeByName(package.substr(0, package.size() - CORE.size()) + "." +
                                                      core.name());
}

// Lists the fields of `from` that `to` lacks and doesn't reserve.
void ListLost(std::ostream& lost, const Descriptor& from, const Descriptor& to) {
    for (int i = 0; i < from.field_count(); ++i) {
        const std::string& name = from.field(i)->name();
        if (to.FindFieldByName(name) || to.IsReservedName(name)) continue;
        lost << "\n  " << from.file()->name() << ": " << from.name() << "." << name << " has no counterpart in "
             << to.file()->name() << ". Add it there, or, if it isn't needed: reserved \"" << name << "\";";
    }
}

void CheckTwins(const Files& files) {
    std::ostringstream lost;
    ForEachPackage(files, [&](const FileDescriptor&, const Files& same) {
        ForEachRecord(same, [&](const Descriptor& core) {
            const Descriptor* const origin = OriginOf(core);
            if (!origin)
                throw std::runtime_error(core.full_name() + " has no message with the same name to copy from.");
            ListLost(lost, core, *origin);
            ListLost(lost, *origin, core);
        });
    });
    if (!lost.str().empty()) throw std::runtime_error("The two sides of the schema differ:" + lost.str());
}

void WriteDeclarations(std::ostream& out, const FileDescriptor& file, const Files& files) {
    const auto declare_all = [&] {
        ForEachEnum(files, [&](const EnumDescriptor& type) { out << "enum class " << type.name() << " : int32_t;\n"; });
        ForEachRecord(files, [&](const Descriptor& type) { out << "struct " << type.name() << ";\n"; });
    };
    const std::string core = Namespace(file);
    const std::string origin = core.substr(0, core.rfind("::"));
    out << "namespace " << origin << " {\n";
    declare_all();
    out << "}  // namespace " << origin << "\n\nnamespace " << core << " {\n";
    declare_all();
    out << "}  // namespace " << core << "\n\nnamespace " << core << "::conv {\n\nclass Converter {\npublic:\n";
    const auto declare = [&](const std::string& name, const std::string& end) {
        const std::string twin = OriginPackage(file) + "::" + name;
        out << "    static " << name << " ToCore(" << (end.empty() ? twin : "const " + twin + "&") << " from);\n"
            << "    static " << twin << " ToOrigin(" << (end.empty() ? name : "const " + name + "&") << " from);\n";
    };
    ForEachEnum(files, [&](const EnumDescriptor& type) { declare(type.name(), ""); });
    ForEachRecord(files, [&](const Descriptor& type) { declare(type.name(), "&"); });
    out << "\nprivate:\n";
    ForEachRecord(files, [&](const Descriptor& type) {
        const std::string twin = OriginPackage(file) + "::" + type.name();
        out << "    static void Fill(" << type.name() << "& to, const " << twin << "& from);\n"
            << "    static void Fill(" << twin << "& to, const " << type.name() << "& from);\n";
    });
    out << "};\n\n}  // namespace " << core << "::conv\n\n";
}

void WriteField(std::ostream& out, const FieldDescriptor& field, const std::string& function) {
    const std::string name = Identifier(field.name());
    const bool twins = field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
    if (field.is_map()) {
        out << "    to." << name << " = hc::" << (function == "ToCore" ? "ToMap" : "ToList") << "(from." << name
            << ");\n";
    } else if (twins && field.is_repeated()) {
        // The generated code creates the list at its full length, because adding elements one by one is slower to
        // compile.
        out << "    to." << name << " = decltype(to." << name << ")(from." << name << ".size());\n"
            << "    for (size_t i = 0; i < from." << name << ".size(); ++i) Fill(to." << name << "[i], from." << name
            << "[i]);\n";
    } else if (twins) {
        out << "    if (from." << name << ") Fill(to." << name << ".emplace(), *from." << name << ");\n";
    } else if (field.cpp_type() == FieldDescriptor::CPPTYPE_ENUM) {
        out << "    to." << name << " = " << function << "(from." << name << ");\n";
    } else {
        out << "    to." << name << " = from." << name << ";\n";
    }
}

void WriteRecord(std::ostream& out, const Descriptor& core, const std::string& to, const std::string& from,
                 const std::string& function) {
    out << to << " Converter::" << function << "(const " << from << "& from) {\n    " << to
        << " to;\n    Fill(to, from);\n    return to;\n}\n\nvoid Converter::Fill(" << to << "& to, const " << from
        << "& from) {\n";
    for (int i = 0; i < core.field_count(); ++i) {
        // A field that only one side has keeps its default.
        if (OriginOf(core)->FindFieldByName(core.field(i)->name())) WriteField(out, *core.field(i), function);
    }
    out << "}\n\n";
}

void WriteFunctions(std::ostream& out, const FileDescriptor& file, const Files& files) {
    out << "namespace " << Namespace(file) << "::conv {\n\n";
    ForEachEnum(files, [&](const EnumDescriptor& type) {
        const std::string twin = OriginPackage(file) + "::" + type.name();
        out << type.name() << " Converter::ToCore(" << twin << " from) { return static_cast<" << type.name()
            << ">(from); }\n"
            << twin << " Converter::ToOrigin(" << type.name() << " from) { return static_cast<" << twin
            << ">(from); }\n\n";
    });
    ForEachRecord(files, [&](const Descriptor& core) {
        const std::string twin = OriginPackage(file) + "::" + core.name();
        WriteRecord(out, core, core.name(), twin, "ToCore");
        WriteRecord(out, core, twin, core.name(), "ToOrigin");
    });
    out << "}  // namespace " << Namespace(file) << "::conv\n\n";
}

}  // namespace

std::string WriteConverterHeader(const Files& files) {
    std::ostringstream out;
    out << "// Copies between the match engine's own records and the messages of the same names, field by field.\n"
           "// Enumerations cross by number, also where the other side doesn't name it. Written by the schema "
           "generator.\n"
           "#pragma once\n\n#include <cstdint>\n\n";
    ForEachPackage(files, [&](const FileDescriptor& file, const Files& same) { WriteDeclarations(out, file, same); });
    return out.str();
}

std::string WriteConverterSource(const Files& files) {
    CheckTwins(files);
    std::ostringstream out;
    out << "// Written by the schema generator.\n#include \"schema/Converter.h\"\n\n#include \"schema/KeyValues.h\"\n";
    std::set<std::string> headers;
    ForEachPackage(files, [&](const FileDescriptor&, const Files& same) {
        ForEachRecord(same, [&](const Descriptor& core) {
            headers.insert(HeaderPath(*core.file()));
            headers.insert(HeaderPath(*OriginOf(core)->file()));
        });
    });
    for (const std::string& header : headers) out << "#include \"" << header << "\"\n";
    out << "\n";
    ForEachPackage(files, [&](const FileDescriptor& file, const Files& same) { WriteFunctions(out, file, same); });
    return out.str();
}

}  // namespace hc::schema
