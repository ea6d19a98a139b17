/*
 * Builds the full set of state objects for one player's state machine. MakePlayerStates names the
 * state classes, and MakeAll turns that list of types into heap objects, passing the same owner
 * and match to each constructor. The caller owns the result, and the vector keeps the order of the
 * list. PlayerState_Crossed already asks for one of the player's skills in its constructor, so the
 * skills must be in place before this call.
 */
#include "matchcore/players/PlayerStates.h"

#include "matchcore/actions/AlleyoopDunk.h"
#include "matchcore/actions/AlleyoopPass.h"
#include "matchcore/actions/BackToBack.h"
#include "matchcore/actions/Block.h"
#include "matchcore/actions/Boxout.h"
#include "matchcore/actions/Catch.h"
#include "matchcore/actions/CrossOver.h"
#include "matchcore/actions/Defense.h"
#include "matchcore/actions/Dunk.h"
#include "matchcore/actions/FollowingDunk.h"
#include "matchcore/actions/Interception.h"
#include "matchcore/actions/Layup.h"
#include "matchcore/actions/Pass.h"
#include "matchcore/actions/Pickup.h"
#include "matchcore/actions/PrepareToShoot.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/actions/Screens.h"
#include "matchcore/actions/Shoot.h"
#include "matchcore/actions/Steal.h"
#include "matchcore/players/LocomotionStates.h"
#include "matchcore/players/ReactionStates.h"

namespace hc {

namespace {

// Expands the type list with a fold over the comma operator, which runs from left to right:
// PlayerState_None lands at index 0 and PlayerState_Stand at index 1. Each class must derive from
// PlayerState and have a constructor that takes the owner and the match.
template <class... States>
std::vector<std::unique_ptr<PlayerState>> MakeAll(PlayerStateMachine& owner, GameMatch& match) {
    std::vector<std::unique_ptr<PlayerState>> states;
    states.reserve(sizeof...(States));
    (states.push_back(std::make_unique<States>(owner, match)), ...);
    return states;
}

}  // namespace

std::vector<std::unique_ptr<PlayerState>> MakePlayerStates(PlayerStateMachine& owner, GameMatch& match) {
    // The machine gets only the states named here, so a new state class must be added to this
    // list.
    return MakeAll<
        // moving
        PlayerState_None, PlayerState_Stand, PlayerState_Hold, PlayerState_LockTurn, PlayerState_Run, PlayerState_Rush,
        // reacting to other players
        PlayerState_FallGround, PlayerState_FallLostBall, PlayerState_Knocked, PlayerState_Stolen, PlayerState_Blocked,
        PlayerState_Crossed, PlayerState_CrossedDown, PlayerState_BePickedAndRolled,
        // with the ball
        PlayerState_PrepareToShoot, PlayerState_Shoot, PlayerState_Layup, PlayerState_Dunk, PlayerState_Pass,
        PlayerState_AlleyoopPass, PlayerState_CrossOver, PlayerState_CutIn, PlayerState_BackToBack,
        PlayerState_BackToBackForward, PlayerState_BackCompete, PlayerState_BackToStand, PlayerState_BackTurnRun,
        // getting the ball
        PlayerState_Catch, PlayerState_RequireBall, PlayerState_Pickup, PlayerState_BodyThrowCatch,
        PlayerState_AlleyoopDunk, PlayerState_FollowingDunk, PlayerState_Rebound, PlayerState_ReboundingBall,
        PlayerState_Boxout, PlayerState_BoxoutCompete, PlayerState_BoxoutKnocked, PlayerState_BoxoutTurnRound,
        // defending, and setting screens
        PlayerState_Defense, PlayerState_DefenseCross, PlayerState_Disturb, PlayerState_Steal, PlayerState_Block,
        PlayerState_Interception, PlayerState_BackBlock, PlayerState_BackDown, PlayerState_PickAndRoll>(owner, match);
}

}  // namespace hc
