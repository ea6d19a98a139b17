// Tests what all scenes of the client share: the language, scripts, bundles, and a restart without leftover state.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "client/common/ClientStatus.h"
#include "client/common/DebugDrawing.h"
#include "client/common/Texts.h"
#include "client/resources/loader/CResource.h"
#include "client/session/Client.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/effects/Gizmos.h"
#include "stage/objects/World.h"
#include "stage/sound/AudioListener.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {
namespace {

// The language belongs to `setup`, which is kept through the restart, and takes effect when the
// client starts again. So the same key gives "Pass" in the first run and the Chinese text in the
// second.
TEST(frame, SpeaksTheLanguageOfTheDevice) {
    TestClient client;
    client.RunUntilScene("Startup");
    EXPECT_EQ(CommonFunction::GetConstString("MATCH_MSG_PASS"), "Pass");
    client.setup.language = "cn";
    client.Restart();
    client.RunUntilScene("Startup");
    EXPECT_EQ(CommonFunction::GetConstString("MATCH_MSG_PASS"), "传球");
}

TEST(frame, RestartedClientInheritsNoGlobalState) {
    TestClient client;
    client.RunUntilScene("Startup");
    // Half volume is set through a script and read back in C++. Without that check, the 1 after
    // the restart could also mean that the script never changed anything.
    RunScript("AudioListener.volume = 0.5");
    EXPECT_EQ(AudioListener::volume(), 0.5f);
    client.Restart();
    EXPECT_EQ(AudioListener::volume(), 1);
}

TEST(frame, ScriptsReachItsConstantsAndHelpers) {
    TestClient client;
    LogIn(client);
    // All rows run in one client, so what a row sets, such as the port 7 or the filtered word,
    // remains for the later ones. Answers are compared as text, hence "nil" and "true". The first
    // argument of `GetListByType` selects the type of the elements: with 2, the second of {7, 8}
    // is 8, but an element that is a table gives nil, as does a number with 5.
    const std::pair<const char*, const char*> cases[] = {
        {"return GlobalConst.DIR_XML_QUALIFYING_NEW", "TourNew"},
        {"return AppConst.UseCJson", "true"},
        {"return AppConst.uLuaPath:match('/uLua/$')", "/uLua/"},
        {"CommonFunction.Break() return 'and on'", "and on"},
        {"return SceneManager.Instance.NowSceneName", "Hall"},
        {"return CommonFunction.IsEngineObjectNil(nil)", "true"},
        {"return CommonFunction.IsEngineObjectNil(SceneManager.Instance)", "false"},
        {"local server = GameManager.Instance; server.gameServerPort = 7; return server.gameServerPort", "7"},
        {"local server = GameManager.Instance; server.gameServerId = 7; server:Init(); return server.gameServerId",
         "0"},
        {"return CommonFunction.GetListByType(2, {7, 8})[2]", "8"},
        {"return CommonFunction.GetListByType(2, {{}})", "nil"},
        {"return CommonFunction.GetListByType(4, {'a'})[1]", "a"},
        {"return CommonFunction.GetListByType(5, {7})", "nil"},
        {"CommonFunction.dirtyWordFilter:load({'foul'}); return CommonFunction.FilterDirtyWordFilter('a foul', false)",
         "a ****"},
        {"return GameUtils.Convert(Vector3(1, 0, -0.5)).z", "-0.5"},
    };
    for (const auto& [script, answer] : cases) EXPECT_EQ(RunScript(script), answer) << script;

    // The error must be announced before the script that causes it. The two arguments are a number
    // and a string, and both have to be formatted.
    client.log().ExpectError("3 on 3");
    RunScript("Util.LogErrorFormat('{0} on {1}', 3, '3'); IMLog.LogManager.LogWarningFormat('{0}', 'unheard')");
    // Warnings sent through `IMLog.LogManager` must leave no trace in the client's log.
    EXPECT_EQ(client.log().Count("unheard"), 0u);
}

TEST(frame, DebugShapesOfScriptsAreDrawnOnlyIfEnabled) {
    TestClient client;
    LogIn(client);
    constexpr const char* kShapes =
        "GameUtils.DrawSectors(Vector3(0, 0, 0), {0, 30, 60, 90, 120, 150}, {0, 2, 4}, 1, GameUtils.red) "
        "GameUtils.DrawWireArc(Vector3(0, 0, 0), Vector3(0, 1, 0), Vector3(1, 0, 0), 90, 2, GameUtils.red)";
    // Draws both through the helpers of scripts and through `DrawCycle`, so that one flag is shown
    // to govern both ways.
    const auto draw = [&] {
        RunScript(kShapes);
        Utilities::DrawCycle({}, 2, 12);
    };
    draw();
    // The object "Gizmos" in the world is the evidence of drawing: it must be absent after the
    // first round, and exist after the same calls with `isWanted` set.
    EXPECT_FALSE(World::Instance().Find("Gizmos"));
    Gizmos::Instance().isWanted = true;
    draw();
    EXPECT_TRUE(World::Instance().Find("Gizmos"));
}

TEST(frame, MatchContinuesAfterErrorInOneFrame) {
    // Throws from both hooks of a frame, but only while `fails` is set, so that the match can
    // start undisturbed and go on afterwards.
    struct Failing : TestPresenter {
        void Update(float) override { Fail("while it updates"); }
        void LateUpdate(float) override { Fail("while it is late"); }
        void Fail(const char* when) {
            if (fails) throw Error(when);
        }
        bool fails = false;
    };
    TestClient client;
    SkipToHall(client);
    auto made = std::make_unique<Failing>();
    // The reference is taken before the pointer is moved into the client, which owns the presenter
    // from then on. The test still needs it to switch the failures on and off.
    Failing& presenter = *made;
    Client::Current()->set_presenter(std::move(made));
    const GameMatch& match = StartOfflineMatch(client);
    // Both errors are expected from a single frame, so an exception in `Update` must not keep
    // `LateUpdate` from being called.
    for (const char* when : {"while it updates", "while it is late"}) client.log().ExpectError(when);
    presenter.fails = true;
    client.Frame();
    presenter.fails = false;
    // Counted from after the failing frame: within the next second, the match must play more than
    // ten further turns.
    const int32_t turn = match.curTurnID;
    client.Run(1);
    EXPECT_GT(match.curTurnID, turn + 10);
}

// With IS_DEV off, every screen, figure and sound must come from a bundle, and stay usable when the bundle is freed.
TEST(frame, AssetsLoadFromBundlesWhenScriptDisablesDevMode) {
    TestClient client;
    client.RunUntilScene("Startup");
    // The bundles must lie in the client's home before the script switches `IS_DEV` off, because
    // the hall entered next already loads from them.
    WriteBundles(MakeAssetBundles(ProgramFolder() / "../data"), client.home());
    RunScript("Loader.CCommonPath.IS_DEV = false");
    EnterHall(client);
    client.Run(1);
    client.Picture("bundles-hall");
    // Shows that the hall's atlas really went through the loader's cache, which a picture alone
    // wouldn't prove.
    EXPECT_TRUE(Loader::CResource::Instance().CacheList().Contains("atlas/ui"));

    AskForCareerMatch(client);
    RunUntilPlaying(client);
    client.Run(5);
    client.Picture("bundles-match");
}

}  // namespace
}  // namespace hc
