// The interface through which the views of a match use the HUD. The views decide what is shown and when; the HUD
// decides how. Most modes use UIMatch. The two storm modes have their own HUDs, which lack some parts: functions for
// these do nothing, return nullptr or throw Error.
#pragma once

#include <cstdint>
#include <string>

#include "base/EnumNames.h"

namespace hc {

class MatchView;
class PlayerView;
class SceneObject;
class ScoreBoard_new;
class TimerBoard;
class Transform;
class UBasketball;
class UIMatchMessageBlob;

// Says in how many statistics (points, rebounds, assists and blocks) the local player has reached ten. None: fewer than
// two.
enum class AchieveMent : int32_t { None = 1, Double_Double, Triple_Double, Quadruple_Double };
HC_ENUM_NAMES(AchieveMent, None, Double_Double, Triple_Double, Quadruple_Double)

// Messages of the HUD. eFoul_24: the shot clock has run out. eCheckBall: before an attack, the ball must be taken
// behind the three-point line.
enum class MatchUIMessage : int32_t { eFoul_24, eCheckBall };
HC_ENUM_NAMES(MatchUIMessage, eFoul_24, eCheckBall)

class IMatchUI {
public:
    using MSGType = MatchUIMessage;

    virtual ~IMatchUI() = default;

    // Call this once, right after taking the HUD from its pool.
    virtual void set_matchView(MatchView* matchView) = 0;

    // --- the HUD's parts; left is the local player's side
    virtual SceneObject& gameObject() const = 0;
    virtual Transform& transform() const = 0;
    virtual TimerBoard* timerBoard() const = 0;
    virtual SceneObject* leftBall() const = 0;
    virtual SceneObject* rightBall() const = 0;
    virtual SceneObject* goExit() const = 0;  // the pause button; use its EventListener to react to clicks
    virtual ScoreBoard_new* leftScoreBoard() const = 0;
    virtual ScoreBoard_new* rightScoreBoard() const = 0;
    virtual UIMatchMessageBlob* m_msgHomeBlobs() const = 0;
    virtual UIMatchMessageBlob* m_msgAwayBlobs() const = 0;

    // --- what the parts show
    virtual void set_leftScore(int32_t score) = 0;
    virtual void set_rightScore(int32_t score) = 0;
    virtual void set_winScore(int32_t score) = 0;  // the score that wins the match; no HUD shows it
    virtual void set_enableBack(bool enable) = 0;  // shows or hides the pause button
    virtual void set_spritePrefix(const std::string& prefix) = 0;
    virtual void set_digitCount(int32_t count) = 0;
    virtual void UpdateGameTime(float seconds) = 0;
    virtual void ShowGameCounterUI(bool show) = 0;  // if false, an infinity sign replaces the digits
    virtual void ShowMvpAnimate(PlayerView* playerView) = 0;
    virtual void ShowMsg(MSGType msg, bool show) = 0;
    virtual void Show24CounterUI(bool show) = 0;
    virtual void Update24CountTime(float time, bool stop, bool invalidate) = 0;
    virtual void ShowScoreGoal(UBasketball* ball) = 0;
    // Marks the shot clock with a copy of `effectTemplate`, or removes that copy.
    virtual void HightlightTime(bool highlight, const SceneObject* effectTemplate) = 0;
    virtual void VisibleScoreBoardUI(bool visible) = 0;
    virtual void UpdateStatistics(uint32_t score, uint32_t rebound, uint32_t assist, uint32_t block, bool init) = 0;
    virtual void UpdateStatisticsAchieveMent(AchieveMent achievement) = 0;
    virtual void EnableStatisticsVisible(bool enable) = 0;

    // Call this before returning the HUD to its pool.
    virtual void Destroy() = 0;
};

}  // namespace hc
