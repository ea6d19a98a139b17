/*
 * Exercises the Lua host as a whole: libraries, script files, cached functions, screens, resources
 * and the helpers through which scripts reach messages and configuration tables. It starts from a
 * host that is already running, and a few tests take it down or remove its tables to see what
 * remains usable. Results come back as text, mostly through global variables that one script sets
 * and a later one returns. The tests after the bridge heading feed messages straight into the
 * handler of the platform link and query configuration by type and method name. Where a call is
 * meant to fail, the expected log line is announced beforehand.
 */
#include "base/Files.h"
#include "client/app/scripts/LuaHelper.h"
#include "client/net/Links.h"
#include "client/script/InterfaceForLua.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaMgr.h"
#include "client/script/qx/QXAssetsPath.h"
#include "client/script/qx/QXFunction.h"
#include "client/script/qx/QXTable.h"
#include "client/ui/UIManager.h"
#include "schema/ids/MsgID.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/text/Font.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/TextureWidget.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

using HostTest = ScriptTest;

TEST_F(HostTest, ScriptsCanUseLuaLibraries) {
    // lpeg's match returns the position after the match, so two matched characters give 3. The
    // safe variant of cjson returns nil for broken text, where the plain one would raise an error.
    // Layers are bit masks, so two different ones share no bit.
    ExpectResults({
        {"return require('cjson').decode('[1, 2]')[2]", "2"},
        {"return require('cjson.safe').decode('[')", "nil"},
        {"return require('lpeg').P('ab'):match('abc')", "3"},
        {"return bit.band(Layer.GUI, Layer.Default)", "0"},
        {"return Layer.Default", "1"},
        {"return Time.deltaTime > 0", "true"},
        {"return require 'Custom.Common.Screen' ~= nil", "true"},
    });
}

TEST_F(HostTest, RunsAFileOnceOrEachTime) {
    // The global `runs` counts executions, so the returned number tells whether the file ran again
    // or an earlier result was given.
    AddScript("Count.lua", "runs = (runs or 0) + 1; return runs");
    host().DoFile("Count");
    // DoFile runs a file once and then repeats its first result, 1. The doFile below runs it each
    // time and gives 2, and it accepts the name with its extension.
    EXPECT_EQ(FirstOf(host().DoFile("Count")).ToString(), "1");
    EXPECT_EQ(FirstOf(host().doFile("Count.lua")).ToString(), "2");
    // The log shows the path in lower case, while the error raised for the script keeps the name
    // as it was written.
    client.log().ExpectError("assets/tmpcopy/lua_txt/gone/file.lua.bytes not exists");
    ExpectErrors({{"dofile 'Gone/File'", "cannot open Gone/File: No such file or directory"}});
}

TEST_F(HostTest, CachesOnlyFunctionsRequestedWithGetLuaFunction) {
    RunScript("function Kept() return 1 end function Fresh() return 1 end");
    // Asking for the function by GetLuaFunction stores it under its name. CallScript looks up
    // `Fresh` without storing it.
    host().GetLuaFunction("Kept");
    CallScript("Fresh");
    // Both names now refer to a function that returns 2. The cached `Kept` still gives 1, so
    // redefining a function in Lua doesn't reach C++ once it has been requested this way.
    RunScript("function Kept() return 2 end Fresh = Kept");
    EXPECT_EQ(FirstOf(CallScript("Kept")).ToString(), "1");
    EXPECT_EQ(FirstOf(CallScript("Fresh")).ToString(), "2");
    client.log().ExpectError("Lua function Missing not exists");
    EXPECT_FALSE(host().GetLuaFunction("Missing"));
}

TEST_F(HostTest, NotifiesScriptsOfGmCommandsAndLoadedScenes) {
    RunScript("News.gmCommand:Listen(function(text) command = text end)");
    RunScript("News.sceneLoaded:Listen(function(index) scene = index end)");
    // The first element isn't passed on, and each of the others gets a space in front. That is why
    // the text is " b c" with a leading space.
    host().SendGMmsg({"a", "b", "c"});
    Scenes::Instance().Load("Welcome");
    // The scene is reported during later frames, not within Load.
    client.Run(0.5);
    EXPECT_EQ(RunScript("return command"), " b c");
    EXPECT_EQ(RunScript("return scene"), std::to_string(Scenes::Instance().IndexOf("Welcome")));
}

TEST_F(HostTest, StartupCanSpreadOverSeveralFrames) {
    // The fixture has already started a host, so it must go before another start can be tried.
    host().Destroy();
    LuaMgr::Instance().init1();
    // init1 returns before the scripts are loaded. The table `Net` is the sign that they have got
    // far enough, with a limit so that a failed start doesn't hang the test.
    client.RunUntil([] { return static_cast<bool>(ScriptTable("Net")); }, 1);
    RunScript("Time.fixedDeltaTime = 1");
    // Puts the engine's step of 0.02 back over the 1 that the script has written. `Main` in the
    // check shows that the start has finished that part, too.
    LuaMgr::Instance().SetFixedDelta();
    EXPECT_EQ(RunScript("return Main and Time.fixedDeltaTime"), "0.02");
}

TEST_F(HostTest, OpensTheTutorialsPopups) {
    AddScreen("Rule", "local Rule = Screen() function Rule:OnShow(text) shown = text end return Rule");
    // The second argument travels through to OnShow of the screen, which stores it for the check.
    QXChunkDefine::interfaceForLua().ShowPanel("Rule", "three seconds");
    EXPECT_EQ(RunScript("return shown"), "three seconds");
}

TEST_F(HostTest, ShowsAPictureFromTheDeviceAndWordsInAnotherFont) {
    AddScreen("Poster", "local Poster = Screen(); return Poster",
              R"(<object name="Picture"><TextureWidget/></object><object name="Words"><Label/></object>)");
    OpenScreen("Poster");
    // An image of 3 by 1 pixels needs 3 * 1 * 4 = 12 bytes, with four channels per pixel. The
    // width of 3 identifies it later.
    WriteFile(client.home() / "shot.png", Picture{3, 1, std::vector<uint8_t>(12, 255)}.ToPng());
    // The texture arrives through a callback, so the script assigns it there and not after the
    // call. The path is filled in for {0} before Lua sees the text.
    RunScript(Format(R"(
        local poster = World.Instance:Find('Poster')
        local picture = poster:Find('Picture'):GetComponent('TextureWidget')
        GameUtils.LoadTextureByWWW('{0}', picture, function(texture) picture.texture = texture end)
        poster:Find('Words'):GetComponent('Label').font = ResourceLoadManager.Instance:GetBitMapFont('Font/Score'))",
                     (client.home() / "shot.png").string()));
    client.Run(0.2);
    const SceneObject& poster = *World::Instance().Find("Poster");
    // Stops the test if nothing was loaded, because the next line reads through the pointer.
    ASSERT_TRUE(poster.Find("Picture")->GetComponent<TextureWidget>()->texture());
    EXPECT_EQ(poster.Find("Picture")->GetComponent<TextureWidget>()->texture()->width, 3);
    EXPECT_EQ(poster.Find("Words")->GetComponent<Label>()->font()->name(), "Score");
}

TEST_F(HostTest, ATableKeepsItsFunctionsUntilItIsCleared) {
    // The script returns 1 before the table, and the result is still the table.
    const std::shared_ptr<QXTable> table = host().doTableString("return 1, {n = 5, f = function() return 6 end}");
    const std::shared_ptr<QXFunction> function = table->getTableFunction("f");
    // Asking twice gives the very same object, so the table keeps the functions it has handed out.
    // A key that holds another kind of value gives null.
    EXPECT_EQ(table->getTableFunction("f"), function);
    EXPECT_FALSE(table->getTableFunction("n"));
    EXPECT_EQ(FirstOf(function->callBaddly({})).ToString(), "6");
    // Clearing also disables functions that callers still hold: `function` remains a valid
    // pointer, but calling it gives no results.
    table->clear();
    EXPECT_FALSE(table->getTableFunction("f"));
    EXPECT_TRUE(function->callBaddly({}).empty());

    // The table can be filled again after it was cleared. It takes texts and numbers as keys, and
    // both count in getCount.
    table->setValue("a", 1);
    table->setValue(7, "seven");
    EXPECT_EQ(table->tryGetValue("a")->ToString(), "1");
    EXPECT_EQ(table->getValue(7).ToString(), "seven");
    EXPECT_TRUE(table->getValue("b").isNil());
    EXPECT_EQ(table->getValueCollection().size(), 2u);
    EXPECT_EQ(table->getCount(), 2);
    // addValue refuses a key that is already there, so use setValue to replace a value.
    EXPECT_THROW(table->addValue("a", 2), ArgumentError);
}

TEST_F(HostTest, ScreenSurvivesRemovalOfItsScriptTable) {
    for (const char* name : {"Door", "Window"}) {
        // Both screens raise the same global, so each frame adds as many as there are screens
        // whose Update still runs.
        AddScreen(name, "return {Update = function() frames = (frames or 0) + 1 end}");
        OpenScreen(name);
    }
    client.Frame();
    EXPECT_EQ(RunScript("return frames"), "2");
    const auto& door = *World::Instance().Find("Door")->GetComponent<LuaComponent>();
    // Takes away the script table while the component stays on its object. Reading from it gives
    // nil, and the next frame adds only 1, from Window.
    host().removeTable(door.unique_name);
    EXPECT_TRUE(door.Get("gameObject").isNil());
    client.Frame();
    EXPECT_EQ(RunScript("return frames"), "3");
    // Removes the remaining tables, so the count stays at 3 while both screens still exist and are
    // updated.
    host().clear();
    client.Frame();
    EXPECT_EQ(RunScript("return frames"), "3");
    // Destroys the screens after their tables, to cover the cleanup of components that have
    // nothing left to call.
    for (const char* name : {"Door", "Window"}) World::Instance().Find(name)->DestroyNow();
}

TEST_F(HostTest, KnowsTheFoldersOfResources) {
    QXAssetsPath& paths = QXAssetsPath::Instance();
    paths.platform = "phone";
    // A script's path doesn't contain the platform, unlike the path of an ASMap, which begins with
    // it.
    EXPECT_EQ(paths.GetPath("x.lua", eResourceType::SCRIPT), "/Script/x.lua");
    EXPECT_EQ(paths.GetPath("x", eResourceType::ASMap), "phone/Config/x");
    EXPECT_EQ(paths.GetAssetObjectName(eResourceType::UI), "Assets/artwork/A_export/UI/");
    paths.mRootResourcePath = "C:\\art\\hall";
    // Init turns the backslashes of the root path into slashes. The assignment alone isn't enough,
    // so it has to come first.
    paths.Init();
    EXPECT_EQ(paths.GetRootPath(), "C:/art/hall");
    ExpectResults({
        {"return Loader.CCommonPath.GetResName(Loader.CCommonPath.GetAbName('Prefab/GUI/Tip'))", "tip"},
        {"return Loader.CCommonPath.AB_MANIFEST_PATH == Loader.CCommonPath.AB_ROOT_DIR .. 'Android'", "true"},
    });
}

// --- the bridge

void Dispatch(msg::MsgID id, const std::string& body) {
    // Builds a message as if it had arrived, with the size of the body in its header, and hands it
    // to the platform handler directly. No connection is needed.
    const auto pack = std::make_shared<PackTCP>(0, id, static_cast<uint32_t>(body.size()), 0);
    pack->BodyBuffer.Assign(body);
    Links::Instance().platHandler.HandleMsg(pack);
}

TEST_F(HostTest, AScreenMayHaveSeveralHandlersForAMessage) {
    const auto heardAfter = [](std::string_view script) {
        RunScript(Format("heard = ''; {0}", script));
        // The body "!" follows each mark in the result, so "a!b!" means that two handlers ran, in
        // this order.
        Dispatch(msg::MsgID::ChatRespID, "!");
        return RunScript("return heard");
    };
    RunScript(R"(function Hear(screen, mark)
        LuaHelper.RegisterPlatMsgHandler(MsgID.ChatRespID, function(body) heard = heard .. mark .. body end, screen)
    end)");
    // Handlers run in the order of registration, even when those of one screen aren't adjacent.
    EXPECT_EQ(heardAfter("Hear('Shop', 'a'); Hear('Hall', 'b'); Hear('Shop', 'c')"), "a!b!c!");
    // Unregistering removes one handler at a time, the newest of that screen: first c, then a. A
    // further call for Shop changes nothing.
    EXPECT_EQ(heardAfter("LuaHelper.UnRegisterPlatMsgHandler(MsgID.ChatRespID, 'Shop')"), "a!b!");
    EXPECT_EQ(heardAfter("LuaHelper.UnRegisterPlatMsgHandler(MsgID.ChatRespID, 'Shop')"), "b!");
    EXPECT_EQ(heardAfter("LuaHelper.UnRegisterPlatMsgHandler(MsgID.ChatRespID, 'Shop')"), "b!");
    EXPECT_EQ(heardAfter("LuaHelper.UnRegisterPlatMsgHandler(MsgID.ChatRespID, 'Nobody')"), "b!");
    // Only a screen without a record of handlers is logged by its name. Either way the handler of
    // Hall is left alone.
    EXPECT_EQ(client.log().Count("No msg handlers for UI: Nobody"), 1u);
    // Game and platform messages have separate handlers. If they were mixed, `error` would be
    // called here with the body.
    EXPECT_EQ(heardAfter("LuaHelper.RegisterGameMsgHandler(MsgID.ChatRespID, error, 'Hall')"), "b!");
    EXPECT_EQ(heardAfter("LuaHelper.UnRegisterGameMsgHandler(MsgID.ChatRespID, 'Hall')"), "b!");
    client.log().ExpectError("attempt to concatenate");
    // Concatenating the nil mark raises an error in the middle handler. It is logged, and 'd' is
    // still called.
    EXPECT_EQ(heardAfter("Hear('Hall', nil); Hear('Shop', 'd')"), "b!d!");
}

// After a reconnection, scripts send the request again unless it is nil.
TEST_F(HostTest, EnterGameRequestIsCachedUntilExit) {
    const auto cached = [] { return RunScript("return PlatNetwork.Instance.cachedEnterGameReq"); };
    EXPECT_EQ(cached(), "nil");
    // Only the body of the request to enter is stored, where a script can read it. The request to
    // exit sets it back to nil.
    RunScript("LuaHelper.SendPlatMsgFromLua(MsgID.EnterGameReqID, 'body')");
    EXPECT_EQ(cached(), "body");
    RunScript("LuaHelper.SendPlatMsgFromLua(MsgID.ExitGameReqID, '')");
    EXPECT_EQ(cached(), "nil");
}

TEST_F(HostTest, AProxySubscribesOnceForAllItsFunctions) {
    std::vector<std::function<void()>> triggers;
    // The proxy gets one function to subscribe and one to unsubscribe. Here they fill and empty
    // `triggers`, so its size shows how many subscriptions exist.
    LuaDelegationProxy proxy([&](const auto& trigger) { triggers.push_back(trigger); },
                             [&](const auto&) { triggers.clear(); });
    for (const LuaValue& function :
         host().DoString("return function() error('first') end, function() heard = true end"))
        proxy.Register(function.function());
    ASSERT_EQ(triggers.size(), 1u);
    client.log().ExpectError("first");
    // One trigger calls both Lua functions. The error of the first is logged and doesn't keep the
    // second from setting `heard`.
    triggers[0]();
    EXPECT_EQ(RunScript("return heard"), "true");
    proxy.Clear();
    EXPECT_TRUE(triggers.empty());
}

TEST_F(HostTest, LuaHelperFunctionsReturnExpectedValues) {
    // '1:20&3:5' becomes a table with 20 at 1 and 5 at 3, and a repeated key is an error.
    // GetPrivilegeValue counts from 0, so (0, 1) is the second value, 9, and a row that doesn't
    // exist gives 0. In the last case the first handler is removed before the state changes, so
    // only the number 5 is told.
    ExpectResults({
        {"return LuaHelper.RemoveSyntaxIdentifier('syntax=2\\nrest')", "rest"},
        {"return LuaHelper.RemoveSyntaxIdentifier('syntax =')", "syntax ="},
        {"return LuaHelper.GetProtoText('msg/Chat.proto'):find('message ChatReq') ~= nil", "true"},
        {"return LuaHelper.ParseAttrTable('1:20&3:5')[3]", "5"},
        {"return pcall(LuaHelper.ParseAttrTable, '1:2&1:3')", "false"},
        {"return LuaHelper.GetPrivilegeValue({privilege_value = {{value = {4, 9}}}}, 0, 1)", "9"},
        {"return LuaHelper.GetPrivilegeValue({privilege_value = {{value = {4, 9}}}}, 5, 0)", "0"},
        {"return InterfaceForLua.isFullScreenPhone()", "false"},
        {"return InterfaceForLua.IsApplicationExit()", "false"},
        {"return LuaHelper.GetType('IM.Number') == IM.Number", "true"},
        {"return LuaHelper.GetComponentInChildren(LuaUIManager.RootBasePanel, 'Panel').className", "Panel"},
        {R"(local told = ''
            local first = LuaHelper.RegistOnGameSystemSateChange(function() told = told .. 'first' end)
            LuaHelper.RegistOnGameSystemSateChange(function(_, now) told = told .. now end)
            LuaHelper.UnRegistOnGameSystemSateChange(first)
            LuaHelper.GameState = GameSystemSate.GAME_STATE_MATCHING
            return told)",
         "5"},
    });
    // 1560 by 720 is long enough to count as a full-screen phone. The answer from the earlier call
    // is remembered in bFullPhone, however, so it stays false until a script sets that to 0.
    client.Resize({1560, 720});
    ExpectResults({
        {"return InterfaceForLua.isFullScreenPhone()", "false"},
        {"InterfaceForLua.bFullPhone = 0; return InterfaceForLua.isFullScreenPhone()", "true"},
    });
}

TEST_F(HostTest, ScriptsCanQueryTablesByGetterOrName) {
    ReadAllTables();
    // Takes a role and one of its attributes from the tables themselves, so the checks don't
    // depend on particular numbers in the data.
    RunScript("role = GameSystem.Instance.RoleBaseConfigData2:GetConfig()[1]; attr, value = next(role.attrs)");
    // Arguments are matched by the names of the parameters, and collections come with texts that
    // count from '0' as keys. A query for a number that finds no row gives 0. Level and quality
    // can raise an attribute above its base value, hence the >=. The last case replaces the texts
    // for C++ and scripts alike.
    ExpectResults({
        {"return LuaHelper.GetConfigDataUInt32('BaseDataConfig', 'GetAttrValue', {attrid = attr, roleId = role.id}) == "
         "value",
         "true"},
        {"return LuaConfigMgr.GetConfigDataLuaTable('BaseDataConfig', 'GetConfigData', {roleID = role.id}).icon == "
         "role.icon",
         "true"},
        {"return LuaHelper.GetConfigDataIEnumerable('BaseDataConfig', 'GetConfig', {})['0'] == role", "true"},
        {"goods = LuaHelper.GetConfigDataIEnumerable('GoodsConfig', 'GetGoodsDicByCategory', {category = 1})['0']; "
         "return goods.Key == goods.Value.id",
         "true"},
        {"return LuaHelper.GetConfigDataInt32('TalentConfig', 'GetConfigData', {id = 0})", "0"},
        {"return LuaHelper.GetRoleAttrs({id = role.id, level = 1, quality = 1}).attrs[attr] >= value", "true"},
        {"return LanguageConfig.constStringConfig.BUTTON_OK == CommonFunction.GetConstString('BUTTON_OK')", "true"},
        {"LanguageConfig.constStringConfig = {BUTTON_OK = 'Aye'}; return CommonFunction.GetConstString('BUTTON_OK')",
         "Aye"},
    });
    // The four ways in which a call by name can fail: an unknown type, a type that isn't a
    // configuration, an unknown method, and arguments that don't fit its parameters.
    const Case faults[] = {
        {"'Nothing', 'GetConfig', {}", "未找到指定类型Nothing，"},
        {"'Label', 'GetConfig', {}", "类型Label不属于配置类型！"},
        {"'AIConfig', 'Nothing', {}", "未找到指定方法AIConfig => Nothing，"},
        {"'AIConfig', 'GetConfig', {wrong = 1}", "参数列表不匹配！"},
    };
    for (const Case& fault : faults) {
        client.log().ExpectError(std::string(fault.expected));
        // A failed call is logged and gives nil, without raising an error in the script.
        EXPECT_EQ(RunScript(Format("return LuaHelper.CallConfigFunction({0})", fault.script)), "nil");
    }
}

}  // namespace
}  // namespace hc
