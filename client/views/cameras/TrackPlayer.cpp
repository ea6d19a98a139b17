/*
 * Turns the child objects of a show into tracks and plays them against a running time. ReadTracks
 * serves both classes. TrackPlayer keeps the tracks apart and steps through them until the index
 * passes the last one. TrackPlayer2 merges their poses into one list, runs a single time and then
 * calls `onFinish`. LoadTrack must come before playing, and it appends, so a second call adds to
 * the first.
 */
#include "client/views/cameras/TrackPlayer.h"

#include <algorithm>

#include "client/views/MatchView.h"
#include "client/views/cameras/ShowMarkers.h"
#include "client/views/cameras/UCamCtrl_FollowPath.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/effects/Path.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// A null `show` gives no tracks, and TrackPlayer then ends as soon as it is played. A track
// without a UTrack keeps the time 0, so it is over at the first update that advances the time.
std::vector<Track> ReadTracks(const SceneObject* show) {
    std::vector<Track> tracks;
    for (const SceneObject* child : show ? show->children() : std::vector<SceneObject*>()) {
        if (child->name.find("Track") == std::string::npos) continue;
        Track& track = tracks.emplace_back();
        for (UResultPose* pose : child->GetComponentsBelow<UResultPose>()) track.poses.emplace_back(pose);
        track.trackPath = child->GetComponentBelow<Path>();
        track.lookAt = child->FindDeep("LookAt");
        if (const auto* const marker = child->GetComponent<UTrack>()) track.time = marker->time;
    }
    return tracks;
}

// Poses the players. Each UResultPose identifies its player by team and index.
void PoseMembers(const MatchView& matchView, const std::vector<Ref<UResultPose>>& poses) {
    // Skips a pose that names no clip, and one whose player or view isn't found, so the other
    // players still get theirs.
    for (const Ref<UResultPose>& pose : poses) {
        if (!pose || pose->pose.empty()) continue;
        const Team* const team = matchView.match()->team(pose->side == 0 ? TeamSide::eHome : TeamSide::eAway);
        const Player* const member = team->GetMember(pose->idx);
        if (PlayerView* const view = member ? matchView.GetPlayerView(member->index) : nullptr) view->PlayPose(*pose);
    }
}

}  // namespace

// ---- TrackPlayer, which moves the match's camera

void TrackPlayer::LoadTrack(const SceneObject* show) {
    std::ranges::move(ReadTracks(show), std::back_inserter(m_tracks));
}

// A negative index from Play(int) becomes a huge size_t. It fails the range check in StartTrack
// and ends the show, just like an index past the last track.
void TrackPlayer::Begin(size_t index, bool isOnlyOne) {
    m_bSpecifiedIdx = isOnlyOne;
    StartTrack(index);
}

void TrackPlayer::StartTrack(size_t index) {
    m_isPlaying = index < m_tracks.size();
    if (!m_isPlaying) return;
    m_curTrackIdx = index;
    m_curTime = 0;

    const Track& track = m_tracks[index];
    if (UCamCtrl_FollowPath* const camera = _matchView.m_camFollowPath.get()) {
        // Move returns early if the new track has no path. The flight of the previous track would
        // then go on if it weren't stopped here.
        camera->Stop();
        _matchView.m_cam->set_enabled(false);
        camera->set_enabled(true);
        camera->_path = track.trackPath;
        camera->lookAt = track.lookAt;
        camera->time = track.time;
        // MatchResultCameraControl sets another name in this same component, so the name is set
        // for each track.
        camera->onComplete = "OnComplete";
        camera->Move();
    }
    PoseMembers(_matchView, track.poses);
}

void TrackPlayer::Update(float deltaTime) {
    if (!m_isPlaying) return;
    m_curTime += deltaTime;
    // With three tracks, index 1 is followed by 2 and then by 3, which equals the size and makes
    // StartTrack end the show. For a single track, the size is passed at once. Time beyond the
    // track's end isn't carried over, because StartTrack resets `m_curTime`.
    if (m_curTime > m_tracks[m_curTrackIdx].time) StartTrack(m_bSpecifiedIdx ? m_tracks.size() : m_curTrackIdx + 1);
}

// ---- TrackPlayer2, for shows with their own camera

void TrackPlayer2::LoadTrack(const SceneObject* show) {
    for (const Track& track : ReadTracks(show)) {
        // Each track overwrites the time, so the last one sets the length of the whole show:
        // tracks of 3 and 5 seconds give 5.
        m_time = track.time;
        poses.insert(poses.end(), track.poses.begin(), track.poses.end());
    }
}

void TrackPlayer2::Begin() {
    m_isPlaying = true;
    m_curTime = 0;
    if (_matchView.m_cam) _matchView.m_cam->set_enabled(false);
}

void TrackPlayer2::Play() {
    Begin();
    PoseMembers(_matchView, poses);
}

void TrackPlayer2::PlayGoalShow(PlayerView* shooter, GoalTrackType type, const std::vector<Player*>& teamMates,
                                const std::vector<Player*>& defenderTeamMates) {
    // These are positions in the sorted list, not values of `idx`. If the poses have the idx
    // values 0, 1 and 3, the last one is at position 2 and goes to the scorer's second team-mate.
    constexpr size_t kMates = 1, kDefender = 3, kHisMates = 4;
    // Begins before the check for a shooter, so that without one the show still runs its time and
    // reaches `onFinish`.
    Begin();
    if (!shooter) return;
    // Empty references must go before the sort, which reads `idx` through each of them. Pose also
    // relies on this. Poses with the same `idx` keep their order from the template.
    std::erase_if(poses, [](const Ref<UResultPose>& pose) { return !pose; });
    std::ranges::stable_sort(poses, {}, [](const Ref<UResultPose>& pose) { return pose->idx; });

    const Player* const scorer = shooter->player();
    if (!Pose(scorer, 0)) Debug::LogErrorFormat("单人进球修配置错误：{0}", "the show has no pose");
    if (type != GoalTrackType::single) PoseOrHide(teamMates, kMates);
    if (type == GoalTrackType::withRival) {
        Pose(scorer->m_defenseTarget, kDefender);
        // Returns here because the loop below would hide the opponents, who take part in this type
        // of show.
        return PoseOrHide(defenderTeamMates, kHisMates);
    }
    for (const Player* other : *_matchView.match()->playerMgr) {
        const bool hasPart = type == GoalTrackType::single ? other == scorer : other->m_team == scorer->m_team;
        if (!hasPart) Hide(*other);
    }
}

bool TrackPlayer2::Pose(const Player* player, size_t index) {
    PlayerView* const view = player ? _matchView.GetPlayerView(player->index) : nullptr;
    if (!view || index >= poses.size() || poses[index]->pose.empty()) return false;
    view->PlayPose(*poses[index]);
    return true;
}

void TrackPlayer2::PoseOrHide(const std::vector<Player*>& players, size_t firstIndex) {
    // With five poses and a firstIndex of 4, only the first player is handled, because 4 + 1 is no
    // longer below 5.
    for (size_t i = 0; i < players.size() && firstIndex + i < poses.size(); ++i) {
        if (players[i] && !Pose(players[i], firstIndex + i)) Hide(*players[i]);
    }
}

void TrackPlayer2::Hide(const Player& player) {
    if (PlayerView* const view = _matchView.GetPlayerView(player.index)) view->Hide();
}

void TrackPlayer2::Update(float deltaTime) {
    if (!m_isPlaying) return;
    m_curTime += deltaTime;
    // Calls a copy of the callback, because the callback may destroy this object.
    if (const auto finish = m_curTime >= m_time ? onFinish : nullptr) finish();
}

// Calls StopPose for each player who has a view, including those whom the show hid or didn't pose.
// It doesn't enable the follow camera.
void TrackPlayer2::Stop() {
    m_isPlaying = false;
    for (const Player* player : *_matchView.match()->playerMgr) {
        if (PlayerView* const view = _matchView.GetPlayerView(player->index)) view->StopPose();
    }
}

}  // namespace hc
