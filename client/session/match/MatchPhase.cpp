#include "client/session/match/MatchPhase.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "base/Debug.h"
#include "base/Find.h"

namespace hc {

namespace {

using enum MatchPhase;

struct RetryPolicy {
    MatchPhase phase;
    float seconds;           // time-out after which the client repeats its request
    int32_t retries;         // number of repeated requests before the client gives up, or offers to leave
    std::string_view words;  // key of the text that the player reads if the repetitions don't help; may be empty
};

constexpr int32_t kForEver = std::numeric_limits<int32_t>::max();

constexpr RetryPolicy kRetryPolicies[] = {
    {granted, 15, 0, "MATCH_NOT_BEGUN"},
    {preparing, 15, 0, "MATCH_NOT_BEGUN"},
    {returning, 5, 0, "STR_PVP_DISCONNECT"},
    {entering, 6, 1, "MATCH_OUT_OF_REACH"},
    {joining, 60, 0, ""},  // no text, because the player doesn't know of this match yet
    {loading, 120, 0, "MATCH_NOT_PLAYABLE"},
    {beginning, 10, 4, "MATCH_NOT_BEGUN"},  // another player may have a slow phone
    {catchingUp, 5, 2, "MATCH_SERVER_SILENT"},
    {playing, 5, 2, "MATCH_SERVER_SILENT"},
    {dismissed, 5, 0, "STR_PVP_DISCONNECT"},
    {reporting, 5, kForEver, ""},  // no text, because the client never gives up in this phase
};

const RetryPolicy* RetryPolicyIn(MatchPhase phase) {
    return FindBy(kRetryPolicies, &RetryPolicy::phase, phase);
}

// Returns nullopt if the phase waits for the player or for this device.
std::optional<NetworkConnType> AwaitedServerIn(MatchPhase phase) {
    switch (phase) {
        case joining:
        case loading:
            return std::nullopt;
        case entering:
        case catchingUp:
        case playing:
            return NetworkConnType::eGameServer;
        default:
            return NetworkConnType::ePlatformServer;
    }
}

}  // namespace

// Returns true only for `none`, and for a phase that the match hasn't reached before. A reconnection leads back through
// earlier phases, which isn't progress.
bool MatchProgress::set_phase(MatchPhase phase) {
    if (phase != m_phase) Debug::LogFormat("Match phase: {0}", phase);
    m_phase = phase;
    m_elapsed = 0;
    if (phase <= m_furthest && phase != none) return false;
    m_furthest = phase;
    m_timeouts = 0;
    return true;
}

void MatchProgress::ResetTimeout() {
    m_elapsed = 0;
    m_timeouts = 0;
}

bool MatchProgress::AdvanceTimeout(float seconds, bool isHeldBack) {
    const RetryPolicy* const policy = RetryPolicyIn(m_phase);
    if (!policy) return false;
    m_elapsed += seconds;
    if (m_elapsed < (isHeldBack ? RetryPolicyIn(loading) : policy)->seconds) return false;
    m_elapsed = 0;
    ++m_timeouts;
    return true;
}

void MatchProgress::RestartTimeout(NetworkConnType server) {
    if (server == AwaitedServerIn(m_phase)) m_elapsed = std::min(m_elapsed, 0.0f);
}

bool MatchProgress::isHopeless() const {
    const RetryPolicy* const policy = RetryPolicyIn(m_phase);
    return policy && m_timeouts > policy->retries;
}

bool MatchProgress::hasPlayed() const {
    return m_furthest >= catchingUp && m_phase >= entering && m_phase <= playing;
}

std::string_view MatchProgress::failureTextKey() const {
    // If the match was already running, uses the text for `playing`, even while a reconnection is in an earlier phase.
    const RetryPolicy* const policy = RetryPolicyIn(hasPlayed() ? playing : m_phase);
    return policy ? policy->words : std::string_view();
}

}  // namespace hc
