// A client as far as it plays a match: the turn controller, the match, and frames of a length of its own. It keeps its
// own traces. Whoever stands in for the servers hears of its digests.
#pragma once

#include <functional>
#include <memory>

#include "client/session/match/ISyncReports.h"
#include "client/session/match/TurnController.h"
#include "headless/HeadlessMatch.h"
#include "matchcore/engine/GameMatch.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {

// One person against another.
MatchSetup OneOnOne();

class Peer : private ISyncReports {
public:
    Peer(const core::MatchDetailData& data, std::string acc_id);

    void CreateMatch(const core::MatchDetailData& data);
    // Turns from `first` on, with an input for each of two accounts.
    void Receive(uint32_t first, uint32_t count = 1);
    void Receive(const msg::PlayFrame& turns);
    void Begin(const core::GameBeginResp& resp);
    void Frame(float milliseconds);
    // Of the state of play as it is now.
    uint64_t digest() const;
    int32_t turn() const { return match->curTurnID; }

    const std::string account;
    std::unique_ptr<GameMatch> match;
    TurnController controller;
    std::function<void(uint32_t turn, uint16_t digest)> onCheckSum;
    std::vector<uint32_t> checkFrames;  // sent whole
    TemporaryFolder folder;

private:
    void SendTurnCheckSum(uint32_t turnID, uint16_t digest) override;
    void SendTurnCheckData(const msg::CheckFrame& frame) override;
    void SaveTrace(const msg::MatchTraceData& trace, std::string_view roomID) override;
};

}  // namespace hc
