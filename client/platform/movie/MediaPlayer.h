// A video in a screen of the hall. It needs a VideoPlayer on the same object. The video repeats. While it is paused,
// the child "PlayBtn" is shown.
#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class VideoPlayer;

class MediaPlayer : public Component {
public:
    bool autoPlay = false;

    void Load(const std::string& name);
    void Play();
    void Pause();

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void Listen();

    Ref<VideoPlayer> _playerCtrl;
    Ref<SceneObject> _btnPlay;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
