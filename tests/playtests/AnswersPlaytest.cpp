// Checks that the hall shows the player the result of what he does: what he got, what has grown, what a prize is for,
// and where he can get what he still needs.
#include <gtest/gtest.h>

#include <algorithm>

#include "base/Files.h"
#include "client/common/Texts.h"
#include "client/session/Client.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/Career.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Notices.h"
#include "schema/msg/Rooms.h"
#include "stage/draw/Picture.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/Sprite.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;

class answers : public testing::Test {
protected:
    answers() { EnterHall(client); }

    TestClient client;
};

TEST_F(answers, PopupShowsPurchasedDiamonds) {
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Tap(In("UIFashion", "Recharge"));
    client.Tap(In("RechargePopup", "Window/Offers/Offer1/Pay"));
    // The goods entry appears only once the purchase has gone through, so the wait is on the entry
    // itself and has a generous limit.
    client.RunUntilShown(In("GoodsAcquirePopup", "Window/Goods/Goods(Clone)"), 60);
    client.Run(0.3);
    client.Picture("diamonds");
    EXPECT_EQ(client.TextOf(In("GoodsAcquirePopup", "Window/Goods/Goods(Clone)/Count")), "×60");
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));
    client.Tap(In("RechargePopup", "Window/Close"));
}

TEST_F(answers, GoldGainIsShownOnlyOnce) {
    OpenFromHall(client, "Squad", "UISquad");
    client.Run(1);
    // Goods 2 is gold: giving 200 of it must put "+200" beside the gold count in the purse.
    client.servers().Change([](standin::Account& account) { account.Give(2, 200); });
    client.RunUntilDelivered();
    client.Run(0.3);
    client.Picture("gold");
    EXPECT_EQ(client.TextOf(In("UISquad", "Purse/Gold/Gain")), "+200");
    client.Tap(In("UISquad", "Back"));
    client.Run(1);
    // The hall has a purse of its own. Its gain label must stay empty, because the same 200 was
    // already shown on the squad screen.
    EXPECT_EQ(client.TextOf(In("UIHall", "Purse/Gold/Gain")), "") << "he has seen it already";
}

TEST_F(answers, ReachedAwardsAreShownOnceInTheHall) {
    client.servers().Change([](standin::Account& account) {
        // The stars of a chapter are the sum of its medal ranks: 3 + 1 = 4, which reaches the
        // first reward and leaves the next one at 8.
        account.extra().chapters = {{.id = 1,
                                     .sections = {{.id = 101, .is_complete = 1, .medal_rank = 3},
                                                  {.id = 102, .is_complete = 1, .medal_rank = 1}}}};
        account.info.qualifying_newer->max_history_score = 40;
    });
    // The fixture has already entered the hall with the old account, so the client starts over and
    // enters it with the chapters and the score set above.
    client.Restart();
    EnterHall(client);
    client.RunUntilShown(In("GoodsAcquirePopup", "Window/OK"), 2);
    client.Run(0.5);
    client.Picture("awards");
    EXPECT_EQ(client.TextOf(In("GoodsAcquirePopup", "Window/Reason")),
              "4 stars in \"The Docks\" (next reward at 8)  ·  Rank reached: Bronze II");
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));
    // Each round leaves the hall and comes back to it, so awards that were announced on every
    // entry would show up again here.
    for (const char* screen : {"Squad", "Fashion"}) {
        OpenFromHall(client, screen, Format("UI{0}", screen));
        client.Tap(In(Format("UI{0}", screen), "Back"));
        client.Run(1);
        EXPECT_FALSE(client.IsShown(In("GoodsAcquirePopup")));
    }
}

// The platform has paid the bronze award for stars in the first chapter, and all but the gold one in the second. It
// refuses the award for the club's level.
TEST_F(answers, EachDueAwardIsRequestedOnce) {
    client.servers().Change([](standin::Account& account) {
        account.info.level = 2;
        // The first chapter has 3 + 3 + 2 = 8 stars, enough for award 2 but not for award 3. The
        // second gets 4 sections of 3 stars below, 12 in all, and lacks only award 3.
        account.extra().chapters = {{.id = 1,
                                     .is_bronze_awarded = 1,
                                     .sections = {{.id = 101, .is_complete = 1, .medal_rank = 3},
                                                  {.id = 102, .is_complete = 1, .medal_rank = 3},
                                                  {.id = 103, .is_complete = 1, .medal_rank = 2}}},
                                    {.id = 2, .is_bronze_awarded = 1, .is_silver_awarded = 1}};
        for (const uint32_t section : {201, 202, 203, 204}) {
            account.extra().chapters[1].sections.push_back({.id = section, .is_complete = 1, .medal_rank = 3});
        }
    });
    // With the award states cleared, the award for the level is open again, so the client asks for
    // it and meets the refusal set up next.
    client.servers().Change([](standin::Account& account) { account.extra().level_award_state.clear(); });
    client.servers().Refuse<msg::GetLevelAwardResp>(GetLevelAwardReqID, GetLevelAwardRespID,
                                                    msg::ErrorID::INVALID_OPERATION, 1000);
    client.Restart();
    EnterHall(client);
    // Leaves time for a second request to turn up. A client that repeated itself would otherwise
    // pass.
    client.Run(2);
    std::string asked;
    // All requests are joined in the order they were heard, so one comparison catches a missing,
    // repeated, superfluous or misplaced one.
    for (const std::string& body : client.servers().Heard(GetChapterStarAwardID)) {
        const auto request = Decode<msg::GetChapterStarAward>(body);
        asked += Format("chapter {0} award {1}, ", request.chapter_id, request.award_type);
    }
    EXPECT_EQ(asked, "chapter 1 award 2, chapter 2 award 3, ");
    // A refusal must not make the client ask again, or it would go on asking for as long as the
    // platform refuses.
    EXPECT_EQ(client.servers().Heard(GetLevelAwardReqID).size(), 1u) << "requests for the refused award";
}

TEST_F(answers, AwardsForNewLevelAppearOnceItsPopupIsClosed) {
    client.servers().Change([](standin::Account& account) { account.info.level = 2; });
    client.servers().Change([](standin::Account& account) { account.extra().level_award_state.clear(); });
    client.RunUntilShown(In("TeamUpgradePopup"), 2);
    RunScript("Awards.Claim()");  // as after a match
    // Gives the claimed award time to arrive. The popup must then be held back by the open level
    // popup, not merely be late.
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("GoodsAcquirePopup")));
    client.Tap(In("TeamUpgradePopup", "Window/ButtonClose"));
    client.RunUntilShown(In("GoodsAcquirePopup"), 1);
    // The reason joins the cause of the award and the purpose of the goods, each on its own line.
    EXPECT_EQ(client.TextOf(In("GoodsAcquirePopup", "Window/Reason")),
              "Club level 2\nChalk notes · For training players below level 10.");
}

TEST_F(answers, AWinNamesTheNextClubLevelAlsoIfItBringsGoods) {
    const std::string notes = "Chalk notes · For training players below level 10.";
    // Opens a fresh result window with the given awards and returns its purpose text. The awards
    // are the inside of a Lua list, so several can be passed, separated by commas.
    const auto show = [&](const char* awards, bool hasWon) {
        // The window of the previous call is destroyed at once, so that the text read below can't
        // be a leftover.
        if (SceneObject* const last = World::Instance().Find(In("UIMatchResult"))) last->DestroyNow();
        // Format turns doubled braces into single ones: for the first call below the script reads
        // Show({awards = {{id = 2, value = 200}}}, false).
        RunScript(Format("TopPanelManager:Open('UIMatchResult'):Show({{awards = {{{0}}}}}, {1})", awards,
                         hasWon ? "true" : "false"));
        return client.TextOf(In("UIMatchResult", "Window/Purpose"));
    };
    client.servers().Change([](standin::Account& account) { account.info.level = 29; });
    client.RunUntilDelivered();
    // Gold has no purpose to explain, so the way to the next level fills the line even after a
    // defeat. Goods with a purpose push it out after a defeat, but after a win both are shown, the
    // level first.
    EXPECT_EQ(show("{id = 2, value = 200}", false), "2844 XP to club level 30");
    EXPECT_EQ(show("{id = 2, value = 200}, {id = 4011, value = 1}", false), notes);
    EXPECT_EQ(show("{id = 2, value = 200}, {id = 4011, value = 1}", true), "2844 XP to club level 30\n" + notes);
    // The window stays open while the experience grows, and its text must follow: 2844 - 44 =
    // 2800.
    client.servers().Change([](standin::Account& account) { account.info.exp += 44; });
    client.RunUntilDelivered();
    EXPECT_EQ(client.TextOf(In("UIMatchResult", "Window/Purpose")), "2800 XP to club level 30\n" + notes);
    // Level 30 is the highest, so the line about the next level goes and the purpose of the goods
    // alone remains.
    client.servers().Change([](standin::Account& account) { account.info.level = 30; });
    client.RunUntilDelivered();
    EXPECT_EQ(client.TextOf(In("UIMatchResult", "Window/Purpose")), notes);
}

// Other teams' goods may have long descriptions.
TEST_F(answers, ALongPurposeLeavesTheNextClubLevelReadable) {
    // Five copies of the purpose, together with the line about the next level that a win adds,
    // make the text far longer than usual.
    RunScript("local row = Look.GoodsRow(4011) row.purpose = row.purpose:rep(5)");
    RunScript("TopPanelManager:Open('UIMatchResult'):Show({awards = {{id = 4011, value = 1}}}, true)");
    const SceneObject& lines = client.RunUntilShown(In("UIMatchResult", "Window/Purpose"));
    // The label may shrink its text to make it fit, so the size really drawn is checked, not the
    // one it was set up with.
    EXPECT_GE(lines.GetComponent<Label>()->shownFontSize(), 18);
}

TEST_F(answers, HighestClubLevelIsCelebratedAndPromisesNoHigherOne) {
    client.servers().Change([](standin::Account& account) { account.info.level = 29; });
    client.RunUntilDelivered();
    RunScript("TopPanelManager:Open('UIMatchResult'):Show({awards = {{id = 5, value = 40}}}, true)");
    // Goods 5 bring no purpose of their own, so this line is the whole text, and nothing is left
    // of it once the top level is reached.
    EXPECT_EQ(client.TextOf(In("UIMatchResult", "Window/Purpose")), "2844 XP to club level 30");
    client.servers().Change([](standin::Account& account) { account.info.level = 30; });
    client.RunUntilShown(In("TeamUpgradePopup"), 2);
    EXPECT_EQ(client.TextOf(In("UIMatchResult", "Window/Purpose")), "");
    // At the top level the bar is full, although there is no next level to measure the experience
    // against.
    EXPECT_EQ(PartOf<ProgressBar>(client.RunUntilShown(In("UIHall")), "Club/Experience").value(), 1);
}

TEST_F(answers, AwardsDontCoverTheChoiceOfRoles) {
    OpenFromHall(client, "Room", "UIRoom");
    client.servers().Change([](standin::Account& account) { account.info.level = 2; });
    client.servers().Change([](standin::Account& account) { account.extra().level_award_state.clear(); });
    client.RunUntilShown(In("TeamUpgradePopup"), 2);
    // Both calls are in one script, so the award is requested and the search for a match begun
    // without a frame between them.
    RunScript("Awards.Claim() TopPanelManager:Current().search:Start()");
    client.RunUntilShown(In("UISelectRole"), 15);
    // Closing the level popup removes the other thing that holds the awards back. From here on
    // only the choice of roles does.
    client.Tap(In("TeamUpgradePopup", "Window/ButtonClose"));
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("GoodsAcquirePopup")));
    RunScript("jumpToUI('UIHall')");  // as after the match
    client.RunUntilShown(In("GoodsAcquirePopup"), 1);
}

// A guest's host may start the match at any moment, and the choice of roles would begin behind the awards.
TEST_F(answers, AwardsDontCoverARoom) {
    OpenFromHall(client, "Room", "UIRoom");
    client.servers().Change([](standin::Account& account) { account.info.level = 2; });
    client.servers().Change([](standin::Account& account) { account.extra().level_award_state.clear(); });
    client.RunUntilShown(In("TeamUpgradePopup"), 2);
    RunScript("Awards.Claim()");
    // With the level popup closed, only the room can still keep the awards waiting. Leaving the
    // room then brings them up.
    client.Tap(In("TeamUpgradePopup", "Window/ButtonClose"));
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("GoodsAcquirePopup")));
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("GoodsAcquirePopup"), 1);
    // Kept for the comparison at the end: awards interrupted before he confirmed them must come
    // back with the same text, not be lost or replaced.
    const std::string reason = client.TextOf(In("GoodsAcquirePopup", "Window/Reason"));

    RunScript("jumpToUI('UIRoom')");  // as if he accepted an invitation
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("GoodsAcquirePopup")));
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("GoodsAcquirePopup"), 1);
    EXPECT_EQ(client.TextOf(In("GoodsAcquirePopup", "Window/Reason")), reason);
}

// The match would take them away before he could read them.
TEST_F(answers, AwardsWaitFromTheRequestForAMatchUntilHeIsBack) {
    // Both career taps are needed: the first opens the section's window, the second asks for the
    // match.
    const std::vector<std::string> section = {"Section101", In("UICareerSection", "Window/Start")};
    const struct {
        const char* way;
        const char* screen;
        std::vector<std::string> taps;  // the last one asks for the match
        double delay;                   // from then until the platform pays the award. It is read in the same frame
        bool isRefused;
    } kCases[] = {
        {"Solo/Career", "UICareer", section, 0, false},
        {"Solo/Career", "UICareer", section, 0.1, false},
        {"Solo/Career", "UICareer", section, 0, true},
        {"Solo/Tour", "UIPracticeCourt", {"Free"}, 0, false},
    };
    for (const auto& [way, screen, taps, delay, isRefused] : kCases) {
        SCOPED_TRACE(Format("{0} {1} {2}", screen, delay, isRefused));
        client.servers().Change([](standin::Account& account) { account.info.level = 2; });
        client.servers().Change([](standin::Account& account) { account.extra().level_award_state.clear(); });
        standin::Line* line = nullptr;
        // The handler only remembers who asked and sends no answer. The test can so choose the
        // moment at which the award is paid, which is what the cases differ in.
        client.servers().Replace(GetLevelAwardReqID, [&](standin::Line& asked, const Pack&) { line = &asked; });
        client.Restart();
        EnterHall(client);
        // The request must be out before the match is asked for, as the line it came on is used
        // below to answer it.
        client.RunUntil([&] { return line; }, 2, "the request for the award");
        // Set only for the case in which no match comes about. He then stays in the hall's
        // screens, and the awards must not wait for a match that never starts.
        if (isRefused)
            client.servers().Refuse<msg::CreateRoomResp>(CreateRoomReqID, CreateRoomRespID,
                                                         msg::ErrorID::INVALID_OPERATION);
        OpenFromHall(client, way, screen);
        for (const std::string& button : taps) client.Tap(button);
        // Moves the clock on between the tap that asks for the match and the payment, without
        // running a frame here.
        client.clock().Advance(delay);
        // The held-back request is answered by hand, with 100 gold for level 2.
        line->Send(GetLevelAwardRespID, msg::GetLevelAwardResp{.level = 2, .awards = {{.id = 2, .value = 100}}});
        if (isRefused) {
            client.Tap("PopupMessage/Window/OK");
        } else {
            const auto isPlaying = [&] {
                // The check sits inside the condition, so it is repeated whenever the condition is
                // tested, up to the moment the match runs. A popup that flashed up in between
                // would be caught.
                EXPECT_FALSE(client.IsShown(In("GoodsAcquirePopup")));
                // There may be no match object yet, and one that exists may not be running yet, so
                // both are asked in this order.
                return Client::Current()->mCurMatch() && Client::Current()->mCurMatch()->running;
            };
            client.RunUntil(isPlaying, 30, "the match");
            RunScript("jumpToUI('UIHall')");  // as after the match
        }
        client.RunUntilShown(In("GoodsAcquirePopup"), 20);
    }
}

TEST_F(answers, QuestionForReviewFollowsNewPlayer) {
    client.servers().Change([](standin::Account& account) { account.info.level = 5; });  // the game asks at this level
    client.RunUntilDelivered();
    // Goods 1003 are a player, so continuing from the result opens the popup for a new player,
    // which the question must not cover.
    RunScript("TopPanelManager:Open('UIMatchResult'):Show({awards = {{id = 1003, value = 1}}}, true)");
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("RoleAcquirePopupNew"), 1);
    // Waits a while with the player's popup open, to show that the question is held back until he
    // confirms it.
    client.Run(0.5);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
    client.Tap(In("RoleAcquirePopupNew", "Window/OK"));
    client.RunUntilShown("PopupMessage1", 1);
}

TEST_F(answers, BeatenRivalsSpeakOfNextMatchOnlyUntilItIsWon) {
    // The number serves as the completion flag and as the medal rank of section 102, so 0 means
    // the next match is still ahead and 1 that it is won.
    for (const uint32_t hasWonNext : {0, 1}) {
        client.servers().Change([&](standin::Account& account) {
            account.extra().chapters = {
                {.id = 1,
                 .sections = {{.id = 101, .is_complete = 1, .medal_rank = 1},
                              {.id = 102, .is_complete = hasWonNext, .medal_rank = hasWonNext}}}};
        });
        client.Restart();
        EnterHall(client);
        // Sets section 101 of chapter 1 as the one just played, since the window gets only awards
        // and stars and not the section.
        RunScript(R"(CurChapterID, CurSectionID = 1, 101
            TopPanelManager:Open('UIMatchResult'):Show({awards = {}, career = {star_value = 3}}, true))");
        const std::string words = client.TextOf(In("UIMatchResult", "Window/Goals"));
        // Both sides must agree: with 0 the name has to be found, and with 1 it must be absent.
        EXPECT_EQ(words.find("Pudding") == std::string::npos, hasWonNext == 1) << words;
    }
}

TEST_F(answers, TrainingShowsWhatItHasBrought) {
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.Tap("Card/Level/Raise");
    client.RunUntil([&] { return client.TextOf("Card/Level/Name") == "Level 2"; }, 2, "the next level");
    client.RunUntilDelivered();
    client.Run(3);
    client.Picture("trained");
    std::string strengths;
    // The six spokes are read as one text, as it doesn't matter which of the strengths has grown:
    // a single "+" will do.
    for (int spoke = 1; spoke <= 6; ++spoke) strengths += client.TextOf(Format("Card/Web/{0}", spoke));
    EXPECT_NE(strengths.find("+"), std::string::npos) << strengths;

    // The gold pays for the first promotion. The second one then fails for want of something, and
    // the message must name the first chapter as a place to get it.
    client.servers().Change([](standin::Account& account) { account.Give(2, 5000); });
    client.RunUntilDelivered();
    client.Tap("Card/Quality/Raise");
    client.RunUntil([&] { return client.TextOf("Card/Quality/Name") == "Class 2"; }, 5, "the next class");
    client.RunUntilDelivered();
    client.Tap("Card/Quality/Raise");
    client.RunUntilShown("PopupMessage");
    client.Run(0.3);
    client.Picture("missing");
    const std::string words = client.TextOf("PopupMessage/Window/Message");
    EXPECT_NE(words.find(CommonFunction::GetConstString("CHAPTER_1")), std::string::npos) << words;
}

// Later chapters pay more, but he must be able to win there.
TEST_F(answers, MissingGoldLeadsToTheLastChapterInWhichThePlayerHasWon) {
    client.servers().Change([](standin::Account& account) {
        account.extra().chapters = {{.id = 1, .sections = {{.id = 101, .is_complete = 1}}},
                                    {.id = 2, .sections = {{.id = 201, .is_complete = 1}}},
                                    {.id = 3, .sections = {{.id = 301, .is_activate = 1}}}};
    });
    client.Restart();
    EnterHall(client);
    constexpr const char* kWays = "return table.concat(Club.WaysTo({0}), '; ')";
    // Chapter 3 is open but nothing in it is won, so gold leads to chapter 2. Goods 4012 name
    // another chapter and leave out practice, so the ways depend on the goods asked for.
    EXPECT_EQ(RunScript(Format(kWays, 2)), "Practice; Career (The Fish Market); Lucky draw");
    EXPECT_EQ(RunScript(Format(kWays, 4012)), "Career (The Lighthouse); Lucky draw");
}

// The rays light up once for several trainings in succession. Then they are off, or the window would draw them forever.
TEST_F(answers, RaysBehindATrainedPlayerDontFlickerOrStay) {
    client.servers().Change([](standin::Account& account) {
        // Plenty of everything, so that none of the taps below is turned down for lack of means.
        for (const uint32_t goods : {2, 4011, 4012}) account.Give(goods, 100'000);
    });
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.Run(1);
    const auto brightness = [] {
        const SceneObject* const rays = World::Instance().Find(In("RoleDetail", "Rays"));
        // Rays that can't be found count as dark, so the measurement also works before they have
        // been lit.
        return rays ? rays->GetComponent<Sprite>()->alpha() : 0;
    };
    const auto expectOff = [&] { EXPECT_FALSE(client.IsShown(In("RoleDetail", "Rays"))); };
    expectOff();

    // Both places are measured before the loop, so that inside it no frame passes but those it
    // counts.
    const Vector2 train = client.PlaceOf(client.RunUntilShown("Card/Level/Raise"));
    const Vector2 promote = client.PlaceOf(client.RunUntilShown("Card/Quality/Raise"));
    constexpr int kTaps = 10, kFramesPerTap = 8;
    float last = 0, darkest = 1;
    for (int frame = 0; frame < kTaps * kFramesPerTap; ++frame) {
        // Ten taps of 8 frames each make 80 frames. The finger goes down at frames 0, 8, 16 and so
        // on, and the tenth tap, at frame 72, promotes instead of training.
        if (frame % kFramesPerTap == 0) client.FingerDown(0, frame / kFramesPerTap == kTaps - 1 ? promote : train);
        // The finger is lifted two frames after it went down, which leaves six frames until the
        // next tap.
        if (frame % kFramesPerTap == 2) client.FingerUp(0);
        client.Frame();
        const float now = brightness();
        // Limits the change from one frame to the next. Rays that started anew with each tap would
        // jump and break it.
        EXPECT_LT(std::abs(now - last), 0.12f) << "frame " << frame;
        // The first two taps, 16 frames, are left out, because the rays are still growing brighter
        // from nothing.
        if (frame >= 2 * kFramesPerTap) darkest = std::min(darkest, now);
        last = now;
    }
    EXPECT_GT(darkest, 0.3f);
    // Shows that the last tap got through. Without it the rays might have stayed calm only because
    // the taps had no effect.
    EXPECT_NE(client.TextOf("Card/Quality/Name"), "Class 1");
    client.Run(2);
    expectOff();

    // An invitation may take him to another screen meanwhile.
    client.Tap("Card/Level/Raise");
    client.RunUntilShown(In("RoleDetail", "Rays"), 1);
    RunScript("TopPanelManager:ShowPanel('UIRoom')");
    client.Run(0.3);
    RunScript("TopPanelManager:GoBack()");
    // Just one frame passes after the return, so rays that were left lit and only now began to
    // fade would still be seen.
    client.Frame();
    EXPECT_TRUE(client.IsShown(In("RoleDetail")));
    expectOff();
    // Being cut short must not keep the rays from lighting up at the next training.
    client.Tap("Card/Level/Raise");
    client.RunUntilShown(In("RoleDetail", "Rays"), 1);
}

// Returns how many message boxes are open.
size_t Boxes() {
    const auto& popups = UIManager::Current()->BasePanel().children();
    // The name must match in full, so PopupMessage1 and PopupMessage3, which other tests use for a
    // question and an invitation, aren't counted.
    return static_cast<size_t>(std::ranges::count_if(
        popups, [](const SceneObject* popup) { return popup->name == "PopupMessage" && popup->activeSelf(); }));
}

TEST_F(answers, ExplanationsWaitUntilTheyAreRead) {
    // Taps the target four times in quick succession and expects a single box that stays until OK.
    // The second round shows that a box once closed can be opened again.
    const auto expectBox = [this](std::string_view target, std::string_view picture) {
        SCOPED_TRACE(target);
        const Vector2 place = client.PlaceOf(client.RunUntilShown(target));
        for (int twice = 0; twice < 2; ++twice) {
            for (int quickly = 0; quickly < 4; ++quickly) {
                client.FingerDown(0, place);
                client.Frame();
                client.FingerUp(0);
                client.Frame();
            }
            // Long enough for a box that closed by itself to be gone by the time they are counted.
            client.Run(15);
            client.Picture(picture);
            EXPECT_EQ(Boxes(), 1u);
            client.Tap("PopupMessage/Window/OK");
            client.Run(0.5);
            EXPECT_EQ(Boxes(), 0u);
        }
    };
    OpenFromHall(client, "Solo/Career", "UICareer");
    client.Run(1);
    expectBox("Section102", "explained_match");
    client.Tap(In("UICareer", "Back"));
    RunScript("TopPanelManager:Open('GoodsAcquirePopup'):SetGoodsData(4011, 2)");
    client.Run(1);
    expectBox(In("GoodsAcquirePopup", "Window/Goods/Goods(Clone)"), "explained_goods");
    client.Tap(In("GoodsAcquirePopup", "Window/OK"));

    // Without any 4011 the training can't be paid, so the button explains its price instead of
    // raising the level.
    client.servers().Change([](standin::Account& account) { account.Take(4011, account.CountOf(4011)); });
    client.RunUntilDelivered();
    OpenFromHall(client, "Squad", "UISquad");
    client.Tap("Places/1Player");
    client.Run(1);
    expectBox("Card/Level/Raise", "explained_price");
}

TEST_F(answers, ExplanationsGiveWayToWhatMattersMore) {
    const auto explain = [this] {
        client.Tap("Section102");
        client.RunUntilShown("PopupMessage");
        client.Run(1);
    };
    OpenFromHall(client, "Solo/Career", "UICareer");
    explain();
    // The invitation opens in a box of its own and leaves the explanation alone, so both have to
    // be closed, the invitation first.
    client.servers().Push(RoomActionRespID,
                          msg::RoomActionResp{.user_info = msg::UserInfo{.acc_id = "77", .name = "Ann"},
                                              .type = msg::RoomActionType::RAT_NOTIFY_INVITE,
                                              .room_id = "r1",
                                              .league_type = msg::LeagueType::LT_ROOM});
    client.RunUntilShown("PopupMessage3");
    client.Run(1);
    client.Picture("invited_while_explained");
    client.Tap("PopupMessage3/Window/Cancel");
    client.Tap("PopupMessage/Window/OK");

    // A message that takes the place of the explanation stays.
    explain();
    // The important message takes over the box and the screen changes in the same script. The
    // explanation's own clearing away must not take the new message with it.
    RunScript("CommonFunction.ShowPopupMsg('Important') jumpToUI('UIHall')");
    client.Run(1);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), "Important");
    client.Tap("PopupMessage/Window/OK");

    OpenFromHall(client, "Solo/Career", "UICareer");
    explain();
    // A match that has been found brings the choice of roles, and there the explanation has to go
    // without being confirmed.
    client.servers().Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.time = 20, .role_list = {1001, 1005}});
    client.RunUntilShown(In("UISelectRole"));
    client.Run(0.5);
    EXPECT_EQ(Boxes(), 0u);
}

TEST_F(answers, PlatformRaisesRolesUnlessItReportsAnError) {
    // The order matters: the error comes first, while the level is still 1. After the successful
    // update it would be 9 whether or not the error was heeded.
    for (const auto& [result, level] :
         {std::pair("ErrorID.INVALID_OPERATION", "1"), std::pair("ErrorID.SUCCESS", "9")}) {
        // Format halves the braces, so the four before role_id become two: role_data is a list
        // with one entry, and data_list likewise.
        RunScript(Format(R"(Net.Message(MsgID.UpdatePlayerDataID):Raise{{result = {0}, role_data = {{{{
            role_id = MainPlayer.Instance.CaptainID,
            data_list = {{{{name = zarn.proto.msg.DataInfo.DataType.LEVEL, value_int = 9}}}}}}}}}})",
                         result));
        EXPECT_EQ(RunScript("return MainPlayer.Instance:GetRoleInfo(MainPlayer.Instance.CaptainID).level"), level);
    }
}

TEST_F(answers, SquadIsMarkedWhileAPromotionIsAffordable) {
    // Without 4011 no training can be paid, so the dot can only stand for a promotion.
    client.servers().Change([](standin::Account& account) { account.Take(4011, account.CountOf(4011)); });
    client.RunUntilDelivered();
    EXPECT_TRUE(client.IsShown(In("UIHall", "Ways/Squad/Dot")));
    // 499 gold isn't enough for a promotion, and the dot must go as soon as the change is
    // delivered.
    client.servers().Change([](standin::Account& account) { account.info.gold = 499; });
    client.RunUntilDelivered();
    EXPECT_FALSE(client.IsShown(In("UIHall", "Ways/Squad/Dot")));
}

TEST_F(answers, APrizeSaysWhatItIsFor) {
    OpenFromHall(client, "Lottery", "UILottery");
    client.Tap("Draw1/Go");
    client.RunUntilShown(In("GoodsLotteryPopup", "Won"));
    client.Run(0.5);
    client.Picture("prize");
    // The test doesn't settle which prize is drawn, so it only asks that some purpose is given.
    EXPECT_NE(client.TextOf(In("GoodsLotteryPopup", "Won/Purpose")), "");
}

TEST_F(answers, TapOnDrawCountsWhileMoneyArrives) {
    OpenFromHall(client, "Lottery", "UILottery");
    client.FingerDown(0, client.PlaceOf(client.RunUntilShown("Draw1/Go")));
    client.Frame();
    client.servers().Change([](standin::Account& account) { account.info.gold = 4321; });
    // Waits with the finger still down until the new amount is on screen. The refresh it causes
    // must not make the button forget the press.
    client.RunUntil([&] { return client.TextOf(In("UILottery", "Purse/Gold/Count")) == "4321"; }, 1, "the money");
    client.FingerUp(0);
    client.RunUntilShown(In("GoodsLotteryPopup"), 2);
}

TEST_F(answers, RankedDialRulesMentionMarkOnlyIfItExists) {
    for (const uint32_t score : {0, 100}) {
        const bool isMarked = score > 0;
        client.servers().Change([&](standin::Account& account) {
            account.info.level = 4;
            account.info.qualifying_newer_score = score;
        });
        client.Restart();
        EnterHall(client);
        OpenFromHall(client, "Ranked", "UIQualifyingNewer");
        // With a score of 0 the dial has no mark and the rules must not mention one. With 100 both
        // are there.
        EXPECT_EQ(client.IsShown("Dial/Circle2/Mark"), isMarked);
        client.Tap("Dial/Rule");
        client.RunUntilShown("PopupMessage");
        const std::string words = client.TextOf("PopupMessage/Window/Message");
        EXPECT_EQ(words.find("teal mark") != words.npos, isMarked) << words;
        client.Run(0.3);
        client.Picture(Format("rule_{0}", score));
    }
}

TEST_F(answers, ClothesScrollAlsoBetweenTwoCards) {
    OpenFromHall(client, "Fashion", "UIFashion");
    client.Run(0.5);
    const std::vector<SceneObject*>& cards = client.RunUntilShown(In("UIFashion", "Offers/Grid")).children();
    // The point halfway between the first two cards lies in the gap, where a drag doesn't begin on
    // a card.
    const Vector2 first = client.PlaceOf(*cards.at(0)), between = (first + client.PlaceOf(*cards.at(1))) * 0.5f;
    client.Drag(between, between + Vector2{0, 150});
    // The drag is 150 long, but a movement of more than 50 is enough, which leaves room for a
    // threshold before scrolling starts.
    EXPECT_GT(client.PlaceOf(*cards.at(0)).y, first.y + 50);
}

TEST_F(answers, SharedScreenshotIsOpaqueAndHasNoButtons) {
    client.OpenWindow();
    // The window gets its result as an encoded message, the form in which the platform would send
    // it.
    RunScript(Format(R"(TopPanelManager:CloseAll() -- as after a match
        TopPanelManager:Open("UIChallengeResult").pack = protobuf.encode({0}, {{
        result = 0, home_score = 3, away_score = 1, match_type = MatchType.MT_MASSBALL, home_data = {{{{role_id = 1005}}}},
        away_data = {{{{role_id = 1004}}}}}}))",
                     static_cast<int>(msg::MsgID::ExitGameRespID)));
    client.RunUntilShown(In("UIChallengeResult", "Continue"));
    client.Run(0.5);
    // The button's place is taken before sharing, to know where in the picture it must be missing.
    const Vector2 button = client.PlaceOf(client.RunUntilShown(In("UIChallengeResult", "Continue")));
    client.Tap(In("UIChallengeResult", "Share"));
    client.RunUntilShown("PopupMessage");
    // The message awaited above comes first, since the folder must hold the picture by the time
    // its first entry is read.
    const std::filesystem::path file = *std::filesystem::directory_iterator(client.home() / "Picture");
    const Picture shot = Picture::Decode(ReadFile(file).value());
    if (const auto& folder = playtestSettings().pictures; !folder.empty())
        WriteFile(folder / "shared_result.png", shot.ToPng());
    // Screen heights count from the bottom and picture rows from the top, with 1280 pixels of 4
    // bytes to a row. A button at (640, 100) gives row 620 and column 540, so byte (620 * 1280 +
    // 540) * 4 = 3176560. The column is 100 left of the button's place, to keep clear of its
    // caption.
    const size_t place = (static_cast<size_t>(720 - button.y) * 1280 + static_cast<size_t>(button.x - 100)) * 4;
    EXPECT_LT(shot.pixels.at(place), 0x80) << "it is red";
    // The fourth byte of a pixel is its opacity and must be at its maximum.
    EXPECT_EQ(shot.pixels.at(place + 3), 0xFF) << "it can be looked through";
    client.Tap("PopupMessage/Window/OK");
    // The buttons are left out of the picture only. On the screen he still needs them to go on.
    EXPECT_TRUE(client.IsShown(In("UIChallengeResult", "Continue")));
}

}  // namespace
}  // namespace hc
