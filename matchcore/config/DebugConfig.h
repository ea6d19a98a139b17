// Sets the match debugger's switches from the file "Debug". It holds nothing itself: what the file doesn't name stays
// as the installed debugger has it.
#pragma once

#include "matchcore/config/ConfigBase.h"

namespace hc {

class DebugConfig : public ConfigBase {
public:
    DebugConfig();

private:
    static void Read(std::string_view text);
};

}  // namespace hc
