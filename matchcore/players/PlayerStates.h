// Creates all states that a player can be in. Locomotion and reaction states are in this folder, actions in actions/.
#pragma once

#include <memory>
#include <vector>

namespace hc {

class GameMatch;
class PlayerState;
class PlayerStateMachine;

std::vector<std::unique_ptr<PlayerState>> MakePlayerStates(PlayerStateMachine& owner, GameMatch& match);

}  // namespace hc
