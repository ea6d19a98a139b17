/*
 * Counts down the match clock and the shot clock and reports their ends through events and
 * listeners. UpdateTime() drives both clocks and the timers for time-up, overtime and absence, so
 * none of them advances without it. The end of the match clock is reported in two steps: listeners
 * hear at once, and DoGameTimeUp() follows after a short delay. The timers for overtime and
 * absence end the match through GameMatch::GameOver().
 */
#include "matchcore/engine/GameTime.h"

#include "matchcore/engine/GameMatch.h"

namespace hc {

GameTime::GameTime(GameMatch& match) : m_match(match) {}

IM::Number GameTime::matchTime() const {
    return m_match.config().MatchTime();
}
void GameTime::set_matchTime(IM::Number time) {
    // Changes the match's configuration but not the time left, so elapsedTime() shifts with it.
    m_match.config().set_MatchTime(time);
}

void GameTime::set_m_count24Time(IM::Number time) {
    // Only the upper end is limited: 60 becomes 18 with the default maximum, while 7 stays 7.
    _count24TimeSec = IM::Math::Min(time, MAX_COUNT24_TIME);
    m_listeners.Notify(&IListener::OnSetAttackTime, _count24TimeSec);
}

void GameTime::set_m_gameMatchCountEnable(bool enable) {
    if (_matchCountEnable == enable) return;
    _matchCountEnable = enable;
    m_listeners.Notify(&IListener::OnToggleMatchTimeEnable, enable);
}

void GameTime::set_m_game24CountEnable(bool enable) {
    if (_gameCount24Enable == enable) return;
    _gameCount24Enable = enable;
    m_listeners.Notify(&IListener::OnToggleAttackTimeEnable, enable);
}

void GameTime::InitTime() {
    set_m_count24Time(matchTime());
    remainingTime = matchTime();
    // The match clock stays stopped until other code clears this flag.
    m_gameMatchCountStop = true;
}

void GameTime::ResetCount24Time() {
    // In overtime the match clock stands still at its full length, so it doesn't shorten later
    // shot clocks as they restart.
    set_m_count24Time(remainingTime);
    m_count24TimeStop = false;
    m_b24TimeUp = false;
}

void GameTime::UpdateTime(IM::Number deltaTime) {
    if (_matchCountEnable && !m_bOverTime && !m_gameMatchCountStop) {
        remainingTime -= deltaTime;
        if (remainingTime < IM::Number::zero) {
            // Also keeps the shot clock from running out in this same update, since its test comes
            // below.
            StopBothClocks();
            remainingTime = IM::Number::zero;
            m_listeners.Notify(&IListener::OnMatchTimeUp);
            // The new timer is already advanced at the end of this call, by the same deltaTime.
            if (!m_timeUpTimer) {
                m_timeUpTimer.emplace(
                    IM::Number::Parts(0, 50), [this] { DoGameTimeUp(); }, 1);
            }
        }
    }
    if (!m_count24TimeStop && _gameCount24Enable && (_matchCountEnable || m_bOverTime)) {
        // Normal ticks change the field directly, so OnSetAttackTime reports only explicit
        // settings, not every update.
        _count24TimeSec -= deltaTime;
        if (_count24TimeSec < IM::Number::zero) {
            // The flags are set before the handlers run, so a handler may call ResetCount24Time()
            // and its restart stays in force.
            m_count24TimeStop = true;
            m_b24TimeUp = true;
            set_m_count24Time(IM::Number::zero);
            OnCount24TimeUp();
            m_listeners.Notify(&IListener::OnAttackTimeUp);
        }
    }
    if (m_bOverTime && m_overTimer) m_overTimer->Update(deltaTime);
    if (m_offlineTimer) m_offlineTimer->Update(deltaTime);
    if (m_timeUpTimer) m_timeUpTimer->Update(deltaTime);
    // Destroyed only here, after its Update() has returned.
    if (m_timeUpTimer && m_timeUpTimer->stop) m_timeUpTimer.reset();
}

void GameTime::DoGameTimeUp() {
    m_bTimeUp = true;
    OnGameTimeUp();
    if (m_timeUpTimer) m_timeUpTimer->stop = true;  // not destroyed, because the timer's callback may be running
}

void GameTime::EnterOverTime() {
    // The match clock doesn't run in overtime, but ResetCount24Time() still uses this value as a
    // limit. The shot clock, if stopped, stays stopped until that call.
    remainingTime = matchTime();
    m_bTimeUp = false;
    m_b24TimeUp = false;
    m_bOverTime = true;
    if (overTimeLimit != IM::Number::zero) {
        m_overTimer = std::make_unique<MatchTimer>(
            overTimeLimit, [this] { m_match.GameOver(); }, 1);
    }
}

void GameTime::InfiniteGameMode(IM::Number limitTime) {
    remainingTime = limitTime;
    // The time left stays at `limitTime`, which still limits each new shot clock.
    m_gameMatchCountStop = true;
    m_fakeInfiniteMode = true;
}

void GameTime::OnOffline() {
    // A limit that is already running isn't restarted by a second call.
    if (m_offlineTimer || offlineTimeLimit == IM::Number::zero) return;
    m_offlineTimer = std::make_unique<MatchTimer>(offlineTimeLimit, [this] { m_match.GameOver(); });
}

}  // namespace hc
