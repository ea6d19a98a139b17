// Tests the loading screen: which players its cards show, and the progress that the client reports to the server.
#include "HudTest.h"
#include "client/account/MainPlayer.h"
#include "client/hud/loading/ChallengeLoadingItem.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/MatchData.h"
#include "schema/msg/MatchEntry.h"
#include "stage/draw/Texture.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/TextureWidget.h"
#include "tests/rig/Login.h"

namespace hc {
namespace {

// Announces offline or ranked matches to a test client and examines the loading screen that
// follows. Cards() waits for the screen and collects its cards, so a match must have been
// announced before; Lineup() turns them into one string that is easy to compare. The tests of
// ranked loading with a server make a client of their own and log in first.
constexpr const char* kScreen = "UIChallengeLoading_1(Clone)";

using LoadingTest = HudTest;

std::vector<ChallengeLoadingItem*> Cards(TestClient& client) {
    return client.RunUntilShown(kScreen).GetComponentsBelow<ChallengeLoadingItem>();
}

// Returns the position and the portrait of each card: "LeftItem2:needle ".
std::string Lineup(TestClient& client) {
    std::string lineup;
    for (const ChallengeLoadingItem* card : Cards(client)) {
        // The texture's name may be a path, of which the part after the last slash is kept:
        // "a/b/needle" gives "needle". Without a slash, rfind returns npos, and npos + 1 wraps to
        // 0, so the whole name stays.
        const std::string& portrait = PartOf<TextureWidget>(card->object(), "RoleTexture").texture()->name;
        FormatTo(lineup, "{0}:{1} ", card->object().parent()->name, portrait.substr(portrait.rfind('/') + 1));
    }
    return lineup;
}

TEST_F(LoadingTest, CardsOfTwoPlayerTeamsAreNearMiddle) {
    AnnounceOfflineMatch(client, {.roles = {1001, 1005}, .rivals = {1002, 1006}});
    EXPECT_EQ(Lineup(client), "LeftItem2:juniper LeftItem3:needle RightItem1:comet RightItem2:sparrow ");
}

TEST_F(LoadingTest, BallThrowerInReboundStormHasNoCard) {
    AnnounceOfflineMatch(client, {.type = msg::MatchType::MT_REBOUND_STORM});
    EXPECT_EQ(Lineup(client), "LeftItem2:needle RightItem2:harpoon ");
}

TEST_F(LoadingTest, PictureShowsTheCourtInTheTemplatesSize) {
    constexpr const char* kGround = "Window/Bg";
    // The template has to be resized before the match is announced, because the screen is a copy
    // of it.
    PartOf<TextureWidget>(*Templates::Instance().Find("Prefab/GUI/UIChallengeLoading_1"), kGround).SetSize(2600, 1500);
    AnnounceOfflineMatch(client, {.change = [](msg::MatchDetailData& data) { data.scene_id = 2; }});
    const auto& ground = PartOf<TextureWidget>(client.RunUntilShown(kScreen), kGround);
    EXPECT_TRUE(ground.texture()->name.ends_with("rooftop")) << ground.texture()->name;
    EXPECT_EQ(ground.width(), 2600);
}

TEST_F(LoadingTest, BarOnCardMatchesItsNumber) {
    AnnounceOfflineMatch(client);
    const SceneObject& loading = PartOf(Cards(client).front()->object(), "Loading");
    // stof reads the leading number and ignores what follows, so "37%" gives 37. It throws if the
    // text doesn't begin with a number.
    const auto number = [&] { return std::stof(PartOf<Label>(loading, ".").text()); };
    client.RunUntil([&] { return number() > 20; }, 20, "some progress");
    // The bar's value runs from 0 to 1, the label's from 0 to 100: 0.42 and 42 agree, with 1
    // allowed for rounding. The loop ends at 95, while the screen that owns these objects is still
    // there.
    for (; number() < 95; client.Frame()) EXPECT_NEAR(PartOf<ProgressBar>(loading, ".").value() * 100, number(), 1);
}

TEST_F(LoadingTest, BallMakesNoSoundDuringLoading) {
    int bounces = 0;
    const Subscription hearing = MatchSoundPlayer::Instance().onEvent.Add(
        [&](int32_t event) { bounces += event == static_cast<int32_t>(MatchSoundEvent::BallOnGround); });
    AnnounceOfflineMatch(client);
    // Without this wait, RunUntilGone could succeed before the screen has appeared at all.
    client.RunUntilShown(kScreen);
    client.RunUntilGone(kScreen, 20);
    EXPECT_EQ(bounces, 0);
}

TEST_F(LoadingTest, ComputerOpponentsLookLikePeopleInRankedMatch) {
    MainPlayer::Instance().QualifyingNewerScore = 70;
    AnnounceOfflineMatch(client, {.league = msg::LeagueType::LT_QUALIFYING});
    for (const ChallengeLoadingItem* card : Cards(client)) {
        EXPECT_EQ(card->fake, !card->bMySide);
        EXPECT_TRUE(PartOf<Sprite>(card->object(), "danSprite").spriteName().starts_with("dw"));
    }
    RunUntilBegun(client, 10);
}

TEST(RankedLoadingTest, CardsShowNamesAndBadgesAndServerGetsLoadingProgress) {
    TestClient client;
    LogIn(client);
    // This refers to the server's own list, which goes on filling while the client loads, so it
    // can be taken before the match is asked for.
    const std::vector<std::string>& reports = client.servers().Heard(msg::MsgID::PVPLoadProgressID);
    AskForRankedMatch(client);
    const std::vector<ChallengeLoadingItem*> cards = Cards(client);
    ASSERT_EQ(cards.size(), 6u);
    for (const ChallengeLoadingItem* card : cards) {
        EXPECT_NE(PartOf<Label>(card->object(), "Name").text(), "");
        EXPECT_TRUE(PartOf<Sprite>(card->object(), "danSprite").spriteName().starts_with("dw"));
    }
    client.RunUntilGone(kScreen, 20);
    std::vector<uint32_t> percents;
    for (const std::string& body : reports) percents.push_back(Decode<msg::PVPLoadProgress>(body).progress);
    // This also keeps percents.back() below from reading an empty vector. Equal neighbours count
    // as sorted: 40, 40, 41 passes, 41, 40 doesn't.
    ASSERT_GT(percents.size(), 10u);
    EXPECT_TRUE(std::ranges::is_sorted(percents));
    EXPECT_EQ(percents.back(), 100u);
}

// While the player waits for others, his match's players already dribble behind the loading screen.
TEST(RankedLoadingTest, BallMakesNoSoundUntilMatchBegins) {
    TestClient client;
    LogIn(client);
    int bounces = 0;
    const Subscription hearing = MatchSoundPlayer::Instance().onEvent.Add(
        [&](int32_t event) { bounces += event == static_cast<int32_t>(MatchSoundEvent::BallOnGround); });
    client.servers().Swallow(msg::MsgID::GameBeginReqID);  // the client repeats the request after some seconds
    const GameMatch& match = AskForRankedMatch(client);
    client.RunUntil([&] { return client.TextOf("NarrowBase/Tip").starts_with("Ready."); }, 20,
                    "the end of the loading");
    client.Run(5);
    EXPECT_FALSE(match.running);
    EXPECT_EQ(bounces, 0);
    // A bounce that is heard at last proves that the subscription works and that the zero above
    // wasn't due to a deaf test.
    client.RunUntil([&] { return bounces > 0; }, 60, "the first bounce");
    EXPECT_TRUE(match.running);
}

}  // namespace
}  // namespace hc
