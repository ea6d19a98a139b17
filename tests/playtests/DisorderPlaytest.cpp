// Tests the client against servers that answer in another order than the stand-ins usually do. Each order that once
// caused a fault has its own case here. `--faults SEED` runs any playtest over such servers.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/practice/guide/GuideSystem.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Matching.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Rooms.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

// Delays these messages, by default so long that they arrive after everything else that the platform sends.
TestSetup Late(std::initializer_list<msg::MsgID> messages, bool isNewcomer = false,
               std::chrono::milliseconds delay = 2s) {
    TestSetup setup;
    setup.servers.skipsIntroduction = !isNewcomer;
    for (const msg::MsgID id : messages) setup.servers.faults.late[id] = delay;
    return setup;
}

TEST(disorder, SlowPlatformResponsesDontTimeOutLogin) {
    TestSetup setup;
    for (const msg::MsgID id : {GatewayHandshakeRespID, EnterPlatRespID}) setup.servers.faults.late[id] = 4s;
    TestClient client(setup);
    LogIn(client);
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 1u);
    EXPECT_EQ(client.Tell().find(CommonFunction::GetConstString("WT_RSP_TIMEOUT")), std::string::npos);
}

TEST(disorder, NewPlayersSquadMayArriveAfterEnteringHall) {
    TestClient client(Late({UpdateFightRoleID, InviteRoleRespID}, true));
    SkipToWelcome(client);
    client.Type("Form/Name", "Gulls");
    client.Tap("Form/Start");
    client.RunUntilShown(In("UIHall"));
    OpenFromHall(client, "Squad", "UISquad");
    client.RunUntilShown(In("UISquad", "Content/Places/3AI/Name"), 5);
    StartOfflineMatch(client, {.roles = {}});
}

TEST(disorder, SquadUpdateMayArriveAfterResponse) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Squad", "UISquad");
    msg::UpdateFightRole news;
    client.servers().Replace(ChangeFightRoleID, [&](standin::Line& line, const Pack& request) {
        news.info = request.Deserialize<msg::ChangeFightRole>().info;
        line.Send(ChangeFightRoleRespID, msg::ChangeFightRoleResp());
    });
    const std::string second = client.TextOf("Places/2AI/Name");
    const uint32_t captain = MainPlayer::Instance().CaptainID();
    client.Drag(client.PlaceOf(client.RunUntilShown("Places/2AI")),
                client.PlaceOf(client.RunUntilShown("Places/1Player")));
    client.Run(2);
    EXPECT_EQ(client.TextOf("Places/1Player/Name"), second) << "He stays where he was dropped.";
    client.servers().Push(UpdateFightRoleID, news);
    client.RunUntilDelivered();
    EXPECT_EQ(client.TextOf("Places/1Player/Name"), second);
    EXPECT_NE(MainPlayer::Instance().CaptainID(), captain);
    EXPECT_EQ(MainPlayer::Instance().CaptainID(), MainPlayer::Instance().SquadInfo.front().role_id);
}

constexpr uint32_t kStripes = 5022, kCap = 5011;

TEST(disorder, ClothesMayArriveBeforeOrAfterPurchaseResponse) {
    for (const msg::MsgID late : {UpdateGoodsID, BuyStoreGoodsRespID}) {
        TestClient client(Late({late}));
        EnterHall(client);
        OpenFromHall(client, "Fashion", "UIFashion");
        client.Tap(Format("Offer{0}", kStripes));
        client.Tap(In("UIFashion", "Act"));
        client.Tap(In("FashionBuy_selectTime", "buyBtn"));
        client.RunUntilShown(Format("Offer{0}/Worn", kStripes), 5);
        standin::Account account = client.servers().account();
        const msg::RoleInfo* const role = account.FindRole(MainPlayer::Instance().CaptainID());
        EXPECT_EQ(role->fashion_slot_info.at(0).goods_id, kStripes);
    }
}

// The player buys two pieces of clothing, and the client asks to put on both. The platform first accepts the second,
// then refuses the first. Only the second may be worn.
TEST(disorder, WearResponseAppliesOnlyToClothingItNames) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Fashion", "UIFashion");
    std::vector<msg::FashionOperation> asked;
    client.servers().Replace(
        FashionOperationID,
        [&](standin::Line& line, const Pack& request) {
            asked.push_back(request.Deserialize<msg::FashionOperation>());
            if (asked.size() < 2) return;
            for (const uint32_t first : {1u, 0u}) {
                msg::FashionOperationRespInfo result{.uuid = asked[first].info.at(0).uuid};
                if (first == 0) result.result = standin::Code(msg::ErrorID::GENDER_NOT_MATCH);
                line.Send(FashionOperationRespID, msg::FashionOperationResp{.resp_info = {result}});
            }
        },
        2);
    for (const uint32_t piece : {kStripes, kCap}) client.Tap(Format("Offer{0}", piece));
    client.Tap(In("UIFashion", "More"));
    client.Tap(In("FashionBasket", "Window/Foot/Buy"));
    client.RunUntilShown("PopupMessage");
    client.Tap("PopupMessage/Window/OK");
    const auto isWorn = [&](size_t place) {
        return client.IsShown(Format("Offer{0}/Worn", asked.at(place).info.at(0).uuid));
    };
    EXPECT_FALSE(isWorn(0));
    EXPECT_TRUE(isWorn(1));
}

// The player is defeated in his first match. The client shows the result, and requests a guide. The player taps
// "Continue" before the response has arrived. The guide must begin all the same.
TEST(disorder, GuideStartsEvenIfResultIsClosedBeforeResponse) {
    TestClient client(Late({BeginGuideRespID}));
    EnterHall(client);
    client.servers().Change([](standin::Account& account) { account.info.guide_info->info.pop_back(); });
    client.Restart();
    EnterHall(client);
    GlobalConst::Instance().IS_GUIDE = true;
    RunScript(R"(CurSectionID = 101
        TopPanelManager:Open("UIMatchResult"):Show{result = 307, league_type = LeagueType.LT_CAREER, awards = {}})");
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("UICareer"));
    client.RunUntil([] { return GuideSystem::Instance().curStep(); }, 5, "the guide");
}

TEST(disorder, MatchSearchResponseMayArriveAfterMatchIsFound) {
    TestClient client(Late({StartMatchRespID}));
    EnterHall(client);
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilShown(In("UISelectRole"), 1);
    client.Run(3);
    EXPECT_EQ(GameSystemSateManager::Instance().GameState(), GameSystemSate::GAME_STATE_SELECT_ROLE);
}

TEST(disorder, OthersMayJoinRoomBeforeJoinRoomResponseArrives) {
    TestClient client(Late({JoinRoomRespID}));
    EnterHall(client);
    const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
    BarePlayer ann("ann", [&] { client.Frame(); }), carl("carl", [&] { client.Frame(); });
    ann.LogIn();
    carl.LogIn();
    const msg::CreateRoomReq wish{.match_type = msg::MatchType::MT_NORMAL, .league_type = msg::LeagueType::LT_ROOM};
    const auto room = *ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, wish, CreateRoomRespID).room_info;
    ann.platform->Send(RoomActionReqID,
                       msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntil([&] { return !client.servers().Heard(JoinRoomReqID).empty(); }, 1, "his wish");
    carl.platform->Send(JoinRoomReqID,
                        msg::JoinRoomReq{.room_id = *room.id, .invite_source = msg::RoomInviteSource::RIS_WORLD});
    client.RunUntilShown(In("UIRoom"), 5);
    client.RunUntil([&] { return client.TextOf("Home/Seat2/Name") == carl.entry.info->name; }, 5, "his seat");
}

TEST(disorder, MatchMayStartBeforeJoinRoomResponseArrives) {
    TestClient client(Late({JoinRoomRespID}));
    EnterHall(client);
    const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
    BarePlayer ann("ann", [&] { client.Frame(); });
    ann.LogIn();
    const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_BULLFIGHT, .league_type = msg::LeagueType::LT_ROOM};
    ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
    ann.platform->Send(RoomActionReqID,
                       msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntil([&] { return !client.servers().Heard(JoinRoomReqID).empty(); }, 1, "his wish");
    // While the player joins a room, the hall takes no taps. Otherwise he could open another screen, and the late
    // answer would take him away from it.
    EXPECT_FALSE(client.IsInReach(client.RunUntilShown(In("UIHall", "Ways/Room"))));
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UISelectRole"), 1);
    client.Run(2.5);
    client.Tap(In("UISelectRole", "Ready"));
    client.RunUntilShown(In("UISelectRole", "Waiting"), 1);
}

// Returns whether a tip is shown that begins with this text.
bool ReadsTip(TestClient& client, const char* key) {
    const std::string text = CommonFunction::GetConstString(key);
    return client.Tell().find(text.substr(0, text.find('{'))) != std::string::npos;
}

// Sends an order that is lost together with the connection, and expects the tip that says so.
void LoseOrder(TestClient& client, msg::MsgID request, std::string_view button) {
    client.servers().Replace(
        request, [&](standin::Line&, const Pack&) { client.servers().network().Cut(standin::kPlatformPort); });
    client.Tap(button);
    client.RunUntilShown("TipWithTween(Clone)/Info", 5);
    const std::string tip = client.TextOf("TipWithTween(Clone)/Info");
    EXPECT_NE(tip.find(CommonFunction::GetConstString("ORDER_UNHEARD")), tip.npos) << tip;
}

// The player draws from the lottery twice, and the second order is lost. Only then does the client learn of the first
// draw's payment. This must not count as the payment for the second draw.
TEST(disorder, LateUpdateOfEarlierDrawDoesntConfirmLostDraw) {
    TestSetup setup;
    setup.servers.faults.late[UpdatePlayerDataID] = 8s;
    TestClient client(setup);
    EnterHall(client);
    OpenFromHall(client, "Lottery", "UILottery");
    client.servers().Change([](standin::Account& account) { ++account.info.hp; });
    client.Run(7.5);
    client.Tap("Draw1/Go");
    client.Run(0.5);
    client.Tap(In("GoodsLotteryPopup", "Won/OK"));
    LoseOrder(client, BuyLotteryReqID, "Draw1/Go");
}

// The platform is so slow that the client reconnects, and finds no trace of its request. Only then does the platform
// carry the request out. Its response never arrives.
TEST(disorder, SlowPlatformGivesOneAwardForOneAdvert) {
    TestClient client(Late({GetAdAwardRespID}, false, 24h));
    EnterHall(client);
    const uint32_t gold = MainPlayer::Instance().Gold();
    client.servers().PostponeUntilReconnection(GetAdAwardReqID);
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Advert"));
    client.RunUntil([&] { return ReadsTip(client, "AWARD_UNHEARD"); }, 10, "the message");
    client.Picture("reward_late");
    client.Tap(In("UIFashion", "Advert"));
    client.RunUntil([&] { return ReadsTip(client, "FASHION_ADVERT_PAID"); }, 5, "the award");
    client.Run(40);
    EXPECT_EQ(MainPlayer::Instance().Gold(), gold + 300);
    EXPECT_EQ(client.servers().Heard(GetAdAwardReqID).size(), 1u);
    EXPECT_EQ(MainPlayer::Instance().GetAdWatchTime(1, 1), 1u);
}

// The request for the award is lost. When the client is about to repeat it, the connection is lost again.
TEST(disorder, LostAwardSurvivesSecondOutage) {
    using Reach = MemoryNetwork::Reach;
    TestClient client;
    MemoryNetwork& network = client.servers().network();
    EnterHall(client);
    OpenFromHall(client, "Fashion", "UIFashion");
    client.servers().Replace(GetAdAwardReqID,
                             [&](standin::Line&, const Pack&) { network.Cut(standin::kPlatformPort); });
    client.Tap(In("UIFashion", "Advert"));
    client.RunUntil([&] { return ReadsTip(client, "AWARD_UNHEARD"); }, 10, "the message");
    client.Run(10);
    network.set_reach(standin::kPlatformPort, Reach::refusing);
    network.Cut(standin::kPlatformPort);
    client.Run(10);
    network.set_reach(standin::kPlatformPort, Reach::open);
    client.RunUntil([&] { return ReadsTip(client, "FASHION_ADVERT_PAID"); }, 10, "the award");
}

TEST(disorder, SlowPlatformDrawsOnceAndPlayerSeesPrize) {
    TestClient client(Late({BuyLotteryRespID}, false, 24h));
    client.log().AllowError("Unhandled pack");
    EnterHall(client);
    OpenFromHall(client, "Lottery", "UILottery");
    for (uint32_t draws = 1; draws <= 2; ++draws) {
        client.servers().PostponeUntilReconnection(BuyLotteryReqID);
        client.Tap("Draw1/Go");
        client.RunUntil([&] { return ReadsTip(client, "ORDER_UNHEARD"); }, 10, "the message");
        client.Picture(Format("draw_late_{0}", draws));
        client.RunUntilShown(In("GoodsLotteryPopup", "Won/Prize"));
        client.Tap(In("GoodsLotteryPopup", "Won/OK"));
        client.Run(20);
        EXPECT_EQ(client.servers().account().extra().lottery->total_times1, draws);
    }
}

// The response to a lottery draw is lost, and the platform's count of draws can't tell whether the draw was carried
// out. In the first case the platform doesn't count draws. In the second it resets the count each day, so the count
// falls from 4 to 1. So the client must compare the player's money and goods.
TEST(disorder, LostDrawResponseIsInferredFromMoneyAndGoods) {
    for (const auto& [before, after] : {std::pair{0u, 0u}, {4u, 1u}}) {
        TestClient client;
        EnterHall(client);
        MainPlayer::Instance().LotteryInfo->total_times1 = before;
        OpenFromHall(client, "Lottery", "UILottery");
        client.servers().meddler = [&](standin::Line&, const Pack& request) {
            if (request.MessageID == BuyLotteryReqID) client.servers().network().Cut(standin::kPlatformPort);
            return false;
        };
        client.Tap("Draw1/Go");
        client.RunUntil([&] { return !client.servers().Heard(BuyLotteryReqID).empty(); }, 1, "his order");
        client.servers().Change(
            [count = after](standin::Account& account) { account.extra().lottery.emplace().total_times1 = count; });
        client.RunUntilShown(In("GoodsLotteryPopup", "Won/Prize"), 5);
    }
}

// The platform refuses a draw and carries out the next one, whose response is lost. The account hasn't counted the first,
// so the client notices the second. Otherwise the player would pay again.
TEST(disorder, ARefusedDrawDoesntHideTheNext) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Lottery", "UILottery");
    client.servers().Refuse<msg::BuyLotteryResp>(BuyLotteryReqID, BuyLotteryRespID, msg::ErrorID::FUNCTION_CLOSED);
    client.Tap("Draw1/Go");
    client.RunUntilShown("PopupMessage", 2);
    client.Tap("PopupMessage/Window/OK");
    client.Run(1);
    client.servers().meddler = [&](standin::Line&, const Pack& request) {
        if (request.MessageID == BuyLotteryReqID) client.servers().network().Cut(standin::kPlatformPort);
        return false;
    };
    client.Tap("Draw1/Go");
    client.RunUntilShown(In("GoodsLotteryPopup", "Won/Prize"), 5);
    EXPECT_EQ(client.servers().account().extra().lottery->total_times1, 1u);
}

// The player orders two pieces, and the order is lost. Only then does the client learn that he has one of them, as a
// friend's gift. This must not count as the order.
TEST(disorder, GiftDoesntConfirmLostClothingOrder) {
    TestClient client(Late({UpdateGoodsID}));
    EnterHall(client);
    OpenFromHall(client, "Fashion", "UIFashion");
    for (const uint32_t piece : {kStripes, kCap}) client.Tap(Format("Offer{0}", piece));
    client.Tap(In("UIFashion", "More"));
    client.servers().Change([](standin::Account& account) { account.GiveClothing(kStripes, 7 * 24 * 3600); });
    LoseOrder(client, BuyStoreGoodsID, "Window/Foot/Buy");
}

// The player trains a role several times, and the last order is lost. Only then does the client learn of some payments
// for earlier levels. These must not count for the last order.
TEST(disorder, EarlierLevelUpsDontConfirmLostLevelUp) {
    TestClient client(Late({UpdatePlayerDataID, UpdateGoodsID}));
    EnterHall(client);
    client.servers().Change([](standin::Account& account) {
        account.Give(2, 9000);
        account.Give(4011, 100);
    });
    client.Run(3);
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    for (int level = 1; level < 4; ++level) {
        client.Tap("Card/Level/Raise");
        client.Run(0.7);
    }
    LoseOrder(client, EnhanceLevelReqID, "Card/Level/Raise");
}

TEST(disorder, TrialRoleMayDisappearWhileLevelUpIsPending) {
    constexpr uint32_t kOnTrial = 3, kLent = 1012;
    TestClient client;
    EnterHall(client);
    client.servers().Change([](standin::Account& account) { account.Give(2, 9000); });
    client.Run(1);
    MainPlayer::Instance().AddInviteRoleInList({.id = kLent, .level = 1, .identity = kOnTrial});
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap(Format("Bench/Role{0}", kLent));
    LoseOrder(client, EnhanceLevelReqID, "Card/Level/Raise");
    client.RunUntilGone(In("RoleDetail"), 1);
}

TEST(disorder, RoomDetailsMayArriveAfterCreateRoomResponse) {
    TestClient client;
    EnterHall(client);
    constexpr auto kType = msg::MatchType::MT_NORMAL;
    constexpr auto kLeague = msg::LeagueType::LT_ROOM;
    client.servers().Replace(CreateRoomReqID, [](standin::Line& line, const Pack&) {
        line.Send(CreateRoomRespID, msg::CreateRoomResp{.match_type = kType, .league_type = kLeague});
    });
    OpenFromHall(client, "Room", "UIRoom");
    // A late notification about the player's previous room must not be taken for the description of the new one.
    client.servers().Push(NotifyRoomInfoID, msg::NotifyRoomInfo{kType, kLeague, msg::RoomInfo{.id = "4"}});
    const msg::RoomMemberInfo ann{.user_info = msg::UserInfo{.acc_id = "77", .name = "Ann"}};
    client.servers().Push(NotifyRoomInfoID,
                          msg::NotifyRoomInfo{kType, kLeague, msg::RoomInfo{.id = "5", .home_info = {ann}}});
    client.RunUntil([&] { return client.TextOf("Home/Seat1/Name") == "Ann"; }, 1, "her seat");
    EXPECT_TRUE(client.IsInReach(client.RunUntilShown(In("UIRoom", "Back"))));
}

}  // namespace
}  // namespace hc
