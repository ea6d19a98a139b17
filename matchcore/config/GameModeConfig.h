// The game modes of matches, and the bonus for combos in the storm modes. A match keeps a pointer to the row of its
// mode.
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
    // Groups of opponents; one opponent is drawn from each. nullopt where the table has no group.
    std::array<std::optional<std::vector<uint32_t>>, 3> unmappedNPC;
    std::string additionalInfo;  // parameters that the match mode parses itself
    std::string extraLevelInfo;  // more parameters that the match mode parses itself
    IM::Number AIDelay;          // has no effect
    IM::Number rushStamina;      // has no effect
    IM::Number repositionDist;
    OrderedMap<uint32_t, float> skillProbs;  // has no effect

    // Returns the id of the opponent for a player's position, or 0.
    uint32_t GetMappedNPC(core::PositionType position) const;
    uint32_t GetNpcNum() const;
};

class GameModeConfig : public ConfigBase {
public:
    GameModeConfig();

    // Returns nullptr for an unknown id.
    const GameMode* GetGameMode(uint32_t id) const;
    // Returns the bonus for a block or a rebound that is the `combo`th in a row, as a share of its points.
    float GetComboBonus(core::MatchType type, uint32_t combo) const;

    OrderedMap<uint32_t, GameMode> modes;
    // For each match type: combo lengths in ascending order, each with the bonus ratio that applies from there on.
    OrderedMap<core::MatchType, OrderedMap<uint32_t, float>> comboBonus;

private:
    void ReadModes(std::string_view text);
    void ReadComboBonus(std::string_view text);
};

}  // namespace hc
