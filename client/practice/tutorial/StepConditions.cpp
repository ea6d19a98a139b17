// The conditions that end a tutorial step. Some types are checked after every simulation turn, the others when an event
// occurs.
#include "base/ParseNumber.h"
#include "client/practice/LessonStatistics.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/tutorial/PractiseBehaviourGuide.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "client/views/ViewSpace.h"
#include "matchcore/actions/Block.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/terms/TurnInfo.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

using Kind = PractiseStepCondition;
using enum PlayerStateType;

// The types of conditions that are checked after every simulation turn, in this order. The first condition that holds
// ends the step.
constexpr Kind kPolled[] = {
    Kind::OnGround,     Kind::Wait,          Kind::InDist,      Kind::EnterRow,      Kind::ArriveAtPoint,
    Kind::EnterArea,    Kind::EnterState,    Kind::BlockTiming, Kind::Blocked,       Kind::BlockInArea,
    Kind::BlockTooLate, Kind::ReboundTiming, Kind::Rebound,     Kind::ReboundInArea, Kind::ReboundTooLate,
    Kind::Undefended,   Kind::Defended,
};

// Steps in which the statistics count the use of the stick.
constexpr std::pair<uint32_t, const char*> kStickEvents[] = {{141, "driveAndMoveJoystick"},
                                                             {152, "dunkAndMoveJoystick"}};

// Returns the state object if the player is in that state now, otherwise nullptr.
template <class State>
State* ActiveState(const Player& player, PlayerStateType state) {
    return IsIn(player, state) ? player.m_StateMachine->GetState<State>(state) : nullptr;
}

// Returns the player who holds the ball, or who was the last to shoot or pass it. Returns nullptr if he has no direct
// opponent.
const Player* GuardedAttacker(const UBasketball& ball) {
    const Player* const attacker = ball.m_owner() ? ball.m_owner() : ball.m_actor;
    return attacker && attacker->m_defenseTarget ? attacker : nullptr;
}

// The attacker must have a m_defenseTarget, which is dereferenced here; GuardedAttacker returns
// only such players.
bool CanBeReached(const Player& attacker, const UBasketball& ball) {
    return BlockHelper::CanBlockInAreaWithCurrentSkills(*attacker.m_defenseTarget, &ball) != nullptr;
}

// Asks about the attacker's direct opponent, whichever player the step is about. Since
// GuardedAttacker falls back to m_actor, a ball that has left the hands still counts while the
// shooter is in his shooting state.
bool IsTimeToBlock(const UBasketball& ball) {
    const Player* const attacker = GuardedAttacker(ball);
    return attacker && (IsIn(*attacker, eShoot) || IsIn(*attacker, eLayup) || IsIn(*attacker, eDunk)) &&
           CanBeReached(*attacker, ball) && attacker->m_blockable->blockable();
}

// Holds only while the player is in his block. For Blocked, the flag is the wanted success; for
// BlockTooLate, it picks the reason of the failure: "BlockTooLate:3,false" holds when player 3
// blocked too early.
bool CheckBlockCondition(const Player& player, const StepCondition& c) {
    const auto* const block = ActiveState<PlayerState_Block>(player, eBlock);
    if (!block) return false;
    if (c.kind == Kind::Blocked) return block->m_success == c.flag;
    return !block->m_success && block->m_failReason == (c.flag ? BlockFailReason::TooLate : BlockFailReason::TooEarly);
}

// Returns whether a rebound condition holds. Also changes the match: if the player must win the rebound, makes him win
// it.
bool CheckReboundCondition(const Player& player, const StepCondition& c) {
    auto* const rebound = ActiveState<PlayerState_Rebound>(player, eRebound);
    if (!rebound) return false;
    if (c.kind == Kind::ReboundTooLate) return !rebound->m_success && rebound->tooLate == c.flag;
    // Set before the result is read, and again on each check during the rebound. ReboundTooLate
    // has returned above, so it leaves the outcome alone.
    if (c.flag) rebound->m_forceToWin = true;
    return rebound->m_success == c.flag;
}

bool IsInRows(const Player& player, const StepCondition& c) {
    // Sectors are numbered ring by ring: with 12 angles, sector 30 gives 30 / 12 = 2, the third
    // ring. Index -1 would be truncated to ring 0, so the next line rules out negative indices.
    const int32_t row = player.roadPathSectorIdx / player.match->m_RoadPathManager->m_angleNum();
    return player.roadPathSectorIdx >= 0 && c.value <= row && row <= c.last;
}

}  // namespace

// Tests one kind of condition against the current step; without `holds`, the kind alone is enough.
// Each call that passes the guard rewrites both flags, so none may pass once the step has its
// result. Fail conditions go first: if both lists match, the step counts as failed. any_of stops
// at the first match, so a check with side effects, such as that for rebounds, may not run for
// later conditions.
void PractiseBehaviourGuide::ValidateCondition(Kind kind, const std::function<bool(const StepCondition&)>& holds) {
    if (!isWaiting()) return;
    const auto matches = [&](const StepCondition& condition) {
        return condition.kind == kind && (!holds || holds(condition));
    };
    stepFailed = std::ranges::any_of(m_step->failCondition, matches);
    stepFinished = stepFailed || std::ranges::any_of(m_step->endCondition, matches);
    if (stepFinished) {
        Debug::LogFormat("PractiseStep, {0} condition:{1} matched. step:{2}", stepFailed ? "Fail" : "End", kind,
                         m_step->ID);
    }
}

void PractiseBehaviourGuide::ValidateForPlayer(Kind kind, const Player* player) {
    // A null player matches nothing. Without that test, he would equal the null that GetPlayer may
    // give for an unknown index.
    ValidateCondition(kind, [&](const StepCondition& c) { return player && GetPlayer(c.player) == player; });
}

// ---- checks after every simulation turn

void PractiseBehaviourGuide::PollConditions() {
    for (const Kind kind : kPolled) ValidateCondition(kind, [this](const StepCondition& c) { return Holds(c); });
}

bool PractiseBehaviourGuide::Holds(const StepCondition& c) const {
    // Wait and BlockTiming come before the lookup because their lines name no player, and c.player
    // is then merely its default 0.
    if (c.kind == Kind::Wait) return c.amount <= stepRunningTime;
    if (c.kind == Kind::BlockTiming) return IsTimeToBlock(ball());
    const Player* const player = GetPlayer(c.player);
    if (!player) return false;
    switch (c.kind) {
        case Kind::OnGround:
            return player->m_bOnGround;
        case Kind::InDist:
            return IsInDistance(*player, c);
        case Kind::EnterRow:
            return IsInRows(*player, c);
        case Kind::ArriveAtPoint:
            return player->m_moveHelper->arriveAtTarget;
        case Kind::EnterArea:
            // Compares plain numbers: Read stored the value of a msg::Area, so the type of
            // player->area must number its areas alike.
            return static_cast<int32_t>(player->area) == c.value;
        case Kind::EnterState:
            return IsIn(*player, static_cast<PlayerStateType>(c.value));
        case Kind::Blocked:
        case Kind::BlockTooLate:
            return CheckBlockCondition(*player, c);
        case Kind::BlockInArea:
            // Flag false asks for a ball out of reach. Without a guarded attacker the condition
            // fails for either flag.
            return GuardedAttacker(ball()) && CanBeReached(*GuardedAttacker(ball()), ball()) == c.flag;
        case Kind::ReboundTiming:
            return ReboundHelper::InReboundRange(*player, nullptr, eRebound);
        case Kind::Rebound:
        case Kind::ReboundTooLate:
            return CheckReboundCondition(*player, c);
        case Kind::ReboundInArea:
            // With flag true, the player must be within his rebound distance; with false, beyond
            // it.
            return (MatchUtils::HorizonalDistance(player->position(), ball().position()) <=
                    ReboundHelper::GetDefaultMaxDist(*player)) == c.flag;
        case Kind::Undefended:
            return !player->IsDefended();
        case Kind::Defended:
            return player->IsDefended();
        default:
            return false;
    }
}

bool PractiseBehaviourGuide::IsInDistance(const Player& player, const StepCondition& c) const {
    // The target is a player's index or the name of a scene object, as isTargetPlayer says. A
    // target that isn't found fails the condition even if the flag asks for distance.
    const Player* const other = c.isTargetPlayer ? GetPlayer(ParseOr(c.target, -1)) : nullptr;
    const SceneObject* const marker = c.isTargetPlayer ? nullptr : GetSceneObject(c.target);
    if (!other && !marker) return false;
    // Players are converted to stage coordinates, in which the marker's position is already given.
    const Vector3 way =
        (other ? ToStage(other->position()) : marker->transform.position()) - ToStage(player.position());
    // Height is ignored: a way of (3, 2, 4) has length 5, so an amount of 6 holds with flag true
    // and fails with false.
    return (std::hypot(way.x, way.z) <= c.amount) == c.flag;
}

// ---- checks when an event occurs

void PractiseBehaviourGuide::ListenToMatch() {
    match->m_stateMachine->AddListener(this, 0);
    for (const Player* player : *match->playerMgr) {
        // Assigns the handler instead of adding it, so one set before is replaced. This lambda and
        // those below capture `this`, so the guide must exist for as long as they can be called.
        player->m_StateMachine->onStateChanged = [this](PlayerState*, PlayerState* state) {
            OnPlayerStateChanged(*state);
        };
    }
    const auto keep = [this](Subscription subscription) { m_subscriptions.push_back(std::move(subscription)); };
    keep(TurnController::Instance().turnManager()->onNewTurn.Add([this](const TurnInfo& turn) { OnNewTurn(turn); }));
    keep(ball().onGrab.Add([this](UBasketball* held) { ValidateForPlayer(Kind::GrabBall, held->m_owner()); }));
    keep(ball().onCatch.Add([this](UBasketball* held) { ValidateForPlayer(Kind::CatchBall, held->m_owner()); }));
    keep(ball().onShoot.Add([this](UBasketball* shot) { ValidateForPlayer(Kind::ShootBall, shot->m_actor); }));
    keep(ball().onHitGround.Add([this](UBasketball*) { ValidateCondition(Kind::HitGround); }));
    keep(match->mCurScene->mBasket->onGoal.Add([this](UBasket*, UBasketball*) { ValidateCondition(Kind::Goal); }));
}

void PractiseBehaviourGuide::OnPlayerStateChanged(const PlayerState& state) {
    // Comes before the validation below, which may end the step.
    if (step().WaitsForShot()) ShootWhenTapped(state);
    ValidateCondition(Kind::EnterState, [&](const StepCondition& c) {
        return GetPlayer(c.player) == &state.m_player && c.value == static_cast<int32_t>(state.m_eState);
    });
    // A double dribble is recognised when the player enters eHold after having moved with the
    // ball.
    if (state.m_eState == eHold && state.m_player.m_bMovedWithBall)
        ValidateForPlayer(Kind::DoubleDribble, &state.m_player);
}

void PractiseBehaviourGuide::OnEnterState(MatchState* lastState, MatchState* state) {
    ValidateCondition(Kind::EnterMatchState,
                      [state](const StepCondition& c) { return c.value == static_cast<int32_t>(state->m_eState); });
}

void PractiseBehaviourGuide::OnNewTurn(const TurnInfo& turn) {
    if (!isWaiting() || turn.inputs.empty()) return;
    // Only the first input of a turn is looked at; the guard above makes front() valid.
    const TurnInput input = turn.inputs.front();
    // Counted before the validation, so that the turn that ends the step is included.
    for (const auto& [id, event] : kStickEvents) {
        if (id == m_step->ID && IsRealDirection(input.dir)) LessonStatistics::Count(event);
    }
    ValidateCondition(Kind::ButtonPress,
                      [&](const StepCondition& c) { return c.value == static_cast<int32_t>(input.cmd); });
    // The guard let only a waiting step through, so a step that is finished here was ended by this
    // press.
    if (stepFinished) RestoreTimeScale();
}

}  // namespace hc
