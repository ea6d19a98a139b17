// The entertainment modes that are on offer now. The list comes from the platform, not from a file.
#pragma once

#include <optional>
#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/msg/Notices.h"

namespace hc {

class EntertainmentCConfig : public ConfigBase {
public:
    void InitConfig(std::vector<msg::EntertainmentConfig> configs);
    // Returns the modes, sorted by `sequence`. Returns nullptr, and logs a warning, until the platform has sent them.
    const std::vector<msg::EntertainmentConfig>* GetAllConfig() const;

private:
    std::optional<std::vector<msg::EntertainmentConfig>> allConfigs;
};

}  // namespace hc
