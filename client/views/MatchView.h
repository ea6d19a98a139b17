// The root of the view tree: all that is seen and heard of one match. It owns the views of court, players, clocks, tips
// and sound, and those of the match's phases. It creates the HUD, the controls and the camera. Each game mode with a
// different display derives a class from this one.
//
//     created -> enabled -> StartLoading -> a view for each player -> Preload -> OnLoadingComplete -> play -> Destroy
//
// MatchView.cpp contains this life cycle. MatchViewPrompts.cpp contains the responses to the engine's events, such as
// prompts and speech bubbles.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/views/IMatchStateView.h"
#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class AssistTipView;
class Camera;
class IMatchUI;
class MatchMsg;
class MatchTipView;
class Panel;
class PlayerModel;
class PlayerView;
class SceneView;
class Team;
class UCamCtrl_FollowPath;
class UCamCtrl_MatchNew;
class UController;
class UIMatchMessageBlob;
struct Vector4;

class MatchView : public ViewBase,
                  public Onlooker<IGameMatchListener, IMatchStateListener, IBasketListener, IPlayerListener> {
public:
    using IMatchStateView = hc::IMatchStateView;
    // Slots of the child views.
    struct ViewType {
        static constexpr int GameTime = 0, Statistics = 1, Tip = 2, AssistTip = 3, Sound = 4, Player0 = 5, Scene = 11,
                             Count = 12;
    };

    explicit MatchView(GameMatch& match);
    ~MatchView() override;
    std::string name() const override { return "MatchView"; }

    // Returns the view of the client's match, or `nullptr` between matches.
    static MatchView* Current();

    // ---- the match, its players and child views. Anything that doesn't exist yet is `nullptr`.
    GameMatch* match() const { return &_match; }
    Player* mainRole() const;  // the player whom the local account controls now
    SceneView* sceneView() const;
    MatchTipView* tipView() const;
    AssistTipView* assistTipView() const;
    PlayerView* GetPlayerView(int index) const;
    IMatchStateView* GetStateView(MatchStateType state) const;
    // Returns whether the player is in the local account's team. In a drill, a partner is in this team's list of
    // members, but his m_team is the other team.
    bool IsOnMyTeam(const Player* player) const;
    // Returns whether the mode is about to move the player to another position. If so, his model fades out.
    virtual bool IsLeaving(const Player& player) const { return false; }
    // Returns a team's speech bubbles, or `nullptr` if the HUD has none.
    UIMatchMessageBlob* messageBlobs(bool isHome) const;
    // Returns the direction of this court's light, for PlaneShadow::m_lightDir. Returns zero if the scene table lacks
    // the court.
    Vector4 shadowDirection() const;

    // ---- loading
    void StartLoading();
    // Stores the model that the loading screen has created for the player with this index. The match uses it again.
    void AddModel(std::shared_ptr<PlayerModel> model, int index);

    // ---- HUD, players and quick messages
    void CreateGUI();
    void InitStatisticsView();
    void UpdateStatisticsView();
    void ShowPlayers(bool isShow);
    // Shows a quick message and plays its sound. `char_id` is the index of the player who sent it.
    void OnBroadcast(uint32_t msg_id, uint32_t char_id);
    void PlayMsgSound(const MatchMsg& msg);
    // Takes a screenshot at the end of a phase, before the players are moved to their positions for the next phase.
    void KeepScreenShot(Camera* camera);
    // Covers the cut to a new phase with the screenshot from KeepScreenShot(), which then flies away. If there is no
    // screenshot, takes one now.
    void ShowScreenShotAmination(Camera* camera);
    // Returns the camera that follows the match, or `nullptr`. A show, such as the tutorial's opening flight, has a
    // camera of its own. It is still on in the frame in which the show ends.
    Camera* CameraOfPlayers() const;
    // Hides the notice "The ball changes hands", to make room for a warning.
    void HideTurnoverNotice() const;

    // ---- clips that the players' models need
    virtual void GetOpeningShowAnims(std::vector<std::string>& anims) const;
    void GetGShowAnims(std::vector<std::string>& anims) const;

    // ---- the result
    virtual Team* GetWinTeam() const;
    // Returns whether the match is a draw. Always false against a computer, where GetWinTeam() decides who wins a draw.
    bool isLevel() const;
    Team* GetLoseTeam() const;

    // ---- coroutines; they survive a change of scene, and stop when this view is destroyed
    void StartCoroutine(Routine task) { StartCoroutineWithReturn(std::move(task)); }
    RoutineHandle StartCoroutineWithReturn(Routine task);
    void StopCoroutine(RoutineHandle handle) { handle.Stop(); }

    // ---- features that a mode may disable
    virtual bool EnableCheckBallTip() const;
    virtual bool EnablePlayerTips() const;
    virtual bool EnableMatchTips() const { return false; }
    virtual bool EnableAssistTips() const;
    virtual bool EnableHoldShootTip() const;  // false in lessons, which explain this themselves
    virtual bool EnableNPCGoalSound() const { return true; }
    virtual bool EnableScreenShotAnim() const { return true; }
    virtual bool EnableOpeningShow() const { return true; }
    virtual bool EnableGoalShow() const { return true; }
    virtual bool EnableAODView() const { return true; }
    virtual bool EnableShowChangeBallMsg() const { return true; }
    virtual bool HasLoadingCards() const { return true; }
    bool EnableMatchAchievement() const;
    bool EnableEventTip() const;
    bool EnableMatchTop() const { return false; }

    // ---- events of the engine
    void OnPlayerBuilt(Player* player) override;
    void OnMainRoleChanged(const std::string& acc_id, Player* prevMainRole, Player* curMainRole) override;
    void OnScoreChanged(bool isHome, int32_t delta) override;
    void OnCriticalShoot(bool isMatchOver) override;
    void OnSwitchRole() override;
    void OnCheckBall() override;
    void OnEndCheckBall() override;
    void OnSkillFailed(Player* player, Command cmd, SkillFailReason reason) override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnExitState(MatchState* state) override;
    void OnGoal(UBasket* basket, UBasketball* ball) override;
    void OnStatisticsUpdated(StatisticsType type, PlayerStatistics* stats) override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override;
    void OnDropBall(UBasketball* ball) override;

    // The HUD. Tests as false before the HUD is first shown, and once this view or the HUD's scene has been destroyed.
    struct Hud {
        IMatchUI* get() const;
        operator IMatchUI*() const { return get(); }
        IMatchUI* operator->() const;

        Ref<SceneObject> object;
        IMatchUI* screen = nullptr;
    } m_uiMatch;
    Ref<UController> m_uiController;
    Ref<Panel> m_uiInGamePanel;  // for widgets that follow something on the court
    Ref<UCamCtrl_MatchNew> m_cam;
    Ref<UCamCtrl_FollowPath> m_camFollowPath;  // on the same object as m_cam; only one of them is enabled
    Ref<SceneObject> m_shadowEffect;           // the XML template of the shadow under a player
    Ref<SceneObject> matchLoading;
    Player* mvpPlayer = nullptr;  // the best player before overtime; wears a crown in overtime
    bool m_bShowGoalUIEffect = true;
    uint32_t assistTipLevel = 0;  // accounts below this level get a hint when an action fails
    std::map<int, std::shared_ptr<PlayerModel>> modelPool;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnUpdate(float deltaTime) override;
    void OnLoadingCompleteImpl() override;
    void InitPreloadList(PreloadList& list) override;
    void OnDestroy() override;

    // Creates the HUD. If that fails, m_uiMatch stays empty. An override can add the mode's own displays to the HUD.
    // The mode's own OnDestroy() must destroy them, before MatchView::OnDestroy() returns the HUD to its pool.
    virtual void CreateCustomGUI();
    virtual void CreateUIController();
    // Takes a HUD from the pool, shows it and stores it in m_uiMatch. If that fails, logs an error and returns false.
    bool TakeHud(const std::string& path);

    GameMatch& _match;
    std::string m_uiMatchResName;

private:
    void OnLoadingSceneLoaded();
    void CreateInGamePanel();
    void StartMusic();
    void CreateCameras();
    void _UpdateCamera(const Player* role);
    void PlaceCameraAtOnce();
    void EnterState(const MatchState& state);
    void BeginCloseUp();
    Routine ZoomOnMainRole();
    void ReturnToFollowCamera();
    void ShowBars(const Player* player, bool isShow);

    void UpdateHoldTip();
    void _ShowCheckBallIndicator(bool bShow);
    void ShowScorePrompt(int32_t mine, int32_t theirs, int32_t myGain);
    void CreateReboundMarker();
    void UpdateReboundMarker();
    void ReleaseMarkers();
    void DropKeptScreenShot();

    std::vector<std::unique_ptr<IMatchStateView>> matchStateView;
    std::vector<RoutineHandle> m_routines;
    bool initializedOnLoadingComplete = false;
    std::vector<std::shared_ptr<const void>> m_musicAhead;  // keeps decoded tracks until the music starts

    std::string m_holdTip;  // sprite that says what the local player can do without a dribble, or empty
    Ref<SceneObject> m_goExchangeBall;
    Ref<SceneObject> mGoIndicator;  // lights up the three-point line while the ball must be taken behind it
    Ref<SceneObject> m_goRebPlacementTip;
    // The screenshot from KeepScreenShot(). Its object is inactive until ShowScreenShotAmination() lets it fly away.
    Ref<SceneObject> screenNode;
    bool m_outscored = false;  // whether the local player's team has led with a score above 3
    std::map<std::pair<const Player*, StatisticsType>, uint32_t> completedAchievement;  // level of the last achievement
    std::map<StatisticsType, uint32_t> highestAchievement;                              // best value of all players
};

}  // namespace hc
