// Plays the sounds for the events of a match. For each event, it picks random clips from the table, waits for their
// delays, and plays them on a channel of the AudioManager. Clips that every match needs are loaded behind the loading
// screen, and kept.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/ui/audio/MatchSoundEvent.h"

namespace hc {

struct AudioClip;

class MatchSoundPlayer : public Singleton<MatchSoundPlayer> {
public:
    using ClipPtr = std::shared_ptr<const AudioClip>;

    // Queues the clips for an event. Update() starts them after their delays. With `bBGSound`, they play on the music
    // channel.
    void PlaySound(int32_t evt, bool bBGSound = false, bool loop = false);
    void PlaySound(MatchSoundEvent evt, bool bBGSound = false, bool loop = false) {
        PlaySound(static_cast<int32_t>(evt), bBGSound, loop);
    }
    void Update(float deltaTime);
    // Raised for each event, even if it has no clips. Not raised while AudioManager::mute() is
    // true, or while the client catches up.
    Event<int32_t> onEvent;

    // --- preloaded clips, by their paths relative to "Audio/"
    Routine LoadSound();
    void UnLoadSound();
    bool TryGetClip(const std::string& vPath, ClipPtr& ac) const;
    // Stores the clip for a path. Does nothing if the path already has an entry, even a nullptr.
    void ManageSoundClip(const std::string& vPath, ClipPtr ac);

private:
    struct Pending {
        std::string soundId;
        uint32_t channel;
        bool loop;
        float lag;
        float waited = 0;
    };

    void Play(const Pending& sound) const;
    void Preload(const std::string& path);

    std::vector<Pending> m_soundsToPlay;
    OrderedMap<std::string, ClipPtr> m_soundsClips;
};

}  // namespace hc
