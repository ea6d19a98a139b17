// Tests the confirmation of ranked matches, with which guests can refuse.
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

class ConfirmationTest : public StandInTest {
protected:
    void SetUp() override {
        for (BarePlayer* const player : {&ann, &bob, &carl}) {
            player->LogIn();
            servers.Change([](standin::Account& account) { account.info.level = 3; });
        }
        SearchAgain();
    }
    // Ann and her guest Bob are matched with Carl.
    void SearchAgain() {
        // Messages left from an earlier match would otherwise satisfy the next Await() or Has().
        for (BarePlayer* const player : {&ann, &bob, &carl}) player->platform->Forget();
        // The inner call runs first: Ann opens the room, then Bob joins it.
        EXPECT_EQ(Join(bob, CreateRoom(ann, msg::LeagueType::LT_QUALIFYING)), 0u);
        CreateRoom(carl, msg::LeagueType::LT_QUALIFYING);
        // Only hosts start a search. Ann's comes second and completes the match, so all three are
        // asked to confirm when this returns.
        for (BarePlayer* const host : {&carl, &ann}) EXPECT_EQ(Start(*host), 0u);
    }
    // Waits for the question before it answers, so the match has certainly been found. It fails
    // for a player who wasn't asked.
    static void Confirm(BarePlayer& player) {
        player.platform->Await<msg::NotifyMatchingConfirm>(NotifyMatchingConfirmID);
        player.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed{});
    }
    // Returns the numbers of the players who prevented the match, as text. An empty list means
    // that the match takes place.
    static std::vector<std::string> AwaitMissing(BarePlayer& player, double seconds = 5) {
        return player.platform->Await<msg::MatchingConfirmOver>(MatchingConfirmOverID, seconds).acc_id;
    }

    BarePlayer& ann = Person("ann");
    BarePlayer& bob = Person("bob");
    BarePlayer& carl = Person("carl");
};

TEST_F(ConfirmationTest, MatchBeginsWhenAllHaveConfirmed) {
    for (BarePlayer* const player : {&ann, &carl}) Confirm(*player);
    // Gives the servers time to begin the match too early, which the next line would notice.
    Wait(1);
    EXPECT_FALSE(ann.platform->Has(NotifyMatchInfoID));
    Confirm(bob);
    EXPECT_TRUE(AwaitMissing(carl).empty());
    EXPECT_EQ(ChooseRoles({&ann, &bob, &carl})[0].match_data->role_players.size(), 3u);
}

// What a guest may do instead of confirming.
using Refusal = void (*)(BarePlayer& guest);
// None of these captures anything, so they convert to plain function pointers. Each entry becomes
// a test of its own, and a new way to refuse needs only a new line here.
constexpr Refusal kRefusals[] = {
    [](BarePlayer&) {},  // he lets the time run out
    [](BarePlayer& guest) { guest.platform->Send(CancelMatchReqID, msg::CancelMatchReq{}); },
    [](BarePlayer& guest) { guest.platform->Send(ExitRoomReqID, msg::ExitRoomReq{}); },
    [](BarePlayer& guest) { guest.platform.reset(); },
};

class RefusalTest : public ConfirmationTest, public testing::WithParamInterface<Refusal> {};
INSTANTIATE_TEST_SUITE_P(All, RefusalTest, testing::ValuesIn(kRefusals));

TEST_P(RefusalTest, GuestWhoDoesntConfirmPlaysNoMatchAndOthersSearchOn) {
    for (BarePlayer* const player : {&ann, &carl}) Confirm(*player);
    Wait(1);
    GetParam()(bob);
    // In the first case nothing happens until the time has run out. That takes 10 seconds, of
    // which 1 has passed, so the usual 5 seconds of waiting would be too short.
    EXPECT_EQ(AwaitMissing(carl, 11), std::vector{std::to_string(bob.id())});
    // The refusal to start again proves that Carl's search goes on without his doing anything.
    EXPECT_EQ(Start(carl), Code(ALREADY_START_MATCHING));
    EXPECT_EQ(carl.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID).home_info.size(), 3u);
    // Ann has confirmed, but her guest hasn't, so her room must not be taken into Carl's new
    // match.
    EXPECT_FALSE(ann.platform->Has(NotifyMatchInfoID));
}

// Bob loses his connection, and is back in time. He needn't confirm the match twice.
TEST_F(ConfirmationTest, PlayerWhoReturnsInTimeCanStillPlay) {
    for (const bool hasConfirmed : {false, true}) {
        SCOPED_TRACE(hasConfirmed);
        bob.platform->Await<msg::NotifyMatchingConfirm>(NotifyMatchingConfirmID);
        if (hasConfirmed) bob.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed{});
        // Bob is there for 2 seconds and away for 3, so 5 of the 10 seconds are left when he
        // returns. The repeated question must state this rest and not the full time.
        Wait(2);
        bob.platform.reset();
        for (BarePlayer* const player : {&ann, &carl}) Confirm(*player);
        Wait(3);
        // The others have confirmed by now, and in the second round Bob has too. The servers must
        // still wait for his return before they decide.
        EXPECT_FALSE(carl.platform->Has(MatchingConfirmOverID));
        bob.Enter();
        if (!hasConfirmed) {
            EXPECT_EQ(bob.platform->Await<msg::NotifyMatchingConfirm>(NotifyMatchingConfirmID).confirm_time, 5u);
            bob.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed{});
        }
        // In the second round his return alone completes the confirmation, so the answer must come
        // at once.
        EXPECT_TRUE(AwaitMissing(carl, 1).empty());
        EXPECT_EQ(ChooseRoles({&ann, &bob, &carl})[0].match_data->role_players.size(), 3u);
        SearchAgain();
    }
}

TEST_F(ConfirmationTest, PlayerWithoutConnectionAtTheEndIsMissingEvenIfHeHasConfirmed) {
    for (BarePlayer* const player : {&bob, &carl}) Confirm(*player);
    Wait(8);
    bob.platform.reset();
    // The servers must notice the lost connection before Ann confirms. Otherwise all three would
    // count as present and confirmed, and the match would begin.
    Wait(0.1);
    Confirm(ann);
    const auto over = carl.platform->Await<msg::MatchingConfirmOver>(MatchingConfirmOverID);
    EXPECT_EQ(over.acc_id, std::vector{std::to_string(bob.id())});
    // Bob is the only one missing, and he must also be listed as offline.
    EXPECT_EQ(over.offline_acc_id, over.acc_id);
    EXPECT_EQ(Start(carl), Code(ALREADY_START_MATCHING));
    bob.Enter();
    EXPECT_EQ(RoomOf(bob).home_info.size(), 2u) << "He still has his seat.";
    EXPECT_TRUE(bob.platform->Has(CancelMatchRespID)) << "His client would still show the search.";
}

TEST_F(ConfirmationTest, OthersSearchOnIfSomebodyDeclinesBeforeTheyHaveConfirmed) {
    // Carl has been asked but doesn't answer, and neither does Ann. Bob's refusal must end the
    // confirmation at once and name only him, not the two who hadn't answered yet.
    carl.platform->Await<msg::NotifyMatchingConfirm>(NotifyMatchingConfirmID);
    bob.platform->Send(CancelMatchReqID, msg::CancelMatchReq{});
    EXPECT_EQ(AwaitMissing(carl), std::vector{std::to_string(bob.id())});
    EXPECT_EQ(Start(carl), Code(ALREADY_START_MATCHING));
}

}  // namespace
}  // namespace hc
