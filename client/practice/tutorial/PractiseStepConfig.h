// The tables of steps for the two tutorial matches. A step arranges the court, shows a text, and waits for one of its
// conditions. Then the step `next` follows, or after a failure `failNext`. Players are given by their index in the
// match, the ball by -1, and places by the name of a scene object. Only the column `position` has coordinates. Within a
// cell, "\n" begins a new line.
#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/Command.h"

namespace hc {

enum class PractiseStepBehaviourType : int32_t {
    None,
    PlayerControl,
    Face2Mate,
    PickRun2Target,
    Run2WayPoint,
    Run2Basket,
    Layup,
    Dunk,
    Defense,
    Shoot,
    RequireBall,
    Pass,
    Block,
    PickBall,
    Rebound
};
HC_ENUM_NAMES(PractiseStepBehaviourType, None, PlayerControl, Face2Mate, PickRun2Target, Run2WayPoint, Run2Basket,
              Layup, Dunk, Defense, Shoot, RequireBall, Pass, Block, PickBall, Rebound)

enum class PractiseStepCondition : int32_t {
    None,
    GrabBall,
    CatchBall,
    ShootBall,
    Goal,
    HitGround,
    ButtonPress,
    ButtonRelease,
    InDist,
    EnterArea,
    EnterRow,
    EnterState,
    DoubleDribble,
    Defended,
    Undefended,
    OnGround,
    BlockTiming,
    ReboundTiming,
    Blocked,
    BlockInArea,
    BlockTooLate,
    Rebound,
    ReboundInArea,
    ReboundTooLate,
    Wait,
    ClickScreenEffect,
    ClickScreen,
    ArriveAtPoint,
    EnterMatchState
};
HC_ENUM_NAMES(PractiseStepCondition, None, GrabBall, CatchBall, ShootBall, Goal, HitGround, ButtonPress, ButtonRelease,
              InDist, EnterArea, EnterRow, EnterState, DoubleDribble, Defended, Undefended, OnGround, BlockTiming,
              ReboundTiming, Blocked, BlockInArea, BlockTooLate, Rebound, ReboundInArea, ReboundTooLate, Wait,
              ClickScreenEffect, ClickScreen, ArriveAtPoint, EnterMatchState)

struct PractiseStepBehaviour {
    PractiseStepBehaviourType type = PractiseStepBehaviourType::None;
    std::vector<std::string> parameters;
};

// A condition that ends a step. Its kind decides which of the other members are used.
struct StepCondition {
    // Parses a line such as "InDist:0,false,Wing,1.5,true". Throws FormatError.
    static StepCondition Read(std::string_view line);

    PractiseStepCondition kind = PractiseStepCondition::None;
    int32_t player = 0;
    int32_t value = 0;  // depends on `kind`: a command, an area, a state, or the index of a ring of court sectors
    int32_t last = 0;   // only for EnterRow: index of the last ring of court sectors; `value` is that of the first
    bool flag = false;
    float amount = 0;  // depends on `kind`: seconds, or the distance from `target`
    std::string target;
    bool isTargetPlayer = false;
};

struct PractiseStep {
    static constexpr int32_t kBall = -1, kNobody = -1, kAsItIs = -2;

    bool Has(PractiseStepCondition kind) const;
    // Returns whether a shot can end the step. Returns false if the step corrects players who feint.
    bool WaitsForShot() const;

    uint32_t ID = 0;
    std::string name;
    uint32_t next = 0, failNext = 0;                 // 0 ends the tutorial
    std::pair<int32_t, std::string> startObjective;  // id of the objective, and the key of its text
    int32_t endObjective = 0;
    int32_t gamebegin = 0, timing = 0, enableSwitchRole = 0, enableGoalState = 0;

    // ---- texts, sounds, hints and effects
    std::string trackplayRes;
    int32_t dialogRole = 0;
    std::string dialog;
    int32_t voiceType = 0;
    std::string voiceover;
    int32_t soundId = 0;
    // These four fields are read from the text that the column `hint` names. The text is never shown: it lists
    // commands, such as "Shoot", and must be the same in every language.
    bool hintMove = false;
    float hintMoveAngle = 0;
    std::string tip;
    std::vector<Command> hintAction;
    std::string screenEffect;
    std::vector<std::pair<std::string, std::string>> sceneEffect;  // name of the scene object, and of the effect
    OrderedMap<std::string, std::string> sceneHint;
    std::string cameraTarget;
    float timeScale = 1;

    // ---- ball and players
    int32_t ballOwner = kAsItIs;
    OrderedMap<int32_t, int32_t> oppo;  // key: attacker; value: his defender
    std::vector<int32_t> canPick;
    OrderedMap<int32_t, bool> visible;
    OrderedMap<int32_t, IM::Vector3> position;
    OrderedMap<int32_t, std::string> orientation;
    OrderedMap<int32_t, PractiseStepBehaviour> behaviour;
    std::string zoneConstrain;

    // ---- the rules
    bool canMove = false;
    std::vector<Command> action, disabledAction;
    bool mustGoal = false, cantGoal = false;
    std::pair<int32_t, int32_t> shootSolution;  // flight of shots that must go in or miss: sector, and index in it
    std::pair<bool, std::string> mustBlock;     // whether blocks succeed, and where the ball then goes
    bool mustCross = false;
    std::vector<StepCondition> endCondition, failCondition;
};

class PractiseStepConfig : public ConfigBase {
public:
    using Steps = OrderedMap<uint32_t, PractiseStep>;

    PractiseStepConfig();
    // Logs an invalid cell, and keeps what was read before the error.
    static void Read(std::string_view text, Steps& into);

    const PractiseStep* GetFirstStep() const { return FirstOf(steps); }
    const PractiseStep* GetStep(uint32_t id) const { return Find(steps, id); }
    const PractiseStep* GetRuleFirstStep() const { return FirstOf(ruleSteps); }
    const PractiseStep* GetRuleStep(uint32_t id) const { return Find(ruleSteps, id); }

    Steps steps, ruleSteps;

private:
    const PractiseStep* FirstOf(const Steps& table) const;
    const PractiseStep* Find(const Steps& table, uint32_t id) const;
};

}  // namespace hc
