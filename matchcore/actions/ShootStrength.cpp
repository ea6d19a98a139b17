/*
 * Turns the time since a shot began into a share of the bar, and that share into a bonus, a remark
 * and a grade. Begin() clears the last bonus, Update() moves the bar, and Stop(), End() or a full
 * bar ends it through set_running(false), which reads the bonus from the section reached. The
 * bonus stays readable until the next Begin().
 */
#include "matchcore/actions/ShootStrength.h"

#include <utility>

#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/fixmath/Math.h"

namespace hc {

using IM::Math;
using IM::Number;

ShootStrength::ShootStrength(const ArticleStrength* sections)
    : config(sections && sections->sections.size() >= 4 ? sections : nullptr) {}

void ShootStrength::Begin() {
    _elapsed_time = _ratio = _ratio_show = rate_adjustment = Number::zero;
    _running = true;
    unfinished = true;
    if (_auto_stop) {
        set_running(false);
        showEffect = true;
    }
}

void ShootStrength::Update(Number deltaTime) {
    if (!_running) return;
    _elapsed_time += deltaTime;
    _ratio = _elapsed_time / total_seconds;
    if (config) _ratio_show = FillAt(_elapsed_time);
    if (_ratio >= Number::one) {
        _ratio = Number::one;
        set_running(false);
    }
}

Number ShootStrength::FillAt(Number elapsed) const {
    const Number begin = config->sections[1].end_time;
    // The peak is the middle of the third section, as a share of the bar. With ends at 0.5 and 0.7
    // it is 0.6, so in a one-second bar the fill is 0.5 at 0.3 s, and again at 0.9 s.
    const Number peak = begin + (config->sections[2].end_time - begin) / Number::two;
    const Number ratio = elapsed / (peak * total_seconds);
    return ratio >= Number::one ? Number::two - ratio : ratio;
}

ShootStrength::BarState ShootStrength::BarStateIn(Number seconds, Number turnLength) const {
    if (!config) return {_ratio_show, false};
    const Number turns = Number::FromInt((seconds / turnLength).floor());
    const Number counted = _running ? (_elapsed_time + turnLength * turns) / total_seconds : _ratio;
    const bool isLate = counted > config->sections[3].end_time;
    if (!_running) return {_ratio_show, isLate};
    Number begin, end;
    for (const ArticleStrength::Section& section : config->sections) {
        begin = std::exchange(end, section.end_time);
        if (counted <= end) break;
    }
    // Runs from half a turn before the counted moment to half a turn after it; the clamp then
    // keeps it in that moment's section.
    const Number smooth = _elapsed_time + seconds - turnLength / Number::two;
    return {FillAt(Math::Clamp(smooth, begin * total_seconds, end * total_seconds)), isLate};
}

void ShootStrength::set_running(bool value) {
    if (!value && _running) {
        rate_adjustment = Number::zero;
        m_remark = {};
        Number begin = Number::min;
        for (size_t i = 0; config && i < config->sections.size(); ++i) {
            const ArticleStrength::Section& section = config->sections[i];
            // Both ends count and the first match wins, so a ratio exactly on a border belongs to
            // the earlier section.
            if (_ratio >= begin && _ratio <= section.end_time) {
                const Number absolute = section.section == 1 ? Number::minus_one : Number::one;
                rate_adjustment = mode == Mode::Absolute ? absolute : section.value;
                m_remark = section.tip_icon;
                break;
            }
            begin = section.end_time;
        }
    }
    _running = value;
}

void ShootStrength::Stop() {
    // Tested before set_running() clears the flag. The early release is remembered until End(), so
    // that Begin() stops the new bar at ratio 0.
    if (!_running) _auto_stop = true;
    set_running(false);
    showEffect = true;
}

void ShootStrength::End() {
    _auto_stop = false;
    unfinished = false;
    set_running(false);
    showEffect = false;
}

ShootStrength::Opportunity ShootStrength::GetShootOpportunity() const {
    if (!config) return Opportunity::Normal;
    const auto end = [this](size_t i) { return config->sections[i].end_time; };
    if (end(1) <= _ratio && _ratio <= end(2)) return Opportunity::Perfect;
    return _ratio <= end(0) || _ratio >= end(3) ? Opportunity::Bad : Opportunity::Normal;
}

}  // namespace hc
