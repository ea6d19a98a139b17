// The part of a client that plays a match: the turn controller and the match. The test chooses the length of its
// frames, and receives its digests. Each Peer saves its traces in a folder of its own.
#pragma once

#include <functional>
#include <memory>

#include "client/session/match/ISyncReports.h"
#include "client/session/match/TurnController.h"
#include "headless/HeadlessMatch.h"
#include "matchcore/engine/GameMatch.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {

// Returns the setup of a match between two persons.
MatchSetup OneOnOne();

class Peer : private ISyncReports {
public:
    Peer(const core::MatchDetailData& data, std::string acc_id);

    void CreateMatch(const core::MatchDetailData& data);
    // Receives `count` turns in which neither of the two players presses anything. `first` is the first turn's number.
    void Receive(uint32_t first, uint32_t count = 1);
    void Receive(const msg::PlayFrame& turns);
    void Begin(const core::GameBeginResp& resp);
    void Frame(float milliseconds);
    // Returns the digest of the match's current state.
    uint64_t digest() const;
    int32_t turn() const { return match->curTurnID; }

    const std::string account;
    std::unique_ptr<GameMatch> match;
    TurnController controller;
    std::function<void(uint32_t turn, uint16_t digest)> onCheckSum;
    std::vector<uint32_t> checkFrames;  // numbers of the turns for which SendTurnCheckData() was called
    TemporaryFolder folder;

private:
    void SendTurnCheckSum(uint32_t turnID, uint16_t digest) override;
    void SendTurnCheckData(const msg::CheckFrame& frame) override;
    void SaveTrace(const msg::MatchTraceData& trace, std::string_view roomID) override;
};

}  // namespace hc
