// The qualifying ladder: daily awards by rank, robot teams that stand in for opponents, and what more attempts cost.
// No program registers this table today; it serves who does.
#pragma once

#include <cstdint>
#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/RobotRecords.h"

namespace hc {

struct QualifyingAwardsData {
    uint32_t id = 0;  // the item
    uint32_t value = 0;
    uint32_t type_count = 0;
};

// The awards of a band of ranks.
struct DataById {
    uint32_t rank_min = 0;
    uint32_t rank_max = 0;
    std::vector<QualifyingAwardsData> databyid;
};

struct QualifyingConsume {
    uint32_t buy_times = 0;  // which purchase
    uint32_t consume_type = 0;
    uint32_t consume_value = 0;
};

class QualifyingConfig : public ConfigBase {
public:
    QualifyingConfig();

    // Each the first that fits, or none.
    const DataById* GetAwardsData(uint32_t rank) const;
    const RobotTeam* GetRobotPlayerAttr(uint32_t level) const;
    const QualifyingConsume* GetQualifyingConsume(uint32_t times) const;
    // The players of that level's team; none of them for an unknown level.
    const std::vector<RobotPlayer>& GetRobotPlayer(uint32_t level) const;
    // The team's AI profile; 0, the profile that serves everybody, for a rank outside of all bands.
    uint32_t RobotTeamAI(uint32_t rank) const;

    std::vector<DataById> DayAwardsData;
    std::vector<RobotTeam> RobotPlayerData;
    std::vector<QualifyingConsume> qualifyingConsumes;

private:
    void ReadQualifyingAwards(std::string_view text);
    void ReadQualifyingRobot(std::string_view text);
    void ReadConsume(std::string_view text);
};

}  // namespace hc
