// The view of one ball. The engine moves the ball once per simulation step, and this view moves it in every frame, with
// a clock of its own. The ball follows a bone of the player who holds it. A shot starts where the shooter's hand is
// displayed, a pass flies to the engine's target, and a free ball falls by the engine's simulation.
//
// The ball never jumps from one of these to the next: see SmoothedPosition. When a player is about to catch or block
// the ball, his hand and the ball move towards each other: see BallClaim.
#pragma once

#include <memory>
#include <optional>

#include "base/Event.h"
#include "client/views/ViewBase.h"
#include "client/views/court/BallClaim.h"
#include "client/views/court/SmoothedPosition.h"
#include "client/views/effects/SparkEffect.h"
#include "matchcore/flights/LoseBallSimulator.h"
#include "matchcore/flights/ShotFlight.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/MatchTypes.h"
#include "stage/maths/Vector.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class MatchView;
class PlayerModel;
class Renderer;
class SceneView;

class BallView : public ViewBase,
                 public Onlooker<IBasketballListener, IMatchStateListener>,
                 public SparkEffect::ISparkTarget {
public:
    BallView(UBasketball& ball, SceneView& sceneView);
    std::string name() const override;

    UBasketball* ball() const { return &_ball; }
    SceneObject* sceneObject() const { return m_object.get(); }
    // Makes the ball visible or hides it. During a show, such as the opening, a ball that nobody holds stays hidden.
    void SetVisible(bool isVisible);
    bool isVisible() const { return m_isVisible; }
    // Moves the ball to its real position immediately. Call this when the camera cuts.
    void Cut() { m_smoothedPosition.Cut(); }
    // Sets an effect that follows the ball once the ball is in `targetState`. Replaces any earlier effect.
    void SetEffect(BallState targetState, const std::string& path);
    void SetShadow(bool isShown) {}  // does nothing: the ball always has a shadow

    void OnOwnerChanged(Player* prevOwner, Player* curOwner, bool bCatchBall) override;
    void OnShootSolutionAssigned() override;
    void OnPositioned() override;
    void OnTipoff() override { BeginFlight(); }
    void OnShoot() override;
    void OnDunk() override;
    void OnBlock(Player* blocker) override;
    void OnPass() override;
    void OnCatch() override { OnGrab(); }
    void OnGrab() override;
    void OnDrop() override;
    void OnHitGround(int32_t bounceCount) override;
    void OnLoseBall() override;
    void OnLoseBallStop() override;
    void OnRimCollision(const IM::Vector3& deltaVel) override;
    void OnRimCircle(const IM::Vector3& velocity, ShootCurveType type) override;
    void OnBackboardCollision(const IM::Vector3& deltaVel) override;
    void OnReset() override;
    void OnReboundingBall() override { BeginFlight(); }
    void OnEnterState(MatchState* lastState, MatchState* state) override;
    void RestoreMaterial() override;
    void SetSparkMaterial(const std::shared_ptr<Material>& material) override;

protected:
    void OnEnable() override;
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void OnUpdate(float deltaTime) override;
    void OnLateUpdate(float deltaTime) override;
    void OnDestroy() override;

private:
    struct BallStateEffect {
        BallState targetState;
        Ref<SceneObject> goEffect;  // nullptr until the ball reaches `targetState`
        std::string strEffect;
    };

    void CreateObject();
    void ShowOrHide();
    bool isInShow() const;
    PlayerModel* ModelOf(const Player* player) const;
    void PutInHand(SceneObject* bone);
    void Spin(const Vector3& axis, float speed);
    void BeginFlight();
    void AdvanceClock(float engineTime, float deltaTime);
    void UpdateStateEffect();
    void Turn(float deltaTime);
    // Advances a free ball by one frame, and returns its position.
    Vector3 Fly(float deltaTime);
    void FlyPass(float frameTime);
    void StepPass(float deltaTime);
    void DropPass(float deltaTime);
    void AdvanceFlight(float deltaTime);
    Vector3 PlaceAt(float time);
    void UpdateClaim(float deltaTime);
    Vector3 ClaimingHandPosition() const;
    Vector3 BendToHand(const Vector3& there, float deltaTime);
    void MoveHandsToBall(float deltaTime);

    UBasketball& _ball;
    MatchView& _matchView;
    Ref<SceneObject> m_object;
    Ref<Renderer> m_renderer;
    Subscription m_onGoal;
    bool m_isVisible = true;
    SmoothedPosition m_smoothedPosition;

    float _time = 0;             // seconds since the shot, pass or free flight began
    ShotFlight m_shootSolution;  // the displayed shot; also kept while the ball falls after it
    LoseBallSimulator m_simulator;

    std::optional<BallClaim> m_claim;
    float m_bend = 0;  // how far the flight is bent towards the hand in m_claim, from 0 to 1
    struct Hands {
        const PlayerState* state = nullptr;  // state of the player whose hands these are, or nullptr
        bool isOneHanded = false;
        float share = 0;  // 0: the hands follow the player's clips; 1: they are at the ball
        Vector3 ball;
    };
    Hands m_hands;  // the hands that reach for the ball, or have caught it

    Vector3 m_passPlace;
    std::optional<Vector3> m_passTarget;
    float _vertVel = 0;  // vertical speed of a pass
    float _gravity = 0;
    float _angleSpeed = 0;
    Vector3 _rotateAxis;

    std::optional<BallStateEffect> _stateEffect;
    std::shared_ptr<Material> m_matOrig;
    std::optional<SparkEffect> m_sparkEffect;
};

}  // namespace hc
