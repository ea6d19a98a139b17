#include "client/views/readouts/GameTimeView.h"

#include <cmath>
#include <limits>
#include <utility>

#include "client/hud/IMatchUI.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/states/StartStates.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

void PlayGo() {
    MatchSoundPlayer::Instance().PlaySound(MatchSoundEvent::ReadyGo);
}

}  // namespace

void GameTimeView::RegisterListeners() {
    MatchStateMachine& phases = *_matchView.match()->m_stateMachine;
    _matchView.match()->AddListener(this, 0);
    phases.AddListener(this, 0);
    _gameTime.AddListener(this, 0);
    // OnUpdate() can't see the end of the tip-off's countdown, because the engine's timer starts again at 0.
    if (auto* const tipOff = dynamic_cast<MatchStateTipOff*>(phases.GetState(MatchStateType::eTipOff))) {
        m_toss = tipOff->onCounterDone.Add(PlayGo);
    }
}

void GameTimeView::UnregisterListeners() {
    m_toss = {};
    _gameTime.RemoveListener(this);
    _matchView.match()->m_stateMachine->RemoveListener(this);
    _matchView.match()->RemoveListener(this);
}

bool GameTimeView::isMatchClockRunning() const {
    return _gameTime.m_gameMatchCountEnable() && !_gameTime.m_gameMatchCountStop;
}

bool GameTimeView::isInPlay() const {
    return _matchView.match()->curState() == MatchStateType::ePlaying;
}

// Returns whether the match is in play and its shot clock runs. After a tip-off, the clock starts a moment before play
// begins, and may still have the time left from an earlier attack. Views must not show that time.
bool GameTimeView::isShotClockRunning() const {
    return _gameTime.m_game24CountEnable() && !_gameTime.m_count24TimeStop && isInPlay();
}

bool GameTimeView::isBallHeld() const {
    const UBasketball* const ball = _matchView.match()->mCurScene->mBall();
    return ball && ball->m_owner();
}

void GameTimeView::OnUpdate(float deltaTime) {
    const float matchTime = ToFloat(_gameTime.remainingTime);
    const float attackTime = ToFloat(_gameTime.m_count24Time());
    if (IMatchUI* const hud = _matchView.m_uiMatch) {
        if (isMatchClockRunning() && !_gameTime.m_bOverTime) hud->UpdateGameTime(matchTime);
        if (isShotClockRunning() && (_gameTime.m_gameMatchCountEnable() || _gameTime.m_bOverTime)) {
            hud->Update24CountTime(attackTime, false, false);
        }
    }
    PlayTimeSound(matchTime, attackTime, secondsIntoCountdown());
}

// ---- sounds

// A countdown is the last three seconds of its phase, as on the screen. Before that, the result is negative.
float GameTimeView::secondsIntoCountdown() const {
    const GameMatch& match = *_matchView.match();
    const MatchState* const state = match.m_stateMachine->m_curState;
    if (const auto* tipOff = dynamic_cast<const MatchStateTipOff*>(state)) return 3 - ToFloat(tipOff->countDownTime());
    if (const auto* begin = dynamic_cast<const MatchStateBegin*>(state))
        return 3 - ToFloat(match.m_ruler->prepareTime - begin->countTime());
    return std::numeric_limits<float>::max();
}

void GameTimeView::PlayTimeSound(float matchTime, float attackTime, float stateBeginCountTime) {
    using Sound = MatchSoundEvent;
    const bool hasShotClock = isShotClockRunning() && _gameTime.m_gameMatchCountEnable();
    constexpr float kLastOfMatch = 10, kLastOfAttack = 3;
    if (matchTime > kLastOfMatch) m_tickedSeconds.erase(Sound::Last3Sec);
    if (attackTime > kLastOfAttack) m_tickedSeconds.erase(Sound::Foul3Sec);
    if (isMatchClockRunning() && matchTime > 0 && matchTime <= kLastOfMatch) {
        Tick(Sound::Last3Sec, matchTime);
    } else if (hasShotClock && attackTime > 0 && attackTime <= kLastOfAttack) {
        Tick(Sound::Foul3Sec, attackTime);
    }

    if (stateBeginCountTime > 0 && stateBeginCountTime < 3) TryPlay(Sound::GameBegin3Sec, 1);

    constexpr Sound kVoices[] = {Sound::TimeCount1, Sound::TimeCount2, Sound::TimeCount3, Sound::TimeCount4,
                                 Sound::TimeCount5};
    if (hasShotClock && matchTime > 0 && matchTime <= 5)
        TryPlay(kVoices[static_cast<int>(std::ceil(matchTime)) - 1], 10);
}

// Plays a tick when a new second of the clock begins. Waiting for a second after the last tick instead would add a
// frame's delay to each.
void GameTimeView::Tick(MatchSoundEvent sound, float secondsLeft) {
    const int second = static_cast<int>(std::ceil(secondsLeft));
    if (std::exchange(m_tickedSeconds[sound], second) != second) MatchSoundPlayer::Instance().PlaySound(sound);
}

void GameTimeView::TryPlay(MatchSoundEvent sound, float interval) {
    const double now = World::Instance().time().now;
    const auto last = m_lastPlayed.find(sound);
    if (last != m_lastPlayed.end() && now - last->second <= interval) return;
    m_lastPlayed[sound] = now;
    MatchSoundPlayer::Instance().PlaySound(sound);
}

// ---- events of the engine

void GameTimeView::OnSwitchRole() {
    if (_matchView.m_uiMatch && isBallHeld() && isInPlay()) _matchView.m_uiMatch->Show24CounterUI(true);
}

void GameTimeView::OnEnterState(MatchState* lastState, MatchState* state) {
    const bool wasBeginning = lastState && lastState->m_eState == MatchStateType::eBegin;
    const bool hasCountdown = _matchView.match()->TimmingOnStarting();  // drills have none
    if (wasBeginning && hasCountdown && state->m_eState == MatchStateType::ePlaying) PlayGo();
    IMatchUI* const hud = _matchView.m_uiMatch;
    if (!hud) return;
    switch (state->m_eState) {
        case MatchStateType::eBegin:
        case MatchStateType::ePlaying:
            if (isBallHeld() && _gameTime.m_game24CountEnable()) hud->Show24CounterUI(true);
            break;
        case MatchStateType::ePlayerCloseUp:
        case MatchStateType::eOverTime:
            hud->Show24CounterUI(false);
            break;
        default:
            break;
    }
}

void GameTimeView::OnToggleMatchTimeEnable(bool enable) {
    if (_matchView.m_uiMatch) _matchView.m_uiMatch->ShowGameCounterUI(_gameTime.m_gameMatchCountEnable());
}

void GameTimeView::OnToggleAttackTimeEnable(bool enable) {
    if (_matchView.m_uiMatch) _matchView.m_uiMatch->Show24CounterUI(_gameTime.m_game24CountEnable());
}

void GameTimeView::OnSetAttackTime(IM::Number attackTime) {
    if (!_matchView.m_uiMatch || !_gameTime.m_game24CountEnable()) return;
    _matchView.m_uiMatch->Update24CountTime(ToFloat(_gameTime.m_count24Time()), _gameTime.m_count24TimeStop, true);
}

// Plays the horn here, because OnUpdate() would miss the end: a clock stops in the same simulation step in which it
// runs out.
void GameTimeView::OnMatchTimeUp() {
    TryPlay(MatchSoundEvent::Last0Sec, 5);
    if (!_matchView.m_uiMatch) return;
    if (_gameTime.m_game24CountEnable()) _matchView.m_uiMatch->Update24CountTime(0, false, false);
    _matchView.m_uiMatch->UpdateGameTime(ToFloat(_gameTime.remainingTime));
}

void GameTimeView::OnAttackTimeUp() {
    if (!isInPlay()) return;
    // If the last shot of the match touches the rim, the shot clock starts again, although no match time is left. The
    // end of that shot clock has no horn.
    if (_gameTime.remainingTime > IM::Number::zero) TryPlay(MatchSoundEvent::Foul, 5);
    if (_matchView.m_uiMatch) _matchView.m_uiMatch->Update24CountTime(0, false, false);
}

}  // namespace hc
