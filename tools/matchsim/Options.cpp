#include "tools/matchsim/Options.h"

#include <random>

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/fixmath/Random.h"

namespace hc::matchsim {

namespace {

uint32_t Number(std::string_view option, std::string_view text, uint32_t least, uint32_t most) {
    const auto number = ParseNumber<uint32_t>(text);
    if (!number || *number < least || *number > most) {
        throw ArgumentError(Format("{0} wants a number from {1} to {2}, not '{3}'.", option, least, most, text));
    }
    return *number;
}

std::vector<uint32_t> Team(std::string_view option, std::string_view text) {
    std::vector<uint32_t> ids;
    for (const std::string_view part : Split(text, ',')) ids.push_back(Number(option, part, 1, 99999));
    if (ids.size() > 3) throw ArgumentError(Format("{0} wants at most three players.", option));
    return ids;
}

// Who plays when nobody is named.
void ChooseTeams(MatchSetup& setup) {
    using enum core::MatchType;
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
    // These are made for a person against the computer. In the others two computer players are a match for each other.
    const bool needsPerson = !isTeamGame && setup.type != MT_MASSBALL && setup.type != MT_GRABPOINT;
    if (needsPerson) setup.home.driver = MatchSetup::Side::Driver::OnePerson;
}

}  // namespace

Options::Options(const std::vector<std::string_view>& arguments) {
    bool hasSeed = false;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view option = arguments[i];
        if (option == "--log" || option == "--watch" || option == "--fuzz") {
            (option == "--log" ? log : option == "--watch" ? watch : fuzz) = true;
            continue;
        }
        if (i + 1 == arguments.size()) throw ArgumentError(Format("{0}: unknown, or without its value.", option));
        const std::string_view value = arguments[++i];
        if (option == "--seed") {
            setup.seed = Number(option, value, 1, INT32_MAX - 1);
            hasSeed = true;
        } else if (option == "--count") {
            count = Number(option, value, 1, 10'000'000);
        } else if (option == "--jobs") {
            jobs = Number(option, value, 1, 256);
        } else if (option == "--time") {
            setup.seconds = Number(option, value, 1, 3600);
        } else if (option == "--home") {
            setup.home.roles = Team(option, value);
        } else if (option == "--away") {
            setup.away.roles = Team(option, value);
        } else if (option == "--home-ai") {
            setup.home.AIID = Number(option, value, 0, 99999);
        } else if (option == "--away-ai") {
            setup.away.AIID = Number(option, value, 0, 99999);
        } else if (option == "--mode") {
            const auto mode = EnumValue<core::MatchType>(value);
            if (!mode) throw ArgumentError(Format("There is no mode '{0}'. The usual one is MT_NORMAL.", value));
            setup.type = *mode;
        } else {
            throw ArgumentError(Format("There is no option {0}.", option));
        }
    }
    ChooseTeams(setup);
    if (watch && !hasSeed) setup.seed = 1 + std::random_device()() % 1'000'000;
}

}  // namespace hc::matchsim
