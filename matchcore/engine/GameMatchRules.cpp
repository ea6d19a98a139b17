/*
 * Reacts to events of a match by changing its state machine, clocks, statistics and player
 * control. A goal runs from OnGoal() through the statistics to EnableSpecialGoal(), which chooses
 * between the special celebration and the plain one. When time runs out, MatchTimeUp() leads
 * either to overtime or to the end. Positions, flights, goal triggers and balancing factors come
 * from the shared tables, and chance comes from the match's own random generator. Direct opponents
 * are linked in pairs through m_defenseTarget, which the code for placing players and for giving
 * out the ball relies on.
 */
#include <algorithm>

#include "base/Debug.h"
#include "matchcore/ai/AISystem_Basic.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/FightingCapacityConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"

// This file implements the rules of the normal game: the hooks of GameMatch that a mode may override, and functions
// that several hooks or modes use.

namespace hc {

// ---------------------------------------------------------------------------------------------------- player positions

namespace {

void Place(Player& player, const IM::Transform& point) {
    player.set_position(point.position);
    player.set_rotation(point.rotation);
}

// Pairs members and points by index and stops at the shorter list, so surplus players stay where
// they are.
void PlaceTeam(const Team& team, const MatchPointsConfig::Points& points) {
    for (size_t i = 0; i < team.members().size() && i < points.size(); ++i) Place(*team.members()[i], points[i]);
}

}  // namespace

// The home team gets the offense points whichever team attacks later, because the ball is still to
// be won. In team games control also goes back to the first member of each side. SwitchMainrole()
// ignores that member if it is an NPC.
void GameMatch::SetTipoffPos() {
    const auto& points = tables->points.TipOffPos;
    PlaceTeam(*m_homeTeam, points.offenses_transform);
    PlaceTeam(*m_awayTeam, points.defenses_transform);
    if (m_isMultPlayerGame()) {
        SwitchMainrole(m_homeTeam->GetMember(0));
        SwitchMainrole(m_awayTeam->GetMember(0));
    }
}

// Places the players for a new attack: the ball's holder at the first of three start positions, his team-mates at the
// others, and each attacker's opponent in front of him. In teams of several players, a random number decides which of
// the other positions is filled first.
void GameMatch::ResetPlayerPos() {
    bool isFirstSide = true;
    if (m_isMultPlayerGame()) isFirstSide = m_random->value() < IM::Number::half;
    const auto& points = tables->points.BeginPos;
    // Puts a player and his direct opponent at the same index of the two point lists, which is
    // what makes them face each other. A player without an opponent is placed alone, and a place
    // beyond the end of a list moves nobody.
    const auto placePair = [&](Player& player, size_t place) {
        if (place < points.offenses_transform.size()) Place(player, points.offenses_transform[place]);
        if (player.m_defenseTarget && place < points.defenses_transform.size()) {
            Place(*player.m_defenseTarget, points.defenses_transform[place]);
        }
    };
    const Team* offense = m_offenseTeam();
    // Without an attacking team the home team is placed as if it attacked. If isFirstSide starts
    // as false, the holder gets place 0, the first team-mate place 2 and the next one place 1,
    // because the flag flips after each team-mate.
    for (Player* player : offense ? *offense : *m_homeTeam) {
        if (player->m_bWithBall()) {
            placePair(*player, 0);
        } else {
            placePair(*player, isFirstSide ? 1 : 2);
            isFirstSide = !isFirstSide;
        }
    }
    // A second loop, because a player can turn to his opponent only after both have their final
    // positions.
    for (Player* player : *playerMgr) {
        if (player->m_defenseTarget) {
            player->FaceTo(player->m_defenseTarget->position());
        } else {
            player->set_forward(IM::Vector3::forward);
        }
    }
}

void GameMatch::ConstrainMovementOnBegin(IM::Number fCurTime) {
    m_ruler->ConstrainMovementOnBegin(fCurTime);
}

// Draws points from a rectangle 16 wide and 14 deep until one lies inside the three-point line.
// The height isn't set here.
IM::Vector3 GameMatch::GenerateIn3PTPosition() {
    // Limits the search, in case no point is inside the three-point line. Then the last random point is returned.
    constexpr int kMostTries = 1000;
    IM::Vector3 point;
    for (int i = 0; i < kMostTries; ++i) {
        point.x = m_random->Range(IM::Number::FromInt(-8), IM::Number::FromInt(8));
        point.z = m_random->Range(IM::Number::zero, IM::Number::FromInt(14));
        if (mCurScene->mGround->In3PointRange(point.xz())) break;
    }
    return point;
}

// ----------------------------------------------------------------------------------------------------- goals and shots

int32_t GameMatch::GetScore(int32_t pointType) {
    // Every point type other than PT_3 is worth two points.
    return pointType == CoreConst::PT_3 ? 3 : 2;
}

void GameMatch::OnRimCollision(UBasket* basket, UBasketball* ball) {
    // Touching the rim gives the attackers a new shot clock, limited by the match time left.
    m_gameTime->ResetCount24Time();
}

void GameMatch::OnGoal(UBasket* basket, UBasketball* ball) {
    // Goals count only during play. Once a goal has moved the match to a celebration state, a
    // further goal changes neither statistics nor state.
    if (curState() != MatchStateType::ePlaying) return;
    // The pass counts as an assist only if the scorer is the player who received it. The ruler
    // clears both pointers when the time for an assist is over, so a late goal fails this test.
    if (m_ruler->m_assistor && ball->m_actor == m_ruler->m_assistee) {
        PlayerStatistics& statistics = *m_ruler->m_assistor->mStatistics;
        statistics.set_secondary_attack(statistics.data.secondary_attack + 1);
    }
    // The statistics are updated before EnableSpecialGoal() is asked, because its DoubleDouble and
    // ContinueGoal triggers read them.
    if (ball->m_actor) ball->m_actor->mStatistics->AddUpShoot(ball->m_pt == CoreConst::PT_3);
    if (EnableSpecialGoal()) {
        ++ball->m_actor->mStatistics->data.goalshow_times;
        m_stateMachine->SetState(MatchStateType::eGoalSpecial);
    } else if (EnableGoalState()) {
        m_stateMachine->SetState(MatchStateType::eGoal);
    }
}

void GameMatch::OnNoGoal(UBasket* basket, UBasketball* ball) {
    const UBasketball* first = mCurScene->mBall();
    // Ends the run of goals that the ContinueGoal trigger compares with its threshold.
    if (first && first->m_actor) first->m_actor->mStatistics->continueGoal = 0;
}

bool GameMatch::EnableGoalState() {
    return curState() == MatchStateType::ePlaying;
}

// Decides whether the goal just scored deserves the special celebration. The shooter must have
// shows to play, and at least one open trigger from the table must apply.
bool GameMatch::EnableSpecialGoal() {
    const UBasketball* ball = mCurScene->mBall();
    const Player* actor = ball ? ball->m_actor : nullptr;
    const Team* offense = m_offenseTeam();
    if (!actor || !offense || actor->gShowList.empty()) return false;
    // In teams of one, the shooter needs an entry in the list for single shows as well.
    if (actor->m_team->GetMemberCount() == 1 && actor->gSingleShowList.empty()) return false;
    // UpdateTime() sets the time left to exactly zero when the match clock runs out, so a shot
    // that drops after that gets no special show. Neither does a goal in overtime.
    if (m_gameTime->remainingTime == IM::Number::zero || m_gameTime->m_bOverTime) return false;

    const bool isHome = offense->m_side == TeamSide::eHome;
    const int32_t own = isHome ? m_homeScore() : m_awayScore();
    const int32_t other = isHome ? m_awayScore() : m_homeScore();
    // The scores don't contain this goal yet, so its points are added here. That is also why
    // FirstGoal tests for 0:0.
    const int32_t after = own + GetScore(ball->m_pt);
    const auto commandOf = [](const SkillInstance* skill) { return skill ? skill->skill->command() : Command::Null; };
    const auto& triggers = tables->goalShows.GetTriggerCondition();
    // A trigger that is absent from the table or not open never applies. Its value is cut to a
    // whole number before the condition sees it.
    const auto triggered = [&](TriggerType type, auto condition) {
        const TriggerCondition* trigger = triggers.Find(type);
        return trigger && trigger->isOpen && condition(static_cast<int32_t>(trigger->value));
    };
    using enum TriggerType;
    // The first trigger that applies ends the test. With a Leading value of 10, a three-pointer at
    // 18:10 gives 21:10, a lead of 11, and applies; a two-pointer gives a lead of 10 and doesn't.
    // ReLeading needs a team that was behind and is now ahead: 10:11 becomes 12:11 with a
    // two-pointer, while 9:11 becomes only a draw. The dunk triggers look at the shooter's current
    // skill, AfterRebound at the one before it.
    return triggered(FirstGoal, [&](int32_t) { return own == 0 && other == 0; }) ||
           triggered(Leading, [&](int32_t value) { return after - other > value; }) ||
           triggered(ReLeading, [&](int32_t) { return own < other && after > other; }) ||
           triggered(DoubleDouble, [&](int32_t) { return actor->mStatistics->GetIsDoubleDouble(); }) ||
           triggered(ContinueGoal, [&](int32_t value) { return actor->mStatistics->continueGoal >= value; }) ||
           triggered(
               AlleyoopDunk,
               [&](int32_t) { return commandOf(actor->m_skillSystem->GetCurSkill()) == Command::AlleyoopDunk; }) ||
           triggered(
               FollowingDunk,
               [&](int32_t) { return commandOf(actor->m_skillSystem->GetCurSkill()) == Command::FollowingDunk; }) ||
           triggered(AfterRebound,
                     [&](int32_t) { return commandOf(actor->m_skillSystem->GetLastSkill()) == Command::Rebound; });
}

// Returns the rate unchanged unless the debugger's override is on. Then the rate of the shooter's
// side replaces it completely, whatever was computed before.
IM::PrecNumber GameMatch::AdjustShootRate(Player* shooter, IM::PrecNumber rate) {
    const Debugger& debugger = Debugger::Instance();
    if (!debugger.EnableShootRate) return rate;
    switch (shooter->m_team->m_side) {
        case TeamSide::eHome:
            return debugger.HomeRate;
        case TeamSide::eAway:
            return debugger.AwayRate;
        default:
            return rate;
    }
}

// Decides whether a shot goes in, and picks its flight, before the ball leaves the hand.
const ShootSolution* GameMatch::GetShootSolution(UBasket* basket, core::Area area, Player* shooter, IM::PrecNumber rate,
                                                 ShootSolutionType type) {
    Name attribute;
    const bool isShot = type == ShootSolutionType::Shoot;
    // The attribute chosen here affects only how often a shot is clean. The chance of scoring
    // comes in as `rate`. Far shots use shoot_far for every type, while nearer ones tell shots
    // from other types.
    switch (area) {
        case core::Area::eNear:
        case core::Area::eSpecial:
        case core::Area::eSpecialPass:
            attribute = isShot ? AttrSymbol::shoot_near : AttrSymbol::layup;
            break;
        case core::Area::eMiddle:
            attribute = isShot ? AttrSymbol::shoot_middle : AttrSymbol::layup;
            break;
        case core::Area::eFar:
            attribute = AttrSymbol::shoot_far;
            break;
        default:
            break;
    }
    const RangeValue& cleanRange = tables->flights.cleanRange;
    // An attribute of 400 gives 0.5, which is then kept within the limits of the table.
    const IM::Number skill = IM::Number::FromInt(shooter->GetAttr(attribute)) / IM::Number::FromInt(800);
    const IM::PrecNumber cleanRate = IM::Math::Clamp(skill, cleanRange.min, cleanRange.max);
    // One random value decides both questions, so the results are linked. With a rate of 0.6 and a
    // clean rate of 0.5, a value of 0.45 scores cleanly, 0.55 scores but not cleanly, and 0.7
    // misses. Two separate draws would change how often the combinations occur.
    const IM::PrecNumber value = m_random->precValue();
    const bool isSuccess = value < rate;
    const bool isClean = value < cleanRate;
    if (type != ShootSolutionType::Dunk) {
        Debugger::Instance().AppendMessage(" Shoot rate: {0}, Clean shot rate: {1} random value: {2}", rate, cleanRate,
                                           value);
    }
    const ShootSolution* solution = tables->flights.GetShootSolution(*m_random, basket->m_vShootTarget(),
                                                                     shooter->position(), isSuccess, type, isClean);
    // A solution whose flag contradicts the decision is logged but still returned, so callers get
    // the flight that the table chose.
    if (solution && solution->m_bSuccess != isSuccess) {
        Debug::LogErrorFormat("Shoot solution:{0} success flag error.", solution->m_id);
    }
    return solution;
}

// -------------------------------------------------------------------------- direct opponents and the first ball holder

void GameMatch::AssumeDefenseTarget() {
    // Stops at the smaller team. The links are set in both directions, so that each player of a
    // pair finds the other.
    for (int i = 0; i < m_homeTeam->GetMemberCount() && i < m_awayTeam->GetMemberCount(); ++i) {
        Player* home = m_homeTeam->GetMember(i);
        Player* away = m_awayTeam->GetMember(i);
        home->m_defenseTarget = away;
        away->m_defenseTarget = home;
        home->m_defTargetSwitched = away->m_defTargetSwitched = false;
    }
}

// Undoes a switch of opponents once the two defenders who switched are close together again. Only
// the first two defenders marked as switched are compared; with fewer than two, nothing happens.
void GameMatch::ResumeDefenseTarget() {
    // This is 4.35, since the second part counts thousandths.
    constexpr IM::Number kNear = IM::Number::Parts(4, 350);
    const Team* defense = m_defenseTeam();
    if (!defense) return;
    const Player* first = nullptr;
    for (const Player* player : *defense) {
        if (!player->m_defTargetSwitched) continue;
        if (!first) {
            first = player;
            continue;
        }
        // Restores all pairs of both teams, not only the two defenders compared here.
        if (first->GetDistToOther(player) < kNear && player->GetDistToOther(first) < kNear) AssumeDefenseTarget();
        return;
    }
}

void GameMatch::InitBallHolder() {
    if (!EnableInitBallHolder()) return;
    UBasketball* ball = mCurScene->mBall();
    if (ball) {
        // The old holder lets go before the ball is reset and given away, so that two players
        // never hold it at once.
        if (ball->m_owner()) ball->m_owner()->DropBall();
        ball->Reset();
    }
    Team* offense = m_offenseTeam();
    if (!offense || offense->GetMemberCount() == 0) return;
    // The attacking team chooses who starts with the ball. He goes straight to the hold state, so
    // that his state agrees with his having the ball.
    Player* holder = offense->GetInitialBallHolder();
    holder->GrabBall(ball, false);
    holder->m_StateMachine->SetState(PlayerStateType::eHold);
    // Persons on both sides get control where play begins: at the holder and at his direct
    // opponent. A missing opponent is ignored by SwitchMainrole().
    SwitchMainrole(holder);
    SwitchMainrole(holder->m_defenseTarget);
}

// ------------------------------------------------------------------------------- control by persons or by the computer

std::unique_ptr<AISystem> GameMatch::CreateAISystem(Player* player) {
    // The caller owns the new system. It starts in eInit, with the AI id of this player.
    return std::make_unique<AISystem_Basic>(*this, *player, AIStateType::eInit, player->memberAIID);
}

// Moves an account's control to another player with the same account id. If a person controls A
// and `target` is B, B listens to input, A goes to the computer, and the account's main role
// becomes B. Nothing happens for nullptr, an NPC, an unknown account or the player already
// controlled.
void GameMatch::SwitchMainrole(Player* target) {
    if (!target || target->isNPC()) return;
    const std::string& acc_id = target->m_roleInfo.acc_id;
    const Account* account = GetAccount(acc_id);
    if (!account || account->mainRole == target) return;
    Player* prev = account->mainRole;
    // Control never moves to a player of the other side.
    if (prev && prev->m_team->m_side != target->m_team->m_side) return;
    // While the account is offline, the new main role is played by the computer, but it is still
    // recorded, so HandReconnect() gives control back at the right player.
    target->set_operMode(account->isOffline ? PlayerOperMode::AI : PlayerOperMode::Input);
    if (prev) {
        if (target->m_inputDispatcher && prev->m_inputDispatcher) {
            // Hands over input information from the old dispatcher, which needs both dispatchers
            // to exist.
            target->m_inputDispatcher->TransmitUncontrolInfo(*prev->m_inputDispatcher);
        }
        prev->set_operMode(PlayerOperMode::AI);
        Debug::LogFormat("SwitchMainRole, Prev: {0} {1}", acc_id, *prev);
    }
    // Recorded last, because `prev` is read from the account's old main role above.
    SetMainRole(acc_id, target);
    Debug::LogFormat("SwitchMainRole, Cur: {0} {1} {2}", acc_id, target->m_team->m_side, target->m_id());
}

// Lets the computer play for a person who lost the connection, in PVP matches only. The player
// stays the account's main role, so HandReconnect() can find him again.
void GameMatch::HandleOffline(const std::string& acc_id) {
    Account* account = GetAccount(acc_id);
    if (!isPVP() || !account) return;
    account->isOffline = true;
    // This is a reading of the match clock, which counts down, not a time of day.
    account->offlineTime = m_gameTime->remainingTime;
    if (Player* player = account->mainRole) {
        player->set_operMode(PlayerOperMode::AI);
        Debug::LogFormat("PVP player taking over, {0} {1}", player->m_team->m_side, player->m_id());
    }
    if (matchType() != core::MatchType::MT_1V1PLUS) return;
    // In this match type, two offline accounts or an absence during overtime end the match at
    // once. Otherwise a time limit starts, if one is set, and its end leads to GameOver().
    if (GetOfflineAccountNum() == 2 || m_gameTime->m_bOverTime) {
        GameOver();
    } else {
        m_gameTime->OnOffline();
    }
}

void GameMatch::HandReconnect(const std::string& acc_id) {
    Account* account = GetAccount(acc_id);
    if (!account) return;
    if (Player* player = account->mainRole) {
        player->set_operMode(PlayerOperMode::Input);
        Debug::LogFormat("PVP player reconnect, {0}", player->m_id());
    }
    account->isOffline = false;
    // Cancels the limit that OnOffline() started. Without this, the match would end although the
    // person is back.
    m_gameTime->OnReconnect();
}

bool GameMatch::IsCommandValid(Command command) {
    // Before the state machine has a state, every command is accepted.
    return !m_stateMachine->m_curState || m_stateMachine->m_curState->IsCommandValid(command);
}

// ------------------------------------------------------------------------------------------- phases and end of a match

void GameMatch::OnReady() {
    m_stateMachine->SetState(MatchStateType::eTipOff);
}

bool GameMatch::IsFinalTime(IM::Number seconds) {
    // Either clock is enough: for 3 seconds, a shot clock at 2.5 gives true even with 40 seconds
    // left in the match.
    return m_gameTime->remainingTime < seconds || m_gameTime->m_count24Time() < seconds;
}

void GameMatch::MatchTimeUp() {
    // A draw leads to overtime only if m_bTimeUp is set. DoGameTimeUp() sets it before it raises
    // OnGameTimeUp, so handlers of that event already see it.
    if (IsDraw() && m_gameTime->m_bTimeUp) {
        TryEnterOverTime();
    } else {
        TryEnterOver();
    }
}

void GameMatch::TryEnterOverTime() {
    m_stateMachine->SetState(MatchStateType::eOverTime);
}
void GameMatch::TryEnterOver() {
    m_stateMachine->SetState(MatchStateType::eOver);
}

// Sets up the clocks before the state changes, so that the close-up phase starts with overtime
// already in force. TryEnterOverTime() only enters the state and leaves the clocks alone.
void GameMatch::EnterOverTime() {
    m_gameTime->EnterOverTime();
    m_stateMachine->SetState(MatchStateType::ePlayerCloseUp);
}

void GameMatch::GameOver() {
    // Set before the state changes, so that code run on entering eOver can see it. TryEnterOver()
    // enters the same state without setting this flag.
    over = true;
    m_stateMachine->SetState(MatchStateType::eOver);
}

core::ExitMatchType GameMatch::GetExitType(Player* player) {
    using enum core::ExitMatchType;
    // A player without an account counts as online.
    const auto isOffline = [this](const Player* p) {
        const Account* account = GetAccount(p->m_roleInfo.acc_id);
        return account && account->isOffline;
    };
    const auto isPresent = [&](const Team& team) {
        return std::any_of(team.begin(), team.end(), [&](const Player* p) { return !p->isNPC() || !isOffline(p); });
    };
    // Computer players never count as gone, even if their account is offline.
    const bool isGone = !player->isNPC() && isOffline(player);
    if (isPresent(*m_homeTeam) && isPresent(*m_awayTeam)) return isGone ? EMT_OFFLINE_END : EMT_END;
    // Not reached if both teams have players, because all players count as present, even persons who are offline.
    if (m_gameTime->elapsedTime() < m_gameTime->awardTime) return EMT_BLANK;
    return isGone ? EMT_OFFLINE : EMT_OTHER;
}

// -------------------------------------------------------------------------------------------- balancing career matches

bool GameMatch::EnableEnhanceAttr() const {
    return leagueType() == core::LeagueType::LT_CAREER;
}

// Balances a career match: compares the stronger team's lead with the expected one, and multiplies the attributes of
// its players by a factor that depends on the difference.
void GameMatch::EnhanceAttr() {
    Team* strong = m_strongTeam();
    const IM::Number ratio = strong->fightingCapacity() / m_weakTeam()->fightingCapacity();
    // The table turns the ratio of the teams' strengths into the lead that the stronger team
    // should have.
    int32_t expectedLead = tables->fightingCapacity.GetExpectedScoreDiff(ratio);
    if (m_homeTeam->GetMemberCount() == 1) {
        // Matches with one player a side expect half the lead, without the fraction: 9 becomes 4.
        expectedLead = (IM::Number::FromInt(expectedLead) * IM::Number::half).truncate();
    }
    // Negative if the stronger team is behind. With 8 expected and the stronger team at 20:26, the
    // lead is -6 and the table is asked for a difference of 14. If it leads by 12, the difference
    // is -4.
    const int32_t lead =
        strong->m_side == TeamSide::eHome ? m_homeScore() - m_awayScore() : m_awayScore() - m_homeScore();
    const IM::Number factor = tables->fightingCapacity.GetEnhanceFactor(expectedLead - lead);
    for (Player* player : *strong) player->EnhanceAttr(factor);
}

}  // namespace hc
