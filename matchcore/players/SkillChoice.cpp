/*
 * Turns a command and a direction into one skill that the player can use now. GetValidSkillInMatch
 * serves ordinary commands, GetVaildSkillInMatchSpecForRebound lets rebounds compete with
 * put-backs, and the free-dunk pair leaves out the stamina and action tests. All of them build a
 * Choice, filter the candidates with its Match methods and pass the survivors to PickByWeight,
 * except that GetVaildFreeDunkSkills returns the whole list. The members matchedSkills,
 * m_choosable and m_actionCandidates are scratch lists that later calls overwrite. Random numbers
 * come from the match's generator, so a change in the order or number of draws changes later
 * results.
 */
#include <algorithm>

#include "base/Debug.h"
#include "matchcore/actions/BlockHelper.h"
#include "matchcore/actions/DunkHelper.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/actions/StealHelper.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

// Chooses a skill. Each candidate must pass tests, in a fixed order. A weighted random choice then picks one of those
// that are left.

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// Skills that a command never triggers directly.
constexpr uint32_t BASIC_SHOT = 7003;  // replaces a layup or dunk for which there is no room
constexpr uint32_t RUN_PASS = 3304;    // lets the player pass while he runs
constexpr uint32_t QUICK_FEET = 3209;  // makes the player stumble less when beaten by a crossover

// Values in the condition column of the skill table.
enum Condition { WITH_BALL = 1, WITHOUT_BALL = 2, NOT_AFTER_DRIBBLE = 4 };

// The condition column is a list, not a bit mask: each value is compared as a whole, so an entry
// of 3 would mean neither WITH_BALL nor WITHOUT_BALL.
bool Has(const std::vector<int32_t>& list, int32_t value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

bool HasArea(const SkillAttr& skill, core::Area area) {
    return std::find(skill.area.begin(), skill.area.end(), static_cast<uint32_t>(area)) != skill.area.end();
}

}  // namespace

// The tests that a candidate skill must pass. Create a new object for each choice, because it stores the player's
// current state and ball.
struct SkillSystem::Choice {
    // Uses the player's own ball if he has one, else the ball of the scene, which can be null.
    // `state` can be null too, and `skillState` is null unless the current state is a
    // PlayerState_Skill.
    explicit Choice(SkillSystem& skills_)
        : skills(skills_)
        , player(skills_.player)
        , match(*player.match)
        , basket(*match.mCurScene->mBasket)
        , ball(player.m_ball() ? player.m_ball() : match.mCurScene->mBall())
        , state(player.m_StateMachine->m_curState())
        , skillState(dynamic_cast<PlayerState_Skill*>(state)) {}

    Number Spec(SkillSpecParam param, const SkillInstance& skill) const {
        return player.GetSkillSpecValue(param, &skill);
    }
    Number DistToRim() const { return MatchUtils::HorizonalDistance(player.position(), basket.m_vShootTarget()); }
    Number Reach(const HedgingValues::Reach& reach, Name attribute) const {
        return reach.Calc(Number::FromInt(player.GetAttr(attribute)),
                          Number::FromInt(player.GetAttr(AttrSymbol::jump)));
    }

    // A skill that lists the special area passes at once while the player stands there, and a
    // skill without areas passes everywhere; neither reaches the range checks below. For the rest
    // the area must match, and dunks and layups must also be in range.
    bool MatchArea(const SkillInstance& instance) const {
        const SkillAttr& skill = *instance.skill;
        if (player.area == core::Area::eSpecial && HasArea(skill, core::Area::eSpecial)) return true;
        if (skill.area.empty()) return true;
        if (!HasArea(skill, player.area)) return false;
        if (skill.command() == Command::Dunk) return DunkHelper::InDunkRange(player, &instance);
        if (skill.command() != Command::Layup) return true;
        const Number distance = DistToRim();
        if (distance < Spec(SkillSpecParam::eLayup_dist_min, instance)) return false;
        Number most = Spec(SkillSpecParam::eLayup_dist_max, instance);
        // Only layups that list the middle area gain range from the player's attributes. With
        // limits of 1 and 4 and a bonus of 0.5, such a layup fits from 1 to 4.5, both ends
        // included.
        if (HasArea(skill, core::Area::eMiddle)) {
            most += Reach(match.tables->hedge.layupDistance, AttrSymbol::layup);
            Debug::LogFormat("layup_dist_max:{0}", most);
        }
        return distance <= most;
    }

    // A skill that lists neither condition passes with or without the ball.
    bool MatchBall(const SkillInstance& instance) const {
        const std::vector<int32_t>& condition = instance.skill->condition;
        return !(Has(condition, WITH_BALL) && !player.m_bWithBall()) &&
               !(Has(condition, WITHOUT_BALL) && player.m_bWithBall());
    }

    // Whether there is room for a layup or dunk. Sets `isCovered` if an opponent is too close.
    bool MatchRoom(const SkillInstance& instance, bool& isCovered) const {
        if (!match.NeedsRoomToFinish() || !player.m_defenseTarget) return true;
        // If no opponent is in a valid zone, this stays at the maximum and the skill passes.
        Number least = Number::max;
        for (const Player* rival : *player.m_defenseTarget->m_team) {
            if (player.m_AOD->GetStateByPlayer(rival) == AOD::Zone::eInvalid) continue;
            least = IM::Math::Min(least, player.GetDistToOther(rival));
        }
        if (least >= instance.skill->attrange) return true;
        // Stays set for the rest of the choice, because no test clears it. With an attrange of
        // 1.5, an opponent at 1.4 sets it and one at exactly 1.5 doesn't.
        isCovered = true;
        return false;
    }

    // Returns how well a pass is covered: 2 if an opponent is at its midpoint, 1 if one is near its line, else 0.
    int32_t PassCoverage(const Player& target) const {
        const Vector3 middle = (player.position() + target.position()) * Number::half;
        // A horizontal vector at right angles to the pass. The dot product below projects the
        // opponent's offset onto it, which gives his sideways distance from the line: 3 units away
        // with a dot product of 0.1 is 0.3, so he counts as near.
        const Vector3 across = Vector3::Cross(player.GetDirToOther(&target), Vector3::up);
        int32_t count = 0;
        if (!player.m_defenseTarget) return 0;
        for (const Player* rival : *player.m_defenseTarget->m_team) {
            if (MatchUtils::HorizonalDistance(rival->position(), middle) <= Number::half) return 2;
            const Number off = rival->GetDistToOther(&player) * Vector3::Dot(rival->GetDirToOther(&player), across);
            // Doesn't return yet, because a later opponent may still be at the midpoint and raise
            // the result to 2.
            if (IM::Math::Abs(off) <= Number::half) count = 1;
        }
        return count;
    }

    bool MatchPass(const SkillInstance& instance) const {
        const Player* target = player.m_passTarget;
        if (!target) return false;
        const Number distance = player.GetDistToOther(target);
        // The lower limit is included and the upper one isn't, so skills with adjoining ranges
        // don't overlap: at distance 5, a range from 5 to 10 fits and one from 0 to 5 doesn't.
        if (distance < Spec(SkillSpecParam::ePass_dist_min, instance) ||
            distance >= Spec(SkillSpecParam::ePass_dist_max, instance)) {
            return false;
        }
        const auto defenders = player.GetSkillSpecialAttribute(SkillSpecParam::ePass_defender, &instance);
        // The coverage must be equal, not just high enough: a skill with the value 1 is out when
        // the coverage is 2. A skill without this attribute accepts any coverage.
        return !defenders || defenders->dynamicValue.truncate() == PassCoverage(*target);
    }

    // Returns where the ball will be when the skill's clip reaches a key frame, if the clip starts now.
    Vector3 BallAt(const SkillInstance& instance, PlayerStateType state_, Name keyFrame) const {
        const SkillAction* action = instance.curAction();
        const Name clip = action ? action->ClipFor(instance.matchedKeyIdx).For(true) : Name();
        // Adds the clip's time to the ball's current flight time: 0.4 seconds into the flight and
        // with a key frame at 0.3, this is the position at 0.7. The ball must not be null, which
        // MatchSpecial checks for its callers.
        return ball->GetPositionInAir(ball->m_fTime + player.GetAnimKeyFrameTime(state_, clip, keyFrame));
    }

    bool MatchRebound(const SkillInstance& instance) const {
        const Number height = BallAt(instance, PlayerStateType::eRebound, kOnRebound).y;
        const RangeValue range = ReboundHelper::GetHeightRange(player, &instance);
        return height >= range.min && height <= range.max &&
               MatchUtils::HorizonalDistance(ball->position(), player.position()) <=
                   ReboundHelper::GetMaxDist(player, &instance);
    }

    // Tests the geometry in steps: the rim must be within reach, the catch point must lie roughly
    // towards the basket and no farther away than the rim, and the ball must be low enough there.
    // Unlike MatchRebound, it sets no lower limit for the height.
    bool MatchFollowingDunk(const SkillInstance& instance) const {
        const HedgingValues& hedge = match.tables->hedge;
        const Number toRim = DistToRim();
        const Number reach =
            Reach(hedge.reboundDistance, AttrSymbol::rebound) + Spec(SkillSpecParam::eFollowingDunk_radius, instance);
        Debug::LogFormat("补扣距离:{0}", reach);
        if (toRim > reach) return false;
        const Vector3 catchPoint = BallAt(instance, PlayerStateType::eFollowingDunk, kOnCatchBall);
        const Vector3 direction = MatchUtils::HorizonalNormalized(catchPoint, player.position());
        if (Vector3::Angle(player.dirToBasket, direction) > Spec(SkillSpecParam::eFollowingDunk_angle, instance))
            return false;
        if (MatchUtils::HorizonalDistance(player.position(), catchPoint) > toRim) return false;
        const Number height =
            Reach(hedge.reboundHeight, AttrSymbol::rebound) + Spec(SkillSpecParam::eRebound_height, instance);
        Debug::LogFormat("补扣高度:{0}", height);
        return catchPoint.y <= height;
    }

    // Applies the test that belongs to the skill's command. Commands without one pass, and only
    // layups and dunks can set `isCovered`.
    bool MatchSpecial(const SkillInstance& instance, bool& isCovered) const {
        switch (instance.skill->command()) {
            case Command::Layup:
            case Command::Dunk:
                return MatchRoom(instance, isCovered);
            case Command::Pass:
                return MatchPass(instance);
            case Command::Block:
                return BlockHelper::BlockAreaFiltering(ball, player, &instance);
            case Command::Steal:
                return StealHelper::StealAngleFilter(ball, player, &instance);
            case Command::Rebound:
                return ball && MatchRebound(instance);
            case Command::FollowingDunk:
                return ball && MatchFollowingDunk(instance);
            default:
                return true;
        }
    }

    bool MatchStamina(const SkillInstance& instance) const {
        // A screen that is already being set needs no further stamina check, so the player can
        // keep it up when his stamina runs low.
        if (instance.skill->command() == Command::PickAndRoll && state &&
            state->m_eState == PlayerStateType::ePickAndRoll) {
            return true;
        }
        const SkillLevel* level = instance.levelData();
        // Exactly enough stamina is enough; a skill without level data fails.
        return level && player.m_stamina->m_curStamina >= Number::FromInt(level->stama);
    }
    // Kept apart from MatchStamina so that FirstBasic can test the fallback skills without telling
    // the listeners again.
    bool MatchStaminaOrTell(const SkillInstance& instance) const {
        if (MatchStamina(instance)) return true;
        player.Notify(&IPlayerListener::OnInsufficientStamina);
        return false;
    }

    // Picks one of the skill's actions for an input at random. Returns false if there is none. Draws a random number
    // even for a single action. An action that may begin in two open combo windows is twice as likely.
    bool MatchAction(SkillInstance& instance, EDirection direction, Command command) const {
        SkillInput input;
        input.moveDir = direction;
        input.cmd = command;
        std::vector<const SkillAction*>& candidates = skills.m_actionCandidates;
        candidates.clear();
        int32_t matchedKeyIdx = 0;
        for (const SkillAction* action : instance.skill->actions) {
            const auto at = std::find(action->inputs.begin(), action->inputs.end(), input);
            if (at == action->inputs.end()) continue;
            matchedKeyIdx = static_cast<int32_t>(at - action->inputs.begin());
            if (action->interrupts.empty()) {
                // An action without interrupts starts only from outside a skill state, or from one
                // that is marked persistent.
                if (!skillState || skillState->m_bPersistent) candidates.push_back(action);
                continue;
            }
            for (const SkillInterrupt& interrupt : action->interrupts) {
                constexpr int32_t kAlways = 3;
                // Type 3 needs no open combo window and passes even if there is no current state.
                if (interrupt.type != kAlways && !(state && state->IsInCombo(interrupt.id))) continue;
                Debug::LogFormat("Interrupt action: {0} , action id: {1}", instance.skill->command(), action->id);
                // Adds the action once per usable interrupt, which is what raises its odds: one
                // action with two and another with one give three entries, so the first is drawn
                // in two of three cases.
                candidates.push_back(action);
            }
        }
        if (candidates.empty()) return false;
        const int32_t drawn = match.m_random->Range(0, static_cast<int32_t>(candidates.size()));
        // Stores the draw in the skill itself, so the skill keeps it even if MatchDribble then
        // rejects the candidate.
        instance.set_curActionId(candidates[static_cast<size_t>(drawn)]->id);
        instance.matchedKeyIdx = matchedKeyIdx;
        return true;
    }

    bool MatchDribble(const SkillInstance& instance) const {
        // Holding the ball counts as a finished dribble if the player moved with it before;
        // otherwise he must be in a dribbling move now.
        const bool hasDribbled =
            (state && state->m_eState == PlayerStateType::eHold && player.m_bMovedWithBall) || player.IsDribbleMove();
        return !hasDribbled || !Has(instance.skill->condition, NOT_AFTER_DRIBBLE);
    }

    // Picks a skill at random, by the weights of the skills' levels. Draws one random number, none for a single skill.
    SkillInstance* PickByWeight(const SkillList& list) const {
        // A lone candidate wins whatever its weight is, even zero.
        if (list.size() == 1) return list[0];
        const auto weightOf = [](const SkillInstance* i) {
            // A raised weight replaces the weight of the skill's level; it isn't added to it.
            if (i->raisedWeight != Number::zero) return i->raisedWeight;
            const SkillLevel* level = i->levelData();
            return level ? level->weight : Number::zero;
        };
        Number total;
        for (const SkillInstance* i : list) total += weightOf(i);
        Number shares;
        // The quotients can be rounded, so their sum may differ slightly from 1. The loop below
        // divides by this sum to correct for that.
        for (const SkillInstance* i : list) shares += weightOf(i) / total;
        if (IM::Math::Abs(shares) <= Number::deviation) return nullptr;
        const Number value = match.m_random->value();
        Number reached;
        for (SkillInstance* i : list) {
            // Accumulates the shares as upper bounds. Weights of 1 and 3 give the bounds 0.25 and
            // 1, so a value of 0.2 picks the first skill and 0.25 already picks the second.
            reached += weightOf(i) / total / shares;
            if (value < reached) return i;
        }
        return nullptr;
    }

    // Takes the first skill in list order that fits, without weights or random numbers. It skips
    // the special, action and dribble tests, because this is the last resort.
    SkillInstance* FirstBasic(const SkillList& list) const {
        for (SkillInstance* i : list) {
            if (MatchArea(*i) && MatchBall(*i) && MatchStamina(*i)) return i;
        }
        return nullptr;
    }

    // Searches the unfiltered basic list, since Choosable removes this very skill. Returns nullptr
    // if the player lacks it.
    SkillInstance* BasicShot() const {
        const SkillList* shots = skills.GetBasicSkillsByCommand(Command::Shoot);
        if (!shots) return nullptr;
        const auto at =
            std::find_if(shots->begin(), shots->end(), [](const auto* i) { return i->skill->id == BASIC_SHOT; });
        return at == shots->end() ? nullptr : *at;
    }

    SkillSystem& skills;
    Player& player;
    GameMatch& match;
    const UBasket& basket;
    UBasketball* ball;
    PlayerState* state;
    PlayerState_Skill* skillState;
};

// Returns the list without the skills that a command never triggers directly.
const SkillSystem::SkillList& SkillSystem::Choosable(const SkillList& list, Command command) {
    // Other commands get their own list back without a copy. For passes and shots the result
    // refers to m_choosable and is valid only until the next such call.
    if (command != Command::Pass && command != Command::Shoot) return list;
    m_choosable = list;
    const auto dropFirst = [this](uint32_t id) {
        const auto at =
            std::find_if(m_choosable.begin(), m_choosable.end(), [=](const auto* i) { return i->skill->id == id; });
        // Removes only the pointer from the copy; the skill and the original list stay as they
        // are.
        if (at != m_choosable.end()) m_choosable.erase(at);
    };
    if (command == Command::Pass) {
        dropFirst(RUN_PASS);
        dropFirst(QUICK_FEET);
    } else {
        dropFirst(BASIC_SHOT);
    }
    return m_choosable;
}

SkillInstance* SkillSystem::GetValidSkillInMatch(Command command, EDirection direction, const Filter& filter) {
    if (command == Command::None) return nullptr;
    const Choice choice(*this);
    if (choice.state && !choice.state->IsCommandValid(command)) return nullptr;
    const SkillList* forDirection = GetSkillList(command, direction);
    matchedSkills.clear();
    bool isCovered = false;
    // For an AI player without a direction, the action test is skipped, so no action is drawn
    // here.
    const bool isActionOpen = player.m_bIsAI() && direction == EDirection::eNone;
    for (SkillInstance* skill :
         Choosable(forDirection && !forDirection->empty() ? *forDirection : GetSkillList(command), command)) {
        // The order matters. The stamina test may notify listeners and the action test draws a
        // random number, so both come after the tests without such effects; a skill that is out of
        // range then causes neither.
        if ((!filter || filter(*skill)) && choice.MatchArea(*skill) && choice.MatchBall(*skill) &&
            choice.MatchSpecial(*skill, isCovered) && choice.MatchStaminaOrTell(*skill) &&
            (isActionOpen || choice.MatchAction(*skill, direction, command)) && choice.MatchDribble(*skill)) {
            matchedSkills.push_back(skill);
        }
    }
    SkillInstance* chosen = choice.PickByWeight(matchedSkills);
    // Reached when no layup or dunk is left and at least one failed for lack of room. The basic
    // shot replaces it if the area fits; otherwise the command becomes a shot, so that the
    // fallback below looks among the other basic shots.
    if (!chosen && isCovered) {
        SkillInstance* shot = choice.BasicShot();
        if (shot && choice.MatchArea(*shot)) return shot;
        command = Command::Shoot;
    }
    // During a skill state there is no fallback: an input that doesn't continue the skill yields
    // nullptr and so doesn't start a basic skill.
    if (chosen || choice.skillState) return chosen;

    // If nothing fits, a person's command falls back to a basic skill, so that his player reacts.
    if (command == Command::Rush || command == Command::CutIn || player.m_bIsAI()) return nullptr;
    // Alley-oops, layups and dunks borrow the basic skills of the simpler command. The changed
    // command also decides what Choosable leaves out.
    if (command == Command::Alleyoop) command = Command::Pass;
    if (command == Command::Layup || command == Command::Dunk) command = Command::Shoot;
    const SkillList* basic = GetBasicSkillsByCommand(command);
    return basic ? choice.FirstBasic(Choosable(*basic, command)) : nullptr;
}

// Lets rebounds and put-backs compete in one weighted draw. It goes on if the current state
// permits either command, and gives up only if it permits neither.
SkillInstance* SkillSystem::GetVaildSkillInMatchSpecForRebound(EDirection direction) {
    const Choice choice(*this);
    if (choice.state && !choice.state->IsCommandValid(Command::Rebound) &&
        !choice.state->IsCommandValid(Command::FollowingDunk)) {
        return nullptr;
    }
    const GameMatch& match = *player.match;
    bool isCovered = false;
    SkillList candidates;
    if (const SkillList* rebounds = GetSkillList(Command::Rebound, direction)) {
        for (SkillInstance* skill : *rebounds) {
            // AI players skip the action test here whatever the direction is, unlike in
            // GetValidSkillInMatch.
            if (choice.MatchArea(*skill) && choice.MatchBall(*skill) && choice.MatchSpecial(*skill, isCovered) &&
                choice.MatchStaminaOrTell(*skill) &&
                (player.m_bIsAI() || choice.MatchAction(*skill, direction, Command::Rebound))) {
                candidates.push_back(skill);
            }
        }
    }
    // Omits put-backs if the player's side is two or more points behind and has 14 seconds or less left: two points
    // wouldn't win the match.
    const bool isHome = player.m_team->m_side == TeamSide::eHome;
    // Counted from the player's own side, so a negative value means that his team is behind.
    const int32_t lead = isHome ? match.m_homeScore() - match.m_awayScore() : match.m_awayScore() - match.m_homeScore();
    const bool isTooLate = lead < -1 && match.m_gameTime->remainingTime <= Number::FromInt(14);
    const SkillList* putBacks = isTooLate ? nullptr : GetSkillList(Command::FollowingDunk, direction);
    // A put-back also needs a loose ball: it must be in the rebound state with no picker. The
    // check for a null ball has to come before both.
    if (putBacks && player.match->IsCommandValid(Command::FollowingDunk) &&
        player.m_team->m_role != MatchRole::eDefense && choice.ball && !choice.ball->m_picker &&
        choice.ball->m_ballState() == BallState::eRebound) {
        for (SkillInstance* skill : *putBacks) {
            if (choice.MatchBall(*skill) && choice.MatchSpecial(*skill, isCovered)) candidates.push_back(skill);
        }
    }
    if (SkillInstance* chosen = choice.PickByWeight(candidates)) return chosen;
    // This fallback serves AI players too. Choosable isn't needed, because it filters only passes
    // and shots.
    const SkillList* basic = GetBasicSkillsByCommand(Command::Rebound);
    return basic ? choice.FirstBasic(*basic) : nullptr;
}

// Lists the dunks that fit the area, the ball and the dribble condition, without drawing a random
// number. Room isn't tested here; GetVaildFreeDunkSkill does that after its pick.
SkillSystem::SkillList SkillSystem::GetVaildFreeDunkSkills() {
    const Choice choice(*this);
    SkillList valid;
    if (choice.state && !choice.state->IsCommandValid(Command::Dunk)) return valid;
    for (SkillInstance* skill : GetSkillList(Command::Dunk)) {
        if (choice.MatchArea(*skill) && choice.MatchBall(*skill) && choice.MatchDribble(*skill)) valid.push_back(skill);
    }
    return valid;
}

SkillInstance* SkillSystem::GetVaildFreeDunkSkill() {
    const SkillList valid = GetVaildFreeDunkSkills();
    if (valid.empty()) return nullptr;
    const Choice choice(*this);
    SkillInstance* chosen = choice.PickByWeight(valid);
    bool isCovered = false;
    // Only the dunk that was picked is tested for room, so a covered one isn't replaced by another
    // dunk.
    if (!chosen || choice.MatchSpecial(*chosen, isCovered)) return chosen;
    SkillInstance* shot = choice.BasicShot();
    // Without a basic shot to fall back on, the player gets the covered dunk anyway.
    if (!shot) return chosen;
    // Set only when the shot replaces the dunk, as a sign to other code that the returned skill
    // isn't a dunk.
    player.m_bForceShoot = true;
    return shot;
}

}  // namespace hc
