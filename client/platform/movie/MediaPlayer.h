// A video in a screen of the hall. It stands beside a VideoPlayer, repeats, and shows its child "PlayBtn" while it waits.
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
