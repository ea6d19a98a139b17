// The table of moments at which a player is asked to rate the game, and of the texts for them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct AppStoreCmtData {
    uint32_t id = 0;
    uint32_t triggerType = 0;
    std::vector<uint32_t> valueList;
    std::string content;  // the text itself, or the key of a translated text
};

class AppStoreCmtConfig : public ConfigBase {
public:
    AppStoreCmtConfig();

    bool Condition(uint32_t type, uint32_t value) const;
    std::optional<std::string> GetTxtContent(uint32_t type) const;

private:
    void Read(std::string_view text);

    OrderedMap<uint32_t, AppStoreCmtData> m_rows;  // by trigger type
};

}  // namespace hc
