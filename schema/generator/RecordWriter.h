// Generates C++ from one .proto file: a light header with plain structs and enumerations, and a source file with name
// tables for the enumerations. For records that are sent or stored, the source file also has the descriptions that the
// codec needs.
#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <vector>

namespace hc::schema {

// Return the generated header and source. Throw std::runtime_error if the file contains something that the generator
// doesn't support.
std::string WriteHeader(const google::protobuf::FileDescriptor& file);
std::string WriteSource(const google::protobuf::FileDescriptor& file);

// Return the header and the source of a function that returns the descriptions of all records in the files. `list` is
// the function's name.
std::string WriteListHeader(const std::string& list);
std::string WriteListSource(const std::string& list, const std::vector<const google::protobuf::FileDescriptor*>& files);

}  // namespace hc::schema
