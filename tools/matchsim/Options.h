// The command line of matchsim.
#pragma once

#include <string_view>

#include "base/CommandLine.h"
#include "headless/HeadlessMatch.h"

namespace hc::matchsim {

struct Options {
    static constexpr std::string_view USAGE = R"(Usage: matchsim [OPTION...]
Simulates matches between two computer teams. Prints a line of JSON for each match, then totals and averages.

  --count N              number of matches (1)
  --seed N               random seed of the first match (1); each further match adds 1
  --jobs N               number of matches that run in parallel (1)
  --time SECONDS         length of an MT_NORMAL or MT_1V1PLUS match (180); other modes set their own
  --mode NAME            MT_NORMAL (the default), MT_1V1PLUS, MT_BULLFIGHT, MT_MASSBALL, MT_GRABZONE, MT_GRABPOINT,
                         MT_BLOCK_STORM or MT_REBOUND_STORM; if a mode needs a person, the home side has a simulated one
  --level 1|2|3          difficulty: easy, normal or hard (2); no effect in MT_NORMAL and MT_1V1PLUS
  --home ID[,ID[,ID]]    players of the home team, by their IDs in the tables RoleBase and NPC
  --away ID[,ID[,ID]]    players of the away team
  --home-ai N            how well the home team plays in MT_NORMAL or MT_1V1PLUS: a row of the table AI (0)
  --away-ai N            the same for the away team

Instead of statistics:
  --log                  describes one match in words
  --watch                the same in real time; without --seed, each match is different
  --fuzz                 plays matches with random teams, rules and inputs, each of them twice, and reports errors
)";

    // Throws ArgumentError, with a message for the user, if an argument is wrong.
    explicit Options(CommandLine& line);

    MatchSetup setup;                       // of the first match; each further match has the next seed
    MatchLevel level = MatchLevel::Normal;  // difficulty of a special mode
    uint32_t count = 1;
    uint32_t jobs = 1;
    bool log = false;
    bool watch = false;  // prints one match in real time; without --seed, each run plays a different match
    bool fuzz = false;
};

}  // namespace hc::matchsim
