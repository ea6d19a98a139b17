// Every state that a player can be in. The locomotion and reaction states stand in this folder, the actions in theirs.
#pragma once

#include <memory>
#include <vector>

namespace hc {

class GameMatch;
class PlayerState;
class PlayerStateMachine;

std::vector<std::unique_ptr<PlayerState>> MakePlayerStates(PlayerStateMachine& owner, GameMatch& match);

}  // namespace hc
