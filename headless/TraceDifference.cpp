/*
 * Find removes logged errors from both traces, walks through the rest in step, and reports the
 * first place where they differ: its turn, its position within the turn and both entries as text.
 * Each entry holds its turn in the upper 16 bits of frame_and_type and its type in the lower 16.
 */
#include "headless/TraceDifference.h"

#include <algorithm>
#include <vector>

#include "base/Format.h"
#include "matchcore/terms/TraceType.h"

namespace hc {

namespace {

int32_t TurnOf(const core::MatchTraceEntry& entry) {
    constexpr int32_t kBeforeTheMatch = 0xFFFF;
    // The shift is done unsigned, so that the sign bit isn't copied down. 0xFFFF0003 gives 0xFFFF
    // and thus -1.
    const auto turn = static_cast<int32_t>(static_cast<uint32_t>(entry.frame_and_type) >> 16);
    return turn == kBeforeTheMatch ? -1 : turn;
}

TraceType TypeOf(const core::MatchTraceEntry& entry) {
    return TraceType{entry.frame_and_type & 0xFFFF};
}

// Returns an entry as text: "Move 0 10 512 0 -300".
std::string Describe(const core::MatchTraceEntry& entry) {
    std::string text(EnumText(TypeOf(entry)));
    for (const int32_t value : entry.values) text += Format(" {0}", value);
    return text;
}

// Returns all entries except errors from the log.
std::vector<core::MatchTraceEntry> EntriesOfMatch(const core::MatchTraceData& trace) {
    std::vector<core::MatchTraceEntry> entries = trace.trace_data;
    std::erase_if(entries, [](const core::MatchTraceEntry& entry) {
        const TraceType type = TypeOf(entry);
        return type == TraceType::LogError || type == TraceType::LogException;
    });
    return entries;
}

}  // namespace

std::optional<TraceDifference> TraceDifference::Find(const core::MatchTraceData& left,
                                                     const core::MatchTraceData& right) {
    const std::vector<core::MatchTraceEntry> a = EntriesOfMatch(left);
    const std::vector<core::MatchTraceEntry> b = EntriesOfMatch(right);
    const auto isSame = [](const core::MatchTraceEntry& x, const core::MatchTraceEntry& y) {
        return x.frame_and_type == y.frame_and_type && x.values == y.values;
    };
    const auto [atA, atB] = std::mismatch(a.begin(), a.end(), b.begin(), b.end(), isSame);
    // If one trace is merely the beginning of the other, only one iterator is at its end, and that
    // counts as a difference.
    if (atA == a.end() && atB == b.end()) return std::nullopt;

    TraceDifference difference;
    // The earlier turn wins: 340 and 352 give 340. A trace that has ended supplies INT32_MAX, so
    // the other one decides.
    difference.turn = std::min(atA == a.end() ? INT32_MAX : TurnOf(*atA), atB == b.end() ? INT32_MAX : TurnOf(*atB));
    // Counts the equal entries of this turn that come before the difference. Counting in the left
    // trace is enough, because both are identical up to here.
    for (auto before = atA; before != a.begin() && TurnOf(*(before - 1)) == difference.turn; --before) {
        ++difference.entry;
    }
    if (atA != a.end()) difference.left = Describe(*atA);
    if (atB != b.end()) difference.right = Describe(*atB);
    return difference;
}

}  // namespace hc
