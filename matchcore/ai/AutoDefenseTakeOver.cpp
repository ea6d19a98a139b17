/*
 * Measures how long a player goes without control during play, and sets m_inTakeOver once that
 * exceeds MAX_UNCONTROL_TIME. SetControlled() marks just the next Update(), which uses up the
 * mark, so it has to be called again before each update while control lasts.
 */
#include "matchcore/ai/AutoDefenseTakeOver.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"

namespace hc {

using IM::Number;

AutoDefenseTakeOver::AutoDefenseTakeOver(GameMatch& match) : _match(match) {
    const std::string setting = match.tables->common.GetString("gDefenseAIWait");
    Number seconds;
    try {
        // Parsing into a local variable keeps the default intact when the text is rejected.
        if (!setting.empty() && Number::TryParse(setting, seconds)) MAX_UNCONTROL_TIME = seconds;
    } catch (const FormatError&) {
        // For a malformed fraction, such as "1.x", TryParse() throws instead of returning false. The default time
        // stays.
    }
}

void AutoDefenseTakeOver::set_Enabled(bool value) {
    Debug::LogFormat("AutoDefenseTakeOver, Set enable: {0}", value);
    // Enabling begins in take-over at once, without waiting. The first controlled update during
    // play ends it.
    _enabled = m_inTakeOver = value;
    _isControlled = false;
    _uncontrolTime = Number::zero;
}

void AutoDefenseTakeOver::SetControlled() {
    _isControlled = true;
    _uncontrolTime = Number::zero;
}

void AutoDefenseTakeOver::Update(Number deltaTime) {
    if (!_enabled) return;
    if (_match.curState() != MatchStateType::ePlaying) {
        m_inTakeOver = false;
        // Time outside play does not count, so the wait starts afresh when play resumes.
        _uncontrolTime = Number::zero;
    } else if (_isControlled) {
        if (m_inTakeOver) Debug::Log("AutoDefenseTakeOver, Resume.");
        m_inTakeOver = false;
    } else {
        _uncontrolTime += deltaTime;
        if (!m_inTakeOver && _uncontrolTime > MAX_UNCONTROL_TIME) {
            m_inTakeOver = true;
            Debug::Log("AutoDefenseTakeOver, Take over.");
        }
    }
    _isControlled = false;
}

}  // namespace hc
