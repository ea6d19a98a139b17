// Finds a desync: the first difference between two machines' traces of the same match.
#pragma once

#include <optional>
#include <string>

#include "schema/Namespaces.h"
#include "schema/core/Trace.h"

namespace hc {

struct TraceDifference {
    int32_t turn = 0;  // -1 before the first
    size_t entry = 0;  // its number in that turn, from 0
    std::string left;  // what either side recorded there; empty for nothing any more
    std::string right;

    // The first one; none for traces that say the same.
    static std::optional<TraceDifference> Find(const core::MatchTraceData& left, const core::MatchTraceData& right);
};

}  // namespace hc
