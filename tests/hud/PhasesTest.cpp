// Tests the screens and sounds in each phase of a match. The match waits for some screens, so these mustn't stay open
// for ever. No screen of a match may remain open in the hall.
#include "HudTest.h"
#include "base/Files.h"
#include "base/Text.h"
#include "client/common/GlobalConst.h"
#include "client/hud/IMatchUI.h"
#include "client/hud/boards/UIMatch.h"
#include "client/hud/input/UController.h"
#include "client/hud/numbers/UIMatchScoreEffect.h"
#include "client/hud/tips/MatchAchievementConfig.h"
#include "client/hud/tips/MatchAchievementItem.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/session/Client.h"
#include "client/session/IMatchPresenter.h"
#include "client/session/match/GameMsgSender.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/Stamina.h"
#include "schema/core/Scene.h"
#include "stage/objects/World.h"
#include "stage/play/Tween.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Panel.h"
#include "tests/rig/Career.h"
#include "tests/rig/GoalShows.h"
#include "tests/rig/Login.h"
#include "tests/rig/TestServers.h"

namespace hc {
namespace {

using enum MatchStateType;

// Plays matches in a test client and checks what the phases show, which sounds they make and what
// they leave behind. Most tests start an offline match, run to a state of its state machine, then
// tap, call a view or change the match directly, and let some time pass before they look. The
// fixture collects sound events in heard from the start, so tests that compare sounds clear it
// first. Tests with several matches return to the hall before they start the next one. The tests
// of the result's time-out need a server, so they log in with a client of their own.
class PhasesTest : public HudTest {
protected:
    // Looks at the match's state until it is the wanted one; the phase's name only serves the
    // message on failure. There must be a current match, because mCurMatch() is used without a
    // check and is null after Leave().
    void RunUntilPhase(MatchStateType phase, double seconds) {
        client.RunUntil([phase] { return Client::Current()->mCurMatch()->curState() == phase; }, seconds,
                        EnumName(phase));
    }
    // Drops the match without going to another scene. The time that runs afterwards gives
    // leftovers of the match a chance to show up before the caller looks.
    void Leave() {
        Client::Current()->Reset();
        client.Run(0.5);
    }
    // The match is dropped before the jump, and the wait ensures that the next match starts from a
    // hall that is really there.
    void LeaveForHall() {
        Leave();
        UIManager::Current()->JumpToUI(GlobalConst::SCENE_HALL);
        client.RunUntilScene(GlobalConst::SCENE_HALL);
    }

    // This must stay above the subscription. Members are destroyed in reverse order, so the
    // callback that writes to this vector goes before the vector does.
    std::vector<MatchSoundEvent> heard;
    const Subscription hearing =
        MatchSoundPlayer::Instance().onEvent.Add([this](int32_t evt) { heard.push_back(MatchSoundEvent{evt}); });
};

TEST_F(PhasesTest, RulesScreenClosesAfterTimeOutAndCanBeTurnedOff) {
    const OfflineMatch massBall{.type = msg::MatchType::MT_MASSBALL, .league = msg::LeagueType::LT_CAREER};
    StartOfflineMatch(client, massBall);
    client.Tap("Window/DontPrompt");
    RunUntilPhase(eOpening, 41);
    LeaveForHall();

    // The setting is saved only if the player closes the rules with the button.
    StartOfflineMatch(client, massBall);
    // These taps need the rules on the screen, so they also show that the time-out of the first
    // match left the setting unsaved.
    client.Tap("Window/DontPrompt");
    client.Tap("MatchRule(Clone)/Window/OK");
    RunUntilPhase(eOpening, 0.5);
    LeaveForHall();

    StartOfflineMatch(client, massBall);
    // The first match was given 41 seconds for the time-out of the rules. Half a second is enough
    // here only if they aren't shown at all.
    RunUntilPhase(eOpening, 0.5);
    LeaveForHall();
    // The setting holds for one type of match: turning off the rules of the first type must not
    // hide those of another.
    StartOfflineMatch(client, {.type = msg::MatchType::MT_GRABZONE, .league = msg::LeagueType::LT_CAREER});
    client.RunUntilShown("MatchRule(Clone)", 1);
}

TEST_F(PhasesTest, ACourtThatIsNotThereEndsTheMatchWithAMessage) {
    client.log().ExpectError("Enter unexpected scene");
    client.log().AllowError("Nowhere");
    // The table hands out constant entries, hence the cast. The change must come before the
    // announcement, so that the match already finds the wrong court.
    const_cast<core::Scene*>(ConfigManager::GetConfig<SceneConfig>()->GetConfig(1))->resourceId = "Nowhere";
    AnnounceOfflineMatch(client);
    client.RunUntilShown("Window/Message");
    EXPECT_FALSE(client.IsShown("UIChallengeLoading_1(Clone)"));
    Leave();
    EXPECT_FALSE(Client::Current()->mCurMatch());
}

TEST_F(PhasesTest, PracticeShowsOnlyProgressBarWhileLoading) {
    AnnounceOfflineMatch(client, {.type = msg::MatchType::MT_FREEPRACTICE});
    client.RunUntilShown("Bg_Simple/Point");
    client.Run(0.5);
    client.Picture("plain_bar");
    EXPECT_FALSE(client.IsShown("ChallengeLeftItem"));
    client.RunUntil([&] { return client.TextOf("Point/Num") == "100%"; }, 10, "a full bar");
}

TEST_F(PhasesTest, PauseMenuStopsMatchAndAllowsLeavingInBothHuds) {
    ShortenWayToHall(client);
    for (const msg::MatchType type : {msg::MatchType::MT_NORMAL, msg::MatchType::MT_BLOCK_STORM}) {
        const GameMatch& match = StartOfflineMatch(client, {.type = type});
        RunUntilPlaying(client);
        client.Tap("ButtonPause(Clone)");
        // The turn is read after the tap, because turns go on until the menu stops them. The same
        // number a second later means that the engine has made no step.
        const auto turn = match.curTurnID;
        client.Run(1);
        EXPECT_EQ(match.curTurnID, turn);
        client.Tap("UIPause(Clone)/Window/Out");
        client.RunUntilScene(GlobalConst::SCENE_HALL);
        EXPECT_FALSE(Client::Current()->mCurMatch());
    }
}

TEST_F(PhasesTest, LeavingRightAfterMatchEndStopsEndScreenAndSounds) {
    GameMatch& match = StartOfflineMatch(client, {.league = msg::LeagueType::LT_CAREER});
    RunUntilPlaying(client);
    match.GameOver();
    // The match has ended by now, but its closing screen and the sending of the result are still
    // to come. Leaving has to cancel both.
    client.Run(1);
    Leave();
    // Sounds made before or while leaving are allowed; only those that come later count.
    heard.clear();
    client.Run(3);
    EXPECT_EQ(heard, std::vector<MatchSoundEvent>());
    EXPECT_FALSE(client.IsShown("UIGameOver(Clone)"));
    EXPECT_EQ(client.log().Count("TrySendMatchResult"), 0u);
}

TEST_F(PhasesTest, OnlyWinnersSeeConfetti) {
    for (const int32_t ours : {2, 0}) {
        GameMatch& match = StartOfflineMatch(client, {.league = msg::LeagueType::LT_CAREER});
        RunUntilPlaying(client);
        // The rivals have 1 point, so 2 is a win and 0 is a defeat. That is why "ours > 1" below
        // tells whether confetti is due.
        match.set_m_homeScore(ours);
        match.set_m_awayScore(1);
        match.GameOver();
        client.RunUntilShown("UIGameOver(Clone)");
        EXPECT_EQ(client.IsShown("UIGameOver(Clone)/Confetti"), ours > 1);
        LeaveForHall();
    }
}

TEST_F(PhasesTest, LastBannerShowsFinalScoreWithOwnPointsFirst) {
    // Swaps both sides, people and computers, because a match needs players at home and away. The
    // local player is then in the away team.
    const auto playAway = [](msg::MatchDetailData& data) {
        for (msg::PlayerData& person : data.role_players) person.is_home_field = 0;
        for (msg::NpcPlayerData& computer : data.npc_players) computer.is_home_field = 1;
    };
    using enum msg::MatchType;
    // Each match ends with 12 points at home and 3 away. A local player at home reads "12 : 3",
    // one who plays away reads "3 : 12", and the block storm shows a single number without a
    // rival's score.
    const std::pair<OfflineMatch, const char*> cases[] = {
        {{}, "12 : 3"},
        {{.league = msg::LeagueType::LT_CAREER, .change = playAway}, "3 : 12"},
        {{.type = MT_BLOCK_STORM, .league = msg::LeagueType::LT_CAREER}, "12"},
    };
    for (const auto& [setup, score] : cases) {
        GameMatch& match = StartOfflineMatch(client, setup);
        RunUntilPlaying(client);
        match.set_m_homeScore(12);
        match.set_m_awayScore(3);
        match.GameOver();
        client.RunUntilShown("UIGameOver(Clone)");
        EXPECT_EQ(client.TextOf("UIGameOver(Clone)/Sprite/Line"), score);
        client.Run(0.5);
        client.Picture("over");
        LeaveForHall();
    }
}

TEST_F(PhasesTest, LastBannerCoversNoHeadOfThreeLosers) {
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    match.set_m_awayScore(2);
    match.GameOver();
    const Widget& banner = *client.RunUntilShown("UIGameOver(Clone)/Sprite").GetComponent<Widget>();
    const Transform& screen = UIManager::Current()->BasePanel().transform;
    // The banner and the players may move, so a single look isn't enough: each of the 60 frames is
    // checked.
    for (int frame = 0; frame < 60; ++frame) {
        client.Frame();
        // The banner's rectangle is converted to the coordinates of the base panel, the same in
        // which PointToUi gives the heads. Only then can the two be compared.
        const Rect place = MapRect(banner.rect(), banner.transform(), &screen);
        for (const Player* player : *match.m_homeTeam) {
            const PlayerModel& figure = *MatchView::Current()->GetPlayerView(player->index)->model;
            const std::optional<Vector3> crown = PointToUi(figure.GetBone("HeadNub")->transform.position(), screen);
            // A head without a place on the screen can't be covered, so an empty crown passes.
            // ASSERT stops at the first covered head instead of repeating the failure in later
            // frames.
            ASSERT_FALSE(crown && place.Contains({crown->x, crown->y})) << player->m_id() << " in frame " << frame;
        }
    }
}

// The count-downs to the tip-off and to an attack use the same banner from the pool, but end with different words.
TEST_F(PhasesTest, TipOffOfEachOvertimeEndsWithItsOwnWord) {
    GameMatch& match = StartOfflineMatch(client);
    // Waits for the closing word and describes it by its sprite and size. The size matters because
    // a banner from the pool could show the right sprite in the measures of the previous word.
    const auto word = [&] {
        const auto& sprite = *client.RunUntilShown("UIBeginCounter(Clone)/Counter/Begin").GetComponent<Sprite>();
        return Format("{0} {1} {2}", sprite.spriteName(), sprite.width(), sprite.height());
    };
    RunUntilPhase(eTipOff, 15);
    // The first tip-off gives the sample with which those of the overtimes are compared.
    const std::string jump = word();
    for (int overtime = 0; overtime < 2; ++overtime) {
        RunUntilPhase(ePlaying, 60);
        client.Run(1);
        // Forces the count-down to an attack, so that the pooled banner has shown the other word
        // before the next tip-off uses it.
        match.m_stateMachine->SetState(eBegin);
        RunUntilPhase(ePlaying, 60);
        client.Run(0.5);
        EXPECT_EQ(word(), "gameInterface_tip_a-start2 156 83") << "It is still read.";
        // The old banner must be gone before the overtime starts, or word() could find it instead
        // of the new one.
        client.RunUntilGone("UIBeginCounter(Clone)", 1);
        match.m_stateMachine->SetState(eOverTime);
        RunUntilPhase(eTipOff, 60);
        EXPECT_EQ(word(), jump);
    }
}

TEST(OverTest, ResultTimeOutShowsMessageBoxAboveOtherPopups) {
    TestClient client;
    client.log().ExpectError("MatchStateViewOver.OnTimeOut");
    LogIn(client);
    // Without an answer to this request no result arrives, and the client has to run into its
    // time-out.
    client.servers().Swallow(msg::MsgID::ExitGameReqID, 100);
    // Only every third heartbeat reaches the platform.
    client.servers().meddler = [count = 0](standin::Line&, const Pack& pack) mutable {
        // True holds the message back. Only heartbeats are counted, as && skips the count for
        // other messages: the first and second are held back, the third passes because 3 % 3 is 0.
        // The lambda is mutable to keep the count between calls.
        return pack.MessageID == msg::MsgID::HeartbeatID && ++count % 3 != 0;
    };
    GameMatch& match = EnterSection(client, 101);
    RunUntilPlaying(client);
    match.GameOver();
    client.Run(3);
    // This popup is open before the time-out strikes, so the later message box has to be placed
    // above it.
    CommonFunction::ShowPopupMsg("Something else.");
    client.RunUntil([&] { return client.log().Count("MatchStateViewOver.OnTimeOut") == 1; }, 20, "the time-out");
    client.Run(0.5);
    const std::vector<SceneObject*> boxes = UIManager::Current()->BasePanel().children();
    // Several boxes may have an OK button, but only the uppermost one can be reached. Children
    // without such a button are passed over.
    const auto inReach = std::ranges::find_if(boxes, [&](const SceneObject* box) {
        const SceneObject* const button = box->Find("Window/OK");
        return button && client.IsInReach(*button);
    });
    ASSERT_NE(inReach, boxes.end());
    client.Tap(*(*inReach)->Find("Window/OK"));
    // Arriving here proves that the tapped button belonged to the message about the time-out and
    // not to the other popup.
    client.RunUntilScene(GlobalConst::SCENE_STARTUP);
}

TEST(OverTest, ResultTimeOutRestartsAfterReconnect) {
    TestClient client;
    LogIn(client);
    GameMatch& match = EnterSection(client, 101);
    RunUntilPlaying(client);
    match.GameOver();
    RunUntilOver(client);
    client.Run(1.5);
    MemoryNetwork& network = client.servers().network();
    // New connections are refused before the line is cut. In the other order, the client could
    // reconnect at once and there would be no outage.
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
    network.Cut(standin::kPlatformPort);
    client.Run(10);
    network.set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
    client.RunUntilShown("UIChallengeResult(Clone)");
    // The ten seconds of the outage must not use up the time allowed for the result, which arrived
    // after the reconnect.
    EXPECT_EQ(client.log().Count("MatchStateViewOver.OnTimeOut"), 0u);
}

TEST_F(PhasesTest, TipsAndSeveralAchievementCardsAppearAndDisappear) {
    StartOfflineMatch(client);
    RunUntilPhase(ePlayerCloseUp, 10);
    MatchView& view = *MatchView::Current();
    MatchTipView& tips = *view.tipView();
    const MatchAchievementConfig& table = *ConfigManager::GetConfig<MatchAchievementConfig>();
    // Two rebounds are too few for an achievement, for which the table returns null.
    EXPECT_FALSE(table.GetMatchAchievement(StatisticsType::Rebound, 2));
    const auto cards = [] { return World::Instance().FindComponents<MatchAchievementItem>(); };
    // Each round adds one card and reaches the next level, so the level is also the expected
    // number of cards: 7 rebounds give level 2 while two cards are shown. The rounds are short
    // enough for the earlier cards to remain.
    for (const auto& [rebounds, level] : {std::pair{3u, 1u}, {7u, 2u}, {20u, 3u}}) {
        const MatchAchievement& feat = *table.GetMatchAchievement(StatisticsType::Rebound, rebounds);
        EXPECT_EQ(feat.level, level);
        tips.ShowMatchAchievement(view.mainRole(), feat);
        client.Run(0.35);
        EXPECT_EQ(cards().size(), level);
    }
    tips.ShowMatchPromptTip(true, "", -4);
    tips.ShowBasketTip(view.mainRole(), "gameInterface_tip_3point");
    // The same tip is requested twice, but the count below expects a single object with its text
    // as name.
    for (int again = 0; again < 2; ++again) tips.ShowTips({3, 1, 8}, "Out of breath", {1, 0.5f, 0.4f, 1}, true);
    tips.ShowAnimTip("gameInterface_text_lock");
    view.m_uiMatch->ShowMsg(IMatchUI::MSGType::eCheckBall, true);
    client.Run(0.5);
    client.Picture("tips");
    EXPECT_EQ(client.TextOf("Top/Prompt"), "We trail by 4");
    EXPECT_EQ(std::ranges::count(BasePanel().children(), "Out of breath", &SceneObject::name), 1);

    view.m_uiMatch->ShowMvpAnimate(view.GetPlayerView(view.mainRole()->index));
    tips.ShowFinalGoalTip();
    client.Run(0.6);
    client.Picture("banner");
    // This tip is taken away by name, whereas the others have to disappear by themselves in the
    // time that follows.
    tips.HideAnimTip("gameInterface_text_lock");
    client.Run(2.5);
    EXPECT_TRUE(cards().empty());
    for (const char* gone :
         {"Top/Prompt", "PlayerTip(Clone)", "Out of breath", "TipgameInterface_text_lock", "UIGoal(Clone)", "Mvp"}) {
        EXPECT_FALSE(client.IsShown(gone)) << gone;
    }

    // When the match is over, the HUD is switched off. The "check ball" message must disappear, too, although it isn't
    // a child of the HUD's object.
    view.m_uiMatch->ShowMsg(IMatchUI::MSGType::eCheckBall, true);
    client.Run(0.6);
    EXPECT_TRUE(client.IsShown("Msg_CheckBall(Clone)"));
    view.m_uiMatch.object->SetActive(false);
    EXPECT_FALSE(client.IsShown("Msg_CheckBall(Clone)"));
}

// Another team's template may have an animation of another name, or tips without tweens.
TEST_F(PhasesTest, TipsDisappearWhateverAnimationTheyHave) {
    const auto clip = ReadFile(ProgramFolder() / "../data/art/Prefab/GUI/Match/UIGoal.motion").value();
    // The same motion is stored under another name, so the template below has an animation that
    // really plays but isn't called what the usual one is.
    Assets::Instance().Override("Prefab/GUI/Match/Won.motion", std::make_shared<std::string>(clip));
    Templates::Instance().Add("Prefab/GUI/UIGoal", R"(<object name="UIGoal" layer="GUI"><UIFinishEvent/>
        <ClipPlayer clips="Prefab/GUI/Match/Won"/><object name="Sprite"><Sprite/></object></object>)");
    StartOfflineMatch(client);
    RunUntilPhase(ePlayerCloseUp, 10);
    const MatchView& view = *MatchView::Current();
    view.tipView()->ShowFinalGoalTip();
    client.RunUntilGone("UIGoal(Clone)", 3);
    // Each round shows the tip, waits for it to go and then removes one tween, so the rounds are
    // meant to run with 2, 1 and 0 tweens. A tip that relied on a tween to end would stay open in
    // the last round.
    for (int tweens = 2; tweens >= 0; --tweens) {
        SCOPED_TRACE(tweens);
        view.tipView()->ShowBasketTip(view.mainRole(), "gameInterface_tip_3point");
        const SceneObject& tip = client.RunUntilShown("PlayerTip(Clone)");
        client.RunUntilGone("PlayerTip(Clone)", 3);
        // The tip is hidden by now, so the search must include inactive objects. In the last round
        // it finds nothing and returns null.
        if (Tween* const tween = tip.GetComponentBelow<Tween>(Inactive::Include)) tween->DestroyNow();
    }
}

TEST_F(PhasesTest, TipsBelowClockOfGuidedMatchDisappear) {
    StartOfflineMatch(client, {.type = msg::MatchType::MT_GAMEGUIDE1ON1});
    RunUntilPhase(ePlayerCloseUp, 15);
    MatchTipView& tips = *MatchView::Current()->tipView();
    tips.ShowMatchTip("gameInterface_text_shoot", true);
    tips.ShowMatchTipScoreDiff(3);
    tips.ShowCanShoot();
    client.Run(0.5);
    client.Picture("below_clock");
    for (const char* shown : {"TimerBoard(Clone)/MatchTipAnim(Clone)/Ground",
                              "TimerBoard(Clone)/MatchTipScoreDiff(Clone)", "TipPanel/TipCanShoot"}) {
        EXPECT_TRUE(client.IsShown(shown)) << shown;
    }
    // Only this tip is taken away by a call. The two below the clock get none and must end within
    // the next 1.5 seconds.
    tips.HideCanShoot();
    client.Run(1.5);
    for (const char* gone : {"MatchTipAnim(Clone)", "MatchTipScoreDiff(Clone)", "TipCanShoot"})
        EXPECT_FALSE(client.IsShown(gone)) << gone;
}

TEST_F(PhasesTest, QuickMessagesAreCollapsibleOnlyWithArrowButton) {
    StartOfflineMatch(client, {.league = msg::LeagueType::LT_REGULAR});
    RunUntilPhase(eTipOff, 15);
    // The first tap folds the buttons away and the second brings them back, hence false before
    // true.
    for (const bool isShown : {false, true}) {
        client.Tap("RightButton/ButtonArrow");
        client.Run(0.2);
        EXPECT_EQ(client.IsShown("LeftButton/ButtonTalk"), isShown);
    }
    LeaveForHall();
    StartOfflineMatch(client, {.league = msg::LeagueType::LT_ENTERTAINMENT});
    RunUntilPhase(eTipOff, 15);
    // Without the arrow nothing could unfold the messages, so the talk button must be usable right
    // away.
    EXPECT_FALSE(client.IsShown("RightButton/ButtonArrow"));
    client.Tap("LeftButton/ButtonTalk");
    EXPECT_TRUE(client.IsShown("Grid/Message1"));
}

// When a player calls for a lob, his earlier quick message disappears. Only calls from the local team are heard.
TEST_F(PhasesTest, CallForLobReplacesQuickMessage) {
    constexpr uint32_t kPass = 1;
    const GameMatch& match = StartOfflineMatch(client, {.roles = {1009, 1005, 1001}});
    RunUntilPhase(eTipOff, 15);
    MatchView& view = *MatchView::Current();
    for (const Player* caller : {match.playerMgr->GetPlayerByIndex(0), match.playerMgr->GetPlayerByIndex(3)}) {
        view.OnBroadcast(kPass, static_cast<uint32_t>(caller->index));
        client.Run(0.2);
        EXPECT_TRUE(client.IsShown("ButtonTalk3(Clone)(Clone)"));
        // The result is dropped on purpose: the call clears what was noted so far, so that the
        // text read at the end covers only this caller's lob.
        client.Tell();
        caller->eventHandler->NotifyAllListeners(AnimEvent::eRequireAlleyoop);
        client.Frame();
        EXPECT_FALSE(client.IsShown("ButtonTalk3(Clone)(Clone)"));
        client.Run(1);
        caller->eventHandler->NotifyAllListeners(AnimEvent::eRequireAlleyoop);  // he still holds the button
        client.Frame();
        // Splitting at n occurrences gives n + 1 pieces, so one is subtracted. A mate's call must
        // be heard once although the event came twice; a rival's call must not be heard.
        EXPECT_EQ(std::ssize(Split(client.Tell(), "sound pass")) - 1, view.IsOnMyTeam(caller) ? 1 : 0);
    }
}

TEST_F(PhasesTest, TooLittleStaminaShowsTip) {
    StartOfflineMatch(client);
    RunUntilPlaying(client);
    const Player& me = *MatchView::Current()->mainRole();
    bool isDown = false;
    // This is both the condition and the action of the wait. Stamina is set to zero again at every
    // check, since it may recover, and the key changes between down and up, so that the player
    // presses it anew instead of holding it.
    const auto isTold = [&] {
        me.m_stamina->m_curStamina = IM::Number::zero;
        client.SetKey(Key::J, isDown = !isDown);
        return client.IsShown("Too tired!");
    };
    client.RunUntil(isTold, 60, "the word");
}

TEST_F(PhasesTest, JumpPlaysItsSoundOnce) {
    // Counts the take-offs that the engine reports, independently of the sounds, to have a number
    // to compare them with.
    struct Ear : IActionEventListener {
        void OnEvent(AnimEvent event, Player*, const AnimEventContext&) override {
            jumps += event == AnimEvent::eLeaveGround;
        }
        int jumps = 0;
    } ear;
    const GameMatch& match = StartOfflineMatch(client);
    RunUntilPhase(eTipOff, 15);
    for (const Player* player : *match.playerMgr) player->eventHandler->AddListener(&ear, 0);
    // No time passes between adding the listeners and this line, so jumps and sounds are counted
    // from the same moment.
    heard.clear();
    client.RunUntil([&] { return ear.jumps > 2; }, 180, "three take-offs");
    // The sound of the last jump may come a little later. Players may also jump again meanwhile,
    // so the sounds are compared with the current count and not with 3.
    client.Run(1);
    EXPECT_EQ(std::ranges::count(heard, MatchSoundEvent::LeaveGround), ear.jumps);
}

TEST_F(PhasesTest, TipsAppearAbovePlayerOrCentredAndSparksAtTeamScore) {
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPhase(eTipOff, 15);
    MatchView& view = *MatchView::Current();
    PlayerView& me = *view.GetPlayerView(view.mainRole()->index);
    const auto placeOf = [&](const char* path) { return client.PlaceOf(client.RunUntilShown(path, 0.2)); };
    view.tipView()->ShowPlayerTip(view.mainRole(), "gameInterface_text_shoot");
    view.tipView()->ShowHeadTip(&me, "gameInterface_tip_2point");
    client.Run(0.2);
    client.Picture("over_player");
    // The path ends with "..", which means the parent of the tip. Its place stands for the
    // player's, and the head tip must be at least 100 higher, as y grows upwards.
    const Vector2 feet = placeOf("UIPlayerInfo/PlayerTip(Clone)/..");
    EXPECT_NEAR(placeOf("ButtonTalk4(Clone)/LeftSprite").x, feet.x, 30);
    EXPECT_GT(placeOf("ButtonTalk4(Clone)").y, feet.y + 100);
    view.tipView()->ShowCenterTip("gameInterface_text_shoot");
    EXPECT_NEAR(placeOf("Anchor_Center/PlayerTip(Clone)").x, 640, 1);

    // The cast to a reference throws if the match has a HUD of another kind.
    auto& hud = dynamic_cast<UIMatch&>(*view.m_uiMatch);
    UBasketball& ball = *match.mCurScene->mBall();
    ball.m_actor = view.mainRole();
    PartOf<UIMatchScoreEffect>(hud.object(), ".").Play(match, hud, ball, 1);
    // Play has just added the sparks, so they are the last child. They must be fetched before
    // anything else is added to the HUD.
    const Ref<SceneObject> sparks = hud.object().children().back();
    EXPECT_NEAR(client.PlaceOf(*sparks).x, placeOf("Top/LeftScore/root").x, 1);
    client.Run(3);
    EXPECT_FALSE(sparks->activeSelf());
    EXPECT_FALSE(client.IsShown("ButtonTalk4(Clone)"));
}

// The shot clock may be reset in the middle of a pulse. The next alarm must not begin with the rest of it.
TEST_F(PhasesTest, GlowOfShotClockAlwaysBeginsWithWholePulse) {
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPhase(ePlaying, 60);
    const Player& me = *MatchView::Current()->mainRole();
    // Both teams are set, so that the local team attacks and the roles still fit each other.
    me.m_team->m_role = MatchRole::eOffense;
    me.rivalTeam()->m_role = MatchRole::eDefense;
    for (int alarm = 0; alarm < 2; ++alarm) {
        match.m_gameTime->set_m_count24Time(IM::Number::FromInt(2));
        const SceneObject& glow = client.RunUntilShown("daojishi_red(Clone)/Glow", 0.1);
        const Widget& light = *glow.GetComponent<Widget>();
        // A pulse starts dark and is bright 0.4 seconds later. The reset below comes at this
        // bright point, so a second alarm that went on with the old pulse would fail here with an
        // alpha far above 0.1.
        EXPECT_LT(light.alpha(), 0.1f) << alarm;
        client.Run(0.4);
        EXPECT_GT(light.alpha(), 0.8f) << alarm;
        match.m_gameTime->ResetCount24Time();
        client.RunUntilGone("daojishi_red(Clone)", 0.1);
    }
}

TEST_F(PhasesTest, ButtonsOfPreviousPhaseDontReappear) {
    GameMatch& match = StartOfflineMatch(client, {.change = GiveGoalShows});
    RunUntilPhase(ePlaying, 60);
    match.mCurScene->mBall()->m_actor = MatchView::Current()->mainRole();
    match.m_stateMachine->SetState(eGoalSpecial);
    const UController& controls = *MatchView::Current()->m_uiController;
    // Checks the buttons each time the wait asks whether play has begun, so that a button that
    // flashes up only briefly is noticed, too.
    const auto isPlaying = [&] {
        for (const UController::Button& button : controls.m_btns) {
            // A button without a command doesn't count, nor does one on a panel that is fully
            // transparent.
            const bool isSeen = button.cmd != Command::None && controls.object().GetComponent<Panel>()->alpha() > 0;
            // The rule applies only to eBegin, where Switch is the one command allowed. A visible
            // button for a shot fails there, but passes in other phases.
            const bool isOfThisPhase = match.curState() != eBegin || button.cmd == Command::Switch;
            EXPECT_TRUE(isOfThisPhase || !isSeen) << EnumText(button.cmd);
        }
        return match.curState() == ePlaying;
    };
    client.RunUntil(isPlaying, 60, "play");
}

TEST_F(PhasesTest, GoalShowEndsWithItsPhaseEvenIfViewWasHidden) {
    GameMatch& match = StartOfflineMatch(client, {.change = GiveGoalShows});
    RunUntilPhase(ePlaying, 60);
    // Counted before the show begins, because the show adds a camera that must be gone again at
    // the end.
    const size_t cameras = World::Instance().FindComponents<Camera>().size();
    match.mCurScene->mBall()->m_actor = MatchView::Current()->mainRole();
    match.m_stateMachine->SetState(eGoalSpecial);
    client.Run(2);
    EXPECT_EQ(World::Instance().FindComponents<Camera>().size(), cameras + 1) << "The show has one of its own.";
    // The view is hidden for one frame in the middle of the show. This must not keep the show from
    // ending and removing its camera.
    Client::Current()->presenter().Hide();
    client.Frame();
    Client::Current()->presenter().Show();
    RunUntilPhase(ePlaying, 60);
    EXPECT_EQ(World::Instance().FindComponents<Camera>().size(), cameras);
}

TEST_F(PhasesTest, LongShotInOneOnOneScoresAndShowsTwoPoints) {
    GameMatch& match = StartOfflineMatch(client, {.type = msg::MatchType::MT_BULLFIGHT});
    const auto throwsFirst = [&] {
        // Shoot is held for 30 turns and released for 30: turns 0 to 29 give 0 and no command,
        // turns 30 to 59 give 1 and Shoot, turns 60 to 89 give 2 % 2 = 0 and none again.
        GameMsgSender::SendInput(InputDirection::None, match.curTurnID / 30 % 2 ? Command::Shoot : Command::None);
        return match.curState() == ePlaying;
    };
    client.RunUntil(throwsFirst, 60, "play");
    Player& me = *MatchView::Current()->mainRole();
    // The player must attack in order to score. If he has missed the free throw, he defends.
    if (me.m_team->m_role == MatchRole::eDefense) match.m_ruler->SwitchRole();
    UBasketball& ball = *match.mCurScene->mBall();
    // Points may have been scored already, so the test compares the difference and not the total.
    const int32_t before = match.m_homeScore();
    ball.m_actor = &me;
    // The goal is made by hand instead of by a throw. The scorer, the three points and the goal
    // flag must be set before onShootGoal is raised, as its listeners are called with this ball.
    ball.m_pt = CoreConst::PT_3;
    ball.m_bGoal = true;
    ball.onShootGoal(&ball);
    const SceneObject& word = client.RunUntilShown("BasketTip/PlayerTip(Clone)", 0.2);
    EXPECT_EQ(word.GetComponentBelow<Sprite>()->spriteName(), "gameInterface_tip_2point");
    EXPECT_EQ(match.m_homeScore(), before + 2);
}

TEST_F(PhasesTest, CrowdReactsOnlyToComebackOfLocalTeam) {
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPhase(eOpening, 1);
    using Events = std::vector<MatchSoundEvent>;
    // Changes the score and returns the sounds of this change alone, since heard is cleared after
    // the waiting time. The rivals' points are set first: from 2:2 to 4:6 the score passes through
    // 2:6, so the local team's basket is the one that narrows the gap.
    const auto score = [&](int32_t ours, int32_t theirs, double secondsLater) {
        client.Run(secondsLater);
        heard.clear();
        match.set_m_awayScore(theirs);
        match.set_m_homeScore(ours);
        return heard;
    };
    EXPECT_EQ(score(2, 2, 0), Events());
    EXPECT_EQ(score(4, 6, 0), Events{MatchSoundEvent::TakeOver});
    EXPECT_EQ(score(6, 6, 1), Events());  // too soon after the previous event
    // The score goes from 6:6 through 6:8 to 8:8, and 3.2 seconds have passed since the last
    // sound, 1 in the previous step and 2.2 in this one.
    EXPECT_EQ(score(8, 8, 2.2), Events{MatchSoundEvent::Equal});
    EXPECT_EQ(score(10, 8, 3.2), Events());
    // Here the rivals draw level, from 10:8 to 10:10. More than 3 seconds have passed since the
    // last sound, so the silence isn't due to the pause between events.
    EXPECT_EQ(score(10, 10, 0), Events());
}

}  // namespace
}  // namespace hc
