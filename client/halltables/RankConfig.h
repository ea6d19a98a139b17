// The leaderboards: what each of them counts, how long it is, and how often it may be fetched.
#pragma once

#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Rankings.h"
#include "schema/msg/Enums.h"

namespace hc {

class RankConfig : public ConfigBase {
public:
    RankConfig();

    // Returns nullptr, and logs a warning, if there is no such leaderboard.
    const cfg::RankConfig* GetConfig(msg::RankType rank_type, msg::RankSubType rank_sub_type) const;

    std::vector<cfg::RankConfig> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
