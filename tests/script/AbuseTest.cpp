/*
 * Runs faulty and destructive Lua scripts in the game, and checks that it reports the errors and
 * goes on. Some scripts are attached to a screen and started by a tap on a button, others run
 * directly. After a script, the client usually runs for a moment, because some damage shows only
 * in later frames. Errors that a test provokes are announced to the log before they happen.
 */
#include "stage/objects/World.h"
#include "tests/rig/Login.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

using AbuseTest = ScriptTest;

// The names of these objects must match those in the script's Awake and in the taps on "Abuse/Bad"
// and "Abuse/Good".
constexpr std::string_view kButtons = R"(
    <object name="Bad" template="Kit/Button" position="-300 0 0"/>
    <object name="Good" template="Kit/Button" position="300 0 0"/>)";

// Returns a screen's script. Its button "Bad" runs `abuse`, which is in line 3.
std::string ScreenThat(std::string_view abuse) {
    return "local Abuse = Screen()\n"
           "function Abuse:Bad()\n" +
           std::string(abuse) +
           "\nend\n"
           "function Abuse:Awake() self:OnClick('Bad', self.Bad); self:OnClick('Good', self.Close) end\n"
           "return Abuse";
}

TEST_F(AbuseTest, ScriptErrorIsLoggedOnceWithLineAndGameContinues) {
    // Each case has a script and a part of the log entry that it must cause.
    const Case abuses[] = {
        {"local x = self.nothing.more", "attempt to index field 'nothing'"},
        {"error({})", "an error that is a table"},
        {"CommonFunction.GetTime('never')", "CommonFunction.GetTime: "},
        {"self.gameObject:AddComponent('Nonsense')", "SceneObject.AddComponent: "},
        {"local o = SceneObject.Create('o'); o:DestroyNow(); o.name = 'p'", "This SceneObject is gone."},
        {"local o = SceneObject.Create('o'); local t = o.transform; o:DestroyNow(); t.scale = '2'",
         "This Transform is gone."},
        {"self.gameObject:SetActive('yes')", "true or false is expected, not a string"},
        {"self.gameObject:Find(self.transform)", "a text is expected, not a Transform"},
        {"self:Part('Nowhere')", "Abuse has no part \"Nowhere\""},
        {"for _ in pairs(self.nothing) do end", "bad argument #1 to 'pairs' (table expected, got nil)"},
        // Without jit.off, there may be no room left on the stack for the handler that adds file and line.
        {"local function Down(n) return 1 + Down(n + 1) end jit.off(Down) Down(1)", "stack overflow"},
        {"self.luaComponent:callFunc('Bad', self)", "stack overflow"},
        {"local t = {}; t.info = t; protobuf.encode('ChatReq', t)", "ChatReq.info.info: there is no such field"},
        {"self:After(0.1, function() error('late') end)", "late"},
        {"self.Update = error; QXChunk.sGetChunk('VeveVor'):DoString('(')", "unexpected symbol"},
        {"require 'Custom/Nothing'", "module 'Custom/Nothing' not found"},
    };
    client.log().AllowError("Custom/Test/Abuse.lua:3:");
    // The case with `require` also logs that the file is missing, in an entry of its own without
    // the script's line.
    client.log().AllowError("assets/tmpcopy/lua_txt/custom/nothing.lua.bytes not exists");
    for (const Case& abuse : abuses) {
        SCOPED_TRACE(abuse.script);
        AddScreen("Abuse", ScreenThat(abuse.script), kButtons);
        OpenScreen("Abuse");
        // Drops what opening the screen has logged, so that only the tap and its consequences are
        // counted.
        client.log().Clear();
        client.Tap("Abuse/Bad");
        // Long enough for the error that self:After raises after 0.1, and for the case that
        // replaces Update, which would log again in each frame if errors were repeated.
        client.Run(0.3);
        const std::vector<std::string> entries = client.log().LinesWith("Custom/Test/Abuse.lua:3:");
        // Exactly one entry is required: none would hide the error, and several would flood the
        // log. The check also protects entries[0] below.
        ASSERT_EQ(entries.size(), 1u);
        EXPECT_NE(entries[0].find(abuse.expected), std::string::npos) << entries[0];
        // A failed call must remove everything it has put on the Lua stack. Otherwise, each error
        // would leave something behind until the stack is full.
        EXPECT_EQ(host().getStackTop(), 0);
        // The second button must still work after the error. It also closes the screen, so that
        // the next case can open its own under the same name.
        client.Tap("Abuse/Good");
        client.RunUntilGone("Abuse");
    }
}

TEST_F(AbuseTest, ScreenWithInvalidScriptOpensWithoutIt) {
    // The syntax error is in the second line of the script, at the function without a name.
    client.log().ExpectError("Custom/Test/Broken.lua:2:");
    AddScreen("Broken", "local Broken = {}\nfunction (");
    SceneObject& screen = OpenScreen("Broken");
    client.Run(0.1);
    screen.DestroyNow();
    // Opening, running and destroying the screen together log one entry, so the missing script
    // isn't reported again at each step.
    EXPECT_EQ(client.log().Count("Broken"), 1u);
}

TEST_F(AbuseTest, CallingMissingFunctionDoesNothingSilently) {
    RunScript("a = {b = {c = function(x) return x + 1 end}, n = 5}");
    client.log().Clear();
    EXPECT_EQ(FirstOf(CallScript("a.b.c", 1)).ToString(), "2");
    // The path breaks at a different place each time: z.b.c at the first name, a.z.c in the
    // middle, a.b.z at the end. In a.n.c, the number 5 is searched like a table, and a.n exists
    // but isn't a function.
    for (const char* name : {"z.b.c", "a.z.c", "a.b.z", "a.n.c", "a.n", "a..c", ""})
        EXPECT_TRUE(CallScript(name).empty());
    EXPECT_FALSE(ScriptTable("a.z.c"));
    EXPECT_EQ(client.log().Count(""), 0u);
}

TEST_F(AbuseTest, GameSurvivesHarmfulScriptCalls) {
    ReadAllTables();
    for (const char* script : {
             "GuideSystem.Instance:BeginGuideHandler(nil); GuideSystem.Instance:EndGuideHandler(nil)",
             "NetworkProfiler.Instance:Start(nil)",
             "local audio = AudioManager.Instance; audio:Init(); audio:BGMFadeOut(0); audio:Destroy()",
             "SceneObject.Create('drill'):AddComponent('PractiseBehaviourPass')",
             "local a, b = QXContainer(), QXContainer(); a:onAdd(b); b:onAdd(a); return a:getTable()",
             "World.Instance.timeScale = 1e30",
         }) {
        SCOPED_TRACE(script);
        RunScript(script);
        // Gives the objects that the script has changed a few frames to cause trouble before the
        // next script runs.
        client.Run(0.2);
    }
    // This comes last because it makes the game quit, which is the right reaction here.
    RunScript("GameSystem.Instance:Destroy()");
    EXPECT_TRUE(World::Instance().wantsToQuit);
}

// Scripts can't find the object that drives the frames. They can destroy all others, but those are created again, at
// the latest with the next scene.
TEST_F(AbuseTest, GameSurvivesScriptsDestroyingAnySceneObject) {
    ExpectErrors({
        {"GameSystem.Instance.mEngineFramework:Destroy()",
         "An object whose class isn't described has no member Destroy"},
        {"SceneObject.Create('second'):AddComponent('EngineFramework')",
         "SceneObject.AddComponent: There is no component class \"EngineFramework\"."},
    });
    // The names are copied before anything is destroyed, because the loop below changes the list
    // of objects.
    std::vector<std::string> names = {"EngineFramework", "Scheduler", "SceneLoader", "AudioManager"};
    for (const SceneObject* object : World::Instance().objects()) names.push_back(object->name);
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        RunScript(Format("local found = World.Instance:Find('{0}'); if found then found:DestroyNow() end", name));
        client.Run(0.1);
    }
    // Loading the first scene and logging in shows that what was destroyed has been created again
    // and works.
    Scenes::Instance().Load("Startup");
    LogIn(client);
}

TEST_F(AbuseTest, ScriptHostMayBeDestroyedWhileScriptRuns) {
    // Gives the script a function that destroys its own host while the call to DoString is still
    // running.
    ScriptTable("_G").Set("End", [] { host().Destroy(); });
    // After End, the script goes on to create tables, texts and scene objects. This would fail if
    // the Lua state were freed before the script has returned.
    host().DoString("local t = {}; End(); for i = 1, 1000 do t[i] = {SceneObject.Create('after').name} end");
    EXPECT_FALSE(LuaScriptMgr::Instance());
    // The frames must also run when there is no script host any more.
    client.Run(0.1);
}

}  // namespace
}  // namespace hc
