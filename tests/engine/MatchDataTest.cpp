/*
 * Checks what a match makes of the data it is created from and of the turns it receives. Bad match
 * data has to stop the factory, which returns null and logs an error, whereas a bad turn must
 * leave a running match as it was. The tests start from valid data, change one thing and compare
 * the log, the counters or a digest of the match. The digest is folded after every turn, so a
 * difference that lasts for one turn shows up too.
 */
#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "matchcore/engine/GameMatchFactory.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/Team.h"
#include "tests/base/LogRecorder.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

// Keeps the lines that were logged as errors and drops the rest, so a reason that appears only in
// a warning or a note doesn't satisfy a test.
std::string Errors(LogRecorder& log) {
    std::string errors;
    for (const std::string& line : log.Take()) {
        if (line.starts_with("error: ")) errors += line + "\n";
    }
    return errors;
}

}  // namespace

// A match with invalid data isn't created, and the log contains the reason.
TEST(MatchData, MatchWithInvalidDataIsntCreated) {
    // The reason is a part of the expected error message, and the function turns valid data into
    // data that must be refused for this reason.
    struct Case {
        const char* reason;
        std::function<void(core::MatchDetailData&)> spoil;
    };
    // Each case starts from a valid match of one against one. The first gives one side six roles,
    // which makes 6 + 1 = 7 players. Both seeds are refused because the generator would repeat a
    // single number; 2147483647 is 2^31 - 1. The last case uses the role id 14711, whose digits
    // contain the reason 4711, so a message that names the whole id matches.
    for (const Case& c : {
             Case{"7 players are more than 6",
                  [](auto& data) { data.role_players[0].roles.resize(6, data.role_players[0].roles[0]); }},
             Case{"The random seed 0 gives one number for ever", [](auto& data) { data.random_seed = 0; }},
             Case{"The random seed 2147483647 gives", [](auto& data) { data.random_seed = 2147483647; }},
             Case{"update_interval", [](auto& data) { data.update_interval = 0; }},
             Case{"A turn of 3000 ms", [](auto& data) { data.update_interval = 3000; }},
             Case{"MT_MASSBALL needs a player on either side",
                  [](auto& data) {
                      data.match_type = core::MatchType::MT_MASSBALL;
                      // Removes the last entry of the player list, which leaves one side empty.
                      data.role_players.pop_back();
                  }},
             Case{"needs a shooter", [](auto& data) { data.match_type = core::MatchType::MT_REBOUND_STORM; }},
             Case{"needs a person",
                  [](auto& data) {
                      // Here the data is replaced as a whole, because both sides have to be driven
                      // by the computer for the match to lack a person.
                      MatchSetup setup = OneOnOne();
                      setup.type = core::MatchType::MT_BULLFIGHT;
                      setup.home.driver = setup.away.driver = MatchSetup::Side::Driver::Computer;
                      data = setup.MatchData();
                  }},
             Case{"gamemodeId:4711", [](auto& data) { data.game_mode_id = 4711; }},
             Case{"No scene config: 4711", [](auto& data) { data.scene_id = 4711; }},
             Case{"Scene", [](auto& data) { data.scene_id = 0; }},
             Case{"MT_NONE", [](auto& data) { data.match_type = core::MatchType::MT_NONE; }},
             Case{"4711", [](auto& data) { data.role_players[0].roles[0].id = 14711; }},
         }) {
        core::MatchDetailData data = OneOnOne().MatchData();
        c.spoil(data);
        // The recorder starts after the data has been spoilt, right before the match is created,
        // so it hears the messages of this case alone.
        LogRecorder log;
        EXPECT_EQ(GameMatchFactory::Instance().CreateMatch(data), nullptr) << c.reason;
        EXPECT_NE(Errors(log).find(c.reason), std::string::npos) << c.reason;
    }
    // The same data without any change must give a match. Otherwise the cases above could fail for
    // a reason they all share.
    EXPECT_NE(GameMatchFactory::Instance().CreateMatch(OneOnOne().MatchData()), nullptr);
}

TEST(MatchData, SyncCheckIsEnabledPerMatch) {
    MatchSetup setup = OneOnOne();
    setup.isPvP = true;
    // Both matches exist before either begins. If the flag were shared between matches, the second
    // Begin() would switch it off for the first, or the first would switch it on for the second.
    const auto checked = GameMatchFactory::Instance().CreateMatch(setup.MatchData());
    const auto other = GameMatchFactory::Instance().CreateMatch(setup.MatchData());
    checked->Begin({.enable_sync_check = 1});
    other->Begin({});
    EXPECT_TRUE(checked->isSyncCheck);
    EXPECT_FALSE(other->isSyncCheck);
}

TEST(MatchData, DestroyedMatchReleasesPlayersAndBalls) {
    HeadlessMatch game(ThreeOnThree());
    // Plays for a while first, so that the players and the ball have been used and may hold
    // references to each other.
    for (int turn = 0; turn < 400; ++turn) game.PlayTurn();
    GameMatch& match = game.match();
    // A weak pointer watches the ball without keeping it alive. A shared pointer here would itself
    // prevent the release that the test looks for.
    const std::weak_ptr<UBasketball> ball = match.mCurScene->balls.front();
    match.OnDestroy();
    EXPECT_TRUE(ball.expired());
    EXPECT_EQ(match.playerMgr->GetPlayerCount(), 0);
    EXPECT_EQ(match.curState(), MatchStateType::eNone);
}

// A turn may contain invalid values, which a broken or hostile client has sent. All clients ignore these values, so the
// match stays the same.
TEST(MatchData, InvalidValuesInTurnAreIgnored) {
    struct Case {
        const char* what;
        std::vector<uint32_t> inputs, clients;
    };
    // Plays 200 turns that all carry the same packed values and returns the digest. Every call
    // creates its match from the same data, so two digests can differ only because of the values
    // in the turns.
    const auto play = [](const Case& c) {
        MatchSetup setup = OneOnOne();
        core::MatchDetailData data = setup.MatchData();
        data.isPvP = 1;
        data.count24_time = 18;
        const auto match = GameMatchFactory::Instance().CreateMatch(data);
        match->Begin({});
        MatchDigest digest;
        for (uint32_t turn = 1; turn <= 200; ++turn) {
            const TurnInfo info = TurnInfo::Unpack({turn, c.inputs, c.clients});
            match->Update(&info);
            digest.Fold(*match);
        }
        return digest.value();
    };
    const uint32_t nothing = TurnInput{InputDirection::None, Command::None}.Pack();
    // The reference is a match in which both accounts send an empty input and no client reports
    // anything.
    const uint64_t expected = play({"nothing", {nothing, nothing}, {}});
    // The cases show how the values are packed. An input has its direction in the low byte, where
    // 0x1A and 0xFF are invalid, and its command in the high byte, where 0x21 and 0xFF are. A
    // client's report has the client in the high byte, so 0x0200 comes from client 2, although
    // there are only clients 0 and 1.
    for (const Case& c : {
             Case{"directions that don't exist", {0x181A, 0x18FF}, {}},
             Case{"commands that don't exist", {0x2119, 0xFF19}, {}},
             Case{"more inputs than accounts", std::vector<uint32_t>(300, nothing), {}},
             Case{"clients that nobody has", {nothing, nothing}, {0x0200, 0x0600, 0xFF01}},
             Case{"what no client reports", {nothing, nothing}, {0x0003, 0x01FF}},
         }) {
        EXPECT_EQ(play(c), expected) << c.what;
    }
}

TEST(MatchData, ATurnOutOfSequenceIsIgnored) {
    ScriptedMatch game;
    game.Play();
    LogRecorder log;
    TurnInfo turn;
    turn.turnID = 3;
    game.match.Update(&turn);
    EXPECT_NE(Errors(log).find("turn.frameNum(3) != curTurnID(1) + 1"), std::string::npos);
    // The refused turn must leave both counters where turn 1 put them.
    EXPECT_EQ(game.match.curTurnID, 1);
    EXPECT_EQ(game.match.curGameUpdateID, 2);
    // The match still waits for turn 2 and accepts it, so a turn that came too early does no
    // lasting harm.
    turn.turnID = 2;
    game.match.Update(&turn);
    EXPECT_EQ(game.match.curTurnID, 2);
}

// If the match data has a game mode but no computer players, the game mode supplies opponents. The first one depends on
// the player's position. The others are chosen at random, one from each of the mode's groups of opponents.
TEST(MatchData, GameModeSuppliesMissingOpponents) {
    core::MatchDetailData data = OneOnOne().MatchData();
    data.role_players.pop_back();
    data.game_mode_id = 1;
    // Creates a new match from the current data and lists its computer players as account and
    // role. It also checks that they are the whole away team. It refers to the data instead of
    // copying it, so later changes to the data would affect it.
    const auto opponents = [&] {
        const auto match = GameMatchFactory::Instance().CreateMatch(data);
        std::vector<std::string> found;
        for (const Player* player : *match->playerMgr) {
            if (player->isNPC()) found.push_back(Format("{0} {1}", player->m_roleInfo.acc_id, player->m_id()));
        }
        EXPECT_EQ(match->m_awayTeam->GetMemberCount(), static_cast<int>(found.size()));
        return found;
    };
    const std::vector<std::string> found = opponents();
    ASSERT_EQ(found.size(), 3u);
    EXPECT_EQ(found[0], "1 10001");
    EXPECT_EQ(std::set<std::string>(found.begin(), found.end()).size(), 3u);
    // The random choice depends on the match data, so a second match from the same data must get
    // the same opponents in the same order. Clients that create the match separately rely on this.
    EXPECT_EQ(opponents(), found);

    // With the three opponents, a team of four makes too many players.
    data.role_players[0].roles.resize(4, data.role_players[0].roles[0]);
    LogRecorder log;
    EXPECT_EQ(GameMatchFactory::Instance().CreateMatch(data), nullptr);
    EXPECT_NE(Errors(log).find("7 players are more than 6"), std::string::npos);
}

}  // namespace hc
