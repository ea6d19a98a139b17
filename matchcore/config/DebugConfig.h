// Sets the switches of the installed Debugger from the file "Debug". Switches that the file doesn't contain stay as
// they are.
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
