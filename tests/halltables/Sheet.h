// Returns the text of a table file. Each line is a row, with ";" between its cells.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "base/Text.h"

namespace hc {

inline std::string Sheet(std::initializer_list<std::string_view> lines) {
    std::string text;
    for (const std::string_view line : lines) text += ReplaceAll(line, ";", "\t") + "\r\n";
    return text;
}

}  // namespace hc
