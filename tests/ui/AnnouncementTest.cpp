/*
 * Follows announcements from the handler through the queue and the scrolling label into the world
 * chat. A text reaches the chat once it has scrolled by, so the chat serves as the record of what
 * was shown and in which order. The manager, the player and the game state are singletons, and the
 * fixture puts the game into the home state first, since announcements are refused during a match.
 */
#include "client/account/MainPlayer.h"
#include "client/common/GameSystemSateManager.h"
#include "client/halltables/GoodsConfig.h"
#include "client/hallui/login/AnnouncementManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Chat.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

class Announcements : public AtLogin {
protected:
    Announcements() {
        // At five frames a second, a run of 9 seconds takes just 45 frames.
        client.setup.framesPerSecond = 5;
        GameSystemSateManager::Instance().set_GameState(GameSystemSate::GAME_STATE_HOME);
    }

    static std::vector<std::string> Chat() {
        std::vector<std::string> lines;
        for (const auto& line : MainPlayer::Instance().WorldChatList) lines.push_back(line.info->content);
        return lines;
    }

    AnnouncementManager& notices = AnnouncementManager::Instance();
};

TEST_F(Announcements, ScrollInTurnAndAnEmptyOneHoldsNoneBack) {
    // The leading # is stripped from "#first". A lone # and an empty text leave nothing to show
    // and must not use up a turn.
    for (const char* text : {"#", "#first", "", "second"}) notices.AnnouncementHandler(text);
    client.Run(9);
    EXPECT_EQ(client.TextOf("UIAnnouncement"), "first");
    // After 9 seconds the first text is still scrolling, so the chat has nothing yet. By 11
    // seconds the second has taken its place.
    EXPECT_TRUE(Chat().empty());
    client.Run(2);
    EXPECT_EQ(client.TextOf("UIAnnouncement"), "second");
    client.RunUntilGone("UIAnnouncement", 11);
    EXPECT_EQ(Chat(), (std::vector<std::string>{"first", "second"}));
}

TEST_F(Announcements, GoodsIdInBracesIsReplacedByName) {
    // The goods table has to be loaded and parsed before its name for id 2 can be looked up.
    for (const auto group : {EnumConfigGroup::Common, EnumConfigGroup::Hall}) {
        ConfigManager::Instance().LoadGroup(group);
        ConfigManager::Instance().ParseGroupSync(group);
    }
    const std::string gold = ConfigManager::GetConfig<GoodsConfig>()->GetgoodsAttrConfig(2)->name();
    client.log().AllowError("987654");
    // Braces around something other than a number throw to the caller, and nothing of that text
    // reaches the chat below.
    EXPECT_THROW(notices.AnnouncementHandler("{gold}"), FormatError);
    // Both uses of id 2 are replaced and the line break stays. An unknown id turns into nothing,
    // giving "No .", and its error is allowed above. Braces in the wrong order pass unchanged.
    for (const char* text : {"Free {2}!\nMore {2}", "No {987654}.", "} {"}) notices.AnnouncementHandler(text);
    client.RunUntilGone("UIAnnouncement", 35);
    EXPECT_EQ(Chat(), (std::vector<std::string>{Format("Free {0}!\nMore {0}", gold), "No .", "} {"}));
}

TEST_F(Announcements, AreDroppedBeyondFiftyAndOutsideTheHall) {
    MainPlayer::Instance().WorldChatList.resize(100);
    for (int i = 0; i < 51; ++i) notices.AnnouncementHandler("news");
    EXPECT_EQ(notices.GetCount(), 50u);
    client.Run(11);
    EXPECT_EQ(MainPlayer::Instance().WorldChatList.size(), 100u);

    GameSystemSateManager::Instance().set_GameState(GameSystemSate::GAME_STATE_GAME);
    notices.AnnouncementHandler("news");
    // One announcement has left the queue of 50. Had the one sent during the match been accepted,
    // the count would be 50 again.
    EXPECT_EQ(notices.GetCount(), 49u);
    EXPECT_FALSE(client.IsShown("UIAnnouncement/Sprite"));
}

}  // namespace
}  // namespace hc
