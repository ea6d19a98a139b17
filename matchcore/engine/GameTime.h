// The two clocks of a match. The match clock has the time left to play, the shot clock the time left for the attacking
// side to shoot. Time is up when a clock falls below zero, not when it reaches zero. This class also has the time
// limits for overtime and for a player who is offline.
#pragma once

#include <memory>
#include <optional>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "matchcore/engine/MatchTasks.h"
#include "matchcore/terms/MatchListeners.h"

namespace hc {

class GameTime {
public:
    using IListener = IGameTimeListener;

    explicit GameTime(GameMatch& match);

    IM::Number matchTime() const;
    void set_matchTime(IM::Number time);
    IM::Number remainingTime;
    IM::Number elapsedTime() const { return matchTime() - remainingTime; }

    // Seconds left on the shot clock, MAX_COUNT24_TIME at most.
    IM::Number m_count24Time() const { return _count24TimeSec; }
    void set_m_count24Time(IM::Number time);
    // The match clock and the shot clock (24) can be disabled. If the match clock is disabled, the shot clock runs only
    // in overtime.
    bool m_gameMatchCountEnable() const { return _matchCountEnable; }
    void set_m_gameMatchCountEnable(bool enable);
    bool m_game24CountEnable() const { return _gameCount24Enable; }
    void set_m_game24CountEnable(bool enable);

    void InitTime();
    // Restarts the shot clock with its full length, or with the match time left if that is less.
    void ResetCount24Time();
    void UpdateTime(IM::Number deltaTime);
    void DoGameTimeUp();
    void EnterOverTime();
    void NoOverTime() { m_bOverTime = false; }
    void InfiniteGameMode(IM::Number limitTime);
    void OnOffline();
    void OnReconnect() { m_offlineTimer.reset(); }
    void StopBothClocks() { m_gameMatchCountStop = m_count24TimeStop = true; }

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }

    Event<> OnCount24TimeUp;
    Event<> OnGameTimeUp;

    bool m_bOverTime = false;
    bool m_bTimeUp = false;  // set 0.05 seconds after the match clock ran out
    bool m_b24TimeUp = false;
    bool m_gameMatchCountStop = false;
    bool m_count24TimeStop = true;
    bool m_fakeInfiniteMode = false;  // whether views hide the match clock
    IM::Number MAX_COUNT24_TIME = IM::Number::FromInt(18);
    IM::Number overTimeLimit;     // seconds; 0: no limit
    IM::Number offlineTimeLimit;  // seconds; 0: no limit
    IM::Number awardTime;         // seconds; has no effect (see GetExitType())

private:
    GameMatch& m_match;
    ListenerList<IListener> m_listeners;
    bool _matchCountEnable = true;
    bool _gameCount24Enable = true;
    IM::Number _count24TimeSec;
    std::unique_ptr<MatchTimer> m_overTimer;
    std::unique_ptr<MatchTimer> m_offlineTimer;
    std::optional<MatchTimer> m_timeUpTimer;
};

}  // namespace hc
