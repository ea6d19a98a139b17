// Finds a desync: the first difference between two machines' traces of the same match.
#pragma once

#include <optional>
#include <string>

#include "schema/Namespaces.h"
#include "schema/core/Trace.h"

namespace hc {

struct TraceDifference {
    int32_t turn = 0;  // 0 for entries before the first turn, -1 for entries before the match was created
    size_t entry = 0;  // index of the entry in that turn
    std::string left;  // entry of the left trace, as text; empty if that trace has ended
    std::string right;

    // Returns the first difference, or nullopt if the traces are equal. Ignores errors from the log, because a trace
    // contains them only if the player used --developer.
    static std::optional<TraceDifference> Find(const core::MatchTraceData& left, const core::MatchTraceData& right);
};

}  // namespace hc
