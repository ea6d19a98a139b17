// A request that was sent, kept until its response arrives, because a new connection may have to send it again.
#pragma once

#include <cstdint>
#include <string>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

struct ResendPack {
    static constexpr uint32_t SCRIPT = 0xFFFFFFFF;  // `msgType` of a request whose body a script has serialised

    msg::MsgID msgID{};
    uint32_t msgType = 0;
    std::string buffer;  // the body before it is obfuscated
    uint32_t index = 0;  // unique number of this request
    bool isSentAgain = false;

    // Makes the `index` of new requests start at 0 again. Call this only while AwaitedRequests is empty, or two
    // requests could have the same index.
    static void Clear();
};

}  // namespace hc
