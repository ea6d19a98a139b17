/*
 * Keeps the requests for a match together in a queue, and sends the player's answer to the oldest
 * one. HandlerNotifyAppointment() sorts the platform's messages by type: new requests join the
 * queue, confirmations go to OnAnswerTaken(), and friends' answers become popups. Answer() notes
 * in m_answer what it sent, and OnAnswerTaken() compares the confirmation with that before it
 * removes a request. The screens learn of changes through the three events.
 */
#include "client/session/handlers/AppointMsgHandle.h"

#include <utility>

#include "base/Find.h"
#include "base/Format.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/net/Pack.h"
#include "client/script/LuaComponent.h"
#include "client/session/handlers/TellScreens.h"
#include "client/ui/Popups.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;
using enum msg::AppointmentOperationType;

// How long to wait for the confirmation of an answer before the answer may be sent again.
constexpr std::chrono::seconds kTimeout{3};

bool IsBusyWithAMatch() {
    using enum GameSystemSate;
    const GameSystemSate state = GameSystemSateManager::Instance().GameState();
    return state == GAME_STATE_MATCHING || state == GAME_STATE_LOAD_MATCH || state == GAME_STATE_GAME;
}

// The result refers to `friendId` and doesn't copy it, so the string must live as long as the
// search does.
auto IsOf(const std::string& friendId) {
    return [&friendId](const AppointMsgData& request) { return request.userInfo.acc_id == friendId; };
}

}  // namespace

void AppointMsgHandle::Answer(msg::AppointmentOperationType answer) {
    if (appointorQueue.empty()) return;
    const std::string& friendId = appointorQueue.front().userInfo.acc_id;
    const std::shared_ptr<NetworkConn>& line = Links::Instance().m_platConn;
    // An answer counts as sent only on the connection that carried it. After a reconnect the
    // player may answer again at once.
    const bool isSent = m_answer.friendId == friendId && m_answer.line.lock() == line;
    // Holds back the opposite answer too. After an answer at second 10, another at second 12 is
    // dropped and one at second 13 goes out.
    if (isSent && Clock::Now() < m_answer.time + kTimeout) return;
    m_answer = {answer, friendId, Clock::Now(), line};
    Links::Instance().SendToPlatform(
        msg::MsgID::AppointmentOperationReqID,
        msg::AppointmentOperationReq{.type = answer, .user_info = msg::UserInfo{.acc_id = friendId}});
}

// If an answer was sent twice, the platform may confirm it twice. The second confirmation must not remove the request
// of another friend.
void AppointMsgHandle::OnAnswerTaken(const msg::AppointmentOperationResp& resp) {
    // The request at the front must be the one that Answer() wrote about, since only that one is
    // removed below.
    if (appointorQueue.empty() || appointorQueue.front().userInfo.acc_id != m_answer.friendId) return;
    // A confirmation of the other kind of answer doesn't settle this one.
    if (resp.type != m_answer.type) return;
    const bool isAboutLast = resp.user_info && resp.user_info->acc_id == m_lastFriend;
    // Suppose A was answered twice and B once after that. The second confirmation for A names the
    // account in m_lastFriend while m_answer holds B, so it is dropped and B stays in the queue.
    if (isAboutLast && m_answer.friendId != m_lastFriend) return;
    m_lastFriend = std::exchange(m_answer.friendId, {});
    // Taken out before the events are raised, so that their subscribers see the queue without it.
    // It is gone even if the platform refused the answer.
    const AppointMsgData request = std::move(appointorQueue.front());
    appointorQueue.pop_front();
    if (TellScreens::ShowIfRefused(resp.result)) return onMatchUiMsgResq();
    onAppointedOver(request, resp.type == AOT_ACCEPT_APPOINTMENT);
}

void AppointMsgHandle::HandlerNotifyAppointment(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::AppointmentOperationResp>();
    switch (resp.type) {
        case AOT_NOTIFY_APPOINTMENT: {
            // One request for each friend: a repeated one is ignored and keeps its old place in
            // the queue.
            if (!resp.user_info || FindIf(appointorQueue, IsOf(resp.user_info->acc_id))) return;
            appointorQueue.push_back({*resp.user_info, resp.match_type, resp.league_type});
            return onMatchUiMsgResq();
        }
        case AOT_ACCEPT_APPOINTMENT:
        case AOT_REFURE_APPOINTMENT:
            return OnAnswerTaken(resp);
        // These are the other player's answers to a request from this player, so the queue isn't
        // touched.
        case AOT_NOTIFY_ACCEPT_APPOINTMENT:
        case AOT_NOTIFY_REFURE_APPOINTMENT:
            if (resp.user_info) AppointorTips(*resp.user_info, resp.type);
            return;
        case AOT_SET_APPOINTMENT:
            if (resp.result == 0) onAppointedBan(resp.state);
            return;
        default:
            return;
    }
}

void AppointMsgHandle::HandlerNotifyAppointmentOver(const PackPtr& pack) {
    const auto notice = pack->Deserialize<msg::NotifyAppointmentOver>();
    // Stored even during a match, to be shown later.
    if (notice.type == AOT_OVER_APPOINTMENT) overMatchMsgQueue.push_back(notice.user_info);
    // This notice isn't stored: if it arrives while a match is sought, loaded or played, it is
    // never shown.
    if (notice.type == AOT_NOTIFY_OVER_APPOINTMENT && !IsBusyWithAMatch()) {
        AppointorOverMatchTips(notice.user_info, notice.type);
    }
}

// Shows the text whose key is the name of the operation.
void AppointMsgHandle::AppointorTips(const msg::UserInfo& user, msg::AppointmentOperationType type) {
    const bool hasText = type == AOT_NOTIFY_ACCEPT_APPOINTMENT || type == AOT_NOTIFY_REFURE_APPOINTMENT;
    CommonFunction::ShowPopupMsg(hasText ? Format(GetConstString(EnumText(type)), Quoted(user.name)) : "");
}

void AppointMsgHandle::AppointorOverMatchTips(const std::vector<msg::UserInfo>& users,
                                              msg::AppointmentOperationType type) {
    if (users.empty()) return;
    std::string names;
    // Each name is quoted by itself, with commas only between them: two players A and B give
    // "A","B".
    for (const msg::UserInfo& user : users) names += (names.empty() ? "" : ",") + Quoted(user.name);
    const bool hasText = type == AOT_OVER_APPOINTMENT || type == AOT_NOTIFY_OVER_APPOINTMENT;
    const std::string message = hasText ? Format(GetConstString(EnumText(type)), names) : "";
    const LuaComponent* const popup = CommonFunction::ShowPopupMsg(message, nullptr, {}, {}, {}, {}, false);
    if (popup) popup->object().name = "AppointDlg";
}

std::string AppointMsgHandle::Quoted(const std::string& text) {
    return '"' + CommonFunction::FilterDirtyWordFilter(text, false) + '"';
}

std::string AppointMsgHandle::GetLeagueText(msg::LeagueType league) {
    // Relies on the order of the enum's values: a league counts if it lies between these two, both
    // included. Others get an empty text.
    const bool isBetweenPersons = league >= msg::LeagueType::LT_REGULAR && league <= msg::LeagueType::LT_MONTHMATCH;
    return isBetweenPersons ? GetConstString(Format("LEAGUE_{0}", league)) : std::string();
}

}  // namespace hc
