/*
 * Builds the text for a refused match and writes what this client knows about a mismatch to the
 * error log. RefusalText picks a report by the server's result, and each report also logs its own
 * line. LogDesync takes the recorded data of one turn from SyncCheck and looks up the players and
 * balls of the running match by index or id, to name them in the log.
 */
#include "client/session/match/DesyncLog.h"

#include "base/Debug.h"
#include "base/Files.h"
#include "base/LocalTime.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "client/ui/CatchAndLog.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "schema/ids/ErrorID.h"

namespace hc::DesyncLog {

namespace {

std::string AttributeReport(const GameMatch& match) {
    constexpr int kInALine = 4;
    std::string text = "Player attributes out sync.\n\n";
    for (const Player* player : *match.playerMgr) {
        text += Format("Attrs for player: {0} {1}\n", player->m_team->m_side, player->m_id());
        int count = 0;
        for (const auto& [name, value] : player->m_finalAttrs()) {
            text += Format("{0}:{1} ", name.text(), value);
            // Breaks the line after every fourth attribute. With six attributes, the first line
            // has four and the second has two, which the line break after the loop ends.
            if (++count % kInALine == 0) text += '\n';
        }
        text += "\n\n";
    }
    return text;
}

std::string AttributeMismatchText(const GameMatch& match) {
    // The path is built once, because the name contains the time to the second. The file, the log
    // and the player's text must all name the same path.
    const std::string path =
        GlobalConst::PersistentDataPath() / LocalTimeText("PlayerAttributesOutSyncTrace_%Y-%m-%d(%H.%M.%S).log");
    // CatchAndLog surrounds just the writing, so that a failed write doesn't cost the player the
    // text.
    CatchAndLog([&] { WriteFile(path, AttributeReport(match)); });
    Debug::LogErrorFormat("Player attributes out sync. See log file: {0}", path);
    return CommonFunction::GetConstString("MATCH_OTHER_ATTRIBUTES") + path;
}

std::string VersionMismatchText() {
    const int32_t version = ClientStatus::Instance().svnVersion;
    Debug::LogErrorFormat("Client version mismatched. Version:{0}", version);
    return CommonFunction::GetConstString("MATCH_OTHER_VERSION") + std::to_string(version);
}

}  // namespace

// Call this once for each refusal: a mismatch of attributes writes a file, and both known results
// add an error to the log.
std::string RefusalText(msg::ErrorID result, const GameMatch& match) {
    if (result == msg::ErrorID::MATCH_CLIENT_VERSION_INVALID) return VersionMismatchText();
    return result == msg::ErrorID::MATCH_CHECK_DATA_INVALID ? AttributeMismatchText(match) : std::string();
}

void LogDesync(uint32_t turnID, const GameMatch& match) {
    Debug::LogErrorFormat("Turn out sync, ID: {0} {1}", turnID, turnID - 1);
    const msg::CheckFrame* const frame = TurnController::Instance().syncCheck()->GetTurnCheckData(turnID);
    // Without recorded data for the turn, the line above is all that gets logged.
    if (!frame) return;
    for (const msg::RoleKeyState& role : frame->roleDatas) {
        const Player* const player = match.playerMgr->GetPlayerByIndex(static_cast<int>(role.index));
        if (!player) continue;
        const msg::SVector3& at = *role.position;
        Debug::LogErrorFormat("{0} P:{1} Pos:({2},{3},{4}) Angle:{5} State:{6}", player->m_team->m_side, player->m_id(),
                              at.x, at.y, at.z, role.hori_angle, role.state);
    }
    for (const msg::BallKeyState& then : frame->ballDatas) {
        const msg::SVector3& at = *then.position;
        // Balls are matched by id, not by position in the list. A recorded ball that isn't in the
        // scene gets no line.
        for (const auto& ball : match.mCurScene->balls) {
            if (ball->m_id != then.index) continue;
            Debug::LogErrorFormat("Ball:{0} Pos:({1},{2},{3}) State:{4}", ball->m_id, at.x, at.y, at.z,
                                  ball->m_ballState());
        }
    }
}

}  // namespace hc::DesyncLog
