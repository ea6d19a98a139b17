// The in-process server's end of its connection to the client, which never leaves the process. From any thread.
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

    // What the client has sent since the last call, in order.
    virtual std::vector<Message> ServerReceive() = 0;
    // Only queues: the client gets it in its next frame.
    virtual void ServerSendPack(Message message) = 0;
    // Messages that the client hasn't taken yet.
    virtual size_t CountWaiting() = 0;
};

}  // namespace hc
