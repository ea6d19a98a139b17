// Flies the match's camera along a path: before overtime begins, and past the teams at the end of the match. Code that
// enables this component must disable the follow camera, and enable it again afterwards.
#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "stage/objects/Component.h"
#include "stage/play/Tween.h"

namespace hc {

class Path;

class UCamCtrl_FollowPath : public Component {
public:
    enum class PathType { eWinPath, eLosePath };
    class Listener : public hc::Listener {
    public:
        virtual void OnComplete(PathType type) = 0;
    };

    Ref<Path> _path;
    float time = 10;  // seconds
    float delay = 0;
    Ref<SceneObject> lookAt;  // nullptr: look along the path
    float lookTime = 0.5f;
    Ease easeType = Ease::Linear;
    TweenStyle loopType = TweenStyle::Once;
    std::string onComplete = "OnComplete";  // name of the function that is called at the end of the path

    void Move();
    void Stop();

    void AddListeners(Listener* listener);  // adding a listener again has no effect
    void RemoveAllListeners();
    void NotifyAllListeners(PathType type);

    void OnComplete();
    void OnWinCamMoveComplete();
    void OnLoseCamMoveComplete();

protected:
    void OnDisabled() override;

private:
    struct Known {
        Listener* listener;
        std::weak_ptr<const void> life;
    };

    std::vector<Known> listeners;
    Subscription m_onArrival;
};

}  // namespace hc
