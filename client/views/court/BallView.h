// One ball as it is seen. The engine moves its ball once a turn; this one moves in every frame, on a clock of its own:
// it rides a bone of whoever holds it, replays a shot from where the hand really is, flies a pass towards the same
// target, and falls by the same simulation. From one of these to the next it goes without a leap, whatever the engine
// does: see SmoothedPosition. Whoever will have it, or block it, gets it into his hand, and his hand to it: see
// BallClaim.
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
    // One that nobody holds is out of sight in the shows between play, too.
    void SetVisible(bool isVisible);
    bool isVisible() const { return m_isVisible; }
    // A cut: it is at once where it belongs.
    void Cut() { m_seen.Cut(); }
    // An effect that follows the ball from when it comes into that state. It replaces one that is waiting.
    void SetEffect(BallState targetState, const std::string& path);
    void SetShadow(bool isShown) {}  // it has the court's, always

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
        Ref<SceneObject> goEffect;  // from when the state is reached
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
    // Where the engine's ball is by now, between two turns.
    Vector3 Fly(float deltaTime);
    void FlyPass(float frameTime);
    void StepPass(float deltaTime);
    void DropPass(float deltaTime);
    void AdvanceFlight(float deltaTime);
    Vector3 PlaceAt(float time);
    void FollowClaim(float deltaTime);
    Vector3 HandOfClaim() const;
    Vector3 BendToHand(const Vector3& there, float deltaTime);
    void LeadHands(float deltaTime);

    UBasketball& _ball;
    MatchView& _matchView;
    Ref<SceneObject> m_object;
    Ref<Renderer> m_renderer;
    Subscription m_onGoal;
    bool m_isVisible = true;
    SmoothedPosition m_seen;

    float _time = 0;             // seconds since the shot, pass or free flight began
    ShotFlight m_shootSolution;  // until the fall after it ends
    LoseBallSimulator m_simulator;

    std::optional<BallClaim> m_claim;
    float m_shareOfWay = 0;  // to the hand that will have it
    struct Hands {
        const PlayerState* state = nullptr;  // his; none: nobody's
        bool isOneHanded = false;
        float share = 0;  // of the way from what his clips do to the ball
        Vector3 ball;
    };
    Hands m_hands;  // that reach for it, or hold it since

    Vector3 m_passPlace;
    std::optional<Vector3> m_passTarget;
    float _vertVel = 0;  // of a pass
    float _gravity = 0;
    float _angleSpeed = 0;
    Vector3 _rotateAxis;

    std::optional<BallStateEffect> _stateEffect;
    std::shared_ptr<Material> m_matOrig;
    std::optional<SparkEffect> m_sparkEffect;
};

}  // namespace hc
