/*
 * Wires a match to a turn controller and passes through what a test feeds in: turns go to the turn
 * manager, and frames make the controller play them. The controller's reports come back through
 * the private overrides, which hand them to a callback, a list or a folder.
 */
#include "tests/session/Peer.h"

#include "client/session/match/TraceArchive.h"
#include "client/session/match/TurnManager.h"
#include "matchcore/engine/GameMatchFactory.h"
#include "matchcore/engine/MatchDigest.h"
#include "schema/Converter.h"

namespace hc {

MatchSetup OneOnOne() {
    MatchSetup setup;
    setup.home = {.roles = {1001}, .driver = MatchSetup::Side::Driver::Persons};
    setup.away = {.roles = {1009}, .driver = MatchSetup::Side::Driver::Persons};
    return setup;
}

Peer::Peer(const core::MatchDetailData& data, std::string acc_id) : account(std::move(acc_id)) {
    CreateMatch(data);
}

void Peer::CreateMatch(const core::MatchDetailData& data) {
    match = GameMatchFactory::Instance().CreateMatch(data);
    // The assignment above has destroyed the former match, so the controller must get the new one
    // before its next update.
    controller.set_match(*match, *this);
}

void Peer::Receive(uint32_t first, uint32_t count) {
    msg::PlayFrame turns;
    const uint32_t nothing = TurnInput{InputDirection::None, Command::None}.Pack();
    for (uint32_t i = 0; i < count; ++i) turns.frames.push_back({.frame_num = first + i, .inputs = {nothing, nothing}});
    Receive(turns);
}

void Peer::Receive(const msg::PlayFrame& turns) {
    controller.turnManager()->NewTurn(core::conv::Converter::ToCore(turns).frames);
}

void Peer::Begin(const core::GameBeginResp& resp) {
    match->Begin(resp);
}

void Peer::Frame(float milliseconds) {
    // While the match isn't running, a frame does nothing, and turns received so far wait. The
    // controller counts in seconds.
    if (match->running) controller.Update(milliseconds / 1000);
}

uint64_t Peer::digest() const {
    MatchDigest digest;
    digest.Fold(*match);
    return digest.value();
}

void Peer::SendTurnCheckSum(uint32_t turnID, uint16_t digest) {
    // The callback is optional; without one, the digest is dropped.
    if (onCheckSum) onCheckSum(turnID, digest);
}

void Peer::SendTurnCheckData(const msg::CheckFrame& frame) {
    checkFrames.push_back(frame.frameNum);
}

void Peer::SaveTrace(const msg::MatchTraceData& trace, std::string_view roomID) {
    SaveTraceDataToFile(trace, roomID, account, folder.path());
}

}  // namespace hc
