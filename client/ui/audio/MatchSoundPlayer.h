// Answers the sound events of a match: for each it draws clips from the table, waits their delays, and plays them on a
// channel of the audio manager. The clips are loaded behind the loading screen and kept, so that none is read in play.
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

    // Returns at once; the clips play from Update. A background sound takes the music's channel.
    void PlaySound(int32_t evt, bool bBGSound = false, bool loop = false);
    void PlaySound(MatchSoundEvent evt, bool bBGSound = false, bool loop = false) {
        PlaySound(static_cast<int32_t>(evt), bBGSound, loop);
    }
    void Update(float deltaTime);
    // Each event that was asked for while sound is on, whether it has clips or not.
    Event<int32_t> onEvent;

    // --- the clips that are kept, by their paths below "Audio/"
    Routine LoadSound();
    void UnLoadSound();
    bool TryGetClip(const std::string& vPath, ClipPtr& ac) const;
    // The first clip for a path stays, even if it is none.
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
