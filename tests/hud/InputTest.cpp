// Tests the player's input, from his fingers to the direction and command that are sent.
#include <algorithm>
#include <cmath>

#include "HudTest.h"
#include "client/account/MainPlayer.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/hud/input/UIJoystick.h"
#include "client/hud/input/ValidCommands.h"
#include "client/net/Links.h"
#include "client/views/MatchView.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/Debugger.h"
#include "stage/play/Preferences.h"
#include "stage/widgets/Button.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Login.h"

namespace hc {
namespace {

using namespace std::chrono_literals;

using InputTest = HudTest;

TEST(DirectionTest, EveryAngleConvertsToDirectionCode) {
    for (const auto& [degrees, code] :
         {std::pair{0.0f, 1}, {14.9f, 1}, {15.1f, 2}, {90.1f, 7}, {344.9f, 23}, {350.0f, 1}, {-1e-6f, 1}}) {
        EXPECT_EQ(InputReader::ConvertToDirection(std::sin(degrees * kDegToRad), std::cos(degrees * kDegToRad)),
                  InputDirection{code})
            << degrees;
    }
    // Without a push there is no angle, so the centre has a value of its own.
    EXPECT_EQ(InputReader::ConvertToDirection(0, 0), InputDirection::None);
}

// A finger that moves by 10 pixels still clicks, and with 10.5 it drags instead. A listener that
// clears pass in OnPress keeps the press from the one added after it, but not the click or drag
// that follows.
TEST(TouchesTest, TouchIsClickOrDragAndListenerCanConsumeIt) {
    struct Ear : InputManager::IListener {
        void OnPress(int, Vector2, bool, bool& pass) override { heard += "press ", pass = !keeps; }
        void OnClick(int, Vector2, bool& pass) override { heard += "click "; }
        void OnDrag(int, Vector2, Vector2 delta, bool&) override { FormatTo(heard, "drag {0} ", delta.x); }
        void OnDragEnd(int) override { heard += "end "; }
        std::string heard;
        bool keeps = false;
    } first, second;
    first.keeps = true;
    InputManager& manager = InputManager::Instance();
    // The first ear is added twice but hears everything once, so adding a listener again must have
    // no effect.
    for (Ear* ear : {&first, &second, &first}) manager.AddListener(ear);
    TouchInput& touches = TouchInput::Instance();
    // The manager reads what the finger did before BeginFrame makes way for the next step.
    const auto frame = [&] {
        manager.Update(nullptr);
        touches.BeginFrame();
    };
    for (const float way : {10.0f, 10.5f}) {
        touches.TouchDown(1, {100, 100});
        frame();
        touches.TouchMoved(1, {100 + way, 100});
        frame();
        touches.TouchUp(1);
        frame();
    }
    EXPECT_EQ(first.heard, "press click press drag 10.5 end ");
    EXPECT_EQ(second.heard, "click drag 10.5 end ");
    // The manager still knows both ears, which end with this function, so it has to go before they
    // do.
    DestroySingletons();
}

TEST_F(InputTest, StickMovesToFirstFingerAndIgnoresSecond) {
    auto& stick = PartOf<UIJoystick>(ShowTemplate("Prefab/GUI/UIController"), "Left/Joystick");
    client.Frame();
    // Lies off the centre of the base. A stick that measured from that centre would show a push as
    // soon as the finger lands.
    const Vector2 landing = client.PlaceOf(PartOf(stick.object(), "JoyStickBase")) + Vector2{40, 20};
    const auto moveBy = [&](Vector2 pixels) {
        client.FingerMove(1, landing + pixels);
        client.Frame();
        return stick.position;
    };
    client.FingerDown(1, landing);
    client.Frame();
    EXPECT_EQ(stick.position, Vector2());
    EXPECT_NE(moveBy({0, 11}), Vector2()) << "It answers to a small push.";
    // A finger 300 pixels away pushes the stick no further than its radius.
    EXPECT_LT(Distance(moveBy({0, 300}), {0, stick.radius}), 0.1f);
    // Another finger's drag to the left leaves the stick where the first one holds it.
    client.Drag(landing, landing + Vector2{-50, 0});
    EXPECT_LT(Distance(stick.position, {0, stick.radius}), 0.1f);
    // Some 4 pixels from the landing count as no push, while the 11 above did.
    EXPECT_EQ(moveBy({3, 3}), Vector2());
}

// The stick is its own widget to centre, so a press shifts the whole object and not just a base
// inside it.
TEST_F(InputTest, StickReturnsEvenIfItMovesAsAWhole) {
    auto& stick = PartOf<UIJoystick>(
        Show("<object name='Stick'><Widget width='200' height='200'/><BoxCollider/>"
             "<UIJoystick target='Thumb' radius='90' widgetsToCenter='.'/><object name='Thumb'/></object>"),
        "Stick");
    client.Frame();
    const Vector3 home = stick.transform().position();
    const Vector2 landing = client.PlaceOf(stick.object()) + Vector2{40, 0};
    // The second press shows whether the stick still knows its home. If it took the shifted place
    // for home, it would wander further with each press.
    for (int press = 0; press < 2; ++press) {
        client.FingerDown(1, landing);
        client.Frame();
        EXPECT_NE(stick.transform().position(), home);
        client.FingerUp(1);
        client.Frame();
        EXPECT_EQ(stick.transform().position(), home);
    }
}

// A dialogue hides the controls. The player taps it away with his right thumb, and leaves the left one on the stick.
TEST_F(InputTest, ThumbThatStaysDuringDialoguePushesStickAgain) {
    auto& controller = PartOf<UController>(ShowTemplate("Prefab/GUI/UIController"), ".");
    const auto& stick = PartOf<UIJoystick>(controller.object(), "Left/Joystick");
    client.Frame();
    const SceneObject& base = PartOf(stick.object(), "JoyStickBase");
    // The base comes to where the thumb lands. The two places must differ, to tell a stick at rest
    // from one in use.
    const Vector2 home = client.PlaceOf(base), landing = home + Vector2{40, 20};
    const auto moveTo = [&](Vector2 place) {
        client.FingerMove(1, place);
        client.Frame();
        return stick.position;
    };
    // Hides the controls for 0.4 seconds while the finger stays down, unless meanwhile lifts it.
    // When they are back, the stick must be at rest and its base at home until the thumb moves
    // again.
    const auto talk = [&](const std::function<void()>& meanwhile = [] {}) {
        controller.set_visible(false);
        client.Run(0.2);
        meanwhile();
        client.Run(0.2);
        controller.set_visible(true);
        client.Run(0.2);
        EXPECT_EQ(stick.position, Vector2());
        EXPECT_LT(Distance(client.PlaceOf(base), home), 1);
    };
    client.FingerDown(1, landing);
    client.Frame();
    EXPECT_GT(moveTo(landing + Vector2{60, 0}).x, 0);
    talk();
    // This dialogue begins before the thumb has moved, so nothing has taken up the stick since the
    // first one.
    talk();
    for (int dialogue = 0; dialogue < 2; ++dialogue) {
        // In the first round the thumb comes from 60 pixels to the right of the landing. A push
        // measured from there would point up and to the left. It has to point straight up, so the
        // landing must still be the centre.
        EXPECT_LT(Distance(Normalized(moveTo(landing + Vector2{0, 60})), {0, 1}), 0.01f);
        EXPECT_LT(Distance(client.PlaceOf(base), landing), 1);
        EXPECT_EQ(moveTo(landing), Vector2()) << "He would run although the thumb has returned.";
        talk();
    }

    // The thumb leaves the stick during the dialogue, and then presses a button.
    talk([&] { client.FingerUp(1); });
    // The same finger number comes back on a button. It mustn't be taken for the thumb that held
    // the stick before the dialogue, not even when it slides over the stick.
    client.FingerDown(1, client.PlaceOf(PartOf(controller.object(), "Right/Btn1")));
    client.Frame();
    EXPECT_EQ(moveTo(landing), Vector2());
    client.FingerUp(1);
    client.Frame();
    // A new press on the stick takes it up as usual, and the release sends the base home.
    client.FingerDown(1, home);
    client.Frame();
    EXPECT_LT(Distance(Normalized(moveTo(home + Vector2{0, 60})), {0, 1}), 0.01f);
    client.FingerUp(1);
    client.Frame();
    EXPECT_LT(Distance(client.PlaceOf(base), home), 1);
}

// A quick push of the stick counts at any frame rate. The finger goes down, moves and is lifted. A frame may begin
// after the first or second step, or only after the last.
TEST_F(InputTest, QuickStickPushCountsAtLowFrameRate) {
    StartOfflineMatch(client);
    RunUntilPlaying(client);
    // A frame now lasts 0.2 seconds, so all three steps of the finger can fall between two frames.
    client.setup.framesPerSecond = 5;
    // Declared before the subscription and so destroyed after it, because the listener writes into
    // it.
    std::string sent;
    const Subscription noting = InputReader::Instance().onSent.Add([&](InputDirection direction, Command command) {
        FormatTo(sent, "{0} {1}; ", static_cast<int>(direction), command);
    });
    const Vector2 stick = client.PlaceOf(PartOf(*MatchView::Current()->m_uiController->joystick, "joystickDir"));
    // In the first case no frame sees the finger down, in the second one sees only the press, and
    // in the third one sees press and push together.
    for (const auto& [isSeenDown, isSeenPushed] : {std::pair{false, false}, {true, false}, {false, true}}) {
        client.FingerDown(1, stick);
        if (isSeenDown) client.Frame();
        client.FingerMove(1, stick + Vector2{60, 0});
        if (isSeenPushed) client.Frame();
        client.FingerUp(1);
        client.Run(1);
        // A push to the right is 90 / 15 + 1 = 7, and 25 is sent when the stick is at rest again.
        // The exchange empties the text for the next case.
        EXPECT_EQ(std::exchange(sent, {}), "7 None; 25 None; ") << isSeenDown << isSeenPushed;
    }
}

TEST_F(InputTest, HeldButtonIsReleasedOnlyWhenItsCommandChanges) {
    auto& controller = PartOf<UController>(ShowTemplate("Prefab/GUI/UIController"), ".");
    const UController::Button& main = controller.m_btns[0];
    const auto offer = [&](const std::vector<Command>& commands) {
        controller.UpdateBtnCmd(commands, nullptr, InputManager::Instance().CmdBtnClicked);
        client.Frame();
        return Format("{0} {1}", main.icon->spriteName(), main.btn->isPressed());
    };
    // Pass has another button, so it doesn't take this one although it comes first in the list.
    EXPECT_EQ(offer({Command::Pass, Command::Shoot}), "Shoot False");
    client.SetKey(Key::J, true);
    EXPECT_EQ(offer({Command::Shoot}), "Shoot True");
    // Shoot and Rebound share the button, and the first in the list gets it. That is still Shoot,
    // so the button stays pressed.
    EXPECT_EQ(offer({Command::Shoot, Command::Rebound}), "Shoot True");
    // The key is still down, but a press that was meant for a shot mustn't become a jump.
    EXPECT_EQ(offer({Command::Rebound, Command::Shoot}), "Rebound False");
    // Without a command the icon has no name, hence the leading space.
    EXPECT_EQ(offer({}), " False");
}

TEST_F(InputTest, NoDribbleCommandIsOfferedAfterDribblingStopped) {
    const GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    Player& me = *InputReader::Instance().player;
    UBasketball& ball = *match.mCurScene->mBall();
    // Whoever holds the ball gives it up first, so that it doesn't have two owners after GrabBall.
    if (ball.m_owner()) ball.m_owner()->DropBall();
    me.m_team->m_role = MatchRole::eOffense;
    me.GrabBall(&ball, false);
    for (const bool hasMoved : {false, true}) {
        me.m_bMovedWithBall = hasMoved;
        me.m_StateMachine->SetState(PlayerStateType::eHold, true);
        std::vector<Command> offered;
        ListValidCommands(me, offered);
        // It doesn't matter which of the two moves is offered, so they are counted together: one
        // while he may still begin to dribble, none after he has moved with the ball and holds it.
        // He can shoot in both cases.
        const auto moves =
            std::ranges::count(offered, Command::CrossOver) + std::ranges::count(offered, Command::BackToBack);
        EXPECT_EQ(moves, hasMoved ? 0 : 1);
        EXPECT_EQ(std::ranges::count(offered, Command::Shoot), 1);
    }
}

TEST_F(InputTest, HeldChaseButtonResumesWhenChaseIsAvailableAgain) {
    auto& controller = PartOf<UController>(ShowTemplate("Prefab/GUI/UIController"), ".");
    // Looked up once by its chase command. It remains the same button while other commands take it
    // over.
    const UController::Button& chase = *controller.GetButton(Command::TraceBall);
    const auto offer = [&](Command command) {
        controller.UpdateBtnCmd({command}, nullptr, InputManager::Instance().CmdBtnClicked);
        client.Frame();
        return Format("{0} {1}", chase.icon->spriteName(), chase.btn->isPressed());
    };
    offer(Command::TraceBall);
    client.SetKey(Key::L, true);
    EXPECT_EQ(offer(Command::TraceBall), "TraceBall True");
    // Pass appears on the button while L is down. The button must let go, or the chase would turn
    // into a pass.
    EXPECT_EQ(offer(Command::Pass), "Pass False");
    // Shoot belongs to another button, so this one is empty.
    EXPECT_EQ(offer(Command::Shoot), " False");
    // The chase goes on without a new press, because the key hasn't been released in the meantime.
    EXPECT_EQ(offer(Command::TraceBall), "TraceBall True");
    EXPECT_EQ(offer(Command::Pass), "Pass False");
    // The release comes while the button says Pass. It must be noticed all the same, so that the
    // chase doesn't resume when it is offered again.
    client.SetKey(Key::L, false);
    EXPECT_EQ(offer(Command::Pass), "Pass False");
    EXPECT_EQ(offer(Command::TraceBall), "TraceBall False");
}

TEST_F(InputTest, ButtonsStandWhereThePlayerHasPutThem) {
    Preferences& settings = Preferences::Instance();
    // A scale alone changes nothing. It counts only once a position has been stored as well, as
    // the two checks of localScale show.
    settings.SetFloat("BtnScale", 1.2f);
    // Each call shows a new controller, which starts with the settings stored up to then.
    const auto mainButton = [] { return &PartOf(ShowTemplate("Prefab/GUI/UIController"), "Right/Btn1").transform; };
    EXPECT_EQ(mainButton()->localScale(), Vector3::one);
    settings.SetFloat("Btn_1_x", -150);
    settings.SetFloat("Btn_1_y", 500);
    EXPECT_EQ(mainButton()->localPosition(), (Vector3{-150, 500, 0}));
    EXPECT_EQ(mainButton()->localScale().x, 1.2f);
}

TEST_F(InputTest, RecordingModeMovesStickWithKeysAndMarksPresses) {
    // Set before the controller appears, so that it is in recording mode from its first frame.
    ConfigManager::GetConfig<CommonConfig>()->configs.InsertOrAssign("gIsRecordVedio", "1");
    auto& controller = PartOf<UController>(ShowTemplate("Prefab/GUI/UIController"), ".");
    const auto& stick = PartOf<UIJoystick>(controller.object(), "Left/Joystick");
    for (const bool isDown : {true, false}) {
        client.SetKey(Key::A, isDown);
        controller.UpdateBtnState({isDown});
        client.Run(0.1);
        // The key A pushes the stick by its whole radius to the left, and the release brings it
        // back to the centre.
        EXPECT_LT(Distance(stick.position, {isDown ? -stick.radius : 0, 0}), 0.1f);
        EXPECT_EQ(client.IsShown("Icon/TapEffect(Clone)"), isDown);
    }
}

// The role that the player has in the tests of boxing out.
constexpr uint32_t kCentre = 1009;

// Puts the ball on the floor, where nobody may pick it up. Computer players stand still while this object exists.
class BallOnTheFloor {
public:
    // Needs a match that already has its players and ball, so the tests create it after
    // RunUntilPlaying. The ban on picking up doesn't hinder GrabBall, with which they hand the
    // ball to a player.
    explicit BallOnTheFloor(const GameMatch& match) {
        Debugger::Instance().EnableAI = false;
        for (Player* player : *match.playerMgr) {
            player->m_alwaysForbiddenPickup = true;
            if (player->m_aiMgr) player->m_aiMgr->set_m_enable(false);
        }
        UBasketball& ball = *match.mCurScene->mBall();
        // The ball must be free before it gets its place.
        if (ball.m_owner()) ball.m_owner()->DropBall();
        ball.set_initPos({IM::Number::FromInt(-7), IM::Number::one, IM::Number::one});
    }
    // The switch belongs to a singleton and would otherwise stay off for later tests. What was set
    // on the players is left as it is.
    ~BallOnTheFloor() { Debugger::Instance().EnableAI = true; }
};

// The button stays enabled, because a press shows why the player can't shoot yet.
TEST_F(InputTest, ShootButtonIsFaintUntilBallHasBeenBehindTheLine) {
    const GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    const BallOnTheFloor ball(match);
    Player& me = *InputReader::Instance().player;
    me.m_team->m_role = MatchRole::eOffense;
    const Button& shoot = *MatchView::Current()->m_uiController->GetButton(Command::Shoot)->btn;
    Widget& look = *shoot.object().GetComponent<Widget>();
    look.set_alpha(0.8f);  // as in another team's template
    // At 11 he stands in front of the line, and at 1 behind it. The 0.2 seconds let the match and
    // the button react.
    const auto standAt = [&](int32_t z) {
        me.set_position(IM::Vector3::forward * IM::Number::FromInt(z));
        client.Run(0.2);
        return look.alpha();
    };
    // By the second round the alpha has been lowered and restored. It would come out wrong if the
    // button had taken the faint value for its usual one.
    for (int possession = 0; possession < 2; ++possession) {
        me.GrabBall(match.mCurScene->mBall(), false);
        match.m_ruler->set_m_toCheckBallTeam(me.m_team);
        // Half of the button's own 0.8, and not a fixed value.
        EXPECT_EQ(standAt(11), 0.4f);
        EXPECT_TRUE(shoot.enabled());
        EXPECT_EQ(standAt(1), 0.8f);
        // Having been behind the line once is enough, so he may come forward again.
        EXPECT_EQ(standAt(11), 0.8f);

        // Now he already stands behind the line when the ball has to be taken there, so the button
        // mustn't be faint even after a single frame.
        standAt(1);
        match.m_ruler->set_m_toCheckBallTeam(me.m_team);
        client.Frame();
        EXPECT_EQ(look.alpha(), 0.8f) << "He has won the ball behind the line.";

        // The frame behind the line has settled the matter, so it is set anew. He is in front of
        // the line before the next frame runs.
        match.m_ruler->set_m_toCheckBallTeam(me.m_team);
        EXPECT_EQ(standAt(11), 0.4f);
        me.DropBall();
        EXPECT_EQ(standAt(11), 0.8f) << "It says something else.";
    }
}

// After a pass, the person controls the receiver. When the receiver catches the ball, the sprint button becomes the
// pass button. A tap during the catch may still be meant for a sprint, so it mustn't pass the ball. Only a button that
// stays pressed does.
TEST_F(InputTest, DuringCatchOnlyHeldPassButtonPasses) {
    const GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    const BallOnTheFloor ball(match);
    Player& first = *InputReader::Instance().player;
    first.m_team->m_role = MatchRole::eOffense;
    first.GrabBall(match.mCurScene->mBall(), false);
    // L is the key of the button that says sprint or pass, so what a tap means depends on the
    // moment.
    const auto tapPass = [&] {
        client.SetKey(Key::L, true);
        client.Run(0.1);
        client.SetKey(Key::L, false);
    };
    // Asks for the controlled player each time, because a pass hands control to the receiver.
    const auto isCatching = [] {
        const Player& player = *InputReader::Instance().player;
        return player.m_bWithBall() && player.m_StateMachine->IsIn(PlayerStateType::eCatch);
    };
    client.Run(0.1);
    tapPass();
    client.RunUntil(isCatching, 3, "the catch");
    client.Frame();  // the button says "Pass"
    const Player& second = *InputReader::Instance().player;
    EXPECT_NE(&second, &first);
    // Press and release both fall within the catch, which the check below confirms.
    tapPass();
    client.Frame();
    EXPECT_TRUE(isCatching());
    // A pass that was only put off would show within this second.
    client.Run(1);
    EXPECT_TRUE(second.m_bWithBall());
    EXPECT_FALSE(second.m_passTarget) << "It would get his next pass, whomever he faces then.";

    // The catch is over, so this tap passes as usual.
    tapPass();
    // The passer may still be in control at first, so a catch counts only when another player is.
    client.RunUntil([&] { return &second != InputReader::Instance().player && isCatching(); }, 3, "the next catch");
    client.Frame();
    const Player& third = *InputReader::Instance().player;
    // The key goes down during the catch and isn't released, so this time the pass has to come.
    client.SetKey(Key::L, true);
    client.RunUntil([&] { return third.m_StateMachine->IsIn(PlayerStateType::ePass); }, 2, "the next pass");
}

// No pass command is sent during a shot, because it would choose the receiver of a later pass.
TEST_F(InputTest, NoPassGoesOutDuringAShot) {
    const GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    const BallOnTheFloor ball(match);
    Player& me = *InputReader::Instance().player;
    me.m_team->m_role = MatchRole::eOffense;
    me.GrabBall(match.mCurScene->mBall(), false);
    client.Run(0.1);
    std::string sent;
    const Subscription noting =
        InputReader::Instance().onSent.Add([&](InputDirection, Command command) { FormatTo(sent, "{0} ", command); });
    client.SetKey(Key::J, true);
    client.RunUntil([&] { return me.m_StateMachine->IsIn(PlayerStateType::eShoot); }, 3, "the shot");
    // L goes down before J comes up, so a pass is asked for just as the shot is let go.
    client.SetKey(Key::L, true);
    client.SetKey(Key::J, false);
    client.Run(0.1);
    // He still has the ball, so the pass isn't missing merely because there was nothing to pass.
    EXPECT_TRUE(me.m_bWithBall());
    client.Run(1);
    // The release of J is sent as None, and the held L adds nothing.
    EXPECT_EQ(sent, "Shoot None ");
}

// Brings the player into his basic layup, with its first action, so that each call plays the same
// clip. It may follow an earlier layup: the state is forced back to standing, and he is given the
// ball only if he no longer has it. His role must have a basic layup, because the result of the
// search isn't checked.
void BeginLayup(TestClient& client, Player& me) {
    me.m_team->m_role = MatchRole::eOffense;
    me.m_StateMachine->SetState(PlayerStateType::eStand, true);
    me.set_position({IM::Number::zero, IM::Number::zero, IM::Number::FromInt(9)});
    if (!me.m_bWithBall()) me.GrabBall(me.match->mCurScene->mBall(), false);
    client.Run(0.2);
    SkillInstance* const layup = me.m_skillSystem->GetFirstBasicSkill(Command::Layup);
    layup->set_curActionId(layup->skill->actions.front()->id);
    // The layup starts from this cached skill in one of the next frames, without any command from
    // the input.
    me.m_cachedSkillInstance = layup;
    client.RunUntil([&] { return me.m_StateMachine->IsIn(PlayerStateType::eLayup); }, 1, "the layup");
}

// Nobody can pass out of his first layup. In later ones there is one moment for a pass.
TEST_F(InputTest, NoPassGoesOutDuringTheFirstLayup) {
    const GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    const BallOnTheFloor ball(match);
    Player& me = *InputReader::Instance().player;
    BeginLayup(client, me);
    client.Run(0.2);
    client.SetKey(Key::L, true);
    client.Run(0.1);
    client.SetKey(Key::L, false);
    // A target chosen by the tap would outlast the layup, so the check comes a second later.
    client.Run(1);
    EXPECT_FALSE(me.m_passTarget) << "He would get the next pass, whomever the passer faces then.";
}

// The player presses the jump button while he still holds the button to box out. Boxing out ends only with a release,
// so the client must send one in between.
TEST_F(InputTest, ButtonReleaseIsSentBetweenBoxingOutAndJump) {
    const GameMatch& match = StartOfflineMatch(client, {.roles = {kCentre}});
    RunUntilPlaying(client);
    const BallOnTheFloor ball(match);
    // Runs before the subscription, so what is sent at the start of the match isn't noted.
    client.Run(0.5);
    std::string sent;
    const Subscription noting =
        InputReader::Instance().onSent.Add([&](InputDirection, Command command) { FormatTo(sent, "{0} ", command); });
    client.SetKey(Key::I, true);
    client.Run(0.5);
    client.SetKey(Key::J, true);
    client.Run(0.5);
    EXPECT_EQ(sent, "Boxout None Rebound ");
}

// On a connection with varying delays, a tap may have ended before the match receives the press. The tap must count all
// the same.
TEST(InputOnlineTest, TapAfterBoxingOutJumpsDespiteLatency) {
    for (const auto& [pause, length] : {std::pair{0.0, 0.04}, {0.04, 0.07}, {0.1, 0.04}}) {
        // Each case has a client and a match of its own, so nothing is left over from the jump
        // before.
        TestClient client;
        client.servers().network().set_quality(standin::kRelayPort, {.delay = 50ms, .jitter = 15ms});
        LogIn(client);
        // The account gets the role first, and only then does the player make it his captain.
        client.servers().Change([](standin::Account& account) { account.GiveRole(kCentre); });
        MainPlayer::Instance().set_CaptainID(kCentre);
        const GameMatch& match = AskForRankedMatch(client);
        RunUntilPlaying(client);
        const BallOnTheFloor ball(match);
        client.Run(0.5);

        const PlayerStateMachine& states = *InputReader::Instance().player->m_StateMachine;
        client.SetKey(Key::I, true);
        // Waits for the state itself and not for a fixed time, because the command arrives with a
        // varying delay.
        client.RunUntil([&] { return states.IsIn(PlayerStateType::eBoxout); }, 1, "the boxing out");
        client.SetKey(Key::I, false);
        client.Run(pause);
        client.SetKey(Key::J, true);
        client.Run(length);
        client.SetKey(Key::J, false);
        client.RunUntil([&] { return states.IsIn(PlayerStateType::eRebound); }, 0.5,
                        Format("a jump after {0} s", pause));
    }
}

// In a layup, a pass command counts from the start of the clip, although the pass itself comes later. So a tap at the
// start must count, even if it reaches the match late.
TEST(InputOnlineTest, PassTapAtStartOfSecondLayupCountsDespiteLatency) {
    TestClient client;
    // Longer than the tap of 0.07 seconds below, so the key is up again before its press arrives.
    client.servers().network().set_quality(standin::kRelayPort, {.delay = 80ms});
    LogIn(client);
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    const BallOnTheFloor ball(match);
    Player& me = *InputReader::Instance().player;
    // The first layup allows no pass, as an earlier test shows, so the tap has to come in the
    // second.
    for (int i = 0; i < 2; ++i) BeginLayup(client, me);
    client.SetKey(Key::L, true);
    client.Run(0.07);
    client.SetKey(Key::L, false);
    client.RunUntil([&] { return me.m_StateMachine->IsIn(PlayerStateType::ePass); }, 1, "the pass");
}

TEST_F(InputTest, InputIsSentOnlyOnChangeAndKeptUntilReconnect) {
    StartOfflineMatch(client);
    RunUntilPlaying(client);
    std::string sent;
    const Subscription noting = InputReader::Instance().onSent.Add([&](InputDirection direction, Command command) {
        FormatTo(sent, "{0} {1}; ", static_cast<int>(direction), command);
    });
    client.SetKey(Key::D, true);
    client.Run(0.5);
    // Half a second of holding the key makes one message. D gives the same 7 as a push of the
    // stick to the right.
    EXPECT_EQ(sent, "7 None; ");

    // Takes the connection away but keeps it, so that it can be put back below.
    const auto connection = std::exchange(Links::Instance().m_gameConn, nullptr);
    // This change falls into the gap. It mustn't count as sent, or the player would run on after
    // the reconnect.
    client.SetKey(Key::D, false);
    client.Run(0.2);
    EXPECT_EQ(sent, "7 None; ");
    Links::Instance().m_gameConn = connection;
    client.Run(0.2);
    // The release goes out once when the connection is back, without any new key event.
    EXPECT_EQ(sent, "7 None; 25 None; ");
}

}  // namespace
}  // namespace hc
