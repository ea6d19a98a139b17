// The qualifying ladder: daily awards by rank, robot teams that replace opponents, and the price of further attempts.
// No program registers this table at present.
#pragma once

#include <cstdint>
#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/RobotRecords.h"

namespace hc {

struct QualifyingAwardsData {
    uint32_t id = 0;  // id of the item
    uint32_t value = 0;
    uint32_t type_count = 0;
};

// The awards for a range of ranks.
struct DataById {
    uint32_t rank_min = 0;
    uint32_t rank_max = 0;
    std::vector<QualifyingAwardsData> databyid;
};

struct QualifyingConsume {
    uint32_t buy_times = 0;  // ordinal number of the purchase
    uint32_t consume_type = 0;
    uint32_t consume_value = 0;
};

class QualifyingConfig : public ConfigBase {
public:
    QualifyingConfig();

    // These return the first matching entry, or nullptr.
    const DataById* GetAwardsData(uint32_t rank) const;
    const RobotTeam* GetRobotPlayerAttr(uint32_t level) const;
    const QualifyingConsume* GetQualifyingConsume(uint32_t times) const;
    // Returns the players of the robot team for that level. Empty for an unknown level.
    const std::vector<RobotPlayer>& GetRobotPlayer(uint32_t level) const;
    // Returns the AI profile of the robot team for a rank, or 0, the default profile, if no team has that rank.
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
