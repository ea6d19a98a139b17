// Tests the hall as a player uses it, with taps and keys. What he wins and buys stays his, and a refused request
// changes nothing.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/halltables/CareerConfig.h"
#include "client/session/Prompts.h"
#include "client/ui/NativePopups.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"
#include "schema/msg/Goods.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;

// Flint is missing from a new club and joins with the win of section 102. The striped shirt is
// paid with gold, and the band with diamonds.
constexpr uint32_t kJuniper = 1005, kFlint = 1004, kStripedShirt = 5022, kBand = 5003;

// Returns level, money, squad and clothes as the hall's scripts see them.
std::string AccountSummary() {
    // The script joins everything into one line, so two states can be compared as strings. Each
    // role of the squad appears in order as its number and level, followed by the pieces it wears,
    // for example "1005@2 5022 1004@1". A change of order in the squad therefore changes the
    // summary, too.
    return RunScript(R"(
        local account = MainPlayer.Instance
        local words = {account.Name, account.Level, account.Gold, account.DiamondFree, account:GetChapter(1).star_num}
        for _, id in ipairs(Club.Squad()) do
            local role = account:GetRoleInfo(id)
            table.insert(words, id .. "@" .. role.level)
            for _, slot in ipairs(role.fashion_slot_info) do table.insert(words, slot.goods_id) end
        end
        return table.concat(words, " "))");
}

// Plays a section of chapter 1 until it is won, but at most twelve times, since the scripted
// player may lose. It starts and ends in the hall. It doesn't fail by itself if all attempts are
// lost, so callers must check the section afterwards.
void Win(TestClient& client, int section) {
    for (int attempt = 0; attempt < 12 && !MainPlayer::Instance().CheckSectionComplete(1, section); ++attempt) {
        StartSection(client, section);
        RunUntilBegun(client);
        ScriptedPerson(client).PlayToEnd();
        LeaveResults(client);
        // After a win, the career screen shows the gained gold beside the purse for a while. The
        // test waits for it before it goes on, as a popup for a new level may follow.
        const auto isToldOfGold = [&] { return !client.TextOf(In("UICareer", "Purse/Gold/Gain")).empty(); };
        if (MainPlayer::Instance().CheckSectionComplete(1, section)) client.RunUntil(isToldOfGold, 1, "the gain");
        CloseLevelUp(client);
        client.Tap(In("UICareer", "Back"));
    }
}

// Reads the clothes from the running match and not from the account, so it proves that they have
// reached the court. The player with index 0 is the one whom the user controls.
bool WearsStripes(const GameMatch& match) {
    const auto& worn = match.playerMgr->GetPlayerByIndex(0)->m_roleInfo.fashion_slot_info;
    return std::ranges::any_of(worn, [](const auto& slot) { return slot.goods_id == kStripedShirt; });
}

// Follows a new account through the first wins, a training, a change of the squad and a purchase,
// and then compares its state before and after a restart of both sides.
TEST(hall, NewAccountKeepsWinsTrainingAndClothesAfterRestart) {
    // The fixed seed makes names, draws and matches repeatable.
    TestClient client({.servers = {.hashRounds = 10, .seed = 1}});
    SkipToWelcome(client);
    client.Tap(Format("Role{0}", kJuniper));
    client.Type("Form/Name", "Sea Gulls]");
    client.Tap("Form/Start");
    client.Tap("PopupMessage/Window/OK");  // a name can't have a bracket, but the player can correct it
    // The field has kept its text and its focus behind the message, so one key removes the bracket
    // and Return sends the name.
    client.Press(Key::Backspace);
    client.Press(Key::Return);
    client.RunUntilShown(In("UIHall"));
    EXPECT_EQ(client.TextOf("Club/Name"), "Sea Gulls");
    EXPECT_EQ(MainPlayer::Instance().CaptainID(), kJuniper);

    const uint32_t gold = MainPlayer::Instance().Gold();
    Win(client, 101);
    ASSERT_TRUE(MainPlayer::Instance().CheckSectionComplete(1, 101));
    EXPECT_GT(MainPlayer::Instance().Gold(), gold);
    // The label must follow the account, although the gold was won while the hall was closed.
    EXPECT_EQ(client.TextOf(In("UIHall", "Purse/Gold")), std::to_string(MainPlayer::Instance().Gold()));

    // Checked before the win, so that the later check proves where the role came from.
    EXPECT_FALSE(MainPlayer::Instance().HasRole(kFlint));
    Win(client, 102);
    ASSERT_TRUE(MainPlayer::Instance().HasRole(kFlint));

    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.Tap("Card/Level/Raise");
    client.RunUntil([&] { return client.TextOf("Card/Level/Name") == "Level 2"; }, 2, "the next level");
    client.Tap(In("RoleDetail", "Back"));
    client.Run(0.2);
    // The role is dragged from the bench onto the second place, which puts it into the squad.
    client.Drag(client.PlaceOf(client.RunUntilShown(Format("Bench/Role{0}", kFlint))),
                client.PlaceOf(client.RunUntilShown("Places/2AI")));
    client.RunUntil([&] { return client.TextOf("Places/2AI/Name") == "Flint"; }, 2, "the new squad");
    client.Tap(In("UISquad", "Back"));

    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(Format("Offer{0}", kStripedShirt));
    client.Tap(In("UIFashion", "Act"));
    client.Tap(In("FashionBuy_selectTime", "buyBtn"));
    // The mark appears when the purchase is confirmed and the piece is put on, so the test goes on
    // only then.
    client.RunUntilShown(Format("Offer{0}/Worn", kStripedShirt));
    client.Tap(In("UIFashion", "Back"));

    StartSection(client, 101);
    EXPECT_TRUE(WearsStripes(RunUntilBegun(client)));
    ScriptedPerson(client).PlayFor(12);
    client.Picture("shirt");

    const std::string before = AccountSummary();
    // The captain has risen to level 2 and wears the shirt, and Flint stands in the second place
    // with level 1. Without this check, two equally wrong summaries would pass below.
    EXPECT_NE(before.find("1005@2 5022 1004@1"), std::string::npos) << before;
    client.Quit();
    // The servers are restarted as well as the client, so neither can answer from memory. The
    // state has to come from what was saved.
    client.servers().Restart();
    client.Start();
    EnterHall(client);
    EXPECT_EQ(AccountSummary(), before);
}

// A finger moves during a tap: by 0.5, 1 and 2 mm on a phone with a 5-inch screen, which is 62 mm high.
TEST(hall, TapsOfATremblingFingerCount) {
    TestClient client;
    EnterHall(client);
    client.Run(1);
    // Returns whether the tap opens this screen. Goes back then.
    const auto opens = [&](std::string_view target, double mm, std::string_view screen, std::string_view wayOut) {
        const Vector2 place = client.PlaceOf(client.RunUntilShown(target));
        // Turns millimetres into pixels by the height of the screen. On 720 lines, 2 mm are 2 *
        // 720 / 62, or about 23 pixels. The finger moves sideways only.
        client.Drag(place, place + Vector2{static_cast<float>(mm) * client.setup.screen.y / 62, 0});
        client.Run(1);
        // If the screen hasn't opened, there is nothing to leave, so the test stays where it is.
        if (!client.IsShown(In(screen))) return false;
        // An empty way out means that the caller wants to stay on the new screen.
        if (!wayOut.empty()) client.Tap(In(screen, wayOut));
        client.Run(1);
        return true;
    };
    for (const double mm : {0.5, 1.0, 2.0}) {
        SCOPED_TRACE(mm);
        EXPECT_TRUE(opens("Corner/Notices", mm, "HallNotices", "Window/Close"));
        // Asserted rather than expected, since the following taps need this screen.
        ASSERT_TRUE(opens("Solo/Career", mm, "UICareer", ""));
        EXPECT_EQ(opens("Section101", mm, "UICareerSection", "Window/Close"), mm < 2) << "A long one scrolls the list.";
        // The way back is itself a tap with a tremble, so Back buttons are tested as well.
        ASSERT_TRUE(opens(In("UICareer", "Back"), mm, "UIHall", ""));
        ASSERT_TRUE(opens("Ways/Squad", mm, "UISquad", ""));
        EXPECT_EQ(opens("Places/1Player", mm, "RoleDetail", "Back"), mm < 2) << "A long one drags the card.";
        ASSERT_TRUE(opens(In("UISquad", "Back"), mm, "UIHall", ""));
    }
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    // The drill's button lies in a list that can be dragged. A move of 12 pixels must still count
    // as a tap, which starts the drill and closes the screen.
    const Vector2 drill = client.PlaceOf(client.RunUntilShown("Drills/Drill10001/Widget/OK"));
    client.Drag(drill, drill + Vector2{12, 0});
    client.RunUntilGone(In("UIPracticeCourt"));
}

TEST(hall, HallOpensWhenCreateCaptainResponseIsLost) {
    TestClient client({.servers = {.hashRounds = 10, .seed = 1}});
    SkipToWelcome(client);
    client.Type("Form/Name", "Sea Gulls");
    // With this delay, the request has reached the platform while the response is still on its
    // way, so cutting the line then loses only the response.
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(400)});
    client.Tap("Form/Start");
    // The cut must come after the platform has heard the request. Otherwise the request would be
    // lost instead, which is another case.
    client.RunUntil([&] { return !client.servers().Heard(CreateCaptainID).empty(); }, 5, "his choice");
    client.servers().network().Cut(standin::kPlatformPort);
    // The platform already has the captain, so the client has to find that out after it has
    // connected again, rather than wait at the welcome screen or choose twice.
    client.RunUntilShown(In("UIHall"), 20);
}

TEST(hall, FriendsWithoutTutorialChooseNamesAndGetDifferentCaptains) {
    // The game starts at the login here, because each friend signs in with an account of his own.
    TestClient client({.firstScene = "Startup", .servers = {.skipsTutorial = true, .hashRounds = 10, .seed = 1}});
    // A set drops duplicates, so its size at the end is 2 only if the captains differ.
    std::set<uint32_t> captains;
    for (const char* const name : {"Ann", "Ben"}) {
        SignIn(client, Format("{0}@example.org", name), "jump shot");
        client.RunUntilShown(In("UIWelcome"), 30);
        client.Type("Form/Name", name);
        client.Tap("Form/Start");
        client.RunUntilShown(In("UIHall"), 20);
        EXPECT_EQ(client.TextOf("Club/Name"), name);
        captains.insert(MainPlayer::Instance().CaptainID());
        client.Tap("Corner/Logout");  // no guide covers the hall
        // The first friend leaves the hall, confirms it, and then also signs out of the account.
        // Only then can the second one sign in on the same device.
        client.Tap("Window/OK");
        client.Tap("Account/logout");
    }
    EXPECT_EQ(captains.size(), 2u);
}

TEST(hall, RefusedActionsShowMessageAndChangeNothing) {
    TestClient client;
    EnterHall(client);
    const std::string before = AccountSummary();
    // Waits for the message, compares it with the text for this error, and closes it, so that the
    // next action isn't covered.
    const auto expectBox = [&](msg::ErrorID code) {
        client.RunUntilShown("PopupMessage");
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetErrorMessage(code));
        client.Tap("PopupMessage/Window/OK");
    };

    // The loading screen could still lie over the button right after the hall has opened.
    client.RunUntilGone(In("UISwitchLoading"));
    // Tapped directly, because OpenFromHall would wait for a screen that must not open. A new
    // club's level is too low for ranked play.
    client.Tap(In("UIHall", "Ways/Ranked"));
    client.RunUntilShown(In("TipWithTween"));
    EXPECT_NE(client.TextOf(In("TipWithTween", "Info")), "");
    EXPECT_FALSE(client.IsShown(In("UIQualifyingNewer")));
    client.RunUntilGone(In("TipWithTween"));

    OpenFromHall(client, "Solo/Career", "UICareer");
    // Section 102 is locked until 101 is won, which this club hasn't done.
    client.Tap("Section102");
    client.RunUntilShown("PopupMessage");
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("CAREER_SECTION_LOCKED"));
    EXPECT_FALSE(client.IsShown(In("UICareerSection")));
    client.Tap("PopupMessage/Window/OK");
    client.Tap(In("UICareer", "Back"));

    OpenFromHall(client, "Fashion", "UIFashion");
    // This piece is paid with diamonds, and the 50 of a new club aren't enough.
    client.Tap("Offer5003");
    client.Tap(In("UIFashion", "Act"));
    client.Tap(In("FashionBuy_selectTime", "buyBtn"));
    expectBox(msg::ErrorID::NOT_ENOUGH_DIAMOND);
    client.Tap("TitleBar/Close");
    client.Tap(In("UIFashion", "Back"));

    OpenFromHall(client, "Lottery", "UILottery");
    // The platform answers the next draw with an error, so the test sees whether the client takes
    // any money before it has the answer.
    client.servers().Refuse<msg::BuyLotteryResp>(BuyLotteryReqID, BuyLotteryRespID, msg::ErrorID::FUNCTION_CLOSED);
    client.Tap("Draw1/Go");
    expectBox(msg::ErrorID::FUNCTION_CLOSED);

    // New connections are refused before the old one is cut. In the other order, the client could
    // be connected again before the refusal takes effect.
    client.servers().network().set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntilShown("PopupMessage1", 120);
    client.Picture("lost_line");
    // The line is opened before the player agrees to try again, so that this attempt succeeds.
    client.servers().network().set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
    client.Tap("PopupMessage1/Window/OK");
    client.Run(3);
    client.Tap(In("UILottery", "Back"));
    // The summary covers money, squad and clothes, so none of the refusals above has left a trace
    // in them.
    EXPECT_EQ(AccountSummary(), before);
}

TEST(hall, ShoppingBasketCostsGoldAndBothKindsOfDiamonds) {
    TestClient client;
    EnterHall(client);
    // Coupons count as the second kind of diamonds. The purse shows 50 + 200 = 250 in one sum.
    client.servers().Change([](standin::Account& account) { account.info.coupons = 200; });
    OpenFromHall(client, "Fashion", "UIFashion");
    // The second tap on 5022 takes it off again. The other two pieces stay on, so the button for
    // trying and buying must remain.
    for (const char* piece : {"Offer5011", "Offer5003", "Offer5022", "Offer5022"}) client.Tap(piece);
    EXPECT_TRUE(client.IsShown(In("UIFashion", "Act"))) << "the others are still being tried on";
    client.Picture("shop");
    // The third tap puts the shirt on again, so the basket has three pieces.
    client.Tap("Offer5022");
    client.Tap(In("UIFashion", "More"));
    client.Tap(In("Fashion_OBB_item_selectTime"));
    client.Run(0.1);
    // Chooses the second period in the list, which changes the price of that piece and so the
    // total.
    client.Tap(*client.RunUntilShown("selectTimeGrid").children()[1]);
    const SceneObject& sums = client.RunUntilShown(In("FashionBasket", "Window/Foot/Total"));
    // Joins the texts of all labels in the total, gold first and then diamonds, each followed by a
    // space.
    const auto total = [&sums] {
        std::string all;
        for (const Label* sum : sums.GetComponentsBelow<Label>()) all += sum->text() + " ";
        return all;
    };
    EXPECT_EQ(total(), "980 180 ");
    const SceneObject& lastPiece = *client.RunUntilShown(In("FashionBasket", "Window/Rows")).children().back();
    // Unticking the last piece takes its 500 gold off the total: 980 - 500 = 480. The diamonds
    // don't change.
    client.Tap(*lastPiece.Find("checkBox"));
    EXPECT_EQ(total(), "480 180 ") << "He pays another price than the basket shows.";
    client.Tap(In("FashionBasket", "Window/Foot/Buy"));
    client.RunUntilShown("Offer5003/Worn");
    client.RunUntilShown("Offer5022/Worn", 1);
    // The worn marks may appear before all messages have arrived, and the purse is compared next.
    client.RunUntilDelivered();
    // The price of 180 is taken from diamonds and coupons together: 250 - 180 = 70.
    EXPECT_EQ(client.TextOf(In("UIFashion", "Purse/Diamonds")), std::to_string(50 + 200 - 180));
    EXPECT_EQ(client.TextOf(In("UIFashion", "Purse/Gold")), std::to_string(1000 - 480));

    // A piece that the player has taken off stays off when he renews it.
    client.Tap(In("UIFashion", "Act"));
    client.RunUntilGone("Offer5022/Worn");
    // The remaining time as text. It is noted after the piece is off, and a change of it shows
    // that the renewal has come through.
    const std::string left = client.TextOf("Offer5022/Owned");
    client.Tap(In("UIFashion", "More"));
    client.Tap(In("FashionBuy_selectTime", "buyBtn"));
    client.RunUntil([&] { return client.TextOf("Offer5022/Owned") != left; }, 2, "the renewal");
    client.RunUntilDelivered();
    // 520 gold were left after the basket, and the renewal costs 480 again.
    EXPECT_EQ(client.TextOf(In("UIFashion", "Purse/Gold")), "40");
    EXPECT_FALSE(client.IsShown("Offer5022/Worn"));

    // The player can't pay for a second renewal, so its price is red.
    client.Tap(In("UIFashion", "More"));
    const SceneObject& price = client.RunUntilShown(In("FashionBuy_selectTime", "Property/Num"));
    // The normal colour of a price has much green in it and red has little, so this one channel
    // tells them apart.
    const auto isRed = [&price] { return price.GetComponent<Label>()->colour().g < 0.5f; };
    client.Picture("too_dear");
    EXPECT_TRUE(isRed());
    // The popup stays open while the gold arrives, so the colour must follow the purse and not
    // only be set when the popup opens.
    client.servers().Change([](standin::Account& account) { account.info.gold = 5000; });
    client.RunUntil([&] { return !isRed(); }, 1, "a price that he can pay");
}

// A piece expires while the player looks at the price of a renewal. Buying the piece again costs more, so the price on
// the screen must change before he pays.
TEST(hall, ShownPriceUpdatesWhenClothingExpires) {
    TestClient client;
    EnterHall(client);
    client.servers().Change([](standin::Account& account) {
        account.Give(11, 500);
        // The band lasts for 20 seconds. The player has to reach the price of the renewal before
        // they have passed.
        account.GiveClothing(kBand, 20);
    });
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(Format("Offer{0}", kBand));
    client.Tap(In("UIFashion", "More"));
    const std::string price = In("FashionBuy_selectTime", "Property/Num");
    // The cheaper price, read while the piece is still his.
    const std::string renewal = client.TextOf(price);
    // With 25 seconds, the piece has surely expired, although the popup has been open all the
    // time.
    client.Run(25);
    client.Picture("run_out");
    const int shown = std::stoi(client.TextOf(price));
    EXPECT_GT(shown, std::stoi(renewal));
    // What he pays is measured on the server, so the last check compares the price on the screen
    // with the real charge and not with the client's own sum.
    const uint32_t diamonds = client.servers().account().info.diamond_free;
    client.Tap(In("FashionBuy_selectTime", "buyBtn"));
    client.RunUntilShown(Format("Offer{0}/Worn", kBand));
    EXPECT_EQ(static_cast<int>(diamonds - client.servers().account().info.diamond_free), shown);
}

TEST(hall, TwoQuickChangesOfTheSquadBothCount) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Squad", "UISquad");
    constexpr const char* kPlaces[] = {"Places/1Player", "Places/2AI", "Places/3AI"};
    const auto names = [&] {
        std::vector<std::string> all;
        for (const std::string place : kPlaces) all.push_back(client.TextOf(place + "/Name"));
        return all;
    };
    // Drags a card to another place. The card is awaited first, because a spinner covers it while
    // the change before is sent.
    const auto drag = [&](const char* from, const char* to) {
        const SceneObject& card = client.RunUntilShown(from);
        client.RunUntil([&] { return client.IsInReach(card); }, 5, "the end of the spinner");
        client.Run(0.5);
        client.Drag(client.PlaceOf(card), client.PlaceOf(client.RunUntilShown(to)));
    };
    const std::vector<std::string> before = names();
    // From A, B, C, the first drag swaps the first two places, which gives B, A, C. The second one
    // swaps the third with the first, which gives C, A, B.
    const std::vector<std::string> wanted = {before[2], before[0], before[1]};
    drag(kPlaces[0], kPlaces[1]);
    drag(kPlaces[2], kPlaces[0]);
    EXPECT_EQ(names(), wanted);
    // Waits long enough for late answers to both changes. An answer to the first one must not
    // bring back the order without the second.
    client.Run(7);
    EXPECT_EQ(names(), wanted);
}

TEST(hall, RaisingRoleQualityCostsShownPrice) {
    TestClient client;
    EnterHall(client);
    const uint32_t gold = MainPlayer::Instance().Gold();
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.RunUntilShown("Card/Quality/Raise");
    // The label is read before the purchase, since it shows another price afterwards.
    const std::string price = client.TextOf("Card/Quality/Price");
    // Joins the six values of the web into one string, so a change in any of them is noticed.
    const auto strengths = [&] {
        std::string all;
        for (int spoke = 1; spoke <= 6; ++spoke) all += client.TextOf(Format("Card/Web/{0}", spoke));
        return all;
    };
    const std::string before = strengths();
    client.Tap("Card/Quality/Raise");
    client.RunUntil([] { return MainPlayer::Instance().Captain()->GetQuality() == 1; }, 2, "the next quality");
    // Quality and gold may come in different messages, so the gold is compared only when all have
    // been delivered.
    client.RunUntilDelivered();
    client.Picture("quality");
    EXPECT_EQ(std::to_string(gold - MainPlayer::Instance().Gold()), price);
    EXPECT_NE(strengths(), before);

    // The gold that is missing can be won in drills, but only once in each.
    const auto expectAdvice = [&](const std::string& advice, const char* picture) {
        client.Tap("Card/Quality/Raise");
        client.RunUntilShown("PopupMessage");
        const std::string text = client.TextOf("PopupMessage/Window/Message");
        EXPECT_NE(text.find("You still need "), std::string::npos) << text;
        // The advice must follow directly after the line break. So the advice "Career" is found
        // only if "Practice" no longer stands before it.
        EXPECT_NE(text.find("more here:\n" + advice), std::string::npos) << text;
        client.Picture(picture);
        client.Tap("PopupMessage/Window/OK");
        client.RunUntilGone("PopupMessage");
    };
    expectAdvice("Practice, Career", "missing_with_drills");
    // Marks six of the seven drills as done, in the client only. The one that is left can still
    // earn gold, so practice stays in the advice until that one is done, too.
    for (const uint32_t drill : {10002, 10003, 10004, 10008, 10009, 10010})
        MainPlayer::Instance().SetPractiseCompleted(drill, true);
    expectAdvice("Practice, Career", "missing_with_last_drill");
    MainPlayer::Instance().SetPractiseCompleted(10001, true);
    expectAdvice("Career", "missing_without_drills");
}

TEST(hall, TrainedRoleGreetsAgain) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.RunUntilShown("Card/Level/Raise");
    const SceneObject& figure = client.RunUntilShown(In("RoleDetail", "Model/Figure"));
    // The state of one clip of the figure. The reference is kept over the training, so the test
    // also relies on the figure not being replaced meanwhile.
    const ClipState& greeting = *figure.GetComponentBelow<ClipPlayer>()->Find("hallGreet");
    const auto greets = [&] { return greeting.isPlaying(); };
    client.RunUntil(greets, 1, "the greeting");
    // The first greeting has to end. Otherwise the last check would pass at once, without a new
    // one.
    client.RunUntil([&] { return !greets(); }, 5, "its end");
    client.Run(1);
    client.Tap("Card/Level/Raise");
    client.RunUntil(greets, 2, "the next greeting");
}

TEST(hall, AdvertAddsGoldAndPurchaseAddsDiamonds) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Advert"));
    // The tip appears after the advert has ended, so the wait allows for its whole length.
    client.RunUntilShown(In("TipWithTween"), 60);
    EXPECT_NE(client.TextOf(In("TipWithTween", "Info")).find("Gold ×300"), std::string::npos);
    // A new club has 1000 gold and 50 diamonds, so any other text means that the reward or the
    // purchase has reached the purse.
    client.RunUntil([&] { return client.TextOf(In("UIFashion", "Purse/Gold")) != "1000"; }, 1, "the advert's gold");
    client.Tap(In("UIFashion", "Recharge"));
    client.Tap(In("RechargePopup", "Window/Offers/Offer1/Pay"));
    client.RunUntil([&] { return client.TextOf(In("UIFashion", "Purse/Diamonds")) != "50"; }, 60, "the diamonds");
}

TEST(hall, AtMidnightTheAdvertsOpenAgain) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Fashion", "UIFashion");
    for (const int days : {1, -30}) {  // -30: a clock that was a month ahead is set right
        // Watches adverts until the button disappears, which it does when the day's share is used
        // up. The number isn't written here, so the test holds for any limit.
        while (client.IsShown(In("UIFashion", "Advert"))) {
            client.Tap(In("UIFashion", "Advert"));
            client.RunUntilShown(In("TipWithTween"), 60);
            // The old tip must be gone, or the next round would take it for its own.
            client.RunUntilGone(In("TipWithTween"));
        }
        // Moves the date while the shop is open. The button has to come back without a new visit
        // to the screen.
        client.clock().SetDateForward(std::chrono::hours(24 * days));
        client.RunUntilShown(In("UIFashion", "Advert"), 4);
    }
    // A visible button isn't enough: the platform must also pay for the advert after the date has
    // changed.
    client.Tap(In("UIFashion", "Advert"));
    client.RunUntilShown(In("TipWithTween"), 60);
    EXPECT_NE(client.TextOf(In("TipWithTween", "Info")).find("Gold ×300"), std::string::npos);
}

TEST(hall, PracticeMatchReturnsToPracticeScreen) {
    TestClient client;
    EnterHall(client);
    // The shirt is given and not bought, so a tap on the button puts it on at once and no price is
    // asked.
    client.servers().Change([](standin::Account& account) { account.GiveClothing(kStripedShirt, 0); });
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(Format("Offer{0}", kStripedShirt));
    client.Tap(In("UIFashion", "Act"));
    client.RunUntilShown(Format("Offer{0}/Worn", kStripedShirt));
    client.Tap(In("UIFashion", "Back"));

    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    client.Tap(In("UIPracticeCourt", "Team"));
    EXPECT_TRUE(WearsStripes(RunUntilBegun(client)));
    // The screen has to close for the match, so that finding it later means that it was opened
    // again.
    EXPECT_FALSE(client.IsShown(In("UIPracticeCourt")));
    ScriptedPerson(client).PlayFor(12);
    client.Picture("practice-shirt");
    ScriptedPerson(client).PlayToEnd();
    client.RunUntilShown(In("UIPracticeCourt"), 60);

    // The touch stays down during the next tap, so the tap comes from a second finger and must
    // still count.
    client.FingerDown(5, {9, 9});  // another finger rests on the screen
    client.Tap(In("UIPracticeCourt", "Back"));
    client.RunUntilGone(In("UIPracticeCourt"), 2);
}

// After a first win, the career shows the next match. After a replay, it shows the stars of the replayed match.
// An author may have copied a row of Section.txt, and forgotten to change where it leads.
TEST(hall, CareerOpensAlthoughASectionLeadsBackOrToAMissingOne) {
    // Section 102 leads to itself, back to 101, or to a section that isn't in the table. Each case
    // gets a new client.
    for (const char* const next : {"102", "101", "199"}) {
        TestClient client;
        // Only the missing section may be reported in the log, under its number.
        client.log().AllowError("199");
        EnterHall(client);
        // The table is changed after it has been loaded and before the career screen reads it.
        ConfigManager::GetConfig<CareerConfig>()->sectionConfig.Find(102)->next_section_id = next;
        client.Tap(In("UIHall", "Ways/Solo/Career"));
        // The short limit matters: following the sections round in a circle would never end.
        client.RunUntilShown("Section102", 2);
        EXPECT_FALSE(client.IsShown("Section103")) << next;
    }
}

TEST(hall, CareerGoesOnAfterAFirstWinButNotAfterAReplay) {
    TestClient client;
    EnterHall(client);
    // Sections 101 to 103 are won, so 104 is the next one to play and the last of its chapter. It
    // is set on the server, and the restart makes the client load it.
    client.servers().Change([](standin::Account& account) {
        account.info.level = 2;
        account.extra().chapters = {{.id = 1}};
        for (const uint32_t section : {101, 102, 103}) {
            account.extra().chapters[0].sections.push_back({.id = section, .is_complete = 1});
        }
    });
    client.Restart();
    EnterHall(client);
    // The next section to play is known by its bright button.
    const auto isMarked = [&](const char* section) {
        return client.RunUntilShown(section).GetComponent<Sprite>()->spriteName() == "button_sun";
    };
    // The first round wins 104 for the first time, so the career moves on to chapter 2 and shows
    // 201. The second round replays 104, so the career stays with it.
    for (const char* const shownAfterwards : {"Section201", "Section104"}) {
        CloseLevelUp(client);
        OpenFromHall(client, "Solo/Career", "UICareer");
        // In the second round, the career opens at chapter 2, so the test turns to chapter 1 in
        // both.
        client.Tap("Chapter1");
        const bool isReplay = MainPlayer::Instance().CheckSectionComplete(1, 104);
        EXPECT_EQ(isMarked("Section104"), !isReplay);
        EXPECT_FALSE(isMarked("Section101"));
        client.Tap("Section104");
        client.Tap(In("UICareerSection", "Window/Start"));
        GameMatch& match = RunUntilBegun(client);
        // A lead of 20 points with one second left makes the win certain and the match short.
        match.set_m_homeScore(20);
        match.m_gameTime->remainingTime = IM::Number::FromInt(1);
        RunUntilOver(client);
        LeaveResults(client);
        client.Picture(isReplay ? "after_replay" : "after_first_win");
        ASSERT_TRUE(MainPlayer::Instance().CheckSectionComplete(1, 104));
        EXPECT_TRUE(client.IsShown(shownAfterwards));
        CloseLevelUp(client);
        client.Tap(In("UICareer", "Back"));
    }
}

TEST(hall, PopupClosesWithItsScreen) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Recharge"));
    client.RunUntilShown(In("RechargePopup"));
    // The platform ends a match that the client isn't in. The client goes back to the hall, and
    // the popup above the shop must not be left over it.
    client.servers().Push(MatchOverID, msg::MatchOver{});
    client.RunUntilShown(In("UIHall"), 1);
    EXPECT_FALSE(client.IsShown(In("RechargePopup")));
}

TEST(hall, ExpiredTrialRoleDisappearsFromOpenScreens) {
    constexpr uint32_t kOnTrial = 3, kLent = 1012;
    TestClient client;
    EnterHall(client);
    // Adds the role to the client's own list before the screen opens. The server knows nothing of
    // it, so the second call can lend the same role again.
    const auto lend = [&](const char* way, const char* screen) {
        MainPlayer::Instance().AddInviteRoleInList({.id = kLent, .level = 1, .identity = kOnTrial});
        OpenFromHall(client, way, screen);
    };
    // The squad is sent as it is on the server, so the message takes away the role and changes
    // nothing else.
    const msg::NotifyFreeRoleTimeout timeout{.role_id_list = {kLent},
                                             .squad = client.servers().account().extra().squad};
    // The shop comes first: there, the player should be told in a message that the trial is over.
    lend("Fashion", "UIFashion");
    client.servers().Push(NotifyFreeRoleTimeoutID, timeout);
    client.RunUntilShown("PopupMessage");
    client.Run(0.5);
    client.Picture("lent");
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("ROLE_TRIAL_TIME_OVER"));
    client.Tap("PopupMessage/Window/OK");

    lend("Squad", "UISquad");
    // The details of the lent role are open when the trial ends. They must close by themselves,
    // while the squad screen below them stays and loses the role's card.
    client.Tap(Format("Bench/Role{0}", kLent));
    client.RunUntilShown(In("RoleDetail"));
    client.servers().Push(NotifyFreeRoleTimeoutID, timeout);
    client.RunUntilGone(In("RoleDetail"), 1);
    EXPECT_TRUE(client.IsShown("Places/1Player"));
    EXPECT_FALSE(client.IsShown(Format("Bench/Role{0}", kLent)));
}

// The request for a room, or its response, is lost with the connection. The client must send the request again.
TEST(hall, RoomRequestIsSentAgainAfterDisconnect) {
    for (const bool isHeard : {false, true}) {
        TestClient client;
        EnterHall(client);
        // Without this, the platform hears the request and opens a room, and only its answer is
        // lost.
        if (!isHeard) client.servers().Swallow(CreateRoomReqID);
        // The delay leaves time to cut the line after the request has arrived and before the
        // answer has.
        client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(200)});
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap(In("UIHall", "Ways/Room"));
        client.RunUntil([&] { return client.servers().Heard(CreateRoomReqID).size() == 1; }, 1, "his wish");
        client.servers().network().Cut(standin::kPlatformPort);
        client.Run(10);
        // If the platform has opened a room, the client learns of it after the reconnection and
        // must not ask for a second one. If the request was swallowed, it has to be sent again,
        // which makes two.
        EXPECT_EQ(client.servers().Heard(CreateRoomReqID).size(), isHeard ? 1u : 2u) << "He keeps a room that he has.";
        // Start works only in a room that the platform knows, so this proves that the room on the
        // screen is real.
        client.Tap(In("UIRoom", "Start"));
        client.RunUntilShown(In("UISelectRole"));
    }
}

// Each request for a room that takes longer than five seconds causes a reconnection. The platform keeps no rooms
// meanwhile.
TEST(hall, SlowRoomsLeadBackToHall) {
    TestSetup setup;
    // Eight seconds are longer than the client waits, so each answer comes too late.
    setup.servers.faults.late[CreateRoomRespID] = std::chrono::seconds(8);
    TestClient client(setup);
    // Late answers arrive after the client has stopped waiting for them, and are logged.
    client.log().AllowError("Unhandled pack");
    // When the client asks which room it is in, the answer is empty.
    client.servers().Replace(
        GetRoomInfoID, [](standin::Line& line, const Pack&) { line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{}); },
        100);
    EnterHall(client);
    client.RunUntilGone(In("UISwitchLoading"));
    client.Tap(In("UIHall", "Ways/Room"));
    // The platform is entered once at the login and once after each reconnection, so the third
    // time is the second reconnection.
    client.RunUntil([&] { return client.servers().Heard(EnterPlatID).size() == 3; }, 20, "the second reconnection");
    client.Run(0.7);
    client.Picture("slow-rooms");
    // Long enough for further attempts to show. The client must give up after two requests, or it
    // would connect again and again.
    client.Run(40);
    EXPECT_EQ(client.servers().Heard(CreateRoomReqID).size(), 2u);
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 3u);
    // The way to the room must be free to tap again, with no spinner left over it.
    EXPECT_TRUE(client.IsInReach(client.RunUntilShown(In("UIHall", "Ways/Room"))));
}

TEST(hall, ServerCanCloseRoomAfterRepeatedRequest) {
    TestClient client;
    EnterHall(client);
    // The first request disappears, so the room that the player sees at first exists only in the
    // client.
    client.servers().Swallow(CreateRoomReqID);
    OpenFromHall(client, "Room", "UIRoom");
    client.servers().network().Cut(standin::kPlatformPort);
    // The second request is sent after the reconnection and does open a room.
    client.RunUntil([&] { return client.servers().Heard(CreateRoomReqID).size() == 2; }, 10, "the room");
    client.Run(10);
    // The client must accept that this room is closed, although it was opened by the repeated
    // request.
    client.servers().CloseRoom(msg::ErrorID::MASTER_EXIT);
    client.RunUntilGone(In("UIRoom"));
}

TEST(hall, AFriendIsInvitedByHisName) {
    TestClient client;
    EnterHall(client);
    // Ann is a second player without a screen. She gets a function that runs a frame of the
    // client, so that the client goes on while she waits for the platform.
    BarePlayer ann("ann", [&] { client.Frame(); });
    ann.LogIn();
    const std::string name = ann.entry.info->name;

    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    // One letter too many, so that the name is unknown.
    client.Type(In("RoomInvite", "Window/Name"), name + "e");
    client.Press(Key::Return);
    client.RunUntilShown("PopupMessage");  // nobody has that name
    client.Press(Key::Backspace);          // a key does nothing while the message is open
    client.Tap("PopupMessage/Window/OK");
    // Now the message is closed, and the key removes the extra letter. If the earlier press had
    // counted, the name would be one letter short.
    client.Press(Key::Backspace);
    client.Press(Key::Return);
    const auto invitation = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    // The invitation names the room and its kind, and both have to be sent back to join. The same
    // request is used again later, since the room stays the same.
    const msg::JoinRoomReq join{.room_id = invitation.room_id, .invite_source = invitation.invite_source};
    // The seat may be shown without a name, so both are checked.
    const auto sits = [&] { return client.IsShown("Away/Seat1/Name") && client.TextOf("Away/Seat1/Name") == name; };
    ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    client.RunUntil(sits, 2, "her seat");
    ann.platform->Ask<msg::ExitRoomResp>(ExitRoomReqID, msg::ExitRoomReq(), ExitRoomRespID);
    client.RunUntil([&] { return !sits(); }, 2, "her seat to be free again");

    // The player can't invite himself. When he opens the window again, its empty field suggests the last guest's name.
    client.Tap("Away/Seat1");
    client.Type(In("RoomInvite", "Window/Name"), MainPlayer::Instance().Name());
    client.Press(Key::Return);
    // This mistake is answered in the window itself and not in a separate message, so the field
    // stays at hand.
    EXPECT_EQ(client.TextOf(In("RoomInvite", "Window/Message")), CommonFunction::GetConstString("ROOM_INVITE_SELF"));
    client.Tap(In("RoomInvite", "Window/Cancel"));
    client.Tap("Away/Seat1");
    const SceneObject& field = client.RunUntilShown(In("RoomInvite", "Window/Name"));
    client.Run(0.1);
    EXPECT_EQ(client.TextOf(In("RoomInvite", "Window/Name")), name + " again?");
    // The name is only a suggestion. If it were the field's value, the player would have to delete
    // it to type another.
    EXPECT_EQ(field.GetComponentBelow<Input>()->value(), "");
    // With an empty field, OK invites the guest who is suggested.
    client.Tap(In("RoomInvite", "Window/OK"));
    client.RunUntilShown("PopupMessage");
    // A second invitation so soon is refused.
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("INVITE_LIMIT"));
    client.Tap("PopupMessage/Window/OK");
    client.Tap(In("RoomInvite", "Window/Cancel"));
    // The first invitation is still good, so she can come back although the second one was
    // refused.
    ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    client.RunUntil(sits, 2, "her seat");

    // One on one leaves a single seat on the other side. The guest must keep it when the second
    // one disappears.
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2");
    EXPECT_EQ(client.TextOf("Away/Seat1/Name"), name);

    client.Tap(In("UIRoom", "Back"));
    // With a guest in his room, the host is asked before he leaves, because the room closes for
    // both.
    client.Tap("HostQuestion/Window/OK");
    client.RunUntilShown(In("UIHall"));
    // Await throws if the message doesn't come, so this shows that the guest is told.
    EXPECT_NO_THROW(ann.platform->Await<msg::DestroyRoom>(DestroyRoomID));
}

// The player plays one on one as Ann's host, and then as her guest.
TEST(hall, OnlyHostOfAFriendlyMatchReturnsToARoom) {
    TestClient client;
    // The option is read when the servers start, so it is set before they are restarted.
    client.servers().options.matchSeconds = 12;
    client.servers().Restart();
    EnterHall(client);
    BarePlayer ann("ann", [&] { client.Frame(); });
    ann.LogIn();
    const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_BULLFIGHT, .league_type = msg::LeagueType::LT_ROOM};
    // Plays one match to its end and leaves the results. Both must be waiting for the match when
    // it is called. Ann chooses the first role that she is offered and then stays silent.
    const auto play = [&] {
        client.Tap("Ready");
        const auto offer = ann.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
        ann.platform->Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
        client.RunUntilShown(In("UIChallengeResult"), 300);
        ann.LogIn();  // the platform has dropped her, because she was silent for too long
        // She opens a room of her own before the player leaves his results. In the second round it
        // means that she is busy elsewhere, and her old room is no longer there for him.
        ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
        LeaveResults(client);
    };

    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2");
    client.Tap("Away/Seat1");
    client.Type(In("RoomInvite", "Window/Name"), ann.entry.info->name);
    client.Press(Key::Return);
    const auto invitation = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID, 20);
    const msg::JoinRoomReq join{.room_id = invitation.room_id, .invite_source = invitation.invite_source};
    ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    client.RunUntil([&] { return client.TextOf("Away/Seat1/Name") == ann.entry.info->name; }, 10, "her seat");
    client.Tap(In("UIRoom", "Start"));
    play();
    client.RunUntilShown(In("UIRoom"));
    client.Picture("next-room");
    client.Tap("Away/Seat1");
    // The field is empty and suggests Ann, so OK is enough for a rematch.
    client.Tap(In("RoomInvite", "Window/OK"));
    const auto rematch = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID, 20);
    EXPECT_EQ(rematch.type, msg::RoomActionType::RAT_NOTIFY_INVITE);
    // The new room must have kept the mode of the last match, or the rematch would be another kind
    // of game.
    EXPECT_EQ(rematch.match_type, msg::MatchType::MT_BULLFIGHT);

    const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
    // Now the roles are changed: Ann is the host and invites the player to the room that she
    // opened after the first match.
    ann.platform->Send(RoomActionReqID,
                       msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
    client.Tap("PopupMessage3/Window/OK");
    // The first seat at home is the host's, so her name there means that the player has entered
    // her room.
    client.RunUntil([&] { return client.TextOf("Home/Seat1/Name") == ann.entry.info->name; }, 10, "her room");
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    play();
    client.Run(2);
    // A guest has no room to go back to. The pause lets a room appear if the client wrongly asked
    // for one.
    EXPECT_TRUE(client.IsShown(In("UIHall")));
}

// Another player on the same device has his own friends.
TEST(hall, OneQuestionInvitesAllFriendsAfterRestart) {
    TestClient client;
    EnterHall(client);
    BarePlayer ann("ann", [&] { client.Frame(); }), carl("carl", [&] { client.Frame(); });
    // Waits for the window to settle, so that its texts and buttons are ready.
    const auto openWindow = [&] {
        client.Tap("Away/Seat1");
        client.RunUntilShown(In("RoomInvite"));
        client.Run(0.5);
    };
    const auto question = [&] { return client.TextOf(In("RoomInvite", "Window/Message")); };
    const auto placeholder = [&] { return client.TextOf(In("RoomInvite", "Window/Name")); };
    OpenFromHall(client, "Room", "UIRoom");
    // Both guests are invited, but neither joins. The invitation alone is enough to remember them
    // as friends.
    for (BarePlayer* const guest : {&ann, &carl}) {
        guest->LogIn();
        openWindow();
        client.Type(In("RoomInvite", "Window/Name"), guest->entry.info->name);
        client.Press(Key::Return);
        // The window closes when the platform has accepted the invitation, so the next one may be
        // sent then.
        client.RunUntilGone(In("RoomInvite"));
    }
    const std::string she = ann.entry.info->name, he = carl.entry.info->name;
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("UIHall"));

    // After the restart, the names can come only from what the client has saved on the device.
    client.Restart();
    EnterHall(client);
    client.Run(31);  // before that, the stand-ins refuse to invite him again
    // Ann's connection is dropped, so she is offline. Carl enters again and can be reached.
    ann.platform.reset();
    carl.Enter();
    OpenFromHall(client, "Room", "UIRoom");
    openWindow();
    client.Picture("two-friends");
    EXPECT_EQ(question(), Format("{0}, {1} again?", she, he));
    // One tap sends an invitation to each of the two.
    client.Tap(In("RoomInvite", "Window/OK"));
    EXPECT_EQ(carl.platform->Await<msg::RoomActionResp>(RoomActionRespID, 20).type,
              msg::RoomActionType::RAT_NOTIFY_INVITE);
    client.RunUntilShown("PopupMessage");
    client.Run(0.5);
    client.Picture("one-is-offline");
    // The message names only the friend who wasn't reached, together with the platform's reason.
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"),
              Format("Not invited: {0}. {1}", she, CommonFunction::GetConstString("FRIEND_OFFLINE")));
    client.Tap("PopupMessage/Window/OK");
    client.Run(0.5);
    client.Picture("only-she-is-left");
    // Carl has been invited a moment ago, so only Ann is suggested now.
    EXPECT_EQ(placeholder(), she + " again?");
    client.Tap(In("RoomInvite", "Window/Cancel"));

    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2");
    openWindow();
    // Without a suggestion, the window explains itself and the field shows its usual hint.
    const auto expectNoName = [&] {
        EXPECT_EQ(question(), CommonFunction::GetConstString("ROOM_INVITE_ABOUT"));
        EXPECT_EQ(placeholder(), CommonFunction::GetConstString("WELCOME_NAME_HINT"));
    };
    // There is one seat and there are two friends, so the window doesn't choose between them.
    expectNoName();

    const std::string account = MainPlayer::Instance().AccountID();
    RunScript("GameSystem.Instance.mNetworkManager:ReturnToRegister()");
    client.RunUntilShown("FBLogin");
    // Signs in with another account on the same device, where the first player's friends are
    // saved.
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilShown(In("UIHall"), 30);
    EXPECT_NE(MainPlayer::Instance().AccountID(), account);
    // The new account would otherwise be led by the guide, which would cover the room.
    GlobalConst::Instance().IS_GUIDE = false;
    OpenFromHall(client, "Room", "UIRoom");
    openWindow();
    expectNoName();
}

// The invited guest joins the player's room, and they play a match.
void PlayWithGuest(TestClient& client, BarePlayer& guest) {
    const auto invitation = guest.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    const msg::JoinRoomReq join{.room_id = invitation.room_id, .invite_source = invitation.invite_source};
    guest.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    client.RunUntil([&] { return client.TextOf("Away/Seat1/Name") == guest.entry.info->name; }, 5, "the guest's seat");
    client.Tap(In("UIRoom", "Start"));
    client.Tap("Ready");
    const auto offer = guest.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
    // The guest takes the first role on offer. Without her choice, both would wait until the time
    // for choosing is over.
    guest.platform->Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
    client.RunUntilShown(In("UIChallengeResult"), 300);
}

// The three are friends. The player and Ann play one on one.
TEST(hall, WindowSuggestsFriendWhoHadNoSeatInLastMatch) {
    TestClient client;
    client.servers().options.matchSeconds = 12;
    client.servers().Restart();
    EnterHall(client);
    BarePlayer ann("ann", [&] { client.Frame(); }), carl("carl", [&] { client.Frame(); });
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2");
    // Both are invited so that both are remembered, but only Ann will join.
    for (BarePlayer* const guest : {&ann, &carl}) {
        guest->LogIn();
        client.Tap("Away/Seat1");
        client.Type(In("RoomInvite", "Window/Name"), guest->entry.info->name);
        client.Press(Key::Return);
        client.RunUntilGone(In("RoomInvite"));
    }
    PlayWithGuest(client, ann);
    LeaveResults(client);

    // Both have been silent during the match, so they log in again to be within reach of new
    // invitations.
    ann.LogIn();
    carl.LogIn();
    client.Tap("Away/Seat1");
    client.RunUntilShown("Friends/Friend2");
    client.Run(0.5);
    client.Picture("either-friend");
    // Two friends are offered for the single seat, each with a button of his own.
    EXPECT_EQ(client.TextOf("Friends/Friend1"), ann.entry.info->name);
    EXPECT_EQ(client.TextOf("Friends/Friend2"), carl.entry.info->name);
    // The field holds Ann's name when Carl's button is tapped. The button must win, and the text
    // must not be sent as well.
    client.Type(In("RoomInvite", "Window/Name"), ann.entry.info->name);
    client.Tap("Friends/Friend2");
    EXPECT_EQ(carl.platform->Await<msg::RoomActionResp>(RoomActionRespID, 20).type,
              msg::RoomActionType::RAT_NOTIFY_INVITE);
    client.RunUntilGone(In("RoomInvite"));
    // Checked after Carl's invitation has arrived, so one for Ann would have had time to come.
    EXPECT_FALSE(ann.platform->Has(RoomActionRespID));
}

TEST(hall, ButtonOfFriendWhoHasJustComeDoesntInviteHim) {
    TestClient client;
    EnterHall(client);
    BarePlayer ann("ann", [&] { client.Frame(); }), carl("carl", [&] { client.Frame(); });
    for (BarePlayer* const friendly : {&ann, &carl}) {
        friendly->LogIn();
        // The friends are added by script, without invitations, so that no earlier one is waiting
        // or blocks a new one.
        RunScript(Format("Rooms.AddGuest{{acc_id = '7', name = '{0}'}}", friendly->entry.info->name));
    }
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    client.RunUntilShown("Friends/Friend1");
    // Ann joins on her own while the window is open. The number of the room is taken from the
    // client's script, since no invitation tells it.
    const msg::JoinRoomReq join{.room_id = RunScript("return Rooms.seat.id"),
                                .invite_source = msg::RoomInviteSource::RIS_WORLD};
    ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    client.RunUntil([&] { return client.TextOf("Away/Seat1/Name") == ann.entry.info->name; }, 5, "her seat");
    // The tap goes to the place of the first button just after Ann has taken her seat. It must not
    // invite somebody who already sits in the room.
    client.Tap("Friends/Friend1");
    client.Run(1);
    EXPECT_FALSE(client.IsShown("PopupMessage")) << client.TextOf("PopupMessage/Window/Message");
    // Ann is seated, so Carl is the only friend left to suggest.
    EXPECT_EQ(client.TextOf(In("RoomInvite", "Window/Name")), carl.entry.info->name + " again?");
}

// An evening of matches. The test acts as the platform: it describes the player's room, and begins its match.
TEST(hall, FriendsAreForgottenIfTheyHadAFreeSeat) {
    using enum msg::MatchType;
    using enum msg::LeagueType;
    // One match of the evening: its kind, the other people in the room, and the names that the
    // client should remember when it begins, with the latest at the end.
    struct Case {
        msg::LeagueType league;
        msg::MatchType mode;
        std::vector<std::string> others;
        std::string remembered;
    };
    TestClient client;
    EnterHall(client);
    // The list goes on from row to row. Those who play move to its end: after Ann, Ben, Cat and
    // Dan, a match with Ben gives Ann, Cat, Dan, Ben. It keeps five names, so Fay pushes out Cat.
    // In the last row the room has seats to spare, so whoever isn't there is forgotten. A match
    // without others changes nothing.
    for (const auto& [league, mode, others, remembered] : std::vector<Case>{
             {LT_ROOM, MT_NORMAL, {"Ann", "Ben", "Cat", "Dan"}, "Ann Ben Cat Dan"},
             {LT_ROOM, MT_BULLFIGHT, {"Ben"}, "Ann Cat Dan Ben"},
             {LT_ROOM, MT_NORMAL, {}, "Ann Cat Dan Ben"},
             {LT_QUALIFYING, MT_NORMAL, {"Ann", "Eve"}, "Cat Dan Ben Ann Eve"},
             {LT_ROOM, MT_BULLFIGHT, {"Fay"}, "Dan Ben Ann Eve Fay"},
             {LT_QUALIFYING, MT_NORMAL, {"Dan"}, "Ben Ann Eve Fay Dan"},
             {LT_ROOM, MT_NORMAL, {"Ann", "Ben"}, "Ann Ben"},
         }) {
        msg::RoomInfo room{.id = "7", .master_acc_id = "70"};
        // The player is entered with his real account, so that the client recognises himself among
        // the members and doesn't remember him as a friend.
        room.home_info.push_back({.user_info = msg::UserInfo{.acc_id = MainPlayer::Instance().AccountID(),
                                                             .name = MainPlayer::Instance().Name()}});
        for (const std::string& name : others) {
            room.home_info.push_back({.user_info = msg::UserInfo{.acc_id = "7" + name, .name = name}});
        }
        const msg::NotifyRoomInfo description{mode, league, room};
        // The client asks for the room's details, and the answer must fit the room that is pushed
        // next. The description is captured by value, because the handler outlives this round of
        // the loop.
        client.servers().Replace(
            GetRoomInfoID,
            [description](standin::Line& line, const Pack&) { line.Send(NotifyRoomInfoID, description); }, 10);
        client.servers().Push(JoinRoomRespID, msg::JoinRoomResp{mode, league, 0, room});
        client.RunUntilShown(In("UIRoom"));
        client.RunUntilDelivered();
        // The friends are updated when a match is announced, so no match has to be played.
        client.servers().Push(
            NotifyMatchInfoID,
            msg::NotifyMatchInfo{.match_type = mode, .league_type = league, .time = 20, .role_list = {1001}});
        client.RunUntilShown(In("UISelectRole"));
        EXPECT_EQ(RunScript("return table.concat(Rooms.Friends(), ' ')"), remembered);
        // Leaves the choice of roles by script and lets all messages arrive, so that the next room
        // starts from the hall.
        RunScript("jumpToUI('UIHall')");
        client.RunUntilDelivered();
    }
}

TEST(hall, AGuestFollowsHisHostIntoTheChoiceOfRoles) {
    TestClient client;
    EnterHall(client);
    const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
    BarePlayer ann("ann", [&] { client.Frame(); });
    ann.LogIn();
    OpenFromHall(client, "Room", "UIRoom");  // the player has a room of his own, too
    const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_BULLFIGHT, .league_type = msg::LeagueType::LT_ROOM};
    ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
    ann.platform->Send(RoomActionReqID,
                       msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
    // By accepting, the player gives up his own room for hers.
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntil([&] { return client.TextOf("Home/Seat1/Name") == ann.entry.info->name; }, 1, "her room");
    // Only the host may start the match.
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Start")));

    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UISelectRole"));
    // The player must find himself in his own team's seat, although he is on the same client that
    // had a room as a host before.
    EXPECT_EQ(client.TextOf(In("Ours/Seat", "Name")), MainPlayer::Instance().Name());
}

// Ann invites the player to her next match before he has read the result of the first one. She never loaded the first
// match, so computers played for her, and she has a new room early.
TEST(hall, InvitationAppearsAfterMatchResultIsClosed) {
    TestClient client;
    client.servers().options.matchSeconds = 12;
    client.servers().Restart();
    EnterHall(client);
    BarePlayer ann("ann", [&] { client.Frame(); });
    ann.LogIn();
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    client.Type(In("RoomInvite", "Window/Name"), ann.entry.info->name);
    client.Press(Key::Return);
    // Ends at the first result screen, which the player hasn't closed yet.
    PlayWithGuest(client, ann);

    ann.LogIn();  // the platform has dropped her, because she was silent for too long
    const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_BULLFIGHT, .league_type = msg::LeagueType::LT_ROOM};
    ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
    const msg::UserInfo friendly{.acc_id = MainPlayer::Instance().AccountID()};
    const msg::RoomActionReq call{.type = msg::RoomActionType::RAT_INVITE, .user_info = friendly};
    // The platform has accepted and sent the invitation, so if nothing is shown below, it is the
    // client that holds it back.
    EXPECT_EQ(ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, call, RoomActionRespID).result, 0u);
    client.Run(3);
    client.Picture("reads");
    EXPECT_FALSE(client.IsShown("PopupMessage3"));
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Run(3);
    // The second result screen must be left undisturbed, too.
    EXPECT_FALSE(client.IsShown("PopupMessage3"));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    // The invitation was kept and not dropped, so it appears once the results are closed.
    client.RunUntilShown("PopupMessage3", 10);
    client.Run(0.5);
    client.Picture("invited");
    // It must still be good after the wait, and lead into her room.
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntilShown(In("UIRoom"));
    client.RunUntil([&] { return client.TextOf("Home/Seat1/Name") == ann.entry.info->name; }, 1, "her room");
}

TEST(hall, RejoinedRoomShowsCurrentSeats) {
    TestClient client;
    EnterHall(client);
    BarePlayer ann("ann", [&] { client.Frame(); }), carl("carl", [&] { client.Frame(); });
    ann.LogIn();
    carl.LogIn();
    const msg::CreateRoomReq wish{.match_type = msg::MatchType::MT_NORMAL, .league_type = msg::LeagueType::LT_ROOM};
    // The response is a temporary object, so the room is copied out of it.
    const auto room = *ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, wish, CreateRoomRespID).room_info;
    const msg::JoinRoomReq join{.room_id = *room.id, .invite_source = msg::RoomInviteSource::RIS_WORLD};
    carl.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    // The given host invites the player, who accepts. Both hosts sit in the same room, so it
    // doesn't matter which of them calls.
    const auto follow = [&](BarePlayer& host) {
        const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
        host.platform->Send(RoomActionReqID,
                            msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
        client.Tap("PopupMessage3/Window/OK");
        client.RunUntilShown(In("UIRoom"), 5);
    };
    // Moves Ann to the other side of the court: 0 is home and 1 is away.
    const auto moveTo = [&](uint32_t side) {
        const msg::RoomActionReq change{.type = msg::RoomActionType::RAT_CHANGE_POS,
                                        .pos_action = msg::RoomPostionAction{.dest_side = side}};
        ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, change, RoomActionRespID);
    };
    const auto expectHer = [&](const std::string& seat) {
        client.RunUntil([&] { return client.TextOf(seat) == ann.entry.info->name; }, 5, seat);
    };
    follow(ann);
    moveTo(1);
    expectHer("Away/Seat1/Name");
    client.Tap(In("UIRoom", "Back"));
    // The platform must have heard that he leaves before Ann moves again. Otherwise he would still
    // be told of her move, and the test would prove nothing.
    client.RunUntil([&] { return !client.servers().Heard(ExitRoomReqID).empty(); }, 1, "his leave");
    moveTo(0);
    // Ann moved home while he was away. A client that kept the seats of the first visit would show
    // her on the wrong side.
    follow(carl);
    expectHer("Home/Seat1/Name");
}

TEST(hall, ResultShowsOwnScoreFirstAfterSwappingSides) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_MASSBALL");
    client.Run(0.2);
    // Puts the player on the away side, so his score is no longer the first one in the match.
    client.Tap(In("UIRoom", "Swap"));
    client.RunUntilShown("Away/Seat1/Portrait");
    client.Tap(In("UIRoom", "Start"));
    client.Tap("Ready");
    const GameMatch& match = RunUntilBegun(client);
    ScriptedPerson(client).PlayToEnd();
    // The away score is put first, because it is his. It is read before the result screen takes
    // over from the match.
    const std::string score = Format("{0} : {1}", match.m_awayScore(), match.m_homeScore());
    client.RunUntilShown(In("UIChallengeResult"), 30);
    client.Run(0.1);
    EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Score")), score);
    client.Tap(In("UIChallengeResult", "Share"));
    client.Tap("PopupMessage/Window/OK");  // this message says whether the screenshot was saved
    LeaveResults(client);
    EXPECT_TRUE(client.IsShown(In("UIHall")));
}

// In the career, he plays all roles of his team, so no line is his own. A gap separates the teams.
TEST(hall, OwnLineAndTeamsStandOutInBoxScore) {
    TestClient client;
    EnterHall(client);
    const std::pair<const char*, bool> kLeagues[] = {{"LT_QUALIFYING", true}, {"LT_CAREER", false}};
    for (const auto& [league, standsOut] : kLeagues) {
        // The script builds the platform's message about the end of a match and hands it to the
        // screen, so no match is needed. Doubled braces are literal ones. The player's own account
        // is in the second line of the home team, and all accounts and roles are otherwise alike.
        RunScript(Format(R"(
            local function line(account) return {{acc_id = account, name = "?", level = 1, role_id = 1001}} end
            local result = TopPanelManager:Open("UIChallengeResult")
            result.hasBoxScore = true
            result.pack = protobuf.encode(MsgID.ExitGameRespID, {{
                match_type = MatchType.MT_NORMAL, league_type = LeagueType.{0}, exit_type = 1, home_score = 2, away_score = 0,
                home_data = {{line("1"), line(MainPlayer.Instance.AccountID), line("3")}},
                away_data = {{line("4"), line("5"), line("6")}}}}))",
                         league));
        const SceneObject& lines = client.RunUntilShown(In("UIChallengeResult", "Board/Lines"));
        client.Frame();
        client.Picture(Format("box_score_{0}", league));
        ASSERT_EQ(lines.children().size(), 6u);
        // The distance between a line and the next one. Heights fall from top to bottom, so the
        // difference is positive.
        const auto stepAfter = [&](size_t line) {
            const auto heightOf = [&](size_t at) { return lines.children()[at]->transform.localPosition().y; };
            return heightOf(line) - heightOf(line + 1);
        };
        for (const size_t line : {0, 1, 3, 4}) EXPECT_GT(stepAfter(2), stepAfter(line) + 10) << line;
        const auto colourOf = [&](size_t line) { return lines.children()[line]->GetComponent<Sprite>()->colour(); };
        EXPECT_EQ(colourOf(0), colourOf(2)) << league;
        EXPECT_EQ(colourOf(1) != colourOf(0), standsOut) << league;
        World::Instance().Find(In("UIChallengeResult"))->DestroyNow();
    }
}

TEST(hall, RefusedExitRequestDoesntKeepPlayerInRoom) {
    TestClient client;
    client.servers().options.matchSeconds = 12;
    EnterHall(client);
    OpenFromHall(client, "Room", "UIRoom");
    // The platform refuses to let him go, but the player must get back to the hall all the same
    // and within a second.
    client.servers().Refuse<msg::ExitRoomResp>(ExitRoomReqID, ExitRoomRespID, msg::ErrorID::INVALID_OPERATION);
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("UIHall"), 1);

    // Level 3 is enough for ranked play. The popup for it has to be closed before the hall can be
    // used.
    client.servers().Change([](standin::Account& account) { account.info.level = 3; });
    CloseLevelUp(client);
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    client.Tap(In("UIQualifyingNewer", "Play"));
    // The search must have reached the platform, or there would be nothing to cancel.
    client.RunUntil([&] { return client.servers().Heard(StartMatchReqID).size() == 1; }, 5, "the search");
    client.servers().Refuse<msg::CancelMatchResp>(CancelMatchReqID, CancelMatchRespID, msg::ErrorID::INVALID_OPERATION);
    client.Tap(In("UIRoom", "Search/Cancel"));
    client.RunUntilDelivered();
    // The sign of the search disappears although the request was refused.
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
    client.RunUntilShown(In("UISelectRole"));  // the platform refused to cancel, and has found a match
}

TEST(hall, UnknownRolesAndGoodsAreShownAsPlaceholders) {
    constexpr uint32_t kUnknownRole = 1999, kUnknownComputer = 99999, kUnknownGoods = 987654;
    TestClient client;
    // The log may name these three numbers. Any other error still fails the test.
    client.log().AllowError(std::to_string(kUnknownRole));
    client.log().AllowError(std::to_string(kUnknownComputer));
    client.log().AllowError(std::to_string(kUnknownGoods));
    EnterHall(client);
    const std::string me = MainPlayer::Instance().AccountID();
    const auto member = [](std::string id, uint32_t role) {
        return msg::RoomMemberInfo{.role_id = role, .user_info = msg::UserInfo{.acc_id = id, .name = "Ann"}};
    };
    // Both teams have a role that isn't in the tables, and the player may choose between an
    // unknown role and a known one.
    client.servers().Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.home_info = {member(me, kUnknownRole)},
                                                                  .away_info = {member("7", kUnknownComputer)},
                                                                  .my_side = 1,
                                                                  .remain_time = 20,
                                                                  .role_list = {kUnknownRole, 1005}});
    client.RunUntilShown(In("UISelectRole"));
    // The known role can still be chosen beside the unknown one.
    client.Tap("Roles/Role1005");
    client.Run(0.5);
    client.Picture("unknown_roles");
    client.RunUntilDelivered();
    RunScript("jumpToUI('UIHall')");

    // The second award is a role that doesn't exist, which takes another path than unknown goods.
    RunScript(Format(R"(TopPanelManager:Open("UIMatchResult"):Show{{
        result = 0, league_type = LeagueType.LT_CAREER, awards = {{{{id = {0}, value = 3}}, {{id = {1}, value = 1}}}}}})",
                     kUnknownGoods, kUnknownRole));
    client.Run(0.5);
    client.Picture("unknown_awards");
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilGone(In("UIMatchResult"), 1);
    // A script error would leave a traceback in the log, even if the screen looked right.
    EXPECT_EQ(client.log().Count("stack traceback"), 0u);
}

TEST(hall, AScreenThatFailsToOpenGivesWayToTheOneBefore) {
    TestClient client;
    EnterHall(client);
    // These errors must appear in the log, unlike those that are merely allowed elsewhere.
    client.log().ExpectError("no such prize");
    client.log().ExpectError("'=' expected near 'error'");
    client.log().ExpectError("The script of the screen Broken has failed, or doesn't return its table");
    // Three screens fail in one of their callbacks, the fourth can't be parsed, and the last one
    // returns before it hands over its table.
    constexpr const char* kFaults[] = {
        "function screen:Awake() error('no such prize') end", "function screen:Start() error('no such prize') end",
        "function screen:OnShow() error('no such prize') end", "syntax error", "do return end"};
    for (const char* fault : kFaults) {
        // The fault is put between the creation of the table and its return. So "do return end"
        // leaves the script early and with nothing.
        AddScreen("Broken", Format("local screen = Screen() {0} return screen", fault));
        RunScript("TopPanelManager:ShowPanel('Broken')");
        client.Run(0.5);
        EXPECT_FALSE(client.IsShown(In("Broken"))) << fault;
        EXPECT_NE(client.Tell().find("This can't be shown."), std::string::npos) << fault;
        // The hall must work again after each failure, so another screen is opened and closed.
        OpenFromHall(client, "Squad", "UISquad");
        client.Tap(In("UISquad", "Back"));
    }
}

// The client calls functions of some screens that our hall doesn't have, but other halls may have. The test adds these
// screens.
TEST(hall, OptionalScreensAreNotifiedIfPresent) {
    TestClient client;
    EnterHall(client);
    // Adds a screen whose only function sets a global variable, opens it, and pushes the message.
    // The variable is cleared first, so that an earlier call can't answer for this one. Closing
    // the recorder at the end keeps the screens from piling up.
    const auto heardBy = [&](const char* screen, const char* function, msg::MsgID id, const auto& message) {
        AddScreen(screen,
                  Format("local screen = Screen() function screen:{0}() heard = true end return screen", function));
        RunScript(Format("heard = false; recorder = TopPanelManager:Open('{0}')", screen));
        client.servers().Push(id, message);
        client.RunUntilDelivered();
        return RunScript("recorder:Close() return tostring(heard)") == "true";
    };
    // Each line names the screen, the function that the client calls on it, and the message that
    // causes the call. An invitation's answer goes to two screens, and each is tested on its own.
    EXPECT_TRUE(heardBy("UICaptain", "on_buy_resp_from_native", BuyCaptainRespID, msg::BuyCaptainResp()));
    EXPECT_TRUE(heardBy("UINewSign", "InvitePlayerResp", InviteRoleRespID, msg::InviteRoleResp()));
    EXPECT_TRUE(heardBy("VipPopup", "InvitePlayerResp", InviteRoleRespID, msg::InviteRoleResp()));
    EXPECT_TRUE(heardBy("UIRole", "OnResetFromC", ResetRoleRespID, msg::ResetRoleResp()));
    msg::NewDayCome midnight;
    MainPlayer::Instance().NewComerSign = Hold(midnight.info.emplace());
    midnight.info->sign_list.emplace_back();
    EXPECT_TRUE(heardBy("UINewSign", "OnClose", NewDayComeID, midnight));
}

TEST(hall, LogoutReturnsToLoginAndEscapeQuitsGame) {
    TestClient client;
    EnterHall(client);
    client.Tap("Corner/Logout");
    client.Tap("Window/OK");
    client.RunUntilScene("Startup");
    EXPECT_FALSE(client.IsShown(In("UIHall")));

    EnterHall(client);
    OpenFromHall(client, "Squad", "UISquad");
    // The first press shows the tip and the second one quits. It works from another screen than
    // the hall, too.
    client.Press(Key::Escape);
    client.Press(Key::Escape);
    EXPECT_TRUE(World::Instance().wantsToQuit);
}

TEST(hall, OneEscapeOnlyShowsHowToQuit) {
    TestClient client;
    // Also in a paused match, whose buttons the tip covers.
    for (const auto lead : {EnterHall, Pause}) {
        client.Restart();
        lead(client);
        // The tip is allowed to disappear before the second press, so that press counts as a first
        // one again and must not quit.
        for (int press = 0; press < 2; ++press) {
            client.Press(Key::Escape);
            ASSERT_FALSE(World::Instance().wantsToQuit);
            EXPECT_EQ(client.TextOf(In("TipWithTween", "Info")), "[FFF4E0]Press again to quit the game.[-]");
            client.Picture(lead == Pause ? "pause" : "hall");
            client.RunUntilGone(In("TipWithTween"), 2);
        }
        // A key that is held goes down again and again.
        for (int frame = 0; frame < 45; ++frame) {
            // The key is reported as down in each of the 45 frames without being released, which
            // is how a held key arrives.
            client.SetKey(Key::Escape, true);
            client.Frame();
        }
        // The key has to be released for the next press to count as a new one. The tip from the
        // held key is still valid, so that press quits.
        client.SetKey(Key::Escape, false);
        client.Frame();
        EXPECT_FALSE(World::Instance().wantsToQuit);
        client.Press(Key::Escape);
        EXPECT_TRUE(World::Instance().wantsToQuit);
    }
}

// Otherwise the next press would quit, although the player sees no tip.
TEST(hall, TipAboutEscapeStaysWhileAMatchBegins) {
    TestClient client;
    SkipToHall(client);
    client.Press(Key::Escape);
    // The match is announced while the tip is shown, so the change of screens happens within its
    // lifetime.
    AnnounceOfflineMatch(client);
    client.Run(0.5);
    EXPECT_TRUE(client.IsShown(In("TipWithTween")));
}

TEST(hall, TipAboutEscapeCoversMessagesThatMustBeRead) {
    TestClient client;
    SkipToHall(client);
    // A prompt that lies above everything else in the hall, so it is the hardest one to cover.
    const SceneObject* const question = Prompts::ShowOverAll("The connection is lost. Try again?");
    client.Press(Key::Escape);
    const Panel& tip = *World::Instance().FindComponent<TipWithTween>()->object().GetComponent<Panel>();
    // Compares the depths of the two panels. The tip must be drawn above, or the player wouldn't
    // know that the next press quits.
    EXPECT_TRUE(IsLower(*question->GetComponent<Panel>(), tip));
}

TEST(hall, EscapeDoesntQuitGameWhilePlayerTypes) {
    TestClient client;
    EnterHall(client);
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    client.Type(In("RoomInvite", "Window/Name"), "Sea Gul");
    // While the field has the focus, the key belongs to it, so even two presses in a row don't
    // quit.
    client.Press(Key::Escape);
    client.Press(Key::Escape);
    EXPECT_FALSE(World::Instance().wantsToQuit);
    client.Press(Key::Backspace);
    EXPECT_EQ(client.TextOf(In("RoomInvite", "Window/Name")), "Sea Gu") << "The field must keep the focus.";
    client.Tap(In("RoomInvite", "Window/Cancel"));
    // With the window closed, nothing takes the key any more, and two presses quit as usual.
    client.Press(Key::Escape);
    client.Press(Key::Escape);
    EXPECT_TRUE(World::Instance().wantsToQuit);
}

}  // namespace
}  // namespace hc
