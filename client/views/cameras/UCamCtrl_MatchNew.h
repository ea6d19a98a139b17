// The follow camera, which shows play. It always looks along z, from behind and above its target, and never turns
// sideways. The stick (InputReader), close-ups, PlayerView::WayToFace and BeginPos.xml rely on this. When the target
// comes closer to the basket's end of the court, the camera looks down more steeply, from further away. For a high
// ball, the camera rises. The camera moves smoothly, is updated after all views of the match, and pauses during a
// close-up. Its settings are in the XML template "Prefab/Camera/MatchCamera".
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
    GameMatch* m_curMatch = nullptr;  // the client's match; MatchView clears it at the match's end

    // ---- framing. While the target's z increases from m_RadiusThresholdMinV to m_RadiusThresholdMaxV, the camera's
    // angle and distance increase from their minimum to their maximum.
    float m_RadiusThresholdMinV = 1;
    float m_RadiusThresholdMaxV = 6;
    float m_MinLookAngleV = 25;  // degrees below the horizon
    float m_MaxLookAngleV = 40;
    float m_MinDistToTarget = 5;
    float m_MaxDistToTarget = 10;
    float m_CamHeightThreshold = 1;          // added to the camera's height
    Vector3 m_HalfSizeBound = Vector3::one;  // distance that the camera keeps from the court's edges

    // ---- height added for a high free ball: 0 at the first ball height, m_heightAdjust at the second
    float m_MinBallEffectHeight = 3.7f;
    float m_MaxBallEffectHeight = 4.5f;
    float m_heightAdjust = 4;

    // ---- smoothing times in seconds, along each axis
    Vector3 m_moveSpeed = {0.4f, 0.4f, 0.4f};
    Vector3 m_switchRoleSpeed = {0.5f, 0.5f, 0.5f};
    Vector3 m_CloseUpRestoreSpeed = {0.5f, 0.5f, 0.5f};  // replaces m_moveSpeed from the phase ePlayerCloseUp on
    bool m_UseSwitchSpeed = false;                       // whether m_switchRoleSpeed replaces m_moveSpeed

    bool m_Staying = true;               // whether the camera has reached its position
    bool m_PositionImmediately = false;  // from MatchStateBegin until MatchStatePlaying, the camera stands still
    Ref<UCamZoomMgr> m_Zoom;

    // Returns the player whom a close-up shows, or `nullptr`. A close-up shows a player who dunks, until he loses the
    // ball, or a player who has scored, until play continues. Meanwhile all markers are hidden except his name plate.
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
