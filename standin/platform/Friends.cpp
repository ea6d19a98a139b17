// The search for a player by his name, or by his id. The hall needs his id to invite him.
#include "schema/msg/Friends.h"
#include "base/ParseNumber.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

void Search(RequestContext& context, const msg::SearchFriend& request, msg::SearchFriendResp& answer) {
    answer.type = request.type;
    const PlayerId found =
        request.acc_id.empty() ? context.platform.store.FindByName(request.name) : ParseOr<PlayerId>(request.acc_id);
    const msg::PlayerInfo info = context.platform.Look(found).info;
    answer.info = {{.acc_id = info.acc_id_str, .name = info.name, .level = info.level, .icon = info.icon}};
}

}  // namespace

void AddFriendAnswers(Platform& platform) {
    platform.Answer(msg::MsgID::SearchFriendID, msg::MsgID::SearchFriendRespID, Search);
}

}  // namespace hc::standin
