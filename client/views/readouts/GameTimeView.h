// Shows the match clock and the shot clock on the HUD, and plays the sounds of their last seconds.
#pragma once

#include <map>

#include "base/Event.h"
#include "client/ui/audio/MatchSoundEvent.h"
#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"

namespace hc {

class GameTime;
class MatchView;

class GameTimeView : public ViewBase, public Onlooker<IGameMatchListener, IMatchStateListener, IGameTimeListener> {
public:
    GameTimeView(GameTime& gameTime, MatchView& matchView) : _gameTime(gameTime), _matchView(matchView) {}

    std::string name() const override { return "GameTimeView"; }

    // Plays the sounds that are due. All times are in seconds: the time left on both clocks, and the progress of the
    // countdown before play.
    void PlayTimeSound(float matchTime, float attackTime, float stateBeginCountTime);

    void OnSwitchRole() override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnToggleMatchTimeEnable(bool enable) override;
    void OnToggleAttackTimeEnable(bool enable) override;
    void OnSetAttackTime(IM::Number attackTime) override;
    void OnMatchTimeUp() override;
    void OnAttackTimeUp() override;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnUpdate(float deltaTime) override;

private:
    bool isMatchClockRunning() const;
    bool isInPlay() const;
    bool isShotClockRunning() const;
    bool isBallHeld() const;
    float secondsIntoCountdown() const;
    void Tick(MatchSoundEvent sound, float secondsLeft);
    // Plays a sound, unless it was already played within the last `interval` seconds.
    void TryPlay(MatchSoundEvent sound, float interval);

    GameTime& _gameTime;
    MatchView& _matchView;
    Subscription m_toss;
    std::map<MatchSoundEvent, double> m_lastPlayed;
    std::map<MatchSoundEvent, int> m_tickedSeconds;  // for each tick, the second of its clock that it last announced
};

}  // namespace hc
