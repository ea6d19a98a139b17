/*
 * Builds a player in stages and then drives him through each tick. The constructor resolves his
 * role data, SetMatch gives access to the match's tables, and Build creates the components in the
 * order in which they depend on each other. GameUpdate then runs input, movement and states, and
 * GameLateUpdate derives distances, area and velocity from the resulting position. A skill cached
 * during one tick becomes the pending skill of the next. GrabBall and DropBall change the player's
 * and the ball's side of possession together.
 */
#include "matchcore/players/Player.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ProfileTool.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/CatchHelper.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AISystem_Assist.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/XmlUtils.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchConfig.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/PickupDetector.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerCollider.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/MatchUtils.h"

// This file creates a player and updates him. His movement is in PlayerMove.cpp, and queries about him are in
// PlayerQueries.cpp.

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Quaternion;
using IM::Vector3;

const Quaternion Player::PRESET_ROOT_ROT = Quaternion::Euler(Number::FromInt(-90), Number::zero, Number::zero);

// Index i stands for a turn of i * 15 degrees about the vertical axis: 0 is forward, and 6 is 90
// degrees to the right. Direction numbers throughout the player's code are indexes into this
// table.
const std::array<Vector3, 24> Player::moveDirections = [] {
    std::array<Vector3, 24> directions;
    for (int i = 0; i < 24; ++i) {
        directions[static_cast<size_t>(i)] =
            Quaternion::Euler(Number::zero, Number::FromInt(i * 15), Number::zero) * Vector3::forward;
    }
    return directions;
}();

// ------------------------------------------------------------------------------------------------------------ creation

Player::Player(const TeamMember& member, Team* team, int index_)
    : index(index_)
    , m_team(team)
    , m_roleInfo(member.roleInfo)
    , m_vip(member.vip)
    , memberAIID(member.AIID)
    , m_isNPC(member.isNPC) {
    constexpr uint32_t kFallbackRole = 1002;
    constexpr uint32_t kFirstNpc = 10000;
    Debug::Assert(IsValidID(m_roleInfo.acc_id), "acc_id of RoleInfo shouldn't be 0");
    m_blockable = std::make_unique<Blockable>();

    const auto& roles = *ConfigManager::GetConfig<BaseDataConfig>();
    const RoleBaseData* role = nullptr;
    // IDs below 10000 refer to a role directly. Higher ones refer to an NPC record, which names a
    // role by its shape. An unknown role is replaced by the fallback, including its position and
    // shape, but an unknown NPC has no replacement and ends in the exception below.
    if (m_id() < kFirstNpc) {
        role = roles.GetConfigData(m_id());
        if (!role) role = roles.GetConfigData(kFallbackRole);
        if (role) {
            m_position = static_cast<core::PositionType>(role->position);
            m_shapeID = role->shape;
        }
    } else if (const auto* npc = ConfigManager::GetConfig<NPCDataConfig>()->GetConfigData(m_id())) {
        role = roles.GetConfigData(npc->shape);
        if (!role) {
            Debug::LogErrorFormat("Player ctor: role base config data not found. Role ID: {0}", npc->shape);
            role = roles.GetConfigData(kFallbackRole);
        }
        // Position and shape come from the NPC's record even if the fallback role had to supply
        // the gender, body type and goal pose.
        m_position = static_cast<core::PositionType>(npc->position);
        m_shapeID = static_cast<int>(npc->shape);
        AIID = npc->aiid;
    }
    if (!role) throw MissingError(Format("No role data for the player {0}.", m_id()));
    m_gender = static_cast<core::GenderType>(role->gender);
    m_bodyType = static_cast<core::BodyType>(role->bodyType);
    m_goalPos = role->goal_pose;
    if (!isNPCDataSource()) {
        const FashionConfig& fashion = *ConfigManager::GetConfig<FashionConfig>();
        // A pose from the player's fashion item takes precedence over that of his role.
        if (const auto* pose = fashion.GetGoalAnimationPose(GetFashionId(), role->gender)) m_goalPos = *pose;
    }
    m_name = member.team_name;

    constexpr int32_t kNormalHeight = 175;
    const RoleShape* shape = ConfigManager::GetConfig<RoleShapeConfig>()->GetConfig(static_cast<uint32_t>(m_shapeID));
    Debug::AssertFormat(shape != nullptr, "No role shape data found for player: {0}", m_shapeID);
    const Number height = Number::FromInt(shape ? static_cast<int32_t>(shape->height) : kNormalHeight);
    // The scale is the same on all axes. A height of 210 gives 210 / 175 = 1.2, and a missing
    // shape record gives 1.
    m_scaling = Vector3::one * height / Number::FromInt(kNormalHeight);
    // Comes after the exception above, so that a player without role data never enters the team's
    // list.
    team->AddMember(this);
}

Player::~Player() = default;

void Player::SetMatch(GameMatch* match_) {
    match = match_;
    // The goal shows are filtered by the match's league, so they can't be chosen before the match
    // is known.
    if (match) InitGoalShowInfo();
}

void Player::InitGoalShowInfo() {
    const GoalShowConfig& shows = match->tables->goalShows;
    for (const auto& slot : m_roleInfo.goal_show_slot_info) {
        // A slot with ID 0 is empty.
        if (slot.goal_show_id == 0 || !shows.goalShowDatas.Contains(slot.goal_show_id)) continue;
        const auto leagues = shows.GetLeagueTypeList(slot.goal_show_id);
        if (std::find(leagues.begin(), leagues.end(), match->leagueType()) == leagues.end()) continue;
        const GShowAnimData* clips = shows.GetAnimDataByID(slot.goal_show_id);
        if (!clips) continue;
        // A show of the single type goes into both lists, the others only into gShowList.
        if (clips->type == GoalTrackType::single) gSingleShowList.push_back(slot.goal_show_id);
        gShowList.push_back(slot.goal_show_id);
    }
}

namespace {

// Sets the player's speeds and the key frames of his clips, which depend on his body type. A body type without a record
// is replaced by the normal one.
void LoadPlayerAttributes(const GameMatchConfig& rules, Player& player) {
    using Move = PlayerMovement::Type;
    if (player.m_bodyType != core::BodyType::BT_NORMAL && player.m_bodyType != core::BodyType::BT_FAT) {
        Debug::LogErrorFormat("Player {0} has the body type {1}, which has no record.", player.m_name,
                              player.m_bodyType);
        player.m_bodyType = core::BodyType::BT_NORMAL;
    }
    // After the replacement above only two body types remain, so index 1 surely means BT_FAT.
    const PlayerAttributes& attributes = rules.playerAttributes[player.m_bodyType == core::BodyType::BT_NORMAL ? 0 : 1];
    const auto setSpeed = [&player](Move type, IM::Number speed) {
        // This is only the reference speed of the clips. BuildGameData later divides the actual
        // speed by it, so it must be set first.
        player.mMovements[static_cast<size_t>(type)].mAttr.m_initSpeed = speed;
    };
    setSpeed(Move::eRunWithoutBall, attributes.initWithOutRunSpeed);
    setSpeed(Move::eRunWithBall, attributes.initWithRunSpeed);
    setSpeed(Move::eRushWithoutBall, attributes.initWithOutRushSpeed);
    setSpeed(Move::eRushWithBall, attributes.initWithRushSpeed);
    setSpeed(Move::eDefense, attributes.initDefenseSpeed);
    setSpeed(Move::eBackToBackRun, attributes.initBackToBackSpeed);
    for (PlayerMovement& movement : player.mMovements) movement.mAttr.m_TurningSpeed = attributes.turningSpeed;
    player.m_speedPassBall = attributes.speedPassBall;

    try {
        for (const auto& [family, clips] : attributes.animItemAttrs) {
            AnimAttrs* known = player.m_animAttributes.FindFamily(family.text());
            // Clips of a family that the player doesn't have are skipped.
            if (!known) continue;
            for (const auto& [name, attr] : clips) {
                if (known->Contains(name)) Debug::LogErrorFormat("AnimInfo same key: {0}", name);
                // The player stores plain pointers to records that the match's tables own, so the
                // tables must outlive him.
                known->InsertUnique(name, attr.get());
            }
        }
    } catch (const ArgumentError& error) {
        // An error ends the loading but not the match: clips that were entered before it remain,
        // and the rest are left out.
        Debug::LogErrorFormat("load player attributes failed: {0}", error.what());
    }
}

}  // namespace

void Player::Build() {
    // A second call does nothing. The flag is set only near the end, so a call that ended in an
    // exception doesn't count as built.
    if (m_isBuilt) return;
    const MatchTables& tables = *match->tables;
    // Must come first. BuildGameData needs the reference speeds, and PickupDetector looks up its
    // key frames in the clip attributes loaded here.
    LoadPlayerAttributes(tables.rules, *this);
    mStatistics = std::make_unique<PlayerStatistics>(*this, *match);
    eventHandler = std::make_unique<PlayerActionEventHandler>(*this);
    m_AOD = std::make_unique<AOD>(*this);
    m_skillSystem = std::make_unique<SkillSystem>(*this);
    animMgr = std::make_unique<AnimationManager>(*this);
    // The machine and animMgr must exist before PickupDetector, whose constructor asks the one for
    // the pick-up state and the other for frame rates.
    m_StateMachine = std::make_unique<PlayerStateMachine>(*this);
    m_StateMachine->InitAnimMovementSpeed();
    m_StateMachine->SetState(PlayerStateType::eNone);
    m_buffSystem = std::make_unique<SkillBuffSystem>(*this);
    // The buff system listens to both the states and the action events, so it is connected as soon
    // as all three objects exist.
    m_StateMachine->AddListener(m_buffSystem.get(), 0);
    eventHandler->AddListener(m_buffSystem.get(), 0);
    m_collider = std::make_unique<PlayerCollider>(*this);
    m_moveCollider = std::make_unique<PlayerMoveCollider>(*this);
    m_pickupDetector = std::make_unique<PickupDetector>(*this);
    if (!m_attrData) throw MissingError(Format("The player {0} has no attributes.", m_id()));
    // A player without this attribute gets a stamina of 0, whereas missing attributes as a whole
    // are an error.
    const uint32_t* stamina = m_attrData->attrs.Find(tables.attrNames.GetIdByName(AttrSymbol::ph));
    m_stamina = std::make_unique<Stamina>(tables.staminaRegain, stamina ? *stamina : 0);
    shootStrength = std::make_unique<ShootStrength>(tables.shotBars.GetConfig(m_position));
    // Must precede the creation of MoveToHelper, which copies the speeds calculated here.
    BuildGameData(Number::Parts(1, 100));
    m_isBuilt = true;
    m_catchHelper = std::make_unique<CatchHelper>(*this);
    m_moveHelper = std::make_unique<MoveToHelper>(*this);
    // Comes last, because it may create and initialise the AI system, which should find all
    // components of the player in place.
    set_operMode(OperMode::AI);
}

// Calculates the player's speeds, and the playing speeds of his running clips that match them.
void Player::BuildGameData(Number modelScale) {
    using Type = PlayerMovement::Type;
    // The scale is a divisor below, so zero is treated as a model of normal size.
    if (Number::Approximately(modelScale, Number::zero)) modelScale = Number::one;
    // Missing attributes are reported here by name, when the player is built, and not later in the
    // middle of play. Only the speed is used in this method.
    for (const Name needed : {AttrSymbol::dunk, AttrSymbol::layup, AttrSymbol::speed}) {
        if (!m_finalAttrs().Contains(needed)) {
            throw MissingError(Format("The player {0} has no attribute {1}.", m_id(), needed));
        }
    }
    static const PrecNumber kPerSpeed = PrecNumber::Parts(0, 5280);
    const PrecNumber speed = PrecNumber::FromInt(GetAttr(AttrSymbol::speed));
    // The running speed grows linearly with the attribute, from a fixed base. The sum is formed in
    // PrecNumber and converted only at the end, because the factor per point is very small.
    const auto run = static_cast<Number>(speed * kPerSpeed + PrecNumber(Number::Parts(2, 500)));
    const Number rush = run * match->tables->hedge.rushFactor;
    for (const auto& [type, current] :
         {std::pair(Type::eRunWithoutBall, run), std::pair(Type::eRunWithBall, run), std::pair(Type::eDefense, run),
          std::pair(Type::eRushWithBall, rush), std::pair(Type::eRushWithoutBall, rush)}) {
        PlayerMovement::MoveAttribute& movement = mMovements[static_cast<size_t>(type)].mAttr;
        movement.m_curSpeed = current;
        // Matches the clip to the ground covered. At 4.4 m/s, with a reference speed of 4 m/s and
        // a scale of 1.1, the result is 4.4 / 4 / 1.1 = 1: the larger model's longer steps make up
        // for the higher speed.
        movement.m_playSpeed = current / movement.m_initSpeed * (Number::one / modelScale);
    }
}

void Player::Init() {
    // Needs the buff system, so Build must have run.
    m_buffSystem->InitBuffs();
}

void Player::Release() {
    // Unlinks the player from the team, and then clears his plain pointers to other objects.
    // ToString still works afterwards, because it checks m_team.
    if (m_team) m_team->RemoveMember(this);
    m_team = nullptr;
    m_heldBall = nullptr;
    m_defenseTarget = m_passTarget = m_alleyTarget = nullptr;
    m_cachedSkillInstance = m_toSkillInstance = nullptr;
}

void Player::EnhanceAttr(Number factor) {
    Debug::LogFormat("Enhance attribute of {0} , factor: {1}", m_name, factor);
    // The values are always derived from m_attrData, so repeated calls don't multiply their
    // factors. A factor of 1 leaves the table empty.
    m_raisedAttrs.Clear();
    if (factor == Number::one) return;
    for (const auto& [id, value] : m_attrData->attrs) {
        const AttrNameData* attribute = match->tables->attrNames.GetAttrNameDataById(id);
        if (!attribute) continue;
        // Only attributes of the type HEDGING are raised, and fractions are cut off: 55 with a
        // factor of 1.1 gives 60. The others are copied unchanged.
        const uint32_t raised = attribute->type == AttributeType::HEDGING
                                    ? static_cast<uint32_t>((Number::FromInt(value) * factor).truncate())
                                    : value;
        m_raisedAttrs.InsertIfAbsent(attribute->symbol, raised);
    }
}

// --------------------------------------------------------------------------------- control by a person or the computer

bool Player::m_bIsAI() const {
    // An AI system that exists but is switched off doesn't count, because set_operMode keeps it
    // for later use.
    return m_aiMgr && m_aiMgr->m_enable();
}

void Player::set_operMode(OperMode mode) {
    // Setting the current mode again has no effect, so it neither restarts a system nor writes a
    // trace entry.
    if (mode == m_operMode) return;
    match->tracer->Log(TraceType::OperMode, index, m_operMode, mode);
    m_operMode = mode;
    if (mode == OperMode::Input) {
        // The dispatcher, the assistant and the AI system are created when first needed. After
        // that they are only switched on and off.
        if (!m_inputDispatcher) m_inputDispatcher = std::make_unique<InputDispatcher>(*match, *this);
        m_inputDispatcher->set_m_enable(true);
        if (!m_aiAssist) {
            m_aiAssist = std::make_unique<AISystem_Assist>(*match, *this);
            m_aiAssist->Init();
            // The assistant is ready from now on, but stays off until something enables it.
            m_aiAssist->Disable();
        }
        if (m_aiMgr) m_aiMgr->set_m_enable(false);
        return;
    }
    if (m_inputDispatcher) m_inputDispatcher->set_m_enable(false);
    if (mode == OperMode::AI) {
        // The assistant steers the player to the ball until the person gives another command. While the computer is in
        // control, no command will come, so the assistant is disabled here.
        if (m_aiAssist && m_aiAssist->curCommand() == Command::TraceBall) m_aiAssist->Disable();
        if (!m_aiMgr) {
            m_aiMgr = match->CreateAISystem(this);
            if (m_aiMgr) m_aiMgr->Init();
        }
        // CreateAISystem may return null, so the pointer is checked again. The global debug switch
        // can keep the computer's control off even in this mode.
        if (m_aiMgr) m_aiMgr->set_m_enable(Debugger::Instance().EnableAI);
    } else {
        if (m_aiMgr) m_aiMgr->set_m_enable(false);
        // Neither a person nor the computer is in control now, so no old stick direction may
        // remain.
        m_curInputDir = -1;
    }
}

void Player::set_m_dir(int dir) {
    // While the rotation is locked, even -1 is ignored, so the player keeps his last direction.
    if (isLockRotate) return;
    m_inputDir = dir;
    // A negative number means no direction and gives the zero vector. Other values must lie
    // between 0 and 23, because they index the table unchecked.
    moveDirection = m_lastOpDir = dir < 0 ? Vector3::zero : moveDirections[static_cast<size_t>(dir)];
}

void Player::set_m_enableAction(bool enable) {
    m_actionEnabled = enable;
    // The detector doesn't exist before Build. This setting holds only until the next GameUpdate
    // works out the flag again.
    if (m_pickupDetector) m_pickupDetector->m_enable = enable;
}

// ------------------------------------------------------------------------------------------------------------- updates

void Player::GameUpdate(Number fDeltaTime) {
    // The old value is kept for the averaging in GameLateUpdate. Starting from zero makes a player
    // who doesn't move in this tick slow down.
    m_prevVelocity = std::exchange(velocity, Number::zero);
    const ProfileTool section("m_collider.Update");
    m_collider->Update(fDeltaTime);
    section.Next("m_pickupDetector.Update");
    m_pickupDetector->Update(fDeltaTime);
    section.Next("_UpdatePickUp");
    // Set after the detector has run, so a player who has just become able to pick up a ball does
    // so in the next tick at the earliest.
    m_pickupDetector->m_enable =
        m_enablePickupDetector && !m_alwaysForbiddenPickup && !m_bWithBall() &&
        (m_StateMachine->IsIn(PlayerStateType::eStand) || m_StateMachine->IsIn(PlayerStateType::eDefense) ||
         m_StateMachine->IsIn(PlayerStateType::eRun) || m_StateMachine->IsIn(PlayerStateType::eRush));
    section.Next("m_stamina.RecoverStamina");
    m_stamina->RecoverStamina(fDeltaTime);
    section.Next("shootStrength.Update");
    shootStrength->Update(fDeltaTime);
    if (!m_bWithBall()) m_bMovedWithBall = false;
    section.Next("m_catchHelper.Update");
    m_catchHelper->Update(fDeltaTime);
    section.Next("m_buffSystem.Update");
    m_buffSystem->Update(fDeltaTime);
    // Runs before the state machine, so that a forbidden skill is gone when the states are
    // updated.
    if (!m_actionEnabled) FilterPendingSkill();
    // Only the vector is cleared, while the direction number stays. The move helper doesn't
    // restore the vector below, because it also stops when movement is disabled.
    if (!m_enableMovement) moveDirection = Vector3::zero;
    section.Next("MoveHelper.Update");
    // Sets the direction and the shortened speed that the states use for this tick's step, so it
    // must run before them.
    m_moveHelper->Update(fDeltaTime);
    section.Next("m_StateMachine.Update");
    m_StateMachine->Update(fDeltaTime);
    section.Next("Player.HandleRotation");
    HandleRotation(fDeltaTime);
    // The position is final for this phase only now, after the state machine has moved the player.
    m_moveHelper->CheckArrive();
    // A skill is pending for one tick. If none was cached meanwhile, the exchange clears the old
    // one.
    m_toSkillInstance = std::exchange(m_cachedSkillInstance, nullptr);
    WithBallWatch(fDeltaTime);
}

// Drops the pending skill of a player who may not act. Exceptions are a pass, a call for the ball, a screen and, unless
// the match is one-on-one, a crossover.
void Player::FilterPendingSkill() {
    if (!m_toSkillInstance) return;
    const Command command = m_toSkillInstance->skill->command();
    // Two players in the whole match mean one-on-one.
    const bool isOneOnOne = match->playerMgr->GetPlayerCount() == 2;
    if (command != Command::PickAndRoll && command != Command::RequireBall && command != Command::Pass &&
        (command != Command::CrossOver || isOneOnOne)) {
        m_toSkillInstance = nullptr;
    }
}

void Player::WithBallWatch(Number delta) {
    constexpr Number kLongHolding = Number::FromInt(6);
    m_withBallTime = m_bWithBall() ? m_withBallTime + delta : Number::zero;
    // The time must exceed 6 seconds. It then starts again from zero, whether or not the listeners
    // were told, so a player who keeps the ball is reported repeatedly.
    if (m_withBallTime <= kLongHolding) return;
    // With no teammate to pass to, long holding isn't reported.
    if (match->curState() == MatchStateType::ePlaying && m_team->GetMemberCount() > 1) {
        match->Notify(&IGameMatchListener::OnSkillFailed, this, Command::None, SkillFailReason::LongHolding);
    }
    m_withBallTime = Number::zero;
}

void Player::GameLateUpdate(Number deltaTime) {
    const ProfileTool section("Player.GameLateUpdate");
    animMgr->Update(deltaTime);
    if (PlayerState* state = m_StateMachine->m_curState()) state->LateUpdate(deltaTime);
    // Without a scene there is no court or basket, so everything derived from the position is
    // skipped.
    if (!match->mCurScene) return;
    // The position is brought back onto the court first, because the distances, the direction to
    // the basket and the area are calculated from it.
    match->mCurScene->mGround->BoundInZone(m_pos);
    MeasureDistances();
    SetDirToBasket(m_pos);
    m_AOD->GameUpdate(deltaTime);
    area = match->mCurScene->mGround->GetArea(*this);
    // Smooths the speed over ticks. If a player at 4 m/s stops, the value falls to (0 + 4) / 2 =
    // 2, and in the next tick to 1.
    velocity = (velocity + m_prevVelocity) / Number::two;
}

// Measures each pair of players once: the player with the lower index does it for both.
void Player::MeasureDistances() {
    const ProfileTool section("Player.GameLateUpdate.DistDirToOthers");
    const std::vector<Player*>& players = match->playerMgr->players();
    const auto self = static_cast<size_t>(index);
    // Of three players, player 0 measures 1 and 2, player 1 measures only 2, and player 2 measures
    // nobody. This requires that index is the player's place in the manager's list.
    for (size_t i = self + 1; i < players.size(); ++i) {
        Player& other = *players[i];
        const Vector3 way = MatchUtils::Horizontal(other.m_pos - m_pos);
        distToOthers[i] = other.distToOthers[self] = way.magnitude();
        dirToOthers[i] = way / distToOthers[i];
        // The same way seen from the other end, hence the opposite sign.
        other.dirToOthers[self] = -dirToOthers[i];
    }
}

void Player::SetDirToBasket(const Vector3& pos) {
    dirToBasket = MatchUtils::HorizonalNormalized(match->mCurScene->mBasket->m_vShootTarget(), pos);
}

// ------------------------------------------------------------------------------------------------------------ the ball

void Player::set_m_ball(UBasketball* ball) {
    // Changes only the player's side. The ball learns of its holder through OnGrab and OnDrop, so
    // GrabBall and DropBall call both. A new ball always starts in the right hand.
    m_heldBall = ball;
    m_eHandWithBall = ball ? HandWithBall::eRight : HandWithBall::eNone;
}

void Player::GrabBall(UBasketball* basketball, bool bCatch) {
    const ProfileTool section("Player.GrabBall");
    if (!basketball) {
        Debug::LogErrorFormat("Player.GrabBall, ball is null. {0}", *this);
        return;
    }
    // A ball has only one holder.
    if (basketball->m_owner() && basketball->m_owner() != this) basketball->m_owner()->DropBall();
    set_m_ball(basketball);
    basketball->OnGrab(this, bCatch);
    Debug::LogFormat("{0} Player {1} grab ball.", match->curGameUpdateID, *this);
    // Listeners are told last, when both the player and the ball know about each other.
    Notify(&IListener::OnGrabBall, basketball, bCatch);
}

void Player::DropBall() {
    const ProfileTool section("Player.DropBall");
    if (!m_heldBall) {
        Debug::LogErrorFormat("Player.DropBall, ball is null. {0}", *this);
        return;
    }
    m_lock = Lock::None;
    // Listeners are told while the player still holds the ball, so they can still query it through
    // him.
    Notify(&IListener::OnDropBall, m_heldBall);
    m_heldBall->OnDrop();
    set_m_ball(nullptr);
    DisableTalent(TalentCondition::DropBall);
    Debug::LogFormat("Player {0} drop ball.", *this);
}

void Player::OnLostBall() {
    const ProfileTool section("OnLostBall");
    // DropBall clears m_heldBall, so the pointer is saved for the steps after it.
    UBasketball* ball = m_heldBall;
    if (!ball) return;
    DropBall();
    // m_lostBallContext must be filled before this method is called. The ball gets its start
    // position and velocity before NotifyOnLoseBall, so that they are set when others react.
    ball->set_initPos(m_lostBallContext.vInitPos);
    ball->set_initVel(m_lostBallContext.vInitVel);
    ball->NotifyOnLoseBall();
}

std::string Player::ToString() const {
    // A player has no team after Release, and is then printed with the side eNone.
    return Format("({0}|{1}|{2}|{3})", index, m_team ? m_team->m_side : TeamSide::eNone, m_id(), m_name);
}

}  // namespace hc
