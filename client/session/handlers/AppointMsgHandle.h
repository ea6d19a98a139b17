// Bookings: players ask each other for a match together. This keeps the requests that wait for our answer and the
// notices that wait for the hall, and tells the player how his own requests went.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "base/Event.h"
#include "base/Singleton.h"
#include "client/net/IClientSocket.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Players.h"

namespace zarn::proto::msg {
struct AppointmentOperationResp;
}

namespace hc {

class NetworkConn;

// AppointMsgHandle::AppointMsgData
struct AppointMsgData {
    msg::UserInfo userInfo;  // who asks
    msg::MatchType matchType{};
    msg::LeagueType leagueType{};
};

class AppointMsgHandle : public Singleton<AppointMsgHandle> {
public:
    using AppointMsgData = hc::AppointMsgData;

    // The oldest request, with AOT_ACCEPT_APPOINTMENT or AOT_REFURE_APPOINTMENT. It waits until the platform has taken the
    // answer; one that seems lost can be given again.
    void Answer(msg::AppointmentOperationType answer);

    void HandlerNotifyAppointment(const PackPtr& pack);
    void HandlerNotifyAppointmentOver(const PackPtr& pack);

    // Popups: the other player has answered; bookings with these players are over.
    static void AppointorTips(const msg::UserInfo& user, msg::AppointmentOperationType type);
    static void AppointorOverMatchTips(const std::vector<msg::UserInfo>& users, msg::AppointmentOperationType type);
    static std::string GetLeagueText(msg::LeagueType league);
    // As names stand in these texts.
    static std::string Quoted(const std::string& text) { return '"' + text + '"'; }

    std::deque<AppointMsgData> appointorQueue;  // the oldest first
    std::deque<std::vector<msg::UserInfo>> overMatchMsgQueue;

    Event<> onMatchUiMsgResq;                            // a request has come
    Event<const AppointMsgData&, bool> onAppointedOver;  // our answer was taken; true when it was a yes
    Event<uint32_t> onAppointedBan;                      // 0 while this account takes no bookings

private:
    void OnAnswerTaken(const msg::AppointmentOperationResp& resp);

    // Ours to the oldest request, as long as the platform hasn't taken it. Not every platform says whose it has taken.
    struct {
        msg::AppointmentOperationType type{};
        std::string friendId;
        Clock::Duration time{};
        std::weak_ptr<NetworkConn> line;
    } m_answer;
    std::string m_lastFriend;  // whose request was answered before
};

}  // namespace hc
