// Records matches, replays them, and catches up with running ones. A match is fully determined by its match data and
// its turns, so a record takes only some 50 KB. Such a record isn't enough for drills and the tutorial, which also
// change the match directly.
//
// A client that was restarted during a match can rebuild the match: it plays all turns from the first at high speed
// with the view hidden, and requests more whenever its queue runs low, until the server has none left. After a phone
// call or a lost connection, the client still has the match. It then catches up in the same way, but plays just the
// missing turns.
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
    // Starts a new record with this match, which must already be bound to the turn controller.
    void Initialize(const GameMatch& match, bool recordTurns);
    void Close() { replayData.frames.clear(); }
    // These save and load the record, as ReplayData.bytes in the data folder unless there is a path. Loading throws if
    // the file is missing or isn't a record.
    void SaveReplayData() const;
    void LoadReplayData(const std::filesystem::path& path);
    void Save() const { SaveReplayData(); }
    void Load();
    // SaveStartData() saves the current match's data to a file, without its turns. LoadStartData() reads such a file
    // into the record.
    void SaveStartData() const;
    void LoadStartData(const std::filesystem::path& path);
    // Saves a record as a new file in the folder ReplayData. Errors are only logged.
    void SaveMatchReplayData(const msg::MatchReplayData& record) const;
    // Creates the recorded match, and plays it at normal speed.
    void Replay();

    // ---- catching up
    // Returns whether the client is still catching up: missing turns have yet to arrive or to be played.
    bool Replaying() const;
    void OnReplayBegin();
    // Call this when the server has no more turns, or is gone. Once the waiting turns are played, the match continues
    // at normal speed, and the view is shown again.
    void OnReplayEnd();
    // Call this when the server has sent some turns, and has more.
    void OnMoreToCome();
    static void RequestFrameInfo();
    static bool IsCameraAnimState(const GameMatch* match);

    // Call this when the client leaves its match. The record is kept.
    void OnMatchEnded();

    msg::MatchReplayData replayData;
    std::vector<msg::FrameInfo>& turns() { return replayData.frames; }
    std::optional<msg::MatchDetailData>& startData() { return replayData.match_data; }
    int32_t seed = 0;  // unused

private:
    void OnNewFrame(const core::FrameInfo& frame);
    static Routine ShowMatchAgain();

    Subscription m_newFrames;
    Subscription m_runningLow, m_farBehind;
    RoutineHandle m_showing;
};

}  // namespace hc
