// The words that no player shall read in another's name or message, one on each line.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

class MaskWordConfig : public ConfigBase {
public:
    MaskWordConfig();

    void ReadConfig(std::string_view text);

    std::string name = "maskWord";
    std::vector<std::string> allMaskWord;
};

}  // namespace hc
