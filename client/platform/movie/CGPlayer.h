// Plays the movie at the game's start. The first line of "movies/gameMovie.txt" controls it. The line has four cells,
// separated by tabs:
//     1. the movie's file
//     2. when the movie is played: 1 means once on each device, 2 never, and 3 or any other number always
//     3. the seconds until the player can skip the movie; a negative number means that he can't skip it
//     4. replaces the third cell if the second cell is 3 and the movie was shown on this device before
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
    static constexpr const char* kSeenKey = "PLAY_START_CG";  // in the device's preferences: 1 if the movie was shown

    bool _playCG = true;
    std::function<void()> onCGOver;  // called when the movie has ended, was skipped, or has failed

    // True from a few frames after the start. PlayCGEnabled() and hasMovie() are only valid then.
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
    float _CGPassTime = 0;  // seconds left until the player can skip the movie
    bool _playingCG = false;
    bool m_hasReadSettings = false;
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
