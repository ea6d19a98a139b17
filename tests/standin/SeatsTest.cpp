// Tests what becomes of a player's seat in a room while he has no connection, and who can be invited again.
#include <map>
#include <random>
#include <set>

#include "schema/msg/Leagues.h"
#include "tests/base/Seed.h"
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

using enum msg::LeagueType;
using enum msg::MatchType;
using enum msg::RoomActionType;

// Ann is the host, and Bob her guest. Carl can come, too.
class SeatsTest : public StandInTest {
protected:
    // Level 3 is enough for ranked rooms; a later test lowers Bob to level 1, which is too low.
    // Change isn't told whose account it should change, so it directly follows the player's
    // log-in.
    SeatsTest() {
        for (BarePlayer* const player : {&ann, &bob, &carl}) {
            player->LogIn();
            servers.Change([](standin::Account& account) { account.info.level = 3; });
        }
    }
    // The player's platform pointer is null from here until he enters again, so nothing may be
    // sent or awaited through it in between.
    void Lose(BarePlayer& player) {
        player.platform.reset();
        Wait(0.1);  // until the platform has noticed
    }
    // The absence lasts 0.1 s longer than asked, because Lose waits, too: 9 gives 9.1 s, which is
    // still within the ten seconds for which a seat is kept, and 12 is clearly beyond them.
    void LoseFor(BarePlayer& player, double seconds) {
        Lose(player);
        Wait(seconds);
        player.Enter();
    }
    // Returns the open ids of the people among these members of a room or a match.
    std::string NamesOf(const std::vector<msg::RoomMemberInfo>& members) {
        // The names keep the order of the members, each with a space after it, so tests compare
        // with strings such as "ann bob ". Members without user info, or whose id belongs to none
        // of the test's people, are left out.
        std::string names;
        for (const msg::RoomMemberInfo& member : members) {
            for (const BarePlayer& person : people)
                if (member.user_info && std::to_string(person.id()) == member.user_info->acc_id)
                    names += person.openId + " ";
        }
        return names;
    }
    // Returns whom a player sees on this side of his room.
    std::string SeenBy(BarePlayer& player, bool isHome) {
        const msg::RoomInfo room = RoomOf(player);
        return NamesOf(isHome ? room.home_info : room.away_info);
    }
    // Names from the home side come first, whatever the order of arrival. In a friendly room that
    // Bob joins before Carl, the result is "ann carl bob ", since Bob sits on the away side and
    // Carl beside Ann.
    std::string SeenBy(BarePlayer& player) { return SeenBy(player, true) + SeenBy(player, false); }

    // Ann's ranked room, with both others, begins to search.
    void SearchTogether(const std::function<void()>& before = [] {}) {
        // Old messages must go first. Otherwise a later check with Has could find news of an
        // earlier search, as several tests call this repeatedly.
        for (BarePlayer* const player : {&ann, &bob, &carl}) player->platform->Forget();
        const msg::CreateRoomResp room = CreateRoom(ann, LT_QUALIFYING);
        for (BarePlayer* const guest : {&bob, &carl}) Join(*guest, room);
        // All three have their seats now, but the search hasn't begun. A test can use this moment
        // to break a line.
        before();
        EXPECT_EQ(Start(ann), 0u);
    }
    static uint32_t Cancel(BarePlayer& player) {
        return player.platform->Ask<msg::CancelMatchResp>(CancelMatchReqID, msg::CancelMatchReq{}, CancelMatchRespID)
            .result;
    }
    // Returns all people in the match that the platform has found for a player; empty if there is none yet.
    std::string PlayersMatchedWith(BarePlayer& player) {
        // A match can show itself through either of two messages, and the one that asks for
        // confirmation is looked for first. Has is asked before Await, so that a player without a
        // match gives an empty string at once instead of a wait.
        if (player.platform->Has(NotifyMatchingConfirmID)) {
            const auto match = player.platform->Await<msg::NotifyMatchingConfirm>(NotifyMatchingConfirmID);
            return NamesOf(match.home_member_info) + NamesOf(match.away_member_info);
        }
        if (!player.platform->Has(NotifyMatchInfoID)) return "";
        const auto match = player.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
        return NamesOf(match.home_info) + NamesOf(match.away_info);
    }
    // These players, and nobody else, confirm a match and play it.
    static void ConfirmAndPlay(const std::vector<BarePlayer*>& players) {
        for (BarePlayer* const player : players) {
            player->platform->Await<msg::NotifyMatchingConfirm>(NotifyMatchingConfirmID);
            player->platform->Send(MatchingConfirmedID, msg::MatchingConfirmed{});
        }
        // Comparing the number of roles with the number of players shows that nobody else has been
        // added to the match, and that nobody is missing.
        EXPECT_EQ(ChooseRoles(players)[0].match_data->role_players.size(), players.size());
    }

    BarePlayer& ann = Person("ann");
    BarePlayer& bob = Person("bob");
    BarePlayer& carl = Person("carl");
};

TEST_F(SeatsTest, GuestKeepsHisSeatForTenSecondsInWhichOthersSeeItEmpty) {
    const msg::CreateRoomResp room = CreateRoom(ann);
    Join(bob, room);
    ann.platform->Forget();
    // Bob is away for 0.1 s and then for 9.1 s. Both are less than ten seconds, so he gets his
    // seat back each time.
    for (const double seconds : {0.0, 9.0}) {
        Lose(bob);
        // Ann is told at once that the away side is empty, although the platform still keeps the
        // seat for Bob.
        EXPECT_TRUE(ann.platform->Await<msg::NotifyRoomUser>(NotifyRoomUserID).away_info.empty());
        EXPECT_EQ(SeenBy(ann), "ann ");
        Wait(seconds);
        bob.Enter();
        EXPECT_EQ(ann.platform->Await<msg::NotifyRoomUser>(NotifyRoomUserID).away_info.size(), 1u);
        EXPECT_EQ(SeenBy(bob), "ann bob ");
    }
    // This time he doesn't return. Only now does Ann hear that he has left, and 11 s leave a
    // margin of one second beyond the ten.
    Lose(bob);
    EXPECT_EQ(ann.platform->Await<msg::NotifyRoomUserExit>(NotifyRoomUserExitID, 11).exit_acc_id,
              std::to_string(bob.id()));
    bob.Enter();
    EXPECT_EQ(SeenBy(bob), "");
    EXPECT_EQ(Join(bob, room), 0u);
}

TEST_F(SeatsTest, HostKeepsRoomOpenForTenSeconds) {
    const msg::CreateRoomResp room = CreateRoom(ann);
    Join(bob, room);
    Lose(ann);
    // The room still accepts guests while its host is away. She isn't listed among its members
    // then, but the room still names her as its master.
    EXPECT_EQ(Join(carl, room), 0u);
    EXPECT_EQ(SeenBy(bob), "carl bob ");
    EXPECT_EQ(RoomOf(bob).master_acc_id, std::to_string(ann.id()));
    Wait(8);
    ann.Enter();
    EXPECT_EQ(SeenBy(ann), "ann carl bob ");
    // Together with the 8 s before, this is far more than ten seconds since Ann's loss. The room
    // survives, so her return has ended the countdown instead of just interrupting it.
    Wait(11);
    EXPECT_EQ(SeenBy(ann), "ann carl bob ");

    // Without her return, the guests are told that the room is gone because its host has left, and
    // joining it fails from then on.
    Lose(ann);
    for (BarePlayer* const guest : {&bob, &carl})
        EXPECT_EQ(guest->platform->Await<msg::DestroyRoom>(DestroyRoomID, 11).result, Code(MASTER_EXIT));
    EXPECT_EQ(Join(bob, room), Code(INVITE_OUT_DUE));
}

TEST_F(SeatsTest, EverybodyCanBeAwayAtOnce) {
    const msg::CreateRoomResp room = CreateRoom(ann);
    for (BarePlayer* const guest : {&bob, &carl}) Join(*guest, room);
    for (BarePlayer* const player : {&bob, &ann, &carl}) Lose(*player);
    Wait(5);
    for (BarePlayer* const player : {&carl, &bob, &ann}) player->Enter();
    EXPECT_EQ(SeenBy(carl), "ann carl bob ");

    // The clock jumps by two hours in one step while all three are connected. Such a jump mustn't
    // count as ten seconds of absence, so everybody who enters again still finds his seat.
    clock.Skip(std::chrono::hours(2));  // this machine sleeps
    Wait(1);
    for (BarePlayer* const player : {&carl, &bob, &ann}) player->Enter();
    EXPECT_EQ(SeenBy(carl), "ann carl bob ");

    // With everybody away for longer than ten seconds, the room ends although nobody is left to be
    // told.
    for (BarePlayer* const player : {&ann, &bob, &carl}) Lose(*player);
    Wait(12);
    for (BarePlayer* const player : {&ann, &bob, &carl}) {
        player->Enter();
        EXPECT_EQ(SeenBy(*player), "");
    }
}

// The platform hasn't noticed that the old connection is dead. During a search, too, nobody has gone.
TEST_F(SeatsTest, PlayerWhoReturnsBeforeHisLossIsNoticedHasHisSeat) {
    Join(bob, CreateRoom(ann, LT_QUALIFYING));
    // Holding the old lines here keeps them open until the test ends. Resetting them, as Lose
    // does, would let the platform notice the loss.
    std::list<std::unique_ptr<BareLine>> dead;
    // The second round goes on in the same room, after Ann has started the search. The match at
    // the end proves that none of the four returns has stopped it.
    for (const bool isSearching : {false, true}) {
        if (isSearching) {
            EXPECT_EQ(Start(ann), 0u);
        }
        for (BarePlayer* const player : {&ann, &bob}) {
            SCOPED_TRACE(player->openId);
            dead.push_back(std::move(player->platform));
            player->Enter();
            EXPECT_EQ(SeenBy(*player), "ann bob ");
        }
    }
    ConfirmAndPlay({&ann, &bob});
}

TEST_F(SeatsTest, FriendlyMatchBeginsWithoutAbsentPlayers) {
    const msg::CreateRoomResp room = CreateRoom(ann);
    for (BarePlayer* const guest : {&bob, &carl}) Join(*guest, room);
    Lose(bob);
    // Bob has been away for only a moment, but a friendly match doesn't wait for him: its start
    // costs him his seat, and the match has two players.
    EXPECT_EQ(Start(ann), 0u);
    bob.Enter();
    EXPECT_EQ(SeenBy(bob), "");
    EXPECT_EQ(ChooseRoles({&ann, &carl})[0].match_data->role_players.size(), 2u);
}

TEST_F(SeatsTest, PlayerWhoReturnsTooLateForTheChoiceOfRolesIsTold) {
    Join(bob, CreateRoom(ann));
    EXPECT_EQ(Start(ann), 0u);
    // The roles are chosen by hand here, because ChooseRoles goes on until the game starts, and
    // Bob must lose his line between the choice and that start.
    for (BarePlayer* const player : {&ann, &bob}) {
        const auto offer = player->platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
        player->platform->Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
    }
    Lose(bob);
    // Once Ann has this message, it has been sent while Bob was away. He must therefore get it
    // again when he returns, with the role that is his.
    ann.platform->Await<msg::NotifyEntryPrePare>(NotifyEntryPrePareID);
    bob.Enter();
    const auto preparation = bob.platform->Await<msg::NotifyEntryPrePare>(NotifyEntryPrePareID, 1);
    EXPECT_NE(preparation.select_role_id, 0u);
    ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID, 3);
}

// ---- lost connections while a ranked room searches

TEST_F(SeatsTest, SearchWaitsForAbsentPlayersAndThenGoesOnForThreeSeconds) {
    // Each way runs during a fresh search of all three and ends with everybody present. Carl keeps
    // his line in each of them, so the check below can rely on his messages.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a guest", [&] { LoseFor(bob, 9); }},
        {"the host", [&] { LoseFor(ann, 9); }},
        {"both, one after the other",
         [&] {
             // The absences overlap: Bob is away from 0 to about 9.2 s, and Ann from about 6.1 to
             // 15.2 s. Each stays below ten seconds and keeps the seat, though somebody is missing
             // for 15 s in all.
             Lose(bob);
             Wait(6);
             Lose(ann);
             Wait(3);
             bob.Enter();
             Wait(6);
             ann.Enter();
         }},
        {"a guest whose loss isn't noticed",
         [&] {
             // The old line stays open until this function returns, so it closes only after Bob
             // has a new one. His return alone has to begin the three seconds anew, since the
             // platform hasn't seen a loss before it.
             const auto dead = std::move(bob.platform);
             Wait(2);
             bob.Enter();
         }},
    };
    for (const auto& [who, lose] : ways) {
        SCOPED_TRACE(who);
        SearchTogether();
        lose();
        // This is just short of the three seconds for which the search goes on once everybody is
        // back, so there must be no match yet. ConfirmAndPlay then waits for it.
        Wait(2.8);
        EXPECT_FALSE(carl.platform->Has(NotifyMatchingConfirmID));
        ConfirmAndPlay({&ann, &bob, &carl});
    }
}

TEST_F(SeatsTest, SearchWaitsForPlayerWhoWasAbsentWhenItBegan) {
    SearchTogether([&] { Lose(bob); });
    Wait(5);
    bob.Enter();
    // Bob was away when the search began and has missed this message, so he must get it on his
    // return.
    bob.platform->Await<msg::StartMatchResp>(StartMatchRespID, 1);
    ConfirmAndPlay({&ann, &bob, &carl});
}

TEST_F(SeatsTest, SearchGoesOnWithoutGuestWhoLosesHisSeatButNotWithoutHost) {
    SearchTogether();
    Lose(bob);
    EXPECT_EQ(SeenBy(ann), "ann carl ");
    // About 9.1 s have passed since the loss, so the seat is still Bob's and nobody has been told
    // that he left. That news has to come within the next two seconds.
    Wait(9);
    EXPECT_FALSE(ann.platform->Has(NotifyRoomUserExitID));
    ann.platform->Await<msg::NotifyRoomUserExit>(NotifyRoomUserExitID, 2);
    Wait(2.8);
    EXPECT_FALSE(ann.platform->Has(NotifyMatchingConfirmID)) << "She may want to cancel the search now.";
    ConfirmAndPlay({&ann, &carl});

    // Bob must be connected again before SearchTogether uses his line. This second half shows that
    // losing the host ends the room, and so the search, too.
    bob.Enter();
    SearchTogether();
    Lose(ann);
    for (BarePlayer* const guest : {&bob, &carl})
        EXPECT_EQ(guest->platform->Await<msg::DestroyRoom>(DestroyRoomID, 11).result, Code(MASTER_EXIT));
}

TEST_F(SeatsTest, SearchDoesntWaitForEverIfALineBreaksAgainAndAgain) {
    SearchTogether();
    // Each round has 1.1 s of absence and only 2 s with everybody there. If each return began the
    // three seconds anew without limit, no match could come, but after seven rounds, or about 22
    // s, there must be one.
    for (int times = 0; times < 7; ++times) {
        LoseFor(bob, 1);
        Wait(2);
    }
    EXPECT_TRUE(carl.platform->Has(NotifyMatchingConfirmID));
    ConfirmAndPlay({&ann, &bob, &carl});
}

// Ann and Carl search alone. He has cancelled his search, but the request was lost with his connection.
TEST_F(SeatsTest, NoOtherSearchFindsPlayerBeforeHeCouldRepeatHisCancel) {
    // Both orders are tried, since the result mustn't depend on whether Ann's or Carl's search
    // began first.
    for (const auto& hosts : {std::array{&ann, &carl}, std::array{&carl, &ann}}) {
        for (const double seconds : {1, 2, 5}) {
            SCOPED_TRACE(Format("{0} {1}", hosts[0]->openId, seconds));
            for (BarePlayer* const host : hosts) CreateRoom(*host, LT_QUALIFYING);
            for (BarePlayer* const host : hosts) EXPECT_EQ(Start(*host), 0u);
            LoseFor(carl, seconds);
            Wait(3 - seconds);
            // The cancel still succeeds, so Carl hasn't been put into a match in the meantime.
            // Ann's match then has her as its only player.
            EXPECT_EQ(Cancel(carl), 0u);
            EXPECT_EQ(ChooseRoles({&ann})[0].match_data->role_players.size(), 1u);
        }
    }
}

TEST_F(SeatsTest, PlayerWhoMissesTheEndOfTheSearchIsToldWhenHeReturns) {
    for (const auto& [absent, other] : {std::pair(&ann, &bob), std::pair(&bob, &ann)}) {
        for (const bool isNoticedAtOnce : {true, false}) {
            SCOPED_TRACE(Format("{0} {1}", absent->openId, isNoticedAtOnce));
            SearchTogether();
            if (isNoticedAtOnce) Lose(*absent);
            EXPECT_EQ(Cancel(*other), 0u);
            // The order decides what is tested. Above, the platform knows of the absence when the
            // search is cancelled; here it sends the news first, and the line breaks before the
            // player has read it.
            if (!isNoticedAtOnce) Lose(*absent);  // the news was lost with his connection
            if (other == &ann) {
                // Ann takes the room out of ranked play and back before the absent guest returns.
                // He must still be told, although the room is ranked again and looks as if nothing
                // had happened.
                for (const msg::LeagueType league : {LT_ROOM, LT_QUALIFYING}) EXPECT_EQ(ChangeRoom(ann, league), 0u);
            }
            absent->Enter();
            EXPECT_NE(absent->platform->Await<msg::CancelMatchResp>(CancelMatchRespID, 1).result, 0u)
                << "His client would hide a search that begins now.";
            EXPECT_EQ(RoomOf(*absent).home_info.size(), 3u);
        }
    }
}

// A restarted client asks for its room when it has loaded the hall. By then, it has missed earlier news of the search.
TEST_F(SeatsTest, WhoeverAsksForHisRoomIsToldWhetherItSearches) {
    const auto newsOf = [](BarePlayer& player) {
        player.platform->Forget();
        RoomOf(player);
        // The heartbeat's answer comes after whatever the platform sent because of the question
        // about the room. So when it's there, that news has arrived, too, and Waiting lists all of
        // it without a guess at how long to wait.
        player.platform->Ask<msg::Heartbeat>(HeartbeatID, msg::Heartbeat{}, HeartbeatID);
        return player.platform->Waiting();
    };
    // The second time shows that the cancel hasn't left anything behind that would keep a new
    // search from being announced.
    for (int times = 0; times < 2; ++times) {
        SearchTogether();
        for (BarePlayer* const player : {&ann, &bob, &carl})
            EXPECT_EQ(newsOf(*player), std::vector{StartMatchRespID}) << player->openId;
        EXPECT_EQ(Cancel(ann), 0u);
        for (BarePlayer* const player : {&ann, &bob, &carl})
            EXPECT_TRUE(newsOf(*player).empty()) << player->openId << "'s client would ask again, without end.";
    }
}

// Ann brings Bob, Carl brings Dee, and Eve is alone. Each may lose his connection before or during the search, and is
// back in time. So each group must soon be matched as a whole, and only when all players of the match are there.
TEST_F(SeatsTest, ShortLossesNeverPartFriendsOrMatchThemWithSomebodyAbsent) {
    const std::vector<std::vector<BarePlayer*>> groups = {{&ann, &bob}, {&carl, &Person("dee")}, {&Person("eve")}};
    // Dee and Eve aren't among those whom the constructor logs in, so they get the same
    // preparation here.
    for (BarePlayer* const player : {groups[1][1], groups[2][0]}) {
        player->LogIn();
        servers.Change([](standin::Account& account) { account.info.level = 3; });
    }
    std::mt19937 random(FirstSeed());
    const auto below = [&](double limit) { return std::uniform_real_distribution(0.0, limit)(random); };
    for (int evening = 0; evening < 20; ++evening) {
        SCOPED_TRACE(evening);
        // Events are sorted by their seconds since the evening's begin, and a multimap keeps two
        // that fall on the same moment.
        std::multimap<double, std::function<void()>> events;
        std::set<BarePlayer*> unmatched;
        for (const std::vector<BarePlayer*>& group : groups) {
            const msg::CreateRoomResp room = CreateRoom(*group[0], LT_QUALIFYING);
            const double start = below(4);
            events.emplace(start, [&group] { EXPECT_EQ(Start(*group[0]), 0u); });
            for (BarePlayer* const player : group) {
                if (player != group[0]) Join(*player, room);
                player->platform->Forget();
                unmatched.insert(player);
                if (below(1) < 0.3) continue;
                // A host must still have his line when he starts the search, so he loses it at
                // least 0.1 s later. A guest can lose his even before. With a start at 3 s, the
                // host's loss lies between 3.1 and 5.6 s, the guest's between 0 and 5.5 s.
                const double loss = player == group[0] ? start + 0.1 + below(2.5) : below(start + 2.5);
                events.emplace(loss, [player] { player->platform.reset(); });
                // Everybody is back in less than nine seconds, so nobody loses his seat and each
                // group has to stay whole.
                events.emplace(loss + below(9), [player] { player->Enter(); });
            }
        }
        for (const double begin = Clock::Seconds(); !unmatched.empty() || !events.empty(); clock.Advance(0.1)) {
            // The last start is before 4 s, the last loss before 6.6 s and the last return before
            // 15.6 s. Even with the three seconds after it, 25 s are enough, and a search that
            // hangs ends the test instead of looping for ever.
            ASSERT_LT(Clock::Seconds(), begin + 25);
            // The loop runs over a copy, because whole groups are erased from the set inside it.
            for (BarePlayer* const player : std::set(unmatched)) {
                const std::string match = player->platform ? PlayersMatchedWith(*player) : "";
                if (match.empty()) continue;
                // Looking for a part of the string is enough, since none of the five names is
                // contained in another.
                const auto isIn = [&](const BarePlayer* each) { return match.find(each->openId) != std::string::npos; };
                for (const std::vector<BarePlayer*>& group : groups) {
                    // A group may be missing from this match altogether. But if one of its members
                    // is in it, all must be, and each must have a line at this moment.
                    if (std::ranges::none_of(group, isIn)) continue;
                    for (BarePlayer* const each : group) {
                        EXPECT_TRUE(isIn(each) && each->platform) << each->openId;
                        unmatched.erase(each);
                    }
                }
            }
            while (!events.empty() && begin + events.begin()->first < Clock::Seconds())
                events.extract(events.begin()).mapped()();
        }
        Wait(23);  // until the choice of roles is over
    }
}

// ---- others want the seat of an absent player

TEST_F(SeatsTest, NewcomerDoesntGetAbsentPlayersSeat) {
    const msg::CreateRoomResp room = CreateRoom(ann, LT_ROOM, MT_BULLFIGHT);
    Join(bob, room);
    // A room of this type is full with two players. The invitation to Carl goes out while Bob is
    // still connected, and only then does his seat seem to be free.
    EXPECT_EQ(Invite(ann, carl), 0u);
    Lose(bob);
    EXPECT_EQ(Join(carl, room), Code(ROOM_FULL));
    EXPECT_EQ(Invite(ann, carl), 0u) << "He has accepted in vain.";
    bob.Enter();
    EXPECT_EQ(SeenBy(ann), "ann bob ");
    Lose(bob);
    // More than ten seconds after the second loss, the seat is no longer kept, and the same
    // request succeeds.
    Wait(11);
    EXPECT_EQ(Join(carl, room), 0u);
}

TEST_F(SeatsTest, HostCanChangePlacesWithAbsentPlayer) {
    Join(bob, CreateRoom(ann, LT_ROOM, MT_BULLFIGHT));
    const auto ask = [](BarePlayer& player, const msg::RoomPostionAction& seats) {
        player.platform->Forget();  // news of other requests have the same id
        return Act(player, {.type = RAT_CHANGE_POS, .pos_action = seats}).result;
    };
    // Changing places takes two requests: Bob names Ann here, and Ann names Bob below. His request
    // still counts after his line has broken.
    EXPECT_EQ(ask(bob, {.dest_acc_id = std::to_string(ann.id())}), 0u);
    Lose(bob);
    EXPECT_EQ(ask(ann, {.dest_acc_id = std::to_string(bob.id())}), 0u) << "She agrees.";
    EXPECT_EQ(SeenBy(ann, false), "ann ");
    // Ann names a side instead of a person. Bob's kept seat gives way and moves to the other side,
    // where he appears when he returns. Once he's back, the same kind of request is refused.
    EXPECT_EQ(ask(ann, {.dest_side = 0}), 0u) << "She sees an empty seat there.";
    EXPECT_EQ(SeenBy(ann, true), "ann ");
    bob.Enter();
    EXPECT_EQ(SeenBy(ann, false), "bob ");
    EXPECT_EQ(ask(ann, {.dest_side = 1}), Code(ROOM_FULL));
}

TEST_F(SeatsTest, AbsentPlayerStaysWhenHostChangesRoomIfThereAreEnoughSeats) {
    const msg::CreateRoomResp room = CreateRoom(ann);
    for (BarePlayer* const guest : {&bob, &carl}) Join(*guest, room);
    Lose(bob);
    EXPECT_EQ(ChangeRoom(ann, LT_QUALIFYING), 0u);
    bob.Enter();
    EXPECT_EQ(SeenBy(ann), "ann carl bob ");
    EXPECT_EQ(ChangeRoom(ann, LT_ROOM), 0u);
    // Three connected players don't fit into a room for two, so the change is refused. When Bob is
    // absent, the same change succeeds and he loses his seat, because those present come first.
    EXPECT_EQ(ChangeRoom(ann, LT_ROOM, MT_BULLFIGHT), Code(ROOM_FULL));
    Lose(bob);
    EXPECT_EQ(ChangeRoom(ann, LT_ROOM, MT_BULLFIGHT), 0u);
    bob.Enter();
    EXPECT_EQ(SeenBy(ann), "ann carl ");
    EXPECT_EQ(SeenBy(bob), "");
}

TEST_F(SeatsTest, PlayerWhoReturnsCanAcceptInvitationOrOpenRoomInstead) {
    const msg::CreateRoomResp carls = CreateRoom(carl);
    const std::function<void()> ways[] = {[&] { Join(bob, carls); }, [&] { CreateRoom(bob); }};
    for (const auto& takeOther : ways) {
        Join(bob, CreateRoom(ann));
        LoseFor(bob, 1);
        takeOther();
        // By now, the ten seconds of Bob's seat with Ann are over. He must be gone from her room,
        // and the end of that seat mustn't touch his place in the other room.
        Wait(11);
        EXPECT_EQ(SeenBy(ann), "ann ");
        EXPECT_NE(SeenBy(bob), "");
    }
}

// ---- who can be invited again before the pause of 30 s is over

TEST_F(SeatsTest, GuestCanBeInvitedOnceMoreAtOnceUnlessHeDeclinesOrLeaves) {
    // The cases below refer to this variable and not to a copy, so each joins the room that the
    // loop has just opened for it.
    msg::CreateRoomResp room;
    const auto joinAndLeave = [&] {
        Join(bob, room);
        Exit(bob);
    };
    struct Case {
        const char* what;
        std::function<void()> act;  // after the invitation
        bool canBeInvited;
    };
    const Case cases[] = {
        {"He doesn't answer.", [] {}, false},
        {"He doesn't answer, and she opens another room.", [&] { CreateRoom(ann); }, false},
        {"He loses his line.", [&] { LoseFor(bob, 1); }, true},
        {"He returns before his loss is noticed.", [&] { bob.Enter(); }, true},
        {"She has left.",
         [&] {
             // With Ann gone, her room no longer exists, and Bob's attempt to join fails. He did
             // accept, so she can invite him again at once.
             Exit(ann);
             EXPECT_EQ(Join(bob, room), Code(INVITE_OUT_DUE));
             CreateRoom(ann);
         },
         true},
        {"Her room is searching.",
         [&] {
             ChangeRoom(ann, LT_QUALIFYING);
             Start(ann);
             EXPECT_EQ(Join(bob, room), Code(ALREADY_START_MATCHING));
             Cancel(ann);
         },
         true},
        {"He is in the room when she opens another.",
         [&] {
             Join(bob, room);
             CreateRoom(ann);
         },
         true},
        {"His line is lost for long.",
         [&] {
             // 12 s cost him the seat, but he hasn't chosen to leave, so this doesn't count
             // against him.
             Join(bob, room);
             LoseFor(bob, 12);
         },
         true},
        {"He goes home from a room of his own to wait for her.",
         [&] {
             // Bob's attempt to join fails since Ann has left, so he is still in his own room.
             // What he leaves then is that room and not hers, which mustn't be taken for a
             // refusal.
             CreateRoom(bob);
             Exit(ann);
             Join(bob, room);
             Exit(bob);
             CreateRoom(ann);
         },
         true},
        {"He leaves.", joinAndLeave, false},
        {"He loses his line, comes back, and leaves.",
         [&] {
             // He has his seat again after the short loss, so the exit is his own choice and
             // counts as such.
             Join(bob, room);
             LoseFor(bob, 1);
             Exit(bob);
         },
         false},
        {"He leaves, and opens a room of his own.",
         [&] {
             joinAndLeave();
             CreateRoom(bob);
         },
         false},
        {"After a lost line, his older client opens another room without asking for his seat.",
         [&] {
             // Bob gives up his kept seat without an exit request. That counts as the result of
             // the lost line and not as leaving.
             Join(bob, room);
             LoseFor(bob, 1);
             CreateRoom(bob);
         },
         true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        room = CreateRoom(ann);
        EXPECT_EQ(Invite(ann, bob), 0u);
        each.act();
        // This comes right after the first invitation, well within the 30 s, so it succeeds only
        // if the case has lifted the pause. The next one must fail in each case.
        EXPECT_EQ(Invite(ann, bob), each.canBeInvited ? 0u : Code(INVITE_LIMIT));
        EXPECT_EQ(Invite(ann, bob), Code(INVITE_LIMIT)) << "Only once more.";
        // Bob may be in Ann's room, in his own or in none. Leaving it and waiting for longer than
        // the pause of 30 s keeps one case from affecting the next.
        Exit(bob);
        Wait(31);
    }
}

// Bob is a guest in Ann's room, and so is Carl, who may invite him, too.
TEST_F(SeatsTest, GuestWhoLosesHisSeatThroughTheHostCanBeInvitedAgainAtOnce) {
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"She opens another room.", [&] { CreateRoom(ann); }},
        {"She leaves.", [&] { Exit(ann); }},
        {"She loses her line.", [&] { LoseFor(ann, 12); }},
        {"His level is too low.", [&] { EXPECT_EQ(ChangeRoom(ann, LT_QUALIFYING), 0u); }},
    };
    // Bob enters once more right before the change so that it's his account that gets the low
    // level. Ranked rooms are then closed to him, which the last of the ways needs.
    bob.Enter();
    servers.Change([](standin::Account& account) { account.info.level = 1; });
    for (BarePlayer* const host : {&ann, &carl}) {
        for (const auto& [what, loseSeat] : ways) {
            // All ways run without a wait of 30 s between them, so each invitation succeeds only
            // because the loss before it has lifted the pause. Unlike above, this isn't limited to
            // one more time.
            for (int times = 0; times < 2; ++times) {
                SCOPED_TRACE(Format("{0} {1} {2}", host->openId, what, times));
                const msg::CreateRoomResp room = CreateRoom(ann);
                // Carl must be in the room, since he is the one who invites Bob in the second
                // half.
                ASSERT_EQ(Join(carl, room), 0u);
                EXPECT_EQ(Invite(*host, bob), 0u);
                EXPECT_EQ(Join(bob, room), 0u);
                loseSeat();
                Wait(1);
            }
        }
        Wait(31);
    }
}

TEST_F(SeatsTest, PlayerInCareerMatchCantBeInvitedUntilItEndsOrHeEntersAgain) {
    const std::pair<const char*, std::function<void(const msg::NotifyGameStart&)>> ways[] = {
        {"He finishes it.", [&](const auto& start) { Report(bob, start, 9, 0); }},
        {"He gives up.",
         [&](const auto& start) {
             const msg::ExitGameReq request{.session_id = start.session_id,
                                            .room_id = start.match_data->room_id,
                                            .league_type = LT_CAREER,
                                            .exit_type = msg::ExitMatchType::EMT_OPTION};
             bob.platform->Ask<msg::ExitGameResp>(ExitGameReqID, request, ExitGameRespID);
         }},
        {"He loses his line.", [&](const auto&) { LoseFor(bob, 1); }},
    };
    for (const auto& [what, end] : ways) {
        SCOPED_TRACE(what);
        CreateRoom(ann);
        // A career match needs no separate start: the request for the room is followed by the
        // start of the game.
        const msg::CreateRoomReq request{.league_type = LT_CAREER, .career = msg::CareerMatchReq{1, 101}};
        EXPECT_EQ(bob.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, request, CreateRoomRespID).result, 0u);
        const auto start = bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
        // After a minute without a word from him, Bob still counts as being in a match. The wait
        // also outlasts the pause after the invitation that ended the round before.
        Wait(60);
        EXPECT_EQ(Invite(ann, bob), Code(FRIEND_IN_MATCH));
        end(start);
        // This follows the refused invitation at once, so a refusal doesn't begin a pause of its
        // own.
        EXPECT_EQ(Invite(ann, bob), 0u);
    }
}

}  // namespace
}  // namespace hc
