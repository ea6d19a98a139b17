// Flies the match's camera along a path that an author has laid: in overtime, and past the teams at the end. Whoever
// switches it on switches the follow camera off, and back on afterwards.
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
    Ref<SceneObject> lookAt;  // none: along the path
    float lookTime = 0.5f;
    Ease easeType = Ease::Linear;
    TweenStyle loopType = TweenStyle::Once;
    std::string onComplete = "OnComplete";  // which of the three functions below is called at the end

    void Move();
    void Stop();

    void AddListeners(Listener* listener);  // once, however often it is added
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
