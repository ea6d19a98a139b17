/*
 * Collects trace entries and the header data of a saved trace. New entries go through Append into
 * the current list; FinishEntryList files that list under a turn, DiscardEntryList drops a filed
 * turn, and Assemble moves what is left into m_traceData. One lock guards the entry lists, while
 * the header setters write to m_traceData without it.
 */
#include "matchcore/engine/MatchTracer.h"

#include <iterator>

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"

namespace hc {

// The 32-bit FNV-1a hash.
int32_t MatchTracer::HashOf(std::string_view text) {
    uint32_t hash = 2166136261u;
    // The cast to uint8_t matters: char is signed on some platforms and unsigned on others, and
    // without it the same non-ASCII text could hash differently. The unsigned product wraps at 32
    // bits.
    for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return static_cast<int32_t>(hash);
}

void MatchTracer::Append(TraceType type, std::span<const int32_t> values) {
    const uint32_t update = match ? static_cast<uint32_t>(match->curGameUpdateID) : ~0u;
    core::MatchTraceEntry entry;
    // The upper half holds the low 16 bits of the update counter, the lower half the type. Update
    // 3 with type 5 gives 3 * 65536 + 5 = 196613. The counter starts again at 0 after 65535, and
    // without a match the upper half is 0xFFFF.
    entry.frame_and_type = static_cast<int32_t>(update << 16 | static_cast<uint32_t>(type));
    entry.values.assign(values.begin(), values.end());
    const std::lock_guard guard(m_lock);
    m_curEntryList.push_back(std::move(entry));
}

void MatchTracer::LogText(TraceType type, std::string_view text) {
    if (!enabled) return;
    // Rounds up, so 5 characters need (5 + 3) / 4 = 2 words. The words start as zero, and unused
    // bytes of the last one stay zero.
    std::vector<int32_t> words((text.size() + 3) / 4);
    for (size_t i = 0; i < text.size(); ++i) {
        // The first character goes into the highest byte: "ABCDE" becomes 0x41424344 and
        // 0x45000000. Without the cast to uint8_t, a negative char would set the bits of its
        // neighbours, too.
        words[i / 4] |= static_cast<int32_t>(static_cast<uint32_t>(static_cast<uint8_t>(text[i])) << (24 - i % 4 * 8));
    }
    Append(type, words);
}

void MatchTracer::LogPlayerSeq(const PlayerManager& players) {
    if (!enabled) return;
    for (const Player* player : players) {
        core::MatchTracePlayerInfo info;
        // The size before the insertion serves as the index, so the players are numbered from 0 in
        // the order of the list.
        info.index = static_cast<int32_t>(m_traceData.players.size());
        info.side = static_cast<int32_t>(player->m_team->m_side);
        info.id = static_cast<int32_t>(player->m_id());
        info.name = player->m_name;
        m_traceData.players.push_back(std::move(info));
    }
}

void MatchTracer::SetDetailData(const core::MatchDetailData& data) {
    if (enabled) m_traceData.detail_data = data;
}

void MatchTracer::SetVersion(std::string version) {
    if (enabled) m_traceData.version = std::move(version);
}

void MatchTracer::SetExitGameReq(core::ExitMatchType exitType, const core::TeamMatchData& teams) {
    if (enabled) m_traceData.exit_game_req = core::ExitGameReqInfo{.team_data = teams, .exit_type = exitType};
}

void MatchTracer::SetExitGameResp(const core::ExitGameRespInfo& resp) {
    if (enabled) m_traceData.exit_game_resp = resp;
}

void MatchTracer::AddRoleAttr(const core::RoleAttrs& attrs) {
    if (enabled) m_traceData.attr_data.push_back(attrs);
}

void MatchTracer::AddSkillTrace(core::MatchTraceSkillInfo info) {
    if (enabled) m_traceData.skill_infos.push_back(std::move(info));
}

void MatchTracer::AddConfigMD5(const std::vector<core::FileMD5>& digests) {
    if (!enabled) return;
    m_traceData.config_md5.insert(m_traceData.config_md5.end(), digests.begin(), digests.end());
}

void MatchTracer::FinishEntryList(int32_t turnID) {
    if (!enabled) return;
    const std::lock_guard guard(m_lock);
    if (!m_entryMap.emplace(turnID, std::move(m_curEntryList)).second) {
        throw ArgumentError(Format("The trace of turn {0} is filed already.", turnID));
    }
    // A vector that has been moved from has an unspecified content. Clearing it makes sure that
    // the next turn starts empty.
    m_curEntryList.clear();
}

void MatchTracer::DiscardEntryList(int32_t turnID) {
    if (!enabled) return;
    const std::lock_guard guard(m_lock);
    m_entryMap.erase(turnID);
}

void MatchTracer::Assemble() {
    if (!enabled) return;
    const std::lock_guard guard(m_lock);
    const auto take = [this](std::vector<core::MatchTraceEntry>& list) {
        std::move(list.begin(), list.end(), std::back_inserter(m_traceData.trace_data));
    };
    // The map yields its turns in ascending order, and the current list is newer than all of them.
    // So the entries keep the order of recording as long as turn IDs grow.
    for (auto& [_, list] : m_entryMap) take(list);
    m_entryMap.clear();
    take(m_curEntryList);
    m_curEntryList.clear();
}

}  // namespace hc
