// Writes the C++ side of one .proto file: a light header of plain structs and enumerations, and a source file
// with their name tables and, for everything that travels, the constant descriptions that the codec reads.
#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <vector>

namespace hc::schema {

// Throws std::runtime_error on a construct that the records can't carry.
std::string WriteHeader(const google::protobuf::FileDescriptor& file);
std::string WriteSource(const google::protobuf::FileDescriptor& file);

// A function of that name which lists all records of the files.
std::string WriteListHeader(const std::string& list);
std::string WriteListSource(const std::string& list, const std::vector<const google::protobuf::FileDescriptor*>& files);

}  // namespace hc::schema
