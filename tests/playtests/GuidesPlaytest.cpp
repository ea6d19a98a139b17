// Tests the guides of the hall with tables that only this test uses: how modules begin and end, what a step shows, what
// ends it, and the conditions of guides and locks.
#include <gtest/gtest.h>

#include "base/Text.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/Chapter.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/GoodsConfig.h"
#include "client/practice/guide/ConditionValidator.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/session/NetworkManager.h"
#include "client/ui/Screens.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Account.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/play/Animator.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using Ids = std::vector<uint32_t>;

// Tables in this file use "|" for tabs to stay readable, and get the line ends of Windows:
// "1|UISquad" and a line break become "1", a tab, "UISquad", "\r\n". So no cell may contain a "|"
// of its own.
std::string WithTabs(std::string_view text) {
    return ReplaceAll(ReplaceAll(text, "|", "\t"), "\n", "\r\n");
}

// In this table, condition 1 requires that the account has at least the given level. The test's account has level 1.
constexpr const char* kModules =
    R"(id|ui_name|type|param|first_step|end_step|restart_step|next_module|skip_condition|skip_param|reset_module_type|Achieve_condition|achieve_param|skip_module_step
1|UISquad|1|9|10
2|UISquad|||10||||1|1
3|UISquad|||10|||4
4|UISquad|||10
5|UIHall|||20|28
6|UIHall|||10|||||||||10
7|UIHall|||30
8|UIHall|||40
9|UIHall|||50
11|UIHall|||10|||12|||group|1|2
12|UIHall|4|11|10|||13|||group|1|2
13|UIHall|||10
14|UIStage|||60
15|UIHall|||70
16|UILottery|||10||10
17|UIHall|||80||80
)";

// What ends a step is told by `complete_condition`. As the tests below show, 1 is a tap on the
// highlighted button, 2 a tap on a button of the tip, 3 a tap anywhere, and 4 needs only time. A
// `next_step` of 0 ends the module. Step 28 names step 10 as its next, but module 5 has 28 as its
// `end_step`, so it ends there.
constexpr const char* kSteps =
    R"(id|next_step|ui_name|highlight_control|control_effect|highlight_button|button_effect|effect_position|effect_rotation|disabled_button|tip|tip_button_text|second_button_text|tip_arrow_pos|tip_position|instructor|instructor_pos|complete_condition|link_id|special_entry_point|close_complete_uiname
10|0|||||||||GUIDE_HELLO|||||||3
20|21|UIHall||||||||GUIDE_HELLO|||1||||4
21|22|UIHall|Light&UIHall(Clone)/Ways/Squad|2&3&4&5&6||||||GUIDE_HELLO|BUTTON_OK|GUIDE_LATER|4|-300,200|sparrow|400,-360|2
22|23|UIHall|||||||||||||||3
23|24|UIHall||||||||GUIDE_HELLO|\NEXT||2||||2
24|25|UIHall|All||UIHall(Clone)/Ways/Squad|1&7|10,10|0,0,30|UIHall(Clone)/Ways/Solo/Career||||||||1
25|26|UISquad|||||||||||||||6||print("in the squad")
26|27|UIHall|||||||||||||||5||TopPanelManager:Open("GuideTip_5"):Close()
27|28|UIHall|||||||||||||||6||ShowGuideIsKnowPanel|GuideIsKnowPanel
28|10|UIHall|||||||||||||||3|UICareer
30|0|UIHall|||UIHall(Clone)/Ways/Squad|1||||GUIDE_SQUAD|||||||1
50|0|UIHall|UIHall(Clone)/Gone||UIHall(Clone)/Ways/Squad|1||||GUIDE_SQUAD|||||||1
60|0|UIStage|||UIStage/Go|1||||GUIDE_START|||||||1
80|0|UIHall|UIHall(Clone)/Ways/Squad|1||||0,0,30||GUIDE_HELLO|BUTTON_OK||4|-300,200|sparrow|400,-360|2
)";

// Names only the columns it needs, in an order of its own, because columns are found by their
// header. These steps are for scripted popups: 40 and 41 end when the popup named in
// `close_complete_uiname` is closed.
constexpr const char* kPopupSteps =
    R"(id|next_step|complete_condition|special_entry_point|special_entry_point_param|close_complete_uiname|pause_time
40|41|6|ShowRewardPreview||RewardPreview|2.5
41|0|6|ShowMatchRulePopup|MT_BULLFIGHT|MatchRulePopup
70|0||ShowSkillBox
)";

// Each test gets a fixture of its own, and with it a new client whose account has just logged in
// and completed none of these modules.
class guides : public testing::Test {
protected:
    // The configuration exists only once a client runs, so the tables are read after the login.
    // The second call of `ReadSteps` adds to the first instead of replacing it: module 7 needs
    // step 30 of one table, and module 8 needs step 40 of the other.
    guides() {
        LogIn(client);
        client.RunUntilGone(In("UISwitchLoading"));
        client.Run(0.3);
        ConfigManager::GetConfig<GuideConfig>()->ReadModules(WithTabs(kModules));
        for (const char* steps : {kSteps, kPopupSteps})
            ConfigManager::GetConfig<GuideConfig>()->ReadSteps(WithTabs(steps));
    }

    static GuideSystem& guide() { return GuideSystem::Instance(); }
    static MainPlayer& me() { return MainPlayer::Instance(); }

    // Between two steps, and before the server has answered, there is no current step, so the
    // pointer is checked before its ID.
    void AwaitStep(uint32_t id, double seconds = 1) {
        client.RunUntil([id] { return guide().curStep() && guide().curStep()->ID == id; }, seconds,
                        Format("the step {0}", id));
        // The step is current before its mask and tip are ready for taps, so the tests give them a
        // moment.
        client.Run(0.3);
    }

    // Sends the invitation as a message that the client hasn't asked for, just as when another
    // player invites this one.
    void Invite() {
        client.servers().Push(RoomActionRespID,
                              msg::RoomActionResp{.user_info = msg::UserInfo{.acc_id = "7", .name = "Ann"},
                                                  .type = msg::RoomActionType::RAT_NOTIFY_INVITE,
                                                  .league_type = msg::LeagueType::LT_ROOM});
    }

    // Taps a place instead of a named control. So a test can also tap where a button is covered or
    // disabled, and check that nothing happens.
    void TapAt(Vector2 place) { client.Drag(place, place, 0.1); }

    // Waits for a module that has one step, and ends it with a tap anywhere.
    void PassModule(uint32_t id) {
        // Many modules consist of the same step 10, so the step alone doesn't tell which module is
        // running. Its ID is checked too.
        AwaitStep(10);
        EXPECT_EQ(guide().curModule()->ID, id);
        TapAt({20, 360});
        client.Run(0.5);
    }

    // These lists come from what the servers have received, not from the state of the client. They
    // are in order of arrival and keep repetitions, which the tests rely on.
    Ids Begun() { return Asked<msg::BeginGuideModuleReq>(BeginGuideReqID); }
    Ids Ended() { return Asked<msg::EndGuideModuleReq>(EndGuideReqID); }

    template <class Request>
    Ids Asked(msg::MsgID id) {
        Ids modules;
        for (const std::string& body : client.servers().Heard(id)) modules.push_back(Decode<Request>(body).module_id);
        return modules;
    }

    TestClient client;
};

// Module 1 needs level 9, so it can't start at level 1. Module 2 may start, but its skip
// condition, level 1, is met: it is reported as begun and ended without showing a step. Then 3 is
// played, and 4 follows as its `next_module`.
TEST_F(guides, AScreenBeginsItsFirstModuleThatMayStartAndTheNextFollows) {
    OpenFromHall(client, "Squad", "UISquad");
    PassModule(3);
    PassModule(4);
    EXPECT_EQ(Begun(), (Ids{2, 3, 4}));
    EXPECT_EQ(Ended(), (Ids{2, 3, 4}));
    EXPECT_FALSE(guide().curModule());
}

// Follows module 5 from step 20 to 28. The steps build on each other, since each leaves the screen
// in the state that the next one needs.
TEST_F(guides, EachStepEndsOnItsCompletionCondition) {
    guide().ReqBeginGuide(5, false);
    AwaitStep(20);
    // Step 20 ends by time alone. A tap on the covered button must neither end it nor open the
    // squad, and after two seconds it must still be there.
    TapAt(client.PlaceOf(client.RunUntilShown("Ways/Squad")));
    client.Run(2);
    EXPECT_EQ(guide().curStep()->ID, 20u);
    EXPECT_FALSE(client.IsShown(In("UISquad")));

    AwaitStep(21);
    client.Picture("guide_buttons");
    client.Tap(In("GuideTip", "SecondButton"));  // skips step 22
    AwaitStep(23);
    // The tip of step 23 has the special text \NEXT, and offers the control "Next" in place of the
    // usual button.
    client.Tap(In("GuideTip", "Next"));

    AwaitStep(24);
    client.Picture("guide_disabled");
    // Step 24 highlights everything but names this button in `disabled_button`, so a tap on it
    // must not open the career.
    TapAt(client.PlaceOf(client.RunUntilShown("Ways/Solo/Career")));
    EXPECT_FALSE(client.IsShown(In("UICareer")));
    // This ends step 24 and also opens the squad, the screen to which step 25 belongs.
    client.Tap("Ways/Squad");
    AwaitStep(25);
    EXPECT_EQ(client.log().Count("in the squad"), 1u);
    // Leaving the squad ends step 25. Step 26 opens and closes a popup by itself, so the next step
    // that waits for the player is 27.
    client.Tap(In("UISquad", "Back"));
    AwaitStep(27);
    client.Tap(In("GuideIsKnowPanel", "Window/ButtonClose"));
    AwaitStep(28);
    // The module has reached its last step, but may be reported as ended only when that step is
    // finished.
    EXPECT_EQ(Ended(), Ids{});

    // A tap anywhere ends step 28, and its `link_id` then opens the career.
    TapAt({20, 360});
    client.RunUntilShown(In("UICareer"));
    client.Run(0.5);
    EXPECT_EQ(Ended(), Ids{5});
    EXPECT_FALSE(client.IsShown("GuideMaskPanel"));
}

// The end of a module can be lost on its way. The client must remember that the player has
// finished it, and not show it again.
TEST_F(guides, CompletedGuideIsNotRepeatedAfterConnectionLoss) {
    OpenFromHall(client, "Lottery", "UILottery");
    guide().ReqBeginGuide("UILottery");
    AwaitStep(10);
    // In place of an answer, the server cuts the connection, so the client never learns whether
    // the end of module 16 was recorded.
    client.servers().Replace(
        EndGuideReqID, [&](standin::Line&, const Pack&) { client.servers().network().Cut(standin::kPlatformPort); });
    TapAt({20, 360});
    // The first entry was the login, so a second one means that the client has connected again.
    client.RunUntil([&] { return client.servers().Heard(EnterPlatID).size() == 2; }, 20, "the next entry");
    client.RunUntilDelivered();
    guide().ReqBeginGuide("UILottery");
    client.RunUntilDelivered();
    EXPECT_FALSE(guide().curStep());
    // Although the guide was requested twice, it has begun once. Its end was reported twice,
    // because the first report got no answer.
    EXPECT_EQ(Begun(), Ids{16});
    EXPECT_EQ(Ended(), (Ids{16, 16}));
}

TEST_F(guides, StepMayOpenScriptedPopup) {
    // The step hands its `pause_time` of 2.5 to whatever function the scripts have registered.
    // This one just keeps the value for the check below.
    RunScript("GuideSystem.Instance:RegisterPauseTimeFunc(function(seconds) pauseTime = seconds end)");
    RunScript("GuideSystem.Instance:ReqBeginGuide(8, false)");
    // Closing the preview is what ends step 40, and leads to 41.
    client.Tap(In("RewardPreview", "Window/OK"));
    EXPECT_EQ(RunScript("return pauseTime"), "2.5");
    AwaitStep(41);
    // The title depends on the step's parameter MT_BULLFIGHT, so it shows that parameters reach
    // the popup's script.
    EXPECT_EQ(client.TextOf(In("MatchRulePopup", "Window/Title")), "One on one");
    client.Tap(In("MatchRulePopup", "Window/Button"));
    client.Run(0.5);
    EXPECT_EQ(Ended(), Ids{8});
}

TEST_F(guides, SkillLessonCanBeDeclinedIfAcceptButtonIsMissing) {
    // Takes the place of the client's own popup with one that has nothing but `Button2`. Looking
    // for the other button must not stop this one from working.
    Templates::Instance().Add("Prefab/GUI/GuideTip_5", R"(<object name="GuideTip_5" template="Kit/Popup">
        <object name="Button2" template="Kit/Button"/></object>)");
    // Step 70 has no completion condition in its table, so only the answer in the box can end the
    // module.
    guide().ReqBeginGuide(15, false);
    client.Tap(In("GuideTip_5", "Button2"));
    client.Run(0.5);
    EXPECT_FALSE(client.IsShown(In("GuideTip_5")));
    EXPECT_EQ(Ended(), Ids{15});
}

// Two cases must be told apart: a popup in front of the step's screen hides the guide for a while,
// but another screen in its place ends it.
TEST_F(guides, AStepHidesBehindAPopupAndIsDroppedWithItsScreen) {
    guide().ReqBeginGuide(7, false);
    AwaitStep(30);
    RunScript("CommonFunction.ShowPopupMsg('News')");
    client.RunUntilGone("GuideMaskPanel", 1);
    client.Run(0.3);
    EXPECT_FALSE(client.IsShown(In("GuideTip")));
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilShown("GuideMaskPanel", 1);

    // Step 30 belongs to the hall. Once another screen replaces it, the module is dropped without
    // being reported as ended, because the player hasn't finished it.
    RunScript("TopPanelManager:ShowPanel('UILottery')");
    client.RunUntil([] { return !guide().curModule(); }, 1);
    EXPECT_FALSE(client.IsShown("GuideMaskPanel"));
    EXPECT_EQ(Ended(), Ids{});
}

// The step points at no button. So it would begin in front of the invitation, and cover its buttons.
TEST_F(guides, StepWaitsForAnswerToInvitation) {
    // The invitation must be on the screen before the guide is requested. The step has to be held
    // back for as long as the popup is unanswered, and to begin once it is declined.
    Invite();
    client.RunUntilShown("PopupMessage3", 1);
    guide().ReqBeginGuide(13, false);
    client.Run(1);
    EXPECT_FALSE(guide().curStep());
    client.Tap("PopupMessage3/Window/Cancel");
    PassModule(13);
}

// In other teams' halls, a new screen may cover the main one, which stays active. So the step continues behind it, for
// as long as the player likes.
TEST_F(guides, InvitationDoesntWaitForHiddenStep) {
    guide().ReqBeginGuide(7, false);
    AwaitStep(30);
    // While the step is visible, the invitation has to wait. The test first shows this, so that
    // its later appearance can only be due to the new screen.
    Invite();
    client.Run(1);
    EXPECT_FALSE(client.IsShown("PopupMessage3"));
    // The mask makes this screen cover the hall without closing it. So the step stays current, but
    // no longer has a visible tip that the invitation could disturb.
    AddScreen("Shop", "return {}", R"(<object name="Shelf" template="Kit/Mask"/>)");
    OpenScreen("Shop");
    client.RunUntilShown("PopupMessage3", 1);
    EXPECT_TRUE(guide().curStep());
}

TEST_F(guides, TipAppearsOnceScreenAnimationEnds) {
    // A stage whose opening is animated. The step's button may still be moving when the step
    // begins, and a tip placed then would point to the wrong spot.
    AddTemplate("Prefab/GUI/UIStage",
                R"(<object name="UIStage" layer="GUI"><Panel/><Animator plan="Prefab/GUI/Guide/pane"/>
        <object name="Go" template="Kit/Button"/></object>)");
    OpenScreen("UIStage");
    guide().ReqBeginGuide(14, false);
    client.RunUntil([] { return guide().curStep(); }, 0.4, "the step");
    const auto* const animator = World::Instance().Find("UIStage")->GetComponent<Animator>();
    // The tip must be visible exactly when the animation isn't running. This holds at either
    // moment, so the test needn't know how long the animation takes.
    EXPECT_NE(client.IsShown(In("GuideTip")), GuideOverlay::IsAnimating(*animator));
    client.RunUntilShown(In("GuideTip"));
    client.Tap("UIStage/Go");
    client.Run(0.5);
    EXPECT_EQ(Ended(), Ids{14});
}

// Destroying the guide from a script must clear the module and remove the mask. Otherwise the
// leftovers would block module 5, which is requested right afterwards.
TEST_F(guides, NextGuideStartsAfterScriptStopsOne) {
    guide().ReqBeginGuide(7, false);
    AwaitStep(30);
    RunScript("GuideSystem.Instance:Destroy()");
    client.Run(0.1);
    EXPECT_FALSE(guide().curModule() || client.IsShown("GuideMaskPanel"));
    guide().ReqBeginGuide(5, false);
    AwaitStep(20);
}

TEST_F(guides, AStepWhoseControlIsGoneCanStillBeFinished) {
    // The missing control is reported in the log, but must not abort the step, whose button exists
    // and can still be tapped.
    client.log().ExpectError("Highlight control not found: UIHall(Clone)/Gone");
    guide().ReqBeginGuide(9, false);
    AwaitStep(50);
    client.Tap("Ways/Squad");
    client.Run(0.5);
    // Only module 9 is counted, because the tap also opens the squad, where modules of that screen
    // begin and end by themselves.
    EXPECT_EQ(std::ranges::count(Ended(), 9), 1);
}

TEST_F(guides, CoachUnderstandsATremblingFinger) {
    client.log().AllowError("There is no template Prefab/GUI/GuideSpot.");  // in other teams' content
    guide().ReqBeginGuide(17, true);
    AwaitStep(80);
    client.Run(0.5);
    const Vector2 answer = client.PlaceOf(client.RunUntilShown(In("GuideTip", "Button")));
    // The finger moves by 12 between touching and leaving the button. This must still count as a
    // tap on it, not as a drag.
    client.Drag(answer, answer + Vector2{12, 0}, 0);
    client.Run(0.5);
    EXPECT_FALSE(guide().curModule());
}

// Removes the parts one after the other from the templates themselves, so each round also lacks
// the parts of all earlier ones. Whatever is left must still appear, and the step must still be
// possible to finish.
TEST_F(guides, StepStillWorksIfTemplatePartsAreMissing) {
    client.log().ExpectError(" has no part ");
    // The parts of the tip that must be visible. They are struck off as they are removed. For
    // parts of other templates and for the instructor, `erase` finds nothing and changes nothing.
    std::vector<std::string> rest = {"Tip", "Frame/Arrow", "Frame", "Button/Label", "Button"};
    // Children come before their parents, such as "Frame/Arrow" before "Frame". In the other
    // order, the child would already be gone when its turn comes.
    const std::pair<const char*, std::string> parts[] = {
        {"GuideSpot", "."},         {"TapEffect", "Arrow"},       {"TapEffect", "Finger"},
        {"GuideTip", "Instructor"}, {"GuideTip", "Tip"},          {"GuideTip", "Frame/Arrow"},
        {"GuideTip", "Frame"},      {"GuideTip", "Button/Label"}, {"GuideTip", "Button"},
    };
    for (const auto& [name, part] : parts) {
        PartOf(*Templates::Instance().Find(Format("Prefab/GUI/{0}", name)), part).DestroyNow();
        std::erase(rest, part);
        // The previous round has completed the module. Without this, it wouldn't start again.
        me().SetGuideUnCompleted(17);
        guide().ReqBeginGuide(17, true);
        AwaitStep(80);
        for (const std::string& shown : rest)
            EXPECT_TRUE(client.IsShown(In("GuideTip", shown))) << shown << " without " << part;
        // In the last round, the tip's button itself is gone. Then a tap anywhere has to finish
        // the step, or the player would be stuck.
        rest.empty() ? TapAt({20, 360}) : client.Tap(In("GuideTip", "Button"));
        // The answer to the end report must have arrived before the next round resets the module,
        // or it could mark it as completed afterwards.
        client.RunUntilDelivered();
        client.Run(0.5);
        EXPECT_FALSE(guide().curModule()) << part;
    }
    // Last, the hall must still react to taps, so no invisible mask may be left over.
    OpenFromHall(client, "Squad", "UISquad");
}

// Modules 11 and 12 form a group whose goal is level 2, and 13 comes after them. At level 1, both
// can be played to their end, but neither is reported as ended, and 13 is refused. When the level
// is reached, 13 may start, and the ends of all three arrive in order.
TEST_F(guides, GroupIsCompletedOnlyWhenGoalIsAchieved) {
    guide().ReqBeginGuide(11, false);
    PassModule(11);
    PassModule(12);
    EXPECT_FALSE(guide().ReqBeginGuide(13, false));
    EXPECT_EQ(Ended(), Ids{});

    me().set_Level(2);
    EXPECT_TRUE(guide().ReqBeginGuide(13, false));
    PassModule(13);
    EXPECT_EQ(Ended(), (Ids{11, 12, 13}));
}

// With level 2 from the start, the goal of the group is met before it begins. So 11 and 12 are
// begun and completed without a single tap, and the chain moves on to 13.
TEST_F(guides, AGroupWhoseGoalIsAchievedAlreadyIsNotShown) {
    me().set_Level(2);
    guide().ReqBeginGuide(11, false);
    client.Run(1);
    EXPECT_EQ(Begun(), (Ids{11, 12, 13}));
    EXPECT_TRUE(me().IsGuideCompleted(11) && me().IsGuideCompleted(12));
    EXPECT_EQ(client.log().Count("guideSystem RunStep"), 0u);
}

// Module 11 is played, but its group's goal isn't met. Within the same login, this would make the
// client refuse module 13, as the test of groups above shows. That state must not survive the
// return to the login.
TEST_F(guides, UnfinishedGroupDoesntBlockGuidesAfterNextLogin) {
    guide().ReqBeginGuide(11, false);
    PassModule(11);
    NetworkManager::Current()->ReturnToLogin();
    client.RunUntilScene("Startup");
    LogIn(client);
    EXPECT_TRUE(guide().SendBeginGuideReq(13, true));
}

TEST_F(guides, LostOrRefusedResponseStopsGuideWithoutCompletingIt) {
    client.servers().Swallow(BeginGuideReqID);
    guide().ReqBeginGuide(13, false);
    // A guide counts as running from its request on, even before an answer arrives and while it
    // has no step yet.
    EXPECT_TRUE(ConditionValidator::Instance().Validate(ConditionType::GuideRunning, ""));
    // Long enough for the client to give up waiting. After that, the guide must no longer count as
    // running, or it would block later ones.
    client.Run(16);
    EXPECT_FALSE(ConditionValidator::Instance().Validate(ConditionType::GuideRunning, ""));

    // This time the module can begin and be played, but the server refuses to record its end. The
    // player sees a message, and the module remains uncompleted.
    const msg::EndGuideModuleResp refusal{.result = standin::Code(msg::ErrorID::REACH_MAX), .module_id = 13};
    client.servers().Replace(EndGuideReqID,
                             [&](standin::Line& line, const Pack&) { line.Send(EndGuideRespID, refusal); });
    guide().ReqBeginGuide(13, false);
    PassModule(13);
    client.RunUntilShown("PopupMessage", 1);
    EXPECT_FALSE(me().IsGuideCompleted(13));
}

TEST_F(guides, AwardsAreShownOneAfterTheOther) {
    // The response alone brings the awards, without any module having been played. It contains two
    // roles, and the second popup may open only after the first is closed.
    client.servers().Push(EndGuideRespID, msg::EndGuideModuleResp{.module_id = 13, .awards = {{1002, 1}, {1003, 1}}});
    client.RunUntilDelivered();
    for (const char* name : {"Sparrow", "Lantern"}) {
        client.Run(1);
        EXPECT_EQ(client.TextOf(In("RoleAcquirePopupNew", "Window/Name")), name);
        client.Tap(In("RoleAcquirePopupNew", "Window/OK"));
    }
    client.RunUntilGone(In("RoleAcquirePopupNew"), 1);

    // Shows a role once more on request. This popup must close like the others, and none may
    // follow it.
    guide().ShowLastRoleAcquire();
    client.Tap(In("RoleAcquirePopupNew", "Window/OK"));
    client.RunUntilGone(In("RoleAcquirePopupNew"), 1);
}

// Module 6 names step 10 in `skip_module_step`, so reaching that step is enough. The client is
// restarted without any tap on it, and after the next login the module must count as completed.
TEST_F(guides, QuittingInOneOfItsLastStepsEndsAModule) {
    guide().ReqBeginGuide(6, false);
    AwaitStep(10);
    client.Restart();
    LogIn(client);
    EXPECT_TRUE(me().IsGuideCompleted(6));
}

// ---- conditions

void Own(uint32_t id, msg::GoodsCategory category, uint32_t level) {
    // The uuid is the ID followed by the level, so goods 4601 of level 1 become "46011", the name
    // by which a case below deletes them. The same goods at another level are a separate item.
    MainPlayer::Instance().AddGoods(std::make_shared<Goods>(msg::GoodsProto{
        .uuid = Format("{0}{1}", id, level), .id = id, .category = category, .num = 1, .level = level}));
}

TEST_F(guides, EachConditionBecomesTrueWhenMet) {
    using enum ConditionType;
    using enum msg::GoodsCategory;
    // References into the data of the player, not copies: what the cases change through them is
    // what the validator reads.
    msg::RoleInfo& role = *me().GetRoleInfo(me().MasterID());
    Chapter& chapter = *me().GetChapter(1);
    // Opening a screen takes some frames, so the client runs on for a moment before the condition
    // is checked again.
    const auto script = [this](const char* text) { return [=, this] { RunScript(text), client.Run(0.3); }; };
    const auto fillBadgeSlot = [](uint32_t badge) {
        return [badge] { me().badgeSystemInfo->SetBadgeBookSlot(1, 1, badge, 1, msg::BadgeSlotStatus::UNLOCK); };
    };
    // From here to the table, the data is prepared so that each condition is still false when its
    // turn comes. For example, the task exists but is unfinished, and no role has an
    // `invite_order` yet.
    me().badgeSystemInfo->InitBadgeBookData({{.id = 1, .slot_list = {{.id = 1}}}});
    me().taskInfo = std::make_shared<msg::TaskInfo>(msg::TaskInfo{.task_list = {{.id = 5, .state = 1}}});
    msg::TaskData& task = me().taskInfo->task_list.front();
    me().LotteryInfo->free_times1 = 1;
    for (const uint32_t id : me().GetRoleIDList()) me().GetRoleInfo(id)->invite_order = 0;
    // Turns goods 4601 into the kind that `NoExpGoods` looks for. The account then owns one, and
    // the condition becomes true when it is deleted.
    ConfigManager::GetConfig<GoodsConfig>()->goodsAttrConfig.Find(4601u)->sub_category = "1";
    Own(4601, GC_CONSUME, 1);
    // A lost career match, as the result screen would describe it. A case below opens it and gives
    // it the name of that screen.
    AddScreen("Lost", "return {isWin = false, leagueType = LeagueType.LT_CAREER}");

    // The order of the cases matters, since their changes add up. `CareerSectionUI` taps a section
    // on the screen that the case before it opened. `FirstRoleLevelAchieve` only sets
    // `invite_order`, because the role has already reached level 3. `SkillUpgraded` is still false
    // with the skill of level 1 from `SkillOwned`, and becomes true with one of level 2.
    const struct {
        ConditionType type;
        std::string param;
        std::function<void()> makeTrue;
    } cases[] = {
        {CaptainLevel, "3", [] { me().set_Level(3); }},
        {CreateStep, "9", [] { me().CreateStep = 9; }},
        {GuideModuleComplete, "7", [] { me().SetGuideCompleted(7); }},
        {TaskComplete, "5", [&] { task.state = 3; }},
        {TaskAwardReceived, "5", [&] { task.awarded = 1; }},
        {LotteryFree, "2", [] { me().LotteryInfo->free_times1 = 0; }},

        {CareerChapterUI, "1", script("TopPanelManager:ShowPanel('UICareer')")},
        {CareerSectionUI, "1,101", [this] { client.Tap("Section101"); }},
        {CurCareerStar, "2", [&] { chapter.star_num = 2; }},
        {StarAwardReceive, "1,2", [&] { chapter.is_silver_awarded = true; }},
        {CareerSectionComplete, "1,101", [&] { chapter.GetSection(101)->is_complete = true; }},
        {FailedAtSection, "101",
         [] { RunScript("CurSectionID = 101"), OpenScreen("Lost").name = In("UIMatchResult"); }},
        {AcquiringGoods, "4011", script("TopPanelManager:Open('GoodsAcquirePopup'):SetGoodsData(4011, 1)")},

        {AnyRoleUpgraded, "", [&] { role.level = 2; }},
        {RoleLevelAchieve, "3", [&] { role.level = 3; }},
        {FirstRoleLevelAchieve, "3", [&] { role.invite_order = 1; }},
        {AnyRoleImproved, "", [&] { role.star = 1; }},
        {SkillEquip, "3209", [&] { role.skill_slot_info.push_back({.skill_id = 3209}); }},
        {SquadRoleHeadEquiped, "0",
         [] {
             me().EquipInfo = {{me().SquadInfo[0].status, {{msg::EquipmentSlotID::ESID_HEAD, "77"}}}};
         }},
        {RoleNotInSquad, std::to_string(me().SquadInfo.back().role_id), [] { me().SquadInfo.pop_back(); }},

        {SkillOwned, "3209", [] { Own(3209, GC_SKILL, 1); }},
        {SkillUpgraded, "3209", [] { Own(3209, GC_SKILL, 2); }},
        {AnyEquipmentUpgraded, "", [] { Own(4201, GC_EQUIPMENT, 2); }},
        {NoExpGoods, "", [] { me().DelGoods(GC_CONSUME, "46011"); }},
        {BadgeSlotEquiped, "1,1", fillBadgeSlot(6001)},
        {BadgeEquiped, "6002", fillBadgeSlot(6002)},
        {GuideRunning, "", [] { guide().ReqBeginGuide(13, true); }},
    };
    const ConditionValidator& validator = ConditionValidator::Instance();
    for (const auto& [type, param, makeTrue] : cases) {
        // Checking for false first shows that it is the change of this case, not an earlier one,
        // that meets the condition.
        EXPECT_FALSE(validator.Validate(type, param)) << EnumText(type);
        makeTrue();
        EXPECT_TRUE(validator.Validate(type, param)) << EnumText(type);
    }

    EXPECT_TRUE(validator.Validate(None, ""));
    EXPECT_FALSE(validator.Validate(TattooEquip, ""));
    // `None` and `TattooEquip` are checked above without a case. If someone adds a check to the
    // validator without a case here, the numbers differ and the test fails.
    EXPECT_EQ(std::size(cases) + 2, ConditionValidator::checks().size());
    // The screens opened by the cases still show section 101 and goods 4011, so the same questions
    // about other IDs must be answered with false.
    EXPECT_FALSE(validator.Validate(CareerSectionUI, "1,102"));
    EXPECT_FALSE(validator.Validate(FailedAtSection, "102"));
    EXPECT_FALSE(validator.Validate(AcquiringGoods, "4012"));
    // This condition needs a chapter and a section. With just one number it throws, rather than
    // quietly returning false.
    EXPECT_THROW(validator.Validate(CareerSectionComplete, "1"), Error);
    // A type without a check is different: it is logged as an error and counts as not met.
    client.log().ExpectError("Error condition type: TattooUpgrade");
    EXPECT_FALSE(validator.Validate(TattooUpgrade, ""));
}

TEST_F(guides, ScriptsCanCheckConditionsAndFeatureLocks) {
    // The first two arguments are parallel lists of types and parameters. The last one tells
    // whether any condition suffices or all must be met, so empty lists give true for all and
    // false for any. At level 1, the parameter 1 is met and 9 isn't. Lists of different lengths
    // are never met. The feature Clone unlocks at level 5, so it is locked here.
    const std::pair<const char*, const char*> cases[] = {
        {"ConditionValidator.Instance:Validate({}, {}, false)", "true"},
        {"ConditionValidator.Instance:Validate({}, {}, true)", "false"},
        {"ConditionValidator.Instance:Validate({1, 1}, {'1', '9'}, false)", "false"},
        {"ConditionValidator.Instance:Validate({1, 1}, {'9', '1'}, true)", "true"},
        {"ConditionValidator.Instance:Validate({1, 1}, {'1'}, false)", "false"},
        {"ConditionValidator.Instance:ValidateCaptainLevel('1')", "true"},
        {"locks:ValidateFunc('Clone')", "false"},
        {"locks:ValidateFunc(locks:GetFuncCondition('Clone'))", "false"},
        {"locks:GetUnlockLevel('Clone')", "5"},
        {"locks:ValidateFunc('Unknown')", "true"},
        {"locks:ValidateFuncByName('Unknown')", "false"},
    };
    for (const auto& [question, answer] : cases) {
        // Each question is a script of its own, and locals don't outlive a script, so `locks` is
        // defined anew each time.
        const std::string text =
            Format("local locks = GameSystem.Instance.FunctionConditionConfig return {0}", question);
        EXPECT_EQ(RunScript(text), answer) << question;
    }
}

}  // namespace
}  // namespace hc
