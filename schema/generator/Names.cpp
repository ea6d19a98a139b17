#include "schema/generator/Names.h"

#include <set>

namespace hc::schema {

using google::protobuf::FileDescriptor;

std::string Replaced(std::string text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size())) {
        text.replace(at, from.size(), to);
    }
    return text;
}

std::string Identifier(const std::string& name) {
    static const std::set<std::string_view> keywords = {
        "and",      "auto",      "bool",     "break",  "case",     "catch",    "char",     "class",  "const",
        "continue", "default",   "delete",   "do",     "double",   "else",     "enum",     "export", "extern",
        "false",    "float",     "for",      "friend", "goto",     "if",       "inline",   "int",    "long",
        "mutable",  "namespace", "new",      "not",    "or",       "operator", "private",  "public", "return",
        "short",    "signed",    "sizeof",   "static", "struct",   "switch",   "template", "this",   "throw",
        "true",     "try",       "typename", "union",  "unsigned", "using",    "virtual",  "void",   "while"};
    return keywords.contains(name) ? name + "_" : name;
}

std::string Namespace(const FileDescriptor& file) {
    return Replaced(file.package(), ".", "::");
}

static std::string WithoutExtension(const std::string& path) {
    return path.substr(0, path.rfind('.'));
}

std::string HeaderPath(const FileDescriptor& file) {
    return WithoutExtension(file.name()) + ".h";
}
std::string SourcePath(const FileDescriptor& file) {
    return WithoutExtension(file.name()) + ".cpp";
}

}  // namespace hc::schema
