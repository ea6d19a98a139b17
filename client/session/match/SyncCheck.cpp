/*
 * Connects two paths that meet in the turn number. After a turn is played, a check frame is built
 * and kept, and its checksum is sent through the reports interface. When digests come back, they
 * are gathered per turn and compared. Agreement discards the trace entries of that turn, while the
 * first difference saves the trace and ends all further comparison.
 */
#include "client/session/match/SyncCheck.h"

#include <algorithm>

#include "base/Crc16.h"
#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "client/common/WireVectors.h"
#include "client/session/match/ISyncReports.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "schema/Converter.h"
#include "schema/codec/Codec.h"
#include "schema/msg/MatchTrace.h"

namespace hc {

void SyncCheck::OnTurnPlayed() {
    const int32_t interval = m_match.turnCheckInterval;
    // An interval of 0 turns the regular checks off, and testing it first also avoids a division
    // by zero. With an interval of 5, turns 5, 10 and 15 are check turns. If isSyncCheck is set, a
    // frame is created on the other turns too, but without a checksum.
    const bool isCheckTurn = interval != 0 && m_match.curTurnID % interval == 0;
    if (!isCheckTurn && !m_match.isSyncCheck) return;

    constexpr size_t kMostKept = 500;
    const msg::CheckFrame& frame = m_checkData.emplace_back(GenerateCheckData(m_match));
    // `frame` stays valid here, because removing the front of a deque leaves references to its
    // other elements intact, and the new frame is at the back.
    if (m_checkData.size() > kMostKept) m_checkData.pop_front();
    if (isCheckTurn) {
        m_reports.SendTurnCheckSum(frame.frameNum, GenerateCheckSum(frame));
        // Closes the trace entries under this turn's number. HandleFrameSync() discards them by
        // the same number once all clients agree.
        m_match.tracer->FinishEntryList(m_match.curTurnID);
    }
    if (m_match.isSyncCheck) m_reports.SendTurnCheckData(frame);
}

// The content and order of this frame decide the checksum, so every client must fill it in the
// same way. A player without a current state is written with state 0.
msg::CheckFrame SyncCheck::GenerateCheckData(const GameMatch& match) {
    msg::CheckFrame frame;
    frame.frameNum = static_cast<uint32_t>(match.curTurnID);
    for (const Player* player : *match.playerMgr) {
        const PlayerState* state = player->m_StateMachine->m_curState();
        frame.roleDatas.push_back({.index = player->m_roleInfo.index,
                                   .position = GameUtils::Convert(player->position()),
                                   .hori_angle = player->rotation().eulerAngles().y.raw,
                                   .state = state ? static_cast<int32_t>(state->m_eState) : 0});
    }
    for (const auto& ball : match.mCurScene->balls) {
        frame.ballDatas.push_back({.index = ball->m_id,
                                   .position = GameUtils::Convert(ball->position()),
                                   .state = static_cast<int32_t>(ball->m_ballState())});
    }
    frame.matchState = static_cast<int32_t>(match.curState());
    frame.randomState = match.m_random->curState();
    return frame;
}

uint16_t SyncCheck::GenerateCheckSum(const msg::CheckFrame& frame) {
    // All clients pad a shorter body with zeros to this length before they compute the checksum.
    constexpr size_t kLeastLength = 256;
    std::string body = Encode(frame);
    // resize() appends zero bytes: a body of 100 bytes gets 156 of them, while one of 300 bytes
    // stays as it is.
    body.resize(std::max(body.size(), kLeastLength));
    return Crc16::Of(body);
}

// The pointer refers to the stored frame, so it is valid only until OnTurnPlayed() drops that
// frame as the oldest of more than 500.
const msg::CheckFrame* SyncCheck::GetTurnCheckData(uint32_t turnID) const {
    const auto at = std::find_if(m_checkData.begin(), m_checkData.end(),
                                 [&](const msg::CheckFrame& frame) { return frame.frameNum == turnID; });
    return at == m_checkData.end() ? nullptr : &*at;
}

void SyncCheck::HandleFrameSync(const msg::BroadcastFrameSync& sync) {
    if (m_outsyncFrame) return;
    if (sync.index >= GameMatch::MAX_PLAYERS) {
        Debug::LogErrorFormat("HandleFrameSync, Error index: {0}", sync.index);
        return;
    }
    // The first digest of a turn creates an entry with zeros in all slots, which CheckSync() reads
    // as not yet arrived.
    Digests& digests = m_checksumMap[sync.frame_no];
    digests[sync.index] = sync.frame_digest;
    switch (CheckSync(digests)) {
        case Verdict::Open:
            return;
        case Verdict::Sync:
            m_checksumMap.erase(sync.frame_no);
            m_match.tracer->DiscardEntryList(static_cast<int32_t>(sync.frame_no));
            return;
        case Verdict::OutSync:
            m_outsyncFrame = sync.frame_no;
            // This must come before SaveTraceData(), which stops the tracing.
            m_match.tracer->Log(TraceType::OutSync, sync.frame_no);
            SaveTraceData();
            Debug::LogErrorFormat("发生不同步。帧: {0}", sync.frame_no);
    }
}

// Compares each digest with the first one present and skips slots without an account. Digests 7, 0
// and 9 give OutSync at once, although the second is still missing; 7, 0 and 7 give Open.
SyncCheck::Verdict SyncCheck::CheckSync(const Digests& digests) const {
    uint32_t reference = 0;
    bool isComplete = true;
    for (size_t i = 0; i < digests.size(); ++i) {
        if (m_match._accIDList[i].empty()) continue;
        if (digests[i] == 0) {
            isComplete = false;
        } else if (reference == 0) {
            reference = digests[i];
        } else if (digests[i] != reference) {
            return Verdict::OutSync;
        }
    }
    return isComplete ? Verdict::Sync : Verdict::Open;
}

void SyncCheck::SaveTraceData() {
    MatchTracer& tracer = *m_match.tracer;
    if (!tracer.enabled) return;
    tracer.SetVersion(GlobalConst::Instance().GetVersionStr());
    tracer.Assemble();
    tracer.AddConfigMD5(ConfigManager::Instance().GetMD5Map());
    m_reports.SaveTrace(core::conv::Converter::ToOrigin(tracer.traceData()), m_match.config().room_id());
    // Turned off last, after the data has been completed and handed over; a later call then
    // returns at the top.
    tracer.enabled = false;
}

}  // namespace hc
