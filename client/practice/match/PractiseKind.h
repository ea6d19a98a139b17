// Maps the id of a practice to its behaviour and its AI.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "matchcore/terms/AIStateType.h"

namespace hc {

class AISystem;
class GameMatch;
class Player;
class PractiseBehaviour;
class SceneObject;

struct PractiseKind {
    // Returns nullptr if the practice with this id has no behaviour.
    static const PractiseKind* Find(uint32_t practiseID);

    uint32_t id;
    std::string_view name;
    size_t tips;  // number of tips that the practice's table row must have
    PractiseBehaviour& (*addBehaviour)(SceneObject& object);
    // Creates a player's AI, also for the pupil. The function pointer is nullptr if the practice has no AI.
    std::unique_ptr<AISystem> (*makeBrain)(GameMatch& match, Player& player, AIStateType initialState);
};

}  // namespace hc
