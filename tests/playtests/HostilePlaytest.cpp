// Sends the client messages that are invalid, unexpected or out of order.
#include <gtest/gtest.h>

#include <random>

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/session/match/VirtualGameServer.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Bodies.h"
#include "schema/msg/Connection.h"
#include "schema/msg/MatchResults.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using standin::Code;
using standin::Line;

// A field that announces nine bytes, but has only two.
const std::string kCutBody = "\x22\x09xy";

msg::PlayFrame Turn(uint32_t number) {
    return {.frames = {{.frame_num = number, .inputs = {TurnInput{InputDirection::None, Command::None}.Pack()}}}};
}

// Returns the ids of all messages with a body, except those by which a server may rightly end the session or the match.
std::vector<msg::MsgID> AllIds() {
    std::vector<msg::MsgID> ids;
    for (int32_t number = 0; number < 0x10000; ++number) {
        const msg::MsgID id{number};
        if (BodyOf(id) && id != LogoutRespID && id != ExitGameRespID) ids.push_back(id);
    }
    return ids;
}

// Returns a well-formed body, so that it reaches the handler. Each of its first fields is missing, a small number, an
// extreme number, or an empty record.
std::string RandomBody(std::mt19937& random) {
    std::string body;
    for (int field = 1; field < 12; ++field) {
        const char tag = static_cast<char>(field << 3);
        const std::string choices[] = {
            "", {tag, 1}, {tag, 8}, tag + std::string("\xFF\xFF\xFF\xFF\x0F"), {static_cast<char>(tag | 2), 0}};
        body += choices[random() % std::size(choices)];
    }
    return body;
}

class hostile : public testing::Test {
protected:
    hostile() {
        LogIn(client);
        UseHeadlessPresenter();
        ShortenWayToHall(client);
    }

    TestServers& servers() { return client.servers(); }
    // Sends each message id with an empty body, a truncated one, and ten from RandomBody().
    void Fuzz(const std::function<void(msg::MsgID, std::string)>& send) {
        client.log().AllowError("");
        std::mt19937 random(playtestSettings().seed);
        for (const msg::MsgID id : AllIds()) {
            for (const std::string& body : {std::string(), kCutBody}) send(id, body);
            for (int i = 0; i < 10; ++i) send(id, RandomBody(random));
            client.Frame();
        }
    }
    void ExpectMessageAndHall(std::string_view key = "STR_PVP_DISCONNECT") {
        client.RunUntilShown("PopupMessage", 20);
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), Format(CommonFunction::GetConstString(key), ""));
        client.Tell();
        client.Tap("PopupMessage/Window/OK");
        client.RunUntilGone("PopupMessage");
        EXPECT_NE(client.Tell().find("back to the hall"), std::string::npos);
        EXPECT_FALSE(Client::Current()->mCurMatch());
        EXPECT_FALSE(NetworkManager::Current()->m_gameConn());
    }
    // Expects that the client can still play a match.
    void ExpectAMatchToRun() {
        const GameMatch& match = AskForCareerMatch(client);
        client.RunUntil([&] { return match.curTurnID > 20; }, 5, "turns");
    }

    TestClient client;
};

TEST_F(hostile, UnknownMessagesAreIgnoredAndTruncatedOnesLogged) {
    servers().PushBody(msg::MsgID{54321}, "anything");
    client.Run(0.2);
    client.log().Clear();
    client.log().ExpectError("");
    for (const msg::MsgID id : {UpdateGoodsID, EnterPlatRespID, NotifyGameStartID, ExitGameRespID, LogoutRespID}) {
        servers().PushBody(id, kCutBody);
        client.Run(0.2);
    }
    EXPECT_EQ(client.log().Count("Error: "), 5u);
    ExpectAMatchToRun();
}

TEST_F(hostile, SurvivesRandomPlatformMessagesInHall) {
    Fuzz([&](msg::MsgID id, std::string body) {
        if (id != EnterPlatRespID && id != GatewayHandshakeRespID) servers().PushBody(id, std::move(body));
    });
    client.Run(5);
    ExpectAMatchToRun();
}

TEST_F(hostile, SurvivesRandomPlatformMessagesInMatch) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    Fuzz([&](msg::MsgID id, std::string body) { servers().PushBody(id, std::move(body)); });
    client.Run(5);
}

TEST_F(hostile, SurvivesRandomRelayMessages) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // Messages that the relay sends when the client's next digest arrives. If any are left at the end of the test, no
    // digest has arrived, so the client had left the relay.
    std::vector<std::pair<msg::MsgID, std::string>> mail;
    Fuzz([&](msg::MsgID id, std::string body) {
        if (id != GatewayHandshakeRespID && id != EnterGameSrvRespID) mail.emplace_back(id, std::move(body));
    });
    servers().Replace(CheckFrameSyncID, [&](Line& line, const Pack&) {
        for (auto& [id, body] : std::exchange(mail, {})) line.SendBody(id, body);
    });
    client.Run(30);
    EXPECT_TRUE(mail.empty());
    EXPECT_GT(client.log().Count("HandleNextPlayFrameResp, result"), 1u);
    EXPECT_FALSE(VirtualGameServer::Instance());
}

TEST_F(hostile, MessagesOutOfOrderStartNothing) {
    servers().Push(GameBeginRespID, msg::GameBeginResp{});
    servers().Push(InstructionBroadcastID, msg::InstructionBroadcast{.id = 1, .char_id = 99});
    servers().Push(NotifyOutSyncID, msg::NotifyOutSync{.frameNum = 7});
    servers().Push(GatewayHandshakeRespID, msg::GatewayHandshakeResp{});
    // When the client asks to enter the match (EnterGameSrv), the relay first sends turns. Then it sends messages that
    // only a client may send, and the response to a request that the client hasn't made yet (GameBegin). Finally it
    // sends its response to EnterGameSrv, twice.
    servers().Replace(EnterGameSrvID, [](Line& line, const Pack&) {
        line.Send(PlayFrameID, Turn(5));
        line.Send(NextPlayFrameRespID, msg::NextPlayFrameResp{Code(msg::ErrorID::GAME_NEXT_CONTINUE), Turn(6)});
        line.Send(BroadcastFrameSyncID, msg::BroadcastFrameSync{.index = 0, .frame_no = 20, .frame_digest = 1});
        for (const msg::MsgID id : {EnterGameSrvID, GameBeginReqID, InstructionReqID, ClientInputID, MissFrameReqID,
                                    GameBeginRespID, EnterGameSrvRespID, EnterGameSrvRespID}) {
            line.SendBytes(line.PacketBytes(id, ""));
        }
    });
    const GameMatch& match = AskForRankedMatch(client);
    client.Run(2);
    EXPECT_EQ(client.log().Count("CreateNewMatch"), 1u);
    EXPECT_EQ(match.curTurnID, 0);
    EXPECT_FALSE(MatchReplayer::Instance().Replaying());
}

TEST_F(hostile, UnplayableMatchDataEndsInAMessageAndTheHall) {
    using Data = msg::MatchDetailData;
    const std::pair<const char*, void (*)(Data&)> faults[] = {
        {"turns of no length", [](Data& data) { data.update_interval = 0; }},
        {"no such court", [](Data& data) { data.scene_id = 999; }},
        {"no such kind of match", [](Data& data) { data.match_type = msg::MatchType::MT_MAX; }},
        {"no such mode", [](Data& data) { data.game_mode_id = 99999; }},
        {"nobody plays", [](Data& data) { data.role_players.clear(), data.npc_players.clear(); }},
        {"too many", [](Data& data) { data.npc_players.resize(4, data.npc_players[0]); }},
        {"no such role", [](Data& data) { data.role_players[0].roles[0].id = 4242; }},
        {"a seed that draws one number", [](Data& data) { data.random_seed = 0x7FFFFFFF; }},
    };
    client.log().ExpectError("");
    for (const auto& [what, spoil] : faults) {
        SCOPED_TRACE(what);
        auto data = Client::Current()->offline().CreateLocalMatchData(
            msg::MatchType::MT_NORMAL, msg::LeagueType::LT_PRACTISE, {MainPlayer::Instance().CaptainID()});
        spoil(*data);
        servers().Push(NotifyGameStartID, msg::NotifyGameStart{.match_data = data});
        ExpectMessageAndHall("MATCH_NOT_PLAYABLE");
    }
    servers().Push(NotifyGameStartID, msg::NotifyGameStart{});
    ExpectMessageAndHall("MATCH_NOT_PLAYABLE");
    auto unreachable = Client::Current()->offline().CreateLocalMatchData(
        msg::MatchType::MT_NORMAL, msg::LeagueType::LT_PRACTISE, {MainPlayer::Instance().CaptainID()});
    unreachable->isPvP = 1;
    servers().Push(NotifyGameStartID, msg::NotifyGameStart{.match_data = unreachable});
    ExpectMessageAndHall("MATCH_OUT_OF_REACH");
    ExpectAMatchToRun();
}

TEST_F(hostile, ARelayThatRefusesEndsInAMessageAndTheHall) {
    servers().Refuse<msg::GatewayHandshakeResp>(GatewayHandshakeReqID, GatewayHandshakeRespID,
                                                msg::ErrorID::LOGIN_SERVER_ERROR, 2);
    SearchRankedMatch(client);
    ExpectMessageAndHall("MATCH_OUT_OF_REACH");

    servers().Refuse<msg::EnterGameSrvResp>(EnterGameSrvID, EnterGameSrvRespID, msg::ErrorID::LOGIN_GAME_OVER);
    SearchRankedMatch(client);
    ExpectMessageAndHall();
}

// After a refused handshake, the platform doesn't answer the entry. The client mustn't wait long for that.
TEST_F(hostile, APlatformThatRefusesTheHandshakeIsSoonAskedAgain) {
    servers().Refuse<msg::GatewayHandshakeResp>(GatewayHandshakeReqID, GatewayHandshakeRespID,
                                                msg::ErrorID::LOGIN_SERVER_ERROR, 2);
    servers().network().Cut(standin::kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.RunUntilGone("NetLoading", 9);
}

TEST_F(hostile, CatchingUpGoesOnWhenTurnsComeOneOrTwoAtATime) {
    constexpr uint32_t kLast = 30;
    const auto trickle = [](Line& line, const Pack& request) {
        const uint32_t first = request.Deserialize<msg::NextPlayFrame>().next_frame_num;
        msg::PlayFrame turns = Turn(first);
        if (first % 3 == 2) turns.frames.push_back(Turn(first + 1).frames[0]);
        const bool isAll = turns.frames.back().frame_num == kLast;
        line.Send(NextPlayFrameRespID,
                  msg::NextPlayFrameResp{isAll ? 0 : Code(msg::ErrorID::GAME_NEXT_CONTINUE), turns});
    };
    servers().Replace(NextPlayFrameID, trickle, 100);
    const GameMatch& match = AskForRankedMatch(client);
    client.Run(5);
    EXPECT_EQ(match.curTurnID, static_cast<int32_t>(kLast));
    EXPECT_FALSE(MatchReplayer::Instance().Replaying());
    EXPECT_EQ(servers().Heard(NextPlayFrameID).size(), 20u);
}

TEST_F(hostile, MatchEndBeforeBeginEndsInMessageAndHall) {
    servers().Replace(GameBeginReqID, [](Line& line, const Pack&) {
        line.Send(ExitGameRespID, msg::ExitGameResp{.exit_type = msg::ExitMatchType::EMT_END});
    });
    AskForRankedMatch(client);
    ExpectMessageAndHall();
}

}  // namespace
}  // namespace hc
