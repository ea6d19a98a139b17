// Whatever a player orders, and whatever goes wrong with the order, it counts once, at the price that he saw, and he
// sees what he got.
//
// Each order and each fault is an entry below, and each pair is a case of its own, such as "orders.Draw_NoAnswer". Only
// "Booking" has no case "NoAnswer".
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "client/account/MainPlayer.h"
#include "schema/Bodies.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;
using enum msg::AppointmentOperationType;

// ---- what the player reads

// Returns the first number in the label's text, or 0. A colour code at the beginning doesn't count.
int NumberAt(TestClient& client, std::string_view path) {
    std::string text = client.IsShown(path) ? client.TextOf(path) : "";
    if (text.starts_with('[')) text.erase(0, text.find(']'));
    const size_t start = text.find_first_of("0123456789");
    return start == text.npos ? 0 : std::stoi(text.substr(start));
}

// Returns whether any label with this path contains these words. Several tips, for example, may be shown at once.
bool Reads(std::string_view path, std::string_view words) {
    return std::ranges::any_of(World::Instance().FindComponents<Label>(), [&](const Label* label) {
        return label->object().path().ends_with(path) && label->text().find(words) != std::string::npos;
    });
}

// ---- the orders

// Other players who are online while the player orders.
using Others = std::vector<std::unique_ptr<BarePlayer>>;

int Money(TestClient& client) {
    const msg::PlayerInfo info = client.servers().account().info;
    return static_cast<int>(info.gold + info.diamond_free + info.coupons);
}

constexpr uint32_t kRenewed = 5003;
constexpr const char* kPrice = "FashionBuy_selectTime(Clone)/Property/Num";

Others PrepareShopping(TestClient& client) {
    EnterHall(client);
    client.servers().Change([](standin::Account& account) { account.Give(11, 500); });
    OpenFromHall(client, "Fashion", "UIFashion");
    return {};
}

Others ChooseClothes(TestClient& client) {
    PrepareShopping(client);
    client.Tap("Offer5003");
    client.Tap(In("UIFashion", "Act"));
    client.RunUntilShown(kPrice);
    return {};
}

Others ChooseRenewal(TestClient& client) {
    PrepareShopping(client);
    client.servers().Change([](standin::Account& account) { account.GiveClothing(kRenewed, 7 * 24 * 3600); });
    client.RunUntilDelivered();
    client.Tap("Offer5003");
    client.Tap(In("UIFashion", "More"));
    client.RunUntilShown(kPrice);
    return {};
}

Others PrepareBasket(TestClient& client) {
    PrepareShopping(client);
    for (const char* piece : {"Offer5022", "Offer5011"}) client.Tap(piece);
    client.Tap(In("UIFashion", "More"));
    client.RunUntilShown(In("FashionBasket", "Window/Foot/Buy"));
    return {};
}

Others PrepareDraw(TestClient& client) {
    EnterHall(client);
    OpenFromHall(client, "Lottery", "UILottery");
    return {};
}

Others PrepareTraining(TestClient& client) {
    EnterHall(client);
    client.servers().Change([](standin::Account& account) { account.Give(2, 9000); });
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.RunUntilShown("Card/Level/Raise");
    return {};
}

Others PrepareRecharge(TestClient& client) {
    PrepareShopping(client);
    // Waits for the account update with the player's new diamonds. If it arrived while the store is open, the store
    // would announce them as a purchase.
    client.Run(1);
    client.Tap(In("UIFashion", "Recharge"));
    client.RunUntilShown("Offer1/Pay");
    return {};
}

// During a match, two friends ask the player to team up. He opens the list of their requests, which replaces the quick
// messages.
Others PrepareBooking(TestClient& client) {
    EnterHall(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    const msg::UserInfo him{.acc_id = MainPlayer::Instance().AccountID()};
    Others friends;
    for (const char* name : {"ann", "bob"}) {
        friends.push_back(std::make_unique<BarePlayer>(name, [&] { client.Frame(); }));
        friends.back()->LogIn();
        friends.back()->platform->Send(AppointmentOperationReqID,
                                       msg::AppointmentOperationReq{.type = AOT_APPOINTMENT,
                                                                    .user_info = him,
                                                                    .league_type = msg::LeagueType::LT_QUALIFYING,
                                                                    .match_type = msg::MatchType::MT_NORMAL});
    }
    client.RunUntil([&] { return NumberAt(client, "countSpr/count") == 2; }, 10, "both friends");
    client.Tap("ButtonTalk");
    client.RunUntilShown("Grid/Message1");
    client.Tap("AppointBtn");
    EXPECT_FALSE(client.IsShown("Grid/Message1"));
    client.Picture("bookings");
    return friends;
}

// Returns how many friends' requests the player has accepted. Takes the higher of two numbers: the acceptances that the
// platform has received, and the requests that the client no longer counts as open.
int Promises(TestClient& client) {
    std::set<std::string> friends;
    for (const std::string& body : client.servers().Heard(AppointmentOperationReqID)) {
        const auto request = Decode<msg::AppointmentOperationReq>(body);
        if (request.type == AOT_ACCEPT_APPOINTMENT) friends.insert(request.user_info->acc_id);
    }
    return std::max(static_cast<int>(friends.size()), 2 - NumberAt(client, "countSpr/count"));
}

enum class Kind {
    bought,
    earned,    // the player has already paid or watched an advert, and must not have to do it twice
    promised,  // a promise to a friend; the account doesn't contain it
};

struct Order {
    const char* name;
    Kind kind;
    msg::MsgID request, answer;
    Others (*prepare)(TestClient&);
    const char* button;
    const char* amount;  // the label with the price or the gain; nullptr if that is 1
    bool (*isSeen)(TestClient&);
};

using enum Kind;
constexpr Order kOrders[] = {
    {"Clothes", bought, BuyStoreGoodsID, BuyStoreGoodsRespID, ChooseClothes, "buyBtn", kPrice,
     [](TestClient& client) { return client.IsShown("Offer5003/Worn") && !client.IsShown(kPrice); }},
    {"Renewal", bought, BuyStoreGoodsID, BuyStoreGoodsRespID, ChooseRenewal, "buyBtn", kPrice,
     [](TestClient& client) { return NumberAt(client, "Offer5003/Owned") >= 13 && !client.IsShown(kPrice); }},
    {"Basket", bought, BuyStoreGoodsID, BuyStoreGoodsRespID, PrepareBasket, "Window/Foot/Buy", "Window/Foot/Total",
     [](TestClient& client) { return client.IsShown("Offer5022/Worn") && client.IsShown("Offer5011/Worn"); }},
    {"Draw", bought, BuyLotteryReqID, BuyLotteryRespID, PrepareDraw, "Draw1/Go", "Draw1/Price",
     [](TestClient& client) { return client.IsShown(In("GoodsLotteryPopup", "Won/Prize")); }},
    {"Training", bought, EnhanceLevelReqID, EnhanceLevelRespID, PrepareTraining, "Card/Level/Raise", "Card/Level/Price",
     [](TestClient& client) { return NumberAt(client, "Card/Level/Name") == 2; }},
    {"Promotion", bought, ImproveQualityReqID, ImproveQualityRespID, PrepareTraining, "Card/Quality/Raise",
     "Card/Quality/Price", [](TestClient& client) { return NumberAt(client, "Card/Quality/Name") == 2; }},
    {"Advert", earned, GetAdAwardReqID, GetAdAwardRespID, PrepareShopping, "UIFashion(Clone)/Advert", "Purse/Gold/Gain",
     [](TestClient&) { return Reads("TipWithTween(Clone)/Info", "Gold ×300"); }},
    {"Recharge", earned, CheckRechargeInfoReqID, CheckRechargeInfoRspID, PrepareRecharge, "Offer1/Pay", "Offer1/Count",
     [](TestClient&) { return Reads("Window/Goods/Goods(Clone)/Count", "×60"); }},
    {"Booking", promised, AppointmentOperationReqID, AppointmentOperationRespID, PrepareBooking, "AppointBox/ButtonOK",
     nullptr, [](TestClient&) { return Reads("PopupMessage/Window/Message", "\""); }},
};

// ---- faults during an order

void CutLine(TestClient& client) {
    client.servers().network().Cut(standin::kPlatformPort);
}

void CutBefore(TestClient& client, const Order& order) {
    client.servers().Replace(order.request, [&client](standin::Line&, const Pack&) { CutLine(client); });
}

void CutAfter(TestClient& client, const Order& order) {
    client.servers().meddler = [&client, &order](standin::Line&, const Pack& request) {
        if (request.MessageID != order.request) return false;
        CutLine(client);
        client.servers().meddler = nullptr;
        return false;
    };
}

// Goods that ChangeOtherThings() changes while the connection is lost: a friend's gift arrives, and jeans expire. No
// order has caused these changes.
constexpr uint32_t kGift = 4001, kJeans = 5032;

void ChangeOtherThings(TestClient& client, uint32_t money) {
    client.servers().Change([money](standin::Account& account) {
        for (const uint32_t currency : {2, 11}) account.Give(currency, money);
        account.Give(kGift, 1);
        account.FindItem(kJeans)->time_left = 1;
    });
}

void Swallow(TestClient& client, const Order& order) {
    client.servers().Swallow(order.request);
}

void Postpone(TestClient& client, const Order& order) {
    client.servers().PostponeUntilReconnection(order.request);
}

struct Trouble {
    const char* name;
    std::chrono::milliseconds delay{};  // of each answer
    void (*strike)(TestClient&, const Order&) = nullptr;
    bool tapsTwice = false;
    std::chrono::milliseconds newsDelay{};  // of updates to the account
    bool changesOtherThings = false;
};

constexpr Trouble kTroubles[] = {
    {"LateAnswer", 6s},
    {"NoAnswer", 24h},
    {"Unheard", {}, Swallow},
    {"CutBefore", {}, CutBefore},
    {"CutAfter", {}, CutAfter},
    {"CutBeforeOtherNews", {}, CutBefore, false, {}, true},
    {"CutAfterOtherNews", {}, CutAfter, false, {}, true},
    {"SlowPlatform", {}, Postpone},
    {"TwoTaps", {}, nullptr, true},
    {"TwoTapsOnSlowLine", 400ms, nullptr, true},
    {"TwoTapsBeforeNews", {}, nullptr, true, 600ms},
};

// ---- the cases

class OrderInTrouble : public testing::Test {
public:
    OrderInTrouble(const Order& order, const Trouble& trouble) : m_order(order), m_trouble(trouble) {}

private:
    void TestBody() override {
        TestSetup setup;
        if (m_trouble.delay > 0s) setup.servers.faults.late[m_order.answer] = m_trouble.delay;
        if (m_trouble.newsDelay > 0s) setup.servers.faults.late[UpdatePlayerDataID] = m_trouble.newsDelay;
        TestClient client(setup);
        for (const char* words : {"Unhandled pack", "OnTimeOut"}) client.log().AllowError(words);
        const Others others = m_order.prepare(client);
        client.servers().Change([](standin::Account& account) { account.GiveClothing(kJeans, 7 * 24 * 3600); });
        client.RunUntilDelivered();
        const auto count = m_order.kind == promised ? Promises : Money;
        int before = count(client);
        int amount = m_order.amount ? NumberAt(client, m_order.amount) : 1;

        if (m_trouble.strike) m_trouble.strike(client, m_order);
        const Vector2 place = client.PlaceOf(client.RunUntilShown(m_order.button));
        client.Tap(m_order.button);
        if (m_trouble.tapsTwice) {
            client.Run(0.15);
            client.Drag(place, place, 0.1);
        }
        if (m_trouble.changesOtherThings) {
            client.RunUntil([&] { return !client.servers().Heard(m_order.request).empty(); }, 60, "his order");
            const int gift = m_order.kind == bought ? 2000 : 0;  // more than any price
            ChangeOtherThings(client, gift);
            before += 2 * gift;
        }
        WaitForIt(client, others, [&] { return count(client) != before; });
        client.Run(0.3);
        client.Picture(Format("{0}_{1}", m_order.name, m_trouble.name));
        client.Run(8);
        if (amount == 0) amount = NumberAt(client, m_order.amount);  // the gain of an advert is known only afterwards
        EXPECT_NE(amount, 0);
        EXPECT_EQ(count(client) - before, m_order.kind == bought ? -amount : amount);
        if (m_order.kind == promised) AnswerNextFriend(client);
    }

    // Accepts the second friend's request. One tap must be enough, whatever went wrong with the first friend's request.
    void AnswerNextFriend(TestClient& client) const {
        client.Tap("PopupMessage/Window/OK");
        client.Tap(m_order.button);
        client.RunUntilGone("countSpr", 8);
    }

    // Waits until the player sees the result. If he could have tapped the button for four seconds, and still sees no
    // result, he orders again.
    void WaitForIt(TestClient& client, const Others& others, const std::function<bool()>& hasArrived) const {
        constexpr double kUsualWait = 4, kLongestWait = 90;
        const double start = Clock::Seconds();
        for (double lastBusy = start; !m_order.isSeen(client); client.Frame()) {
            for (const auto& other : others) {
                if (other->platform->hasEnded()) other->Enter();
            }
            if (Reads("TipWithTween(Clone)/Info", "It went through") && !hasArrived())
                throw Error("He reads that it worked, and it didn't.");
            const double now = Clock::Seconds();
            if (now > start + kLongestWait) throw Error("He never sees what he got.");
            const SceneObject* const button = World::Instance().Find(m_order.button);
            if (!button || !client.IsInReach(*button)) lastBusy = now;
            if (Reads("TipWithTween(Clone)/Info", "It may take half a minute")) lastBusy = now + 30 - kUsualWait;
            if (now < lastBusy + kUsualWait) continue;
            if (m_order.kind == earned) throw Error("He has done his part, and is left without a word.");
            client.Note("---- again");
            client.Tap(m_order.button);
            lastBusy = now;
        }
    }

    const Order& m_order;
    const Trouble& m_trouble;
};

const bool kAreListed = [] {
    for (const Order& order : kOrders) {
        for (const Trouble& trouble : kTroubles) {
            if (order.kind == promised && trouble.delay > 1h) continue;
            testing::RegisterTest("orders", Format("{0}_{1}", order.name, trouble.name).c_str(), nullptr, nullptr,
                                  __FILE__, __LINE__, [&] { return new OrderInTrouble(order, trouble); });
        }
    }
    return true;
}();

}  // namespace
}  // namespace hc
