// The named settings that everything else reads: item ids, colours, limits, tuning factors. A setting is kept as
// text and read as what the caller asks for; one that is missing is logged, and reads as 0 or an empty text.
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
    // False when there is no such number.
    bool GetFloat(std::string_view key, float& value) const;
    IM::Number GetNumber(std::string_view key) const;
    IM::PrecNumber GetPrecNumber(std::string_view key) const;

    OrderedMap<std::string, std::string> configs;

private:
    void ReadConfigTxt(std::string_view text);
};

}  // namespace hc
