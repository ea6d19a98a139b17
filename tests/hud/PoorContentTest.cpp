// If a template or a setting lacks something, this is logged once, and the match goes on without it.
#include "HudTest.h"
#include "client/hud/boards/UIMatchMessageBlob.h"
#include "client/hud/input/UController.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MatchMsgConfig.h"

namespace hc {
namespace {

class PoorContentTest : public HudTest {
protected:
    static auto& settings() { return const_cast<CommonConfig&>(*ConfigManager::GetConfig<CommonConfig>()).configs; }
};

TEST_F(PoorContentTest, AControllerServesTheButtonsBeforeItsFirstGap) {
    client.log().ExpectError("The controller has 2 buttons of 5.");
    SceneObject& panel = Show(
        "<UController/><object name='Btn1'><Button/></object><object name='Btn2'><Button/></object>"
        "<object name='Btn4'><Button/></object>");
    for (int frame = 0; frame < 3; ++frame) {
        InputManager::Instance().Update(panel.GetComponent<UController>());
        PartOf<UController>(panel, ".").UpdateBtnCmd({}, nullptr, InputManager::Instance().CmdBtnClicked);
    }
    EXPECT_EQ(client.log().Count("The controller has"), 1u);
}

TEST_F(PoorContentTest, TheLatencyStaysHiddenWithoutItsLimits) {
    client.log().ExpectError("gNetStateGreen and gNetStateYellow");
    client.log().AllowError("gNetStateGreen");
    settings().Erase("gNetStateGreen");
    ShowTemplate("Prefab/GUI/ButtonWifi");
    client.Run(7);
    EXPECT_FALSE(client.IsShown("ButtonWifi(Clone)/Num"));
    EXPECT_EQ(client.log().Count("gNetStateGreen and gNetStateYellow"), 1u);
}

TEST_F(PoorContentTest, AMatchLoadsThoughNoBackgroundHasAWeight) {
    client.log().ExpectError("sceneLoadingBg");
    settings().InsertLast("sceneLoadingBg", "court:0&harbour:0");
    StartOfflineMatch(client, {.type = msg::MatchType::MT_FREEPRACTICE});
}

TEST_F(PoorContentTest, AMessageWithoutABubbleShowsNothing) {
    client.log().AllowError("ButtonTalk3");
    client.log().AllowError("No document element");
    Templates::Instance().Add("Prefab/GUI/ButtonTalk3", "no template");
    PartOf<UIMatchMessageBlob>(Show("<UIMatchMessageBlob/>"), ".")
        .AddNewBlob(ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs.front(), true);
    EXPECT_EQ(client.log().Count("m_goBlob is null"), 1u);
}

}  // namespace
}  // namespace hc
