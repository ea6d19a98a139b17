// A client as far as it plays a match: the turn controller, the match, and frames of a length of its own. It notes what
// the session asks of the rest of the client. Whoever stands in for the servers hears of its digests.
#pragma once

#include <functional>
#include <memory>

#include "client/session/ISessionHost.h"
#include "client/session/TurnController.h"
#include "headless/HeadlessMatch.h"
#include "matchcore/engine/GameMatch.h"

namespace hc {

// One person against another.
MatchSetup OneOnOne();

class Peer : public ISessionHost {
public:
    Peer(const core::MatchDetailData& data, std::string acc_id);
    ~Peer() override;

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
    float timeScale = 0;
    std::vector<uint32_t> checkFrames;  // sent whole
    std::optional<uint32_t> request;    // the last first turn asked for
    std::filesystem::path folder;       // removed with the peer

private:
    void SendTurnCheckSum(uint32_t turnID, uint16_t digest) override;
    void SendTurnCheckData(const msg::CheckFrame& frame) override;
    void SendFrameReq(uint32_t nextTurnID) override { request = nextTurnID; }
    uint64_t frameCount() const override { return m_frames; }
    void set_timeScale(float scale) override { timeScale = scale; }
    std::string accountID() const override { return account; }
    std::string version() const override { return "Game Version: 1"; }
    std::filesystem::path dataFolder() const override { return folder; }
    std::time_t now() const override { return 1'900'000'000; }

    uint64_t m_frames = 0;
};

}  // namespace hc
