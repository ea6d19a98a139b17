// Plays a list of tracks on the music channel, one fading into the next, in order or by chance; one that follows itself
// just goes on. It does so for as long as it is the audio manager's `m_bgmPlayer`.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/EnumNames.h"

namespace hc {

struct AudioClip;

enum class PlaySequence { eNormal, eRandom };
HC_ENUM_NAMES(PlaySequence, eNormal, eRandom)

class BGMPlayer {
public:
    using PlaySequence = hc::PlaySequence;
    struct Track {
        std::string name;  // below "Audio/"
        float interval = 1;
        float time = 0;  // seconds played
        float length = 0;

        bool IsFinished() const { return time > length; }
    };

    explicit BGMPlayer(PlaySequence type = PlaySequence::eNormal) : m_type(type) {}

    std::vector<Track> m_tracks;
    bool m_playing = false;
    float volume = 1;  // to which each track fades in

    void Play(PlaySequence type);
    void Update(float realSeconds);
    // At once, without a fade.
    void Stop();

private:
    void _PlayTrack(int index);
    bool TryToStart(size_t index);
    void ChooseNext();
    int RandomTrack() const;

    PlaySequence m_type;
    int m_curTrackIdx = -1;
    std::shared_ptr<const AudioClip> m_clip;  // of the current track, once it has begun
    int m_next = -1;                          // chosen only when its turn is near
    std::shared_ptr<const void> m_nextClip;   // which is decoded meanwhile
    std::vector<bool> m_notClipsIdx;          // for each track: it may still be loaded
};

}  // namespace hc
