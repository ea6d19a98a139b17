/*
 * Keeps its own clock for the current track and moves on when that clock passes the clip's length.
 * Play() starts a track, then Update() advances the clock, lets ChooseNext() read the next track
 * ahead, and hands it to _PlayTrack(). The index, length and clock are settled in TryToStart(), so
 * a missing clip can move playback to another track.
 */
#include "client/ui/audio/BGMPlayer.h"

#include <utility>

#include "base/Debug.h"
#include "client/common/CosmeticRandom.h"
#include "client/resources/ResourceTag.h"
#include "client/ui/audio/AudioManager.h"
#include "stage/sound/AudioClip.h"

namespace hc {

namespace {

// How long a slow phone takes to decode a track.
constexpr float kSecondsToDecode = 5;

}  // namespace

void BGMPlayer::Play(PlaySequence type) {
    if (m_tracks.empty()) return;
    m_playing = true;
    m_type = type;
    // Stop() keeps the index, so a later Play() takes up the same track again, even with eRandom.
    if (m_curTrackIdx < 0) m_curTrackIdx = type == PlaySequence::eRandom ? RandomTrack() : 0;
    m_notClipsIdx.assign(m_tracks.size(), true);
    _PlayTrack(m_curTrackIdx);
}

void BGMPlayer::Update(float realSeconds) {
    const int count = static_cast<int>(m_tracks.size());
    if (!m_playing || m_curTrackIdx < 0 || m_curTrackIdx >= count) return;
    Track& track = m_tracks[static_cast<size_t>(m_curTrackIdx)];
    track.time += realSeconds;
    if (m_next < 0 && track.time > track.length - kSecondsToDecode) ChooseNext();
    if (!track.IsFinished()) return;
    // `m_next` is set by now: a time past `length` is also past `length - kSecondsToDecode`, so
    // ChooseNext() has run, at the latest in this call.
    const int next = std::exchange(m_next, -1);
    // Holds the clip read ahead until this method returns, so that it isn't released before
    // _PlayTrack() has fetched it.
    const auto held = std::exchange(m_nextClip, nullptr);
    // With a length of 60 and a time of 60.02, the clock goes on at 0.02.
    if (next == m_curTrackIdx && AudioManager::Instance().IsMusic(m_clip)) {
        track.time -= track.length;  // the clip loops by itself, so it just continues
    } else {
        _PlayTrack(next);
    }
}

void BGMPlayer::ChooseNext() {
    const int count = static_cast<int>(m_tracks.size());
    m_next = m_type == PlaySequence::eRandom ? RandomTrack() : (m_curTrackIdx + 1) % count;
    m_nextClip = AudioManager::Instance().ReadAhead(m_tracks[static_cast<size_t>(m_next)].name);
}

void BGMPlayer::Stop() {
    m_playing = false;
    AudioManager::Instance().StopMusic();
}

// Plays the track at `index`. If its clip is missing, plays the first track that has a clip.
void BGMPlayer::_PlayTrack(int index) {
    m_curTrackIdx = index;
    m_clip = nullptr;
    // Tracks added since Play() count as having a clip until TryToStart() finds otherwise; earlier
    // marks stay.
    m_notClipsIdx.resize(m_tracks.size(), true);
    if (AudioManager::Instance().mute() || TryToStart(static_cast<size_t>(index))) return;
    for (size_t other = 0; other < m_tracks.size(); ++other) {
        if (TryToStart(other)) return;
    }
}

bool BGMPlayer::TryToStart(size_t index) {
    if (index >= m_tracks.size() || !m_notClipsIdx[index]) return false;
    Track& track = m_tracks[index];
    m_clip = AudioManager::Instance().GetClip(track.name, ResourceTag::etSoundBg);
    if (!m_clip) {
        Debug::LogErrorFormat("找不到对应的音乐{0}", track.name);
        m_notClipsIdx[index] = false;
        return false;
    }
    m_curTrackIdx = static_cast<int>(index);
    track.length = m_clip->length();
    track.time = 0;
    AudioManager::Instance().PlayBGM(m_clip);
    return true;
}

int BGMPlayer::RandomTrack() const {
    // ChooseNext() uses the result as an index without a check, so Range() must leave out its
    // upper bound.
    return CosmeticRandom::Instance().Range(0, static_cast<int>(m_tracks.size()));
}

}  // namespace hc
