// The movie at the game's start. One line in "movies/gameMovie.txt" decides about it, with tabs between its four cells:
// the file; the rule (1 once on each device, 2 never, else always); the seconds until it can be skipped; and under rule 3
// those for a player who has seen it before.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class VideoPlayer;

class CGPlayer : public Component {
public:
    static constexpr const char* kSeenKey = "PLAY_START_CG";  // 1 in the device's preferences

    bool _playCG = true;
    std::function<void()> onCGOver;  // watched, skipped or failed

    // A few frames after its start; only then do the next two tell the truth.
    bool hasReadSettings() const { return m_hasReadSettings; }
    bool PlayCGEnabled() const { return _playCG; }
    bool hasMovie() const { return !_CGName.empty(); }

    void PlayCG();
    void OnCGOver();

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    enum Rule : uint32_t { kOnce = 1, kNever, kShorterWaitOnceSeen };

    void Listen();
    Routine ReadSettings();
    void TakeSettings(std::string_view line);

    Ref<VideoPlayer> _CGPlayerCtrl;
    Ref<SceneObject> _btnPassCG;
    uint32_t _CGState = 0;
    std::string _CGName;
    std::string _CGFilePath;
    float _CGPassTime = 0;  // until it can be skipped; below 0 that is over, or never comes
    bool _playingCG = false;
    bool m_hasReadSettings = false;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
