#include "base/Debug.h"

namespace hc {

void Debug::Write(void (ILogger::*log)(std::string_view), std::string_view pattern,
                  std::initializer_list<FormatArg> args) {
    // The lines of a thread share one text: a busy log takes no memory.
    static thread_local std::string shared;
    std::string line = std::move(shared);
    line.clear();
    FormatArgs(line, pattern, args.begin(), args.size());
    (s_logger->*log)(line);
    shared = std::move(line);
}

}  // namespace hc
