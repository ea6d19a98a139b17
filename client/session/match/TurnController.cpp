#include "client/session/match/TurnController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "client/session/Client.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Converter.h"
#include "stage/objects/World.h"

namespace hc {

TurnController::TurnController() = default;
TurnController::~TurnController() = default;

void TurnController::set_match(GameMatch& match, ISyncReports& reports) {
    m_match = &match;
    m_turnManager = std::make_unique<TurnManager>();
    m_newFrames = m_turnManager->onNewFrame.Add([this](const core::FrameInfo& frame) { OnNewFrame(frame); });
    m_syncCheck = std::make_unique<SyncCheck>(match, reports);
    m_turns = std::vector<EqualTurns>();  // also frees the memory
    m_hasRecordEnded = false;
    m_pendingGameUpdateNum = 0;
    m_acumulativeTime = 0;
    m_acumulativeTimeServer = 0;
    m_gameUpdateIndexInTurnServer = 0;
    m_gameUpdateLength = static_cast<int32_t>(match.config().turnLength());
}

void TurnController::Reset() {
    Debug::Log("TurnController.Reset");
    m_match = nullptr;
    set_playMode(PlayMode::Normal);
    forceNormalSpeed = false;
    m_turns = std::vector<EqualTurns>();  // also frees the memory
    m_syncCheck.reset();
    m_turnManager.reset();
    m_speed = 1;
}

void TurnController::set_playMode(PlayMode mode) {
    ClientStatus::Instance().isCatchingUp = mode == PlayMode::FastReplay;
    m_playMode = mode;
    Debug::LogFormat("Set TurnController.playMode {0}", mode);
}

void TurnController::OnNewFrame(const core::FrameInfo& frame) {
    if (!m_match->isPVP()) KeepTurn(core::conv::Converter::ToOrigin(frame));
    // The first turn is played immediately.
    if (frame.frame_num == 1) m_acumulativeTime = static_cast<float>(m_gameUpdateLength);
    m_acumulativeTimeServer = 0;
    m_gameUpdateIndexInTurnServer = 0;
    ++m_pendingGameUpdateNum;
    if (m_playMode == PlayMode::FastReplay) {
        Debug::LogFormat("{0} OnNewTurn {1}, pending:{2}", World::Instance().time().frame, frame.frame_num,
                         m_pendingGameUpdateNum);
    }
    const bool hurries = m_playMode == PlayMode::Normal && !forceNormalSpeed && m_match->isPVP();
    if (hurries && m_pendingGameUpdateNum > kMostToWatch) onFarBehind();
}

// Stores a turn for turns(). Turns must be passed in the order of their numbers.
void TurnController::KeepTurn(msg::FrameInfo turn) {
    EqualTurns* const last = m_turns.empty() ? nullptr : &m_turns.back();
    if (last && turn.inputs == last->first.inputs && turn.client_states == last->first.client_states) {
        ++last->count;
    } else {
        m_turns.push_back({std::move(turn)});
    }
}

std::vector<msg::FrameInfo> TurnController::turns() const {
    std::vector<msg::FrameInfo> all;
    for (const auto& [first, count] : m_turns) {
        for (uint32_t i = 0; i < count; ++i) all.emplace_back(first).frame_num += i;
    }
    return all;
}

void TurnController::Update(float deltaTime) {
    if (!m_match) return;
    const float frameLength = deltaTime * 1000;
    m_minGameUpdateLength = frameLength;
    m_acumulativeTime += frameLength;
    m_acumulativeTimeServer += frameLength;
    m_speed = 1;
    if (m_pendingGameUpdateNum == 0) return ReportEndOfRecord();

    const auto turnLength = static_cast<float>(m_gameUpdateLength);
    if (m_acumulativeTimeServer >= turnLength) {
        m_acumulativeTimeServer -= turnLength;
        m_gameUpdateIndexInTurnServer = 1;
    }
    const Pace pace = CalcGameUpdateNumPerLoop();
    m_speed = std::clamp(pace.speed, 0.0f, 100.0f);
    if (m_acumulativeTime < pace.stepLength) return;
    m_acumulativeTime -= pace.stepLength;
    m_gameUpdateNumPerLoop = pace.updates;
    m_match->gameUpdateNumPerLoop = pace.updates;
    PlayTurns(pace.updates);
}

// Logs the end of a replay's record, because a match that isn't over then looks frozen.
void TurnController::ReportEndOfRecord() {
    if (m_playMode != PlayMode::Replay || std::exchange(m_hasRecordEnded, true)) return;
    if (m_match->over || m_match->curState() == MatchStateType::eOver) return;
    Debug::LogWarning("The record ends here. If the match goes on, it now stands still.");
}

TurnController::Pace TurnController::CalcGameUpdateNumPerLoop() const {
    const auto turnLength = static_cast<float>(m_gameUpdateLength);
    if (forceNormalSpeed) return {.speed = 1, .updates = 1, .stepLength = turnLength};
    if (m_playMode == PlayMode::FastReplay) return {.speed = 60, .updates = 60, .stepLength = turnLength};
    if (m_playMode == PlayMode::Replay) return {.speed = 1, .updates = 1, .stepLength = turnLength};

    const auto backlog = static_cast<float>(m_pendingGameUpdateNum + m_gameUpdateIndexInTurnServer - 1);
    constexpr auto kPursue = static_cast<float>(PURSUE_GAME_UPDATE_NUM);
    Pace pace;
    pace.speed = backlog / kPursue + 1;
    pace.stepLength = turnLength / pace.speed;
    float updates = std::floor(pace.speed);
    if (m_minGameUpdateLength > pace.stepLength) {
        // There is at most one step per call of Update(), and this frame is longer than a step should be. So the step
        // becomes as long as the frame, and may have to play more turns.
        pace.stepLength = m_minGameUpdateLength;
        pace.speed = backlog / (turnLength * kPursue / m_minGameUpdateLength) + 1;
        updates = std::ceil(pace.speed);
    }
    pace.updates = static_cast<int32_t>(std::min(static_cast<float>(m_pendingGameUpdateNum), updates));
    return pace;
}

void TurnController::PlayTurns(int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
        const std::optional<TurnInfo> turn = m_turnManager->NextTurn();
        if (!turn) return;
        // Counts the turn before it is played, because it has left the queue even if playing it throws.
        --m_pendingGameUpdateNum;
        GameMatch& match = *m_match;
        match.Update(&*turn);
        if (m_match != &match) return;  // a listener has ended the match
        // If the match didn't accept the turn, there is nothing to compare.
        if (m_match->isPVP() && m_match->curTurnID == turn->turnID) m_syncCheck->OnTurnPlayed();
        if (m_pendingGameUpdateNum == kFewTurns) onRunningLow();
        // A tutorial or a drill may stop the match during a turn.
        const Client* const client = Client::Current();
        if (client && (client->pause() || client->timeScale == 0)) return;
    }
}

}  // namespace hc
