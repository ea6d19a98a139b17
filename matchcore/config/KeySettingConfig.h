// The key settings of the match input: for each, the commands that it issues and those that it filters out.
#pragma once

#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/terms/Command.h"

namespace hc {

struct KeySetting {
    std::vector<Command> cmds;
    std::vector<Command> filters;
};

class KeySettingConfig : public ConfigBase {
public:
    KeySettingConfig();

    std::vector<KeySetting> KeySettings;

private:
    void Read(std::string_view text);
};

}  // namespace hc
