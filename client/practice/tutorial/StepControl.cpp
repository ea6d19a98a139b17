// Applies a tutorial step to the match: teams, positions, who controls which player, and whether shots, blocks and
// crossovers succeed.
#include "base/ParseNumber.h"
#include "client/hud/input/InputReader.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/practice/tutorial/AISystem_PractiseGuide.h"
#include "client/practice/tutorial/PractiseBehaviourGuide.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/LocomotionStates.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

using IM::Number;

// Channels run from 0 to 1. The divisors are floats because 252 / 255 in integers would be 0.
constexpr Colour kPupilsCircle = {1, 252 / 255.0f, 10 / 255.0f, 1};

// Converts a float position to the match's fixed-point numbers, whose raw value counts 1/1024ths:
// 1.5 becomes raw 1536, and 0.3 becomes 307.2, rounded to 307. Rounding treats negative
// coordinates like positive ones, whereas a plain cast would cut both towards zero.
IM::Vector3 PlaceOf(const SceneObject& object) {
    const auto exact = [](float value) { return Number::Raw(static_cast<int32_t>(std::lround(value * 1024))); };
    const Vector3 place = object.transform.position();
    return {exact(place.x), exact(place.y), exact(place.z)};
}

// Keeps a player inside the three-point line.
class Constrain2PT : public ZoneConstrain {
public:
    explicit Constrain2PT(const PlayGround& ground) : m_ground(ground) {}

    // SetZoneConstrain() compares this text with the step's zoneConstrain, so the two must stay
    // equal.
    std::string name() const override { return "2PT"; }

    // Treats the line as two shapes. At a wide angle from `back`, seen from the basket, only x is
    // limited, to the straight side parts. At smaller angles the distance from the basket is
    // limited, to the arc.
    void Constraint(IM::Vector3& pos) const override {
        const IM::Vector3 basket = MatchUtils::Horizontal(m_ground.mBasketPos);
        const Number distance = MatchUtils::HorizonalDistance(pos, basket);
        // Directly at the basket there is no direction to normalise, and the player is inside
        // anyway.
        if (distance == Number::zero) return;
        const IM::Vector3 direction = MatchUtils::HorizonalNormalized(pos, basket);
        if (IM::Vector3::Angle(direction, IM::Vector3::back) > m_ground.m3PointMaxAngle) {
            // One raw unit less than the line, so that a clamped player ends just inside it and
            // not on it.
            const Number limit = m_ground.m3PointBaseLine - Number::Raw(1);
            pos.x = IM::Math::Clamp(pos.x, -limit, limit);
        } else if (const Number limit = m_ground.m3PointRadius - Number::Raw(1); distance > limit) {
            // Moves the player back along his own ray from the basket. With a radius of raw 7000,
            // a player at 7500 ends at 6999 in the same direction.
            pos = basket + direction * limit;
        }
    }

private:
    // SetUpPlayers() hands this object to the same ground that it refers to, so the ground has to
    // outlive it.
    const PlayGround& m_ground;
};

}  // namespace

// Lets each player stand still until a step needs him.
void PractiseBehaviourGuide::SetUpPlayers() {
    PlayGround& ground = *match->mCurScene->mGround;
    ground.AddZoneConstrain(std::make_unique<Constrain2PT>(ground));
    for (Player* player : *match->playerMgr) {
        player->set_operMode(PlayerOperMode::AI);
        player->set_operMode(PlayerOperMode::None);
    }
}

// ---- setting up a step

void PractiseBehaviourGuide::GameBegin() {
    // Any value but 1 leaves the match state, stepFinished and the objectives untouched.
    if (m_step->gamebegin != 1) return;
    match->m_stateMachine->SetState(MatchStateType::eBegin);
    stepFinished = true;
    for (const Player* player : *match->playerMgr) {
        // Lets the hold state accept a crossover command, for all players and not just for the
        // pupil.
        player->m_StateMachine->GetState<PlayerState_Hold>(PlayerStateType::eHold)
            ->AddValidStateTrasition(Command::CrossOver);
    }
    m_objectives.Show();
}

// Runs both clocks if the step's timing is 1. Otherwise it stops both and refills the 24-second
// clock.
void PractiseBehaviourGuide::Timing() {
    GameTime& time = *match->m_gameTime;
    time.m_gameMatchCountStop = time.m_count24TimeStop = m_step->timing != 1;
    // Otherwise, the alarm of an attack's last seconds would go on.
    if (m_step->timing != 1) return time.set_m_count24Time(time.MAX_COUNT24_TIME);
    time.set_m_gameMatchCountEnable(true);
    time.set_m_game24CountEnable(true);
}

// Forms new teams of the players whom the step names. All others are in no team's list of members, but keep their
// m_team, because the engine needs it.
void PractiseBehaviourGuide::SetOppo() {
    // A step without pairs keeps the teams and opponents of the step before.
    if (m_step->oppo.empty()) return;
    match->m_homeTeam->Clear();
    match->m_awayTeam->Clear();
    // Clears the opponents of all players first, since a player whom the new pairs leave out would
    // otherwise keep his old one.
    for (Player* player : *match->playerMgr) player->m_defenseTarget = nullptr;

    // Adds a player to a team and returns him, or returns nullptr for a negative or unknown index,
    // which leaves that side of the pair empty.
    const auto join = [this](int index, Team* team) {
        Player* const player = index >= 0 ? GetPlayer(index) : nullptr;
        if (!player) return player;
        team->AddMember(player);
        player->m_team = team;
        return player;
    };
    // The first index of a pair joins the team on offense, the second the team on defense. The
    // pair {0, -1} adds player 0 as an attacker without an opponent.
    for (const auto& [attackerIndex, defenderIndex] : m_step->oppo) {
        Player* const attacker = join(attackerIndex, match->m_offenseTeam());
        Player* const defender = join(defenderIndex, match->m_defenseTeam());
        if (!attacker || !defender) continue;
        attacker->m_defenseTarget = defender;
        defender->m_defenseTarget = attacker;
    }
}

// Sets the flag for all players on each call, so nothing carries over from an earlier step. An
// empty canPick list forbids everybody to pick up the ball.
void PractiseBehaviourGuide::SetCanPick() {
    for (Player* player : *match->playerMgr) {
        player->m_alwaysForbiddenPickup = std::ranges::count(m_step->canPick, player->index) == 0;
    }
}

// Changes only what the step lists; anything else stays as visible as it was. The ball has a
// special index and is handled before the index is looked up among the players.
void PractiseBehaviourGuide::SetVisibility() {
    for (const auto& [index, isVisible] : m_step->visible) {
        if (index == PractiseStep::kBall) {
            matchView().sceneView()->GetBallView(ball().m_id)->SetVisible(isVisible);
        } else if (PlayerView* const view = GetPlayer(index) ? matchView().GetPlayerView(index) : nullptr) {
            isVisible ? view->Show() : view->Hide();
        }
    }
}

// Distinguishes three cases: leave the ball alone, make the present owner drop it, or give it to a
// player. An index that matches no player changes nothing.
void PractiseBehaviourGuide::SetBallOwner() {
    if (m_step->ballOwner == PractiseStep::kAsItIs) return;
    if (m_step->ballOwner == PractiseStep::kNobody) {
        if (ball().m_owner()) ball().m_owner()->DropBall();
    } else if (Player* const holder = GetPlayer(m_step->ballOwner)) {
        GiveBall(ball(), *holder);
        matchView().sceneView()->GetBallView(ball().m_id)->Cut();  // so that the ball isn't seen flying to the player
    }
}

void PractiseBehaviourGuide::PositionObjects() {
    for (const auto& [index, place] : m_step->position) {
        if (index == PractiseStep::kBall) {
            ball().SetInitPos(place);
        } else if (Player* const player = GetPlayer(index)) {
            player->set_position(place);
            // Being placed is not a move with the ball, so the flag is cleared, and the player
            // starts again from the stand state instead of continuing an action from his old
            // place.
            if (player->m_bWithBall()) {
                player->m_bMovedWithBall = false;
                player->m_StateMachine->SetState(PlayerStateType::eStand, true);
            }
            // At a time scale of 0, the player gets one update by hand, with no time elapsed, so
            // that he takes in the new place although the match stands still.
            if (m_step->timeScale == 0) player->GameUpdate(Number::zero);
        }
    }
}

// Turns players towards named scene objects. The direction depends on where a player stands, so
// PositionObjects() has to come first. A missing player or object is skipped.
void PractiseBehaviourGuide::OrientateObjects() {
    for (const auto& [index, name] : m_step->orientation) {
        Player* const player = GetPlayer(index);
        const SceneObject* const target = GetSceneObject(name);
        if (player && target) player->FaceTo(PlaceOf(*target));
    }
}

// Enables the zone that the step names and always the one called "Default". With "2PT",
// Constrain2PT works in addition to it; a name that matches no zone leaves just "Default".
void PractiseBehaviourGuide::SetZoneConstrain() {
    for (const auto& zone : match->mCurScene->mGround->zoneConstrains()) {
        zone->enabled = zone->name() == m_step->zoneConstrain || zone->name() == "Default";
    }
}

// Gives each player one of three modes: input for PlayerControl, AI for any other behaviour, and
// None if the step has no behaviour for him.
void PractiseBehaviourGuide::SetBehaviour() {
    bool hasPerson = false;
    for (Player* player : *match->playerMgr) {
        const PractiseStepBehaviour* const behaviour = m_step->behaviour.Find(player->index);
        const bool isPerson = behaviour && behaviour->type == PractiseStepBehaviourType::PlayerControl;
        // The placeholders are numbered, not in order: {1} is the action type, the second
        // argument, although it is printed last. Keep the arguments in step when changing the
        // text.
        Debug::LogFormat("StepID:{0},PlayerID:{2},PlayerName:{3},ActionType:{1}", m_step->ID,
                         isPerson    ? "PlayerControl"
                         : behaviour ? "AI"
                                     : "NONE",
                         player->m_id(), player->m_name);
        hasPerson |= isPerson;
        if (isPerson) {
            SetUserControlled(*player);
            continue;
        }
        matchView().GetPlayerView(player->index)->HideIndicator();
        behaviour ? SetAIControlled(*player, *behaviour) : player->set_operMode(PlayerOperMode::None);
    }
    // Has to wait until the loop ends, because only then is it certain that no player was put
    // under the user's control.
    if (!hasPerson) InputReader::Instance().set_enabled(false);
}

// Connects input, circle, strength bar and camera to this player. InputReader and the camera hold
// one player each, so if a step named several, the last would get them.
void PractiseBehaviourGuide::SetUserControlled(Player& player) {
    player.set_operMode(PlayerOperMode::Input);
    player.m_inputDispatcher->m_enableMove = m_step->canMove;
    InputReader::Instance().player = &player;
    InputReader::Instance().set_enabled(true);

    PlayerView& view = *matchView().GetPlayerView(player.index);
    view.ShowIndicator(kPupilsCircle, true);
    view.infoVisualizer()->ShowStrengthBar(true);
    matchView().m_cam->m_trLook = view.sceneObject();
}

void PractiseBehaviourGuide::SetAIControlled(Player& player, const PractiseStepBehaviour& behaviour) {
    player.set_operMode(PlayerOperMode::AI);
    player.m_aiMgr->set_m_enable(true);
    matchView().GetPlayerView(player.index)->infoVisualizer()->ShowStrengthBar(false);
    if (behaviour.type != PractiseStepBehaviourType::Run2WayPoint || behaviour.parameters.empty()) return;
    // The number is parsed and written out again, so the way point's scene object must be named
    // with the plain number.
    const SceneObject* const wayPoint = GetSceneObject(std::to_string(ParseOr<uint32_t>(behaviour.parameters.front())));
    auto* const run = player.m_aiMgr->GetState<AI_PractiseGuide_Run2WayPoint>(AIStateType::ePractiseGuide_Run2Pos);
    // If the way point isn't found, the state keeps the target that it had before.
    if (wayPoint && run) run->targetPos = PlaceOf(*wayPoint);
}

// Disables the step's commands, or enables them again. To undo a call, call this with false while
// m_step and InputReader's player are still the same; otherwise the old commands stay disabled.
void PractiseBehaviourGuide::SetDisabledAction(bool isDisabled) {
    const Player* const player = InputReader::Instance().player;
    if (!player || !player->m_inputDispatcher) return;
    for (const Command command : m_step->disabledAction) {
        isDisabled ? player->m_inputDispatcher->DisableCommand(command)
                   : player->m_inputDispatcher->CancelDisableCommand(command);
    }
}

// ---- queries by the players' AI and by the match

PractiseStepBehaviourType PractiseBehaviourGuide::GetBehaviour(int index) const {
    // Unless the guide is waiting, the answer is None for everybody, whatever the step prescribes.
    const PractiseStepBehaviour* const behaviour = isWaiting() ? m_step->behaviour.Find(index) : nullptr;
    return behaviour ? behaviour->type : PractiseStepBehaviourType::None;
}

// A command must be listed in `action`, and a listing in `disabledAction` outweighs that. With an
// empty `action`, no command is valid.
bool PractiseBehaviourGuide::IsCommandValid(Command command) const {
    return std::ranges::count(step().action, command) > 0 && std::ranges::count(step().disabledAction, command) == 0;
}

// Returns 0 for a shot that the player releases far too early, because the step teaches him to hold the shoot button.
// After two failures, such a shot is treated like any other, so that everybody can complete the step. It is also
// treated like any other if the step requires a goal, but doesn't fail after a miss.
IM::PrecNumber PractiseBehaviourGuide::AdjustShootRate(Player& shooter, IM::PrecNumber rate) const {
    constexpr int kCorrections = 2;
    const bool isPupil = shooter.operMode() == PlayerOperMode::Input;
    // True if the step can go on after a miss: it needs no goal, or it has a fail condition for
    // the ball hitting the ground or for waiting.
    const bool mayMiss = !step().mustGoal || std::ranges::any_of(step().failCondition, [](const StepCondition& c) {
        return c.kind == PractiseStepCondition::HitGround || c.kind == PractiseStepCondition::Wait;
    });
    // Example: in a step with mustGoal and a HitGround condition, a release at a ratio of 0.4
    // misses while m_failedGoals is 0 or 1. From 2 on, the same release returns one.
    if (isPupil && mayMiss && m_failedGoals < kCorrections && IsIn(shooter, PlayerStateType::eShoot) &&
        shooter.shootStrength->ratio_show() < Number::half) {
        return IM::PrecNumber::zero;
    }
    // mustGoal outweighs cantGoal. Only a step with neither keeps the rate that was passed in.
    return step().mustGoal ? IM::PrecNumber::one : step().cantGoal ? IM::PrecNumber::zero : rate;
}

// Ignores the rate passed in: a block is certain if the step demands one, and otherwise
// impossible.
Number PractiseBehaviourGuide::AdjustBlockRate(Player& shooter, Player& blocker, Number rate) const {
    return step().mustBlock.first ? Number::one : Number::zero;
}

Number PractiseBehaviourGuide::AdjustCrossRate(Player* crosser, Player* defender, Number rate) const {
    return step().mustCross ? Number::one : Number::zero;
}

// Returns the zero vector if no block is demanded or the named object doesn't exist, so a target
// at the origin looks the same as none.
IM::Vector3 PractiseBehaviourGuide::AdjustBlockPresetPosition(Player& blocker) const {
    const SceneObject* const target = step().mustBlock.first ? GetSceneObject(step().mustBlock.second) : nullptr;
    return target ? PlaceOf(*target) : IM::Vector3::zero;
}

const ShootSolution* PractiseBehaviourGuide::GetShootSolution(Player& shooter) const {
    // The pair {0, 0} means that the step chooses no solution, so entry 0 of sector 0 can't be
    // requested; {0, 3} can. If the step doesn't fix the outcome, the result is nullptr too.
    const auto [sector, index] = step().shootSolution;
    if ((!step().mustGoal && !step().cantGoal) || (sector == 0 && index == 0)) return nullptr;
    return match->tables->flights.GetShootSolution(sector, step().mustGoal, index);
}

}  // namespace hc
