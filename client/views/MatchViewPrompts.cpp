// MatchView's responses to the engine's events: prompts, achievement cards, markers on the floor, speech bubbles.
#include <algorithm>

#include "client/account/MainPlayer.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/hud/HudParts.h"
#include "client/hud/IMatchUI.h"
#include "client/hud/MatchSoundView.h"
#include "client/hud/boards/UIMatchMessageBlob.h"
#include "client/hud/input/ValidCommands.h"
#include "client/hud/tips/MatchAchievementConfig.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/ui/UIManager.h"
#include "client/views/MatchView.h"
#include "client/views/RenderQueue.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/effects/FlyingScreenshot.h"
#include "client/views/readouts/AssistTipView.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

// ---- scores

void MatchView::OnScoreChanged(bool isHome, int32_t delta) {
    const MatchStateType state = _match.curState();
    const Player* const me = mainRole();
    // Before play begins a change of score needs no prompt, and without a local player there is no
    // side to judge it from.
    if (delta == 0 || !me || state == MatchStateType::eNone || state == MatchStateType::eBegin) return;

    const bool amHome = me->m_team->m_side == TeamSide::eHome;
    const int32_t home = _match.m_homeScore(), away = _match.m_awayScore();
    // Turns home and away into mine and theirs. If the local player is in the away team, a home
    // basket of 2 that makes it 6:9 is passed on as mine 9, theirs 6 and a gain of 0, which marks
    // it as the opponents' basket.
    ShowScorePrompt(amHome ? home : away, amHome ? away : home, isHome == amHome ? delta : 0);
}

// Picks at most one prompt from the score after the change. The old prompt is hidden before the
// first return, so it goes away even if nothing replaces it.
void MatchView::ShowScorePrompt(int32_t mine, int32_t theirs, int32_t myGain) {
    constexpr int32_t kOneShot = 3;
    constexpr IM::Number kLate = IM::Number::FromInt(30);
    // A prompt that is still shown would now be wrong.
    const bool isReplaced = tipView()->HideMatchPromptTip();
    // While neither team is above 3, the method ends before m_outscored can be set. An early lead
    // of 2:0 therefore doesn't count later as a lead that was lost.
    if (mine <= kOneShot && theirs <= kOneShot) return;

    const GameTime& clock = *_match.m_gameTime;
    // An overtime ends with its first basket, and a one-on-one match when somebody has three points.
    const bool isTooLate = clock.remainingTime == IM::Number::zero || clock.m_bOverTime ||
                           _match.matchType() == core::MatchType::MT_BULLFIGHT;
    const int32_t lead = mine - theirs;
    // At 4:7 the lead is -3, and the prompt appears whoever scored. At 10:7 it appears after a
    // basket of the local team. After one of the opponents, as from 10:5, it appears only in place
    // of a prompt that was just hidden.
    if (lead <= -kOneShot || (lead >= kOneShot && (myGain != 0 || isReplaced))) {
        tipView()->ShowMatchPromptTip(true, "", lead);
    } else if (lead < 0 && !isTooLate) {
        const bool isLate = clock.remainingTime < kLate;
        // Only deficits of 1 or 2 get here, because larger ones are handled above. With exactly 30
        // left on the clock, the text is still the second one.
        tipView()->ShowMatchPromptTip(false, isLate ? "STR_FIELD_PROMPT77" : "STR_FIELD_PROMPT78", 0);
    } else if (lead > 0 && myGain > lead && m_outscored) {
        // A gain larger than the lead means that the team was behind before this basket. From 8:9
        // a basket of 2 gives 10:9, and 2 > 1. From 8:8 it gives 10:8, and 2 > 2 fails. Together
        // with m_outscored, this is a lead won back.
        tipView()->ShowMatchPromptTip(false, "STR_FIELD_PROMPT82", 0);
    }
    // Must come after the test above, or the basket that brings the first lead would count as
    // winning it back.
    if (lead > 0) m_outscored = true;
}

// Shows an achievement card when a player reaches a new best value of the match. He gets one card for each level of a
// statistic, but cards of the highest level can repeat.
void MatchView::OnStatisticsUpdated(StatisticsType type, PlayerStatistics* stats) {
    constexpr uint32_t kHighestLevel = 3;
    if (!EnableMatchAchievement()) return;
    const Player* const player = &stats->player();
    const bool isMineInRanked = player == mainRole() && _match.leagueType() == core::LeagueType::LT_QUALIFYING;
    // Depends on the order of StatisticsType: types after Ground give cards only to the local
    // player, and only in a ranked match. A new type must be put on the right side of Ground.
    if (type > StatisticsType::Ground && !isMineInRanked) return;

    const uint32_t value = stats->GetStatValue(type);
    // The best value is shared by all players and starts at 0, so a value that only equals it
    // gives no card. It is raised even if no card follows.
    if (value <= highestAchievement[type]) return;
    highestAchievement[type] = value;

    const auto* const row = ConfigManager::GetConfig<MatchAchievementConfig>()->GetMatchAchievement(type, value);
    uint32_t& shownLevel = completedAchievement[{player, type}];
    // A player's shown level starts at 0. After a card of level 2, a new best that is still level
    // 2 shows nothing, but at level 3 each new best shows a card again.
    if (!row || (row->level != kHighestLevel && row->level <= shownLevel)) return;
    shownLevel = row->level;
    tipView()->ShowMatchAchievement(player, *row);
}

void MatchView::OnGoal(UBasket* basket, UBasketball* ball) {
    if (ball->m_pt == CoreConst::PT_3) tipView()->ShowBasketTip(ball->m_actor, "gameInterface_tip_3point");
    // m_bShowGoalUIEffect turns off only this effect of the HUD. The tip for a three-pointer still
    // appears.
    if (m_uiMatch && m_bShowGoalUIEffect) m_uiMatch->ShowScoreGoal(ball);
}

void MatchView::OnCriticalShoot(bool isMatchOver) {
    if (isMatchOver) tipView()->ShowFinalGoalTip();
}

void MatchView::OnSkillFailed(Player* player, Command cmd, SkillFailReason reason) {
    const bool isBeginner = MainPlayer::Instance().Level() < assistTipLevel;
    // A guard should leave rebounds to his team-mates, unless he has none.
    const bool isForMates = reason == SkillFailReason::BadPGRebound || reason == SkillFailReason::BadSGRebound;
    if (isForMates && player->m_team->GetMemberCount() == 1) return;
    // The view stays a listener while it is disabled, so enabled() has to be tested here. An
    // account at exactly assistTipLevel gets no hint.
    if (enabled() && isBeginner && player == mainRole()) assistTipView()->ShowTip(cmd, reason);
}

// ---- possession of the ball

void MatchView::OnGrabBall(UBasketball* ball, bool bCatch) {
    if (!m_uiMatch) return;
    // The left icon stands for the local account's team, whether it plays at home or away. The
    // other icon isn't touched, since OnDropBall() turns it off.
    SceneObject* const icon = IsOnMyTeam(ball->m_owner()) ? m_uiMatch->leftBall() : m_uiMatch->rightBall();
    if (icon) icon->SetActive(true);
}

void MatchView::OnDropBall(UBasketball* ball) {
    if (!m_uiMatch) return;
    SceneObject* const left = m_uiMatch->leftBall();
    SceneObject* const right = m_uiMatch->rightBall();
    // The owner decides which icon goes out, so the ball must still have its owner when this event
    // arrives. Otherwise both icons stay as they are.
    if (!ball || !ball->m_owner() || !left || !right) {
        return Debug::LogErrorFormat("pnk-OnDropBall is null {0}, {1}-{2}-", !ball, left ? left->name : "",
                                     right ? right->name : "");
    }
    (IsOnMyTeam(ball->m_owner()) ? left : right)->SetActive(false);
}

void MatchView::OnSwitchRole() {
    const bool isAwaysTurn = _match.m_awayTeam->m_role == MatchRole::eOffense;
    if (!isAwaysTurn || _match.curState() != MatchStateType::ePlaying || !EnableShowChangeBallMsg()) return;

    // The notice is taken from the pool at the first turnover that needs it, and then kept until
    // ReleaseMarkers(). Later turnovers only activate it and play its clip again.
    if (!m_goExchangeBall) {
        UIManager& screens = *UIManager::Current();
        m_goExchangeBall = TakeFromPool(ViewPaths::kExchangeBall, &screens.BasePanel());
        if (!m_goExchangeBall) return;
        screens.BringPanelForward(m_goExchangeBall.get());
    }
    m_goExchangeBall->SetActive(true);
    PlayClip(*m_goExchangeBall, "Msg_Exchangeball");
}

void MatchView::HideTurnoverNotice() const {
    if (m_goExchangeBall) m_goExchangeBall->SetActive(false);
}

// Shows the local player what he can still do when he has used up his dribble. This depends on his team, on the mode
// and, in a lesson, on the current step.
void MatchView::UpdateHoldTip() {
    const Player* const me = mainRole();
    const bool isStuck =
        me && me->m_bWithBall() && me->m_bMovedWithBall && me->m_StateMachine->IsIn(PlayerStateType::eHold);
    std::string tip;
    if (isStuck && _match.IsCommandValid(Command::Shoot)) {
        const bool canPass = me->m_team->GetMemberCount() > 1 && _match.IsCommandValid(Command::Pass);
        // Passing needs a team-mate as well as a valid command. A player who can't pass and must
        // first take the ball out gets no tip, because he can't usefully shoot either.
        if (canPass) {
            tip = "gameInterface_text_lock";
        } else if (!MustTakeBallOut(*me)) {
            tip = "gameInterface_text_shoot";
        }
    }
    // An unchanged tip is left alone, so that repeated calls don't hide it and show it again.
    if (tip == m_holdTip) return;
    // std::exchange stores the new sprite and hands over the old one, so the old tip is hidden
    // before the new one is shown.
    tipView()->HideAnimTip(std::exchange(m_holdTip, tip));
    if (!tip.empty()) tipView()->ShowAnimTip(tip);
}

// ---- markers on the floor

void MatchView::OnCheckBall() {
    const Player* const me = mainRole();
    // When the other team has to take the ball out, this also removes an indicator that is still
    // shown.
    if (!me || _match.m_ruler->m_toCheckBallTeam() != me->m_team) return _ShowCheckBallIndicator(false);

    const UBasketball* const ball = _match.mCurScene->mBall();
    if (!ball || !ball->m_owner()) return Debug::LogErrorFormat("pnk--mBall is null {0}--", !ball);
    if (_match.mCurScene->mGround->In3PointRange(ball->m_owner()->position().xz())) _ShowCheckBallIndicator(true);
}

void MatchView::OnEndCheckBall() {
    _ShowCheckBallIndicator(false);
}

void MatchView::_ShowCheckBallIndicator(bool bShow) {
    // Only the first request to show the line takes it from the pool; hiding never creates it.
    if (bShow && !mGoIndicator) mGoIndicator = TakeFromPool(ViewPaths::kThreePointLine, nullptr, {0, 0.01f, 0});
    if (mGoIndicator) {
        mGoIndicator->SetActive(bShow && !GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
        GameUtils::SetRenderQueue(mGoIndicator.get(), RenderQueue::IndicatorAod);
        const auto* const clips = mGoIndicator->GetComponentBelow<ClipPlayer>();
        // A clip that is already playing isn't started again, so repeated calls don't make it jump
        // back to its beginning.
        if (bShow && clips && !clips->isPlaying()) PlayOnlyClip(*mGoIndicator);
    }
    // The HUD's message follows bShow alone, so it appears even while the recording flag hides the
    // line on the floor.
    if (m_uiMatch) m_uiMatch->ShowMsg(MatchUIMessage::eCheckBall, bShow);
}

void MatchView::CreateReboundMarker() {
    m_goRebPlacementTip = TakeFromPool(ViewPaths::kBallMarker, nullptr, {}, 0.5f);
    // IndicatorRings is 2002 and IndicatorAod is 2003, so the three-point line is drawn over this
    // marker where they overlap.
    GameUtils::SetRenderQueue(m_goRebPlacementTip.get(), RenderQueue::IndicatorRings);
}

void MatchView::UpdateReboundMarker() {
    if (!m_goRebPlacementTip || _match.curState() != MatchStateType::ePlaying) return;
    const UBasketball* const ball = _match.mCurScene->mBall();
    const bool isComingDown = ball && (ball->m_ballState() == BallState::eRebound || ball->m_bGoal);
    // The marker is moved before it is activated, so it doesn't appear at its previous place
    // first. The small height lifts it off the floor.
    if (isComingDown)
        m_goRebPlacementTip->transform.set_position(ToStage(ball->m_reboundPlacement) + Vector3{0, 0.04f, 0});
    m_goRebPlacementTip->SetActive(isComingDown && !GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
}

void MatchView::ReleaseMarkers() {
    ReturnToPool(m_goExchangeBall, ViewPaths::kExchangeBall);
    ReturnToPool(m_goRebPlacementTip, ViewPaths::kBallMarker);
    ReturnToPool(mGoIndicator, ViewPaths::kThreePointLine);
    // The screenshot doesn't come from a pool, so it is destroyed instead of returned.
    if (screenNode) screenNode->Destroy();
}

// ---- quick messages

void MatchView::OnBroadcast(uint32_t msg_id, uint32_t char_id) {
    const std::vector<MatchMsg>& messages = ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs;
    const auto row = std::ranges::find(messages, msg_id, &MatchMsg::id);
    if (row == messages.end()) return Debug::LogError("Unable to find msg.");
    // The index comes from the network, so it may be wrong.
    const bool isPlayer = char_id < _match.playerMgr->players().size();
    if (!isPlayer) return Debug::LogErrorFormat("A message comes from player {0}, who isn't there.", char_id);

    // The row belongs to the configuration and is shared, so the sender is written into a copy.
    MatchMsg message = *row;
    message.playerId = char_id;
    const bool isHome = _match.playerMgr->players()[char_id]->m_team->m_side == TeamSide::eHome;
    // Without bubbles in the HUD, the sound below is still played.
    if (UIMatchMessageBlob* const blobs = messageBlobs(isHome)) blobs->AddNewBlob(message, isHome);
    if (auto* const sound = GetChild<MatchSoundView>(ViewType::Sound)) sound->OnBroadcast(message, char_id);
}

void MatchView::PlayMsgSound(const MatchMsg& msg) {
    if (auto* const sound = GetChild<MatchSoundView>(ViewType::Sound)) sound->OnBroadcast(msg, 0);
}

// ---- screenshot that covers a cut

void MatchView::KeepScreenShot(Camera* camera) {
    // A screenshot that is waiting or still flying blocks a new one, so there is one at a time.
    if (!EnableOpeningShow() || !EnableScreenShotAnim() || !enabled() || screenNode || !camera) return;
    if (FlyingScreenshot* const shot = FlyingScreenshot::Take(*camera, UIManager::Current()->BasePanel())) {
        screenNode = shot->object();
        // Being inactive is what marks the screenshot as kept; DropKeptScreenShot() and
        // ShowScreenShotAmination() both rely on this.
        screenNode->SetActive(false);
    }
}

void MatchView::DropKeptScreenShot() {
    // An active screenshot is already flying and is left to finish.
    if (screenNode && !screenNode->activeSelf()) screenNode->Destroy();
}

void MatchView::ShowScreenShotAmination(Camera* camera) {
    // Does nothing if a screenshot was kept earlier, so the older picture is the one that flies
    // away.
    KeepScreenShot(camera);
    if (!screenNode || screenNode->activeSelf()) return;
    screenNode->SetActive(true);

    // Chooses how the screenshot disappears: it flies to the upper left or the upper right, or it shrinks in the
    // middle. The probability of each is about a third.
    const int32_t way = CosmeticRandom::Instance().Range(0, 30);
    const bool isLeft = way <= 20;
    // Up to 10 there is no corner and the screenshot shrinks, 11 to 20 means left, and above 20
    // means right. For example, 15 flies left with 1.0 and 25 flies right with -1.0. Without a HUD
    // there is no corner, so it shrinks.
    const SceneObject* const corner = way > 10 && m_uiMatch.object
                                          ? m_uiMatch.object->Find(isLeft ? "screenRoot/tl/root" : "screenRoot/tr/root")
                                          : nullptr;
    FlyingScreenshot& shot = *screenNode->GetComponent<FlyingScreenshot>();
    if (corner) {
        shot.FlyPast(*corner, isLeft ? 1.0f : -1.0f);
    } else {
        shot.Vanish();
    }
}

}  // namespace hc
