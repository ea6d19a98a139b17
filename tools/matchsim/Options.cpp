/*
 * Turns the command line into the settings of a run. The constructor takes one option at a time
 * and stores its value; RolesOf() and Mode() convert the texts of players and modes and throw
 * ArgumentError for wrong ones. ChooseTeams() then fills in what depends on the mode, so it has to
 * run after the last option: --mode may come after --home.
 */
#include "tools/matchsim/Options.h"

#include <algorithm>
#include <random>

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/fixmath/Random.h"

namespace hc::matchsim {

namespace {

std::vector<uint32_t> RolesOf(std::string_view text) {
    std::vector<uint32_t> ids;
    for (const std::string_view part : Split(text, ',')) ids.push_back(ParseOr<uint32_t>(part));
    // Refuses a fourth ID and an ID of 0: '1001,1003,1009' gives three IDs, while '1001,0' throws.
    if (ids.size() > 3 || std::ranges::count(ids, 0u) > 0) {
        throw ArgumentError(Format("A team has one to three IDs, separated by commas, not '{0}'.", text));
    }
    return ids;
}

core::MatchType Mode(std::string_view text) {
    const auto mode = EnumValue<core::MatchType>(text);
    if (!mode) throw ArgumentError(Format("There is no mode '{0}'.", text));
    return *mode;
}

// Chooses the players of a side if the command line names none.
void ChooseTeams(MatchSetup& setup) {
    using enum core::MatchType;
    // These two modes get three players on each side. A side that already has roles keeps them, so
    // the user can name just one of the teams.
    const bool isTeamGame = setup.type == MT_NORMAL || setup.type == MT_1V1PLUS;
    const bool hasShooter = setup.type == MT_REBOUND_STORM;
    if (setup.home.roles.empty()) {
        setup.home.roles = isTeamGame ? std::vector<uint32_t>{1001, 1003, 1009} : std::vector<uint32_t>{1006};
    }
    if (setup.away.roles.empty()) {
        setup.away.roles = isTeamGame   ? std::vector<uint32_t>{1002, 1004, 1010}
                           : hasShooter ? std::vector<uint32_t>{1006, 1003}
                                        : std::vector<uint32_t>{1006};
    }
    // Most special modes are made for a person against the computer. There, a simulated person plays for the home side.
    const bool needsPerson = !isTeamGame && setup.type != MT_MASSBALL && setup.type != MT_GRABPOINT;
    if (needsPerson) setup.home.driver = MatchSetup::Side::Driver::OnePerson;
}

}  // namespace

Options::Options(CommandLine& line) {
    // The seed alone can't tell whether the user chose it, because he may also ask for the
    // default, 1.
    bool hasSeed = false;
    while (line.HasMore()) {
        if (line.Take("--log")) {
            log = true;
        } else if (line.Take("--watch")) {
            watch = true;
        } else if (line.Take("--fuzz")) {
            fuzz = true;
        } else if (line.Take("--seed")) {
            // The upper limit keeps the first seed positive when Person converts it to int32_t.
            setup.seed = line.Number(1, INT32_MAX - 1);
            hasSeed = true;
        } else if (line.Take("--count")) {
            count = line.Number(1, 10'000'000);
        } else if (line.Take("--jobs")) {
            jobs = line.Number(1, 256);
        } else if (line.Take("--time")) {
            setup.seconds = line.Number(1, 3600);
        } else if (line.Take("--level")) {
            level = static_cast<MatchLevel>(line.Number(1, 3));
        } else if (line.Take("--home")) {
            setup.home.roles = RolesOf(line.Text());
        } else if (line.Take("--away")) {
            setup.away.roles = RolesOf(line.Text());
        } else if (line.Take("--home-ai")) {
            setup.home.AIID = line.Number(0, 99999);
        } else if (line.Take("--away-ai")) {
            setup.away.AIID = line.Number(0, 99999);
        } else if (line.Take("--mode")) {
            setup.type = Mode(line.Text());
        } else {
            line.Refuse();
        }
    }
    ChooseTeams(setup);
    // The remainder is 0 to 999999, so the seed is between 1 and 1000000. With --log, the default
    // seed stays.
    if (watch && !hasSeed) setup.seed = 1 + std::random_device()() % 1'000'000;
}

}  // namespace hc::matchsim
