// Tests who wins or loses a star in a ranked match between two players.
#include "schema/msg/Leagues.h"
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

// The win, the loss and the uncounted match end at different scores (40, 20 and 30), so no outcome
// can pass for another.
constexpr uint32_t kBefore = 30, kStar = 10;

class RankedStarsTest : public StandInTest {
protected:
    void SetUp() override {
        // Each player opens a ranked room of his own and searches there, so the two meet as
        // opponents and not as members of one room.
        for (BarePlayer* const player : {&ann, &bob}) {
            player->LogIn();
            servers.Change([](standin::Account& account) { account.info.qualifying_newer_score = kBefore; });
            CreateRoom(*player, msg::LeagueType::LT_QUALIFYING);
            Start(*player);
        }
        starts = ChooseRoles({&ann, &bob});
        // ChooseRoles gets Ann first, so index 0 belongs to her and index 1 to Bob in both arrays.
        // LoseConnection and ReportWinOfAnn rely on this order.
        for (size_t i = 0; i < starts.size(); ++i) {
            relays[i] = (i == 0 ? ann : bob).EnterRelay(starts[i]);
        }
    }
    static void Load(BarePlayer& player) {
        player.platform->Send(GameBeginReqID, msg::GameBeginReq{.client_vsersion = "7"});
    }
    // Drops both of a player's lines, to the relay and to the platform. His platform pointer is
    // null afterwards, until he enters again.
    void LoseConnection(BarePlayer& player) {
        relays[&player == &ann ? 0 : 1].reset();
        player.platform.reset();
    }
    static void LeaveThroughMenu(BarePlayer& player) {
        const msg::ExitGameReq request{.session_id = "", .room_id = "", .exit_type = msg::ExitMatchType::EMT_OPTION};
        player.platform->Ask<msg::ExitGameResp>(ExitGameReqID, request, ExitGameRespID);
    }
    // Reports that Ann's side has won.
    msg::ExitGameResp ReportWinOfAnn(BarePlayer& reporter) {
        const msg::NotifyGameStart& start = starts[&reporter == &ann ? 0 : 1];
        const msg::PlayerData& first = start.match_data->role_players.at(0);
        // Only the first entry is needed, whoever it is: if it's Bob and he's away, both
        // comparisons are false, so they're equal and Ann is at home. The score is then 9:4,
        // otherwise 4:9.
        const bool isAnnHome = (first.acc_id == std::to_string(ann.id())) == (first.is_home_field == 1);
        return Report(reporter, start, isAnnHome ? 9 : 4, isAnnHome ? 4 : 9);
    }
    // Enters anew and reads the score from the answer, so it works even after LoseConnection.
    static uint32_t ScoreOf(BarePlayer& player) { return player.Enter().info->qualifying_newer_score; }

    BarePlayer& ann = Person("ann");
    BarePlayer& bob = Person("bob");
    std::vector<msg::NotifyGameStart> starts;
    std::unique_ptr<BareLine> relays[2];
};

TEST_F(RankedStarsTest, MatchDoesntCountForPlayerWhoHadntLoadedItWhenItsResultWasReported) {
    Load(ann);
    Wait(31);  // then the match begins without Bob
    EXPECT_EQ(ReportWinOfAnn(bob).result, Code(INVALID_SESSION)) << "He can't know the result.";
    EXPECT_EQ(ReportWinOfAnn(ann).qualifying->score, kBefore + kStar);

    Load(bob);
    Wait(1);
    // Now that Bob has loaded the match, his report is answered, but it changes neither his score
    // nor his number of races.
    const msg::ExitGameResp late = ReportWinOfAnn(bob);
    EXPECT_EQ(late.qualifying->score, kBefore);
    EXPECT_EQ(late.qualifying->race_times, 0u);
    EXPECT_TRUE(late.awards.empty());
    EXPECT_EQ(ScoreOf(bob), kBefore);
}

TEST_F(RankedStarsTest, NetworkFailureCostsNoStar) {
    for (BarePlayer* const player : {&ann, &bob}) Load(*player);
    Wait(5);
    for (BarePlayer* const player : {&ann, &bob}) LoseConnection(*player);
    // Neither player has reported a result. The long wait comes before the check, because a star
    // could also be taken well after the loss.
    Wait(130);
    for (BarePlayer* const player : {&ann, &bob}) EXPECT_EQ(ScoreOf(*player), kBefore);
}

TEST_F(RankedStarsTest, LeavingThroughMenuCostsStarEvenIfOpponentLosesConnection) {
    for (BarePlayer* const player : {&ann, &bob}) Load(*player);
    Wait(5);
    // This waits for the answer, so the platform has dealt with Bob's exit before Ann's line
    // breaks.
    LeaveThroughMenu(bob);
    LoseConnection(ann);
    Wait(130);
    EXPECT_EQ(ScoreOf(bob), kBefore - kStar);
}

TEST_F(RankedStarsTest, OvertimeIsMuchLongerThanMatch) {
    EXPECT_GE(starts[0].match_data->overtime_limit, 600u);
}

}  // namespace
}  // namespace hc
