// Owns the match that is being played, from its match data to the reset that ends it, and runs the match's share of
// every frame: due turns first, then what shows them. It also owns the screens' manager and pauses offline matches.
//
// How fast everything moves on the screen has three writers, and is settled here alone, as their product:
//
//     timeScale (drills, close-ups; 0 while paused)  x  the pace at which turns are caught up  x  slow motion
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

    // Begins with the blank presenter.
    Client();
    ~Client();

    IMatchPresenter& presenter() const { return *m_presenter; }
    // Only while there is no match.
    void set_presenter(std::unique_ptr<IMatchPresenter> presenter);
    UIManager* mUIManager() const { return m_uiManager.get(); }

    State curClientState() const;
    void set_curClientState(State state);

    // ---- frames
    void Update();
    void LateUpdate();
    void OnLevelWasLoaded(int level);
    void Exit() { set_curClientState(State::exit); }

    // ---- starting a match without other persons
    void CreateLocalGame(msg::MatchType matchType, msg::LeagueType leagueType,
                         const std::vector<uint32_t>& mySelectRoles);
    void CreatePractiseGame(msg::MatchType matchType, msg::LeagueType leagueType, uint32_t practiseID,
                            uint32_t proficiency);
    OfflineMatchData& offline() const { return *m_offline; }

    // ---- the match
    GameMatch* mCurMatch() const { return m_match.get(); }
    // False while there is one already, and for data from which no match can be made.
    bool CreateNewMatch(const msg::MatchDetailData& matchData, const msg::MatchDiffDetailData* diffData = nullptr);
    // The presenter has loaded all: the state is `gaming`, and the match begins, or its server is asked to begin it.
    void OnMatchLoaded();
    // Ends the match and closes all forms, at once, also while it loads.
    void Reset();

    // ---- time
    bool pause() const { return m_pause; }
    void set_pause(bool pause);
    void set_slowMotion(float rate) { m_slowMotion = rate; }  // 1 for none
    float timeScale = 1;                                      // 0 holds the match, as a pause does

    // Of the current match, in milliseconds: when each pause began, and how long it lasted.
    std::vector<int32_t> mPauseTimestampList;
    std::vector<int32_t> mPauseTimeIntervalList;
    int32_t mPauseTimes() const { return static_cast<int32_t>(mPauseTimestampList.size()); }

    bool bStartGuide = false;  // the tutorial may run
    // At the end of the next reset; then it forgets its receivers.
    Event<> OnRestComplete;
    // After a scene with a court was loaded.
    Event<int> onMatchSceneLoaded;

private:
    bool isHeld() const { return m_pause || timeScale == 0; }
    bool MakeMatch(const msg::MatchDetailData& matchData, const msg::MatchDiffDetailData* diffData);
    void PlayMatch(float realSeconds, float seconds);
    void ApplyTimeScale() const;
    void NotePause(bool pause);
    void ReleaseControls() const;
    void EndMatch();
    void FreeEndedMatches();

    std::unique_ptr<UIManager> m_uiManager;
    std::unique_ptr<OfflineMatchData> m_offline;
    std::unique_ptr<GameMatch> m_match;
    // Whoever shows them lets go with the frame in which they ended; so they are kept until another has passed.
    std::vector<std::unique_ptr<GameMatch>> m_endedMatches, m_oldMatches;
    std::unique_ptr<ISyncReports> m_syncReports;
    std::unique_ptr<IMatchPresenter> m_presenter;

    bool m_pause = false;
    float m_slowMotion = 1;
    Clock::Duration m_matchStartTime{};
    std::optional<Clock::Duration> m_lastPauseTime;
};

}  // namespace hc
