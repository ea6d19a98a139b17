/*
 * Prepares the special modes and keeps their score, on top of GameMatch. OnGameBegin() stores the
 * first member of each team, and the modes then place, reset and reward these two players, so a
 * mode that overrides it must call the base version before it uses either of them.
 * GameMatch_MiniGame removes the shot clock and the tip-off, and lets each mode decide which
 * commands count during play.
 */
#include "matchcore/engine/modes/GameMatch_Special.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/LocomotionStates.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"

namespace hc {

void GameMatch_Special::CheckLineUp() const {
    if (m_homeTeam->GetMember(0) && m_awayTeam->GetMember(0)) return;
    throw MissingError(Format("{0} needs a player on either side.", matchType()));
}

void GameMatch_Special::OnGameBegin(const core::GameBeginResp& resp) {
    homePlayer = m_homeTeam->GetMember(0);
    awayPlayer = m_awayTeam->GetMember(0);
}

void GameMatch_Special::EnterFirstState() {
    const bool isCareer = leagueType() == core::LeagueType::LT_CAREER;
    m_stateMachine->SetState(isCareer ? MatchStateType::eShowRule : MatchStateType::eOpening);
}

void GameMatch_Special::AddScore(const Team& team, int32_t points) {
    if (curState() == MatchStateType::eOver) return;  // a shot may still go in after the end
    if (team.m_side == TeamSide::eHome) {
        set_m_homeScore(m_homeScore() + points);
    } else {
        set_m_awayScore(m_awayScore() + points);
    }
}

void GameMatch_Special::Place(Player& player, const IM::Vector3& position, const IM::Vector3& facing) {
    player.set_position(position);
    player.set_forward(facing);
}

// The limit protects code that reads a fixed index. Rebound storm asks for 4 shooting points
// because its ResetPlayerPos() reads index 3, which would lie past the end of a list of 3.
void GameMatch_Special::RequirePoints(const std::vector<IM::Transform>& points, size_t least) {
    if (points.size() >= least) return;
    throw MissingError(Format("This mode needs {0} points of a kind, and has {1}.", least, points.size()));
}

// ---------------------------------------------------------------------------------------------------------- mini games

void GameMatch_MiniGame::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_Special::OnGameBegin(resp);
    // While this is off, MatchStateBegin neither resets nor stops the clocks on entry, and
    // MatchStatePlaying doesn't reset the shot clock when the ball is won.
    m_gameTime->set_m_game24CountEnable(false);
}

// Goes straight from the close-up to eBegin, without a tip-off.
void GameMatch_MiniGame::OnReady() {
    m_stateMachine->SetState(MatchStateType::eBegin);
}

void GameMatch_MiniGame::ConstrainMovementOnBegin(IM::Number fCurTime) {
    // MatchStateBegin calls this with the time before the current update, so the players are put
    // back once more in the update that starts play.
    if (fCurTime <= m_ruler->prepareTime) ResetPlayerPos();
}

bool GameMatch_MiniGame::IsCommandValid(Command command) {
    // During play, the checks of GameMatch are bypassed, and IsPlayCommand() alone decides.
    return curState() == MatchStateType::ePlaying ? IsPlayCommand(command) : GameMatch::IsCommandValid(command);
}

bool GameMatch_MiniGame::IsPlayCommand(Command command) const {
    return !m_gameTime->m_bTimeUp && (command == Command::Rush || command == Command::Shoot ||
                                      command == Command::Layup || command == Command::Dunk);
}

void GameMatch_MiniGame::SetUpSolo(MatchRole home, MatchRole away, bool forbiddenPickup) {
    m_homeTeam->m_role = home;
    m_awayTeam->m_role = away;
    for (Player* player : *playerMgr) {
        PlayerStateMachine& states = *player->m_StateMachine;
        // The states are replaced before SetState(), so that the player enters the new standing
        // state and not the old one.
        states.ReplaceState(std::make_unique<PlayerState_Stand_Simple>(states, *this));
        states.ReplaceState(std::make_unique<PlayerState_Knocked_NoHold>(states, *this));
        player->set_operMode(player->isNPC() ? PlayerOperMode::AI : PlayerOperMode::Input);
        states.SetState(PlayerStateType::eStand, true);
        player->m_alwaysForbiddenPickup = forbiddenPickup;
    }
}

}  // namespace hc
