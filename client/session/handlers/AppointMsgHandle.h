// Appointments: players ask each other for a match together. This class stores the requests that the player hasn't
// answered yet, and the notices that wait until he is in the hall. It also shows him the answers to his own requests.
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

// Also called AppointMsgHandle::AppointMsgData.
struct AppointMsgData {
    msg::UserInfo userInfo;  // player who sent the request
    msg::MatchType matchType{};
    msg::LeagueType leagueType{};
};

class AppointMsgHandle : public Singleton<AppointMsgHandle> {
public:
    using AppointMsgData = hc::AppointMsgData;

    // Answers the oldest request, with AOT_ACCEPT_APPOINTMENT or AOT_REFURE_APPOINTMENT. The request stays in the queue
    // until the platform confirms the answer. An answer that seems lost can be sent again.
    void Answer(msg::AppointmentOperationType answer);

    void HandlerNotifyAppointment(const PackPtr& pack);
    void HandlerNotifyAppointmentOver(const PackPtr& pack);

    // Shows a popup: the other player has accepted or refused.
    static void AppointorTips(const msg::UserInfo& user, msg::AppointmentOperationType type);
    // Shows a popup: the appointments with these players are over.
    static void AppointorOverMatchTips(const std::vector<msg::UserInfo>& users, msg::AppointmentOperationType type);
    static std::string GetLeagueText(msg::LeagueType league);
    // Returns a player's name in quotation marks, as the popups show it: forbidden words are masked.
    static std::string Quoted(const std::string& text);

    std::deque<AppointMsgData> appointorQueue;  // requests to this player, oldest first
    std::deque<std::vector<msg::UserInfo>> overMatchMsgQueue;

    // Raised when a request was added, or when the platform has refused the player's answer to one.
    Event<> onMatchUiMsgResq;
    // Raised when the platform has confirmed the player's answer to a request. The bool is true if he has accepted it.
    Event<const AppointMsgData&, bool> onAppointedOver;
    // Raised when the player has switched requests off or on. The number is 0 if his account accepts no requests.
    Event<uint32_t> onAppointedBan;

private:
    void OnAnswerTaken(const msg::AppointmentOperationResp& resp);

    // The player's answer to the oldest request, until the platform confirms the answer. Some confirmations don't name
    // the player who sent the request, so OnAnswerTaken() takes his account from here.
    struct {
        msg::AppointmentOperationType type{};
        std::string friendId;
        Clock::Duration time{};
        std::weak_ptr<NetworkConn> line;
    } m_answer;
    std::string m_lastFriend;  // account whose request was answered last
};

}  // namespace hc
