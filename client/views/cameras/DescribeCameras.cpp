/*
 * Ties the cameras' class names to the fields and functions that reflection may reach, and
 * converts a list of zoom steps to and from text. DescribeCameras makes one DescribeComponent call
 * per component: HC_MEMBERS passes fields, HC_FUNCTIONS passes functions that other code calls by
 * name. The TypeText specialisation stands first, because C++ requires it to be declared before a
 * use that would instantiate the general template.
 */
#include "client/views/cameras/DescribeCameras.h"

#include "client/views/cameras/ShowMarkers.h"
#include "client/views/cameras/UCamCtrl_FollowPath.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamCtrl_SkillAction.h"
#include "client/views/cameras/UCamShakeMgr2.h"
#include "client/views/cameras/UCamSlowMotion.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "stage/objects/Describe.h"
#include "stage/render/Camera.h"

namespace hc {

template <>
struct TypeText<std::vector<ZoomParam>> {
    // Writes the steps in one line, separated by " | ". The first step gets no separator because
    // `text` is still empty then. Write and Read both go by the declaration order of ZoomParam's
    // fields, so reordering those changes the meaning of existing text.
    static std::string Write(const std::vector<ZoomParam>& zooms) {
        std::string text;
        for (const auto& [speed, distance, angle, delay, stay] : zooms) {
            FormatTo(text, "{0}{1} {2} {3} {4} {5}", text.empty() ? "" : " | ", speed, distance, angle, delay, stay);
        }
        return text;
    }
    static std::vector<ZoomParam> Read(std::string_view text) {
        std::vector<ZoomParam> zooms;
        // Blank text means no steps, which matches what Write returns for an empty list.
        if (Trim(text).empty()) return zooms;
        for (const std::string_view zoom : Split(text, '|')) {
            float n[5];
            ReadFloats(Trim(zoom), n, std::size(n));
            zooms.push_back({n[0], n[1], n[2], n[3], n[4]});
        }
        return zooms;
    }
};

void DescribeCameras() {
    DescribeComponent<UCamCtrl_MatchNew>("UCamCtrl_MatchNew")
        .HC_MEMBERS(UCamCtrl_MatchNew, m_RadiusThresholdMinV, m_RadiusThresholdMaxV, m_MinLookAngleV, m_MaxLookAngleV,
                    m_MinDistToTarget, m_MaxDistToTarget, m_CamHeightThreshold, m_HalfSizeBound)
        .HC_MEMBERS(UCamCtrl_MatchNew, m_MinBallEffectHeight, m_MaxBallEffectHeight, m_heightAdjust, m_moveSpeed,
                    m_switchRoleSpeed, m_CloseUpRestoreSpeed, m_UseSwitchSpeed);
    // `UCamCtrl_FollowPath::onComplete` holds one of these function names as a string. The
    // compiler doesn't check that string, so rename both together.
    DescribeComponent<UCamCtrl_FollowPath>("UCamCtrl_FollowPath")
        .HC_MEMBERS(UCamCtrl_FollowPath, time, delay, lookTime, easeType, loopType)
        .HC_FUNCTIONS(UCamCtrl_FollowPath, OnComplete, OnWinCamMoveComplete, OnLoseCamMoveComplete);
    DescribeComponent<UCamCtrl_SkillAction>("UCamCtrl_SkillAction")
        .HC_FUNCTIONS(UCamCtrl_SkillAction, PlaySpeed, OnFinish);
    DescribeComponent<UCamZoomMgr>("UCamZoomMgr").HC_MEMBERS(UCamZoomMgr, m_zoomParam);
    DescribeComponent<UCamShakeMgr2>("UCamShakeMgr2")
        .HC_MEMBERS(UCamShakeMgr2, camTransform, direction, amplitude, frequency, attenuationMode, attenuationFactor,
                    threshold);
    DescribeComponent<UCamSlowMotionMgr>("UCamSlowMotionMgr");
    DescribeComponent<UCamSlowMotion>("UCamSlowMotion")
        .HC_MEMBERS(UCamSlowMotion, fDurationSec, fSlowRate, bSmoothFade);

    DescribeComponent<UResultPose>("UResultPose").HC_MEMBERS(UResultPose, side, idx, pose, next, withBall);
    DescribeComponent<UTrack>("UTrack").HC_MEMBERS(UTrack, time, ScreenShotCam);
    DescribeComponent<UPathTime>("UPathTime").HC_MEMBERS(UPathTime, time);
}

}  // namespace hc
