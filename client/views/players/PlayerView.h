// The view of one player. His displayed model runs after the engine's player, and is moved to him directly only when
// nobody can see it. This view also shows his markers, his name plate and his effects. Child views play his clips, show
// a marker on the floor to his defender, and start the effects of his skills. During shows the model doesn't follow the
// engine's player, but stands in poses.
#pragma once

#include <map>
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
    // Slots of the child views.
    struct ViewType {
        static constexpr int Animation = 0, AOD = 1, Skill = 2, Count = 3;
    };

    PlayerView(Player& player, MatchView& matchView, std::shared_ptr<PlayerModel> playerModel);
    ~PlayerView() override;
    std::string name() const override;

    Player* player() const { return &_player; }
    MatchView* matchView() const { return &_matchView; }
    // These return `nullptr` for a player without a shape or a body.
    AnimationView* animView() const;
    SceneObject* sceneObject() const;
    Transform* transform() const;
    SkillEffectSystem* m_skillEffectSystem() const { return m_effects.get(); }
    PlayerInfoVisualizer* infoVisualizer() const { return _infoVisualizer.get(); }  // nullptr until loading is complete

    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    // Moves the model to the engine's player, and shows or hides it without fading. Call this only when nobody can see
    // it.
    void ImmSync();

    // ---- markers
    // Shows the circle of the player whom the local account controls. It has the given colour inside the three-point
    // line, and is blue outside.
    void ShowIndicator(const Colour& colour, bool enableAnimation);
    void HideIndicator();
    void UpdateIndicator(const Colour& colour);
    void UpdateIndicatorColor();
    void ShowBallOwnerIndicator(bool show);
    void ShowAlleyoopTipView(bool show, const SkillBuff* buff);
    void SetCrownState(bool open);  // whether he wears the crown of the best player
    // Turns an object to the camera, and scales it so that it has the same size on the screen at any distance.
    void ShowBillboard(SceneObject* target) const;

    // ---- shows
    void PlayPose(const UResultPose& pose);
    void StopPose();
    bool isPosing() const { return m_isPosing; }
    // Returns whether the player is hidden or fading out. He is then in the way of a close-up, or about to be moved.
    bool isFadedOut() const { return m_isFadedOut; }
    // Returns whether the model is kept still: see Footing::isStanding().
    bool isStanding() const { return m_footing.isStanding(); }
    // Moves the player's hands towards the ball. `share` is 0 for their position in his clips, and 1 for the ball. Call
    // this in each frame, after this view's late update.
    void ReachFor(const Vector3& ball, float share, bool isOneHanded);

    // ---- events of the engine
    void OnScaled() override;
    void OnInsufficientStamina() override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override;
    void OnBuffStateChanged(SkillBuff* buff) override;
    void OnEvent(PlayerEventType type, Player* sender) override {}
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    void PreEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnExitState(PlayerState* state) override {}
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
    void PlayIdleClip();
    void Follow(float deltaTime);
    Vector3 WayToFace() const;
    bool isGuarding() const;
    void ReplaceRun(AnimationView& clips);
    Name InPlaceOfRun(const std::string& clip) const;
    void ScaleReboundJump();
    void AdjustDunkHeight(float deltaTime);
    void UpdateMarkers(float deltaTime);
    void GiveWayToStar(float deltaTime);
    bool CrowdsStar() const;
    void UpdateTired();
    void PlaceCrown();
    void RemoveSpeechBubble();
    SceneObject* TakeMarker(const std::string& path, float height, float scale);
    void HideMarkers();
    void ReturnMarkersToPool();
    void PutPoseBallInHand();
    void PlayNextPose();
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
    Ref<SceneObject> _circle_2;  // marks this player while the local player guards him
    Ref<SceneObject> m_crown;
    Ref<SceneObject> m_topOfHead;
    Ref<SceneObject> _poseBall;
    Ref<SceneObject> _shadow;

    const Player* m_star = nullptr;  // the player whom the close-up showed in the last frame
    bool m_isFadedOut = false;       // whether this view's player is hidden or fading out
    bool m_isBallOwner = false;
    bool m_isReadyForLob = false;
    bool m_tired = false;
    bool m_isPosing = false;
    std::string m_nextPose;               // clip that follows the current pose, or empty
    Name m_inPlaceOfRun;                  // clip that is shown instead of the engine's run
    std::optional<bool> m_wasInsideLine;  // whether he was inside when the circle was last coloured
    Vector3 pelvisInitPos;                // position of the pelvis at the start of a rebound
    std::map<uint32_t, double> m_sentAt;  // when his actions last sent each quick message, by its id
};

}  // namespace hc
