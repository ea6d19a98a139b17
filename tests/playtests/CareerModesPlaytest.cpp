// Plays each special mode as the career offers it, from its rules to its end.
#include <gtest/gtest.h>

#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/objects/World.h"
#include "stage/widgets/Sprite.h"
#include "tests/rig/Career.h"
#include "tests/rig/HudWatcher.h"
#include "tests/rig/Login.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestServers.h"

namespace hc {
namespace {

// Returns the digits that the sprites below `path` show, in the order of the tree. The sprite "s_0" shows a 0. A sprite
// whose name ends in "Sprit" shows the separator between two numbers, which is returned as "/".
std::string DigitsBelow(std::string_view path) {
    std::string digits;
    for (const Sprite* sprite : World::Instance().Find(path)->GetComponentsBelow<Sprite>()) {
        const std::string& name = sprite->spriteName();
        if (name.starts_with("s_") || name.starts_with("t_")) digits += name.back();
        if (name.ends_with("Sprit")) digits += '/';
    }
    return digits;
}

using Check = std::function<void(TestClient&, const GameMatch&)>;

void CheckUsualBoard(TestClient& client, const GameMatch& match) {
    EXPECT_EQ(client.TextOf("LeftScore/root"), Format("{0:D2}", match.m_homeScore()));
    EXPECT_EQ(client.TextOf("RightScore/root"), Format("{0:D2}", match.m_awayScore()));
}

void PlaySection(uint32_t section, const std::string& title, const Check& checkBoard = CheckUsualBoard) {
    TestClient client;
    LogIn(client);
    WatchHud(client);
    const GameMatch& match = EnterSection(client, section);
    client.RunUntilShown("MatchRule(Clone)/Window/Rule/RulePane/3", 20);
    client.Run(0.5);
    EXPECT_EQ(client.TextOf("RulePane/Title"), title);
    EXPECT_EQ(match.curState(), MatchStateType::eShowRule);
    client.Picture(Format("rules_{0}", section));

    ScriptedPerson person(client);
    person.PlayUntil([&] { return match.curState() == MatchStateType::ePlaying; }, 60, "play");
    const auto isOver = [&] { return match.curState() == MatchStateType::eOver; };
    const auto total = [&] { return match.m_homeScore() + match.m_awayScore(); };
    const int32_t atFirst = total();  // in a block storm the opponents begin with points
    person.PlayUntil([&] { return total() > atFirst || isOver(); }, 150, "a score");
    // Waits until the digits on the board have stopped rolling.
    for (int32_t before = 0; std::exchange(before, total()) != total();) person.PlayFor(0.6);
    if (!isOver()) checkBoard(client, match);
    client.Picture(Format("career_{0}", section));

    person.PlayToEnd();
    client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, 5, "the platform's answer");
    client.Picture(Format("ending_{0}", section));
    EXPECT_FALSE(client.IsShown("Point/Position(Clone)"));  // the marker of the next point is gone
    client.RunUntil([&] { return client.log().Count("MatchMsgCenter.ShowGameResult") == 1; }, 20, "the result");
    EXPECT_EQ(client.servers().Heard(msg::MsgID::ExitGameReqID).size(), 1u);
    client.RunUntilShown("UIChallengeResult(Clone)/Score", 20);
    client.Run(0.6);
    client.Picture(Format("result_{0}", section));
    // Of these modes, only the one-on-one has a full box score. The others fill only its last column, with the points.
    const char* points = match.matchType() == core::MatchType::MT_BULLFIGHT ? "1" : "5";
    EXPECT_EQ(client.TextOf(Format("ScoreLine(Clone)/Figures/{0}", points)), std::to_string(match.m_homeScore()));
}

TEST(modes, OneOnOneInTheCareer) {
    PlaySection(102, "One on one");
}

TEST(modes, MassBallInTheCareer) {
    PlaySection(103, "Ball rush");
}

TEST(modes, GrabZoneInTheCareer) {
    PlaySection(202, "Turf war");
}

TEST(modes, GrabPointInTheCareer) {
    PlaySection(301, "Hot spots");
}

TEST(modes, ReboundStormInTheCareer) {
    PlaySection(201, "Rebound storm", [](TestClient&, const GameMatch& match) {
        EXPECT_EQ(DigitsBelow("UIMatchReboundStorm(Clone)"),
                  Format("{0:D4}{1:D4}", match.m_homeScore(), match.m_awayScore()));
    });
}

TEST(modes, BlockStormInTheCareer) {
    PlaySection(203, "Block storm", [](TestClient&, const GameMatch& match) {
        EXPECT_EQ(DigitsBelow("UIMatchBlockStorm(Clone)"), Format("{0:D3}/30", match.m_homeScore()));
    });
}

}  // namespace
}  // namespace hc
