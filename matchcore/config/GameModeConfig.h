// The game modes that a match can be started with, and what a combo earns in the storm modes. A match keeps its mode's
// row for as long as it lives.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"
#include "matchcore/terms/MatchTypes.h"
#include "schema/core/Enums.h"

namespace hc {

struct GameMode {
    uint32_t ID = 0;
    MatchLevel level = MatchLevel::None;
    core::MatchType matchType{};
    core::LeagueType leagueType{};
    uint32_t time = 0;
    std::string scene;
    OrderedMap<core::PositionType, uint32_t> mappedNPC;
    // Groups of opponents, each to draw one from; none where the table has no group.
    std::array<std::optional<std::vector<uint32_t>>, 3> unmappedNPC;
    std::string additionalInfo;  // both of these are for the match mode that reads them
    std::string extraLevelInfo;
    IM::Number AIDelay;
    IM::Number rushStamina;
    IM::Number repositionDist;
    OrderedMap<uint32_t, float> skillProbs;

    // 0 for a position without one.
    uint32_t GetMappedNPC(core::PositionType position) const;
    uint32_t GetNpcNum() const;
};

class GameModeConfig : public ConfigBase {
public:
    GameModeConfig();

    // None for an id without a mode.
    const GameMode* GetGameMode(uint32_t id) const;
    // What a combo of that length adds, as a share of its score.
    float GetComboBonus(core::MatchType type, uint32_t combo) const;

    OrderedMap<uint32_t, GameMode> modes;
    // By match type: from how long a combo which ratio applies, in ascending order.
    OrderedMap<core::MatchType, OrderedMap<uint32_t, float>> comboBonus;

private:
    void ReadModes(std::string_view text);
    void ReadComboBonus(std::string_view text);
};

}  // namespace hc
