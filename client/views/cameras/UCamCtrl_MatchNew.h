// The camera of play. It looks at the basket's end from behind and above its target, steeper and from further away the
// deeper the target stands in the court, and rises with a high ball. It follows softly, after all views have moved,
// and gives way while a zoom runs. Its template holds the numbers.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Camera;
class GameMatch;
class Player;
class UCamShakeMgr2;
class UCamZoomMgr;

class UCamCtrl_MatchNew : public Component {
public:
    Ref<SceneObject> m_trLook;
    GameMatch* m_curMatch = nullptr;  // the client's; its view takes it away when it ends

    // ---- the framing, from where the target's z is the first of each pair to where it is the second
    float m_RadiusThresholdMinV = 1;
    float m_RadiusThresholdMaxV = 6;
    float m_MinLookAngleV = 25;  // degrees down
    float m_MaxLookAngleV = 40;
    float m_MinDistToTarget = 5;
    float m_MaxDistToTarget = 10;
    float m_CamHeightThreshold = 1;          // added to its height
    Vector3 m_HalfSizeBound = Vector3::one;  // it stays so far inside the court

    // ---- a free ball lifts it: by nothing at the first height, by m_heightAdjust at the second
    float m_MinBallEffectHeight = 3.7f;
    float m_MaxBallEffectHeight = 4.5f;
    float m_heightAdjust = 4;

    // ---- seconds that it takes to catch up, along each axis
    Vector3 m_moveSpeed = {0.4f, 0.4f, 0.4f};
    Vector3 m_switchRoleSpeed = {0.5f, 0.5f, 0.5f};
    Vector3 m_CloseUpRestoreSpeed = {0.5f, 0.5f, 0.5f};
    bool m_UseSwitchSpeed = false;

    bool m_Staying = true;               // it has arrived
    bool m_PositionImmediately = false;  // somebody else places it
    Ref<UCamZoomMgr> m_Zoom;

    // Whom a close-up is about: who dunks, until his ball is lost, and who has scored, until play goes on. All marks but
    // his own plate would stand in the picture, and give way.
    const Player* star() const;
    void set_star(const Player* star) { m_star = star; }

    Camera* camera() const;
    void Positioning(bool instantly);
    void Shake();
    void OnPause();

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    bool HasStarLostBall() const;
    float BallLift() const;
    void _UpdateViewBound(Vector3& goal) const;
    void Turn(float pitch, float smoothTime, float deltaTime);

    Ref<UCamShakeMgr2> m_shake;
    const Player* m_star = nullptr;
    Vector3 m_curSwitchSpeed;
    Vector3 m_curSpeed;
    float m_fCurRotateSpeedX = 0;
};

}  // namespace hc
