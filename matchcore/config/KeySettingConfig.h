// The buttons of the match controls. `cmds` are the commands that a button can have. When a held button gets another
// command, and the old command is in the button's `filters`, the button counts as released.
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
