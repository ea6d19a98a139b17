// The client's requests that await a response, each with its possible responses. The connection keeps such a request
// until a response arrives. After a reconnection, it resends the requests that have `resendOnReconn`.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

class MsgCouplingConfig : public ConfigBase {
public:
    struct Item {
        std::vector<msg::MsgID> responses;  // any one of them answers the request
        bool resendOnReconn = false;
    };

    MsgCouplingConfig();

    OrderedMap<msg::MsgID, Item> mapMsgs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
