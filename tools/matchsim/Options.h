// The command line of matchsim.
#pragma once

#include <string_view>

#include "base/CommandLine.h"
#include "headless/HeadlessMatch.h"

namespace hc::matchsim {

struct Options {
    static constexpr std::string_view USAGE =
        "matchsim [--seed N] [--count N] [--mode NAME] [--time SECONDS] [--home ID,ID,ID] [--away ID,ID,ID]\n"
        "         [--level 1|2|3] [--home-ai N] [--away-ai N] [--jobs N] [--log | --watch | --fuzz]\n"
        "Plays matches between two computer teams and prints each as one line, and their averages at the end.\n"
        "--mode is MT_NORMAL, MT_1V1PLUS, MT_BULLFIGHT, MT_MASSBALL, MT_GRABZONE, MT_GRABPOINT, MT_BLOCK_STORM or\n"
        "MT_REBOUND_STORM. In one that needs a person, a simulated one plays for the home side.\n"
        "--log tells one match in words instead; --watch does so at the pace of play.\n"
        "--fuzz puts random players into random hands, plays each match twice, and tells what went wrong.\n";

    // Throws ArgumentError with a message for the user.
    explicit Options(CommandLine& line);

    MatchSetup setup;                       // of the first match; each further match has the next seed
    MatchLevel level = MatchLevel::Normal;  // difficulty of a special mode
    uint32_t count = 1;
    uint32_t jobs = 1;
    bool log = false;
    bool watch = false;  // a new match each time, unless a seed is given
    bool fuzz = false;
};

}  // namespace hc::matchsim
