/*
 * Connects the HUD, the conveyor and the balls on the court for both storm modes. Each derived
 * class calls CreateStormHud from CreateCustomGUI with its own start time, which also builds the
 * belt. From then on OnBallCreated hides a new ball and puts it on the belt, and TakeFromConveyor
 * reverses this when the computer player grabs the ball. Score and grab events show the combo and
 * opportunity tips, which are hidden either by a later event or by a coroutine that watches the
 * mode in every frame.
 */
#include "client/views/modes/MatchView_Storm.h"

#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIMatchBlockStorm.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/modes/ConveyorBall.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_BlockStorm.h"
#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"
#include "matchcore/players/Player.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {
constexpr const char* kConveyor = "Prefab/GUI/BallConveyor";
}

// ---- MatchView_Storm, the base class of both storm modes

MatchView_Storm::MatchView_Storm(GameMatch& match, std::string hudPath)
    : MatchView_MiniGame(match), m_hudPath(std::move(hudPath)) {
    m_bShowGoalUIEffect = false;
}

// Defined here because the header only declares ConveyorBelt, and the unique_ptr needs the
// complete type to delete it.
MatchView_Storm::~MatchView_Storm() = default;

// The scene notifies this view after SceneView, which has to create the view of a new ball first.
void MatchView_Storm::RegisterListeners() {
    MatchView::RegisterListeners();
    _match.mCurScene->AddListener(this, 1);
}

void MatchView_Storm::UnregisterListeners() {
    _match.mCurScene->RemoveListener(this);
    MatchView::UnregisterListeners();
}

void MatchView_Storm::InitPreloadList(PreloadList& list) {
    MatchView::InitPreloadList(list);
    // Comes after the base call, so that a standard HUD which that call lists is dropped in favour
    // of this mode's own.
    list.Erase(ViewPaths::kHud);
    list.InsertUnique(m_hudPath, 1);
    list.InsertUnique(kConveyor, 1);
}

bool MatchView_Storm::CreateStormHud(IM::Number time) {
    if (!TakeHud(m_hudPath)) return false;
    m_uiMatch->timerBoard()->isChronograph = true;
    m_uiMatch->timerBoard()->UpdateTime(ToFloat(time));

    ballConveyor = TakeFromPool(kConveyor, m_uiMatch.object.get());
    ConveyorBall* const model =
        ballConveyor ? ballConveyor->GetComponentBelow<ConveyorBall>(Inactive::Include) : nullptr;
    // Still a success, because the HUD works without a conveyor. m_belt then stays null, and its
    // users check for that.
    if (!model) return true;
    ballConveyor->SetActive(true);
    m_belt = std::make_unique<ConveyorBelt>(*model);
    // Balls created before the belt existed could not join it, so they are added now. A ball that
    // already has an owner has left the queue and stays out.
    for (const auto& ball : _match.mCurScene->balls) {
        if (!ball->m_owner()) OnBallCreated(ball.get());
    }
    return true;
}

void MatchView_Storm::OnUpdate(float deltaTime) {
    MatchView::OnUpdate(deltaTime);
    const GameTime& clock = *_match.m_gameTime;
    // While the clock is stopped, the board keeps the last time written to it.
    if (m_uiMatch && clock.m_gameMatchCountEnable() && !clock.m_gameMatchCountStop) {
        m_uiMatch->timerBoard()->UpdateTime(ToFloat(clock.remainingTime));
    }
}

void MatchView_Storm::OnDestroy() {
    // The belt was built on a component of ballConveyor, so it goes first. The conveyor is a child
    // of the HUD and must be returned before the base class puts the HUD away.
    m_belt.reset();
    ReturnToPool(ballConveyor, kConveyor);
    MatchView::OnDestroy();
}

void MatchView_Storm::OnBallCreated(UBasketball* ball) {
    if (BallView* const view = sceneView()->GetBallView(ball->m_id)) view->SetVisible(false);
    if (m_belt) m_belt->AddNewBall(ball->m_special);
}

void MatchView_Storm::TakeFromConveyor(const UBasketball& ball) {
    // A ball that the computer player takes for the second time is visible, and has already left the conveyor.
    BallView* const view = sceneView()->GetBallView(ball.m_id);
    // Visibility doubles as the mark of a ball that is still on the conveyor, so each ball removes
    // at most one item.
    if (!view || view->isVisible()) return;
    view->SetVisible(true);
    // Removes the front item without checking which ball it stands for. The balls therefore have
    // to be taken in the order in which they were added.
    if (m_belt) m_belt->DestroyFront();
}

void MatchView_Storm::ShowCombo(uint32_t combo) {
    tipView()->ShowCombo(combo);
    tipView()->ShowComboBonus(ConfigManager::GetConfig<GameModeConfig>()->GetComboBonus(_match.matchType(), combo));
}

void MatchView_Storm::HideCombo() {
    tipView()->HideCombo();
    tipView()->HideComboBonus();
}

// ---- block storm

MatchView_BlockStorm::MatchView_BlockStorm(GameMatch_BlockStorm& match)
    : MatchView_Storm(match, "Prefab/GUI/UIMatchBlockStorm"), m_storm(match) {}

void MatchView_BlockStorm::CreateCustomGUI() {
    if (!CreateStormHud(_match.m_gameTime->matchTime())) return;
    uiMatch = m_uiMatch.object->GetComponent<UIMatchBlockStorm>();
    uiMatch->set_maxScore(m_storm.oneStarScore);
}

void MatchView_BlockStorm::OnScoreChanged(bool isHome, int32_t delta) {
    if (!isHome || !uiMatch) return;
    const int32_t score = _match.m_homeScore();
    uiMatch->set_score(score);
    // With star scores of 10, 20 and 30, a score of 20 gives two stars and a new maximum of 30.
    // Below 10 nothing changes here, and the maximum stays at the oneStarScore set in
    // CreateCustomGUI. From 30 on, the maximum remains 30.
    if (score >= m_storm.oneStarScore) {
        const bool hasTwo = score >= m_storm.twoStarScore;
        uiMatch->set_starNum(score >= m_storm.threeStarScore ? 3 : hasTwo ? 2 : 1);
        uiMatch->set_maxScore(hasTwo ? m_storm.threeStarScore : m_storm.twoStarScore);
    }
    if (m_storm.myCombo > 1) ShowCombo(m_storm.myCombo);
}

void MatchView_BlockStorm::OnGrabBall(UBasketball* ball, bool bCatch) {
    if (ball->m_owner() != m_storm.npc()) return;
    TakeFromConveyor(*ball);
    if (ball->m_special) StartCoroutine(ShowOpportunityWhileHeld());
}

Routine MatchView_BlockStorm::ShowOpportunityWhileHeld() {
    tipView()->ShowOpportunity();
    // The first check comes a frame after the grab, so the tip survives even if the mode has not
    // yet set the flag when it reports the grab.
    do {
        co_await NextFrame();
    } while (m_storm.npc()->m_bWithBall());
    tipView()->HideOpportunity();
}

bool MatchView_BlockStorm::IsLeaving(const Player& player) const {
    return &player == m_storm.npc() && m_storm.isAttackOver();
}

// ---- rebound storm

MatchView_ReboundStorm::MatchView_ReboundStorm(GameMatch_ReboundStorm& match)
    : MatchView_Storm(match, "Prefab/GUI/UIMatchReboundStorm"), m_storm(match) {}

void MatchView_ReboundStorm::RegisterListeners() {
    MatchView_Storm::RegisterListeners();
    m_timeUp = _match.m_gameTime->OnGameTimeUp.Add([this] { GameTimeUp(); });
}

void MatchView_ReboundStorm::UnregisterListeners() {
    m_timeUp = {};
    MatchView_Storm::UnregisterListeners();
}

void MatchView_ReboundStorm::CreateCustomGUI() {
    if (!CreateStormHud(_match.m_gameTime->remainingTime)) return;
    m_uiMatch->set_enableBack(_match.leagueType() != core::LeagueType::LT_ENTERTAINMENT);
}

void MatchView_ReboundStorm::GameTimeUp() {
    if (!m_uiMatch) return;
    m_uiMatch->set_enableBack(false);
    // OnUpdate writes only while the clock counts, so its last value could be slightly above zero
    // when the time is up.
    m_uiMatch->timerBoard()->UpdateTime(0);
}

// Only shows the combo, because MatchView writes the scores to the HUD in every frame.
void MatchView_ReboundStorm::OnScoreChanged(bool isHome, int32_t delta) {
    if (isHome && m_storm.homeCombo > 1) StartCoroutine(ShowComboWhileItLasts());
}

// Each score in a combo starts another of these routines, so several can wait side by side. All of
// them end once the combo is 1 or less, and hiding the tip again changes nothing.
Routine MatchView_ReboundStorm::ShowComboWhileItLasts() {
    ShowCombo(m_storm.homeCombo);
    while (m_storm.homeCombo > 1) co_await NextFrame();
    HideCombo();
}

void MatchView_ReboundStorm::OnGrabBall(UBasketball* ball, bool bCatch) {
    if (ball->m_owner() != m_storm.m_shooter()) return;
    TakeFromConveyor(*ball);
    if (ball->m_special) tipView()->ShowOpportunity();
}

// Returns true for the shooter when his shot is over. The mode then moves him to the position of his next shot.
bool MatchView_ReboundStorm::IsLeaving(const Player& player) const {
    const UBasketball* const ball = m_storm.m_currBall();
    // The null check has to come first, as the state is read from the ball. A shooter who still
    // holds the ball is not leaving, whatever its state.
    if (!ball || &player != m_storm.m_shooter() || ball->m_owner() == &player) return false;
    const BallState state = ball->m_ballState();
    return state == BallState::eRebound || state == BallState::eLoseBall || state == BallState::eUseBall;
}

void MatchView_ReboundStorm::OnDropBall(UBasketball* ball) {
    if (ball->m_special && ball->m_owner() == m_storm.m_shooter()) tipView()->HideOpportunity();
}

}  // namespace hc
