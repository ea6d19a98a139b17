/*
 * Lets an AI player carry out one skill and then move on. On entry the stored choice puts a skill,
 * or nullptr, into m_toSkillInstance; Update() waits while the player is in one of the lasting
 * states and then requests the next AI state; OnExit() removes the choice.
 */
#include "client/practice/match/AI_PractiseSkill.h"

#include "base/Debug.h"
#include "base/Find.h"
#include "client/practice/match/MatchEngine.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

// In some drills the sparring partner is moved to the home team's list of members, but his m_team is still the away
// team. So this function searches the home team's list first.
Player* MateOf(const Player& player) {
    const Team& home = *player.match->m_homeTeam;
    const Team& team = std::ranges::count(home, &player) > 0 ? home : *player.m_team;
    Player* const* const mate = FindIf(team.members(), [&player](const Player* member) { return member != &player; });
    return mate ? *mate : nullptr;
}

AI_PractiseSkill::Choice AI_PractiseSkill::Basic(Command command) {
    return [command](Player& player) { player.m_toSkillInstance = player.m_skillSystem->GetFirstBasicSkill(command); };
}

AI_PractiseSkill::Choice AI_PractiseSkill::Fitting(Command command) {
    return [command](Player& player) {
        player.m_toSkillInstance = player.m_skillSystem->GetValidSkillInMatch(command, EDirection::eNone);
    };
}

void AI_PractiseSkill::ForcedShot(Player& player) {
    Fitting(Command::Shoot)(player);
    player.m_bForceShoot = true;
}

void AI_PractiseSkill::PassToMate(Player& player) {
    const Player* const mate = player.m_passTarget = MateOf(player);
    if (!mate) return;
    // The direction is relative to where the player faces, so the same team-mate can call for a
    // different pass after a turn.
    const EDirection direction = InputDispatcher::GetMoveDirection(player.forward(), player.GetDirToOther(mate));
    player.m_toSkillInstance = player.m_skillSystem->GetValidSkillInMatch(Command::Pass, direction);
    // A missing skill is an error only if the player's state would accept a pass. In other states
    // it is to be expected.
    if (!player.m_toSkillInstance && player.m_StateMachine->m_curState()->IsCommandValid(Command::Pass)) {
        Debug::LogErrorFormat("No valid pass skill. {0} dir:{1} dist:{2}", player, direction,
                              player.GetDistToOther(mate));
    }
}

bool AI_PractiseSkill::isLasting() const {
    // An empty list gives false, so the next AI state is requested at the first update.
    return std::ranges::any_of(m_lasting, [this](State state) { return PlayerIsIn(state); });
}

void AI_PractiseSkill::Update(IM::Number fDeltaTime) {
    if (!isLasting()) m_system.SetTransaction(m_next);
}

void AI_PractiseSkill::OnExit() {
    // Without this, the skill would still be set when the next AI state begins.
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
