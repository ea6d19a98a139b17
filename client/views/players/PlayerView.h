// One player as he is seen. His model runs after the engine's player, and leaps only where nobody sees it. Around the
// model stand his markers, his name plate and his effects; its clips, the cone of his defender and the effects of his
// skills are child views. In shows he stands in poses instead.
#pragma once

#include <memory>
#include <optional>

#include "base/Name.h"
#include "client/views/ViewBase.h"
#include "client/views/players/Footing.h"
#include "client/views/players/Posture.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"
#include "stage/maths/Colour.h"

namespace hc {

class AnimationView;
class MatchView;
class PlayerInfoVisualizer;
class PlayerModel;
class PlayerState_Skill;
class SkillEffectSystem;
class Transform;
class UResultPose;

class PlayerView : public ViewBase,
                   public Onlooker<IPlayerListener, IActionEventListener, IPlayerStateListener, IMatchStateListener> {
public:
    // The slots of its children.
    struct ViewType {
        static constexpr int Animation = 0, AOD = 1, Skill = 2, Count = 3;
    };

    PlayerView(Player& player, MatchView& matchView, std::shared_ptr<PlayerModel> playerModel);
    ~PlayerView() override;
    std::string name() const override;

    Player* player() const { return &_player; }
    MatchView* matchView() const { return &_matchView; }
    // Each none for a player without a shape or a body.
    AnimationView* animView() const;
    SceneObject* sceneObject() const;
    Transform* transform() const;
    SkillEffectSystem* m_skillEffectSystem() const { return m_effects.get(); }
    PlayerInfoVisualizer* infoVisualizer() const { return _infoVisualizer.get(); }  // from the end of loading on

    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    // For when nobody sees it: he is at once where his player is, and seen or not.
    void ImmSync();

    // ---- markers
    // The circle of whom the local account steers: in that colour inside the three-point line, blue outside.
    void ShowIndicator(const Colour& colour, bool enableAnimation);
    void HideIndicator();
    void UpdateIndicator(const Colour& colour);
    void UpdateIndicatorColor();
    void ShowBallOwnerIndicator(bool show);
    void ShowAlleyoopTipView(bool show, const SkillBuff* buff);
    void SetCrownState(bool open);
    // Turns it to the camera, in the same size on the screen however far it is.
    void ShowBillboard(SceneObject* target) const;

    // ---- shows
    void PlayPose(const UResultPose& pose);
    void StopPose();
    bool isPosing() const { return m_isPosing; }
    // He fades away, or has: for a close-up's sake, or because he will be placed elsewhere.
    bool isAside() const { return m_isAside; }
    // He stands, while the engine's player slides to and fro, or runs on the spot.
    bool isStanding() const { return m_footing.isStanding(); }
    // In each frame, after his own: his hands leave his clips for that ball, by that share of the way.
    void ReachFor(const Vector3& ball, float share, bool isOneHanded);

    // ---- what the engine tells
    void OnScaled() override;
    void OnInsufficientStamina() override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override;
    void OnBuffStateChanged(SkillBuff* buff) override;
    void OnEvent(PlayerEventType type, Player* sender) override {}
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    void PreEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnExitState(PlayerState* state) override;
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void OnExitState(MatchState* state) override;

    std::shared_ptr<PlayerModel> model;

protected:
    void OnEnable() override;
    void OnDisable() override { Hide(); }
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnUpdate(float deltaTime) override;
    void OnLateUpdate(float deltaTime) override;
    void OnLoadingCompleteImpl() override;
    void InitPreloadList(PreloadList& list) override;
    void OnDestroy() override;

private:
    bool isMainRole() const;
    bool isInsideLine() const;
    void SetVisible(bool isVisible);
    void LoadClips();
    void PassTheTime();
    void Follow(float deltaTime);
    Vector3 WayToFace() const;
    bool isGuarding() const;
    void ReplaceRun(AnimationView& clips);
    Name InPlaceOfRun(const std::string& clip) const;
    void ScaleReboundJump();
    void EvenOutDunk(float deltaTime);
    void UpdateMarkers(float deltaTime);
    void GiveWayToStar(float deltaTime);
    bool CrowdsStar() const;
    void UpdateTired();
    SceneObject* TakeMarker(const std::string& path, float height, float scale);
    void HideMarkers();
    void GiveBackMarkers();
    void PutPoseBallInHand();
    void OnLeaveGround();
    void GreyIfRival();
    void OnEnterSkill(const PlayerState_Skill& state);
    void SendShortMessages(uint32_t actionType);

    Player& _player;
    MatchView& _matchView;
    Footing m_footing;
    Posture m_posture;
    std::unique_ptr<SkillEffectSystem> m_effects;
    std::unique_ptr<PlayerInfoVisualizer> _infoVisualizer;

    Ref<SceneObject> m_goTeamIndicator;
    Ref<SceneObject> m_goBallOwnerIndicator;
    Ref<SceneObject> m_goEffectTired;
    Ref<SceneObject> m_goAlleyoopTip;
    Ref<SceneObject> _circle_2;  // marks the man whom the local account guards
    Ref<SceneObject> m_crown;
    Ref<SceneObject> _poseBall;
    Ref<SceneObject> _shadow;

    const Player* m_star = nullptr;  // of the close-up in the last frame
    bool m_isAside = false;          // unseen, or about to be
    bool m_isBallOwner = false;
    bool m_tired = false;
    bool m_isPosing = false;
    Name m_inPlaceOfRun;                  // what he is seen doing while the engine has him run on
    std::optional<bool> m_wasInsideLine;  // when the circle was coloured last
    Vector3 pelvisInitPos;                // as a rebound began
};

}  // namespace hc
