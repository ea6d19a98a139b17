// Plays a list of tracks on the music channel, in order or at random. Each track fades into the next; if the same track
// follows, it just continues. Only the BGMPlayer in the AudioManager's `m_bgmPlayer` is updated, so any other one never
// reaches its next track.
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
        std::string name;    // path relative to "Audio/"
        float interval = 1;  // has no effect
        float time = 0;      // seconds played
        float length = 0;

        bool IsFinished() const { return time > length; }
    };

    explicit BGMPlayer(PlaySequence type = PlaySequence::eNormal) : m_type(type) {}

    std::vector<Track> m_tracks;
    bool m_playing = false;
    float volume = 1;  // the volume that each track fades in to

    void Play(PlaySequence type);
    void Update(float realSeconds);
    // Stops the music immediately, without a fade.
    void Stop();

private:
    void _PlayTrack(int index);
    bool TryToStart(size_t index);
    void ChooseNext();
    int RandomTrack() const;

    PlaySequence m_type;
    int m_curTrackIdx = -1;
    std::shared_ptr<const AudioClip> m_clip;  // the current track's clip; nullptr until it has started
    int m_next = -1;                          // index of the next track; -1 until the current one is about to end
    std::shared_ptr<const void> m_nextClip;   // keeps the next track in memory while it is decoded
    std::vector<bool> m_notClipsIdx;          // despite its name, false for each track whose clip is missing
};

}  // namespace hc
