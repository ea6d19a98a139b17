/*
 * Extends MatchView with the rules of GameMatch_BullFight: its own HUD settings, a counter that
 * disappears while the players walk to their positions, and its own treatment of long shots and
 * draws. The match's events and state changes drive the HUD, which may be absent, so m_uiMatch is
 * checked before use. OnGoal() and EnablePlayerTips() work together through m_showShootFarTip.
 */
#include "client/views/modes/MatchView_BullFight.h"

#include "base/ClassInfo.h"
#include "client/hud/IMatchUI.h"
#include "client/hud/boards/ScoreBoard_new.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/resources/ResourceTag.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_BullFight.h"
#include "matchcore/players/Player.h"
#include "stage/objects/SceneObject.h"

namespace hc {

MatchView_BullFight::MatchView_BullFight(GameMatch_BullFight& match) : MatchView(match), m_fight(match) {}

void MatchView_BullFight::RegisterListeners() {
    MatchView::RegisterListeners();
    m_walkBegins = m_fight.onStartPositioning.Add([this] { ShowPositioning(true); });
    m_walkEnds = m_fight.onEndPositioning.Add([this] { ShowPositioning(false); });
}

void MatchView_BullFight::UnregisterListeners() {
    // Assigning an empty subscription gives up the old one. The callbacks capture `this`, so they
    // mustn't outlive the view.
    m_walkBegins = {};
    m_walkEnds = {};
    MatchView::UnregisterListeners();
}

void MatchView_BullFight::CreateCustomGUI() {
    MatchView::CreateCustomGUI();
    if (!m_uiMatch) return;
    m_uiMatch->set_winScore(m_fight.WIN_SCORE);
    m_uiMatch->timerBoard()->isChronograph = false;
    m_uiMatch->leftScoreBoard()->gap = m_uiMatch->rightScoreBoard()->gap = 0;
    m_uiMatch->set_digitCount(2);
}

// SlotMachine belongs to `hallui`, a higher module. So it is accessed by reflection.
void MatchView_BullFight::CreateSlotMachine() {
    slotMachine = UIManager::Current()->CreateUI("Prefab/GUI/SlotMachine", nullptr, ResourceTag::etGameMatch);
    if (!slotMachine) return;
    const auto [info, self] = slotMachine->GetDescribed("SlotMachine");
    // Reflection sets the member from text, hence the number in quotes.
    if (info) info->SetText(self, "itemCount", "4");
    slotMachine->SetActive(false);
}

void MatchView_BullFight::ShowPositioning(bool isWalking) {
    constexpr const char* kWord = "gameInterface_text_ChangeBall";
    // The counter and the tip replace each other: one is visible while the players walk, the other
    // afterwards.
    if (m_uiMatch) m_uiMatch->Show24CounterUI(!isWalking);
    isWalking ? tipView()->ShowAnimTip(kWord) : tipView()->HideAnimTip(kWord);
}

void MatchView_BullFight::OnEnterState(MatchState* lastState, MatchState* state) {
    using enum MatchStateType;
    MatchView::OnEnterState(lastState, state);
    const MatchStateType type = state->m_eState;
    // Only these three states touch the counter: eBegin shows it, the other two hide it. In any
    // other state it stays as it is.
    if (m_uiMatch && (type == eBegin || type == eFreeThrowStart || type == ePlayerCloseUp)) {
        m_uiMatch->Show24CounterUI(type == eBegin);
    }
}

// Shows a tip only for a PT_3 goal by the main role, and not once the match is in eFreeThrowStart.
// In this mode such a goal gets the "2point" text.
void MatchView_BullFight::OnGoal(UBasket* basket, UBasketball* ball) {
    const bool isMyLongShot = ball->m_pt == CoreConst::PT_3 && ball->m_actor == mainRole();
    if (!isMyLongShot || _match.curState() == MatchStateType::eFreeThrowStart) return;
    // EnablePlayerTips() returns true while this flag is set. It is cleared right after the call,
    // so that other tips for the same goal remain switched off.
    m_showShootFarTip = true;
    tipView()->ShowBasketTip(ball->m_actor, "gameInterface_tip_2point");
    m_showShootFarTip = false;
}

// A draw counts as a defeat for the main role, so the rival team wins. The base class decides if
// there is no main role, if a result by forfeit is known, or if the scores differ.
Team* MatchView_BullFight::GetWinTeam() const {
    const bool losesDraw = mainRole() && !MatchMsgCenter::Instance().hasWonByForfeit().has_value();
    return _match.IsDraw() && losesDraw ? mainRole()->rivalTeam() : MatchView::GetWinTeam();
}

bool MatchView_BullFight::EnablePlayerTips() const {
    const UBasketball* const ball = _match.mCurScene->mBall();
    // Tips are off only while the ball counts as a PT_3 goal and OnGoal() isn't showing its own
    // tip. Without a ball they are on.
    return !ball || !ball->m_bGoal || ball->m_pt != CoreConst::PT_3 || m_showShootFarTip;
}

}  // namespace hc
