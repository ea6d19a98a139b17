// Random names for players who can't think of one: a part from each of three lists, in the player's language.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

class NameConfig : public ConfigBase {
public:
    NameConfig();

    std::string GetName() const;

    std::array<std::vector<std::string>, 3> names;

private:
    void Read(std::string_view text);
};

}  // namespace hc
