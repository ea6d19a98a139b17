// The base of tests of the stand-in servers, with BarePlayers instead of clients. The network is simulated, and the
// clock moves while a player waits.
#pragma once

#include <gtest/gtest.h>

#include <list>

#include "schema/msg/Connection.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/TestServers.h"

namespace hc {

using enum msg::MsgID;
using enum msg::ErrorID;
using standin::Code;

class StandInTest : public testing::Test {
protected:
    static constexpr uint32_t kGold = 2;

    static standin::Options StreamRelayOptions() {
        standin::Options options = TestServers::UsualOptions();
        // Just this option departs from the usual ones.
        options.relaysByDatagrams = false;
        return options;
    }

    // Adds a player who hasn't logged in yet. Player() adds one and logs him in.
    BarePlayer& Person(const std::string& name) { return people.emplace_back(name, passTime); }
    BarePlayer& Player(const std::string& name) {
        BarePlayer& player = Person(name);
        player.LogIn();
        return player;
    }
    // Moves the clock. Everybody sends heartbeats meanwhile, and so stays connected.
    void Wait(double seconds) {
        // Steps last at most a second, so heartbeats never lie further apart than that. Wait(2.5)
        // sends three rounds and advances by 1, 1 and 0.5. Zero or a negative time does nothing.
        for (; seconds > 0; seconds -= 1) {
            for (BarePlayer& person : people) {
                // Somebody without a platform connection is passed over, for instance a Person who
                // hasn't logged in.
                if (person.platform) person.platform->Send(HeartbeatID, msg::Heartbeat{});
            }
            clock.Advance(std::min(seconds, 1.0));
        }
    }

    static msg::CreateRoomResp CreateRoom(BarePlayer& master, msg::LeagueType league = msg::LeagueType::LT_ROOM,
                                          msg::MatchType type = msg::MatchType::MT_NORMAL) {
        const msg::CreateRoomReq request{.match_type = type, .league_type = league};
        return master.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, request, CreateRoomRespID);
    }
    static uint32_t Join(BarePlayer& guest, const msg::CreateRoomResp& room) {
        // The room must have been created successfully: both room_info and its id are dereferenced
        // unchecked. The result is returned rather than asserted, so that a test can also expect a
        // refusal.
        const msg::JoinRoomReq request{.room_id = *room.room_info->id,
                                       .invite_source = msg::RoomInviteSource::RIS_WORLD};
        return guest.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, request, JoinRoomRespID).result;
    }
    static void Exit(BarePlayer& player) {
        player.platform->Ask<msg::ExitRoomResp>(ExitRoomReqID, msg::ExitRoomReq{}, ExitRoomRespID);
    }
    static msg::RoomActionResp Act(BarePlayer& player, const msg::RoomActionReq& request) {
        return player.platform->Ask<msg::RoomActionResp>(RoomActionReqID, request, RoomActionRespID);
    }
    static uint32_t Invite(BarePlayer& host, BarePlayer& guest) {
        host.platform->Forget();  // older news may have the id of the response
        // The message carries the account id as decimal text, not as a number.
        const msg::UserInfo user{.acc_id = std::to_string(guest.id())};
        return Act(host, {.type = msg::RoomActionType::RAT_INVITE, .user_info = user}).result;
    }
    static uint32_t ChangeRoom(BarePlayer& master, msg::LeagueType league,
                               msg::MatchType type = msg::MatchType::MT_NORMAL) {
        return Act(master, {.type = msg::RoomActionType::RAT_CHANGE_ROOM, .match_type = type, .league_type = league})
            .result;
    }
    static msg::RoomInfo RoomOf(BarePlayer& player) {
        // A reply without a room becomes a default RoomInfo, so callers can compare its fields
        // without a check.
        return player.platform->Ask<msg::NotifyRoomInfo>(GetRoomInfoID, msg::GetRoomInfo{}, NotifyRoomInfoID)
            .room_info.value_or(msg::RoomInfo{});
    }
    static uint32_t Start(BarePlayer& master) {
        return master.platform->Ask<msg::StartMatchResp>(StartMatchReqID, msg::StartMatchReq{}, StartMatchRespID)
            .result;
    }
    // Each player takes the first role that he is offered. Returns the announcement of the match that each of them
    // receives.
    static std::vector<msg::NotifyGameStart> ChooseRoles(const std::vector<BarePlayer*>& players) {
        // All choices go out before anybody waits for the start. Waiting inside this loop would
        // block on the first player while the others hadn't chosen yet. An offer without roles
        // makes at(0) throw.
        for (BarePlayer* player : players) {
            const auto offer = player->platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
            player->platform->Send(SelectFightRoleID,
                                   msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
        }
        std::vector<msg::NotifyGameStart> starts;
        for (BarePlayer* player : players)
            starts.push_back(player->platform->Await<msg::NotifyGameStart>(NotifyGameStartID));
        return starts;
    }
    static msg::ExitGameResp Report(BarePlayer& player, const msg::NotifyGameStart& start, uint32_t home, uint32_t away,
                                    msg::ExitGameReq report = {}) {
        // The ids and the score overwrite whatever the caller put into the report; its other
        // fields are sent as given. The announcement must contain match_data.
        report.session_id = start.session_id;
        report.room_id = start.match_data->room_id;
        // Team data is created only when absent, so a caller's other team figures survive and just
        // the two scores are replaced.
        if (!report.team_data) report.team_data.emplace();
        report.team_data->home_score = home;
        report.team_data->away_score = away;
        return player.platform->Ask<msg::ExitGameResp>(ExitGameReqID, report, ExitGameRespID);
    }

    // The order of these members matters. The players are destroyed first, while the servers and
    // the clock still exist, and the clock outlives passTime, which reaches it through this.
    ManualClock clock;
    TestServers servers{StreamRelayOptions()};
    // Each call is worth 5 ms, so 200 calls make a second of simulated time.
    const BareLine::PassTime passTime = [this] { clock.Advance(0.005); };
    // A list, because the helpers hand out references to its elements. They stay valid when more
    // players are added, which a growing vector wouldn't grant.
    std::list<BarePlayer> people;
};

}  // namespace hc
