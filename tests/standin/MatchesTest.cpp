// Tests matches between people, from the room to the result, and the relay of their turns.
#include <signal.h>
#include <sys/resource.h>

#include "base/Find.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameMatchFactory.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/terms/TurnInfo.h"
#include "schema/Converter.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/MatchTurns.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

using enum msg::LeagueType;
using enum msg::MatchType;
using enum msg::RoomActionType;

// Who receives a quick message: the values of `InstructionReq::obj`.
constexpr uint32_t kToOwnSide = 0, kToRivals = 1, kToAll = 2;

// Simulates a full disk: no file can grow while this object exists.
class FullDisk {
public:
    // A limit of 0 makes each write that would extend a file fail, while reading and opening still
    // work. The limit holds for the whole process, so keep the object's scope short.
    FullDisk() { set_limit(0); }
    ~FullDisk() { set_limit(m_usual.rlim_max); }

private:
    void set_limit(rlim_t size) {
        // Only the soft limit changes. The hard limit keeps its value, because a process without
        // privileges that lowers it can't raise it again, and the destructor couldn't undo the
        // simulation.
        const rlimit limit{size, m_usual.rlim_max};
        // By default, SIGXFSZ ends the process when a write exceeds the limit. If it's ignored,
        // the write fails with EFBIG instead, like an ordinary error. The signal stays ignored
        // after the object is gone.
        signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    // Members are initialized before the constructor's body runs, so set_limit(0) already finds
    // the real hard limit here.
    const rlimit m_usual = [] {
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        return limit;
    }();
};

// Gives each test two players, Ann and Bob, and the steps that take them from a room into a match.
// The usual order is Meet(), Load() for both, AwaitBegin(), then Report(). Tests that need more
// people add them by Player().
class RoomsTest : public StandInTest {
protected:
    // Ann is the host and Bob her guest. The announcements come back in the order of the list
    // given to ChooseRoles(), so [0] is Ann's and [1] is Bob's. Each player must use his own,
    // since it holds his session ID.
    std::vector<msg::NotifyGameStart> Meet(msg::MatchType type = MT_NORMAL) {
        Join(bob, CreateRoom(ann, LT_ROOM, type));
        Start(ann);
        return ChooseRoles({&ann, &bob});
    }
    // Only sends the request and doesn't wait, because the answer may depend on the other players.
    // AwaitBegin() fetches it. Tests pass another version to make a client differ from the rest.
    static void Load(BarePlayer& player, const std::string& version = "7") {
        player.platform->Send(GameBeginReqID, msg::GameBeginReq{.client_vsersion = version});
    }
    static msg::GameBeginResp AwaitBegin(BarePlayer& player) {
        return player.platform->Await<msg::GameBeginResp>(GameBeginRespID);
    }
    // Plays a ranked match in which Ann is the only person. `ours` are the points of her team, whichever side it has.
    msg::ExitGameResp PlayRanked(uint32_t ours, uint32_t theirs) {
        // Ann must load the match before she reports, since a result for a match that hasn't begun
        // is refused.
        CreateRoom(ann, LT_QUALIFYING);
        Start(ann);
        const msg::NotifyGameStart start = ChooseRoles({&ann})[0];
        Load(ann);
        // Report() takes the points of the home side first. If Ann plays away, the numbers are
        // swapped: PlayRanked(1, 2) then reports 2:1, which is still her defeat. Being the only
        // person, she is entry 0.
        if (start.match_data->role_players.at(0).is_home_field == 0) std::swap(ours, theirs);
        return Report(ann, start, ours, theirs);
    }

    BarePlayer& bob = Player("bob");
    BarePlayer& ann = Player("ann");
};

TEST_F(RoomsTest, InvitedPlayerJoinsRoomThatClosesWhenHostLeaves) {
    // A match of this type has two players, so the room is full once Bob has joined. Carl's
    // refusal below depends on that.
    const msg::CreateRoomResp room = CreateRoom(ann, LT_ROOM, MT_BULLFIGHT);
    const auto invite = [&](const std::string& name) {
        const msg::RoomActionReq request{.type = RAT_INVITE, .user_info = msg::UserInfo{.name = name}};
        return ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, request, RoomActionRespID).result;
    };
    EXPECT_EQ(invite("Nobody"), Code(NOT_FIND_PLAYER));
    CreateRoom(bob);
    EXPECT_EQ(invite(bob.entry.info->name), 0u) << "Alone in a room of his own he is free.";
    // The invitation reaches Bob under the same message ID as the answer that Ann gets to her
    // request. What tells them apart is whose connection it arrives on.
    const auto invitation = bob.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    EXPECT_EQ(invitation.room_id, room.room_info->id);
    EXPECT_EQ(invitation.user_info->name, ann.entry.info->name);
    EXPECT_EQ(invite(bob.entry.info->name), Code(INVITE_LIMIT)) << "He may have declined.";

    EXPECT_EQ(Join(bob, room), 0u);
    EXPECT_EQ(ann.platform->Await<msg::NotifyRoomUser>(NotifyRoomUserID).away_info.size(), 1u);
    BarePlayer& carl = Player("carl");
    const msg::CreateRoomResp carlsRoom = CreateRoom(carl);
    EXPECT_EQ(Join(carl, room), Code(ROOM_FULL));
    // Dora can only join if Carl's room still exists, so this shows that his failed attempt to
    // enter Ann's room didn't close his own. It also gives him company, which is why the next
    // invitation fails with FRIEND_IN_ROOM.
    EXPECT_EQ(Join(Player("dora"), carlsRoom), 0u) << "A refusal leaves him where he was.";
    EXPECT_EQ(invite(carl.entry.info->name), Code(FRIEND_IN_ROOM));
    EXPECT_EQ(Start(bob), Code(INVALID_OPERATION));

    Exit(ann);
    EXPECT_EQ(bob.platform->Await<msg::DestroyRoom>(DestroyRoomID).result, Code(MASTER_EXIT));
    EXPECT_FALSE(RoomOf(ann).id);
    // The invitation ends with the room, so Bob gets the same answer as for one that has expired.
    EXPECT_EQ(Join(bob, room), Code(INVITE_OUT_DUE));
}

TEST_F(RoomsTest, PlayerWhoNeverEntersHisMatchCanSoonBeInvitedAgain) {
    Meet();
    const std::string bobsName = bob.entry.info->name;
    // Ann leaves the match by opening a room. Bob does nothing, and neither of them has loaded the
    // match or reached the relay.
    CreateRoom(ann);
    const auto invite = [&] {
        const msg::RoomActionReq request{.type = RAT_INVITE, .user_info = msg::UserInfo{.name = bobsName}};
        return ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, request, RoomActionRespID).result;
    };
    EXPECT_EQ(invite(), Code(FRIEND_IN_MATCH));
    Wait(11);
    // Eleven seconds suffice here, though a player who has been in the match is kept for two
    // minutes. The refused invitation doesn't count as one either, or this would be INVITE_LIMIT.
    EXPECT_EQ(invite(), 0u) << "He has never been at the relay.";
}

TEST_F(RoomsTest, InvitingPlayerFailsOnlyWhileHeIsInMatch) {
    // Entry 1 is Bob's announcement, which he needs below to report the result under his own
    // session.
    const msg::NotifyGameStart start = Meet()[1];
    BarePlayer& carl = Player("carl");
    CreateRoom(carl);
    const auto invite = [&] {
        const msg::RoomActionReq request{.type = RAT_INVITE, .user_info = msg::UserInfo{.name = bob.entry.info->name}};
        return carl.platform->Ask<msg::RoomActionResp>(RoomActionReqID, request, RoomActionRespID).result;
    };
    EXPECT_EQ(invite(), Code(FRIEND_IN_MATCH));
    for (BarePlayer* player : {&ann, &bob}) Load(*player);
    // Bob's report ends the match for him, so he can be invited without any wait.
    Report(bob, start, 2, 0);
    EXPECT_EQ(invite(), 0u) << "At once: it was no invitation.";
}

TEST_F(RoomsTest, ChangingRoomModeKeepsGuestsOrFailsIfTheyDontFit) {
    const msg::CreateRoomResp room = CreateRoom(ann);
    Join(bob, room);
    EXPECT_EQ(ChangeRoom(bob, LT_ROOM, MT_BULLFIGHT), Code(INVALID_OPERATION)) << "He is a guest.";
    EXPECT_EQ(ChangeRoom(ann, LT_ROOM, MT_BULLFIGHT), 0u);
    EXPECT_EQ(RoomOf(ann).away_info.size(), 1u);
    // Guests learn of the new mode through a message of the same type as the host's answer.
    EXPECT_EQ(bob.platform->Await<msg::RoomActionResp>(RoomActionRespID).match_type, MT_BULLFIGHT);

    ChangeRoom(ann, LT_ROOM);
    // Carl makes three people in the room, which fits the normal mode but not the one for two
    // players. The next change must therefore fail.
    EXPECT_EQ(Join(Player("carl"), room), 0u) << "An invitation holds.";
    EXPECT_EQ(ChangeRoom(ann, LT_ROOM, MT_BULLFIGHT), Code(ROOM_FULL));
    Start(ann);
    // The refused change must leave the room as it was, so the match that starts is still a normal
    // one.
    EXPECT_EQ(bob.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID).match_type, MT_NORMAL);
}

TEST_F(RoomsTest, GuestsBelowLevelForRankedMatchesLeaveRoomThatBecomesRanked) {
    BarePlayer& carl = Player("carl");
    servers.Change([](standin::Account& account) { account.info.level = 3; });
    const msg::CreateRoomResp room = CreateRoom(ann);
    for (BarePlayer* guest : {&bob, &carl}) Join(*guest, room);
    ChangeRoom(ann, LT_QUALIFYING);
    // Bob had the place before Carl. After his removal, Carl moves up to place 1, directly behind
    // Ann, and no gap remains.
    const auto seats = RoomOf(ann).home_info;
    ASSERT_EQ(seats.size(), 2u);
    EXPECT_EQ(seats[1].user_info->name, carl.entry.info->name);
    // To Bob it looks as if the room had closed, but the result gives his level as the reason, not
    // the host's departure.
    EXPECT_EQ(bob.platform->Await<msg::DestroyRoom>(DestroyRoomID).result, Code(INVITEE_LEVEL_NOT_ENOUGH));
    EXPECT_EQ(Join(bob, room), Code(INVITEE_LEVEL_NOT_ENOUGH)) << "The invitation was to a friendly match.";
}

TEST_F(RoomsTest, SideChangesAreRateLimited) {
    Join(bob, CreateRoom(ann));
    // Drops the notice that Bob has joined, which would otherwise be counted with those of his
    // moves.
    ann.platform->Forget();
    for (uint32_t i = 0; i < 30; ++i) {
        // The side alternates 0, 1, 0, 1, so that successive requests never name the same side.
        const msg::RoomPostionAction seats{.dest_side = i % 2};
        bob.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = RAT_CHANGE_POS, .pos_action = seats});
    }
    Wait(1);
    // Of 30 requests sent at once, 10 take effect and are announced to Ann. The other 20 are
    // dropped.
    EXPECT_EQ(std::ranges::count(ann.platform->Waiting(), NotifyRoomUserID), 10);
}

TEST_F(RoomsTest, RivalsChangePlacesOnlyIfBothAgree) {
    Join(bob, CreateRoom(ann, LT_ROOM, MT_BULLFIGHT));
    // Asks a rival to change places, or answers him, depending on the type. The rival is named by
    // his account ID, whereas a player who moves by himself gives a side.
    const auto ask = [&](BarePlayer& player, BarePlayer& rival, msg::RoomActionType type = RAT_CHANGE_POS) {
        const msg::RoomPostionAction seats{.dest_acc_id = std::to_string(rival.id())};
        return Act(player, {.type = type, .pos_action = seats}).result;
    };
    const auto hears = [](BarePlayer& player) {
        return player.platform->Await<msg::RoomActionResp>(RoomActionRespID).type;
    };
    const auto nameAtHome = [&] { return RoomOf(ann).home_info.at(0).user_info->name; };

    // With one place on each side, Ann can't simply move over, because Bob has the only one there.
    // An exchange is the only way.
    EXPECT_EQ(Act(ann, {.type = RAT_CHANGE_POS, .pos_action = msg::RoomPostionAction{.dest_side = 1}}).result,
              Code(ROOM_FULL));
    EXPECT_EQ(ask(bob, ann), 0u);
    EXPECT_EQ(hears(ann), RAT_NOTIFY_CHANGE_POS);
    // Ann declines with the message that would also withdraw a question of her own. Bob then has
    // to wait before he may ask her again.
    EXPECT_EQ(ask(ann, bob, RAT_CANCEL_CHANGE_POS), 0u);
    EXPECT_EQ(hears(bob), RAT_NOTIFY_CANCEL_CHANGE_POS);
    EXPECT_EQ(ask(bob, ann), Code(INVITE_LIMIT)) << "She has just declined.";
    EXPECT_EQ(nameAtHome(), ann.entry.info->name);

    // Bob's waiting time doesn't bind Ann, who may ask him at once.
    EXPECT_EQ(ask(ann, bob), 0u);
    EXPECT_EQ(hears(bob), RAT_NOTIFY_CHANGE_POS);
    // The same request in the opposite direction counts as consent while a question is open. So
    // Bob's message makes the exchange happen instead of asking Ann anew.
    EXPECT_EQ(ask(bob, ann), 0u) << "This is his answer.";
    EXPECT_EQ(hears(ann), RAT_NOTIFY_CONFIRM_CHANGE_POS);
    EXPECT_EQ(nameAtHome(), bob.entry.info->name);

    // Once Bob has changed sides by himself, his earlier question is no consent.
    Wait(31);
    // Enough time has passed for Bob to ask again although Ann declined before. The room now has
    // the normal mode, in which both can also move by themselves.
    Join(bob, CreateRoom(ann));
    const auto moveTo = [&](BarePlayer& player, uint32_t side) {
        Act(player, {.type = RAT_CHANGE_POS, .pos_action = msg::RoomPostionAction{.dest_side = side}});
    };
    EXPECT_EQ(ask(bob, ann), 0u);
    moveTo(bob, 0);
    // Both have moved, so they are rivals again, on exchanged sides. If Bob's old question still
    // stood, Ann's request below would pass for the answer and move them at once.
    moveTo(ann, 1);
    bob.platform->Forget();
    EXPECT_EQ(ask(ann, bob), 0u);
    EXPECT_EQ(hears(bob), RAT_NOTIFY_CHANGE_POS);
}

TEST_F(RoomsTest, AppointmentRequestAndReplyAreForwarded) {
    using enum msg::AppointmentOperationType;
    // Sends a message from one player to another and returns the type under which it arrives. The
    // request names the recipient, but the forwarded message names the sender. Ask() also takes
    // the sender's own answer, so it can't be mistaken later for a message from the other player.
    const auto say = [](BarePlayer& from, BarePlayer& to, msg::AppointmentOperationType type) {
        const msg::AppointmentOperationReq request{.type = type, .user_info = msg::UserInfo{std::to_string(to.id())}};
        from.platform->Ask<msg::AppointmentOperationResp>(AppointmentOperationReqID, request,
                                                          AppointmentOperationRespID);
        const auto heard = to.platform->Await<msg::AppointmentOperationResp>(AppointmentOperationRespID);
        EXPECT_EQ(heard.user_info->acc_id, std::to_string(from.id()));
        return heard.type;
    };
    EXPECT_EQ(say(ann, bob, AOT_APPOINTMENT), AOT_NOTIFY_APPOINTMENT);
    EXPECT_EQ(say(bob, ann, AOT_REFURE_APPOINTMENT), AOT_NOTIFY_REFURE_APPOINTMENT);
}

TEST_F(RoomsTest, MatchOfEveryRoomModeRunsWithRightNumberOfPlayers) {
    EXPECT_EQ(CreateRoom(ann, LT_ROOM, MT_BLOCK_STORM).result, Code(GAME_NOT_OPEN));
    for (const msg::MatchType type : {MT_NORMAL, MT_BULLFIGHT, MT_MASSBALL, MT_GRABZONE, MT_GRABPOINT}) {
        const msg::NotifyGameStart withBob = Meet(type)[0];
        CreateRoom(ann, LT_ROOM, type);
        Start(ann);
        // Runs one match with Bob and one in which Ann is the only person. Both announcements are
        // collected before the loop body runs.
        for (const msg::NotifyGameStart& start : {withBob, ChooseRoles({&ann})[0]}) {
            // Builds the match from the announcement alone, as it reaches the players, so data
            // that the engine can't use shows up here.
            const auto match = GameMatchFactory().CreateMatch(core::conv::Converter::ToCore(*start.match_data));
            ASSERT_TRUE(match) << int(type);
            // The number doesn't depend on whether Bob takes part, so the places without a person
            // must be filled: six players in a normal match, two in the other modes.
            EXPECT_EQ(match->playerMgr->players().size(), type == MT_NORMAL ? 6u : 2u);
            EXPECT_EQ(match->leagueType(), core::LeagueType::LT_ROOM);
            EXPECT_EQ(std::ranges::count(match->_accIDList, std::to_string(ann.id())), 1);
            match->Begin({});
            // Plays turns 1 to 399 without any input, to see that the engine runs in each mode.
            for (TurnInfo turn{.turnID = 1, .inputs = {}, .client_states = {}}; turn.turnID < 400; ++turn.turnID)
                match->Update(&turn);
        }
        Wait(0.1);
    }
}

TEST_F(RoomsTest, RoleViewedLastIsUsedIfPlayerDoesntChooseInTime) {
    Join(bob, CreateRoom(ann));
    Start(ann);
    const auto offer = bob.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
    EXPECT_EQ(offer.away_info.size(), 3u);
    EXPECT_EQ(offer.away_info[1].npc_flag, 1u);
    // Views a role without setting the flag that makes a choice final, so the platform keeps
    // waiting for Bob until the time is up.
    const auto look = [&](uint32_t role) {
        return bob.platform
            ->Ask<msg::NotifySelectFightRole>(SelectFightRoleID, msg::SelectFightRole{.role_id = role},
                                              NotifySelectFightRoleID)
            .result;
    };
    EXPECT_EQ(look(offer.role_list.back()), 0u);
    // Role 1012 isn't his, and the refusal must not replace the role that he viewed before. The
    // last check relies on this.
    EXPECT_EQ(look(1012), Code(NOT_OWNED_ROLE));
    EXPECT_EQ(CreateRoom(bob).result, Code(ALREADY_GAMING));
    // The offer itself says how long the players have, so the test follows if that time is
    // changed.
    Wait(offer.time);
    const auto match = *ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID).match_data;
    // Ann hasn't viewed any role, so she gets her captain.
    EXPECT_EQ(match.role_players.at(0).roles.at(0).id, ann.entry.info->captain);
    EXPECT_EQ(match.role_players.at(1).roles.at(0).id, offer.role_list.back());
}

TEST_F(RoomsTest, RankedRoomsSearchingAtSameTimeAreMatched) {
    for (BarePlayer* player : {&ann, &bob}) {
        CreateRoom(*player, LT_QUALIFYING);
        Start(*player);
    }
    BarePlayer& carl = Player("carl");
    CreateRoom(carl, LT_QUALIFYING);
    Start(carl);
    // Carl was searching, too, but must not be in the match. Only Ann and Bob may appear among its
    // persons.
    carl.platform->Send(CancelMatchReqID, msg::CancelMatchReq{});
    const auto persons = ChooseRoles({&ann, &bob})[0].match_data->role_players;
    ASSERT_EQ(persons.size(), 2u);
    EXPECT_NE(persons[0].is_home_field, persons[1].is_home_field);
}

// Two players who search have a room each. In a friendly match, only the host has one.
TEST_F(RoomsTest, TeamMatchesAlternateBetweenCourtsForAllPlayers) {
    uint32_t last = 0;
    // This order covers each change between the two kinds of match: ranked to ranked, ranked to
    // friendly, friendly to friendly, and friendly to ranked.
    for (const msg::LeagueType league : {LT_QUALIFYING, LT_QUALIFYING, LT_ROOM, LT_ROOM, LT_QUALIFYING}) {
        if (league == LT_QUALIFYING) {
            for (BarePlayer* player : {&ann, &bob}) {
                CreateRoom(*player, league);
                Start(*player);
            }
        }
        const auto starts = league == LT_ROOM ? Meet() : ChooseRoles({&ann, &bob});
        const uint32_t court = starts[0].match_data->scene_id;
        EXPECT_NE(court, last);
        EXPECT_EQ(starts[1].match_data->scene_id, court);
        // Announcing a running match again must not count as a new match. If it did, the court
        // would change while people play on it.
        for (int times = 0; times < 2; ++times) {
            bob.Enter();  // over a new connection
            const auto again = bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
            EXPECT_TRUE(again.rejoin);
            EXPECT_EQ(again.match_data->scene_id, court);
        }
        last = court;
    }
}

TEST_F(RoomsTest, TwoPlayersWhoStartMatchesInTurnBothSeeEveryCourt) {
    std::map<BarePlayer*, uint32_t> last;
    for (int match = 0; match < 3; ++match) {
        // The matches run in the order Ann, Bob, Ann, Bob. If all matches shared one alternation
        // between two courts, Ann would get the first, third and fifth turn of it, and so the same
        // court each time. It has to be kept for each player.
        for (BarePlayer* player : {&ann, &bob}) {
            CreateRoom(*player, LT_QUALIFYING);
            Start(*player);
            const uint32_t court = ChooseRoles({player})[0].match_data->scene_id;
            // std::exchange stores the new court and returns the old one. In the first round, the
            // map supplies 0, so a court must not have that number.
            EXPECT_NE(court, std::exchange(last[player], court));
        }
    }
}

TEST_F(RoomsTest, CourtsAlternateAlsoIfServersRestartAfterEachMatch) {
    const TemporaryFolder home;
    // With a folder, what the servers know outlasts their restart. The option is set before the
    // first Restart(), so that this already uses it.
    servers.options.home = home.path();
    uint32_t last = 0;
    for (int evening = 0; evening < 3; ++evening) {
        servers.Restart();
        ann.LogIn();
        CreateRoom(ann, LT_QUALIFYING);
        Start(ann);
        const msg::NotifyGameStart start = ChooseRoles({&ann})[0];
        EXPECT_NE(start.match_data->scene_id, std::exchange(last, start.match_data->scene_id));
        Load(ann);
        // Without a result, Ann would still be in this match when she logs in for the next
        // evening.
        Report(ann, start, 2, 1);
    }
    // The folder is a local variable and is destroyed before the fixture. The servers stop first,
    // while it still exists.
    servers.Stop();
}

TEST_F(RoomsTest, HomeSideIsRandomInRankedAndMultiplayerMatches) {
    for (const auto& [league, type] :
         {std::pair(LT_QUALIFYING, MT_NORMAL), {LT_ROOM, MT_NORMAL}, {LT_ROOM, MT_BULLFIGHT}}) {
        int atHome = 0;
        for (int match = 0; match < 40; ++match) {
            const msg::CreateRoomResp room = CreateRoom(ann, league, type);
            if (league == LT_ROOM) Join(bob, room);
            Start(ann);
            // Ann's offer is read here and not by ChooseRoles(), because it says which side she
            // will have. That is compared with the match itself below.
            const auto offer = ann.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
            // The flag makes this choice final, unlike mere viewing, so nobody has to wait for the
            // time to run out.
            const msg::SelectFightRole choice{.flag = 1, .role_id = offer.role_list.at(0)};
            ann.platform->Send(SelectFightRoleID, choice);
            if (league == LT_ROOM) ChooseRoles({&bob});
            const auto persons = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID).match_data->role_players;
            const auto* const self = FindBy(persons, &msg::PlayerData::acc_id, std::to_string(ann.id()));
            EXPECT_EQ(self->is_home_field, offer.my_side);
            atHome += offer.my_side == 1;
            Wait(0.1);
        }
        // A fair draw gives 20 of 40 on average, with a standard deviation of about 3.2. The
        // accepted range of 11 to 29 reaches almost three deviations to each side, so chance alone
        // seldom fails the test.
        EXPECT_GT(atHome, 10);
        EXPECT_LT(atHome, 30);
    }
}

TEST_F(RoomsTest, RankedScoreChangesWithResultsAndNewSeasonHalvesIt) {
    // A defeat costs 10 points, but the score doesn't fall below 0.
    EXPECT_EQ(PlayRanked(1, 2).qualifying->score, 0u);
    for (const uint32_t score : {10, 20, 30}) EXPECT_EQ(PlayRanked(2, 1).qualifying->score, score);
    const msg::EndQualifyingResp lost = *PlayRanked(1, 2).qualifying;
    EXPECT_EQ(lost.score, 20u);
    EXPECT_EQ(lost.max_winning_streak, 3u);

    // Season 0 lies before the current one, so Ann's next entry starts a new season for her: her
    // 20 points become 10.
    servers.Change([](standin::Account& account) { account.info.qualifying_newer->season = 0; });
    EXPECT_EQ(ann.Enter().info->qualifying_newer_score, 10u);
    EXPECT_EQ(ann.entry.info->qualifying_newer->show_last_season, 1u);
    const auto last = ann.platform->Ask<msg::QualifyingNewerSeasonStatsResp>(
        QualifyingNewerSeasonStatsReqID, msg::QualifyingNewerSeasonStatsReq{}, QualifyingNewerSeasonStatsRespID);
    // One defeat, three wins and another defeat make five matches. The best score of 30 was
    // reached before the last of them.
    EXPECT_EQ(last.season_stats->race_times, 5u);
    EXPECT_EQ(last.season_stats->max_grades_score, 30u);
    EXPECT_EQ(servers.account().info.qualifying_newer->show_last_season, 1u) << "She may not have looked.";
    // When Ann returned, the platform announced her last match again. PlayRanked() would take this message for the
    // announcement of the next match.
    ann.platform->Forget();
    PlayRanked(1, 2);
    // The flag changes from 1 to 2 with the first ranked match of the new season, and not already
    // when she enters.
    EXPECT_EQ(servers.account().info.qualifying_newer->show_last_season, 2u);

    // The server has started with a wrong date, which is before the season in which Ann has played.
    servers.Change([](standin::Account& account) {
        account.info.qualifying_newer->season = 7;
        account.info.qualifying_newer_score = 40;
    });
    // If any other season counted as an old one, the score would be halved to 20 here. Only an
    // earlier season may do that.
    EXPECT_EQ(ann.Enter().info->qualifying_newer_score, 40u);
    EXPECT_EQ(ann.entry.info->qualifying_newer->season, 7u);
}

TEST_F(RoomsTest, MatchBeginsWhenAllHaveLoadedOrAfterTimeout) {
    const auto starts = Meet();
    // The session ID is right, but the match hasn't begun, so the result isn't accepted.
    EXPECT_EQ(Report(ann, starts[0], 9, 0).result, Code(INVALID_SESSION));
    ann.platform->Send(PVPLoadProgressID, msg::PVPLoadProgress{40});
    EXPECT_EQ(bob.platform->Await<msg::PVPLoadProgressBroadcast>(PVPLoadProgressBroadcastID).acc_id,
              std::to_string(ann.id()));
    Load(ann);
    // After 25 seconds Ann still waits for Bob, and after 30 the match has begun without him. The
    // timeout lies between the two.
    Wait(25);
    EXPECT_FALSE(ann.platform->Has(GameBeginRespID));
    Wait(5);
    EXPECT_NE(AwaitBegin(ann).sync_check_interval, 0u);
    // Bob comes after the start and is still admitted, since his client matches Ann's.
    Load(bob);
    EXPECT_EQ(AwaitBegin(bob).result, 0u);

    // Bob returns with another version of the client, and is refused. From then on, the platform doesn't compare Ann's
    // client with his, so Ann is accepted when she returns.
    Load(bob, "8");
    EXPECT_EQ(AwaitBegin(bob).result, Code(MATCH_CLIENT_VERSION_INVALID));
    Load(ann);
    EXPECT_EQ(AwaitBegin(ann).result, 0u);
}

TEST_F(RoomsTest, NobodyWaitsForPlayerWhoLeftWhileMatchLoaded) {
    // Tries both orders. If Bob leaves first, Ann's loading must find that nobody else is
    // expected. If he leaves last, his departure itself must start the match.
    for (const bool isLast : {false, true}) {
        SCOPED_TRACE(isLast);
        Meet();
        if (isLast) Load(ann);
        Wait(1);
        CreateRoom(bob);  // this takes him out of the match
        if (!isLast) Load(ann);
        // One second is far less than the time allowed for loading, so an answer can't come from
        // the timeout.
        Wait(1);
        EXPECT_TRUE(ann.platform->Has(GameBeginRespID)) << "Bob has left, but the match still waits for him.";
        // An answer left over from the first pass would satisfy the check in the second.
        ann.platform->Forget();
    }
}

TEST_F(RoomsTest, AQuickMessageReachesWhomItIsFor) {
    Meet();  // as opponents
    for (const auto& [meant, annHears, bobHears] :
         {std::tuple(kToOwnSide, false, true), {kToRivals, true, false}, {kToAll, true, true}}) {
        // Bob is on his own side, so he hears what he sends there, but not what he sends to his
        // rivals. Each pass uses another ID, or the cooldown for repeated messages could drop it.
        bob.platform->Send(InstructionReqID, msg::InstructionReq{.id = 1 + meant, .obj = meant});
        Wait(0.1);
        EXPECT_EQ(ann.platform->Has(InstructionBroadcastID), annHears) << meant;
        EXPECT_EQ(bob.platform->Has(InstructionBroadcastID), bobHears) << meant;
        ann.platform->Forget();
        bob.platform->Forget();
    }
}

TEST_F(RoomsTest, QuickMessagesAreRateLimited) {
    Meet();
    const auto hears = [&] {
        // Nobody is dropped for repetition here, since all IDs of a burst differ. Only the number
        // of messages counts.
        for (uint32_t id = 0; id < 30; ++id)
            bob.platform->Send(InstructionReqID, msg::InstructionReq{.id = id, .obj = kToAll});
        Wait(1);
        int count = 0;
        for (; ann.platform->Has(InstructionBroadcastID); ++count) {
            // The IDs must arrive as 0, 1, 2 and so on, which shows that the first messages pass
            // and the later ones are dropped.
            EXPECT_EQ(ann.platform->Await<msg::InstructionBroadcast>(InstructionBroadcastID).id, uint32_t(count));
        }
        return count;
    };
    EXPECT_EQ(hears(), 10);
    // The second burst comes a second later and gets nothing through. After ten more seconds, the
    // full number is available again.
    EXPECT_EQ(hears(), 0);
    Wait(10);
    EXPECT_EQ(hears(), 10);
}

TEST_F(RoomsTest, RepeatedQuickMessageIsDroppedDuringItsCooldown) {
    constexpr uint32_t kPass = 1, kNice = 7;  // with cooldowns of 3 s and 8 s
    Meet();
    std::map<uint32_t, int> heard;
    for (int time = 0; time < 24; ++time) {  // for a minute; clients allow this while the ball keeps changing hands
        for (const uint32_t id : {kPass, kNice})
            bob.platform->Send(InstructionReqID, msg::InstructionReq{.id = id, .obj = kToAll});
        Wait(2.5);
    }
    while (ann.platform->Has(InstructionBroadcastID))
        ++heard[ann.platform->Await<msg::InstructionBroadcast>(InstructionBroadcastID).id];
    // 24 rounds of 2.5 s make a minute. The first message passes in each round, although its
    // cooldown is 3 s, so the platform is a little more lenient than the clients. The second
    // passes in every third round, after 7.5 s instead of 8 s: 24 / 3 = 8.
    EXPECT_EQ(heard, (decltype(heard){{kPass, 24}, {kNice, 8}}));
}

TEST_F(RoomsTest, AccountOfPlayerRefusedFromMatchStaysUnchanged) {
    BarePlayer& carl = Player("carl");
    for (BarePlayer* const person : {&ann, &bob, &carl}) {
        CreateRoom(*person, LT_QUALIFYING);
        Start(*person);
    }
    Wait(4);
    const auto starts = ChooseRoles({&ann, &bob, &carl});
    // Ann and Carl agree on version 7, so Bob is the one who differs. With two players, there
    // would be no majority.
    Load(bob, "8");
    Load(ann);
    Load(carl);
    EXPECT_EQ(AwaitBegin(bob).result, Code(MATCH_CLIENT_VERSION_INVALID));
    // Taken after the refusal but before the result. The comparison of the encoded accounts then
    // covers all their fields, not just gold or score.
    const std::string before = Encode(*bob.Enter().info);
    Report(ann, starts[0], 9, 4);
    EXPECT_EQ(Encode(*bob.Enter().info), before);
}

TEST_F(RoomsTest, ClientDifferingFromMajorityIsRefusedEvenIfFirst) {
    BarePlayer& carl = Player("carl");
    const msg::CreateRoomResp room = CreateRoom(ann);
    Join(bob, room);
    Join(carl, room);
    Start(ann);
    const auto starts = ChooseRoles({&ann, &bob, &carl});
    // Bob's request arrives first, so a platform that took the first client as its standard would
    // refuse Ann and Carl instead.
    Load(bob, "8");
    Wait(0.1);
    Load(ann);
    Load(carl);
    EXPECT_EQ(AwaitBegin(bob).result, Code(MATCH_CLIENT_VERSION_INVALID));
    EXPECT_EQ(AwaitBegin(ann).result, 0u);
    EXPECT_EQ(AwaitBegin(carl).result, 0u);
    EXPECT_EQ(Report(bob, starts[1], 90, 0).result, Code(INVALID_SESSION)) << "He doesn't play in it.";

    Meet();
    // The version agrees this time, but the attributes differ. It is one against one, so nobody
    // can tell who is right, and both are refused.
    const msg::GameBeginReq other{.role_attrs = {{.index = 1}}, .client_vsersion = "7"};
    bob.platform->Send(GameBeginReqID, other);
    Load(ann);
    EXPECT_EQ(AwaitBegin(bob).result, Code(MATCH_CHECK_DATA_INVALID));
    EXPECT_EQ(AwaitBegin(ann).result, Code(MATCH_CHECK_DATA_INVALID));
}

TEST_F(RoomsTest, FirstReportedResultCountsForAllAndIsSentAgainIfMissed) {
    const auto starts = Meet();
    Load(ann);
    Load(bob);
    AwaitBegin(bob);
    msg::TeamMatchData teams;
    // The platform ignores what the report says about the players' identity.
    teams.player_data.push_back({.acc_id = "a stranger", .role_data = msg::MatchRoleData{.far_score = 90}});
    // Bob's entry claims a role that he didn't choose. Below, the result must show the role from
    // the announcement of the match.
    teams.player_data.push_back(
        {.acc_id = std::to_string(bob.id()), .role_data = msg::MatchRoleData{.far_score = 1, .role_id = 4242}});
    const msg::ExitGameResp won = Report(bob, starts[1], 27, 30, {.team_data = teams});
    EXPECT_EQ(won.result, 0u);
    // Each side has three players, although the report describes only two in all. The others come
    // from what the platform knows about the match.
    ASSERT_EQ(won.home_data.size(), 3u);
    ASSERT_EQ(won.away_data.size(), 3u);
    EXPECT_EQ(won.home_data[0].name, ann.entry.info->name);
    EXPECT_EQ(won.away_data[0].role_id, starts[1].match_data->role_players.at(1).roles.at(0).id);
    // Bob has 1 in far_score against 90 in the other entry, but his side has won by 30 to 27.
    EXPECT_EQ(won.away_data[0].mvp, 1u);
    // Bob's report has decided the match, so Ann's 99:0 changes nothing, and she is told that she
    // has lost.
    EXPECT_EQ(Report(ann, starts[0], 99, 0).result, Code(MATCH_LOSE));

    // Bob's connection breaks, so he reports the same result again.
    const uint32_t gold = bob.Enter().info->gold;
    EXPECT_EQ(bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID).rejoin, 1u);
    // The second report must give exactly the same answer, and the comparison of gold below shows
    // that the reward isn't paid twice.
    EXPECT_EQ(Encode(Report(bob, starts[1], 27, 30)), Encode(won));
    Wait(3);
    EXPECT_EQ(bob.Enter().info->gold, gold);
    Wait(1);
    EXPECT_FALSE(bob.platform->Has(NotifyGameStartID));
    EXPECT_THROW(bob.EnterRelay(starts[1]), Error);
}

TEST_F(RoomsTest, MatchWithoutBasketsHasNoMvp) {
    const auto starts = Meet();
    Load(ann);
    Load(bob);
    const msg::ExitGameResp level = Report(bob, starts[1], 0, 0);
    ASSERT_EQ(level.home_data.size(), 3u);
    // With no points at all, no player on either side may be marked as the best.
    for (const auto* side : {&level.home_data, &level.away_data}) EXPECT_FALSE(FindBy(*side, &msg::GameData::mvp, 1u));
}

TEST_F(RoomsTest, WinReportedWhileDiskIsFullIsRewardedLater) {
    const TemporaryFolder home;
    servers.options.home = home.path();
    servers.Restart();
    ann.LogIn();
    const uint32_t gold = ann.entry.info->gold;
    CreateRoom(ann);
    Start(ann);
    const msg::NotifyGameStart start = ChooseRoles({&ann})[0];
    Load(ann);
    AwaitBegin(ann);
    {
        // The block limits the full disk to the first report. At its end, files can grow again
        // before the second one is sent.
        const FullDisk disk;
        const msg::ExitGameReq report{
            .session_id = start.session_id, .room_id = "", .team_data = msg::TeamMatchData{.home_score = 9}};
        ann.platform->Send(ExitGameReqID, report);
        Wait(1);
        // Whatever the platform answered while the disk was full is dropped, so that Report()
        // below reads the answer to the second attempt.
        ann.platform->Forget();
    }
    // The failed attempt must not leave the match marked as rewarded, or Ann would get no awards
    // now.
    const msg::ExitGameResp won = Report(ann, start, 9, 0);
    EXPECT_EQ(won.result, 0u);
    EXPECT_FALSE(won.awards.empty());
    EXPECT_GT(ann.Enter().info->gold, gold);
    servers.Stop();
}

// Bob's laptop sleeps during a match. Ann finishes the match without him, or loses her line, too, and then it doesn't
// count. Two minutes later, the relay closes it.
class MissedMatchTest : public RoomsTest {
protected:
    void Miss(bool isFinished = true) {
        // An earlier pass may have cut Ann's line, so she logs in again before the next match.
        if (!ann.platform) ann.LogIn();
        const auto starts = Meet();
        Load(ann);
        Load(bob);
        AwaitBegin(bob);
        // Bob's connection ends without a report. Neither player has entered the relay in this
        // method.
        bob.platform.reset();
        if (isFinished) Report(ann, starts[0], 7, 12);
        if (!isFinished) ann.platform.reset();
    }
    // Returns what Bob receives when he reconnects. His client wasn't restarted.
    std::optional<msg::ExitGameResp> Reconnect() {
        bob.Enter();
        Wait(0.1);
        // The match is over by now, so he must be sent its end and not be called back into it.
        EXPECT_FALSE(bob.platform->Has(NotifyGameStartID));
        if (!bob.platform->Has(ExitGameRespID)) return std::nullopt;
        return bob.platform->Await<msg::ExitGameResp>(ExitGameRespID);
    }
};

TEST_F(MissedMatchTest, ReturningPlayerGetsResultUntilHeHasReceivedIt) {
    for (const bool isFinished : {true, false}) {
        SCOPED_TRACE(isFinished);
        Miss(isFinished);
        // Ten seconds more than the two minutes after which the relay closes a match.
        Wait(130);
        for (int times = 0; times < 3; ++times) {  // the line breaks again at once
            const auto end = Reconnect();
            ASSERT_TRUE(end);
            EXPECT_EQ(end->exit_type, isFinished ? msg::ExitMatchType::EMT_END : msg::ExitMatchType::EMT_BLANK);
            EXPECT_EQ(end->league_type, LT_ROOM);
            EXPECT_EQ(end->away_score, isFinished ? 12u : 0u);
        }
        // Having stayed connected for three seconds, Bob counts as having received the result, so
        // the next connection brings nothing.
        Wait(3);
        EXPECT_FALSE(Reconnect());
    }
}

TEST_F(MissedMatchTest, NobodyElseGetsResultAfterRelayHasClosed) {
    // Bob reaches the relay and then leaves it while his line to the platform stays open. That is
    // how the platform knows that he went on purpose.
    const auto returnAndLeave = [&] {
        Wait(60);
        bob.Enter();
        auto relay = bob.EnterRelay(bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID));
        Wait(2);
        relay.reset();
        Wait(3);  // until the platform has received a heartbeat
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"He is in the hall when the relay closes the match.",
         [&] {
             returnAndLeave();
             Wait(130);
         }},
        {"He restarts his client.",
         [&] {
             Wait(130);
             bob.LogIn();
         }},
        {"He restarts his client, but loses his line before he is in the match.",
         [&] {
             Wait(60);
             bob.LogIn();
         }},
        {"He restarts his client, which can't reach the relay, and then loses his line.",
         [&] {
             Wait(60);
             bob.LogIn();
             Wait(20);
             bob.Enter();
         }},
        {"He opens a room.",
         [&] {
             Wait(60);
             bob.Enter();
             CreateRoom(bob);
         }},
        {"He begins a career match.",
         [&] {
             Wait(60);
             bob.Enter();
             const msg::CreateRoomReq section{.match_type = MT_NORMAL,
                                              .league_type = LT_CAREER,
                                              .career = msg::CareerMatchReq{.chapter_id = 1, .section_id = 101}};
             EXPECT_EQ(bob.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, section, CreateRoomRespID).result, 0u);
         }},
        {"He is in the hall when he loses his line.", returnAndLeave},
    };
    for (const auto& [what, act] : cases) {
        for (const bool isFinished : {true, false}) {
            SCOPED_TRACE(Format("{0} {1}", what, isFinished));
            // Each case runs with a finished match and with one that doesn't count, so neither
            // kind of end may reach Bob.
            Miss(isFinished);
            act();
            Wait(1);
            EXPECT_FALSE(bob.platform->Has(ExitGameRespID));
            bob.platform.reset();
            // He is now away for longer than the relay keeps a match, and still gets nothing on
            // his return. So the result wasn't merely delayed.
            Wait(130);
            EXPECT_FALSE(Reconnect());
        }
    }
}

// His client then enters the platform again, and tries to reach the relay until the match is over. Later, he may lose
// the platform, too.
TEST_F(MissedMatchTest, PlayerWhoCantReachRelayGetsResult) {
    for (const bool losesPlatform : {false, true}) {
        SCOPED_TRACE(losesPlatform);
        Miss();
        bob.Enter();
        Wait(20);
        if (losesPlatform) bob.platform.reset();
        Wait(110);
        // If he is still connected, the result comes without his doing anything. Otherwise it
        // waits for his next connection. The two waits add up to 130 seconds in both cases.
        EXPECT_TRUE(losesPlatform ? Reconnect().has_value() : bob.platform->Has(ExitGameRespID));
        Wait(3);
        EXPECT_FALSE(Reconnect());
    }
}

// The relay must not close the match while he is on his way back, nor may he miss its end if he plays on too slowly.
TEST_F(MissedMatchTest, PlayerWhoReturnsAtTheLastMomentStillGetsResult) {
    Miss();
    Wait(118);
    bob.Enter();
    const auto start = bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
    // He reaches the relay 123 seconds after he was lost, past the two minutes. It must still
    // accept him, because he was back on the platform after 118.
    Wait(5);
    const auto relay = bob.EnterRelay(start);
    // He sends heartbeats but never asks for turns, so he doesn't get any closer to the end of the
    // match. The relay has to end it for him.
    for (int seconds = 0; seconds < 10; ++seconds) {
        relay->Send(HeartbeatID, msg::Heartbeat{});
        Wait(1);
    }
    EXPECT_TRUE(relay->hasEnded());
    EXPECT_TRUE(bob.platform->Has(ExitGameRespID));
}

// His line is gone when the match ends, and he restarts his client three times. Meanwhile, Carl invites him.
TEST_F(MissedMatchTest, RestartedPlayersReturnToMatchUntilTheyAreSentItsResult) {
    BarePlayer& carl = Player("carl");
    CreateRoom(carl);
    for (int match = 0; match < 2; ++match) {
        SCOPED_TRACE(match);
        Miss();
        Wait(118);
        std::unique_ptr<BareLine> relay;
        // The first time, he doesn't reach the relay. The second time, he reaches it but leaves
        // before the end. Only the third time does he report the result, which releases him from
        // the match.
        for (int restarts = 0; restarts < 3; ++restarts) {
            bob.LogIn();
            Wait(12);  // while he loads the hall
            EXPECT_EQ(Invite(carl, bob), Code(FRIEND_IN_MATCH)) << "His client would drop the invitation.";
            const auto start = bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
            EXPECT_EQ(start.rejoin, 1u);
            if (restarts == 0) continue;  // before he has reached the relay
            // The new connection is made before the assignment closes the previous one, so for a
            // moment the relay has both.
            relay = bob.EnterRelay(start);
            Load(bob);
            for (int seconds = 0; seconds < 15; ++seconds) {
                relay->Send(HeartbeatID, msg::Heartbeat{});
                Wait(1);
            }
            EXPECT_EQ(Invite(carl, bob), Code(FRIEND_IN_MATCH)) << "He is still catching up.";
            if (restarts == 2) {
                EXPECT_EQ(Report(bob, start, 7, 12).away_score, 12u);
            }
        }
        EXPECT_EQ(Invite(carl, bob), 0u);
        clock.Advance(1.5);  // He closes the game before its next heartbeat.
        for (BarePlayer* const player : {&bob, &ann}) {
            player->LogIn();
            Wait(1);
            EXPECT_FALSE(player->platform->Has(NotifyGameStartID)) << player->openId;
        }
        Wait(31);  // until Carl may invite him again
    }
}

TEST_F(MissedMatchTest, PlayerWhoHasLeftMatchOnPurposeReturnsOnlyWhileItRuns) {
    for (const bool isFinished : {false, true, false}) {
        SCOPED_TRACE(isFinished);
        const auto starts = Meet();
        std::unique_ptr<BareLine> lines[] = {ann.EnterRelay(starts[0]), bob.EnterRelay(starts[1])};
        Load(ann);
        Load(bob);
        Wait(2);
        // Only the relay loses him, while his platform line goes on with its heartbeats. This
        // differs from a broken line, which would silence both.
        lines[1].reset();
        Wait(4);  // until the platform has received heartbeats
        if (isFinished) Report(ann, starts[0], 7, 12);
        bob.LogIn();
        Wait(1);
        // He may come back into a match that still runs, but isn't called back to one that ended
        // after he had left.
        EXPECT_EQ(bob.platform->Has(NotifyGameStartID), !isFinished);
        bob.platform->Forget();
    }
}

// A line that breaks delays heartbeats, which then arrive all at once. He hasn't left the match.
TEST_F(MissedMatchTest, DelayedHeartbeatsDontKeepPlayerFromItsResult) {
    const auto starts = Meet();
    const auto annsLine = ann.EnterRelay(starts[0]);
    Load(ann);
    Load(bob);
    for (const bool isFinished : {false, true}) {
        auto relay = bob.EnterRelay(starts[1]);
        Wait(2);
        relay.reset();
        // The old line is kept open but out of Bob's hands, so that it can deliver its heartbeats
        // later.
        const std::unique_ptr<BareLine> old = std::move(bob.platform);
        Wait(15);
        // They arrive long after he left the relay. Taken as fresh, they would show a player who
        // is on the platform but not in the match, as if he had gone to the hall.
        for (int times = 0; times < 3; ++times) old->Send(HeartbeatID, msg::Heartbeat{});
        Wait(0.1);
        if (isFinished) Report(ann, starts[0], 7, 12);
        // LogIn() returns nothing, but Enter() returns a value. The cast gives both branches the
        // same type.
        isFinished ? bob.LogIn() : static_cast<void>(bob.Enter());
        EXPECT_EQ(bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID).rejoin, 1u);
    }
}

// A slow line may delay the second report.
TEST_F(MissedMatchTest, ClientIsCalledBackUntilItHasReportedAgain) {
    const auto starts = Meet();
    Load(ann);
    Load(bob);
    AwaitBegin(bob);
    Report(bob, starts[1], 7, 12);
    clock.Advance(1.5);  // The response is lost.
    // Staying connected for three seconds isn't enough here, unlike for a result that the platform
    // sends by itself. Only a second report shows that his client has the answer.
    for (int times = 0; times < 2; ++times) {
        bob.Enter();
        EXPECT_EQ(bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID).rejoin, 1u);
        Wait(3);
    }
    Report(bob, starts[1], 7, 12);
    Wait(3);
    bob.Enter();
    Wait(1);
    EXPECT_FALSE(bob.platform->Has(NotifyGameStartID));
}

// The line of each player breaks as soon as he has the result. While he reads it, his client ignores the announcement.
TEST_F(MissedMatchTest, PlayersWhoHaveReadResultArentCalledBackToIt) {
    const auto starts = Meet();
    Load(ann);
    Load(bob);
    AwaitBegin(bob);
    Report(ann, starts[0], 7, 12);
    Report(bob, starts[1], 7, 12);
    for (BarePlayer* const player : {&ann, &bob}) player->Enter();
    Wait(15);
    for (BarePlayer* const player : {&ann, &bob}) {
        player->Enter();
        Wait(1);
        EXPECT_FALSE(player->platform->Has(NotifyGameStartID)) << player->openId;
    }
    // When the relay's two minutes are over, nobody may get the result a second time either.
    Wait(130);
    for (BarePlayer* const player : {&ann, &bob}) EXPECT_FALSE(player->platform->Has(ExitGameRespID)) << player->openId;
}

// Players move to a network that blocks the way to the relay, which still counts their old connections for a while.
TEST_F(MissedMatchTest, PlayerWhoseConnectionToRelayIsDeadGetsResult) {
    for (const bool isAnnThere : {true, false, true}) {
        SCOPED_TRACE(isAnnThere);
        const auto starts = Meet();
        // These connections stay open until the end of the pass, so the relay sees no departure
        // although the players are on new platform lines.
        const std::unique_ptr<BareLine> lines[] = {ann.EnterRelay(starts[0]), bob.EnterRelay(starts[1])};
        Load(ann);
        Load(bob);
        Wait(2);
        bob.Enter();
        if (!isAnnThere) ann.Enter();
        Wait(20);
        if (isAnnThere) Report(ann, starts[0], 7, 12);
        Wait(130);
        for (BarePlayer* const player : {&ann, &bob}) {
            if (player == &ann && isAnnThere) continue;
            ASSERT_TRUE(player->platform->Has(ExitGameRespID)) << player->openId;
            const auto end = player->platform->Await<msg::ExitGameResp>(ExitGameRespID);
            // Ann's report gives Bob a proper end. If she is cut off as well, nobody can report,
            // and the match counts for neither.
            EXPECT_EQ(end.exit_type, isAnnThere ? msg::ExitMatchType::EMT_END : msg::ExitMatchType::EMT_BLANK);
            player->platform->Forget();
        }
    }
}

// Ann plays ranked matches without other persons, and nobody reports a result.
class AbandonedMatchTest : public RoomsTest {
protected:
    void Begin(bool isLoaded = true) {
        // Each match starts from 30 points, so 20 means a defeat, 40 a win, and 30 that nothing
        // was counted.
        servers.Change([](standin::Account& account) { account.info.qualifying_newer_score = 30; });
        CreateRoom(ann, LT_QUALIFYING);
        Start(ann);
        relay = ann.EnterRelay(ChooseRoles({&ann})[0]);
        if (isLoaded) Load(ann);
        Wait(1);
    }
    void CloseGame() {
        relay.reset();
        ann.platform.reset();
    }
    uint32_t score() { return servers.account().info.qualifying_newer_score; }

    std::unique_ptr<BareLine> relay;
};

TEST_F(AbandonedMatchTest, OnlyPlayerWhoHasLeftLosesStar) {
    struct Case {
        const char* what;
        bool isLoaded;
        std::function<void()> act;
        uint32_t score;
    };
    const Case cases[] = {
        {"She closes the game.", true, [&] { CloseGame(); }, 20},
        {"She returns to the hall.", true, [&] { relay.reset(); }, 20},
        {"She returns to the hall, and opens a room at once.", true, [&] { CreateRoom(ann); }, 20},
        {"She has never loaded the match.", false, [&] { CloseGame(); }, 30},
        {"Her client comes back, but can't reach the relay.", true,
         [&] {
             relay.reset();
             ann.Enter();
         },
         30},
        {"Her client can't reach the relay, which still counts her old connection.", true, [&] { ann.Enter(); }, 30},
        {"She reaches the relay late, and returns to the hall.", true,
         [&] {
             ann.Enter();
             Wait(12);
             // She counted as unable to reach the relay until now. Once she has been there, that
             // excuse must no longer protect her when she leaves.
             ann.Enter();
             relay = ann.EnterRelay(ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID));
             Wait(2);
             relay.reset();
         },
         20},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        Begin(each.isLoaded);
        each.act();
        Wait(130);
        EXPECT_EQ(score(), each.score);
        // She can only hear of the loss at once if her platform line is still open. After
        // CloseGame() there is none.
        if (ann.platform && each.score == 20) {
            const auto news = ann.platform->Await<msg::RefreshQualifyingNewerInfo>(RefreshQualifyingNewerInfoID);
            EXPECT_EQ(news.qualifying_newer_score, 20u);
        }
        ann.LogIn();
        ann.platform->Forget();
    }
}

TEST_F(AbandonedMatchTest, PlayerWhoReturnsTooLateReadsThatSheHasLost) {
    Begin();
    CloseGame();
    Wait(130);
    const uint32_t gold = ann.Enter().info->gold;
    const auto end = ann.platform->Await<msg::ExitGameResp>(ExitGameRespID);
    EXPECT_EQ(end.exit_type, msg::ExitMatchType::EMT_FEW_END);
    EXPECT_EQ(end.result, Code(MATCH_LOSE));
    EXPECT_TRUE(end.awards.empty());
    EXPECT_EQ(end.qualifying->score, 20u);
    // She lost by staying away, and the result has to say so.
    EXPECT_EQ(end.qualifying->scream_info->not_passive, 0u) << "She hasn't played to the end.";
    EXPECT_EQ(servers.account().info.gold, gold);
}

TEST_F(AbandonedMatchTest, PlayerHasTwoMinutesToReturn) {
    Begin();
    CloseGame();
    Wait(110);
    ann.LogIn();
    const auto start = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
    const bool isHome = start.match_data->role_players.at(0).is_home_field == 1;
    // Report() takes the home side's points first, so her 9 go to the side that she has. The win
    // adds 10 to her 30 points.
    EXPECT_EQ(Report(ann, start, isHome ? 9 : 0, isHome ? 0 : 9).qualifying->score, 40u);
}

TEST_F(AbandonedMatchTest, TimeDuringWhichServersSleepDoesntCount) {
    Begin();
    // Were the two hours counted, her time to return would be over long before she logs in, and
    // the relay would refuse her.
    clock.Skip(std::chrono::hours(2));
    CloseGame();
    Wait(60);
    ann.LogIn();
    EXPECT_NO_THROW(relay = ann.EnterRelay(ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID)));
    EXPECT_EQ(score(), 30u);
}

// ---- The relay

class RelayTest : public RoomsTest {
protected:
    void Begin() {
        Load(ann);
        Load(bob);
        // Waiting for Ann's answer is enough to know that the match has begun. Bob's answer stays
        // unread.
        AwaitBegin(ann);
    }
    // Besides returning the turns from the given number on, this makes the relay send the later
    // ones as they come. LiveTurns() collects those.
    static msg::NextPlayFrameResp RequestTurns(BareLine& line, uint32_t turn) {
        return line.Ask<msg::NextPlayFrameResp>(NextPlayFrameID, msg::NextPlayFrame{turn}, NextPlayFrameRespID);
    }
    static std::vector<msg::FrameInfo> LiveTurns(BareLine& line) {
        std::vector<msg::FrameInfo> turns;
        while (line.Has(PlayFrameID)) turns.push_back(line.Await<msg::PlayFrame>(PlayFrameID).frames.at(0));
        return turns;
    }
    // Returns the two digests that a client receives, by the index of the player who has sent them.
    static std::map<uint32_t, uint32_t> AwaitDigests(BareLine& line) {
        // The two may arrive in either order, so they are compared as a map. A repeated digest
        // would take the place of the other player's and fail the comparison.
        std::map<uint32_t, uint32_t> digests;
        for (int i = 0; i < 2; ++i) {
            const auto heard = line.Await<msg::BroadcastFrameSync>(BroadcastFrameSyncID);
            digests[heard.index] = heard.frame_digest;
        }
        return digests;
    }
    // Ann's heartbeats go out each second so that her line stays in use while time passes.
    void Play(int seconds) {
        for (; seconds > 0; --seconds) {
            annsLine->Send(HeartbeatID, msg::Heartbeat{});
            Wait(1);
        }
    }

    // The announcements must be declared before the two lines, because members are initialized in
    // this order and each line needs its player's session.
    const std::vector<msg::NotifyGameStart> starts = Meet();
    const std::unique_ptr<BareLine> annsLine = ann.EnterRelay(starts[0]);
    std::unique_ptr<BareLine> bobsLine = bob.EnterRelay(starts[1]);
};

TEST_F(RelayTest, RelayAcceptsPlayersOnlyWithTheirOwnSessionId) {
    EXPECT_THROW(Player("eve").EnterRelay(starts[0]), Error);
    msg::NotifyGameStart forged = starts[1];
    // Bob is a player of this match, but uses Ann's session. Belonging to the match isn't enough.
    forged.session_id = starts[0].session_id;
    EXPECT_THROW(bob.EnterRelay(forged), Error);
    EXPECT_FALSE(bobsLine->hasEnded());
}

TEST_F(RelayTest, TurnRequestIsAnsweredOnceTurnsExistAndLiveTurnsFollow) {
    // No turn exists yet. The relay must hold the request until the match begins, and not answer
    // with an empty list.
    annsLine->Send(NextPlayFrameID, msg::NextPlayFrame{1});
    Wait(1);
    EXPECT_FALSE(annsLine->Has(NextPlayFrameRespID));
    Begin();
    EXPECT_EQ(annsLine->Await<msg::NextPlayFrameResp>(NextPlayFrameRespID).frames->frames.size(), 1u);
    Wait(1);
    // The relay makes 20 turns a second, so each lasts 0.05 s.
    EXPECT_EQ(LiveTurns(*annsLine).size(), 20u);
    EXPECT_FALSE(bobsLine->Has(PlayFrameID));

    // Bob's first live turn must follow directly on the last one in the answer. A gap would leave
    // his match different from Ann's.
    const uint32_t last = RequestTurns(*bobsLine, 1).frames->frames.back().frame_num;
    EXPECT_EQ(bobsLine->Await<msg::PlayFrame>(PlayFrameID).frames.at(0).frame_num, last + 1);
}

TEST_F(RelayTest, PressAndReleaseWithinOneTurnAreSentInSeparateTurns) {
    Begin();
    RequestTurns(*annsLine, 1);
    const TurnInput pressed{InputDirection::Right, Command::Shoot}, idle{InputDirection::None, Command::None};
    for (const TurnInput& input : {pressed, idle}) bobsLine->Send(ClientInputID, msg::ClientInput{input.Pack()});
    Wait(0.15);
    std::vector<std::vector<uint32_t>> inputs;
    for (const msg::FrameInfo& turn : LiveTurns(*annsLine)) inputs.push_back(turn.inputs);
    // 0.15 s are three turns. Both inputs came at once, but each gets a turn of its own, or the
    // short press would be lost. The third turn repeats the last input.
    EXPECT_EQ(inputs, (decltype(inputs){{0, pressed.Pack()}, {0, idle.Pack()}, {0, idle.Pack()}}));
}

TEST_F(RelayTest, TurnsShowDisconnectsAndReturningPlayerGetsMissedTurns) {
    Begin();
    RequestTurns(*annsLine, 1);
    bobsLine.reset();
    Play(80);
    // Sent while Bob is away, so the relay has to keep it for him.
    annsLine->Send(CheckFrameSyncID, msg::CheckFrameSync{20, 0xABC});
    bob.LogIn();
    bobsLine = bob.EnterRelay(bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID));
    const msg::NextPlayFrameResp first = RequestTurns(*bobsLine, 1);
    // 80 seconds are 1600 turns, too many for one answer. The code tells his client to ask for the
    // rest.
    EXPECT_EQ(first.result, Code(GAME_NEXT_CONTINUE));
    Play(1);
    EXPECT_EQ(RequestTurns(*bobsLine, first.frames->frames.back().frame_num + 1).result, 0u);
    Play(1);

    std::vector<std::pair<bool, TurnClientState>> news;  // whether Bob had caught up by then, and the new state
    for (const msg::FrameInfo& turn : LiveTurns(*annsLine)) {
        for (const uint32_t word : turn.client_states)
            news.emplace_back(turn.frame_num > 1620, TurnClientState::Unpack(word));
    }
    // Play(80) and Play(1) end at turn 1620, before Bob fetches the rest. His state changes to 1
    // when he is lost, and to 2 only after he has caught up, not already when he connects.
    EXPECT_EQ(news, (decltype(news){{false, {1, 1}}, {true, {1, 2}}}));

    bobsLine->Send(CheckFrameSyncID, msg::CheckFrameSync{20, 0xDEF});
    for (BareLine* line : {annsLine.get(), bobsLine.get()})
        EXPECT_EQ(AwaitDigests(*line), (std::map<uint32_t, uint32_t>{{0, 0xABC}, {1, 0xDEF}}));
}

// Bob's client is connected, but still creates the match. So it can't use the digest that Ann's sends now.
TEST_F(RelayTest, ClientGetsDigestsAgainFromBeforeItRequestedTurns) {
    Begin();
    RequestTurns(*annsLine, 1);
    for (uint32_t turn = 20; turn <= 60; turn += 20) {  // the first time, and after two restarts
        SCOPED_TRACE(turn);
        Play(1);
        annsLine->Send(CheckFrameSyncID, msg::CheckFrameSync{turn, 0xABC});
        // Takes Ann's digest from the queue, as a client would that can't use it yet. The relay
        // must send it again once Bob asks for turns.
        bobsLine->Await<msg::BroadcastFrameSync>(BroadcastFrameSyncID);
        // The second request must not bring the digest again. AwaitDigests() reads just two
        // messages, and two copies of Ann's would crowd out Bob's.
        for (int times = 0; times < 2; ++times) RequestTurns(*bobsLine, 1);
        bobsLine->Send(CheckFrameSyncID, msg::CheckFrameSync{turn, 0xDEF});
        EXPECT_EQ(AwaitDigests(*bobsLine), (std::map<uint32_t, uint32_t>{{0, 0xABC}, {1, 0xDEF}}));
        bob.LogIn();
        bobsLine = bob.EnterRelay(bob.platform->Await<msg::NotifyGameStart>(NotifyGameStartID));
    }
}

}  // namespace
}  // namespace hc
