// Writes the converter between the match engine's own records and the messages of the same names: every record of a
// package "x.core" has its twin in package "x". Fields with the same name are copied.
#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <vector>

namespace hc::schema {

using Files = std::vector<const google::protobuf::FileDescriptor*>;

std::string WriteConverterHeader(const Files& files);
std::string WriteConverterSource(const Files& files);

}  // namespace hc::schema
