// Appointments: one player asks another to play a match together, and the other accepts or refuses. The platform only
// passes the messages on.
#include "base/ParseNumber.h"
#include "standin/platform/RequestHandlers.h"
#include "standin/platform/Room.h"

namespace hc::standin {

namespace {

using Operation = msg::AppointmentOperationType;

// Returns the type of the message that notifies the other player of an operation.
Operation NotificationOf(Operation operation) {
    switch (operation) {
        case Operation::AOT_APPOINTMENT:
            return Operation::AOT_NOTIFY_APPOINTMENT;
        case Operation::AOT_ACCEPT_APPOINTMENT:
            return Operation::AOT_NOTIFY_ACCEPT_APPOINTMENT;
        case Operation::AOT_REFURE_APPOINTMENT:
            return Operation::AOT_NOTIFY_REFURE_APPOINTMENT;
        default:
            throw Refusal(msg::ErrorID::INVALID_OPERATION);
    }
}

void Forward(RequestContext& context, const msg::AppointmentOperationReq& request,
             msg::AppointmentOperationResp& answer) {
    answer.type = request.type;
    answer.user_info = request.user_info;
    answer.league_type = request.league_type;
    answer.match_type = request.match_type;
    if (request.type == Operation::AOT_SET_APPOINTMENT) {
        // This request sets whether the player accepts appointments. Nobody else is informed.
        answer.state = request.state;
        return;
    }
    msg::AppointmentOperationResp news = answer;
    news.type = NotificationOf(request.type);
    news.user_info = UserInfoOf(context.account);
    const PlayerId other = FindOnlinePlayer(context.platform, request.user_info);
    context.platform.CheckRateLimit(context.account.id());
    context.platform.Tell(other, msg::MsgID::AppointmentOperationRespID, news);
}

}  // namespace

PlayerId FindOnlinePlayer(Platform& platform, const std::optional<msg::UserInfo>& user) {
    const PlayerId player = !user                  ? 0
                            : user->acc_id.empty() ? platform.store.FindByName(user->name)
                                                   : ParseOr<PlayerId>(user->acc_id);
    if (player == 0) throw Refusal(msg::ErrorID::NOT_FIND_PLAYER);
    if (!platform.IsOnline(player)) throw Refusal(msg::ErrorID::FRIEND_OFFLINE);
    return player;
}

void AddAppointmentAnswers(Platform& platform) {
    platform.Answer(msg::MsgID::AppointmentOperationReqID, msg::MsgID::AppointmentOperationRespID, Forward);
}

}  // namespace hc::standin
