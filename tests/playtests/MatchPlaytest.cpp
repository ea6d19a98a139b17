// Plays matches with fingers and keys alone, from the loading screen to the end.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "base/Files.h"
#include "base/Text.h"
#include "client/common/Geometry.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/session/Client.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundConfig.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/players/AnimationView.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerView.h"
#include "client/views/readouts/AssistTipView.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "schema/msg/MatchData.h"
#include "stage/objects/World.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/SoundOutput.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"
#include "tests/rig/Career.h"
#include "tests/rig/Contrast.h"
#include "tests/rig/GoalShows.h"
#include "tests/rig/GreyBackend.h"
#include "tests/rig/HudWatcher.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestServers.h"

namespace hc {
namespace {

using enum MatchStateType;

bool Has(const std::string& text, std::string_view words) {
    return text.find(words) != std::string::npos;
}

class match : public testing::Test {
protected:
    TestClient client;
    ScriptedPerson person{client};

    static GameMatch& game() { return *Client::Current()->mCurMatch(); }
    static Player& me() { return *MatchView::Current()->mainRole(); }
    static PlayerView& myView() { return *MatchView::Current()->GetPlayerView(me().index); }

    void RunUntilPhase(MatchStateType phase, double seconds = 60) {
        client.RunUntil([phase] { return game().curState() == phase; }, seconds, EnumName(phase));
    }

    // Takes a screenshot in each aspect ratio, and checks that no text lies outside the screen.
    void CheckAspectRatios(std::string_view name) {
        const std::pair<std::string_view, Vector2> kShapes[] = {
            {"4to3", {1024, 768}}, {"19.5to9", {1560, 720}}, {"16to9", {1280, 720}}};
        for (const auto& [shape, screen] : kShapes) {
            client.Resize(screen);
            client.Picture(Format("{0}_{1}", name, shape));
            for (const Label* words : World::Instance().Find("BasePanel")->GetComponentsBelow<Label>()) {
                const Vector2 place = client.PlaceOf(words->object());
                const std::string path = words->object().path();
                const bool slidesIn = Has(path, "/Msg_CheckBall") || Has(path, "/Board/Board");
                EXPECT_TRUE(slidesIn || words->text().empty() ||
                            (place.x > 0 && place.x < screen.x && place.y > 0 && place.y < screen.y))
                    << path << " at " << shape;
            }
        }
    }

    // Starts a match in which no opponent moves, so that the player can run anywhere.
    void StartFreeRun() {
        StartOfflineMatch(client, {.type = msg::MatchType::MT_GRABPOINT});
        person.PlayUntil([] { return game().curState() == ePlaying; }, 60);
        for (Player* player : *me().rivalTeam()) player->set_operMode(PlayerOperMode::None);
        person.thumbs.Push({0, 1});
        client.Frame();
        person.thumbs.Push({0, 1});
        client.Run(0.5);
        person.thumbs.LetGo();
        client.Run(0.5);
    }

    // Runs to the basket with the ball until a button shows this command and nobody is in the way. Then presses it on
    // the run.
    void PressWhenItComes(const std::vector<uint32_t>& roles, Command command, PlayerStateType state) {
        StartOfflineMatch(client, {.roles = roles, .rivals = {1001, 1003, 1011}, .seconds = 600});
        const auto run = [&] {
            const Vector2 toRim = OnFloor(game().mCurScene->mBasket->m_vShootTarget() - me().position());
            person.thumbs.Push(me().m_bWithBall() ? toRim : Vector2{1, -1});
        };
        const auto hasRoom = [] {
            return std::ranges::none_of(
                *me().rivalTeam(), [](const Player* rival) { return me().GetDistToOther(rival) < IM::Number::one; });
        };
        const auto comes = [&] {
            const bool isPlaying = game().curState() == ePlaying;
            const bool isRunning = me().m_StateMachine->IsIn(PlayerStateType::eRun);
            const bool isFree = isRunning || !me().m_bWithBall();
            if (isPlaying && Thumbs::ButtonFor(command) && isFree && hasRoom()) return true;
            const bool mayRun = isRunning || !me().m_bMovedWithBall;
            if (isPlaying && mayRun && me().m_bWithBall() && !game().m_ruler->m_bToCheckBall) {
                person.thumbs.Hold(Command::None);
                run();
            } else {
                person.Decide();
            }
            return false;
        };
        client.RunUntil(comes, 600, EnumName(command));
        client.Picture(Format("{0}_comes", command));
        const auto press = [&] { run(), person.thumbs.Hold(command); };
        // An opponent may take the ball before the player's action begins. Then the player tries again.
        const auto begins = [&] {
            if (Thumbs::ButtonFor(command) || comes()) press();
            return me().m_StateMachine->IsIn(state);
        };
        client.RunUntil(begins, 600, EnumName(state));
        for (const int frames : {6, 12, 24}) {
            for (int frame = 0; frame < frames; ++frame) press(), client.Frame();
            client.Picture(Format("{0}_{1}", command, frames));
        }
    }

    // Returns the angle between `way` and the direction `degrees`, in degrees. The direction 0 is up on the screen, and
    // 90 is right.
    static float Miss(Vector2 way, float degrees) {
        return std::abs(DeltaAngle(std::atan2(way.x, way.y) * kRadToDeg, degrees));
    }
    static Vector2 OnFloor(const IM::Vector3& v) { return GameUtils::StripV3Y(IM::Utils::Convert(v)); }
};

TEST_F(match, SprintButtonMakesPlayerSprint) {
    PressWhenItComes({1002, 1006, 1001}, Command::Rush, PlayerStateType::eRush);
}

TEST_F(match, DunkersHaveAButtonToDunk) {
    PressWhenItComes({1009, 1012, 1007}, Command::FreeDunk, PlayerStateType::eDunk);
}

TEST_F(match, APersonPlaysPausesAndWinsHisFirstCareerMatch) {
    LogIn(client);
    WatchHud(client);
    EnterSection(client, 101);
    client.RunUntilShown("UIChallengeLoading_1(Clone)");
    client.Run(2);
    CheckAspectRatios("loading");
    EXPECT_EQ(client.TextOf("LeftItem2/ChallengeLeftItem/Loading").back(), '%');

    // A tap skips the opening, after its first second.
    RunUntilPhase(eOpening);
    client.Run(1.2);
    client.Drag({640, 360}, {640, 360}, 0);
    RunUntilPhase(ePlayerCloseUp, 0.5);
    RunUntilPhase(eTipOff);
    client.Run(1.3);
    CheckAspectRatios("countdown");
    // A newcomer sees a bar that tells him when to let go.
    person.PlayUntil([&] { return client.IsShown("StrengthBar(Clone)/Bar"); }, 100, "the bar of a shot");
    client.Picture("shot");
    person.PlayUntil([] { return game().m_homeScore() > 0; }, 100, "a basket");
    person.PlayUntil([] { return game().curState() == ePlaying && me().m_bWithBall(); }, 100, "the ball");
    CheckAspectRatios("play");

    client.Tap("ButtonPause/ButtonPause(Clone)");
    const IM::Number timeLeft = game().m_gameTime->remainingTime;
    client.Run(2);
    CheckAspectRatios("pause");
    EXPECT_EQ(game().m_gameTime->remainingTime, timeLeft);
    client.Tap("Window/Continue");
    // The match also pauses while the window is minimised.
    World::Instance().isMinimised = true;
    client.Run(1);
    const IM::Number timeAway = game().m_gameTime->remainingTime;
    client.Run(30);
    EXPECT_EQ(game().m_gameTime->remainingTime, timeAway);
    World::Instance().isMinimised = false;
    // Not everybody wins his first match, so the player gets a lead in the last seconds.
    const auto isNearlyOver = [] { return game().m_gameTime->remainingTime < IM::Number::FromInt(5); };
    person.PlayUntil(isNearlyOver, 400, "the last seconds");
    game().set_m_homeScore(std::max(game().m_homeScore(), game().m_awayScore() + 4));
    person.PlayToEnd();
    EXPECT_GT(game().m_homeScore(), game().m_awayScore());

    const double end = Clock::Seconds();
    const std::vector<std::string>& requests = client.servers().Heard(msg::MsgID::ExitGameReqID);
    client.RunUntil([&] { return !requests.empty(); }, 5, "the result");
    EXPECT_NEAR(Clock::Seconds() - end, 2.1, 0.2);
    client.Run(1);
    CheckAspectRatios("over");
    client.Run(20);
    EXPECT_EQ(requests.size(), 1u);

    const std::string told = client.Tell();
    for (const char* words :
         {"pair 25 TouchScreen", " Pass\n", "pair 25 Defense", "pair 25 Shoot", "buttons Rebound, -, -, -, -",
          "buttons Shoot, Drive, -, Pass, -", "buttons Block, Steal, Guard, ", "phase eGoal", "phase eBegin",
          "event RunToShoot", "event Goal", "event Last0Sec", "screen UIGameOver", "event MatchWin"}) {
        EXPECT_TRUE(Has(told, words)) << words;
    }
    EXPECT_TRUE(Has(told, Format("board {0:D2} : {1:D2}", game().m_homeScore(), game().m_awayScore())));
}

TEST_F(match, QuickMessageShowsBubbleAndStartsCooldown) {
    StartOfflineMatch(client, {.league = msg::LeagueType::LT_REGULAR, .roles = {1009, 1005, 1001}});
    WatchHud(client);
    RunUntilPhase(eTipOff);
    EXPECT_FALSE(client.IsShown("ButtonPause/ButtonPause(Clone)"));
    client.Tap("ButtonTalk");
    client.Tap("Board/Title");
    client.Run(0.4);
    CheckAspectRatios("messages");
    EXPECT_EQ(client.TextOf("Grid/Message1"), "Rebound");
    client.Tap("Grid/Message1");
    const SceneObject& bubble = client.RunUntilShown("ButtonTalk3(Clone)(Clone)", 1);
    client.Run(0.1);
    client.Picture("bubble");
    EXPECT_EQ(client.TextOf("ButtonTalk3(Clone)(Clone)"), "Get the ball!");
    EXPECT_NEAR(client.PlaceOf(bubble).x, 640, 200);
    EXPECT_TRUE(Has(client.Tell(), "sound rebound"));
    client.Tap("ButtonTalk");
    EXPECT_FALSE(client.IsShown("Grid/Message1"));
    client.RunUntilGone("ButtonTalk3(Clone)(Clone)", 1.6);

    // The player's statistics slide in when one of them changes.
    client.RunUntilShown("Board/Title");
    person.PlayUntil([&] { return !client.IsShown("Board/Title"); }, 150, "the board");
    client.Run(0.5);
    client.Picture("statistics");
}

TEST_F(match, CallForPassShowsAndPlaysItsMessage) {
    // His team-mates belong to somebody else, so he keeps his player when one of them has the ball.
    const auto giveMatesAway = [](msg::MatchDetailData& data) {
        for (size_t mate = 1; mate < data.role_players.size(); ++mate) {
            data.role_players[mate].acc_id = data.role_players[mate].roles.at(0).acc_id = "7";
        }
    };
    SkipToHall(client, {1001, 1002, 1005, 1009});
    for (const uint32_t role : {1001, 1009}) {  // a point guard and a centre
        SCOPED_TRACE(role);
        StartOfflineMatch(client, {.roles = {role, 1005, 1002}, .change = giveMatesAway});
        person.PlayUntil([] { return me().m_StateMachine->IsIn(PlayerStateType::eRequireBall); }, 90, "his call");
        for (Player* other : *game().playerMgr) {
            if (other != &me()) other->set_operMode(PlayerOperMode::None);  // nobody passes or steals
        }
        client.Run(0.2);
        client.Picture(Format("call-{0}", role));
        EXPECT_EQ(client.TextOf("ButtonTalk3(Clone)(Clone)"), "Over here!");
        EXPECT_TRUE(Has(client.Tell(), "sound pass\n"));
        // He holds the button for 5 s. The message's cooldown is 3 s.
        for (int frame = 0; frame < 150; ++frame) person.thumbs.Hold(Command::RequireBall), client.Frame();
        EXPECT_EQ(std::ssize(Split(client.Tell(), "sound pass\n")) - 1, 1);
        person.thumbs.LetGo();
        Client::Current()->Reset();
        UIManager::Current()->JumpToUI("Hall");
        client.RunUntilScene("Hall");
    }
}

TEST_F(match, StartSignAppearsWhenPlayResumesAfterBasket) {
    LogIn(client);
    EnterSection(client, 101);
    for (int basket = 0; basket < 2; ++basket) {
        person.PlayUntil([] { return game().curState() == eGoal; }, 120, "a basket");
        for (int i = 0; game().curState() != ePlaying && i < 100; ++i) {
            client.Picture(Format("basket{0}_{1:D2}", basket, i));
            client.Run(0.2);
        }
        const SceneObject& word = client.RunUntilShown("Counter/Begin", 0.3);
        EXPECT_GT(word.transform.localScale().x, 1);
        EXPECT_EQ(client.TextOf("Counter/Number"), "");
        client.RunUntilGone("Counter/Begin", 1.5);
    }
}

// Counts the images that are captured of the screen, and the name plates that are visible in them.
struct Photographer : GreyBackend {
    Picture Read(const Texture* target) override {
        ++pictures;
        for (const Player* player : *MatchView::Current()->match()->playerMgr) {
            const PlayerView& view = *MatchView::Current()->GetPlayerView(player->index);
            plates += view.infoVisualizer()->goPlayerInfo()->activeInHierarchy();
        }
        return GreyBackend::Read(target);
    }
    int pictures = 0, plates = 0;
};

TEST_F(match, ScreenshotAfterGoalShowHasNoNamePlates) {
    StartOfflineMatch(client, {.change = GiveGoalShows});
    // A basket that regains the lead is celebrated with a goal show. So the test keeps the opponents one point ahead.
    const auto hasEarnedOne = [] {
        if (game().curState() == ePlaying) game().set_m_awayScore(game().m_homeScore() + 1);
        return game().curState() == eGoalSpecial;
    };
    person.PlayUntil(hasEarnedOne, 300, "a goal with a show");
    Photographer screen;
    World::Instance().drawBackend = &screen;
    RunUntilPhase(eBegin);
    World::Instance().drawBackend = nullptr;
    EXPECT_EQ(screen.pictures, 1);
    EXPECT_EQ(screen.plates, 0);
}

TEST_F(match, ButtonPressWithoutEffectShowsReason) {
    LogIn(client);
    EnterSection(client, 101);
    const auto mustGoOut = [&] { return client.IsShown("pre_3pt(Clone)/Line") && me().m_bWithBall(); };
    person.PlayUntil(mustGoOut, 200, "a ball that must go out");
    const MatchRole role = std::exchange(game().m_awayTeam->m_role, MatchRole::eOffense);
    MatchView::Current()->OnSwitchRole();
    game().m_awayTeam->m_role = role;
    client.Frame();
    EXPECT_TRUE(client.IsShown("Msg_ExchangeBall(Clone)"));
    client.SetKey(Key::J, true);
    const SceneObject& message = client.RunUntilShown("Msg_CheckBall(Clone)/Sprite/Notice");
    client.RunUntilShown("Take it behind the line first", 0.2);
    EXPECT_FALSE(client.IsShown("Msg_ExchangeBall(Clone)")) << "At 21:9, both are in the same place.";
    client.Run(0.2);
    client.Picture("forbidden");
    EXPECT_LT(client.PlaceOf(message).y, 0) << "The same words must not be on the screen twice.";
    client.SetKey(Key::J, false);

    const auto isBallFree = [] {
        const bool isHintShown = MatchView::Current()->assistTipView()->isShown();
        return game().curState() == ePlaying && Thumbs::ButtonFor(Command::TraceBall) && !isHintShown;
    };
    // The warning doesn't appear if somebody catches the ball now, or while another hint is shown.
    for (int tries = 0; !client.IsShown("Hold Chase!"); ++tries) {
        ASSERT_LT(tries, 5);
        person.PlayUntil(isBallFree, 200, "a free ball");
        client.Run(0.1);
        client.SetKey(Key::L, true);
        client.Run(0.1);
        client.SetKey(Key::L, false);
        client.Run(0.2);
    }
    client.Picture("hold");
}

// A match of this type shows no warnings.
TEST_F(match, MessageThatNoWarningReplacesStays) {
    StartOfflineMatch(client, {.type = msg::MatchType::MT_BULLFIGHT});
    person.PlayUntil([&] { return game().curState() == ePlaying && me().m_bWithBall(); }, 100, "the ball");
    me().set_position(IM::Vector3::forward * IM::Number::FromInt(11));  // near the basket
    game().m_ruler->set_m_toCheckBallTeam(me().m_team);
    const SceneObject& message = client.RunUntilShown("Msg_CheckBall(Clone)/Sprite/Notice");
    client.Run(0.6);
    const float height = client.PlaceOf(message).y;
    EXPECT_GT(height, 0);
    client.SetKey(Key::J, true);
    client.Run(0.2);
    EXPECT_EQ(client.PlaceOf(message).y, height);
    client.SetKey(Key::J, false);
}

TEST_F(match, ADrawGoesIntoOvertime) {
    StartOfflineMatch(client, {.league = msg::LeagueType::LT_REGULAR, .seconds = 2});
    RunUntilPhase(ePlaying);
    for (const Team* side : {game().m_homeTeam.get(), game().m_awayTeam.get()}) {
        for (Player* player : *side) player->set_operMode(PlayerOperMode::None);
    }
    person.thumbs.Push({0, 1});
    client.Frame();
    person.thumbs.Push({0, 1});
    const Panel& controls = *MatchView::Current()->m_uiController->object().GetComponent<Panel>();
    RunUntilPhase(eOverTime);
    EXPECT_EQ(controls.alpha(), 0) << "The controls cover the first frame of the close-up.";
    client.Run(1);
    EXPECT_EQ(client.TextOf("Msg_DrawGame(Clone)"), "A draw!");
    client.Picture("draw");
    client.RunUntilShown("UIOvertime(Clone)");
    client.Run(0.4);
    EXPECT_FALSE(client.IsShown("Msg_DrawGame(Clone)"));
    CheckAspectRatios("overtime");
    RunUntilPhase(ePlaying);
    EXPECT_FALSE(client.IsShown("UIOvertime(Clone)"));
    // The controls are visible again. They kept working while they were hidden, so the stick is still pushed.
    EXPECT_EQ(controls.alpha(), 1);
    EXPECT_NE(InputReader::Instance().curDir, InputDirection::None);

    client.Run(3);
    const float volume = ConfigManager::GetConfig<CommonConfig>()->GetFloat("gMatchBGMVolume");
    EXPECT_NEAR(AudioManager::Instance().m_BgmChannel()->volume(), volume, 0.03);
}

TEST_F(match, KeysAndStickMoveThePlayerWhereTheyPoint) {
    StartFreeRun();
    using enum Key;
    // Opposite directions follow each other, so that the player stays on the court.
    const std::pair<std::vector<Key>, float> kKeys[] = {{{W}, 0},       {{S}, 180},          {{D}, 90},
                                                        {{Left}, 270},  {{W, D}, 45},        {{S, A}, 225},
                                                        {{Up, A}, 315}, {{Down, Right}, 135}};
    for (const auto& [keys, degrees] : kKeys) {
        for (const Key key : keys) client.SetKey(key, true);
        client.Run(0.4);
        const Vector2 from = OnFloor(me().position());
        client.Run(0.2);
        const Vector2 way = OnFloor(me().position()) - from;
        EXPECT_GT(Length(way), 0.3f) << degrees;
        EXPECT_LT(Miss(way, degrees), 3) << degrees;
        for (const Key key : keys) client.SetKey(key, false);
        client.Run(0.3);
    }
    for (float degrees = 1; degrees < 360; degrees += 3.5f) {
        // Waits up to 60 frames, because the player may have run over a ball, and be picking it up.
        for (int frame = 0; frame < 6 || (frame < 60 && me().moveDirection == IM::Vector3::zero); ++frame) {
            person.thumbs.Push({std::sin(degrees * kDegToRad), std::cos(degrees * kDegToRad)});
            client.Frame();
        }
        EXPECT_NE(me().moveDirection, IM::Vector3::zero) << degrees;
        EXPECT_LT(Miss(OnFloor(me().moveDirection), degrees), 15.5f) << degrees;
    }
}

TEST_F(match, ButtonPressIsVisibleWithinTwoTurnsAndOneFrame) {
    constexpr double kFrame = 1 / 60.0, kTurn = 0.05;
    client.setup.framesPerSecond = 1 / kFrame;
    StartOfflineMatch(client, {.type = msg::MatchType::MT_BLOCK_STORM});
    RunUntilPhase(ePlaying);
    double slowest = 0;
    // A turn lasts three frames. Tests one press in the first, one in the second and one in the third.
    for (uint32_t moment = 0; moment < 3; ++moment) {
        const auto canJump = [moment] {
            return World::Instance().time().frame % 3 == moment && Thumbs::ButtonFor(Command::Block) &&
                   me().m_StateMachine->IsIn(PlayerStateType::eStand);
        };
        client.Run(1);
        client.RunUntil(canJump, 60, "him to stand");
        const double pressed = Clock::Seconds();
        const PlayerState* const before = me().m_StateMachine->m_curState();
        client.SetKey(Key::J, true);
        // The player's model plays the new clip from the frame in which the engine begins it.
        client.RunUntil([&] { return me().m_StateMachine->m_curState() != before; }, 1, "his jump");
        slowest = std::max(slowest, Clock::Seconds() - pressed);
        client.SetKey(Key::J, false);
    }
    client.Note(Format("the slowest press took {0:F0} ms", slowest * 1000));
    EXPECT_LE(slowest, 2 * kTurn + kFrame + 0.001);
}

class shotBar : public match {
protected:
    void SetUp() override {
        client.setup.framesPerSecond = 60;
        EnterMatch();
        RunUntilPhase(ePlaying);
        game().m_gameTime->remainingTime = IM::Number::FromInt(600);  // long enough to get the ball
        for (Player* player : *me().rivalTeam()) player->set_operMode(PlayerOperMode::None);
    }
    virtual void EnterMatch() {
        LogIn(client);
        EnterSection(client, 101);
    }
    // Presses the shoot button, and waits until the bar is shown. The button then stays pressed.
    void BeginShot() {
        const auto canShoot = [] {
            return game().curState() == ePlaying && me().m_bWithBall() && !game().m_ruler->m_toCheckBallTeam();
        };
        const auto stands = [] {
            return me().m_StateMachine->IsIn(PlayerStateType::eStand) ||
                   me().m_StateMachine->IsIn(PlayerStateType::eHold);
        };
        const auto isShown = [this] { return client.IsShown("StrengthBar(Clone)/Bar"); };
        double pressed = 0;
        // Tries again if the player loses the ball.
        do {
            client.SetKey(Key::J, false);
            person.PlayUntil(canShoot, 120, "the ball");
            client.RunUntil(stands, 2, "him to stand");
            client.Run(0.3);
            if (!me().m_bWithBall()) continue;
            game().m_gameTime->ResetCount24Time();
            pressed = Clock::Seconds();
            client.SetKey(Key::J, true);
            client.RunUntil([&] { return isShown() || !me().m_bWithBall(); }, 1, "the bar");
        } while (!isShown());
        EXPECT_LE(Clock::Seconds() - pressed, 0.251 + latency);
    }
    static const Sprite& Part(std::string_view name) {
        return *World::Instance().Find(Format("StrengthBar(Clone)/Bar/{0}", name))->GetComponent<Sprite>();
    }
    static float fill() { return Part("Progress").fillAmount(); }
    static bool isLate() { return Part("Progress").colour() != Colour(); }
    // Returns where on the bar this area begins, from 0 to 1. Every area reaches to the end of the bar.
    static float BeginOf(std::string_view area) {
        return 1 - Part(area).fillAmount() * Part(area).width() / Part("Progress").width();
    }
    std::string LetGo() {
        client.SetKey(Key::J, false);
        client.Run(0.15);
        return client.TextOf("StrengthBar(Clone)/Bar/Word");
    }

    double latency = 0;
};

// The player reacts with the delay of a person. So he estimates from the speed of the white line when it will be in the
// middle of the green area, and lets go then.
TEST_F(shotBar, PlayerWithHumanReactionTimeHitsGreenArea) {
    constexpr double kReaction = 0.2;
    for (int shot = 0; shot < 5; ++shot) {
        BeginShot();
        const double shown = Clock::Seconds();
        std::vector<std::pair<double, float>> seen;
        const auto expectsGreen = [&] {
            seen.emplace_back(Clock::Seconds(), fill());
            if (seen.back().first - shown < kReaction + 0.1) return false;
            const auto& [then, before] = *std::ranges::find_if(
                seen, [&](const auto& glance) { return glance.first >= seen.back().first - kReaction; });
            const double pace = (before - seen.front().second) / (then - seen.front().first);
            return before + pace * kReaction >= (1 + BeginOf("GreenArea")) / 2;
        };
        client.RunUntil(expectsGreen, 1, "the line to reach the green");
        EXPECT_GE(Clock::Seconds() - shown, 0.6);
        const float where = fill();
        EXPECT_EQ(LetGo(), "Perfect!") << shot << ": " << where;
        EXPECT_EQ(me().shootStrength->GetShootOpportunity(), ShootStrength::Opportunity::Perfect);
        EXPECT_NEAR(fill(), where, 0.08);
        client.Picture(Format("perfect{0}", shot));
        // He can still read the grade when the ball has left his hand.
        client.Run(0.6);
        EXPECT_FALSE(me().m_bWithBall());
        EXPECT_TRUE(client.IsShown("StrengthBar(Clone)/Bar/Word"));
        client.Run(1.4);
        EXPECT_FALSE(client.IsShown("StrengthBar(Clone)/Bar"));
    }
}

// What counts is the colour that the line has reached when the player lets go, even if it got there in the same frame.
TEST_F(shotBar, ColourAtReleaseMatchesShotRating) {
    struct Moment {
        const char* area;
        float distance;  // from the beginning of the area to the line; 1 is the length of the bar
        bool isFalling = false;
    };
    std::map<std::string, int> heard;
    std::map<std::string, Colour> colours;
    for (const Moment& moment : {Moment{"YellowArea", -0.05f},
                                 {"YellowArea", -0.02f},
                                 {"YellowArea", 0},
                                 {"GreenArea", -0.02f},
                                 {"GreenArea", 0},
                                 {"GreenArea", 0.03f},
                                 {"GreenArea", 0.02f, true},
                                 {"GreenArea", -0.02f, true},
                                 {"GreenArea", -0.1f, true}}) {
        BeginShot();
        float before = 0;
        const auto isThere = [&] {
            const bool isFalling = fill() < std::exchange(before, fill());
            const float distance = fill() - BeginOf(moment.area) - moment.distance;
            return isFalling == moment.isFalling && (isFalling ? distance <= 0 || isLate() : distance >= 0);
        };
        client.RunUntil(isThere, 2, "the line to come there");
        const auto wordAt = [late = isLate()](float place) {
            return late                            ? "Too late"
                   : place < BeginOf("YellowArea") ? "Too early"
                   : place < BeginOf("GreenArea")  ? "Good"
                                                   : "Perfect!";
        };
        // The engine judges the shot in whole turns, but the line moves in every frame. So the line may wait at the
        // border between two colours until the next turn. Then the words for both colours are correct.
        constexpr float kBorder = 0.002f;
        const float where = fill();
        const std::set<std::string> fair = {wordAt(where - kBorder), wordAt(where + kBorder)};
        EXPECT_GE(ContrastAtEndOf(Part("Progress")), 3) << "at " << where;
        const std::string word = LetGo();
        EXPECT_TRUE(fair.contains(word)) << word << " at " << where << " and not " << *fair.begin();
        if (heard[word]++ == 0) client.Picture(word);
        colours[word] = World::Instance().Find("StrengthBar(Clone)/Bar/Word")->GetComponent<Label>()->colour();
        client.Run(2);
    }
    EXPECT_EQ(heard.size(), 4u);
    EXPECT_NE(colours["Perfect!"], colours["Good"]);
    EXPECT_NE(colours["Good"], colours["Too late"]);
    EXPECT_EQ(colours["Too early"], colours["Too late"]);
}

class shotBarOnline : public shotBar {
protected:
    void EnterMatch() override {
        constexpr std::chrono::milliseconds kDelay(75);
        latency = 0.15;
        client.servers().options.relayQuality.delay = kDelay;
        client.servers().Restart();
        LogIn(client);
        AskForRankedMatch(client);
    }
};

// Online, the match receives the release of the button late, by a round trip to the relay. So the bar runs ahead of the
// match by this time, and shows how the shot will be judged.
TEST_F(shotBarOnline, BarCompensatesForNetworkDelay) {
    for (int shot = 0; shot < 2; ++shot) {
        BeginShot();
        client.RunUntil([] { return fill() >= (1 + BeginOf("GreenArea")) / 2; }, 2, "the green");
        client.SetKey(Key::J, false);
        client.Run(latency);
        EXPECT_EQ(LetGo(), "Perfect!") << shot;
        client.Run(2);
    }
}

// Returns 1 for equal recordings, whatever their volumes, and about 0 for unrelated ones.
double CorrelationOf(const AudioClip& a, const AudioClip& b) {
    const auto product = [](const AudioClip& x, const AudioClip& y) {
        return std::transform_reduce(x.samples.begin(),
                                     x.samples.begin() + std::min(std::ssize(x.samples), std::ssize(y.samples)),
                                     y.samples.begin(), 0.0);
    };
    return product(a, b) / std::sqrt(product(a, a) * product(b, b));
}

TEST_F(match, VersionsOfOneSoundAreDifferentRecordings) {
    SkipToHall(client);
    AudioManager& audio = AudioManager::Instance();
    for (const auto& [evt, row] : ConfigManager::GetConfig<MatchSoundConfig>()->m_matchSounds) {
        for (const auto* clips : {&row.sounds, &row.narrator_sounds}) {
            for (size_t i = 1; i < clips->size(); ++i) {
                const std::string version = (*clips)[i].path(), other = (*clips)[i - 1].path();
                EXPECT_LT(CorrelationOf(*audio.GetClip(version), *audio.GetClip(other)), 0.9) << version;
            }
        }
    }
}

TEST_F(match, EverythingHasItsSoundAndNothingIsTooLoud) {
    SkipToHall(client);
    ShortenWayToHall(client);
    AudioManager& audio = AudioManager::Instance();
    for (const auto& [evt, name] : EnumTable(MatchSoundEvent{})) {
        if (evt >= MatchSoundEvent::Welcome) continue;
        const MatchSound* const row = ConfigManager::GetConfig<MatchSoundConfig>()->GetSounds(evt);
        ASSERT_TRUE(row && !row->sounds.empty()) << name;
        for (const auto* clips : {&row->sounds, &row->narrator_sounds}) {
            for (const MatchSound::Item& item : *clips) EXPECT_TRUE(audio.GetClip(item.path())) << name;
        }
    }
    for (const MatchMsg& message : ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs) {
        EXPECT_TRUE(audio.GetClip("MatchMsg/" + message.audio_src)) << message.id;
    }

    AudioClip heard;
    SoundOutput::Instance().Record(&heard);
    StartOfflineMatch(client, {.seconds = 60});
    person.PlayToEnd();
    client.RunUntilScene("Hall", 30);
    client.Run(5);
    SoundOutput::Instance().Record(nullptr);
    if (!playtestSettings().pictures.empty()) WriteFile(playtestSettings().pictures / "match.wav", heard.ToWav());

    const auto [lowest, highest] = std::ranges::minmax(heard.samples);
    const double peak = std::max(-int{lowest}, int{highest}) / 32767.0;
    client.Note(Format("{0:F0} s of sound, at most {1:P0} of full", heard.length(), peak));
    EXPECT_GT(peak, 0.3);
    EXPECT_LT(peak, 0.98);
    EXPECT_TRUE(Has(client.Tell(), "music Crowd_01"));
    EXPECT_FALSE(Has(SoundOutput::Instance().ToText(), "Misc/"));
}

}  // namespace
}  // namespace hc
