// How the names of the schema read in C++.
#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <string_view>

namespace hc::schema {

std::string Replaced(std::string text, std::string_view from, std::string_view to);

// A name that C++ keeps for itself gets a trailing underscore.
std::string Identifier(const std::string& name);

std::string Namespace(const google::protobuf::FileDescriptor& file);

// The generated files' paths from the top of the project.
std::string HeaderPath(const google::protobuf::FileDescriptor& file);
std::string SourcePath(const google::protobuf::FileDescriptor& file);

}  // namespace hc::schema
