#include "client/session/match/MatchPhase.h"

#include <limits>

#include "base/Debug.h"
#include "base/Find.h"

namespace hc {

namespace {

using enum MatchPhase;

struct Patience {
    MatchPhase phase;
    float seconds;           // of silence, before it asks again
    int32_t questions;       // so often; then it gives up
    std::string_view words;  // and says this
};

constexpr int32_t kForEver = std::numeric_limits<int32_t>::max();

constexpr Patience kPatienceByPhase[] = {
    {granted, 15, 0, "MATCH_NOT_BEGUN"},
    {preparing, 15, 0, "MATCH_NOT_BEGUN"},
    {returning, 5, 0, "STR_PVP_DISCONNECT"},
    {entering, 6, 1, "MATCH_OUT_OF_REACH"},
    {joining, 60, 0, ""},                     // of which the player knows nothing
    {loading, 120, 0, "MATCH_NOT_PLAYABLE"},  // by this machine
    {beginning, 10, 4, "MATCH_NOT_BEGUN"},    // somebody may have a slow phone
    {catchingUp, 5, 2, "MATCH_SERVER_SILENT"},
    {playing, 5, 2, "MATCH_SERVER_SILENT"},
    {dismissed, 5, 0, "STR_PVP_DISCONNECT"},
    {reporting, 5, kForEver, ""},  // the end of the match is being shown, and offers the way out
};

const Patience* PatienceIn(MatchPhase phase) {
    return FindBy(kPatienceByPhase, &Patience::phase, phase);
}

}  // namespace

// A line that is mended leads back through phases that were left. Only a match that goes further has been helped.
bool MatchProgress::set_phase(MatchPhase phase) {
    if (phase != m_phase) Debug::LogFormat("Match phase: {0}", phase);
    m_phase = phase;
    m_silence = 0;
    if (phase <= m_furthest && phase != none) return false;
    m_furthest = phase;
    m_asked = 0;
    return true;
}

void MatchProgress::NoteNews() {
    m_silence = 0;
    m_asked = 0;
}

bool MatchProgress::IsOverdue(float seconds, bool isHeldBack) {
    const Patience* const patience = PatienceIn(m_phase);
    if (!patience) return false;
    m_silence += seconds;
    if (m_silence < (isHeldBack ? PatienceIn(loading) : patience)->seconds) return false;
    m_silence = 0;
    ++m_asked;
    return true;
}

bool MatchProgress::isHopeless() const {
    const Patience* const patience = PatienceIn(m_phase);
    return patience && m_asked > patience->questions;
}

bool MatchProgress::hasPlayed() const {
    return m_furthest >= catchingUp && m_phase >= entering && m_phase <= playing;
}

std::string_view MatchProgress::lastWords() const {
    // Whoever has played has lost more than a way in.
    const Patience* const patience = PatienceIn(hasPlayed() ? playing : m_phase);
    return patience ? patience->words : std::string_view();
}

}  // namespace hc
