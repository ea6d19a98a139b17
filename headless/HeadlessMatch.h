// Plays matches without a client: describes one in a few words, makes it, and takes it turn by turn to its end. Tools,
// tests and benchmarks share it. The tables must be loaded (see DataFolder).
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "base/Debug.h"
#include "matchcore/engine/MatchDigest.h"
#include "matchcore/terms/MatchTypes.h"
#include "matchcore/terms/TurnInfo.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"

namespace hc {

class GameMatch;

struct MatchSetup {
    // Who plays on one side, by the ids of roles or computer players.
    struct Side {
        enum class Driver { Computer, Persons, OnePerson };  // a person for each player, or one for all of them

        std::vector<uint32_t> roles;
        Driver driver = Driver::Computer;
        uint32_t AIID = 0;                  // how well the computer plays them
        std::vector<uint32_t> goalShows{};  // that each person's player has
    };

    uint32_t seed = 1;
    core::MatchType type = core::MatchType::MT_NORMAL;
    core::LeagueType league = core::LeagueType::LT_PRACTISE;
    uint32_t seconds = 180;
    uint32_t shotClock = 0;      // seconds; 0 for the usual one
    uint32_t overtimeLimit = 0;  // seconds between persons; 0 for none
    uint32_t turnLength = 50;    // milliseconds
    uint32_t gameMode = 0;       // a row of the game modes, which then says type, league, time and scene; 0 for none
    bool isPvP = false;          // between persons, each at a client of his own
    bool trace = false;
    Side home, away;

    // A special mode takes its rules from the first game mode of its kind and level.
    void ChooseGameMode(MatchLevel level = MatchLevel::Normal);
    core::MatchDetailData MatchData() const;
};

// A log that keeps nothing but the number of errors, and shows the first few.
class ErrorCounter : public ILogger {
public:
    bool enabled() const override { return true; }
    void Log(std::string_view) override {}
    void LogWarning(std::string_view) override {}
    void LogError(std::string_view message) override;

    int errors = 0;
};

class HeadlessMatch {
public:
    // Throws ArgumentError when no match can be made; the log says why.
    explicit HeadlessMatch(const MatchSetup& setup);
    ~HeadlessMatch();

    // Inputs go to the account slots: persons of the home side first. What an exception leaves undone in a turn stays
    // undone, as on every client; the match goes on.
    void PlayTurn(std::span<const TurnInput> inputs = {});
    bool isOver() const;
    // Until it is over, or too long under way. False when it never ended. Persons are asked for their inputs in each
    // turn.
    bool PlayToEnd(const std::function<std::span<const TurnInput>()>& persons = {});

    GameMatch& match() { return *m_match; }
    int turns() const { return m_turns; }
    int exceptions() const { return m_exceptions; }
    uint64_t digest() const { return m_digest.value(); }

private:
    std::unique_ptr<GameMatch> m_match;
    TurnInfo m_turn;
    MatchDigest m_digest;
    int m_turns = 0;
    int m_exceptions = 0;
    int m_mostTurns;
};

}  // namespace hc
