// Creates the match data of offline matches, as the platform would: free practice, practice against the computer,
// drills and tutorials. If a role or a table row is missing, the functions log an error and return nullopt.
#pragma once

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "matchcore/fixmath/Random.h"
#include "schema/Namespaces.h"
#include "schema/msg/MatchEntry.h"

namespace hc {

struct PractiseData;

class OfflineMatchData {
public:
    using PractiseMatchData = std::pair<msg::MatchDetailData, msg::MatchDiffDetailData>;

    // The skill that the skill guide teaches.
    static constexpr uint32_t SKILL_ID = 3202;

    explicit OfflineMatchData(int32_t seed);

    std::optional<msg::MatchDetailData> CreateLocalMatchData(msg::MatchType matchType, msg::LeagueType leagueType,
                                                             const std::vector<uint32_t>& mySelectRoles);
    std::optional<PractiseMatchData> CreatePractiseMatchData(msg::MatchType matchType, msg::LeagueType leagueType,
                                                             uint32_t practiseID, uint32_t proficiency);
    // Returns one of the account's roles with its clothes, the attributes that these add, and the main role's badges.
    static std::optional<msg::PlayerData> CreateMyRole(uint32_t id);

    uint32_t RandomSceneId();
    // Returns random released roles. A role may occur more than once.
    std::vector<uint32_t> RandomRoleInBase(uint32_t count);

    IM::Random matchRelatedRandom;

private:
    msg::MatchDetailData NewMatchData(msg::MatchType matchType, msg::LeagueType leagueType);
    static bool AddMyRoles(msg::MatchDetailData& data, const std::vector<uint32_t>& ids);
    static bool AddHomePlayers(msg::MatchDetailData& data, const PractiseData& row);
};

}  // namespace hc
