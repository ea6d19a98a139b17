// Converts names from the schema to C++.
#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <string_view>

namespace hc::schema {

std::string Replaced(std::string text, std::string_view from, std::string_view to);

// Appends an underscore to a name that is a keyword in C++.
std::string Identifier(const std::string& name);

std::string Namespace(const google::protobuf::FileDescriptor& file);

// Return the paths of the generated files, as an #include needs them.
std::string HeaderPath(const google::protobuf::FileDescriptor& file);
std::string SourcePath(const google::protobuf::FileDescriptor& file);

}  // namespace hc::schema
