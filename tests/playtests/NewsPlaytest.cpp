// Tests what the platform's notifications change in the account and on the screen of a player who is logged in.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "client/account/Goods.h"
#include "client/account/IPublisher.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/Texts.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Account.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Mail.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/MatchTurns.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Rooms.h"
#include "schema/msg/Stores.h"
#include "schema/msg/Tasks.h"
#include "stage/objects/SceneObject.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using CommonFunction::GetConstString;
using msg::ErrorID;
using standin::Code;
using Numbers = std::vector<uint32_t>;

// Replaces the publisher's services. Records the reports about goods, values and statistics in one text.
struct Books : IPublisher {
    using Text = const std::string&;
    // Type "1" becomes a plus and other types a minus, and the third text is dropped. With count
    // 30, id 2 and the reason "Add Gold", the entry reads "+30 of 2 (Add Gold); ".
    void SendGoodsLog(Text type, Text id, Text, uint32_t count, Text why) override {
        text += Format("{0}{1} of {2} ({3}); ", type == "1" ? "+" : "-", count, id, why);
    }
    void SendPlayerLog(Text key, Text value, Text change) override {
        text += Format("{0}={1} by {2}; ", key, value, change);
    }
    // The kind of statistic is left out, so the tests see just the amount.
    void SetStatistics(PublisherStatistic, Text amount) override { text += Format("earned {0}; ", amount); }

    // The interface requires these methods, but the tests here don't look at them. InitPrivilege
    // leaves both numbers that it gets by reference as they were.
    void InitPrivilege(const Numbers&, uint32_t&, uint32_t&) override {}
    void Pay(uint32_t) override {}
    void getItemsInfo() override {}
    void consumeItems() override {}
    void ConfirmBuy(uint32_t, uint32_t, uint32_t) override {}
    void SendGiftExchangeCode(Text, Text, Text) override {}
    void OpenPlayerPlat() override {}
    bool EnterServiceQuestion() override { return false; }
    void AddCreateNewRoleLog(bool) override {}

    // The three methods above append to this one text, so a comparison checks the order of the
    // reports as well as their content.
    std::string text;
};

// Each test starts in the hall's account of a logged-in player, with the books as publisher. The
// usual course is to push a message as the server would, and then to look at MainPlayer, at the
// screen or at the requests that the server has heard.
class news : public testing::Test {
protected:
    news() {
        LogIn(client);
        // The books take over after the login, so that the reports of the login itself don't stand
        // in front of those that a test compares.
        me().publisher = &books;
        UseHeadlessPresenter();
        ShortenWayToHall(client);
    }

    static MainPlayer& me() { return MainPlayer::Instance(); }
    // Sends a message from the server and runs the client until it has arrived, so that a test can
    // check the effect on the next line. Tests that need several messages together, or one in the
    // middle of loading, push through `client.servers()` instead and do the waiting themselves.
    template <class T>
    void Push(msg::MsgID id, const T& message) {
        client.servers().Push(id, message);
        client.RunUntilDelivered();
    }
    // Replaces these script functions by ones that write their calls into one text.
    static void SpyOn(std::string_view table, std::initializer_list<std::string_view> functions) {
        // The functions lose their own effect. A call MessageHandler('Mail') adds
        // "MessageHandler(Mail) " to the global `heard`, which is emptied here first. The
        // arguments must be strings or numbers, since table.concat raises an error for others.
        // Doubled braces are how Format writes a single one.
        for (const std::string_view name : functions) {
            LuaScriptMgr::Instance()->DoString(
                Format("heard = ''; {0} = {0} or {{}}; {0}.{1} = function(...) "
                       "heard = heard .. '{1}(' .. table.concat({{...}}, ',') .. ') ' end",
                       table, name));
        }
    }
    // Reading doesn't empty the text, so it holds the calls since the last SpyOn, in their order.
    static std::string Heard() { return ScriptTable("_G")["heard"].ToString(); }
    // Decodes the newest request of this kind. It first waits for what is still on its way, so a
    // test may call it directly after a tap. If there was no such request, `size() - 1` wraps
    // round to a huge index, which at() rejects.
    template <class T>
    T LastRequest(msg::MsgID id) {
        client.RunUntilDelivered();
        const auto& bodies = client.servers().Heard(id);
        return Decode<T>(bodies.at(bodies.size() - 1));
    }

    // Declared before the client, and therefore destroyed after it. The account holds a pointer to
    // the books, so they must still exist while the client shuts down.
    Books books;
    TestClient client;
};

// ---- the account

TEST_F(news, AccountValueChangesAreReportedToPublisher) {
    using enum msg::DataInfo::DataType;
    // Puts the values into one update and returns what this update alone added to the books. The
    // exchange empties them for the next call.
    const auto tell = [&](std::vector<std::pair<msg::DataInfo::DataType, int32_t>> values) {
        msg::UpdatePlayerData update;
        for (const auto& [type, value] : values) {
            update.player_data.push_back({.name = static_cast<uint32_t>(type),
                                          .value_type = msg::DataInfo::ValueType::VT_INT32,
                                          .value_int = value});
        }
        Push(UpdatePlayerDataID, update);
        return std::exchange(books.text, {});
    };
    // Sets known values to start from. What is reported here depends on the account before, so it
    // is ignored.
    tell({{GOLD, 100}, {DIAMOND_FREE, 5}, {PRESTIGE, 9}, {LEVEL, 3}, {EXP, 40}});
    // Gold rises from 100 to 130, which is a gain of 30 and also a statistic. The diamonds stay at
    // 5, and that is reported as a reduction by 0.
    EXPECT_EQ(tell({{GOLD, 130}, {DIAMOND_FREE, 5}}), "+30 of 2 (Add Gold); earned 30; -0 of 1 (Reduce Diamond); ");
    // Prestige falls from 9 to 7, a signed -2. The difference of levels is unsigned, so from 3 to
    // 2 it is 2^32 - 1 = 4294967295. The level of the pass changes without a report.
    EXPECT_EQ(tell({{PRESTIGE, 7}, {LEVEL, 2}, {PASSLV, 4}}), "Prestige=7 by -2; Level=2 by 4294967295; ");
    EXPECT_EQ(me().pass_lv(), 4u);
    tell({{EXP, 55}});
    // The scripts get the experience from before the latest change: 40, not the new 55.
    EXPECT_EQ(ScriptTable("_G")["PreExp"].As<int>(), 40);
}

TEST_F(news, NotificationsDuringLoadingAreAppliedOnceAccountIsLoaded) {
    using enum msg::DataInfo::DataType;
    // The fixture has already logged in, so the client starts again to get back to the phase in
    // which the account isn't there yet.
    client.Restart();
    client.RunUntilShown("UILoading(Clone)", 30);
    // The listener notes the gold at the moment of its call. The 6000 expected below shows that
    // the value is applied before the scripts hear of it.
    RunScript(R"(
        local function Note() goldSeen = MainPlayer.Instance.Gold end
        LuaHelper.RegisterPlatMsgHandler(MsgID.UpdatePlayerDataID, Note, "Purse"))");
    const auto value = [](msg::DataInfo::DataType type, int32_t amount) {
        return msg::DataInfo{
            .name = static_cast<uint32_t>(type), .value_type = msg::DataInfo::ValueType::VT_INT32, .value_int = amount};
    };
    const msg::OperatingActivityInfo activity{.activity_id = 70};
    // Both messages go out without waiting in between, so that they reach the client while it is
    // still loading.
    client.servers().Push(UpdatePlayerDataID,
                          msg::UpdatePlayerData{.player_data = {value(COUPONS, 330), value(GOLD, 6000)}});
    client.servers().Push(AddOperatingActivityID, msg::AddOperatingActivity{activity});
    client.RunUntilScene("Hall");
    client.RunUntilDelivered();
    EXPECT_EQ(me().Gold(), 6000u);
    EXPECT_EQ(ScriptTable("_G")["goldSeen"].As<int>(), 6000);
    EXPECT_EQ(me().DiamondBuy(), 330u);
    EXPECT_EQ(me().activeList.back().activity_id, 70u);
}

TEST_F(news, NotificationJustBeforeReconnectResponseIsNotLost) {
    // The meddler runs when the server gets a request, before the usual answer. Its message is
    // therefore on the line ahead of the response to EnterPlatID. Returning false leaves that
    // response to the server.
    client.servers().meddler = [](standin::Line& line, const Pack& request) {
        const msg::DataInfo bought{.name = static_cast<uint32_t>(msg::DataInfo::DataType::COUPONS),
                                   .value_type = msg::DataInfo::ValueType::VT_INT32,
                                   .value_int = 777};
        if (request.MessageID == EnterPlatID)
            line.Send(UpdatePlayerDataID, msg::UpdatePlayerData{.player_data = {bought}});
        return false;
    };
    client.servers().network().Cut(standin::kPlatformPort);
    // The login of the fixture was the first entry, so the second one is the reconnect.
    client.RunUntil([&] { return client.servers().Heard(EnterPlatID).size() == 2; }, 5, "a new entry");
    client.RunUntilDelivered();
    EXPECT_EQ(me().DiamondBuy(), 777u);
}

// On the day's first login, a platform may send what is new, and then the account, which includes it.
TEST_F(news, ChangesThatTheAccountIncludesAreMadeOnce) {
    constexpr uint32_t kCrate = 4021, kLoggedIn = 5;
    // The account already holds what the messages below announce: 3 crates, a completed daily task
    // and the role's task 7.
    client.servers().Change([&](standin::Account& his) {
        his.Give(kCrate, 3);
        his.extra().tasks->task_list = {{.id = kLoggedIn, .type = uint32_t(msg::TaskType::DAILY), .state = 2}};
        his.extra().roles.front().tasks = {{.id = 7}};
    });
    // The crates must have reached the client, because the gift below takes their uuid from there.
    client.RunUntilDelivered();
    const standin::Account his = client.servers().account();
    const msg::GoodsProto gift{.uuid = me().GetConsumeByID(kCrate)->GetUUID(),
                               .id = kCrate,
                               .category = msg::GoodsCategory::GC_CONSUME,
                               .num = 3};
    const uint32_t role = his.extra().roles.front().id;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        // Other requests get their usual answers untouched. For the entry, the new day, the crates
        // and the task are sent first, and the account follows as the normal response.
        if (request.MessageID != EnterPlatID) return false;
        line.Send(OnNewDayComeID, msg::OnNewDayCome());
        line.Send(UpdateGoodsID, msg::UpdateGoods{.goods_list = {{msg::GoodsUpdateType::GUT_NEW, gift}}});
        line.Send(NotifyRoleTaskChangeID, msg::NotifyRoleTaskChange{.role_id = role, .add = {{.id = 7}}});
        return false;
    };
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([&] { return client.servers().Heard(EnterPlatID).size() == 2; }, 5, "a new entry");
    client.RunUntilDelivered();
    // Crates added on top of the account would make 6, and the role's task would be there twice.
    // The daily task must stay completed although a new day was announced before the account.
    EXPECT_EQ(me().GetGoodsCount(kCrate), 3u);
    EXPECT_TRUE(me().IsTaskCompleted(kLoggedIn));
    EXPECT_EQ(me().GetRoleInfo(role)->tasks.size(), 1u);
}

TEST_F(news, FailingScriptListenerDoesntAffectOtherListeners) {
    using enum msg::DataInfo::DataType;
    // In each list the failing listener is registered before the counting one. If an error ended
    // the round, the counting one wouldn't be reached. AddDataChangedDelegate gets two failing
    // functions under different names, so both names must turn up in the log.
    RunScript(R"(
        heard = 0
        local me = MainPlayer.Instance
        for _, name in ipairs{"clumsy", "deaf"} do me:AddDataChangedDelegate(function() error(name) end, name) end
        me.onDataChanged:Add(function() error("clumsy") end)
        me.onDataChanged:Add(function() heard = heard + 1 end)
        me:AddOnMidNightCome(function() error("clumsy") end)
        local messages = Net.Message(MsgID.UpdatePlayerDataID)
        messages:Listen(function() error("clumsy") end)
        messages:Listen(function() heard = heard + 1 end))");
    client.log().ExpectError("clumsy");
    client.log().ExpectError("deaf");
    msg::UpdatePlayerData update;
    for (const auto& [type, value] : {std::pair(LEVEL, 4), std::pair(GOLD, 777)}) {
        update.player_data.push_back({.name = static_cast<uint32_t>(type),
                                      .value_type = msg::DataInfo::ValueType::VT_INT32,
                                      .value_int = value});
    }
    Push(UpdatePlayerDataID, update);
    EXPECT_EQ(me().Level(), 4u);
    EXPECT_EQ(me().Gold(), 777u);
    // The listener for changed data counts twice, for level and gold, and the listener for the
    // message counts once: 2 + 1 = 3.
    EXPECT_EQ(ScriptTable("_G")["heard"].As<int>(), 3);

    me().SaleLimit = Hold(msg::OutletsStoreLimit{.daily_info = {{.id = 1, .value = 3}}});
    // The failing function that waits for midnight is called here. The sales limit must still go
    // back from 3 to 0.
    Push(NewDayComeID, msg::NewDayCome());
    EXPECT_EQ(me().SaleLimit->daily_info[0].value, 0u);
}

TEST_F(news, RentedClothesExpireAndBoughtClothesStay) {
    constexpr uint32_t kHired = 5001, kBought = 5021;
    // The second garment is first rented for 60 and then given with 0, which means for good. The
    // rent alone would also outlast the 12 seconds below, so it is the text at the end that proves
    // the purchase.
    client.servers().Change([](standin::Account& account) {
        account.GiveClothing(kHired, 6);
        account.GiveClothing(kBought, 60);
        account.GiveClothing(kBought, 0);
    });
    client.RunUntilDelivered();
    // A reference to the vector itself, so it shows the slots that are assigned next and later
    // what the expiry makes of them.
    const auto& slots = me().GetRoleInfo(me().CaptainID())->fashion_slot_info;
    me().GetRoleInfo(me().CaptainID())->fashion_slot_info = {
        {.id = 1, .fashion_uuid = std::to_string(kHired), .goods_id = kHired},
        {.id = 2, .fashion_uuid = std::to_string(kBought), .goods_id = kBought}};
    client.Run(12);
    // The slot of the expired garment stays in the list, but its goods become 0.
    EXPECT_EQ((Numbers{slots[0].goods_id, slots[1].goods_id}), (Numbers{0, kBought}));
    EXPECT_EQ(RunScript("return GameSystem.Instance.FashionShopConfig:GetConfig(5021):getTimeLeftStr()"),
              GetConstString("UI_FASHION_FOREVER"));
}

TEST_F(news, GoodsAreAddedUpdatedAndDeleted) {
    using enum msg::GoodsUpdateType;
    using enum msg::GoodsCategory;
    SpyOn("UpdateRedDotHandler", {"MessageHandler", "OperateFashionTip"});
    const auto crates = [](uint32_t count) {
        return msg::GoodsProto{.uuid = "900", .id = 4021, .category = GC_CONSUME, .num = count};
    };
    const msg::GoodsProto suit{.uuid = "901", .id = 5201, .category = GC_FASHION, .num = 1};

    // An update for goods that the player doesn't have creates nothing. It still gets into the
    // books as +9.
    Push(UpdateGoodsID, msg::UpdateGoods{.goods_list = {{GUT_UPDATE, crates(9)}}});
    EXPECT_FALSE(me().GetGoods(GC_CONSUME, "900"));
    // The entries of one message are applied in order. The crates are added with 3 and then set to
    // 1, since an update carries the new total and not a difference.
    Push(UpdateGoodsID,
         msg::UpdateGoods{.goods_list = {{GUT_NEW, crates(3)}, {GUT_NEW, suit}, {GUT_UPDATE, crates(1)}}});
    EXPECT_EQ(me().GetGoods(GC_CONSUME, "900")->GetNum(), 1u);
    // The three fashion tips come from the suit. The handler for the package is called once for
    // the whole message, and the earlier update of unknown goods left no call.
    EXPECT_EQ(Heard(),
              "OperateFashionTip(Add,2) OperateFashionTip(Add,3) OperateFashionTip(Add,4) MessageHandler(Package) ");
    // The bits 2, 3 and 4 match the three numbers that went to OperateFashionTip: 4 + 8 + 16 = 28.
    EXPECT_EQ(me().RedDotInfo(), 0b11100u);
    Push(UpdateGoodsID, msg::UpdateGoods{.goods_list = {{GUT_DELETE, crates(0)}}});
    EXPECT_FALSE(me().GetGoods(GC_CONSUME, "900"));
    // The unknown crates give +9, the new goods +3 and +1. The update from 3 to 1 gives -2. The
    // deletion reports the 1 that was left, although its message carries the number 0.
    EXPECT_EQ(books.text,
              "+9 of 4021 (add); +3 of 4021 (add); +1 of 5201 (add); -2 of 4021 (delete); -1 of 4021 (delete); ");
}

// A screen that refreshed after each of them would take seconds.
TEST_F(news, ManyChangedGoodsRefreshEachScreenOnce) {
    // Each screen is paired with the script function whose calls are counted as its refreshes.
    const std::pair<const char*, const char*> screens[] = {
        {"UIHall", "ShowWays"}, {"UIFashion", "ShowButtons"}, {"UILottery", "OnShow"}};
    // Counts on through all three screens, so that no uuid comes twice: 1001 to 1200, then 1201 to
    // 1400, then 1401 to 1600. A repeated uuid would no longer be a new item.
    uint32_t id = 1000;
    for (const auto& [screen, function] : screens) {
        SCOPED_TRACE(screen);
        RunScript(Format("TopPanelManager:ShowPanel('{0}')", screen));
        // Lets the screen finish opening, so that the calls this takes aren't counted.
        client.Run(1);
        // Wraps the function of the panel that is open now: the new one counts and then calls the
        // old one, so the screen keeps working. The global Refreshes is defined anew for each
        // screen, with a count that starts at 0.
        RunScript(Format(R"(local screen, count = TopPanelManager:Current(), 0
            local show = screen.{0}
            function screen.{0}(...)
                count = count + 1
                show(...)
            end
            function Refreshes() return count end)",
                         function));
        msg::UpdateGoods update;
        for (int i = 0; i < 200; ++i) {
            const msg::GoodsProto crate{
                .uuid = std::to_string(++id), .id = 4021, .category = msg::GoodsCategory::GC_CONSUME, .num = 1};
            update.goods_list.push_back({msg::GoodsUpdateType::GUT_NEW, crate});
        }
        Push(UpdateGoodsID, update);
        // The 200 new items came in a single message. RunScript returns the result as text, hence
        // the quotes.
        EXPECT_EQ(RunScript("return Refreshes()"), "1");
    }
}

TEST_F(news, RoleTaskNotificationUpdatesOpenAndCompletedTasks) {
    const uint32_t role = me().CaptainID();
    // Writes the tasks as "id:state" in the order of the list, so the comparisons below check the
    // order too.
    const auto ids = [](const std::vector<msg::TaskData>& tasks) {
        std::string text;
        for (const msg::TaskData& task : tasks) text += Format("{0}:{1} ", task.id, task.state);
        return text;
    };
    msg::RoleInfo& info = *me().GetRoleInfo(role);
    info.tasks = {{.id = 1}, {.id = 2}};
    info.complete_tasks = {{.id = 8}, {.id = 9}};
    // One message makes four kinds of change. Task 2 gets state 1. Task 1 moves from the open to
    // the completed ones, while 9, which is there already, is updated in its place. Task 3 is
    // added with state 0, and 8 is deleted.
    Push(NotifyRoleTaskChangeID, msg::NotifyRoleTaskChange{.role_id = role,
                                                           .progress = {{.id = 2, .state = 1}},
                                                           .complete = {{.id = 1, .state = 2}, {.id = 9, .state = 2}},
                                                           .add = {{.id = 3}},
                                                           .delete_task_id = 8});
    EXPECT_EQ(ids(info.tasks), "2:1 3:0 ");
    EXPECT_EQ(ids(info.complete_tasks), "9:2 1:2 ");
}

TEST_F(news, ClaimedSeasonPassRewardsAreMarked) {
    using enum msg::PASSCARD_TYPE;
    // Level 1 starts with its ordinary award taken, which is the 1 in the first place of
    // `award_type`. The second place is for the super pass.
    me().passCheck_Info = Hold(msg::PassInfo{.pass_award = {{1, {1}}}});
    const auto& levels = me().passCheck_Info->pass_award;
    CommonFunction::ShowWaitUI();
    // The response fills the second place of level 1, which gives {1, 1}. It must also end the
    // waiting that was started just before.
    Push(GetPassCardAwardRespID, msg::GetPassCardAwardResp{.level = 1, .type = SUPER_PASS});
    EXPECT_FALSE(UIWait::Current()->m_bWaiting);
    // Level 3 has no entry yet, so one is made. Its ordinary award isn't taken, hence {0, 1}.
    Push(GetPassCardAwardRespID, msg::GetPassCardAwardResp{.level = 3, .type = SUPER_PASS});
    me().set_pass_lv(2);
    // Level 0 stands for the levels up to that of the pass, which is 2 here. Level 1 is marked
    // already, so level 2 alone gets a new entry. It comes last, after the one of level 3.
    Push(GetPassCardAwardRespID, msg::GetPassCardAwardResp{.level = 0});
    ASSERT_EQ(levels.size(), 3u);
    EXPECT_EQ(levels[0].award_type, (Numbers{1, 1}));
    EXPECT_EQ(levels[1].award_type, (Numbers{0, 1}));
    EXPECT_EQ(levels[2].award_type, Numbers{1});
}

TEST_F(news, RechargeRewardNotificationCreatesOrUpdatesEntry) {
    // Without a list, the first notification has to create it. The second has the same id 4, so it
    // must change the entry from 1 to 2 instead of adding another.
    me().rechargeList = nullptr;
    for (const uint32_t times : {1, 2}) {
        Push(NotifyOperatingRechargeRetGoodsID,
             msg::NotifyOperatingRechargeRetGoods{msg::RechargeRetGoods{.id = 4, .award_times = times}});
    }
    ASSERT_TRUE(me().rechargeList);
    ASSERT_EQ(me().rechargeList->size(), 1u);
    EXPECT_EQ(me().rechargeList->front().award_times, 2u);
}

TEST_F(news, ActivitiesAreAddedUpdatedAndDeleted) {
    const size_t before = me().activeList.size();
    const msg::OperatingActivityInfo activity{.activity_id = 70};
    // Adding an activity whose id is already known logs an error and leaves the list as it is, so
    // the second pass of the loop changes no size.
    client.log().ExpectError("id:70");
    for (int i = 0; i < 2; ++i) Push(AddOperatingActivityID, msg::AddOperatingActivity{activity});
    EXPECT_EQ(me().activeList.size(), before + 1);
    Push(NotifyOperatingActivityID,
         msg::NotifyOperatingActivity{msg::OperatingActivityInfo{.activity_id = 70, .state = 3}});
    // Scripts read the activity from their own view of the entry, which must show the update too.
    // Lua counts from 1, so this is the first activity.
    EXPECT_EQ(RunScript("return PlatNetwork.Instance.respInfo.info.op_activity.info[1].state"), "3");
    Push(DelteOperatingActivityID, msg::DelteOperatingActivity{70});
    EXPECT_EQ(me().activeList.size(), before);
    Push(UpdateActivityInfoID, msg::UpdateActivityInfo{msg::ActivityInfo{.activity = 40}});
    EXPECT_EQ(me().activityInfo->activity, 40u);
}

TEST_F(news, NewMailAndFinishedTasksShowRedDots) {
    SpyOn("UpdateRedDotHandler", {"MessageHandler"});
    // No list means that the mails haven't been delivered yet. A new mail that arrives now must
    // not start a list of its own.
    me().MailList = nullptr;
    Push(NewMailNotifyID, msg::NewMailNotify{msg::MailInfo{.id = 1}});
    EXPECT_FALSE(me().MailList) << "The list that is still to come has it.";
    Push(MailInfoNotifyID, msg::MailInfoNotify{.mail_list = {{.id = 1}}});
    Push(NewMailNotifyID, msg::NewMailNotify{msg::MailInfo{.id = 2}});
    EXPECT_EQ(me().MailList->size(), 2u);

    // Task 5 is known and 6 isn't. The first must be updated in place and the second added, so
    // that two are left.
    me().taskInfo = Hold(msg::TaskInfo{.task_list = {{.id = 5}}});
    Push(NotifyTaskFinishID, msg::NotifyTaskFinish{.task_info = msg::TaskData{.id = 5, .type = 2}});
    Push(NotifyTaskFinishID, msg::NotifyTaskFinish{.task_info = msg::TaskData{.id = 6, .type = 3}});
    ASSERT_EQ(me().taskInfo->task_list.size(), 2u);
    // The messages carry no state. The 2, which marks a finished task, is set by the client.
    for (const msg::TaskData& task : me().taskInfo->task_list) EXPECT_EQ(task.state, 2u);
    // The type of the task decides which dot is asked for: 2 leads to Task and 3 to Daily.
    EXPECT_EQ(Heard(), "MessageHandler(Mail) MessageHandler(Mail) MessageHandler(Task) MessageHandler(Daily) ");
}

TEST_F(news, PurchaseLimitsResetOnlyWhenStoreIsRestocked) {
    using enum msg::StoreRefreshType;
    constexpr auto kStore = msg::StoreType::ST_TRAINCARD;
    me().TrainSaleInfo = Hold(msg::StoreInfo());
    msg::BuyStoreGoodsResp bought{.store_id = kStore};
    // The emplace creates the optional limit, and the second call puts one entry into it, so there
    // is something that can be lost later.
    bought.limit.emplace().daily_info.emplace_back();
    Push(BuyStoreGoodsRespID, bought);
    // Such a response must leave the limits of earlier purchases alone. The first round below
    // still expects one.
    Push(BuyStoreGoodsRespID, msg::BuyStoreGoodsResp{.store_id = kStore});  // goods without a limit
    // Opening the store keeps the one limit, and restocking clears it. The expected number also
    // goes into the id of the goods, 71 and then 70, so each round proves that the list was
    // replaced.
    for (const auto& [why, limits] : {std::pair(SRT_OPEN, 1u), std::pair(SRT_SELF_REFRESH, 0u)}) {
        Push(RefreshStoreGoodsRespID,
             msg::RefreshStoreGoodsResp{.store_id = kStore, .oper_type = why, .goods_list = {{.id = 70 + limits}}});
        EXPECT_EQ(me().TrainSaleInfo->goods_list.at(0).id, 70 + limits);
        EXPECT_EQ(me().train_buy_limit->daily_info.size(), limits);
    }
}

TEST_F(news, ExpiredTrialRoleIsRemovedAndOwnedRolesStay) {
    constexpr uint32_t kOwn = 1, kOnTrial = 3, kLent = 1012;
    const uint32_t own = me().CaptainID();
    me().GetRoleInfo(own)->identity = kOwn;
    me().AddInviteRoleInList({.id = kLent, .identity = kOnTrial});
    // The role that expires is made captain, so its removal must also hand the captaincy to the
    // squad in the message.
    me().set_CaptainID(kLent);
    // The list also names a role that the player owns and one, 9, that he doesn't have. The first
    // must stay because of its identity, and the second must do no harm.
    Push(NotifyFreeRoleTimeoutID, msg::NotifyFreeRoleTimeout{.role_id_list = {own, kLent, 9}, .squad = {{own}}});
    EXPECT_FALSE(me().GetRole(kLent));
    EXPECT_TRUE(me().GetRole(own));
    EXPECT_EQ(me().CaptainID(), own);
}

TEST_F(news, FirstListOfRoleGroupsMarksNoneAsNew) {
    // On the first list there is nothing to compare with, so group 1 isn't marked. The second list
    // differs by group 2, and just that one is new.
    Push(UpdateRoleMapAddAttrID, msg::UpdateRoleMapAddAttr{{{1, 1}}});
    EXPECT_EQ(me().NewMapIDList, Numbers{});
    Push(UpdateRoleMapAddAttrID, msg::UpdateRoleMapAddAttr{{{1, 1}, {2, 1}}});
    EXPECT_EQ(me().NewMapIDList, Numbers{2});
    EXPECT_EQ(me().MapIDInfo, (Numbers{1, 2}));
}

TEST_F(news, TheWorldsChatKeepsItsLastHundredLines) {
    const auto line = [](msg::ChatChannelType channel, std::string text) {
        return msg::ChatBroadcast{.type = static_cast<uint32_t>(channel), .info = msg::ChatContent{.content = text}};
    };
    // These lines are sent without waiting. The Push after the loop waits for them too.
    for (int i = 1; i <= 101; ++i)
        client.servers().Push(ChatBroadcastID, line(msg::ChatChannelType::CCT_WORLD, std::to_string(i)));
    // An empty line isn't kept. With it there would have been 102 lines and the list would start
    // at "3". The 101 real ones leave "2" to "101".
    Push(ChatBroadcastID, line(msg::ChatChannelType::CCT_WORLD, ""));
    Push(ChatBroadcastID, line(msg::ChatChannelType::CCT_ROOM, "ready?"));
    ASSERT_EQ(me().WorldChatList.size(), 100u);
    EXPECT_EQ(me().WorldChatList.front().info->content, "2");
    EXPECT_EQ(me().RoomChatMessage->info->content, "ready?");
}

// ---- forced logouts

TEST_F(news, LogoutWithoutErrorReturnsToLoginImmediately) {
    // The result is left at its default, which is no error, so no message has to be confirmed on
    // the way to the login.
    Push(LogoutRespID, msg::LogoutResp{.type = static_cast<uint32_t>(msg::LogoutType::LOGOUT_KICK)});
    client.RunUntilScene("Startup");
}

TEST_F(news, MissedHeartbeatCausesReconnectButKickDoesnt) {
    // This type makes the client enter again by itself, which is the second entry after that of
    // the login.
    Push(LogoutRespID, msg::LogoutResp{.type = static_cast<uint32_t>(msg::LogoutType::LOGOUT_HEARTBEAT)});
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 2u);
    Push(LogoutRespID, msg::LogoutResp{.result = static_cast<int32_t>(ErrorID::KICK_OFFLINE)});
    // Leaves enough time for a reconnect, which would show as a third entry. The message must
    // still be there after it.
    client.Run(20);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), GetConstString("KICK_OFFLINE"));
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 2u);
}

// ---- scripts that use the connection itself

TEST_F(news, ScriptsChangeWhatOnlyTheyKeepOfTheEntry) {
    // One script writes the value and another reads it. Both must reach the same data, as a fresh
    // copy at each access would lose the change.
    RunScript("PlatNetwork.Instance.respInfo.info.corps_info.sign_flag = 1");
    EXPECT_EQ(RunScript("return PlatNetwork.Instance.respInfo.info.corps_info.sign_flag"), "1");
}

TEST_F(news, AScriptSendsThroughTheConnection) {
    // The server takes both requests without answering, so no response interferes with the test.
    client.servers().Swallow(BeginGuideReqID, 2);
    // A script may pass the encoded body with its id, or first make a pack and then send that. The
    // modules 7 and 8 tell the two ways apart, and SendPack must also report success.
    RunScript(R"(
        local line = GameSystem.Instance.mNetworkManager.m_platConn
        local function Ask(module) return protobuf.encode(MsgID.BeginGuideReqID, {module_id = module}) end
        line:SendPackWithOutEncrypt(0, Ask(7), MsgID.BeginGuideReqID)
        assert(line:SendPack(line:SerializeToPack(0, Ask(8), MsgID.BeginGuideReqID))))");
    EXPECT_EQ(LastRequest<msg::BeginGuideModuleReq>(BeginGuideReqID).module_id, 8u);
    EXPECT_EQ(client.servers().Heard(BeginGuideReqID).size(), 2u);
}

// ---- other players

msg::RoomActionResp Invitation(msg::LeagueType league) {
    // An invitation by "Ann" whose league is the one thing that varies. The account "77" should
    // come back as `room_acc_id` when the player accepts.
    return {.user_info = msg::UserInfo{.acc_id = "77", .name = "Ann"},
            .type = msg::RoomActionType::RAT_NOTIFY_INVITE,
            .room_id = "r1",
            .league_type = league};
}

TEST_F(news, InvitationReceivedWhileLoadingIsShownInHall) {
    // Pushes during the loading that the caller has started, and then expects the box within a
    // second of the hall's scene. It runs twice, for two different moments of loading.
    const auto expectInHall = [&] {
        client.servers().Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
        client.RunUntilScene("Hall");
        client.RunUntilShown("PopupMessage3", 1);
        client.Run(0.1);
        EXPECT_EQ(client.TextOf("PopupMessage3/Window/Title"), "Invitation from Ann");
    };
    client.Restart();
    client.RunUntilShown("UILoading(Clone)", 30);
    expectInHall();

    // The tables are read only at the first login, so the second one shows no loading screen.
    RunScript("GameSystem.Instance.mNetworkManager:ReturnToLogin()");
    client.Tap("FBLogin/normal");
    // Waits for the moment in which the change of scene has begun but the hall isn't there yet. An
    // invitation that came earlier or later would test another case.
    const auto isLeaving = [] { return ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading; };
    client.RunUntil(isLeaving, 10, "the hall's scene");
    expectInHall();
}

// Other halls also have the scene "Match", in which players prepare their matches.
TEST_F(news, InvitationIsShownInTheSecondSceneOfAHall) {
    // The template must exist before the scene is changed. It has no more than the SceneProc
    // object that the scene needs here.
    AddTemplate("Match", R"(<object name="Match"><object name="SceneProc"><SceneProc/></object></object>)");
    RunScript("SceneManager.Instance:ChangeScene('Match', true, true, nil)");
    client.RunUntilScene("Match");
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    client.RunUntilShown("PopupMessage3", 1);
    client.Tap("PopupMessage3/Window/OK");
    EXPECT_EQ(LastRequest<msg::JoinRoomReq>(JoinRoomReqID).room_acc_id, "77");
}

TEST_F(news, AnInvitationIsShownAndAccepted) {
    const PlatMsgHandler& handler = NetworkManager::Current()->m_platMsgHandler();
    // While a guide runs, an invitation is kept in the pool and no box opens, so that it doesn't
    // disturb the guide.
    ClientStatus::Instance().isGuideRunning = true;
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    EXPECT_TRUE(handler.InvitePoolNotEmpty());
    EXPECT_FALSE(client.IsShown("PopupMessage3"));
    ClientStatus::Instance().isGuideRunning = false;

    // The player's level is too low for this kind of match. The box still opens, and the refusal
    // comes as a tip after he accepts.
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_CLONEFIGHT));
    client.Tap("PopupMessage3/Window/OK");
    EXPECT_NE(client.Tell().find(GetConstString("STR_LEVEL_NOT_OK_TO_JOIN_CLONE")), std::string::npos);
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    EXPECT_EQ(client.TextOf("PopupMessage3/Window/Message"), "Come and play! Ann [FFAE00][-]has a seat for you.[-]");
    client.Tap("PopupMessage3/Window/Cancel");
    // Declining takes the invitation out of the pool. If it stayed, it could be shown again.
    EXPECT_FALSE(handler.InvitePoolNotEmpty());

    // The server's usual answer is replaced by a refusal with 61 seconds left. The tip rounds up
    // to whole minutes, hence "2 min" below.
    client.servers().Replace(JoinRoomReqID, [](standin::Line& line, const Pack&) {
        line.Send(JoinRoomRespID, msg::JoinRoomResp{.result = Code(ErrorID::BAN_JOIN_ROOM), .remain_time = 61});
    });
    client.Run(4);
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    client.Picture("invitation");
    EXPECT_EQ(client.TextOf("PopupMessage3/Window/Message"), "Come and play! Ann [FFAE00][-]has a seat for you.[-]");
    client.Tap("PopupMessage3/Window/OK");
    EXPECT_EQ(LastRequest<msg::JoinRoomReq>(JoinRoomReqID).room_acc_id, "77");
    EXPECT_NE(client.Tell().find("again in 2 min"), std::string::npos);
}

TEST_F(news, AnInvitationChimesOnce) {
    // Looks for the sound in what the client did during the last 2 seconds. Tell() doesn't repeat
    // what it returned before, so a chime is found by one call at most.
    const auto chimes = [this] {
        client.Run(2);
        return client.Tell().find("sound screamProtect") != std::string::npos;
    };
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    EXPECT_TRUE(chimes());
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    EXPECT_FALSE(chimes()) << "The box is open already.";
    client.Tap("PopupMessage3/Window/Cancel");
    // Ordinary boxes must open silently, both the one with a single button and the one that also
    // has a function for cancelling. They are closed from the top down, the second one first.
    RunScript(
        "CommonFunction.ShowPopupMsg('No invitation') CommonFunction.ShowPopupMsg('Or?', nil, nil, function() end)");
    EXPECT_FALSE(chimes());
    client.Tap("PopupMessage1/Window/OK");
    client.Tap("PopupMessage/Window/OK");

    // The chime is a sound and not music, so muting the music leaves it. Muting the sounds below
    // silences it.
    RunScript("AudioSettings.musicMute = true");
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    EXPECT_TRUE(chimes());
    client.Tap("PopupMessage3/Window/Cancel");
    RunScript("AudioSettings.soundMute = true");
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    EXPECT_FALSE(chimes());
}

TEST_F(news, TipAppearsIfConnectionIsLostWhileAcceptingInvitation) {
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    // Without an answer, the request is still open when the line is cut. That is the state the tip
    // is about.
    client.servers().Swallow(JoinRoomReqID);
    client.Tap("PopupMessage3/Window/OK");
    client.servers().network().Cut(standin::kPlatformPort);
    const std::string words = GetConstString("STR_INVITE_OUT_DUE_CANNOT_JOIN_ROOM");
    client.RunUntil([&] { return client.Tell().find(words) != std::string::npos; }, 10, "the tip");
}

TEST_F(news, AcceptingInvitationRequiresLevelThatUnlocksMatch) {
    // The levels 2 and 3 lie on both sides of the one that unlocks the ranked match. The server's
    // count goes on through both rounds, so it must be 0 and then 1.
    for (const uint32_t level : {2u, 3u}) {
        client.servers().Change([level](standin::Account& account) { account.info.level = level; });
        client.Run(0.3);
        // The rise in level opens a window of its own, which must be gone before the box with the
        // invitation can be used.
        CloseLevelUp(client);
        Push(RoomActionRespID, Invitation(msg::LeagueType::LT_QUALIFYING));
        EXPECT_EQ(client.TextOf("PopupMessage3/Window/Title"), "Invitation from Ann");
        client.Picture("ranked-invitation");
        client.Tap("PopupMessage3/Window/OK");
        client.Run(0.2);
        EXPECT_EQ(client.servers().Heard(JoinRoomReqID).size(), level == 3 ? 1u : 0u) << level;
        client.Run(3);
    }
}

TEST_F(news, AfterAMatchTheNextInvitationIsShownAndNotAnOldOne) {
    // This first box is left unanswered, so that an old invitation exists when the match begins.
    Push(RoomActionRespID, Invitation(msg::LeagueType::LT_ROOM));
    AskForCareerMatch(client);
    RunScript("jumpToUI('UIHall')");
    client.RunUntilShown(In("UIHall"), 30);
    // The other name shows which invitation is in the box after the match.
    msg::RoomActionResp next = Invitation(msg::LeagueType::LT_ROOM);
    next.user_info->name = "Bob";
    Push(RoomActionRespID, next);
    EXPECT_EQ(client.TextOf("PopupMessage3/Window/Message"), "Come and play! Bob [FFAE00][-]has a seat for you.[-]");
}

TEST_F(news, TeamUpRequestsAreAnsweredOneByOne) {
    using enum msg::AppointmentOperationType;
    // The account id equals the name, so one word identifies a player both on the screen and in
    // the requests.
    const auto from = [](msg::AppointmentOperationType type, std::string name) {
        return msg::AppointmentOperationResp{.type = type,
                                             .user_info = msg::UserInfo{.acc_id = name, .name = name},
                                             .league_type = msg::LeagueType::LT_QUALIFYING};
    };
    const auto lastRequest = [&] { return LastRequest<msg::AppointmentOperationReq>(AppointmentOperationReqID); };
    // The test makes exactly six requests: one to close the box to others, and five answers to Ann
    // and Bob. The server's replies are pushed by hand, so that their order and result can be
    // chosen.
    client.servers().Swallow(AppointmentOperationReqID, 6);
    // Ann asks before the button for such requests exists, and once more after it. Both times
    // count as one, so together with Bob there are 2.
    Push(AppointmentOperationRespID, from(AOT_NOTIFY_APPOINTMENT, "Ann"));
    UIManager::Current()->CreateUI("AppointNode");
    for (const char* name : {"Bob", "Ann"}) Push(AppointmentOperationRespID, from(AOT_NOTIFY_APPOINTMENT, name));
    EXPECT_EQ(client.TextOf("countSpr/count"), "2");

    client.Tap("AppointBtn");
    client.Run(0.3);
    client.Picture("booking");
    client.Tap("AppointBox/Open");
    // State 0 asks the server to let no more requests through. The icon for this appears after the
    // server has confirmed it.
    EXPECT_EQ(lastRequest().state, 0u);
    Push(AppointmentOperationRespID, msg::AppointmentOperationResp{.type = AOT_SET_APPOINTMENT, .state = 0});
    EXPECT_TRUE(client.IsShown("banIcon"));

    // The box shows the requests in the order in which they first came, so Ann is answered before
    // Bob. Her second request hasn't moved her behind him.
    for (const auto& [name, button, answer] : {std::tuple("Ann", "ButtonOK", AOT_ACCEPT_APPOINTMENT),
                                               std::tuple("Bob", "ButtonNO", AOT_REFURE_APPOINTMENT)}) {
        EXPECT_EQ(client.TextOf("AppointBox/Text1"),
                  Format("\"{0}\" asks you to team up for \"Ranked match\" after this match.", name));
        client.Tap(Format("AppointBox/{0}", button));
        EXPECT_EQ(lastRequest().type, answer);
        EXPECT_EQ(lastRequest().user_info->acc_id, name);
        // The request leaves the box when the server confirms the answer, and then the next name
        // must stand there.
        Push(AppointmentOperationRespID, from(answer, name));
        client.Tap("PopupMessage/Window/OK");
    }
    EXPECT_FALSE(client.IsShown("AppointBox"));
    EXPECT_FALSE(client.IsShown("countSpr"));

    // Bob was refused before. That must not keep out a new request of his.
    Push(AppointmentOperationRespID, from(AOT_NOTIFY_APPOINTMENT, "Bob"));
    client.Tap("AppointBtn");
    client.Tap("AppointBox/ButtonOK");
    EXPECT_EQ(lastRequest().type, AOT_ACCEPT_APPOINTMENT) << "He asks again.";
    Push(AppointmentOperationRespID, from(AOT_ACCEPT_APPOINTMENT, "Bob"));
    client.Tap("PopupMessage/Window/OK");

    Push(AppointmentOperationRespID, from(AOT_NOTIFY_APPOINTMENT, "Bob"));
    client.Tap("AppointBtn");
    client.Tap("AppointBox/ButtonNO");
    // The player has just refused, but an acceptance arrives. It doesn't fit the answer that is
    // pending, so the request must stay until the refusal is confirmed.
    Push(AppointmentOperationRespID, from(AOT_ACCEPT_APPOINTMENT, "Bob"));
    EXPECT_TRUE(client.IsShown("countSpr")) << "That was about his request before.";
    Push(AppointmentOperationRespID, from(AOT_REFURE_APPOINTMENT, "Bob"));
    client.Tap("PopupMessage/Window/OK");

    Push(AppointmentOperationRespID, from(AOT_NOTIFY_APPOINTMENT, "Bob"));
    client.Tap("AppointBtn");
    client.Tap("AppointBox/ButtonOK");
    // A failed answer names no player. It still has to show the error and remove the request that
    // was pending, or else Bob would stay in the box.
    Push(AppointmentOperationRespID, msg::AppointmentOperationResp{.type = AOT_ACCEPT_APPOINTMENT,
                                                                   .result = standin::Code(ErrorID::FRIEND_OFFLINE)});
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetErrorMessage(ErrorID::FRIEND_OFFLINE));
    client.Tap("PopupMessage/Window/OK");
    EXPECT_FALSE(client.IsShown("countSpr"));

    // Several names come in one message. They are quoted and joined with commas into a single
    // text.
    Push(NotifyAppointmentOverID,
         msg::NotifyAppointmentOver{AOT_NOTIFY_OVER_APPOINTMENT, {{.name = "Ann"}, {.name = "Eve"}}});
    EXPECT_EQ(client.TextOf("AppointDlg/Window/Message"), "\"Ann\",\"Eve\" can team up with you now.");
    client.Tap("AppointDlg/Window/OK");
    Push(AppointmentOperationRespID, from(AOT_NOTIFY_ACCEPT_APPOINTMENT, "Eve"));
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), "\"Eve\" will team up with you.");
}

TEST_F(news, ReminderOfTeamUpPromiseAppearsAfterMatch) {
    AskForCareerMatch(client);
    RunUntilBegun(client);
    // The two reminders arrive during the match as separate messages. They are held back until the
    // player leaves it.
    for (const char* name : {"Ann", "Bob"}) {
        Push(NotifyAppointmentOverID,
             msg::NotifyAppointmentOver{msg::AppointmentOperationType::AOT_OVER_APPOINTMENT, {{.name = name}}});
    }
    EXPECT_FALSE(client.IsShown("AppointDlg"));
    RunScript("jumpToUI('UIHall')");
    client.RunUntilShown("AppointDlg", 30);
    EXPECT_EQ(client.TextOf("AppointDlg/Window/Message"), "You promised to team up with \"Ann\".");
    client.Picture("promised");
    client.Tap("AppointDlg/Window/OK");
    // The reminders come one at a time. After the first is closed, the second waits for the next
    // screen to open.
    RunScript("jumpToUI('UISquad')");
    client.RunUntilShown("AppointDlg", 1);
    EXPECT_EQ(client.TextOf("AppointDlg/Window/Message"), "You promised to team up with \"Bob\".");
}

// ---- matches

TEST_F(news, MatchNotificationsWaitForLoadingAndStopAtMatchOver) {
    SpyOn("GameProcessUtil", {"HandleMatchInfo", "SelectFightRoleHandle", "OnMatchOver"});
    // With loading that takes 1 second, there is a time before the match in which messages can
    // arrive. It must be set before the match is announced.
    UseHeadlessPresenter().loadingSeconds = 1;
    AnnounceOfflineMatch(client, {.roles = {me().CaptainID()}});
    // The client itself parses the first NotifyMatchInfo. So its body "8b" is valid: '8' announces the number in field
    // 7, and 'b' is this number. The second NotifyMatchInfo is never parsed, because MatchOver clears the queue.
    for (const auto& [id, body] : {std::pair(NotifySelectFightRoleID, "a"), std::pair(NotifyMatchInfoID, "8b"),
                                   std::pair(MatchOverID, "c"), std::pair(NotifyMatchInfoID, "d")}) {
        // The bodies are sent as they are, without encoding, and turn up unchanged in the calls
        // that the spy writes down.
        client.servers().PushBody(id, body);
    }
    // Half a second lies within the loading, so nothing may have been passed on. After 1.5 seconds
    // the first three are heard in the order of their arrival.
    client.Run(0.5);
    EXPECT_EQ(Heard(), "");
    client.Run(1);
    EXPECT_EQ(Heard(), "SelectFightRoleHandle(a) HandleMatchInfo(8b) OnMatchOver(c) ");
}

TEST_F(news, RoomThatClosesTogetherWithItsMatchsAnnouncementIsNoNews) {
    SpyOn("RoomByTypeCtrl", {"DestroyRoomHander"});
    UseHeadlessPresenter();
    AskForCareerMatch(client);
    // A copy, because the reset below drops the match that this announcement belongs to.
    msg::NotifyGameStart start = *MatchMsgCenter::Instance().notifyGameStart();
    Client::Current()->Reset();
    // Both messages go out without waiting in between, so that the room's end arrives right behind
    // the announcement of the match.
    client.servers().Push(NotifyGameStartID, start);
    client.servers().Push(DestroyRoomID, msg::DestroyRoom());
    RunUntilBegun(client);
    EXPECT_EQ(Heard(), "");
    // The same message on its own, later, does reach the script. So the silence before was due to
    // the match that was just starting.
    Push(DestroyRoomID, msg::DestroyRoom());
    EXPECT_NE(Heard(), "");
}

TEST_F(news, MatchExitTypeDeterminesMessageAndWhetherResultCounts) {
    using enum msg::ExitMatchType;
    // `popup` is the key of the text that must be shown, or null for none. `isCounted` means that
    // the new score is taken over and the match is over. `isLeft` means that the match is gone
    // after the message is closed. In each case below exactly one of the two flags is true.
    struct Case {
        msg::ExitMatchType type;
        ErrorID result;
        const char* popup;
        bool isCounted;
        bool isLeft;
    };
    // For the same type EMT_END, the result makes the difference: a defeat counts like a victory,
    // while an error of the server or cheating doesn't count.
    const Case cases[] = {
        {EMT_END, ErrorID::SUCCESS, nullptr, true, false},
        {EMT_END, ErrorID::MATCH_LOSE, nullptr, true, false},
        {EMT_END, ErrorID::MATCH_SERVER_ERROR, "STR_PVP_DISCONNECT", false, true},
        {EMT_OPTION, ErrorID::SUCCESS, nullptr, false, true},
        {EMT_FEW_END, ErrorID::SUCCESS, "STR_FEW_END", true, false},
        {EMT_OTHER, ErrorID::SUCCESS, "STR_PVP_DISCONNECT", true, false},
        {EMT_BLANK, ErrorID::SUCCESS, "STR_PVP_DISCONNECT", false, true},
        {EMT_END, ErrorID::ERROR_CHEAT_OTHER, "OTHER_CHEAT", false, true},
    };
    const MatchMsgCenter& center = MatchMsgCenter::Instance();
    for (const Case& c : cases) {
        SCOPED_TRACE(Format("{0} {1}", c.type, c.result));
        // Each case needs a fresh match and the old score of 100, as the case before may have left
        // 93.
        Client::Current()->Reset();
        me().qualifying_new = Hold(msg::QualifyingNewInfo{.max_score = 120, .score = 100});
        StartOfflineMatch(client, {.roles = {me().CaptainID()}});
        const msg::ExitGameResp answer{.result = Code(c.result),
                                       .league_type = msg::LeagueType::LT_CHALLENGE,
                                       .exit_type = c.type,
                                       .challenge = msg::EndChallengeResp{.score = 93}};
        Push(ExitGameRespID, answer);
        if (c.popup) {
            // No other message may replace this one, because only its button ends the match.
            CommonFunction::ShowPopupMsg("Something else.");
            // Clearing the popups must not remove this one either, so it is still there for the
            // check and the tap.
            UIManager::Current()->ClearPopups();
            client.Run(0.2);
            EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), Format(GetConstString(c.popup), ""));
            client.Tap("PopupMessage/Window/OK");
        }
        // The first answer gives 93 - 100 = -7. If the second were applied as well, the difference
        // would become 93 - 93 = 0.
        if (c.isCounted) Push(ExitGameRespID, answer);  // a second answer changes nothing
        EXPECT_EQ(me().qualifying_new && me().qualifying_new->score == 93, c.isCounted);
        EXPECT_EQ(center.scoreDelta(), c.isCounted ? -7 : 0);
        EXPECT_EQ(center.match() == nullptr, c.isLeft);
        // A match that counts stays, marked as over, so that its result can still be shown. The
        // others have been dropped.
        EXPECT_EQ(center.match() && center.match()->over, c.isCounted);
    }
}

TEST_F(news, ResultScreenReceivesServerResponseAndBestPlayer) {
    me().pvpLadderInfo = Hold(msg::PvpLadderInfo());
    // The score before the match. With the 255 of the answer, the screen must get a difference of
    // 55.
    me().pvpLadderScore = 200;
    StartOfflineMatch(client, {.roles = {me().CaptainID()}, .rivals = {1002, 1007}});
    const msg::ExitGameResp answer{.league_type = msg::LeagueType::LT_REGULAR,
                                   .exit_type = msg::ExitMatchType::EMT_END,
                                   .home_data = {{.role_id = me().CaptainID()}},
                                   .away_data = {{.role_id = 1002}, {.role_id = 1007, .mvp = 1}},
                                   .regular = msg::EndRegularResp{.score = 255},  // FF 01, not valid UTF-8
                                   .contribution = 12};
    Push(ExitGameRespID, answer);
    // The script for the corps gets its part as soon as the answer arrives, before the result is
    // shown.
    EXPECT_EQ(ScriptTable("MyCorpsCtrl")["info"]["contribution"].As<int>(), 12);

    MatchMsgCenter::Instance().ShowGameResult();
    const LuaComponent& screen = *client.RunUntilShown("UIChallengeResult(Clone)").GetComponent<LuaComponent>();
    // The screen gets the whole response as bytes and decodes it itself, so not a byte may be lost
    // on the way into Lua.
    EXPECT_EQ(screen.Get("pack").As<std::string>(), Encode(answer));
    EXPECT_EQ(screen.Get("scoreDelta").As<int>(), 55);
    // The best player may be on the other side. Here it is the rival who has `mvp` set.
    EXPECT_EQ(screen.Get("mvpRoleInfo")["id"].As<int>(), 1007);
}

TEST_F(news, ResultScreenCanReturnToHallImmediately) {
    StartOfflineMatch(client, {.roles = {me().CaptainID()}, .rivals = {1002, 1007}});
    Push(ExitGameRespID, msg::ExitGameResp{.league_type = msg::LeagueType::LT_ROOM,
                                           .exit_type = msg::ExitMatchType::EMT_END,
                                           .home_data = {{.role_id = me().CaptainID(), .mvp = 1}}});
    // Replaces the result screen by one that jumps to the hall in its Awake, while the screen is
    // still being created. It must be in place before the result is shown.
    AddScript("Custom/Hall/UIChallengeResult.lua",
              "local screen = Screen() function screen:Awake() jumpToUI('UIHall') end return screen");
    MatchMsgCenter::Instance().ShowGameResult();
    client.RunUntilScene("Hall");
}

TEST_F(news, MatchIsLeftWhenResultScreenFailsToLoad) {
    client.log().ExpectError("");
    StartOfflineMatch(client, {.roles = {me().CaptainID()}});
    Push(ExitGameRespID,
         msg::ExitGameResp{.league_type = msg::LeagueType::LT_ROOM, .exit_type = msg::ExitMatchType::EMT_END});
    // These words aren't valid Lua, so the screen can't be created. Without it there is no button
    // to leave by, and the match must end on its own.
    AddScript("Custom/Hall/UIChallengeResult.lua", "no script");
    MatchMsgCenter::Instance().ShowGameResult();
    client.RunUntil([] { return !Client::Current()->mCurMatch(); }, 5, "the way out");
}

TEST_F(news, EachTournamentKeepsItsOwnStanding) {
    using enum msg::LeagueType;
    for (const msg::LeagueType league : {LT_WEEKMATCH, LT_TEMPMATCH, LT_MONTHMATCH}) {
        Client::Current()->Reset();
        StartOfflineMatch(client, {.roles = {me().CaptainID()}});
        // The score is the number of the league itself, so a standing that landed in the wrong
        // tournament would be noticed.
        const msg::WeekMatchInfo standing{.score = static_cast<uint32_t>(league)};
        Push(ExitGameRespID,
             msg::ExitGameResp{
                 .league_type = league, .exit_type = msg::ExitMatchType::EMT_END, .week = msg::EndWeekResp{standing}});
    }
    // All three are compared after the last match, so a later tournament that overwrote an earlier
    // one would fail here.
    EXPECT_EQ((Numbers{me().weekMatchInfo()->score, me().tempMatchInfo()->score, me().monthMatchInfo()->score}),
              (Numbers{9, 10, 11}));
}

TEST_F(news, RefusedMatchStartShowsWhichVersionOrAttributesDiffer) {
    // Makes the server refuse the start for the given reason, and returns the text that the player
    // sees. It then leaves the match, so that the next call can ask for one again.
    const auto refuse = [&](ErrorID why, const char* error) {
        client.log().ExpectError(error);
        client.servers().Refuse<msg::GameBeginResp>(GameBeginReqID, GameBeginRespID, why);
        AskForRankedMatch(client);
        client.RunUntilShown("PopupMessage");
        const std::string told = client.TextOf("PopupMessage/Window/Message");
        client.Tap("PopupMessage/Window/OK");
        MatchMsgCenter::Instance().OptionExitMatch();
        client.Run(2);
        return told;
    };
    EXPECT_EQ(refuse(ErrorID::MATCH_CLIENT_VERSION_INVALID, "Client version mismatched"),
              GetConstString("MATCH_OTHER_VERSION") + std::to_string(ClientStatus::Instance().svnVersion));
    const std::string told = refuse(ErrorID::MATCH_CHECK_DATA_INVALID, "Player attributes out sync");
    // The message consists of fixed words and the path of a report file, so the path is what
    // follows those words. A file that can't be read gives an empty report, which then fails the
    // check below.
    const std::string report = ReadFile(told.substr(GetConstString("MATCH_OTHER_ATTRIBUTES").size())).value_or("");
    // The report must list the attributes of the player's own captain, beginning with
    // `shoot_near`, directly below the line that ends with his id.
    EXPECT_NE(report.find(Format(" {0}\nshoot_near:", me().CaptainID())), report.npos) << report;
}

TEST_F(news, DesyncNotificationFromPlatformLogsTheTurn) {
    GameMatch& match = AskForRankedMatch(client);
    RunUntilBegun(client);
    // With this on, the client sends the state of its turns as CheckFrame. A second of play gives
    // the server some to hear.
    match.isSyncCheck = true;
    client.Run(1);
    for (const char* words : {"Turn out sync", " Angle:", "Ball:"}) client.log().ExpectError(words);
    // Takes a turn that the client has really reported, so that it still knows the state it is
    // asked to log.
    const auto heard = LastRequest<msg::CheckFrame>(CheckFrameID);
    Push(NotifyOutSyncID, msg::NotifyOutSync{heard.frameNum});
    EXPECT_EQ(client.log().Count(" Angle:"), 6u);
    // The logged turn must be the reported one: the x of the last role in the request has to turn
    // up in a logged position.
    EXPECT_GT(client.log().Count(Format("Pos:({0},", heard.roleDatas.back().position->x)), 0u);
}

TEST_F(news, OnlyDrillsMarkedAsActivityAreRecordedAndShowAwards) {
    constexpr uint32_t kPoints = 100000;
    // The two drills differ in whether they count as an activity. The same awards are sent for
    // both, so the popup depends on the drill alone.
    for (const auto& [drill, counts] : {std::pair(20001u, false), std::pair(10001u, true)}) {
        Client::Current()->Reset();
        StartOfflineMatch(client, {.roles = {me().CaptainID()}});
        Push(ExitGameRespID, msg::ExitGameResp{.league_type = msg::LeagueType::LT_PRACTISE,
                                               .exit_type = msg::ExitMatchType::EMT_END,
                                               .awards = {{4011, 1}, {2, 200}, {4022, 0}, {kPoints, 1500}},
                                               .practice = msg::EndPracticeResp{.id = drill}});
        EXPECT_EQ(me().IsPractiseCompleted(drill), counts);
        EXPECT_EQ(client.IsShown("GoodsAcquirePopup(Clone)"), counts);
        if (!counts) continue;
        // The last award in the list that can be shown is the second one, with 200. After it come
        // goods with the number 0 and the points, and both are passed over.
        EXPECT_EQ(client.TextOf("GoodsAcquirePopup(Clone)/Window/Goods"), "×200") << "It shows the last award.";
    }
}

TEST_F(news, OnlyACareerMatchThatIsGivenUpIsReported) {
    StartOfflineMatch(client, {.roles = {me().CaptainID()}});
    // Giving up a match that was started offline must leave the server without a request.
    MatchMsgCenter::Instance().OptionExitMatch();
    client.Run(0.2);
    EXPECT_TRUE(client.servers().Heard(ExitGameReqID).empty());
    AskForCareerMatch(client);
    RunUntilBegun(client);
    MatchMsgCenter::Instance().OptionExitMatch();
    // The career match is known to the server, so giving it up sends EMT_OPTION. The client
    // doesn't wait for the answer to leave: the match is gone right after.
    EXPECT_EQ(LastRequest<msg::ExitGameReq>(ExitGameReqID).exit_type, msg::ExitMatchType::EMT_OPTION);
    EXPECT_FALSE(Client::Current()->mCurMatch());
}

}  // namespace
}  // namespace hc
