// A purchase is credited exactly once, whatever breaks on its way from the store to the platform.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/platform/store/PaymentManager.h"
#include "client/ui/Popups.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MsgCouplingConfig.h"
#include "schema/msg/Stores.h"
#include "standin/accounts/Account.h"
#include "tests/playtests/FullDisk.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"

namespace hc {
namespace {

namespace fs = std::filesystem;
using enum msg::MsgID;
using Texts = std::vector<std::string>;

constexpr uint32_t kDiamonds = 330;  // diamonds that Pay(2) brings

class purchase : public testing::Test {
protected:
    // The members are constructed before this body runs, so the phone is already there when the
    // client logs in. The test bodies start with a logged-in player.
    purchase() { LogIn(client); }

    // The script returns true once the order is accepted, which says nothing about the payment. A
    // failed ASSERT leaves only this function, and the calling test goes on.
    void Buy() { ASSERT_EQ(RunScript("return SDKStaticManager.Pay(2, function() end)"), "true"); }
    // Takes the same way through the bridge as a real message, and needs no open order. The tests
    // let at least a frame pass before they look at the effect.
    void FromStore(const char* function, std::string text) {
        PhoneBridge::Instance().Send("PlatformCallbackMessage", function, std::move(text));
    }
    // Read from the server's account, so it can be ahead of what the client knows. ExpectSettled
    // compares the two.
    uint32_t Credited() { return client.servers().account().info.coupons; }
    // Covers only the account that is logged in. For receipts of another player, ask Receipts::Of
    // with his ID.
    std::vector<Receipt> Kept() { return Receipts::Instance().Of(MainPlayer::Instance().AccountID()); }
    // The servers outlive a restart of the client, so this list also has the requests from before
    // it. Swallowed requests are in it too.
    std::vector<msg::CheckRechargeInfoReq> Requests() {
        std::vector<msg::CheckRechargeInfoReq> all;
        for (const std::string& body : client.servers().Heard(CheckRechargeInfoReqID)) {
            all.push_back(Decode<msg::CheckRechargeInfoReq>(body));
        }
        return all;
    }
    Texts Shown() {
        Texts receipts;
        for (const auto& request : Requests()) receipts.push_back(*request.pf + " " + *request.pay_token);
        return receipts;
    }
    void CutLine() { client.servers().network().Cut(standin::kPlatformPort); }
    // The client runs on during the change, so whatever it remembers about open orders meets the
    // next player. Several tests depend on that.
    void ChangeAccount(std::string_view address) {
        RunScript("SDKStaticManager.LoginOut()");
        client.RunUntilScene("Startup");
        client.Run(1);
        client.Tap("Account/logout");
        SignIn(client, address, "lay-up");
        LogIn(client);
    }
    // Restarts the client. That is as good as killing it, because it writes nothing about a purchase when it quits.
    void StartAgain(const std::function<void()>& meanwhile = {}) {
        const auto files = [&] {
            return std::pair(ReadFile(client.home() / "receipts.json"), ReadFile(client.home() / "phone.xml"));
        };
        // Both files are compared across Quit. If quitting saved anything about a purchase, a
        // restart would no longer stand for a killed client, and this check would fail.
        const auto before = files();
        client.Quit();
        EXPECT_EQ(files(), before);
        // Runs while the client is stopped. A test must prepare answers to kept receipts here,
        // because the login below already sends them.
        if (meanwhile) meanwhile();
        client.Start();
        phone.Attach();
        LogIn(client);
    }
    // The argument is the account's total, not the gain: after two purchases it is 660. The wait
    // ends at that total or above, so a double credit doesn't time out but fails in the comparison
    // below. With 0, only the kept receipts are waited for.
    void ExpectSettled(uint32_t diamonds) {
        client.RunUntil([&] { return Credited() >= diamonds && Kept().empty(); }, 60, "the diamonds");
        // Lets messages that are still under way arrive, so that a second credit would show up
        // before the comparison.
        client.RunUntilDelivered();
        EXPECT_EQ(Credited(), diamonds);
        EXPECT_EQ(MainPlayer::Instance().DiamondBuy(), diamonds);
        // The scripted store's receipts begin with this prefix, so finding none means that the
        // store has let go of them as well. A missing file counts as none.
        EXPECT_EQ(ReadFile(client.home() / "phone.xml").value_or("").find("scripted:"), std::string::npos);
    }

    // The order matters: the phone is constructed after the client and destroyed before it.
    TestClient client;
    TestPhone phone;
};

TEST_F(purchase, IsCreditedAndReportedOnce) {
    RunScript("MainPlayer.Instance:getItemsInfo()");
    client.Frame();
    // This price list has code 1, while the lists that the client accepts in other tests have code
    // 0. So the $2 must not replace the price known before. The numbers come as strings here and
    // as plain numbers elsewhere, and both forms are understood.
    FromStore("PlatformCallback",
              R"({"pat": "2", "action": "4", "params": "{\"code\": 1, \"halfcourt.diamonds300\": \"$2\"}"})");
    client.Frame();
    EXPECT_EQ(RunScript("return MainPlayer.Instance:getPayItemPrice(2)"), "Free");

    RunScript("MainPlayer.Instance:Pay(2)");
    ExpectSettled(kDiamonds);
    const std::string account = MainPlayer::Instance().AccountID();
    EXPECT_EQ(phone.Heard("LoginPay.pay"),
              Texts{R"(halfcourt.diamonds300, 0, {"AccountID":")" + account +
                    R"(","evaluation":"1","serverid":"1","currencyCode":"USD","amount":"1",)"
                    R"("chargeid":"halfcourt.diamonds300","ag_type":"fixed"}, 2)"});
    // Must be an ASSERT, because the next line reads the first element.
    ASSERT_EQ(Requests().size(), 1u);
    const msg::CheckRechargeInfoReq request = Requests()[0];
    EXPECT_EQ(std::tie(*request.acc_id, *request.pf, *request.zoneid, request.action_type),
              std::tuple(account, "google", "1", 1u));
    EXPECT_EQ(request.appid->size(), 10u);
    EXPECT_EQ(request.appid->find_first_not_of("0123456789"), std::string::npos) << *request.appid;
    // The token is sent to the platform but must never get into the log.
    EXPECT_EQ(client.log().Count(*request.pay_token), 0u);

    // The store reports the same purchase again.
    FromStore("onAndroidPayResultSuccess", *request.pay_token);
    client.Run(0.5);
    ExpectSettled(kDiamonds);
    // Still one entry in total, so the repeated receipt was neither credited nor reported again.
    EXPECT_EQ(phone.Heard("Analytics.pay"), Texts{"4.99, 2, 300"});
}

TEST_F(purchase, DoubleTapOrdersOnceAndLaterWaitsCanTimeOut) {
    // A silenced call is recorded but gets no answer, so the test itself decides when and how the
    // payment ends.
    phone.Silence("LoginPay.pay");
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Recharge"));
    // The place is taken before the first tap. The second tap is a drag from this place to itself,
    // which works on bare coordinates even if something covers the button by then.
    const Vector2 place = client.PlaceOf(client.RunUntilShown("Offer2/Pay"));
    client.Tap("Offer2/Pay");
    client.Run(0.2);
    client.Drag(place, place, 0.1);
    EXPECT_EQ(phone.Heard("LoginPay.pay").size(), 1u);
    client.Run(20);  // the player takes his time to pay
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:1");
    ExpectSettled(kDiamonds);
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));

    client.Tap("Offer2/Pay");
    // A gift from the server opens a popup in the middle of the payment. It appears, but the wait
    // for the store must keep it out of reach.
    client.servers().Change([](standin::Account& account) { account.Give(GlobalConst::COUPONS_ID, 5); });
    const SceneObject& gift = client.RunUntilShown(In("GoodsAcquirePopup", "Window/OK"));
    EXPECT_FALSE(client.IsInReach(gift)) << "He is still paying.";
    FromStore("onAndroidPayResultFailed", "0|cancelled");
    client.Run(0.3);
    // The wait for the store lasted 20 seconds above without giving up. Once the payment has
    // ended, an ordinary wait must time out again, here within 6 seconds.
    CommonFunction::ShowWaitUI();
    // Empties what has been told so far, so that the search below finds only a new message.
    client.Tell();
    client.Run(6);
    EXPECT_NE(client.Tell().find(CommonFunction::GetConstString("WT_RSP_TIMEOUT")), std::string::npos);
}

TEST_F(purchase, SurvivesDisconnectAtAnyMoment) {
    uint32_t diamonds = 0;
    // At -1 the line is already cut when the order is made, at 0 it is cut right after the order,
    // and at 1 and 2 that many frames later. The total grows by 330 each time, up to 1320.
    for (int frames = -1; frames < 3; ++frames) {
        SCOPED_TRACE(frames);
        if (frames < 0) {
            CutLine();
            client.Run(0.1);
        }
        Buy();
        for (int i = 0; i < frames; ++i) client.Frame();
        if (frames >= 0) CutLine();
        ExpectSettled(diamonds += kDiamonds);
    }
}

TEST_F(purchase, IsNotCreditedAgainWhenOnlyTheAnswerWasLost) {
    Buy();
    // One frame sends the receipt. Then only the clock moves, so the servers handle the request
    // while the client has no frame to read the answer. That gives the wanted state: credited
    // there, still kept here.
    client.Frame();
    client.clock().Advance(0.1);
    ASSERT_EQ(Credited(), kDiamonds);
    ASSERT_EQ(Kept().size(), 1u);
    EXPECT_EQ(fs::status(client.home() / "receipts.json").permissions(),
              fs::perms::owner_read | fs::perms::owner_write);
    StartAgain();
    ExpectSettled(kDiamonds);
    // The second request is the kept receipt, sent again after the login. The platform recognises
    // it and credits nothing.
    EXPECT_EQ(Requests().size(), 2u);
}

TEST_F(purchase, SurvivesRestartWhileOnlyStoreHasReceipt) {
    // No frame passes between the order and the restart, so the client has not taken the receipt
    // yet. It has to get it from the store afterwards.
    Buy();
    StartAgain();
    ExpectSettled(kDiamonds);
}

TEST_F(purchase, SurvivesRestartAfterClientSavedReceipt) {
    for (const bool storeHasIt : {true, false}) {
        const uint32_t before = Credited();
        // With true, the store is told that the receipt is kept but does nothing, so after the
        // restart the same receipt comes from the store and from the client's file and must count
        // once. With false, the normal handling applies and only the file has it.
        phone.Replace("LoginPay.onReceiptKept", storeHasIt ? [] { return PhoneValue(); } : TestPhone::Answer());
        // Swallow takes away one request. Without it, the purchase would be settled before the
        // restart.
        client.servers().Swallow(CheckRechargeInfoReqID);
        Buy();
        client.Run(0.3);
        ASSERT_EQ(Credited(), before);
        phone.Replace("LoginPay.onReceiptKept", {});
        StartAgain();
        ExpectSettled(before + kDiamonds);
    }
}

TEST_F(purchase, StoreKeepsReceiptUntilClientCanSaveIt) {
    const fs::path obstacle = client.home() / "receipts.json.new";
    // New receipts are first written under this name. A directory with something in it can't be
    // overwritten or simply removed, so saving fails until the test clears it away during the
    // restart.
    fs::create_directories(obstacle / "full");
    client.log().ExpectError("The receipts can't be saved");
    client.servers().Swallow(CheckRechargeInfoReqID);
    Buy();
    client.Run(0.3);
    StartAgain([&] { fs::remove_all(obstacle); });
    ExpectSettled(kDiamonds);
}

TEST_F(purchase, ARefusedReceiptStaysAndBlocksNoLaterOne) {
    const auto isTold = [&] { return client.Tell().find("Please don't pay again") != std::string::npos; };
    FromStore("onIOSPayResultSuccess", "forged");
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:1");
    client.RunUntil([&] { return Credited() == kDiamonds && Kept().size() == 1; }, 1, "the answers");
    client.Run(0.3);
    EXPECT_TRUE(isTold());
    client.Tap("PopupMessage/Window/OK");
    // Kept receipts are sent after each entry, so a cut line is the quickest way to have the
    // refused one sent again.
    CutLine();
    client.RunUntil([&] { return Requests().size() > 2; }, 60, "the next entry");
    client.Run(1);
    EXPECT_FALSE(isTold()) << "Only the first refusal of a receipt is shown.";
    // The refused receipt doesn't hold up the valid one behind it. The prefix tells which store
    // the receipt came from.
    EXPECT_EQ(Shown(), (Texts{"iap forged", "google scripted:halfcourt.diamonds300:1", "iap forged"}));
    ASSERT_EQ(Kept().size(), 1u);
    EXPECT_EQ(Kept()[0].token, "forged");
}

TEST_F(purchase, RefusalDuringMatchIsShownAfterIt) {
    // Tell returns only what is new since the last call. The texts are collected here so that one
    // that arrives together with another isn't missed.
    std::string told;
    const auto isTold = [&](const char* what) {
        told += client.Tell();
        return told.find(what) != std::string::npos;
    };
    ClientStatus::Instance().curClientState = ClientState::gaming;
    FromStore("onIOSPayResultSuccess", "forged");
    client.RunUntil([&] { return isTold("received CheckRechargeInfoRsp"); }, 20, "the refusal");
    client.Run(0.5);
    EXPECT_FALSE(isTold("Please don't pay again"));
    ClientStatus::Instance().curClientState = ClientState::none;
    CutLine();
    // The message held back during the match isn't delivered later by itself. It takes another
    // refusal, which the new entry brings about.
    client.RunUntil([&] { return isTold("Please don't pay again"); }, 60, "the message after the next refusal");
}

// The platform may first have to ask the store about the receipt.
TEST_F(purchase, ThePlatformMayTakeHalfAMinuteToCheckAReceipt) {
    standin::Line* line = nullptr;
    // Keeps the connection instead of answering, so that the test can answer by hand at a moment
    // of its choice. Replace applies to one request, and later ones are handled normally again.
    client.servers().Replace(CheckRechargeInfoReqID, [&](standin::Line& asked, const Pack&) { line = &asked; });
    Buy();
    client.Run(25);
    ASSERT_EQ(Requests().size(), 1u);
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 1u) << "The connection isn't lost.";
    // An answer without an error confirms the receipt, though this one credits nothing. That is
    // why the total below is 330 after two purchases.
    line->Send(CheckRechargeInfoRspID, msg::CheckRechargeInfoRsp{.acc_id = MainPlayer::Instance().AccountID()});
    client.RunUntilDelivered();
    EXPECT_TRUE(Kept().empty());

    client.servers().Swallow(CheckRechargeInfoReqID);
    Buy();
    ExpectSettled(kDiamonds);
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 2u) << "Without an answer, the connection is lost.";
}

// The same if a table makes the network wait for the answer.
TEST_F(purchase, AnOldReceiptMayTakeLongWithoutDisturbingThePlayer) {
    client.servers().Swallow(CheckRechargeInfoReqID);
    Buy();
    client.Run(0.3);
    // The receipt goes out during the login, so this request has to be swallowed before the client
    // starts.
    StartAgain([&] { client.servers().Swallow(CheckRechargeInfoReqID); });
    ConfigManager::GetConfig<MsgCouplingConfig>()->mapMsgs.InsertOrAssign(CheckRechargeInfoReqID,
                                                                          {{CheckRechargeInfoRspID}, true});
    client.servers().Swallow(CheckRechargeInfoReqID);
    CutLine();
    client.RunUntil([&] { return Requests().size() == 3; }, 10, "the old receipt");
    client.Run(20);
    // The three are the first login, the one after the restart and the one after the cut. A fourth
    // would mean that waiting for the old receipt had cost the player his connection.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 3u);
}

TEST_F(purchase, AReceiptWithoutAnswerGoesLastAfterReconnectionAndRestart) {
    std::string silent;
    // Returning true keeps the request from the servers, and false lets it through. The first
    // token seen is remembered, and from then on each request with it stays without an answer.
    client.servers().meddler = [&](standin::Line&, const Pack& request) {
        if (request.MessageID != CheckRechargeInfoReqID) return false;
        const std::string token = *request.Deserialize<msg::CheckRechargeInfoReq>().pay_token;
        if (silent.empty()) silent = token;
        return token == silent;
    };
    Buy();
    client.Run(1);
    Buy();
    client.RunUntil([&] { return Credited() == kDiamonds && Kept().size() == 1; }, 60, "the second purchase");
    EXPECT_EQ(Kept()[0].token, silent);

    // The store sends the third receipt while the first one is being checked again. Then the client is killed.
    client.RunUntil([&] { return *Requests().back().pay_token == silent; }, 10, "the first receipt");
    Buy();
    client.Run(1);
    ASSERT_EQ(Credited(), kDiamonds);
    StartAgain();
    // Ten seconds are enough only if the silent receipt goes last after the restart. In front, it
    // would hold up the third one.
    client.RunUntil([&] { return Credited() == 2 * kDiamonds; }, 10, "the third purchase");
    client.servers().meddler = {};
    CutLine();
    ExpectSettled(3 * kDiamonds);
}

// Otherwise he couldn't play any more, not even after a restart, because his receipts are sent after each entry.
TEST_F(purchase, APlatformThatHangsUpAtAReceiptStillLetsThePlayerIn) {
    bool isFaulty = true;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        if (!isFaulty || request.MessageID != CheckRechargeInfoReqID) return false;
        line.HangUp();
        return true;
    };
    Buy();
    for (const bool restarts : {false, true}) {
        SCOPED_TRACE(restarts);
        if (restarts) StartAgain();
        // The first minute gives the client time to stop trying. In the second, not a single
        // further request may follow, or the player would be thrown out again and again.
        client.Run(60);
        EXPECT_FALSE(client.IsShown("PopupMessage1"));
        const size_t requests = Requests().size();
        client.Run(60);
        EXPECT_EQ(Requests().size(), requests);
    }
    // Nor does he have to restart the game once the platform works again.
    const size_t requests = Requests().size();
    // After ten minutes and a new entry, the client tries once more. The platform hangs up again,
    // and the two minutes that follow show that this starts no new series.
    client.clock().Skip(std::chrono::minutes(10));
    CutLine();
    client.RunUntil([&] { return Requests().size() > requests; }, 60, "another request");
    client.Run(120);
    EXPECT_EQ(Requests().size(), requests + 1);
    isFaulty = false;
    StartAgain();
    ExpectSettled(kDiamonds);
}

// The store sells each product only once until the client calls consumeItems, which concerns all purchases.
TEST_F(purchase, PurchasesAreConsumedWhenAllAreConfirmed) {
    // Counts from the beginning of the test, across restarts, so the expectations below are
    // running totals.
    const auto consumptions = [&] { return phone.Heard("LoginPay.consumeItems").size(); };
    standin::Line* line = nullptr;
    client.servers().Replace(CheckRechargeInfoReqID, [&](standin::Line& asked, const Pack&) { line = &asked; });
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:1");
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:2");
    client.Run(0.5);
    // The first replacement is used up by receipt 1. This one catches receipt 2, which the client
    // sends once the first is confirmed, and line then points to the connection that asked for it.
    client.servers().Replace(CheckRechargeInfoReqID, [&](standin::Line& asked, const Pack&) { line = &asked; });
    const auto confirm = [&] {
        line->Send(CheckRechargeInfoRspID, msg::CheckRechargeInfoRsp{.acc_id = MainPlayer::Instance().AccountID()});
        client.RunUntilDelivered();
    };
    confirm();
    EXPECT_EQ(consumptions(), 0u) << "The second one isn't confirmed yet.";

    // The player is paying while the second one is confirmed. Then he cancels.
    phone.Silence("LoginPay.pay");
    Buy();
    confirm();
    EXPECT_EQ(consumptions(), 0u) << "This payment may have succeeded a moment ago.";
    FromStore("onAndroidPayResultFailed", "0|cancelled");
    client.Run(0.3);
    EXPECT_EQ(consumptions(), 1u);

    phone.Replace("LoginPay.pay", {});
    Buy();
    // Only this purchase is credited by the servers. The two receipts confirmed by hand brought
    // nothing, so the total is 330.
    ExpectSettled(kDiamonds);
    EXPECT_EQ(consumptions(), 2u);
    FromStore("onIOSPayResultSuccess", "forged");
    client.Run(0.5);
    EXPECT_EQ(consumptions(), 2u) << "A refused receipt may still be accepted later.";
}

// A consumption may fail, for example because the phone is offline. Then the store refuses the next order at once.
TEST_F(purchase, AProductThatWasntConsumedCanBeBoughtAtTheSecondTry) {
    const auto consumptions = [&] { return phone.Heard("LoginPay.consumeItems").size(); };
    Buy();
    ExpectSettled(kDiamonds);
    ASSERT_EQ(consumptions(), 1u);
    StartAgain();
    phone.Silence("LoginPay.pay");
    const auto refuseOrder = [&] {
        // The refusal follows the order without a frame in between. The player can't have paid in
        // that time, so the client takes it as a sign that an old purchase still has to be
        // consumed.
        Buy();
        FromStore("onAndroidPayResultFailed", "7|owned");
        client.Run(0.5);
    };
    refuseOrder();
    EXPECT_EQ(consumptions(), 2u);

    Buy();
    // After 31 seconds without an answer, the player can order again, but the first order is still
    // open. The refusal then concerns the second one and proves nothing about the first.
    client.Run(31);
    refuseOrder();
    EXPECT_EQ(consumptions(), 2u) << "The payment for the open order may have succeeded.";
}

// On a phone, the game has no frames while the store's own window is open. The player pays there, the store reports an
// error, and delivers later. If the purchase were consumed before, he would get nothing for his money.
TEST_F(purchase, AFailureAfterTheStoresWindowConsumesNothing) {
    const auto consumptions = [&] { return phone.Heard("LoginPay.consumeItems").size(); };
    const auto failInStore = [&] {
        // These 20 seconds between order and failure are what makes the difference to a refusal at
        // once: the player had time to pay.
        client.GoToBackground(20);
        FromStore("onAndroidPayResultFailed", "7|error");
        client.Run(0.5);
    };
    phone.Silence("LoginPay.pay");
    Buy();
    failInStore();
    EXPECT_EQ(consumptions(), 0u);
    // Taken alone, this order with its immediate refusal would lead to a consumption, as in the
    // test before. The failure in the store's window just before it must prevent that.
    Buy();
    FromStore("onAndroidPayResultFailed", "7|owned");
    client.Run(0.5);
    EXPECT_EQ(consumptions(), 0u) << "He tries again, and the store refuses because he has paid.";

    // The same if an earlier purchase is confirmed meanwhile.
    standin::Line* line = nullptr;
    client.servers().Replace(CheckRechargeInfoReqID, [&](standin::Line& asked, const Pack&) { line = &asked; });
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:1");
    client.Run(0.5);
    // The new order is open when the earlier receipt is confirmed. So no receipt is left, and yet
    // nothing may be consumed.
    Buy();
    line->Send(CheckRechargeInfoRspID, msg::CheckRechargeInfoRsp{.acc_id = MainPlayer::Instance().AccountID()});
    client.RunUntilDelivered();
    failInStore();
    EXPECT_EQ(consumptions(), 0u);

    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:2");
    ExpectSettled(kDiamonds);
    EXPECT_EQ(consumptions(), 1u);
}

// The store may refuse a product in its own window, because a consumption has failed. For the client, that is a failure
// like any other. So it consumes again a minute after each login, unless a payment may still be delivered.
TEST_F(purchase, AMinuteAfterALoginPurchasesAreConsumedAgainUnlessAPaymentMayBeDue) {
    const auto consumptions = [&] { return phone.Heard("LoginPay.consumeItems").size(); };
    // Long waits run at 4 frames per second, so 70 seconds take 280 frames instead of 2100.
    // Afterwards the rate goes back to 30.
    const auto run = [&](double seconds) {
        client.setup.framesPerSecond = 4;
        client.Run(seconds);
        client.setup.framesPerSecond = 30;
    };
    const auto failInStore = [&] {
        Buy();
        client.GoToBackground(20);
        FromStore("onAndroidPayResultFailed", "7|error");
        run(0.5);
    };
    const struct {
        const char* what;
        std::function<void()> act;  // after the login
        // The difference that the case makes, not the running total.
        size_t consumptions;        // 70 s later
    } kCases[] = {
        {"nothing else", [] {}, 1},
        {"a refusal before the login",
         [&] {
             // After a restart, the failed payment no longer holds back the consumption. After a
             // mere change of account, as in the last case, it does.
             failInStore();
             StartAgain();
         },
         1},
        {"a reconnection",
         [&] {
             // The new entry after 30 seconds neither prevents the consumption nor adds a second
             // one, though 100 seconds pass in all.
             run(30);
             CutLine();
         },
         1},
        {"a phone call",
         [&] {
             // Time in the background must not count towards the minute. If it did, the purchases
             // would be consumed as soon as the client returned. As it is, only 40 seconds have
             // passed when the refused receipt arrives, and that receipt then stops the
             // consumption.
             client.GoToBackground(100);
             run(40);
             FromStore("onAndroidPayResultSuccess", "forged");
         },
         0},
        {"an order that has failed", failInStore, 0},
        {"an order at the last moment",
         [&] {
             // At 40 seconds the minute isn't over, so the new order is still in time to hold back
             // the consumption.
             run(40);
             Buy();
         },
         0},
        {"a pending payment of somebody else",
         [&] {
             Buy();
             ChangeAccount("bob@example.org");
         },
         0},
        {"an order of somebody else that has just failed",
         [&] {
             failInStore();
             ChangeAccount("bob@example.org");
         },
         0},
    };
    for (const auto& [what, act, expected] : kCases) {
        SCOPED_TRACE(what);
        StartAgain();
        phone.Silence("LoginPay.pay");
        const size_t before = consumptions();
        act();
        run(70);
        EXPECT_EQ(consumptions(), before + expected);
        // Ends an order that the case may have left open. Together with the removal of the kept
        // receipts, this keeps one case from influencing the next.
        FromStore("onAndroidPayResultFailed", "0|cancelled");
        run(0.5);
        // Kept returns a copy, so removing receipts doesn't disturb the loop.
        for (const Receipt& receipt : Kept()) Receipts::Instance().Remove(receipt.account, receipt.token);
    }
    // The store has delivered nothing for five minutes after that failure.
    const size_t before = consumptions();
    // With the 70 seconds of the last case, this makes more than 310 seconds since the failure,
    // which is past the five minutes.
    run(240);
    EXPECT_EQ(consumptions(), before + 1);
}

// The platform may refuse a receipt for ever, for example because it has credited it before, and the response was lost.
TEST_F(purchase, AReceiptRefusedOnFiveDaysNoLongerStopsConsumption) {
    const auto consumptions = [&] { return phone.Heard("LoginPay.consumeItems").size(); };
    const auto enterAgain = [&](int hours) {
        client.setup.framesPerSecond = 4;
        client.Run(10);  // so that the player isn't asked whether to reconnect
        client.setup.framesPerSecond = 30;
        // Moves the date and not just the running time, because refusals are counted by days.
        client.clock().SetDateForward(std::chrono::hours(hours));
        const size_t requests = Requests().size();
        CutLine();
        client.RunUntil([&] { return Requests().size() > requests; }, 60, "the receipt");
        client.RunUntilDelivered();
    };
    uint32_t diamonds = 0;
    const auto buy = [&] {
        Buy();
        // The forged receipt stays throughout, so one kept receipt, and not none, means that the
        // new purchase is settled.
        client.RunUntil([&] { return Kept().size() == 1 && Credited() > diamonds; }, 10, "the diamonds");
        client.RunUntilDelivered();
        EXPECT_EQ(Credited(), diamonds += kDiamonds);
    };
    FromStore("onAndroidPayResultSuccess", "forged");
    client.Tap("PopupMessage/Window/OK");
    // The first refusal is on day 1, and these follow on days 2, 3 and 4 and once more on day 4.
    // That makes five refusals but only four days, so the receipt still stops the consumption.
    for (const int hours : {24, 24, 24, 0}) enterAgain(hours);
    buy();
    EXPECT_EQ(consumptions(), 0u) << "The platform may be at fault, for example over a weekend.";

    // This brings the fifth day. The earlier days must have been saved, since the client is
    // restarted in between.
    StartAgain([&] { client.clock().SetDateForward(std::chrono::hours(24)); });
    buy();
    EXPECT_EQ(consumptions(), 1u);

    // The receipt is still sent. When the platform begins to check it, it may be valid after all.
    client.servers().Refuse<msg::CheckRechargeInfoRsp>(CheckRechargeInfoReqID, CheckRechargeInfoRspID,
                                                       msg::ErrorID::RECHARGEINFO_CHECKING);
    enterAgain(24);
    EXPECT_EQ(Shown().back(), "google forged");
    buy();
    // The answer that the receipt is being checked makes it count as unsettled again. So the
    // purchase just confirmed leads to no consumption, and the total stays at 1.
    EXPECT_EQ(consumptions(), 1u);
}

// If the network module sent a receipt again, the second answer would be taken for the next receipt's.
TEST_F(purchase, TheNetworkSendsNoReceiptAgainByItself) {
    ConfigManager::GetConfig<MsgCouplingConfig>()->mapMsgs.InsertOrAssign(CheckRechargeInfoReqID,
                                                                          {{CheckRechargeInfoRspID}, true});
    client.servers().Swallow(CheckRechargeInfoReqID);
    Buy();
    client.Run(0.3);
    CutLine();
    ExpectSettled(kDiamonds);
    // One is the swallowed request and one the client's own repetition after the new entry. A
    // third would come from the network module.
    EXPECT_EQ(Requests().size(), 2u);
}

TEST_F(purchase, LateReceiptsAreKeptForTheirBuyer) {
    phone.Silence("LoginPay.pay");
    Buy();
    client.Run(31);  // until the player can order again
    Buy();
    const std::string buyer = MainPlayer::Instance().AccountID();
    ChangeAccount("other@example.org");
    ASSERT_NE(MainPlayer::Instance().AccountID(), buyer);

    // The buyer has ordered twice, so receipts 1 and 2 are his. The store reports receipt 1 twice, but it counts once.
    // Receipt 3 goes to the player who is logged in now.
    for (const char* number : {"1", "1", "2", "3"}) {
        FromStore("onAndroidPayResultSuccess", Format("scripted:halfcourt.diamonds300:{0}", number));
    }
    client.Run(1);
    // Receipts 1 and 2 are stored but not sent, because their buyer isn't logged in.
    EXPECT_EQ(Shown(), Texts{"google scripted:halfcourt.diamonds300:3"});
    EXPECT_EQ(Receipts::Instance().Of(buyer).size(), 2u);
}

// Ann's payment is pending, since a parent must approve it. Meanwhile Bob logs in on the same device, and pays at once.
// Ann's payment is approved while she isn't logged in.
TEST_F(purchase, PendingPaymentBringsNothingToTheNextPlayerOnThisDevice) {
    ChangeAccount("ann@example.org");
    phone.Silence("LoginPay.pay");
    Buy();
    phone.Replace("LoginPay.pay", {});
    ChangeAccount("bob@example.org");
    Buy();
    ExpectSettled(kDiamonds);
    StartAgain();  // now a third player is logged in
    // Ann's is the only order still open, and it has survived the restart, so the receipt is hers.
    // Its product brings 60 diamonds, which can't be confused with Bob's 330.
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds60:1");
    client.Run(1);
    // The total of 0 shows that the player who happens to be logged in got nothing.
    ExpectSettled(0);
    ChangeAccount("ann@example.org");
    ExpectSettled(60);
}

// While Bob is paying on Ann's device, the store reports a failure. It doesn't say whose payment has failed.
TEST_F(purchase, AfterAFailureTheReceiptBelongsToWhoeverOrderedLast) {
    // Two orders are open, and the failure closes one of them. A cancellation or a refusal within
    // half a second points to Bob's order, so the receipt is Ann's. After another failure, the
    // receipt is taken for Bob's if it comes soon, and for Ann's if it comes ten minutes later.
    const struct {
        double seconds;  // from Bob's order to the failure
        const char* failure;
        double minutes;  // from the failure to the receipt
        bool restarts;
        bool isBobs;
    } kCases[] = {
        {5, "1|declined", 1, false, true},    // a parent has declined Ann's payment, and Bob's succeeds
        {5, "1|declined", 1, true, true},     // the phone needed the memory
        {5, "1|declined", 10, false, false},  // Bob's card was declined, and Ann's payment approved
        {5, "0|cancelled", 1, false, false},  // Bob has cancelled, and Ann's payment was approved
        {0.5, "7|pending", 1, false, false},  // Bob can't order what Ann has ordered, and her payment was approved
    };
    int number = 0;
    for (const auto& [seconds, failure, minutes, restarts, isBobs] : kCases) {
        SCOPED_TRACE(Format("{0} {1} {2}", failure, minutes, restarts));
        phone.Silence("LoginPay.pay");
        ChangeAccount("ann@example.org");
        const std::string ann = MainPlayer::Instance().AccountID();
        Buy();
        ChangeAccount("bob@example.org");
        const std::string bob = MainPlayer::Instance().AccountID();
        Buy();
        // Each case adds two orders, so an odd number means that one of them never reached the
        // store.
        ASSERT_EQ(phone.Heard("LoginPay.pay").size() % 2, 0u) << "Bob needn't wait for Ann's order.";
        client.Run(seconds);
        FromStore("onAndroidPayResultFailed", failure);
        client.Run(1);
        if (restarts) {
            client.Restart();
            phone.Attach();
            LogIn(client);
        }
        client.setup.framesPerSecond = 4;
        client.Run(60 * minutes);
        client.setup.framesPerSecond = 30;
        // Without an answer, the receipt stays where it was filed, and the test can see whose it
        // is. Otherwise a receipt of the logged-in player would be confirmed and gone.
        client.servers().Swallow(CheckRechargeInfoReqID);
        // A fresh number for each receipt, because a token seen before might be treated as a
        // repetition.
        FromStore("onAndroidPayResultSuccess", Format("scripted:halfcourt.diamonds300:{0}", ++number));
        client.Run(0.3);
        EXPECT_EQ(Receipts::Instance().Of(isBobs ? bob : ann).size(), 1u);
        EXPECT_EQ(Receipts::Instance().Of(isBobs ? ann : bob).size(), 0u);
        Receipts::Instance().Clear(ann);
        Receipts::Instance().Clear(bob);
        // No order is left over, so the next receipt belongs to the player who is logged in.
        client.servers().Swallow(CheckRechargeInfoReqID);
        FromStore("onAndroidPayResultSuccess", Format("scripted:halfcourt.diamonds300:{0}", ++number));
        client.Run(0.3);
        EXPECT_EQ(Kept().size(), 1u);
        Receipts::Instance().Clear(MainPlayer::Instance().AccountID());
    }
}

TEST_F(purchase, ReceiptFileOfOlderVersionIsRead) {
    const std::string buyer = MainPlayer::Instance().AccountID();
    client.Quit();
    // This format has just a number of open orders, without any details about them. The file is
    // written while the client is stopped, so it is read at the start like one from an earlier
    // run.
    WriteFile(client.home() / "receipts.json", Format(R"({"buyer": "{0}", "openOrders": 1, "receipts": [
        {"account": "{0}", "token": "scripted:halfcourt.diamonds60:1", "pf": "google"}]})",
                                                      buyer));
    client.Start();
    phone.Attach();
    LogIn(client);
    ExpectSettled(60);
    ChangeAccount("other@example.org");
    // One order of the buyer is open, so receipt 2 is his and is kept for him. Receipt 3 finds no
    // open order and goes to the player who is logged in, whose total becomes 60.
    for (const char* number : {"2", "3"}) {
        FromStore("onAndroidPayResultSuccess", Format("scripted:halfcourt.diamonds60:{0}", number));
    }
    ExpectSettled(60);
    EXPECT_EQ(Receipts::Instance().Of(buyer).size(), 1u);
}

// The store is still working on an order when something hides the wait spinner: a reconnection, and then the platform's
// answer to an old receipt, which it refuses again.
TEST_F(purchase, ASecondOrderIsImpossibleUntilTheFirstHasTimedOut) {
    FromStore("onIOSPayResultSuccess", "forged");
    client.Tap("PopupMessage/Window/OK");
    phone.Silence("LoginPay.pay");
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Recharge"));
    client.Tap("Offer2/Pay");
    client.Run(1);
    CutLine();
    client.RunUntil([&] { return Requests().size() == 2; }, 10, "the old receipt");
    client.Run(1);
    // Each tap is a drag from the button's place to itself, so it is made even if the button can't
    // be reached. None of the three may lead to an order.
    for (int tap = 0; tap < 3; ++tap) {
        client.Drag(client.PlaceOf(client.RunUntilShown("Offer2/Pay")),
                    client.PlaceOf(client.RunUntilShown("Offer2/Pay")), 0.1);
        client.Run(5);
    }
    EXPECT_EQ(phone.Heard("LoginPay.pay").size(), 1u);
    // With the seconds above, more than 30 have passed since the order, and the next tap is
    // accepted.
    client.Run(15);
    client.Tap("Offer2/Pay");
    EXPECT_EQ(phone.Heard("LoginPay.pay").size(), 2u);
}

// The servers can't save the accounts, and then stop. The client must still have the receipt.
TEST_F(purchase, IsNotLostWithServersThatCantSaveIt) {
    client.log().AllowError("can't be saved");
    client.log().ExpectError("The last changes to the accounts are lost");
    {
        // The disk is full only within this block. The servers must stop inside it, or they could
        // still save the credit at the end.
        const FullDisk full(client.home() / "standin");
        Buy();
        client.RunUntil([&] { return Credited() == kDiamonds; }, 5, "the diamonds");
        client.Run(1);
        client.servers().Stop();
        // Makes sure that saving was really attempted and refused. Otherwise the test would pass
        // without having tested anything.
        EXPECT_GT(full.refusals(), 0);
    }
    client.servers().Restart();
    client.Restart();
    phone.Attach();
    LogIn(client);
    // The first credit existed only in the memory of the stopped servers. The 330 diamonds can be
    // there now only because the receipt was kept and sent again.
    ExpectSettled(kDiamonds);
}

TEST_F(purchase, PricesUseOnlyCharactersOfTheFont) {
    // On the left is the store's text, on the right what the player sees. Signs that the font
    // lacks become currency codes, set off by a space unless there is one already: "₹449.00"
    // becomes "INR 449.00", and "₺ 199,99" becomes "TRY 199,99". The narrow space U+202F becomes
    // an ordinary one, while U+00A0, $ and € stay.
    const std::pair<const char*, const char*> kPrices[] = {
        {"$4.99", "$4.99"},
        {"4,99\u00A0€", "4,99\u00A0€"},
        {"₹449.00", "INR 449.00"},
        {"₺ 199,99", "TRY 199,99"},
        {"₩6,500", "KRW 6,500"},
        {"₪19.90", "ILS 19.90"},
        {"1\u202F499,00\u00A0₽", "1 499,00\u00A0RUB"},
        {"8,49\u00A0₼", "8,49\u00A0AZN"},
        {"֏1,900", "AMD 1,900"},
        {"20,500៛", "20,500 KHR"},
    };
    for (const auto& [price, shown] : kPrices) {
        FromStore(
            "PlatformCallback",
            Format(R"({"pat": 2, "action": 4, "params": "{\"code\": 0, \"halfcourt.diamonds300\": \"{0}\"}"})", price));
        client.Frame();
        EXPECT_EQ(RunScript("return MainPlayer.Instance:getPayItemPrice(2)"), shown);
    }
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Recharge"));
    client.Run(1);
    client.Picture("price");
}

TEST_F(purchase, ShopShowsPricesThatArriveLateAndTheLogNamesProductsWithout) {
    // Without an answer from the phone, the shop knows only the prices that the test sends.
    phone.Silence("LoginPay.getItemsInfo");
    const auto receive = [&](const char* prices) {
        FromStore("PlatformCallback", Format(R"({"pat": 2, "action": 4, "params": "{\"code\": 0, {0}}"})", prices));
        client.Run(1);
    };
    const auto shown = [&] {
        return Texts{client.TextOf("Offer1/Pay/Text"), client.TextOf("Offer2/Pay/Text"),
                     client.TextOf("Offer3/Pay/Text")};
    };
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Recharge"));
    client.Run(1);
    EXPECT_EQ(shown(), (Texts{"Buy", "Buy", "Buy"}));
    // The same list comes three times, but the log must name each product without a price just
    // once. The unknown product in the list is ignored.
    for (int i = 0; i < 3; ++i) receive(R"(\"halfcourt.diamonds60\": \"8,49 ₼\", \"misspelt\": \"$1\")");
    EXPECT_EQ(shown(), (Texts{"8,49 AZN", "Buy", "Buy"}));
    EXPECT_EQ(client.log().LinesWith("The store has no price for "),
              (Texts{"Warning: The store has no price for halfcourt.diamonds300.",
                     "Warning: The store has no price for halfcourt.diamonds980."}));

    receive(R"(\"halfcourt.diamonds60\": \"8,49 ₼\", \"halfcourt.diamonds300\": \"֏1,900\", )"
            R"(\"halfcourt.diamonds980\": \"61,500៛\")");
    EXPECT_EQ(shown(), (Texts{"8,49 AZN", "AMD 1,900", "61,500 KHR"}));
    client.Picture("prices");
    client.log().Clear();
    // With the prices complete and the shop left open, two more seconds must add no such line to
    // the log.
    client.Run(2);
    EXPECT_EQ(client.log().Count("getPayItemPrice"), 0u);

    client.Tap(In("RechargePopup", "Window/Close"));
    // A new list replaces the old one completely, even while the shop is closed. So the two
    // products that it doesn't mention go back to "Buy".
    receive(R"(\"halfcourt.diamonds60\": \"$5\")");
    client.Tap(In("UIFashion", "Recharge"));
    client.Run(1);
    EXPECT_EQ(shown(), (Texts{"$5", "Buy", "Buy"}));
}

TEST_F(purchase, ShopSaysThatDiamondsCostNothingOnceAllPricesAreFree) {
    phone.Silence("LoginPay.getItemsInfo");
    OpenFromHall(client, "Fashion", "UIFashion");
    const std::string line = In("RechargePopup", "Window/Free");
    for (const char* const last : {"Free", "$4.99"}) {
        SCOPED_TRACE(last);
        // A list without products clears the prices of the round before.
        FromStore("PlatformCallback", R"({"pat": 2, "action": 4, "params": "{\"code\": 0}"})");
        client.Tap(In("UIFashion", "Recharge"));
        client.Run(1);
        const Vector2 place = client.PlaceOf(client.RunUntilShown("Offer1/Pay"));
        std::string prices;
        // The list grows by one product per message, since each message replaces the one before.
        // The line may appear only after the third, and not at all in the round where one product
        // costs $4.99.
        for (const auto& [product, price] : {std::pair{"300", "Free"}, {"60", last}, {"980", "Free"}}) {
            EXPECT_FALSE(client.IsShown(line)) << product;
            prices += Format(R"(, \"halfcourt.diamonds{0}\": \"{1}\")", product, price);
            FromStore("PlatformCallback", Format(R"({"pat": 2, "action": 4, "params": "{\"code\": 0{0}}"})", prices));
            client.Run(1);
        }
        EXPECT_EQ(client.IsShown(line), std::string_view(last) == "Free");
        // The line mustn't push the buttons away from under the player's finger.
        EXPECT_EQ(client.PlaceOf(client.RunUntilShown("Offer1/Pay")), place);
        client.Tap(In("RechargePopup", "Window/Close"));
    }
}

TEST_F(purchase, AnOldReceiptIsNotTakenForThatOfTheOpenOrder) {
    Buy();
    ExpectSettled(kDiamonds);
    phone.Silence("LoginPay.pay");
    Buy();
    // A receipt that is settled already arrives while a new order is open. It must neither close
    // that order nor be reported as its payment, so the count stays at 1 until the new token
    // comes.
    FromStore("onAndroidPayResultSuccess", *Requests().at(0).pay_token);
    client.Run(0.3);
    EXPECT_EQ(phone.Heard("Analytics.pay").size(), 1u);
    FromStore("onAndroidPayResultSuccess", "scripted:halfcourt.diamonds300:1");
    ExpectSettled(2 * kDiamonds);
    EXPECT_EQ(phone.Heard("Analytics.pay").size(), 2u);
}

TEST_F(purchase, DamagedReceiptFileIsRenamedAndPurchaseWorks) {
    // The JSON breaks off inside a token. It can be written while the client runs, because
    // quitting doesn't touch the file.
    const std::string half = R"({"buyer": "", "receipts": [{"token": "SECRET)";
    WriteFile(client.home() / "receipts.json", half);
    client.log().ExpectError("is damaged");
    StartAgain();
    Buy();
    ExpectSettled(kDiamonds);
    EXPECT_EQ(ReadFile(client.home() / "receipts.json.damaged"), half);
    // The error message about the damaged file must not quote its contents, since they may include
    // a token.
    EXPECT_EQ(client.log().Count("SECRET"), 0u);
}

TEST_F(purchase, FailuresShowMessageExceptCancelledPayment) {
    // Tell hands out each message once, so a tip from one case can't be found in the next.
    const auto isTold = [&] {
        client.Run(0.3);
        return client.Tell().find("The payment didn't go through.") != std::string::npos;
    };
    // Android sends the number before the bar and iOS after it. Only the complete form counts as
    // cancelled: "0" without a bar and "2|no number" are failures that the player is told about.
    const std::tuple<const char*, const char*, bool> kCases[] = {
        {"onAndroidPayResultFailed", "0|cancelled", false},
        {"onAndroidPayResultFailed", "1|declined", true},
        {"onAndroidPayResultFailed", "0", true},
        {"onIOSPayResultFailed", "cancelled|2", false},
        {"onIOSPayResultFailed", "2|no number", true},
    };
    for (const auto& [function, text, wantsTip] : kCases) {
        FromStore(function, text);
        EXPECT_EQ(isTold(), wantsTip) << text;
    }

    // Pay still returns true when the phone's call throws, as Buy checks. The failure shows in the
    // message, and no order may be left behind.
    phone.Replace("LoginPay.pay", []() -> PhoneValue { throw Error("There is no store."); });
    Buy();
    EXPECT_TRUE(isTold());
    EXPECT_FALSE(SDKManager::PaymentManager::Instance().rechargData);

    client.Tell();
    SDKManager::PaymentManager::Instance().ShowPayWindow(99);
    client.Run(0.3);
    EXPECT_NE(client.Tell().find(CommonFunction::GetConstString("PAY_CFG_WP")), std::string::npos);
}

TEST_F(purchase, AFailedPaymentIsNotReportedWithTheNextReceipt) {
    phone.Silence("LoginPay.pay");
    Buy();
    FromStore("onAndroidPayResultFailed", "0|cancelled");
    // This receipt comes when no order is open. It is credited all the same, but nothing is
    // reported, because the cancelled order's data must not be used for it.
    FromStore("onIOSPayResultReStore", "scripted:halfcourt.diamonds60:1");
    ExpectSettled(60);
    EXPECT_EQ(phone.Heard("Analytics.pay"), Texts{});
    EXPECT_EQ(RunScript("return SDKStaticManager.Pay(99, function() end)"), "false");
}

}  // namespace
}  // namespace hc
