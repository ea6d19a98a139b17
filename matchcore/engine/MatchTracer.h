// The sync trace of a match, for finding a desync: the traces of two machines show the first turn and the first value
// that differ. The engine records each random number, and what players, computer players and match phases do, but not
// the ball's movement or the score. An entry consists of a type and integers. In an online match, the clients compare
// their states at certain turns. Entries are grouped by these turns, and discarded when the clients have agreed. While
// disabled, the tracer records nothing.
#pragma once

#include <map>
#include <mutex>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Errors.h"
#include "base/Name.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/fixmath/Random.h"
#include "matchcore/terms/TraceType.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"
#include "schema/core/Trace.h"

namespace hc {

class GameMatch;
class PlayerManager;

class MatchTracer : public IM::IDrawTracer {
public:
    // The largest number of values in one Log() call.
    static constexpr size_t BUF_SIZE = 16;

    // Adds an entry. Numbers, vectors and rotations are stored as raw values, texts as a hash that is the same on all
    // machines.
    template <class... Values>
    void Log(TraceType type, const Values&... values) {
        if (!enabled) return;
        Buffer buffer;
        (buffer.Add(values), ...);
        Append(type, {buffer.values, buffer.count});
    }
    // Adds a line of the log to the trace, four characters packed into each value.
    void LogText(TraceType type, std::string_view text);
    void OnDraw(int32_t state) override { Log(TraceType::RandomSeq, state); }
    static int32_t HashOf(std::string_view text);

    // ---- the header of a saved trace
    void LogPlayerSeq(const PlayerManager& players);
    void SetDetailData(const core::MatchDetailData& data);
    void SetVersion(std::string version);
    void SetExitGameReq(core::ExitMatchType exitType, const core::TeamMatchData& teams);
    void SetExitGameResp(const core::ExitGameRespInfo& resp);
    void AddRoleAttr(const core::RoleAttrs& attrs);
    void AddSkillTrace(core::MatchTraceSkillInfo info);
    void AddConfigMD5(const std::vector<core::FileMD5>& digests);

    // ---- grouping by turns
    // Groups all entries since the last call under a turn. Throws ArgumentError if the turn already has entries.
    void FinishEntryList(int32_t turnID);
    void DiscardEntryList(int32_t turnID);
    // Moves all remaining entries to traceData(), in the order in which they were recorded.
    void Assemble();
    const core::MatchTraceData& traceData() const { return m_traceData; }

    bool enabled = false;
    const GameMatch* match = nullptr;  // its update counter is stored in each entry

private:
    struct Buffer {
        int32_t values[BUF_SIZE];
        size_t count = 0;

        void Add(int32_t value) {
            if (count == BUF_SIZE) throw RangeError("A trace entry holds at most 16 values.");
            values[count++] = value;
        }
        template <class T>
        requires(std::is_enum_v<T> || std::is_integral_v<T>) void Add(T value) { Add(static_cast<int32_t>(value)); }
        void Add(IM::Number n) { Add(n.raw); }
        void Add(IM::PrecNumber n) { Add(n.raw); }
        void Add(const IM::Vector3& v) { Add(v.x), Add(v.y), Add(v.z); }
        void Add(const IM::Quaternion& q) { Add(q.x), Add(q.y), Add(q.z), Add(q.w); }
        void Add(std::string_view text) { Add(HashOf(text)); }
        void Add(Name name) { Add(std::string_view(name.text())); }
        void Add(std::span<const int32_t> list) {
            for (const int32_t value : list) Add(value);
        }
    };

    void Append(TraceType type, std::span<const int32_t> values);

    std::mutex m_lock;  // any thread may log a line
    std::map<int32_t, std::vector<core::MatchTraceEntry>> m_entryMap;
    std::vector<core::MatchTraceEntry> m_curEntryList;
    core::MatchTraceData m_traceData;
};

}  // namespace hc
