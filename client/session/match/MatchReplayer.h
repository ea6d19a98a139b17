// Everything in a match follows from its match data and its turns. So a match can be recorded, in a few kilobytes, and
// played again; and a client that lost its game server can build the running match anew: it plays all turns from the
// first at high speed, with the view hidden, and asks for more whenever its queue runs low, until the server has none.
// What he has missed of a match that is still here, be it by a call or by a silent line, is caught up in the same way.
#pragma once

#include <filesystem>
#include <optional>
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/core/Frames.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

class GameMatch;

class MatchReplayer : public Singleton<MatchReplayer> {
public:
    MatchReplayer();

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
    // Until the turns that were missing have been played, and not only until they are here.
    bool Replaying() const;
    void OnReplayBegin();
    // The server has no more turns, or is gone. Once those that wait are played, it goes on at the usual speed, and the
    // view comes back.
    void OnReplayEnd();
    // The server has sent some turns, and has more.
    void OnMoreToCome();
    static void RequestFrameInfo();
    static bool IsCameraAnimState(const GameMatch* match);

    // The client leaves its match. The record stays.
    void OnMatchEnded();

    msg::MatchReplayData replayData;
    std::vector<msg::FrameInfo>& turns() { return replayData.frames; }
    std::optional<msg::MatchDetailData>& startData() { return replayData.match_data; }
    int32_t seed = 0;  // for whoever records; nothing here reads it

private:
    void OnNewFrame(const core::FrameInfo& frame);
    static Routine ShowMatchAgain();

    Subscription m_newFrames;
    Subscription m_runningLow, m_farBehind;
    RoutineHandle m_showing;
};

}  // namespace hc
