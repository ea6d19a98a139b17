// If a template or a setting lacks something, the match goes on without it. The errors mustn't fill the log.
#include "HudTest.h"
#include "client/hud/boards/UIMatchMessageBlob.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/hud/input/UIJoystick.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/touch/SimulatedTouch.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Button.h"

namespace hc {
namespace {

// The condition itself steers the game, so the computer gives new orders at each check and play
// doesn't stall for lack of input. The comparison is strict: with 900, it ends once curTurnID is
// 901 or more.
void PlayUntilTurn(TestClient& client, GameMatch& match, int32_t turn) {
    client.RunUntil(
        [&] {
            LetComputerSteer(match);
            return match.curTurnID > turn;
        },
        60, "some play");
}

class PoorContentTest : public HudTest {
protected:
    // ConfigManager hands out its settings as const. The cast lets a test change that shared
    // object in place, so a change must be made before the code under test reads the setting.
    static auto& settings() { return const_cast<CommonConfig&>(*ConfigManager::GetConfig<CommonConfig>()).configs; }
};

TEST_F(PoorContentTest, ControllerUsesOnlyButtonsBeforeFirstMissingOne) {
    // Btn3 is left out below, so counting stops at Btn2. Btn4 exists but isn't used, which gives 2
    // of 5 and not 3.
    client.log().ExpectError("The controller has 2 buttons of 5.");
    SceneObject& panel = Show(
        "<UController/><object name='Btn1'><Button/></object><object name='Btn2'><Button/></object>"
        "<object name='Btn4'><Button/></object>");
    // The same gap is met in three updates, yet the message may appear just once.
    for (int frame = 0; frame < 3; ++frame) {
        InputManager::Instance().Update(panel.GetComponent<UController>());
        PartOf<UController>(panel, ".").UpdateBtnCmd({}, nullptr, InputManager::Instance().CmdBtnClicked);
    }
    EXPECT_EQ(client.log().Count("The controller has"), 1u);
}

TEST_F(PoorContentTest, KeyboardWorksIfControllerHasNoPartForIt) {
    const SceneObject& original = *Templates::Instance().Find("Prefab/GUI/UIController");
    // The parts are removed from the template itself, before ShowTemplate makes a copy of it.
    // Inactive::Include also reaches those on switched-off objects, which would otherwise stay in
    // the copy.
    for (SimulatedTouch* const part : original.GetComponentsBelow<SimulatedTouch>(Inactive::Include))
        part->DestroyNow();
    SceneObject& panel = ShowTemplate("Prefab/GUI/UIController");
    PartOf<UController>(panel, ".").UpdateBtnCmd({Command::Shoot}, nullptr, InputManager::Instance().CmdBtnClicked);
    client.Frame();
    // Both keys stay down, because the checks look at the state while they are held: J must press
    // the first button and D must move the stick to direction 7.
    for (const Key key : {Key::J, Key::D}) TouchInput::Instance().KeyChanged(key, true);
    client.Run(0.2);
    EXPECT_TRUE(PartOf<Button>(panel, "Right/Btn1/Button").isPressed());
    EXPECT_EQ(InputReader::ConvertToDirection(PartOf<UIJoystick>(panel, "Left/Joystick").position), InputDirection{7});
}

TEST_F(PoorContentTest, LatencyIsHiddenIfColourThresholdsAreMissing) {
    client.log().ExpectError("gNetStateGreen and gNetStateYellow");
    client.log().AllowError("gNetStateGreen");
    // One threshold of the pair is enough to lose the display. gNetStateYellow isn't touched here,
    // but the expected message names both.
    settings().Erase("gNetStateGreen");
    ShowTemplate("Prefab/GUI/ButtonWifi");
    client.Run(7);
    EXPECT_FALSE(client.IsShown("ButtonWifi(Clone)/Num"));
    EXPECT_EQ(client.log().Count("gNetStateGreen and gNetStateYellow"), 1u);
}

TEST_F(PoorContentTest, AMatchLoadsThoughNoBackgroundHasAWeight) {
    client.log().ExpectError("sceneLoadingBg");
    // The entries are pairs of name and weight, joined by an ampersand. With 0 + 0 = 0 as the
    // total, a choice by weight has nothing to pick from. The match must start all the same, so
    // there is no check after it.
    settings().InsertOrAssign("sceneLoadingBg", "court:0&harbour:0");
    StartOfflineMatch(client, {.type = msg::MatchType::MT_FREEPRACTICE});
}

// Another team's templates may be inactive until they are needed.
TEST_F(PoorContentTest, InactiveTemplatesAreShownWhenNeeded) {
    SceneObject& loading = *Templates::Instance().Find("Prefab/GUI/UIChallengeLoading_1");
    // The objects are switched off in the templates, so their copies start inactive too. Whoever
    // shows a copy has to activate it, or the waits below run out.
    for (const char* grid : {"Left/Grid", "Right/Grid"}) PartOf(loading, grid).SetActive(false);
    for (const char* path : {"Prefab/GUI/MatchRule", "Prefab/Indicator/Position"})
        Templates::Instance().Find(path)->SetActive(false);
    StartOfflineMatch(client, {.type = msg::MatchType::MT_GRABPOINT, .league = msg::LeagueType::LT_CAREER});
    client.RunUntilShown("MatchRule(Clone)", 30);
    client.RunUntilShown("Point/Position(Clone)", 60);
}

TEST_F(PoorContentTest, PlayersWithoutToesPlayOn) {
    client.log().AllowError("No bone: Bip001 ");  // for the shoes
    for (const char* body : {"broad", "round", "slim", "strong", "woman"}) {
        const SceneObject* const model = Templates::Instance().Find(Format("Object/Player/body/body_{0}", body));
        // Renaming hides a bone from a search by name but leaves the skeleton whole. The result of
        // FindDeep is used unchecked, so both toes must exist in each of the five bodies.
        for (const char* bone : {"Bip001 L Toe0", "Bip001 R Toe0"}) model->FindDeep(bone)->name = "Toes";
    }
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    PlayUntilTurn(client, match, 900);
}

// If a template lacks something, an error may be logged a few times, but not in every frame.
TEST(PoorHudTest, MatchIsPlayableWithIncompleteTemplates) {
    using enum msg::MatchType;
    // There are three kinds of poor template: "<object>" is never closed and can't be parsed,
    // "<object/>" is valid but empty, and a lone component lacks the parts it works with. An empty
    // error text means that no particular message is required.
    const struct {
        msg::MatchType type;
        std::string path, text, error;
    } kCases[] = {
        {MT_NORMAL, "TimerBoard", "<object>", "does without Prefab/GUI/TimerBoard"},
        {MT_NORMAL, "TimerBoard", "<object/>", ""},
        {MT_NORMAL, "ScoreBoard", "<object>", "does without Prefab/GUI/ScoreBoard"},
        {MT_NORMAL, "msg/Foul_24", "<object>", "does without Prefab/GUI/msg/Foul_24"},
        {MT_NORMAL, "msg/Msg_CheckBall", "<object>", "does without Prefab/GUI/msg/Msg_CheckBall"},
        {MT_NORMAL, "ButtonPause", "<object>", "does without Prefab/GUI/ButtonPause"},
        {MT_NORMAL, "UIMatch", "<object><UIMatch/></object>", "create match UI failed."},
        {MT_BLOCK_STORM, "TimerBoard", "<object>", "does without Prefab/GUI/TimerBoard"},
        {MT_BLOCK_STORM, "UIMatchBlockStorm", "<object><UIMatchBlockStorm/></object>", "create match UI failed."},
        {MT_REBOUND_STORM, "ButtonPause", "<object>", "does without Prefab/GUI/ButtonPause"},
    };
    for (const auto& one : kCases) {
        SCOPED_TRACE(Format("{0} {1}", EnumName(one.type), one.text));
        // The client is made inside the loop, so each case goes through startup and hall again.
        // That is why this test doesn't use the fixture with its single client.
        TestClient client{{.firstScene = "Startup"}};
        SkipToHall(client);
        if (!one.error.empty()) client.log().ExpectError(one.error);
        for (const char* reason : {"Prefab/GUI/", "prefab/gui/", "has no part", "lacks a part"})
            client.log().AllowError(reason);
        // The poor template must be in place before the match starts, since the match builds its
        // screens from it.
        Templates::Instance().Add("Prefab/GUI/" + one.path, one.text);
        GameMatch& match = StartOfflineMatch(client, {.type = one.type, .league = msg::LeagueType::LT_CAREER});
        RunUntilPlaying(client);
        // What was logged while the match loaded is dropped here, so the limit below applies to
        // play alone.
        client.log().Clear();
        PlayUntilTurn(client, match, 900);
        // A message repeated in every frame would pass 10 long before turn 900, while a few single
        // ones stay below it. A line that contains both texts counts twice.
        EXPECT_LT(client.log().Count("Prefab/GUI/") + client.log().Count("has no part"), 10u);
    }
}

TEST_F(PoorContentTest, AMessageWithoutABubbleShowsNothing) {
    client.log().AllowError("ButtonTalk3");
    client.log().AllowError("No document element");
    // This text has no markup at all, so parsing finds no root element and the blob has no bubble
    // to copy.
    Templates::Instance().Add("Prefab/GUI/ButtonTalk3", "no template");
    PartOf<UIMatchMessageBlob>(Show("<UIMatchMessageBlob/>"), ".")
        .AddNewBlob(ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs.front(), true);
    EXPECT_EQ(client.log().Count("m_goBlob is null"), 1u);
}

}  // namespace
}  // namespace hc
