/*
 * Paces a row of attacks with one timer. The ball's own events report the shot, the dunk, the goal
 * or rebound and the ground contact, while a block arrives as an animation event from the blocker
 * and scores at once. Ground contact, or a catch during the block, starts timerRefresh, which
 * leads to OnRefresh(): the old ball goes, and the attacker gets a new position and a new ball.
 * The flag blocked links these steps: a shot clears it, a block sets it, and the shot's end reads
 * it to keep or break the combo.
 */
#include "matchcore/engine/modes/GameMatch_BlockStorm.h"

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/ai/modes/AISystem_BlockStorm.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// The pieces are views into text, so text must outlive them. Surplus pieces are no error: with
// least = 3, "a&b" throws, but "a&b&c&d" returns four pieces.
std::vector<std::string_view> Pieces(const std::string& text, size_t least) {
    std::vector<std::string_view> pieces = Split(text, '&');
    if (pieces.size() < least) throw FormatError(Format("\"{0}\" says less than block storm needs.", text));
    return pieces;
}

}  // namespace

void GameMatch_BlockStorm::Init() {
    GameMatch_Storm::Init();
    // Three is the least, because ResetPlayerPos() reads the point at index 2.
    RequirePoints(tables->points.BlockStormPos.npc_transforms, 3);
    if (!gameMode) throw MissingError("Block storm is played in a game mode only.");
    const auto rules = Pieces(gameMode->additionalInfo, 3);
    specialBallRate = Number::Parse(rules[0]);
    normalBallScore = ParseStrict<int32_t>(rules[1]);
    specialBallScore = ParseStrict<int32_t>(rules[2]);
    // Level data is optional: without it, the attack interval and the star scores keep their
    // defaults. If there is some, it must have all four pieces.
    if (gameMode->extraLevelInfo.empty()) return;
    const auto level = Pieces(gameMode->extraLevelInfo, 4);
    npcAttackInterval = Number::Parse(level[0]);
    oneStarScore = ParseStrict<int32_t>(level[1]);
    twoStarScore = ParseStrict<int32_t>(level[2]);
    threeStarScore = ParseStrict<int32_t>(level[3]);
}

std::unique_ptr<AISystem> GameMatch_BlockStorm::CreateAISystem(Player* player) {
    return std::make_unique<AISystem_BlockStorm>(*this, *player, player->AIID);
}

void GameMatch_BlockStorm::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_Storm::OnGameBegin(resp);
    mainRole()->set_operMode(PlayerOperMode::Input);
    mainRole()->m_StateMachine->SetState(PlayerStateType::eStand, true);
    m_homeTeam->m_role = MatchRole::eDefense;
    // Blocks are scored in OnEvent(), which hears of them through this subscription.
    mainRole()->eventHandler->AddListener(this, 0);

    PlayerStateMachine& states = *npc()->m_StateMachine;
    states.ReplaceState(std::make_unique<PlayerState_Knocked_NoHold>(states, *this));
    npc()->set_operMode(PlayerOperMode::AI);
    m_awayTeam->m_role = MatchRole::eOffense;
    // Nobody may pick up balls, because each ball is destroyed after its attack.
    for (Player* player : *playerMgr) player->m_alwaysForbiddenPickup = true;
    AssumeDefenseTarget();

    // With oneStarScore = 50, the attacker's side starts at 49, so 49 points only draw level and
    // the 50th wins.
    set_m_awayScore(oneStarScore - 1);  // so that the person wins with oneStarScore points
    m_gameTime->m_gameMatchCountStop = true;
    m_gameTime->remainingTime = m_gameTime->matchTime();
    m_stateMachine->SetState(MatchStateType::eShowRule);
    FillQueue();
}

void GameMatch_BlockStorm::ResetPlayerPos() {
    Place(*mainRole(), MatchUtils::Horizontal(mCurScene->mBasket->m_vShootTarget()), -Vector3::forward);
    ResetNPC(tables->points.BlockStormPos.npc_transforms[2]);
}

void GameMatch_BlockStorm::ResetNPC(const IM::Transform& trans) {
    Place(*npc(), trans.position, Vector3::forward);
}

// There is no timer until a ball has first hit the ground or been caught in a block.
void GameMatch_BlockStorm::GameUpdate(Number dt) {
    GameMatch_Storm::GameUpdate(dt);
    if (timerRefresh) timerRefresh->Update(dt);
}

UBasketball* GameMatch_BlockStorm::CreateBall() {
    // Drawn before the ball is created, so one random number is used up even if no ball comes
    // back.
    const bool isSpecial = m_random->value() < specialBallRate;
    UBasketball* ball = mCurScene->CreateBall(isSpecial);
    if (!ball) return nullptr;
    // The ball keeps these subscriptions, so they end when OnRefresh() destroys it, and each new
    // ball needs its own.
    ball->Keep(ball->onShootGoal.Add([this](UBasketball*) { OnShootOver(); }));
    ball->Keep(ball->onRebound.Add([this](UBasketball*) { OnShootOver(); }));
    ball->Keep(ball->onDunk.Add([this](UBasketball*, bool) { OnDunk(); }));
    ball->Keep(ball->onShoot.Add([this](UBasketball*) { blocked = false; }));
    ball->Keep(ball->onHitGround.Add([this](UBasketball*) { OnHitGround(); }));
    ball->Keep(ball->onGrab.Add([this](UBasketball* b) { OnGrab(*b); }));
    ball->set_position({Number::zero, Number::Parts(0, 200), Number::FromInt(-5)});
    return ball;
}

// ------------------------------------------------------------------------------------------------------------- attacks

void GameMatch_BlockStorm::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (animEvent != AnimEvent::eBlock || sender != mainRole() || curState() != MatchStateType::ePlaying) return;
    const UBasketball* ball = m_currBall();
    // Counted before the gain is worked out, so the first block of a row passes 1 to ComboGain().
    // If there is no current ball, the block counts as one of a normal ball.
    ++myCombo;
    AddScore(*m_homeTeam, ComboGain(myCombo, ball && ball->m_special ? specialBallScore : normalBallScore));
    mainRole()->mStatistics->set_success_block_times(static_cast<uint32_t>(m_homeScore()));
    blocked = true;
}

// Called for a goal and for a rebound. A blocked shot that ends in a rebound finds blocked still
// set, and the combo survives.
void GameMatch_BlockStorm::OnShootOver() {
    if (!blocked) myCombo = 0;
}

// Any dunk breaks the combo, whether it goes in or not.
void GameMatch_BlockStorm::OnDunk() {
    blocked = false;
    myCombo = 0;
}

// Ends an attack, and starts the timer for the next one.
void GameMatch_BlockStorm::OnHitGround() {
    // Further bounces don't prolong the wait, because they only clear a flag that is already
    // clear. With an interval of 3 seconds, the next attack comes 3 seconds after the first
    // contact, however often the ball bounces.
    if (!timerRefresh) timerRefresh = std::make_unique<MatchTimer>(npcAttackInterval, [this] { OnRefresh(); });
    timerRefresh->stop = false;
}

// The attacker's own grabs fail the owner test, and leave the timer alone.
void GameMatch_BlockStorm::OnGrab(const UBasketball& ball) {
    // If the blocker catches the ball, it won't hit the ground, so the attack ends here.
    if (ball.m_owner() == mainRole() && mainRole()->m_StateMachine->IsIn(PlayerStateType::eBlock)) OnHitGround();
}

void GameMatch_BlockStorm::OnRefresh() {
    // Must come before DestroyBall(), so that no player is left holding a destroyed ball.
    for (Player* player : {mainRole(), npc()}) {
        if (player->m_bWithBall()) player->DropBall();
    }
    mCurScene->DestroyBall(mCurScene->mBall());
    FillQueue();
    // This runs as the timer's own callback, so the timer is stopped and rewound, not deleted. The
    // next ground contact then starts a full interval.
    timerRefresh->stop = true;
    timerRefresh->Reset();
    blocked = false;
    // Outside of play, the ball is still replaced, but no new attack starts.
    if (curState() != MatchStateType::ePlaying) return;
    // With three points, the call below is Range(0, 2), which gives 0 or 1.
    const auto& points = tables->points.BlockStormPos.npc_transforms;
    // Never picks the last point, because Range() already excludes its upper limit. The "- 1" must stay all the same,
    // because all clients pick a point like this.
    ResetNPC(points[static_cast<size_t>(m_random->Range(0, static_cast<int64_t>(points.size()) - 1))]);
    FetchBall(npc());
}

}  // namespace hc
