// The timing bar of a jump shot. It fills from the wind-up to the release of the ball; where the player lets go of the
// button decides what is added to the shot's rate, and the grade that the screen shows. Counts match time only.
#pragma once

#include <string_view>

#include "base/EnumNames.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

struct ArticleStrength;

class ShootStrength {
public:
    enum class Mode : int32_t { Normal, Absolute };  // Absolute: the shot goes in, or it doesn't
    enum class Opportunity : int32_t { Perfect, Bad, Normal };

    // Without at least four sections there is no bar: nothing is added, and the grade is Normal.
    explicit ShootStrength(const ArticleStrength* sections);

    void Begin();
    void Update(IM::Number deltaTime);
    void Stop();
    void End();
    Opportunity GetShootOpportunity() const;
    // What the table says of the moment at which the bar stopped; empty without a bar.
    std::string_view remark() const { return m_remark; }

    bool running() const { return _running; }
    void set_running(bool value);
    // The fill that the screen shows: up to the middle of the perfect section, and back again after it.
    IM::Number ratio_show() const { return _ratio_show; }
    // What the screen shows to a finger that is heard so many seconds after the last update. The turn that hears him
    // counts the time of the one before. The fill runs smoothly through these steps, but stays in the section that
    // counts.
    struct BarState {
        IM::Number fill;
        bool isLate;  // the fill falls, and the last good section is over
    };
    BarState BarStateIn(IM::Number seconds, IM::Number turnLength) const;

    bool showEffect = false;  // the grade of the latest stop may be shown
    bool unfinished = false;  // a wind-up is under way
    Mode mode = Mode::Normal;
    IM::Number rate_adjustment;
    const ArticleStrength* config;
    IM::Number total_seconds;

private:
    IM::Number FillAt(IM::Number elapsed) const;

    bool _running = false;
    bool _auto_stop = false;  // let go before the bar began
    IM::Number _elapsed_time;
    IM::Number _ratio;
    IM::Number _ratio_show;
    std::string_view m_remark;
};

}  // namespace hc
