// Everything in a match follows from its match data and its turns. So a match can be recorded, in a few kilobytes, and
// played again; and a client that lost its game server can build the running match anew: it plays all turns from the
// first at high speed, with the view hidden, and asks for more whenever its queue runs low, until the server has none.
#pragma once

#include <filesystem>

#include "base/Event.h"
#include "base/Routine.h"
#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/core/Frames.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

class GameMatch;
class IReplayHost;
class ISessionHost;
class TurnController;

class MatchReplayer : public Singleton<MatchReplayer> {
public:
    MatchReplayer();
    explicit MatchReplayer(TurnController& turns);

    // Before anything else. Not owned.
    void set_host(ISessionHost& session, IReplayHost& client);

    // ---- recording and replaying
    // Begins a new record with this match, which is bound to the turn controller already.
    void Initialize(const GameMatch& match, bool recordTurns);
    void Close() { replayData.frames.clear(); }
    // In the data folder. Reading throws when there is no such file, or another one.
    void SaveReplayData() const;
    void LoadReplayData(const std::filesystem::path& path);
    void Save() const { SaveReplayData(); }
    void Load();
    // The match data alone; of the current match, if there is one.
    void SaveStartData() const;
    void LoadStartData(const std::filesystem::path& path);
    // A match of its own, kept beside others. What goes wrong only shows in the log.
    void SaveMatchReplayData(const msg::MatchReplayData& record) const;
    // Makes the match of the record and plays it at its usual speed.
    void Replay();

    // ---- catching up
    bool Replaying() const { return m_replaying; }
    void OnReplayBegin();
    // The server has no more turns, or is gone: back to the usual speed, and the view comes back.
    void OnReplayEnd();
    // The match is over: nothing to show.
    void OnReplayOver();
    void RequestFrameInfo();

    msg::MatchReplayData replayData;

private:
    void OnNewFrame(const core::FrameInfo& frame);
    bool IsCameraAnimState(const GameMatch* match) const;
    Routine ShowMatchAgain();

    TurnController& m_turns;
    ISessionHost* m_session = nullptr;
    IReplayHost* m_client = nullptr;
    bool m_replaying = false;
    Subscription m_newFrames;
    Subscription m_runningLow;
};

}  // namespace hc
