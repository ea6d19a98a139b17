/*
 * Hands the picture from the follow camera to the path camera and back. The constructor chooses
 * path and target by the result, registers itself as a listener and starts the flight. On arrival,
 * the path camera calls OnComplete, which swaps the cameras again.
 */
#include "client/views/cameras/MatchResultCameraControl.h"

#include "client/views/MatchView.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/court/SceneView.h"
#include "stage/effects/Path.h"
#include "stage/objects/SceneObject.h"

namespace hc {

MatchResultCameraControl::MatchResultCameraControl(MatchView& matchView, const SceneEnding& ending, bool win)
    : m_matchView(matchView) {
    UCamCtrl_FollowPath* const camera = matchView.m_camFollowPath.get();
    const Ref<Path>& path = win ? ending.winPath : ending.losePath;
    if (!camera) Debug::LogError("m_camFollowPath == null.");
    // Without nodes, Move would start no flight and OnComplete would never be called, so this
    // counts as finished and the follow camera stays on.
    m_isFinished = !camera || !path || path->nodes.empty();
    if (m_isFinished) return;

    camera->AddListeners(this);
    matchView.m_cam->set_enabled(false);
    camera->set_enabled(true);
    camera->_path = path;
    camera->lookAt = win ? ending.winLookAt : ending.loseLookAt;
    camera->time = ending.time;
    camera->onComplete = win ? "OnWinCamMoveComplete" : "OnLoseCamMoveComplete";
    camera->Move();
}

void MatchResultCameraControl::OnComplete(UCamCtrl_FollowPath::PathType type) {
    m_isFinished = true;
    if (m_matchView.m_camFollowPath) m_matchView.m_camFollowPath->set_enabled(false);
    if (m_matchView.m_cam) m_matchView.m_cam->set_enabled(true);
}

}  // namespace hc
