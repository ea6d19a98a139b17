#include "client/session/match/MatchReplayer.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/LocalTime.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/session/Client.h"
#include "client/session/IMatchPresenter.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/TraceArchive.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Converter.h"
#include "schema/codec/Codec.h"
#include "stage/objects/World.h"

namespace hc {

using core::conv::Converter;

namespace {

std::string Read(const std::filesystem::path& path) {
    std::optional<std::string> content = ReadFile(path);
    if (!content) throw MissingError("Can't read the file " + path.string());
    return std::move(*content);
}

}  // namespace

MatchReplayer::MatchReplayer() {
    m_runningLow = TurnController::Instance().onRunningLow.Add([this] {
        if (Replaying() && MatchMsgCenter::Instance().phase() == MatchPhase::catchingUp) RequestFrameInfo();
    });
    // Plays the waiting turns at high speed. OnReplayEnd() returns to normal speed only when they have been played.
    m_farBehind = TurnController::Instance().onFarBehind.Add([this] {
        OnReplayBegin();
        OnReplayEnd();
    });
}

void MatchReplayer::OnMatchEnded() {
    m_newFrames = {};
    m_showing.Stop();
}

// --------------------------------------------------------------------------------------------- recording and replaying

void MatchReplayer::Initialize(const GameMatch& match, bool recordTurns) {
    replayData = {.match_data = Converter::ToOrigin(match.config().matchData)};
    m_newFrames = {};
    if (!recordTurns) return;
    m_newFrames = TurnController::Instance().turnManager()->onNewFrame.Add(
        [this](const core::FrameInfo& frame) { OnNewFrame(frame); });
}

void MatchReplayer::OnNewFrame(const core::FrameInfo& frame) {
    if (TurnController::Instance().playMode() != TurnPlayMode::Replay)
        replayData.frames.push_back(Converter::ToOrigin(frame));
}

void MatchReplayer::SaveReplayData() const {
    WriteFile(GlobalConst::PersistentDataPath() / "ReplayData.bytes", Encode(replayData));
}

void MatchReplayer::LoadReplayData(const std::filesystem::path& path) {
    replayData = Decode<msg::MatchReplayData>(Read(path));
}

void MatchReplayer::Load() {
    LoadReplayData(GlobalConst::PersistentDataPath() / "ReplayData.bytes");
}

void MatchReplayer::SaveStartData() const {
    const GameMatch* match = Client::Current()->mCurMatch();
    if (!match) return;
    WriteFile(GlobalConst::PersistentDataPath() / "StartData.bytes",
              Encode(Converter::ToOrigin(match->config().matchData)));
}

void MatchReplayer::LoadStartData(const std::filesystem::path& path) {
    replayData.match_data = Decode<msg::MatchDetailData>(Read(path));
}

void MatchReplayer::SaveMatchReplayData(const msg::MatchReplayData& record) const {
    try {
        const std::string room = record.match_data ? SafeFileName(record.match_data->room_id) : std::string();
        const std::filesystem::path path = GlobalConst::PersistentDataPath() / "ReplayData" /
                                           Format("ReplayData({0}){1}.bytes", room, LocalTimeText("%Y_%m_%d_%H_%M_%S"));
        WriteFile(path, Encode(record));
        Debug::LogFormat("MatchReplayData saved to {0}", path.string());
    } catch (const std::exception& error) {
        Debug::LogWarningFormat("SaveMatchReplayData, ex:{0}", error.what());
    }
}

void MatchReplayer::Replay() {
    if (replayData.match_data) Client::Current()->CreateNewMatch(*replayData.match_data);
    const GameMatch* match = Client::Current()->mCurMatch();
    if (!match || match->running) {
        Debug::LogWarning("Match haven't been created, or running.");
        return;
    }
    // Stops the in-process server, because its turns would mix with those of the record.
    NetworkManager::Current()->StopVirtualServer();
    TurnController::Instance().set_playMode(TurnPlayMode::Replay);
    std::vector<core::FrameInfo> frames;
    for (const msg::FrameInfo& frame : replayData.frames) frames.push_back(Converter::ToCore(frame));
    TurnController::Instance().turnManager()->NewTurn(frames);
}

// --------------------------------------------------------------------------------------------------------- catching up

bool MatchReplayer::Replaying() const {
    const TurnController& turns = TurnController::Instance();
    const bool isDone = MatchMsgCenter::Instance().phase() != MatchPhase::catchingUp && turns.isRunningLow();
    return turns.playMode() == TurnPlayMode::FastReplay && !isDone;
}

void MatchReplayer::OnReplayBegin() {
    Debug::Log("MatchReplayer.OnReplayBegin");
    m_showing.Stop();  // the view must stay hidden, even if the client had almost caught up before
    TurnController::Instance().set_playMode(TurnPlayMode::FastReplay);
    Client::Current()->presenter().Hide();
}

// Normally, the next turns are requested when the queue runs low. If the server has sent only one or two turns, the
// queue is already low, so this function requests the next ones.
void MatchReplayer::OnMoreToCome() {
    m_showing.Stop();  // the view must stay hidden, because there are more turns
    if (!Replaying()) OnReplayBegin();
    if (TurnController::Instance().isRunningLow()) RequestFrameInfo();
}

void MatchReplayer::RequestFrameInfo() {
    const int32_t last = TurnController::Instance().turnManager()->curServerTurnID();
    Debug::LogFormat("MatchReplayer.RequestFrameInfo, curTurnID:{0} request:{1}", last, last + 1);
    GameMsgSender::SendFrameReq(last + 1);
}

void MatchReplayer::OnReplayEnd() {
    Debug::Log("MatchReplayer.OnReplayEnd");
    m_showing.Stop();
    m_showing = Scheduler::Instance().StartRoutine(ShowMatchAgain());
}

// Shows the view again, but only when the last turns have been played. Otherwise, the player would see the match at
// high speed. Also waits for the end of a cutscene such as the opening, because its camera movement would be shown from
// the middle. Delayed turns arrive in bunches, so the match must first be up to date for 0.4 seconds. Otherwise, the
// wait screen would flicker.
Routine MatchReplayer::ShowMatchAgain() {
    constexpr double kSecondsOfCalm = 0.4;
    const auto isBehind = [](const GameMatch* match) {
        return match && match->running && !TurnController::Instance().isRunningLow();
    };
    for (double calm = 0; calm < kSecondsOfCalm; calm += World::Instance().time().realDelta) {
        const GameMatch* const current = Client::Current()->mCurMatch();
        const bool isUnfit = isBehind(current) || IsCameraAnimState(current);
        if (!isUnfit && MatchMsgCenter::Instance().serverResponsed()) break;  // no more turns will arrive
        if (isUnfit) calm = 0;
        co_await NextFrame();
    }
    TurnController::Instance().set_playMode(TurnPlayMode::Normal);
    const GameMatch* match = Client::Current()->mCurMatch();
    if (match && !match->destroyed) Client::Current()->presenter().Show();
}

bool MatchReplayer::IsCameraAnimState(const GameMatch* match) {
    const MatchMsgCenter& center = MatchMsgCenter::Instance();
    switch (match ? match->curState() : MatchStateType::eNone) {
        case MatchStateType::eOpening:
        case MatchStateType::eOverTime:
            return true;
        case MatchStateType::eOver:
            // The view stays hidden until the platform responds to the match's result. If no response comes in time,
            // the view is shown anyway, because the match's ending offers the player a way out.
            return center.phase() < MatchPhase::reporting || center.isAnswerExpected();
        default:
            return false;
    }
}

}  // namespace hc
