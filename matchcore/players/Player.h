// One player in a running match, and what nearly every rule asks about. He joins a role's record with the tables, has a
// place, a facing and perhaps the ball, and owns the components that make him move, animate, choose skills and react.
// A person drives him through the input dispatcher, or a computer through its brain.
//
// Each update goes in this order: contacts, loose balls, stamina, buffs, steering, the states (which move, play clips
// and carry out skills), turning, arrival; at its end the skill that was chosen meanwhile is handed over for the next
// update. Late, after all players moved: clips, court bounds, distances to the others, how he is guarded.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/ListenerList.h"
#include "base/NameMap.h"
#include "matchcore/config/PlayerAnimAttribute.h"
#include "matchcore/config/SkillSpecs.h"
#include "matchcore/fixmath/RootMotion.h"
#include "matchcore/players/PlayerMovement.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/MatchTypes.h"
#include "matchcore/terms/PlayerListeners.h"
#include "matchcore/terms/PlayerStateType.h"
#include "matchcore/terms/SkillTypes.h"
#include "matchcore/terms/TalentCondition.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"

namespace hc {

class AISystem;
class AISystem_Assist;
class AOD;
class AnimationManager;
class Blockable;
class CatchHelper;
class GameMatch;
class InputDispatcher;
class MoveToHelper;
class PickupDetector;
class PlayerActionEventHandler;
class PlayerCollider;
class PlayerMoveCollider;
class PlayerStateMachine;
class PlayerStatistics;
class ShootStrength;
class SkillBuffSystem;
class SkillInstance;
class SkillSystem;
class Stamina;
class Team;
class UBasketball;
enum class SampleNode : int32_t;
enum class TalentType : int32_t;
enum class TraceType : int32_t;
struct AttrData;
struct TeamMember;

// Where, and how fast, the ball leaves a player who loses it.
struct LostBallContext {
    IM::Vector3 vInitPos;
    IM::Vector3 vInitVel;
};

class Player : public IM::IRootMotionTarget {
public:
    using IListener = IPlayerListener;
    using OperMode = PlayerOperMode;
    using HandWithBall = PlayerHandWithBall;
    using EventType = PlayerEventType;

    static constexpr int MAX_PLAYERS = 6;
    // Clips are made lying down: this turns their nodes upright.
    static const IM::Quaternion PRESET_ROOT_ROT;
    // The 24 directions of the stick, 15 degrees apart, clockwise from forward.
    static const std::array<IM::Vector3, 24> moveDirections;

    // ---- life: the factory makes a player, sets his match and his attributes, builds him, and when all players of the
    // match are there, initialises him.
    // Throws MissingError when the tables lack the role.
    Player(const TeamMember& memberConfig, Team* team, int index);
    ~Player() override;
    void SetMatch(GameMatch* match);
    void Build();
    void Init();
    void Release();

    // ---- each update
    void GameUpdate(IM::Number fDeltaTime);
    void GameLateUpdate(IM::Number deltaTime);

    // ---- who drives him
    OperMode operMode() const { return m_operMode; }
    void set_operMode(OperMode mode);
    bool m_bIsAI() const;  // a brain exists and is on
    // The input direction, 0 to 23, or -1 for none.
    int m_dir() const { return m_inputDir; }
    void set_m_dir(int dir);
    const IM::Vector3& lastOpDir() const { return m_lastOpDir; }
    bool m_enableAction() const { return m_actionEnabled; }
    void set_m_enableAction(bool enable);

    // ---- place and facing
    const IM::Vector3& position() const { return m_pos; }
    void set_position(const IM::Vector3& pos);
    const IM::Quaternion& rotation() const { return m_rot; }
    void set_rotation(const IM::Quaternion& rotation);
    const IM::Vector3& scale() const { return m_scaling; }
    void set_scale(const IM::Vector3& scale);
    IM::Vector3 forward() const { return m_rot * IM::Vector3::forward; }
    void set_forward(const IM::Vector3& direction);
    IM::Vector3 right() const { return m_rot * IM::Vector3::right; }
    void Move(IM::Number deltaTime, const IM::Vector3& velocity);
    void MoveTowards(const IM::Vector3& dirFaceTo, IM::Number turningSpeed, IM::Number deltaTime,
                     const IM::Vector3& velocity);
    void FaceTo(const IM::Vector3& vTarget);
    void SetDirToBasket(const IM::Vector3& pos);
    bool IsDribbleMove() const { return m_lock != Lock::None; }

    // ---- the ball
    UBasketball* m_ball() const { return m_heldBall; }
    void set_m_ball(UBasketball* ball);
    bool m_bWithBall() const { return m_heldBall != nullptr; }
    void GrabBall(UBasketball* basketball, bool bCatch);
    void DropBall();
    void OnLostBall();
    void ResetWithBallTime() { m_withBallTime = IM::Number::zero; }

    // ---- the others, as of the last late update
    IM::Number GetDistToOther(const Player* other) const { return distToOthers[static_cast<size_t>(other->index)]; }
    const IM::Vector3& GetDirToOther(const Player* other) const {
        return dirToOthers[static_cast<size_t>(other->index)];
    }
    Team* rivalTeam() const;
    // The first opponent who guards him, or none. The deviations change nothing.
    Player* GetDefender(IM::Number devAngle = {}, IM::Number devDist = {}) const;
    bool IsDefended(IM::Number devAngle = {}, IM::Number devDist = {}) const { return GetDefender(devAngle, devDist); }
    Player* GetNearestDefender() const;

    // ---- who he is
    uint32_t m_id() const { return m_roleInfo.id; }
    bool isNPC() const { return m_isNPC; }
    bool isNPCDataSource() const { return m_id() > 9999; }
    core::PositionType m_matchPosition() const {
        return _matchPosition != core::PositionType::PT_NONE ? _matchPosition : m_position;
    }
    IM::Number m_fightingCapacity() const;
    // What every rule reads: the raised attributes while there are any.
    const NameMap<uint32_t>& m_finalAttrs() const { return m_raisedAttrs.empty() ? m_dataAttrs : m_raisedAttrs; }
    // 0 for an attribute that he lacks.
    uint32_t GetAttr(Name symbol) const;
    void EnhanceAttr(IM::Number factor);
    std::vector<uint32_t> GetFashionIds() const;
    uint32_t GetFashionId() const;

    // ---- skills
    bool HasSkill(uint32_t id) const;
    bool CanShoot() { return CanAttack(Command::Shoot); }
    bool CanLayup() { return CanAttack(Command::Layup); }
    bool CanDunk() { return CanAttack(Command::Dunk); }
    // What a skill's level adds to attributes; none, with an error in the log, when it has no such record.
    const NameMap<uint32_t>* GetSkillAttribute(const SkillInstance* skill) const;
    // A special parameter of a skill's level together with what this player adds to it. Without a skill: the one that
    // is being carried out. None when the level doesn't have it.
    std::optional<SkillSpec> GetSkillSpecialAttribute(SkillSpecParam param) const;
    std::optional<SkillSpec> GetSkillSpecialAttribute(SkillSpecParam param, const SkillInstance* skill) const;
    // The same as a number, for parameters that every such skill has; the fallback when one is missing all the same.
    IM::Number GetSkillSpecValue(SkillSpecParam param, const SkillInstance* skill, IM::Number fallback = {}) const;

    // ---- clips
    // When a key frame comes, rounded up to whole updates.
    IM::Number GetAnimKeyFrameTime(PlayerStateType state, Name clip, Name keyFrame) const;
    bool GetNodePosition(SampleNode node, Name clip, IM::Number time, IM::Vector3& position) const;
    bool GetNodeCurWorldPos(SampleNode node, IM::Vector3& position) const;
    IM::Vector3 TransformNodePosition(SampleNode node, const IM::Vector3& localPosition) const;

    // ---- talent: at most one, that of the role
    void EnableTalent(TalentType talentType);
    void DisableTalent(TalentCondition condition);
    IM::PrecNumber ApplyTalent(SkillSpecParam param, IM::PrecNumber value) const;
    IM::Number ApplyTalent(SkillSpecParam param, IM::Number value) const;

    // ---- root motion of clips
    void ResetRoot() override;
    void Apply(const IM::Vector3& movement, const IM::Quaternion& rotation) override;
    IM::Quaternion GetInitialRotation() override { return m_rot; }
    IM::Vector3 GetInitialPosition() override { return m_pos; }

    // ---- listeners
    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }
    template <class... Params, class... Args>
    void Notify(void (IListener::*event)(Params...), const Args&... args) {
        m_listeners.Notify(event, args...);
    }
    void SetPlayerEvent(EventType type) { Notify(&IListener::OnEvent, type, this); }

    std::string ToString() const;

    // ---- identity
    const int index;  // place in the match's list, 0 to 5
    GameMatch* match = nullptr;
    Team* m_team = nullptr;
    core::RoleInfoCore m_roleInfo;
    core::PlayerData accountInfo;
    std::string m_name;
    uint32_t m_vip = 0;
    uint32_t AIID = 0;        // a computer player's own profile
    uint32_t memberAIID = 0;  // the one that a normal match plays him with
    int m_shapeID = 0;
    core::GenderType m_gender = core::GenderType::GT_COMMON;
    core::BodyType m_bodyType = core::BodyType::BT_FAT;
    core::PositionType m_position = core::PositionType::PT_NONE;
    core::PositionType _matchPosition = core::PositionType::PT_NONE;  // overrides it, when set
    std::vector<std::string> m_goalPos;
    std::vector<uint32_t> gShowList;        // goal shows that may be played in this match
    std::vector<uint32_t> gSingleShowList;  // and those for a team of one
    bool defenceCircle = false;             // set by a view that wants a circle round him; the match never asks

    // ---- attributes, by symbol
    std::unique_ptr<AttrData> m_attrData;
    NameMap<uint32_t> m_dataAttrs;
    std::array<IM::Number, static_cast<size_t>(SkillSpecParam::eCount)> m_skillSpecAdd{};

    // ---- what he is about to do
    SkillInstance* m_cachedSkillInstance = nullptr;  // chosen in this update
    SkillInstance* m_toSkillInstance = nullptr;      // to be carried out in this update, or lost
    Player* m_defenseTarget = nullptr;
    Player* m_passTarget = nullptr;
    Player* m_alleyTarget = nullptr;
    bool m_defTargetSwitched = false;
    bool m_bForceShoot = false;
    bool m_bToCatch = false;  // a pass is on its way to him
    int m_curInputDir = -1;
    core::MoveType m_moveType = core::MoveType::eMT_Stand;

    // ---- movement
    bool m_enableMovement = true;
    bool isLockRotate = false;
    bool m_bOnGround = true;
    IM::Vector3 moveDirection;  // of the input; zero for none
    IM::Number velocity;        // measured, and dependent on the pace of frames: for views only
    IM::Number maxVelocity;
    IM::Number turningSpeed;
    IM::Quaternion rootLocalRotation = PRESET_ROOT_ROT;
    IM::Vector3 rootLocalPos;

    // ---- ball
    bool m_bMovedWithBall = false;  // has dribbled since he got it
    HandWithBall m_eHandWithBall = HandWithBall::eNone;
    IM::Number m_speedPassBall = IM::Number::FromInt(10);
    LostBallContext m_lostBallContext;
    bool m_enablePickupDetector = true;
    bool m_alwaysForbiddenPickup = false;

    // ---- measured in the late update
    core::Area area = core::Area::eInvalid;
    std::array<IM::Number, MAX_PLAYERS> distToOthers{};
    std::array<IM::Vector3, MAX_PLAYERS> dirToOthers{};
    IM::Vector3 dirToBasket;
    int32_t roadPathSectorIdx = 0;

    // ---- components; most exist from Build() on
    std::array<PlayerMovement, 6> mMovements;
    std::unique_ptr<PlayerStatistics> mStatistics;
    std::unique_ptr<PlayerActionEventHandler> eventHandler;
    std::unique_ptr<AOD> m_AOD;
    std::unique_ptr<SkillSystem> m_skillSystem;
    std::unique_ptr<AnimationManager> animMgr;
    std::unique_ptr<PlayerStateMachine> m_StateMachine;
    std::unique_ptr<SkillBuffSystem> m_buffSystem;
    std::unique_ptr<PlayerCollider> m_collider;
    std::unique_ptr<PlayerMoveCollider> m_moveCollider;
    std::unique_ptr<PickupDetector> m_pickupDetector;
    std::unique_ptr<Stamina> m_stamina;
    std::unique_ptr<CatchHelper> m_catchHelper;
    std::unique_ptr<MoveToHelper> m_moveHelper;
    std::unique_ptr<Blockable> m_blockable;
    std::unique_ptr<ShootStrength> shootStrength;
    std::unique_ptr<InputDispatcher> m_inputDispatcher;  // from the first time that a person drives him
    std::unique_ptr<AISystem> m_aiMgr;                   // from the first time that a computer does
    std::unique_ptr<AISystem_Assist> m_aiAssist;
    PlayerAnimAttribute m_animAttributes;  // key frames of his body's clips

private:
    void BuildGameData(IM::Number modelScale);
    void InitGoalShowInfo();
    void FilterPendingSkill();
    void HandleRotation(IM::Number deltaTime);
    void WithBallWatch(IM::Number delta);
    void MeasureDistances();
    bool CanAttack(Command command);
    template <class T>
    T ApplyTalentTo(SkillSpecParam param, T value, TraceType trace) const;

    ListenerList<IListener> m_listeners;
    bool m_isNPC = false;
    bool m_isBuilt = false;
    OperMode m_operMode = OperMode::None;
    bool m_actionEnabled = true;
    int m_inputDir = -1;
    IM::Vector3 m_lastOpDir;
    IM::Vector3 m_pos;
    IM::Quaternion m_rot;
    IM::Vector3 m_scaling;
    IM::Number m_prevVelocity;
    UBasketball* m_heldBall = nullptr;
    Lock m_lock = Lock::None;
    IM::Number m_withBallTime;
    NameMap<uint32_t> m_raisedAttrs;
    const SkillSpecs* m_talentSkillSpecs = nullptr;  // of the active talent
};

}  // namespace hc
