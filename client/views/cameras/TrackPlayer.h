// Two ways to play the template of a show (ShowMarkers.h). TrackPlayer plays its tracks one after the other, each with
// a flight of the match's camera and poses. TrackPlayer2 only poses the players for as long as the show lasts: such a
// show brings a camera of its own. Neither switches the follow camera on again.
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
    // All tracks, or only one. Without any such track it is over at once.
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
    // Poses go by their order: the scorer, his two mates, his defender, and that one's mates. Whoever has no part in
    // this kind of show is hidden; whoever has one that the template lacks is left as he is.
    void PlayGoalShow(PlayerView* shooter, GoalTrackType type, const std::vector<Player*>& teamMates,
                      const std::vector<Player*>& defenderTeamMates);
    void Update(float deltaTime);
    void Stop();
    bool m_play() const { return m_isPlaying; }

    // In every update from the show's end until somebody stops it.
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
