// The in-process server's end of its connection to the client, which never leaves the process.
#pragma once

#include <string>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

class ILoopbackLink {
public:
    virtual ~ILoopbackLink() = default;

    // Brings what the client sent since the last call to the server's handlers, on the calling thread.
    virtual void ServerUpdate() = 0;
    // Only queues: the client gets it in its next frame. From any thread.
    virtual void ServerSendPack(msg::MsgID id, std::string body) = 0;
};

}  // namespace hc
