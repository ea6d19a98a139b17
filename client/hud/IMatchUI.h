// The HUD as the views of a match see it. They decide what is shown when; the HUD decides how. The ordinary one is
// UIMatch. The two storm modes have their own, which throw Error when asked to show what they don't have.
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

// In how many of points, rebounds, assists and blocks the local player has reached ten.
enum class AchieveMent : int32_t { None = 1, Double_Double, Triple_Double, Quadruple_Double };
HC_ENUM_NAMES(AchieveMent, None, Double_Double, Triple_Double, Quadruple_Double)

// UIMatch::MSGType: the shot clock ran out; the ball must first go behind the three-point line.
enum class MatchUIMessage : int32_t { eFoul_24, eCheckBall };
HC_ENUM_NAMES(MatchUIMessage, eFoul_24, eCheckBall)

class IMatchUI {
public:
    using MSGType = MatchUIMessage;

    virtual ~IMatchUI() = default;

    // Once, right after it was taken from its pool.
    virtual void set_matchView(MatchView* matchView) = 0;

    // --- its parts. Left is the local player's side.
    virtual SceneObject& gameObject() const = 0;
    virtual Transform& transform() const = 0;
    virtual TimerBoard* timerBoard() const = 0;
    virtual SceneObject* leftBall() const = 0;
    virtual SceneObject* rightBall() const = 0;
    virtual SceneObject* goExit() const = 0;  // the pause button; its click comes through its EventListener
    virtual ScoreBoard_new* leftScoreBoard() const = 0;
    virtual ScoreBoard_new* rightScoreBoard() const = 0;
    virtual UIMatchMessageBlob* m_msgHomeBlobs() const = 0;
    virtual UIMatchMessageBlob* m_msgAwayBlobs() const = 0;

    // --- what they show
    virtual void set_leftScore(int32_t score) = 0;
    virtual void set_rightScore(int32_t score) = 0;
    virtual void set_winScore(int32_t score) = 0;
    virtual void set_enableBack(bool enable) = 0;  // the pause button
    virtual void set_spritePrefix(const std::string& prefix) = 0;
    virtual void set_digitCount(int32_t count) = 0;
    virtual void UpdateGameTime(float seconds) = 0;
    virtual void ShowGameCounterUI(bool show) = 0;  // off: the sign for endless
    virtual void ShowMvpAnimate(PlayerView* playerView) = 0;
    virtual void ShowMsg(MSGType msg, bool show) = 0;
    virtual void Show24CounterUI(bool show) = 0;
    virtual void Update24CountTime(float time, bool stop, bool invalidate) = 0;
    virtual void ShowScoreGoal(UBasketball* ball) = 0;
    // Points at the shot clock, with a copy of that template.
    virtual void HightlightTime(bool highlight, const SceneObject* effectTemplate) = 0;
    virtual void VisibleScoreBoardUI(bool visible) = 0;
    virtual void UpdateStatistics(uint32_t score, uint32_t rebound, uint32_t assist, uint32_t block, bool init) = 0;
    virtual void UpdateStatisticsAchieveMent(AchieveMent achievement) = 0;
    virtual void EnableStatisticsVisible(bool enable) = 0;

    // Before it goes back to its pool.
    virtual void Destroy() = 0;
};

}  // namespace hc
