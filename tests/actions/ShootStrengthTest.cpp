#include "matchcore/actions/ShootStrength.h"

#include <gtest/gtest.h>

#include "matchcore/config/ActionTuningConfigs.h"

namespace hc {

namespace {

using IM::Number;
using enum ShootStrength::Opportunity;

// Returns the sections of a shot bar: red, yellow, green, yellow, red.
ArticleStrength Bar() {
    ArticleStrength bar;
    for (const auto& [end, colour, value] :
         {std::tuple(300, 1u, -200), std::tuple(450, 2u, -50), std::tuple(550, 3u, 100), std::tuple(800, 2u, -60),
          std::tuple(1000, 1u, -300)}) {
        bar.sections.push_back({Number::Parts(0, end), colour, Number::Parts(0, value), {}});
    }
    return bar;
}

}  // namespace

TEST(ShootStrength, ReleaseTimeDeterminesGradeAndHitRate) {
    const ArticleStrength sections = Bar();
    struct Case {
        int percent;  // when the player releases the button, in percent of the bar's time
        ShootStrength::Opportunity grade;
        int rate;  // change of the hit rate, in thousandths
        int fill;  // how full the bar is on screen, in percent
    };
    for (const Case& c : {
             Case{20, Bad, -200, 40},
             Case{25, Bad, -200, 50},
             Case{30, Bad, -200, 60},  // a border belongs to the section before it
             Case{35, Normal, -50, 70},
             Case{50, Perfect, 100, 100},
             Case{70, Normal, -60, 60},
             Case{75, Normal, -60, 50},
             Case{90, Bad, -300, 20},
         }) {
        SCOPED_TRACE(c.percent);
        ShootStrength bar(&sections);
        bar.total_seconds = Number::FromInt(100);
        bar.Begin();
        bar.Update(Number::FromInt(c.percent));
        bar.Stop();
        EXPECT_EQ(bar.GetShootOpportunity(), c.grade);
        EXPECT_EQ(bar.rate_adjustment, Number::Parts(0, c.rate));
        EXPECT_NEAR(static_cast<double>(bar.ratio_show()), c.fill / 100.0, 0.01);
        EXPECT_TRUE(bar.showEffect && bar.unfinished && !bar.running());
        bar.End();
        EXPECT_FALSE(bar.showEffect || bar.unfinished);
    }
}

TEST(ShootStrength, MissingOrTooEarlyReleaseLowersHitRate) {
    const ArticleStrength sections = Bar();
    ShootStrength bar(&sections);
    bar.total_seconds = Number::one;
    bar.Stop();  // before the bar began
    bar.Begin();
    EXPECT_FALSE(bar.running());
    EXPECT_EQ(bar.rate_adjustment, Number::Parts(0, -200));
    bar.End();
    bar.Begin();
    bar.Update(Number::two);
    EXPECT_FALSE(bar.running());
    EXPECT_EQ(bar.rate_adjustment, Number::Parts(0, -300));
}

TEST(ShootStrength, TimingHasNoEffectUnlessBarHasAllSections) {
    ArticleStrength sections = Bar();
    sections.sections.resize(3);
    for (const ArticleStrength* config : {static_cast<const ArticleStrength*>(nullptr), &std::as_const(sections)}) {
        ShootStrength bar(config);
        bar.total_seconds = Number::one;
        bar.Begin();
        bar.Update(Number::half);
        bar.Stop();
        EXPECT_EQ(bar.rate_adjustment, Number::zero);
        EXPECT_EQ(bar.GetShootOpportunity(), Normal);
    }
}

}  // namespace hc
