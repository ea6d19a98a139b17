// The root of all that is seen and heard of one match. It owns the views of court, players, clocks, tips and sound,
// switches the views of the phases, and makes the HUD, the controls and the camera. What a mode shows differently stands
// in the switches and hooks below.
//
//     made -> enabled -> StartLoading -> a view for each player -> Preload -> OnLoadingComplete -> play -> Destroy
//
// MatchView.cpp has this life; MatchViewPrompts.cpp has what is shown in answer to the engine's events.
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
    // The slots of its children.
    struct ViewType {
        static constexpr int GameTime = 0, Statistics = 1, Tip = 2, AssistTip = 3, Sound = 4, Player0 = 5, Scene = 11,
                             Count = 12;
    };

    explicit MatchView(GameMatch& match);
    ~MatchView() override;
    std::string name() const override { return "MatchView"; }

    // The one that shows the client's match; none between matches.
    static MatchView* Current();

    // ---- whom it knows; each none while there is none
    GameMatch* match() const { return &_match; }
    Player* mainRole() const;  // whom the local account steers now
    SceneView* sceneView() const;
    MatchTipView* tipView() const;
    AssistTipView* assistTipView() const;
    PlayerView* GetPlayerView(int index) const;
    IMatchStateView* GetStateView(MatchStateType state) const;
    // Whether he plays on the local account's side.
    bool IsOnMyTeam(const Player* player) const;
    // The mode is about to place him elsewhere: he fades away before.
    virtual bool IsLeaving(const Player& player) const { return false; }
    // The speech bubbles of a side; none with a HUD that has none.
    UIMatchMessageBlob* messageBlobs(bool isHome) const;
    // Towards the light that throws the shadows of this court.
    Vector4 shadowDirection() const;

    // ---- loading
    void StartLoading();
    // A model that the loading screen has made, for the player of that index.
    void AddModel(std::shared_ptr<PlayerModel> model, int index);

    // ---- showing
    void CreateGUI();
    void InitStatisticsView();
    void UpdateStatisticsView();
    void ShowPlayers(bool isShow);
    // A quick message of the player with that index.
    void OnBroadcast(uint32_t msg_id, uint32_t char_id);
    void PlayMsgSound(const MatchMsg& msg);
    // A phase's last picture covers the cut to the next one, and flies away. It is kept as the phase ends, since by the
    // next one everybody stands elsewhere; otherwise it is taken now.
    void KeepScreenShot(Camera* camera);
    void ShowScreenShotAmination(Camera* camera);

    // ---- clips that the players' models need
    virtual void GetOpeningShowAnims(std::vector<std::string>& anims) const;
    void GetGShowAnims(std::vector<std::string>& anims) const;

    // ---- the result
    virtual Team* GetWinTeam() const;
    // Nobody has won. Against a computer a draw is lost.
    bool isLevel() const;
    Team* GetLoseTeam() const;

    // ---- routines. They outlive scenes, and end when this view is destroyed.
    void StartCoroutine(Routine task) { StartCoroutineWithReturn(std::move(task)); }
    RoutineHandle StartCoroutineWithReturn(Routine task);
    void StopCoroutine(RoutineHandle handle) { handle.Stop(); }

    // ---- what a mode may switch off
    virtual bool EnableCheckBallTip() const;
    virtual bool EnablePlayerTips() const;
    virtual bool EnableMatchTips() const { return false; }
    virtual bool EnableAssistTips() const;
    virtual bool EnableNPCGoalSound() const { return true; }
    virtual bool EnableScreenShotAnim() const { return true; }
    virtual bool EnableOpeningShow() const { return true; }
    virtual bool EnableGoalShow() const { return true; }
    virtual bool EnableAODView() const { return true; }
    virtual bool EnableShowChangeBallMsg() const { return true; }
    virtual bool EnableLoadingCards() const { return true; }
    bool EnableMatchAchievement() const;
    bool EnableEventTip() const;
    bool EnableMatchTop() const { return false; }

    // ---- what the engine tells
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

    // The HUD, from its first showing until this view, or the scene under it, is destroyed.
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
    Ref<UCamCtrl_FollowPath> m_camFollowPath;  // on the same object; one of the two is on at a time
    Ref<SceneObject> m_shadowEffect;           // the template of the patch under a player
    Ref<SceneObject> matchLoading;
    Player* mvpPlayer = nullptr;  // wears the crown from the close-up on
    bool m_bShowGoalUIEffect = true;
    uint32_t assistTipLevel = 0;  // accounts below this level are told why an action failed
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

    virtual void CreateCustomGUI();
    virtual void CreateUIController();
    // Takes a HUD from the pool, shows it and makes it m_uiMatch. False, with an error in the log, when there is none.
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

    void _ShowCheckBallIndicator(bool bShow);
    void ShowScorePrompt(int32_t mine, int32_t theirs, int32_t myGain);
    void CreateReboundMarker();
    void UpdateReboundMarker();
    void ReleaseMarkers();
    void DropKeptScreenShot();

    std::vector<std::unique_ptr<IMatchStateView>> matchStateView;
    std::vector<RoutineHandle> m_routines;
    bool initializedOnLoadingComplete = false;
    std::vector<std::shared_ptr<const void>> m_musicAhead;  // until one of the tracks plays

    Ref<SceneObject> m_goExchangeBall;
    Ref<SceneObject> mGoIndicator;  // the three-point line, lit while the ball must be taken behind it
    Ref<SceneObject> m_goRebPlacementTip;
    // A show's last picture, kept or flying.
    Ref<SceneObject> screenNode;
    bool m_outscored = false;                                                           // the local team has led
    std::map<std::pair<const Player*, StatisticsType>, uint32_t> completedAchievement;  // the level shown last
    std::map<StatisticsType, uint32_t> highestAchievement;                              // of all players
};

}  // namespace hc
