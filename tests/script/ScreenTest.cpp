/*
 * Runs small Lua scripts in a test client and checks what screens show and which callbacks run.
 * Scripts set up the screens or settings, taps, frames, a scene change or a restart drive the
 * client, and further scripts read back the outcome. Callbacks leave their results in Lua globals
 * such as shown and told, so the order of the scripts within a test matters.
 */
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

using ScreenTest = ScriptTest;

TEST_F(ScreenTest, RefillingListReplacesRowsAndTheirListeners) {
    AddTemplate("Prefab/GUI/Row", R"(<object name="Row" template="Kit/Button"/>)");
    AddScreen("List", R"(
        local List = Screen()
        function List:Awake() self:Show{"a", "b", "c"} end
        function List:Show(words)
            self:Fill("Rows", "Row", words, function(row, word)
                row.gameObject.name = word
                row:SetText("Text", word:upper())
                row:OnClick(".", function() self:Show{word .. word} end)
                row:Listen(News.redDot, function() heard = heard .. word end)
            end)
        end
        return List)",
              R"(<object name="Rows"><Grid cellWidth="340"/></object>)");
    OpenScreen("List");
    // The tap calls Show with the single word bb, so the rows a, b and c give way to one row named
    // bb.
    client.Tap("Rows/b");
    client.Frame();
    EXPECT_EQ(client.TextOf("Rows/bb"), "BB");
    EXPECT_EQ(World::Instance().Find("Rows")->childCount(), 1u);
    // The listeners append to heard, so it must be a string before the message is raised.
    // Listeners left over from the rows a, b and c would add their letters to the result.
    EXPECT_EQ(RunScript("heard = ''; UpdateRedDotHandler.MessageHandler('Mail'); return heard"), "bb");
}

TEST_F(ScreenTest, ResponseIsPassedOnlyToLatestRequest) {
    AddScreen("Shop", "return Screen()");
    // Both requests wait for the same response ID. The first response reaches only the second
    // callback and the second response reaches none; otherwise the result would be firstsecond or
    // secondsecond.
    EXPECT_EQ(RunScript(R"(
        local shop, heard = TopPanelManager:Open("Shop"), ""
        for _, name in ipairs{"first", "second"} do
            shop:Ask(MsgID.BuyLotteryReqID, {type = 1}, MsgID.BuyLotteryRespID, function() heard = heard .. name end)
        end
        for _ = 1, 2 do Net.Message(MsgID.BuyLotteryRespID):Raise{} end
        return heard)"),
              "second");
}

TEST_F(ScreenTest, GoBackShowsPreviousScreen) {
    for (const char* name : {"A", "B", "C"}) {
        AddScreen(name, "local s = Screen() function s:OnShow(id) shown = self.screenName .. (id or '') end return s");
    }
    // The cases share one history. Going back from C1 shows B without an id, hence B and not B1.
    // Showing A again, the first screen opened, leaves nothing to go back to.
    ExpectResults({
        {"for _, name in ipairs{'A', 'B', 'C'} do TopPanelManager:ShowPanel(name, 1) end return shown", "C1"},
        {"TopPanelManager:GoBack() return shown", "B"},
        {"TopPanelManager:ShowPanel('C'); TopPanelManager:ShowPanel('A', 2) return shown", "A2"},
        {"TopPanelManager:GoBack() return TopPanelManager:Current()", "nil"},
        {"Scene.targetUI, Scene.subID = 'B', 3", "nil"},
    });
    Scenes::Instance().Load("Hall");
    client.RunUntilShown("B(Clone)");
    ExpectResults({{"return shown", "B3"}, {"return NameOf(GameSystemSate, LuaHelper.GameState)", "GAME_STATE_HOME"}});
}

TEST_F(ScreenTest, MutedMusicStaysMutedAfterRestart) {
    ExpectResults({
        {"return AudioSettings.musicMute", "false"},
        {"AudioSettings.musicMute = true; return AudioManager.Instance.m_BgmChannel.mute", "true"},
    });
    client.Restart();
    client.RunUntilScene("Startup");
    client.Run(2);
    EXPECT_EQ(RunScript("return AudioManager.Instance.m_BgmChannel.mute"), "true");
}

// A handler that the script sets before the report exists stays. A later one takes the place of the report.
TEST_F(ScreenTest, HandlersOfTriggersWorkWhereverTheScriptSetsThem) {
    // Each case has the step that sets the handlers, then what Bell and Knob.click tell. After
    // Awake, onButtons follows press for Bell but click for Knob.click, whose name ends in the
    // trigger. After Start it isn't told.
    const std::tuple<std::string, const char*, const char*> kCases[] = {
        {"Awake", "press onButtons release click ", "press release click onButtons "},
        {"Start", "press release click ", "press release click "}};
    for (const auto& [step, ofBell, ofKnob] : kCases) {
        const std::string door = "DoorFor" + step;
        AddScreen(door,
                  Format(R"(
            local Door = {{}}
            function Door:{0}()
                for _, name in ipairs{{"Bell", "Knob.click"}} do
                    local listener = EventListener.Get(self.transform:Find(name))
                    listener.onPress = function(_, isDown) told = told .. (isDown and "press " or "release ") end
                    listener.onClick = function() told = told .. "click " end
                end
            end
            function Door:onButtons(hit) told = told .. "onButtons " end
            return Door)",
                         step),
                  R"(<object name="Bell" template="Kit/Button"><EventListener/></object>
                     <object name="Knob.click" template="Kit/Button" position="0 200 0"><EventListener/></object>)");
        OpenScreen(door);
        client.Frame();
        for (const auto& [trigger, expected] : {std::pair("/Bell", ofBell), std::pair("/Knob.click", ofKnob)}) {
            // The handlers append to told, so without this the events of Bell would precede those
            // of Knob.click.
            RunScript("told = ''");
            client.Tap(door + trigger);
            EXPECT_EQ(RunScript("return told"), expected) << door << trigger;
        }
    }
}

}  // namespace
}  // namespace hc
