// Detects a desync: the clients of a match no longer compute the same match.
//
// Every client plays the same turns, so all should compute the same match, bit for bit. Every few turns each of them
// writes a check frame: positions and states of players and balls, the match's phase and the state of its random
// generator, but not the score. It sends a digest of this frame to the game server, which passes it on to all clients.
// The first two digests of a turn that differ prove a desync. Then the error "发生不同步" is logged with the turn, the
// trace is saved, and the match goes on. The trace has the entries since the last turn on which all agreed. Compare the
// traces of two clients with TraceDifference. The first difference is the cause, or follows from something that the
// check frame doesn't contain.
//
// TurnController creates a SyncCheck for each match.
#pragma once

#include <array>
#include <deque>
#include <optional>
#include <unordered_map>

#include "matchcore/engine/GameMatch.h"
#include "schema/Namespaces.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

class ISyncReports;

class SyncCheck {
public:
    using Digests = std::array<uint32_t, GameMatch::MAX_PLAYERS>;  // by account slot; 0 until the digest arrives
    enum class Verdict { Open, Sync, OutSync };

    SyncCheck(GameMatch& match, ISyncReports& reports) : m_match(match), m_reports(reports) {}

    // Call this after each turn of a match between players.
    void OnTurnPlayed();
    // Handles the digest of one client, which may be this one.
    void HandleFrameSync(const msg::BroadcastFrameSync& sync);
    // Returns the check frame of a turn; nullptr if it is too old, or was never created.
    const msg::CheckFrame* GetTurnCheckData(uint32_t turnID) const;
    // Saves the match's trace to a file, and stops tracing. Does nothing if the match isn't traced, so a second call
    // saves no second file.
    void SaveTraceData();

    // Returns the turn of the first digests that differed; nullopt if none did. The desync may have begun earlier.
    std::optional<uint32_t> outsyncFrame() const { return m_outsyncFrame; }

    static msg::CheckFrame GenerateCheckData(const GameMatch& match);
    static uint16_t GenerateCheckSum(const msg::CheckFrame& frame);

private:
    Verdict CheckSync(const Digests& digests) const;

    GameMatch& m_match;
    ISyncReports& m_reports;
    std::deque<msg::CheckFrame> m_checkData;
    std::unordered_map<uint32_t, Digests> m_checksumMap;  // key: turn number
    std::optional<uint32_t> m_outsyncFrame;
};

}  // namespace hc
