// Plays the sounds of a match. It listens to players, balls, basket and phases, and plays sound events. The table
// MatchSound.txt lists the audio clips of each sound event. The voices of quick messages and a few other sounds, such
// as a bouncing ball's, don't use the table.
#pragma once

#include <map>
#include <string>

#include "base/Routine.h"
#include "client/ui/audio/MatchSoundEvent.h"
#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class MatchMsg;
class MatchView;
class PlayerStateMachine;

class MatchSoundView
    : public ViewBase,
      public Onlooker<IGameMatchListener, IMatchStateListener, IGameSceneListener, IPlayerListener,
                      IActionEventListener, IPlayerStateListener, IBasketballListener, IBasketListener> {
public:
    explicit MatchSoundView(MatchView& matchView);
    ~MatchSoundView() override;

    std::string name() const override { return "MatchSoundView"; }

    // Plays the voice of a quick message.
    void OnBroadcast(const MatchMsg& msg, uint32_t char_id);

    // --- the match
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnExitState(MatchState* state) override;
    void OnCriticalShoot(bool isMatchOver) override;
    void OnScoreChanged(bool isHome, int32_t delta) override;
    // --- players
    void OnEvent(PlayerEventType type, Player* player) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnExitState(PlayerState* state) override;
    // --- balls and basket
    void OnBallCreated(UBasketball* ball) override;
    void OnBallDestroyed(UBasketball* ball) override;
    void OnShootSolutionAssigned() override;
    void OnHitGround(int32_t bounceCount) override;
    void OnRimCollision(const IM::Vector3& deltaVel) override {}
    void OnRimCollision(UBasket* basket, UBasketball* ball) override;
    void OnNoGoal(UBasket* basket, UBasketball* ball) override;
    void OnGoal(UBasket* basket, UBasketball* ball) override;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnDestroy() override { m_matchOverSounds.Stop(); }

private:
    template <class Visit>
    void ForEachSource(Visit visit);
    void PlayReaction(MatchSoundEvent evt);
    void PlayCheer(const UBasketball& ball);
    void _PlayRequireAlleyOopSound(const Player& player);

    GameMatch& _match;
    MatchView& _matchView;
    double lastReactionTime = 0;
    std::map<const Player*, double> m_callsForLob;  // when each player was last heard to call for a lob
    // State machine of the player who has just left the run state; nullptr once any player has entered his next state.
    const PlayerStateMachine* m_stopped = nullptr;
    const void* m_lastGoalFlight = nullptr;  // the last flight of a ball that brought a goal; nullptr after a new shot
    RoutineHandle m_matchOverSounds;
};

}  // namespace hc
