// Owns the current match. It creates the match from its match data, plays the turns that are due in each frame and then
// updates the presenter, and ends the match with Reset(). It also owns the UIManager, and pauses offline matches.
//
// Only this class sets the speed at which everything on the screen moves. It is the product of three factors:
//
//     timeScale (drills, close-ups; 0 while paused)  x  the pace at which turns are caught up  x  slow motion
//
// The turns follow real time, and only stop if timeScale is 0. To slow down an offline match, also call
// VirtualGameServer::set_timeScale().
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "base/Clock.h"
#include "base/Event.h"
#include "base/Singleton.h"
#include "client/common/ClientStatus.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class LeagueType : int32_t;
enum class MatchType : int32_t;
struct MatchDetailData;
struct MatchDiffDetailData;
}  // namespace zarn::proto::msg

namespace hc {

class GameMatch;
class IMatchPresenter;
class ISyncReports;
class OfflineMatchData;
class UIManager;

class Client : public CurrentOne<Client> {
public:
    using State = ClientState;

    // Starts with a HeadlessPresenter.
    Client();
    ~Client();

    IMatchPresenter& presenter() const { return *m_presenter; }
    // Throws Error while there is a match.
    void set_presenter(std::unique_ptr<IMatchPresenter> presenter);
    UIManager* mUIManager() const { return m_uiManager.get(); }

    State curClientState() const;
    void set_curClientState(State state);

    // ---- frames
    void Update();
    void LateUpdate();
    void OnLevelWasLoaded(int level);
    void Exit() { set_curClientState(State::exit); }

    // ---- starting an offline match
    void CreateLocalGame(msg::MatchType matchType, msg::LeagueType leagueType,
                         const std::vector<uint32_t>& mySelectRoles);
    void CreatePractiseGame(msg::MatchType matchType, msg::LeagueType leagueType, uint32_t practiseID,
                            uint32_t proficiency);
    OfflineMatchData& offline() const { return *m_offline; }

    // ---- the match
    GameMatch* mCurMatch() const { return m_match.get(); }
    // Returns false if there already is a match, or if none can be created from this data.
    bool CreateNewMatch(const msg::MatchDetailData& matchData, const msg::MatchDiffDetailData* diffData = nullptr);
    // Call this when the presenter has loaded everything. Sets the state to `gaming`, and asks the match's server to
    // begin. A replay begins immediately.
    void OnMatchLoaded();
    // Ends the match immediately, even while it loads, and removes all forms and their listeners from the UIManager.
    void Reset();

    // ---- time
    bool pause() const { return m_pause; }
    void set_pause(bool pause);
    void set_slowMotion(float rate) { m_slowMotion = rate; }  // 1 is normal speed
    float timeScale = 1;                                      // 0 stops the match, as a pause does

    // Pauses of the current match, in milliseconds: when each began, counted from the match's creation, and how long
    // each lasted.
    std::vector<int32_t> mPauseTimestampList;
    std::vector<int32_t> mPauseTimeIntervalList;
    int32_t mPauseTimes() const { return static_cast<int32_t>(mPauseTimestampList.size()); }

    bool bStartGuide = false;  // whether the tutorial may run
    // Raised at the end of the next Reset(), which then removes all handlers.
    Event<> OnRestComplete;
    // Raised when a scene with a court has been loaded. The argument is the scene's index.
    Event<int> onMatchSceneLoaded;

private:
    bool isTimeStopped() const { return m_pause || timeScale == 0; }
    bool MakeMatch(const msg::MatchDetailData& matchData, const msg::MatchDiffDetailData* diffData);
    void PlayMatch(float realSeconds, float seconds);
    void PlayTurns(float realSeconds);
    void ApplyTimeScale() const;
    void NotePause(bool pause);
    void ReleaseControls() const;
    void EndMatch();
    void FreeEndedMatches();

    std::unique_ptr<UIManager> m_uiManager;
    std::unique_ptr<OfflineMatchData> m_offline;
    std::unique_ptr<GameMatch> m_match;
    // Matches that have ended since the last Update(), and those that ended before it. Views may use a match until the
    // end of its last frame, so Update() destroys only the older ones.
    std::vector<std::unique_ptr<GameMatch>> m_endedMatches, m_oldMatches;
    std::unique_ptr<ISyncReports> m_syncReports;
    std::unique_ptr<IMatchPresenter> m_presenter;

    bool m_pause = false;
    float m_slowMotion = 1;
    Clock::Duration m_matchStartTime{};
    std::optional<Clock::Duration> m_lastPauseTime;
};

}  // namespace hc
