// Tests scripted screens in the hall as a player uses them: they open, react to taps, send requests to the platform,
// and close.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/ISessionControl.h"
#include "client/common/Texts.h"
#include "client/platform/LoginManager.h"
#include "client/script/InterfaceForLua.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Roles.h"
#include "stage/objects/SceneObject.h"
#include "tests/rig/Login.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// A screen that notes the first call of each of its callbacks.
constexpr const char* kDoor = R"(
    local Door = Screen()
    life = ""
    local function Note(name) life = life:find(" " .. name .. " ") and life or life .. " " .. name .. " " end
    for name in ("OnEnable Start FixedUpdate Update onBehaviourUpdate lateUpdate OnDisable OnDestroy"):gmatch("%S+") do
        Door[name] = function() Note(name) end
    end
    function Door:onInit() Note(self.gameObject and "onInit:late" or "onInit") end
    function Door:Awake()
        Note("Awake")
        self:OnClick("Open", function() TopPanelManager:ShowPanel("Lessons", 1004) end)
        self:Every(0.1, function() print("tick") end)
    end
    return Door)";

// The lesson number makes a full round: Door passes 1004 to ShowPanel(), OnShow() keeps it,
// Begin() sends it as module_id, and OnBegun() writes the module_id of the answer into the title.
// The listener prints "answered" independently of Ask(), so that tests can count answers in the
// log. Rename() passes Lua's error function as its handler, so a normal answer would raise an
// error; the test expects a refusal.
constexpr const char* kLessons = R"(
    local Lessons = Screen()
    function Lessons:Awake()
        self:OnClick("Window/Begin", self.Begin)
        self:OnClick("Window/Rename", self.Rename)
        self:OnClick("Window/Close", function() TopPanelManager:GoBack() end)
        self:Listen(MsgID.BeginGuideRespID, function() print("answered") end)
    end
    function Lessons:OnShow(lesson) self.lesson = lesson end
    function Lessons:Begin()
        self:Ask(MsgID.BeginGuideReqID, {module_id = self.lesson}, MsgID.BeginGuideRespID, self.OnBegun)
    end
    function Lessons:OnBegun(answer) self:SetText("Window/Title", "Lesson " .. answer.module_id) end
    function Lessons:Rename() self:Ask(MsgID.CreateTeamID, {name = "Twice"}, MsgID.CreateTeamRespID, error) end
    return Lessons)";

// The names form the paths that the script and the taps use, such as "Window/Begin". The title
// isn't listed, so it has to come from the window's template.
constexpr const char* kLessonsParts = R"(
    <object name="Window" template="Kit/Window">
        <object name="Close" template="Kit/Close"/>
        <object name="Begin" template="Kit/Button" position="-190 -60 0"/>
        <object name="Rename" template="Kit/ButtonTeal" position="190 -60 0"/>
    </object>)";

// Lessons must be added before anyone taps Open, because Door shows it by name. The result is
// Door's own object, which stays alive while Lessons covers it.
SceneObject& ShowDoor(TestClient& client) {
    AddScreen("Door", kDoor, R"(<object name="Open" template="Kit/Button"/>)");
    AddScreen("Lessons", kLessons, kLessonsParts);
    UIManager::Current()->ShowUI("Door");
    return client.RunUntilShown("Door(Clone)");
}

// Needs Door on the screen and leaves Lessons there. The title changes only when the platform's
// answer has come back with the same number, so waiting for it covers request and answer.
void BeginALesson(TestClient& client) {
    client.Tap("Door(Clone)/Open");
    client.Tap("Lessons(Clone)/Window/Begin");
    client.RunUntil([&] { return client.TextOf("Lessons(Clone)/Window/Title") == "Lesson 1004"; }, 2, "the answer");
}

TEST(scripts, ScreenRunsCallbacksSendsRequestsAndCloses) {
    TestClient client;
    LogIn(client);
    SceneObject& door = ShowDoor(client);
    // Gives Door time to get its update callbacks before Lessons hides it.
    client.Run(0.2);
    BeginALesson(client);
    EXPECT_FALSE(client.IsShown("Door(Clone)"));
    client.Picture("lesson");

    client.Tap("Lessons(Clone)/Window/Rename");
    client.RunUntilShown("PopupMessage");
    // The refusal reaches the player as a message box and not the handler given to Ask().
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"),
              CommonFunction::GetErrorMessage(msg::ErrorID::OP_INVALID_WITHSTATE));
    client.Run(0.3);
    client.Picture("refused");
    client.Tap("PopupMessage/Window/OK");
    client.Tap("Lessons(Clone)/Window/Close");
    client.RunUntilShown("Door(Clone)");
    // Destroying the screen, rather than hiding it, is what brings the last callback, OnDestroy.
    door.DestroyNow();
    // Note() puts a space on both sides of each name, so that "Update" isn't mistaken for a part
    // of "FixedUpdate". The notes " onInit  Awake " thus become "onInit, Awake" once trimmed and
    // with double spaces replaced. A plain "onInit" also shows that it ran before the script had
    // its gameObject.
    EXPECT_EQ(
        ReplaceAll(Trim(RunScript("return life")), "  ", ", "),
        "onInit, Awake, OnEnable, Start, FixedUpdate, Update, onBehaviourUpdate, lateUpdate, OnDisable, OnDestroy");

    // The timers and listeners of closed screens have ended, too.
    client.log().Clear();
    // Provokes another answer that a leftover listener of Lessons would print. In the second that
    // follows, a leftover timer of Door would tick about ten times.
    RunScript("Net.Send(MsgID.BeginGuideReqID, {module_id = 1004})");
    client.Run(1);
    EXPECT_EQ(client.log().Count("tick") + client.log().Count("answered"), 0u);
}

// Each round takes a function and a table from the running script host, ends that host, and tries
// them out after the next login. In the first round both are still empty handles, which must be
// just as harmless.
TEST(scripts, OldFunctionsAndTimersDoNothingAfterScriptRestart) {
    TestClient client;
    LuaFunction oldFunction;
    LuaTable oldTable;
    for (int host = 0; host < 3; ++host) {
        LogIn(client);
        client.log().Clear();
        // Long enough for a surviving timer of 0.1 seconds to tick and be noticed.
        client.Run(0.3);
        // The old function is print, so if it still worked, "old" would be in the log.
        EXPECT_TRUE(oldFunction.Call("old").empty());
        EXPECT_TRUE(oldTable["gameObject"].isNil());
        EXPECT_EQ(client.log().Count("tick") + client.log().Count("old"), 0u);

        oldTable = ShowDoor(client).GetComponent<LuaComponent>()->table();
        oldFunction = LuaScriptMgr::Instance()->GetLuaFunction("print");
        BeginALesson(client);
        // The log was cleared in this round, so a second "answered" could only come from a
        // listener that outlived its host.
        EXPECT_EQ(client.log().Count("answered"), 1u);
        EXPECT_TRUE(QXChunkDefine::interfaceForLua().getTableData());
        // A timer that belongs to no screen.
        RunScript("Scheduler.Instance:AddTimer(0.1, true, function() print('tick') end)");

        // The login screen finds that there is an update.
        ISessionControl::Current()->ReturnToLogin();
        client.RunUntilScene("Startup");
        client.Run(0.3);
        SDKManager::LoginManager::Instance().onUpdateWanted();
        // The table's handle turns false when its host ends. This wait has to come before the one
        // for the scene, because the client is in Startup already and that wait alone could
        // succeed too early.
        client.RunUntil([&] { return !oldTable; }, 2, "the host's end");
        client.RunUntilScene("Startup");
    }
}

TEST(scripts, ReadyMadeQueriesAnswerFromAccountAndTables) {
    TestClient client;
    LogIn(client);
    MainPlayer& account = MainPlayer::Instance();
    msg::RoleInfo& captain = *account.GetRole2(account.MasterID());
    // The two kinds of races get different counts to tell them apart: LT_REGULAR must give 3, and
    // LT_WEEKMATCH the sum, 3 + 4 = 7. With clone_fight empty, LT_CAREER must give nil.
    captain.regular = msg::GameData{};
    captain.regular->race_times = 3;
    captain.qualifying = msg::GameData{};
    captain.qualifying->race_times = 4;
    captain.clone_fight.reset();
    ScriptTable("_G").Set("id", captain.id);
    // Answers are compared as text. "ResetSilent(9) or ..." sets and reads in one expression, as
    // Lua goes on to the right side only if the left one is nil or false. "select(2, next(t))"
    // picks the value of some entry, so those queries also fail for an empty table.
    const std::pair<const char*, const char*> kQueries[] = {
        {"LuaHelper.GetRoleDataByLeagueType(id, 'LT_REGULAR').race_times", "3"},
        {"LuaHelper.GetRoleDataByLeagueType(id, 'LT_WEEKMATCH').race_times", "7"},
        {"LuaHelper.GetRoleDataByLeagueType(id, 'LT_CAREER')", "nil"},
        {"LuaHelper.GetRoleShopData(id).role_id == id", "true"},
        {"LuaHelper.GetRoleShopData(0)", "nil"},
        {"LuaHelper.ResetSilent(9) or LuaHelper.GetSilentInfo().silentStart", "9"},
        {"type(select(2, next(LuaHelper.GetSkillSlotConfig())))", "table"},
        {"type(select(2, next(LuaHelper.GetShowLuaDatas())))", "table"},
        {"LuaHelper.GetHeadIconGoods(4401).icon", "frame"},
        {"type(LuaHelper.GetFirstBoxWin(1))", "table"},
        {"#LuaHelper.GetSnatchTreasureByType(99)", "0"},
        {"LuaHelper.GetNewSeasonStatsInfo()", "nil"},
        {"next(LuaHelper.GetHedgingsLevel(MainPlayer.Instance:GetRole2(id))) ~= nil", "true"},
    };
    for (const auto& [query, answer] : kQueries) EXPECT_EQ(RunScript(Format("return {0}", query)), answer) << query;
}

TEST(scripts, ReusedMessageBoxCallsLatestHandlers) {
    TestClient client;
    LogIn(client);
    std::string answers;
    // Each handler adds its own letter, so the final string tells which handlers ran and in what
    // order. The mark is copied, as it is gone when answer() returns.
    const auto answer = [&](char mark) { return [&answers, mark](SceneObject&) { answers += mark; }; };
    CommonFunction::ShowPopupMsg("First?", nullptr, answer('a'), answer('b'));
    client.Run(0.3);
    // Replaces the question before anyone has answered it, so neither 'a' nor 'b' may ever be
    // added.
    CommonFunction::ShowPopupMsg("Second?", nullptr, answer('c'), answer('d'), "Sure", "Never");
    client.Frame();
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Cancel"), "Never");
    client.Picture("question");
    client.Tap("PopupMessage1/Window/Cancel");

    // The button of the first message box opens a second one. ShowTip() opens a message box, too.
    RunScript("CommonFunction.ShowPopupMsg('One', nil, function() CommonFunction.ShowTip('Two') end)");
    // The second box opens while the first is still handling its tap. Closing the first must not
    // take the second with it.
    client.Tap("PopupMessage/Window/OK");
    client.Run(0.3);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), "Two");
    // A tip has no second button, even though the boxes before it may have had one.
    EXPECT_FALSE(client.IsShown("PopupMessage/Window/Cancel"));
    client.Tap("PopupMessage/Window/OK");

    CommonFunction::PopPauseDlg(nullptr, answer('e'), answer('f'));
    client.Tap("Window/Continue");
    // 'd' is from Cancel of the second question, and 'f' from Continue in the pause window.
    EXPECT_EQ(answers, "df");
    EXPECT_FALSE(client.IsShown("Window"));
}

}  // namespace
}  // namespace hc
