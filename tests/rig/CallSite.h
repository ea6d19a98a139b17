// The place in the source code that calls a function. Functions that may wait in vain have it as their last parameter,
// and name it in their message, because GoogleTest can't tell where an exception comes from:
//
//     void RunUntilGone(std::string_view path, CallSite caller = {});
#pragma once

#include <string>

#include "base/Format.h"

namespace hc {

struct CallSite {
    const char* file = __builtin_FILE();
    int line = __builtin_LINE();

    std::string ToText() const { return Format("{0}:{1}", file, line); }
};

}  // namespace hc
