// Named settings for all modules: item ids, colours, limits, tuning factors. A setting is stored as text, and each
// getter converts it to its type. If it is missing, an error is logged, and it counts as 0 or an empty text.
#pragma once

#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

class CommonConfig : public ConfigBase {
public:
    CommonConfig();

    std::string GetString(std::string_view key) const;
    uint32_t GetUInt(std::string_view key) const;
    float GetFloat(std::string_view key) const;
    // This overload returns false, and sets `value` to 0, if the setting is missing or isn't a number.
    bool GetFloat(std::string_view key, float& value) const;
    IM::Number GetNumber(std::string_view key) const;
    IM::PrecNumber GetPrecNumber(std::string_view key) const;

    OrderedMap<std::string, std::string> configs;

private:
    void ReadConfigTxt(std::string_view text);
};

}  // namespace hc
