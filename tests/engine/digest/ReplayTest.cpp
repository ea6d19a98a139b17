// Replays 60 recorded matches, and compares what clients compare during a match: players, balls, the match's state and
// its random numbers. Each recording holds what was pressed, and a check byte for every 20th turn.
//
// All clients must compute the same match. The recordings don't come from another client, but from a build of this
// engine that computed everything as the other clients do, without the fixes in `kKnownDifferences`. The players are
// simulated people. The last three matches end soon after a missed lob.
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "headless/HeadlessMatch.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/engine/digest/KeptTables.h"

namespace hc {

namespace {

constexpr size_t kCheckInterval = 20;  // turns

// Recordings that this engine doesn't reproduce, because it has fixed a fault that the other clients still have. Each
// entry has the recording's number, counted from 1, and the turn of the first check that fails.
constexpr std::pair<size_t, size_t> kKnownDifferences[] = {
    // A jump shot that begins a step before the rim. With the fault, it hardly ever goes in. Without it, a well-timed
    // shot usually does.
    {6, 4260},
    {14, 4160},
    // A pass whose animation ends before the ball has left the hand. With the fault, the passer keeps the ball. Without
    // it, he still throws the ball.
    {27, 2060},
};

// A recorded match. It takes three lines of the file: the set-up and the result; the changes of the players' inputs;
// and the check bytes in hexadecimal.
struct Recording {
    struct Change {
        size_t turn, slot;
        uint32_t input;
    };

    MatchSetup setup;
    size_t turns = 0;
    int home = 0, away = 0;  // points
    std::vector<Change> changes;
    std::string checks;

    bool Read(std::istream& file) {
        size_t size = 0, count = 0;
        if (!(file >> setup.seed >> setup.seconds >> size)) return false;
        setup.isPvP = true;
        setup.league = core::LeagueType::LT_REGULAR;
        setup.overtimeLimit = 60;
        for (MatchSetup::Side* side : {&setup.home, &setup.away}) {
            side->driver = MatchSetup::Side::Driver::Persons;
            side->roles.resize(size);
            for (uint32_t& role : side->roles) file >> role;
        }
        file >> turns >> home >> away >> count;
        changes.resize(count);
        size_t turn = 0;
        for (Change& change : changes) {
            file >> change.turn >> change.slot >> change.input;
            change.turn = turn += change.turn;  // the file has the number of turns since the previous change
        }
        return static_cast<bool>(file >> checks);
    }
};

std::string CheckByte(const GameMatch& match) {
    uint64_t value = 0xcbf29ce484222325;
    const auto add = [&value](int32_t part) {
        value = (value ^ static_cast<uint32_t>(part)) * 0x100000001b3;
        value ^= value >> 32;
    };
    const auto addPosition = [&add](const IM::Vector3& position) {
        add(position.x.raw);
        add(position.y.raw);
        add(position.z.raw);
    };
    for (const Player* player : *match.playerMgr) {
        addPosition(player->position());
        add(player->rotation().eulerAngles().y.raw);
        add(static_cast<int32_t>(player->m_StateMachine->curStateType()));
    }
    for (const auto& ball : match.mCurScene->balls) {
        addPosition(ball->position());
        add(static_cast<int32_t>(ball->m_ballState()));
    }
    add(static_cast<int32_t>(match.curState()));
    add(match.m_random->curState());
    return Format("{0:x2}", value >> 24 & 0xff);
}

// Replays a recording. Returns the turn of the first check that fails, or the last turn if only the result differs.
// Returns 0 if the match is the same as the recorded one.
size_t FirstDifference(const Recording& recording) {
    HeadlessMatch game(recording.setup);
    std::vector<TurnInput> inputs(recording.setup.home.roles.size() + recording.setup.away.roles.size());
    auto change = recording.changes.begin();
    for (size_t turn = 1; turn <= recording.turns; ++turn) {
        for (; change != recording.changes.end() && change->turn == turn; ++change) {
            inputs.at(change->slot) = TurnInput::Unpack(change->input);
        }
        game.PlayTurn(inputs);
        if (turn % kCheckInterval != 0) continue;
        if (recording.checks.substr((turn / kCheckInterval - 1) * 2, 2) != CheckByte(game.match())) return turn;
    }
    const GameMatch& match = game.match();
    return match.m_homeScore() == recording.home && match.m_awayScore() == recording.away ? 0 : recording.turns;
}

}  // namespace

TEST(RecordedMatches, RunAsOnOtherClients) {
    const KeptTables tables;
    std::istringstream file(ZipReader::OfFile(DIGEST_FOLDER "/matches.zip").Read(0));
    size_t count = 0, differing = 0;
    std::string list;
    for (Recording recording; recording.Read(file); recording = {}) {
        ++count;
        const size_t turn = FirstDifference(recording);
        if (turn == 0 || std::ranges::count(kKnownDifferences, std::pair(count, turn)) > 0) continue;
        ++differing;
        FormatTo(list, " {0} ({1})", count, turn);
    }
    EXPECT_EQ(count, 60u);
    EXPECT_EQ(differing, 0u) << Format(
        "A rule has changed: {0} of {1} recorded matches take another course. These do, from that turn on:{2}\n{3}",
        differing, count, list, tables.Advice());
}

}  // namespace hc
