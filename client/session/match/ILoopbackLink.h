// The connection between the client and the in-process server, as the server sees it. The messages never leave the
// process. Any thread may call these functions.
#pragma once

#include <string>
#include <vector>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

class ILoopbackLink {
public:
    struct Message {
        msg::MsgID id;
        std::string body;
    };

    virtual ~ILoopbackLink() = default;

    // Returns the messages that the client has sent since the last call, in order.
    virtual std::vector<Message> ServerReceive() = 0;
    // Queues a message. The client receives it in its next frame.
    virtual void ServerSendPack(Message message) = 0;
    // Returns how many messages the client hasn't received yet.
    virtual size_t CountWaiting() = 0;
};

}  // namespace hc
