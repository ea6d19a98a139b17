// The table that maps the icon id in a player's profile to a sprite.
#pragma once

#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

class PlayerIconConfig : public ConfigBase {
public:
    PlayerIconConfig();

    // Returns nullptr, and logs a warning, for an unknown id.
    const std::string* GetIconByID(const std::string& id) const;

    OrderedMap<std::string, std::string> playerIconConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
