// One match, simulated in deterministic lockstep: from the same match data and the same turns every machine computes
// the same match, bit for bit. GameMatchFactory creates it, Begin() starts it, and Update() plays one turn:
//
//     inputs of the turn -> rules -> clocks -> match state -> players' inputs -> computer players -> movement
//     and actions -> balls -> basket; then the late update: removed balls, distances and ratings, waiting tasks.
//
// The rule hooks below implement the normal game, and a game mode may override them. Views, sound and HUD listen to a
// match, and never change it.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "base/Name.h"
#include "base/OrderedMap.h"
#include "matchcore/engine/MatchConfig.h"
#include "matchcore/engine/MatchTasks.h"
#include "matchcore/flights/ShootSimulation.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/MatchStateType.h"
#include "matchcore/terms/TurnInfo.h"
#include "schema/core/Frames.h"
#include "schema/core/Scene.h"

namespace hc {

class AISystem;
class GameRuler;
class GameScene;
class GameTime;
class MatchState;
class MatchStateMachine;
class Player;
class PlayerManager;
class RoadPathManager;
class ShootSolution;
class Team;
struct GameMode;
struct MatchTables;
enum class ShootSolutionType : int32_t;

// Results of contests between two players, stored here so that the states of both can read them.
struct GameMatchContext {
    int32_t m_backToBackWinnerIndex = 0;  // index of the player who won the last post-up contest
    int32_t m_boxoutWinnerId = 0;         // unused
};

class GameMatch : public IGameSceneListener {
public:
    using Config = MatchConfig;
    using IListener = IGameMatchListener;
    using MatchRole = hc::MatchRole;
    using Level = MatchLevel;

    static constexpr int MAX_PLAYERS = 6;

    struct Account {
        std::string acc_id;
        Player* mainRole = nullptr;  // the player whom the account controls now
        bool isOffline = false;
        IM::Number offlineTime;  // match time left when the account went offline
    };

    explicit GameMatch(std::unique_ptr<MatchConfig> config);
    ~GameMatch() override;
    // Creates court, rules and clocks, and picks the opening show at random. The constructor can't do this, because
    // game modes override Init().
    virtual void Init();

    // Called when the players have been created; does nothing by default. A game mode's override throws MissingError if
    // the mode can't be played with these players.
    virtual void CheckLineUp() const {}

    // ---- playing
    void Begin(const core::GameBeginResp& resp);
    // Plays one turn. If `turn` is nullptr, the turn has no inputs.
    void Update(const TurnInfo* turn);

    // ---- listeners
    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }
    template <class... Params, class... Args>
    void Notify(void (IListener::*event)(Params...), const Args&... args) {
        m_listeners.Notify(event, args...);
    }

    // ---- accounts and the players they control
    Account* GetAccount(const std::string& acc_id);  // created on first use; nullptr for an empty id
    Player* GetMainRole(const std::string& acc_id);
    void SetMainRole(const std::string& acc_id, Player* newMainRole);
    int GetOfflineAccountNum() const;

    // ---- type, level and state of the match
    const MatchConfig& config() const { return *m_config; }
    MatchConfig& config() { return *m_config; }
    core::LeagueType leagueType() const { return m_config->leagueType(); }
    core::MatchType matchType() const { return m_config->matchType(); }
    bool isPVP() const { return m_config->isPVP(); }
    MatchLevel level() const;  // the game mode's difficulty; Easy without a game mode
    bool m_isMultPlayerGame() const;
    MatchStateType curState() const;  // eNone before the first state

    // ---- teams and scores
    Team* m_offenseTeam() const;
    Team* m_defenseTeam() const;
    Team* m_strongTeam() const;
    Team* m_weakTeam() const;
    Team* team(TeamSide side) const;
    int32_t m_homeScore() const;
    int32_t m_awayScore() const;
    void set_m_homeScore(int32_t score);
    void set_m_awayScore(int32_t score);
    bool IsDraw() const { return m_homeScore() == m_awayScore(); }

    // ---- shared rule operations
    void StartCoroutine(std::unique_ptr<MatchTask> task) { coCenter.StartCoroutine(std::move(task)); }
    // Runs `action` in a late update, after `seconds` of match time.
    void RunAfter(IM::Number seconds, std::function<void()> action);
    IM::Vector3 GenerateIn3PTPosition();
    IM::Number GetAttrReduceScale(Name attr, const Player* player) const { return IM::Number::one; }
    bool EnableEnhanceAttr() const;
    void EnhanceAttr();
    void ResumeDefenseTarget();
    void HandleOffline(const std::string& acc_id);
    void TryEnterOverTime();
    void TryEnterOver();
    void EnterOverTime();
    // Resets each player's state and who controls him. A person controls the main role of his account, unless he is
    // offline. The computer controls all other players.
    void InitPlayerStatus();

    // ---- rule hooks, which a game mode may override
    virtual void OnReady();
    virtual std::unique_ptr<AISystem> CreateAISystem(Player* player);
    virtual void OnGameBegin(const core::GameBeginResp& resp) {}
    virtual void SetTipoffPos();
    virtual void ResetPlayerPos();
    virtual int32_t GetScore(int32_t pointType);
    virtual void OnRimCollision(UBasket* basket, UBasketball* ball);
    virtual void OnRebound(UBasketball* ball) {}
    virtual void OnGoal(UBasket* basket, UBasketball* ball);
    virtual void OnNoGoal(UBasket* basket, UBasketball* ball);
    virtual void GameUpdate(IM::Number deltaTime);
    virtual void GameLateUpdate(IM::Number deltaTime);
    virtual bool TimmingOnStarting() { return true; }
    // The Enable...() functions are queries: each returns whether the match has that feature.
    virtual bool EnableGoalState();
    virtual bool EnableSpecialGoal();
    virtual bool EnableSwitchRole() { return true; }
    virtual bool EnableCheckBall() { return true; }
    virtual bool EnableInitBallHolder() { return true; }
    virtual bool EnableTakeOver() { return false; }
    virtual bool EnableSwitchDefenseTarget() { return false; }
    // Whether the rebound button is shown only while a missed shot comes off the ring.
    virtual bool OffersOnlyRealRebounds() const { return false; }
    // Whether a player who is bumped from behind may stumble or fall.
    virtual bool LetsPlayersBump() const { return true; }
    // Whether a defender who stands too near prevents a layup or a dunk.
    virtual bool NeedsRoomToFinish() const { return true; }
    // Whether each player's goals, rebounds and assists are shown, not only the score.
    virtual bool KeepsBoxScore() const { return true; }
    // Whether the player competes. False for a computer player who only supplies the balls.
    virtual bool IsContender(const Player& player) const { return true; }
    virtual void ConstrainMovementOnBegin(IM::Number fCurTime);
    virtual bool IsCommandValid(Command command);
    virtual bool IsFinalTime(IM::Number seconds);
    virtual IM::PrecNumber AdjustShootRate(Player* shooter, IM::PrecNumber rate);
    virtual IM::Vector3 AdjustBlockPresetPosition(Player* blocker) { return IM::Vector3::zero; }
    virtual IM::Number AdjustBlockRate(Player* shooter, Player* blocker, IM::Number rate) { return rate; }
    virtual IM::Number AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) { return rate; }
    virtual IM::Number AdjustStealRate(Player* stealer, Player* target, IM::Number rate) { return rate; }
    // Decides at random whether a shot goes in, with the probability `rate`, and picks its flight. Returns nullptr if
    // the table has no flight with that outcome for the shooter's sector.
    virtual const ShootSolution* GetShootSolution(UBasket* basket, core::Area area, Player* shooter,
                                                  IM::PrecNumber rate, ShootSolutionType type);
    virtual void SetCloseupPos() { SetTipoffPos(); }
    virtual void AssumeDefenseTarget();
    virtual void InitBallHolder();
    virtual void HandReconnect(const std::string& acc_id);
    virtual void MatchTimeUp();
    virtual void GameOver();
    virtual void SwitchMainrole(Player* target);
    // Destroys players, teams, court, clocks and rules. Their views must be destroyed first.
    virtual void OnDestroy();
    virtual core::ExitMatchType GetExitType(Player* player);

    // Called for the command Switch of a person who controls `player`; does nothing by default. In the normal mode, the
    // person then controls another player of the same team.
    virtual void OnSwitch(Player* player) {}
    // Returns the player who takes the free throw that decides who attacks first. Only the mode bull fight has such a
    // free throw; in all others this is nullptr.
    virtual Player* throwStartPlayer() { return nullptr; }

    // ---- state, public because the engine's own classes use it
    bool destroyed = false;
    bool running = false;  // false until Begin()
    bool over = false;
    uint32_t m_maxBallCount = 1;
    int32_t curGameUpdateID = 0;  // number of the current update, from 1
    int32_t curTurnID = 0;
    int32_t turnCheckInterval = 0;     // turns between two comparisons with the other clients' state
    bool isSyncCheck = false;          // the server requests the full check data of every turn
    int32_t gameUpdateNumPerLoop = 0;  // updates per frame, set by the client; only Player::velocity uses it
    IM::Number deltaTime;              // length of an update in seconds
    int32_t openingShowIndex = 0;
    std::array<std::string, MAX_PLAYERS> _accIDList;  // accounts by slot: input i of a turn is from account i
    GameMatchContext m_context;
    ShootSimulation shootSimulation;
    MatchCoroutineCenter coCenter;

    IM::Random* m_random = nullptr;  // the match's only random number generator; owned by m_config
    MatchTracer* tracer = nullptr;   // owned by m_config
    std::unique_ptr<const MatchTables> tables;
    const GameMode* gameMode = nullptr;
    const core::Scene* sceneInfo = nullptr;

    std::unique_ptr<GameTime> m_gameTime;
    std::unique_ptr<PlayerManager> playerMgr;
    std::unique_ptr<Team> m_homeTeam;
    std::unique_ptr<Team> m_awayTeam;
    std::unique_ptr<GameScene> mCurScene;
    std::unique_ptr<GameRuler> m_ruler;
    std::unique_ptr<MatchStateMachine> m_stateMachine;
    std::unique_ptr<RoadPathManager> m_RoadPathManager;

protected:
    OrderedMap<std::string, Account> _accounts;

private:
    void ProcessTurn(const TurnInfo& turn);

    std::unique_ptr<MatchConfig> m_config;
    ListenerList<IListener> m_listeners;
    std::vector<Subscription> m_subscriptions;
    int32_t _homeScore = 0;
    int32_t _awayScore = 0;
};

}  // namespace hc
