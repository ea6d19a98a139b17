// Taps each button several times in a row. The player may get no more than he intended.
//
// kButtons lists buttons that open or close a screen, order something, change clothes or start a match. The suite
// "taps" tries each of them with a part of all combinations of taps and server delays. "everytap" tries all
// combinations, in cases such as "everytap.Pay_Late". That takes a quarter of an hour, so it runs only on request.
#include <gtest/gtest.h>

#include <map>

#include "base/Find.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"

namespace hc {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

// ---- how the player gets to the buttons

constexpr uint32_t kOwned = 5011;

// The account is changed on the server, so the client learns of it by an update. The two seconds
// let that arrive before a test goes on. The clothing is lent for a week, given in seconds.
void EnterHallRich(TestClient& client) {
    EnterHall(client);
    client.servers().Change([](standin::Account& account) {
        for (const uint32_t goods : {2, 11, 4011, 4101, 4111}) account.Give(goods, 9000);
        account.GiveClothing(kOwned, 7 * 24 * 3600);
    });
    client.Run(2);
    client.RunUntilGone(In("UISwitchLoading"));
}

// Reaching the level opens a popup over the hall, which has to be closed before the button for
// ranked matches can be tapped.
void EnterHallAtLevel3(TestClient& client) {
    EnterHallRich(client);
    client.servers().Change([](standin::Account& account) { account.info.level = 3; });
    client.Run(2);
    CloseLevelUp(client);
}

// The option is set before the servers restart, and the client then goes through the introduction
// that the other ways skip.
void NameClub(TestClient& client) {
    client.servers().options.skipsIntroduction = false;
    client.servers().Restart();
    SkipToWelcome(client);
    client.Tap("Form/Suggest");
}

void AskToLeave(TestClient& client) {
    EnterHallRich(client);
    client.Tap(In("UIHall", "Corner/Logout"));
}

// Unlike EnterHallAtLevel3, this leaves the popup to come, because its close button is the one to
// be tapped. Tap waits until it is in reach.
void RiseALevel(TestClient& client) {
    EnterHallRich(client);
    client.servers().Change([](standin::Account& account) { account.info.level = 3; });
}

void OpenCareer(TestClient& client) {
    EnterHallRich(client);
    OpenFromHall(client, "Solo/Career", "UICareer");
}

void OpenSection(TestClient& client) {
    OpenCareer(client);
    client.Tap("Section101");
}

void OpenPractice(TestClient& client) {
    EnterHallRich(client);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
}

// Opens the practice screen with a made-up outcome, which saves playing the drill.
void EndDrill(TestClient& client) {
    EnterHallRich(client);
    RunScript(R"(TopPanelManager:ShowPanel("UIPracticeCourt", nil, {
        outcome = {id = 10004, states = {1, 1}, count = 2}}))");
}

// Shows the result of a career match that was never played. The award in it is what brings up the
// popup with the new player after "Continue", so SeeNewPlayer depends on it.
void EndMatch(TestClient& client) {
    EnterHallRich(client);
    RunScript(R"(CurSectionID = 101
        TopPanelManager:Open("UIMatchResult"):Show({league_type = LeagueType.LT_CAREER,
            awards = {{id = 1004, value = 1}}, career = {star_value = 2}}, true))");
}

void SeeNewPlayer(TestClient& client) {
    EndMatch(client);
    client.Tap("Window/Continue");
}

void OpenRanked(TestClient& client) {
    EnterHallAtLevel3(client);
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
}

// Plays a real ranked match until its result is shown. The grade is shown two screens later.
void EndRanked(TestClient& client) {
    OpenRanked(client);
    client.Tap(In("UIQualifyingNewer", "Play"));
    client.RunUntilShown(In("UISelectRole"));
    client.Tap("Ready");
    // The limit must cover the whole match. Tap keeps it short with its setting for matchSeconds.
    client.RunUntilShown(In("UIChallengeResult"), 400);
}

// Goes through both result screens and then waits, as the grade comes only after them.
void SeeGrade(TestClient& client) {
    EndRanked(client);
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.Run(12);
}

void StartFromRoom(TestClient& client) {
    OpenRoom(client);
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilShown(In("UISelectRole"));
}

void OpenInvitation(TestClient& client) {
    OpenRoom(client);
    client.Run(1);  // otherwise the seats would still change under his finger
    client.Tap("Away/Seat1");
}

void OpenSquad(TestClient& client) {
    EnterHallRich(client);
    OpenFromHall(client, "Squad", "UISquad");
}

void OpenRole(TestClient& client) {
    OpenSquad(client);
    client.Tap("Places/1Player");
}

void OpenLottery(TestClient& client) {
    EnterHallRich(client);
    OpenFromHall(client, "Lottery", "UILottery");
}

void SeePrize(TestClient& client) {
    OpenLottery(client);
    client.Tap("Draw1/Go");
}

void OpenShop(TestClient& client) {
    EnterHallRich(client);
    OpenFromHall(client, "Fashion", "UIFashion");
}

void ChooseShirt(TestClient& client) {
    OpenShop(client);
    client.Tap("Offer5022");
}

// The first tap on "Act" only opens the choice of a duration. The entry "Buy" tests that tap, and
// "BuyForADay" the one that follows.
void ChooseDuration(TestClient& client) {
    ChooseShirt(client);
    client.Tap(In("UIFashion", "Act"));
}

void ChooseOwn(TestClient& client) {
    OpenShop(client);
    client.Tap("Offer5011");
}

void FillBasket(TestClient& client) {
    OpenShop(client);
    for (const char* piece : {"Offer5022", "Offer5003"}) client.Tap(piece);
    client.Tap(In("UIFashion", "More"));
}

void OpenStore(TestClient& client) {
    OpenShop(client);
    // Waits for the account update with the player's new diamonds. If it arrived while the store is open, the store
    // would announce them as a purchase.
    client.Run(1);
    client.Tap(In("UIFashion", "Recharge"));
}

void BuyDiamonds(TestClient& client) {
    OpenStore(client);
    client.Tap("Offer1/Pay");
}

// A button together with the way to it. The function in reach gets a fresh client and must leave
// it where the path can be found and tapped within ten seconds.
struct Button {
    const char* name;
    void (*reach)(TestClient&);
    std::string path;
    bool isRepeated = false;  // whether each tap may count, and not only the first
};

// The position of an entry decides which delays and taps the suite "taps" tries with it, so an
// entry inserted in the middle changes the cases of those below. The name becomes part of the
// test's name, and the test for "Train" looks its entry up by it.
const Button kButtons[] = {
    {"Found", NameClub, "Form/Start"},
    {"Career", EnterHallRich, In("UIHall", "Ways/Solo/Career")},
    {"Practice", EnterHallRich, In("UIHall", "Ways/Solo/Tour")},
    {"Ranked", EnterHallRich, In("UIHall", "Ways/Ranked")},
    {"Room", EnterHallRich, In("UIHall", "Ways/Room")},
    {"Squad", EnterHallRich, In("UIHall", "Ways/Squad")},
    {"Fashion", EnterHallRich, In("UIHall", "Ways/Fashion")},
    {"Lottery", EnterHallRich, In("UIHall", "Ways/Lottery")},
    {"Notices", EnterHallRich, In("UIHall", "Corner/Notices")},
    {"Logout", EnterHallRich, In("UIHall", "Corner/Logout")},
    {"NoticesClose", OpenNotices, In("HallNotices", "Window/Close")},
    {"LogoutCancel", AskToLeave, "PopupMessage1/Window/Cancel"},
    {"LevelUpClose", RiseALevel, In("TeamUpgradePopup", "Window/ButtonClose")},
    {"CareerBack", OpenCareer, In("UICareer", "Back")},
    {"Section", OpenCareer, "Section101"},
    {"SectionClose", OpenSection, In("UICareerSection", "Window/Close")},
    {"SectionStart", OpenSection, In("UICareerSection", "Window/Start")},
    {"Pause", PlayAlone, In("ButtonPause")},
    {"PauseContinue", Pause, In("UIPause", "Window/Continue")},
    {"PauseOut", Pause, In("UIPause", "Window/Out")},
    {"ResultContinue", EndMatch, In("UIMatchResult", "Window/Continue")},
    {"NewPlayerOk", SeeNewPlayer, In("RoleAcquirePopupNew", "Window/OK")},
    {"PracticeBack", OpenPractice, In("UIPracticeCourt", "Back")},
    {"TeamMatch", OpenPractice, In("UIPracticeCourt", "Team")},
    {"Duel", OpenPractice, In("UIPracticeCourt", "Duel")},
    {"FreePractice", OpenPractice, In("UIPracticeCourt", "Free")},
    {"Drill", OpenPractice, "Drills/Drill10004/Widget"},
    {"SkillLesson", OpenPractice, "Drills/Drill20002/Widget"},
    {"DrillOk", EndDrill, In("PractiseResult", "Window/OK")},
    {"DrillAgain", EndDrill, In("PractiseResult", "Window/Restart")},
    {"RankedPlay", OpenRanked, In("UIQualifyingNewer", "Play")},
    {"RankedParty", OpenRanked, In("UIQualifyingNewer", "Party")},
    {"BoxScoreContinue", EndRanked, In("UIChallengeResult", "Continue")},
    {"GradeContinue", SeeGrade, "Middle/ButtonOK"},
    {"RoomBack", OpenRoom, In("UIRoom", "Back")},
    {"RoomStart", OpenRoom, In("UIRoom", "Start")},
    {"RoomRanked", OpenRoom, In("UIRoom", "Ranked")},
    {"Ready", StartFromRoom, In("UISelectRole", "Ready")},
    {"InvitationCancel", OpenInvitation, In("RoomInvite", "Window/Cancel")},
    {"Role", OpenSquad, "Places/1Player"},
    {"RoleBack", OpenRole, In("RoleDetail", "Back")},
    {"Train", OpenRole, "Card/Level/Raise", true},
    {"Promote", OpenRole, "Card/Quality/Raise", true},
    {"Draw", OpenLottery, "Draw1/Go"},
    {"DrawOk", SeePrize, In("GoodsLotteryPopup", "Won/OK")},
    {"TryOn", OpenShop, "Offer5022"},
    {"Buy", ChooseShirt, In("UIFashion", "Act")},
    {"BuyForADay", ChooseDuration, "buyBtn"},
    {"BuyClose", ChooseDuration, "TitleBar/Close"},
    {"Wear", ChooseOwn, In("UIFashion", "Act")},
    {"Renew", ChooseOwn, In("UIFashion", "More")},
    {"BuyAll", FillBasket, "Window/Foot/Buy"},
    {"Advert", OpenShop, In("UIFashion", "Advert")},
    {"Recharge", OpenShop, In("UIFashion", "Recharge")},
    {"RechargeClose", OpenStore, In("RechargePopup", "Window/Close")},
    {"Pay", OpenStore, "Offer1/Pay"},
    {"PayOk", BuyDiamonds, In("GoodsAcquirePopup", "Window/OK")},
};

// ---- how the servers answer

struct Habit {
    const char* name;
    std::chrono::milliseconds answers{}, news{};  // delays of answers and of notifications
};

constexpr Habit kHabits[] = {{"AtOnce"}, {"Late", 400ms}, {"NewsLater", 0ms, 1500ms}};

constexpr std::array kAnswers = {
    BuyStoreGoodsRespID, BuyLotteryRespID, EnhanceLevelRespID, ImproveQualityRespID, FashionOperationRespID,
    CreateRoomRespID,    StartMatchRespID, RoomActionRespID,   GetAdAwardRespID,     CheckRechargeInfoRspID};
constexpr std::array kNews = {UpdatePlayerDataID, UpdateGoodsID, NotifyMatchInfoID, NotifyGameStartID};

// ---- what the player has done

using Deeds = std::map<std::string, size_t>;

// Only requests listed here are counted. A new button that sends another one needs it added, or
// repeated sending goes unnoticed.
constexpr std::array kRequests = {BuyStoreGoodsID,    BuyLotteryReqID, EnhanceLevelReqID, ImproveQualityReqID,
                                  FashionOperationID, CreateRoomReqID, StartMatchReqID,   SelectFightRoleID,
                                  RoomActionReqID,    ExitGameReqID,   CreateTeamID,      CreateCaptainID};

// Counts from the start of the client, so callers compare two readings. Each request and service
// gets an entry even when its count is 0, which lets callers use at().
Deeds DeedsSoFar(TestClient& client, TestPhone& phone) {
    Deeds deeds;
    for (const msg::MsgID id : kRequests) deeds[EnumText(id)] = client.servers().Heard(id).size();
    for (const char* service : {"LoginPay.pay", "Adverts.showRewardAd"}) deeds[service] = phone.Heard(service).size();
    return deeds;
}

struct Series {
    int taps;
    double pause;  // seconds from one tap to the next
};

// Plays one series on a fresh client and returns what the taps caused, without what happened on
// the way to the button. A fresh client for each series keeps purchases and open screens from
// influencing the next one.
Deeds Tap(const Button& button, const Habit& habit, Series series) {
    TestSetup setup;
    setup.servers.matchSeconds = 12;
    for (const msg::MsgID id : kAnswers) setup.servers.faults.late[id] = habit.answers;
    for (const msg::MsgID id : kNews) setup.servers.faults.late[id] = habit.news;
    TestClient client(setup);
    button.reach(client);
    // The object is looked up in each check, since it may not exist yet or may be replaced while a
    // screen is opening. Being in the scene isn't enough: it also has to be in reach of a finger.
    const auto isInReach = [&] {
        const SceneObject* const target = World::Instance().Find(button.path);
        return target && client.IsInReach(*target);
    };
    client.RunUntil(isInReach, 10, button.path);
    client.Run(1);  // time to look at the button
    // The place is fixed before the first tap. Later taps hit the same spot even if another screen
    // lies there by then, just as those of a hasty player do.
    const Vector2 place = client.PlaceOf(client.RunUntilShown(button.path));
    TestPhone phone;
    phone.Silence("Adverts.showRewardAd");  // an advert would last too long
    // Both the counts and the client's report are read right before the first tap, so that nothing
    // done by reach is counted.
    const Deeds before = DeedsSoFar(client, phone);
    client.Tell();
    for (int tap = 0; tap < series.taps; ++tap) {
        // Finger down and finger up get a frame each, so the game sees both states.
        client.FingerDown(0, place);
        client.Frame();
        client.FingerUp(0);
        client.Frame();
        client.Run(series.pause - 2 / setup.framesPerSecond);
    }
    // Longer than the longest delay of 1.5 s, so that late answers and what they set off are still
    // counted.
    client.Run(4);
    Deeds deeds = DeedsSoFar(client, phone);
    for (auto& [deed, count] : deeds) count -= before.at(deed);
    const std::string told = client.Tell();
    for (const std::string news : {"match made\n", "scene Startup\n"}) {
        // These two entries exist only if the event occurred. TestBody reads a missing one as 0.
        for (size_t at = 0; (at = told.find(news, at)) != told.npos; ++at) ++deeds[news];
    }
    return deeds;
}

// ---- the cases

class TapsCase : public testing::Test {
public:
    // The button and the habit are kept as references and must outlive the case, which the
    // elements of kButtons and kHabits do. The series are the case's own copy.
    TapsCase(const Button& button, const Habit& habit, std::vector<Series> all)
        : m_button(button), m_habit(habit), m_all(std::move(all)) {}

private:
    // A single tap under the same delays shows what the player means, and more taps may not exceed
    // it. If one tap sends one request, five taps on "Draw" may send one and five on "Train" up to
    // five. Doing less is accepted. A deed that the single tap didn't cause at all has a limit of
    // 0.
    void TestBody() override {
        Deeds meant = Tap(m_button, m_habit, {1, 0.1});
        for (const Series& series : m_all) {
            for (const auto& [deed, count] : Tap(m_button, m_habit, series)) {
                const size_t most = meant[deed] * (m_button.isRepeated ? series.taps : 1);
                EXPECT_LE(count, most) << Format("{0}: {1} taps, {2} s apart", deed, series.taps, series.pause);
            }
        }
    }

    const Button& m_button;
    const Habit& m_habit;
    const std::vector<Series> m_all;
};

// The factory runs long after this function has returned, when the test is due. So it copies the
// series, which are local to the caller, and refers only to the button and the habit. The test
// object then belongs to gtest.
void List(const char* suite, const std::string& name, const Button& button, const Habit& habit,
          const std::vector<Series>& series) {
    testing::RegisterTest(suite, name.c_str(), nullptr, nullptr, __FILE__, __LINE__,
                          [&, series] { return new TapsCase(button, habit, series); });
}

// Runs before main, because all tests must be registered before gtest starts them. It reads
// kButtons, which is therefore defined above it in the same file.
const bool kButtonsAreListed = [] {
    std::vector<Series> all;
    for (const int taps : {2, 3, 5}) {
        for (const double pause : {0.1, 0.2, 0.3, 0.4, 0.5, 0.6}) all.push_back({taps, pause});
    }
    for (size_t i = 0; i < std::size(kButtons); ++i) {
        const Button& button = kButtons[i];
        // Picks two of the 18 series. The first button gets numbers 0 and 8, which are 2 taps 0.1
        // s apart and 3 taps 0.3 s apart; the second gets 5 and 13. The two always differ, and as
        // 5 and 18 have no common divisor, 18 buttons in a row go through all series.
        const std::vector<Series> share = {all[5 * i % all.size()], all[(5 * i + 8) % all.size()]};
        List("taps", button.name, button, kHabits[i % std::size(kHabits)], share);
        for (const Habit& habit : kHabits) {
            List("everytap", Format("{0}_{1}", button.name, habit.name), button, habit, all);
        }
    }
    return true;
}();

// The cases above would also pass if taps got lost. This one demands that none does, with five
// taps 0.3 s apart and servers that answer at once.
TEST(quicktaps, EachTapOnTrainSendsOneRequest) {
    const Button& train = *FindBy(kButtons, &Button::name, std::string_view("Train"));
    EXPECT_EQ(Tap(train, kHabits[0], {5, 0.3}).at(EnumText(EnhanceLevelReqID)), 5u);
}

// The popup with the new player opens under his finger, and its button says "Continue", too.
TEST(quicktaps, TwoTapsAfterAMatchDontHideTheNewPlayer) {
    TestClient client;
    EndMatch(client);
    client.Run(1);
    // The place of the first button is kept for both taps, although the second tap may meet the
    // popup there.
    const Vector2 place = client.PlaceOf(client.RunUntilShown(In("UIMatchResult", "Window/Continue")));
    for (int tap = 0; tap < 2; ++tap) {
        // A drag that ends where it began is a tap of 0.1 s. With the wait after it, the taps
        // start half a second apart.
        client.Drag(place, place, 0.1);
        client.Run(0.4);
    }
    EXPECT_TRUE(client.IsShown(In("RoleAcquirePopupNew")));
}

}  // namespace
}  // namespace hc
