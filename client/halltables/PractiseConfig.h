// The drills and tutorial matches: who practises against whom, where, and for which awards. PracticePveConfig has the
// game mode and the award of the one-on-one match that teaches the game.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/EnumNames.h"
#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

// The type of a drill or tutorial match.
enum class PractiseType : int32_t { Normal, Guide, Skill_Guide };
HC_ENUM_NAMES(PractiseType, Normal, Guide, Skill_Guide)

struct PractiseData {
    using Type = PractiseType;

    uint32_t ID = 0;
    Type type = Type::Normal;
    uint32_t diffcult = 0;
    std::string title, intro;
    std::vector<std::string> tips;
    uint32_t num_total = 0;         // number of objectives
    uint32_t num_complete = 0;      // number of objectives needed for the award
    std::vector<uint32_t> self_id;  // the player's role, then his team-mates'; 0: any role of his account
    std::vector<uint32_t> npc_id;   // his opponents, or partners (PractiseBehaviour::GetNPCSide()); 0: nobody
    std::string scene;
    std::string complete_sound, failed_sound;
    Amounts awards;
    uint32_t is_activity = 0;  // 1: the client records that it was passed, and shows its award
};

class PractiseConfig : public ConfigBase {
public:
    PractiseConfig();

    // The row can be changed, because tutorials write the player's role into it.
    PractiseData* GetConfig(uint32_t id);
    int32_t Count() const { return static_cast<int32_t>(configs.size()); }

    OrderedMap<uint32_t, PractiseData> configs;

private:
    void Read(std::string_view text);
};

struct PracticePveData {
    uint32_t ID = 0;
    uint32_t gamemode = 0;
    uint32_t awardpack = 0;
};

class PracticePveConfig : public ConfigBase {
public:
    PracticePveConfig();

    const PracticePveData* GetConfig(uint32_t id) const { return configs.Find(id); }
    int32_t Count() const { return static_cast<int32_t>(configs.size()); }

    OrderedMap<uint32_t, PracticePveData> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
