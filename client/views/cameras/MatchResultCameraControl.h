// Flies the camera past the winners or the losers at the end of a match. The flight begins in the constructor; after it
// the follow camera is enabled again.
#pragma once

#include "client/views/cameras/UCamCtrl_FollowPath.h"

namespace hc {

class MatchView;
struct SceneEnding;

class MatchResultCameraControl : public UCamCtrl_FollowPath::Listener {
public:
    MatchResultCameraControl(MatchView& matchView, const SceneEnding& ending, bool win);

    // True after the flight, and also if there was no camera or no path.
    bool m_finished() const { return m_isFinished; }
    void OnComplete(UCamCtrl_FollowPath::PathType type) override;

private:
    MatchView& m_matchView;
    bool m_isFinished = false;
};

}  // namespace hc
