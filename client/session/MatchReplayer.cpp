/*
 * Records a match as its match data plus its turns, keeps such records in files, and feeds them
 * back to the turn manager. Catching up uses the same turn controller: OnReplayBegin() switches it
 * to fast play, a queue that runs low then requests further turns, and OnReplayEnd() or
 * OnReplayOver() finishes. m_replaying is true only while catching up; the replay of a record is
 * marked by the play mode alone. set_host() must come first, since saving, replaying and catching
 * up go through the hosts.
 */
#include "client/session/MatchReplayer.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "client/session/FileNames.h"
#include "client/session/IReplayHost.h"
#include "client/session/ISessionHost.h"
#include "client/session/TurnController.h"
#include "client/session/TurnManager.h"
#include "client/session/VirtualGameServer.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Converter.h"
#include "schema/codec/Codec.h"

namespace hc {

using core::conv::Converter;

namespace {

// Turns a failed read into an exception, so a loader leaves replayData as it was when the file is
// missing.
std::string Read(const std::filesystem::path& path) {
    std::optional<std::string> content = ReadFile(path);
    if (!content) throw MissingError("Can't read the file " + path.string());
    return std::move(*content);
}

}  // namespace

MatchReplayer::MatchReplayer() : MatchReplayer(TurnController::Instance()) {}

MatchReplayer::MatchReplayer(TurnController& turns) : m_turns(turns) {
    // Subscribed once, for all matches. The flag keeps a low queue in normal play, or near the end
    // of a record, from asking the server for turns.
    m_runningLow = turns.onRunningLow.Add([this] {
        if (m_replaying) RequestFrameInfo();
    });
}

void MatchReplayer::set_host(ISessionHost& session, IReplayHost& client) {
    m_session = &session;
    m_client = &client;
}

// ---------------------------------------------------------------------------------------------- recording and replaying

void MatchReplayer::Initialize(const GameMatch& match, bool recordTurns) {
    // Replaces the whole record, so the turns of the previous match go too.
    replayData = {.match_data = Converter::ToOrigin(match.config().matchData)};
    // Drops the previous subscription even if this match isn't recorded; otherwise its turns could
    // still be added.
    m_newFrames = {};
    if (!recordTurns) return;
    m_newFrames = m_turns.turnManager()->onNewFrame.Add([this](const core::FrameInfo& frame) { OnNewFrame(frame); });
}

void MatchReplayer::OnNewFrame(const core::FrameInfo& frame) {
    // In Replay mode the turns come from this very record and would be appended to it a second
    // time. Those of a fast catch-up come from the server and are recorded.
    if (m_turns.playMode() != TurnPlayMode::Replay) replayData.frames.push_back(Converter::ToOrigin(frame));
}

void MatchReplayer::SaveReplayData() const {
    WriteFile(m_session->dataFolder() / "ReplayData.bytes", Encode(replayData));
}

void MatchReplayer::LoadReplayData(const std::filesystem::path& path) {
    replayData = Decode<msg::MatchReplayData>(Read(path));
}

void MatchReplayer::Load() {
    LoadReplayData(m_session->dataFolder() / "ReplayData.bytes");
}

void MatchReplayer::SaveStartData() const {
    const GameMatch* match = m_client->currentMatch();
    if (!match) return;
    WriteFile(m_session->dataFolder() / "StartData.bytes", Encode(Converter::ToOrigin(match->config().matchData)));
}

void MatchReplayer::LoadStartData(const std::filesystem::path& path) {
    // Replaces only the match data; turns already in the record stay.
    replayData.match_data = Decode<msg::MatchDetailData>(Read(path));
}

void MatchReplayer::SaveMatchReplayData(const msg::MatchReplayData& record) const {
    try {
        // Without match data the room is empty, and the file name begins with "ReplayData()".
        const std::string room = record.match_data ? FileNamePart(record.match_data->room_id) : std::string();
        const std::filesystem::path path =
            m_session->dataFolder() / "ReplayData" /
            Format("ReplayData({0}){1}.bytes", room, LocalTimeText(m_session->now(), "%Y_%m_%d_%H_%M_%S"));
        WriteFile(path, Encode(record));
        Debug::LogFormat("MatchReplayData saved to {0}", path.string());
    } catch (const std::exception& error) {
        Debug::LogWarningFormat("SaveMatchReplayData, ex:{0}", error.what());
    }
}

void MatchReplayer::Replay() {
    if (replayData.match_data) m_client->CreateMatch(*replayData.match_data);
    const GameMatch* match = m_client->currentMatch();
    if (!match || match->running) {
        Debug::LogWarning("Match haven't been created, or running.");
        return;
    }
    // Its turns would come between those of the record.
    if (VirtualGameServer* server = VirtualGameServer::Instance()) server->Stop();
    // Set before the turns are handed over, because OnNewFrame() checks the mode to tell them from
    // new ones.
    m_turns.set_playMode(TurnPlayMode::Replay);
    std::vector<core::FrameInfo> frames;
    for (const msg::FrameInfo& frame : replayData.frames) frames.push_back(Converter::ToCore(frame));
    m_turns.turnManager()->NewTurn(frames);
}

// --------------------------------------------------------------------------------------------------------- catching up

void MatchReplayer::OnReplayBegin() {
    Debug::Log("MatchReplayer.OnReplayBegin");
    m_replaying = true;
    m_turns.set_playMode(TurnPlayMode::FastReplay);
    if (m_client->isLoadingMatch()) m_client->HideMatch();
}

void MatchReplayer::RequestFrameInfo() {
    // Asks for the turn after the last one known: if that is 120, the request starts at 121.
    const auto last = static_cast<uint32_t>(m_turns.turnManager()->curServerTurnID());
    Debug::LogFormat("MatchReplayer.RequestFrameInfo, curTurnID:{0} request:{1}", last, last + 1);
    m_session->SendFrameReq(last + 1);
}

void MatchReplayer::OnReplayEnd() {
    Debug::Log("MatchReplayer.OnReplayEnd");
    // Cleared before the routine starts, because ShowMatchAgain() takes a set flag as a sign of a
    // new catch-up. The play mode stays as it is until that routine sets it to Normal.
    m_replaying = false;
    m_client->EndRejoin();
    m_client->StartRoutine(ShowMatchAgain());
}

void MatchReplayer::OnReplayOver() {
    Debug::Log("MatchReplayer.OnReplayOver");
    m_replaying = false;
    m_client->EndRejoin();
}

// Not in the middle of a show: its camera would start from anywhere.
Routine MatchReplayer::ShowMatchAgain() {
    while (IsCameraAnimState(m_client->currentMatch())) co_await NextFrame();
    if (m_replaying) co_return;  // the connection was lost again; the next end brings the view back
    m_turns.set_playMode(TurnPlayMode::Normal);
    // Fetched anew, because the match may have ended or been replaced during the frames spent
    // waiting.
    const GameMatch* match = m_client->currentMatch();
    if (match && !match->destroyed) m_client->ShowMatch();
}

// Tells whether ShowMatchAgain() must go on waiting. No match counts as eNone, which ends the
// wait. A finished match holds it up only until the server has told the result.
bool MatchReplayer::IsCameraAnimState(const GameMatch* match) const {
    switch (match ? match->curState() : MatchStateType::eNone) {
        case MatchStateType::eOpening:
        case MatchStateType::eOverTime:
            return true;
        case MatchStateType::eOver:
            return !m_client->hasExitAnswer();
        default:
            return false;
    }
}

}  // namespace hc
