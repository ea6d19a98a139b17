// Goal shows: the celebrations that a role can perform after scoring, the clips of each, the cards that grant one, and
// the moments of a match that call for one.
#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"
#include "schema/core/Enums.h"

namespace hc {

enum class GoalTrackType : int32_t { single = 1, withTeamMate, withRival };
HC_ENUM_NAMES(GoalTrackType, single, withTeamMate, withRival)

enum class TriggerType : int32_t {
    None,
    FirstGoal,
    Leading,
    ReLeading,
    DoubleDouble,
    ContinueGoal,
    FollowingDunk,
    AlleyoopDunk,
    AfterRebound,
};
HC_ENUM_NAMES(TriggerType, None, FirstGoal, Leading, ReLeading, DoubleDouble, ContinueGoal, FollowingDunk, AlleyoopDunk,
              AfterRebound)

struct GoalShowData {
    uint32_t id = 0;
    std::string show_name;
    uint32_t time_limit = 0;
    std::string league_type;  // numbers of the leagues in which the show is played, with "&" between them
    std::string position;
    uint32_t belong_role = 0;
    std::string action;  // id of the show's clips in GoalShowAnim
    std::string video;
};

// A card that grants a show for a limited time.
struct GoalShowExCard {
    uint32_t id = 0;
    std::string name;
    uint32_t show_id = 0;
};

struct GShowAnimData {
    std::string id;
    std::vector<std::string> anims;
    IM::Number duration;
    GoalTrackType type{};
};

struct TriggerCondition {
    TriggerType type = TriggerType::None;
    uint32_t value = 0;
    bool isOpen = false;
};

class GoalShowConfig : public ConfigBase {
public:
    GoalShowConfig();

    // Returns the clips of a show. Returns nullptr, and logs an error, if the show or its clips are missing.
    const GShowAnimData* GetAnimDataByID(uint32_t showId) const;
    // Returns the leagues in which a show is played. Empty, with an error in the log, for an unknown show.
    std::vector<core::LeagueType> GetLeagueTypeList(uint32_t showId) const;
    const OrderedMap<TriggerType, TriggerCondition>& GetTriggerCondition() const { return triggerDatas; }

    OrderedMap<uint32_t, GoalShowData> goalShowDatas;
    OrderedMap<uint32_t, GoalShowExCard> goalShowExCards;
    std::vector<GShowAnimData> gShowAnimDatas;
    OrderedMap<TriggerType, TriggerCondition> triggerDatas;

private:
    const GoalShowData* FindShow(uint32_t showId) const;
    void ReadShows(std::string_view text);
    void ReadExperienceCards(std::string_view text);
    void ReadAnims(std::string_view text);
    void ReadTriggers(std::string_view text);
};

}  // namespace hc
