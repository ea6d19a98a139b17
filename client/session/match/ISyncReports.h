// The interface through which SyncCheck reports its results. The client's implementation sends them to the servers, and
// saves the trace to a file. A test's implementation passes them to other peers.
#pragma once

#include <cstdint>
#include <string_view>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct CheckFrame;
struct MatchTraceData;
}  // namespace zarn::proto::msg

namespace hc {

class ISyncReports {
public:
    virtual ~ISyncReports() = default;

    virtual void SendTurnCheckSum(uint32_t turnID, uint16_t digest) = 0;  // to the game server
    virtual void SendTurnCheckData(const msg::CheckFrame& frame) = 0;     // to the platform
    virtual void SaveTrace(const msg::MatchTraceData& trace, std::string_view roomID) = 0;
};

}  // namespace hc
