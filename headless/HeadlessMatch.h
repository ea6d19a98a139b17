// Plays matches without a client, for tools, tests and benchmarks. MatchSetup describes a match, and HeadlessMatch
// plays it turn by turn. The tables must be loaded (see DataFolder).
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
    // One side's players, as ids of roles or computer players, and who controls them.
    struct Side {
        enum class Driver { Computer, Persons, OnePerson };  // Persons: one for each player; OnePerson: one for all

        std::vector<uint32_t> roles;
        Driver driver = Driver::Computer;
        uint32_t AIID = 0;                  // row of the AI table: how well the computer plays in a normal match
        std::vector<uint32_t> goalShows{};  // ids of goal shows, for every player whom a person controls
    };

    uint32_t seed = 1;
    core::MatchType type = core::MatchType::MT_NORMAL;
    core::LeagueType league = core::LeagueType::LT_PRACTISE;
    uint32_t seconds = 180;
    uint32_t shotClock = 0;      // seconds, only if isPvP; 0 for the default
    uint32_t overtimeLimit = 0;  // seconds, only if isPvP; 0 for no limit
    uint32_t turnLength = 50;    // milliseconds
    uint32_t gameMode = 0;       // id of a game mode, which sets type, league, time and scene; 0 for none
    bool isPvP = false;          // a match between persons, each with his own client
    bool trace = false;
    Side home, away;

    // Sets gameMode to the first game mode with this match type and level. Does nothing if there is none, or if the
    // type is MT_NORMAL, which needs no game mode.
    void ChooseGameMode(MatchLevel level = MatchLevel::Normal);
    core::MatchDetailData MatchData() const;
};

// A logger that only counts errors, and prints the first 20.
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
    // Creates the match. Throws ArgumentError if that fails; the log says why.
    explicit HeadlessMatch(const MatchSetup& setup);
    ~HeadlessMatch();

    // Plays one turn. `inputs` has one entry for each account, with the accounts of the home side first. An exception
    // ends only this turn and not the match, as on every client.
    void PlayTurn(std::span<const TurnInput> inputs = {});
    bool isOver() const;
    // Plays until the match is over. Returns false if it doesn't end within a generous number of turns. `persons` is
    // called before each turn, and returns the inputs.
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
