/*
 * Lets a free throw settle who attacks first, and then swaps the roles whenever the defender wins
 * the ball. After a free throw, OnHitGround() notes in m_needSwitchRole whether it missed, and
 * Reset() acts on that note. In play, OnGrab() starts a walk: WalkBack() puts both players under
 * AI control, gives them targets and swaps the roles at once. The walk ends in
 * EndSwitchPositioning(), which returns control to persons who are online. Changes of
 * _inPositioning go through set_m_inPositioning(), which also drives the 24-second clock and tells
 * subscribers.
 */
#include "matchcore/engine/modes/GameMatch_BullFight.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/ai/AISystem_Assist.h"
#include "matchcore/ai/modes/AISystem_BullFight.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;
using IM::Vector3;

void GameMatch_BullFight::Init() {
    GameMatch_Special::Init();
    // WalkBack() uses the first point of both lists as a walking target.
    RequirePoints(tables->points.BeginPos.offenses_transform, 1);
    RequirePoints(tables->points.BeginPos.defenses_transform, 1);
    // The timer stays idle until a free throw lands or a walk begins.
    timerReset.stop = true;
    m_gameTime->InfiniteGameMode(LIMIT_TIME);
}

std::unique_ptr<AISystem> GameMatch_BullFight::CreateAISystem(Player* player) {
    return std::make_unique<AISystem_BullFight>(*this, *player);
}

// OnGameBegin() relies on this check: if its chosen thrower is an NPC, it takes the other player
// without testing him.
void GameMatch_BullFight::CheckLineUp() const {
    GameMatch_Special::CheckLineUp();
    if (std::ranges::all_of(*playerMgr, &Player::isNPC)) {
        throw MissingError("A bull fight needs a person for its free throw.");
    }
}

void GameMatch_BullFight::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_Special::OnGameBegin(resp);
    CreateBall();
    // Everyone starts under AI control, and only the thrower is switched to input below. The other
    // person gets control in EndSwitchPositioning().
    for (Player* player : *playerMgr) player->set_operMode(PlayerOperMode::AI);
    homePlayerAIState = PositioningStateOf(*homePlayer);
    awayPlayerAIState = PositioningStateOf(*awayPlayer);
    m_thrower = isPVP() ? RandomThrowStartPlayer() : homePlayer;
    // If the home player is an NPC and the away player a person, the away player throws, even
    // though homePlayer was chosen above.
    if (m_thrower->isNPC()) m_thrower = m_thrower == homePlayer ? awayPlayer : homePlayer;  // must be a person
    m_thrower->set_operMode(PlayerOperMode::Input);
    AssumeDefenseTarget();
    EnterFirstState();
}

// Call this once per player, since each call adds another subscription to m_arrivals. The returned
// state stays with the player's AI, and WalkBack() writes the target into it.
AI_BullFight_Positioning* GameMatch_BullFight::PositioningStateOf(const Player& player) {
    auto* walk = player.m_aiMgr->GetState<AI_BullFight_Positioning>(AIStateType::eBullFight_Positioning);
    if (!walk) throw MissingError("A player of a bull fight can't walk back.");
    m_arrivals.push_back(walk->onArrive.Add([this](AI_BullFight_Positioning*) { OnArrive(); }));
    return walk;
}

Player* GameMatch_BullFight::RandomThrowStartPlayer() {
    return m_random->value() < Number::half ? homePlayer : awayPlayer;
}

void GameMatch_BullFight::CreateBall() {
    UBasketball* ball = mCurScene->CreateBall();
    ball->Keep(ball->onShootGoal.Add([this](UBasketball*) { OnBallGoal(); }));
    ball->Keep(ball->onGrab.Add([this](UBasketball* b) { OnGrab(*b); }));
    // The event also reports missed dunks, so the flag decides whether this counts as a goal.
    ball->Keep(ball->onDunk.Add([this](UBasketball*, bool goal) {
        if (goal) OnBallGoal();
    }));
    ball->Keep(ball->onHitGround.Add([this](UBasketball*) { OnHitGround(); }));
}

void GameMatch_BullFight::OnReady() {
    m_stateMachine->SetState(MatchStateType::eFreeThrowStart);
}

void GameMatch_BullFight::ResetPlayerPos() {
    Debug::Log("GameMatchBullFight restPlayerPos");
    // Only the free throw and the close-up before play use the special placement below. Other
    // states use the normal start positions, with the 24-second clock reset.
    if (curState() != MatchStateType::eFreeThrowStart && curState() != MatchStateType::ePlayerCloseUp) {
        GameMatch::ResetPlayerPos();
        m_gameTime->ResetCount24Time();
        m_gameTime->m_gameMatchCountStop = true;
        return;
    }
    // Both offsets follow the world's axes, not the direction to the basket. With the centre at z
    // = 10, the thrower stands at z = 9.5, and his rival 2 units to the right of him.
    m_thrower->set_position(tables->points.FreeThrowCenter.transform.position - Vector3::forward * Number::half);
    m_thrower->FaceTo(mCurScene->mBasket->m_vShootTarget());
    Player* rival = m_thrower->m_defenseTarget;
    if (!rival) return;
    rival->set_position(m_thrower->position() + Vector3::right * Number::two);
    // A zero vector has no direction to face, so it is computed first from the new position.
    if (rival->dirToBasket == Vector3::zero) rival->SetDirToBasket(rival->position());
    rival->set_forward(rival->dirToBasket);
}

// Scores are lower than the shot's nominal points: a three-pointer gives 2, and everything else 1.
int32_t GameMatch_BullFight::GetScore(int32_t pointType) {
    return pointType == CoreConst::PT_3 ? 2 : 1;
}

// Judged by the 24-second clock, not by the match time. With 5 seconds left on it, asking for 5
// still gives false.
bool GameMatch_BullFight::IsFinalTime(Number seconds) {
    return m_gameTime->m_count24Time() < seconds;
}

void GameMatch_BullFight::GameUpdate(Number dt) {
    GameMatch_Special::GameUpdate(dt);
    timerReset.Update(dt);
    // The thrower's time runs only while he holds the ball, so it can't run out while his shot is
    // in the air.
    if (isPVP() && curState() == MatchStateType::eFreeThrowStart && m_thrower->m_bWithBall())
        m_freeThrowTimer.Update(dt);
}

// ----------------------------------------------------------------------------------------------- goals and free throws

void GameMatch_BullFight::OnBallGoal() {
    if (curState() == MatchStateType::eFreeThrowStart) {
        // Only noted here. OnHitGround() draws the conclusion once the ball has come down.
        m_throwSuccess = true;
    } else {
        m_needSwitchRole = false;  // the scorer attacks again
    }
}

void GameMatch_BullFight::OnHitGround() {
    // A decided match comes first, so that no reset is started for it.
    if (IsDecided()) {
        RunAfter(Number::two, [this] { GameOver(); });
    } else if (curState() == MatchStateType::eFreeThrowStart) {
        timerReset.stop = false;
        // A free throw that went in has set m_throwSuccess before the ball lands, so the roles
        // stay. After a miss, Reset() swaps them.
        m_needSwitchRole = !m_throwSuccess;
    }
}

void GameMatch_BullFight::ForfeitFreeThrow() {
    EndSwitchPositioning();  // gives persons control of their players, as Reset() does after a free throw
    m_stateMachine->SetState(MatchStateType::eFoul);
}

void GameMatch_BullFight::Reset() {
    timerReset.stop = true;
    // Reading the flag also clears it, so one miss can't swap the roles twice.
    if (std::exchange(m_needSwitchRole, false)) m_ruler->SwitchRole();
    EndSwitchPositioning();
    m_stateMachine->SetState(MatchStateType::eBegin);
    // Must follow EndSwitchPositioning(): ending a walk starts the 24-second clock and sets it to
    // the remaining time. These two lines leave it full and stopped.
    m_gameTime->set_m_count24Time(m_gameTime->MAX_COUNT24_TIME);
    m_gameTime->m_count24TimeStop = true;
}

// ------------------------------------------------------------------------------------------------ change of possession

void GameMatch_BullFight::OnGrab(const UBasketball& ball) {
    // Grabs during the free throw don't change possession. In play, an attacker who takes his own
    // rebound simply plays on, and only a grab by someone else starts the walk.
    if (curState() != MatchStateType::ePlaying) return;
    const auto isAttacking = [](const Player* player) { return player->m_team->m_role == MatchRole::eOffense; };
    Player* attacker = isAttacking(homePlayer) ? homePlayer : isAttacking(awayPlayer) ? awayPlayer : nullptr;
    if (attacker && ball.m_owner() != attacker) WalkBack(*attacker);
}

void GameMatch_BullFight::WalkBack(Player& attacker) {
    constexpr Number kMostTime = Number::FromInt(6);
    for (Player* player : {homePlayer, awayPlayer}) {
        player->set_operMode(PlayerOperMode::AI);
        player->m_aiMgr->Reset();
        if (player->m_aiAssist) player->m_aiAssist->Disable();
    }
    const auto& points = tables->points.BeginPos;
    const auto send = [&](AI_BullFight_Positioning& walk, bool isAttacker) {
        // SwitchRole() below makes the attacker the next defender. So he walks to the defender's start position, and
        // the defender to the attacker's.
        walk.moveTarget = (isAttacker ? points.defenses_transform : points.offenses_transform)[0].position;
        // A flag left over from the last walk would make OnArrive() end this one as soon as the
        // other player arrives.
        walk.arrived = false;
    };
    send(*homePlayerAIState, homePlayer == &attacker);
    send(*awayPlayerAIState, awayPlayer == &attacker);
    // Comes after both targets are set, because this call notifies the subscribers of
    // onStartPositioning.
    set_m_inPositioning(true);
    m_ruler->SwitchRole();
    // The swap is already done. If the flag stayed set, Reset() would swap the roles back.
    m_needSwitchRole = false;
    // If both players arrive within these 6 seconds, EndSwitchPositioning() stops the timer early.
    timerReset.SetTimer(kMostTime);
    timerReset.stop = false;
    m_gameTime->ResetCount24Time();
    m_gameTime->m_count24TimeStop = true;
}

// Ends the match. If the players are still walking to their start positions, that ends, too, so that no new attack can
// begin.
void GameMatch_BullFight::GameOver() {
    timerReset.stop = true;
    if (_inPositioning) {
        // EndSwitchPositioning() isn't used here, because it would give persons control again.
        set_m_inPositioning(false);
        // Needed after the line above, which has just started the 24-second clock.
        m_gameTime->StopBothClocks();
    }
    GameMatch_Special::GameOver();
}

void GameMatch_BullFight::OnArrive() {
    // The first arrival finds the other flag still false and does nothing, and the second ends the
    // walk. Arrivals after the walk has ended are ignored.
    if (_inPositioning && homePlayerAIState->arrived && awayPlayerAIState->arrived) EndSwitchPositioning();
}

void GameMatch_BullFight::EndSwitchPositioning() {
    timerReset.stop = true;
    for (Player* player : {homePlayer, awayPlayer}) {
        player->m_aiMgr->Reset();
        // A person without an account or with an offline one stays under AI control until
        // HandReconnect() or a later call of this function.
        const Account* account = player->isNPC() ? nullptr : GetAccount(player->m_roleInfo.acc_id);
        player->set_operMode(account && !account->isOffline ? PlayerOperMode::Input : PlayerOperMode::AI);
    }
    set_m_inPositioning(false);
}

void GameMatch_BullFight::set_m_inPositioning(bool isWalking) {
    // Setting the same value again touches neither clock nor subscribers, so
    // EndSwitchPositioning() may be called when nobody is walking. The field changes before the
    // events fire, so subscribers already see the new state.
    if (std::exchange(_inPositioning, isWalking) == isWalking) return;
    if (isWalking) {
        m_gameTime->m_count24TimeStop = true;
        onStartPositioning();
    } else {
        m_gameTime->m_count24TimeStop = false;
        // The clock goes on from the match's remaining time, not from where it stood when the walk
        // began.
        m_gameTime->set_m_count24Time(m_gameTime->remainingTime);
        onEndPositioning();
    }
}

void GameMatch_BullFight::HandReconnect(const std::string& acc_id) {
    Account* account = GetAccount(acc_id);
    if (!account) return;
    if (Player* player = account->mainRole) {
        // While the players walk to their start positions, the computer controls them. EndSwitchPositioning() then
        // gives control back to persons.
        if (!_inPositioning) player->set_operMode(PlayerOperMode::Input);
        Debug::LogFormat("PVP player reconnect, {0}", player->m_id());
    }
    // Also cleared during a walk, because EndSwitchPositioning() reads it to decide whether the
    // person gets control back.
    account->isOffline = false;
}

}  // namespace hc
