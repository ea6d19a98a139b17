/*
 * Builds a match, advances it in fixed steps and takes it down again. Init creates the parts,
 * Begin sets the clock and the control of each player, and then each Update applies at most one
 * turn before it runs GameUpdate and GameLateUpdate. OnDestroy releases most parts, after which
 * several queries still answer with nullptr or eNone. Accounts link the network's slots to
 * players: inputs, connection changes and main roles all go through them.
 */
#include "matchcore/engine/GameMatch.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AISystem_Assist.h"
#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/config/XmlUtils.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/Debugger.h"

// This file has the life cycle of a match: creation, turns and end. The rules, which a mode may override, are in
// GameMatchRules.cpp.

namespace hc {

// ------------------------------------------------------------------------------------------------------------ creation

GameMatch::GameMatch(std::unique_ptr<MatchConfig> config)
    : m_random(config->random.get())
    , tracer(config->tracer.get())
    , tables(std::make_unique<MatchTables>())
    , m_config(std::move(config)) {}

// Defined here, where the included headers complete the types that the unique_ptr members must
// destroy.
GameMatch::~GameMatch() = default;

// The order matters: the scene needs sceneInfo to have been checked, and the sectors and the
// subscriptions need the basket that the scene owns. Throws MissingError if the scene's config is
// missing or has no opening show.
void GameMatch::Init() {
    // Comes first, because later steps already log through the tracer.
    tracer->match = this;
    tracer->SetDetailData(m_config->matchData);
    m_gameTime = std::make_unique<GameTime>(*this);
    playerMgr = std::make_unique<PlayerManager>();
    m_homeTeam = std::make_unique<Team>(TeamSide::eHome);
    m_awayTeam = std::make_unique<Team>(TeamSide::eAway);
    m_RoadPathManager = std::make_unique<RoadPathManager>();
    // Mode id 0 means no game mode. gameMode then isn't set here, and level() uses the level of
    // the match config if it is null.
    if (m_config->gameModeID() != 0) {
        gameMode = ConfigManager::GetConfig<GameModeConfig>()->GetGameMode(m_config->gameModeID());
    }
    m_gameTime->NoOverTime();
    m_gameTime->InitTime();
    // Converts the turn length from milliseconds to seconds: 50 becomes 0.05. Every Update
    // advances by this amount, whatever time has really passed.
    deltaTime = IM::Number::FromInt(m_config->turnLength()) / IM::Number::FromInt(1000);

    sceneInfo = ConfigManager::GetConfig<SceneConfig>()->GetConfig(m_config->sceneId());
    if (!sceneInfo) throw MissingError(Format("No scene config: {0}", m_config->sceneId()));
    // The random index below needs at least one show to choose from.
    if (sceneInfo->openingShows.empty()) {
        throw MissingError(Format("No openingShow config,The scene id:{0}", m_config->sceneId()));
    }
    openingShowIndex = m_random->Range(0, static_cast<int32_t>(sceneInfo->openingShows.size()));
    tracer->Log(TraceType::OpeningShowIndex, m_config->sceneId(), openingShowIndex);

    mCurScene = std::make_unique<GameScene>(*this);
    mCurScene->AddListener(this, 0);
    m_ruler = std::make_unique<GameRuler>(*this);
    m_stateMachine = std::make_unique<MatchStateMachine>(*this);
    m_stateMachine->CreateStates();
    // A failure is only logged, and the match goes on.
    if (!tables->flights.LoadShootSolutionSet()) Debug::LogError("Failed to load shoot solution set.");
    constexpr IM::Number kSectorDistance = IM::Number::Parts(1, 180);
    UBasket& basket = *mCurScene->mBasket;
    m_RoadPathManager->BuildSectors(basket.m_vShootTarget(), IM::Number::two * mCurScene->mGround->m3PointMaxAngle, 2,
                                    9, IM::Number::FromInt(8) * kSectorDistance, kSectorDistance, *this);
    // The Debugger is a shared instance that outlives a single match.
    Debugger::Instance().Reset();
    // These callbacks hold `this`. m_subscriptions keeps them, so that OnDestroy can drop them
    // before the basket goes away.
    m_subscriptions.push_back(basket.onGoal.Add([this](UBasket* b, UBasketball* ball) { OnGoal(b, ball); }));
    m_subscriptions.push_back(
        basket.onRimCollision.Add([this](UBasket* b, UBasketball* ball) { OnRimCollision(b, ball); }));
    m_subscriptions.push_back(basket.onNoGoal.Add([this](UBasket* b, UBasketball* ball) { OnNoGoal(b, ball); }));
}

// ----------------------------------------------------------------------------------------------------- start and turns

void GameMatch::Begin(const core::GameBeginResp& resp) {
    Debug::Assert(!running, "Match has been started.");
    // If the assertion lets execution continue, a second call still changes nothing.
    if (running) return;
    running = true;
    turnCheckInterval = static_cast<int32_t>(resp.sync_check_interval);
    GameTime& time = *m_gameTime;
    if (isPVP()) {
        // In overtime, the clock keeps the values it already has.
        if (!time.m_bOverTime) {
            const core::MatchDetailData& data = m_config->matchData;
            time.set_matchTime(IM::Number::FromInt(data.match_time));
            // 0 means the default length, because with a shot clock of 0 seconds every attack would end at once.
            if (data.count24_time != 0) time.MAX_COUNT24_TIME = IM::Number::FromInt(data.count24_time);
            time.overTimeLimit = IM::Number::FromInt(data.overtime_limit);
            time.offlineTimeLimit = IM::Number::FromInt(data.offline_time_limit);
            time.awardTime = IM::Number::FromInt(data.award_time);
            // Must follow set_matchTime, because it reads the new value back.
            time.remainingTime = time.matchTime();
        }
        isSyncCheck = resp.enable_sync_check == 1;
    }
    const IM::Number debugTime = Debugger::Instance().MatchTime;
    // Applied last, so a debug time replaces the time from the match data, also outside PVP. Zero
    // means no replacement.
    if (debugTime != IM::Number::zero) {
        time.set_matchTime(debugTime);
        time.remainingTime = debugTime;
    }
    // Listeners are notified last, when every player has been given a state and OnGameBegin has
    // run.
    InitPlayerStatus();
    OnGameBegin(resp);
    Notify(&IListener::OnBegin);
}

// Decides who controls each player. The main role of an online account gets Input. NPCs, the
// account's other roles and the main role of an offline account get AI.
void GameMatch::InitPlayerStatus() {
    for (Player* player : *playerMgr) {
        player->m_StateMachine->SetState(PlayerStateType::eNone, true);
        if (!player->isNPC()) {
            const Account* account = GetAccount(player->m_roleInfo.acc_id);
            if (!account || !account->mainRole) {
                // Also reached with an empty acc_id, for which GetAccount returns nullptr. The
                // mode isn't set here afterwards, so it is left to SwitchMainrole.
                SwitchMainrole(player);
                continue;
            }
            if (account->mainRole == player && !account->isOffline) {
                player->set_operMode(PlayerOperMode::Input);
                continue;
            }
        }
        player->set_operMode(PlayerOperMode::AI);
    }
}

// Inputs are applied first, so they take effect in the same step. Without a turn, or with a
// rejected one, the match still advances and curGameUpdateID still grows.
void GameMatch::Update(const TurnInfo* turn) {
    ++curGameUpdateID;
    if (turn) ProcessTurn(*turn);
    GameUpdate(deltaTime);
    GameLateUpdate(deltaTime);
}

// Applies a turn's inputs and connection changes. A turn comes from the network, and may contain entries for account
// slots that don't exist. Every client logs and ignores such entries.
void GameMatch::ProcessTurn(const TurnInfo& turn) {
    // Turns must arrive without gaps or repeats. After turn 7, only 8 is accepted: a 9 is dropped
    // with all its inputs, and curTurnID stays 7, so 8 is still expected next.
    if (turn.turnID != curTurnID + 1) {
        Debug::LogErrorFormat("GameMatch.ProcessTurn, turn.frameNum({0}) != curTurnID({1}) + 1", turn.turnID,
                              curTurnID);
        return;
    }
    curTurnID = turn.turnID;
    const auto isSlot = [this](size_t slot) {
        if (slot < _accIDList.size()) return true;
        Debug::LogErrorFormat("AccIndex:{0} _accIDList.Count:{1}", slot, _accIDList.size());
        return false;
    };
    // Ends at the first slot that doesn't exist, because all later ones are out of range too. This
    // gives one log line instead of one for each surplus input.
    for (size_t i = 0; i < turn.inputs.size() && isSlot(i); ++i) {
        const TurnInput& input = turn.inputs[i];
        tracer->Log(TraceType::TurnInput, i, input.dir, input.cmd);
        // An empty id marks a slot without an account. Its input has been traced by now, but goes
        // to nobody.
        if (_accIDList[i].empty()) continue;
        for (Player* player : *playerMgr) {
            // Every role of the account receives the input, not just the main role. GameUpdate
            // then runs the dispatcher only for players in Input mode.
            if (player->m_inputDispatcher && player->m_roleInfo.acc_id == _accIDList[i]) {
                player->m_inputDispatcher->AddInput(input);
            }
        }
    }
    // Connection changes count only in PVP, while the inputs above apply in every kind of match.
    if (!isPVP()) return;
    for (size_t p = 0; p < turn.client_states.size(); ++p) {
        const TurnClientState& client = turn.client_states[p];
        // Skips just this entry, unlike the input loop, because `index` is free to differ from the
        // entry's position and later entries may be valid.
        if (!isSlot(static_cast<size_t>(client.index))) continue;
        const std::string& acc_id = _accIDList[static_cast<size_t>(client.index)];
        if (!IsValidID(acc_id)) {
            Debug::LogErrorFormat("acc_id invalid, index:{0}", client.index);
            continue;
        }
        // States 0 and 1 both count as a disconnect and 2 as a reconnect. Other values are ignored
        // without a log line. The trace records the entry's position `p`, not client.index.
        if (client.state == 0 || client.state == 1) {
            Debug::LogFormat("client disconnect--acc_id:{0}", acc_id);
            tracer->Log(TraceType::AccountOffline, p, client.state);
            HandleOffline(acc_id);
        } else if (client.state == 2) {
            Debug::LogFormat("client reconnect--acc_id:{0}", acc_id);
            tracer->Log(TraceType::AccountReconnect, p, client.state);
            HandReconnect(acc_id);
        }
    }
}

// Advances the match by `dt` seconds. Completes each step for all players before the next step begins.
void GameMatch::GameUpdate(IM::Number dt) {
    if (!running || !mCurScene) return;
    m_ruler->Update(dt);
    // With EnableTimming off, the match clock stands still while everything else goes on.
    if (Debugger::Instance().EnableTimming) m_gameTime->UpdateTime(dt);
    m_stateMachine->GameUpdate(dt);

    const std::vector<Player*>& players = playerMgr->players();
    for (Player* player : players) {
        if (player->operMode() == PlayerOperMode::Input) player->m_inputDispatcher->Update(dt);
        // Set anew in each step, so that a player without control doesn't keep an earlier
        // direction.
        if (player->operMode() == PlayerOperMode::None) player->set_m_dir(-1);
    }
    for (Player* player : players) {
        if (player->m_aiMgr && player->operMode() == PlayerOperMode::AI) player->m_aiMgr->Update(dt);
        // Runs in every mode, also for a player steered by input, while m_aiMgr runs only in AI
        // mode.
        if (player->m_aiAssist) player->m_aiAssist->Update(dt);
    }
    // Sets the direction of every steered player before anybody moves, because players look at each other's directions.
    for (Player* player : players) {
        // Clears the direction of the previous step before Steer, so that it can't carry over.
        if (player->operMode() == PlayerOperMode::AI) player->set_m_dir(-1);
        player->m_moveHelper->Steer();
    }
    for (Player* player : players) player->GameUpdate(dt);
    // If a ball is destroyed in its own update, the next ball moves to its index and misses this update. This must
    // stay, because all clients do it.
    for (size_t i = 0; i < mCurScene->balls.size(); ++i) {
        // The copied shared_ptr keeps the ball alive until its update returns, even if the update
        // removes it from `balls`.
        const std::shared_ptr<UBasketball> ball = mCurScene->balls[i];
        ball->GameUpdate(dt);
    }
    // Comes after the balls, so the basket sees where they are at the end of this step.
    mCurScene->mBasket->GameUpdate(dt);
}

// Doesn't check `running`, so it also works before Begin and after OnDestroy. Destroyed balls
// leave the scene before the players' late update and the coroutines run.
void GameMatch::GameLateUpdate(IM::Number dt) {
    if (mCurScene) mCurScene->RemoveDestroyedBalls();
    playerMgr->GameLateUpdate(dt);
    coCenter.Update();
}

// Takes the match apart in about the reverse order of Init. A second call does nothing.
void GameMatch::OnDestroy() {
    if (destroyed) return;
    // The state's OnExit runs first, while the scene, teams and players still exist.
    if (m_stateMachine && m_stateMachine->m_curState) m_stateMachine->m_curState->OnExit();
    destroyed = true;
    running = false;
    m_subscriptions.clear();
    // Only the players go. The manager itself stays, because GameLateUpdate uses it without a null
    // check.
    playerMgr->RemoveAllPlayers();
    m_RoadPathManager.reset();
    m_stateMachine.reset();
    m_ruler.reset();
    mCurScene.reset();
    m_awayTeam.reset();
    m_homeTeam.reset();
    m_gameTime.reset();
    // Points to an entry of the game mode config, which the match doesn't own, so it is only
    // cleared.
    gameMode = nullptr;
    m_context = {};
}

// ------------------------------------------------------------------------------------------------ accounts and queries

GameMatch::Account* GameMatch::GetAccount(const std::string& acc_id) {
    if (acc_id.empty()) return nullptr;
    // Creates the account on first request, so even a plain query such as GetMainRole can add an
    // entry. Only an empty id gives nullptr.
    Account& account = _accounts.GetOrAdd(acc_id);
    account.acc_id = acc_id;
    return &account;
}

Player* GameMatch::GetMainRole(const std::string& acc_id) {
    const Account* account = GetAccount(acc_id);
    return account ? account->mainRole : nullptr;
}

void GameMatch::SetMainRole(const std::string& acc_id, Player* newMainRole) {
    Account* account = GetAccount(acc_id);
    if (!account || account->mainRole == newMainRole) return;
    // Exchanged before the notification, so that listeners who ask for the main role already get
    // the new one. Setting the same role again notifies nobody.
    Player* prevMainRole = std::exchange(account->mainRole, newMainRole);
    Debug::LogFormat("Set main role, acc_id:{0} role:{1}", acc_id, newMainRole ? newMainRole->m_id() : 0);
    Notify(&IListener::OnMainRoleChanged, acc_id, prevMainRole, newMainRole);
}

int GameMatch::GetOfflineAccountNum() const {
    return static_cast<int>(
        std::count_if(_accounts.begin(), _accounts.end(), [](const auto& entry) { return entry.second.isOffline; }));
}

MatchLevel GameMatch::level() const {
    return gameMode ? gameMode->level : m_config->level();
}
bool GameMatch::m_isMultPlayerGame() const {
    return m_homeTeam->GetMemberCount() > 1;
}

// Returns eNone before Init and after OnDestroy, when there is no state machine, and also while no
// state is active.
MatchStateType GameMatch::curState() const {
    const MatchState* state = m_stateMachine ? m_stateMachine->m_curState : nullptr;
    return state ? state->m_eState : MatchStateType::eNone;
}

// If only the away team has a role, m_offenseTeam() and m_defenseTeam() both return the away team.
Team* GameMatch::m_offenseTeam() const {
    // The home team's role decides if it has one: if it isn't the offense, the away team is
    // returned without a look at its role. The away team's role counts only when the home team has
    // none, and nullptr means that neither has one.
    if (m_homeTeam->m_role != MatchRole::eNone) {
        return m_homeTeam->m_role == MatchRole::eOffense ? m_homeTeam.get() : m_awayTeam.get();
    }
    return m_awayTeam->m_role != MatchRole::eNone ? m_awayTeam.get() : nullptr;
}

Team* GameMatch::m_defenseTeam() const {
    if (m_homeTeam->m_role != MatchRole::eNone) {
        return m_homeTeam->m_role == MatchRole::eDefense ? m_homeTeam.get() : m_awayTeam.get();
    }
    return m_awayTeam->m_role != MatchRole::eNone ? m_awayTeam.get() : nullptr;
}

Team* GameMatch::m_strongTeam() const {
    // On a tie, the home team is the strong one. m_weakTeam uses the strict opposite, so with 500
    // against 500 it returns the away team, and the two never name the same team.
    return m_homeTeam->fightingCapacity() >= m_awayTeam->fightingCapacity() ? m_homeTeam.get() : m_awayTeam.get();
}

Team* GameMatch::m_weakTeam() const {
    return m_homeTeam->fightingCapacity() < m_awayTeam->fightingCapacity() ? m_homeTeam.get() : m_awayTeam.get();
}

Team* GameMatch::team(TeamSide side) const {
    return side == TeamSide::eHome ? m_homeTeam.get() : side == TeamSide::eAway ? m_awayTeam.get() : nullptr;
}

// The debug score replaces only what is read. The setter still works on _homeScore, so the deltas
// sent to listeners come from the stored score.
int32_t GameMatch::m_homeScore() const {
    const Debugger& debugger = Debugger::Instance();
    return debugger.EnableScore ? debugger.HomeScore : _homeScore;
}

int32_t GameMatch::m_awayScore() const {
    const Debugger& debugger = Debugger::Instance();
    return debugger.EnableScore ? debugger.AwayScore : _awayScore;
}

void GameMatch::set_m_homeScore(int32_t score) {
    // The exchange stores the new score and yields the old one: going from 10 to 12 gives a delta
    // of 2. Listeners are told even if the delta is 0, and find the new score already stored.
    const int32_t delta = score - std::exchange(_homeScore, score);
    Notify(&IListener::OnScoreChanged, true, delta);
}

void GameMatch::set_m_awayScore(int32_t score) {
    const int32_t delta = score - std::exchange(_awayScore, score);
    Notify(&IListener::OnScoreChanged, false, delta);
}

namespace {

// Runs an action once after a wait, as a task of two steps. The first Step only marks the wait as
// begun, and the second runs the action and ends the task.
class DelayedAction : public MatchTask {
public:
    DelayedAction(const GameMatch& match, IM::Number seconds, std::function<void()> action)
        : m_wait(match, seconds), m_action(std::move(action)) {}

    bool Step() override {
        // The single `=` is intended: it sets the flag and returns true, so that the task goes on.
        if (!m_isWaiting) return m_isWaiting = true;
        m_action();
        return false;
    }
    MatchTask* current() override { return &m_wait; }

private:
    WaitMatchTime m_wait;
    std::function<void()> m_action;
    bool m_isWaiting = false;
};

}  // namespace

// Whatever the action captures must stay valid until it runs, which is after this call has
// returned.
void GameMatch::RunAfter(IM::Number seconds, std::function<void()> action) {
    StartCoroutine(std::make_unique<DelayedAction>(*this, seconds, std::move(action)));
}

}  // namespace hc
