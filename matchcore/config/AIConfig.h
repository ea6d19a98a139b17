// Profiles of computer players: how often they decide, and how large their errors are. Row 0 is the default profile. A
// second file contains names for computer players.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

class AIConfig : public ConfigBase {
public:
    struct AI {
        uint32_t ID = 0;
        IM::Number delay;             // seconds between two decisions
        IM::Number devTime;           // delay in seconds until he notices that there is only time for a last shot
        IM::Number devBallHeight;     // largest share by which he underestimates a rebound's height
        IM::Number devAngleAttacker;  // angle error in judging whether he is defended; has no effect
        IM::Number devDistAOD;        // distance error in judging whether he is defended; has no effect
        IM::Number devDistFront;      // share by which he underestimates the distance for a steal
        IM::Number devDistBall;       // has no effect
        IM::Number devDistBlock;      // has no effect
        IM::Number devTimeBlock;      // how much too early he blocks, as a share of the block window; below 0: too late
        IM::Number devFavArea;  // how far he may miss the sector that he wants to run to, in metres along each axis
        IM::Number devAngleDefender;  // largest share by which he misjudges the angle to his defender
        IM::Number devRateDefCross;   // probability of guessing the wrong side when his opponent spins past
    };

    AIConfig();

    // Returns nullptr, and logs an error, for an unknown id.
    const AI* GetConfig(uint32_t id) const;

    OrderedMap<uint32_t, AI> configs;
    std::vector<std::string> names;

private:
    void ReadConfigTxt(std::string_view text);
    void ReadNames(std::string_view text);
};

}  // namespace hc
