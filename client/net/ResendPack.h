// A request as it was sent, kept until its answer comes: a new connection may have to send it again.
#pragma once

#include <cstdint>
#include <string>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

struct ResendPack {
    static constexpr uint32_t SCRIPT = 0xFFFFFFFF;  // the type of a body that a script made

    msg::MsgID msgID{};
    uint32_t msgType = 0;
    std::string buffer;  // the body, not enciphered
    uint32_t index = 0;  // tells two requests apart
    bool isSentAgain = false;

    // Begins to count anew, when nothing is kept any more.
    static void Clear();
};

}  // namespace hc
