// Names for the files that a match leaves behind.
#pragma once

#include <string>
#include <string_view>

namespace hc {

// An id within the name of a file. Ids come from servers, and none of them may lead to another folder.
std::string FileNamePart(std::string_view id);

}  // namespace hc
