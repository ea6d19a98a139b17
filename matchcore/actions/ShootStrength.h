// The timing bar of a jump shot. It runs until the ball leaves the hand, and is divided into sections. The section in
// which the player lets go of the button decides what is added to the shot's success rate, and which grade is
// displayed. The bar advances only with the updates of the match, so a device's frame rate has no effect on the shot.
#pragma once

#include <string_view>

#include "base/EnumNames.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

struct ArticleStrength;

class ShootStrength {
public:
    enum class Mode : int32_t { Normal, Absolute };  // Absolute: the bar alone decides whether the shot goes in
    enum class Opportunity : int32_t { Perfect, Bad, Normal };

    // `sections` may be nullptr. With fewer than four there is no bar: nothing is added, and the grade is Normal.
    explicit ShootStrength(const ArticleStrength* sections);

    void Begin();
    void Update(IM::Number deltaTime);
    void Stop();
    void End();
    Opportunity GetShootOpportunity() const;
    // Returns a remark on the timing for display, such as "early". Empty without a bar.
    std::string_view remark() const { return m_remark; }

    bool running() const { return _running; }
    void set_running(bool value);
    // Returns the fill to display. It rises until the middle of the perfect section, and then falls.
    IM::Number ratio_show() const { return _ratio_show; }
    // How to draw the bar at a moment between two updates.
    struct BarState {
        IM::Number fill;
        bool isLate;  // whether the release comes too late, so that it is graded Bad
    };
    // Returns how to draw the bar if a release of the button now would take effect `seconds` after the last update.
    // Updates are `turnLength` seconds apart. Between them, the fill moves smoothly, but it stays in the section that
    // would grade this release.
    BarState BarStateIn(IM::Number seconds, IM::Number turnLength) const;

    bool showEffect = false;  // whether the grade may be displayed: true after the bar has stopped
    bool unfinished = false;  // whether a shot is under way: true from Begin() to End()
    Mode mode = Mode::Normal;
    IM::Number rate_adjustment;
    const ArticleStrength* config;
    IM::Number total_seconds;

private:
    IM::Number FillAt(IM::Number elapsed) const;

    bool _running = false;
    bool _auto_stop = false;  // the button was let go before the bar began
    IM::Number _elapsed_time;
    IM::Number _ratio;
    IM::Number _ratio_show;
    std::string_view m_remark;
};

}  // namespace hc
