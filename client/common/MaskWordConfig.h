// The table of words to mask in players' names and messages, one word per line.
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
