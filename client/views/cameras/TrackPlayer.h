// Two classes that play a show, such as a goal celebration. An XML template describes the show, with the components in
// ShowMarkers.h. TrackPlayer plays the show's tracks one after the other: in each one the match's camera flies along a
// path, and players pose. TrackPlayer2 only poses the players, for shows that have their own camera. Both classes
// disable the follow camera, and MatchView enables it again after the show.
#pragma once

#include <functional>
#include <vector>

#include "stage/objects/Ref.h"

namespace hc {

class MatchView;
class Path;
class Player;
class PlayerView;
class SceneObject;
class UResultPose;
enum class GoalTrackType : int32_t;

struct Track {
    std::vector<Ref<UResultPose>> poses;
    Ref<SceneObject> lookAt;
    Ref<Path> trackPath;
    float time = 0;
};

class TrackPlayer {
public:
    explicit TrackPlayer(MatchView& matchView) : _matchView(matchView) {}

    void LoadTrack(const SceneObject* show);
    // Play all tracks, or only the track with this index. If that doesn't exist, the show ends immediately.
    void Play() { Begin(0, false); }
    void Play(int index) { Begin(static_cast<size_t>(index), true); }
    void Update(float deltaTime);
    bool m_play() const { return m_isPlaying; }

private:
    void Begin(size_t index, bool isOnlyOne);
    void StartTrack(size_t index);

    MatchView& _matchView;
    std::vector<Track> m_tracks;
    size_t m_curTrackIdx = 0;
    float m_curTime = 0;
    bool m_isPlaying = false;
    bool m_bSpecifiedIdx = false;
};

class TrackPlayer2 {
public:
    explicit TrackPlayer2(MatchView& matchView) : _matchView(matchView) {}

    void LoadTrack(const SceneObject* show);
    void Play();
    // Poses the players of a goal show. Its poses belong to the scorer, his two team-mates, his defender, and the
    // defender's team-mates, in this order. Hides players who don't appear in a show of this `type`, and team-mates
    // whose pose names no clip. If the show has too few poses, the last players are neither posed nor hidden.
    void PlayGoalShow(PlayerView* shooter, GoalTrackType type, const std::vector<Player*>& teamMates,
                      const std::vector<Player*>& defenderTeamMates);
    void Update(float deltaTime);
    void Stop();
    bool m_play() const { return m_isPlaying; }

    // Called in every update from the end of the show until Stop().
    std::function<void()> onFinish;

private:
    void Begin();
    bool Pose(const Player* player, size_t index);
    void PoseOrHide(const std::vector<Player*>& players, size_t firstIndex);
    void Hide(const Player& player);

    MatchView& _matchView;
    std::vector<Ref<UResultPose>> poses;
    float m_time = 0;
    float m_curTime = 0;
    bool m_isPlaying = false;
};

}  // namespace hc
