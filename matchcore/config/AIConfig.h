// How computer players behave: how often they think, and how closely they look. Each row is one profile, chosen by
// its id; row 0 serves whenever nobody chose one. A second file holds the names that computer players are given.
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
        IM::Number delay;             // seconds between two thoughts
        IM::Number devTime;           // seconds by which the end of the match is noticed late
        IM::Number devBallHeight;     // share by which a rebound's height is underrated
        IM::Number devAngleAttacker;  // tolerances of "am I defended?"
        IM::Number devDistAOD;
        IM::Number devDistFront;  // share by which a steal is tried from too far away
        IM::Number devDistBall;
        IM::Number devDistBlock;
        IM::Number devTimeBlock;      // a block comes early by this share of its window; below zero, late
        IM::Number devFavArea;        // how far from the middle of the favourite area to stand
        IM::Number devAngleDefender;  // share by which the defender's angle is misjudged
        IM::Number devRateDefCross;   // chance to guess the wrong side when his man spins past
    };

    AIConfig();

    // None, with an error in the log, for an unknown id.
    const AI* GetConfig(uint32_t id) const;

    OrderedMap<uint32_t, AI> configs;
    std::vector<std::string> names;

private:
    void ReadConfigTxt(std::string_view text);
    void ReadNames(std::string_view text);
};

}  // namespace hc
