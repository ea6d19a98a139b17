// One player in a running match. He is created from a role, which is a basketball character: the match data list his
// skills and clothing, and the configuration tables contain the rest. This class stores his position, rotation and
// ball. It owns the components that move and animate him, choose his skills and let him react. A person controls him
// through an InputDispatcher, the computer through an AISystem.
//
// GameUpdate() works in this order: contacts, loose balls, stamina, buffs, steering, the states (which move him, play
// clips and carry out skills), turning, arrival. Last, the skill chosen in this update becomes the pending skill of the
// next one. GameLateUpdate() runs after all players have moved. It handles clips, court bounds, distances to the other
// players and how he is guarded.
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

// The position and velocity with which the ball leaves a player who loses it.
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
    // The figures in clips are lying down. This rotation turns their nodes upright.
    static const IM::Quaternion PRESET_ROOT_ROT;
    // The 24 directions of the stick, 15 degrees apart, clockwise from forward.
    static const std::array<IM::Vector3, 24> moveDirections;

    // ---- creation
    // GameMatchFactory calls the constructor and SetMatch(), sets the attributes, and then calls Build(). It calls
    // Init() once all players of the match exist. The constructor uses role 1002 in place of an unknown role. It
    // throws MissingError for an id from 10000 on that isn't in the NPC table.
    Player(const TeamMember& memberConfig, Team* team, int index);
    ~Player() override;
    void SetMatch(GameMatch* match);
    void Build();
    void Init();
    void Release();

    // ---- updates
    void GameUpdate(IM::Number fDeltaTime);
    void GameLateUpdate(IM::Number deltaTime);

    // ---- control by a person or the computer
    OperMode operMode() const { return m_operMode; }
    void set_operMode(OperMode mode);
    bool m_bIsAI() const;  // whether the player has an AISystem that is enabled
    // The input direction: an index into moveDirections, or -1 for none.
    int m_dir() const { return m_inputDir; }
    void set_m_dir(int dir);
    const IM::Vector3& lastOpDir() const { return m_lastOpDir; }
    bool m_enableAction() const { return m_actionEnabled; }
    void set_m_enableAction(bool enable);

    // ---- position and rotation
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

    // ---- other players; distances and directions were measured in the last late update
    IM::Number GetDistToOther(const Player* other) const { return distToOthers[static_cast<size_t>(other->index)]; }
    const IM::Vector3& GetDirToOther(const Player* other) const {
        return dirToOthers[static_cast<size_t>(other->index)];
    }
    Team* rivalTeam() const;
    // Returns the first opponent who guards this player, or nullptr. The parameters have no effect.
    Player* GetDefender(IM::Number devAngle = {}, IM::Number devDist = {}) const;
    bool IsDefended(IM::Number devAngle = {}, IM::Number devDist = {}) const { return GetDefender(devAngle, devDist); }
    Player* GetNearestDefender() const;  // the nearest opponent, even if he doesn't guard this player

    // ---- role and attributes
    uint32_t m_id() const { return m_roleInfo.id; }
    bool isNPC() const { return m_isNPC; }
    bool isNPCDataSource() const { return m_id() > 9999; }
    core::PositionType m_matchPosition() const {
        return _matchPosition != core::PositionType::PT_NONE ? _matchPosition : m_position;
    }
    IM::Number m_fightingCapacity() const;
    // Returns the attributes that almost all rules use: those raised by EnhanceAttr(), if any, otherwise the player's
    // own.
    const NameMap<uint32_t>& m_finalAttrs() const { return m_raisedAttrs.empty() ? m_dataAttrs : m_raisedAttrs; }
    // Returns 0 if the player lacks the attribute.
    uint32_t GetAttr(Name symbol) const;
    void EnhanceAttr(IM::Number factor);
    std::vector<uint32_t> GetFashionIds() const;
    uint32_t GetFashionId() const;

    // ---- skills
    bool HasSkill(uint32_t id) const;
    bool CanShoot() { return CanAttack(Command::Shoot); }
    bool CanLayup() { return CanAttack(Command::Layup); }
    bool CanDunk() { return CanAttack(Command::Dunk); }
    // Returns what a skill adds to attributes at its level. Returns nullptr if `skill` is nullptr or its level is
    // unknown.
    const NameMap<uint32_t>* GetSkillAttribute(const SkillInstance* skill) const;
    // Returns a special parameter of a skill at its level, or nullopt if the level lacks the parameter. The result's
    // `dynamicValue` is the value from the table plus this player's own bonus. If `skill` is omitted, the skill that
    // the player is carrying out is used.
    std::optional<SkillSpec> GetSkillSpecialAttribute(SkillSpecParam param) const;
    std::optional<SkillSpec> GetSkillSpecialAttribute(SkillSpecParam param, const SkillInstance* skill) const;
    // Returns the `dynamicValue` of a special parameter, or `fallback` if the skill or the parameter is missing.
    IM::Number GetSkillSpecValue(SkillSpecParam param, const SkillInstance* skill, IM::Number fallback = {}) const;

    // ---- clips
    // Returns the time of a clip's key frame in seconds, rounded up to whole updates. Returns 0 for an unknown clip or
    // key frame.
    IM::Number GetAnimKeyFrameTime(PlayerStateType state, Name clip, Name keyFrame) const;
    bool GetNodePosition(SampleNode node, Name clip, IM::Number time, IM::Vector3& position) const;
    bool GetNodeCurWorldPos(SampleNode node, IM::Vector3& position) const;
    IM::Vector3 TransformNodePosition(SampleNode node, const IM::Vector3& localPosition) const;

    // ---- special talent: a player has at most one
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
    const int index;  // index in the match's list of players, 0 to 5
    GameMatch* match = nullptr;
    Team* m_team = nullptr;
    core::RoleInfoCore m_roleInfo;
    core::PlayerData accountInfo;
    std::string m_name;
    uint32_t m_vip = 0;
    uint32_t AIID = 0;        // AI profile from the NPC table; some special modes use it
    uint32_t memberAIID = 0;  // AI profile for normal matches; only tools set one that isn't 0
    int m_shapeID = 0;
    core::GenderType m_gender = core::GenderType::GT_COMMON;
    core::BodyType m_bodyType = core::BodyType::BT_FAT;
    core::PositionType m_position = core::PositionType::PT_NONE;
    core::PositionType _matchPosition = core::PositionType::PT_NONE;  // overrides m_position, unless PT_NONE
    std::vector<std::string> m_goalPos;
    std::vector<uint32_t> gShowList;        // ids of the goal shows (celebrations after scoring) for this match
    std::vector<uint32_t> gSingleShowList;  // ids of those goal shows that need no other player
    bool defenceCircle = false;             // only for views: whether they draw a circle round the player

    // ---- attributes
    std::unique_ptr<AttrData> m_attrData;
    NameMap<uint32_t> m_dataAttrs;  // by symbol
    // This player's own bonus on each special parameter of his skills.
    std::array<IM::Number, static_cast<size_t>(SkillSpecParam::eCount)> m_skillSpecAdd{};

    // ---- pending actions
    SkillInstance* m_cachedSkillInstance = nullptr;  // the skill chosen in this update
    SkillInstance* m_toSkillInstance = nullptr;      // the pending skill: carried out in this update, or dropped
    Player* m_defenseTarget = nullptr;
    Player* m_passTarget = nullptr;
    Player* m_alleyTarget = nullptr;
    bool m_defTargetSwitched = false;
    bool m_bForceShoot = false;
    bool m_bToCatch = false;  // whether a pass is on its way to this player
    int m_curInputDir = -1;
    core::MoveType m_moveType = core::MoveType::eMT_Stand;

    // ---- movement
    bool m_enableMovement = true;
    bool isLockRotate = false;
    bool m_bOnGround = true;
    IM::Vector3 moveDirection;  // direction of the input; zero without input
    IM::Number velocity;        // metres per second, as measured; only for views, since it depends on the frame rate
    IM::Number maxVelocity;
    IM::Number turningSpeed;
    IM::Quaternion rootLocalRotation = PRESET_ROOT_ROT;
    IM::Vector3 rootLocalPos;

    // ---- ball
    bool m_bMovedWithBall = false;  // whether the player has dribbled since he got the ball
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
    std::unique_ptr<InputDispatcher> m_inputDispatcher;  // created when a person first takes control
    std::unique_ptr<AISystem> m_aiMgr;                   // created when the computer first takes control
    std::unique_ptr<AISystem_Assist> m_aiAssist;
    PlayerAnimAttribute m_animAttributes;  // key frames of the clips for his body type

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
    const SkillSpecs* m_talentSkillSpecs = nullptr;  // parameters that the active talent changes, or nullptr
};

}  // namespace hc
